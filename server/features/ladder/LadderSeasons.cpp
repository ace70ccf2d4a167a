/*
 * Works out which season it is from the day on which the town began, and keeps the standing of
 * players and neighbours in it. A player's standing is stored, while a neighbour's is computed
 * from the season and the day whenever it is asked for. enterSeason() carries a player over: it
 * pays what is over, files a score of the last grade in _left and stores the new standing.
 * placeOf() counts better scores in _top, in _left and among the neighbours. The sync handler only
 * fills _changed, and topPeople() brings _top up to date from it.
 */
#include "server/features/ladder/LadderSeasons.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "common/Number.h"
#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "protocol/ladder.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "server/core/Goods.h"
#include "server/core/Lived.h"
#include "server/core/Mail.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::ladder;

namespace {

// The player's secret with the seasons that were paid.
constexpr const char* kPaidSeasons = "ladder.paidSeasons";
// The player's secret with the standings at which the last seasons were left.
constexpr const char* kLeftSeasons = "ladder.leftSeasons";

}  // namespace

LadderSeasons::LadderSeasons(Server& server) : _server(server), _left(server, "ladder.moon") {
  server.onSync([this](PlayerData& player, const Value& changes, const Value&) {
    if (!tree::at(changes, kInfo).isNull()) _changed.insert(player.roleId());
  });
}

const Value& LadderSeasons::constant(std::string_view name) const { return _server.world().config().constant(name); }

/// Seasons begin on Mondays.
LadderSeasons::Season LadderSeasons::current() const {
  // Example with seasons of 28 days: a server that began on a Wednesday (3) 30 days ago has days =
  // 30 + 3 - 1 = 32. So this is season 32 / 28 + 1 = 2, and it began 32 % 28 = 4 days ago, on a
  // Monday.
  const auto& time = _server.world().get<TimeUtil>();
  const std::int64_t now = time.now();
  const std::int64_t opened = _server.get<Neighbours>().began();
  const auto length = constant("RTPK_SeasonDays").integer();
  // Counts from the Monday of the week in which the town began, not from the day itself. Later
  // seasons begin on Mondays as long as the length is a number of whole weeks.
  const std::int64_t days = time.daysBetween(opened, now) + time.getWeek(opened) - 1;
  Season season;
  season.number = static_cast<int>(days / length) + 1;
  season.begins = time.dayBegins(now) - days % length * TimeUtil::kDaySeconds;
  season.ends = season.begins + length * TimeUtil::kDaySeconds;
  const Value& rules = constant("RTPK_SeasonRules");
  // The rules take turns: with three of them, season 4 has index 3 % 3 = 0 and gets the first
  // again. The list must not be empty, because its size is the divisor.
  season.rule = rules.at(static_cast<std::size_t>(season.number - 1) % rules.size()).text();
  return season;
}

double LadderSeasons::dayOf(const Season& season) const {
  // 36 hours after the beginning give 1.5.
  return static_cast<double>(_server.world().get<TimeUtil>().now() - season.begins) / TimeUtil::kDaySeconds;
}

LadderStanding LadderSeasons::standingOf(std::string_view rid) const {
  const Neighbour* neighbour = _server.get<Neighbours>().neighbour(rid);
  // The stored standing may still be that of an earlier season, until enterSeason() has run for
  // this player.
  if (!neighbour) return readFields<LadderStanding>(_server.read(rid, kInfo));
  const Season season = current();
  return standingOf(*neighbour, season, dayOf(season));
}

/// Neighbours climb in the course of a season, too: the best need three weeks to reach the last grade.
LadderStanding LadderSeasons::standingOf(const Neighbour& neighbour, const Season& season, double day) const {
  World& world = _server.world();
  double share = neighbour.randomFor("ladder.grade", season.number) * 100;
  int grade = 1;
  // Takes the shares off the draw until it falls below 0. With shares of 20, 30 and 50, a draw of
  // 35 becomes 15 and then -15, which means grade 2. The last grade gets whatever remains.
  for (const int highest = LadderGrade::highest(world); grade < highest; ++grade)
    if ((share -= LadderGrade(world, grade).getConfig()["Share"].number()) < 0) break;
  constexpr double kNearest = 0.5;
  // The drawn grade is a goal that is approached ever more slowly. With grade 5 as the goal, day 7
  // gives 4 * 0.632 = 2.53, and 1 + 2.53 + 0.5 is cut to grade 4.
  const double climbed = (grade - 1) * (1 - std::exp(-day / 7));
  LadderStanding standing{.season = season.number, .grade = static_cast<int>(floorFixed(1 + climbed + kNearest))};
  // Neighbours' scores: steps of 10 within a grade, and the most that they gain in the last one.
  constexpr int kSteps = 9, kMostGained = 250;
  const LadderGrade row(world, standing.grade);
  const double height = neighbour.randomFor("ladder.score", season.number);
  // For a height of 0.5, a score-type grade adds 125 * 0.632, so 79 points, on day 10. Other
  // grades add 4 * 10 = 40 on any day.
  standing.score =
      row.lowestScore() + (row.isScoreTypeGrade() ? static_cast<int>(height * kMostGained * (1 - std::exp(-day / 10)))
                                                  : static_cast<int>(height * kSteps) * 10);
  return standing;
}

