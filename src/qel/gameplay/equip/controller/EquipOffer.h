#pragma once

#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

class HeroEquip;

/// How a piece of equipment can grow now, and what that would bring.
struct EquipOffer {
  enum class Kind { Level, Quality, Star, Done };
  Kind kind = Kind::Done;
  GrowthStep step;
  // What the step would change about the piece.
  Value change;
  // Of its cut
  int levelCap = 0;
  // That the next cut asks for.
  int playerLevel = 0;
  // That the next star asks for.
  int pieceLevel = 0;

  struct Gain {
    std::string attrType;
    double now = 0, then = 0;
  };
  std::vector<Gain> gains;

  /// Level by level up to the cap of its cut, then a finer cut.
  static EquipOffer level(World& world, const HeroEquip& equip);
  static EquipOffer star(World& world, const HeroEquip& equip);
};

}  // namespace qel
