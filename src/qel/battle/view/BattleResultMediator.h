#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/battle/view/BattleEndView.h"

namespace qel {

/// The result popup, for battles that have no result of their own.
class BattleResultMediator : public AnsweringPopup<BattleResultAnswer> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const BattleResultCard& data);
  void onTouchMaskLayer() override {}
  void onBack() override { close(BattleResultAnswer::Leave); }
};

}  // namespace qel
