#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "common/Fields.h"

namespace qel {

class World;

/// The stages of a tournament: not yet open, signing up, the first ten rounds, the last three, and showing the winners.
enum class RuxStatus { kNotOpen, kApply, kFrist, kFinal, kShow };
/// The stages of a round: it has not begun (kApply), teams may be changed (kPreEmbattle) or are locked
/// (kPreNoEmbattle), the fights are on, and the round is over.
enum class RuxTimeStatus { kApply, kPreEmbattle, kPreNoEmbattle, kFighting, kEnd };
/// How far a player has come in the tournament.
enum class RuxMyStatus { kNone, kApply, kFighting, kGameOver };

/// When a round begins, its teams are locked, and its fights begin and end.
struct RuxStageTime {
  std::int64_t startTime = 0, stopFormTime = 0, beginFightTime = 0, endTime = 0;
  FIELDS(startTime, stopFormTime, beginFightTime, endTime)
};

/// What a bet costs: {item, Cost}. The type is 0 for a small bet and 1 for a big one.
const Value& stakeOfBet(World& world, int type);

/// The timetable of the tournament, the same on every day. Times are seconds since the midnight before the game day
/// began; after the next midnight they go on counting.
class RuxFightPlan {
 public:
  /// Rounds 1 to 10 are fought by one hero a side, 11 to 13 by the best eight with three each.
  static constexpr int kFristMatchMaxRound = 10, kLastRound = 13, kOver = 14;
  static constexpr int kFirstFinal = kFristMatchMaxRound + 1;
  // How many heroes a side has from round 11 on
  static constexpr int kFinalTeam = 3;

  /// In how many of the first ten rounds, or of the last three, a hero may fight when the player has so many heroes.
  static int mostRounds(bool final, std::size_t heroes);

  explicit RuxFightPlan(World& world);

  RuxStatus statusAt(std::int64_t second) const;
  /// The round that comes or is on; 0 before the first pairs are known, kOver after the last round.
  int roundAt(std::int64_t second) const;
  /// The times of a round from 1 to 13, in seconds as this class counts them.
  RuxStageTime timesOf(int round) const;

  /// The game day, counted from 1970.
  static std::int64_t today(World& world);
  /// The midnight before the game day `day` began, in server seconds.
  static std::int64_t midnight(World& world, std::int64_t day);
  /// The present time in seconds since today's midnight(), like all times of the plan.
  static std::int64_t now(World& world);
  /// Whether the player has signed up today.
  static bool isListed(World& world);

  std::int64_t applyBegins = 0, applyEnds = 0, betsBegin = 0, betsEnd = 0, matchesBegin = 0;

 private:
  // When the fights of each round begin and end.
  std::vector<std::pair<std::int64_t, std::int64_t>> _rounds;
  // Seconds before the fights in which teams are locked.
  std::int64_t _lock = 0;
};

}  // namespace qel
