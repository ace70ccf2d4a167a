/*
 * Takes two players from the queue through a ladder match, from the first news to the stored
 * result. poll() drives it: advance() looks at the phase, the clock and what both sides have done,
 * while the players' requests mostly note something in their Side for the next poll. The server
 * decides for neighbours and for people who let their time pass. LiveFights calls back when the
 * fight is over, and end() then moves the scores. A finished match stays in the list as kOver
 * until poll() erases it, so references to it hold that long.
 */
#include "server/features/ladder/LadderHost.h"

#include <algorithm>
#include <set>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "protocol/ladder.h"
#include "protocol/live.h"
#include "qel/battle/core/BattleRecords.h"
#include "qel/gameplay/ladder/model/LadderTasks.h"
#include "server/core/Goods.h"
#include "server/features/ladder/LiveFights.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::ladder;
namespace live = protocol::live;

namespace {

// Where keepResult() leaves the outcome of the player's last match: its ticket, the data, and
// whether it is still unseen. A newer result replaces the older one.
constexpr const char* kLastResult = "ladder.result";

// Milliseconds in which both players must join their match.
constexpr std::int64_t kJoinTime = 15000;
// Milliseconds after the time for choosing in which a choice still counts, because it was made in time but came late.
constexpr std::int64_t kLate = 1000;
// Milliseconds for which both players see both teams, before they arrange their own.
constexpr std::int64_t kShowTeams = 5000;
// Milliseconds after the time for arranging in which a player's team still counts.
constexpr std::int64_t kLastCall = 3000;
// Nobody is paid for a fight that a player leaves before this frame.
constexpr int kEarlyFrames = 20 * rules::kFramesPerSecond;

std::int64_t secondsOf(std::int64_t millis) { return millis / 1000; }

Value listOf(const std::vector<std::string>& texts) { return writeFields(texts); }

struct Combos {
  double points = 0, perfect = 0;
};
/// The energy points that a player's combo cards have cost, and the perfect timings; 0 without a fight.
Combos combosOf(const LiveFight* fight, const std::string& rid) {
  Combos combos;
  if (const Timeline* line = fight ? fight->battle().records().find(rid) : nullptr)
    for (const RecordedEvent& event : line->events)
      if (const auto* combo = event.as<record::Combo>()) {
        combos.points += combo->points;
        // The comparison adds 1 for a perfect timing and 0 for another grade.
        combos.perfect += combo->grade == comboGradeName(ComboGrade::Perfect);
      }
  return combos;
}

}  // namespace

LadderHost::LadderHost(Server& server)
    : _server(server), _seasons(server.get<LadderSeasons>()), _heroes(server.world()), _queue(server) {
  server.get<LiveFights>();
  server.onPoll([this] { poll(); });
  // A broken connection doesn't take the player out of the queue at once; it keeps real rivals
  // away until the next sign of life. A match goes on without the player.
  server.onLeaving([this](PlayerData& player) { _queue.noteDisconnected(player.roleId()); });
}

std::int64_t LadderHost::now() const { return steadyMillis(_server); }
int LadderHost::randomBetween(int from, int to) const { return _server.world().random().random(from, to); }
const Value& LadderHost::constant(std::string_view name) const { return _server.world().config().constant(name); }

// --- before a match

Answer LadderHost::season(PlayerData& player) {
  // Called here, too, because no new day begins when a clock is put right.
  _seasons.enterSeason(player);
  const LadderSeasons::Season season = _seasons.current();
  const auto standing = readFields<LadderStanding>(player.at(kInfo));
  Value told = Value::map({{"order", season.number},
                           {"begins", season.begins},
                           {"ends", season.ends},
                           {"rule", season.rule},
                           {"state", 0},
                           {"rank", 0}});
  if (LadderGrade(player.world(), standing.grade).isScoreTypeGrade())
    told.set("rank", _seasons.placeOf(player.roleId(), standing.score, season.number));
  if (_queue.contains(player.roleId())) told.set("state", 1);
  if (const Match* match = find(player.roleId())) {
    const Side& rival = rivalOf(*match, player.roleId());
    // The phases count from 0, so 2 means found, 3 choosing, 4 arranging and 5 fighting. That
    // leaves 0 for idle and 1 for waiting. kOver can't turn up, because find() skips it.
    told.set("state", static_cast<int>(match->phase) + 2);
    told.set("ticket", match->ticket);
    told.set("map", match->map);
    told.set("rival", rival.info);
  }
  const Value& last = std::as_const(player).secret(kLastResult);
  if (last["unseen"].boolean()) told.set("unseen", last["ticket"]);
  return told;
}

