#include "engine/widgets/Burst.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace qel {
namespace {

constexpr int kMostPoints = 30;
constexpr float kPi = std::numbers::pi_v<float>;

struct Star {
  int points;
  float outer, inner;  // shares of the half size
  float turn;          // in points
  Color top, bottom, edge;
};

/// A star of paper, stretched to the area, between its shadow and its lit edge.
void drawStar(Renderer& renderer, const Transform& world, const Look& look, Size size, const Star& star) {
  const Vec2 middle{size.width / 2, size.height / 2};
  const int corners = 2 * star.points;
  Vertex vertices[2 * kMostPoints + 1];
  std::uint16_t indexes[6 * kMostPoints];
  for (int i = 0; i < corners; ++i) {
    indexes[3 * i] = 0;
    indexes[3 * i + 1] = static_cast<std::uint16_t>(i + 1);
    indexes[3 * i + 2] = static_cast<std::uint16_t>((i + 1) % corners + 1);
  }
  const auto layer = [&](float up, Color top, Color bottom) {
    vertices[0] = {{middle.x, middle.y + up}, {}, top.mixed(bottom, 0.5f)};
    for (int i = 0; i < corners; ++i) {
      const float angle = (static_cast<float>(i) / 2 + star.turn) * 2 * kPi / static_cast<float>(star.points);
      const float radius = i % 2 == 0 ? star.outer : star.inner;
      const float height = radius * std::cos(angle);
      vertices[i + 1] = {
          {middle.x + std::sin(angle) * radius * middle.x, middle.y + height * middle.y + up}, {}, bottom.mixed(top, (height + 1) / 2)};
    }
    renderer.mesh(nullptr, vertices, static_cast<std::size_t>(corners + 1), indexes, static_cast<std::size_t>(3 * corners), world, look);
  };
  layer(-4, Color::hex(0x0D0626, 90), Color::hex(0x0D0626, 90));
  layer(1.4f, star.edge, star.edge);
  layer(0, star.top, star.bottom);
}

}  // namespace

void Burst::draw(Renderer& renderer, const Transform& world, const Look& look) {
  const float around = kPi * (size().width + size().height) / 2;
  const int points = std::clamp(static_cast<int>(around / 62), 14, kMostPoints);
  const Star gold{points, _festive ? 0.86f : 1, _festive ? 0.69f : 0.76f, 0.5f, Color::hex(0xFFD268), Color::hex(0xFF9A3A), Color::hex(0xFFF0C8)};
  if (_festive)
    drawStar(renderer, world, look, size(), {points, 1, 0.78f, 0, Color::hex(0xE0506A), Color::hex(0x8C2B63), Color::hex(0xFFB9A0)});
  drawStar(renderer, world, look, size(), gold);
  if (!_festive)
    drawStar(renderer, world, look, size(), {points, 0.8f, 0.66f, 0, Color::hex(0xFFF8E6), Color::hex(0xFBE3B4), Color::hex(0xFFFFFF)});
}

std::unique_ptr<Node> Burst::clone() const {
  auto copy = std::make_unique<Burst>(_festive);
  copyTo(*copy);
  return copy;
}

}  // namespace qel
