/*
 * Draws one picture over the whole sprite, or centred in its own proportions if the layout rules
 * ask for that, and lets the sprite's size follow the picture until something else has set it.
 */
#include "engine/widgets/Sprite.h"

#include <algorithm>

#include "engine/LayoutRules.h"
#include "engine/Pictures.h"
#include "engine/Renderer.h"

namespace qel {
namespace {

/// The area that the picture covers. One that keeps its shape stands in the middle, as large as it fits.
Rect shownArea(const Sprite& sprite) {
  const Size whole = sprite.size(), own = sprite.picture().size;
  // The checks for zero protect the divisions below, as for a sprite without a picture.
  const bool fits = sprite.layoutRules() && sprite.layoutRules()->keepsShape && own.width > 0 && own.height > 0;
  if (!fits) return {0, 0, whole.width, whole.height};
  // A picture of 100 by 50 in a sprite of 60 by 60 gets the scale 0.6 and is shown as 60 by 30, 15
  // above the bottom.
  const float scale = std::min(whole.width / own.width, whole.height / own.height);
  const Size shown{own.width * scale, own.height * scale};
  return {(whole.width - shown.width) / 2, (whole.height - shown.height) / 2, shown.width, shown.height};
}

}  // namespace

Sprite::Sprite(std::string_view name) { setPicture(name); }

void Sprite::setPicture(Picture picture) {
  const LayoutRules* rules = layoutRules();
  // Must be worked out before _picture changes, because a size equal to the old picture's counts
  // as not set. Without rules, a sprite of 40 by 40 with a picture of that size takes on the next
  // one's size; one of 50 by 50 keeps its own.
  const bool keepsSize =
      rules ? isSizedByCode() || (rules->width && rules->height) : size() != Size{} && size() != _picture.size;
  _picture = std::move(picture);
  if (!keepsSize) setLaidSize(_picture.size);
}

void Sprite::setPicture(std::string_view name) { setPicture(Pictures::get(name)); }

void Sprite::draw(Renderer& renderer, const Transform& world, const Look& look) {
  renderer.picture(_picture, shownArea(*this), world, look);
}

std::unique_ptr<Node> Sprite::clone() const {
  auto copy = std::make_unique<Sprite>(_picture);
  copyTo(*copy);
  return copy;
}

}  // namespace qel
