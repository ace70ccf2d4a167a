/*
 * Turns touches on a team's heads into taps and swaps. Each added head reports its touches with
 * its slot number; a long enough move makes a copy that follows the finger, and the end of the
 * touch looks for another slot beneath it. All heads share that one copy and its finger, so one
 * drag runs at a time.
 */
#include "qel/gameplay/common/grid/HeadSlots.h"

#include <cmath>

#include "engine/Stage.h"

namespace qel {

void HeadSlots::add(int slot, Node& head) {
  endDrag();
  keep(head.touched().connect([this, slot](Node& touched, const Touch& touch) { onTouch(slot, touched, touch); }));
}

void HeadSlots::endDrag() {
  if (_dragged) _dragged->remove();
  _dragged = nullptr;
}

void HeadSlots::onTouch(int slot, Node& head, const Touch& touch) {
  constexpr float kDrag = 6;
  // A second finger changes nothing.
  if (_dragged && touch.id != _finger) return;
  const Vec2 way = touch.at - touch.start;
  // 3 right and 3 down add up to 6, still a tap; 4 and 3 start a drag.
  if (touch.phase == Touch::Phase::Moved && (_dragged || std::abs(way.x) + std::abs(way.y) > kDrag)) {
    constexpr int kInFront = 500, kGone = 110;
    if (!_dragged) {
      _dragged = &view().add(head.clone(), kInFront);
      _finger = touch.id;
      _dragged->setAnchor({0.5f, 0.5f}).setTouchable(false).setLayoutRules(nullptr);
      head.setOpacity(kGone);
    }
    _dragged->setPosition(view().fromWorld(touch.at));
  }
  if (touch.phase != Touch::Phase::Ended && touch.phase != Touch::Phase::Canceled) return;
  // Read before endDrag(), which clears the pointer.
  const bool dragged = _dragged != nullptr;
  endDrag();
  head.setOpacity(255);
  if (touch.phase == Touch::Phase::Canceled) return;
  if (!dragged) return _data.tapped ? _data.tapped() : void();
  for (int other = 1; other <= kSlots; ++other)
    if (other != slot && _data.slot(other).worldBounds().contains(touch.at)) return _data.swap(slot, other);
}

}  // namespace qel
