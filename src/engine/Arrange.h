#pragma once

#include "engine/Node.h"

namespace qel {

// Functions that place a node in an area of its parent. Each returns the node.

/// Moves the centre of the node to the centre of the area.
Node& center(Node& node, Rect area);
/// Scale the node evenly until it covers the area, or fits into it. `anchor` is the point, in shares of the size, at
/// which the node and the area then lie on each other.
Node& coverRegion(Node& node, Rect area, Vec2 anchor = {0.5f, 0.5f});
Node& fitRegion(Node& node, Rect area, Vec2 anchor = {0.5f, 0.5f});
/// Scales the node unevenly to fill the area.
Node& stretch(Node& node, Rect area);

}  // namespace qel
