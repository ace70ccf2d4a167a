#pragma once

#include <cstdint>

#include "common/Value.h"

namespace qel {

struct ClubBossRecord;

/// How much health a club boss has, and how much neighbours take off it as time goes by. The numbers are in
/// "ClubBoss_Health". Health grows with what active players deal, and neighbours take their share evenly.
class ClubBossHealth {
 public:
  explicit ClubBossHealth(const Value& rules) : _rules(rules) {}

  /// Sets the health of a new boss. `damage` is what all active players deal with one fight each, `neighbours` the
  /// share of neighbours among the members, from 0 to 1.
  void setHealth(ClubBossRecord& boss, double damage, double neighbours) const;
  /// What neighbours deal now; 0 for nothing. `awake` counts the seconds that the boss was awake since it came.
  double neighboursDamage(ClubBossRecord& boss, std::int64_t now, std::int64_t awake) const;
  /// Seconds between two moments in which a boss is awake. It sleeps from midnight to 05:00, so both are in seconds of
  /// the town's time zone.
  static std::int64_t awakeBetween(std::int64_t from, std::int64_t until);

 private:
  const Value& _rules;
};

}  // namespace qel
