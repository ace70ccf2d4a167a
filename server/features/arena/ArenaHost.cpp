/*
 * Runs one arena, either with a single contest or with one for each camp: its seasons, fights,
 * rewards and reports. A player comes in through admit(), which enters them into a contest and the
 * present season; the other methods then find that contest with contestOf(). When a season
 * changes, players who are online are moved at once, and the others at their next request. Prizes
 * wait in `_prizes` until their owner is moved, while the rest of a player's state lies in fields
 * under path(). Fights, sweeps and revenge share one challenge(), and finishFight() settles what
 * they cost and earn.
 */
#include "server/features/arena/ArenaHost.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/arena.h"
#include "protocol/develop.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/rank/model/Worship.h"
#include "server/core/Goods.h"
#include "server/core/Interval.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/features/arena/ArenaLooks.h"
#include "server/features/arena/ArenaReports.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::arena;
namespace codes = protocol::develop;

namespace {

// The Camp Arena has one contest for each camp, numbered from 0 to 3 for campOf().
constexpr int kCamps = 4;
// The best places, whose players the first screen shows, and before whom others bow.
constexpr int kFirstPlaces = 3;
// The item that buyTimes() takes in place of diamonds, one for each try.
constexpr const char* kTicket = "IM_ArenaTimes";

}  // namespace

// The season and prize stores are named from `_kind`, so it must stay declared ahead of them in
// the class. The callbacks keep `this`, so a host must not be copied or moved once it is built.
ArenaHost::ArenaHost(Server& server, ArenaSystemType type)
    : _server(server),
      _kind(ArenaKind::of(type)),
      _seasons(server, {.id = _kind.part,
                        .table = _kind.seasons,
                        .first = _kind.firstSeason,
                        .beginSeason = [this](const ArenaSeason& season) { beginSeason(season); },
                        .endSeason = [this](const ArenaSeason& season) { endSeason(season); }}),
      _prizes(server, std::string(_kind.part) + ".prize") {
  // Matches the stores of hearts, which like() names after the contest with ".great" at the end.
  server.canBeginAnew([](std::string_view secret) { return secret.ends_with(".great"); });
  resetBy(server, "Arena_ChallengeTimes", [this](PlayerData& player) { newDay(player); });
  // Players without a season have never been admitted and are left alone. For the others this is
  // cheap, as enterSeason() returns early while the season is the same.
  server.onEveryRequest([this](PlayerData& player) {
    if (player.at(path("season")).present()) enterSeason(player, _seasons.now());
  });
  server.onPoll([this, interval = Interval(1000)]() mutable {
    // Polling does not make contests: until the first is asked for, there is nothing to do.
    // `interval` keeps its state between calls, which is why the lambda is mutable.
    if (_contests.empty() || !interval.due(_server.world().serverMillis()) || _seasons.resting()) return;
    for (const auto& contest : _contests) contest->poll();
  });
}

// --- seasons

std::vector<std::unique_ptr<Contest>>& ArenaHost::contests(const ArenaSeason& season) {
  const bool camps = _kind.type == ArenaSystemType::kGroupArena;
  // Contests are made on first use. The loop starts at the present count, so later calls add none:
  // the Arena ends with one, the Camp Arena with four. The season matters just for contests made
  // here; existing ones learn of a new season through restart().
  for (int i = static_cast<int>(_contests.size()); i < (camps ? kCamps : 1); ++i)
    _contests.push_back(std::make_unique<Contest>(
        _server, Contest::Rules{.id = _kind.part + (camps ? "." + campOf(i) : std::string()),
                                // Neighbours who can use the Arena have a place in the Camp Arena, too.
                                .function = ArenaKind::of(ArenaSystemType::kArena).unlock,
                                .teamType = std::string(_kind.team),
                                .battle = _server.world().config().getRecordById(_kind.seasons, season.id),
                                .camp = camps ? campOf(i) : std::string(),
                                .team = [this](std::string_view id) { return team(id); },
                                .defence = [this](std::string_view id) { return defence(id); },
                                .onAttacked =
                                    [this](PlayerData& defender, const Contest::Fight& fight) {
                                      // `won` is the attacker's view, so a defence that held
                                      // leaves no mark. The mark stays until the player opens the
                                      // list in reports().
                                      if (!fight.won) return;
                                      defender.set(path("beaten"), 1);
                                      defender.push(kPushBeaten, {std::string(_kind.part)});
                                    },
                                .news = camps ? "Camp" : "Rank"}));
  return _contests;
}

