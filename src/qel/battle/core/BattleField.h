#pragma once

#include <array>
#include <vector>

#include "qel/battle/core/BattleTypes.h"

namespace qel {

class Unit;

/// The cells of both sides. A cell holds one fighter.
class BattleField {
 public:
  explicit BattleField(int capacity) : _capacity(capacity) {}

  int capacity() const { return _capacity; }
  bool hasCell(int cell) const { return cell >= 1 && cell <= _capacity; }
  Unit* at(int side, int cell) const {
    return hasCell(cell) ? _cells[side == kBattleSideA ? 0 : 1][cell - 1] : nullptr;
  }
  /// Puts the fighter on a cell. Whoever stood there is off the field then.
  void place(Unit& unit, int cell);
  void erase(Unit& unit);
  /// All fighters of a side that are on the field, in cell order.
  std::vector<Unit*> units(int side) const;

 private:
  int _capacity;
  std::array<std::array<Unit*, kBFCapacity9>, 2> _cells{};
};

}  // namespace qel
