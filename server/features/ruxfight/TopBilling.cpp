/*
 * Holds a tournament each evening between people and simulated neighbours: single-hero rounds for
 * all entrants, then knock-out rounds for the best eight. An evening lives in `_evenings` under
 * its day and house, and its bouts in `_rounds` under that key plus the round. step() does one
 * small piece of work, a bout or the draw of a round, and advance() repeats it until the evening
 * has caught up with its clock. Both poll() and requests, which go through evening() first, drive
 * this, so a request finds the day begun. Odds and neighbours' worlds are caches in memory that
 * can be built again.
 */
#include "server/features/ruxfight/TopBilling.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <tuple>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/ruxfight.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/ruxfight/model/RuxBattle.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/features/arena/ArenaReports.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::ruxfight;
namespace codes = protocol::develop;

namespace {

// Up to kFirstRounds one hero fights and nobody drops out; after that, teams of up to three fight
// and the losers leave. kWings is no round: it is the form number for the reserves, above all real
// rounds.
constexpr int kFirstRounds = RuxFightPlan::kFristMatchMaxRound, kLastRound = RuxFightPlan::kLastRound;
constexpr int kWings = RuxFightPlan::kOver;
constexpr const char* kFunction = "RUX";
constexpr const char* kWatched = "billing.watched";  // a person's secret: {evening, watched: [index]}

/// Heroes by strength, the best first.
std::vector<std::string> bestHeroes(World& world) {
  // The strength is stored as a negative number so that plain ascending order puts the best first:
  // 500 and 300 become -500 and -300. Equal heroes are ordered by id, so the result does not
  // depend on the order of the hero list.
  std::vector<std::pair<double, std::string>> order;
  for (const auto& [id, hero] : world.get<HeroList>().getHeros())
    order.emplace_back(-hero->getCombat(GameEnvType::kRux), id);
  std::sort(order.begin(), order.end());
  std::vector<std::string> heroes;
  for (auto& [combat, id] : order) heroes.push_back(std::move(id));
  return heroes;
}

RuxTeam teamOf(World& world, const std::vector<std::string>& ids) {
  // Uses the heroes as they are now. An id that is no longer owned is left out, so the team can be
  // shorter than `ids`; `heroes` and `combats` are filled together and must stay parallel.
  RuxTeam team;
  for (const std::string& id : ids)
    if (const Hero* hero = world.get<HeroList>().getHeroById(id)) {
      team.heroes.push_back({id, hero->getLevel(), hero->getStar(), hero->getQuality()});
      team.combats.push_back(hero->getCombat(GameEnvType::kRux));
    }
  return team;
}

/// As it stood in a fight.
RuxTeam teamOf(const Value& side) {
  RuxTeam team;
  const Value heroes = teamCard(side);
  for (const Value& hero : heroes.items()) {
    team.heroes.push_back(readFields<RuxHero>(hero));
    team.combats.push_back(hero["combat"].number());
  }
  return team;
}

/// Ten heroes of a neighbour: one for each of the first rounds.
Value tenPlaces() { return Value::map({{"Martrix", Value::list({kFirstRounds})}, {"Substitution", 0}}); }

}  // namespace

// The poll callback keeps `this`, so the object must stay at its address for as long as the server
// polls.
TopBilling::TopBilling(Server& server)
    : _server(server), _plan(server.world()), _evenings(server, "billing"), _rounds(server, "billingRound") {
  server.onPoll([this] { poll(); });
}

// --- the clock

std::int64_t TopBilling::today() const { return RuxFightPlan::today(_server.world()); }

// Normally the seconds since midnight of the evening's day, so they run past a day's length for
// last night's. Once moveTo() or setSpeed() has set `real`, the evening stood at `played` at that
// moment and has run at `speed` since: played 72000, speed 60 and 10 real seconds later give
// 72600.
std::int64_t TopBilling::secondOf(const BillingEvening& evening) const {
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  if (!evening.real) return now - RuxFightPlan::midnight(_server.world(), evening.day);
  return evening.played + static_cast<std::int64_t>(static_cast<double>(now - evening.real) * evening.speed);
}

// The reverse of secondOf(). Rounding up keeps the moment from lying before the wanted second: 90
// seconds ahead at speed 60 is 1.5 real seconds, told as 2, while 1 would still show only 60
// seconds gone.
std::int64_t TopBilling::timeOf(const BillingEvening& evening, std::int64_t second) const {
  if (!evening.real) return RuxFightPlan::midnight(_server.world(), evening.day) + second;
  return evening.real + static_cast<std::int64_t>(std::ceil(static_cast<double>(second - evening.played) / evening.speed));
}

// Today's first evening is the sign that the day has been turned. If begin() fails because nobody
// was here, the next call goes through the old evenings again, which does no harm: closed ones are
// not closed twice.
void TopBilling::turnDay() {
  const std::int64_t today = this->today();
  if (_evenings.find(keyOf(today, 1))) return;
  for (const std::string& key : _evenings.ids()) {
    // std::stoll() reads the leading number and ignores the rest, so a key has to begin with its
    // day.
    const std::int64_t day = std::stoll(key);
    if (day >= today) continue;
    // Closing comes before erasing, because the boxes are worked out from the stored rounds. On
    // day 10 the evenings of day 9 are closed and kept, and those of day 8 and before are erased
    // with their rounds.
    if (!_evenings.find(key)->closed) close(key);
    if (day == today - 1) continue;  // last night can still be looked at
    for (int round = 1; round <= kLastRound; ++round) _rounds.erase(roundKey(key, round));
    _evenings.erase(key);
  }
  // Both caches belong to the old day: odds are stored by evening key, and a neighbour's world is
  // built once and not refreshed afterwards.
  _odds.clear();
  _papers.clear();
  begin(today, 1);
}

/// Nobody has seen an evening without people, so nobody fights it afterwards.
void TopBilling::close(const std::string& key) {
  // An evening with people or bets is fought to its end here without looking at the clock, so that
  // prizes and stakes are settled. The evening is looked up again for each check, since step()
  // edits it.
  const BillingEvening& evening = *_evenings.find(key);
  if (!evening.over && (evening.people() || !evening.bets.empty())) {
    // The server was off at its end.
    while (!_evenings.find(key)->over) step(key);
  }
  // Boxes that a person has not opened come as one mail with the rewards merged. They cannot be
  // opened as well, because openBoxes() deals with today's evening only.
  for (const Entrant& one : _evenings.find(key)->entrants) {
    PlayerData* player = Neighbours::isNeighbour(one.rid) ? nullptr : _server.player(one.rid);
    if (!player) continue;
    std::vector<Rewards> left;
    for (const auto& [round, rewards] : boxesOf(*player, key, one)) left.push_back(rewards);
    if (!left.empty()) sendMail(*player, "Mail_RUX_Boxes", {}, writeFields(RewardSystem::mergeRewards(left)));
  }
  // The boxes are not marked as opened, so this flag alone keeps turnDay() from mailing them again
  // when it meets the evening on the following day.
  _evenings.edit(key).closed = true;
}

void TopBilling::poll() {
  // Spreads a simulation over many polls so that none takes long: at 25 a poll, the 1000 evenings
  // of RuxOdds need 40 polls. Until takeOdds() the former chances stay in use.
  for (auto& [key, odds] : _odds) {
    constexpr int kSlice = 25;
    if (odds.running && odds.running->play(kSlice)) takeOdds(odds);
  }
  // The clock counts whole seconds, so the evenings are looked at once a second at most. While due
  // bouts remain, `_fighting` lifts that limit and each poll goes on with them.
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  if (now == _checked && !_fighting) return;
  _checked = now;
  _fighting = false;
  const std::int64_t today = this->today();
  // Houses are numbered from 1 without gaps, so the first missing one ends the loop.
  for (int house = 1; const BillingEvening* evening = _evenings.find(keyOf(today, house)); ++house) {
    // The short budget leaves a long round of fights to several polls. Whatever is left is noticed
    // just below: the round is due, but not all of it is fought.
    advance(keyOf(today, house), std::chrono::milliseconds(2));
    _fighting |= !evening->over && evening->fought < evening->round &&
                 secondOf(*evening) >= _plan.timesOf(evening->round).beginFightTime;
  }
}

