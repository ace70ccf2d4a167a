/*
 * Builds a second World from the player's tree; set() and pay() change it through its own
 * PlayerSync, so its models follow as they do for other changes.
 */
#include "qel/gameplay/develop/model/Trial.h"

#include "common/Tree.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

Trial::Trial(World& now) : _world(now.clock(), now.random(), now.config(), now.strings()) {
  // Gives both worlds the same server time, from which Bag works out what has recovered.
  _world.setServerOffset(now.serverMillis() - now.clock().wallMillis());
  _world.get<PlayerSync>().apply(now.get<PlayerSync>().tree());
}

void Trial::set(const std::vector<std::pair<std::string, Value>>& changes) {
  Value tree = Value::map();
  for (const auto& [path, value] : changes) tree::set(tree, path, value);
  _world.get<PlayerSync>().apply(tree);
}

bool Trial::pay(const GrowthStep& step) {
  const Bag& bag = _world.get<Bag>();
  if (!step.possible(bag)) return false;
  std::vector<std::pair<std::string, Value>> paid;
  // Merged, because changed() starts from the present count each time: of two costs of 300 and 500
  // for one id, only one would count otherwise.
  for (const Amount& cost : merged(step.costs))
    paid.emplace_back(protocol::develop::kPlayer + "bag." + cost.id, bag.changed(cost.id, -cost.amount));
  set(paid);
  return true;
}

}  // namespace qel
