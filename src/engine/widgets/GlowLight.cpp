/*
 * Draws one soft light stretched over the node's box, and lets touches pass to what lies around
 * it.
 */
#include "engine/widgets/GlowLight.h"

#include "engine/Skin.h"

namespace qel {

GlowLight::GlowLight(Color light) : _light(light) {
  setTouchable(false);
  setSize({160, 160});
}

void GlowLight::draw(Renderer& renderer, const Transform& world, const Look& look) {
  // Maps the circle of radius 1 around {1, 1} onto the whole box, so a box that isn't square gets
  // an ellipse.
  const Transform round = world * Transform{size().width / 2, 0, 0, size().height / 2, 0, 0};
  PaperBrush(renderer, round, look).glow({1, 1}, 1, _light);
}

std::unique_ptr<Node> GlowLight::clone() const {
  auto copy = std::make_unique<GlowLight>(_light);
  copyTo(*copy);
  return copy;
}

}  // namespace qel
