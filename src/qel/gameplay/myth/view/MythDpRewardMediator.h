#pragma once

#include "qel/base/QelPopupViewMediator.h"
#include "qel/gameplay/myth/view/MythViews.h"

namespace qel {

class ProgressBarWidget;

/// All rewards for the achievements of a map, or of all maps, in one list.
class MythDpRewardMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const MythDpReward& data);
  void resumeWithData(const Payload&) override { refresh(); }

 private:
  void refresh();
  MythDpReward _data;
  ProgressBarWidget* _rewardBar = nullptr;
};

}  // namespace qel
