#pragma once

#include <string_view>

#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/team/Team.h"

namespace qel {

class World;

/// How strong teams are in an environment (GameEnvType): the sum of their heroes on the stage. What makes a hero strong
/// is HeroAttributes' to say.
class CombatSystem {
 public:
  explicit CombatSystem(World& world) : _world(world) {}

  /// Of the team in use for a TeamType.
  double getSimpleTeamCombat(std::string_view teamType, std::string_view environment = GameEnvType::kNormal) const;
  double combatOf(const Team& team, std::string_view environment = GameEnvType::kNormal) const;
  /// As a fight reckons it: those behind the curtain count, too, since they come in when somebody folds.
  double combatWithBench(const Team& team, std::string_view environment) const;
  /// 0 for a hero that the player does not own.
  double getHeroCombatInTeam(std::string_view heroId, std::string_view environment) const;
  /// What any line-up has on top of its heroes: the energy that effects give it at the start.
  double getExtraTeamCombat(std::string_view environment) const;
  /// Of the six strongest heroes, wherever they stand.
  double topHeroesCombat() const;

 private:
  World& _world;
};

}  // namespace qel