// Catches up with the evening's clock. The budget is checked after a step, so one due step is done
// even with a tiny budget, and a long fight can overrun it. Callers must not take the evening to
// be fully caught up.
void TopBilling::advance(const std::string& key, std::chrono::microseconds budget) {
  const auto until = std::chrono::steady_clock::now() + budget;
  for (;;) {
    const BillingEvening& evening = *_evenings.find(key);
    if (evening.over) return;
    const bool fights = evening.fought < evening.round;
    // Three waits follow each other: a drawn round waits for its fights to begin, a fought one for
    // the start of the next, and the last one for its end. In round 0 nothing is left to fight, so
    // the start of round 1 is due.
    const std::int64_t due = fights                        ? _plan.timesOf(evening.round).beginFightTime
                             : evening.round == kLastRound ? _plan.timesOf(kLastRound).endTime
                                                           : _plan.timesOf(evening.round + 1).startTime;
    if (secondOf(evening) < due) return;
    step(key);
    if (std::chrono::steady_clock::now() >= until) return;
  }
}

// Needs an evening that exists and is not over. It does not ask whether the step is due: advance()
// checks that first, and close() leaves it out on purpose. While `fought` is behind `round` a bout
// is fought, otherwise the evening moves on.
void TopBilling::step(const std::string& key) {
  const BillingEvening& evening = *_evenings.find(key);
  if (evening.fought < evening.round) return fightNext(key);
  BillingEvening& changed = _evenings.edit(key);
  // The finished round has to be counted before the next is drawn, as the draw and the choice of
  // the eight rest on the standings. Round 0 has no bouts to count.
  if (changed.round > 0) changed.count(*_rounds.find(roundKey(key, changed.round)));
  if (changed.round == kLastRound) return finish(key);

  BillingEvening::Pairs pairs;
  const int round = changed.round + 1;
  if (round <= kFirstRounds) {
    // The draw gets all earlier rounds, so it can see who has met already. For round 1 the range
    // is 1 to 0, which gives an empty list.
    pairs = changed.pairUp(roundsOf(key, 1, round - 1), [this] { return _server.world().random().rand(); });
  } else if (round == kFirstRounds + 1) {
    // The eight are fixed here and kept for the table of the last rounds. There are always enough
    // places: begin() refuses fewer than eight entrants, and apply() never lowers their number.
    changed.eight.assign(changed.places.begin(), changed.places.begin() + 8);
    pairs = changed.pairEight();
  } else {
    // Winners of neighbouring bouts meet: bout 0 against 1, 2 against 3. Four bouts make two pairs
    // and two make one, so the order of bouts within a round is the tree itself and must not
    // change.
    const std::vector<BillingBout>& before = _rounds.find(roundKey(key, round - 1))->bouts;
    for (std::size_t i = 0; i + 1 < before.size(); i += 2) pairs.emplace_back(before[i].winner(), before[i + 1].winner());
  }
  BillingRound& next = _rounds.edit(roundKey(key, round));
  next = {};
  for (const auto& [attacker, defender] : pairs) {
    BillingBout bout;
    bout.fight.attacker = attacker, bout.fight.defender = defender;
    next.bouts.push_back(std::move(bout));
  }
  // `fought` still has the number of the round before, so from here on step() fights. The bouts
  // must be stored by now, because fightNext() and rivalsOf() look for them as soon as the round
  // counts.
  changed.round = round;
}

// A round that is not stored is left out, so a position in the result is not always a round
// number.
std::vector<const BillingRound*> TopBilling::roundsOf(const std::string& key, int from, int to) const {
  std::vector<const BillingRound*> rounds;
  for (int round = from; round <= to; ++round)
    if (const BillingRound* found = _rounds.find(roundKey(key, round))) rounds.push_back(found);
  return rounds;
}

// --- fights

void TopBilling::fightNext(const std::string& key) {
  // Fights one bout a call, the first that is not over. Finding that none is left takes a call of
  // its own, which ends the round: four bouts need five calls.
  const BillingEvening& evening = *_evenings.find(key);
  BillingRound& round = _rounds.edit(roundKey(key, evening.round));
  const auto next = std::find_if(round.bouts.begin(), round.bouts.end(), [](const BillingBout& bout) { return !bout.over; });
  if (next == round.bouts.end()) {
    _evenings.edit(key).fought = evening.round;
    return;
  }
  BillingBout& bout = *next;
  ContestFight& fight = bout.fight;
  // Set before anybody is looked up, so that a bout to which nobody comes is also done with.
  // Otherwise the next call would find the same bout again, without end.
  bout.over = true;
  Value attackers = sideOf(*evening.find(fight.attacker), evening.day, evening.round);
  Value defenders = sideOf(*evening.find(fight.defender), evening.day, evening.round);
  // In a first round such a bout stays without a winner, which the other methods recognise by a
  // negative `atkWin`. In the last rounds the better place decides: an attacker in place 2 goes on
  // against a defender in place 5.
  if (attackers.isNull() && defenders.isNull()) {
    // In the last rounds somebody has to go on.
    if (evening.round > kFirstRounds) bout.atkWin = evening.placeOf(fight.attacker) < evening.placeOf(fight.defender);
    return;
  }
  // The side that came wins with full health. The sides in `fight` stay null, and this is how the
  // rest of the code tells a walkover from a real fight: no report, no highlight, and no box for
  // the one who stayed away.
  if (attackers.isNull() || defenders.isNull()) return bout.decide(defenders.isNull(), 1, 1);
  // The planned beginning in milliseconds, not the present moment, so a round that is caught up
  // late still bears its proper time.
  fight.time = timeOf(evening, _plan.timesOf(evening.round).beginFightTime) * 1000;
  // Seeds, sides and rules are stored with the fight because watch() does not read a recording: it
  // has replayFight() run the fight again from them.
  fight.seeds = {_server.world().random().random(1, 1 << 30), _server.world().random().random(1, 1 << 30)};
  fight.attackers = std::move(attackers), fight.defenders = std::move(defenders);
  fight.battle = makeRuxConfig(_server.world(), evening.round <= kFirstRounds ? kRuxMode1V1 : kRuxMode3V3);
  fightOut(_server.world(), fight, kRuxPunish);
  // The share of health a side keeps, 300 of 1200 being 0.25. The lower bound of 1 avoids a
  // division by zero when a side has no maximum.
  const auto left = [&](const std::string& rid) {
    return fight.left[rid]["hp"].number() / std::max(fight.left[rid]["hpMax"].number(), 1.0);
  };
  bout.decide(fight.won, left(fight.attacker), left(fight.defender));
}

// A neighbour's forms are not saved but arranged again for each card and each fight, so his chance
// comes from hero and day and not from the server's random numbers. A person's forms are random,
// which is why apply() saves them with the entrant.
BillingForms TopBilling::formsOf(World& world, std::string_view rid, std::int64_t day) const {
  const Neighbour* neighbour = _server.get<Neighbours>().neighbour(rid);
  return arrangeForms(bestHeroes(world), [&](const std::string& hero) {
    return neighbour ? neighbour->lot("billing." + hero, day) : _server.world().random().rand();
  });
}

