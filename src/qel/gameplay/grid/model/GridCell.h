#pragma once

#include <memory>
#include <string>

#include "common/Value.h"
#include "qel/gameplay/grid/model/GridElement.h"
#include "qel/gameplay/grid/model/GridTypes.h"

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

}  // namespace qel
