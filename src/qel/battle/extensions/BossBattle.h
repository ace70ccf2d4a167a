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

/// A boss of the Road Show in one of its three fights, 1 to 3. A tired company hits softer by `weakness`, a share.
BattleSetup adventureBattle(World& world, const Value& point, int battleIndex, const Value& playerData,
                            double weakness);

/// How much stronger than their rows a team battle's rivals are for this combat power: rows of "RobotAttr", and what
/// lies between them.
FighterScale robotScale(World& world, double combatPower);

/// A rival of Four Hands: {stageId: a row of "TeamBattleLibrary", level: which of its fights, from 1, combatPower}.
/// Throws for an unknown one.
BattleSetup teamBattle(World& world, const Value& stage, const Value& playerData);

/// What marks the Giant among his kind.
inline constexpr std::string_view kClubBossTag = "BOSS";
/// The Giant of a club: {stageId: a row of "ClubStagePoint", bossHp, bossHpMax, counterFactor}. He and his friend grow
/// by that factor, but his health is what the whole club has left of him. Throws for an unknown one.
BattleSetup clubBossBattle(World& world, const Value& clubBossInfo, const Value& playerData);

}  // namespace qel
