#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "UnlockSystem": a function that the player has to unlock. SystemKeeper knows whether it is open.
struct UnlockSystemRow {
  static const RowKind kTable;
  std::string id, name, desc, icon, tip, link;
  // The order in which new functions are announced; 0 for those that are not.
  int unlockOrder = 0;
  // {"LEVEL": 13} or {"STAGE": "M01P03"}
  Value condition;
  COLUMNS(id, name, desc, icon, tip, link, unlockOrder, condition)
};

}  // namespace qel