World* TopBilling::worldOf(const std::string& rid) const {
  // A person fights with his living world, so a hero he has improved since entering counts. Others
  // get a world built on first use and owned by `_papers`. The pointer must not be kept, as
  // turnDay() and finish() empty that cache.
  if (PlayerData* person = Neighbours::isNeighbour(rid) ? nullptr : _server.player(rid)) return &person->world();
  std::unique_ptr<World>& paper = _papers[rid];
  if (!paper) paper = _server.get<Neighbours>().worldOf(rid, tenPlaces());
  return paper.get();
}

/// Null when nobody comes.
Value TopBilling::sideOf(const Entrant& one, std::int64_t day, int round) const {
  World* found = worldOf(one.rid);
  if (!found) return {};
  World& world = *found;
  const BillingForms forms = one.forms.empty() ? formsOf(world, one.rid, day) : one.forms;
  const auto teamFor = [&](int number) {
    const auto found = forms.find(std::to_string(number));
    return found == forms.end() ? std::vector<std::string>() : found->second;
  };
  // A form can name heroes who are gone by now, so they are taken out first. If a last round has
  // one of three left, the first two owned reserves not yet in the team join him; in a first round
  // an empty form means that nobody comes.
  std::vector<std::string> heroes = teamFor(round);
  std::erase_if(heroes, [&](const std::string& id) { return !world.get<HeroList>().hasHero(id); });
  if (round > kFirstRounds)  // whoever waits in the wings fills the gaps
    for (const std::string& id : teamFor(kWings))
      if (constexpr std::size_t kTeam = 3; heroes.size() < kTeam && world.get<HeroList>().hasHero(id) &&
                                           std::find(heroes.begin(), heroes.end(), id) == heroes.end())
        heroes.push_back(id);
  if (heroes.empty()) return {};
  constexpr int kMiddle = 2;
  // Each hero is a wave of his own on the middle place, so a team fights one after another, in the
  // order of the form.
  std::vector<Team::Places> waves;
  for (const std::string& id : heroes) waves.push_back({{kMiddle, id}});
  Team team;
  team.setWaves(std::move(waves));
  return battlePlayerData(world, team, GameEnvType::kRux);
}

// A fight outside any evening: it is only returned, so it brings no points, boxes or report. Both
// sides use their form for the last round, arranged on the spot since these entrants have none
// saved.
ContestFight TopBilling::exhibition(const std::string& attacker, const std::string& defender) {
  ContestFight fight;
  fight.attacker = attacker, fight.defender = defender;
  fight.time = _server.world().serverMillis();
  fight.seeds = {_server.world().random().random(1, 1 << 30), _server.world().random().random(1, 1 << 30)};
  fight.attackers = sideOf({.rid = attacker}, today(), kLastRound);
  fight.defenders = sideOf({.rid = defender}, today(), kLastRound);
  fight.battle = makeRuxConfig(_server.world(), kRuxMode3V3);
  fightOut(_server.world(), fight, kRuxPunish);
  return fight;
}

// --- who comes

/// Of the people of the last three days; 0 when nobody was here.
double TopBilling::middleLevel() const {
  // In milliseconds, like the times in `neighbours.seen` that it is compared with.
  constexpr std::int64_t kThreeDays = 3LL * TimeUtil::kDaySeconds * 1000;
  const auto& town = _server.get<Neighbours>();
  std::vector<double> levels;
  for (const auto& [rid, seen] : _server.readAllSecrets("neighbours.seen"))
    if (_server.world().serverMillis() - seen.integer() < kThreeDays && town.canUse(rid, kFunction))
      levels.push_back(town.level(rid));
  if (levels.empty()) return 0;
  // With an even number this is the upper of the two middle levels: 10, 20, 30, 40 give 30.
  // nth_element() puts just that one in its place, which is cheaper than sorting.
  const auto middle = levels.begin() + static_cast<std::ptrdiff_t>(levels.size() / 2);
  std::nth_element(levels.begin(), middle, levels.end());
  return *middle;
}

// Neighbours count by their best hero at their level for the town's age in whole units. People
// count by the mean of their best heroes, one for each first round; with fewer heroes it is the
// mean of those, so 300 and 200 give 250. An unknown person has 0.
double TopBilling::strengthOf(std::string_view rid) const {
  const auto& town = _server.get<Neighbours>();
  if (const Neighbour* neighbour = town.neighbour(rid))
    return town.bestHero(*neighbour, neighbour->level(floorFixed(town.age()))).combat;
  PlayerData* player = _server.player(rid);
  if (!player) return 0;
  std::vector<std::string> best = bestHeroes(player->world());
  best.resize(std::min<std::size_t>(best.size(), kFirstRounds));
  double sum = 0;
  for (const std::string& id : best)
    sum += player->world().get<HeroList>().getHeroById(id)->getCombat(GameEnvType::kRux);
  return best.empty() ? 0 : sum / static_cast<double>(best.size());
}

/// Ten neighbours a little above the middle of the people, all others below it: who enters meets somebody of his size.
bool TopBilling::begin(std::int64_t day, int house, double level) {
  constexpr double kAbove = 1.08, kBelow = 0.75;
  constexpr int kStrong = 10;
  constexpr std::size_t kFewest = 8;  // for the last rounds
  // Without a level given, the people of the last days set it. If nobody was here there is no
  // measure, so no evening begins and the caller has to manage without one.
  if (level <= 0) level = middleLevel();
  if (level <= 0) return false;
  const auto& town = _server.get<Neighbours>();
  // A neighbour enters only one house a day. This needs all houses with lower numbers to exist,
  // since they are read without a check.
  std::set<std::string, std::less<>> taken;
  for (int other = 1; other < house; ++other)
    for (const Entrant& one : _evenings.find(keyOf(day, other))->entrants) taken.insert(one.rid);

  std::vector<std::tuple<int, double, std::string>> order;  // how well he fits, then by lot
  for (int number = 1; number <= Neighbours::kTown; ++number) {
    const std::string rid = town.roleId(number);
    if (taken.contains(rid)) continue;
    const double own = town.level(rid) / level;
    // Lower is better. At level 40, a neighbour of level 42 has 1.05 and gets 0, one of level 35
    // has 0.875 and gets 1, and one of level 45 has 1.125 and gets 2.
    const int fits = own > 1 && own <= kAbove ? 0 : own >= kBelow && own <= 1 ? 1 : 2;
    const double chance = town.neighbour(rid)->lot("billing", day);
    // Neighbours who fit are ordered by lot. The rest are ordered by distance, with 1 added for
    // the stronger: 0.7 becomes 0.3 and 1.125 becomes 1.125, so the weaker ones fill the list
    // before anybody who is far too strong.
    order.emplace_back(fits, fits == 2 ? std::abs(own - 1) + (own > 1 ? 1 : 0) : chance, rid);
  }
  std::sort(order.begin(), order.end());
  BillingEvening evening;
  evening.day = day;
  const auto places = static_cast<std::size_t>(_server.world().config().constant("RUX_Places").integer());
  // Those slightly above come first in the order, so the first ten of them by lot get in and
  // further ones are passed over. `strong` is counted only for them and only while places are
  // free.
  int strong = 0;
  for (const auto& [fits, chance, rid] : order)
    if (evening.entrants.size() < places && (fits != 0 || strong++ < kStrong))
      evening.entrants.push_back({.rid = rid, .strength = strengthOf(rid)});
  if (evening.entrants.size() < kFewest) return false;
  // Strongest first, with ties left in the order of the lot. Two things rest on this: the first
  // entrants become the listed ones, and apply() finds the weakest neighbour by searching from the
  // end.
  std::stable_sort(evening.entrants.begin(), evening.entrants.end(),
                   [](const Entrant& one, const Entrant& other) { return one.strength > other.strength; });
  // Listed neighbours can be bet on, and apply() never replaces them, so nobody's favourite
  // disappears from the evening.
  const auto listed = static_cast<std::size_t>(_server.world().config().constant("RUX_GambleOdds")["listed"].integer());
  for (std::size_t i = 0; i < std::min(listed, evening.entrants.size()); ++i) evening.entrants[i].listed = true;
  // Stored only when complete, so a failed begin() leaves no half-filled evening that turnDay()
  // would take for today's.
  _evenings.edit(keyOf(day, house)) = std::move(evening);
  return true;
}

