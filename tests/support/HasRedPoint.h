#pragma once

#include <algorithm>

#include "engine/widgets/RedPoint.h"

namespace qel {

/// Whether a red point is visible on this node itself. Those of its descendants don't count.
inline bool hasRedPoint(const Node& node) {
  return std::ranges::any_of(
      node.children(), [](const auto& part) { return dynamic_cast<const RedPoint*>(part.get()) && part->visible(); });
}

}  // namespace qel
