#pragma once

#include "engine/Action.h"
#include "engine/Node.h"

namespace qel {

/// Lets something that stands on its place come up there from below.
inline void comeUp(Node& node, float way, float seconds) {
  const Vec2 place = node.position();
  node.setPosition(place - Vec2{0, way});
  node.run(moveTo(seconds, place).eased(Ease::outBack));
}

}  // namespace qel
