#include "qel/gameplay/common/grid/GridLayer.h"

#include <algorithm>
#include <deque>
#include <utility>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"

namespace qel {

namespace {

constexpr float kWalkerScale = 0.707f;
// Seconds that the hero takes to walk from one cell to the next.
constexpr float kStep = 0.16f;
constexpr Vec2 kWalkerOffset{0, -10};
// A touch that has moved by more pixels is no tap.
constexpr float kDrag = 12;
constexpr int kBubbleZ = 200;
constexpr GridPos kSteps[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

/// The draw order of a cell: near cells are in front of far ones. The hero uses the next number, which is in front of
/// the cell where he stands.
int depth(GridPos pos) { return 2 * (20 - pos.x - pos.y); }

}  // namespace

GridLayer::GridLayer(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _data(std::move(data)), _map(view.make<Node>()) {
  _map.setAnchor({0, 0}).setPosition(middle());
  for (const auto& grid : _data.floor->getGrids()) {
    Node& node = _map.add(std::make_unique<Node>(), depth(grid->getLogicPos()));
    _cells[grid->getLogicPos().code()] = &bindWidget<GridDetailView>(node, {grid.get(), &_data.look});
  }
  if (!_data.hero.empty()) {
    _walker = &_map.make<Figure>(_data.hero, kWalkerScale * _data.look.factor);
    _walker->setTouchable(false);
    _walker->play("stand", true);
  }
  keep(view.touched().connect([this](Node&, const Touch& touch) { onTouch(touch); }));
  keep(client.stage().resized().connect([this] { moveMap(_map.position() + middle() - _middle); }));
  refreshLayer();
  moveMap(_map.position());
  placeWalker();
}

void GridLayer::refreshLayer() {
  for (const auto& [code, cell] : _cells) refreshPartGridView(GridPos::of(code));
}

void GridLayer::refreshPartGridView(GridPos pos) {
  if (const auto found = _cells.find(pos.code()); found != _cells.end())
    found->second->refreshGridView(_data.floor->canOpen(pos), _data.keys ? _data.keys() : 0);
}

void GridLayer::refreshCells(const Value& cells) {
  if (cells.empty()) return;
  // An opened cell changes what can be reached around it.
  refreshLayer();
}

void GridLayer::showNewFloor() {
  for (const auto& [code, cell] : _cells) cell->clear();
  refreshLayer();
  placeWalker();
  for (const auto& [code, cell] : _cells) {
    const GridPos pos = GridPos::of(code);
    Node& node = cell->view();
    const Vec2 place = _data.look.place(pos);
    node.setPosition(place + Vec2{0, 60}).setOpacity(0);
    node.run(sequence({delay(0.03f * static_cast<float>(pos.x + pos.y)),
                       together({moveTo(0.25f, place).eased(Ease::outBack), fadeIn(0.12f)})}));
  }
}

/// Puts the hero on an open cell, usually the lowest one on the screen.
void GridLayer::placeWalker() {
  for (const auto& grid : _data.floor->getGrids())
    if (grid->isFree() && (_at.x == 0 || grid->getLogicPos().x + grid->getLogicPos().y <= _at.x + _at.y))
      _at = grid->getLogicPos();
  if (const GridCell* here = _data.floor->getGrid(_at); !here || !here->isFree()) {
    _at = {};
    for (const auto& grid : _data.floor->getGrids())
      if (grid->isFree()) _at = grid->getLogicPos();
  }
  _runAlways = {};
  if (!_walker) return;
  _walker->stopActions();
  _walker->setPosition(_data.look.place(_at) + kWalkerOffset * _data.look.factor);
  _walker->setZ(depth(_at) + 1);
  centerWalker();
}

Vec2 GridLayer::worldPosition(GridPos pos) const {
  const Node& node = cell(pos).view();
  return node.toWorld({node.size().width / 2, node.size().height / 2});
}

// --- touches

void GridLayer::onTouch(const Touch& touch) {
  // A map that is larger than the screen can be dragged. There a touch only counts when it ends.
  const bool moves = _data.look.factor > 1;
  if (touch.phase == Touch::Phase::Began) {
    _map.stopActions();
    // A touch on the cell of a speech bubble only closes the bubble.
    const bool heard = _bubble && cellAt(touch.at) == _speaker;
    _dragged = heard;
    closeBubble();
    if (!moves && !heard) touchAt(touch.at);
  }
  if (!moves) return;
  // The end counts as well, because another finger may have set _dragged back meanwhile.
  const Vec2 way = touch.at - touch.start;
  _dragged = _dragged || std::abs(way.x) + std::abs(way.y) > kDrag;
  if (touch.phase == Touch::Phase::Moved && _dragged) moveMap(_map.position() + touch.at - touch.previous);
  if (touch.phase == Touch::Phase::Ended && !_dragged) touchAt(touch.at);
}

GridPos GridLayer::cellAt(Vec2 screen) const {
  const GridDetailView* nearest = nullptr;
  GridPos there;
  for (const auto& [code, cell] : _cells)
    if (cell->isOnRole(screen) && (!nearest || cell->view().z() > nearest->view().z())) {
      nearest = cell;
      there = GridPos::of(code);
    }
  if (nearest) return there;
  const Vec2 middle = _data.look.place({1, 1});
  const Vec2 at = (_map.fromWorld(screen) - middle) * (1 / _data.look.factor);
  return {1 + static_cast<int>(std::lround((47.5f * at.x + 62 * at.y) / 5529)),
          1 + static_cast<int>(std::lround((66.8f * at.y - 38 * at.x) / 5529))};
}

void GridLayer::touchAt(Vec2 screen) {
  const GridPos pos = cellAt(screen);
  if (_cells.contains(pos.code()) && _data.touched) _data.touched(pos);
}

void GridLayer::moveMap(Vec2 to) {
  constexpr Vec2 kFar{380, 330};
  const Vec2 rest = _middle = middle();
  _map.setPosition(std::clamp(to.x, rest.x - kFar.x, rest.x + kFar.x),
                   std::clamp(to.y, rest.y - kFar.y, rest.y + kFar.y));
  if (_data.background) _data.background->setPosition(_map.position() + _data.look.middle());
}

void GridLayer::centerWalker() {
  if (_data.look.factor <= 1) return;
  _map.stopActions();
  moveMap(middle() - _data.look.place(_at));
}

/// The map stays where the player has dragged it, as long as the cell that he has touched doesn't lie at the edge.
void GridLayer::keepInSight(GridPos pos) {
  if (_data.look.factor <= 1) return;
  constexpr Vec2 kSeen{400, 150};
  constexpr float kGlide = 0.3f;
  const Vec2 from = _map.position(), at = from + _data.look.place(pos) - middle();
  const Vec2 way = Vec2{std::clamp(at.x, -kSeen.x, kSeen.x), std::clamp(at.y, -kSeen.y, kSeen.y)} - at;
  if (way.length() < 1) return;
  _map.run(progress(kGlide, [this, from, way](Node&, float share) { moveMap(from + way * share); }));
}

// --- who walks

std::vector<GridPos> GridLayer::wayTo(GridPos pos) const {
  std::map<int, int> from{{_at.code(), 0}};
  std::deque<GridPos> open{_at};
  const auto near = [&](GridPos at) { return std::abs(at.x - pos.x) + std::abs(at.y - pos.y); };
  const GridCell* goal = _data.floor->getGrid(pos);
  const int enough = goal && goal->isFree() ? 0 : 1;
  while (!open.empty()) {
    const GridPos at = open.front();
    open.pop_front();
    if (near(at) <= enough) {
      std::vector<GridPos> way;
      for (int code = at.code(); code != _at.code(); code = from.at(code)) way.insert(way.begin(), GridPos::of(code));
      return way;
    }
    for (const GridPos way : kSteps) {
      const GridPos next{at.x + way.x, at.y + way.y};
      const GridCell* cell = _data.floor->getGrid(next);
      if (cell && cell->isFree() && from.emplace(next.code(), at.code()).second) open.push_back(next);
    }
  }
  return {};
}

void GridLayer::walkTo(GridPos pos, std::function<void()> there, bool errand) {
  if (const auto passed = std::exchange(_runAlways, {})) passed();
  if (!_walker) {
    if (there) there();
    return;
  }
  if (errand) _runAlways = there;
  keepInSight(pos);
  _walker->stopActions();
  step(wayTo(pos), std::move(there));
}

void GridLayer::step(std::vector<GridPos> way, std::function<void()> there) {
  if (way.empty()) {
    if (_walker->animation() != "stand") _walker->play("stand", true);
    _runAlways = {};
    if (there) there();
    return;
  }
  const GridPos next = way.front();
  way.erase(way.begin());
  const Vec2 to = _data.look.place(next) + kWalkerOffset * _data.look.factor;
  _walker->setScale({to.x < _walker->position().x ? -1.0f : 1.0f, 1});
  if (_walker->animation() != "run") _walker->play("run", true);
  _walker->setZ(std::max(depth(_at), depth(next)) + 1);
  _at = next;
  _walker->run(sequence({moveTo(kStep, to), call(bind([this, next, way = std::move(way), there = std::move(there)] {
                           pass(next);
                           step(way, there);
                         }))}));
}

void GridLayer::pass(GridPos pos) {
  const GridElement* element = _data.floor->getGrid(pos)->getElement();
  if (element && element->isTakenByWalking() && _data.passed) _data.passed(pos);
}

// --- what somebody says

void GridLayer::showGridsBubbleTip(const Value& effect, std::function<void()> closed) {
  closeBubble();
  _bubbleClosed = std::move(closed);
  const GridPos pos = _speaker = GridPos::of(effect["pos"].asInt());
  Node& bubble = _map.add(loadLayout("asset/ui/StageBubble.csb"), kBubbleZ);
  bubble.child<Label>("text").setText(text(effect["text"].text()));
  // Above the cell, but with two lines of text still below the upper bar.
  constexpr float kBelowTop = 140;
  const Vec2 above = _data.look.place(pos) + Vec2{0, 96} * _data.look.factor;
  const float highest = view().size().height - _map.position().y - kBelowTop;
  bubble.setAnchor({0.5f, 0}).setPosition(above.x, std::min(above.y, highest));
  bubble.setTouchable(false).setScale(0);
  // This also runs when the screen closes, because `closed` has to run in any case.
  bubble.atExit([this, &bubble] {
    if (_bubble != &bubble) return;
    _bubble = nullptr;
    if (const auto told = std::exchange(_bubbleClosed, {})) told();
  });
  _bubble = &bubble;
  bubble.run(sequence({scaleTo(0.2f, 1).eased(Ease::outBack), delay(3.2f), scaleTo(0.12f, 0), removeSelf()}));
}

void GridLayer::closeBubble() {
  if (_bubble) _bubble->remove();
}

}  // namespace qel
