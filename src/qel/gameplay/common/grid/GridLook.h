#pragma once

#include <string>

#include "engine/Geometry.h"
#include "qel/gameplay/grid/model/GridTypes.h"

namespace qel {

/// How a mode's patches look: art that begins with `patch` ("mothCell" has "mothCellReach", "mothCellShelter",
/// "mothCellFog", "mothCellOpen", "mothCellEmpty" and, if it likes, other colours for what lies there).
struct GridLook {
  std::string art = "mothCell";
  float size = 136;
  // The colour of patches that are not open yet.
  Color coverColor = Color::hex(0xFFFFFF);
  // A picture on patches that can be opened; "" when their own picture shows it.
  std::string lid = "mothResting";
  // Whether holes in the floor are drawn as fog. Otherwise nothing is drawn there.
  bool holes = true;
  // Whether enemies show how strong they are.
  bool combat = true;
  // The place of patch (1, 1), from the middle of the layer.
  Vec2 first{-50, -208};
  // The scale of the map. Above 1 the map is larger than the screen and can be dragged.
  float factor = 1;

  Vec2 place(GridPos pos) const {
    const auto x = static_cast<float>(pos.x - 1), y = static_cast<float>(pos.y - 1);
    return first + Vec2{66.8f * x - 62 * y, 38 * x + 47.5f * y} * factor;
  }
  /// The middle of the whole map, which has six patches a side.
  Vec2 middle() const { return first + Vec2{12, 208} * factor; }
};

}  // namespace qel
