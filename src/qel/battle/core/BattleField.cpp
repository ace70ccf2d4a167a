/*
 * Keeps the grid and each fighter's own cell number in step: cells count from 1, the arrays from
 * 0, and cell 0 means off the field.
 */
#include "qel/battle/core/BattleField.h"

#include "qel/battle/core/Unit.h"

namespace qel {

void BattleField::place(Unit& unit, int cell) {
  Unit*& place = _cells.at(unit.side() == kBattleSideA ? 0 : 1).at(cell - 1);
  // Comes before setCell(cell), so a fighter placed again on its own cell keeps its number.
  if (place) place->setCell(0);
  place = &unit;
  unit.setCell(cell);
}

void BattleField::erase(Unit& unit) {
  if (!unit.onField()) return;
  _cells[unit.side() == kBattleSideA ? 0 : 1][unit.cell() - 1] = nullptr;
  unit.setCell(0);
}

std::vector<Unit*> BattleField::units(int side) const {
  std::vector<Unit*> units;
  units.reserve(_capacity);
  for (Unit* unit : _cells[side == kBattleSideA ? 0 : 1])
    if (unit) units.push_back(unit);
  return units;
}

}  // namespace qel
