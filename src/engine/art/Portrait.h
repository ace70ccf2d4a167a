#pragma once

#include <string_view>

#include "engine/Picture.h"

/// Still pictures of figures, for lists, cards and tables.
namespace qel::art {

/// The head with its hat, as large as fits into a square of `size` design pixels.
Bitmap paintHead(std::string_view id, float size, float scale);

/// The whole figure in a pose, standing on the lower border with its feet in the middle.
Bitmap paintFigure(std::string_view id, std::string_view pose, Size size, float figureScale, float scale);

/// One of the four pieces of a hero's equipment, cut from its puppet: 1 is the weapon, 2 the clothes, 4 the shoes.
/// Piece 3 is a trinket, which no puppet shows, so its picture stays empty.
Bitmap paintEquip(std::string_view id, int piece, float size, float scale);

/// A head in a round window; its hat sticks out at the top, and hair may do so at the sides. The window stands in the
/// middle of the lower border, and the picture is kPortraitWidth x kPortraitHeight diameters large.
inline constexpr float kPortraitWidth = 1.5f, kPortraitHeight = 1.6f;
Bitmap paintPortrait(std::string_view id, float diameter, Color ring, float scale);

}  // namespace qel::art
