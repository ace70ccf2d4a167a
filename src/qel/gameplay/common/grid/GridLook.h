#pragma once

#include <string>

#include "engine/Geometry.h"
#include "qel/gameplay/grid/model/GridTypes.h"

namespace qel {

/// How a mode's patches look: art that begins with `patch` ("mothCell" has "mothCellReach", "mothCellShelter",
/// "mothCellFog", "mothCellOpen", "mothCellEmpty" and, if it likes, other colours for what lies there).
struct GridLook {
  std::string patch = "mothCell";
  float size = 136;
  // Dyes what is not open yet.
  Color covers = Color::hex(0xFFFFFF);
  // Lies on what can be opened; "" when the patch shows it by itself.
  std::string lid = "mothResting";
  // Show as fog; otherwise nothing is there.
  bool holes = true;
  // Whoever blocks the way wears his strength.
  bool combat = true;
  // Where (1, 1) stands, from the middle of the layer.
  Vec2 first{-50, -208};
  // Such maps are larger than the screen.
  float factor = 1;

  Vec2 place(GridPos pos) const {
    const auto x = static_cast<float>(pos.x - 1), y = static_cast<float>(pos.y - 1);
    return first + Vec2{66.8f * x - 62 * y, 38 * x + 47.5f * y} * factor;
  }
  /// Of the whole map, which has six patches a side.
  Vec2 middle() const { return first + Vec2{12, 208} * factor; }
};

}  // namespace qel
