/*
 * Draws a tick box beside a caption and flips its state on tap() or when a touch ends within the
 * node. Both ways go through toggle(), which stores the new state before it signals, so handlers
 * of changed() already see it in on(). The box is painted by draw(), while the caption is a child
 * label that laidOut() places.
 */
#include "engine/widgets/CheckBox.h"

#include <algorithm>
#include <functional>

#include "engine/Action.h"
#include "engine/Stage.h"
#include "engine/widgets/DimLooks.h"

namespace qel {
namespace {

constexpr float kBox = 34;
constexpr float kGap = 10;

}  // namespace

CheckBox::CheckBox(std::string_view text, Surface surface) {
  _caption = &makePart<Label>(text, Skin::text({}, surface));
  _caption->setName("name").setAnchor({0, 0.5f});
  setSize(naturalSize(1e6f));
  laidOut();
}

Size CheckBox::naturalSize(float limit) {
  // Drops the fit set by laidOut(), so that the text is measured at its own size. A text 80.3 wide
  // gives 34 + ceil(90.3) = 125.
  _caption->setFit({});
  const float text = _caption->text().empty() ? 0 : _caption->textSize().width + kGap;
  return {std::min(limit, kBox + std::ceil(text)), std::max(46.0f, _caption->textSize().height)};
}

void CheckBox::laidOut() {
  _caption->setFit({std::max(8.0f, size().width - kBox - kGap), size().height});
  _caption->setPosition({kBox + kGap, size().height / 2});
}

void CheckBox::toggle() {
  _on = !_on;
  _changed(_on);
}

void CheckBox::tap() {
  toggle();
  // The handlers of changed() have run by now, so silenced() must be asked after toggle().
  if (!silenced()) Node::tap();
}

bool CheckBox::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Ended && hits(fromWorld(touch.at))) toggle();
  if (!silenced()) Node::onTouch(touch);
  return true;
}

void CheckBox::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look, 7);
  const Rect box{0, (size().height - kBox) / 2, kBox, kBox};
  if (_on) {
    brush.blur(box, 9, 6, Color::hex(0xFF9F3A, 110));
    brush.fill({box.x, box.y + 1.5f, kBox, kBox}, 9, Color::hex(0xFFF6D6));
    brush.fill(box, 9, Color::hex(0xFFDC86), Color::hex(0xFFB136));
    renderer.picture(_tick, {box.x + 5, box.y + 5, 24, 24}, world, look);
  } else {
    brush.fill({box.x - 1.2f, box.y - 1.2f, kBox + 2.4f, kBox + 2.4f}, 10, Color::hex(0x7D72C0));
    brush.fill(box, 9, Color::hex(0x0D0930), Color::hex(0x1D194C));
  }
}

std::unique_ptr<Node> CheckBox::clone() const {
  std::unique_ptr<CheckBox> copy(new CheckBox(ForClone{}));
  copyTo(*copy);
  // Must point to the copied child, not to the caption of the original.
  copy->_caption = &copy->child<Label>("name");
  copy->_on = _on;
  return copy;
}

}  // namespace qel
