#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/gameplay/grid/model/GridTypes.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/tower/api.h"

namespace qel {

// The screens and popups that only the tower itself opens.

/// Opens the popup before a fight.
struct TowerFight {
  // The enemies' position, as GridPos::code().
  int pos = 0;
  // The difficulty, from 1, where the player can choose one.
  int index = 1;
  // A row of "InfinitiTowerStage", to show enemies who are not on the floor; "" otherwise.
  std::string stage = {};
  FIELDS(pos, index, stage)
};
inline constexpr Popup<TowerFight> kInfiniteTowerSingleBattleView{"InfiniteTowerSingleBattleView"};
/// Opens the screen that edits the team.
struct TowerEmbattle {
  // The wave to show first, from 1.
  int waveIndex = 1;
  FIELDS(waveIndex)
};
inline constexpr View<TowerEmbattle> kInfiniteTowerEmbattleView{"InfiniteTowerEmbattleView"};

/// Opens the popup after a won fight.
struct TowerWin {
  // Stars for the fight, from 1 to 3.
  int star = 0;
  // The ids of the heroes who were left at the end.
  std::vector<std::string> heroes = {};
  Rewards reward;
  // Called when the popup has closed.
  std::function<void()> closed;
  FIELDS(star, heroes, reward)
};
inline constexpr Popup<TowerWin> kInfiniteTowerWinView{"InfiniteTowerWinView"};

}  // namespace qel
