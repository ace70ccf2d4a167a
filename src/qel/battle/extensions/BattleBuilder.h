#pragma once

#include <optional>
#include <string_view>

#include "qel/battle/core/BattleSetup.h"

namespace qel {

class World;

/// Makes a side's fighters stronger when the player's combat power is lower than recommended.
struct CombatGap {
  // {factor, largest bonus}, as the tables have it.
  Value coefficient;
  double recommended = 0;
  double combat = 0;
  /// The share by which the fighters get stronger; 0 for a combat power that is high enough.
  double bonus() const;
};

/// The fighter deals more damage and takes less, both by this share.
void strengthen(UnitData& fighter, double bonus);

/// The tables from which the computer's team comes, and whether combo recipes have an effect for it.
struct RobotData {
  std::string id = "player2";
  std::string armyTable = "StageArmy";
  std::string enemyTable = "StageEnemy";
  bool combos = false;
};

/// Calls `f` for each fighter that a player may have: those of all waves, then the substitutes.
template <class Player, class F>
void eachFighter(Player& player, F f) {
  for (auto& wave : player.waves)
    for (auto& member : wave.formation) f(member.fighter);
  for (auto& fighter : player.substitutes) f(fighter);
}

/// Makes battle setups from tables and players' data. Client and server both use it, so that they simulate the same
/// battle.
class BattleBuilder {
 public:
  explicit BattleBuilder(World& world) : _world(world) {}

  /// The setup of a battle without its players: mode, field and end rules. Unknown ids give the usual battle on six
  /// cells.
  BattleSetup battle(std::string_view configId, std::string_view matrixId, const Value& victoryConditions) const;
  /// Adds the players, with the limits that the battle's configuration has for each: fighters at the same time, and
  /// exchanges of hero cards.
  void setPlayers(BattleSetup& setup, PlayerSetup playerA, PlayerSetup playerB) const;

  /// The setup of a person's side, from the data that battlePlayerData() or the server gives. Fighters' ids begin with
  /// the prefix, so that those of both sides differ.
  PlayerSetup human(const Value& playerData, std::string_view prefix, const CombatGap& gap = {}) const;
  /// Lets a person play this side. These rules of the table "AI" are for auto play.
  void setPlayedByHand(PlayerSetup& player, const Value& ruleIds, const Value& playerData = {}) const;
  /// The setup of the computer's side. Each army is a wave, and no wave begins with more energy than the first. `row`
  /// is any row with StageArmy, AiRules, EnemyName and PointHead.
  PlayerSetup opponents(const Value& row, const CombatGap& gap = {}, const RobotData& robot = {}) const;

  /// A hero of a player's team, from the data that fighterRecord() gives.
  UnitData fighter(const Value& record) const;

  /// A strategy that plays by these rules of the table "AI". Fighters may have additional rules of their own.
  AISetup strategy(AIKind kind, const Value& ruleIds, const PlayerSetup& player, const Value& playerData = {}) const;

  /// An enemy from a row of that table; no value for an unknown id.
  std::optional<UnitData> enemy(std::string_view table, std::string_view id) const;

  /// A skill by its id in the table "Skill", or by the name of its definition when the table doesn't have it.
  SkillData skill(std::string_view id, int level, SkillKind kind) const;

 private:
  std::vector<AIRule> rules(const Value& ids) const;

  World& _world;
};

/// A battle between the teams of two players, which the computer plays for both. `arena` is any row with
/// StageBattleConfig, BattleMatrix, VictoryConditions and AiRules. `punish` names the constant by which the weaker side
/// gets stronger (see CombatGap::coefficient). The side that starts with more energy acts first.
BattleSetup duelBattle(World& world, const Value& arena, const Value& playerA, const Value& playerB,
                       std::string_view punish);

/// The battle at a point of the campaign: a person or auto play against the computer. If `point` has `BuffSkill`, that
/// is a row of "StageHardRule", which changes the fighters of both sides.
BattleSetup stageBattle(World& world, const Value& point, const Value& playerData);

}  // namespace qel
