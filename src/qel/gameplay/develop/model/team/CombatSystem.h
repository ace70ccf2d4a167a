#pragma once

#include <string_view>

#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {

class World;

/// How strong teams are in an environment (GameEnvType): the sum of their heroes' combat, without the bench.
/// HeroAttributes works out the combat of a hero.
class CombatSystem {
 public:
  explicit CombatSystem(World& world) : _world(world) {}

  /// The combat of the team in use for a TeamType.
  double getSimpleTeamCombat(std::string_view teamType, std::string_view environment = GameEnvType::kNormal) const;
  double combatOf(const Team& team, std::string_view environment = GameEnvType::kNormal) const;
  /// The combat as battles count it: with the bench, whose heroes replace those who fall.
  double combatWithBench(const Team& team, std::string_view environment) const;
  /// The combat of a hero; 0 when the player does not own that hero.
  double getHeroCombatInTeam(std::string_view heroId, std::string_view environment) const;
  /// What a team's combat has on top of its heroes' when effects let it start with energy.
  double getExtraTeamCombat(std::string_view environment) const;
  /// The combat of the six strongest heroes, in a team or not.
  double topHeroesCombat() const;

 private:
  World& _world;
};

}  // namespace qel
