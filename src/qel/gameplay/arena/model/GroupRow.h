#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "Group": a camp of the town.
struct GroupRow {
  static const RowKind kTable;
  std::string id, name, chatIcon, backGround, color, hero;
  COLUMNS(id, name, chatIcon, backGround, color, hero)
};

}  // namespace qel
