#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "Group": one of the four camps.
struct GroupRow {
  static const RowKind kTable;
  std::string id, name, chatIcon, backGround, color, hero;
  COLUMNS(id, name, chatIcon, backGround, color, hero)
};

}  // namespace qel
