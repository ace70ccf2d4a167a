/*
 * Paints a tab that slides out and lights up when opened. setOpen() sets the goal, update() moves
 * _out towards it, and drawTree() and draw() derive the shift and the colours from _out. The
 * caption is a child node that updateCaption() styles and placeContent() places, so changes of
 * state, size or picture have to call one of these.
 */
#include "engine/widgets/Tab.h"

#include <algorithm>
#include <functional>

#include "engine/Action.h"
#include "engine/Skin.h"
#include "engine/Stage.h"
#include "engine/widgets/DimLooks.h"

namespace qel {

namespace {

// The open tab stands out this far.
constexpr float kOut = 6;
// Seconds that the tab needs to slide all the way out or in.
constexpr float kOpening = 0.16f;

}  // namespace

Tab::Side Tab::sideNamed(std::string_view look) {
  // Any other name, also an empty one, gives Top.
  return look == "left" ? Side::Left : look == "bottom" ? Side::Bottom : look == "free" ? Side::Free : Side::Top;
}

Tab::Tab(std::string_view text, Side side) : _side(side) {
  _caption = &makePart<Label>(text, Skin::text({}));
  _caption->setName("name");
  _caption->setAlign(Align::Center);
  // _open is false already, so this only styles the caption. The style must be there before
  // naturalSize() measures the text.
  setOpen(false);
  setSize(naturalSize(1e6f));
}

void Tab::updateCaption() {
  TextStyle style = Skin::text(isFlat() ? "heading 22" : "18", _open ? Surface::Lit : Surface::Night);
  // Replaces the ink of closed tabs only; an open one keeps that of the lit surface, even when
  // disabled.
  if (!_open) style.color = Color::hex(_enabled ? 0xD8D0F6 : 0x8F8ABB);
  _caption->setStyle(style);
}

void Tab::setEnabled(bool enabled) {
  _enabled = enabled;
  updateCaption();
}

void Tab::setOpen(bool open) {
  const bool changes = open != _open;
  _open = open;
  updateCaption();
  if (!changes) return;
  // Off the stage the tab jumps to its end position instead of sliding.
  if (stage())
    needUpdates(true);
  else
    _out = open ? 1.0f : 0.0f;
}

void Tab::setPicture(Picture picture) {
  _picture = std::move(picture);
  placeContent();
}

Size Tab::naturalSize(float limit) {
  if (_side == Side::Left) return {std::min(limit, 128.0f), 88};
  if (_side == Side::Bottom) return {std::min(limit, 102.0f), 98};
  // Removes the fit so that the text is measured at its full width. placeContent() has to set it
  // again afterwards, as setSize() and laidOut() do. A text 100 wide gives a tab of 136, one of 50
  // gives the minimum of 108.
  _caption->setFit({});
  return {std::min(limit, std::max(108.0f, std::ceil(_caption->textSize().width) + 36)), 54};
}

Node& Tab::setSize(Size size) {
  Node::setSize(size);
  placeContent();
  return *this;
}

void Tab::placeContent() {
  // There is no caption yet while clone() builds a copy.
  if (!_caption) return;
  _caption->setFit({std::max(8.0f, size().width - 24), 30});
  // Only left and bottom tabs move the caption down, to make room for a picture above it.
  const bool below = !isFlat() && _picture;
  _caption->setPosition({size().width / 2, below ? 20 : size().height / 2});
}

bool Tab::onTouch(const Touch& touch) {
  Node::onTouch(touch);
  return true;
}

void Tab::update(float seconds) {
  // Goes on from the present place, so a tab closed halfway turns back without a jump. The clamp
  // gives exactly 0 or 1 at the ends, which the comparison below relies on.
  _out = std::clamp(_out + (_open ? seconds : -seconds) / kOpening, 0.0f, 1.0f);
  if (_out == (_open ? 1.0f : 0.0f)) needUpdates(false);
}

void Tab::drawTree(Renderer& renderer, const Transform& world, const Look& look) {
  const float out = kOut * Ease::outQuad(_out);
  const Transform moved =
      world * (_side != Side::Left ? Transform{1, 0, 0, 1, 0, out} : Transform{1, 0, 0, 1, -out, 0});
  Node::drawTree(renderer, moved, look);
}

void Tab::draw(Renderer& renderer, const Transform& world, const Look& look) {
  // Derived from the caption, so the brush gets the same number in every frame while the text
  // stays the same.
  const std::uint32_t cut = static_cast<std::uint32_t>(std::hash<std::string>{}(_caption->text()));
  PaperBrush brush(renderer, world, look, cut);
  const bool top = _side != Side::Left;
  if (top) brush.setSlant(4);
  // Pixels by which the tab goes on behind its card
  constexpr float kHidden = 16;
  // The hidden 16 is more than the 6 of kOut, so the foot stays behind the card when the tab
  // stands out. A free tab has nothing to hide behind.
  const Rect area = _side == Side::Free ? Rect{0, 0, size().width, size().height}
                    : top               ? Rect{0, -kHidden, size().width, size().height + kHidden}
                                        : Rect{0, 0, size().width + kHidden, size().height};
  const auto raised = [&](float by) { return Rect{area.x, area.y + by, area.width, area.height}; };
  const Color edge = Color::hex(_enabled ? 0x8F84D8 : 0x5C588E).mixed(Color::hex(0xFFFFFF), _out);
  const Color light = Color::hex(_enabled ? 0x46409C : 0x2C285E).mixed(Color::hex(0xFFF6DF), _out);
  const Color dark = Color::hex(_enabled ? 0x2A2568 : 0x1F1B46).mixed(Color::hex(0xF6D9A4), _out);
  if (_out > 0) brush.blur(area, 12, 10, Color::hex(0xFFB55A, 110 * _out));
  brush.blur(raised(-4), 12, 7, Color::hex(0x070318, 120));
  brush.fill(raised(1.6f), 12, edge);
  brush.fill(area, 12, light, dark);
  if (!_picture) return;
  // The picture of a low tab leaves room for the caption.
  const float side = isFlat() ? 28 : _caption->text().empty() ? 52 : std::min(52.0f, size().height - 32);
  const Vec2 middle = isFlat() ? Vec2{22, size().height / 2} : Vec2{size().width / 2, size().height - side / 2 - 8};
  renderer.picture(_picture, {middle.x - side / 2, middle.y - side / 2, side, side}, world,
                   _enabled ? look : dimClosed(look));
}

std::unique_ptr<Node> Tab::clone() const {
  std::unique_ptr<Tab> copy(new Tab(ForClone{}));
  copyTo(*copy);
  copy->_caption = &copy->child<Label>("name");
  copy->_side = _side;
  copy->_open = _open;
  copy->_enabled = _enabled;
  // The copy of a sliding tab stands at the end of the movement at once.
  copy->_out = _open ? 1.0f : 0.0f;
  copy->_picture = _picture;
  return copy;
}

}  // namespace qel
