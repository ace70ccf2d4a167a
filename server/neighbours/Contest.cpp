/*
 * Keeps an order of places for which people and neighbours fight, and plays the neighbours'
 * attacks hour by hour. load builds the order in memory from its stored text or begins a new one,
 * and storeOrder writes it back after a change. `_order` lists indexes into `_members` by place,
 * each member knows his own place, and `_byId` finds him, so these have to change together. A
 * person's challenge leads from offered rivals through a simulated battle to new places and a
 * stored report; poll drives the neighbours, whose fights among themselves are settled by chance
 * alone.
 */
#include "server/neighbours/Contest.h"

#include <algorithm>
#include <set>
#include <sstream>
#include <utility>

#include "common/Fields.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/gameplay/chat/model/ChatOccasionRow.h"
#include "server/core/Archive.h"
#include "server/core/Lived.h"
#include "server/core/Server.h"
#include "server/neighbours/Meetings.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

constexpr std::int64_t kHourMillis = 3'600'000;
// After a longer standstill poll drops the hours before these, so a server that was off for a
// month plays only the last 168.
constexpr int kMostHoursToCatchUp = 7 * 24;
// How many of a player's latest fights are kept, to be read and watched.
constexpr std::size_t kKeptReports = 10;
// Neighbours attack a player no more today after so many attacks, or so many that he has lost, and not at all when he
// was away for so many days.
constexpr int kAttacksADay = 3, kLossesADay = 2, kPeaceAfterDays = 2;

/// Each rival is drawn from between two multiples of the person's own place, the highest first.
struct Reach {
  double low, high;
};
// For a person at place 100 these are 50 to 62, 66 to 76, 82 to 95, 108 to 120 and 130 to 150:
// three better rivals and two worse.
constexpr Reach kReach[] = {{0.50, 0.62}, {0.66, 0.76}, {0.82, 0.95}, {1.08, 1.2}, {1.3, 1.5}};

/// What duelBattle reads of a season.
Value battleRules(const Value& season) {
  // The fight carries its own copy of these fields, so it can be replayed by its old rules after
  // restart has brought others.
  Value rules = Value::map();
  for (const char* field : {"StageBattleConfig", "BattleMatrix", "VictoryConditions", "AiRules"})
    rules.set(field, season[field]);
  return rules;
}

Value healthLeft(const BattleSimulator& battle) {
  // Sides keep their health as totals, heroes as a share of their own maximum. A hero without a
  // maximum is left out, which also avoids a division by zero, and a dead one counts as 0 whatever
  // his health says.
  const BattleSummary summary = battle.summary(true);
  Value left = Value::map();
  for (const auto& [id, side] : summary.players)
    left.set(id, Value::map({{"hp", side.hpTotal}, {"hpMax", side.hpMaxTotal}, {"heroes", Value::map()}}));
  for (const auto& [id, hero] : summary.units)
    if (hero.hpMax > 0) left.edit(hero.owner).edit("heroes").set(hero.heroId, hero.dead ? 0 : hero.hp / hero.hpMax);
  return left;
}

/// What a neighbour who was attacked remembers of the fight.
Value storyOf(const ContestFight& fight) {
  // It was close when the winner kept less than this share of his health.
  constexpr double kClose = 0.25;
  // `left` is keyed by role id, so the winner's id finds his side. Of 1000 health, 249 left is
  // close and 250 is not.
  const Value& winner = fight.left[fight.won ? fight.attacker : fight.defender];
  const bool close = winner["hp"].number() < kClose * winner["hpMax"].number();
  return Value::map({{"won", fight.won ? 1 : 0}, {"close", close ? 1 : 0}});
}

}  // namespace

// Reads no order yet; the first call of load does that.
Contest::Contest(Server& server, Rules rules)
    : _town(server.get<Neighbours>()), _server(server), _rules(std::move(rules)), _stored(server, "contest") {}

// --- the order

