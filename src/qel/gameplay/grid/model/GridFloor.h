#pragma once

#include <memory>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/grid/model/GridCell.h"

namespace qel {

/// The cells of a floor, and the rules for where the player can go. Client and server use the same class, but only the
/// server knows what covered cells hold.
///
/// Pointers to cells stay valid, because a new floor changes the cells in place.
class GridFloor {
 public:
  explicit GridFloor(GridTables tables) : _tables(std::move(tables)) {}

  /// Takes all cells, as a list of columns. The first call creates the cells; later calls ignore positions without one.
  void sync(const Value& cells);
  /// Takes some cells, by the codes of their positions.
  void syncPart(const Value& cells);
  /// The columns for sync(). With `visibleOnly` they leave out the elements of covered cells, which the client must not
  /// know.
  Value record(bool visibleOnly) const;

  GridCell* getGrid(GridPos pos) const;
  GridCell* getGrid(int x, int y) const { return getGrid(GridPos{x, y}); }
  const std::vector<std::unique_ptr<GridCell>>& getGrids() const { return _cells; }
  /// The cell with the exit, or null while the exit is not known.
  GridCell* getDoorGrid() const;
  /// The cell with the boss, or null.
  GridCell* getBossGrid() const;
  /// Whether an open cell still has a gift, which is lost when the player leaves the floor.
  bool hasGiftLeft() const;

  /// Whether the cell is covered, and a cell beside it is open and not blocked.
  bool canOpen(GridPos pos) const;
  /// Whether the cell is open and has an element.
  bool canTouch(GridPos pos) const;
  /// The ActionType for a tap on a cell: "" where the player can only walk, null where he can do nothing. For some
  /// types he has to choose something first.
  const char* actionAt(GridPos pos) const;

  /// Puts an element on a cell. Only the server does this.
  void put(GridPos pos, const Value& element);
  /// Opens the cell, and lifts the fog around it.
  void open(GridPos pos);
  /// Updates covered cells after another one was opened: the fog lifts up to two steps around open cells, and cells
  /// whose elements have removesShelter() open by themselves when they can be opened.
  void liftFog();
  /// Whether a player who beats all enemies finds the exit and at least `keys` keys.
  bool isSolvable(int keys) const;

 private:
  bool hasFreeNeighbour(GridPos pos) const;

  GridTables _tables;
  std::vector<std::unique_ptr<GridCell>> _cells;
};

}  // namespace qel
