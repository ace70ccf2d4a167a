/*
 * Turns polygon outlines into pixel coverage and softens such fields. After begin() sets the
 * window and clears the changes, add() splits outlines into edges, and each edge writes into every
 * row it crosses how much coverage changes from pixel to pixel. row() sums these changes from the
 * left into bytes, so it gives a finished row only once all polygons are added. blur() works on a
 * separate field of floats and shares no state with the class.
 */
#include "engine/art/Coverage.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <iterator>

namespace qel {

void Coverage::begin(int left, int top, int right, int bottom) {
  _left = left;
  _top = top;
  _width = std::max(0, right - left);
  _height = std::max(0, bottom - top);
  // Each row has two more numbers, because an edge on the right border writes one pixel beyond it.
  _changes.assign(static_cast<std::size_t>(_width + 2) * static_cast<std::size_t>(_height), 0.0f);
  _row.resize(static_cast<std::size_t>(_width));
}

// Starting with the last point closes the polygon without the caller repeating the first one.
void Coverage::add(const Vec2* points, std::size_t count) {
  if (empty() || count < 3) return;
  const Vec2 origin{static_cast<float>(_left), static_cast<float>(_top)};
  Vec2 last = points[count - 1] - origin;
  for (std::size_t i = 0; i < count; ++i) {
    const Vec2 next = points[i] - origin;
    addEdge(last, next);
    last = next;
  }
}

void Coverage::addEdge(Vec2 from, Vec2 to) {
  const float width = static_cast<float>(_width);
  const auto at = [&](float x) { return Vec2{x, from.y + (to.y - from.y) * (x - from.x) / (to.x - from.x)}; };
  // A row is summed from the left, so an edge beyond the left border must still count: it is moved
  // onto x = 0 with its height kept. One beyond the right border would change no visible pixel.
  if (from.x < 0 && to.x < 0) return addClippedEdge({0, from.y}, {0, to.y});
  if (from.x >= width && to.x >= width) return;
  if (from.x < 0 || to.x < 0) {
    const Vec2 cut = at(0);
    if (from.x < 0) return addClippedEdge({0, from.y}, cut), addEdge(cut, to);
    return addEdge(from, cut), addClippedEdge(cut, {0, to.y});
  }
  // The other end lies left of the border here, so at() doesn't divide by zero. The part beyond
  // the border is dropped.
  if (from.x > width) return addClippedEdge(at(width), to);
  if (to.x > width) return addClippedEdge(from, at(width));
  addClippedEdge(from, to);
}

void Coverage::addClippedEdge(Vec2 from, Vec2 to) {
  // A level edge covers no height, and the slope below would divide by zero.
  if (from.y == to.y) return;
  const float direction = from.y < to.y ? 1.0f : -1.0f;
  if (direction < 0) std::swap(from, to);
  if (to.y <= 0 || from.y >= static_cast<float>(_height)) return;

  const float dxdy = (to.x - from.x) / (to.y - from.y);
  const float limit = static_cast<float>(_width);
  float x = from.x;
  // Moves the start along the edge to the window's upper border.
  if (from.y < 0) x -= from.y * dxdy;
  const int first = std::max(0, static_cast<int>(from.y));
  const int end = std::min(_height, static_cast<int>(std::ceil(to.y)));
  for (int y = first; y < end; ++y) {
    float* changes = _changes.data() + static_cast<std::size_t>(y) * static_cast<std::size_t>(_width + 2);
    const float height = std::min(static_cast<float>(y + 1), to.y) - std::max(static_cast<float>(y), from.y);
    // Rounding may step over the border.
    const float next = std::clamp(x + dxdy * height, 0.0f, limit);
    const float cover = height * direction;
    const float low = std::min(x, next);
    const float high = std::max(x, next);
    const int firstPixel = static_cast<int>(low);
    const int lastPixel = static_cast<int>(std::ceil(high));
    // Within one pixel column, the mean x splits the cover. A vertical edge at x = 2.25 through a
    // full row adds 0.75 to pixel 2 and 0.25 to pixel 3, so the sum is 0.75, then 1.
    if (lastPixel <= firstPixel + 1) {
      const float middle = 0.5f * (low + high) - static_cast<float>(firstPixel);
      changes[firstPixel] += cover - cover * middle;
      changes[firstPixel + 1] += cover * middle;
    } else {
      // The edge crosses several pixels of the row: a triangle in the first and the last, equal steps between.
      const float step = 1 / (high - low);
      // From x = 0.5 to 2.5 over a full row, step is 0.5, and head and tail are 0.0625. The
      // changes 0.0625, 0.4375, 0.4375, 0.0625 add up to exactly 1.
      const float start = 1 - (low - static_cast<float>(firstPixel));
      const float head = 0.5f * step * start * start;
      const float rest = high - static_cast<float>(lastPixel) + 1;
      const float tail = 0.5f * step * rest * rest;
      changes[firstPixel] += cover * head;
      if (lastPixel == firstPixel + 2) {
        changes[firstPixel + 1] += cover * (1 - head - tail);
      } else {
        const float second = step * (1.5f - (low - static_cast<float>(firstPixel)));
        changes[firstPixel + 1] += cover * (second - head);
        for (int i = firstPixel + 2; i < lastPixel - 1; ++i) changes[i] += cover * step;
        const float before = second + static_cast<float>(lastPixel - firstPixel - 3) * step;
        changes[lastPixel - 1] += cover * (1 - before - tail);
      }
      changes[lastPixel] += cover * tail;
    }
    x = next;
  }
}

// `y` counts in the caller's pixels and must lie from top() to below bottom(); it isn't checked.
const std::uint8_t* Coverage::row(int y) {
  const float* changes = _changes.data() + static_cast<std::size_t>(y - _top) * static_cast<std::size_t>(_width + 2);
  std::uint8_t* row = _row.data();
  const int width = _width;
  // Most pixels lie between two edges, where nothing changes.
  constexpr float kStill[8] = {};
  constexpr int kRun = std::size(kStill);
  float sum = 0;
  std::uint8_t covered = 0;
  for (int start = 0; start < width; start += kRun) {
    // Eight zeros leave the sum as it is, so the last byte is repeated.
    if (start + kRun <= width && std::memcmp(changes + start, kStill, sizeof kStill) == 0) {
      std::memset(row + start, covered, kRun);
      continue;
    }
    for (int i = start; i < std::min(start + kRun, width); ++i) {
      sum += changes[i];
      // The sign only tells which way a polygon turns. Overlaps sum beyond 1 and are cut: -2 gives
      // 255, -0.5 gives 128.
      row[i] = covered = static_cast<std::uint8_t>(std::min(std::abs(sum), 1.0f) * 255.0f + 0.5f);
    }
  }
  return row;
}

namespace {

// Keeps a sliding sum, so the cost doesn't grow much with the radius. With radius 1, the values 3,
// 0, 6 become 1, 3, 2. `to` must not overlap `from`, whose old values are still subtracted later.
void runningMean(const float* from, float* to, int count, int stride, int radius) {
  const float share = 1 / static_cast<float>(2 * radius + 1);
  const auto at = [&](int i) { return i < 0 || i >= count ? 0.0f : from[i * stride]; };
  float sum = 0;
  for (int i = -radius; i < radius; ++i) sum += at(i);
  for (int i = 0; i < count; ++i) {
    sum += at(i + radius);
    to[i * stride] = sum * share;
    sum -= at(i - radius);
  }
}

}  // namespace

// `field` holds width * height values, row by row. Each pass ends back in it.
void blur(std::vector<float>& field, int width, int height, int radius) {
  std::vector<float> other(field.size());
  for (int pass = 0; pass < 3; ++pass) {
    for (int y = 0; y < height; ++y) runningMean(field.data() + y * width, other.data() + y * width, width, 1, radius);
    for (int x = 0; x < width; ++x) runningMean(other.data() + x, field.data() + x, height, width, radius);
  }
}

}  // namespace qel
