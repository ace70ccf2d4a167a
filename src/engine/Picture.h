#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Geometry.h"

namespace qel {

/// Pixels in memory: 4 bytes each, red first, premultiplied, the top row first.
struct Bitmap {
  int width = 0;
  int height = 0;
  std::vector<std::uint8_t> pixels;

  Bitmap() = default;
  Bitmap(int w, int h) : width(w), height(h), pixels(static_cast<std::size_t>(w) * static_cast<std::size_t>(h) * 4) {}
  bool empty() const { return pixels.empty(); }
};

class Texture;

/// A rectangle of a texture, ready to be drawn. Cheap to copy; keeps its texture alive.
struct Picture {
  std::shared_ptr<Texture> texture;
  // The part of the texture to draw, in the texture's units, y downwards.
  Rect area;
  // In design pixels
  Size size;
  /// A nine-slice keeps borders of these widths: left, bottom, right, top, in design pixels.
  struct Insets {
    float left = 0, bottom = 0, right = 0, top = 0;
  } insets;
  explicit operator bool() const { return texture != nullptr; }
};

}  // namespace qel
