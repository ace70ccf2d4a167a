#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class ConfigReader;
class Random;

/// How the things of a group follow each other.
namespace ProposalEnemyAppearType {
inline constexpr std::string_view normal = "normal", random = "random", randomGroup = "randomGroup";
}

/// What the house throws, a handful at a time: which things in which order, and how long it waits between them.
class ProposalEnemyGroup {
 public:
  ProposalEnemyGroup(ConfigReader& config, Random& random, std::string_view id);

  void firstCreateEnemy() { rCreateEnemyQueue(getEnemyType(), _record["Array"]); }
  /// Shuffles once more, or draws one of several groups and puts its things behind those already there.
  void rCreateEnemyQueue(std::string_view type, const Value& queue);

  /// From 1; the first one again behind the last.
  std::string getEnemyIdByIndex(int index) const;
  int getEnemyCount() const { return static_cast<int>(_enemies.size()); }
  std::string_view getEnemyType() const { return _record["BubbleType"].view(); }
  /// Seconds until the next thing, and besides until the next group.
  double getNextGroupSleepTime() { return wait(_record["NextBubble"]); }
  double getCurGroupSleepTime() { return wait(_record["NextWave"]); }

 private:
  double wait(const Value& range);

  ConfigReader& _config;
  Random& _random;
  Value _record;
  std::vector<std::string> _enemies;
};

}  // namespace qel
