#pragma once

#include <map>

#include "common/Steps.h"
#include "qel/gameplay/activity/model/BaseActivity.h"
#include "qel/gameplay/activity/model/Savings.h"

namespace qel {

/// A tin that fills with gold while the player spends stamina, up to the day's "bound". The gold can be taken on the
/// next day; a full tin also holds an "extraReward". The server keeps "activityDays" and "dailyDeposit" {day: {deposit,
/// status}}.
class MoneyBoxActivity : public BaseActivity, public Savings {
 public:
  static constexpr std::string_view kTypes[] = {"SPRINGDEPOSIT"};

  struct Deposit {
    std::int64_t deposit = 0;
    ActivityTaskStatus status = ActivityTaskStatus::kUnfinish;
  };
  MoneyBoxActivity(World& world, std::string id) : BaseActivity(world, std::move(id)) {
    for (int day = 1; day <= getDepositDays(); ++day) _deposits[day] = {};
  }
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    if (data.contains("activityDays")) _day = stepsOf(data["activityDays"]);
    for (const auto& [day, entry] : data["dailyDeposit"].members()) {
      Deposit& deposit = _deposits[Value(day).asInt()];
      if (entry.contains("deposit")) deposit.deposit = entry["deposit"].integer();
      if (entry.contains("status")) deposit.status = static_cast<ActivityTaskStatus>(entry["status"].integer());
    }
  }
  /// Whether the player can take yesterday's gold.
  bool hasRewardToGet() const override {
    const Deposit* yesterday = getDeposit(_day - 1);
    return yesterday && yesterday->status == ActivityTaskStatus::kFinishNotGet;
  }

  /// The activity has a red point until the player has opened its page.
  bool hasRedPoint() const override { return true; }
  bool isNewOnce() const override { return true; }

  /// The day of the activity, from 1. After the last deposit day one more day follows, on which the player can take
  /// what is left.
  int getActivityDays() const { return _day; }
  int getDepositDays() const { return static_cast<int>(getActivityConfig()["bound"].size()); }
  std::int64_t getBound(int day) const {
    return getActivityConfig()["bound"].at(static_cast<std::size_t>(day - 1)).integer();
  }
  /// Null for a day that is no deposit day.
  const Deposit* getDeposit(int day) const {
    const auto found = _deposits.find(day);
    return found == _deposits.end() ? nullptr : &found->second;
  }
  /// The gold of all days, taken or not.
  double getSaveAmount() const override {
    double sum = 0;
    for (const auto& [day, entry] : _deposits) sum += static_cast<double>(entry.deposit);
    return sum;
  }
  /// The gold of all days on which the player has taken it.
  std::int64_t getMaxGetMoneyAmount() const {
    std::int64_t sum = 0;
    for (const auto& [day, entry] : _deposits)
      if (entry.status == ActivityTaskStatus::kGet) sum += entry.deposit;
    return sum;
  }

 private:
  int _day = 0;
  std::map<int, Deposit> _deposits;
};

}  // namespace qel
