#include "qel/battle/view/RolePlate.h"

#include <algorithm>
#include <cmath>

#include "engine/Renderer.h"
#include "engine/Skin.h"

namespace qel {

namespace {

// All sizes are in pixels. `kBar` is the width of the health and the rage bar, `kState` the size of a buff's sign.
constexpr Size kPlate{66, 16};
constexpr float kBar = 62, kHealthHeight = 7, kRageHeight = 4;
constexpr float kState = 18;
constexpr std::size_t kMostStates = 4;
// Seconds before lost health fades, and the share of full health that fades in a second.
constexpr float kPaleWait = 0.35f, kPaleSpeed = 0.9f;

void drawBar(PaperBrush& brush, const Rect& slot, float share, Color top, Color bottom) {
  if (share <= 0) return;
  // A bar that isn't empty is always seen.
  const float width = std::max(3.0f, slot.width * std::min(share, 1.0f));
  brush.fill({slot.x, slot.y, width, slot.height}, std::min(slot.height, width) / 2, top, bottom);
}

/// Draws the time of a buff's sign that begins at `x`: the dark part is over. A dot stands for each further buff with
/// the same sign.
void drawTime(PaperBrush& brush, const RolePlate::State& state, float x) {
  const float gone = (kState - 2) * (1 - state.left);
  if (state.left < 1) brush.fill({x + 1, kState - 2 - gone, kState - 2, gone}, 2, Color::hex(0x0D0930, 165));
  for (int dot = 1; dot < std::min(state.count, 6); ++dot)
    brush.fill({x + 1 + static_cast<float>(dot - 1) * 3.4f, -3.4f, 2.6f, 2.6f}, 1.3f, Color::hex(0xFFDD8C));
}

}  // namespace

RolePlate::RolePlate(bool left) : _left(left) {
  setSize(kPlate);
  setAnchor({0.5f, 0});
  setTouchable(false);
  needUpdates(true);
}

void RolePlate::show(float health, float rage, float shield) {
  if (health < _health) _wait = kPaleWait;
  _health = health;
  _pale = std::max(_pale, health);
  _rage = rage;
  _shield = shield;
}

Rect RolePlate::area() const {
  const float states = static_cast<float>(std::min(_states.size(), kMostStates)) * (kState + 1);
  return {position().x - kPlate.width / 2 - (_left ? states : 0), position().y, kPlate.width + states, kPlate.height};
}

void RolePlate::update(float seconds) {
  _glow = std::fmod(_glow + seconds, 6.2831853f);
  if ((_wait -= seconds) > 0) return;
  _pale = std::max(_health, _pale - kPaleSpeed * seconds);
}

void RolePlate::draw(Renderer& renderer, const Transform& world, const Look& look) {
  PaperBrush brush(renderer, world, look);
  brush.setWobble(0.3f);
  if (_target) brush.fill({-1.5f, -1.5f, kPlate.width + 3, kPlate.height + 3}, 5, Color::hex(0xFFC24A));
  brush.fill({0, 0, kPlate.width, kPlate.height}, 4, Color::hex(0x0D0930, 235));
  drawHealth(brush);
  if (_target) drawArrow(renderer, world, look);
  const Rect rage{2, 2, kBar, kRageHeight};
  const bool full = _rage >= 1;
  const Color violet = Color::hex(0xE58BFF), gold = Color::hex(0xFFC24A);
  if (full) brush.blur(rage, 2, 4, gold.withAlpha(130 + 60 * std::sin(_glow * 4)));
  drawBar(brush, rage, _rage, full ? Color::hex(0xFFF0C8) : violet, full ? gold : violet);
  float x = _left ? -kState - 2 : kPlate.width + 2;
  for (std::size_t i = 0; i < std::min(_states.size(), kMostStates); ++i) {
    brush.fill({x, -1, kState, kState}, 4, Color::hex(0x0D0930, 235));
    renderer.picture(_states[i].icon, {x + 1, 0, kState - 2, kState - 2}, world, look);
    drawTime(brush, _states[i], x);
    x += _left ? -kState - 1 : kState + 1;
  }
}

void RolePlate::drawHealth(PaperBrush& brush) const {
  const Rect health{2, 7, kBar, kHealthHeight};
  drawBar(brush, health, _pale, Color::hex(0xFFF4DE), Color::hex(0xFFDDB0));
  const Color color = Color::hex(_left ? 0x6FD67E : 0xF5694F);
  drawBar(brush, health, _health, color.mixed(Color::hex(0xFFFFFF), 0.3f), color);
  if (_shield <= 0) return;
  // The shield lies over the end of the health that it protects.
  const float end = std::min(1.0f, _health + _shield), begin = std::max(0.0f, end - _shield);
  brush.fill({health.x + begin * kBar, health.y, std::max(3.0f, (end - begin) * kBar), health.height}, 3,
             Color::hex(0xE6F4FF, 235), Color::hex(0x7FC4FF, 235));
}

/// Draws the arrow above the player's current target.
void RolePlate::drawArrow(Renderer& renderer, const Transform& world, const Look& look) const {
  const float size = 11, y = kPlate.height + 8 + 4 * std::sin(_glow * 5), x = kPlate.width / 2;
  const auto arrow = [&](float grow, Color color) {
    const Vertex corners[] = {{{x - size - grow, y + size + grow}, {}, color},
                              {{x + size + grow, y + size + grow}, {}, color},
                              {{x, y - 1.5f * grow}, {}, color}};
    constexpr std::uint16_t kOne[] = {0, 1, 2};
    renderer.mesh(nullptr, corners, kOne, world, look);
  };
  arrow(3, Color::hex(0x2A1040));
  arrow(0, Color::hex(0xFFC24A));
}

}  // namespace qel
