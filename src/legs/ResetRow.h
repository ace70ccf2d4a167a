#pragma once

#include <optional>
#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// When something begins anew, and with what.
struct ResetRule {
  /// "WEEK" on the weekdays of `resetDate`, "MONTH" on those days of a month, both at `resetTime`; "CD" is `cd` seconds
  /// after the last time.
  std::string resetMode;
  std::optional<std::vector<int>> resetDate;
  std::optional<std::vector<std::string>> resetTime;
  std::optional<double> cd;
  std::optional<std::int64_t> setValue;                    // what it begins with
  std::optional<std::int64_t> initial, addValue, storage;  // what grows: at first, by each step, up to
  FIELDS(resetMode, resetDate, resetTime, cd, setValue, initial, addValue, storage)
};

/// A row of "Reset".
struct ResetRow {
  static const RowKind kTable;
  std::string id;
  ResetRule resetSystem;
  COLUMNS(id, resetSystem)

  int beginsWith() const { return static_cast<int>(resetSystem.setValue.value_or(0)); }
};

}  // namespace qel
