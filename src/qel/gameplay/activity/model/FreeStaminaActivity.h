#pragma once

#include <map>
#include <string>

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// The state of a meal today. The sooner the player can have it, the greater the value.
enum class StaminaRewardTimeStatus : int { kTaken = 0, kMissed = 1, kLater = 2, kNow = 3 };

/// Meals at fixed hours, which give stamina: "ActivityConfig.FreeStamina" lists them, each with "Order" and "Time"
/// [from, to] by the server's clock, "Amount", and who cooks. The server keeps "rewardStatus" {order: 2 when taken, 0
/// on a new day}.
class FreeStaminaActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"FreeStamina"};
  static constexpr int kEat = 101, kBuyMissed = 102;
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  /// There is a meal that the player can have now.
  bool hasRewardToGet() const override;

  /// Null for an unknown meal.
  const Value& getMeal(int order) const;
  /// The stamina that a meal gives, with what effects add.
  std::int64_t amountOf(const Value& meal) const;
  /// Diamonds for a meal that was missed today.
  std::int64_t getRecoverDiamond() const { return getActivityConfig()["recoverDiamond"].integer(); }

  /// The state of the meal with that "Order"; kGet when it was taken today.
  ActivityTaskStatus getRewardStatusByIndex(int order) const;
  StaminaRewardTimeStatus getTimeStatus(const Value& time, int order) const;

 private:
  // By order
  std::map<std::string, ActivityTaskStatus, std::less<>> _rewardStatus;
};

}  // namespace qel
