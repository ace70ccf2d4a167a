#pragma once

#include "qel/gameplay/activity/model/TaskActivity.h"

namespace qel {

/// A fund that the player buys once, and that brings a reward for each day of the activity. Each day is a task. The
/// server keeps "isPurchased" beside the tasks; once that was true, the model never sets it back, since each run has a
/// new model.
class GrowthFundActivity : public TaskActivity {
 public:
  static constexpr std::string_view kTypes[] = {"FUND"};
  using TaskActivity::TaskActivity;
  void synchronize(const Value& data) override {
    TaskActivity::synchronize(data);
    if (data["isPurchased"].boolean()) _isPurchased = true;
  }
  bool hasRewardToGet() const override { return _isPurchased && TaskActivity::hasRewardToGet(); }
  bool hasRedPoint() const override { return !_isPurchased || hasRewardToGet(); }
  bool isFinished() const override { return _isPurchased && TaskActivity::isFinished(); }

  bool getIsPurchased() const { return _isPurchased; }
  /// The price in money.
  int getCost() const { return getActivityConfig()["cost"].asInt(); }
  /// What all rewards together are worth in diamonds.
  int getRewardNumber() const { return getActivityConfig()["rewardNumber"].asInt(); }

 private:
  bool _isPurchased = false;
};

}  // namespace qel
