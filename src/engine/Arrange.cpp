/*
 * Sets the node's scale where a function calls for it, then shifts its position by the distance
 * between a point of its bounds and the matching point of the area. The shift comes last because
 * the bounds depend on the scale.
 */
#include "engine/Arrange.h"

#include <algorithm>

namespace qel {
namespace {

/// Moves the node so that a point of its rectangle lies on `target`, whatever its anchor, scale and turn are.
Node& lineUp(Node& node, Vec2 share, Vec2 target) {
  const Rect now = node.bounds();
  return node.setPosition(node.position() + target - Vec2{now.x + now.width * share.x, now.y + now.height * share.y});
}

Vec2 pointOf(Rect area, Vec2 share) { return {area.x + area.width * share.x, area.y + area.height * share.y}; }

// Replaces the node's scale instead of multiplying it: a 100 by 50 node in a 200 by 200 area gets
// 4 to cover it and 2 to fit. A node with an empty side keeps its scale, which avoids a division
// by zero.
Node& scaleEvenly(Node& node, Rect area, Vec2 anchor, bool cover) {
  const Size size = node.size();
  if (size.width > 0 && size.height > 0) {
    const float across = area.width / size.width, up = area.height / size.height;
    node.setScale(cover ? std::max(across, up) : std::min(across, up));
  }
  return lineUp(node, anchor, pointOf(area, anchor));
}

}  // namespace

Node& center(Node& node, Rect area) { return lineUp(node, {0.5f, 0.5f}, area.center()); }

Node& coverRegion(Node& node, Rect area, Vec2 anchor) { return scaleEvenly(node, area, anchor, true); }

Node& fitRegion(Node& node, Rect area, Vec2 anchor) { return scaleEvenly(node, area, anchor, false); }

Node& stretch(Node& node, Rect area) {
  const Size size = node.size();
  if (size.width > 0 && size.height > 0) node.setScale({area.width / size.width, area.height / size.height});
  return lineUp(node, {0, 0}, {area.x, area.y});
}

}  // namespace qel
