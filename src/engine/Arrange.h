#pragma once

#include "engine/Node.h"

namespace qel {

// Places a node in an area of its parent. Each returns the node.

/// Its centre lies on the centre of the area.
Node& center(Node& node, Rect area);
/// Scales it evenly until it covers the area, or fits into it, and lines up the point `anchor` of both.
Node& coverRegion(Node& node, Rect area, Vec2 anchor = {0.5f, 0.5f});
Node& fitRegion(Node& node, Rect area, Vec2 anchor = {0.5f, 0.5f});
/// Scales it unevenly to fill the area.
Node& stretch(Node& node, Rect area);

}  // namespace qel
