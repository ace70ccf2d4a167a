/*
 * Draws streaks that cross the node sideways, as one mesh built anew on each draw. No line has
 * state of its own: its length, speed, height and opacity come from its index, and its place from
 * the shared clock that update() advances. start() fades the lines in; stop(), called from outside
 * or when the time is up, fades them out.
 */
#include "qel/battle/view/SpeedLines.h"

#include <cmath>

#include "engine/Action.h"
#include "engine/Renderer.h"

namespace qel {

namespace {

constexpr int kLines = 22;
// The highest opacity of a line, of 255.
constexpr float kLightest = 95;

/// A number from 0 to 1 that looks random, but is always the same for the same line.
float chance(int line, int what) {
  return std::fmod(std::abs(std::sin(static_cast<float>(line * 31 + what * 17))) * 4375.85f, 1.0f);
}

}  // namespace

SpeedLines::SpeedLines() {
  setTouchable(false);
  setVisible(false);
  setAnchor({0, 0});
  needUpdates(true);
}

void SpeedLines::start(Color color, float side, float seconds) {
  _color = color;
  _side = side;
  _left = seconds;
  // Also drops the hide() of a stop() that is still fading, which would make the new lines vanish.
  stopActions();
  setVisible(true).setOpacity(0);
  run(fadeTo(0.3f, 255));
}

void SpeedLines::stop() {
  stopActions();
  run(sequence({fadeTo(0.25f, 0), hide()}));
}

void SpeedLines::update(float seconds) {
  // Once _left has run out it is no longer above 0, so this calls stop() just once per start.
  if (_left > 0 && (_left -= seconds) <= 0) stop();
  _time = std::fmod(_time + seconds, 600.0f);
}

void SpeedLines::draw(Renderer& renderer, const Transform& world, const Look& look) {
  Vertex corners[4 * kLines];
  std::uint16_t indexes[6 * kLines];
  for (int i = 0; i < kLines; ++i) {
    // A lap is the width plus the line's own length, so a line has left on one side before it
    // enters on the other.
    const float length = 160 + 260 * chance(i, 1), way = size().width + length;
    const float gone = std::fmod(chance(i, 2) * way + _time * (900 + 900 * chance(i, 3)), way);
    const float head = _side > 0 ? gone : size().width - gone, tail = head - _side * length;
    const float height = chance(i, 4), y = size().height * (0.24f + 0.7f * height), thick = 1 + 2.4f * chance(i, 5);
    const Color full = _color.withAlpha(kLightest * (0.4f + 0.6f * chance(i, 6))), none = _color.withAlpha(0);
    Vertex* corner = corners + 4 * i;
    corner[0] = {{tail, y}, {}, none};
    corner[1] = {{head, y - thick}, {}, full};
    corner[2] = {{head + _side * thick * 2, y}, {}, full};
    corner[3] = {{head, y + thick}, {}, full};
    constexpr std::uint16_t kTwo[] = {0, 1, 2, 0, 2, 3};
    for (int k = 0; k < 6; ++k) indexes[6 * i + k] = static_cast<std::uint16_t>(4 * i + kTwo[k]);
  }
  renderer.mesh(nullptr, corners, indexes, world, look);
}

}  // namespace qel
