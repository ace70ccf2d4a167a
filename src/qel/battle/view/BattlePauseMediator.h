#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/battle/view/BattleEndView.h"

namespace qel {

/// The popup of a paused battle: what earns stars, and the buttons to go on and to leave.
class BattlePauseMediator : public AnsweringPopup<BattlePauseAnswer> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const BattlePause& data);
};

}  // namespace qel
