#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class ConfigReader;
class Random;

/// The values of "BubbleType": how the things of a group follow each other.
namespace ProposalEnemyAppearType {
inline constexpr std::string_view normal = "normal", random = "random", randomGroup = "randomGroup";
}

/// A row of "MiniProposeBattle": a group of things that are thrown on the stage, their order, and the time between
/// them.
class ProposalEnemyGroup {
 public:
  ProposalEnemyGroup(ConfigReader& config, Random& random, std::string_view id);

  void firstCreateEnemy() { rCreateEnemyQueue(getEnemyType(), _record["Array"]); }
  /// For the type `random` shuffles the things. For `randomGroup` draws one of the groups in "EnemyWave" and adds its
  /// things behind those already there.
  void rCreateEnemyQueue(std::string_view type, const Value& queue);

  /// The thing with this number, from 1. After the last thing of the group comes the first again.
  std::string getEnemyIdByIndex(int index) const;
  int getEnemyCount() const { return static_cast<int>(_enemies.size()); }
  std::string_view getEnemyType() const { return _record["BubbleType"].view(); }
  /// Seconds until the next thing is thrown, and how many more seconds to wait before the next group. Both are random.
  double getNextGroupSleepTime() { return randomSeconds(_record["NextBubble"]); }
  double getCurGroupSleepTime() { return randomSeconds(_record["NextWave"]); }

 private:
  /// `range` is [least, most] milliseconds.
  double randomSeconds(const Value& range);

  ConfigReader& _config;
  Random& _random;
  Value _record;
  std::vector<std::string> _enemies;
};

}  // namespace qel
