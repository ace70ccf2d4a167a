#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "qel/gameplay/crossarena/model/CrossArenaGrades.h"

namespace qel {

class World;

enum class CrossArenaState { kInvalid = 0, kPrepare = 1, kChallenge = 2, kRest = 3 };
/// Of a prize, in the order in which they show: to be taken, out of reach, taken.
enum class CrossArenaRewardState { kRewardTrue = 1, kRewardFalse, kRewarded, kNone };

/// Something to be had for so much score of today, or for having reached a grade.
struct CrossArenaPrize {
  // A score or a grade.
  int goal = 0;
  // A row of "Reward"
  std::string reward;
  // Fights of this season that it takes besides.
  int needChangeTimes = 0;
  CrossArenaRewardState state = CrossArenaRewardState::kRewardFalse;
};

/// What is true of one player on the World Stage: season, grade, tries, what is to be had. Client and server ask the
/// same rules. Who stands where is the server's to tell.
class CrossArena {
 public:
  explicit CrossArena(World& world) : _world(world), _grades(world) {}

  /// The player's part, as protocol/crossarena.h describes it.
  const Value& data() const;
  const CrossArenaGrades& grades() const { return _grades; }

  // --- season
  /// Nobody fights in the first hour of a season: who stands where is still being settled.
  static CrossArenaState stateOf(World& world, const ArenaSeason& season);
  static std::int64_t startOf(World& world, const ArenaSeason& season);
  ArenaSeason getSeason() const { return readFields<ArenaSeason>(data()["season"]); }
  CrossArenaState getSeasonStatus() const { return stateOf(_world, getSeason()); }
  /// Seconds until the fights end, or until the rest does.
  std::int64_t getRemainTime() const;

  // --- grade
  CrossArenaGrades::Place getGrade() const { return {number("stage"), number("rankInStage")}; }
  int getHighestGrade() const { return number("highest"); }
  int getGradeWinTimes() const { return number("winTimes"); }
  /// Good enough a place, or victories enough in a row: rivals of the next grade accept a fight.
  bool isCanPromote() const { return isCanPromote(getGrade()); }
  bool isCanPromote(CrossArenaGrades::Place place) const;
  /// Victories in a row that it takes from any place.
  int getPromoteWinTimes() const;

  // --- tries
  int getChallengeTimes() const { return number("times"); }
  int getMaxChallengeTimes() const;
  int getBuyChallengeTimes() const { return number("bought"); }
  /// In diamonds, when so many were bought today.
  int getBuyChallengeCost(int times) const;
  int getTotalChallengeTimes() const { return number("totalTimes"); }
  int getTodayScore() const { return number("score"); }
  int getFightScore(bool won) const;

  // --- cheers for others
  struct Boost {
    // What it takes and what comes back.
    int cost = 0, gold = 0;
  };
  int getBoostTimes() const { return number("boosts"); }
  int getMaxBoostTimes() const;
  /// The next one of today. Only while some are left.
  Boost getBoost() const;

  // --- rewards: what can be taken first, what was taken last
  std::vector<CrossArenaPrize> getListRewardIntegral() const;
  std::vector<CrossArenaPrize> getListRewardLevel() const;
  bool haveRewardIntegralRedPoint() const;
  bool haveRewardGradeRedPoint() const;
  /// What the best of the town has earned for everybody waits between two seasons.
  bool haveRewardManito() const;
  bool haveRewardRedPoint() const {
    return haveRewardManito() || haveRewardGradeRedPoint() || haveRewardIntegralRedPoint();
  }

 private:
  int number(std::string_view field) const { return data()[field].asInt(); }
  const Value& constant(std::string_view name) const;
  World& _world;
  CrossArenaGrades _grades;
};

}  // namespace qel
