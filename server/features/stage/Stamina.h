#pragma once

#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

class BaseStagePoint;
class PlayerData;

/// What a fight of the campaign takes; `fight` names its point as {pointId}.
Amounts staminaFor(PlayerData& player, const Value& fight);

/// The experience of a won fight is what the fight costs. Whoever is behind the world's level gets some on top.
struct Lesson {
  std::int64_t exp = 0, onTop = 0;
};
Lesson learn(PlayerData& player, const BaseStagePoint& point);

/// Left or lost: part of it comes back.
void softenDefeat(PlayerData& player, const Value& fight);

}  // namespace qel