// An empty or unknown camp gets the first contest. That is also how the Arena works, which has no
// other, and why the search may start at 1.
Contest& ArenaHost::contest(const std::string& camp) {
  auto& all = contests(_seasons.now());
  for (int i = 1; i < static_cast<int>(all.size()); ++i)
    if (campOf(i) == camp) return *all[static_cast<std::size_t>(i)];
  return *all.front();
}

Contest& ArenaHost::contestOf(PlayerData& player) { return contest(player.at("player.groupId").text()); }

void ArenaHost::beginSeason(const ArenaSeason& season) {
  // Contests kept from the last season still have its row, so each is restarted with the new row
  // and number before the players follow.
  for (const auto& contest : contests(season))
    contest->restart(_server.world().config().getRecordById(_kind.seasons, season.id), season.number);
  enterSeasonForAll();
}

/// Ends a season: the present places are final, and all players who have fought get a prize.
void ArenaHost::endSeason(const ArenaSeason& season) {
  // Prizes must be written before the players are moved, since enterSeason() hands them over.
  // markIfUnpaid() keeps a season that ends twice from paying twice.
  for (const auto& contest : contests(season))
    for (const std::string& id : contest->people())
      if (_seasons.hasDone(id, "best", season.number) && _seasons.markIfUnpaid(season, id))
        _prizes.edit(id) = {season.id, contest->placeOf(id)};
  enterSeasonForAll();
}

/// Takes all players who are online to the present season. For others enterSeason() runs when they are back.
void ArenaHost::enterSeasonForAll() {
  _server.forEverybody([this](PlayerData& player) {
    if (player.at(path("season")).present()) enterSeason(player, _seasons.now());
  });
}

/// Begins a season for the player, and mails what was not taken in the last one.
void ArenaHost::enterSeason(PlayerData& player, const ArenaSeason& season) {
  // This comes before the check of the season, so a player who is still in the finished one gets
  // the prize, too, and can take it while the arena rests. It is then erased from the store, so it
  // is handed over once.
  if (const Prize* waits = _prizes.find(player.roleId())) {
    player.set(path("prize"), writeFields(*waits));
    _prizes.erase(player.roleId());
  }
  if (player.at(path("season")).integer() == season.number) return;
  const Arena arena(player.world(), _kind.type);
  Value left = Value::list();
  // Gathered while the player's fields still belong to the old season, because changeSeason()
  // below replaces the best place and the steps taken.
  for (const ArenaRewardEntry& entry : arena.getArenaRewardList(ArenaRewardType::kRank)) {
    if (entry.status != ArenaRewardStatus::kFinishNotGet) continue;
    append(left, writeFields(arena.getRewards(entry)));
    // Marked as taken, because a clock that is put right may lead back to this season.
    player.set(path("steps." + std::to_string(entry.goal)), 1);
  }
  // The field is still there just when the player has not taken the prize with takePrize().
  const Value prize = player.at(path("prize"));
  if (prize.isMap()) append(left, rewardContent(_server.world(), arena.getSeasonReward()));
  if (!left.empty()) {
    // The mail names the final place if there is a prize, otherwise the best place that was
    // reached.
    const std::int64_t rank = prize.isMap() ? prize["rank"].integer() : arena.getCurHighestRank();
    sendMail(player, _kind.mail, Value::map({{"rank", rank}}), left);
  }
  const Value& row = _server.world().config().getRecordById(_kind.seasons, season.id);
  // These three fields belong to one season. Tries, score and boxes are not among them, as they
  // follow the day and are handled by newDay().
  _seasons.changeSeason(player, player.at(path("season")).integer(), season.number, {"best", "steps", "yesterday"});
  player.remove(path("prize"));
  player.set(path("season"), season.number);
  player.set(path("seasonId"), season.id);
  player.set(path("matrix"), row["BattleMatrix"]);
  // Just a newcomer gets a full set of tries. Others keep what they have left, so a new season
  // brings no extra ones within a day.
  if (player.at(path("times")).isNull()) player.set(path("times"), arena.getMaxChallengeTime());
}

