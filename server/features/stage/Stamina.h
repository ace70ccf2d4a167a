#pragma once

#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class BaseStagePoint;
class PlayerData;

/// The energy that a fight of the campaign costs; `fight` names its point as {pointId}.
Amounts staminaFor(PlayerData& player, const Value& fight);

/// The exp for a victory is as much as the fight costs energy. Players below the world's level get more, `onTop`.
struct VictoryExp {
  std::int64_t exp = 0, onTop = 0;
};
VictoryExp giveVictoryExp(PlayerData& player, const BaseStagePoint& point);

/// Gives part of the energy back for a fight that was left or lost.
void payBackPart(PlayerData& player, const Value& fight);

}  // namespace qel
