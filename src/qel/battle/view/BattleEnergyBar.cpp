#include "qel/battle/view/BattleEnergyBar.h"

#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "engine/Action.h"
#include "engine/Canvas.h"
#include "engine/Pictures.h"
#include "engine/Renderer.h"
#include "engine/Skin.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "qel/battle/core/BattleRules.h"

namespace qel {

namespace {

constexpr Size kLantern{76, 96};
constexpr Vec2 kMiddle{54, 78};
constexpr double kOpening = 7;  // points a second

/// The dark lantern, or the light in it.
Picture lantern(bool lit) {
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
  points = std::min(points, _opened);
  const int whole = static_cast<int>(floorFixed(points));
  _fraction = static_cast<float>(points - whole);
  if (capacity > 0) _steps->setPercent(static_cast<float>(100 * whole / capacity));
  if (whole == _whole) return;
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
  if (!_points->hasActions()) _points->run(rock(3, 5));
}

void BattleEnergyBar::update(float seconds) {
  _flash = std::max(0.0f, _flash - 2.5f * seconds);
  _opened += kOpening * seconds;
}

void BattleEnergyBar::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look);
  const bool any = _whole > 0;
  brush.glow(kMiddle, 62 + 14 * _flash, Color::hex(0xFFB55A, (any ? 90 : 30) + 120 * _flash));
  const Rect area{kMiddle.x - kLantern.width / 2, kMiddle.y - kLantern.height / 2, kLantern.width, kLantern.height};
  renderer.picture(lantern(false), area, world, look);
  // The next point rises in the lantern like a flame.
  const float light = any ? 0.55f + 0.45f * _fraction : _fraction;
  renderer.pushClip({area.x, area.y, area.width, area.height * light}, world);
  renderer.picture(lantern(true), area, world, look);
  renderer.popClip();
}

// --- the combo's bar

ComboProgressBar::ComboProgressBar() {
  setSize(kSize);
  setTouchable(false);
  setVisible(false);
  _hint = &make<Label>("", Skin::text("small outlined"));
  _hint->setPosition(kSize.width / 2, kSize.height + 18);
}

void ComboProgressBar::setHint(std::string_view text) { _hint->setText(text); }

void ComboProgressBar::show(double elapsed, double length) {
  _elapsed = elapsed, _length = std::max(1.0, length);
  setVisible(elapsed >= 0 && elapsed <= length);
}

void ComboProgressBar::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look, 5);
  brush.setWobble(0.6f);
  const float width = kSize.width, height = kSize.height;
  const auto at = [&](double time) { return static_cast<float>(time / _length) * (width - 8) + 4; };
  brush.blur({0, -2, width, height}, height / 2, 8, Color::hex(0x070318, 150));
  brush.fill({0, 0, width, height}, height / 2, Color::hex(0x0D0930));
  brush.line({0, 0, width, height}, height / 2, 1.2f, Color::hex(0xA99AE0));
  const auto zone = [&](double from, double to, Color top, Color bottom) {
    brush.fill({at(from), 3, at(to) - at(from), height - 6}, 4, top, bottom);
  };
  const bool perfect = _elapsed >= rules::kPerfectFrom && _elapsed <= rules::kPerfectTo;
  zone(rules::kGoodFrom, rules::kGoodTo, Color::hex(0x8A6BD8), Color::hex(0x5A45A8));
  if (perfect)
    brush.blur({at(rules::kPerfectFrom), 0, at(rules::kPerfectTo) - at(rules::kPerfectFrom), height}, 6, 12,
               Color::hex(0xFFB55A, 230));
  zone(rules::kPerfectFrom, rules::kPerfectTo, Color::hex(perfect ? 0xFFF6D6 : 0xFFDC86), Color::hex(0xFFB136));
  const float marker = at(std::clamp(_elapsed, 0.0, _length));
  brush.glow({marker, height / 2}, 22, Color::hex(0xFFF0C8, 170));
  brush.fill({marker - 4, -6, 8, height + 12}, 4, Color::hex(0xFFFFFF), Color::hex(0xFFE9B8));
}

}  // namespace qel
