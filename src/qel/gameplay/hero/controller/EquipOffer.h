#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

class HeroEquip;

/// How a piece of equipment can grow now: level by level up to the cap of its cut, then by a finer cut.
struct EquipOffer {
  enum class Kind { Level, Quality, Done };
  Kind kind = Kind::Done;
  GrowthStep step;
  int levelCap = 0;
  int playerLevel = 0;  // that the next cut asks for

  struct Gain {
    std::string attrType;
    double now = 0, then = 0;
  };
  std::vector<Gain> gains;

  static EquipOffer of(World& world, const HeroEquip& equip);
};

}  // namespace qel
