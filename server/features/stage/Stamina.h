#pragma once

#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class PlayerData;

/// What a fight of the campaign takes; `fight` names its point as {pointId}.
Amounts staminaFor(PlayerData& player, const Value& fight);

/// Left or lost: part of it comes back.
void softenDefeat(PlayerData& player, const Value& fight);

}  // namespace qel
