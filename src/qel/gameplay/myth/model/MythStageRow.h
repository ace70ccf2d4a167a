#pragma once

#include <optional>
#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// A row of "MythStage": a party that bars the way on the Moth Map.
struct MythStageRow {
  static const RowKind kTable;
  std::string id, enemyName, pointHead, type, background, stageBattleConfig;
  // Rows of "MythArmy"
  std::vector<std::string> stageArmy;
  // Of the player's own strength, and what its tricks add to that.
  double power = 1;
  std::optional<double> skills;
  int score = 0, perks = 0, coin = 0;
  Value victoryConditions, aiRules;
  COLUMNS(id, enemyName, pointHead, type, background, stageBattleConfig, stageArmy, power, skills, score, perks, coin,
          victoryConditions, aiRules)
};

}  // namespace qel