// Score boxes last for a day, so those earned but not opened are mailed before the score and the
// marks are removed at the end.
void ArenaHost::newDay(PlayerData& player) {
  if (player.at(path("season")).isNull()) return;
  const Arena arena(player.world(), _kind.type);
  Value left = Value::list();
  for (const ArenaRewardEntry& entry : arena.getArenaRewardList(ArenaRewardType::kScore))
    if (entry.status == ArenaRewardStatus::kFinishNotGet) append(left, writeFields(arena.getRewards(entry)));
  if (!left.empty()) sendMail(player, _kind.mail, Value::map({{"rank", placeOf(player)}}), left);
  player.set(path("yesterday"), placeOf(player));
  // Free tries lapse, but paid ones are carried over. With 5 free tries a day and 2 paid ones
  // left, the player starts with 7, however many free ones were unused.
  player.set(path("times"), arena.getMaxChallengeTime() + player.at(path("paid")).integer());
  // Without `bought`, the price in diamonds starts from the bottom again. `paid` is left out on
  // purpose here, since it was just carried over.
  for (const char* field : {"bought", "score", "boxes", "worships"}) player.remove(path(field));
}

// Returns 0 if the player may enter, otherwise the code to answer with. The Camp Arena also asks
// for a camp, because contestOf() would put a player without one into the first contest.
int ArenaHost::admit(PlayerData& player) {
  if (const int code = refuseLocked(player, _kind.unlock)) return code;
  if (_kind.type == ArenaSystemType::kGroupArena && !player.at("player.groupId").present()) return codes::kLocked;
  const ArenaSeason season = _seasons.now();
  contestOf(player).enter(player);
  enterSeason(player, season);
  return 0;
}

int ArenaHost::placeOf(PlayerData& player) { return contestOf(player).placeOf(player.roleId()); }

void ArenaHost::moveTo(PlayerData& player, int place) {
  contestOf(player).moveTo(player, place);
  // The place is read back from the contest, so the best place follows where the player really
  // stands.
  noteBest(player, placeOf(player));
}

void ArenaHost::noteBest(PlayerData& player, int place) {
  const int best = Arena(player.world(), _kind.type).getCurHighestRank();
  // A smaller number is a better place, and 0 means none yet. With a best of 50, place 30 is
  // stored and place 60 changes nothing.
  if (best == 0 || place < best) player.set(path("best"), place);
}

// --- what a player sees

ArenaNow ArenaHost::describe(PlayerData& player, bool otherRivals) {
  Contest& contest = contestOf(player);
  const auto side = [&](std::string_view id, const Value& team) {
    ArenaReport::Side side = arenaSide(_server, id, _kind.part, team);
    side.rank = contest.placeOf(id);
    return side;
  };
  ArenaNow now{.season = _seasons.now(),
               .resting = _seasons.resting(),
               .rank = contest.placeOf(player.roleId()),
               .size = contest.size(),
               .rivals = {},
               .members = {},
               .own = side(player.roleId(), team(player.roleId()))};
  // No rivals are offered while the arena rests, as challenge() would refuse them. They appear
  // with their defence, whereas the player's own side above shows the attacking team.
  if (!now.resting)
    for (const Contest::Rival& rival : contest.rivals(player, otherRivals))
      now.rivals.push_back(side(rival.roleId, defence(rival.roleId)));
  // The first three show their teams only between seasons.
  for (const std::string& id : contest.places(1, kFirstPlaces))
    now.members.push_back(side(id, now.resting ? defence(id) : Value()));
  return now;
}

// --- fights

ArenaHost::FightAnswer ArenaHost::challenge(PlayerData& player, const ChosenRival& rival) {
  // `rid` is the rival's id, and `rival` the place on which the player saw them.
  return challenge(player, rival.rid, rival.rival, Contest::Way::Fight);
}

