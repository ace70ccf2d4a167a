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
    Nothing,      // as far as it goes with this hero's level
    WaitForStar,  // locked until the hero has more stars
    Unlock,
    LevelUp,
    Finished,  // nobody can ever raise it further
  };
  Can can = Can::Nothing;
  int star = 0;         // that opens it
  int levels = 1;       // that one tap raises: fewer when goods or the hero's level stop it
  GrowthStep oneLevel;  // the price on the card

  static SkillOffer of(World& world, const Hero& hero, std::string_view slotId);
};

}  // namespace qel
