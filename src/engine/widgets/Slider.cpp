/*
 * Turns touches and wheel steps into a percentage and paints the track and knob from it. Input
 * goes through moveTo(), which limits, snaps and signals, while setPercent() only limits and
 * stores. draw() and onTouch() share the same geometry, in which the middle of the knob travels
 * over the width less one knob.
 */
#include "engine/widgets/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/LayoutKinds.h"
#include "engine/Skin.h"
#include "engine/Stage.h"
#include "engine/widgets/Bar.h"

namespace qel {

// Diameter of the knob. A slider 240 wide leaves it 210 to travel.
constexpr float kKnob = 30;

Slider::Slider() { setSize({240, 34}); }

void Slider::setPercent(float percent) { _percent = std::clamp(percent, 0.0f, 100.0f); }

void Slider::moveTo(float percent) {
  percent = std::clamp(percent, 0.0f, 100.0f);
  // With 4 steps, 60 becomes round(2.4) = 2 steps, which is 50.
  if (_steps > 0) percent = std::round(percent / 100 * static_cast<float>(_steps)) * 100 / static_cast<float>(_steps);
  // A finger that moves within one step gives no signal. The value is stored before the signal, so
  // handlers that ask percent() get the new one.
  if (percent == _percent) return;
  _percent = percent;
  _moved(percent);
}

// Reaches 8 beyond the slider on each side, which makes it easier to grab.
bool Slider::hits(Vec2 point) const { return Rect{-8, -8, size().width + 16, size().height + 16}.contains(point); }

bool Slider::onTouch(const Touch& touch) {
  if (!_enabled) return true;
  Node::onTouch(touch);
  // A canceled touch lets go of the knob but keeps the value reached so far.
  if (touch.phase == Touch::Phase::Canceled) {
    _held = false;
    return true;
  }
  _held = touch.phase != Touch::Phase::Ended;
  // A list around the slider must not take the finger away.
  if (touch.phase == Touch::Phase::Moved && stage() && std::abs(touch.at.x - touch.start.x) > 4)
    stage()->claim(touch.id, *this);
  // The knob's middle goes to the finger: at 120 of 240 this is (120 - 15) / 210, or 50. The lower
  // limit of 1 avoids a division by zero when the slider is no wider than its knob.
  moveTo((fromWorld(touch.at).x - kKnob / 2) / std::max(1.0f, size().width - kKnob) * 100);
  return true;
}

bool Slider::onWheel(Vec2 steps) {
  if (!_enabled) return false;
  // One wheel step moves by one of the slider's steps, 25 when there are 4, or by 5 without steps.
  moveTo(_percent + (steps.y + steps.x) * (_steps > 0 ? 100 / static_cast<float>(_steps) : 5));
  return true;
}

void Slider::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look);
  const float middle = size().height / 2, travel = size().width - kKnob, x = travel * _percent / 100;
  const Rect track{4, middle - 6, size().width - 8, 12};
  Bar::drawSlot(brush, track);
  const Bar::Tones tones =
      _enabled ? Bar::tonesOf(Bar::Kind::Gold) : Bar::Tones{Color::hex(0x5C588E), Color::hex(0x3B3868)};
  // The filling starts at 6 and is x + 9 wide, so it ends under the knob's middle at x + 15.
  Bar::drawFilling(brush, {track.x + 2, track.y + 2, x + kKnob / 2 - 6, track.height - 4}, tones);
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