std::string TopBilling::keyOf(const PlayerData& player, std::int64_t day) const {
  const Value& part = player.at(kPart);
  // The stored house is valid only for the day it was stored with. With day 10 and house 2, the
  // key for day 10 leads to house 2 and the key for day 11 to house 1, where everybody starts.
  return keyOf(day, part["day"].integer() == day ? static_cast<int>(part["house"].integer(1)) : 1);
}

std::string TopBilling::evening(PlayerData& player) {
  // The order matters: close the old days, make sure that today has an evening, then catch up, so
  // that the answer shows the present state. If nobody was here lately, the player's own level
  // sets the measure. An empty key means there is no evening, and callers have to check for it.
  turnDay();
  const std::int64_t day = today();
  if (!_evenings.find(keyOf(day, 1)) && !begin(day, 1, static_cast<double>(player.at("player.level").integer()))) return {};
  const std::string key = keyOf(player, day);
  advance(key);
  return key;
}

// --- what players ask

Answer TopBilling::enter(PlayerData& player) {
  const std::string key = evening(player);
  if (key.empty()) return Answer::refuse(kSweeping);
  if (!player.at(kPart + ".seen").present()) player.set(kPart + ".seen", 1);
  return writeFields(tell(player, key));
}

Answer TopBilling::apply(PlayerData& player) {
  std::string key = evening(player);
  if (key.empty()) return Answer::refuse(kSweeping);
  // All refusals come before the first change. The time for entering includes its first second but
  // not its last, and whoever is in his evening already is refused too.
  const BillingEvening& first = *_evenings.find(key);
  const std::int64_t second = secondOf(first);
  if (second < _plan.applyBegins || second >= _plan.applyEnds || first.find(player.roleId()))
    return Answer::refuse(kListClosed);
  ConfigReader& config = _server.world().config();
  const std::vector<std::string> best = bestHeroes(player.world());
  if (static_cast<std::int64_t>(best.size()) < config.constant("RUX_ApplyLimit").integer())
    return Answer::refuse(codes::kBadRequest);

  const std::int64_t day = today();
  // People can take only the places of neighbours who are not listed: with 100 places and 20
  // listed, a house has room for 80 people.
  const auto room = config.constant("RUX_Places").integer() - config.constant("RUX_GambleOdds")["listed"].integer();
  // Ends at the first house with room or at the first number without an evening, which begin()
  // then opens. People thus fill one house before the next, and the numbers stay without gaps.
  int house = 1;
  while (_evenings.find(keyOf(day, house)) && _evenings.find(keyOf(day, house))->people() >= room) ++house;
  key = keyOf(day, house);
  if (!_evenings.find(key) && !begin(day, house)) return Answer::refuse(kListClosed);

  BillingEvening& evening = _evenings.edit(key);
  // Searching from the end finds the weakest neighbour who may go, as begin() sorted the list by
  // strength and people are put in front.
  const auto weakest = std::find_if(evening.entrants.rbegin(), evening.entrants.rend(), [](const Entrant& one) {
    return Neighbours::isNeighbour(one.rid) && !one.listed;
  });
  // A reverse iterator's base() points one element behind it, so std::next() is needed to erase
  // the very neighbour that was found. If there is none to replace, the list simply grows by one.
  if (weakest != evening.entrants.rend()) evening.entrants.erase(std::next(weakest).base());
  evening.entrants.insert(evening.entrants.begin(), {.rid = player.roleId(),
                                                     .strength = strengthOf(player.roleId()),
                                                     .forms = formsOf(player.world(), player.roleId(), day)});
  // Only notes that the odds are out of date; oddsOf() starts the new simulation, so many entries
  // in a row do not each cost one.
  _odds[key].changed = true;
  player.set(kPart + ".day", day);
  player.set(kPart + ".house", house);
  Value answer = writeFields(tell(player, key));
  answer.set("playerInfo", ownTeams(key, player));
  return answer;
}

Answer TopBilling::teamUp(PlayerData& player, const Value& form) {
  const std::string key = evening(player);
  const BillingEvening* evening = key.empty() ? nullptr : _evenings.find(key);
  const Entrant* known = evening ? evening->find(player.roleId()) : nullptr;
  if (!known) return Answer::refuse(kNotListed);
  // Works on a copy that is saved only after the last check, so a refusal halfway changes nothing.
  // The request may hold just some of the forms; the others keep their teams.
  BillingForms forms = known->forms;
  for (const auto& [name, heroes] : form.members()) {
    const auto round = static_cast<int>(parseNumber(name).value_or(0));
    std::vector<std::string> team;
    for (const Value& id : heroes.items()) {
      team.push_back(id.text());
      if (!player.world().get<HeroList>().hasHero(team.back()) ||
          std::count(team.begin(), team.end(), team.back()) > 1)
        return Answer::refuse(codes::kBadRequest);
    }
    const std::size_t most = round <= kFirstRounds ? 1 : 3;
    // The comparison with the written number rejects names such as "01" or "1.5", which would
    // parse as 1 but be stored as a second form for the same round.
    if (round < 1 || round > kWings || team.size() > most || std::to_string(round) != name)
      return Answer::refuse(codes::kBadRequest);
    // An unchanged team is accepted even for a locked round, so a request may contain all forms
    // when only a later one has changed.
    if (forms[std::string(name)] == team) continue;
    if (round < firstOpen(*evening)) return Answer::refuse(kTeamsLocked);
    forms[std::string(name)] = std::move(team);
  }
  // Uses of a hero are counted over the whole set of forms, old and new, separately for the first
  // and the last rounds. The reserves do not count. With a limit of 2, a hero in three first
  // rounds refuses the whole request.
  std::map<std::string, int> firsts, finals;
  for (const auto& [name, team] : forms)
    if (const int round = std::stoi(name); round < kWings)
      for (const std::string& id : team) ++(round <= kFirstRounds ? firsts : finals)[id];
  const std::size_t owned = player.world().get<HeroList>().getHeros().size();
  const auto tired = [](const std::map<std::string, int>& used, int most) {
    return std::any_of(used.begin(), used.end(), [most](const auto& one) { return one.second > most; });
  };
  if (tired(firsts, mostRounds(owned)) || tired(finals, mostFinals(owned))) return Answer::refuse(kHeroTired);
  _evenings.edit(key).find(player.roleId())->forms = std::move(forms);
  return Value::map({{"playerInfo", ownTeams(key, player)}});
}

Answer TopBilling::autoTeamUp(PlayerData& player) {
  const std::string key = evening(player);
  const BillingEvening* evening = key.empty() ? nullptr : _evenings.find(key);
  const Entrant* known = evening ? evening->find(player.roleId()) : nullptr;
  if (!known) return Answer::refuse(kNotListed);
  const int from = firstOpen(*evening);
  if (from > kLastRound) return Answer::refuse(kTeamsLocked);
  // The saved forms and the first open round go along, so that the teams of rounds already locked
  // are known and need not be arranged again.
  BillingForms forms = arrangeForms(
      bestHeroes(player.world()), [this](const std::string&) { return _server.world().random().rand(); }, known->forms,
      from);
  _evenings.edit(key).find(player.roleId())->forms = std::move(forms);
  return Value::map({{"playerInfo", ownTeams(key, player)}});
}

