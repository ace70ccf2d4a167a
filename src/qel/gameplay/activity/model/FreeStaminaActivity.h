#pragma once

#include <map>
#include <string>

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// The state of a meal today: taken, missed (but still for sale), not yet free, or free now. The sooner the player can
/// have the meal for free, the greater the value.
enum class StaminaRewardTimeStatus : int { kTaken = 0, kMissed = 1, kLater = 2, kNow = 3 };

/// Meals at fixed hours, which give stamina: "ActivityConfig.FreeStamina" lists them, each with "Order" and "Time"
/// [from, to] by the server's clock, "Amount", and who cooks. The server keeps "rewardStatus" {order: 2 when taken, 0
/// on a new day}.
class FreeStaminaActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"FreeStamina"};
  // Operations: to take a meal at its hours, and to buy one that was missed today.
  static constexpr int kEat = 101, kBuyMissed = 102;
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  /// Whether there is a meal that the player can have for free now.
  bool hasRewardToGet() const override;

  /// The entry of "ActivityConfig.FreeStamina" with this "Order"; a null value for an unknown meal.
  const Value& getMeal(int order) const;
  /// How much stamina a meal gives, with what the player's effects add to it.
  std::int64_t amountOf(const Value& meal) const;
  /// Diamonds for a meal that was missed today.
  std::int64_t getRecoverDiamond() const { return getActivityConfig()["recoverDiamond"].integer(); }

  /// The state of the meal with this "Order": kGet when the player has taken it today.
  ActivityTaskStatus getRewardStatusByIndex(int order) const;
  StaminaRewardTimeStatus getTimeStatus(const Value& time, int order) const;

 private:
  // The states of today's meals, by their "Order".
  std::map<std::string, ActivityTaskStatus, std::less<>> _rewardStatus;
};

}  // namespace qel
