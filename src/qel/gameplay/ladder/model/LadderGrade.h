#pragma once

#include <string>
#include <vector>

#include "common/Value.h"

namespace qel {

class World;

/// What a match in this moment decides besides its points.
enum class LadderChallengeStatus : int {
  kNormal,
  kKeepGrade,  // another defeat leads down
  kPromote,    // a series about the next grade
};

/// Where somebody hangs on the Ladder.
struct LadderStanding {
  int season = 0;
  int grade = 1;
  int score = 0;
  LadderChallengeStatus status = LadderChallengeStatus::kNormal;
  std::vector<int> series = {};  // 1 for a win; it stays to be seen until the next match
  int best = 1;                  // grade of this season
  int paid = 0;                  // matches that still pay today
  bool played = false;           // in this season
  FIELDS(season, grade, score, status, series, best, paid, played)
};

/// A grade: a ladder of ten rungs, ten points each. The last one has places instead. A row of "RTPKGrade".
class LadderGrade {
 public:
  LadderGrade(World& world, int id);

  static int highest(World& world);
  int getId() const { return _id; }
  const Value& getConfig() const { return _config; }
  bool isScoreTypeGrade() const { return _config["ScoreType"].integer() == 1; }
  std::string getName() const;
  std::string getPicture() const;  // of the art data
  int low() const { return static_cast<int>(_config["ScoreLow"].integer()); }
  int high() const { return static_cast<int>(_config["ScoreHigh"].integer()); }

 private:
  World& _world;
  const int _id;
  const Value& _config;
};

/// What a match does to a standing.
LadderStanding afterMatch(World& world, LadderStanding standing, bool won);
/// What a new season does: down some grades, into the middle of the ladder.
LadderStanding afterSeason(World& world, const LadderStanding& standing, int season);

}  // namespace qel
