#pragma once

#include <memory>
#include <string>

#include "common/Value.h"
#include "qel/gameplay/grid/model/GridElement.h"
#include "qel/gameplay/grid/model/GridTypes.h"

namespace qel {

/// One cell of a floor.
class GridCell {
 public:
  explicit GridCell(GridPos pos) : _logicPos(pos) {}

  /// Takes {state, hole, element}. Without an element in the record, the cell has none afterwards. An element with the
  /// same id stays the same object, so screens may keep a pointer to it.
  void sync(const Value& record, const GridTables& tables);
  void deleteElement();

  GridPos getLogicPos() const { return _logicPos; }
  GridElement* getElement() const { return _element.get(); }
  int getState() const { return _state; }
  void setState(int state) { _state = state; }
  std::string getImg() const { return "img_myth_lattice_bt.png"; }

  bool isCovered() const { return _state == GridState::kFog || _state == GridState::kShelter; }
  /// A hole can never be opened.
  bool isHole() const { return _hole; }
  /// Whether the cell is open and no element blocks the way.
  bool isFree() const { return !isCovered() && !(_element && _element->obstructs()); }

  /// The record for sync(). With `visibleOnly` it leaves out the element of a covered cell, which the client must not
  /// know.
  Value record(bool visibleOnly) const;

 private:
  GridPos _logicPos;
  int _state = GridState::kFog;
  bool _hole = false;
  std::unique_ptr<GridElement> _element;
};

}  // namespace qel
