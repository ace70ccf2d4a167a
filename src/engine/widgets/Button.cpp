/*
 * Turns touches, keys and calls of tap() into a tapped or a refused signal, and draws a paper face
 * that sinks while it is pressed. A touch sets the wanted state, update() moves _depth towards it
 * over time, and drawing shifts the face, picture and children by that depth. Style and off state
 * together decide the colours. The places of picture and caption are computed ahead, so changes of
 * size, style or picture must run placeContent() again. Updates are asked for only while something
 * moves, except for Main buttons, whose glow never rests.
 */
#include "engine/widgets/Button.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>

#include "engine/Action.h"
#include "engine/LayoutKinds.h"
#include "engine/Stage.h"
#include "engine/widgets/DimLooks.h"

namespace qel {
namespace {

// The height of the slab that shows below the face
constexpr float kSlab = 6;
// How far the face goes down under a finger
constexpr float kPressed = 5;
// Seconds for the whole way down and for the way up again.
constexpr float kDownTime = 0.06f, kUpTime = 0.14f;
constexpr float kShakeTime = 0.18f;
constexpr float kRadius = 13;
// Side of a button that only shows a sign.
constexpr float kSign = 56;
// The side of the picture on threads of a Hung button
constexpr float kHungSide = 74;
// The height that the caption of a Hung button takes below the picture
constexpr float kHungTag = 34;
// Pixels beside the button where letting go still counts as a tap
constexpr float kNearby = 14;

// The slab shows below the face and the edge as a thin line above it. The text colour also serves
// for signs.
struct Tones {
  Color top, bottom, slab, edge, text;
};

// Off goes before style, so all styles share one set of colours when they are off.
Tones tonesOf(Button::Style style, bool off) {
  if (off)
    return {Color::hex(0x3B3868), Color::hex(0x302D5A), Color::hex(0x1A173C), Color::hex(0x5C588E),
            Color::hex(0x8F8ABB)};
  switch (style) {
    case Button::Style::Main:
      return {Color::hex(0xFFDC86), Color::hex(0xFFB136), Color::hex(0xB05C1E), Color::hex(0xFFF6D6),
              Color::hex(0x3D1A30)};
    case Button::Style::Hung:
    case Button::Style::Quiet:
      return {Color::hex(0x5A55B8), Color::hex(0x403C94), Color::hex(0x1B174C), Color::hex(0xA9A0EE),
              Color::hex(0xFFF4DE)};
    case Button::Style::Danger:
      return {Color::hex(0xFF8A6C), Color::hex(0xE64B40), Color::hex(0x84213F), Color::hex(0xFFD0B4),
              Color::hex(0xFFF8EE)};
    // Plain, Back, Close and Bare end here. Bare draws no paper, but signs and texts may still ask
    // for its colours.
    default:
      return {Color::hex(0xFFF5DE), Color::hex(0xF2D5A0), Color::hex(0x9A6A58), Color::hex(0xFFFFFF),
              Color::hex(0x3A1F46)};
  }
}

}  // namespace

// The caption must exist before setStyle() and setSize(), which colour and place it. The huge
// limit lets the width follow the text alone.
Button::Button(std::string_view caption, Style style) {
  _caption = &makePart<Label>(caption);
  _caption->setName("name");
  _caption->setAlign(Align::Center);
  setStyle(style);
  setSize(naturalSize(1e6f));
}

Button::Style Button::styleNamed(std::string_view look) {
  const LayoutWords words(look);
  // The order decides when a look has several of these words: "danger close" is Danger.
  for (const auto& [name, style] : {std::pair{"main", Style::Main},
                                    {"quiet", Style::Quiet},
                                    {"danger", Style::Danger},
                                    {"back", Style::Back},
                                    {"close", Style::Close},
                                    {"hung", Style::Hung},
                                    {"bare", Style::Bare}})
    if (words.has(name)) return style;
  return Style::Plain;
}

void Button::setStyle(Style style) {
  _style = style;
  // A change of style drops a key given by setKey(), so call setKey() after it.
  _key.reset();
  if (style == Style::Main) _key = Key::Enter;
  if (style == Style::Back || style == Style::Close) {
    _key = Key::Back;
    // The sign takes the colour of an enabled button. draw() dims it when the button is off, so it
    // need not be made again.
    _picture = Skin::sign(style == Style::Back ? "back" : "close", 32, tonesOf(style, false).text);
  }
  needUpdates(style == Style::Main);
  updateColors();
  placeContent();
}

// Only Main and Plain have a paper bright enough for dark text. Danger counts as night, since its
// own text is light.
Surface Button::surface() const {
  return !isOff() && (_style == Style::Main || _style == Style::Plain) ? Surface::Lit : Surface::Night;
}

void Button::updateColors() {
  // Sent on every call, also when the surface stayed the same, and before the caption gets its new
  // style.
  _surfaceChanged();
  // A copy has no caption until clone() has found it.
  if (!_caption) return;
  TextStyle style = _caption->style();
  if (_style == Style::Hung) {
    // Hung replaces the whole style, because its caption stands on a paper of its own. The other
    // styles change only font and colour, and Bare leaves the caption as it is.
    style = Skin::text("18");
    if (isOff()) style.color = Color::hex(0x8F8ABB);
  } else if (_style != Style::Bare) {
    style.font = Font::Title;
    style.color = tonesOf(_style, isOff()).text;
  }
  _caption->setStyle(style);
}

void Button::setPicture(Picture picture) {
  _picture = std::move(picture);
  placeContent();
  layoutChanged();
}

void Button::setSign(std::string_view name) {
  // Bare has no paper below the sign, so it uses the gold of texts.
  setPicture(Skin::sign(name, 32, _style == Style::Bare ? Skin::text("gold").color : tonesOf(_style, false).text));
}

Node& Button::setGray(bool gray) {
  Node::setGray(gray);
  updateColors();
  return *this;
}

void Button::setEnabled(bool enabled) {
  // Setting the same state again must not signal surfaceChanged().
  if (enabled == _enabled) return;
  _enabled = enabled;
  updateColors();
}

// --- touch

bool Button::isNear(Vec2 at) const {
  // The point comes in coordinates of the screen and is compared in those of the button.
  const Vec2 point = fromWorld(at);
  return hits(point) || Rect{0, 0, size().width, size().height}.grown(kNearby).contains(point);
}

// Follows one finger from its beginning to its end; other fingers are swallowed without effect.
// The face goes up when the finger slides away and down again when it comes back.
bool Button::onTouch(const Touch& touch) {
  if (touch.phase == Touch::Phase::Began) {
    // A second finger changes nothing.
    if (_finger) return true;
    _finger = touch.id;
    // A cancellation left from an earlier touch would otherwise swallow this tap.
    if (isTapCanceled()) setTapCanceled(false);
  }
  if (_finger != touch.id) return true;
  const bool on = touch.phase != Touch::Phase::Canceled && isNear(touch.at);
  const bool over = touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Canceled;
  // Freed before any listener runs, so a new touch can begin from then on.
  if (over) _finger.reset();
  setDown(on && !over && _enabled);
  // A listener that was told of a touch's beginning hears its end, also when the button was disabled meanwhile.
  if (_enabled || over) touched()(*this, touch);
  // Checked after touched() was signalled, so a listener there can still keep the tap from
  // happening.
  if (touch.phase == Touch::Phase::Ended && on && !silenced() && !isTapCanceled()) {
    if (_enabled) {
      tapped()();
    } else {
      _shakeTime = 0;
      needUpdates(true);
      _refused();
    }
  }
  return true;
}

// For keys and code. A disabled button shakes and signals refused() here just as it does under a
// finger.
void Button::tap() {
  if (_enabled) return Node::tap();
  _shakeTime = 0;
  needUpdates(true);
  _refused();
}

bool Button::onHover(bool over) {
  _hovered = over;
  return true;
}

bool Button::isPressedBy(Key key) const {
  // A button without a key hears none, not even Enter on a Main button.
  return _enabled && (key == _key || (key == Key::Enter && _key && (_style == Style::Main || _key == Key::Space)));
}

bool Button::onKey(Key key) {
  // A disabled button is pressed by no key, so the key is passed on and the button does not shake.
  if (!isPressedBy(key)) return false;
  tap();
  return true;
}

// --- movement

void Button::setDown(bool down) {
  // Moves of a finger call this again and again; without the check each would start the movement
  // anew.
  if (down == _down) return;
  _down = down;
  // Starts from the present depth, so a release halfway down does not make the face jump.
  _depthFrom = _depth;
  _pressTime = 0;
  needUpdates(true);
}

void Button::update(float seconds) {
  const float length = _down ? kDownTime : kUpTime;
  _pressTime = std::min(_pressTime + seconds, length);
  const float share = _pressTime / length;
  // outBack goes past its goal for a moment, so _depth falls slightly below 0 and the face springs
  // above its resting place before it settles.
  _depth = _depthFrom + ((_down ? 1.0f : 0.0f) - _depthFrom) * (_down ? Ease::outQuad(share) : Ease::outBack(share));
  if (_shakeTime >= 0) _shakeTime += seconds;
  if (_shakeTime > kShakeTime) _shakeTime = -1;
  // 3.2 seconds are one full wave of the cosine in draw(), so the glow does not jump when the time
  // wraps.
  _glowTime = std::fmod(_glowTime + seconds, 3.2f);
  // Stops only when both the press and the shake are over. setDown() and a refused tap switch the
  // updates on again.
  if (_style != Style::Main && share >= 1 && _shakeTime < 0) needUpdates(false);
}

// --- place

Size Button::pictureSize() const {
  if (!_picture) return {};
  // Pictures shrink but never grow: a button 60 high leaves 42, so a picture of 64 by 64 becomes
  // 42 by 42 and one of 32 stays.
  const float height = std::min(_picture.size.height, std::max(24.0f, size().height - kSlab - 12));
  return {_picture.size.width * height / std::max(1.0f, _picture.size.height), height};
}

// Takes the caption's fit away to measure the text in full, so placeContent() has to set it again
// afterwards. A text 100.4 wide gives 101 + 48 = 149, a short one the least width of 132. The
// limit is applied last and may go below that.
Size Button::naturalSize(float limit) {
  if (!_caption) return size();
  const bool plain = _caption->text().empty();
  if (_style == Style::Bare && plain) return _picture ? _picture.size : Size{};
  if (_style == Style::Hung) {
    _caption->setFit({});
    return {std::min(limit, std::max(100.0f, std::ceil(_caption->textSize().width) + 20)),
            kHungSide + (plain ? 0 : kHungTag)};
  }
  if (plain) return {kSign, kSign + kSlab};
  _caption->setFit({});
  // The picture counts with at most 40 pixels, plus the gap of 8 to the text.
  const float text = _caption->textSize().width + (_picture ? std::min(40.0f, _picture.size.width) + 8 : 0);
  return {std::min(limit, std::max(132.0f, std::ceil(text) + 48)), 54 + kSlab};
}

Node& Button::setSize(Size size) {
  Node::setSize(size);
  placeContent();
  return *this;
}

void Button::laidOut() { placeContent(); }

void Button::placeContent() {
  if (!_caption) return;
  if (_style == Style::Hung) {
    // The card takes the upper 74 pixels. The picture stands 6 above the card's lower edge, which
    // leaves 16 over it for the pins.
    const float side = 52, low = size().height - kHungSide;
    _caption->setFit({std::max(8.0f, size().width - 14), 26});
    _caption->setPosition({size().width / 2, 13});
    _pictureArea = {(size().width - side) / 2, low + 6, side, side};
    return;
  }
  const float slab = _style == Style::Bare ? 0 : kSlab;
  // The middle of the face, not of the button: with a height of 60 it is 6 + 27 = 33.
  const float middle = slab + (size().height - slab) / 2;
  const Size picture = pictureSize();
  const bool alone = _caption->text().empty();
  const float room = size().width - 24 - (picture.width > 0 ? picture.width + 8 : 0);
  _caption->setFit({std::max(8.0f, room), std::max(8.0f, size().height - slab - 6)});
  const float text = alone ? 0 : std::min(room, _caption->textSize().width);
  const float gap = alone || picture.width <= 0 ? 0 : 8;
  // Picture, gap and text are centred as one group. In a width of 200, a picture of 32 and a text
  // of 80 start at 40, and the caption's middle is at 120.
  const float left = (size().width - picture.width - gap - text) / 2;
  _pictureArea = {left, middle - picture.height / 2, picture.width, picture.height};
  _caption->setPosition({left + picture.width + gap + text / 2, middle});
}

// --- looks

void Button::drawTree(Renderer& renderer, const Transform& world, const Look& look) {
  // Three full swings of 4 pixels to each side, which begin and end at 0.
  const float shake = _shakeTime < 0 ? 0 : 4 * std::sin(_shakeTime / kShakeTime * 3 * 2 * std::numbers::pi_v<float>);
  const Transform shaken = shake == 0 ? world : world * Transform{1, 0, 0, 1, shake, 0};
  Look own = look;
  // The paper of a gray button is dark blue already. A grey look would take away the blue.
  if (gray()) own.gray = 0;
  // draw() gets the transform without the sinking, because the slab stays in place. It lowers the
  // face and the picture itself.
  draw(renderer, shaken, own);
  // Children go down together with the face.
  const Transform face = shaken * Transform{1, 0, 0, 1, 0, -kPressed * _depth};
  const bool onNight = isOff() && _style != Style::Hung && _style != Style::Bare;
  // The caption already has the colours for the off state from updateColors(), so only the other
  // children are dimmed.
  for (const auto& child : children())
    child->drawInParent(renderer, face, child.get() == _caption ? own : onNight ? dimDisabledContent(look) : look);
}

void Button::draw(Renderer& renderer, const Transform& world, const Look& look) {
  const float down = kPressed * _depth;
  if (_style == Style::Hung) {
    drawHung(renderer, world, look);
  } else if (_style != Style::Bare) {
    const Tones tones = tonesOf(_style, isOff());
    PaperBrush brush(renderer, world, look, Skin::cutOf(name(), size().width));
    const Size face{size().width, size().height - kSlab};
    if (_style == Style::Main && !isOff()) {
      // Swings between 0.8 and 1, so the alpha of the glow goes from 84 to 105.
      const float glow = 0.9f + 0.1f * std::cos(_glowTime / 1.6f * std::numbers::pi_v<float>);
      brush.blur({-3, -1, face.width + 6, face.height + 8}, kRadius, 12, Color::hex(0xFF9F3A, 105 * glow));
    }
    if (!isOff()) brush.blur({0, -4, face.width, face.height}, kRadius, 7, Color::hex(0x070318, 128));
    // Slab, edge and face overlap and must be drawn in this order. The face starts at 6 and goes
    // down to 1, so a strip of the slab stays visible even when pressed.
    brush.fill({0, 0, face.width, face.height}, kRadius, tones.slab);
    brush.fill({0, kSlab - down + 1.8f, face.width, face.height}, kRadius, tones.edge);
    const float light = _hovered && !isOff() ? 0.16f : 0;
    brush.fill({0, kSlab - down, face.width, face.height}, kRadius, tones.top.mixed(Color::hex(0xFFFFFF), light),
               tones.bottom.mixed(Color::hex(0xFFFFFF), light));
    if (!isOff() && _style != Style::Quiet)
      brush.line({5, kSlab - down + 5, face.width - 10, face.height - 10}, kRadius - 5, 1.5f, tones.slab.withAlpha(71));
  }
  if (_picture) {
    const Rect area{_pictureArea.x, _pictureArea.y - down, _pictureArea.width, _pictureArea.height};
    // A disabled Hung button keeps its picture's colours and is only dimmed, unlike the other
    // styles.
    const bool closed = !_enabled && _style == Style::Hung;
    renderer.picture(_picture, area, world, closed ? dimClosed(look) : isOff() ? dimDisabled(look) : look);
  }
}

float Button::threadLength() const {
  // Long enough to leave the screen when no button hangs above.
  float length = 900;
  const Rect own = bounds();
  if (!parent()) return length;
  for (const auto& other : parent()->children()) {
    const auto* above = dynamic_cast<const Button*>(other.get());
    if (!above || above == this || above->_style != Style::Hung || !above->visible() || above->opacity() <= 0) continue;
    const Rect area = above->bounds();
    // The other button must lie above this one's middle and reach over it sideways. The shortest
    // distance wins; the 8 added are those by which the threads start below the card's upper edge.
    if (area.y >= own.center().y && std::abs(area.center().x - own.center().x) < area.width / 2)
      length = std::min(length, area.y - own.top() + 8);
  }
  return length;
}

void Button::drawHung(Renderer& renderer, const Transform& world, const Look& look) {
  const float side = kHungSide, down = kPressed * _depth;
  const Rect card{(size().width - side) / 2, size().height - side - down, side, side};
  // Made from the name, so the same button gets the same cut each time it is drawn.
  const std::uint32_t cut = static_cast<std::uint32_t>(std::hash<std::string>{}(name()));
  // Threads come before the card, pins after it, at the same two places, so the pins seem to hold
  // the threads.
  drawThreads(renderer, world, look, card.x + 17, card.right() - 17, card.top() - 8, threadLength());
  PaperBrush brush(renderer, world, look, cut);
  const auto raised = [](Rect area, float by) { return Rect{area.x, area.y + by, area.width, area.height}; };
  brush.blur(raised(card, -4), 10, 8, Color::hex(0x070318, 130));
  brush.fill(raised(card, 1.5f), 10, _enabled ? Color::hex(0xA9A0EE) : Color::hex(0x5C588E));
  if (_enabled)
    brush.fill(card, 10, _hovered ? Color::hex(0x6560C6) : Color::hex(0x4F4AAE),
               _hovered ? Color::hex(0x433E9C) : Color::hex(0x332E86));
  else
    brush.fill(card, 10, Color::hex(0x2C285E), Color::hex(0x221E4C));
  for (const float x : {card.x + 17, card.right() - 17}) drawPin(renderer, world, look, {x, card.top() - 8}, 3);
  if (_caption->text().empty()) return;
  const float width = std::min(size().width, _caption->textSize().width + 20);
  // The tag sinks by the same amount as the caption, which drawTree() moves as a child.
  const Rect tag{(size().width - width) / 2, -down, width, 27};
  brush.blur(raised(tag, -3), 7, 5, Color::hex(0x070318, 110));
  brush.fill(raised(tag, 1.2f), 7, Color::hex(0x8F84D8));
  brush.fill(tag, 7, Color::hex(0x2D2870), Color::hex(0x201B54));
}

std::unique_ptr<Node> Button::clone() const {
  std::unique_ptr<Button> copy(new Button(ForClone{}));
  copyTo(*copy);
  // The copied children stand in the same order, so the caption is found by its position. This
  // needs copyTo() to have run, and works whatever the caption is named.
  const auto caption = std::ranges::find(children(), _caption, [](const auto& child) { return child.get(); });
  copy->_caption = static_cast<Label*>(copy->children()[static_cast<std::size_t>(caption - children().begin())].get());
  copy->_style = _style;
  // Fields are set directly, since setStyle() would reset the key. Finger, press and shake are not
  // taken over: the copy begins at rest.
  copy->_enabled = _enabled;
  copy->_key = _key;
  copy->_picture = _picture;
  copy->_pictureArea = _pictureArea;
  copy->needUpdates(_style == Style::Main);
  return copy;
}

}  // namespace qel