int LadderSeasons::placeOf(std::string_view rid, int score, int season) {
  // Only higher scores push the place down, so equal ones share it: 300, 200 and 200 take the
  // places 1, 2 and 2. The player's own entries are skipped, as they may hold another score than
  // the one asked about.
  int place = 1;
  for (const auto& [other, theirs] : topPeople())
    place += other != rid && theirs.season == season && theirs.score > score;
  if (const LeftScores* left = _left.find(std::to_string(season)))
    for (const auto& [other, theirs] : left->scores) place += other != rid && theirs > score;
  const std::vector<int>& neighbours = neighbourScores(season);
  // Needs the ascending order of neighbourScores(). For a score of 200 among 100, 200, 200 and
  // 300, upper_bound() points at 300, so one neighbour is ahead.
  return place + static_cast<int>(neighbours.end() - std::upper_bound(neighbours.begin(), neighbours.end(), score));
}

const std::map<std::string, LadderSeasons::TopScore>& LadderSeasons::topPeople() {
  const int last = LadderGrade::highest(_server.world());
  const auto note = [&](const std::string& rid, const Value& info) {
    const auto standing = readFields<LadderStanding>(info);
    // A player who is no longer in the last grade has to go, or an old score would still count in
    // placeOf().
    if (standing.grade == last)
      _top[rid] = {standing.season, standing.score};
    else
      _top.erase(rid);
  };
  if (!std::exchange(_isTopLoaded, true))
    for (const auto& [rid, info] : _server.readAll(kInfo)) note(rid, info);
  // The set is emptied before the loop, so a change that is noted later is read at the next call.
  for (const std::string& rid : std::exchange(_changed, {})) note(rid, _server.read(rid, kInfo));
  return _top;
}

const std::vector<int>& LadderSeasons::neighbourScores(int season) {
  constexpr std::int64_t kHour = 3'600'000;
  NeighbourScores& known = _neighbourScores[season];
  const std::int64_t hour = _server.world().serverMillis() / kHour;
  // Scores are worked out once an hour for each season. The hour of a new entry is -1, so the
  // first call computes them.
  if (std::exchange(known.hour, hour) == hour) return known.scores;
  known.scores.clear();
  const int last = LadderGrade::highest(_server.world());
  const auto& town = _server.get<Neighbours>();
  const Season present = current();
  // Any season but the present one is taken at its full length, which gives the scores at its end.
  const double day = season == present.number ? dayOf(present) : constant("RTPK_SeasonDays").number();
  for (int number = 1; number <= Neighbours::kPerTown; ++number) {
    const std::string neighbour = town.roleId(number);
    // The number is enough here, because standingOf() reads nothing else of the season.
    const LadderStanding standing = standingOf(*town.neighbour(neighbour), {.number = season}, day);
    if (standing.grade == last && town.canUse(neighbour, kFunction)) known.scores.push_back(standing.score);
  }
  std::ranges::sort(known.scores);
  return known.scores;
}

void LadderSeasons::enterSeason(PlayerData& player) {
  const Season season = current();
  const auto standing = readFields<LadderStanding>(player.at(kInfo));
  // Makes repeated calls harmless: within a season nothing is paid or lowered again.
  if (standing.season == season.number) return;
  World& world = player.world();
  // Season 0 means that the player has no standing yet, so there is nothing to pay or to carry
  // over.
  if (standing.season == 0) {
    const auto paid = static_cast<int>(world.config().row<ResetRow>("RTPK_RewardTimes").resetValue());
    player.set(kInfo, writeFields(LadderStanding{.season = season.number, .paidMatchesLeft = paid}));
    return;
  }
  // A season that was left only because the clock was wrong may be over by now, and is still to be paid.
  const Value left = std::as_const(player).secret(kLeftSeasons);
  // Seasons that have been paid are skipped by pay(), so an entry that stays in the list brings no
  // second mail.
  for (const auto& [number, before] : left.members())
    if (before["season"].integer() < season.number) pay(player, readFields<LadderStanding>(before));
  // If the clock went back, the season that is left is still to come. It is then neither paid nor
  // filed, and firstStanding() keeps it.
  if (standing.season < season.number) {
    pay(player, standing);
    if (LadderGrade(world, standing.grade).isScoreTypeGrade())
      _left.edit(std::to_string(standing.season)).scores[player.roleId()] = standing.score;
  }
  player.set(kInfo, writeFields(firstStanding(player, standing, season.number)));
}