// The lowest form number that may still change. In round 4 it is 4 up to and including the closing
// second, then 5. When all is over it lies above the reserves too, so nothing can be changed.
int TopBilling::firstOpen(const BillingEvening& evening) const {
  if (evening.over) return kWings + 1;
  if (evening.round == 0) return 1;
  return evening.round + (secondOf(evening) > _plan.timesOf(evening.round).stopFormTime ? 1 : 0);
}

Answer TopBilling::playerInfo(PlayerData& asking, const std::string& rid, bool today) {
  std::string key = evening(asking);
  if (key.empty()) return Answer::refuse(kSweeping);
  const BillingEvening& now = *_evenings.find(key);
  // Without `today`, the evening before is shown if the one asked about is not in today's list or
  // today's has not opened yet. Otherwise today's card is the answer in both cases.
  if (!today && (!now.find(rid) || _plan.statusAt(secondOf(now)) == RuxStatus::kNotOpen)) key = keyOf(asking, now.day - 1);
  const BillingEvening* evening = _evenings.find(key);
  const Entrant* one = evening ? evening->find(rid) : nullptr;
  if (!one) return Answer::refuse(codes::kBadRequest);
  return Value::map({{"playerInfo", writeFields(fullCardOf(key, *one))}});
}

Answer TopBilling::reports(PlayerData& player) {
  const std::string key = evening(player);
  Value reports = Value::list();
  const BillingEvening* evening = key.empty() ? nullptr : _evenings.find(key);
  // Shows the latest round that is fully fought, and in the last rounds still the final one of the
  // first rounds. Before any round is fought nothing is found for number 0, and the list stays
  // empty.
  const BillingRound* round = evening ? _rounds.find(roundKey(key, std::min(evening->fought, kFirstRounds))) : nullptr;
  const auto& town = _server.get<Neighbours>();
  if (round)
    for (const BillingBout& bout : round->bouts)
      reports.push(writeFields(RuxFightReport{bout.atkWin, town.resident(bout.fight.attacker).name,
                                              town.resident(bout.fight.defender).name, bout.atkScore, bout.defScore}));
  return Value::map({{"reports", reports}});
}

// --- boxes

int TopBilling::boxOf(const BillingEvening& evening, const Entrant& one, int round, const BillingBout& bout) const {
  // Gives 2 for a winner's box, 1 for a loser's, -1 for one already opened and 0 for none.
  // isKnown() comes first, so that a box does not reveal a result too early.
  if (!isKnown(evening, round) || bout.atkWin < 0) return 0;
  if (std::find(one.opened.begin(), one.opened.end(), round) != one.opened.end()) return -1;
  const bool won = bout.winner() == one.rid;
  if (!won && bout.fight.attackers.isNull()) return 0;  // he had sent nobody
  return won ? 2 : 1;
}

std::map<int, Rewards> TopBilling::boxesOf(PlayerData& player, const std::string& key, const Entrant& one) const {
  ConfigReader& config = player.world().config();
  const Value& rows = config.constant("RUX_Rewards");
  const ConsumeSystem effects(player.world());
  std::map<int, Rewards> boxes;
  // Collects only boxes that can still be opened, by round. The result decides the row, so a
  // victory in a last round reads "finalWin", and the player's own effects then change the
  // amounts.
  for (int round = 1; round <= kLastRound; ++round) {
    const BillingRound* fought = _rounds.find(roundKey(key, round));
    const BillingBout* bout = fought ? fought->of(one.rid) : nullptr;
    const int state = bout ? boxOf(*_evenings.find(key), one, round, *bout) : 0;
    if (state <= 0) continue;
    const bool final = round > kFirstRounds;
    const char* row = state == 2 ? (final ? "finalWin" : "win") : (final ? "finalLose" : "lose");
    boxes[round] = readFields<Rewards>(config.getDataByNameIdAndKey("Reward", rows[row].view(), "Content"));
    for (Reward& reward : boxes[round])
      reward.amount = effects.getProduce(ConsumeEffectType::kRuxBattleReward, reward.code).apply(reward.amount);
  }
  return boxes;
}

Answer TopBilling::openBoxes(PlayerData& player, int only) {
  const std::string key = evening(player);
  const BillingEvening* evening = key.empty() ? nullptr : _evenings.find(key);
  const Entrant* one = evening ? evening->find(player.roleId()) : nullptr;
  if (!one) return Answer::refuse(kNotListed);
  Value given = Value::map();
  // `only` picks one round, and 0 means all of them. The opened rounds are gathered in a copy and
  // saved after the loop; from then on boxOf() gives -1 for them, so a second request finds
  // nothing and is refused.
  std::vector<int> opened = one->opened;
  for (const auto& [round, rewards] : boxesOf(player, key, *one)) {
    if (only && round != only) continue;
    given.set(std::to_string(round), give(player, writeFields(rewards)));
    opened.push_back(round);
  }
  if (given.size() == 0) return Answer::refuse(codes::kBadRequest);
  _evenings.edit(key).find(player.roleId())->opened = std::move(opened);
  return only ? Answer(Value::map({{"rewards", given[std::to_string(only)]}})) : Answer(given);
}

// --- watching

const BillingBout* TopBilling::boutOf(std::string_view reportId) const {
  // An id is a round's key, a dot and the position of the bout. The last dot is the one that
  // counts, so the key may have dots of its own.
  const std::size_t dot = reportId.rfind('.');
  if (dot == std::string_view::npos) return nullptr;
  const BillingRound* round = _rounds.find(reportId.substr(0, dot));
  const auto at = parseNumber(reportId.substr(dot + 1));
  if (!round || !at || *at < 0 || *at >= static_cast<double>(round->bouts.size())) return nullptr;
  const BillingBout& bout = round->bouts[static_cast<std::size_t>(*at)];
  // Walkovers and bouts still to come have nothing to replay and count as not found.
  return bout.over && bout.fight.attackers.present() ? &bout : nullptr;
}

Answer TopBilling::watch(const std::string& reportId) {
  const BillingBout* bout = boutOf(reportId);
  const Value records = bout ? replayFight(_server.world(), bout->fight, kRuxPunish)["records"] : Value();
  if (records.isNull()) return Answer::refuse(codes::kBadRequest);
  ArenaReport report = arenaReport(_server, bout->fight, "tourData");
  report.reportId = reportId;
  return Value::map({{"fight", writeFields(ArenaFight{std::move(report), records})}});
}

Value TopBilling::show(const PlayerData& player, std::string_view reportId) const {
  const BillingBout* bout = boutOf(reportId);
  // Only the two who fought get their fight shown; others get null.
  if (!bout || !bout->isOf(player.roleId())) return {};
  const auto& town = _server.get<Neighbours>();
  return Value::map(
      {{"names", Value::list({town.resident(bout->fight.attacker).name, town.resident(bout->fight.defender).name})},
       {"won", bout->fight.won},
       {"fight", writeFields(bout->fight)}});
}

/// "" while there was none.
std::string TopBilling::lastEvening(const PlayerData& player) const {
  // Today's evening counts as soon as it is over; until then it is last night's, if that was
  // fought to its end.
  for (const std::int64_t day : {today(), today() - 1}) {
    const std::string key = keyOf(player, day);
    if (const BillingEvening* evening = _evenings.find(key); evening && evening->over) return key;
  }
  return {};
}

