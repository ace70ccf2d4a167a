#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

#include <memory>

#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"

namespace qel {

Node& addSharpPicture(Node& on, std::string_view picture, float size, Vec2 at) {
  // Pictures are made twice as large and scaled down, so that they are sharp from near.
  constexpr float kOversize = 2;
  Node& sprite = on.make<Sprite>(Pictures::icon(picture, size * kOversize));
  return sprite.setScale(1 / kOversize).setPosition(at).setTouchable(false);
}

}  // namespace qel
