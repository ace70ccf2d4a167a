/*
 * Turns one row of the table into an ordered list of ids, and tells from it which thing comes next
 * and how long to wait. The constructor fills the list except for the type `randomGroup`, where
 * `rCreateEnemyQueue` draws another row and takes the things from there. The drawn row replaces
 * `_record`, so the type and the waiting times come from it afterwards.
 */
#include "qel/gameplay/minigame/model/proposal/ProposalEnemyGroup.h"

#include <utility>

#include "common/Random.h"
#include "config/ConfigReader.h"

namespace qel {

ProposalEnemyGroup::ProposalEnemyGroup(ConfigReader& config, Random& random, std::string_view id)
    : _config(config), _random(random), _record(config.requireRow<"MiniProposeBattle">(id)) {
  if (getEnemyType() != ProposalEnemyAppearType::randomGroup)
    for (const Value& enemy : _record["Array"].items()) _enemies.push_back(enemy.text());
}

void ProposalEnemyGroup::rCreateEnemyQueue(std::string_view type, const Value& queue) {
  if (type == ProposalEnemyAppearType::random) {
    if (_enemies.empty())
      for (const Value& enemy : queue.items()) _enemies.push_back(enemy.text());
    const int count = static_cast<int>(queue.size());
    // The last thing keeps its place, because a group ends with its best.
    for (int i = 1; i <= count; ++i) {
      const std::size_t r = static_cast<std::size_t>(_random.random(count) % count);
      const std::size_t c = static_cast<std::size_t>(i % count);
      // Both numbers lie between 0 and count - 1, and 0 means no swap. With 4 things only the
      // indices 0 to 2 change places, and index 3 stays.
      if (r != c && r > 0 && c > 0 && r <= _enemies.size() && c <= _enemies.size())
        std::swap(_enemies[r - 1], _enemies[c - 1]);
    }
  } else if (type == ProposalEnemyAppearType::randomGroup) {
    const Value groups = _record["EnemyWave"];
    const int drawn = _random.random(static_cast<int>(groups.size()));
    // `firstCreateEnemy` passes `type` and `queue` out of the old row, so neither is read after
    // this.
    _record = _config.requireRow<"MiniProposeBattle">(groups.at(static_cast<std::size_t>(drawn) - 1).text());
    for (const Value& enemy : _record["Array"].items()) _enemies.push_back(enemy.text());
  }
}

std::string ProposalEnemyGroup::getEnemyIdByIndex(int index) const {
  if (_enemies.empty()) return {};
  const bool there = index >= 1 && index <= getEnemyCount();
  return _enemies[there ? static_cast<std::size_t>(index) - 1 : 0];
}

double ProposalEnemyGroup::randomSeconds(const Value& range) {
  const int least = range.at(0).asInt(), most = range.at(1).asInt();
  return (least == most ? least : _random.random(least, most)) / 1000.0;
}

}  // namespace qel