ArenaHost::FightAnswer ArenaHost::sweep(PlayerData& player, const ChosenRival& rival) {
  return challenge(player, rival.rid, rival.rival, Contest::Way::Sweep);
}

ArenaHost::FightAnswer ArenaHost::challenge(PlayerData& player, const std::string& rival, int place, Contest::Way way) {
  // Nothing is spent up to the end of these checks. The try is taken in finishFight(), so a
  // refusal costs none.
  if (_seasons.resting()) return kArenaChanged;
  Contest& contest = contestOf(player);
  if (!player.at(path("times")).present() || player.at(path("times")).integer() <= 0) return codes::kNoTimesLeft;
  // Refused when the rival has another place by now, because the player has chosen the place, too.
  if (way != Contest::Way::Revenge && contest.placeOf(rival) != place) return kRivalsChanged;
  if (way == Contest::Way::Sweep) {
    const auto combat = [&](std::string_view id) { return team(id)["combat"].number(); };
    // Only neighbours can be swept. A real player's team always gets to fight.
    const bool weak = Neighbours::isNeighbour(rival) &&
                      Arena(player.world(), _kind.type).canWipe(combat(player.roleId()), combat(rival));
    if (!weak) return codes::kConditionMissing;
  }
  const std::optional<Contest::Fight> fight = contest.challenge(player, rival, way);
  // The contest may still decline the fight. The client is then told that its rivals are out of
  // date, and the try is kept.
  if (!fight) return kRivalsChanged;
  return finishFight(player, *fight);
}

ArenaHost::FightAnswer ArenaHost::finishFight(PlayerData& player, const Contest::Fight& fight) {
  const Arena arena(player.world(), _kind.type);
  // add() gives the new count. With 5 tries, 2 of them paid, 4 are left and `paid` stays 2; with 2
  // tries, both paid, 1 is left and `paid` falls to 1.
  const double left = player.add(path("times"), -1);
  // Free tries are used before those that were bought.
  if (player.at(path("paid")).number() > left) player.set(path("paid"), left);
  player.add(path("score"), arena.getFightScore(fight.won));
  noteBest(player, fight.place);
  // Lost fights and sweeps count for tasks as well.
  player.did({DeedKind::kArena, 1, {_kind.part}});
  noteBestFight(_server, contestOf(player), fight);
  ArenaFight seen{arenaReport(_server, fight, _kind.part), fight.records};
  // A sweep has no battle, so both teams are added here: the player's unhurt, the rival's beaten.
  if (seen.report.isWipe)
    for (ArenaReport::Side* side : {&seen.report.attacker, &seen.report.defender}) {
      side->heroes = arenaHeroes(team(side->rid));
      for (ArenaReport::Hero& hero : side->heroes) hero.left = side == &seen.report.attacker;
    }
  // Described last, so that the answer shows the place and the rivals after the fight.
  return ArenaAfterFight{describe(player), std::move(seen), {}};
}

/// Sweeps with all tries that are left, as long as a rival on a higher place is weak enough.
ArenaHost::FightAnswer ArenaHost::sweepAll(PlayerData& player) {
  const int before = placeOf(player);
  int wins = 0;
  Value last;
  // Each win can change the player's place, so the rivals are drawn anew every round. The loop
  // ends when a round brings no win or the tries run out; every win uses one, so it cannot go on
  // forever.
  for (bool weaker = true; weaker && player.at(path("times")).integer() > 0;) {
    weaker = false;
    for (const Contest::Rival& rival : contestOf(player).rivals(player)) {
      // Relies on rivals() listing better places first: from here on, a win would gain nothing.
      if (rival.place > placeOf(player)) break;
      const Answer answer = challenge(player, rival.roleId, rival.place, Contest::Way::Sweep);
      // A rival who is too strong, or a real player, is refused at no cost, and the next one is
      // tried.
      if (answer.resCode != GS_SUCCESS) continue;
      weaker = true;
      ++wins;
      last = answer.data;
      break;
    }
  }
  if (!wins) return codes::kConditionMissing;
  // The answer is that of the last sweep, with the place from before the first. If two sweeps lead
  // from 40 to 35 and then to 31, the client sees a climb from 40 to 31 and 2 wins.
  last.edit("fight").edit("report").edit("attacker").set("before", before);
  last.set("wins", wins);
  return Answer(last);
}

