#pragma once

#include <utility>

#include "engine/Geometry.h"
#include "qel/battle/core/BattleTypes.h"

namespace qel {

/// Converts places on the ground of a battle into pixels. The player's own side is always on the left.
///
/// Points of the view count in pixels from the middle of the near edge. A place on the ground is (x, y): x from the
/// centre line, 1 is half the ground's width; y is the depth, 0 near and 1 far.
class GroundMapper {
 public:
  /// Fields have six or nine cells a side. `ownSide` is the side that stands on the left.
  explicit GroundMapper(int capacity = kBFCapacity6, int ownSide = kBattleSideA)
      : _capacity(capacity > kBFCapacity6 ? kBFCapacity9 : kBFCapacity6), _ownSide(ownSide) {}

  int capacity() const { return _capacity; }
  int ownSide() const { return _ownSide; }
  bool isLeft(int side) const { return side == _ownSide; }

  Vec2 place(const BattlePosition& position) const;
  Vec2 view(Vec2 place) const;
  Vec2 view(const BattlePosition& position) const { return view(place(position)); }
  Vec2 cell(int side, int cell) const { return view(BattlePosition::ofCell(side, cell)); }
  /// What stands further away is a little smaller.
  float scaleAt(float viewY) const;

  static constexpr float kWidth = 727.04f;
  static constexpr float kDepth = 179.2f;
  // Pixels from the lower edge of the screen to the near row of cells.
  static constexpr float kNear = 185;

 private:
  int _capacity;
  int _ownSide;
};

}  // namespace qel
