#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

class HeroEquip;

/// How a hero and a piece of its equipment can grow closer now. Stars make the piece worth another one like it, and
/// each of those brings them closer.
struct RelationOffer {
  enum class Kind { Star, Awakening, Done };
  Kind kind = Kind::Done;
  GrowthStep step;
  int stars = 0;  // that the next awakening takes
  int level = 0;  // of the piece, that the next star takes

  struct Bond {
    std::string effect;
    bool reached = false;
  };
  std::vector<Bond> bonds;

  static RelationOffer of(World& world, const HeroEquip& equip);
};

}  // namespace qel
