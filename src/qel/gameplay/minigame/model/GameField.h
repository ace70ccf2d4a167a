#pragma once

namespace qel {

/// Pixels. The field has this size in every window, so that all scores compare.
inline constexpr double kFieldWidth = 1136, kFieldHeight = 640;
/// Frames a second, for games whose speeds are in pixels a frame.
inline constexpr double kFramesPerSecond = 30;

/// A rectangle on a game's field, in design pixels from the bottom left.
struct GameBox {
  double x = 0, y = 0, width = 0, height = 0;
  /// Whether the two boxes overlap or touch.
  bool touches(const GameBox& other) const {
    return x <= other.x + other.width && other.x <= x + width && y <= other.y + other.height && other.y <= y + height;
  }
  /// A box with its middle at x, y.
  static GameBox around(double x, double y, double width, double height) {
    return {x - width / 2, y - height / 2, width, height};
  }
};

}  // namespace qel
