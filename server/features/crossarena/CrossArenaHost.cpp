/*
 * Runs the server's side of the arena between towns: it ranks players by place, turns places into
 * grades, and pays for them by day and by season. A request goes through admit(), which enters the
 * player into the lazily built Contest and brings the player's data up to the season; fights then
 * change places there, and storeGrade() copies the result back into the player's data. Season
 * changes and mornings arrive as callbacks registered in the constructor. The town's best player,
 * the popularity, the leader and the payment times are kept as server secrets, while tries, score
 * and marks for taken rewards belong to each player. Whatever is mailed late relies on those
 * marks, so they are written together with each reward.
 */
#include "server/features/crossarena/CrossArenaHost.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/arena.h"
#include "protocol/crossarena.h"
#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/setting/model/PlayerHeadRow.h"
#include "server/core/Goods.h"
#include "server/core/Lived.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/features/arena/ArenaReports.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::crossarena;
using protocol::arena::kArenaChanged, protocol::arena::kFightForgotten, protocol::arena::kRivalsChanged;
namespace codes = protocol::develop;

namespace {

constexpr const char* kPart = "crossArena";
// How many of the best players the first screen shows.
constexpr int kFirstPlaces = 3;

// Builds the full path of a field in this arena's part of the player's data: path("times") gives
// "player.crossArena.times".
std::string path(std::string_view field) { return "player." + std::string(kPart) + "." + std::string(field); }

/// {season: number, rid, stage, rank, sent}: how far the best player of this town came. `sent` is 1 once the reward was
/// mailed to everybody who had not claimed it.
constexpr const char* kBestOfTown = "crossArena.best";
/// {rid: how popular somebody is in this season}
constexpr const char* kPopularity = "crossArena.popularity";
/// {rid, since: server seconds}: who leads.
constexpr const char* kLeader = "crossArena.leader";
/// The times up to which the daily rewards for places were paid, in server seconds, as markLived() stores them.
constexpr const char* kPaid = "crossArena.paid";

Value mailData(CrossArenaGrades::Place place) {
  return Value::map({{"stage", place.stage}, {"rankInStage", place.rank}});
}

}  // namespace

CrossArenaHost::CrossArenaHost(Server& server)
    : _server(server),
      _grades(server.world()),
      _seasons(server, {.id = kPart,
                        .table = "CrossArenaSeason",
                        .first = "CS_1",
                        .beginSeason = [this](const ArenaSeason& season) { beginSeason(season); },
                        .endSeason = [this](const ArenaSeason& season) { endSeason(season); }}) {
  // Only players who have been admitted once have a season; all others wait for admit(). For a
  // player who is already in the present season, enterSeason() returns at once, so calling it on
  // every request costs little.
  server.onEveryRequest([this](PlayerData& player) {
    if (player.at(path("season")).present()) enterSeason(player, _seasons.now());
  });
  resetBy(server, "CrossArena_DailyChallengeReset", [this](PlayerData& player) { newDay(player); });
  resetBy(server, "CrossArena_DailyBoostReset", path("boosts"));
  every(server, "crossArena.day", TimeUtil::kDaySeconds, 0, [this](std::int64_t) { beginMorning(); });
  // The contest is built on first use, and polling does not build it. Until something else has
  // asked for it there is nothing to poll.
  server.onPoll([this] {
    if (_contest && areFightsOpen()) _contest->poll();
  });
}

// --- the contest of all towns

Contest& CrossArenaHost::contest() { return contest(_seasons.now()); }