const Contest::StoredContest& Contest::load() {
  const StoredContest* stored = _stored.find(_rules.id);
  // The flag belongs to the stored entry, not to this object. Whenever the entry has lost it, the
  // members in memory are thrown away and built again from the text.
  if (stored && stored->isLoaded) return *stored;
  // No real day, so newDay can't take its early way out and works out everything for the new
  // members.
  _day = -1;
  _members.clear();
  _order.clear();
  _byId.clear();
  if (stored) {
    // Ids stand in the order of places, and add gives places in that order. One without '_' is the
    // bare number of a neighbour of this town, as storeOrder shortens it, and roleId makes it
    // whole again.
    std::istringstream order(stored->order);
    for (std::string id; order >> id;)
      add(id.find('_') == std::string::npos ? _town.roleId(static_cast<int>(parseNumber(id).value_or(0))) : id);
    // Combat and tries are not part of the text, so they are worked out again here.
    newDay();
    stored->isLoaded = true;
    return *stored;
  }
  // With nobody stored, newDay supplies the whole first field; only then is there something to
  // sort.
  newDay();
  sortByStrength();
  StoredContest& begun = _stored.edit(_rules.id);
  // The contest begins with this hour, so poll has no earlier ones to catch up on.
  begun.hour = _server.world().serverMillis() / kHourMillis;
  begun.isLoaded = true;
  storeOrder();
  return begun;
}

/// Call this before changing `_members` or `_order`. Then a request that is undone undoes that change, too.
Contest::StoredContest& Contest::change() {
  // Memory has to match the stored entry before either is altered.
  load();
  return _stored.edit(_rules.id);
}

void Contest::storeOrder() {
  std::string order;
  // The end of all ids in this town: "_1".
  const std::string own = _town.roleId(0).substr(2);
  for (const std::size_t member : _order) {
    // A neighbour of this town loses his first character and the town's ending, so with "_1" only
    // the number in between is stored. Everybody else keeps the full id, whose '_' tells load to
    // leave it alone.
    std::string_view id = _members[member].roleId;
    if (_members[member].neighbour && id.ends_with(own)) id = id.substr(1, id.size() - 1 - own.size());
    if (!order.empty()) order += ' ';
    order += id;
  }
  _stored.edit(_rules.id).order = std::move(order);
}

void Contest::add(std::string_view roleId) {
  // Somebody who is in already keeps his place, and nothing is added twice. The index is the one
  // that he gets two lines below.
  if (!_byId.emplace(roleId, _members.size()).second) return;
  _order.push_back(_members.size());
  // `_order` has grown by now, so its size is the last place: with 40 members before, the new one
  // has index 40 and place 41.
  _members.push_back({std::string(roleId), _town.neighbour(roleId), static_cast<int>(_order.size())});
}

