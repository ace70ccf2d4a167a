/*
 * Shows a named piece of art, baked into a picture for the present size of the node. setCutout()
 * and a change of size don't paint by themselves: draw() compares the size with that of the last
 * picture and bakes again when they differ.
 */
#include "engine/widgets/Cutout.h"

#include "common/Log.h"
#include "common/Number.h"
#include "engine/Pictures.h"
#include "engine/Renderer.h"
#include "engine/art/Cutout.h"

namespace qel {

Cutout::Cutout(std::string_view name) {
  setTouchable(false);
  if (!name.empty()) setCutout(name);
}

void Cutout::setCutout(std::string_view name) {
  _name = name;
  // Makes the next draw() bake again, even if the size stays the same. Empty sizes return early
  // there, so none can match this value.
  _painted = {};
  const Size own = art::cutoutSize(name);
  if (own == Size{}) Log("art").warn("There is no cutout \"{}\"", name);
  if (!layoutRules()) setSize(own);
  layoutChanged();
}

Size Cutout::naturalSize(float) { return art::cutoutSize(_name); }

void Cutout::draw(Renderer& renderer, const Transform& world, const Look& look) {
  if (size().width <= 0 || size().height <= 0) return;
  constexpr float kAround = art::kCutoutMargin;
  const Rect area{-kAround, -kAround, size().width + 2 * kAround, size().height + 2 * kAround};
  if (_painted != size()) {
    _painted = size();
    const std::string key = "cutout/" + _name + "/" + numberText(_painted.width) + "/" + numberText(_painted.height);
    // The function holds its own copies of name and size, so it doesn't depend on this node.
    _picture = Pictures::bake(
        key, area.size(), [name = _name, size = _painted](float scale) { return art::paintCutout(name, size, scale); });
  }
  renderer.picture(_picture, area, world, look);
}

std::unique_ptr<Node> Cutout::clone() const {
  auto copy = std::make_unique<Cutout>();
  copy->_name = _name;
  copyTo(*copy);
  return copy;
}

}  // namespace qel
