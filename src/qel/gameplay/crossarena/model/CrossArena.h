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
/// The state of a reward, in the order of the lists: ready to be claimed, not reached, claimed. kNone is for rewards
/// that are only listed and can't be claimed.
enum class CrossArenaRewardState { kRewardTrue = 1, kRewardFalse, kRewarded, kNone };

/// A reward for today's score or for having reached a grade.
struct CrossArenaPrize {
  // The score or the grade that is needed.
  int goal = 0;
  // A row of "Reward"
  std::string reward;
  // Fights of this season that are needed besides the grade.
  int needChangeTimes = 0;
  CrossArenaRewardState state = CrossArenaRewardState::kRewardFalse;
};

/// One player's part in the World Stage: season, grade, fights left and rewards. Client and server use the same rules.
/// The ranking is on the server.
class CrossArena {
 public:
  explicit CrossArena(World& world) : _world(world), _grades(world) {}

  /// The player's part, as protocol/crossarena.h describes it.
  const Value& data() const;
  const CrossArenaGrades& grades() const { return _grades; }

  // --- season
  /// A season begins with a preparation, in which nobody can fight.
  static CrossArenaState stateOf(World& world, const ArenaSeason& season);
  /// Server seconds when the preparation ends and the fights begin.
  static std::int64_t startOf(World& world, const ArenaSeason& season);
  ArenaSeason getSeason() const { return readFields<ArenaSeason>(data()["season"]); }
  CrossArenaState getSeasonStatus() const { return stateOf(_world, getSeason()); }
  /// Seconds until the season's fights end, or during the rest until the season does; 0 otherwise.
  std::int64_t getRemainTime() const;

  // --- grade
  CrossArenaGrades::Place getGrade() const { return {number("stage"), number("rankInStage")}; }
  int getHighestGrade() const { return number("highest"); }
  int getGradeWinTimes() const { return number("winTimes"); }
  /// Whether the player can fight rivals of the next grade: his place is good enough, or he has won often enough in a
  /// row.
  bool isCanPromote() const { return isCanPromote(getGrade()); }
  bool isCanPromote(CrossArenaGrades::Place place) const;
  /// Wins in a row that allow a fight for the next grade from any place.
  int getPromoteWinTimes() const;

  // --- tries
  int getChallengeTimes() const { return number("times"); }
  int getMaxChallengeTimes() const;
  int getBuyChallengeTimes() const { return number("bought"); }
  /// The price of one more fight in diamonds, after `times` were bought today.
  int getBuyChallengeCost(int times) const;
  int getTotalChallengeTimes() const { return number("totalTimes"); }
  int getTodayScore() const { return number("score"); }
  int getFightScore(bool won) const;

  // --- cheers for others
  struct Boost {
    // The price in diamonds, and the gold that the player gets for cheering.
    int cost = 0, gold = 0;
  };
  int getBoostTimes() const { return number("boosts"); }
  int getMaxBoostTimes() const;
  /// The next cheer of today. Only valid while getBoostTimes() is above 0.
  Boost getBoost() const;

  // --- rewards: those that can be claimed stand first, those that were claimed last
  std::vector<CrossArenaPrize> getListRewardIntegral() const;
  std::vector<CrossArenaPrize> getListRewardLevel() const;
  bool haveRewardIntegralRedPoint() const;
  bool haveRewardGradeRedPoint() const;
  /// Whether the player can claim the reward that the best player of his town has earned for everybody in it. That is
  /// possible while the season rests.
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
