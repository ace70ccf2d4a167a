#include "engine/widgets/Grain.h"

#include "engine/Pictures.h"
#include "engine/Renderer.h"

namespace qel {

void Grain::draw(Renderer& renderer, const Transform& world, const Look& look) {
  Picture grain = Pictures::pattern("art/grain.png");
  const Size area = size();
  grain.area = {0, 0, area.width, area.height};
  Look faint = look;
  faint.colors.mults.w *= 0.4f;
  renderer.picture(grain, {0, 0, area.width, area.height}, world, faint);
}

std::unique_ptr<Node> Grain::clone() const {
  auto copy = std::make_unique<Grain>();
  copyTo(*copy);
  return copy;
}

}  // namespace qel
