#pragma once

#include <string_view>

#include "qel/battle/core/BattleSetup.h"

namespace qel {

class World;

/// Makes a side's fighters so many times as strong as the tables have them.
struct FighterScale {
  double hp = 1, attack = 1, defence = 1;
};
void scaleFighters(PlayerSetup& player, const FighterScale& scale);

/// A boss of the Road Show in one of its three fights, 1 to 3. The player's fighters hit softer by `weakness`, a share.
BattleSetup adventureBattle(World& world, const Value& point, int battleIndex, const Value& playerData,
                            double weakness);

/// How much stronger a team battle's rivals are than their rows, for this combat power: between two rows of "RobotAttr"
/// the values are interpolated.
FighterScale robotScale(World& world, double combatPower);

/// A rival of Four Hands: {stageId: a row of "TeamBattleLibrary", level: which of its fights, from 1, combatPower}.
/// Throws for an unknown one.
BattleSetup teamBattle(World& world, const Value& stage, const Value& playerData);

/// The tag that tells the Giant from the fighters beside him.
inline constexpr std::string_view kClubBossTag = "BOSS";
/// The Giant of a club: {stageId: a row of "ClubStagePoint", bossHp, bossHpMax, counterFactor}. He and his friend get
/// stronger by counterFactor, but his health is what the whole club has left of him. Throws for an unknown one.
BattleSetup clubBossBattle(World& world, const Value& clubBossInfo, const Value& playerData);

}  // namespace qel
