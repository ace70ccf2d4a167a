#pragma once

#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// A row of "GBCMap": a hall of the Seat War. Its seats stand in SeatHall.
struct GBCMapRow {
  static const RowKind kTable;
  std::string id, battleMatrix;
  int mode = 1;
  // {width, height}, and {place: a row of "GBCPoint"}
  Value size, cells;
  // Pairs of neighbours between whom there is no way.
  std::vector<std::vector<int>> rails;
  // {place: a row of "CampWarDynamic"}: what lies under the seats.
  Value items;
  // Rows of "GBCPhase" and "GBCTechBase"
  std::vector<std::string> phaseConfig, baseConfig;
  Value techConfig, groupRank, groupAttr, groupArea;
  int teamNumBase = 0;
  // Whoever has less of his health left holds no seat.
  double conquerLeastHP = 0;
  double recoverSpeedBase = 0;
  // What a seat brings in an hour, for each of its levels.
  double groupPointEnergy = 0;
  COLUMNS(id, battleMatrix, mode, size, cells, rails, items, phaseConfig, baseConfig, techConfig, groupRank, groupAttr,
          groupArea, teamNumBase, conquerLeastHP, recoverSpeedBase, groupPointEnergy)
};

}  // namespace qel
