/*
 * Draws the first child as a stencil and the others through it; the three renderer calls must keep
 * their order, with endMask() closing what beginMask() opened.
 */
#include "engine/widgets/Mask.h"

#include "engine/Renderer.h"

namespace qel {

void Mask::drawTree(Renderer& renderer, const Transform& world, const Look& look) {
  // Without children there is no shape, and front() must not be called.
  if (children().empty()) return;
  renderer.beginMask(_inverted);
  children().front()->drawInParent(renderer, world, look);
  renderer.useMask();
  for (std::size_t i = 1; i < children().size(); ++i) children()[i]->drawInParent(renderer, world, look);
  renderer.endMask();
}

std::unique_ptr<Node> Mask::clone() const {
  auto copy = std::make_unique<Mask>(_inverted);
  copyTo(*copy);
  return copy;
}

}  // namespace qel
