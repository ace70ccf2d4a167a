#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/common/RewardBoxView.h"

namespace qel {

/// The popup that shows what is in a box of rewards, with a button to claim it.
class RewardBoxMediator : public AnsweringPopup<RewardBoxAnswer> {
 public:
  using AnsweringPopup::AnsweringPopup;
  void enterWithData(const RewardBox& box);
  /// A tap beside the popup claims the rewards, too, if they can be claimed, because nobody leaves them on purpose.
  void onTouchMaskLayer() override;
  void onBack() override { close(); }

 private:
  bool _canClaim = false;
};

}  // namespace qel
