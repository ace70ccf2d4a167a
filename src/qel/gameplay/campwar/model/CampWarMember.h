#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "common/Number.h"
#include "common/Value.h"

namespace qel {

/// What the Seat War knows of a person.
struct CampWarMember {
  struct Rest {
    double hp = 1;
    std::int64_t time = 0;
    FIELDS(hp, time)
    /// `rate` is what an hour at home heals.
    double now(std::int64_t millis, double rate) const {
      return std::min(1.0, hp + rate * static_cast<double>(millis - time) / 3'600'000);
    }
  };
  /// Whole ones of what is stored; what is left of the last hour goes on growing.
  std::map<std::string, std::int64_t> takeable() const {
    std::map<std::string, std::int64_t> whole;
    for (const auto& [id, amount] : stored)
      if (const auto count = static_cast<std::int64_t>(floorFixed(amount)); count > 0) whole[id] = count;
    return whole;
  }
  int camp = 0;
  // The one that all this belongs to. Dates before the first have numbers below 1.
  static constexpr int kNoSeason = -1'000'000;
  int season = kNoSeason;
  // The level of the own box.
  int base = 0;
  // Levels of own inventions.
  std::map<std::string, int> techs;
  // What seats and box have earned.
  std::map<std::string, double> stored;
  // Server ms, the last time: the can holds sixteen hours since then.
  std::int64_t taken = 0;
  // Server ms: until then the own box is among what is stored.
  std::int64_t boxPaid = 0;
  // When the can was filled, as Lived.h keeps it, and server ms: hours before that fill it no more. Not for the client.
  Value filled;
  std::int64_t filledUntil = 0;
  // Of this week
  double honour = 0;
  // Server ms: when the week began in which an army last arrived somewhere.
  std::int64_t marched = 0;
  // Of this week's, from under the seats, that have been taken.
  int finds = 0;
  // Rows of "Reward" that earlier weeks have left.
  std::vector<std::string> found;
  // Hurt heroes who are in no army.
  std::map<std::string, Rest> fighters;
  // The latest first
  std::vector<std::int64_t> reports;
  int newReports = 0;
  // Written today
  int letters = 0;
  std::int64_t lettersDay = 0;
  // Server ms: when the week began whose goal the camp has written of.
  std::int64_t toldGoal = 0;
  // Server ms, of the camp's last letter that has come.
  std::int64_t read = 0;
  FIELDS(camp, season, base, techs, stored, taken, boxPaid, filled, filledUntil, finds, honour, marched, found,
         fighters, reports, newReports, letters, lettersDay, toldGoal, read)
};

}  // namespace qel
