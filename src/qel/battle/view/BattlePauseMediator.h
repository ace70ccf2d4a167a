#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/battle/view/BattleEndView.h"

namespace qel {

/// The interval of a battle: what earns its stars, and the way out.
class BattlePauseMediator : public AnsweringPopup<BattlePauseAnswer> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const BattlePause& data);
};

}  // namespace qel
