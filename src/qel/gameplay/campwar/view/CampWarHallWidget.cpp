#include "qel/gameplay/campwar/view/CampWarHallWidget.h"

#include <algorithm>
#include <cmath>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/PaperString.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"

namespace qel {
namespace {

constexpr int kSide = 7;
constexpr Vec2 kStep{67.25f, 33.1f};  // to the next seat, right and up
constexpr float kTile = 137.5f;
constexpr float kFine = 2;  // pictures are made for the near view and shown smaller from far
constexpr float kDragged = 10;

/// What stands on a floor: its picture, size, and how far above the middle.
struct Furniture {
  std::string_view type, floor, chair;
  float size, up;
};
constexpr Furniture kFurniture[] = {
    {"BASE", "seatBalcony", "seatBox", kTile, 41.7f},   {"BALCONY", "seatBalcony", "seatChair", 63.3f, 24.2f},
    {"BOX", "seatBalcony", "seatLoge", 85.3f, 21.5f},   {"STALLS", "seatTile", "seatChair", 63.3f, 13.4f},
    {"AISLE", "seatTile", "seatPair", 99, 12.1f},       {"FRONT", "seatFront", "seatChair", 63.3f, 13.4f},
    {"KING", "seatFront", "seatBest", 93.5f, 24.2f},
};
const Furniture& furnitureOf(std::string_view type) {
  for (const Furniture& one : kFurniture)
    if (one.type == type) return one;
  return kFurniture[3];
}

}  // namespace

CampWarHallWidget::CampWarHallWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view),
      _data(std::move(data)),
      _map(view.add(std::make_unique<Node>())),
      _floors(_map.make<Node>()),
      _chairs(_map.make<Node>()),
      _ways(_map.make<Node>()),
      _armies(_map.make<Node>()),
      _marks(_map.make<Node>()) {
  for (Node* node : {&_map, &_floors, &_chairs, &_ways, &_armies, &_marks}) node->setAnchor({0, 0}).setTouchable(false);
  _map.setPosition(view.size().width / 2, view.size().height / 2);
  keep(view.touched().connect([this](Node&, const Touch& touch) { onTouch(touch); }));
  every(1.0f / 30, [this] { moveMarches(); });
  refresh();
}

Vec2 CampWarHallWidget::middleOf(int place) const {
  const int key = _data.game->getHall().seat(place).key;
  const SeatPosition at = CampWarChangeShowPosData(key / 1000, key % 1000, _data.game->getMyCampId(), kSide);
  return {kStep.x * static_cast<float>(at.x + at.y - (kSide - 1)), kStep.y * static_cast<float>(at.y - at.x)};
}

Node& CampWarHallWidget::put(Node& layer, std::string_view picture, float size, Vec2 at) {
  Node& icon = layer.add(std::make_unique<Sprite>(Pictures::icon(picture, size * kFine)));
  icon.setScale(1 / kFine).setPosition(at).setTouchable(false);
  return icon;
}

void CampWarHallWidget::refresh() {
  for (Node* layer : {&_floors, &_chairs, &_marks}) layer->removeChildren();
  std::vector<int> places;  // back to front
  for (int place = 0; place < static_cast<int>(_data.game->getHall().seats().size()); ++place) places.push_back(place);
  std::stable_sort(places.begin(), places.end(), [this](int a, int b) { return middleOf(a).y > middleOf(b).y; });
  for (const int place : places) showSeat(place);
  if (_chosen >= 0) put(_floors, "seatLit", kTile, middleOf(_chosen));
  if (const int target = _data.game->getTarget(); target >= 0) put(_marks, "seatGoal", 68.8f, middleOf(target) + Vec2{0, 48});
  showMarches();
}

