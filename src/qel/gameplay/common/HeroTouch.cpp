#include "qel/gameplay/common/HeroTouch.h"

#include <cmath>

#include "engine/Node.h"
#include "engine/Stage.h"

namespace qel {

HeroTouch heroTouch(Node& node, const Touch& touch, std::optional<int> carrier, bool fromBench) {
  // How many pixels a finger must move before a tap becomes a drag.
  constexpr float kDragStart = 9;
  const Vec2 way = touch.at - touch.start;
  const bool moved = way.length() >= kDragStart;
  if (carrier && (*carrier != touch.id || touch.phase == Touch::Phase::Began)) {
    // Without a holder the carrying finger has lost its hero, because the list has scrolled away from under it.
    const bool carries = *carrier != touch.id && node.stage() && node.stage()->holder(*carrier);
    return carries || touch.phase != Touch::Phase::Began ? HeroTouch::None : HeroTouch::Cancel;
  }
  switch (touch.phase) {
    case Touch::Phase::Began:
      break;
    case Touch::Phase::Moved:
      if (carrier) return HeroTouch::Carry;
      if (!moved || (fromBench && way.y < std::abs(way.x))) break;
      node.cancelTap();
      if (node.stage()) node.stage()->claim(touch.id, node);
      return HeroTouch::Carry;
    case Touch::Phase::Ended:
      if (carrier) return HeroTouch::Drop;
      return moved ? HeroTouch::None : HeroTouch::Tap;
    case Touch::Phase::Canceled:
      return HeroTouch::Cancel;
  }
  return HeroTouch::None;
}

}  // namespace qel