// Builds the contest on the first call and returns the same one ever after, so `season` matters
// only for that first call. Later seasons reach it through restart() in beginSeason(). Callers
// that handle a given season pass it, so that a contest built at that moment starts with the right
// row of the table.
Contest& CrossArenaHost::contest(const ArenaSeason& season) {
  if (_contest) return *_contest;
  const auto row = _server.world().config().row<"CrossArenaSeason">(season.id);
  _contest = std::make_unique<Contest>(
      _server,
      Contest::Rules{
          .id = kPart,
          // Neighbours take part as soon as they can use the Arena, so there are some on a new server, too.
          .function = "Arena_System",
          .teamType = std::string(TeamType::kCrossArena),
          .battle = row,
          .team = [this](std::string_view id) { return team(id); },
          .defence = [this](std::string_view id) { return defence(id); },
          .towns = row["Towns"].asInt(1),
          .best = row["BestOfTown"].asInt(),
          .among = row["AmongBest"].asInt(),
          .peopleBeginLast = true,
          .rivalPlaces = [this](PlayerData& player, int place) { return rivalsOf(player, place); },
          .bestPlaceFor =
              [this](int place) {
                // A player whose rank meets the grade's condition may aim at the first place of
                // the next grade, others at the first of their own. The bool counts as 0 or 1: in
                // stage 3 with a condition of 10, rank 5 gives firstOf(4) and rank 12 gives
                // firstOf(3).
                const auto [stage, rank] = _grades.at(place);
                const bool promotes = rank <= _grades.getPromoteCondition(stage);
                return _grades.firstOf(stage + promotes);
              },
          .onAttacked = [this](PlayerData& defender, const Contest::Fight& fight) { afterAttack(defender, fight); },
          .news = "World",
          .newsFacts =
              [this](int place) {
                return Value::map({{"grade", _grades.getName(_grades.at(place).stage)}});
              }});
  return *_contest;
}

/// The places of the player's rivals: in the own grade, and two in the next one as soon as the player may rise.
std::vector<ContestSpan> CrossArenaHost::rivalsOf(PlayerData& player, int place) const {
  // Better places have smaller numbers and better grades have higher stages, so the next grade
  // lies in front of `first`. Both branches below yield two spans and three more follow, which
  // makes five, ordered from strong rivals to weak ones.
  const CrossArenaGrades::Place own = _grades.at(place);
  const double first = _grades.firstOf(own.stage);
  // The lowest grade has no fixed size and reaches down to the end of the ranking. The others end
  // by their space: one that begins at 201 with a space of 200 ends at 201 + 200 - 1 = 400. This
  // uses _contest directly, since contest() is not const; the contest must therefore exist
  // already.
  const double last = own.stage == 1 ? _contest->size() : first + _grades.getRankSpace(own.stage) - 1;
  // Cuts a piece out of a range by fractions. With first 201 and place 301, the fractions 0.3 and
  // 0.55 give the places 231 to 256.
  const auto part = [](double from, double to, double low, double high) {
    return ContestSpan{from + (to - from) * low, from + (to - from) * high};
  };
  std::vector<ContestSpan> spans;
  // A player who may rise gets the whole next grade as the first span and its last two fifths as
  // the second. If that grade begins at 101 and the own one at 201, these are 101 to 201 and 161
  // to 201.
  if (CrossArena(player.world()).isCanPromote(own)) {
    const double next = _grades.firstOf(own.stage + 1);
    spans = {{next, first}, part(next, first, 0.6, 1)};
  } else {
    spans = {part(first, place, 0, 0.3), part(first, place, 0.3, 0.55)};
  }
  spans.push_back(part(first, place, 0.55, 0.8));
  spans.push_back(part(first, place, 0.8, 1));
  // The last span holds the places behind the player, down to the end of the grade.
  spans.push_back({place + 1.0, last});
  return spans;
}

std::string CrossArenaHost::bestOfTown() {
  // The id of a player ends with the number of the town. The underscore belongs to the comparison:
  // without it, town 2 would also match ids that end in "_12".
  const std::string own = "_" + std::to_string(_server.id());
  // Places come best first, so the first match is the town's best player. The result is empty when
  // nobody of this town is in the ranking.
  for (const std::string& id : contest().places(1, contest().size()))
    if (id.ends_with(own)) return id;
  return {};
}

// --- seasons

bool CrossArenaHost::areFightsOpen() {
  return !_seasons.resting() && CrossArena::stateOf(_server.world(), _seasons.now()) == CrossArenaState::kChallenge;
}