// --- finding each other

Answer LadderHost::match(PlayerData& player) {
  if (const int code = refuseLocked(player, LadderSeasons::kFunction)) return Answer::refuse(code);
  const Match* match = find(player.roleId());
  // After a broken connection the player may ask again, though a rival was found meanwhile.
  if (match && match->phase == Phase::kFound) return Value::map();
  // A player in a live fight is busy even if no match here knows of it.
  if (match || _server.get<LiveFights>().fightOf(player.roleId())) return Answer::refuse(kBusy);
  // Asking again while waiting starts the wait anew, with the present grade.
  _queue.join(player.roleId(), readFields<LadderStanding>(player.at(kInfo)).grade);
  return Value::map();
}

bool LadderHost::isBusy(std::string_view rid) const { return _queue.contains(rid) || find(rid); }

Answer LadderHost::cancel(PlayerData& player) {
  // Once a rival is found, the way out is leave(), which may count as an absence or a defeat.
  if (find(player.roleId())) return Answer::refuse(kBusy);
  _queue.leave(player.roleId());
  return Value::map();
}

bool LadderHost::noteSignOfLife(const PlayerData& player) {
  _queue.noteSignOfLife(player.roleId());
  return isBusy(player.roleId());
}

LadderHost::Side LadderHost::makeSide(const std::string& rid) const {
  const Resident who = _server.get<Neighbours>().resident(rid);
  Side side;
  side.rid = rid;
  side.person = !Neighbours::isNeighbour(rid);
  // A neighbour counts as there from the start, so advance() waits for real players alone.
  side.hasJoined = !side.person;
  side.standing = _seasons.standingOf(rid);
  // Taken once, when the match begins. end() reads a person's standing again but hands out this
  // info as it is, so the grade in it may be older.
  side.info = Value::map({{"rid", rid},
                          {"nickname", who.name},
                          {"headImg", who.head},
                          {"headFrame", who.headFrame},
                          {"level", who.level},
                          {"grade", side.standing.grade}});
  return side;
}

void LadderHost::begin(const std::string& a, const std::string& b) {
  auto match = std::make_unique<Match>();
  // The counter keeps two tickets apart that are made in the same millisecond.
  match->ticket = std::to_string(_server.world().serverMillis()) + "_" + std::to_string(++_tickets);
  match->rule = _seasons.current().rule;
  const Value& maps = constant("RTPK_Maps");
  // With 3 maps the draw is from 1 to 3, and less 1 it is an index from 0 to 2.
  match->map = maps.at(static_cast<std::size_t>(randomBetween(1, static_cast<int>(maps.size()))) - 1).text();
  match->sides = {makeSide(a), makeSide(b)};
  match->since = now();
  for (std::size_t i = 0; i < 2; ++i)
    if (match->sides[i].person)
      pushNews(_server.player(match->sides[i].rid), kMatched,
               Value::map({{"ticket", match->ticket}, {"map", match->map}, {"rival", match->sides[1 - i].info}}));
  // Added last, so that an exception further up leaves no half-made match in the list.
  _matches.push_back(std::move(match));
}

LadderHost::Match* LadderHost::find(std::string_view rid) const {
  // A finished match can still be in the list until the next poll. It is passed over here, so its
  // players can look for a new rival at once.
  for (const auto& match : _matches)
    if (match->phase != Phase::kOver && (match->sides[0].rid == rid || match->sides[1].rid == rid)) return match.get();
  return nullptr;
}

// --- the match

void LadderHost::poll() {
  // One pair at most is brought together in a poll; further pairs wait for the next one.
  _server.attempt([this] {
    if (const auto rivals = _queue.findRivals()) begin(rivals->first, rivals->second);
  });
  // Each match runs in an attempt of its own, so one that fails is dropped and the others still
  // advance.
  for (std::size_t i = 0; i < _matches.size(); ++i)
    if (!_server.attempt([&] { advance(*_matches[i]); })) _matches[i]->phase = Phase::kOver;
  // Matches are erased nowhere else. callOff(), leave() and end() go on using a match after it is
  // over, which works because the erasing waits until here.
  std::erase_if(_matches, [](const auto& match) { return match->phase == Phase::kOver; });
}

