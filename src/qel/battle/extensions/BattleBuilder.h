#pragma once

#include <optional>
#include <string_view>

#include "qel/battle/core/BattleSetup.h"

namespace qel {

class World;

/// A mode's answer to a difference in combat power: whoever is below the recommended one meets stronger opponents.
struct CombatGap {
  // {factor, cap}, as the tables write it.
  Value coefficient;
  double recommended = 0;
  double combat = 0;
  /// With which the stronger side is favoured.
  double bonus() const;
};

/// It hits that much harder, and bears as much more.
void favour(UnitData& fighter, double bonus);

/// Where the computer's team comes from, and whether its combos fire.
struct RobotData {
  std::string id = "player2";
  std::string armyTable = "StageArmy";
  std::string enemyTable = "StageEnemy";
  bool combos = false;
};

/// Everybody who may come to a side: its waves, then its bench.
template <class Player, class F>
void eachFighter(Player& player, F f) {
  for (auto& wave : player.waves)
    for (auto& member : wave.formation) f(member.fighter);
  for (auto& fighter : player.substitutes) f(fighter);
}

/// Makes battles of tables and players' data. Client and server use the same, so both fight the same battle.
class BattleBuilder {
 public:
  explicit BattleBuilder(World& world) : _world(world) {}

  /// Mode, field and end rules, without players. Unknown ids give the usual battle on six cells.
  BattleSetup battle(std::string_view configId, std::string_view matrixId, const Value& victoryConditions) const;
  /// Puts the players in, with what the battle's configuration allows each: fighters at once, looks at other heroes.
  void seat(BattleSetup& setup, PlayerSetup playerA, PlayerSetup playerB) const;

  /// A player's side from what battlePlayerData or the server gives. The prefix keeps the fighters of both sides apart.
  PlayerSetup human(const Value& playerData, std::string_view prefix, const CombatGap& gap = {}) const;
  /// The player's own hands lead it. The automatic stands ready with these rules.
  void byHand(PlayerSetup& player, const Value& ruleIds, const Value& playerData = {}) const;
  /// The computer's side: one army a wave, of which none begins with more energy than the first. `row` has StageArmy,
  /// AiRules, EnemyName and PointHead.
  PlayerSetup opponents(const Value& row, const CombatGap& gap = {}, const RobotData& robot = {}) const;

  /// One hero of such a player, as fighterRecord gives it.
  UnitData fighter(const Value& record) const;

  /// A strategy with these rules of the table "AI". Robots' fighters bring rules of their own.
  AISetup computer(AIKind kind, const Value& ruleIds, const PlayerSetup& player, const Value& playerData = {}) const;

  /// Nothing for an id that the table lacks.
  std::optional<UnitData> enemy(std::string_view table, std::string_view id) const;

  /// A skill of the table "Skill", or the definition of that name.
  SkillData skill(std::string_view id, int level, SkillKind kind) const;

 private:
  std::vector<AIRule> rules(const Value& ids) const;

  World& _world;
};

/// Two players' teams without a hand on the sticks. `arena` is any row with StageBattleConfig, BattleMatrix,
/// VictoryConditions and AiRules; `punish` names the constant by which the weaker side gains. Whoever starts with
/// more energy acts first.
BattleSetup duelBattle(World& world, const Value& arena, const Value& playerA, const Value& playerB,
                       std::string_view punish);

/// The battle of a campaign point: player A by hand or by its automatic, player B by the computer.
/// A row with `BuffSkill` names a storm of "StageHardRule", which comes over both sides.
BattleSetup stageBattle(World& world, const Value& point, const Value& playerData);

}  // namespace qel
