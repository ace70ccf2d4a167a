#pragma once

#include <string>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// What the next match decides besides its points.
enum class LadderChallengeStatus : int {
  kNormal,
  // Another defeat leads down to the next lower grade.
  kKeepGrade,
  // The match belongs to a series that decides about the next grade.
  kPromote,
};

/// A player's standing on the Ladder.
struct LadderStanding {
  int season = 0;
  int grade = 1;
  int score = 0;
  LadderChallengeStatus status = LadderChallengeStatus::kNormal;
  // The matches of the latest series, 1 for a win. Kept until the next match, for screens that show it.
  std::vector<int> series = {};
  // The best grade of this season.
  int best = 1;
  // How many matches still bring rewards today.
  int paidMatchesLeft = 0;
  // The player has played in this season.
  bool played = false;
  template <class F>
  void fields(F& f) {
    f("season", season), f("grade", grade), f("score", score), f("status", status), f("series", series);
    f("best", best), f("paid", paidMatchesLeft), f("played", played);
  }
};

/// A grade of the Ladder: ten rungs of ten points each. The highest grade has places instead. A row of "RTPKGrade".
class LadderGrade {
 public:
  LadderGrade(World& world, int id);

  static int highest(World& world);
  int getId() const { return _id; }
  RowOf<"RTPKGrade"> getConfig() const { return _config; }
  bool isScoreTypeGrade() const { return _config["ScoreType"].integer() == 1; }
  std::string getName() const;
  // The name of the grade's picture in the art data.
  std::string getPicture() const;
  // The scores with which the grade begins and ends.
  int lowestScore() const { return _config["ScoreLow"].asInt(); }
  int highestScore() const { return _config["ScoreHigh"].asInt(); }

 private:
  World& _world;
  const int _id;
  RowOf<"RTPKGrade"> _config;
};

/// The standing after a match.
LadderStanding afterMatch(World& world, LadderStanding standing, bool won);
/// The standing in a new season: some grades lower, in the middle of that grade.
LadderStanding afterSeason(World& world, const LadderStanding& standing, int season);

}  // namespace qel