/// Works out the neighbours' combat for today, and lets those join at the end who have come to the level for it.
void Contest::newDay() {
  const auto day = static_cast<std::int64_t>(floorFixed(_town.age()));
  // Days are counted by the town's age, and the rest runs once for each.
  if (day == _day) return;
  _day = day;
  // The towns that take part have consecutive numbers, beginning with this server's own.
  for (int town = _server.id(); town < _server.id() + _rules.towns; ++town) {
    const auto taken = std::ranges::count_if(_members, [&](const Member& member) {
      return member.neighbour && member.roleId.ends_with("_" + std::to_string(town));
    });
    // `best` limits the neighbours of each town, those from earlier days included; 0 means no
    // limit.
    if (_rules.best && taken >= _rules.best) continue;
    std::vector<std::pair<double, std::string>> strongest;
    for (int number = 1; number <= Neighbours::kPerTown; ++number) {
      const std::string id = _town.roleId(number, town);
      if (_byId.contains(id) || !_town.canUse(id, _rules.function)) continue;
      if (_rules.belongs && !_rules.belongs(id)) continue;
      if (_rules.camp.empty() || _rules.camp == Neighbours::campOf(number))
        strongest.emplace_back(-_town.combat(id), id);
    }
    // Combat was negated, so the strongest come first. Equal ones are ordered by id, because pairs
    // compare their second part then.
    std::ranges::stable_sort(strongest);
    const std::size_t all = strongest.size();
    const std::size_t wanted = _rules.best ? std::min(all, static_cast<std::size_t>(_rules.best - taken)) : all;
    // The wanted ones are spread evenly over the `among` strongest. With 3 wanted among 10, the
    // indexes are 0, 10 / 3 = 3 and 20 / 3 = 6. When `among` is no larger than `wanted`, simply
    // the strongest are taken. With none wanted the loop doesn't run, so nothing is divided by 0.
    const std::size_t from = std::min(all, std::max(wanted, static_cast<std::size_t>(_rules.among)));
    for (std::size_t i = 0; i < wanted; ++i) add(strongest[i * from / wanted].second);
  }
  for (Member& member : _members) {
    // A person's combat is asked for when a fight needs it, since it may change within the day.
    if (!member.neighbour) continue;
    member.combat = _town.combat(member.roleId);
    // The chance of an attack in one hour, from a base of three a day. A zeal of 1 and a bravery
    // of 0.5 give 3 * 1 * 1 / 24 = 0.125; a zeal of 0 still leaves a fifth of that.
    member.tries = 3 * (0.2 + 0.8 * member.neighbour->zeal(_town.age())) * (0.5 + member.neighbour->brave()) / 24;
  }
}

void Contest::sortByStrength() {
  // Worked out once for each member and indexed like `_members`, so the comparison below only
  // looks numbers up. With `peopleBeginLast` a person counts as 0 and falls behind every neighbour
  // with some combat.
  std::vector<double> combats;
  for (const Member& member : _members)
    combats.push_back(_rules.peopleBeginLast && !member.neighbour ? 0 : _town.combat(member.roleId));
  // Stable, so members of equal combat keep the order they had, as people do who all count as 0.
  std::ranges::stable_sort(_order, [&](std::size_t a, std::size_t b) { return combats[a] > combats[b]; });
  // The places that members carry have to follow the new order.
  for (std::size_t i = 0; i < _order.size(); ++i) _members[_order[i]].place = static_cast<int>(i) + 1;
}

void Contest::restart(Value battle, int season) {
  StoredContest& standing = change();
  // Nobody fights for the time between two seasons.
  standing.hour = _server.world().serverMillis() / kHourMillis;
  _rules.battle = std::move(battle);
  Value& left = _server.secret("left." + key());
  // Has to run before the next line, because it is handed the number and the order of the season
  // that ends.
  keepInterrupted(left, standing.season, standing.order);
  standing.season = season;
  if (const Value order = takeInterrupted(left, season); order.present()) {
    standing.order = order.text();
    // The members in memory belong to the old order now. Without the flag the next load builds
    // them from the text just set, and sorting is left out so that the places in it survive.
    standing.isLoaded = false;
    return;
  }
  if (_rules.best) {
    // With a limit for each town the neighbours are chosen anew, while people stay. Their ids are
    // copied first, because the next lines clear the members they come from.
    const std::vector<std::string> people = this->people();
    _members.clear();
    _order.clear();
    _byId.clear();
    for (const std::string& id : people) add(id);
    _day = -1;
    newDay();
  }
  sortByStrength();
  storeOrder();
}

void Contest::enter(PlayerData& person) {
  load();
  // Asked before change, so that the calls for somebody who is in already leave the stored entry
  // alone.
  if (_byId.contains(person.roleId())) return;
  change();
  add(person.roleId());
  storeOrder();
}

int Contest::size() {
  load();
  return static_cast<int>(_order.size());
}

