#pragma once

#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikModelBasic.h"

namespace qel {

/// Puts enemies, protective covers and gifts on the street, one after another, as the current storey's row says. A
/// storey is one of the parts into which the way is divided.
class SarvikEnemyFactory {
 public:
  explicit SarvikEnemyFactory(Random& random) : _random(random) {}

  /// Begins a new storey. Its row says how often something comes, how probable each enemy is, and how many covers and
  /// gifts are added to those still to come.
  void enter(const Value& storey, const std::string& giftId);
  /// Lets `seconds` pass. `rate` is the factor for the street's speed. During Sarvik's unique skill no covers and gifts
  /// come; they wait until the skill is over.
  void update(double seconds, double rate, bool isUniqueSkill);

  std::vector<SarvikModelBasic>& getEnemyList() { return _enemies; }
  const std::vector<SarvikModelBasic>& getEnemyList() const { return _enemies; }
  SarvikModelBasic& addEnemy(SarvikModelType type, const std::string& rewardId = {}, int sprites = 0);

 private:
  void buildNextEnemy(bool isUniqueSkill);
  /// A random enemy, from 1 in the order of the storey's "weights". One number more than there are enemies means that
  /// nothing comes.
  int randomEnemyType();

  Random& _random;
  std::vector<SarvikModelBasic> _enemies;
  // The storey's "weights", each added to the sum of those before.
  std::vector<double> _bounds;
  // Seconds between two things, and seconds since the last one.
  double _nextSleepTime = 1, _waited = 0;
  // Covers and gifts still to come.
  int _covers = 0, _gifts = 0;
  std::string _giftId;
  // How many things were put on the street. Each gets this number.
  int _sent = 0;
};

}  // namespace qel
