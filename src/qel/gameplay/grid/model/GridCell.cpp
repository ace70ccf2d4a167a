/*
 * Keeps a cell in step with its record: record() writes what sync() reads, so one cell can be
 * rebuilt from another's record.
 */
#include "qel/gameplay/grid/model/GridCell.h"

namespace qel {

void GridCell::sync(const Value& record, const GridTables& tables) {
  // Without a state in the record, both state and hole stay as they were. With one, a missing
  // "hole" clears it.
  if (const Value& state = record["state"]; !state.isNull()) {
    _state = state.asInt();
    _hole = record["hole"].integer() != 0;
  }
  const Value& element = record["element"];
  if (!element.isMap()) return _element.reset();
  const std::string id = element["id"].text();
  if (!_element || _element->getId() != id)
    _element = makeGridElement(tables, id, static_cast<ElementType>(element["type"].integer()));
  _element->sync(element);
}

void GridCell::deleteElement() {
  _state = GridState::kNone;
  _element.reset();
}

Value GridCell::record(bool visibleOnly) const {
  Value record = Value::map({{"state", _state}});
  if (_hole) record.set("hole", 1);
  if (_element && !(visibleOnly && isCovered())) record.set("element", _element->record());
  return record;
}

}  // namespace qel
