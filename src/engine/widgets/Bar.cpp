/*
 * Draws a share as one rounded track with a filling, or as a row of separate papers once the
 * number of steps is above 0. The setters only store values; draw() works out the whole geometry
 * from them and the node's size at every call. The track is made of two static parts, slot first
 * and filling on top, which need no Bar.
 */
#include "engine/widgets/Bar.h"

#include <algorithm>
#include <cmath>

#include "engine/LayoutKinds.h"
#include "engine/Skin.h"
#include "engine/Stage.h"

namespace qel {

Bar::Bar(Kind kind) : _kind(kind) { setSize({172, 14}); }

// The first match in this order wins, so a look with both "health" and "foe" is Health. A look
// with none of the words is Gold.
Bar::Kind Bar::kindNamed(std::string_view look) {
  const LayoutWords words(look);
  return words.has("health")  ? Kind::Health
         : words.has("foe")   ? Kind::Foe
         : words.has("flair") ? Kind::Rage
                              : Kind::Gold;
}

Bar::Tones Bar::tonesOf(Kind kind) {
  switch (kind) {
    case Kind::Health:
      return {Color::hex(0x8FE59A), Color::hex(0x55B368)};
    case Kind::Foe:
      return {Color::hex(0xFF9278), Color::hex(0xDE5440)};
    case Kind::Rage:
      return {Color::hex(0xF2ADFF), Color::hex(0xC56BE0)};
    case Kind::Gold:
      break;
  }
  return {Color::hex(0xFFD67C), Color::hex(0xF0A93A)};
}

// The rim is a shape one pixel larger on each side, so it has to be drawn before the dark slot
// that covers its middle.
void Bar::drawSlot(PaperBrush& brush, const Rect& area) {
  const float radius = std::min(area.width, area.height) / 2;
  brush.fill({area.x - 1, area.y - 1, area.width + 2, area.height + 2}, radius + 1, Color::hex(0x7D72C0, 200));
  brush.fill(area, radius, Color::hex(0x0D0930));
}

void Bar::drawFilling(PaperBrush& brush, const Rect& area, Tones tones) {
  const float radius = std::min(area.width, area.height) / 2;
  // At 0 percent the width is 0, and nothing may be drawn then.
  if (area.width <= 0.5f || radius <= 0) return;
  brush.fill(area, radius, tones.top, tones.bottom);
  // The shine runs only between the round ends. With a height of 10 the radius is 5, so it needs a
  // filling wider than 12.
  if (area.width > 2 * radius + 2)
    brush.fill({area.x + radius, area.top() - 3.2f, area.width - 2 * radius, 1.8f}, 0.9f, Color::hex(0xFFFFFF, 128));
}

void Bar::setPercent(float percent) { _percent = std::clamp(percent, 0.0f, 100.0f); }

void Bar::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look);
  const Size whole = size();
  if (_steps > 0) {
    // The gaps lie only between the steps: 172 pixels with 4 steps give (172 - 12) / 4 = 40 each.
    const float gap = 4, width = (whole.width - gap * static_cast<float>(_steps - 1)) / static_cast<float>(_steps);
    // The small addend keeps a product just below a whole number from losing a step. A step begun
    // is not lit: 50 percent of 5 steps is 2.5, so 2 are full.
    const int full = static_cast<int>(_percent / 100 * static_cast<float>(_steps) + 0.001f);
    for (int i = 0; i < _steps; ++i) {
      const Rect area{static_cast<float>(i) * (width + gap), 0, width, whole.height};
      brush.fill({area.x - 1, area.y - 1, area.width + 2, area.height + 2}, 5,
                 Color::hex(0x7D72C0, i < full ? 0 : 200));
      brush.fill(area, 4, Color::hex(0x0D0930));
      if (i >= full) continue;
      const Tones tones = tonesOf(_kind);
      // Lies 1.2 higher than the coloured paper drawn over it, so only a light upper edge stays
      // visible.
      brush.fill({area.x, area.y + 1.2f, area.width, area.height}, 4, Color::hex(0xFFF4DE));
      brush.fill(area, 4, tones.top, tones.bottom);
    }
    return;
  }
  drawSlot(brush, {0, 0, whole.width, whole.height});
  const float inside = whole.width - 4, filled = inside * _percent / 100;
  // A filling that is shorter than its round ends would look like a dot that does not shrink, so it becomes thinner.
  const float height = std::min(whole.height - 4, std::max(filled, 0.0f));
  // At 1 percent of a bar of 172 by 14 the filling is 1.68 wide and high, and starts at y = 6.16
  // to stay centred.
  drawFilling(brush, {2, 2 + (whole.height - 4 - height) / 2, filled, height}, tonesOf(_kind));
}

std::unique_ptr<Node> Bar::clone() const {
  auto copy = std::make_unique<Bar>(_kind);
  copy->_steps = _steps;
  copy->_percent = _percent;
  copyTo(*copy);
  return copy;
}

}  // namespace qel
