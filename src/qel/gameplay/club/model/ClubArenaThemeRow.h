#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "ClubArenaTheme": by which rules a table of the derby is played.
struct ClubArenaThemeRow {
  static const RowKind kTable;
  std::string id, name, desc, longDesc, animation, background, smallBackGround, stageBattleConfig, battleMatrix;
  // {a column of "HeroBase": what may stand there}
  Value heroCondition;
  Value aIHeroPool, aIHeroRule, victoryConditions, playerAiRules;
  COLUMNS(id, name, desc, longDesc, animation, background, smallBackGround, stageBattleConfig, battleMatrix,
          heroCondition, aIHeroPool, aIHeroRule, victoryConditions, playerAiRules)
};

}  // namespace qel