std::vector<RuxHighlight> TopBilling::highlightsOf(const std::string& key) const {
  const auto& town = _server.get<Neighbours>();
  std::vector<RuxHighlight> highlights;
  // Goes back from the final, so the most important fight gets index 1. Walkovers take no index,
  // while the report id uses the true position in the round, which is what boutOf() needs.
  for (int round = kLastRound; round > kFirstRounds; --round)
    if (const BillingRound* fought = _rounds.find(roundKey(key, round)))
      for (std::size_t i = 0; i < fought->bouts.size(); ++i)
        if (const BillingBout& bout = fought->bouts[i]; bout.fight.attackers.present())
          highlights.push_back({.index = static_cast<int>(highlights.size()) + 1,
                                .round = round,
                                .reportId = roundKey(key, round) + "." + std::to_string(i),
                                .winner = town.resident(bout.winner()).name,
                                .loser = town.resident(bout.loser()).name});
  return highlights;
}

Answer TopBilling::highlights(PlayerData& player) {
  // Called for its effect: it turns the day and catches up, so that an evening which has just
  // ended is found below.
  evening(player);
  const std::string key = lastEvening(player);
  if (key.empty()) return Value::map({{"wonderful", Value::list()}, {"watched", Value::list()}});
  Value answer = writeFields(tell(player, key));
  answer.set("wonderful", writeFields(highlightsOf(key)));
  const Value& watched = std::as_const(player).secret(kWatched);
  // What somebody has watched is stored with its evening, as the same indexes mean other fights on
  // another night.
  answer.set("watched", watched["evening"].view() == key ? watched["watched"] : Value::list());
  return answer;
}

Answer TopBilling::watchHighlight(PlayerData& player, const Value& params) {
  const std::string key = lastEvening(player);
  for (const RuxHighlight& one : highlightsOf(key)) {
    if (one.index != params["index"].integer() || one.reportId != params["reportId"].view()) continue;
    // The fight is marked as watched only after the replay has worked. Marks of an earlier evening
    // are thrown away first, and an index is entered once however often it is watched.
    Answer answer = watch(one.reportId);
    if (answer.resCode != GS_SUCCESS) return answer;
    Value& watched = player.secret(kWatched);
    if (watched["evening"].view() != key) watched = Value::map({{"evening", key}, {"watched", Value::list()}});
    std::vector<int> all = readFields<std::vector<int>>(watched["watched"]);
    if (std::find(all.begin(), all.end(), one.index) == all.end()) all.push_back(one.index);
    watched.set("watched", writeFields(all));
    answer.data.set("watched", watched["watched"]);
    return answer;
  }
  return Answer::refuse(codes::kBadRequest);
}

// --- how things stand

RuxFightPlayer TopBilling::cardOf(std::string_view rid) const {
  const auto& town = _server.get<Neighbours>();
  const Resident one = town.resident(rid);
  RuxFightPlayer card;
  card.rid = one.roleId, card.nickname = one.name, card.avatar = one.head, card.avatarFrame = one.headFrame;
  card.clubName = one.club, card.level = one.level, card.combatSum = one.combat;
  return card;
}

RuxFightPlayer TopBilling::fullCardOf(const std::string& key, const Entrant& one) const {
  const BillingEvening& evening = *_evenings.find(key);
  RuxFightPlayer card = cardOf(one.rid);
  card.online = _server.get<Neighbours>().online(one.rid) ? 1 : 0;
  card.wins = one.wins, card.loses = one.loses, card.score = one.points, card.rank = evening.placeOf(one.rid);
  World* world = worldOf(one.rid);
  if (!world) return card;
  for (const auto& [name, heroes] : one.forms.empty() ? formsOf(*world, one.rid, evening.day) : one.forms) {
    // Shows the heroes as they are now, not as they fought; rivalsOf() and bestThree() take theirs
    // from the stored fights.
    RuxTeam& team = card.formInfos[name] = teamOf(*world, heroes);
    const int round = std::stoi(name);
    const BillingRound* fought = round < kWings ? _rounds.find(roundKey(key, round)) : nullptr;
    const BillingBout* bout = fought ? fought->of(one.rid) : nullptr;
    // Leaves `win` untouched while the result is not yet public or nobody won. The reserves have
    // no round and so always end here.
    if (!bout || !isKnown(evening, round) || bout->atkWin < 0) continue;
    team.win = bout->winner() == one.rid ? 1 : 0;
  }
  return card;
}

Value TopBilling::ownTeams(const std::string& key, const PlayerData& player) const {
  const Entrant* one = _evenings.find(key)->find(player.roleId());
  return one ? writeFields(fullCardOf(key, *one)) : Value();
}

std::map<std::string, RuxRival> TopBilling::rivalsOf(const std::string& key, const Entrant& one) const {
  const BillingEvening& evening = *_evenings.find(key);
  std::map<std::string, RuxRival> rivals;
  for (int round = 1; round <= evening.round; ++round) {
    const BillingRound& pairs = *_rounds.find(roundKey(key, round));
    const BillingBout* bout = pairs.of(one.rid);
    if (!bout && round > kFirstRounds) break;
    // In a first round the entry is made even without a bout, so that the round is not missing. In
    // the last rounds the loop has ended by then, and tell() takes the missing entry as a sign
    // that the player is out.
    RuxRival& rival = rivals[std::to_string(round)];
    if (!bout) continue;
    const bool attacks = bout->fight.attacker == one.rid;
    rival.rivalRid = attacks ? bout->fight.defender : bout->fight.attacker;
    rival.rival = cardOf(rival.rivalRid);
    const Value& side = attacks ? bout->fight.defenders : bout->fight.attackers;
    // Before the bout the rival's team is worked out as it would come now; afterwards it is the
    // one that fought. A rival who stayed away has a null side and so an empty team.
    const RuxTeam team =
        teamOf(side.isNull() && !bout->over ? sideOf(*evening.find(rival.rivalRid), evening.day, round) : side);
    rival.rival.heroes = team.heroes, rival.rival.combats = team.combats;
    if (bout->over && bout->fight.attackers.present())
      rival.reportKey = roundKey(key, round) + "." + std::to_string(bout - pairs.bouts.data());
    if (isKnown(evening, round) && bout->atkWin >= 0) rival.result = bout->winner() == one.rid ? 1 : 0;
    rival.rewardState = boxOf(evening, one, round, *bout);
  }
  return rivals;
}

std::map<std::string, RuxMatch> TopBilling::treeOf(const std::string& key) const {
  const BillingEvening& evening = *_evenings.find(key);
  std::map<std::string, RuxMatch> tree;
  for (int round = kFirstRounds + 1; round <= evening.round; ++round) {
    const BillingRound& pairs = *_rounds.find(roundKey(key, round));
    for (std::size_t i = 0; i < pairs.bouts.size(); ++i) {
      const BillingBout& bout = pairs.bouts[i];
      // Numbers the bouts through all the last rounds: with four, two and one of them, the first
      // four get 1 to 4, the next two 5 and 6, and the final 7.
      RuxMatch& match = tree[std::to_string(tree.size() + 1)];
      match.atkRid = bout.fight.attacker, match.defRid = bout.fight.defender;
      // The pairs of a round show at once, but winner and report wait until the result may be
      // known.
      if (!isKnown(evening, round)) continue;
      match.atkWin = bout.atkWin;
      if (bout.fight.attackers.present()) match.battleReportId = roundKey(key, round) + "." + std::to_string(i);
    }
  }
  return tree;
}

std::vector<RuxFightPlayer> TopBilling::bestThree(const std::string& key) const {
  const BillingEvening& evening = *_evenings.find(key);
  std::vector<RuxFightPlayer> best;
  // Needs an evening that is over: only then are the places final and all the last rounds stored,
  // which are read here without a check.
  for (std::size_t place = 0; place < 3; ++place) {
    const std::string& rid = evening.places.at(place);
    best.push_back(cardOf(rid));
    best.back().rank = static_cast<int>(place) + 1;
    for (int round = kLastRound; round > kFirstRounds; --round) {
      const BillingBout* bout = _rounds.find(roundKey(key, round))->of(rid);
      // Looks for the latest real fight. Whoever won the final because nobody came is shown with
      // his team from the round before.
      if (!bout || bout->fight.attackers.isNull()) continue;
      best.back().heroes = teamOf(bout->fight.attacker == rid ? bout->fight.attackers : bout->fight.defenders).heroes;
      break;
    }
  }
  return best;
}

