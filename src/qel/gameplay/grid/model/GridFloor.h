#pragma once

#include <memory>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/grid/model/GridElement.h"

namespace qel {

/// One patch of a floor.
class GridCell {
 public:
  explicit GridCell(GridPos pos) : _logicPos(pos) {}

  /// {state, hole, element}: a record without an element leaves none. An element with the same id stays the same
  /// object, so screens may hold on to it.
  void sync(const Value& record, const GridTables& tables);
  void deleteElement();

  GridPos getLogicPos() const { return _logicPos; }
  GridElement* getElement() const { return _element.get(); }
  int getState() const { return _state; }
  void setState(int state) { _state = state; }
  std::string getImg() const { return "img_myth_lattice_bt.png"; }

  bool isCovered() const { return _state == GridState::kFog || _state == GridState::kShelter; }
  /// The moths ate everything here: nobody ever opens it.
  bool isHole() const { return _hole; }
  /// Open, and nobody stands in the way.
  bool isFree() const { return !isCovered() && !(_element && _element->obstructs()); }

  /// All there is to know; `seen` leaves out what lies under a cover.
  Value record(bool seen) const;

 private:
  GridPos _logicPos;
  int _state = GridState::kFog;
  bool _hole = false;
  std::unique_ptr<GridElement> _element;
};

/// The patches of a floor, and who gets where. Client and server run the same; only the server's knows what lies under
/// the covers.
///
/// Cells stay where they are for good: a new floor changes them in place.
class GridFloor {
 public:
  explicit GridFloor(GridTables tables) : _tables(std::move(tables)) {}

  /// All cells, as lists of columns. The first time makes them, later places that are not there are ignored.
  void sync(const Value& cells);
  /// Some cells, by their codes.
  void syncPart(const Value& cells);
  /// What sync takes; `seen` leaves out what lies under a cover.
  Value record(bool seen) const;

  GridCell* getGrid(GridPos pos) const;
  GridCell* getGrid(int x, int y) const { return getGrid(GridPos{x, y}); }
  const std::vector<std::unique_ptr<GridCell>>& getGrids() const { return _cells; }
  GridCell* getDoorGrid() const;
  GridCell* getBossGrid() const;

  /// Covered, with a free patch beside it.
  bool canOpen(GridPos pos) const;
  /// What stands there can be touched: it is open itself.
  bool canTouch(GridPos pos) const;
  /// What a touch on a patch asks for, a word of ActionType: "" where one can only walk, null where nothing can be
  /// done. Boxes, strangers and suitcases want to be chosen from first.
  const char* actionAt(GridPos pos) const;

  /// Puts a patch's element there, on the server.
  void put(GridPos pos, const Value& element);
  void open(GridPos pos);
  /// What follows from the open patches: the fog lifts two steps around them, and whoever doesn't hide comes out.
  void settle();
  /// Whoever beats everybody finds the way out, and all keys before it.
  bool solve(int keys) const;

 private:
  bool besideFree(GridPos pos) const;

  GridTables _tables;
  std::vector<std::unique_ptr<GridCell>> _cells;
};

}  // namespace qel