void LadderHost::advance(Match& match) {
  const std::int64_t passed = now() - match.since;
  if (match.phase == Phase::kFound) {
    const bool all = match.sides[0].hasJoined && match.sides[1].hasJoined;
    // Being complete counts more than the clock: if the second player joins at 15100 ms and no
    // poll has looked since 15000, the match still begins.
    if (all) enterStep(match, 0);
    if (!all && passed > kJoinTime) {
      // If both are missing, both are noted, each as the other's absent rival.
      for (const Side& side : match.sides)
        if (!side.hasJoined) _queue.noteMissed(side.rid, rivalOf(match, side.rid).rid);
      callOff(match);
    }
  } else if (match.phase == Phase::kChoosing) {
    choose(match);
  } else if (match.phase == Phase::kArranging) {
    arrange(match);
  } else if (match.phase == Phase::kFighting) {
    // When no live fight is left, it has failed without a result. Both are free for another match.
    const auto& fights = _server.get<LiveFights>();
    if (std::ranges::none_of(match.sides, [&](const Side& side) { return fights.fightOf(side.rid); })) callOff(match);
  }
}

void LadderHost::callOff(Match& match) {
  // No score moves and no result is stored, so the match counts for nothing.
  match.phase = Phase::kOver;
  for (const Side& side : match.sides)
    if (side.person) pushNews(_server.player(side.rid), kMatchFailed, Value::map());
}

Answer LadderHost::join(PlayerData& player, const std::string& ticket) {
  Match* match = find(player.roleId());
  // The ticket keeps a late request for an earlier match from joining the present one.
  if (!match || match->ticket != ticket) return Answer::refuse(kMatchOver);
  own(*match, player.roleId()).hasJoined = true;
  return Value::map();
}

/// How many heroes each side chooses in this step. In step 0 they are banned.
int LadderHost::picksOf(const Match& match) const {
  // Step 1 reads the first entry of Pick. If Ban is 2 and Pick is 1, 2, 0, the steps ask for 2
  // bans, then 1 and 2 heroes, and the 0 of step 3 ends the choosing in enterStep().
  const auto rule = _server.world().config().requireRow<"RTPKRule">(match.rule);
  return static_cast<int>(match.step == 0 ? rule["Ban"].integer()
                                          : rule["Pick"].at(static_cast<std::size_t>(match.step) - 1).integer());
}

void LadderHost::enterStep(Match& match, int step) {
  // Read before the phase changes below. Afterwards the first step would look like a later one and
  // be announced with the wrong push.
  const bool first = match.phase == Phase::kFound;
  match.phase = Phase::kChoosing;
  match.step = step;
  match.since = now();
  // Nothing is left to choose.
  if (picksOf(match) == 0) {
    match.phase = Phase::kArranging;
    // A neighbour is ready 11 to 20 seconds after the phase begins: 5000 ms of looking plus 6000
    // to 15000. A person's side gets a value as well, but arrange() doesn't use it.
    for (Side& side : match.sides) side.decidesAt = now() + kShowTeams + randomBetween(6000, 15000);
    return tellAll(match, live::kTeamupStart);
  }
  for (Side& side : match.sides) side.decidesAt = now() + randomBetween(1000, 4000);
  tellAll(match, first ? live::kBanpickStart : live::kConfirmPick);
}

std::vector<std::string> LadderHost::freeFor(const Match& match, const Side& side) const {
  std::vector<std::string> free = _heroes.all();
  // The rival's picks are not left out, so both sides may field the same hero. In step 0 newPicks
  // holds bans, and both may name the same one.
  std::erase_if(free, [&](const std::string& id) {
    const auto holds = [&](const std::vector<std::string>& list) { return std::ranges::find(list, id) != list.end(); };
    return holds(match.banned) || holds(side.picks) || holds(side.newPicks);
  });
  return free;
}