void LadderSeasons::pay(PlayerData& player, const LadderStanding& standing) {
  // A season without a match is left before markIfNew(), so it isn't marked as paid.
  if (!standing.played || !markIfNew(player.secret(kPaidSeasons), standing.season)) return;
  World& world = player.world();
  // The best grade of the season decides this reward, but the grade at its end decides whether a
  // place counts.
  Value reward = rewardContent(world, LadderGrade(world, standing.best).getConfig()["SeasonReward"].view());
  if (LadderGrade(world, standing.grade).isScoreTypeGrade()) {
    // The place is worked out when the player returns, perhaps long after the season, so it relies
    // on the scores that others have left behind.
    const int place = placeOf(player.roleId(), standing.score, standing.season);
    if (const std::string prize = rankRewardOf(world, constant("RTPK_PlaceRewards"), place); !prize.empty())
      append(reward, rewardContent(world, prize));
  }
  sendMail(player, "Mail_RTPK", {}, reward);
}

/// The standing with which the player begins a season: some grades lower than in the last one. A player who was in this
/// season before, because the clock was wrong, begins no lower than then.
LadderStanding LadderSeasons::firstStanding(PlayerData& player, const LadderStanding& standing, int season) {
  // Back in an earlier season, the player keeps the present standing as it is.
  LadderStanding next = season > standing.season ? afterSeason(player.world(), standing, season) : standing;
  Value& left = player.secret(kLeftSeasons);
  // The standing that is left is put away before the one of the season entered is taken out. Their
  // numbers differ, since enterSeason() returns early for the same season.
  keepInterrupted(left, standing.season, writeFields(standing));
  const auto before = readFields<LadderStanding>(takeInterrupted(left, season));
  // The grade counts first and the score only between equal grades: grade 5 with 10 points beats
  // grade 4 with 90.
  if (std::tie(before.grade, before.score) > std::tie(next.grade, next.score)) next = before;
  next.season = season;
  next.best = std::max(next.best, before.best);
  next.played = before.played;
  // Comes from the standing just left, so changing seasons doesn't refill the paid matches.
  next.paidMatchesLeft = standing.paidMatchesLeft;
  // The player is in this season again, so the stored score counts no more.
  if (_left.find(std::to_string(season))) _left.edit(std::to_string(season)).scores.erase(player.roleId());
  return next;
}

void LadderSeasons::addNeighbourNews() const {
  constexpr std::size_t kMost = 6;
  auto& town = _server.get<Neighbours>();
  const Season season = current();
  const double day = dayOf(season);
  // On the first day of a season the neighbours talk about the last one, which has ended in the night.
  if (day < 1) {
    if (season.number > 1) town.addNews({.roleId = {}, .occasion = "Season_Ladder"});
    return;
  }
  std::vector<std::pair<std::string, int>> climbed;
  for (int number = 1; number <= Neighbours::kPerTown; ++number) {
    const std::string rid = town.roleId(number);
    const int grade = standingOf(rid).grade;
    // Compares with the same season one day earlier. That day can't be negative, as the first day
    // has returned above.
    if (grade > standingOf(*town.neighbour(rid), season, day - 1).grade && town.canUse(rid, kFunction))
      climbed.emplace_back(rid, grade);
  }
  for (std::size_t told = 0; told < kMost && !climbed.empty(); ++told) {
    // random() counts from 1, hence the -1.
    const auto one = climbed.begin() + _server.world().random().random(static_cast<int>(climbed.size())) - 1;
    // Copies the pair, because erase() removes the element to which the iterator points.
    const auto [rid, grade] = *one;
    climbed.erase(one);
    town.addNews({.roleId = rid,
                  .occasion = "LadderUp",
                  .facts = Value::map({{"grade", LadderGrade(_server.world(), grade).getName()}, {"gradeId", grade}}),
                  .isStillTrue = [this, rid = rid, grade = grade] { return standingOf(rid).grade == grade; }});
  }
}

}  // namespace qel
