#pragma once

#include "engine/Action.h"
#include "engine/Node.h"

namespace qel {

/// Lets a node rise to its place from `way` pixels below.
inline void comeUp(Node& node, float way, float seconds) {
  const Vec2 place = node.position();
  node.setPosition(place - Vec2{0, way});
  node.run(moveTo(seconds, place).eased(Ease::outBack));
}

}  // namespace qel
