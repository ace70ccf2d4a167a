#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "Reset": when a counter is reset (see TimeUtil::getNextRefreshTime), and to which value.
struct ResetRow {
  static const RowKind kTable;
  std::string id;
  Value resetSystem;
  COLUMNS(id, resetSystem)

  /// The value that the counter gets when it is reset.
  int resetValue() const { return resetSystem["setValue"].asInt(); }
};

}  // namespace qel