void LadderHost::chooseFor(const Match& match, Side& side) {
  // Fills up what is missing and keeps what the player has chosen: with 2 to choose and 1 chosen,
  // this runs once. The free heroes are looked up anew in each round, so none is taken twice.
  while (static_cast<int>(side.newPicks.size()) < picksOf(match)) {
    std::vector<std::string> chosen = side.picks;
    chosen.insert(chosen.end(), side.newPicks.begin(), side.newPicks.end());
    const std::vector<std::string> free = freeFor(match, side);
    // A ban is a plain draw, while a pick takes into account the heroes that the side already has.
    side.newPicks.push_back(match.step == 0
                                ? free[static_cast<std::size_t>(randomBetween(1, static_cast<int>(free.size()))) - 1]
                                : _heroes.choose(chosen, free, randomBetween(0, 1000)));
  }
}

void LadderHost::choose(Match& match) {
  // The constant is in seconds: with 20, a person's time runs out after 20 * 1000 + 1000 = 21000
  // ms.
  const std::int64_t time = constant("RTPK_PickTime").integer() * 1000 + kLate;
  bool news = false;
  for (Side& side : match.sides) {
    if (static_cast<int>(side.newPicks.size()) >= picksOf(match)) continue;
    // For a person the server chooses when the time is over, for a neighbour as soon as decidesAt
    // has come.
    if (side.person ? now() - match.since < time : now() < side.decidesAt) continue;
    chooseFor(match, side);
    news = true;
  }
  // Asked again after the loop, because chooseFor() may just have completed a side. Choices that
  // came through pick() count too, so a step can end long before its time is over.
  const auto done = [&](const Side& side) { return static_cast<int>(side.newPicks.size()) >= picksOf(match); };
  if (!done(match.sides[0]) || !done(match.sides[1])) {
    if (news) tellAll(match, live::kConfirmPick);
    return;
  }
  // Both have chosen, so everybody sees the heroes.
  for (Side& side : match.sides) {
    std::vector<std::string>& to = match.step == 0 ? match.banned : side.picks;
    // Bans of both sides go into one list, and a hero that both banned is in it once: 2 bans each
    // with one in common make 3. newPicks has to be emptied before enterStep(), whose news would
    // otherwise count the old choices in the new step.
    for (const std::string& id : std::exchange(side.newPicks, {}))
      if (std::ranges::find(to, id) == to.end()) to.push_back(id);
  }
  enterStep(match, match.step + 1);
}

Answer LadderHost::pick(PlayerData& player, const std::string& hero) {
  Match* match = find(player.roleId());
  if (!match || match->phase == Phase::kFound) return Answer::refuse(kMatchOver);
  // Too late: the server has chosen.
  if (match->phase != Phase::kChoosing) return Value::map();
  Side& side = own(*match, player.roleId());
  const std::vector<std::string> free = freeFor(*match, side);
  const bool full = static_cast<int>(side.newPicks.size()) >= picksOf(*match);
  // A choice beyond the number for this step gets the same refusal as a hero that is banned or
  // already chosen by this side.
  if (full || std::ranges::find(free, hero) == free.end()) return Answer::refuse(kHeroTaken);
  side.newPicks.push_back(hero);
  tellAll(*match, live::kConfirmPick);
  return Value::map();
}

/// What one side sees of the match. The rival's heroes are hidden until both have chosen.
Value LadderHost::stateFor(const Match& match, const Side& side) const {
  Value picks = Value::map(), done = Value::list();
  std::vector<std::string> out = match.banned;
  for (const Side& each : match.sides) {
    std::vector<std::string> shown = each.picks;
    // Compares addresses, so `side` must be an element of match.sides and no copy. With a copy,
    // players wouldn't see their own choices of this step.
    if (&each == &side) {
      // In step 0 the side's new choices are bans and belong to the heroes that are out.
      std::vector<std::string>& to = match.step == 0 ? out : shown;
      to.insert(to.end(), each.newPicks.begin(), each.newPicks.end());
    }
    picks.set(each.rid, listOf(shown));
    // The phase is asked first because picksOf() is 0 while the teams are arranged, and then both
    // sides would count as done.
    if (match.phase == Phase::kChoosing && static_cast<int>(each.newPicks.size()) >= picksOf(match))
      done.push(each.rid);
  }
  const auto rule = _server.world().config().requireRow<"RTPKRule">(match.rule);
  // The number of heroes that a side picks over the whole match: Pick 1, 2, 2 gives 5.
  std::int64_t most = 0;
  for (const Value& step : rule["Pick"].items()) most += step.integer();
  return Value::map({{"step", match.step},
                     {"ban", match.phase == Phase::kChoosing && match.step == 0},
                     {"pick", picksOf(match)},
                     {"left", picksOf(match) - static_cast<int>(side.newPicks.size())},
                     {"most", most},
                     {"seconds", constant(match.phase == Phase::kChoosing ? "RTPK_PickTime" : "RTPK_TeamUpTime")},
                     {"heroes", listOf(_heroes.all())},
                     {"picks", picks},
                     {"out", listOf(out)},
                     {"done", done}});
}