void CampWarHallWidget::showSeat(int place) {
  const SeatHall::Seat& seat = _data.game->getHall().seat(place);
  const Furniture& look = furnitureOf(seat.type);
  const std::string camp = std::to_string(SeatHall::campOf(_data.game->getMapGrid(place).campId));
  const Vec2 at = middleOf(place);
  put(_floors, std::string(look.floor) + camp, kTile, at);
  if (seat.type == "AISLE") put(_floors, std::abs(at.x + at.y * kStep.x / kStep.y) < 1 ? "seatRunnerB" : "seatRunnerA", kTile, at);
  showRails(place, false);
  const bool best = seat.type == "KING";
  put(_chairs, std::string(look.chair) + (best ? "" : camp), look.size, at + Vec2{0, look.up});
  if (best && camp != "0" && !_near) put(_chairs, "camp" + camp, 33, at + Vec2{0, 36});
  showRails(place, true);
  if (_near) showSitters(place);
}

/// A rail stands on the inner one of the two seats that it parts.
void CampWarHallWidget::showRails(int place, bool inFront) {
  const SeatHall& hall = _data.game->getHall();
  const SeatHall::Seat& seat = hall.seat(place);
  if (seat.type != "FRONT") return;
  for (const int way : {1000, -1000, 1, -1}) {
    const int other = hall.placeOf(seat.key + way);
    if (other < 0 || std::find(seat.next.begin(), seat.next.end(), other) != seat.next.end()) continue;
    const Vec2 to = middleOf(other) - middleOf(place);
    if ((to.y < 0) == inFront)
      put(_chairs, std::string("seatRail") + (to.y > 0 ? "N" : "S") + (to.x > 0 ? "E" : "W"), kTile, middleOf(place));
  }
}

/// Heads and health, what the seat pays, and the names that people use.
void CampWarHallWidget::showSitters(int place) {
  const SeatHall::Seat& seat = _data.game->getHall().seat(place);
  const CampWarMapGrid& cell = _data.game->getMapGrid(place);
  const Furniture& look = furnitureOf(seat.type);
  constexpr float kApart = 38, kHead = 29;
  const Vec2 middle = middleOf(place) + Vec2{0, look.up};
  for (std::size_t i = 0; i < cell.armies.size(); ++i) {
    const Vec2 at = middle + Vec2{kApart * (static_cast<float>(i) - static_cast<float>(cell.armies.size() - 1) / 2), 4};
    Node& head = _chairs.add(makePortrait(cell.armies[i].hero, kHead * kFine));
    head.setScale(1 / kFine).setPosition(at).setTouchable(false);
    const bool own = cell.campId == _data.game->getMyCampId();
    auto& health = _chairs.add(std::make_unique<Bar>(own ? Bar::Kind::Health : Bar::Kind::Foe));
    health.setSize({62, 10}).setScale(1 / kFine).setPosition(at - Vec2{0, 18}).setTouchable(false);
    health.setPercent(static_cast<float>(cell.armies[i].hp * 100));
  }
  if (seat.room > 1 && seat.type != "KING") {
    auto name = std::make_unique<Label>(_data.game->getGridNameByPos(place), TextStyle{.outlineWidth = 4});
    _chairs.add(std::move(name)).setScale(0.42f).setPosition(middle - Vec2{0, 32}).setTouchable(false);
  } else if (!seat.shows.empty()) {
    put(_chairs, seat.shows, 14, middle - Vec2{0, 33});
  }
}

// --- armies on their way

void CampWarHallWidget::showMarches() {
  _marches.clear();
  _armies.removeChildren();
  _ways.removeChildren();
  const SeatHall& hall = _data.game->getHall();
  for (const auto& [key, march] : _data.game->getMarches()) {
    March shown;
    shown.way.push_back(middleOf(hall.placeOf(march.fromXy)));
    for (const int xy : march.way) shown.way.push_back(middleOf(hall.placeOf(xy)));
    shown.start = march.startMillis, shown.end = march.endMillis;
    const bool own = std::any_of(_data.game->getTeams().begin(), _data.game->getTeams().end(),
                                 [&key = key](const CampWarArmy& army) { return army.key() == key; });
    auto& dots = _ways.add(std::make_unique<PaperString>(own ? Color::hex(0xFFE9B8) : Color::hex(0x8E88D8)));
    dots.setDotted(true);
    dots.setPoints(shown.way);
    dots.setAnchor({0, 0}).setTouchable(false);
    Node& figure = _armies.make<Node>();
    figure.setTouchable(false);
    const std::string camp = std::to_string(SeatHall::campOf(march.campId));
    put(figure, "seatArmy" + camp, _near ? 46 : 70, {0, 0});
    Node& head = figure.add(makePortrait(march.hero, 44));
    head.setScale(_near ? 0.5f : 0.76f).setPosition(0, _near ? 7 : 11);
    auto time = std::make_unique<Label>("", TextStyle{.font = Font::Number, .outlineWidth = 4});
    time->setName("time");
    figure.add(std::move(time)).setScale(_near ? 0.45f : 0.8f).setPosition(0, _near ? -24 : -34);
    shown.figure = &figure, shown.dots = &dots;
    _marches[key] = std::move(shown);
  }
  moveMarches();
}

