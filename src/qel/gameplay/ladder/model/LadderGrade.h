#pragma once

#include <string>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// What a match in this moment decides besides its points.
enum class LadderChallengeStatus : int {
  kNormal,
  // Another defeat leads down.
  kKeepGrade,
  // A series about the next grade.
  kPromote,
};

/// Where somebody hangs on the Ladder.
struct LadderStanding {
  int season = 0;
  int grade = 1;
  int score = 0;
  LadderChallengeStatus status = LadderChallengeStatus::kNormal;
  // 1 for a win; it stays to be seen until the next match.
  std::vector<int> series = {};
  // Grade of this season.
  int best = 1;
  // Matches that still pay today.
  int paid = 0;
  // In this season
  bool played = false;
  FIELDS(season, grade, score, status, series, best, paid, played)
};

/// A grade: a ladder of ten rungs, ten points each. The last one has places instead. A row of "RTPKGrade".
class LadderGrade {
 public:
  LadderGrade(World& world, int id);

  static int highest(World& world);
  int getId() const { return _id; }
  RowOf<"RTPKGrade"> getConfig() const { return _config; }
  bool isScoreTypeGrade() const { return _config["ScoreType"].integer() == 1; }
  std::string getName() const;
  // Of the art data.
  std::string getPicture() const;
  int low() const { return _config["ScoreLow"].asInt(); }
  int high() const { return _config["ScoreHigh"].asInt(); }

 private:
  World& _world;
  const int _id;
  RowOf<"RTPKGrade"> _config;
};

/// What a match does to a standing.
LadderStanding afterMatch(World& world, LadderStanding standing, bool won);
/// What a new season does: down some grades, into the middle of the ladder.
LadderStanding afterSeason(World& world, const LadderStanding& standing, int season);

}  // namespace qel
