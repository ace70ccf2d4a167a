/*
 * Paints stars as fans of triangles around a middle vertex, and stacks two of them behind other
 * things. paintStar() fixes the triangles once and then refills the same vertices for shadow, edge
 * and face. Burst::draw() chooses the number of points from the node's size and gives the radii as
 * shares of half its width; the squeeze fits them to its height.
 */
#include "engine/widgets/Burst.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/Renderer.h"

namespace qel {
namespace {

// Sizes the arrays on the stack in paintStar(): 61 vertices and 180 indexes. More points than this
// are cut off there.
constexpr int kMostPoints = 30;

}  // namespace

void paintStar(Renderer& renderer, const Transform& transform, const Look& look, Vec2 middle, const PaperStar& star) {
  const int corners = 2 * std::min(star.points, kMostPoints);
  Vertex vertices[2 * kMostPoints + 1];
  std::uint16_t indexes[6 * kMostPoints];
  for (int i = 0; i < corners; ++i) {
    indexes[3 * i] = 0;
    indexes[3 * i + 1] = static_cast<std::uint16_t>(i + 1);
    // The remainder closes the ring: with 28 corners the last triangle ends at vertex 1 again.
    indexes[3 * i + 2] = static_cast<std::uint16_t>((i + 1) % corners + 1);
  }
  const auto layer = [&](float up, Color top, Color bottom) {
    vertices[0] = {{middle.x, middle.y + up}, {}, top.mixed(bottom, 0.5f)};
    for (int i = 0; i < corners; ++i) {
      // Two corners make one point, so a turn of 1 moves the star by exactly one point. Angle 0 is
      // straight up, because the sine goes to x and the cosine to y.
      const float angle =
          (static_cast<float>(i) / 2 + star.turn) * 4 * std::numbers::pi_v<float> / static_cast<float>(corners);
      const float radius = i % 2 == 0 ? star.outer : star.inner;
      const float height = radius * std::cos(angle);
      // The colour follows the height before squeezing, from -outer to outer, so a flat star still
      // shows the whole range from bottom to top.
      vertices[i + 1] = {{middle.x + std::sin(angle) * radius, middle.y + height * star.squeeze + up},
                         {},
                         bottom.mixed(top, (height / star.outer + 1) / 2)};
    }
    renderer.mesh(nullptr, vertices, {indexes, static_cast<std::size_t>(3 * corners)}, transform, look);
  };
  // An outer radius of 50 gives a depth of 3; from about 67 on it stays 4.
  const float depth = std::min(4.0f, star.outer * 0.06f);
  // Later layers cover earlier ones, so the order must be shadow, edge, face.
  layer(-depth, Color::hex(0x0D0626, 90), Color::hex(0x0D0626, 90));
  layer(std::min(1.4f, depth), star.edge, star.edge);
  layer(0, star.top, star.bottom);
}

void Burst::draw(Renderer& renderer, const Transform& world, const Look& look) {
  // The squeeze below divides by the width.
  if (size().width <= 0) return;
  // Roughly the way around the node, for a point about every 62 pixels. 600 by 400 gives 1570 /
  // 62, so 25 points; 240 by 160 would give 10 and is raised to 14.
  const float around = std::numbers::pi_v<float> * (size().width + size().height) / 2;
  const int points = std::clamp(static_cast<int>(around / 62), 14, kMostPoints);
  const float half = size().width / 2, squeeze = size().height / size().width;
  const auto star = [&](float outer, float inner, float turn, Color top, Color bottom, Color edge) {
    paintStar(renderer, world, look, {half, size().height / 2},
              {points, half * outer, half * inner, turn, top, bottom, edge, squeeze});
  };
  // The golden star is turned by half a point, so its points cover the dents of the paper one and
  // that one's points show between them. Without _festive, _paper colours nothing.
  if (_festive) {
    star(1, 0.78f, 0, _paper, _paper.mixed(Color::hex(0x4B1A5E), 0.5f), _paper.mixed(Color::hex(0xFFEBC2), 0.7f));
    star(0.86f, 0.69f, 0.5f, Color::hex(0xFFD268), Color::hex(0xFF9A3A), Color::hex(0xFFF0C8));
  } else {
    star(1, 0.76f, 0.5f, Color::hex(0xFFD268), Color::hex(0xFF9A3A), Color::hex(0xFFF0C8));
    // The inner star stays inside the notches of the golden one, which would seem to fall to pieces otherwise.
    star(0.7f, 0.6f, 0, Color::hex(0xFFF8E6), Color::hex(0xFBE3B4), Color::hex(0xFFFFFF));
  }
}

std::unique_ptr<Node> Burst::clone() const {
  auto copy = std::make_unique<Burst>(_festive);
  copy->_paper = _paper;
  copyTo(*copy);
  return copy;
}

}  // namespace qel
