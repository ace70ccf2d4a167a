#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// The house of the month. Whoever looks in lights the next dark window: an evening that was missed leaves the last one
/// dark, none in the middle. A look at the player's data, so make it anew where it is needed.
class MonthSign {
 public:
  explicit MonthSign(World& world);

  /// Of the month, counted from 1970.
  std::int64_t getFirstDay() const { return _firstDay; }
  /// Of the month that the player's data are about, which may be an earlier one.
  std::int64_t getKnownFirstDay() const { return _knownFirstDay; }
  bool isBegun() const { return _knownFirstDay == _firstDay; }
  /// 1 to 12.
  int getMonth() const { return _month; }
  /// The hero of the month.
  std::string getPortraitId() const { return _row["MonthHero"].text(); }
  /// A row of "Reward" for each window, and one window for each day.
  const std::vector<std::string>& getRewardList() const { return _rewards; }
  /// Of one window; "" behind the last one, as in a house of a longer month that still stands open on the first.
  std::string getReward(int window) const;
  /// Members may open this one a second time.
  bool isMemberDouble(int window) const { return flag("MemberDouble", window); }
  bool isWithEffect(int window) const { return flag("isWithEffect", window); }

  /// Today's window, from 1.
  int getCurSignInDay() const;
  bool isSignedToday() const;
  /// Today's window is open, and holds a second present for this player.
  bool hasMembersPresent() const;
  /// 0: dark, 1: a second reward is open today, 2: nothing is left in it.
  int getMonthRecordByIndex(int window) const { return _records[std::to_string(window)].asInt(); }
  /// Evenings of this month.
  int getMonthSignInSum() const { return static_cast<int>(_records.size()); }

  /// Evenings towards the next step, over months.
  int getSignInSum() const { return _known["sum"].asInt(); }
  struct Step {
    int days = 0;
    // A row of "Reward"
    std::string reward;
    // Counting begins anew behind it.
    bool last = false;
  };
  /// The next one to be taken.
  std::optional<Step> getAccRewardInfo() const;

  /// What the player could do here now: a window, or a step.
  bool hasRewardToGet() const;

 private:
  bool flag(const char* list, int window) const;
  World& _world;
  int _month = 1;
  // That is due now; months turn on the first at 05:00.
  RowOf<"MonthlySign"> _row;
  const Value& _known;
  std::int64_t _firstDay = 0, _knownFirstDay = 0;
  // Of this month
  const Value& _records;
  std::vector<std::string> _rewards;
};

}  // namespace qel
