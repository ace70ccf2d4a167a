#include "server/features/ruxfight/RuxFightHost.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <tuple>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/ruxfight.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "qel/gameplay/develop/model/Fighter.h"
#include "qel/gameplay/develop/model/hero/Hero.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/gameplay/ruxfight/model/RuxBattle.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/neighbours/Neighbours.h"

namespace qel {

using namespace protocol::ruxfight;

namespace {

constexpr const char* kFunction = "RUX";
constexpr const char* kNobody = "Nobody plays tonight.";
// A real player's secret with the highest strength of the last month: {strength, day}
constexpr const char* kHighestStrength = "billing.most";
// For how many days lists with players are kept, to find equals for those who don't come every evening.
constexpr std::int64_t kListDays = 3;

}  // namespace

RuxFightHost::RuxFightHost(Server& server)
    : _server(server), _plan(server.world()), _evenings(server, "billing"), _rounds(server, "billingRound") {
  server.canBeginAnew([](std::string_view secret) { return secret.starts_with("billingRound."); });
  fightLostRoundsAgain();
  server.onPoll([this] { poll(); });
}

// --- the clock

std::int64_t RuxFightHost::today() const { return RuxFightPlan::today(_server.world()); }

std::int64_t RuxFightHost::secondOf(const RuxEvening& evening) const {
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  if (!evening.real) return now - RuxFightPlan::midnight(_server.world(), evening.day);
  return evening.played + static_cast<std::int64_t>(static_cast<double>(now - evening.real) * evening.speed);
}

std::int64_t RuxFightHost::timeOf(const RuxEvening& evening, std::int64_t second) const {
  if (!evening.real) return RuxFightPlan::midnight(_server.world(), evening.day) + second;
  return evening.real +
         static_cast<std::int64_t>(std::ceil(static_cast<double>(second - evening.played) / evening.speed));
}

void RuxFightHost::turnDay() {
  const std::int64_t today = this->today();
  if (_evenings.find(keyOf(today, 1))) return;
  const std::vector<std::string> keys = _evenings.ids();
  std::int64_t last = 0;
  for (const std::string& key : keys)
    if (const std::int64_t day = std::stoll(key); day < today) last = std::max(last, day);
  for (const std::string& key : keys) {
    const std::int64_t day = std::stoll(key);
    // Evenings after tomorrow come from a wrong clock, and are closed like old ones.
    if (day == today || day == today + 1) continue;
    if (!_evenings.find(key)->closed) close(key);
    // The last evening can still be looked at, and isn't played again when a wrong date is put right.
    if (day == last) continue;
    for (int round = 1; round <= kLastRound; ++round) _rounds.erase(roundKey(key, round));
    if (day > today || day < today - kListDays || !_evenings.find(key)->people()) _evenings.erase(key);
  }
  _odds.clear();
  _neighbourWorlds.clear();
  begin(today, 1);
}

/// Ends an evening, and mails the rewards that were not taken. Fights that are missing are made up for only if real
/// players are on the list, or have bet.
void RuxFightHost::close(const std::string& key) {
  const RuxEvening& evening = *_evenings.find(key);
  if (!evening.over && (evening.people() || !evening.bets.empty())) {
    // The server was off when the evening should have ended.
    while (!_evenings.find(key)->over) step(key);
  }
  RuxEvening& closed = _evenings.edit(key);
  closed.closed = true;
  for (Entrant& one : closed.entrants) {
    PlayerData* player = Neighbours::isNeighbour(one.rid) ? nullptr : _server.player(one.rid);
    if (!player) continue;
    std::vector<Rewards> left;
    for (const auto& [round, rewards] : boxesOf(*player, key, one)) {
      left.push_back(rewards);
      // If the clock goes back by a day, nothing is paid twice.
      one.opened.push_back(round);
    }
    if (!left.empty()) sendMail(*player, "Mail_RUX_Boxes", {}, writeFields(RewardSystem::mergeRewards(left)));
  }
}

void RuxFightHost::poll() {
  for (auto& [key, odds] : _odds) {
    constexpr int kSlice = 25;
    if (odds.running && odds.running->play(kSlice)) takeOdds(odds);
  }
  const std::int64_t now = _server.world().get<TimeUtil>().now();
  if (now == _checked && !_fighting) return;
  _checked = now;
  _fighting = false;
  const std::int64_t today = this->today();
  // All lists together may run so many steps in one poll. A fight takes up to two milliseconds, and other players wait
  // meanwhile. A limit in time instead would give other results on each machine.
  int steps = 2;
  for (int list = 1; const RuxEvening* evening = _evenings.find(keyOf(today, list)); ++list) {
    steps = advance(keyOf(today, list), steps);
    _fighting |= steps == 0 || (!evening->over && evening->fought < evening->round &&
                                secondOf(*evening) >= _plan.timesOf(evening->round).beginFightTime);
  }
}

int RuxFightHost::advance(const std::string& key, int steps) {
  for (; steps > 0; --steps) {
    const RuxEvening& evening = *_evenings.find(key);
    if (evening.over) break;
    const bool fights = evening.fought < evening.round;
    const std::int64_t due = fights                        ? _plan.timesOf(evening.round).beginFightTime
                             : evening.round == kLastRound ? _plan.timesOf(kLastRound).endTime
                                                           : _plan.timesOf(evening.round + 1).startTime;
    if (secondOf(evening) < due) break;
    step(key);
  }
  return steps;
}

/// Prepares the round under way anew if a bad disk has lost it. Its results don't count yet. Only when the round before
/// is lost as well, and has to be fought again, its victories count twice.
void RuxFightHost::fightLostRoundsAgain() {
  for (const std::string& key : _evenings.ids())
    if (const RuxEvening& evening = *_evenings.find(key);
        evening.round > 0 && !evening.over && !_rounds.find(roundKey(key, evening.round)))
      prepare(key, evening.round);
}

void RuxFightHost::step(const std::string& key) {
  const RuxEvening& evening = *_evenings.find(key);
  if (evening.fought < evening.round) return fightNext(key);
  RuxEvening& changed = _evenings.edit(key);
  if (changed.round > 0) changed.count(*_rounds.find(roundKey(key, changed.round)));
  if (changed.round == kLastRound) return finish(key);
  prepare(key, changed.round + 1);
}

void RuxFightHost::prepare(const std::string& key, int round) {
  RuxEvening& changed = _evenings.edit(key);
  const RuxRound* last = _rounds.find(roundKey(key, round - 1));
  RuxEvening::Pairs pairs;
  if (round <= kFirstRounds) {
    pairs = changed.pairUp(roundsOf(key, 1, round - 1), [this] { return _server.world().random().rand(); });
  } else if (round == kFirstRounds + 1) {
    changed.eight.assign(changed.places.begin(), changed.places.begin() + 8);
    pairs = changed.pairEight();
  } else if (last) {
    for (std::size_t i = 0; i + 1 < last->bouts.size(); i += 2)
      pairs.emplace_back(last->bouts[i].winner(), last->bouts[i + 1].winner());
  } else {
    // Nobody knows any more who has won the round before, so that one is fought again, too.
    return prepare(key, round - 1);
  }
  RuxRound& next = _rounds.edit(roundKey(key, round));
  next = {};
  for (const auto& [attacker, defender] : pairs) {
    RuxBout bout;
    bout.fight.attacker = attacker;
    bout.fight.defender = defender;
    next.bouts.push_back(std::move(bout));
  }
  changed.round = round;
  changed.fought = round - 1;
}

std::vector<const RuxRound*> RuxFightHost::roundsOf(const std::string& key, int from, int to) const {
  std::vector<const RuxRound*> rounds;
  for (int round = from; round <= to; ++round)
    if (const RuxRound* found = _rounds.find(roundKey(key, round))) rounds.push_back(found);
  return rounds;
}

// --- fights

void RuxFightHost::fightNext(const std::string& key) {
  const RuxEvening& evening = *_evenings.find(key);
  RuxRound& round = _rounds.edit(roundKey(key, evening.round));
  const auto next = std::ranges::find_if(round.bouts, [](const RuxBout& bout) { return !bout.over; });
  if (next == round.bouts.end()) {
    _evenings.edit(key).fought = evening.round;
    return;
  }
  RuxBout& bout = *next;
  ContestFight& fight = bout.fight;
  bout.over = true;
  // Called because it stores the highest strength of a real player.
  for (const std::string& rid : {fight.attacker, fight.defender}) strengthOf(rid);
  Value attackers = sideOf(*evening.find(fight.attacker), evening.day, evening.round);
  Value defenders = sideOf(*evening.find(fight.defender), evening.day, evening.round);
  if (attackers.isNull() && defenders.isNull()) {
    // In the last rounds one of the two players has to go on, so the better place wins.
    if (evening.round > kFirstRounds) bout.atkWin = evening.placeOf(fight.attacker) < evening.placeOf(fight.defender);
    return;
  }
  if (attackers.isNull() || defenders.isNull()) return bout.decide(defenders.isNull(), 1, 1);
  fight.time = timeOf(evening, _plan.timesOf(evening.round).beginFightTime) * 1000;
  fight.seeds = drawSeeds(_server.world());
  fight.attackers = std::move(attackers);
  fight.defenders = std::move(defenders);
  fight.battle = makeRuxConfig(_server.world(), evening.round <= kFirstRounds ? kRuxMode1V1 : kRuxMode3V3);
  simulateFight(_server.world(), fight, kRuxPunish);
  const auto left = [&](const std::string& rid) {
    return fight.left[rid]["hp"].number() / std::max(fight.left[rid]["hpMax"].number(), 1.0);
  };
  bout.decide(fight.won, left(fight.attacker), left(fight.defender));
  learnFrom(evening, bout);
}

RuxForms RuxFightHost::formsOf(World& world, std::string_view rid, std::int64_t day) const {
  const Neighbour* neighbour = _server.get<Neighbours>().neighbour(rid);
  return arrangeForms(bestHeroes(world), [&](const std::string& hero) {
    return neighbour ? neighbour->randomFor("billing." + hero, day) : _server.world().random().rand();
  });
}

World* RuxFightHost::worldOf(const std::string& rid) const {
  if (PlayerData* person = Neighbours::isNeighbour(rid) ? nullptr : _server.player(rid)) return &person->world();
  std::unique_ptr<World>& world = _neighbourWorlds[rid];
  if (!world) world = _server.get<Neighbours>().worldOf(rid, kFirstRounds);
  return world.get();
}

/// The player's team for a round; null without any hero.
Value RuxFightHost::sideOf(const Entrant& one, std::int64_t day, int round) const {
  World* found = worldOf(one.rid);
  if (!found) return {};
  World& world = *found;
  const RuxForms forms = one.forms.empty() ? formsOf(world, one.rid, day) : one.forms;
  const auto teamFor = [&](int number) {
    const auto found = forms.find(std::to_string(number));
    return found == forms.end() ? std::vector<std::string>() : found->second;
  };
  std::vector<std::string> heroes = teamFor(round);
  std::erase_if(heroes, [&](const std::string& id) { return !world.get<HeroList>().hasHero(id); });
  // Substitutes fill the gaps.
  if (round > kFirstRounds)
    for (const std::string& id : teamFor(kSubstitutes))
      if (heroes.size() < RuxFightPlan::kFinalTeam && world.get<HeroList>().hasHero(id) &&
          std::ranges::find(heroes, id) == heroes.end())
        heroes.push_back(id);
  if (heroes.empty()) return {};
  constexpr int kMiddle = 2;
  std::vector<Team::Places> waves;
  for (const std::string& id : heroes) waves.push_back({{kMiddle, id}});
  Team team;
  team.setWaves(std::move(waves));
  return battlePlayerData(world, team, GameEnvType::kRux);
}

ContestFight RuxFightHost::exhibition(const std::string& attacker, const std::string& defender) {
  ContestFight fight;
  fight.attacker = attacker;
  fight.defender = defender;
  fight.time = _server.world().serverMillis();
  fight.seeds = drawSeeds(_server.world());
  fight.attackers = sideOf({.rid = attacker}, today(), kLastRound);
  fight.defenders = sideOf({.rid = defender}, today(), kLastRound);
  fight.battle = makeRuxConfig(_server.world(), kRuxMode3V3);
  simulateFight(_server.world(), fight, kRuxPunish);
  return fight;
}

// --- players and their strength

/// The real player of middle strength on the lists of the last days, else among all who were online on them; "" for
/// none.
std::string RuxFightHost::middlePlayer() const {
  std::map<std::string, double> strengths;
  for (std::int64_t day = today() - kListDays; day < today(); ++day)
    for (int list = 1; const RuxEvening* evening = _evenings.find(keyOf(day, list)); ++list)
      for (const Entrant& one : evening->entrants)
        if (!Neighbours::isNeighbour(one.rid)) strengths[one.rid] = one.strength;
  std::vector<std::pair<double, std::string>> players;
  for (const auto& [rid, strength] : strengths) players.emplace_back(strength, rid);
  const auto& town = _server.get<Neighbours>();
  if (players.empty())
    for (const auto& [rid, seen] : _server.readAllSecrets("neighbours.seen"))
      if (_server.world().serverMillis() - seen.integer() < kListDays * TimeUtil::kDaySeconds * 1000 &&
          town.canUse(rid, kFunction))
        players.emplace_back(town.combat(rid), rid);
  if (players.empty()) return {};
  const auto middle = players.begin() + static_cast<std::ptrdiff_t>(players.size() / 2);
  std::nth_element(players.begin(), middle, players.end());
  return middle->second;
}

double RuxFightHost::strengthOf(std::string_view rid) const {
  // A neighbour's combat is that of so many heroes together. All others are about as strong.
  constexpr double kHeroes = 6;
  if (Neighbours::isNeighbour(rid)) return _server.get<Neighbours>().combat(rid) / kHeroes;
  PlayerData* player = _server.player(rid);
  if (!player) return 0;
  std::vector<std::string> best = bestHeroes(player->world());
  best.resize(std::min<std::size_t>(best.size(), kFirstRounds));
  double sum = 0;
  for (const std::string& id : best)
    sum += player->world().get<HeroList>().getHeroById(id)->getCombat(GameEnvType::kRux);
  // Measured on real fights: real players begin with energy and have souls, which their heroes' combat doesn't tell.
  constexpr double kBeside = 1.07;
  // Measured on whole evenings: a player has a few strong heroes and many weak ones, and does worse than neighbours of
  // the same average.
  constexpr double kUneven = 0.9;
  double strength = best.empty() ? 0 : kBeside * sum / static_cast<double>(best.size());

  constexpr std::int64_t kMonth = 30;
  const Value& most = std::as_const(*player).secret(kHighestStrength);
  if (strength < most["strength"].number() && std::abs(today() - most["day"].integer()) < kMonth)
    strength = most["strength"].number();
  else
    player->secret(kHighestStrength) = Value::map({{"strength", strength}, {"day", today()}});
  return kUneven * strength;
}

/// Takes up to ten neighbours stronger than the player and the others weaker, so that players meet their equals.
bool RuxFightHost::begin(std::int64_t day, int list, const std::string& rid) {
  constexpr double kAbove = 1.08, kBelow = 0.75;
  constexpr int kStrong = 10;
  // A list needs at least the players for the last rounds.
  constexpr std::size_t kFewest = 8;
  const double strength = strengthOf(rid.empty() ? middlePlayer() : rid);
  if (strength <= 0) return false;
  // Friends may have played for very different times. The strongest player of the last days shall meet equals, too.
  double strongest = strength;
  for (std::int64_t before = day - kListDays; before < day; ++before)
    if (const RuxEvening* evening = _evenings.find(keyOf(before, list)))
      for (const Entrant& one : evening->entrants)
        if (!Neighbours::isNeighbour(one.rid)) strongest = std::max(strongest, one.strength);
  const double highest = kAbove * strongest / strength;
  const auto& town = _server.get<Neighbours>();
  std::set<std::string, std::less<>> taken;
  for (int other = 1; other < list; ++other)
    for (const Entrant& one : _evenings.find(keyOf(day, other))->entrants) taken.insert(one.rid);

  // {how well the neighbour's strength fits, order among neighbours who fit equally well, role id}
  std::vector<std::tuple<int, double, std::string>> order;
  for (int number = 1; number <= Neighbours::kPerTown; ++number) {
    const std::string neighbour = town.roleId(number);
    if (taken.contains(neighbour)) continue;
    const double own = strengthOf(neighbour) / strength;
    const int fits = own > 1 && own <= highest ? 0 : own >= kBelow && own <= 1 ? 1 : 2;
    const double chance = town.neighbour(neighbour)->randomFor("billing", day);
    order.emplace_back(fits, fits == 2 ? std::abs(own - 1) + (own > 1 ? 1 : 0) : chance, neighbour);
  }
  std::ranges::sort(order);
  RuxEvening evening;
  evening.day = day;
  const auto places = static_cast<std::size_t>(_server.world().config().constant("RUX_Places").integer());
  int strong = 0;
  for (const auto& [fits, chance, neighbour] : order)
    if (evening.entrants.size() < places && (fits != 0 || strong++ < kStrong))
      evening.entrants.push_back({.rid = neighbour, .strength = strengthOf(neighbour)});
  if (evening.entrants.size() < kFewest) return false;
  std::ranges::stable_sort(evening.entrants,
                           [](const Entrant& one, const Entrant& other) { return one.strength > other.strength; });
  const auto listed = static_cast<std::size_t>(_server.world().config().constant("RUX_GambleOdds")["listed"].integer());
  for (std::size_t i = 0; i < std::min(listed, evening.entrants.size()); ++i) evening.entrants[i].listed = true;
  _evenings.edit(keyOf(day, list)) = std::move(evening);
  return true;
}

std::string RuxFightHost::keyOf(const PlayerData& player, std::int64_t day) const {
  const Value& part = player.at(kPart);
  const std::int64_t last = part["day"].integer();
  if (last == day) return keyOf(day, part["house"].asInt(1));
  // The player has joined another evening since, so all lists of that day are searched.
  if (last > day)
    for (int list = 1; const RuxEvening* evening = _evenings.find(keyOf(day, list)); ++list)
      if (evening->find(player.roleId())) return keyOf(day, list);
  return keyOf(day, 1);
}

std::string RuxFightHost::evening(PlayerData& player) {
  turnDay();
  const std::int64_t day = today();
  if (!_evenings.find(keyOf(day, 1)) && !begin(day, 1, player.roleId())) return {};
  const std::string key = keyOf(player, day);
  advance(key);
  return key;
}

std::vector<std::string> RuxFightHost::bestHeroes(World& world) {
  std::vector<std::pair<double, std::string>> order;
  for (const auto& [id, hero] : world.get<HeroList>().getHeros())
    order.emplace_back(-hero->getCombat(GameEnvType::kRux), id);
  std::ranges::sort(order);
  std::vector<std::string> heroes;
  for (auto& [combat, id] : order) heroes.push_back(std::move(id));
  return heroes;
}

// --- the end

void RuxFightHost::finish(const std::string& key) {
  RuxEvening& evening = _evenings.edit(key);
  evening.rankEight(roundsOf(key, kFirstRounds + 1, kLastRound));
  evening.over = true;
  const Value& rewards = _server.world().config().constant("RUX_PlaceRewards");
  for (const Entrant& one : evening.entrants) {
    if (Neighbours::isNeighbour(one.rid)) continue;
    const int place = evening.placeOf(one.rid);
    sendMail(_server, one.rid, "Mail_RUX", Value::map({{"rank", place}}),
             rankRewardOf(_server.world(), rewards, place));
  }
  for (const RuxEvening::Bet& bet : evening.bets) {
    const Value name = Value::map({{"name", _server.get<Neighbours>().resident(bet.on).name}, {"rid", bet.on}});
    const Value& stake = stakeOfBet(_server.world(), bet.type);
    if (bet.on != evening.places.front()) {
      sendMail(_server, bet.who, "Mail_RUX_BetLost", name);
      continue;
    }
    const auto won = static_cast<std::int64_t>(floorFixed(stake["Cost"].number() * bet.odd));
    sendMail(_server, bet.who, "Mail_RUX_BetWon", name, Value::list({rewardEntry(stake["item"].view(), won)}));
  }
  addNews(evening);
  _neighbourWorlds.clear();
}

void RuxFightHost::addNews(const RuxEvening& evening) const {
  constexpr std::size_t kTold = 6;
  auto& town = _server.get<Neighbours>();
  const auto tell = [&](const std::string& rid, const char* occasion) {
    if (Neighbours::isNeighbour(rid))
      town.addNews({.roleId = rid, .occasion = occasion, .facts = Value::map({{"rank", evening.placeOf(rid)}})});
  };
  tell(evening.places.front(), "BillingWon");
  // The player in the second place talks of the evening, and so do some of the others.
  std::vector<std::string> others(evening.places.begin() + 1, evening.places.end());
  for (std::size_t told = 0; told < kTold && !others.empty(); ++told) {
    const std::size_t at =
        told == 0 ? 0 : static_cast<std::size_t>(_server.world().random().random(static_cast<int>(others.size()))) - 1;
    tell(others[at], "Billing");
    others.erase(others.begin() + static_cast<std::ptrdiff_t>(at));
  }
}

// --- for other features

bool RuxFightHost::isListed(std::string_view rid) const {
  const RuxEvening* evening = _evenings.find(keyOf(today(), 1));
  return evening && !evening->over && evening->find(rid);
}

GuessBoard::Mode::Candidates RuxFightHost::lastEight() const {
  // Measured on real fights. It is less than RuxOdds::kThreeSharpness, because the last eight also had luck, so their
  // strength decides less the next time.
  constexpr double kSharpness = 5;
  GuessBoard::Mode::Candidates candidates{.theme = {}, .fighters = {}, .sharpness = kSharpness};
  for (const std::int64_t day : {today(), today() - 1}) {
    const RuxEvening* evening = _evenings.find(keyOf(day, 1));
    if (!evening || !evening->over) continue;
    for (const std::string& rid : evening->eight)
      if (Neighbours::isNeighbour(rid)) candidates.fighters.push_back({rid, shownStrength(*evening->find(rid))});
    break;
  }
  return candidates;
}

std::vector<std::pair<std::string, int>> RuxFightHost::ranking() const {
  // {final place, or 0 before the end; minus the points; place on the list; role id}
  std::vector<std::tuple<int, int, int, std::string>> order;
  for (const std::int64_t day : {today(), today() - 1}) {
    const RuxEvening* first = _evenings.find(keyOf(day, 1));
    const bool over = first && first->over;
    for (int list = 1; const RuxEvening* evening = _evenings.find(keyOf(day, list)); ++list)
      for (int place = 1; const std::string& rid : evening->places) {
        order.emplace_back(over ? place : 0, -evening->find(rid)->points, place, rid);
        ++place;
      }
    if (!order.empty()) break;
  }
  std::ranges::sort(order);
  std::vector<std::pair<std::string, int>> ranking;
  for (auto& [decided, points, place, rid] : order) ranking.emplace_back(std::move(rid), -points);
  return ranking;
}

// --- debug operations

void RuxFightHost::moveTo(PlayerData& player, std::int64_t second) {
  const std::string key = evening(player);
  if (key.empty()) return;
  RuxEvening& evening = _evenings.edit(key);
  evening.real = _server.world().get<TimeUtil>().now();
  evening.played = second;
  advance(key);
}

void RuxFightHost::setSpeed(PlayerData& player, double speed) {
  const std::string key = evening(player);
  if (key.empty()) return;
  RuxEvening& evening = _evenings.edit(key);
  evening.played = secondOf(evening);
  evening.real = _server.world().get<TimeUtil>().now();
  evening.speed = std::clamp(speed, 0.1, 600.0);
}

void RuxFightHost::restartDay(PlayerData& player) {
  const std::int64_t day = today();
  for (int list = 1; _evenings.find(keyOf(day, list)); ++list) {
    const std::string key = keyOf(day, list);
    for (int round = 1; round <= kLastRound; ++round) _rounds.erase(roundKey(key, round));
    _evenings.erase(key);
  }
  _odds.clear();
  player.remove(kPart);
  // The new evening has a clock of its own, because by the real one it may be over already.
  if (!begin(day, 1) && !begin(day, 1, player.roleId())) return;
  RuxEvening& anew = _evenings.edit(keyOf(day, 1));
  anew.real = _server.world().get<TimeUtil>().now();
  anew.played = _plan.applyBegins;
}

std::string RuxFightHost::bringToLastEight(PlayerData& player) {
  constexpr int kEnough = 300;
  return changePoints(player, [&](std::vector<Entrant>& entrants) {
    for (Entrant& one : entrants)
      if (one.rid == player.roleId()) one.points += kEnough;
  });
}

std::string RuxFightHost::setPoints(PlayerData& player, int first, int count, int least, int most) {
  return changePoints(player, [&](std::vector<Entrant>& entrants) {
    for (Entrant& one : entrants)
      if (Neighbours::isNeighbour(one.rid) && --first < 0 && count-- > 0)
        one.points = _server.world().random().random(least, std::max(least, most));
  });
}

/// Changes points on the player's list, as long as they decide who comes to the last rounds.
std::string RuxFightHost::changePoints(PlayerData& player, const std::function<void(std::vector<Entrant>&)>& change) {
  const std::string key = evening(player);
  if (key.empty()) return kNobody;
  RuxEvening& evening = _evenings.edit(key);
  if (!evening.eight.empty()) return "The last eight are known already.";
  change(evening.entrants);
  evening.count({});
  return {};
}

std::string RuxFightHost::giveBye(PlayerData& player) {
  const std::string key = evening(player);
  if (key.empty() || !_evenings.find(key)->find(player.roleId())) return "You are not on tonight's list.";
  if (_evenings.find(key)->round == 0) moveTo(player, _plan.timesOf(1).startTime);
  if (_evenings.find(key)->fought > 0) return "The first round is over.";
  const RuxBout& bout = *_rounds.find(roundKey(key, 1))->of(player.roleId());
  const std::string rival = bout.fight.attacker == player.roleId() ? bout.fight.defender : bout.fight.attacker;
  World* world = worldOf(rival);
  Entrant& other = *_evenings.edit(key).find(rival);
  if (other.forms.empty() && world) other.forms = formsOf(*world, rival, _evenings.find(key)->day);
  other.forms["1"].clear();
  return {};
}

void RuxFightHost::finishRounds(PlayerData& player, bool finals) {
  moveTo(player, _plan.timesOf(finals ? kLastRound : kFirstRounds).endTime);
}

std::string RuxFightHost::describe(PlayerData& player) {
  const std::string key = evening(player);
  if (key.empty()) return kNobody;
  const RuxEvening& evening = *_evenings.find(key);
  const Entrant* own = evening.find(player.roleId());
  return "Round " + std::to_string(evening.round) + " of " + std::to_string(kLastRound) + ", " +
         std::to_string(evening.fought) + " fought" + (evening.over ? ", over" : "") + ". " +
         std::to_string(evening.people()) + " of " + std::to_string(evening.entrants.size()) + " are people. " +
         (own ? "You: place " + std::to_string(evening.placeOf(own->rid)) + ", " + std::to_string(own->points) +
                    " points."
              : "You are not on the list.");
}

}  // namespace qel
