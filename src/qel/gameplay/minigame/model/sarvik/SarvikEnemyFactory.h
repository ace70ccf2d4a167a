#pragma once

#include <string>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/minigame/model/sarvik/SarvikModelBasic.h"

namespace qel {

/// Puts things on the street, one after another: whoever a house sends, and what it still owes.
class SarvikEnemyFactory {
 public:
  explicit SarvikEnemyFactory(Random& random) : _random(random) {}

  /// A new house along the street: how often it sends somebody, whom, and what it adds to the debts.
  void enter(const Value& storey, const std::string& giftId);
  /// While Sarvik has his Showpiece, nothing is spent on him.
  void update(double seconds, double rate, bool showpiece);

  std::vector<SarvikModelBasic>& getEnemyList() { return _enemies; }
  const std::vector<SarvikModelBasic>& getEnemyList() const { return _enemies; }
  SarvikModelBasic& addEnemy(SarvikModelType type, const std::string& rewardId = {}, int sprites = 0);

 private:
  void buildNextEnemy(bool showpiece);
  /// From 1, in the order of the houses' weights; one more than there are for nobody.
  int randomEnemyType();

  Random& _random;
  std::vector<SarvikModelBasic> _enemies;
  // Of the draw
  std::vector<double> _bounds;
  double _nextSleepTime = 1, _waited = 0;
  // Still owed
  int _covers = 0, _gifts = 0;
  std::string _giftId;
  int _sent = 0;
};

}  // namespace qel
