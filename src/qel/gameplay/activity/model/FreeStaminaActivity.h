#pragma once

#include <map>
#include <string>

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// Where the time of a meal stands today; what can be had soonest is the greatest.
enum class StaminaRewardTimeStatus : int { kTaken = 0, kMissed = 1, kLater = 2, kNow = 3 };

/// Meals at fixed hours, which give stamina: "ActivityConfig.FreeStamina" lists them, each with "Order" and "Time"
/// [from, to] by the server's clock.
class FreeStaminaActivity : public BaseActivity {
 public:
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  /// One is on the table.
  bool hasRewardToGet() const override;

  /// By its "Order"; one that was taken today is kGet.
  ActivityTaskStatus getRewardStatusByIndex(int order) const;
  StaminaRewardTimeStatus getTimeStatus(const Value& time, int order) const;

 private:
  std::map<std::string, ActivityTaskStatus, std::less<>> _rewardStatus;  // by order
};

}  // namespace qel
