/*
 * Keeps the list of things on the street and decides when another joins them and what it is.
 * `enter` loads a storey's timing and weights, and `update` then moves the things, removes those
 * that are gone, and builds a new one when the wait is over. Covers and gifts take precedence over
 * enemies.
 */
#include "qel/gameplay/minigame/model/sarvik/SarvikEnemyFactory.h"

#include <array>

#include "common/Random.h"

namespace qel {
namespace {

// The order must match that of the storey's "weights", because the drawn number is used as an
// index here.
constexpr std::array kEnemies = {SarvikModelType::kEnemyNinja, SarvikModelType::kWolf, SarvikModelType::kEnemyEave,
                                 SarvikModelType::kEnemyEagle};

}  // namespace

void SarvikEnemyFactory::enter(const Value& storey, const std::string& giftId) {
  _nextSleepTime = storey["fresh"].number();
  _bounds.clear();
  // Weights of 10, 20 and 30 become the bounds 10, 30 and 60.
  for (const Value& weight : storey["weights"].items())
    _bounds.push_back(weight.number() + (_bounds.empty() ? 0 : _bounds.back()));
  _covers += storey["cover"].asInt();
  _gifts += storey["gift"].asInt();
  _giftId = giftId;
}

void SarvikEnemyFactory::update(double seconds, double rate, bool isUniqueSkill) {
  for (SarvikModelBasic& enemy : _enemies) enemy.move(seconds * kFramesPerSecond, rate, _random);
  std::erase_if(_enemies, [](const SarvikModelBasic& enemy) { return enemy.isGone(); });
  _waited += seconds;
  if (_waited < _nextSleepTime) return;
  _waited = 0;
  buildNextEnemy(isUniqueSkill);
}

void SarvikEnemyFactory::buildNextEnemy(bool isUniqueSkill) {
  // Drawn even when a cover or gift is due. If the draw says that nothing comes, that cover or
  // gift waits for a later turn.
  const int type = randomEnemyType();
  if (type > static_cast<int>(kEnemies.size())) return;
  if (_covers > 0 && !isUniqueSkill) {
    --_covers;
    addEnemy(SarvikModelType::kOwnerProtectionCover);
  } else if (_gifts > 0 && !isUniqueSkill) {
    --_gifts;
    addEnemy(SarvikModelType::kOwnerReward, _giftId);
  } else {
    addEnemy(kEnemies[static_cast<std::size_t>(type) - 1]);
  }
}

int SarvikEnemyFactory::randomEnemyType() { return _random.discreteRandom(_bounds); }

// The reference points into `_enemies`, so it holds only until the list next grows or shrinks.
SarvikModelBasic& SarvikEnemyFactory::addEnemy(SarvikModelType type, const std::string& rewardId, int sprites) {
  const bool isLeft = _random.random(2) == 1;
  SarvikModelBasic& enemy = _enemies.emplace_back(type, ++_sent, isLeft, _random, sprites);
  enemy.rewardId = rewardId;
  return enemy;
}

}  // namespace qel
