#pragma once

#include <memory>

#include "engine/Action.h"
#include "engine/Node.h"

namespace qel {

/// Adds a node to a row. The node appears with an animation after `wait` seconds. It lies in another node of the same
/// size, so that its neighbours keep their places meanwhile.
inline Node& popIn(Node& row, std::unique_ptr<Node> node, float wait) {
  Node& holder = row.make<Node>();
  const Size size = node->size();
  holder.setSize(size);
  Node& added = holder.add(std::move(node));
  added.setPosition(size.width / 2, size.height / 2).setScale(0).setRotation(-8);
  added.run(sequence({delay(wait), scaleTo(0.22f, 1).eased(Ease::outBack)}));
  added.run(sequence({delay(wait), rotateTo(0.22f, 0).eased(Ease::outBack)}));
  return added;
}

}  // namespace qel