void CrossArenaHost::beginSeason(const ArenaSeason& season) {
  // The contest is fetched with the new season before restart(), so it exists even if nothing has
  // used it since the server started. Players enter the season only after the restart, because
  // enterSeason() stores the place they have by then.
  Contest& contest = this->contest(season);
  contest.restart(_server.world().config().row<"CrossArenaSeason">(season.id), season.number);
  _server.secret(kPopularity) = Value::map();
  _server.forEverybody([this](PlayerData& player) {
    if (player.at(path("season")).present()) enterSeason(player, _seasons.now());
  });
  // Players had a day to claim the town's reward. Now it comes by mail.
  const Value best = std::as_const(_server).secret(kBestOfTown);
  // Nothing is owed when no season has ended yet or when this reward was mailed before.
  if (best.isNull() || best["sent"].present()) return;
  // `best` is a copy, so it still describes the old season. Setting the mark ahead of the mails
  // keeps a repeated call from sending them twice.
  _server.secret(kBestOfTown).set("sent", 1);
  // The place comes from what endSeason() saved, as the ranking itself has been restarted above.
  // For the same reason the claims are looked up under the old season's number, not under
  // season.number.
  const CrossArenaGrades::Place reached{best["stage"].asInt(), best["rank"].asInt()};
  const Value reward = rewardContent(_server.world(), _grades.getReward(reached, "BestPlayerReward"));
  for (const std::string& id : contest.people())
    if (!_seasons.hasDone(id, "town", best["season"].integer()))
      sendMail(_server, id, "Mail_CrossArena_Town", mailData(reached), reward);
}

/// Ends a season: the present places are final. All players who have fought get the last day's reward and the season's.
void CrossArenaHost::endSeason(const ArenaSeason& season) {
  // Mornings on which the server was off are paid first.
  payDailyRewards(season, season.rests - 1);
  _server.get<Neighbours>().addNews({.occasion = "Season_World"});
  Contest& contest = this->contest(season);
  // If the clock was wrong, the town may have had this reward already.
  if (const Value& known = std::as_const(_server).secret(kBestOfTown);
      known["season"].integer() != season.number || !known["sent"].present()) {
    // The result is written down now because the next season restarts the ranking.
    // takeTownReward() reads it during the rest, and beginSeason() afterwards. An entry for this
    // season that is marked as sent stays untouched, or the mark would be lost and the reward
    // mailed again.
    const std::string best = bestOfTown();
    const CrossArenaGrades::Place reached = placeOf(best);
    _server.secret(kBestOfTown) =
        Value::map({{"season", season.number}, {"rid", best}, {"stage", reached.stage}, {"rank", reached.rank}});
  }
  for (const std::string& id : contest.people()) {
    // The order of the two conditions matters: markIfUnpaid() also marks, so it must not run for
    // somebody who has not fought in this season.
    if (!_seasons.hasDone(id, "totalTimes", season.number) || !_seasons.markIfUnpaid(season, id)) continue;
    const CrossArenaGrades::Place place = placeOf(id);
    // Both rewards go by the final place and travel in one mail. The daily one stands for the last
    // day, which payDailyRewards() leaves out.
    Value rewards = rewardContent(_server.world(), _grades.getReward(place, "SeasonRankReward"));
    append(rewards, rewardContent(_server.world(), _grades.getReward(place, "DailyRankReward")));
    sendMail(_server, id, "Mail_CrossArena", mailData(place), rewards);
  }
}

