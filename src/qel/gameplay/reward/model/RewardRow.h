#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

struct Reward;

/// A row of "Reward" as it stands. What this player gets of it, RewardSystem::getContent tells.
struct RewardRow {
  static const RowKind kTable;
  std::string id;
  Written<std::vector<Reward>> content;
  COLUMNS(id, content)
};

}  // namespace qel
