#pragma once

#include <cstdint>
#include <vector>

#include "engine/Geometry.h"

namespace qel {

/// How much of each pixel lies inside some polygons, exactly. Every edge adds what it covers to its row; summing a row
/// up from the left then gives the coverage, so the cost follows the length of the outline, not its area.
class Coverage {
 public:
  /// Begins anew with a window of pixels. Polygons are cut off outside of it.
  void begin(int left, int top, int right, int bottom);
  /// Adds a closed polygon. Polygons that turn the same way unite; one that turns the other way cuts a hole.
  void add(const Vec2* points, std::size_t count);

  int left() const { return _left; }
  int top() const { return _top; }
  int right() const { return _left + _width; }
  int bottom() const { return _top + _height; }
  bool empty() const { return _width <= 0 || _height <= 0; }

  /// The coverage of a row, 0 to 255 a pixel, from left() to right(). Valid until the next call.
  const std::uint8_t* row(int y);

 private:
  /// Adds an edge of a polygon. What lies left of the window still fills its rows, what lies right of it doesn't.
  void addEdge(Vec2 from, Vec2 to);
  /// Adds an edge that lies between the left and the right side of the window.
  void addClippedEdge(Vec2 from, Vec2 to);

  int _left = 0, _top = 0, _width = 0, _height = 0;
  // For each row, how much the coverage changes from one pixel to the next
  std::vector<float> _changes;
  std::vector<std::uint8_t> _row;
};

/// Blurs a field of coverage by three running means over its rows and columns, which come close to a bell curve.
/// Outside of the field nothing is covered.
void blur(std::vector<float>& field, int width, int height, int radius);

}  // namespace qel
