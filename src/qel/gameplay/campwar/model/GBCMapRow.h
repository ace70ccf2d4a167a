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
  // {width, height}, and {key of a seat: a row of "GBCPoint"}
  Value size, cells;
  // Pairs of adjacent seats, by key, between which there is no way.
  std::vector<std::vector<int>> rails;
  // {key of a seat: a row of "CampWarDynamic"}: what lies under the seats.
  Value items;
  // Rows of "GBCPhase" and "GBCTechBase"
  std::vector<std::string> phaseConfig, baseConfig;
  Value techConfig, groupRank, groupAttr, groupArea;
  int teamNumBase = 0;
  // An army with less health than this, from 0 to 1, can't stay on a seat that it has won.
  double conquerLeastHP = 0;
  // Health from 0 to 1 that heroes at home regain in an hour.
  double recoverSpeedBase = 0;
  // Points that a seat brings its camp in an hour, for each level of the seat.
  double groupPointEnergy = 0;
  COLUMNS(id, battleMatrix, mode, size, cells, rails, items, phaseConfig, baseConfig, techConfig, groupRank, groupAttr,
          groupArea, teamNumBase, conquerLeastHP, recoverSpeedBase, groupPointEnergy)
};

}  // namespace qel
