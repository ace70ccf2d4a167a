/*
 * Draws a ring of faint, untextured wedges around the node's middle as one mesh. Every draw
 * computes the corners afresh, and the node's size decides only where the middle lies, because the
 * reach is fixed and runs past the 1500 square.
 */
#include "engine/widgets/Rays.h"

#include <array>
#include <cmath>
#include <numbers>

#include "engine/Renderer.h"

namespace qel {

Rays::Rays() {
  setSize({1500, 1500});
  setTouchable(false);
}

void Rays::draw(Renderer& renderer, const Transform& world, const Look& look) {
  constexpr int kRays = 11;
  constexpr float kTurn = 2 * std::numbers::pi_v<float>;
  constexpr Color kLight = Color::hex(0xFFE0B0, 46), kEnd = Color::hex(0xFFE0B0, 12);
  // Long enough to reach the farthest corner of the widest screen from any point of it
  constexpr float kReach = 1600;
  const Vec2 middle{size().width / 2, size().height / 2};
  std::array<Vertex, 4 * kRays> corners;
  std::array<std::uint16_t, 6 * kRays> indexes;
  for (int i = 0; i < kRays; ++i) {
    const auto at = [&](float side, float reach) {
      // Each ray fills 0.42 of its slot: a slot is 360 / 11 = 32.7 degrees, so a ray is about 13.7
      // wide. Sine for x and cosine for y make ray 0 point straight up.
      const float angle = kTurn * (static_cast<float>(i) + side * 0.21f) / kRays;
      return middle + Vec2{std::sin(angle), std::cos(angle)} * (reach * kReach);
    };
    const auto first = static_cast<std::size_t>(4 * i);
    corners[first] = {at(-1, 0.03f), {}, kLight};
    corners[first + 1] = {at(1, 0.03f), {}, kLight};
    corners[first + 2] = {at(1, 1), {}, kEnd};
    corners[first + 3] = {at(-1, 1), {}, kEnd};
    constexpr std::uint16_t kTwoTriangles[6] = {0, 1, 2, 0, 2, 3};
    // The indexes count through the whole mesh, so ray 1 uses 4, 5, 6 and 4, 6, 7.
    for (std::size_t k = 0; k < 6; ++k)
      indexes[static_cast<std::size_t>(6 * i) + k] = static_cast<std::uint16_t>(first + kTwoTriangles[k]);
  }
  renderer.mesh(nullptr, corners, indexes, world, look);
}

std::unique_ptr<Node> Rays::clone() const {
  auto copy = std::make_unique<Rays>();
  copyTo(*copy);
  return copy;
}

}  // namespace qel