/// Begins a season for the player, and mails what was not taken in the last one.
void CrossArenaHost::enterSeason(PlayerData& player, const ArenaSeason& season) {
  // This makes the method harmless to repeat: within one season only the first call has an effect.
  if (player.at(path("season.number")).integer() == season.number) return;
  const CrossArena arena(player.world());
  // Rewards for grades are collected before the season and the stage are overwritten below, so
  // that they and the mail's text still follow the old season. Each one is marked in "grades."
  // like one taken by hand, which keeps it from being given again.
  Value left = Value::list();
  for (const CrossArenaPrize& reward : arena.getListRewardLevel()) {
    if (reward.state != CrossArenaRewardState::kRewardTrue) continue;
    append(left, rewardContent(_server.world(), reward.reward));
    player.set(path("grades." + std::to_string(reward.goal)), 1);
  }
  if (!left.empty()) sendMail(player, "Mail_CrossArena_Day", mailData(arena.getGrade()), left);
  // This needs the old season's number from the player's data, so it must precede the line that
  // writes the new season.
  _seasons.changeSeason(player, player.at(path("season.number")).integer(), season.number,
                        {"highest", "winTimes", "totalTimes", "town"});
  player.set(path("season"), writeFields(season));
  player.set(path("matrix"), _server.world().config().row<"CrossArenaSeason">(season.id)["BattleMatrix"]);
  // If the clock was wrong, this season's town reward may have been paid already.
  if (const Value& best = std::as_const(_server).secret(kBestOfTown);
      best["sent"].present() && best["season"].integer() == season.number)
    player.set(path("town"), 1);
  // Tries and cheers are filled only for somebody who has none stored, such as a newcomer. A new
  // season therefore gives no extra tries on top of what newDay() hands out.
  if (player.at(path("times")).isNull()) player.set(path("times"), arena.getMaxChallengeTimes());
  if (player.at(path("boosts")).isNull()) player.set(path("boosts"), arena.getMaxBoostTimes());
  storeGrade(player);
}

/// Runs each morning: notes who leads by now, and pays a reward for every place.
void CrossArenaHost::beginMorning() {
  const Value& begun = std::as_const(_server).secret(std::string(kPart) + ".season");
  if (begun.isNull() || _seasons.resting()) return;
  const std::vector<std::string> leader = contest().places(1, 1);
  const std::string first = leader.empty() ? std::string() : leader.front();
  // The entry is replaced only when somebody else leads, so `since` keeps the first morning on
  // which the present leader was seen in front. describe() counts the days from it.
  if (std::as_const(_server).secret(kLeader)["rid"].view() != first)
    _server.secret(kLeader) = Value::map({{"rid", first}, {"since", _server.world().serverMillis() / 1000}});
  payDailyRewards(_seasons.now(), _server.world().get<TimeUtil>().now());
}

/// Pays the daily reward for every place, once for each morning of the season that is not paid yet: for several after
/// the server was off. The last day is paid with the season.
void CrossArenaHost::payDailyRewards(const ArenaSeason& season, std::int64_t until) {
  const std::int64_t begins = season.begins, day = TimeUtil::kDaySeconds;
  // A payment from before this season counts as made at its beginning, so that no morning of an
  // earlier season is paid here.
  const std::int64_t paid = std::max(livedUpTo(std::as_const(_server).secret(kPaid), until, day - 1), begins);
  // Mornings are counted in whole days from the season's beginning, not from the last payment.
  // Paid up to 1 day and 100 seconds, and now at 3 days and 50 seconds, gives 3 - 1 = 2. At the
  // end of a season of 7 days, endSeason() passes one second less than 7 days, which gives 6 in
  // all and leaves the seventh to the season's mail.
  const std::int64_t mornings = (until - begins) / day - (paid - begins) / day;
  if (mornings <= 0) return;
  // Marked before the mails go out, and only when at least one morning is due.
  markLived(_server.secret(kPaid), until);
  for (const std::string& id : contest(season).people()) {
    if (!_seasons.hasDone(id, "totalTimes", season.number)) continue;
    // All missed mornings are paid by the present place, one mail for each, since no places of
    // earlier days are kept.
    const CrossArenaGrades::Place place = placeOf(id);
    for (std::int64_t i = 0; i < mornings; ++i)
      sendMail(_server, id, "Mail_CrossArena_Day", mailData(place),
               rewardContent(_server.world(), _grades.getReward(place, "DailyRankReward")));
  }
}

void CrossArenaHost::newDay(PlayerData& player) {
  if (player.at(path("season")).isNull()) return;
  const CrossArena arena(player.world());
  Value left = Value::list();
  // Rewards that are ready but not taken must be gathered before "score" and "boxes" are removed
  // below, because these record what was reached and what was taken.
  for (const CrossArenaPrize& reward : arena.getListRewardIntegral())
    if (reward.state == CrossArenaRewardState::kRewardTrue) append(left, rewardContent(_server.world(), reward.reward));
  if (!left.empty()) sendMail(player, "Mail_CrossArena_Day", mailData(arena.getGrade()), left);
  // Bought tries that were not used carry over, free ones do not: with a maximum of 5 and 2 bought
  // ones left, the day begins with 7. "paid" stays as it is for that reason, while "bought", the
  // count of today's purchases, starts anew.
  player.set(path("times"), arena.getMaxChallengeTimes() + player.at(path("paid")).integer());
  for (const char* field : {"bought", "score", "boxes"}) player.remove(path(field));
}

