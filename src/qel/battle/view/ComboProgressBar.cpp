/*
 * Draws the time of a running combo as a bar with the zones for a tap, a dark cover over what has
 * gone by and a marker at the present. show() takes each new time and decides whether the bar is
 * seen and where its drawn part begins; draw() and hint() go by that. The beginning stays fixed
 * while a combo runs, so the scale doesn't shift under the marker.
 */
#include "qel/battle/view/ComboProgressBar.h"

#include <algorithm>

#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/widgets/Sprite.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/ComboRecipes.h"

namespace qel {

ComboProgressBar::ComboProgressBar() {
  setSize(kSize);
  setTouchable(false);
  // Hidden at first, so that the first show() counts as the beginning of a combo.
  setVisible(false);
  make<Sprite>(Pictures::icon("time", 34)).setPosition(-24, kSize.height / 2);
}

std::string_view ComboProgressBar::hint() const {
  return !visible() ? "" : _from == 0 ? "Battle_TimingHint" : "Battle_TimingLeft";
}

void ComboProgressBar::show(double elapsed, double length) {
  // Milliseconds. A bar that is shorter can't be read, let alone used.
  constexpr double kFlash = 400;
  // A time that runs backwards means that a new combo has followed without a gap.
  const bool runs = elapsed >= 0 && elapsed <= length, begins = runs && (!visible() || elapsed < _elapsed);
  // If the perfect zone ends before 1000, a combo of 1500 first seen at 1000 is drawn from there,
  // with 500 left. First seen at 1200 it has 300 left and stays hidden.
  if (begins) _from = elapsed > rules::kPerfectTo ? elapsed : 0;
  _elapsed = elapsed;
  _length = std::max(1.0, length);
  setVisible(runs && length - _from > kFlash);
}

void ComboProgressBar::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look, 5);
  brush.setWobble(0.6f);
  const float width = kSize.width, height = kSize.height;
  // Maps `_from` to 4 and `_length` to 326; earlier times stay at 4. show() leaves the bar visible
  // only with more than kFlash between the two, so this doesn't divide by 0.
  const auto at = [&](double time) {
    return static_cast<float>(std::max(0.0, time - _from) / (_length - _from)) * (width - 8) + 4;
  };
  brush.blur({0, -2, width, height}, height / 2, 8, Color::hex(0x070318, 150));
  brush.fill({0, 0, width, height}, height / 2, Color::hex(0x0D0930));
  brush.line({0, 0, width, height}, height / 2, 1.2f, Color::hex(0xA99AE0));
  const auto zone = [&](double from, double to, Color top, Color bottom) {
    if (to > _from) brush.fill({at(from), 3, at(to) - at(from), height - 6}, 4, top, bottom);
  };
  const bool perfect = gradeOfTap(_elapsed) == ComboGrade::Perfect;
  // After the good zone the bar shows only how much time is left.
  if (_from > rules::kGoodTo) zone(_from, _length, Color::hex(0x8A6BD8), Color::hex(0x5A45A8));
  zone(rules::kGoodFrom, rules::kGoodTo, Color::hex(0x8A6BD8), Color::hex(0x5A45A8));
  if (perfect)
    brush.blur({at(rules::kPerfectFrom), 0, at(rules::kPerfectTo) - at(rules::kPerfectFrom), height}, 6, 12,
               Color::hex(0xFFB55A, 230));
  // Drawn after the good zone, to lie over it.
  zone(rules::kPerfectFrom, rules::kPerfectTo, Color::hex(perfect ? 0xFFF6D6 : 0xFFDC86), Color::hex(0xFFB136));
  const float marker = at(std::clamp(_elapsed, 0.0, _length));
  // What has gone by is dark, but the perfect zone shines as a whole for as long as it lasts.
  const float gone = perfect ? std::min(marker, at(rules::kPerfectFrom)) : marker;
  brush.fill({2, 2, gone - 2, height - 4}, height / 2 - 2, Color::hex(0x0D0930, 175));
  brush.glow({marker, height / 2}, 22, Color::hex(0xFFF0C8, 170));
  brush.fill({marker - 4, -6, 8, height + 12}, 4, Color::hex(0xFFFFFF), Color::hex(0xFFE9B8));
}

}  // namespace qel
