#pragma once

#include <numeric>
#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// A row of "BattleMatrix": how many heroes a team has, and on how many cells they stand.
struct BattleMatrixRow {
  static const RowKind kTable;
  std::string id;
  // Cells of a side: 6 or 9
  int battleField = 6;
  // How many heroes each wave has room for
  std::vector<int> martrix;
  // How many heroes the bench holds.
  int substitution = 0;
  COLUMNS(id, battleField, martrix, substitution)

  int waves() const { return static_cast<int>(martrix.size()); }
  /// How many heroes a wave has room for. `wave` from 1; 0 for a wave beyond the last.
  int room(int wave = 1) const {
    return wave >= 1 && wave <= waves() ? martrix[static_cast<std::size_t>(wave) - 1] : 0;
  }
  /// How many heroes all waves have room for.
  int places() const { return std::accumulate(martrix.begin(), martrix.end(), 0); }
};

}  // namespace qel