int CrossArenaHost::admit(PlayerData& player) {
  if (const int code = refuseLocked(player, "CrossArena")) return code;
  const ArenaSeason season = _seasons.now();
  // Entering the contest comes first, because enterSeason() ends by storing the player's place in
  // it.
  contest().enter(player);
  enterSeason(player, season);
  return 0;
}

/// Writes the present grade into the player's data. Victories in a row count within one grade.
void CrossArenaHost::storeGrade(PlayerData& player) {
  const CrossArenaGrades::Place place = placeOf(player.roleId());
  // Compares with the stored stage, so it must run before that is overwritten. "highest" below
  // only ever rises within a season, even when the player falls back.
  if (place.stage != player.at(path("stage")).integer()) player.remove(path("winTimes"));
  player.set(path("stage"), place.stage);
  player.set(path("rankInStage"), place.rank);
  if (place.stage > player.at(path("highest")).integer()) player.set(path("highest"), place.stage);
}

void CrossArenaHost::moveTo(PlayerData& player, int place) {
  // Whoever holds the place must be noted before the move, as that player's stored grade changes
  // too. Neighbours have no player data here to update.
  const std::vector<std::string> before = contest().places(place, place);
  contest().moveTo(player, place);
  storeGrade(player);
  for (const std::string& other : before)
    if (PlayerData* person = Neighbours::isNeighbour(other) ? nullptr : _server.player(other)) storeGrade(*person);
}

// --- what a player sees

void CrossArenaHost::addGrades(ArenaReport& report) const {
  for (ArenaReport::Side* side : {&report.attacker, &report.defender}) {
    // Both places are read before any field is written, since the ranks within the grades replace
    // the overall places in `before` and `rank`. Call this once for each report: a second call
    // would take rank 50 in a grade for the 50th place of all.
    const CrossArenaGrades::Place before = _grades.at(side->before), now = _grades.at(side->rank);
    side->stageBefore = before.stage;
    side->before = before.rank;
    side->stage = now.stage;
    side->rank = now.rank;
  }
}

ArenaReport CrossArenaHost::report(const Contest::Fight& fight) const {
  ArenaReport report = arenaReport(_server, fight, kPart);
  addGrades(report);
  return report;
}

CrossArenaNow CrossArenaHost::describe(PlayerData& player, bool otherRivals) {
  Contest& contest = this->contest();
  const auto side = [&](std::string_view id, const Value& team) {
    ArenaReport::Side side = arenaSide(_server, id, kPart, team);
    const CrossArenaGrades::Place place = placeOf(id);
    side.stage = place.stage;
    side.rank = place.rank;
    return side;
  };
  // Without open fights the list of rivals stays empty. The player's own side shows the team for
  // attacks, the rivals show the one for defence.
  CrossArenaNow now{.size = contest.size(),
                    .rivals = {},
                    .own = side(player.roleId(), team(player.roleId())),
                    .best = side(bestOfTown(), {}),
                    .members = {},
                    .popularity = popularity()};
  if (areFightsOpen())
    for (const Contest::Rival& rival : contest.rivals(player, otherRivals))
      now.rivals.push_back(side(rival.roleId, defence(rival.roleId)));
  // The first three show their teams only while nobody fights.
  for (const std::string& id : contest.places(1, kFirstPlaces))
    now.members.push_back(side(id, areFightsOpen() ? Value() : defence(id)));
  return now;
}

std::map<std::string, int> CrossArenaHost::popularity() const {
  return readFields<std::map<std::string, int>>(std::as_const(_server).secret(kPopularity));
}

