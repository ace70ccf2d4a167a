#pragma once

#include <cstdint>

#include "common/Value.h"

namespace qel {

struct ClubBossRecord;

/// How large a Giant is, and what neighbours take off him as time goes by: by the numbers of "ClubBoss_Health". Health
/// is what people deal who come, and neighbours take their part evenly.
class ClubBossHealth {
 public:
  explicit ClubBossHealth(const Value& rules) : _rules(rules) {}

  /// A new one. `damage` is what people do to him in one fight each, `neighbours` their share of the members.
  void grow(ClubBossRecord& giant, double damage, double neighbours) const;
  /// What neighbours strike off him now; 0 for nothing. He has been awake for so many seconds since he came.
  double neighboursBlow(ClubBossRecord& giant, std::int64_t now, std::int64_t awake) const;
  /// He sleeps from midnight to five. Both are seconds by the town's clock.
  static std::int64_t awakeBetween(std::int64_t from, std::int64_t until);

 private:
  const Value& _rules;
};

}  // namespace qel
