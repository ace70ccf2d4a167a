#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"

namespace qel {

class HeroEquip;

/// How costume grows: what each step takes and when it is allowed.
class EquipGrowth {
 public:
  explicit EquipGrowth(World& world) : _world(world) {}

  GrowthStep levelStep(const HeroEquip& equip) const;
  /// From a level to the next.
  std::int64_t levelCost(const HeroEquip& equip, int level) const;
  /// As many levels as the cap of the step and the player's gold allow; none when nothing is possible.
  struct Levels {
    int level = 0;
    Amounts costs;
  };
  Levels allLevels(const HeroEquip& equip) const;

  GrowthStep qualityStep(const HeroEquip& equip) const;
  GrowthStep starStep(const HeroEquip& equip) const;
  /// An awakening, and with it a level of the hero's relation to the piece.
  GrowthStep evolveStep(const HeroEquip& equip) const;
  /// What is missing by a condition such as {"Star": 3, "Level": 12}.
  bool meets(const HeroEquip& equip, const Value& condition) const;

  /// Refining rolls all open slots that are not in `locked`. Special refining costs more and never makes worse.
  GrowthStep refineStep(const HeroEquip& equip, bool special, const std::vector<std::string>& locked) const;
  std::map<std::string, RefineAttr> refine(const HeroEquip& equip, bool special,
                                           const std::vector<std::string>& locked) const;
  /// Raising the limits of the open slots that are not in `locked`; paid in gold, or in items.
  GrowthStep limitStep(const HeroEquip& equip, bool withItems, const std::vector<std::string>& locked) const;
  std::map<std::string, RefineAttr> raiseLimits(const HeroEquip& equip, const std::vector<std::string>& locked) const;

 private:
  std::vector<const EquipRefineSlot*> openSlots(const HeroEquip& equip, const std::vector<std::string>& locked) const;
  World& _world;
};

}  // namespace qel
