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
  int pos = 0;             // GridPos::code
  int index = 1;           // of several hats
  std::string stage = {};  // a row of "InfinitiTowerStage", to see a party that stands nowhere
  FIELDS(pos, index, stage)
};
inline constexpr View<TowerFight> kInfiniteTowerSingleBattleView{"InfiniteTowerSingleBattleView"};
struct TowerEmbattle {
  int waveIndex = 1;  // which of two teams shows first
  FIELDS(waveIndex)
};
inline constexpr View<TowerEmbattle> kInfiniteTowerEmbattleView{"InfiniteTowerEmbattleView"};

struct TowerWin {
  int star = 0;                          // 1 to 3
  std::vector<std::string> heroes = {};  // who still stood at the end
  Rewards reward;
  std::function<void()> closed;
  FIELDS(star, heroes, reward)
};
inline constexpr View<TowerWin> kInfiniteTowerWinView{"InfiniteTowerWinView"};

}  // namespace qel
