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

/// What the Seat War keeps of a player.
struct CampWarMember {
  /// The health from 0 to 1 that a hero had at a server time in ms.
  struct Rest {
    double hp = 1;
    std::int64_t time = 0;
    FIELDS(hp, time)
    /// The health at a later time. `rate` is what an hour at home heals.
    double now(std::int64_t millis, double rate) const {
      return std::min(1.0, hp + rate * static_cast<double>(millis - time) / 3'600'000);
    }
  };
  /// The whole amounts of what is stored, which the player can take. Fractions stay there and go on growing.
  std::map<std::string, std::int64_t> takeable() const {
    std::map<std::string, std::int64_t> whole;
    for (const auto& [id, amount] : stored)
      if (const auto count = static_cast<std::int64_t>(floorFixed(amount)); count > 0) whole[id] = count;
    return whole;
  }
  int camp = 0;
  // The season to which all this belongs. Dates before the first season have numbers below 1.
  static constexpr int kNoSeason = -1'000'000;
  int season = kNoSeason;
  // The level of the player's base.
  int base = 0;
  // The levels of the player's techs.
  std::map<std::string, int> techs;
  // What seats and base have earned: amounts by item.
  std::map<std::string, double> stored;
  // Server ms when the player last took what is stored. The store holds the earnings of sixteen hours since then.
  std::int64_t taken = 0;
  // Server ms up to which the base's earnings are in the store.
  std::int64_t basePaid = 0;
  // Hours that have filled the store already, so that they don't count twice when the clock is set back: as Lived.h
  // keeps them, and in server ms. The client doesn't get them.
  Value filled;
  std::int64_t filledUntil = 0;
  // Honour of this week.
  double honour = 0;
  // Server ms: when the week began in which an army last arrived somewhere.
  std::int64_t marched = 0;
  // How many of this week's finds the player has taken.
  int takenFinds = 0;
  // Finds of earlier weeks that the player has not taken yet: rows of "Reward".
  std::vector<std::string> earlierFinds;
  // Hurt heroes who are in no army.
  std::map<std::string, Rest> fighters;
  // The ids of the player's latest fights, the newest first.
  std::vector<std::int64_t> reports;
  int newReports = 0;
  // Letters that the player has written on the day of lettersDay.
  int letters = 0;
  std::int64_t lettersDay = 0;
  // Server ms when the week began in which the player was last told his camp's goal.
  std::int64_t toldGoal = 0;
  // Server ms of the last letter of the camp that the player has got.
  std::int64_t lastLetter = 0;
  template <class F>
  void fields(F& f) {
    f("camp", camp), f("season", season), f("base", base), f("techs", techs), f("stored", stored), f("taken", taken);
    f("boxPaid", basePaid), f("filled", filled), f("filledUntil", filledUntil), f("finds", takenFinds);
    f("honour", honour), f("marched", marched), f("found", earlierFinds), f("fighters", fighters);
    f("reports", reports), f("newReports", newReports), f("letters", letters), f("lettersDay", lettersDay);
    f("toldGoal", toldGoal), f("read", lastLetter);
  }
};

}  // namespace qel
