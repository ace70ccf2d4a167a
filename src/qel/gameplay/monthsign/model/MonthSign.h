#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// The monthly sign-in of a player. Each day on which he looks in opens the next window, so days that he misses leave
/// the last windows closed, not those in the middle. An object doesn't follow changes of the player's data, so create
/// it where it is needed.
class MonthSign {
 public:
  explicit MonthSign(World& world);

  /// The first day of this month, in days since 1970.
  std::int64_t getFirstDay() const { return _firstDay; }
  /// The first day of the month to which the player's data belong, which may be an earlier one.
  std::int64_t getKnownFirstDay() const { return _checkinFirstDay; }
  bool isBegun() const { return _checkinFirstDay == _firstDay; }
  /// The month, from 1 to 12.
  int getMonth() const { return _month; }
  /// The hero of the month.
  std::string getPortraitId() const { return _row["MonthHero"].text(); }
  /// A row of "Reward" for each window, and one window for each day.
  const std::vector<std::string>& getRewardList() const { return _rewards; }
  /// The reward of a window; "" after the last one. That happens when the popup of a longer month is still open on the
  /// first.
  std::string getReward(int window) const;
  /// Whether members get this window's reward twice.
  bool isMemberDouble(int window) const { return hasFlag("MemberDouble", window); }
  bool isWithEffect(int window) const { return hasFlag("isWithEffect", window); }

  /// Today's window, from 1.
  int getCurSignInDay() const;
  bool isSignedToday() const;
  /// Whether today's window is open, and has a second reward for this player.
  bool hasSecondReward() const;
  /// The state of a window. 0: closed, 1: open, with a second reward for members today, 2: empty.
  int getMonthRecordByIndex(int window) const { return _records[std::to_string(window)].asInt(); }
  /// Days of this month on which the player has signed in.
  int getMonthSignInSum() const { return static_cast<int>(_records.size()); }

  /// Days that count for the next step, also from earlier months.
  int getSignInSum() const { return _checkin["sum"].asInt(); }
  struct Step {
    int days = 0;
    // A row of "Reward"
    std::string reward;
    // After the last step, counting begins anew.
    bool last = false;
  };
  /// The next step for the player to reach; nothing without one.
  std::optional<Step> getAccRewardInfo() const;

  /// Whether the player can now open a window or take the reward of a step.
  bool hasRewardToGet() const;

 private:
  /// Whether `list`, a field of the month's row, has a 1 for this window.
  bool hasFlag(const char* list, int window) const;
  World& _world;
  int _month = 1;
  // The row of the present month. Months begin on the first at 05:00.
  RowOf<"MonthlySign"> _row;
  // The player's data "checkin".
  const Value& _checkin;
  std::int64_t _firstDay = 0, _checkinFirstDay = 0;
  // The states of this month's windows, by their numbers.
  const Value& _records;
  std::vector<std::string> _rewards;
};

}  // namespace qel
