#pragma once

#include <algorithm>

#include "engine/widgets/RedPoint.h"

namespace qel {

/// Whether one shines on this node itself.
inline bool hasRedPoint(const Node& node) {
  return std::ranges::any_of(
      node.children(), [](const auto& part) { return dynamic_cast<const RedPoint*>(part.get()) && part->visible(); });
}

}  // namespace qel
