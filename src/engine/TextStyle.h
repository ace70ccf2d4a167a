#pragma once

#include <cstdint>

#include "engine/Geometry.h"

namespace qel {

enum class Font : std::uint8_t { Text, Title, Number };
enum class Align : std::uint8_t { Left, Center, Right };

/// How letters look. Lengths are in design pixels.
struct TextStyle {
  Font font = Font::Text;
  float size = 22;
  Color color = Color::hex(0xFFF4DE);
  /// How far the outline reaches around the letters; 0 for none.
  float outlineWidth = 0;
  Color outline = Color::hex(0x1A0E3A);
  /// The shadow is drawn only when it is moved or blurred.
  Color shadow = Color::hex(0x0D0626, 128);
  Vec2 shadowOffset;
  float shadowBlur = 0;
  /// With a gradient the letters change their colour from the top of a line to its foot, in place of `color`. The
  /// change lies between the shares gradientFrom and gradientTo of that height.
  bool gradient = false;
  Color gradientTop, gradientBottom;
  float gradientFrom = 0.25f, gradientTo = 0.75f;
  /// Added between lines, and between letters; may be negative.
  float lineSpacing = 0;
  float letterSpacing = 0;
  bool slanted = false;
  bool underlined = false;
  bool operator==(const TextStyle&) const = default;
};

}  // namespace qel
