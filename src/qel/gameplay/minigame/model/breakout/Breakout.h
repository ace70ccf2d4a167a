#pragma once

#include <map>
#include <string>

namespace qel {

class ConfigReader;

/// What the player has done so far in one play of the Backdrop Dash.
class Breakout {
 public:
  void cacheKillEnemyData(const std::string& enemyId) { ++_killEnemyList[enemyId], ++_enemyKillCount; }
  void addRage(int amount);
  void countHurt() { ++_roleHurtCount; }
  void countSkill() { ++_useSkillCount; }

  /// Worked out from the beaten enemies each time.
  int getScore(ConfigReader& config) const { return scoreOf(config, _killEnemyList); }
  static int scoreOf(ConfigReader& config, const std::map<std::string, int>& kills);

  const std::map<std::string, int>& getKillEnemyList() const { return _killEnemyList; }
  int getEnemyKillCount() const { return _enemyKillCount; }
  int getRoleHurtCount() const { return _roleHurtCount; }
  int getUseSkillCount() const { return _useSkillCount; }
  int getCurUniquRage() const { return _curUniquRage; }

 private:
  std::map<std::string, int> _killEnemyList;
  int _enemyKillCount = 0, _roleHurtCount = 0, _useSkillCount = 0, _curUniquRage = 0;
};

}  // namespace qel
