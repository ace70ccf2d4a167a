/*
 * Draws a string through a list of points, either as a smooth band with a shadow or as a row of
 * dots. Both take their way from curve(), which lets each piece between two points sag, so they
 * follow the same line.
 */
#include "engine/widgets/PaperString.h"

#include <algorithm>
#include <cmath>

#include "engine/Skin.h"

namespace qel {
namespace {

constexpr Color kShadow = Color::hex(0x0D0626, 76.5f);

/// A band along the points; its outermost half pixel fades, so that it is smooth at every angle.
void drawBand(Renderer& renderer, const Transform& world, const Look& look, const std::vector<Vec2>& points,
              float width, Color color) {
  // Half a screen pixel in the node's units. The lower bound keeps a tiny scale from making the
  // edge huge.
  const float soft = 0.5f / std::max(renderer.pixelScale(), 0.1f);
  // At a width of 2.2 and a scale of 2, the corners lie at -1.35, -0.85, 0.85 and 1.35. The outer
  // two are transparent and give the fade.
  const float across[] = {-width / 2 - soft, -width / 2 + soft, width / 2 - soft, width / 2 + soft};
  std::vector<Vertex> corners;
  std::vector<std::uint16_t> indexes;
  for (std::size_t i = 0; i < points.size(); ++i) {
    // The direction runs from the point before to the point after, so neighbouring pieces share
    // their corners and leave no gap at a bend. The ends use their only neighbour.
    const Vec2 along = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
    // Points that coincide would otherwise divide by zero.
    const float length = std::max(along.length(), 1e-3f);
    const Vec2 side{-along.y / length, along.x / length};
    const auto first = static_cast<std::uint16_t>(corners.size());
    for (int k = 0; k < 4; ++k)
      corners.push_back({points[i] + side * across[k], {}, k == 0 || k == 3 ? color.withAlpha(0) : color});
    // The last point has no following row of corners to join.
    if (i + 1 == points.size()) break;
    for (int k = 0; k < 3; ++k)
      for (const int corner : {k, k + 1, k + 4, k + 1, k + 5, k + 4})
        indexes.push_back(static_cast<std::uint16_t>(first + corner));
  }
  renderer.mesh(nullptr, corners, indexes, world, look);
}

}  // namespace

PaperString::PaperString(Color paper) : _paper(paper) { setTouchable(false); }

std::vector<Vec2> PaperString::curve() const {
  constexpr int kSteps = 16;
  if (_sag == 0 || _points.size() < 2) return _points;
  std::vector<Vec2> way = {_points.front()};
  for (std::size_t i = 0; i + 1 < _points.size(); ++i)
    for (int step = 1; step <= kSteps; ++step) {
      const float share = static_cast<float>(step) / kSteps;
      // The factor is 0 at both ends and 1 halfway: with a sag of 20, the string hangs 15 lower
      // after a quarter of the piece and 20 lower in its middle. Steps start at 1, because the
      // piece's first point is already in the list.
      way.push_back(_points[i] + (_points[i + 1] - _points[i]) * share - Vec2{0, 4 * share * (1 - share) * _sag});
    }
  return way;
}

void PaperString::draw(Renderer& renderer, const Transform& world, const Look& look) {
  if (_points.size() < 2) return;
  if (_dotted) return drawDots(renderer, world, look);
  constexpr float kWidth = 2.2f, kDrop = 1.6f;
  const std::vector<Vec2> points = curve();
  // The shadow is the same band a little lower, drawn first so that the string covers it.
  drawBand(renderer, world * Transform{1, 0, 0, 1, 0, -kDrop}, look, points, kWidth, kShadow);
  drawBand(renderer, world, look, points, kWidth, _paper);
}

void PaperString::drawDots(Renderer& renderer, const Transform& world, const Look& look) const {
  constexpr float kApart = 21;
  constexpr Size kDot{11, 7.7f};
  const std::vector<Vec2> points = curve();
  // The way from the beginning of this piece to its first dot
  float next = 0;
  for (std::size_t i = 0; i + 1 < points.size(); ++i) {
    const Vec2 piece = points[i + 1] - points[i];
    const float length = piece.length();
    for (; next <= length; next += kApart) {
      const Vec2 at = points[i] + piece * (next / std::max(length, 1e-3f));
      // Stretches a round dot sideways to 11 by 7.7. It isn't turned with the string, so the dots
      // lie level everywhere.
      const Transform flat = world * Transform{kDot.width / kDot.height, 0, 0, 1, at.x, at.y};
      const float half = kDot.height / 2;
      PaperBrush(renderer, flat, look).fill({-half, -half, 2 * half, 2 * half}, half, _paper);
    }
    // Carries the remaining distance over a corner: on pieces of 30, dots stand at 0 and 21, and
    // the next one at 42 falls 12 into the following piece.
    next -= length;
  }
}

std::unique_ptr<Node> PaperString::clone() const {
  auto copy = std::make_unique<PaperString>(_paper);
  copy->_points = _points;
  copy->_sag = _sag;
  copy->_dotted = _dotted;
  copyTo(*copy);
  return copy;
}

}  // namespace qel
