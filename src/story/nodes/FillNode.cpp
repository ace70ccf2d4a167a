/*
 * Draws the node's rectangle as two triangles that share the diagonal from (0, 0) to (width,
 * height).
 */
#include "story/nodes/FillNode.h"

namespace qel {

void FillNode::draw(Renderer& renderer, const Transform& world, const Look& look) {
  const auto [width, height] = size();
  const Vertex corners[4] = {{{0, 0}, {}, {}}, {{width, 0}, {}, {}}, {{width, height}, {}, {}}, {{0, height}, {}, {}}};
  constexpr std::uint16_t kTwoTriangles[6] = {0, 1, 2, 0, 2, 3};
  renderer.mesh(nullptr, corners, kTwoTriangles, world, look);
}

}  // namespace qel
