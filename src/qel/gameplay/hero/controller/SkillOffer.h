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
    // As far as it goes with this hero's level.
    Nothing,
    // Locked until the hero has more stars.
    WaitForStar,
    Unlock,
    LevelUp,
    // Nobody can ever raise it further.
    Finished,
  };
  Can can = Can::Nothing;
  // That opens it
  int star = 0;
  // That one tap raises: fewer when goods or the hero's level stop it.
  int levels = 1;
  // All of these, with their price. When not even one can be paid, that one.
  GrowthStep step;

  static SkillOffer of(World& world, const Hero& hero, std::string_view slotId);
};

}  // namespace qel
