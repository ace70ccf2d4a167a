/*
 * Covers the node with one evenly coloured rectangle and takes every touch that reaches it, after
 * the base class has handled it.
 */
#include "engine/widgets/Shade.h"

#include "engine/Renderer.h"

namespace qel {

bool Shade::onTouch(const Touch& touch) {
  Node::onTouch(touch);
  return true;
}

void Shade::draw(Renderer& renderer, const Transform& world, const Look& look) {
  // Turns percent into an alpha up to 255: 62 gives about 158.
  const Color color = _tone.withAlpha(_darkness * 2.55f);
  const Vertex corners[] = {{{0, 0}, {}, color},
                            {{size().width, 0}, {}, color},
                            {{0, size().height}, {}, color},
                            {{size().width, size().height}, {}, color}};
  // Both triangles share the diagonal from the lower right to the upper left corner.
  constexpr std::uint16_t indexes[] = {0, 1, 2, 1, 3, 2};
  renderer.mesh(nullptr, corners, indexes, world, look);
  renderer.backdropEnds();
}

std::unique_ptr<Node> Shade::clone() const {
  auto copy = std::make_unique<Shade>(_darkness);
  copy->_tone = _tone;
  copyTo(*copy);
  return copy;
}

}  // namespace qel
