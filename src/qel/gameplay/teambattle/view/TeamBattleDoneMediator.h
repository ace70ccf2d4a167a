#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// The team's four reward boxes, in random order. The player opens one, and can't leave before.
class TeamBattleDoneMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override;
  // If the popup closes early, the reward is shown now.
  void willBeClosed(Payload&) override { showGivenRewards(); }

 private:
  void refresh();
  void onClickBox(int index);
  void showGivenRewards();
  // The number of the box in each place.
  std::vector<int> _order;
  // The player's reward, until it was shown.
  Rewards _given;
  // Whether the boxes were shown once, so that those that open from now on are animated.
  bool _entered = false;
};

}  // namespace qel