void CrossArenaHost::describe(std::string_view roleId, Value& row) {
  const CrossArenaGrades::Place place = placeOf(roleId);
  row.set("stage", place.stage);
  row.set("rankInStage", place.rank);
  row.set("value", _seasons.combat(roleId, TeamType::kCrossArena));
  const Value& leader = std::as_const(_server).secret(kLeader);
  // Whole days only: 200000 seconds give 2. The leader is the one noted by beginMorning(), so
  // somebody who took the first place since then gets no "retainsDay" before the next morning.
  if (leader["rid"].view() == roleId)
    row.set("retainsDay", (_server.world().get<TimeUtil>().now() - leader["since"].integer()) / TimeUtil::kDaySeconds);
  if (Neighbours::isNeighbour(roleId)) return;
  const std::string head = _server.read(roleId, path("headImg")).text();
  if (head.empty()) return;
  row.set("headImg", head);
  row.set("avatar", _server.world().config().row<PlayerHeadRow>(head).model);
}

// --- fights

AnswerTo<CrossArenaAfterFight> CrossArenaHost::challenge(PlayerData& player, const ChallengedRival& met) {
  if (!areFightsOpen()) return kArenaChanged;
  if (player.at(path("times")).integer() <= 0) return codes::kNoTimesLeft;
  std::string rival = met.rivalId.value_or("");
  Contest::Way way = Contest::Way::Fight;
  if (met.reportId) {
    way = Contest::Way::Revenge;
    // For a revenge the server's own report decides who the rival is, whichever side the player
    // was on, and the id that the client sent is dropped. It stays empty when no report matches.
    rival.clear();
    for (const Contest::Fight& fight : contest().reports(player))
      if (std::to_string(fight.id) == *met.reportId)
        rival = fight.attacker == player.roleId() ? fight.defender : fight.attacker;
  } else if (placeOf(rival).rank != met.rivalRank.value_or(0)) {
    // Somebody has moved since the client loaded its list. The player is sent back before a try is
    // spent.
    return kRivalsChanged;
  }
  const std::optional<Contest::Fight> fight = contest().challenge(player, rival, way);
  if (!fight) return kRivalsChanged;

  // "paid" says how many of the tries left were bought, so it may never exceed "times". With 5
  // free and 2 bought ones, it stays 2 through five fights; the sixth leaves 1 try and lowers it
  // to 1.
  const double left = player.add(path("times"), -1);
  // Free tries are used before those that were bought.
  if (player.at(path("paid")).number() > left) player.set(path("paid"), left);
  player.add(path("score"), CrossArena(player.world()).getFightScore(fight->won));
  // One fight, even a lost one, is what makes a player eligible for the daily and the season's
  // rewards.
  player.add(path("totalTimes"), 1);
  // Fights against another grade don't change the victories in a row, so that players can try to rise.
  if (_grades.at(fight->rivalBefore).stage == _grades.at(fight->before).stage) {
    // The grades compared above are those before the fight, as a victory has already changed the
    // places.
    if (fight->won)
      player.add(path("winTimes"), 1);
    else
      player.remove(path("winTimes"));
  }
  // Comes after the count of victories: if the fight led into another grade, this clears the row.
  storeGrade(player);
  player.did({DeedKind::kArena, 1, {kPart}});
  noteBestFight(_server, contest(), *fight);
  // New rivals, because other grades may be open by now.
  return CrossArenaAfterFight{describe(player, true), {report(*fight), fight->records}};
}

// A repelled attack changes no places, so the defender only learns of a new report. After a defeat
// the new grade must be stored before the second push, which reads it from the player's data.
// "beaten" stays set until the player opens the reports.
void CrossArenaHost::afterAttack(PlayerData& defender, const Contest::Fight& fight) {
  defender.push(kPushNewReport, {});
  if (!fight.won) return;
  defender.set(path("beaten"), 1);
  storeGrade(defender);
  defender.push(kPushRankChange, {defender.at(path("stage")).asInt(), defender.at(path("rankInStage")).asInt()});
}

int CrossArenaHost::buyTimes(PlayerData& player) {
  if (!areFightsOpen()) return kArenaChanged;
  const CrossArena arena(player.world());
  // The price is taken before "bought" is raised below. If spend() refuses, nothing has changed.
  const int price = arena.getBuyChallengeCost(arena.getBuyChallengeTimes());
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), price}})) return code;
  for (const char* field : {"times", "paid", "bought"}) player.add(path(field), 1);
  return 0;
}

