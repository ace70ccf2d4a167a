#pragma once

#include "engine/Node.h"

namespace qel {

/// Returns a node inside the panel for children whose positions code sets. Directly in the panel, the layout would line
/// them up. Paths of nodes leave this inner node out.
inline Node& freeLayerOf(Node& panel) {
  return panel.children().empty() ? panel.make<Node>() : *panel.children().front();
}

}  // namespace qel
