#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

class Hero;
class World;

/// What can be done for a skill now.
struct SkillOffer {
  enum class Can {
    // The skill is as high as the hero's level allows.
    Nothing,
    // Locked until the hero has more stars.
    WaitForStar,
    Unlock,
    LevelUp,
    // The skill has the highest level there is.
    Finished,
  };
  Can can = Can::Nothing;
  // The star that opens the skill.
  int star = 0;
  // How many levels one tap raises: fewer than usual when goods or the hero's level don't allow more.
  int levels = 1;
  // The step by `levels` with its price. When the player can't pay any level, it is the step by one.
  GrowthStep step;

  static SkillOffer of(World& world, const Hero& hero, std::string_view slotId);
};

}  // namespace qel
