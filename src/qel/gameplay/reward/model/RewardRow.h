#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

struct Reward;

/// A row of "Reward" as it is in the table. RewardSystem::getContent tells what the player gets of it.
struct RewardRow {
  static const RowKind kTable;
  std::string id;
  Written<std::vector<Reward>> content;
  COLUMNS(id, content)
};

}  // namespace qel
