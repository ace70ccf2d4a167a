/*
 * Draws the player's energy as a lantern that fills with light, with a number on it and a stepped
 * bar below. show() derives the whole points and the fraction from the energy, update() fades the
 * glows and moves the clocks, and draw() paints from those fields. show() has to be called
 * repeatedly, even while the energy rests, because the opening count that update() advances
 * reaches the screen only through it.
 */
#include "qel/battle/view/BattleEnergyBar.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Canvas.h"
#include "engine/Pictures.h"
#include "engine/Renderer.h"
#include "engine/Skin.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"

namespace qel {

namespace {

constexpr Size kLantern{76, 96};
constexpr Vec2 kMiddle{54, 78};
// Points a second in the opening animation.
constexpr double kOpening = 7;

/// The dark lantern, or the light in it.
Picture lantern(bool lit) {
  // Both pictures share their shapes and differ only in colours, so draw() can lay the lit one
  // over the dark one, cut at any height, and the outlines still meet.
  return Pictures::bake(lit ? "battle/lantern lit" : "battle/lantern", kLantern, [lit](float scale) {
    Canvas canvas({-kLantern.width / 2, -kLantern.height / 2, kLantern.width, kLantern.height}, scale);
    const std::uint32_t top = lit ? 0xFFE29A : 0x6A4A7E, bottom = lit ? 0xF5893A : 0x3A2560;
    canvas.paper(Outline::oval({0, 0}, 33, 34), Color::hex(top), Color::hex(bottom),
                 Color::hex(lit ? 0xFFF6D6 : 0x8F7AB0));
    for (const float rib : {11.0f, 23.0f})
      canvas.stroke(Outline::oval({0, 0}, rib, 33), 1.2f, Color::hex(0x5A1F32, lit ? 70 : 60));
    for (const float cap : {-35.0f, 35.0f})
      canvas.paper(Outline::rectangle({-14, cap - 4, 28, 8}, 3), Color::hex(0xFFDD8C), Color::hex(0xB4611F),
                   Color::hex(0xFFF6D6));
    return canvas.take();
  });
}

}  // namespace

BattleEnergyBar::BattleEnergyBar() {
  setSize(kSize);
  setAnchor({0, 0});
  setTouchable(false);
  _points = &make<Label>("0", TextStyle{.font = Font::Number,
                                        .size = 36,
                                        .color = Color::hex(0xFFF8EE),
                                        .outlineWidth = 4,
                                        .outline = Color::hex(0x4A1E32)});
  _points->setPosition(kMiddle);
  _steps = &make<Bar>(Bar::Kind::Gold);
  _steps->setSteps(10);
  _steps->setSize({98, 16}).setPosition(54, 18);
  needUpdates(true);
}

void BattleEnergyBar::show(double points, double capacity) {
  // Compares the energy before the opening animation caps it, so that the count itself doesn't
  // pass for growth.
  if (points > std::exchange(_last, points)) _still = 0;
  // Half a second into the opening `_opened` is 3.5, so an energy of 5 shows as 3 points and a
  // fraction of 0.5.
  points = std::min(points, _opened);
  const int whole = static_cast<int>(floorFixed(points));
  // With full energy no other point comes, and the lantern is lit up to its top.
  _fraction = capacity > 0 && whole >= capacity ? 1.0f : static_cast<float>(points - whole);
  // The bar moves by whole points: 7 of 10 give 70 percent, whatever the fraction.
  if (capacity > 0) _steps->setPercent(static_cast<float>(100 * whole / capacity));
  if (whole == _whole) return;
  // The first show() finds -1 and sets the number without a flash, as does a loss of points.
  if (whole > _whole && _whole >= 0) {
    _flash = 1;
    _points->setScale(1.3f);
    _points->stopActions();
    _points->run(scaleTo(0.2f, 1).eased(Ease::outBack));
  }
  _whole = whole;
  _points->setText(numberText(whole));
}

void BattleEnergyBar::refuse() {
  // A shake or pop that is still running is left alone, so a burst of taps doesn't pile up shakes.
  if (!_points->hasActions()) _points->run(rock(3, 5));
}

void BattleEnergyBar::update(float seconds) {
  _flash = std::max(0.0f, _flash - 2.5f * seconds);
  _opened += kOpening * seconds;
  // Seconds. Energy doesn't grow in each frame of the screen, because the battle has fewer frames.
  constexpr float kFrame = 0.1f, kFade = 4;
  _still += seconds;
  // The glow needs a quarter of a second to rise or fall fully.
  _gathers = std::clamp(_gathers + (_still < kFrame ? kFade : -kFade) * seconds, 0.0f, 1.0f);
  _sparks = std::fmod(_sparks + seconds, 1.0f);
}

void BattleEnergyBar::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look);
  const bool any = _whole > 0;
  brush.glow(kMiddle, 62 + 14 * _flash + 16 * _gathers,
             Color::hex(0xFFB55A, (any ? 50 : 20) + 120 * _flash + 110 * _gathers));
  const Rect area{kMiddle.x - kLantern.width / 2, kMiddle.y - kLantern.height / 2, kLantern.width, kLantern.height};
  renderer.picture(lantern(false), area, world, look);
  // The higher the light in the lantern, the nearer is the next point.
  const float light = any ? 0.55f + 0.45f * _fraction : _fraction;
  // With a whole point and a fraction of 0.5 the light fills 0.775 of 96 pixels, about 74; without
  // a whole point it fills 48.
  renderer.pushClip({area.x, area.y, area.width, area.height * light}, world);
  renderer.picture(lantern(true), area, world, look);
  renderer.popClip();
  // Sparks come in from both sides.
  constexpr int kSparks = 6;
  for (int i = 0; i < kSparks; ++i) {
    // The sparks run a sixth of a cycle apart, each starting 56 pixels beside the middle and
    // ending 10 beside it.
    const float way = std::fmod(_sparks + static_cast<float>(i) / kSparks, 1.0f);
    const float side = i % 2 ? 1.0f : -1.0f, away = (1 - way) * (1 - way);
    const Vec2 at = kMiddle + Vec2{side * (10 + 46 * away), -34 + 12 * static_cast<float>(i) + 14 * away};
    brush.glow(at, 7, Color::hex(0xFFF0C8, 230 * _gathers * std::min(1.0f, 4 * (1 - way)) * std::min(1.0f, 4 * way)));
  }
}

}  // namespace qel