RuxFight::State TopBilling::tell(const PlayerData& player, const std::string& key) const {
  const BillingEvening& evening = *_evenings.find(key);
  RuxFight::State state;
  state.places = static_cast<int>(evening.entrants.size());
  state.round = evening.over ? RuxFightPlan::kOver : evening.round;
  state.status = evening.over ? RuxStatus::kShow : _plan.statusAt(secondOf(evening));
  // Outside a running round there are no stage times to tell, so they keep their defaults. All
  // moments go through timeOf(), so they are right for a moved or faster clock too.
  if (state.round >= 1 && !evening.over) {
    const RuxStageTime plan = _plan.timesOf(state.round);
    state.times = {timeOf(evening, plan.startTime), timeOf(evening, plan.stopFormTime),
                   timeOf(evening, plan.beginFightTime), timeOf(evening, plan.endTime)};
  }
  state.applyEndTime = timeOf(evening, _plan.applyEnds), state.betEndTime = timeOf(evening, _plan.betsEnd);
  state.matchStartTime = timeOf(evening, _plan.matchesBegin);
  for (const Entrant& one : evening.entrants)
    if (constexpr std::size_t kShown = 12; state.round == 0 && state.names.size() < kShown)
      state.names.push_back(_server.get<Neighbours>().resident(one.rid).name);
  if (const Entrant* own = evening.find(player.roleId())) {
    state.place = evening.placeOf(own->rid);
    state.rivals = rivalsOf(key, *own);
    const RuxFightPlayer teams = fullCardOf(key, *own);
    for (const auto& [round, team] : teams.getFirstTeam()) state.firstTeam[std::to_string(round)] = team;
    for (const auto& [number, team] : teams.getFinalTeam()) state.finalTeam[std::to_string(number)] = team;
    // No rival for the present round means that he was knocked out. Before round 1 nobody has a
    // rival yet, so that case is decided first below.
    const bool out = evening.over || !state.rivals.contains(std::to_string(evening.round));
    state.myStatus = evening.round == 0 ? RuxMyStatus::kApply : out ? RuxMyStatus::kGameOver : RuxMyStatus::kFighting;
  }
  state.finalMatchTree = treeOf(key);
  for (const std::string& rid : evening.eight) state.topEight.push_back(cardOf(rid));
  if (evening.over) state.top3 = bestThree(key);
  // Until the fights begin, last night's best three are shown.
  if (const std::string last = lastEvening(player); state.status <= RuxStatus::kApply && !last.empty())
    state.top3 = bestThree(last);
  return state;
}

// --- bets

void TopBilling::beginOdds(Odds& odds, const BillingEvening& evening) {
  std::vector<double> strengths;
  // The simulation knows entrants only by position, and the list may change while it runs. `next`
  // keeps the ids in the order of its strengths, so that takeOdds() can match them.
  odds.next.clear();
  for (const Entrant& one : evening.entrants) {
    odds.next.push_back(one.rid);
    // Whoever has come may have grown since, or hope that his weak teams say something about him.
    strengths.push_back(Neighbours::isNeighbour(one.rid) ? one.strength : strengthOf(one.rid));
  }
  odds.running = std::make_unique<BillingOdds>(std::move(strengths), _server.world().random().bits());
  odds.begun = _server.world().get<TimeUtil>().now();
  // Whoever enters from now on is missing from this run; apply() sets the mark again and so brings
  // about another.
  odds.changed = false;
}

void TopBilling::takeOdds(Odds& odds) {
  const std::vector<double> chances = odds.running->chances();
  odds.chances.clear();
  for (std::size_t i = 0; i < chances.size(); ++i) odds.chances[odds.next[i]] = chances[i];
  odds.running.reset();
}

std::vector<RuxFightOddPlayer> TopBilling::oddsOf(const PlayerData& player, const std::string& key) {
  constexpr std::int64_t kRest = 60;
  const BillingEvening& evening = *_evenings.find(key);
  Odds& odds = _odds[key];
  // A new simulation starts if there are no chances yet, or if somebody has entered and the last
  // one began at least 60 seconds ago. Never do two run for the same evening.
  if (!odds.running && (odds.chances.empty() ||
                        (odds.changed && _server.world().get<TimeUtil>().now() - odds.begun >= kRest)))
    beginOdds(odds, evening);
  // Only the very first list has to wait for the whole simulation, as there is nothing older to
  // show. Later runs are left to poll().
  if (odds.chances.empty()) {
    odds.running->play(BillingOdds::kEvenings);
    takeOdds(odds);
  }
  const Value& rules = _server.world().config().constant("RUX_GambleOdds");
  std::vector<std::pair<double, const Entrant*>> order;
  for (const Entrant& one : evening.entrants) {
    const auto chance = odds.chances.find(one.rid);
    if (one.listed || !Neighbours::isNeighbour(one.rid))
      order.emplace_back(chance == odds.chances.end() ? -1 : chance->second, &one);
  }
  std::stable_sort(order.begin(), order.end(), [](const auto& one, const auto& other) { return one.first > other.first; });
  const auto bet = std::find_if(evening.bets.begin(), evening.bets.end(),
                                [&](const BillingEvening::Bet& one) { return one.who == player.roleId(); });
  std::vector<RuxFightOddPlayer> list;
  for (const auto& [chance, one] : order) {
    const Resident who = _server.get<Neighbours>().resident(one->rid);
    RuxFightOddPlayer row{.rid = one->rid, .nickName = who.name, .headId = who.head, .frameId = who.headFrame};
    row.rank = static_cast<int>(list.size()) + 1;
    row.level = who.level;
    // The share divided by the chance, within its limits and rounded down to a tenth: 0.9 and 0.13
    // give 6.92, so 6.9. The lower bound for the chance avoids a division by zero. An entrant not
    // simulated yet has -1 and gets no odd, and bet() refuses him.
    if (chance >= 0)
      row.odd = floorFixed(std::clamp(rules["share"].number() / std::max(chance, 0.001), rules["lowest"].number(),
                                      rules["highest"].number()) * 10) / 10;
    // The player's own bet keeps showing the odd he staked at, which is also the one he is paid
    // by.
    if (bet != evening.bets.end() && bet->on == one->rid) row.bettingType = bet->type, row.odd = bet->odd;
    list.push_back(std::move(row));
  }
  return list;
}

/// The list on which he has staked something, else his own.
std::string TopBilling::betKey(const PlayerData& player) const {
  // All houses are searched because his house may change after the bet: he can stake on house 1
  // and then enter house 2.
  const std::int64_t day = today();
  for (int house = 1; const BillingEvening* evening = _evenings.find(keyOf(day, house)); ++house)
    for (const BillingEvening::Bet& bet : evening->bets)
      if (bet.who == player.roleId()) return keyOf(day, house);
  return keyOf(player, day);
}

Answer TopBilling::odds(PlayerData& player) {
  if (evening(player).empty()) return Answer::refuse(kSweeping);
  return Value::map({{"odds", writeFields(oddsOf(player, betKey(player)))}});
}

