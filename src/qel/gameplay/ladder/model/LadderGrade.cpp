/*
 * Works out how a standing changes after a match and at the start of a new season, with limits and
 * points from the grade's config row. Both functions return a new standing and leave storing it to
 * the caller. The status in the standing carries the state from one match to the next: it selects
 * the branch that afterMatch() takes.
 */
#include "qel/gameplay/ladder/model/LadderGrade.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"

namespace qel {

namespace {

// Points from one rung to the next.
constexpr int kRung = 10;
// Points below the top of the grade, after a lost series.
constexpr int kSeriesLost = 30;
// Points below the top of the next lower grade, after falling to it.
constexpr int kFallen = 40;
// The lowest grade from which a player can fall.
constexpr int kFirstThatFalls = 4;

}  // namespace

// Ids outside the table are clamped: with 20 rows, 0 becomes 1 and 25 becomes 20. The row keys
// must therefore run from 1 without gaps.
LadderGrade::LadderGrade(World& world, int id)
    : _world(world),
      _id(std::clamp(id, 1, highest(world))),
      _config(world.config().requireRow<"RTPKGrade">(std::to_string(_id))) {}

int LadderGrade::highest(World& world) { return static_cast<int>(world.config().getKeysOfTable("RTPKGrade").size()); }

std::string LadderGrade::getName() const { return _world.strings().get(_config["Name"].view()); }

std::string LadderGrade::getPicture() const {
  const std::string file = _config["GradePic"].text();
  return file.substr(0, file.rfind('.'));
}

LadderStanding afterMatch(World& world, LadderStanding standing, bool won) {
  const LadderGrade grade(world, standing.grade);
  const auto row = grade.getConfig();
  if (standing.status == LadderChallengeStatus::kPromote) {
    standing.series.push_back(won ? 1 : 0);
    const auto wins = std::ranges::count(standing.series, 1);
    const auto needed = row["UpgradeWin"].integer(), matches = row["UpgradeMatch"].integer();
    // With 2 wins needed in 3 matches, the second win leads up, and the second defeat ends the
    // series because 2 > 3 - 2. Until then the series goes on.
    if (wins >= needed) {
      const LadderGrade next(world, ++standing.grade);
      standing.score = next.lowestScore() + kRung;
      standing.best = std::max(standing.best, standing.grade);
      standing.status = LadderChallengeStatus::kNormal;
    } else if (static_cast<std::int64_t>(standing.series.size()) - wins > matches - needed) {
      standing.score = grade.highestScore() - kSeriesLost;
      standing.status = LadderChallengeStatus::kNormal;
    }
    return standing;
  }
  // A new series has to count from zero.
  standing.series.clear();
  if (won) {
    standing.status = LadderChallengeStatus::kNormal;
    standing.score = std::min(grade.highestScore(), standing.score + row["WinScore"].asInt());
    if (standing.score == grade.highestScore() && !grade.isScoreTypeGrade())
      standing.status = LadderChallengeStatus::kPromote;
  } else if (standing.status == LadderChallengeStatus::kKeepGrade) {
    standing.status = LadderChallengeStatus::kNormal;
    standing.score = LadderGrade(world, --standing.grade).highestScore() - kFallen;
  } else {
    // Tests the score before the deduction. A defeat that only just reaches the bottom leaves the
    // status alone; the next one sets kKeepGrade.
    if (standing.score <= grade.lowestScore() && standing.grade >= kFirstThatFalls)
      standing.status = LadderChallengeStatus::kKeepGrade;
    standing.score = std::max(grade.lowestScore(), standing.score - row["LoseScore"].asInt());
  }
  return standing;
}

LadderStanding afterSeason(World& world, const LadderStanding& standing, int season) {
  constexpr int kMiddle = 50;
  const int drop = world.config().constant("RTPK_SeasonDrop").asInt();
  // Status, series and played fall back to their defaults. Grade 6 with a drop of 2 begins at 4.
  LadderStanding next{
      .season = season, .grade = std::max(1, standing.grade - drop), .paidMatchesLeft = standing.paidMatchesLeft};
  next.best = next.grade;
  next.score = LadderGrade(world, next.grade).lowestScore() + kMiddle;
  return next;
}

}  // namespace qel
