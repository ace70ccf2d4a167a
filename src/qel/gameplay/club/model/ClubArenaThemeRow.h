#pragma once

#include <string>

#include "config/Rows.h"

namespace qel {

/// A row of "ClubArenaTheme": which heroes may fight in a theme of the club arena, and how its fights look.
struct ClubArenaThemeRow {
  static const RowKind kTable;
  std::string id, name, desc, longDesc, animation, background, smallBackGround, stageBattleConfig, battleMatrix;
  // {column of "HeroBase": [values that a hero may have there]}
  Value heroCondition;
  Value aIHeroPool, aIHeroRule, victoryConditions, playerAiRules;
  COLUMNS(id, name, desc, longDesc, animation, background, smallBackGround, stageBattleConfig, battleMatrix,
          heroCondition, aIHeroPool, aIHeroRule, victoryConditions, playerAiRules)
};

}  // namespace qel