int Contest::placeOf(std::string_view roleId) {
  load();
  const auto found = _byId.find(std::string(roleId));
  // Places begin at 1, so 0 can stand for somebody who doesn't take part.
  return found == _byId.end() ? 0 : _members[found->second].place;
}

std::vector<std::string> Contest::places(int from, int to) {
  load();
  std::vector<std::string> ids;
  // Both ends are cut to the places that exist, so a range beyond them gives a shorter or empty
  // list. Place 1 is index 0.
  for (int place = std::max(from, 1); place <= std::min<int>(to, static_cast<int>(_order.size())); ++place)
    ids.push_back(_members[_order[static_cast<std::size_t>(place - 1)]].roleId);
  return ids;
}

std::vector<std::string> Contest::people() {
  load();
  std::vector<std::string> ids;
  // This is the order of `_members`, not that of places.
  for (const Member& member : _members)
    if (!member.neighbour) ids.push_back(member.roleId);
  return ids;
}

// --- people

std::vector<ContestSpan> Contest::rivalSpans(PlayerData& person) {
  const int own = placeOf(person.roleId());
  // A contest's own rule goes before the table of multiples.
  if (_rules.rivalPlaces) return _rules.rivalPlaces(person, own);
  std::vector<ContestSpan> spans;
  for (const Reach& reach : kReach) spans.push_back({own * reach.low, own * reach.high});
  return spans;
}

ContestSpan Contest::reach(PlayerData& person) {
  const double last = size();
  if (!_rules.rivalPlaces) return {1, last};
  const std::vector<ContestSpan> spans = this->rivalSpans(person);
  // Counts on at least one span, with the best places first and the worst last.
  return {spans.front().from, std::min(spans.back().to, last)};
}

bool Contest::isInReach(PlayerData& person, std::string_view rival) {
  const int place = placeOf(rival);
  const ContestSpan reach = this->reach(person);
  // Both ends belong to the reach. Where it begins at 1, somebody without a place is outside,
  // because his place is 0.
  return place >= reach.from && place <= reach.to;
}

std::vector<Contest::Rival> Contest::rivals(PlayerData& person, bool others) {
  // The person needs a place before spans can be worked out from it.
  enter(person);
  auto offered = readFields<std::vector<Rival>>(std::as_const(person).secret(key())["rivals"]);
  const auto isNeverOffered = [&](const std::string& rival) {
    return _rules.neverOffers && _rules.neverOffers(person.roleId(), rival);
  };
  // An offer names a rival at a certain place, and challenge insists on both. So one rival who has
  // moved makes the whole offer void, and all are drawn again.
  const auto isStillThere = [&](const Rival& rival) {
    return placeOf(rival.roleId) == rival.place && isInReach(person, rival.roleId) && !isNeverOffered(rival.roleId);
  };
  if (!others && !offered.empty() && std::ranges::all_of(offered, isStillThere)) return offered;

  const int own = placeOf(person.roleId()), last = size();
  const ContestSpan reach = this->reach(person);
  std::set<int> places;
  for (const ContestSpan& span : rivalSpans(person)) {
    // A point anywhere in the span: from 50 to 62, a draw of 0.5 gives 56.
    const double drawn = span.from + (span.to - span.from) * _server.world().random().rand();
    // Spans may leave the order. At place 1 the first one is 0.5 to 0.62, which rounds down to 0
    // and is raised to 1; beyond the end the last place is taken.
    const int wanted = std::clamp(static_cast<int>(floorFixed(drawn)), 1, last);
    // Near both ends of the order the spans overlap, so the place may be taken: then the nearest free one.
    const auto isFree = [&](int place) {
      // The range is tested first, because taking the first id of `places` needs a place that
      // exists.
      return place >= reach.from && place <= reach.to && place != own && !places.contains(place) &&
             !isNeverOffered(this->places(place, place)[0]);
    };
    // Searches outwards, the better side first: from 10 it tries 10, 9, 11, 8, 12. A span for
    // which nothing is free adds nobody, so there may be fewer rivals than spans.
    for (int away = 0; away < last; ++away)
      if (const int place = isFree(wanted - away) ? wanted - away : wanted + away; isFree(place)) {
        places.insert(place);
        break;
      }
  }
  offered.clear();
  // The set is sorted, so the rival with the best place comes first.
  for (const int place : places) offered.push_back({this->places(place, place)[0], place});
  person.secret(key()).set("rivals", writeFields(offered));
  return offered;
}