ArenaHost::FightAnswer ArenaHost::revenge(PlayerData& player, const OneReport& report) {
  for (const Contest::Fight& fight : contestOf(player).reports(player))
    if (std::to_string(fight.id) == report.reportId)
      return challenge(player, fight.attacker == player.roleId() ? fight.defender : fight.attacker, 0,
                       Contest::Way::Revenge);
  return codes::kBadRequest;
}

int ArenaHost::buyTimes(PlayerData& player, const MoreTries& tries) {
  if (resting()) return kArenaChanged;
  const Arena arena(player.world(), _kind.type);
  // Without a count, one try is bought. The price in diamonds depends on how many were bought
  // already, and tickets do not add to that number, so they never make diamonds dearer.
  const int count = static_cast<int>(tries.times.value_or(1)), bought = arena.getBuyChallengeTimes();
  const bool ticket = tries.useTicket.value_or(false);
  const Amount price = ticket ? Amount{kTicket, count}
                              : Amount{std::string(CurrencyIdKind::kDiamond), arena.getBuyChallengeCost(bought, count)};
  // If the player cannot pay, nothing has changed yet.
  if (const int code = spend(player, {price})) return code;
  player.add(path("times"), count);
  // Counted apart from `times`, so that newDay() can carry over what is not used.
  player.add(path("paid"), count);
  if (!ticket) player.add(path("bought"), count);
  return 0;
}

// --- rewards

ArenaHost::Given ArenaHost::takeScoreReward(PlayerData& player, const ScoreBox& box) {
  return takeRewards(player, ArenaRewardType::kScore, box.score);
}

ArenaHost::Given ArenaHost::takeScoreRewards(PlayerData& player) {
  return takeRewards(player, ArenaRewardType::kScore, 0);
}

ArenaHost::Given ArenaHost::takeRankReward(PlayerData& player, const PlaceReached& place) {
  return takeRewards(player, ArenaRewardType::kRank, place.rank);
}

// A goal of 0 takes everything that is reached and not yet taken. Marks for score go to `boxes`,
// which newDay() clears, and those for places to `steps`, which last for the season.
ArenaHost::Given ArenaHost::takeRewards(PlayerData& player, ArenaRewardType type, std::int64_t goal) {
  const Arena arena(player.world(), _kind.type);
  const std::string taken = type == ArenaRewardType::kScore ? "boxes." : "steps.";
  Value rewards = Value::list();
  for (const ArenaRewardEntry& entry : arena.getArenaRewardList(type)) {
    if (entry.status != ArenaRewardStatus::kFinishNotGet || (goal && entry.goal != goal)) continue;
    player.set(path(taken + std::to_string(entry.goal)), 1);
    append(rewards, give(player, writeFields(arena.getRewards(entry))));
  }
  // The same answer covers a goal that is unknown, not reached or already taken.
  if (rewards.empty()) return codes::kConditionMissing;
  return codes::Given{rewards};
}

ArenaHost::Given ArenaHost::takePrize(PlayerData& player) {
  const Arena arena(player.world(), _kind.type);
  if (!arena.hasSeasonReward()) return codes::kConditionMissing;
  // Worked out while the prize is still on the player. The field goes before the goods are given,
  // so a second request finds no prize.
  const std::string reward = arena.getSeasonReward();
  player.remove(path("prize"));
  return codes::Given{give(player, reward)};
}

ArenaHost::Given ArenaHost::bow(PlayerData& player, const Bow& bow) {
  // The other bow() takes an empty id to mean all of the first places, so a request for one player
  // must name one.
  if (bow.rid.empty()) return codes::kBadRequest;
  return this->bow(player, bow.rid);
}