void CampWarHallWidget::moveMarches() {
  const std::int64_t now = world().serverMillis();
  for (auto& [key, march] : _marches) {
    const double part = std::clamp(static_cast<double>(now - march.start) / std::max<double>(1, static_cast<double>(march.end - march.start)), 0.0, 1.0);
    const double steps = part * static_cast<double>(march.way.size() - 1);
    const auto from = std::min(static_cast<std::size_t>(steps), march.way.size() - 1);
    const auto to = std::min(from + 1, march.way.size() - 1);
    const auto rest = static_cast<float>(steps - static_cast<double>(from));
    constexpr float kHop = 7, kPi = 3.14159f;
    const Vec2 at = march.way[from] + (march.way[to] - march.way[from]) * rest;
    march.figure->setPosition(at + Vec2{0, 22 + kHop * std::abs(std::sin(rest * 4 * kPi))});
    const auto left = static_cast<double>(std::max<std::int64_t>(0, march.end - now)) / 1000;
    march.figure->child<Label>("time").setText(TimeUtil::formatTime("${M}:${SS}", std::ceil(left)));
  }
}

// --- the camera

void CampWarHallWidget::choose(int place) {
  _chosen = place;
  refresh();
}

void CampWarHallWidget::setNear(bool isNear) {
  constexpr float kSeconds = 0.3f;
  if (_near == isNear) return;
  _near = isNear;
  refresh();
  const Vec2 middle{view().size().width / 2, view().size().height / 2};
  const float scale = isNear ? 2 : 1;
  const Vec2 eye = isNear && _chosen >= 0 ? middleOf(_chosen) : Vec2{0, 0};
  _map.stopActions();
  _map.run(scaleTo(kSeconds, Vec2{scale, scale}));
  _map.run(qel::moveTo(kSeconds, middle - eye * scale));
}

/// Keeps the middle of the screen over the hall.
void CampWarHallWidget::lookAt(Vec2 eye) {
  const float far = std::abs(eye.x) / (kStep.x * kSide) + std::abs(eye.y) / (kStep.y * kSide);
  if (far > 1) eye = eye * (1 / far);
  const float scale = _map.scale().x;
  _map.setPosition(Vec2{view().size().width / 2, view().size().height / 2} - eye * scale);
}

void CampWarHallWidget::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Began) _dragged = false;
  const Vec2 way = touch.at - touch.start;
  _dragged |= std::hypot(way.x, way.y) > kDragged;
  if (touch.phase == Touch::Phase::Moved && _near && _dragged) {
    const Vec2 middle{view().size().width / 2, view().size().height / 2};
    return lookAt((middle - _map.position() - (touch.at - touch.previous)) * (1 / _map.scale().x));
  }
  if (touch.phase != Touch::Phase::Ended || _dragged) return;
  const Vec2 at = _map.fromWorld(touch.at);
  for (int place = 0; place < static_cast<int>(_data.game->getHall().seats().size()); ++place) {
    const Vec2 off = at - middleOf(place) - Vec2{0, 6};
    if (std::abs(off.x) / kStep.x + std::abs(off.y) / kStep.y <= 1) return _data.touched(place);
  }
}

}  // namespace qel
