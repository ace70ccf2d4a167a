#pragma once

#include <vector>

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

/// Four boxes in any order, and one is the player's. Until it is open nobody leaves without a look at the lid.
class TeamBattleDoneMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData();
  void onTouchMaskLayer() override;
  // Whoever leaves at once still reads what he got.
  void willBeClosed(Payload&) override { tellWhatWasGiven(); }

 private:
  void refresh();
  void onClickBox(int index);
  void tellWhatWasGiven();
  // The box in each place.
  std::vector<int> _order;
  Rewards _given;
  bool _entered = false;
};

}  // namespace qel
