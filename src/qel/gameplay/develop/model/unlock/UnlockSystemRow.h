#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "UnlockSystem": a function that opens one day. SystemKeeper knows whether it has.
struct UnlockSystemRow {
  static const RowKind kTable;
  std::string id, name, desc, icon, tip, link;
  // In which the player hears of them; 0 for what opens quietly.
  int unlockOrder = 0;
  // {"LEVEL": 13} or {"STAGE": "M01P03"}
  Value condition;
  COLUMNS(id, name, desc, icon, tip, link, unlockOrder, condition)
};

}  // namespace qel
