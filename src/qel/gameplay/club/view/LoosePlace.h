#pragma once

#include "engine/Node.h"

namespace qel {

/// Where code puts copies of a template wherever it likes; in the panel itself the layout would line them up. Paths
/// lead through it as if they stood in the panel.
inline Node& looseIn(Node& panel) { return panel.children().empty() ? panel.make<Node>() : *panel.children().front(); }

}  // namespace qel
