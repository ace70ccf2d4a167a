#include "engine/widgets/Rays.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "engine/Renderer.h"
#include "engine/Stage.h"

namespace qel {

Rays::Rays() {
  setSize({1500, 1500});
  setTouchable(false);
}

/// To the furthest corner of the screen.
float Rays::reach(const Transform& world) const {
  const Vec2 middle{size().width / 2, size().height / 2};
  const Size screen = stage()->size();
  const Transform back = world.inverse();
  float reach = 0;
  for (const Vec2 corner : {Vec2{}, Vec2{screen.width, 0}, Vec2{0, screen.height}, Vec2{screen.width, screen.height}})
    reach = std::max(reach, (back(corner) - middle).length());
  // Squeezed to nothing it has no end.
  return std::min(reach, 1e5f);
}

void Rays::draw(Renderer& renderer, const Transform& world, const Look& look) {
  constexpr int kRays = 11;
  constexpr float kTurn = 2 * std::numbers::pi_v<float>, kHalf = 0.21f * kTurn / kRays;
  // Where they begin, as a share of the width.
  constexpr float kHeart = 0.03f;
  constexpr Color kLight = Color::hex(0xFFE0B0, 46), kEnd = Color::hex(0xFFE0B0, 12);
  const Vec2 middle{size().width / 2, size().height / 2};
  const float end = reach(world) / std::cos(kHalf);
  std::array<Vertex, 4 * kRays> corners;
  std::array<std::uint16_t, 6 * kRays> indexes;
  for (int i = 0; i < kRays; ++i) {
    const auto at = [&](float side, float distance) {
      const float angle = kTurn * static_cast<float>(i) / kRays + side * kHalf;
      return middle + Vec2{std::sin(angle), std::cos(angle)} * distance;
    };
    const auto first = static_cast<std::size_t>(4 * i);
    corners[first] = {at(-1, kHeart * size().width), {}, kLight};
    corners[first + 1] = {at(1, kHeart * size().width), {}, kLight};
    corners[first + 2] = {at(1, end), {}, kEnd};
    corners[first + 3] = {at(-1, end), {}, kEnd};
    constexpr std::uint16_t kTwoTriangles[6] = {0, 1, 2, 0, 2, 3};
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