Contest::Fight Contest::exhibition(std::string_view attacker, std::string_view defender) {
  // Neither side has chosen this fight, so both send their teams for defence.
  Fight fought = fight(attacker, defence(attacker), defender, drawSeeds(_server.world()));
  // The order isn't touched, so the place before and after is the same. Such a fight gets no
  // number and no report, either.
  fought.before = fought.place = placeOf(attacker);
  fought.rivalBefore = placeOf(defender);
  return fought;
}

std::optional<Contest::Fight> Contest::challenge(PlayerData& person, std::string_view rival, Way way) {
  enter(person);
  // Holds for every way, so even revenge is refused when the rival has moved out of reach.
  if (rival == person.roleId() || !isInReach(person, rival)) return std::nullopt;
  if (way == Way::Revenge) {
    // Revenge needs no offer, but a fight with this rival among the reports still kept, no matter
    // who attacked.
    const auto notes = readFields<std::vector<Note>>(std::as_const(person).secret(key())["reports"]);
    if (std::ranges::none_of(notes, [&](const Note& one) { return one.attacker == rival || one.defender == rival; }))
      return std::nullopt;
  } else {
    const auto offered = readFields<std::vector<Rival>>(std::as_const(person).secret(key())["rivals"]);
    // The rival must still be at the place he was offered with, so nobody fights for another place
    // than he was shown.
    if (std::ranges::none_of(offered,
                             [&](const Rival& one) { return one.roleId == rival && placeOf(rival) == one.place; }))
      return std::nullopt;
  }

  Fight fought;
  // A sweep is a victory without a battle. It has no teams, seeds or records, and so there is
  // nothing to replay.
  if (way == Way::Sweep) {
    fought.attacker = person.roleId();
    fought.defender = rival;
    fought.time = _server.world().serverMillis();
    fought.won = true;
  } else {
    fought = fight(person.roleId(), team(person.roleId()), rival, drawSeeds(_server.world()), true);
  }
  // Comes before the report is stored, because it fills in the number and the places that belong
  // in it.
  changePlaces(fought);
  storeOrder();
  // After a defeat the offer stays, so the same rivals can be tried again while they keep their
  // places.
  if (fought.won) person.secret(key()).erase("rivals");
  PlayerData* defender = Neighbours::isNeighbour(rival) ? nullptr : _server.player(rival);
  storeReport(fought, defender ? std::vector{&person, defender} : std::vector{&person});
  // A sweep has no health left over, which storyOf would read.
  if (way != Way::Sweep) _server.get<Meetings>().met(person, rival, "AskFight", storyOf(fought));
  if (defender && _rules.onAttacked) _rules.onAttacked(*defender, fought);
  return fought;
}

Value Contest::team(std::string_view roleId) const {
  return _rules.team ? _rules.team(roleId) : _town.team(roleId, _rules.teamType, _rules.battle["BattleMatrix"].text());
}

// Without a rule for defence a member defends with the team that he attacks with.
Value Contest::defence(std::string_view roleId) const { return _rules.defence ? _rules.defence(roleId) : team(roleId); }

Contest::Fight Contest::fight(std::string_view attacker, Value attackers, std::string_view defender, BattleSeeds seeds,
                              bool watched) {
  // Neither moves anybody nor stores anything; number and places are left to the caller.
  Fight fought;
  fought.attacker = attacker;
  fought.defender = defender;
  fought.time = _server.world().serverMillis();
  fought.seeds = seeds;
  fought.attackers = std::move(attackers);
  fought.defenders = defence(defender);
  fought.battle = battleRules(_rules.battle);
  simulateFight(_server.world(), fought, _rules.punish, watched);
  return fought;
}

