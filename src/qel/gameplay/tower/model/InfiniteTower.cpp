/*
 * Holds the tower's part of the player's synchronized data and answers questions about floor,
 * heroes and teams. synchronize reads the whole part anew after each change or deletion, so the
 * members need no partial updates. The set of beaten heroes drives much of the rest: getHp gives 0
 * for them, and allows, fitHeroes and refilled use that to leave them out. refilled relies on the
 * order in which fitHeroes lists the others.
 */
#include "qel/gameplay/tower/model/InfiniteTower.h"

#include <algorithm>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"

namespace qel {

InfiniteTower::InfiniteTower(World& world) : _world(world) {
  auto& player = world.get<PlayerSync>();
  // The connections are kept in the object, because their callbacks use `this`.
  _connections.push_back(player.onChange("tower", [this](const Value&) { synchronize(); }));
  _connections.push_back(player.onDelete("tower", [this](const Value&) { synchronize(); }));
}

void InfiniteTower::synchronize() {
  const Value& tower = _world.get<PlayerSync>().part("tower");
  _floorLevel = stepsOf(tower["gameInfo"]["floorLevel"]);
  _status = tower["gameInfo"]["status"].asInt();
  _highestFloor = stepsOf(tower["best"]);
  _paidFloors = stepsOf(tower["paid"]);
  _keys = tower["keys"].asInt();
  _runBegan = tower["day"].integer();
  _team.sync(tower["team"]);
  // Cleared first, so that heroes who are no longer listed can fight again. Being listed under
  // "hp" is enough to count as beaten; the value is not read.
  _beatenHeroes.clear();
  for (const auto& [hero, hp] : tower["hp"].members()) _beatenHeroes.emplace(hero);
}

bool InfiniteTower::hasBegunToday() const {
  const TimeUtil& time = _world.get<TimeUtil>();
  return time.isSameDay(_runBegan, time.now());
}

int InfiniteTower::getPaidLeft() const {
  // Never below 0: with 10 paid floors a day and 12 already paid, the answer is 0.
  return std::max(0, _world.config().constant("Tower_FloorPay")["floors"].asInt() - _paidFloors);
}

std::string InfiniteTower::strongestBeaten() const {
  const auto& heroes = _world.get<HeroList>();
  const auto combat = [&](const std::string& id) {
    const Hero* hero = heroes.getHeroById(id);
    return hero ? hero->getCombat() : 0;
  };
  // A hero whom the player doesn't have counts as 0. Among equals the first id in the set's order
  // wins.
  const auto best = std::ranges::max_element(
      _beatenHeroes, [&](const auto& one, const auto& other) { return combat(one) < combat(other); });
  return best == _beatenHeroes.end() ? "" : *best;
}

bool InfiniteTower::allows(const Team& team) const {
  const BattleMatrixRow& layout = towerLayout(_world, getFloor());
  if (team.getOccupiedMemberCount(1) == 0 || team.getOccupiedSupportCount() > 0 || team.getWaveCount() > layout.waves())
    return false;
  // The number of waves was compared with the layout above, so each wave asked for here exists on
  // the floor.
  for (int wave = 1; wave <= team.getWaveCount(); ++wave) {
    if (team.getOccupiedMemberCount(wave) > layout.room(wave)) return false;
    for (const auto& [place, hero] : team.getWaves()[static_cast<std::size_t>(wave - 1)])
      if (getHp(hero) == 0 || place > layout.battleField) return false;
  }
  return TeamRules(_world).allows(team, TeamType::kInfiniteTower);
}

std::vector<std::string> InfiniteTower::fitHeroes() const {
  // Each hero of the floor's sect makes the whole team stronger. To compare heroes, he alone counts as stronger, by so
  // many times the bonus.
  constexpr double kTeam = 6;
  const Value& restrain = getFloor().point["Restrain"];
  std::vector<std::pair<double, std::string>> heroes;
  for (const auto& [id, hero] : _world.get<HeroList>().getHeros()) {
    if (getHp(id) == 0) continue;
    const bool favoured = restrain.isList() && hero->getConfig()["SectType"].view() == restrain.at(0).view();
    // The strength is negated so that the rising sort puts the strongest first; equal ones are
    // ordered by id. With a bonus of 0.1, a favoured hero of 1000 counts as 1000 * (1 + 6 * 0.1) =
    // 1600 and comes before another of 1500.
    heroes.emplace_back(-hero->getCombat() * (favoured ? 1 + kTeam * restrain.at(1).number() : 1), id);
  }
  std::ranges::sort(heroes);
  std::vector<std::string> ids;
  for (auto& [strength, id] : heroes) ids.push_back(std::move(id));
  return ids;
}

int InfiniteTower::getPlaces() const { return towerLayout(_world, getFloor()).places(); }

Team InfiniteTower::refilled(const Team& team, int more) const {
  const BattleMatrixRow& layout = towerLayout(_world, getFloor());
  std::vector<Team::Places> waves = team.getWaves();
  // Fits the team to the floor: surplus waves are cut off and missing ones are added empty.
  waves.resize(layout.martrix.size());
  Team kept;
  for (Team::Places& places : waves)
    std::erase_if(places, [this](const auto& place) { return getHp(place.second) == 0; });
  kept.setWaves(waves);
  // Counts the places to fill: those of dropped heroes, and `more`. If 2 of 5 heroes are beaten
  // and `more` is 1, this gives 5 - 3 + 1 = 3. Heroes from waves that were cut off count as
  // dropped too, and may be chosen again below.
  int free = team.getOccupiedMemberCount() - kept.getOccupiedMemberCount() + more;
  const std::vector<std::string> heroes = fitHeroes();
  auto next = heroes.begin();
  for (std::size_t wave = 0; wave < waves.size(); ++wave)
    for (; free > 0 && std::ssize(waves[wave]) < layout.martrix[wave]; --free) {
      // `next` only moves forward, so nobody is chosen twice, and `kept` need not learn of the new
      // heroes. Once the list is used up, the later waves stop here at once too.
      next = std::find_if(next, heroes.end(), [&](const std::string& id) { return !kept.isInTeam(id); });
      if (next == heroes.end()) break;
      const bool guard = _world.get<HeroList>().getHeroById(*next)->getType() == HeroType::kTank;
      waves[wave][TeamRules::freeCell(waves[wave], layout.battleField, guard)] = *next++;
    }
  // If the first wave is empty, the second becomes the first.
  std::stable_partition(waves.begin(), waves.end(), [](const Team::Places& places) { return !places.empty(); });
  Team full;
  full.setWaves(std::move(waves));
  return full;
}

// An empty team has nobody to drop, so the number to fill is just `more`, here all places of the
// floor.
Team InfiniteTower::strongest() const { return refilled({}, getPlaces()); }

double InfiniteTower::getCombat(const Team& team) const {
  const CombatSystem combat(_world);
  return combat.getExtraTeamCombat(GameEnvType::kInfiniteTower) + combat.combatOf(team, GameEnvType::kInfiniteTower);
}

double InfiniteTower::getNeededCombat(const Team& team, int difficulty) const {
  return combatFor(_world, getFloor(), difficulty, team.getOccupiedMemberCount());
}

// The shares add up over all waves: two heroes of the sect at 0.1 each give 0.2. Without a
// "Restrain" list the bonus is 0.
double InfiniteTower::getTeamBuffNum(const Team& team) const {
  const Value& restrain = getFloor().point["Restrain"];
  double bonus = 0;
  for (const Team::Places& wave : team.getWaves())
    for (const auto& [place, id] : wave) {
      const Hero* hero = _world.get<HeroList>().getHeroById(id);
      if (hero && restrain.isList() && hero->getConfig()["SectType"].view() == restrain.at(0).view())
        bonus += restrain.at(1).number();
    }
  return bonus;
}

}  // namespace qel
