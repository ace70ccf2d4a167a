#pragma once

#include <string_view>

#include "qel/battle/core/BattleSetup.h"

namespace qel {

class World;

/// Factors for the attributes of a side's fighters.
struct FighterScale {
  double hp = 1, attack = 1, defence = 1;
};
void scaleFighters(PlayerSetup& player, const FighterScale& scale);

/// A fight against a boss of the adventure mode: `battleIndex` is 1 to 3. `weakness` is the share of attack that the
/// player's fighters lose.
BattleSetup adventureBattle(World& world, const Value& point, int battleIndex, const Value& playerData,
                            double weakness);

/// The factors for the enemies of a team battle, for this combat power: interpolated between two rows of "RobotAttr".
FighterScale robotScale(World& world, double combatPower);

/// A fight of the team battle mode. `stage` is {stageId: a row of "TeamBattleLibrary", level: which of its fights, from
/// 1, combatPower}. Throws for an unknown row.
BattleSetup teamBattle(World& world, const Value& stage, const Value& playerData);

/// The tag that a club's boss has, but not the fighters beside him.
inline constexpr std::string_view kClubBossTag = "BOSS";
/// A fight against a club's boss. `clubBossInfo` is {stageId: a row of "ClubStagePoint", bossHp, bossHpMax,
/// counterFactor}. All enemies get stronger by counterFactor, a share; the boss has the health that the club's members
/// have left him. Throws for an unknown row.
BattleSetup clubBossBattle(World& world, const Value& clubBossInfo, const Value& playerData);

}  // namespace qel
