#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class BaseStagePoint;
class World;

/// The team that fights there.
std::string_view teamTypeOf(const BaseStagePoint& point);

/// All that a player wants to know of a point before the fight.
struct PointOffer {
  struct Star {
    std::string text;
    bool earned = false;
  };
  std::vector<std::string> enemies;  // models, each kind once, the main opponent first
  Rewards rewards;
  bool firstTime = false;  // the rewards are those of the first win
  std::vector<Star> stars;
  double neededCombat = 0, ownCombat = 0;
  bool weak() const { return ownCombat < neededCombat; }

  static PointOffer of(World& world, const BaseStagePoint& point);
};

/// "Nobody falls"
std::string starText(World& world, const Value& condition);

}  // namespace qel
