#pragma once

#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class BaseStagePoint;
class PlayerData;

/// The stamina that a fight of the campaign costs; `fight` names its point as {pointId}.
Amounts staminaFor(PlayerData& player, const Value& fight);

/// The experience for a victory. `exp` is as much as the fight costs stamina. Players whose level is below the world
/// level get `onTop` as well.
struct VictoryExp {
  std::int64_t exp = 0, onTop = 0;
};
VictoryExp giveVictoryExp(PlayerData& player, const BaseStagePoint& point);

/// Gives part of the stamina back for a fight that was left or lost.
void payBackPart(PlayerData& player, const Value& fight);

}  // namespace qel