Answer TopBilling::bet(PlayerData& player, const std::string& rid, int type) {
  if (evening(player).empty()) return Answer::refuse(kSweeping);
  const std::string key = betKey(player);
  const BillingEvening& evening = *_evenings.find(key);
  const std::int64_t second = secondOf(evening);
  if (second < _plan.betsBegin || second >= _plan.betsEnd) return Answer::refuse(kBetsClosed);
  const std::vector<RuxFightOddPlayer> list = oddsOf(player, key);
  // A row has a betting type only for the player's own bet, so this allows one bet an evening.
  if (std::any_of(list.begin(), list.end(), [](const RuxFightOddPlayer& one) { return one.bettingType >= 0; }))
    return Answer::refuse(kOneBet);
  const auto on = std::find_if(list.begin(), list.end(), [&](const RuxFightOddPlayer& one) { return one.rid == rid; });
  if (on == list.end() || on->odd <= 0 || type < 0 || type > 1) return Answer::refuse(codes::kBadRequest);
  const Value& cost = stakeOf(type);
  // Payment comes after all other checks, so a refused bet costs nothing. The odd is saved with
  // the bet, and later simulations do not change what it pays.
  if (const int code = spend(player, Amounts{{cost["item"].text(), cost["Cost"].integer()}})) return Answer::refuse(code);
  _evenings.edit(key).bets.push_back({player.roleId(), rid, type, on->odd});
  return Value::map({{"odds", writeFields(oddsOf(player, key))}});
}

const Value& TopBilling::stakeOf(int type) const {
  return _server.world().config().constant(type == 1 ? "RUX_GambleSpecialCost" : "RUX_GambleNormalCost");
}

// --- the end

void TopBilling::finish(const std::string& key) {
  BillingEvening& evening = _evenings.edit(key);
  // The last rounds have to settle the first eight places before anything is sent, as the mails
  // and the bets read them. `over` then ends the loops in advance() and close().
  evening.rankEight(roundsOf(key, kFirstRounds + 1, kLastRound));
  evening.over = true;
  const Value& rewards = _server.world().config().constant("RUX_PlaceRewards");
  for (const Entrant& one : evening.entrants)
    if (PlayerData* player = Neighbours::isNeighbour(one.rid) ? nullptr : _server.player(one.rid)) {
      const int place = evening.placeOf(one.rid);
      sendMail(*player, "Mail_RUX", Value::map({{"rank", place}}), rankRewardOf(_server.world(), rewards, place));
    }
  for (const BillingEvening::Bet& bet : evening.bets) {
    PlayerData* player = _server.player(bet.who);
    if (!player) continue;
    const Value name = Value::map({{"name", _server.get<Neighbours>().resident(bet.on).name}});
    const Value& stake = stakeOf(bet.type);
    // Only a bet on the winner of the evening pays; second place is a loss.
    if (bet.on != evening.places.front()) {
      sendMail(*player, "Mail_RUX_BetLost", name);
      continue;
    }
    // The stake times the saved odd, rounded down: 25 at 1.3 give 32. The bet was paid for when it
    // was made, so this sum includes the stake.
    const auto won = static_cast<std::int64_t>(floorFixed(stake["Cost"].number() * bet.odd));
    sendMail(*player, "Mail_RUX_BetWon", name, Value::list({rewardEntry(stake["item"].view(), won)}));
  }
  tellTheTown(evening);
  _papers.clear();
}

void TopBilling::tellTheTown(const BillingEvening& evening) const {
  constexpr std::size_t kTold = 6;
  auto& town = _server.get<Neighbours>();
  const auto tell = [&](const std::string& rid, const char* occasion) {
    if (Neighbours::isNeighbour(rid))
      town.happened({.roleId = rid, .occasion = occasion, .facts = Value::map({{"rank", evening.placeOf(rid)}})});
  };
  tell(evening.places.front(), "BillingWon");
  // Whoever came second talks of it, and some of all the others.
  std::vector<std::string> others(evening.places.begin() + 1, evening.places.end());
  for (std::size_t told = 0; told < kTold && !others.empty(); ++told) {
    // The first turn takes index 0, who came second; the others are drawn. The lot is read as 1 to
    // the size, hence the subtraction. A person who is drawn uses up a turn without anything being
    // told.
    const std::size_t at =
        told == 0 ? 0 : static_cast<std::size_t>(_server.world().random().random(static_cast<int>(others.size()))) - 1;
    tell(others[at], "Billing");
    others.erase(others.begin() + static_cast<std::ptrdiff_t>(at));
  }
}

// --- for others

bool TopBilling::isListed(std::string_view rid) const {
  // Looks at the first house only, and no longer counts anybody once the evening is over.
  const BillingEvening* evening = _evenings.find(keyOf(today(), 1));
  return evening && !evening->over && evening->find(rid);
}

GuessBoard::Scene::Card TopBilling::lastEight() const {
  GuessBoard::Scene::Card card;
  for (const std::int64_t day : {today(), today() - 1}) {
    const BillingEvening* evening = _evenings.find(keyOf(day, 1));
    // Takes the first house's latest finished evening, today's before yesterday's; with neither,
    // the card stays empty. Strengths are those stored with the entrants.
    if (!evening || !evening->over) continue;
    for (const std::string& rid : evening->eight) card.fighters.push_back({rid, evening->find(rid)->strength});
    break;
  }
  return card;
}

std::vector<std::pair<std::string, int>> TopBilling::ranking() const {
  std::vector<std::pair<std::string, int>> ranking;
  for (const std::int64_t day : {today(), today() - 1}) {
    for (int house = 1; const BillingEvening* evening = _evenings.find(keyOf(day, house)); ++house)
      for (const std::string& rid : evening->places) ranking.emplace_back(rid, evening->find(rid)->points);
    if (!ranking.empty()) break;
  }
  // Puts all houses of one day into one list by points, not by the places won in the last rounds.
  // Equal points keep the order of house and place.
  std::stable_sort(ranking.begin(), ranking.end(), [](const auto& one, const auto& other) { return one.second > other.second; });
  return ranking;
}

// --- for makers

void TopBilling::moveTo(PlayerData& player, std::int64_t second) {
  const std::string key = evening(player);
  if (key.empty()) return;
  BillingEvening& evening = _evenings.edit(key);
  // Ties the present moment to the wanted second and leaves the speed as it is. Moving back
  // changes the clock only: rounds already drawn or fought stay.
  evening.real = _server.world().get<TimeUtil>().now(), evening.played = second;
  advance(key);
}

void TopBilling::setSpeed(PlayerData& player, double speed) {
  const std::string key = evening(player);
  if (key.empty()) return;
  BillingEvening& evening = _evenings.edit(key);
  // The present position has to be taken first, with the old start and speed; changing those
  // before would make the evening jump. The lower limit also keeps the speed from being 0, by
  // which timeOf() divides.
  evening.played = secondOf(evening);
  evening.real = _server.world().get<TimeUtil>().now(), evening.speed = std::clamp(speed, 0.1, 600.0);
}

void TopBilling::drawAnew(PlayerData& player) {
  const std::int64_t day = today();
  // Removes all of today's houses with their rounds, and the player's own entry, so that he can
  // enter again. moveTo() then finds no evening, has a new one drawn and puts it at the start of
  // entering.
  for (int house = 1; _evenings.find(keyOf(day, house)); ++house) {
    const std::string key = keyOf(day, house);
    for (int round = 1; round <= kLastRound; ++round) _rounds.erase(roundKey(key, round));
    _evenings.erase(key);
  }
  _odds.clear();
  player.remove(kPart);
  moveTo(player, _plan.applyBegins);
}

void TopBilling::lift(PlayerData& player) {
  constexpr int kSurely = 300;
  const std::string key = evening(player);
  if (key.empty()) return;
  // RuxOdds gives at most 30 points for a victory, so this equals ten of the best. Somebody who is
  // not an entrant gets nothing.
  if (Entrant* one = _evenings.edit(key).find(player.roleId())) one->points += kSurely;
}

}  // namespace qel