void Contest::swapPlaces(Member& one, Member& other) {
  // Comes first, because it finds both by the places that the next line exchanges.
  std::swap(_order[static_cast<std::size_t>(one.place - 1)], _order[static_cast<std::size_t>(other.place - 1)]);
  std::swap(one.place, other.place);
}

void Contest::moveTo(PlayerData& person, int place) {
  enter(person);
  change();
  const auto wanted = static_cast<std::size_t>(std::clamp(place, 1, size()));
  // The member at the wanted place gets the person's old one, and nobody else moves. Wanting one's
  // own place changes nothing.
  swapPlaces(_members[_byId.at(person.roleId())], _members[_order[wanted - 1]]);
  storeOrder();
  // These rivals were drawn for the old place.
  person.secret(key()).erase("rivals");
}

/// Gives the fight its number and the winner the better place.
void Contest::changePlaces(Fight& fight) {
  fight.id = ++change().fights;
  // Both have to be members already, because `at` throws for an unknown id.
  Member& attacker = _members[_byId.at(fight.attacker)];
  Member& defender = _members[_byId.at(fight.defender)];
  fight.before = attacker.place;
  fight.rivalBefore = defender.place;
  // Place 9 beating place 5 swaps them. Place 5 beating place 9 changes nothing, and neither does
  // a defender's victory.
  if (fight.won && defender.place < attacker.place) swapPlaces(attacker, defender);
  fight.place = attacker.place;
}

/// Stores the fight once, and with each of `people` a note by which he finds it.
void Contest::storeReport(const Fight& fight, const std::vector<PlayerData*>& people) {
  // The archive is told how many notes will point to the fight, and each note that is dropped
  // later is matched by one release.
  const Value note = writeFields(
      Note{_server.archive().put(writeFields(fight), static_cast<int>(people.size())), fight.attacker, fight.defender});
  for (PlayerData* person : people) {
    // The new note goes first, so the oldest drop out: of ten old ones nine stay, and the last is
    // released.
    Value notes = Value::list({note});
    for (const Value& old : person->secret(key())["reports"].items())
      if (notes.size() < kKeptReports)
        notes.push(old);
      else
        _server.archive().release(old["number"].integer());
    person->secret(key()).set("reports", notes);
  }
}

std::vector<Contest::Fight> Contest::reports(const PlayerData& person) const {
  std::vector<Fight> fights;
  // A note whose fight the archive no longer finds is passed over, so there may be fewer fights
  // than notes.
  for (const Value& note : person.secret(key())["reports"].items())
    if (const Value fight = _server.archive().find(note["number"].integer()); !fight.isNull())
      fights.push_back(readFields<Fight>(fight));
  return fights;
}

void Contest::forget(Server& server, PlayerData& person, std::string_view ids) {
  for (const std::string& key : person.secretKeys(keyOf(ids))) {
    // The fights are released before the notes are cleared, because their numbers stand only
    // there.
    for (const Value& note : std::as_const(person).secret(key)["reports"].items())
      server.archive().release(note["number"].integer());
    person.secret(key) = {};
  }
}

BattleSeeds drawSeeds(World& world) {
  BattleSeeds seeds;
  // Two separate statements fix the order of the draws, logic before ai.
  seeds.logic = world.random().random(1, 1 << 30);
  seeds.ai = world.random().random(1, 1 << 30);
  return seeds;
}

