#include "qel/gameplay/common/HeroTouch.h"

#include <cmath>

#include "engine/Node.h"
#include "engine/Stage.h"

namespace qel {

HeroTouch heroTouch(Node& node, const Touch& touch, bool carrying, bool fromBench) {
  // How many pixels a finger must move before a tap becomes a drag.
  constexpr float kDragStart = 9;
  const Vec2 way = touch.at - touch.start;
  const bool moved = way.length() >= kDragStart;
  switch (touch.phase) {
    case Touch::Phase::Began:
      break;
    case Touch::Phase::Moved:
      if (carrying) return HeroTouch::Carry;
      if (!moved || (fromBench && way.y < std::abs(way.x))) break;
      node.cancelTap();
      if (node.stage()) node.stage()->claim(touch.id, node);
      return HeroTouch::Carry;
    case Touch::Phase::Ended:
      if (carrying) return HeroTouch::Drop;
      return moved ? HeroTouch::None : HeroTouch::Tap;
    case Touch::Phase::Canceled:
      return HeroTouch::Cancel;
  }
  return HeroTouch::None;
}

}  // namespace qel