void LadderHost::tellAll(const Match& match, int push) const {
  for (const Side& side : match.sides)
    if (side.person) pushNews(_server.player(side.rid), push, stateFor(match, side));
}

/// Answers how many seconds of the time for choosing or arranging are over.
Answer LadderHost::secondsPassed(PlayerData& player) {
  const Match* match = find(player.roleId());
  if (!match || match->phase == Phase::kFound) return Answer::refuse(kMatchOver);
  // The whole time for arranging is over.
  if (match->phase == Phase::kFighting) return Value::map({{"passTime", constant("RTPK_TeamUpTime")}});
  // While arranging, the clock starts after the teams were shown: 7000 ms into the phase, 2
  // seconds have passed. At 3000 ms the difference is -2000, which is answered as 0.
  const std::int64_t passed = now() - match->since - (match->phase == Phase::kArranging ? kShowTeams : 0);
  return Value::map({{"passTime", secondsOf(std::max<std::int64_t>(0, passed))}});
}

Answer LadderHost::pickStatus(PlayerData& player) {
  Match* match = find(player.roleId());
  if (!match || match->phase == Phase::kFound) return Answer::refuse(kMatchOver);
  // The same view as in the pushed news, so a player who missed some can catch up.
  return stateFor(*match, own(*match, player.roleId()));
}

// --- the fight

Answer LadderHost::ready(PlayerData& player, const std::map<std::string, std::string>& team) {
  Match* match = find(player.roleId());
  // Too late: the server has arranged the team.
  if (match && match->phase == Phase::kFighting) return Value::map();
  if (!match || match->phase != Phase::kArranging) return Answer::refuse(kMatchOver);
  Side& side = own(*match, player.roleId());
  // The first team stands. A second one gets the same answer but changes nothing.
  if (!side.waves.isNull()) return Value::map();
  std::set<std::string> heroes;
  Value waves = Value::map();
  for (const auto& [cell, id] : team) {
    // A hero must be among the side's picks and stand in one cell only, and the cell must be a
    // whole number from 1 to kBFCapacity6: 0 and 2.5 are refused. A team may leave out heroes that
    // were picked.
    const bool picked = std::ranges::find(side.picks, id) != side.picks.end();
    const auto place = parseNumber(cell);
    if (!picked || !heroes.insert(id).second || !place || *place < 1 || *place > kBFCapacity6 ||
        *place != floorFixed(*place))
      return Answer::refuse(GS_BAD_REQUEST);
    waves.set(std::to_string(static_cast<int>(*place)), id);
  }
  if (waves.empty()) return Answer::refuse(GS_BAD_REQUEST);
  // Set after the whole team has passed, so a refused one leaves the side unready and the player
  // can try again. The fight starts at a later poll that finds both teams.
  side.waves = waves;
  tellReady(*match);
  return Value::map();
}

void LadderHost::arrangeFor(Side& side) const {
  const std::vector<std::string> heroes = _heroes.sortedForTeam(side.picks);
  side.waves = Value::map();
  // Heroes take the cells 1, 2, 3 and so on in their sorted order; those beyond the last cell stay
  // out.
  for (int cell = 1; cell <= std::min<int>(kBFCapacity6, static_cast<int>(heroes.size())); ++cell)
    side.waves.set(std::to_string(cell), heroes[static_cast<std::size_t>(cell) - 1]);
}

