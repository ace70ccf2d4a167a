/*
 * Builds a dotted way, a figure and a timer for one march, each on its own sheet, and moves them
 * by the time passed. onTick works out the position afresh from the share of the march's time, so
 * skipped ticks do no harm to it. Only the count of grey dots and the last shown second carry over
 * between ticks.
 */
#include "qel/gameplay/campwar/view/map/CampWarArmyView.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "legs/TimeUtil.h"
#include "qel/base/Client.h"
#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

CampWarArmyView::CampWarArmyView(const CampWarMapContext& context, const CampWarArmySheets& sheets,
                                 const CampWarMarch& march)
    : _context(context), _march(march) {
  const SeatHall& hall = context.game.getHall();
  // The way starts with the place the army leaves, so one step in march.way makes two points.
  // onTick relies on at least two.
  _way.push_back(context.pixelOf(hall.placeOf(march.fromXy)));
  for (const int xy : march.way) _way.push_back(context.pixelOf(hall.placeOf(xy)));
  const bool own = march.rid == context.client.world().get<Player>().getRid();
  layDots(sheets.lines, own);
  buildFigure(sheets.armies, own);
  buildTimer(sheets.texts, own);
}

void CampWarArmyView::removeView() {
  for (Node* part : {_line, _figure, _timer}) part->remove();
}

bool CampWarArmyView::shows(const CampWarMarch& march) const {
  return march.startMillis == _march.startMillis && march.endMillis == _march.endMillis && march.way == _march.way;
}

void CampWarArmyView::layDots(Node& lines, bool own) {
  constexpr float kApart = 25, kDot = 15;
  _line = &lines.make<Node>();
  _line->setAnchor({0, 0}).setTouchable(false);
  const auto steps = static_cast<float>(_way.size() - 1);
  for (std::size_t i = 0; i + 1 < _way.size(); ++i) {
    const Vec2 piece = _way[i + 1] - _way[i];
    // A piece of 110 pixels gets 4 dots, at 0, 0.25, 0.5 and 0.75 of its length. Its end is left
    // to the first dot of the next piece, and a piece under 25 pixels gets none.
    const int dots = static_cast<int>(piece.length() / kApart);
    for (int dot = 0; dot < dots; ++dot) {
      const float share = static_cast<float>(dot) / static_cast<float>(dots);
      Node& picture = addSharpPicture(*_line, own ? "seatDot" : "seatDotFoe", kDot, _way[i] + piece * share);
      // Each piece takes an equal part of the time, whatever its length. Halfway along the second
      // of four pieces the share is 1.5 / 4 = 0.375.
      _dots.push_back({&picture, (static_cast<float>(i) + share) / steps});
    }
  }
}

void CampWarArmyView::buildFigure(Node& armies, bool own) {
  const float size = _context.isNear ? 46 : 70;
  _figure = &armies.make<Node>();
  _figure->setScale(_context.viewScale).setTouchable(false);
  // Only the player's own armies have a ring, which is why refreshCircle tests the pointer.
  if (own) _circle = &addSharpPicture(*_figure, "seatRing", 1.3f * size, {0, -0.3f * size}).setVisible(false);
  const std::string camp = std::to_string(SeatHall::campOf(_march.campId));
  addSharpPicture(*_figure, "seatArmy" + camp, size);
  constexpr float kPortrait = 44;
  Node& head = _figure->add(makePortrait(_march.hero, kPortrait));
  // Brings the portrait to 0.48 of the figure's size, about 22 pixels when the size is 46.
  head.setScale(0.48f * size / kPortrait).setPosition(0, 0.16f * size);
  if (_march.prTypeCode == CampPlayerNameType::kQiangXi)
    addSharpPicture(*_figure, "buff", 0.36f * size, {0.42f * size, 0.36f * size});
  const CampTitle& titles = _context.game.getCampTitle();
  if (const std::string title = titles.getTitleByRidAndGroupId(_march.rid); !title.empty())
    addSharpPicture(*_figure, titles.getResTitle(title), 0.4f * size, {0, 0.72f * size});
}

void CampWarArmyView::buildTimer(Node& texts, bool own) {
  _timer = &texts.add(loadLayout("asset/ui/CampWarArmyTimer.csb"));
  _timer->setScale(_context.viewScale * (_context.isNear ? 0.5f : 0.8f)).setTouchable(false);
  _timer->child("own").setVisible(own);
  _timer->child("other").setVisible(!own);
  _timer->child("name_text").setVisible(own && _context.isNear);
  _timer->child<Label>("name_text").setText(_march.nickname);
  _time = &_timer->child<Label>(own ? "own.time_text" : "other.time_text1");
}

void CampWarArmyView::refreshCircle(bool chosen) {
  if (_circle) _circle->setVisible(chosen);
}

void CampWarArmyView::onTick(std::int64_t now) {
  const bool isMarching = now < _march.endMillis;
  for (Node* part : {_line, _figure, _timer}) part->setVisible(isMarching);
  if (!isMarching) return;
  // The span is at least 1, so equal start and end times can't divide by zero.
  const auto span = static_cast<double>(std::max<std::int64_t>(1, _march.endMillis - _march.startMillis));
  const auto share = static_cast<float>(std::clamp(static_cast<double>(now - _march.startMillis) / span, 0.0, 1.0));
  // The dots were laid in rising order of share, so _greyed only moves forward and each dot is
  // greyed once.
  for (; _greyed < _dots.size() && _dots[_greyed].share <= share; ++_greyed)
    _dots[_greyed].picture->setGray(true).setOpacity(90);

  const float steps = share * static_cast<float>(_way.size() - 1);
  // Keeps a next point in reach at the very end: with 3 points and a share of 1, `steps` is 2,
  // `from` is 1 and `rest` is 1, which is the last point.
  const auto from = std::min(static_cast<std::size_t>(steps), _way.size() - 2);
  const float rest = steps - static_cast<float>(from);
  const Vec2 ground = _way[from] + (_way[from + 1] - _way[from]) * rest;
  // The army hops `kHops` times on its way from one seat to the next. The other numbers are pixels.
  constexpr float kHop = 8, kHops = 4, kUp = 26, kBelow = 14;
  const float hop = kHop * std::abs(std::sin(rest * kHops * std::numbers::pi_v<float>));
  _figure->setPosition(ground + Vec2{0, kUp + hop});
  _timer->setPosition(ground - Vec2{0, kBelow});

  // Rounds up, so 1500 ms show as 2 seconds and the last millisecond still as 1.
  const std::int64_t seconds = (_march.endMillis - now + 999) / 1000;
  // The exchange stores the new second and returns the old one, so the text is set only when it
  // changes.
  if (seconds == std::exchange(_seconds, seconds)) return;
  _time->setText(TimeUtil::formatTime("${M}:${SS}", static_cast<double>(seconds)));
}

}  // namespace qel