/// `worships`, {rid: 1}, has those before whom the player has bowed today.
ArenaHost::Given ArenaHost::bow(PlayerData& player, const std::string& rid) {
  Value rewards = Value::list();
  // Read before the loop, which fills `worships`.
  const bool first = player.at(path("worships")).empty();
  for (const std::string& id : contestOf(player).places(1, kFirstPlaces)) {
    if ((!rid.empty() && rid != id) || id == player.roleId() || player.at(path("worships")).has(id)) continue;
    // Others may have reached the first three places since the first bow.
    if (player.at(path("worships")).size() >= kFirstPlaces) break;
    player.set(path("worships." + id), 1);
    append(rewards, give(player, Worship(player.world()).reward()));
  }
  if (rewards.empty()) return codes::kNoTimesLeft;
  // Between seasons nobody can fight, but daily tasks ask for it. So the first bow counts as all fights of a day.
  if (first && _seasons.resting())
    player.did(
        {DeedKind::kArena, static_cast<double>(Arena(player.world(), _kind.type).getMaxChallengeTime()), {_kind.part}});
  return codes::Given{rewards};
}

// --- reports

std::vector<Contest::Fight> ArenaHost::bestFights(PlayerData& player) {
  return bestFightsOfDay(_server, contestOf(player));
}

ArenaReportLists ArenaHost::reports(PlayerData& player) {
  // The player sees the lost defences now, so the mark that onAttacked set is no longer needed.
  player.remove(path("beaten"));
  return arenaReports(_server, contestOf(player), player, _kind.part);
}

AnswerTo<ShownFight> ArenaHost::watch(PlayerData& player, const OneReport& report) {
  const auto fight = findReport(_server, contestOf(player), player, report.reportId);
  // The client's list may be from yesterday.
  if (!fight) return kFightForgotten;
  const Value records = contestOf(player).replay(*fight)["records"];
  // A report can outlast its battle: it is found, but replay() has no records for it.
  if (records.isNull()) return kFightForgotten;
  return ShownFight{writeFields(ArenaFight{arenaReport(_server, *fight, _kind.part), records})};
}

Value ArenaHost::reportForChat(PlayerData& player, const std::string& reportId) {
  return shownReport(_server, contestOf(player), player, reportId);
}

// No player is needed: the fight is read back from its fields, and the first contest can replay
// it, as all camps fight by the same season row.
Value ArenaHost::records(const Value& fight) { return contest().replay(readFields<Contest::Fight>(fight))["records"]; }

AnswerTo<Hearts> ArenaHost::like(PlayerData& player, const OneReport& report) {
  const std::string& id = report.reportId;
  const std::vector<Contest::Fight> fights = bestFights(player);
  // Just the best fights of the day can be liked, so an unknown id never gets an entry among the
  // hearts.
  if (std::ranges::none_of(fights, [&](const auto& one) { return std::to_string(one.id) == id; }))
    return codes::kBadRequest;
  Value& stored = _server.secret(contestOf(player).rules().id + ".great");
  Value& liked = player.secret(std::string(_kind.part) + ".liked");
  // Likes count for one day. The default of -1 makes a player who has never liked anything differ
  // from day 0, too, so the map is set up for them. Report ids are digits and cannot clash with
  // the key "day".
  if (liked["day"].integer(-1) != stored["day"].integer()) liked = Value::map({{"day", stored["day"]}});
  if (liked.has(id)) return codes::kAlreadyDone;
  liked.set(id, 1);
  const std::int64_t hearts = stored["hearts"][id].integer() + 1;
  stored.edit("hearts").set(id, hearts);
  return Hearts{hearts};
}

// --- how the player appears

AnswerTo<MottoNow> ArenaHost::setMotto(PlayerData& player, const Motto& motto) {
  return changeMotto(_server, player, _kind.part, motto.declareText);
}

int ArenaHost::setHead(PlayerData& player, const Head& head) {
  return changeArenaHead(player, _kind.part, head.headImg);
}

int ArenaHost::markRuleRead(PlayerData& player) {
  // Stores the season's number and not a mere flag, so the mark no longer matches when the next
  // season comes.
  player.set(path("tip"), player.at(path("season")));
  return 0;
}

codes::TeamReply ArenaHost::saveStrongestTeam(PlayerData& player) {
  // The same value is stored and sent back, so the client shows the team that the server will use.
  const Value team = TeamRules(player.world()).strongest(_kind.team).toValue();
  player.set(codes::kPlayer + "teams." + std::string(_kind.team), team);
  return {team};
}

}  // namespace qel
