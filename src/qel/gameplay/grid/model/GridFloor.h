#pragma once

#include <memory>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/grid/model/GridCell.h"

namespace qel {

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
  /// Something lies open to whoever goes there: it is lost with the floor.
  bool hasGiftLeft() const;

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
  void liftFog();
  /// Whoever beats everybody finds the way out, and all keys before it.
  bool solve(int keys) const;

 private:
  bool besideFree(GridPos pos) const;

  GridTables _tables;
  std::vector<std::unique_ptr<GridCell>> _cells;
};

}  // namespace qel
