#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

/// The rules of a game, each with a picture, and a button that begins a play.
class MiniGameRuleMediator : public AnsweringPopup<MiniGameRulesRead> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const MiniGameId& data);
};

}  // namespace qel
