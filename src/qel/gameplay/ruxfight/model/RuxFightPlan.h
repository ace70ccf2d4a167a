#pragma once

#include <cstdint>
#include <vector>

#include "common/Fields.h"

namespace qel {

class World;

/// Where an evening of Top Billing stands.
enum class RuxStatus { kNotOpen, kApply, kFrist, kFinal, kShow };
/// Where its present round stands: teams may be changed, are locked, or fight.
enum class RuxTimeStatus { kApply, kPreEmbattle, kPreNoEmbattle, kFighting, kEnd };
/// Where a player stands in it.
enum class RuxMyStatus { kNone, kApply, kFighting, kGameOver };

/// A round by the clock.
struct RuxStageTime {
  std::int64_t startTime = 0, stopFormTime = 0, beginFightTime = 0, endTime = 0;
  FIELDS(startTime, stopFormTime, beginFightTime, endTime)
};

/// Of a bet: {item, Cost}. 0 is the small one, 1 the big one.
const Value& stakeOfBet(World& world, int type);

/// What happens when, the same on every day. Times are seconds since the midnight before the game day began; after the
/// next midnight they go on counting.
class RuxFightPlan {
 public:
  /// Rounds 1 to 10 are fought by one hero a side, 11 to 13 by the best eight with three each.
  static constexpr int kFristMatchMaxRound = 10, kLastRound = 13, kOver = 14;

  explicit RuxFightPlan(World& world);

  RuxStatus statusAt(std::int64_t second) const;
  /// 0 before the first pairs are known.
  int roundAt(std::int64_t second) const;
  /// Of a round from 1 to 13.
  RuxStageTime timesOf(int round) const;

  /// The game day, counted from 1970.
  static std::int64_t today(World& world);
  /// The midnight before it, in server seconds.
  static std::int64_t midnight(World& world, std::int64_t day);
  /// What the clock shows now.
  static std::int64_t now(World& world);
  /// The player's name is on today's list.
  static bool isListed(World& world);

  std::int64_t applyBegins = 0, applyEnds = 0, betsBegin = 0, betsEnd = 0, matchesBegin = 0;

 private:
  // Begin and end
  std::vector<std::pair<std::int64_t, std::int64_t>> _rounds;
  std::int64_t _lock = 0;
};

}  // namespace qel
