/*
 * Plays a queue of steps, each of which leads one colour from one opacity to another. The public
 * effects fill the queue and hand over to beginEffect(), which replaces the waiting callback
 * without running it. update() then works off the queue, and draw() paints whatever state it left.
 */
#include "engine/widgets/ColorMask.h"

#include <algorithm>

#include "engine/Skin.h"

namespace qel {

namespace {

// Pixels by which the sheet reaches beyond the node, for screens that shake
constexpr float kEdge = 20;

}  // namespace

ColorMask::ColorMask() { setTouchable(false); }

void ColorMask::changeMaskLayer(Color color, float opacity, float seconds, std::function<void()> onEnd) {
  _steps = {{color, _opacity, std::clamp(opacity, 0.0f, 255.0f), seconds}};
  beginEffect(std::move(onEnd));
}

void ColorMask::setMaskColorInvert(float seconds) {
  // The second step lasts no time and clears the sheet, which would otherwise stay inverted.
  _steps = {{Color::hex(0xFFFFFF), 255, 255, seconds, true}, {Color::hex(0), 0, 0, 0}};
  beginEffect({});
}

void ColorMask::flashScreen(const std::vector<Flash>& flashes, float framesPerSecond, std::function<void()> onEnd) {
  _steps.clear();
  const float frame = 1 / std::max(1.0f, framesPerSecond);
  float before = _opacity;
  for (const Flash& flash : flashes) {
    const float opacity = std::clamp(flash.alpha, 0.0f, 1.0f) * 255;
    // Each flash starts from the opacity the last one left. At 30 frames per second, a fadein of 3
    // takes 0.1 seconds.
    if (flash.fadein > 0) _steps.push_back({flash.color, before, opacity, flash.fadein * frame});
    if (flash.duration > 0 && !flash.colorInvert)
      _steps.push_back({flash.color, opacity, opacity, flash.duration * frame});
    if (flash.fadeout > 0) _steps.push_back({flash.color, opacity, 0, flash.fadeout * frame});
    if (flash.colorInvert)
      _steps.push_back({Color::hex(0xFFFFFF), 255, 255, std::max(1.0f, flash.duration) * frame, true});
    before = flash.fadeout > 0 || flash.colorInvert ? 0 : opacity;
  }
  _steps.push_back({Color::hex(0), 0, 0, 0});
  beginEffect(std::move(onEnd));
}

void ColorMask::clear() { changeMaskLayer(Color::hex(0), 0); }

void ColorMask::beginEffect(std::function<void()> onEnd) {
  _onEnd = std::move(onEnd);
  _elapsed = 0;
  // Must come before update(0), which shows the first step at once and switches updates off again
  // if no step takes time.
  needUpdates(true);
  update(0);
}

void ColorMask::update(float seconds) {
  _elapsed += seconds;
  while (!_steps.empty()) {
    const Step& step = _steps.front();
    const float share = step.seconds > 0 ? std::min(1.0f, _elapsed / step.seconds) : 1;
    _color = step.color;
    _opacity = step.from + (step.to - step.from) * share;
    _inverts = step.inverts;
    if (share < 1) return;
    // Time left over goes to the next step, so a long frame doesn't stretch the effect.
    _elapsed -= step.seconds;
    _steps.pop_front();
  }
  needUpdates(false);
  // The callback is taken out first and updates are already off, so it may start a new effect
  // itself.
  if (const auto ended = std::exchange(_onEnd, {})) ended();
}

void ColorMask::draw(Renderer& renderer, const Transform& world, const Look& look) {
  if (_opacity <= 0) return;
  Look own = look;
  if (_inverts) own.blend = Blend::Invert;
  PaperBrush(renderer, world, own)
      .fill({-kEdge, -kEdge, size().width + 2 * kEdge, size().height + 2 * kEdge}, 0, _color.withAlpha(_opacity));
}

}  // namespace qel
