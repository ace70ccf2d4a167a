#pragma once

#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

class HeroEquip;

/// The next step of a piece of equipment, and what it would bring.
struct EquipOffer {
  enum class Kind { Level, Quality, Star, Done };
  Kind kind = Kind::Done;
  GrowthStep step;
  // What the step would change about the piece, written as the server sends it.
  Value change;
  // The highest level at the piece's quality.
  int levelCap = 0;
  // The player's level that the next quality needs.
  int playerLevel = 0;
  // The piece's level that the next star needs.
  int pieceLevel = 0;

  struct Gain {
    std::string attrType;
    double now = 0, then = 0;
  };
  std::vector<Gain> gains;

  /// The next level, or the next quality at the highest level of this one.
  static EquipOffer level(World& world, const HeroEquip& equip);
  static EquipOffer star(World& world, const HeroEquip& equip);
};

}  // namespace qel
