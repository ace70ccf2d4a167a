#pragma once

#include <optional>

#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/activity/model/Savings.h"

namespace qel {

/// A part of the diamonds that the player spends falls into a bowl, which he can empty at the end; for certain sums he
/// also gets rewards. "ActivityConfig.DiamondConfig" lists these steps. The server keeps "totalSpentAmount",
/// "totalSavedAmount", "totalSavedStatus" (1 when taken, until more falls in), "currentRatio", "currentRankIndex" and
/// "obtainedRankRewards" {step from 0: 1}.
class DiamondBowlActivity : public BaseActivity, public Savings {
 public:
  static constexpr std::string_view kTypes[] = {"DIAMONDBOWL"};
  // Operations: to take the reward of a step, and the diamonds in the bowl.
  static constexpr int kTakeStep = 101, kEmptyBowl = 102;
  struct Step {
    // The number of the step, from 1. `status` is 1 when its reward was taken, else 0.
    int index = 0, status = 0;
    // The sum to spend, and the share of it that falls into the bowl.
    double sum = 0, ratio = 0;
    std::string reward, showType;
  };
  DiamondBowlActivity(World& world, std::string id);
  void synchronize(const Value& data) override;
  bool hasRewardToGet() const override;
  bool hasRedPoint() const override { return true; }
  std::string getSwitch() const override { return "closeDiamondBowl"; }

  double getSaveAmount() const override { return _saveAmount; }
  bool isSaveTaken() const { return _saveGetStatus != 0; }
  double getConsumeAmount() const { return _consumeAmount; }
  /// The share of the diamonds spent now that falls into the bowl.
  double getCurrentRatio() const { return _currentRatio; }
  /// The step that sets the current ratio, from 1.
  int getCurrentRankIndex() const { return _currentRankIndex; }
  double getMaxConsume() const { return _steps.empty() ? 0 : _steps.back().sum; }
  /// All steps, the one with the lowest sum first.
  const std::vector<Step>& getSteps() const { return _steps; }
  bool isReady(const Step& step) const { return step.status == 0 && step.sum <= _consumeAmount; }
  /// Days until the bowl opens; nullopt once it is open.
  std::optional<int> getDaysToOpen() const;
  bool isCanGetSaveReward() const { return !getDaysToOpen(); }

 private:
  double _saveAmount = 0, _consumeAmount = 0, _currentRatio = 0;
  int _saveGetStatus = 0, _currentRankIndex = 0;
  std::vector<Step> _steps;
};

}  // namespace qel