void LadderHost::tellReady(const Match& match) const {
  // Tells who is ready, but not with which team.
  Value ready = Value::list();
  for (const Side& side : match.sides)
    if (!side.waves.isNull()) ready.push(side.rid);
  for (const Side& side : match.sides)
    if (side.person) pushNews(_server.player(side.rid), live::kEmbattleReady, Value::map({{"ready", ready}}));
}

void LadderHost::arrange(Match& match) {
  // Counted from the start of the phase: with 30 seconds for arranging, the server steps in after
  // 5000 + 30000 + 3000 = 38000 ms.
  const std::int64_t time = kShowTeams + constant("RTPK_TeamUpTime").integer() * 1000 + kLastCall;
  for (Side& side : match.sides) {
    if (!side.waves.isNull()) continue;
    if (side.person ? now() - match.since < time : now() < side.decidesAt) continue;
    arrangeFor(side);
    tellReady(match);
  }
  if (!match.sides[0].waves.isNull() && !match.sides[1].waves.isNull()) fight(match);
}

void LadderHost::fight(Match& match) {
  match.phase = Phase::kFighting;
  World& world = _server.world();
  const double energy = world.config().requireRow<"RTPKRule">(match.rule)["Energy"].number();
  LivePlan plan;
  plan.ticket = match.ticket;
  plan.battleType = live::kLadderPvp;
  plan.seasonRule = match.rule;
  // For a real player who is away, the computer plays like one of the next lower grade.
  const auto strategy = [&](const Side& side) -> const Value& {
    // `person` counts as 1 here: a real player of grade 7 gets the hand of grade 6, and a
    // neighbour of grade 7 that of its own grade.
    return LadderGrade(world, side.standing.grade - side.person).getConfig()["Hand"];
  };
  plan.strategyA = strategy(match.sides[0]);
  plan.strategyB = strategy(match.sides[1]);
  plan.playerA = _heroes.side(match.sides[0].info, match.sides[0].waves, plan.strategyA, energy);
  plan.playerB = _heroes.side(match.sides[1].info, match.sides[1].waves, plan.strategyB, energy);
  // Keeps the ticket instead of a reference, since the match may be erased before the fight ends.
  // Then no ticket fits and nothing happens.
  plan.ended = [this, ticket = match.ticket](const LiveFight& fight, const Value&) {
    const BattleSimulator& battle = fight.battle();
    // Both must be true. At 30 frames a second, leaving at frame 599 is early and at 600 it is
    // not; a fight that is won before that frame still pays.
    const bool early = battle.result()->reason == "PLAYER_LEFT" && battle.frame() < kEarlyFrames;
    for (const auto& match : _matches)
      if (match->ticket == ticket) end(*match, battle.winners().front(), &fight, !early);
  };
  _server.get<LiveFights>().begin(std::move(plan));
}

bool LadderHost::leave(PlayerData& player) {
  // LiveFights is asked first, because a match in its fighting phase can't be given up here.
  if (_server.get<LiveFights>().leave(player.roleId())) return true;
  Match* match = find(player.roleId());
  if (!match || match->phase == Phase::kFighting) return false;
  const std::string rival = rivalOf(*match, player.roleId()).rid;
  if (match->phase == Phase::kFound) {
    // Before the choosing no score is at stake, so leaving counts like not turning up.
    _queue.noteMissed(player.roleId(), rival);
    callOff(*match);
    return true;
  }
  // From the choosing on, giving up is a defeat: the scores move, but nobody is paid.
  end(*match, rival, nullptr, false);
  // Sent after end(), so the stored result is there when the players ask for it.
  const Value result =
      Value::map({{"ticket", match->ticket}, {"winner", rival}, {"reason", "PLAYER_LEFT"}, {"detail", "surrender"}});
  for (const Side& side : match->sides)
    if (side.person) pushNews(_server.player(side.rid), live::kResult, Value::map({{"resultData", result}}));
  return true;
}

// --- results