void simulateFight(World& world, ContestFight& fight, std::string_view punish, bool watched) {
  BattleSimulator battle(duelBattle(world, fight.battle, fight.attackers, fight.defenders, punish), fight.seeds);
  // The attacker is side A. Whatever else comes out counts as a successful defence.
  fight.won = battle.run().result == kBattleSideA;
  fight.left = healthLeft(battle);
  // A fight without records can still be shown, because replayFight runs the battle again.
  if (watched) fight.records = battle.records().dumpRecords();
}

Value Contest::replay(const Fight& fight) const { return replayFight(_server.world(), fight, _rules.punish); }

Value replayFight(World& world, const ContestFight& fight, std::string_view punish) {
  // A sweep has no teams.
  if (fight.attackers.isNull()) return {};
  BattleSession session(duelBattle(world, fight.battle, fight.attackers, fight.defenders, punish), fight.seeds,
                        BattleSession::Sends::Records);
  const bool won = session.simulator().run().result == kBattleSideA;
  // Teams, rules and seeds are those of the fight, so the winner should be, too. If the simulation
  // now ends otherwise, nothing is shown instead of a battle that contradicts the report.
  if (won != fight.won) return {};
  Value shown = session.resultSummary();
  shown.set("players", Value::list({fight.attackers, fight.defenders}));
  return shown;
}

// --- neighbours

void Contest::poll(std::chrono::microseconds budget) {
  constexpr std::int64_t kDay = 24;
  const std::int64_t now = _server.world().serverMillis() / kHourMillis;
  // On a wrong date the neighbours have fought ahead. They go on from now, instead of resting until that date comes.
  if (load().hour > now + kDay) change().hour = now;
  // `hour` is the last one played, so there is nothing to do until the next has come.
  if (load().hour >= now) return;
  StoredContest& standing = change();
  // Runs once for all hours that follow, so those caught up on are fought with today's combat.
  newDay();
  const Clock& clock = _server.world().clock();
  // The time is checked between hours. One that has begun is finished, and the rest wait for the
  // next poll.
  const double until = clock.seconds() + std::chrono::duration<double>(budget).count();
  standing.hour = std::max(standing.hour, now - kMostHoursToCatchUp);
  while (standing.hour < now && clock.seconds() < until) playHour(++standing.hour);
  // The hours change places only in memory; the text is written once, after the last of them.
  storeOrder();
}

void Contest::playHour(std::int64_t hour) {
  std::vector<int> before;
  // Indexed like `_members`, whose order stays the same when places are swapped, so tellWhoMoved
  // can compare the two.
  for (const Member& member : _members) before.push_back(member.place);
  // Each acts on the places that those before him have left. With `tries` at 0.125 a neighbour
  // attacks in about one hour of eight.
  for (std::size_t i = 0; i < _members.size(); ++i)
    if (_members[i].neighbour && _members[i].neighbour->randomFor(_rules.id, hour) < _members[i].tries)
      attack(_members[i], hour);
  // Hours that are caught up on make no news, only the current one.
  if (!_rules.news.empty() && hour >= _server.world().serverMillis() / kHourMillis) tellWhoMoved(before);
}

void Contest::tellWhoMoved(const std::vector<int>& before) {
  constexpr std::size_t kMost = 6;
  std::vector<std::size_t> moved;
  for (std::size_t i = 0; i < _members.size(); ++i)
    if (_members[i].neighbour && _members[i].place != before[i]) moved.push_back(i);
  // Struck out at random, so that it isn't always the first members who get into the news.
  while (moved.size() > kMost)
    moved.erase(moved.begin() + _server.world().random().random(static_cast<int>(moved.size())) - 1);
  for (const std::size_t i : moved) {
    const Member& one = _members[i];
    // Without a chat row for "First" somebody who reaches place 1 is reported as "Up".
    const bool first =
        one.place == 1 && _server.world().config().find<ChatOccasionRow>(_rules.news + "First") != nullptr;
    Value facts = _rules.newsFacts ? _rules.newsFacts(one.place) : Value::map();
    facts.set("rank", one.place);
    // The news may be told later, so it carries its own test: the neighbour must still have this
    // place. The weak pointer is looked at first, because `this` can't be used once the contest is
    // gone.
    _town.addNews({.roleId = one.roleId,
                   .occasion = _rules.news + (first                   ? "First"
                                              : one.place < before[i] ? "Up"
                                                                      : "Lost"),
                   .facts = std::move(facts),
                   .isStillTrue = [this, contest = std::weak_ptr(_alive), id = one.roleId, place = one.place] {
                     return !contest.expired() && placeOf(id) == place;
                   }});
  }
}

