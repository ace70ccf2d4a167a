#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "Activity": what runs, for whom, and when. The README of this feature explains its columns.
struct ActivityRow {
  static const RowKind kTable;
  std::string id, type, uI, title, desc, icon, tag, time;
  int showTab = 0, showIndex = 0, reset = 0, enable = 0;
  Value timeFactor, clientCondition;
  // Settings that the activity's kind needs.
  Value activityConfig;
  COLUMNS(id, type, uI, title, desc, icon, tag, showTab, showIndex, reset, enable, time, timeFactor, clientCondition,
          activityConfig)
};

}  // namespace qel
