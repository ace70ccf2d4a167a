#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/minigame/view/MiniGamePopups.h"

namespace qel {

/// How a game is played, in three lines with a picture each, and the way into it.
class MiniGameRuleMediator : public AnsweringPopup<MiniGameRulesRead> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const AboutMiniGame& data);
};

}  // namespace qel
