/*
 * Shows many rows with few cells: only rows in view have one, and cells that leave the view wait
 * in _spare for other rows. show() and reload() set the rows, measure() works out the grid,
 * showCells() finds the rows in view, and fillRow() places a cell and has `_fill` write its
 * content. Rows count from 1 for callers and handlers, but from 0 in _shown and areaOf(). The grid
 * is kept until _measured is cleared or the size changes, so whatever alters it must clear that
 * flag.
 */
#include "engine/widgets/TableView.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/LayoutRules.h"
#include "engine/Stage.h"

namespace qel {

// --- what it shows

void TableView::show(std::size_t rows, Fill fill, bool keepPlace) {
  _fill = std::move(fill);
  // This comes first, because scrolling already fills rows.
  _rows = rows;
  // Without this, measure() would keep the old grid as long as the size is the same.
  _measured = false;
  if (!keepPlace) scrollTo({});
  reload(rows);
}

void TableView::reload(std::size_t rows) {
  _rows = rows;
  _measured = false;
  measure();
  // `fill` itself has called reload(). The cell that it fills now is up to date anyway.
  if (_filling) return;
  // _shown is emptied first because fillRow() enters each cell again. Cells of remaining rows are
  // filled where they are; those marked `once` give way to others.
  for (auto& [index, cell] : std::exchange(_shown, {})) {
    if (index < _rows && !cell.once)
      fillRow(index, cell);
    else
      putAway(cell);
  }
  showCells();
}

void TableView::refresh(int row) {
  // Row 0 turns into a huge index that isn't found. A row without a cell needs nothing, as it is
  // filled when it comes into view.
  const auto found = _shown.find(static_cast<std::size_t>(row - 1));
  if (found == _shown.end() || _filling) return;
  // A copy, because erase() destroys the entry.
  const Cell cell = found->second;
  _shown.erase(found);
  if (!cell.once) return fillRow(static_cast<std::size_t>(row - 1), cell);
  putAway(cell);
  showCells();
}

void TableView::onTap(std::string_view path, std::function<void(int row)> handler) {
  _taps.push_back({std::string(path), std::move(handler)});
  // Taps are connected when a cell is made, so existing cells lack the new handler. Spare ones are
  // removed, and shown ones are marked to be replaced in the reload.
  if (_shown.empty() && _spare.empty()) return;
  for (Node* spare : std::exchange(_spare, {})) spare->remove();
  for (auto& [index, cell] : _shown) cell.once = true;
  reload();
}

void TableView::identify(Node& cell, std::string_view id) {
  // Refilling a cell with the same id leaves its taps alone; a new id cancels them, since the cell
  // now stands for something else.
  if (cell.customProperty() == id) return;
  cell.setCustomProperty(std::string(id));
  for (const Tap& tap : _taps) (tap.path.empty() ? cell : cell.child(tap.path)).cancelTap();
}

void TableView::setCell(const Node& prototype) {
  _prototype = prototype.clone();
  _prototype->setVisible(true);
  for (Node* spare : std::exchange(_spare, {})) spare->remove();
  // Cells made from the former template must not be used again.
  for (auto& [index, cell] : _shown) cell.once = true;
  if (_fill) reload();
}

void TableView::setRowLength(std::function<float(int row)> length) {
  _rowLength = std::move(length);
  _measured = false;
}

Node* TableView::cell(int row) {
  const auto found = _shown.find(static_cast<std::size_t>(row - 1));
  return found == _shown.end() ? nullptr : found->second.node;
}

int TableView::rowOf(const Node& node) const {
  // Climbs from the node to its parents, so a button deep in a cell also finds its row. The result
  // is 0 if no shown cell holds it.
  for (const Node* above = &node; above; above = above->parent())
    for (const auto& [index, cell] : _shown)
      if (cell.node == above) return static_cast<int>(index) + 1;
  return 0;
}

void TableView::showRow(int row, bool animated) {
  if (_rows == 0) return;
  measure();
  const Rect area = areaOf(static_cast<std::size_t>(std::clamp(row, 1, static_cast<int>(_rows)) - 1));
  const Vec2 at = offset();
  // Scrolls no further than needed: in a view 100 high at offset 0, a row from 150 to 190 gives
  // 90. For a row longer than the view the inner max makes both limits equal, because std::clamp
  // must not get a lower limit above the upper one.
  scrollTo({std::clamp(at.x, area.right() - size().width, std::max(area.right() - size().width, area.x)),
            std::clamp(at.y, area.top() - size().height, std::max(area.top() - size().height, area.y))},
           animated);
}

// --- where cells stand

const Node* TableView::prototype() {
  // Once found, the template is kept. That matters because spare cells are hidden children of the
  // content too, and the search below looks for hidden ones.
  if (_prototype) return _prototype.get();
  for (const auto& child : content().children())
    if (!child->visible() && child->name().empty() && !child->children().empty()) {
      _prototype = child->children().front()->clone();
      break;
    }
  return _prototype.get();
}

std::size_t TableView::acrossIn(float breadth, float cell) const {
  if (_columns > 0) return static_cast<std::size_t>(_columns);
  // With a gap of 10, cells of 100 fit 3 times into 320: 330.5 / 110 is just over 3. The 0.5
  // forgives rounding errors, and the minimum of 1 keeps later divisions by _across valid.
  return static_cast<std::size_t>(std::max(1.0f, (breadth + _gap + 0.5f) / (cell + _gap)));
}

/// Layouts with `most` ask for the height of all rows, up to that limit. Other tables need nothing for themselves.
Size TableView::naturalSize(float limit) {
  const Node* cell = layoutRules() && layoutRules()->most > 0 && toward() != Toward::Right ? prototype() : nullptr;
  if (!cell) return {};
  const std::size_t across = acrossIn(limit, cell->size().width);
  float whole = 0;
  // Takes one step per line and stops once the limit is reached, so long tables needn't be summed
  // up to their end.
  for (std::size_t row = 0; row < _rows && whole < layoutRules()->most; row += across)
    whole += (_rowLength ? _rowLength(static_cast<int>(row) + 1) : cell->size().height) + _gap;
  return {0, std::max(0.0f, whole - _gap)};
}

void TableView::measure() {
  if (_measured && _measuredFor == size()) return;
  _measured = true;
  _measuredFor = size();
  const Node* cell = prototype();
  if (!cell) return;
  const bool down = toward() != Toward::Right;
  const float breadth = down ? size().width : size().height;
  _cellSize = cell->size();
  // A reference into _cellSize, like `length` below, so writing to them changes the size that
  // cells will get.
  float& own = down ? _cellSize.width : _cellSize.height;
  _across = acrossIn(breadth, own);
  const LayoutRules* rules = cell->layoutRules();
  // In a single column, a cell without a fixed breadth takes that of the table.
  if (_columns == 1 && rules && !(down ? rules->width : rules->height)) own = breadth;
  // Rounded up: 7 rows with 3 in a line need 3 lines.
  const std::size_t lines = (_rows + _across - 1) / _across;
  float& length = down ? _cellSize.height : _cellSize.width;
  // Cells that grow are stretched until whole ones fill the view.
  _cellsGrow = rules && rules->grow > 0;
  // The gap is added because n cells have only n - 1 gaps. A view of 400 with cells of 90 and gaps
  // of 10 gives 410 / 100, so 4 cells, each stretched to 92.5.
  if (const float view = (down ? size().height : size().width) + _gap; _cellsGrow)
    length = view / std::max(1.0f, static_cast<float>(floorFixed(view / (length + _gap)))) - _gap;
  float whole = std::max(0.0f, static_cast<float>(lines) * (length + _gap) - _gap);
  _starts.clear();
  if (_rowLength) {
    // One entry more than there are lines, so that areaOf() can get each length from two
    // neighbours. Lengths of 40 and 60 with a gap of 10 give 0, 50 and 120; the second is 120 - 50
    // - 10 = 60. The first row of a line decides its length.
    _starts.reserve(lines + 1);
    float at = 0;
    for (std::size_t line = 0; line < lines; ++line) {
      _starts.push_back(at);
      at += _rowLength(static_cast<int>(line * _across) + 1) + _gap;
    }
    _starts.push_back(at);
    whole = std::max(0.0f, at - _gap);
  }
  setContentSize(down ? Size{size().width, whole} : Size{whole, size().height});
}

Rect TableView::areaOf(std::size_t index) const {
  const bool down = toward() != Toward::Right;
  const std::size_t line = index / _across, place = index % _across;
  const float length =
      _starts.empty() ? (down ? _cellSize.height : _cellSize.width) : _starts[line + 1] - _starts[line] - _gap;
  const float along = _starts.empty() ? static_cast<float>(line) * (length + _gap) : _starts[line];
  const float own = down ? _cellSize.width : _cellSize.height, breadth = down ? size().width : size().height;
  // Cells that don't fill their line stand in its middle, if their table is as high as its rows and has only this line,
  // or if its cells grow.
  const bool few = _cellsGrow || (layoutRules() && layoutRules()->most > 0 && _rows < _across);
  // Three cells of 100 with gaps of 10 use 320 and start at 10 in a breadth of 340. If `few` holds
  // and only two are there, they use 210 and start at 65.
  const float used =
      static_cast<float>(few ? std::min(_rows - line * _across, _across) : _across) * (own + _gap) - _gap;
  const float across = (breadth - used) / 2 + static_cast<float>(place) * (own + _gap);
  return down ? Rect{across, along, own, length} : Rect{along, across, length, own};
}

// --- cells

void TableView::showCells() {
  // The first check keeps a `_fill` that scrolls or reloads from starting this loop again inside
  // itself.
  if (_filling || !_fill || !prototype()) return;
  measure();
  const bool down = toward() != Toward::Right;
  const float from = down ? offset().y : offset().x, to = from + (down ? size().height : size().width);
  const std::size_t lines = (_rows + _across - 1) / _across;
  std::size_t first = 0, end = 0;
  if (lines > 0 && !_starts.empty()) {
    const auto after = [this](float at) {
      return static_cast<std::size_t>(std::upper_bound(_starts.begin(), _starts.end() - 1, at) - _starts.begin());
    };
    first = std::max<std::size_t>(1, after(from)) - 1;
    end = after(to);
  } else if (lines > 0) {
    const float step = std::max(1.0f, (down ? _cellSize.height : _cellSize.width) + _gap);
    first = static_cast<std::size_t>(std::clamp(from / step, 0.0f, static_cast<float>(lines)));
    end = static_cast<std::size_t>(std::clamp(std::ceil(to / step), 0.0f, static_cast<float>(lines)));
  }
  first = std::min(first * _across, _rows);
  end = std::min(end * _across, _rows);
  // Rows out of view go first, so that their cells are spare when new rows need some.
  for (auto shown = _shown.begin(); shown != _shown.end();) {
    if (shown->first >= first && shown->first < end) {
      ++shown;
      continue;
    }
    putAway(shown->second);
    shown = _shown.erase(shown);
  }
  // _rows is asked again each time, since `_fill` may have called reload() with fewer rows.
  for (std::size_t index = first; index < end && index < _rows; ++index)
    if (!_shown.contains(index)) fillRow(index, {});
}

void TableView::fillRow(std::size_t index, Cell cell) {
  if (!cell.node && !_spare.empty()) {
    cell.node = _spare.back();
    _spare.pop_back();
    cell.node->setVisible(true);
  }
  if (!cell.node) {
    cell.node = &content().add(prototype()->clone());
    // Done once per node; a spare cell keeps its connections.
    connectTaps(*cell.node);
  }
  Node& node = *cell.node;
  // Ends the movement that raiseRows() has begun.
  node.stopActions();
  node.setOpacity(255);
  const Rect area = areaOf(index);
  node.setSize({area.width, area.height});
  // Areas count down from the top, nodes up from the bottom. In content 500 high, a first row of
  // 40 with its anchor in the middle stands at 500 - 0 - 40 + 20 = 480.
  node.setPosition({area.x + node.anchor().x * area.width,
                    content().size().height - area.y - area.height + node.anchor().y * area.height});
  // Entered before `_fill` runs, so that cell() and rowOf() already know the row there.
  _shown[index] = cell;
  _filling = true;
  _fill(node, static_cast<int>(index) + 1);
  _filling = false;
  // While a layout is running, it has already passed this cell.
  if (LayoutPause::on) adjustLayout(node);
  // Looks the row up anew, since `_fill` may have changed _shown. Listeners that it added would
  // pile up with each refill, so such a cell is used once.
  if (const auto shown = _shown.find(index); shown != _shown.end()) shown->second.once = hasAddedListeners(node, node);
}

void TableView::raiseRows() {
  constexpr float kBelow = 30, kLasts = 0.2f, kApart = 0.02f;
  float wait = 0;
  for (const auto& [index, cell] : _shown) {
    // Read before the cell is moved down, as the movement has to end there. The third cell waits
    // 0.04 seconds and arrives after 0.24.
    const Vec2 place = cell.node->position();
    cell.node->setPosition(place - Vec2{0, kBelow}).setOpacity(0);
    cell.node->run(sequence({delay(wait), fadeIn(kLasts)}));
    cell.node->run(sequence({delay(wait), qel::moveTo(kLasts, place).eased(Ease::outQuad)}));
    wait += kApart;
  }
}

// Removes, hides or keeps the cell, but leaves _shown alone: callers take the entry out
// themselves.
void TableView::putAway(Cell cell) {
  // A finger that still lies on the cell doesn't mean the row that it would show next.
  const bool isTouched = stage() && stage()->isTouched(*cell.node);
  if (cell.once && !isTouched) return cell.node->remove();
  cell.node->setVisible(false);
  // A touched cell is only hidden now and removed by an action, and it never becomes spare.
  if (isTouched) return cell.node->run(removeSelf());
  _spare.push_back(cell.node);
}

void TableView::connectTaps(Node& cell) {
  for (const Tap& tap : _taps) {
    Node& target = tap.path.empty() ? cell : cell.child(tap.path);
    target.keep(target.tapped().connect([this, &cell, handler = tap.handler] {
      // The row is looked up at the tap, because the cell shows different rows in the course of
      // its life. A cell without a row gives 0 and calls nothing.
      if (const int row = rowOf(cell)) handler(row);
    }));
  }
}

bool TableView::hasAddedListeners(const Node& node, const Node& cell) const {
  // Listeners on tap targets are the table's own and don't count. A target is known by the last
  // part of its path, "buy" for "box.buy"; without a dot, npos + 1 is 0 and the whole path is
  // compared.
  const bool own = std::ranges::any_of(_taps, [&](const Tap& tap) {
    return tap.path.empty() ? &node == &cell
                            : node.name() == std::string_view(tap.path).substr(tap.path.rfind('.') + 1);
  });
  if (!own && node.hasTouchListeners()) return true;
  return std::ranges::any_of(node.children(), [&](const auto& child) { return hasAddedListeners(*child, cell); });
}

void TableView::laidOut() {
  if (!(_measured && _measuredFor == size())) {
    measure();
    // Every place and size may have changed, so showCells() below fills all rows in view again.
    for (const auto& [index, cell] : std::exchange(_shown, {})) putAway(cell);
  }
  ScrollView::laidOut();
  showCells();
}

std::unique_ptr<Node> TableView::clone() const {
  std::unique_ptr<TableView> copy(new TableView(ForClone{}, toward()));
  copyScrollTo(*copy);
  // Cells belong to the rows of this table; the copy keeps the template alone.
  std::vector<Node*> cells;
  // Collected first, because removing children would disturb the loop over them. Hidden children
  // without a name stay, since prototype() searches among these.
  for (const auto& child : copy->content().children())
    if (child->visible() || !child->name().empty()) cells.push_back(child.get());
  for (Node* cell : cells) cell->remove();
  copy->_rowLength = _rowLength;
  copy->_columns = _columns;
  copy->_gap = _gap;
  // `_fill`, _rows and _taps aren't set here, so the copy needs its own show() and onTap().
  if (_prototype) copy->_prototype = _prototype->clone();
  return copy;
}

}  // namespace qel
