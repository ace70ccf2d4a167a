#pragma once

#include "engine/Node.h"

namespace qel {

/// The panel's inner node, for children that code positions itself; in the panel the layout would line them up. Node
/// paths leave this inner node out.
inline Node& freeLayerOf(Node& panel) {
  return panel.children().empty() ? panel.make<Node>() : *panel.children().front();
}

}  // namespace qel
