#pragma once

#include <string_view>
#include <utility>

#include "engine/Canvas.h"

/// Pictures of things, modes, skills and states, drawn from data/art/icons. An item without a drawing of its own gets
/// the shape of its family, the colours of its quality, and a mark and a hue from its name.
namespace qel::art {

bool hasIcon(std::string_view name);
bool hasSign(std::string_view name);

/// A square of `height` design pixels, each `scale` pixels wide. Names may carry folders and an ending. Never empty.
Bitmap paintIcon(std::string_view name, float height, float scale);
/// Paints a sign in one colour. `hole` is the colour of the holes in it.
Bitmap paintSign(std::string_view name, float height, float scale, Color color, Color hole = Color::hex(0x332D7C));

/// The shadow and lit edge of papers in icons that are painted `size` times as large as they are drawn.
PaperLook iconPaper(float size);

/// The colours of a quality from 1 to 6, light and dark; others count as 1 or 6.
std::pair<Color, Color> quality(int level);

}  // namespace qel::art
