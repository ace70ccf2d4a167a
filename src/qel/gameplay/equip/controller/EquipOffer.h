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
  Value change;         // what the step would change about the piece
  int levelCap = 0;     // of its cut
  int playerLevel = 0;  // that the next cut asks for
  int pieceLevel = 0;   // that the next star asks for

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
