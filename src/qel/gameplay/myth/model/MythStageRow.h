#pragma once

#include <optional>
#include <string>
#include <vector>

#include "config/Rows.h"

namespace qel {

/// A row of "MythStage": a party of enemies on the Moth Map.
struct MythStageRow {
  static const RowKind kTable;
  std::string id, enemyName, pointHead, type, background, stageBattleConfig;
  // Rows of "MythArmy"
  std::vector<std::string> stageArmy;
  // `power` is the party's combat as a share of what its floor recommends. `skills` is the factor by which its skills
  // raise that above its bare strength.
  double power = 1;
  std::optional<double> skills;
  int score = 0, perks = 0, coin = 0;
  Value victoryConditions, aiRules;
  COLUMNS(id, enemyName, pointHead, type, background, stageBattleConfig, stageArmy, power, skills, score, perks, coin,
          victoryConditions, aiRules)
};

}  // namespace qel