void Contest::attack(Member& attacker, std::int64_t hour) {
  // A quarter of his own place, but at least one: from place 40 he reaches 39 to 30, and a draw of
  // 0.5 leads to 40 - 1 - 5 = 34.
  const int reach = std::max(attacker.place / 4, 1);
  const int place = attacker.place - 1 - static_cast<int>(attacker.neighbour->randomFor("reach", hour) * reach);
  // Place 1 always ends here, since its target would be 0.
  if (place < (_rules.bestPlaceFor ? _rules.bestPlaceFor(attacker.place) : 1)) return;
  Member& defender = _members[_order[static_cast<std::size_t>(place - 1)]];
  // newDay sets `combat` only for neighbours, so a person's is asked for now.
  const double rival = defender.neighbour ? defender.combat : _town.combat(defender.roleId);
  const double chance = Neighbours::chance(attacker.combat, rival, _rules.sharpness);
  // The braver he is, the worse the odds he accepts: a chance of 0.6 is needed at a bravery of 0,
  // and 0.25 at 1.
  if (chance < 0.6 - 0.35 * attacker.neighbour->brave()) return;

  if (defender.neighbour) {
    // One draw settles it; such a fight has no number and no report.
    if (attacker.neighbour->randomFor("wins", hour) < chance) swapPlaces(attacker, defender);
    return;
  }
  // A fight against a person is simulated, so that he can watch it later.
  PlayerData* person = _server.player(defender.roleId);
  // People are attacked only from close behind: place 20 from place 23 at most, as 20 * 1.1 + 1 =
  // 23. leavesAlone stands last because it may write to the person's data.
  if (!person || attacker.place > place * 1.1 + 1 || leavesAlone(*person, hour)) return;
  BattleSeeds seeds;
  // The neighbour's draws for this hour serve as seeds, not the world's. Adding 1 keeps them from
  // being 0.
  seeds.logic = 1 + static_cast<std::int64_t>(attacker.neighbour->randomFor("logic", hour) * (1 << 30));
  seeds.ai = 1 + static_cast<std::int64_t>(attacker.neighbour->randomFor("ai", hour) * (1 << 30));
  Fight fought = fight(attacker.roleId, team(attacker.roleId), defender.roleId, seeds);
  // An hour that is caught up on lies in the past, and the report should show that time, not the
  // present.
  fought.time = hour * kHourMillis;
  changePlaces(fought);
  // leavesAlone has just made sure that these counts belong to the day of this hour.
  Value& today = person->secret(key()).edit("today");
  today.set("attacks", today["attacks"].integer() + 1);
  if (fought.won) today.set("losses", today["losses"].integer() + 1);
  storeReport(fought, {person});
  if (_rules.onAttacked) _rules.onAttacked(*person, fought);
}

/// Whether neighbours leave a person alone for now: after some attacks or losses in a day, or after two days away.
bool Contest::leavesAlone(PlayerData& person, std::int64_t hour) {
  const std::int64_t day = hour / 24;
  Value& today = person.secret(key()).edit("today");
  // The first look on another day throws the old counts away.
  if (today["day"].integer() != day) today = Value::map({{"day", day}});
  if (today["attacks"].integer() >= kAttacksADay || today["losses"].integer() >= kLossesADay) return true;
  return _town.daysAway(person.roleId()) >= kPeaceAfterDays;
}

}  // namespace qel
