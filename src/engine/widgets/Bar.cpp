#include "engine/widgets/Bar.h"

#include <algorithm>
#include <cmath>

#include "engine/LayoutKinds.h"
#include "engine/Skin.h"
#include "engine/Stage.h"

namespace qel {
namespace {

constexpr float kKnob = 30;

struct Tones {
  Color top, bottom;
};

Tones tonesOf(Bar::Kind kind) {
  switch (kind) {
    case Bar::Kind::Health:
      return {Color::hex(0x8FE59A), Color::hex(0x55B368)};
    case Bar::Kind::Foe:
      return {Color::hex(0xFF9278), Color::hex(0xDE5440)};
    case Bar::Kind::Flair:
      return {Color::hex(0xF2ADFF), Color::hex(0xC56BE0)};
    case Bar::Kind::Gold:
      break;
  }
  return {Color::hex(0xFFD67C), Color::hex(0xF0A93A)};
}

void drawSlot(PaperBrush& brush, const Rect& area) {
  const float radius = std::min(area.width, area.height) / 2;
  brush.fill({area.x - 1, area.y - 1, area.width + 2, area.height + 2}, radius + 1, Color::hex(0x7D72C0, 200));
  brush.fill(area, radius, Color::hex(0x0D0930));
}

void drawFilling(PaperBrush& brush, const Rect& area, Tones tones) {
  const float radius = std::min(area.width, area.height) / 2;
  if (area.width <= 0.5f || radius <= 0) return;
  brush.fill(area, radius, tones.top, tones.bottom);
  if (area.width > 2 * radius + 2)
    brush.fill({area.x + radius, area.top() - 3.2f, area.width - 2 * radius, 1.8f}, 0.9f, Color::hex(0xFFFFFF, 128));
}

}  // namespace

Bar::Bar(Kind kind) : _kind(kind) { setSize({172, 14}); }

Bar::Kind Bar::kindNamed(std::string_view look) {
  const LayoutWords words(look);
  return words.has("health")  ? Kind::Health
         : words.has("foe")   ? Kind::Foe
         : words.has("flair") ? Kind::Flair
                              : Kind::Gold;
}

void Bar::setPercent(float percent) { _percent = std::clamp(percent, 0.0f, 100.0f); }

void Bar::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look);
  const Size whole = size();
  if (_steps > 0) {
    const float gap = 4, width = (whole.width - gap * static_cast<float>(_steps - 1)) / static_cast<float>(_steps);
    const int full = static_cast<int>(_percent / 100 * static_cast<float>(_steps) + 0.001f);
    for (int i = 0; i < _steps; ++i) {
      const Rect area{static_cast<float>(i) * (width + gap), 0, width, whole.height};
      brush.fill({area.x - 1, area.y - 1, area.width + 2, area.height + 2}, 5,
                 Color::hex(0x7D72C0, i < full ? 0 : 200));
      brush.fill(area, 4, Color::hex(0x0D0930));
      if (i >= full) continue;
      const Tones tones = tonesOf(_kind);
      brush.fill({area.x, area.y + 1.2f, area.width, area.height}, 4, Color::hex(0xFFF4DE));
      brush.fill(area, 4, tones.top, tones.bottom);
    }
    return;
  }
  drawSlot(brush, {0, 0, whole.width, whole.height});
  const float inside = whole.width - 4, filled = inside * _percent / 100;
  // Less than its round ends would look like a dot that does not shrink; it becomes thinner instead.
  const float height = std::min(whole.height - 4, std::max(filled, 0.0f));
  drawFilling(brush, {2, 2 + (whole.height - 4 - height) / 2, filled, height}, tonesOf(_kind));
}

std::unique_ptr<Node> Bar::clone() const {
  auto copy = std::make_unique<Bar>(_kind);
  copy->_steps = _steps;
  copy->_percent = _percent;
  copyTo(*copy);
  return copy;
}

// --- slider

Slider::Slider() { setSize({240, 34}); }

void Slider::setPercent(float percent) { _percent = std::clamp(percent, 0.0f, 100.0f); }

void Slider::moveTo(float percent) {
  percent = std::clamp(percent, 0.0f, 100.0f);
  if (_steps > 0) percent = std::round(percent / 100 * static_cast<float>(_steps)) * 100 / static_cast<float>(_steps);
  if (percent == _percent) return;
  _percent = percent;
  _moved(percent);
}

bool Slider::hits(Vec2 point) const { return Rect{-8, -8, size().width + 16, size().height + 16}.contains(point); }

bool Slider::onTouch(const Touch& touch) {
  if (!_enabled) return true;
  Node::onTouch(touch);
  if (touch.phase == Touch::Phase::Canceled) {
    _held = false;
    return true;
  }
  _held = touch.phase != Touch::Phase::Ended;
  // A list around it must not take the finger away.
  if (touch.phase == Touch::Phase::Moved && stage() && std::abs(touch.at.x - touch.start.x) > 4)
    stage()->claim(touch.id, *this);
  moveTo((fromWorld(touch.at).x - kKnob / 2) / std::max(1.0f, size().width - kKnob) * 100);
  if (!_held && !silenced()) _released();
  return true;
}

bool Slider::onWheel(Vec2 steps) {
  if (!_enabled) return false;
  moveTo(_percent + (steps.y + steps.x) * (_steps > 0 ? 100 / static_cast<float>(_steps) : 5));
  _released();
  return true;
}

void Slider::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look);
  const float middle = size().height / 2, travel = size().width - kKnob, x = travel * _percent / 100;
  const Rect track{4, middle - 6, size().width - 8, 12};
  drawSlot(brush, track);
  const Tones tones = _enabled ? tonesOf(Bar::Kind::Gold) : Tones{Color::hex(0x5C588E), Color::hex(0x3B3868)};
  drawFilling(brush, {track.x + 2, track.y + 2, x + kKnob / 2 - 6, track.height - 4}, tones);
  const Rect knob{x, middle - kKnob / 2 + (_held ? -1.0f : 1.0f), kKnob, kKnob};
  brush.blur({knob.x, knob.y - 4, kKnob, kKnob}, kKnob / 2, 6, Color::hex(0x070318, 140));
  brush.fill({knob.x, knob.y - 3, kKnob, kKnob}, kKnob / 2, _enabled ? Color::hex(0x9A6A58) : Color::hex(0x1A173C));
  brush.fill({knob.x, knob.y + 1.4f, kKnob, kKnob}, kKnob / 2, _enabled ? Color::hex(0xFFFFFF) : Color::hex(0x5C588E));
  brush.fill(knob, kKnob / 2, _enabled ? Color::hex(0xFFF5DE) : Color::hex(0x3B3868),
             _enabled ? Color::hex(0xF2D5A0) : Color::hex(0x302D5A));
  brush.fill({knob.x + 11, knob.y + 11, 8, 8}, 4, tones.bottom);
}

std::unique_ptr<Node> Slider::clone() const {
  auto copy = std::make_unique<Slider>();
  copy->_percent = _percent;
  copy->_steps = _steps;
  copy->_enabled = _enabled;
  copyTo(*copy);
  return copy;
}

}  // namespace qel
