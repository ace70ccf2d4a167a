/*
 * Computes every piece of paper anew in each frame from its number and the time passed, so no
 * positions are stored. update() merely advances the clock. draw() takes the fixed traits of a
 * piece from chance(), gathers all pieces in one mesh and hands it to the renderer in a single
 * call.
 */
#include "engine/widgets/Confetti.h"

#include <array>
#include <cmath>
#include <numbers>
#include <vector>

#include "engine/Renderer.h"

namespace qel {

namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

/// A number from 0 to 1 that belongs to one piece and one of its traits.
float chance(int piece, int trait) {
  // The same piece and trait give the same number in every frame, without which the pieces would
  // jump about. Traits must stay below 16, or they would run into those of the next piece. The
  // upper 16 bits divided by 65536 stay below 1.
  std::uint32_t h = static_cast<std::uint32_t>(piece * 16 + trait) * 2654435761u;
  h = (h ^ h >> 15) * 0x2c1b3c6du;
  h = (h ^ h >> 12) * 0x297a2d39u;
  return static_cast<float>(h >> 16) / 65536;
}

}  // namespace

Confetti::Confetti(int pieces) : _pieces(pieces) {
  setSize({1136, 640});
  setTouchable(false);
  needUpdates(true);
}

void Confetti::update(float seconds) { _time += seconds; }

void Confetti::draw(Renderer& renderer, const Transform& world, const Look& look) {
  constexpr Color kPapers[] = {Color::hex(0x5AA7F0), Color::hex(0xF07FB0), Color::hex(0x43B98A),
                               Color::hex(0xA565E8), Color::hex(0xFFF0D0), Color::hex(0xE8503F)};
  constexpr int kPoints = 5;
  std::vector<Vertex> corners;
  std::vector<std::uint16_t> indexes;
  for (int i = 0; i < _pieces; ++i) {
    const float height = size().height + 40;
    // Pieces fall 34 to 74 pixels a second and start again at the top. With a height of 640 the
    // path is 680 long, from 20 above the area to 20 below it, so the jump back happens outside.
    const float fallen = std::fmod(chance(i, 1) * height + _time * (34 + 40 * chance(i, 2)), height);
    const float swing = _time * (0.8f + chance(i, 3)) + kTurn * chance(i, 4);
    const Vec2 at{chance(i, 5) * size().width + 14 * std::sin(swing), size().height + 20 - fallen};
    const float turn = swing * (chance(i, 6) < 0.5f ? 1.0f : -1.0f);
    // Now and then a piece turns its edge to the viewer.
    const float width = std::cos(swing * 1.7f) * 0.4f + 0.6f;
    const Color paper = kPapers[i % static_cast<int>(std::size(kPapers))];
    const auto put = [&](float x, float y) {
      x *= width;
      corners.push_back(
          {at + Vec2{x * std::cos(turn) - y * std::sin(turn), x * std::sin(turn) + y * std::cos(turn)}, {}, paper});
    };
    // Indexes have 16 bits, which limits the mesh to 65536 corners. The default 26 pieces need 13
    // * 4 + 13 * 11 = 195.
    const auto first = static_cast<std::uint16_t>(corners.size());
    const float radius = 5 + 5 * chance(i, 7);
    if (i % 2 == 0) {
      for (const Vec2 corner : {Vec2{-1, -0.55f}, {1, -0.55f}, {1, 0.55f}, {-1, 0.55f}})
        put(corner.x * radius * 0.9f, corner.y * radius);
      for (const int k : {0, 1, 2, 0, 2, 3}) indexes.push_back(static_cast<std::uint16_t>(first + k));
      continue;
    }
    put(0, 0);
    // Odd pieces are stars: ten rim points, alternately at full and half radius, around the
    // centre. The modulo joins the last point to the first.
    for (int k = 0; k < 2 * kPoints; ++k) {
      const float reach = k % 2 ? radius * 0.5f : radius;
      put(reach * std::sin(kTurn * static_cast<float>(k) / (2 * kPoints)),
          reach * std::cos(kTurn * static_cast<float>(k) / (2 * kPoints)));
      indexes.push_back(first);
      indexes.push_back(static_cast<std::uint16_t>(first + 1 + k));
      indexes.push_back(static_cast<std::uint16_t>(first + 1 + (k + 1) % (2 * kPoints)));
    }
  }
  renderer.mesh(nullptr, corners, indexes, world, look);
}

std::unique_ptr<Node> Confetti::clone() const {
  auto copy = std::make_unique<Confetti>(_pieces);
  copyTo(*copy);
  return copy;
}

}  // namespace qel
