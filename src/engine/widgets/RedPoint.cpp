/*
 * Paints a mark from stacked rounded shapes and widens it into a capsule when it carries a number.
 * The label is made on first need and then kept, so later calls only hide it or change its text.
 */
#include "engine/widgets/RedPoint.h"

#include <algorithm>

#include "engine/Pictures.h"
#include "engine/widgets/DimLooks.h"

namespace qel {

void RedPoint::paint(Renderer& renderer, const Transform& world, const Look& look, Vec2 middle, Kind kind,
                     float width) {
  PaperBrush brush(renderer, world, look);
  const auto dot = [&](float radius, float up, Color color) {
    // Adds the width beyond 20 to the diameter: radius 10 gives a circle at width 20 and a 30 wide
    // capsule at 30.
    const float across = 2 * radius + width - 20;
    brush.fill({middle.x - across / 2, middle.y - radius + up, across, 2 * radius}, radius, color);
  };
  const bool red = kind == Kind::Red;
  dot(10, -2, Color::hex(0x0D0626, 110));
  dot(10, 1.2f, Color::hex(red ? 0xFFB9A0 : 0xC9F5B4));
  dot(10, 0, Color::hex(red ? 0xF0513E : 0x3FA34D));
  if (width <= 20) dot(3.4f, 0, Color::hex(0xFFFFFF));
}

void RedPoint::setNumber(int number) {
  // Once the label exists, a small number must go on, to hide it and shrink the mark again.
  if (number < 2 && !_number) return;
  if (!_number) {
    _number = &makePart<Label>("", Skin::text("number"));
    _number->setName("number").setTouchable(false);
    TextStyle style = _number->style();
    style.color = Color::hex(0xFFFFFF);
    _number->setStyle(style);
  }
  _number->setVisible(number > 1);
  _number->setText(number > 99 ? "99+" : std::to_string(number));
  // Needs the new text first, because the label's width decides: 18 gives 30, while 7 gives the
  // minimum of 22.
  setSize({number > 1 ? std::max(22.0f, _number->size().width + 12) : 20, 20});
  _number->setPosition(size().width / 2, 10);
}

void RedPoint::draw(Renderer& renderer, const Transform& world, const Look& look) {
  paint(renderer, world, look, {size().width / 2, 10}, _kind, size().width);
}

std::unique_ptr<Node> RedPoint::clone() const {
  auto copy = std::make_unique<RedPoint>(_kind);
  copyTo(*copy);
  copy->_number = static_cast<Label*>(copy->find("number"));
  return copy;
}

}  // namespace qel