Value LadderHost::moveAndPay(const Side& side, LadderStanding after, bool won, bool pays) {
  PlayerData* player = personOf(side);
  if (!player) return {};
  // Taken from the player's own data as it is now, whatever count `after` brought along.
  after.paidMatchesLeft = player->at(kInfo + ".paid").asInt();
  after.played = true;
  Value reward;
  // With 1 paid match left, this one is paid and 0 remain. From then on the score still moves, but
  // the reward stays null and end() leaves it out of the result.
  if (pays && after.paidMatchesLeft > 0) {
    --after.paidMatchesLeft;
    reward = give(*player, constant(won ? "RTPK_RewardWin" : "RTPK_RewardLose").text());
  }
  player->set(kInfo, writeFields(after));
  // A player who gives up at once has not fought.
  if (won || pays) {
    // The loser of an unpaid match gets neither this deed nor an absence struck off; the winner
    // gets both.
    player->did({kLadderDeed, 1, {"match"}});
    _queue.noteFought(side.rid);
  }
  if (won) player->did({kLadderDeed, 1, {"win"}});
  return reward;
}

/// What both players see of one side in the result of the match.
Value LadderHost::describe(const Side& side, const LadderStanding& after, bool won, const LiveFight* fight) {
  // `side` still holds the standing from before the match, and `after` the one that follows from
  // it. Without a fight, energy and deaths are 0.
  return Value::map({{"win", won ? 1 : 0},
                     {"grade", side.standing.grade},
                     {"score", side.standing.score},
                     {"newScore", after.score},
                     {"newGrade", after.grade},
                     {"useEnergy", combosOf(fight, side.rid).points * 1000},
                     {"deadHeroCnt", fight ? fight->battle().summary().players[side.rid].unitsDeath : 0}});
}

void LadderHost::end(Match& match, std::string_view winner, const LiveFight* fight, bool pays) {
  match.phase = Phase::kOver;
  // A new season may have begun since the two found each other.
  for (Side& side : match.sides)
    if (side.person) side.standing = _seasons.standingOf(side.rid);
  Value results = Value::map();
  std::array<Value, 2> rewards;
  for (std::size_t i = 0; i < 2; ++i) {
    const Side& side = match.sides[i];
    // If `winner` names neither side, both have lost.
    const bool won = side.rid == winner;
    const LadderStanding after = afterMatch(_server.world(), side.standing, won);
    results.set(side.rid, describe(side, after, won, fight));
    rewards[i] = moveAndPay(side, after, won, pays);
    const double perfect = combosOf(fight, side.rid).perfect;
    if (PlayerData* player = personOf(side); player && perfect > 0) player->did({kLadderDeed, perfect, {"perfect"}});
  }
  // A second loop, because each stored result shows both sides and `results` is complete only now.
  // keepResult() also needs the standing that moveAndPay() has written.
  for (std::size_t i = 0; i < 2; ++i) {
    Value data = Value::map({{"fightResult", Value::map({{"results", results}})},
                             {"status", static_cast<int>(match.sides[i].standing.status)},
                             {"rival", match.sides[1 - i].info}});
    if (!rewards[i].isNull()) data.set("reward", rewards[i]);
    keepResult(match.sides[i], match.ticket, std::move(data), pays);
  }
}

/// Stores the result with the player's new standing, until the player asks for it.
void LadderHost::keepResult(const Side& side, const std::string& ticket, Value data, bool pays) {
  PlayerData* player = personOf(side);
  if (!player) return;
  const LadderStanding now = _seasons.standingOf(side.rid);
  data.set("series", writeFields(now.series));
  // True if the early end cost the player a payment. Without paid matches left there was none to
  // lose, so it is false.
  data.set("tooShort", !pays && now.paidMatchesLeft > 0);
  if (LadderGrade(_server.world(), now.grade).isScoreTypeGrade())
    data.set("rank", _seasons.placeOf(side.rid, now.score, now.season));
  player->secret(kLastResult) = Value::map({{"ticket", ticket}, {"data", data}, {"unseen", true}});
}

Answer LadderHost::result(PlayerData& player, const std::string& ticket) {
  const Value& last = std::as_const(player).secret(kLastResult);
  // Just the last result is kept, so the ticket of an earlier match is refused.
  if (last.isNull() || last["ticket"].text() != ticket) return Answer::refuse(kMatchOver);
  // Written the first time only. The data stays, so the player can ask for the same ticket again.
  if (last["unseen"].boolean()) player.secret(kLastResult).set("unseen", false);
  return last["data"];
}

}  // namespace qel
