#pragma once

#include <algorithm>
#include <vector>

#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// A reward for each of the first days on which the player logs in: "ActivityConfig.days" lists them. The server keeps
/// "loginDays" and "days" {day: 2 when taken, else 0}.
class LoginActivity : public BaseActivity {
 public:
  static constexpr std::string_view kTypes[] = {"EightDaysCheckIn"};

  struct Day {
    int day = 0;
    ActivityTaskStatus state = ActivityTaskStatus::kUnfinish;
    // A row of "Reward"
    std::string reward;
  };
  LoginActivity(World& world, std::string id) : BaseActivity(world, std::move(id)) {
    for (const Value& entry : getActivityConfig()["days"].items())
      _days.push_back({entry["day"].asInt(), ActivityTaskStatus::kUnfinish, entry["reward"].text()});
  }
  void synchronize(const Value& data) override {
    BaseActivity::synchronize(data);
    if (data.contains("loginDays")) _loginDays = data["loginDays"].asInt();
    for (Day& day : _days)
      if (const Value& state = data["days"][std::to_string(day.day)]; !state.isNull())
        day.state = static_cast<ActivityTaskStatus>(state.integer());
  }
  bool hasRewardToGet() const override { return getNext() != nullptr; }
  bool isFinished() const override {
    return std::ranges::all_of(_days, [](const Day& day) { return day.state == ActivityTaskStatus::kGet; });
  }

  /// The rewards of all days, in their order.
  const std::vector<Day>& getList() const { return _days; }
  int getLoginDays() const { return _loginDays; }
  bool isClaimable(const Day& day) const { return day.day <= _loginDays && day.state == ActivityTaskStatus::kUnfinish; }
  /// The first day whose reward can be claimed now, or null.
  const Day* getNext() const {
    for (const Day& day : _days)
      if (isClaimable(day)) return &day;
    return nullptr;
  }

 private:
  std::vector<Day> _days;
  int _loginDays = 0;
};

}  // namespace qel
