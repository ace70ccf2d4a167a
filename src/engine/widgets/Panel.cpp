/*
 * Paints a container as cut paper. setLook() turns the words of a look into one sheet and several
 * flags, which the drawing methods read. draw() works from back to front, because later layers
 * cover earlier ones: threads, the tilted alert sheet, the panel's own sheet with its shadow, then
 * pins. drawTree() can wrap all of this in a clip.
 */
#include "engine/widgets/Panel.h"

#include <cmath>
#include <functional>
#include <numbers>

#include "engine/DrawList.h"
#include "engine/LayoutKinds.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"

namespace qel {
namespace {

/// Turns the sheet behind a panel around its middle, as if it had been laid there by hand.
Transform turned(const Transform& world, Size size, float degrees) {
  const float angle = degrees * std::numbers::pi_v<float> / 180, c = std::cos(angle), s = std::sin(angle);
  const float x = size.width / 2, y = size.height / 2;
  // The last two numbers move the turned middle back to {x, y}, so the sheet turns in place rather
  // than around its corner.
  return world * Transform{c, s, -s, c, x - c * x + s * y, y - s * x - c * y};
}

// A negative `by` shrinks the area, and a negative `up` lowers it: 100 by 50 with 5 and -6 gives
// {-5, -11, 110, 60}.
Rect grown(Size size, float by, float up = 0) { return {-by, -by + up, size.width + 2 * by, size.height + 2 * by}; }

// The measures and colours of one kind of sheet, as drawPaper() uses them: `light` for the rim,
// `top` and `bottom` for the face.
struct Paper {
  float radius;
  // How broad the strip of light along the paper's upper edge is.
  float rim;
  Color light, top, bottom;
};
constexpr Paper kNight{14, 1.6f, Color::hex(0xA99AE0), Color::hex(0x332D7C), Color::hex(0x1D194C)};
constexpr Paper kLit{14, 1.6f, Color::hex(0xFFFFFF), Color::hex(0xFFF6DF), Color::hex(0xF6D9A4)};
constexpr Paper kPlum{14, 1.6f, Color::hex(0xA6609E), Color::hex(0x4B2369), Color::hex(0x36144A)};
// The negative rim shifts the light strip to the lower edge, so the slot looks pressed in.
constexpr Paper kSlot{10, -1.2f, Color::hex(0x7D72C0, 50), Color::hex(0x120E38, 190), Color::hex(0x120E38, 190)};
// The slot on lit paper is not transparent, because a shade on warm paper would be a dirty grey.
constexpr Paper kSlotOnLit{10, 1.2f, Color::hex(0xA99AE0), Color::hex(0x332D7C), Color::hex(0x1D194C)};
constexpr Paper kTag{9, 1.4f, Color::hex(0xFFB98A), Color::hex(0xA63A66), Color::hex(0x7C2458)};
constexpr Paper kRibbon{6, 1.6f, Color::hex(0xFFC0A8), Color::hex(0xF0655A), Color::hex(0xC23A58)};
// Sheets of which only the edges show behind another one
constexpr Paper kBehindNight{14, 1.3f, Color::hex(0xA6609E), Color::hex(0x4B2369), Color::hex(0x4B2369)};
constexpr Paper kBehindAlert{14, 1.6f, Color::hex(0xFFB98A), Color::hex(0xA63A66), Color::hex(0x5A1F52)};

/// Draws a sheet of paper, `larger` pixels larger on every side than `size`.
void drawPaper(PaperBrush& brush, const Paper& paper, Size size, float larger = 0) {
  // The light sheet goes first, raised by the rim. The face then covers it except for the strip
  // that sticks out.
  brush.fill(grown(size, larger, paper.rim), paper.radius, paper.light);
  brush.fill(grown(size, larger), paper.radius, paper.top, paper.bottom);
}

void drawTail(Renderer& renderer, const Transform& world, const Look& look, Size size, bool right) {
  // The tail lies behind the ribbon, a little lower, with a notch at its end.
  const float length = 50, x = right ? size.width - 36 : 36, way = right ? 1.0f : -1.0f;
  const float low = -12, high = size.height - 14;
  const auto layer = [&](float up, Color color) {
    // On a ribbon 200 wide, the right tail starts at 164, hidden under the ribbon, and ends at
    // 250, which is 50 beyond the edge. Its notch reaches back to 232. The left tail mirrors this.
    const Vertex corners[] = {{{x, low + up}, {}, color},
                              {{x, high + up}, {}, color},
                              {{x + way * (length + 36), high + up}, {}, color},
                              {{x + way * (length + 18), (low + high) / 2 + up}, {}, color},
                              {{x + way * (length + 36), low + up}, {}, color}};
    // The notch makes the shape concave, so all three triangles meet at its corner, number 3.
    constexpr std::uint16_t indexes[] = {0, 1, 3, 1, 2, 3, 0, 3, 4};
    renderer.mesh(nullptr, corners, indexes, world, look);
  };
  // Shadow, light rim and face are the same shape at different heights, and the face must come
  // last.
  layer(-3, Color::hex(0x0D0626, 90));
  layer(1.4f, Color::hex(0xD0607A));
  layer(0, Color::hex(0x8C2850));
}

}  // namespace

void Panel::setLook(std::string_view look) {
  _look = look;
  const LayoutWords words(look);
  // The first match in this order wins, so "lit plum" is lit. A look that names no sheet, such as
  // "alert" alone, becomes a night sheet; only an empty look has no paper.
  _sheet = words.has("lit")      ? Sheet::Lit
           : words.has("plum")   ? Sheet::Plum
           : words.has("slot")   ? Sheet::Slot
           : words.has("tag")    ? Sheet::Tag
           : words.has("ribbon") ? Sheet::Ribbon
           : words.has("line")   ? Sheet::Line
           : !look.empty()       ? Sheet::Night
                                 : Sheet::None;
  _alert = words.has("alert");
  _hung = words.has("hung");
  // Hanging implies pins, because the threads need something to end at.
  _pinned = _hung || words.has("pinned");
  _flat = words.has("flat");
}

bool Panel::liesOnLit() const {
  // Panels without paper are skipped, since what lies behind them shows through. The first one
  // with paper decides, even if a lit one lies further out.
  for (const Node* above = parent(); above; above = above->parent())
    if (const auto* sheet = dynamic_cast<const Panel*>(above); sheet && sheet->_sheet != Sheet::None)
      return sheet->_sheet == Sheet::Lit;
  return false;
}

void Panel::draw(Renderer& renderer, const Transform& world, const Look& look) {
  if (_sheet == Sheet::None || size().width <= 0 || size().height <= 0) return;
  const std::uint32_t cut = Skin::cutOf(name(), size().width);
  // How far the threads and pins of a hung panel lie from its sides
  const float side = size().width * 0.22f;
  // The threads end at the same points where the pins are drawn below, so `side` and the 20 must
  // match there.
  if (_hung) drawThreads(renderer, world, look, side, size().width - side, size().height - 20);
  if (_alert) {
    // The alert sheet is 5 larger on every side and tilted, so its edges show around the panel.
    // Its own number for the cut sets it apart from the sheet in front.
    const Transform behind = turned(world, size(), 2.2f);
    PaperBrush brush(renderer, behind, look, cut + 1);
    brush.blur(grown(size(), 5, -6), 14, 12, Color::hex(0x070318, 140));
    drawPaper(brush, kBehindAlert, size(), 5);
  }
  drawSheet(renderer, world, look, cut);
  if (!_pinned) return;
  // On a panel 300 wide, the pins sit at 66 and 234 when it hangs, otherwise at 17 and 283.
  const float x = _hung ? side : 17, y = size().height - (_hung ? 20 : 15);
  for (const float pin : {x, size().width - x}) drawPin(renderer, world, look, {pin, y});
}

// Within each case the shadow or glow comes before the paper that covers its middle. A flat look
// drops these for lit and plum sheets; a night sheet keeps its shadow but loses the second sheet
// and the inner line.
void Panel::drawSheet(Renderer& renderer, const Transform& world, const Look& look, std::uint32_t cut) {
  PaperBrush brush(renderer, world, look, cut);
  switch (_sheet) {
    case Sheet::None:
      break;
    case Sheet::Night:
      brush.blur(grown(size(), 0, -7), 14, 12, Color::hex(0x070318, 153));
      if (!_flat) {
        // A brush is bound to its transform, so the tilted sheet behind needs one of its own.
        const Transform behind = turned(world, size(), -0.7f);
        PaperBrush plum(renderer, behind, look, cut + 2);
        drawPaper(plum, kBehindNight, size(), 3);
      }
      drawPaper(brush, kNight, size());
      if (!_flat) brush.line(grown(size(), -7), 9, 1.5f, Color::hex(0xB9A8F0, 41));
      break;
    case Sheet::Lit:
      if (!_flat) {
        // The warm glow lies under the dark shadow, which is lower and narrower.
        brush.blur(grown(size(), 2), 14, 12, Color::hex(0xFFB55A, 153));
        brush.blur(grown(size(), 0, -5), 14, 7, Color::hex(0x070318, 102));
      }
      drawPaper(brush, kLit, size());
      if (_hung || _alert) brush.line(grown(size(), -10), 9, 1.5f, Color::hex(0xB98A5A, 110));
      break;
    case Sheet::Plum:
      if (!_flat) brush.blur(grown(size(), 0, -5), 14, 9, Color::hex(0x070318, 128));
      drawPaper(brush, kPlum, size());
      break;
    case Sheet::Slot:
      // Asked at every drawing, so the slot follows when a panel around it changes its look or the
      // slot is moved elsewhere.
      drawPaper(brush, liesOnLit() ? kSlotOnLit : kSlot, size());
      break;
    case Sheet::Tag:
      brush.blur(grown(size(), 0, -3), 9, 5, Color::hex(0x070318, 110));
      drawPaper(brush, kTag, size());
      break;
    case Sheet::Line:
      // The line fills the whole node without rounding, so the node's size sets its thickness.
      brush.fill(grown(size(), 0), 0, Color::hex(0xB9A8F0, 70));
      break;
    case Sheet::Ribbon:
      // Both tails must come before the ribbon, which hides their inner ends.
      drawTail(renderer, world, look, size(), false);
      drawTail(renderer, world, look, size(), true);
      brush.blur(grown(size(), 0, -5), 6, 8, Color::hex(0x070318, 120));
      drawPaper(brush, kRibbon, size());
      break;
  }
}

void Panel::drawTree(Renderer& renderer, const Transform& world, const Look& look) {
  if (!_clips) return Node::drawTree(renderer, world, look);
  // The clip also surrounds the panel's own drawing, so shadows, threads and tails beyond its box
  // are cut off too. Every push needs its pop.
  renderer.pushClip({0, 0, size().width, size().height}, world);
  Node::drawTree(renderer, world, look);
  renderer.popClip();
}

std::unique_ptr<Node> Panel::clone() const {
  // The constructor reads the look again and so restores the sheet and its flags; clipping isn't
  // part of the look and is copied by hand.
  auto copy = std::make_unique<Panel>(_look);
  copy->_clips = _clips;
  copyTo(*copy);
  return copy;
}

}  // namespace qel
