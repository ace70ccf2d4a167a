#pragma once

#include <functional>
#include <string>
#include <vector>

#include "qel/gameplay/grid/model/GridTypes.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/tower/api.h"

namespace qel {

// What opens above the floor. Nobody else opens it.

/// Somebody is in the way: the player's team, theirs, and how to settle it.
struct TowerFight {
  // GridPos::code
  int pos = 0;
  // Of several hats
  int index = 1;
  // A row of "InfinitiTowerStage", to see a party that stands nowhere.
  std::string stage = {};
  FIELDS(pos, index, stage)
};
inline constexpr Popup<TowerFight> kInfiniteTowerSingleBattleView{"InfiniteTowerSingleBattleView"};
struct TowerEmbattle {
  // Which of two teams shows first.
  int waveIndex = 1;
  FIELDS(waveIndex)
};
inline constexpr View<TowerEmbattle> kInfiniteTowerEmbattleView{"InfiniteTowerEmbattleView"};

struct TowerWin {
  // 1 to 3
  int star = 0;
  // Who still stood at the end.
  std::vector<std::string> heroes = {};
  Rewards reward;
  std::function<void()> closed;
  FIELDS(star, heroes, reward)
};
inline constexpr Popup<TowerWin> kInfiniteTowerWinView{"InfiniteTowerWinView"};

}  // namespace qel
