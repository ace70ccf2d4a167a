#pragma once

#include <cstdint>

#include "common/Value.h"

namespace qel {

struct ClubBossRecord;

/// How much health a club boss has, and how much damage neighbours deal to him as time goes by. The stronger the club's
/// active players are, the more health he has. Neighbours deal their share of the damage evenly. The numbers are in
/// "ClubBoss_Health".
class ClubBossHealth {
 public:
  explicit ClubBossHealth(const Value& rules) : _rules(rules) {}

  /// Sets the health of a new boss. `damage` is what all active players together deal in one fight each, `neighbours`
  /// the share of neighbours among the members, from 0 to 1.
  void setHealth(ClubBossRecord& boss, double damage, double neighbours) const;
  /// The damage that neighbours deal now. `awake` counts the seconds since the boss came, without the nights, when
  /// nobody can fight him.
  double neighboursDamage(ClubBossRecord& boss, std::int64_t now, std::int64_t awake) const;
  /// Seconds between two moments, without the time from midnight to 05:00, when nobody can fight the boss. Both moments
  /// are seconds since 1970 in the server's time zone.
  static std::int64_t awakeBetween(std::int64_t from, std::int64_t until);

 private:
  const Value& _rules;
};

}  // namespace qel
