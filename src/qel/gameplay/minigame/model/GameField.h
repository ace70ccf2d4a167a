#pragma once

namespace qel {

/// Games are played on a field of this size, whatever the window: so all scores compare.
inline constexpr double kFieldWidth = 1136, kFieldHeight = 640;
/// Movements in the tables count in frames of this length.
inline constexpr double kFramesPerSecond = 30;

/// A rectangle on a game's field, in design pixels from the bottom left.
struct GameBox {
  double x = 0, y = 0, width = 0, height = 0;
  /// Overlap or touch.
  bool meets(const GameBox& other) const {
    return x <= other.x + other.width && other.x <= x + width && y <= other.y + other.height && other.y <= y + height;
  }
  /// Around a point.
  static GameBox around(double x, double y, double width, double height) {
    return {x - width / 2, y - height / 2, width, height};
  }
};

}  // namespace qel
