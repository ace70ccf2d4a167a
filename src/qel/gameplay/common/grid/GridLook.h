#pragma once

#include <string>

#include "engine/Geometry.h"
#include "qel/gameplay/grid/model/GridTypes.h"

namespace qel {

/// How a mode's cells look. `art` is how the names of their pictures begin: for "mothCell" there are "mothCellReach",
/// "mothCellShelter", "mothCellFog", "mothCellOpen" and "mothCellEmpty", and there may be others for certain elements,
/// such as "mothCellExit".
struct GridLook {
  std::string art = "mothCell";
  // The width and height of a cell's picture.
  float size = 136;
  // The colour of cells that are not open yet.
  Color coverColor = Color::hex(0xFFFFFF);
  // A picture on cells that can be opened; "" when their own picture shows it.
  std::string mark = "mothResting";
  // Whether holes in the floor are drawn as fog. Otherwise nothing is drawn there.
  bool holes = true;
  // Whether enemies show how strong they are.
  bool combat = true;
  // The position of cell (1, 1), from the middle of the layer.
  Vec2 first{-50, -208};
  // The scale of the map. Above 1 the map is larger than the screen and can be dragged.
  float factor = 1;

  /// The position of a cell, from the middle of the layer.
  Vec2 place(GridPos pos) const {
    const auto x = static_cast<float>(pos.x - 1), y = static_cast<float>(pos.y - 1);
    return first + Vec2{66.8f * x - 62 * y, 38 * x + 47.5f * y} * factor;
  }
  /// The middle of the whole map, which has six cells a side.
  Vec2 middle() const { return first + Vec2{12, 208} * factor; }
};

}  // namespace qel
