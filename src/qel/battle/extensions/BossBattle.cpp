/*
 * Turns table rows and players' data into complete battle setups for boss and team fights, then
 * adjusts the fighters in them. The adventure and club fights get their setup from stageBattle()
 * and change its result, while the team battle puts both sides together through BattleBuilder.
 * Scaling works in place on finished fighters, so it comes after a side is built, and values that
 * must stay absolute are written after the scaling.
 */
#include "qel/battle/extensions/BossBattle.h"

#include <algorithm>
#include <stdexcept>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/battle/extensions/BattleBuilder.h"

namespace qel {

// Health is rounded down but stays at least 1, so that a tiny factor leaves no fighter without
// health. Attack and defence keep their fractions.
void scaleFighters(PlayerSetup& player, const FighterScale& scale) {
  eachFighter(player, [&](UnitData& fighter) {
    fighter.hp = std::max(1.0, floorFixed(fighter.hp * scale.hp));
    fighter.hpMax = std::max(1.0, floorFixed(fighter.hpMax * scale.hp));
    fighter.values.atk *= scale.attack;
    fighter.values.def *= scale.defence;
  });
}

BattleSetup adventureBattle(World& world, const Value& point, int battleIndex, const Value& playerData,
                            double weakness) {
  const auto boss = world.config().row<"StageAdventureBoss">(point["Boss"].view());
  // The list counts from 0 and battleIndex from 1. An index below 1 must not get here, because the
  // unsigned subtraction would wrap.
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
  // The tables give the fighters' values for a combat power of 1,000.
  const double scale = needed / 1000;
  // A needed power of 2,500 multiplies health, attack and defence by 2.5.
  scaleFighters(setup.playerB, {scale, scale, scale});
  // Subtracted, not multiplied: with a weakness of 0.2, a rate of 1.5 becomes 1.3, not 1.2.
  eachFighter(setup.playerA, [&](UnitData& fighter) { fighter.values.atkrate -= weakness; });
  return setup;
}

// Searches all rows, in any order, for the nearest ids at or below the combat power and above it.
// With rows 1000 and 2000, a power of 1250 gives a share of 0.25, so factors of 1 and 3 become
// 1.5. The ids must be numbers, or std::stod throws.
FighterScale robotScale(World& world, double combatPower) {
  const Value *below = nullptr, *above = nullptr;
  double low = 0, high = 0;
  for (const std::string& id : world.config().getKeysOfTable("RobotAttr")) {
    const auto row = world.config().row<"RobotAttr">(id);
    const double anchor = std::stod(id);
    if (anchor <= combatPower && (!below || anchor > low)) {
      below = &row.record();
      low = anchor;
    }
    if (anchor > combatPower && (!above || anchor < high)) {
      above = &row.record();
      high = anchor;
    }
  }
  // Outside the table's range one neighbour is missing. The other then stands for both and the
  // share is 0, so the outermost row applies unchanged instead of being extrapolated.
  if (!below) below = above;
  if (!above) above = below;
  const double share = high > low && below != above ? (combatPower - low) / (high - low) : 0;
  const auto between = [&](const char* field) {
    const double from = (*below)[field].number(1);
    return from + ((*above)[field].number(1) - from) * share;
  };
  return {between("Hp"), between("Attack"), between("Defence")};
}

BattleSetup teamBattle(World& world, const Value& stage, const Value& playerData) {
  ConfigReader& config = world.config();
  const auto rival = config.row<"TeamBattleLibrary">(stage["stageId"].view());
  if (rival.isNull()) throw std::runtime_error("No config record for stage: " + stage["stageId"].text());
  // Level 1 is index 0; lower levels count as 1. The same index picks the army, name and model, so
  // these lists must run parallel.
  const auto level = static_cast<std::size_t>(std::max<std::int64_t>(stage["level"].integer(), 1)) - 1;
  const BattleBuilder builder(world);
  BattleSetup setup = builder.battle(config.constant("TeamBattle_StageBattle").view(),
                                     config.constant("TeamBattle_Matrix").view(), rival["VictoryConditions"]);
  setup.isPve = true;

  PlayerSetup player = builder.human(playerData, "a");
  builder.setPlayedByHand(player, config.constant("TeamBattle_PlayerAuto"), playerData);
  const Value row = Value::map({{"StageArmy", rival["Army"].at(level)},
                                {"AiRules", rival["AiRules"]},
                                {"EnemyName", rival["EnemyName"].at(level)},
                                {"PointHead", rival["EnemyModel"].at(level)}});
  PlayerSetup enemies =
      builder.opponents(row, {}, {.armyTable = "TeamBattleArmy", .enemyTable = "TeamBattleEnemy", .combos = true});
  // Must come before setPlayers(), which takes the enemies by move.
  scaleFighters(enemies, robotScale(world, stage["combatPower"].number()));
  builder.setPlayers(setup, std::move(player), std::move(enemies));
  return setup;
}

BattleSetup clubBossBattle(World& world, const Value& clubBossInfo, const Value& playerData) {
  const auto point = world.config().row<"ClubStagePoint">(clubBossInfo["stageId"].view());
  if (point.isNull()) throw std::runtime_error("No config record for stage: " + clubBossInfo["stageId"].text());
  BattleSetup setup = stageBattle(world, point, playerData);
  const double scale = 1 + clubBossInfo["counterFactor"].number();
  scaleFighters(setup.playerB, {scale, scale, scale});
  // Runs after the scaling, so that the boss's health is exactly what clubBossInfo says. With a
  // counterFactor of 0.2 his attack and defence still grow by 1.2, as do all values of the
  // fighters beside him.
  eachFighter(setup.playerB, [&](UnitData& fighter) {
    if (std::ranges::find(fighter.tags, kClubBossTag) != fighter.tags.end()) {
      fighter.hp = clubBossInfo["bossHp"].number();
      fighter.hpMax = clubBossInfo["bossHpMax"].number();
    }
  });
  return setup;
}

}  // namespace qel