/// Cheers for somebody else, who becomes more popular. The player pays diamonds and gets gold for it.
AnswerTo<Cheered> CrossArenaHost::boost(PlayerData& player, const std::string& rid) {
  // There is no check for open fights, so cheering also works while the season rests. All refusals
  // come before the diamonds are spent.
  const CrossArena arena(player.world());
  if (!contest().placeOf(rid) || rid == player.roleId()) return codes::kBadRequest;
  if (arena.getBoostTimes() <= 0) return codes::kNoTimesLeft;
  const CrossArena::Boost boost = arena.getBoost();
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), boost.cost}})) return code;
  player.add(path("boosts"), -1);
  Value& popular = _server.secret(kPopularity);
  popular.set(rid, popular[rid].integer() + _server.world().config().constant("CrossArena_BoostCount").integer());
  return Cheered{give(player, Amounts{{std::string(CurrencyIdKind::kGold), boost.gold}}), popularity()};
}

// --- rewards

CrossArenaHost::Given CrossArenaHost::giveRewards(PlayerData& player, const std::vector<CrossArenaPrize>& rewards,
                                                  const std::string& taken, std::int64_t goal) {
  // A `goal` of 0 takes every reward that is ready. Each is marked under its own goal, such as
  // "boxes.30", before it is given. When nothing fits, because it was not reached, was taken
  // already or does not exist, the answer is a refusal.
  Value got = Value::list();
  for (const CrossArenaPrize& reward : rewards) {
    if (reward.state != CrossArenaRewardState::kRewardTrue || (goal && reward.goal != goal)) continue;
    player.set(path(taken + std::to_string(reward.goal)), 1);
    append(got, give(player, reward.reward));
  }
  if (got.empty()) return codes::kConditionMissing;
  return codes::Given{got};
}

CrossArenaHost::Given CrossArenaHost::takeScoreRewards(PlayerData& player, std::int64_t goal) {
  // newDay() removes all marks under "boxes.", so these rewards can be earned again each day.
  return giveRewards(player, CrossArena(player.world()).getListRewardIntegral(), "boxes.", goal);
}

CrossArenaHost::Given CrossArenaHost::takeGradeRewards(PlayerData& player, std::int64_t goal) {
  // Uses the same marks as enterSeason(), so what is taken here is not mailed later.
  return giveRewards(player, CrossArena(player.world()).getListRewardLevel(), "grades.", goal);
}

CrossArenaHost::Given CrossArenaHost::takeTownReward(PlayerData& player) {
  // The reward can be claimed only between two seasons. The mark set below is what beginSeason()
  // checks before it mails the reward to the rest.
  if (!_seasons.resting() || player.at(path("town")).present()) return codes::kConditionMissing;
  const Value& best = std::as_const(_server).secret(kBestOfTown);
  const std::string reward = _grades.getReward({best["stage"].asInt(), best["rank"].asInt()}, "BestPlayerReward");
  player.set(path("town"), 1);
  return codes::Given{give(player, reward)};
}

// --- reports

ArenaReportLists CrossArenaHost::reports(PlayerData& player) {
  // Opening the reports counts as having seen the defeat that afterAttack() noted.
  player.remove(path("beaten"));
  ArenaReportLists lists = arenaReports(_server, contest(), player, kPart);
  for (std::vector<ArenaReport>* list : {&lists.own, &lists.great})
    for (ArenaReport& report : *list) addGrades(report);
  return lists;
}

AnswerTo<protocol::arena::ShownFight> CrossArenaHost::watch(PlayerData& player, const std::string& reportId) {
  const std::optional<Contest::Fight> fight = findReport(_server, contest(), player, reportId);
  // The client's list may be from yesterday.
  if (!fight) return kFightForgotten;
  const Value records = contest().replay(*fight)["records"];
  // A fight can still be listed when its records are gone; both cases get the same answer.
  if (records.isNull()) return kFightForgotten;
  return protocol::arena::ShownFight{writeFields(ArenaFight{report(*fight), records})};
}

}  // namespace qel
