/*
 * Builds a tower fight from two sources: the stage row names the enemy team, the battle config and
 * the victory conditions, while the floor gives the matrix, the combat value and the enemies'
 * scaling. Each side is built and adjusted on its own, and only then do both go into the setup.
 */
#include "qel/battle/extensions/TowerBattle.h"

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/extensions/BossBattle.h"
#include "qel/gameplay/tower/model/TowerFloors.h"

namespace qel {
namespace {

/// Makes the whole team stronger for each of its heroes from one sect: `restrain` is {sect, bonus for each hero}.
void strengthenForSect(const Value& restrain, PlayerSetup& player) {
  // The bonus adds up over all waves before anyone is strengthened, so fighters of other sects get
  // the same total: three matching heroes at 0.05 give each fighter 0.15.
  double bonus = 0;
  for (const WaveData& wave : player.waves)
    for (const WaveMember& member : wave.formation)
      if (member.fighter.sect == restrain.at(0).view()) bonus += restrain.at(1).number();
  eachFighter(player, [bonus](UnitData& fighter) { strengthen(fighter, bonus); });
}

}  // namespace

BattleSetup towerBattle(World& world, int floorLevel, std::string_view stageId, const Value& playerData) {
  const TowerFloor floor = towerFloor(world, floorLevel);
  const auto stage = world.config().requireRow<"InfinitiTowerStage">(stageId);
  const BattleBuilder builder(world);
  BattleSetup setup =
      builder.battle(stage["StageBattleConfig"].view(), floor.point["StageMatrix"].view(), stage["VictoryConditions"]);
  setup.isPve = true;
  const double combat = playerData["combat"].number();

  PlayerSetup player = builder.human(playerData, "a", {floor.point["PlayPowPunish"], floor.combat, combat});
  builder.setPlayedByHand(player, world.config().constant("InfiniteTower_PlayerAuto"), playerData);
  strengthenForSect(floor.point["Restrain"], player);

  PlayerSetup enemies = builder.opponents(stage, {floor.point["PowPunish"], floor.combat, combat},
                                          {.armyTable = "MythArmy", .enemyTable = "InfiniteTowerEnemy"});
  scaleFighters(enemies, {.hp = floor.hp, .attack = floor.attack, .defence = floor.defence});
  // Both teams are moved away here, so every change to them has to come before.
  builder.setPlayers(setup, std::move(player), std::move(enemies));
  return setup;
}

}  // namespace qel
