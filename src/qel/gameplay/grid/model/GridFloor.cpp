/*
 * Holds a floor's cells in one list and works out from it what the player can open, tap or reach.
 * Records from outside come in through sync() or syncPart(), and record() turns the cells back
 * into columns. The questions about the floor look cells up by position with getGrid(), whose null
 * for a position off the floor spares them any check of the edges. Opening a cell changes its
 * state first and then runs liftFog(), which spreads the effect to the other covered cells.
 */
#include "qel/gameplay/grid/model/GridFloor.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <set>

#include "config/ConfigReader.h"

namespace qel {
namespace {

// Only the four sides count as neighbours, so a diagonal cell neither helps to open a cell nor
// carries the search in isSolvable().
constexpr GridPos kSteps[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};
GridPos operator+(GridPos a, GridPos b) { return {a.x + b.x, a.y + b.y}; }
// Counts steps along the sides: from (1, 1) to (2, 3) it is 1 + 2 = 3.
int distance(GridPos a, GridPos b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }

// The fog begins more than this many steps from an open cell.
constexpr int kSight = 2;

}  // namespace

void GridFloor::sync(const Value& cells) {
  // Noted before the loop, because the list stops being empty with the first cell that is added.
  const bool first = _cells.empty();
  for (std::size_t x = 0; x < cells.size(); ++x)
    for (std::size_t y = 0; y < cells.at(x).size(); ++y) {
      // Lists count from 0 and positions from 1: the third entry of the first column is cell (1,
      // 3).
      const GridPos pos{static_cast<int>(x) + 1, static_cast<int>(y) + 1};
      if (first) _cells.push_back(std::make_unique<GridCell>(pos));
      GridCell* cell = getGrid(pos);
      if (!cell) continue;
      // Removes the old floor's element, because the new one may have the same id.
      cell->sync({}, _tables);
      cell->sync(cells.at(x).at(y), _tables);
    }
}

void GridFloor::syncPart(const Value& cells) {
  // The code 34 stands for cell (3, 4). Codes without a cell on this floor are skipped.
  for (const auto& [code, record] : cells.members())
    if (GridCell* cell = getGrid(GridPos::of(Value(code).asInt()))) cell->sync(record, _tables);
}

Value GridFloor::record(bool visibleOnly) const {
  Value columns = Value::list();
  for (const auto& cell : _cells) {
    const auto x = static_cast<std::size_t>(cell->getLogicPos().x);
    // Relies on the order in which sync() created the cells, column by column with y rising. A new
    // column begins when x goes up by one.
    if (columns.size() < x) columns.push(Value::list());
    columns.editAt(x - 1).push(cell->record(visibleOnly));
  }
  return columns;
}

GridCell* GridFloor::getGrid(GridPos pos) const {
  for (const auto& cell : _cells)
    if (cell->getLogicPos() == pos) return cell.get();
  return nullptr;
}

GridCell* GridFloor::getDoorGrid() const {
  // Covered cells count too, so the answer depends on which elements this copy of the floor has
  // been told of.
  for (const auto& cell : _cells)
    if (cell->getElement() && cell->getElement()->getType() == ElementType::kElementDoor) return cell.get();
  return nullptr;
}

GridCell* GridFloor::getBossGrid() const {
  for (const auto& cell : _cells)
    if (cell->getElement() && cell->getElement()->getIsBoss()) return cell.get();
  return nullptr;
}

bool GridFloor::hasGiftLeft() const {
  return std::ranges::any_of(_cells, [](const auto& cell) {
    return !cell->isCovered() && cell->getElement() && cell->getElement()->isGift();
  });
}

bool GridFloor::hasFreeNeighbour(GridPos pos) const {
  for (const GridPos step : kSteps)
    if (const GridCell* next = getGrid(pos + step); next && next->isFree()) return true;
  return false;
}

bool GridFloor::canOpen(GridPos pos) const {
  const GridCell* cell = getGrid(pos);
  return cell && cell->isCovered() && !cell->isHole() && hasFreeNeighbour(pos);
}

bool GridFloor::canTouch(GridPos pos) const {
  const GridCell* cell = getGrid(pos);
  return cell && !cell->isCovered() && cell->getElement();
}

const char* GridFloor::actionAt(GridPos pos) const {
  // Comes first, because a covered cell that can't be opened now gets null below, whatever lies on
  // it.
  if (canOpen(pos)) return ActionType::kOpenType;
  const GridCell* cell = getGrid(pos);
  if (!cell || cell->isCovered()) return nullptr;
  const GridElement* element = cell->getElement();
  if (!element) return "";
  // Asked before the type, so a row marked as an enemy leads to the fight popup even if its type
  // has an action of its own.
  if (element->isEnemy()) return ActionType::kFightInfoType;
  switch (element->getType()) {
    case ElementType::kElementDoor:
      return ActionType::kFloorUpType;
    case ElementType::kElementText:
    case ElementType::kElementInteractive:
      return ActionType::kActiveType;
    case ElementType::kElementBoxs:
      return ActionType::kTakeBoxType;
    case ElementType::kElementItemSel:
      return ActionType::kSelectType;
    case ElementType::kElementNpcSel:
    case ElementType::KElementNpcGroupSel:
    case ElementType::KElementNpcCownedSel:
      return ActionType::kNpcJoinType;
    default:
      return ActionType::kPickType;
  }
}

void GridFloor::put(GridPos pos, const Value& element) {
  GridCell* cell = getGrid(pos);
  Value record = element;
  const auto row = _tables.config->requireRow<"MythMapElement">(element["id"].text());
  // The table names the type with a word, but records carry it as a number.
  record.set("type", static_cast<int>(elementTypeOf(row["Type"].view())));
  cell->sync(Value::map({{"element", record}}), _tables);
}

void GridFloor::open(GridPos pos) {
  // The cell must exist, and canOpen() is not asked here. The state has to change before the fog
  // lifts, because liftFog() starts from the cells that are open.
  getGrid(pos)->setState(GridState::kOpen);
  liftFog();
}

void GridFloor::liftFog() {
  // Repeats until a pass opens nothing, since each opened cell may make a neighbour openable that
  // the pass has already gone by. It ends because canOpen() refuses cells that are no longer
  // covered.
  for (bool changed = true; changed;) {
    changed = false;
    for (const auto& cell : _cells) {
      const GridElement* element = cell->getElement();
      if (!element || !element->removesShelter() || !canOpen(cell->getLogicPos())) continue;
      cell->setState(GridState::kOpen);
      changed = true;
    }
  }
  // Runs after the loop above, so that cells which opened by themselves also give sight. With (3,
  // 3) open, (4, 4) at distance 2 leaves the fog, while (5, 4) at distance 3 stays in it.
  for (const auto& cell : _cells) {
    if (cell->getState() != GridState::kFog || cell->isHole()) continue;
    bool near = cell->getElement() && cell->getElement()->removesFog();
    for (const auto& other : _cells)
      near = near || (!other->isCovered() && distance(cell->getLogicPos(), other->getLogicPos()) <= kSight);
    if (near) cell->setState(GridState::kShelter);
  }
}

// Searches outward from all open cells. Only holes and the floor's edge stop the search; covers
// and blocking elements don't.
bool GridFloor::isSolvable(int keys) const {
  std::vector<GridPos> reached;
  std::set<int> seen;
  const auto reach = [&](GridPos pos) {
    const GridCell* cell = getGrid(pos);
    // Each position enters the list once, so no key is counted twice.
    if (cell && !cell->isHole() && seen.insert(pos.code()).second) reached.push_back(pos);
  };
  for (const auto& cell : _cells)
    if (!cell->isCovered()) reach(cell->getLogicPos());
  int found = 0;
  bool out = false;
  // Goes by index, because reach() appends to the list during the loop.
  for (std::size_t i = 0; i < reached.size(); ++i) {
    for (const GridPos step : kSteps) reach(reached[i] + step);
    const GridElement* element = getGrid(reached[i])->getElement();
    if (!element) continue;
    // A beaten enemy may leave a key.
    const Value& left = element->getConfig()["DeadEffect"]["id"];
    const Value& leftType = _tables.config->row<"MythMapElement">(left.text())["Type"];
    // A cell adds at most one key, whether it lies there or is left by a beaten enemy.
    if (element->getType() == ElementType::kElementKey || leftType.view() == "KEY") ++found;
    if (element->getType() == ElementType::kElementDoor) out = true;
  }
  return out && found >= keys;
}

}  // namespace qel
