/*
 * Adds up hero combat that is read from HeroList at the time of the call, so a team needs to carry
 * only hero ids. Team sums look up each id through getHeroCombatInTeam, while the extra combat for
 * starting energy scales the total of the strongest owned heroes instead. Nothing is cached here.
 */
#include "qel/gameplay/develop/model/team/CombatSystem.h"

#include <algorithm>
#include <numeric>

#include "common/Number.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"

namespace qel {
namespace {

constexpr std::size_t kTopHeroes = 6;
// The energy that a side gathers in a fight of usual length.
constexpr double kEnergyOfAFight = 50'000;

}  // namespace

double CombatSystem::getSimpleTeamCombat(std::string_view teamType, std::string_view environment) const {
  return combatOf(TeamRules(_world).inUse(teamType), environment);
}

double CombatSystem::combatOf(const Team& team, std::string_view environment) const {
  double combat = 0;
  for (const Team::Places& wave : team.getWaves())
    for (const auto& [position, id] : wave) combat += getHeroCombatInTeam(id, environment);
  return combat;
}

double CombatSystem::combatWithBench(const Team& team, std::string_view environment) const {
  double combat = combatOf(team, environment);
  for (const auto& [position, id] : team.getSupport()) combat += getHeroCombatInTeam(id, environment);
  return combat;
}

double CombatSystem::getHeroCombatInTeam(std::string_view heroId, std::string_view environment) const {
  const Hero* hero = _world.get<HeroList>().getHeroById(heroId);
  return hero ? hero->getCombat(environment) : 0;
}

// With 10,000 combat in the top heroes and 5,000 energy this is 10,000 * 5,000 / 50,000 = 1,000,
// before floorFixed.
double CombatSystem::getExtraTeamCombat(std::string_view environment) const {
  const double energy = ConsumeSystem(_world).getBasePower(0, environment);
  return floorFixed(topHeroesCombat() * energy / kEnergyOfAFight);
}

double CombatSystem::topHeroesCombat() const {
  std::vector<double> combats;
  for (const auto& [id, hero] : _world.get<HeroList>().getHeros()) combats.push_back(hero->getCombat());
  // Sorting through reverse iterators puts the highest combat first. The minimum below keeps
  // resize from growing the list, so a player with four heroes gets the sum of four.
  std::sort(combats.rbegin(), combats.rend());
  combats.resize(std::min(combats.size(), kTopHeroes));
  return std::accumulate(combats.begin(), combats.end(), 0.0);
}

}  // namespace qel
