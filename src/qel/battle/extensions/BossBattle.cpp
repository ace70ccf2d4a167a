#include "qel/battle/extensions/BossBattle.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/battle/extensions/BattleBuilder.h"

namespace qel {

void scaleFighters(PlayerSetup& player, const FighterScale& scale) {
  const auto apply = [&](UnitData& fighter) {
    fighter.hp = std::max(1.0, floorFixed(fighter.hp * scale.hp));
    fighter.hpMax = std::max(1.0, floorFixed(fighter.hpMax * scale.hp));
    fighter.values.atk *= scale.attack;
    fighter.values.def *= scale.defence;
  };
  for (WaveData& wave : player.waves)
    for (WaveMember& member : wave.formation) apply(member.fighter);
  for (UnitData& fighter : player.substitutes) apply(fighter);
}

BattleSetup adventureBattle(World& world, const Value& point, int battleIndex, const Value& playerData,
                            double weakness) {
  const Value& boss = world.config().getRecordById("StageAdventureBoss", point["Boss"].view());
  const double needed = point["BattleFactor"].at(static_cast<std::size_t>(battleIndex) - 1).number();
  const Value ai = Value::list({"AI_PVE_PlayerAuto", "AI_UNIQUE"});
  Value row = Value::map({{"StageBattleConfig", "SB_Adventure"},
                          {"BattleMatrix", world.config().constant("Adventure_BattleMatrix")},
                          {"VictoryConditions", Value::list({Value::map({{"type", "TimeOut"}, {"winner", "SideB"}})})},
                          {"PlayerAiRules", ai}});
  row.set("AiRules", Value::list({"AI_PVE_Enemy"}));
  row.set("CombatValue", needed);
  row.set("PowPunish", point["PowPunish"]);
  row.set("PlayPowPunish", point["PlayPowPunish"]);
  row.set("StageArmy", boss["Army"]);
  row.set("EnemyName", boss["Name"]);
  row.set("PointHead", boss["Model"]);
  BattleSetup setup = stageBattle(world, row, playerData);
  const double scale = needed / 1000;  // the tables have them at a combat of 1,000 in all
  scaleFighters(setup.playerB, {scale, scale, scale});
  for (WaveData& wave : setup.playerA.waves)
    for (WaveMember& member : wave.formation) member.fighter.values.atkrate -= weakness;
  return setup;
}

}  // namespace qel
