#pragma once

#include <optional>
#include <string_view>

#include "qel/battle/core/BattleSetup.h"

namespace qel {

class World;

/// How much stronger a side's fighters get because a player's combat power is lower than recommended.
struct CombatGap {
  // {factor, cap}, as the tables write it.
  Value coefficient;
  double recommended = 0;
  double combat = 0;
  /// The share by which the fighters get stronger; 0 for a combat power that is high enough.
  double bonus() const;
};

/// The fighter deals more damage and takes less, both by this share.
void strengthen(UnitData& fighter, double bonus);

/// Where the computer's team comes from, and whether its combos complete recipes.
struct RobotData {
  std::string id = "player2";
  std::string armyTable = "StageArmy";
  std::string enemyTable = "StageEnemy";
  bool combos = false;
};

/// Calls `f` for each fighter that a side may have: its waves, then its substitutes.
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
  /// Adds the players, with the limits that the battle's configuration has for each: fighters at the same time, and
  /// exchanges of hero cards.
  void setPlayers(BattleSetup& setup, PlayerSetup playerA, PlayerSetup playerB) const;

  /// A player's side from what battlePlayerData or the server gives. The prefix keeps the fighters of both sides apart.
  PlayerSetup human(const Value& playerData, std::string_view prefix, const CombatGap& gap = {}) const;
  /// The player plays this side by hand. Auto follows these rules when it is switched on.
  void setPlayedByHand(PlayerSetup& player, const Value& ruleIds, const Value& playerData = {}) const;
  /// The computer's side: each army is a wave, and none begins with more energy than the first. `row` has StageArmy,
  /// AiRules, EnemyName and PointHead.
  PlayerSetup opponents(const Value& row, const CombatGap& gap = {}, const RobotData& robot = {}) const;

  /// One hero of a player's side, as fighterRecord gives it.
  UnitData fighter(const Value& record) const;

  /// A strategy with these rules of the table "AI". Robots' fighters bring rules of their own.
  AISetup strategy(AIKind kind, const Value& ruleIds, const PlayerSetup& player, const Value& playerData = {}) const;

  /// An enemy by its row in the table; nothing for an id that the table lacks.
  std::optional<UnitData> enemy(std::string_view table, std::string_view id) const;

  /// A skill of the table "Skill", or the definition of that name.
  SkillData skill(std::string_view id, int level, SkillKind kind) const;

 private:
  std::vector<AIRule> rules(const Value& ids) const;

  World& _world;
};

/// A battle of two players' teams that the computer plays for both. `arena` is any row with StageBattleConfig,
/// BattleMatrix, VictoryConditions and AiRules; `punish` names the constant by which the weaker side gets stronger. The
/// side that starts with more energy acts first.
BattleSetup duelBattle(World& world, const Value& arena, const Value& playerA, const Value& playerB,
                       std::string_view punish);

/// The battle of a campaign point: player A by hand or by Auto, player B by the computer.
/// A row with `BuffSkill` names a storm of "StageHardRule", which changes the fighters of both sides.
BattleSetup stageBattle(World& world, const Value& point, const Value& playerData);

}  // namespace qel
