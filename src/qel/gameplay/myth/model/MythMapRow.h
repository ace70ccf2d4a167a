#pragma once

#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// A row of "MythMap", one of the three maps; MythMap is what screens see of it.
struct MythMapRow {
  static const RowKind kTable;
  std::string id, title, sceneId = "MM01", img, battleMatrix, showModel;
  int index = 0;
  Value unlockCondition;
  // The share of a hero's usual combat that he has on this map.
  double inherit = 1;
  // Rows of "MythEnemy", "MythPoint" and "MythDPTask"
  std::vector<std::string> chief, points, dPTask;
  // The elements on the map's floors, by the letters of their drawings: see FloorMaker.
  Value kit;
  COLUMNS(id, title, sceneId, img, battleMatrix, showModel, index, unlockCondition, inherit, chief, points, dPTask, kit)
};

}  // namespace qel
