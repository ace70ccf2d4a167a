#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

class Hero;
class HeroEquip;
struct EquipStepRow;

/// How equipment grows: what each step takes and when it is allowed.
class EquipGrowth {
 public:
  explicit EquipGrowth(World& world) : _world(world) {}

  GrowthStep levelStep(const HeroEquip& equip) const;
  /// The highest level that the piece can reach now, with all qualities that the player's level allows.
  int levelLimit(const HeroEquip& equip) const;
  /// The price of all levels between `from` and `to`.
  std::int64_t levelCosts(const HeroEquip& equip, int from, int to) const;
  /// As many levels as the piece's quality and the player's gold allow. Without any, `level` is the piece's own and
  /// `costs` is empty.
  struct Levels {
    int level = 0;
    Amounts costs;
  };
  Levels allLevels(const HeroEquip& equip) const;
  /// The hero's pieces after raising them as far as the bag can pay: always the piece with the lowest level, with a new
  /// quality where one is due. Of pieces at the same level, `first` comes first. `pieces` has only those that change.
  struct RaisedPieces {
    struct Piece {
      int level = 0;
      std::string qualityId;
    };
    std::map<std::string, Piece> pieces;
    Amounts costs;
  };
  RaisedPieces raisedPieces(const Hero& hero, std::string_view first) const;

  GrowthStep qualityStep(const HeroEquip& equip) const;
  /// The next quality, with diamonds in place of the materials that are missing.
  GrowthStep qualityStepByDiamond(const HeroEquip& equip) const;
  GrowthStep starStep(const HeroEquip& equip) const;
  /// Whether the next star can be paid and leads to something. On some pieces stars add no numbers and only open slots.
  bool recommendsStar(const HeroEquip& equip) const;
  /// The next awakening, which also raises the hero's relation to the piece.
  GrowthStep evolveStep(const HeroEquip& equip) const;

  /// New numbers or limits by slot.
  using Refined = std::map<std::string, double>;
  /// Refining rolls all open slots that are neither in `locked` nor at their limit. Special refining costs more and
  /// never lowers a number.
  GrowthStep refineStep(const HeroEquip& equip, bool special, const std::vector<std::string>& locked) const;
  Refined refine(const HeroEquip& equip, bool special, const std::vector<std::string>& locked) const;
  /// What `refine` would give with the best rolls.
  Refined refineAtBest(const HeroEquip& equip, bool special, const std::vector<std::string>& locked) const;
  /// A raise lifts the limits of all refined slots that are not at their highest, and takes gold and items.
  GrowthStep limitStep(const HeroEquip& equip) const;
  Refined raiseLimits(const HeroEquip& equip) const;
  Refined raiseLimitsAtBest(const HeroEquip& equip) const;

 private:
  const EquipStepRow* nextQualityRow(const EquipStepRow& quality) const;
  Amounts nextStepCosts(const HeroEquip& equip, int level, const std::string& qualityId) const;
  // `luck` gives numbers from 0 to 1; with 1 refining or a raise brings the most.
  Refined refined(const HeroEquip& equip, bool special, const std::vector<std::string>& locked,
                  const std::function<double()>& luck) const;
  /// The limits after a raise. `luck` returns a number from 0 to 1 for each slot: the share of the largest raise.
  Refined raisedLimits(const HeroEquip& equip, const std::function<double()>& luck) const;
  World& _world;
};

}  // namespace qel
