#include "engine/widgets/Grain.h"

#include <algorithm>

#include "engine/Pictures.h"
#include "engine/Renderer.h"

namespace qel {

void Grain::draw(Renderer& renderer, const Transform& world, const Look& look) {
  Picture grain = Pictures::pattern("art/grain.png");
  Look faint = look;
  faint.colors.mults.w *= 0.4f;
  // The grain is drawn in parts, because DrawList can't count all pixels of the widest screens. The seams can't be
  // seen.
  constexpr float kPart = 512;
  for (float x = 0; x < size().width; x += kPart)
    for (float y = 0; y < size().height; y += kPart) {
      grain.area = {0, 0, std::min(kPart, size().width - x), std::min(kPart, size().height - y)};
      renderer.picture(grain, {x, y, grain.area.width, grain.area.height}, world, faint);
    }
}

std::unique_ptr<Node> Grain::clone() const {
  auto copy = std::make_unique<Grain>();
  copyTo(*copy);
  return copy;
}

}  // namespace qel
