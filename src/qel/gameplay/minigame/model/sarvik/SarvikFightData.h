#pragma once

#include <algorithm>
#include <map>
#include <string>

#include "common/Number.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikConfig.h"

namespace qel {

/// What the player has reached so far in one play of Sarvik's Run.
class SarvikFightData {
 public:
  void addReward(const std::string& rewardId) { ++_rewardIds[rewardId]; }
  void addScore(double score) { _score += score; }
  void addEnergy(int energy) { _energy = std::min(_energy + energy, SarvikConfig::skillCondition); }
  void addEnemy(const std::string& enemyId) { ++_enemies[enemyId]; }
  void setEnergy(int energy) { _energy = energy; }

  /// Reward ids, and how often each was picked up.
  const std::map<std::string, int>& getRewardIds() const { return _rewardIds; }
  const std::map<std::string, int>& getEnemyList() const { return _enemies; }
  int getEnergy() const { return _energy; }
  int getScore() const { return static_cast<int>(floorFixed(_score * SarvikConfig::scoreCoefficient)); }

 private:
  std::map<std::string, int> _rewardIds, _enemies;
  double _score = 0;
  int _energy = 0;
};

}  // namespace qel
