#include "qel/gameplay/develop/model/Trial.h"

#include "common/Tree.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

Trial::Trial(World& now) : _world(now.clock(), now.random(), now.config(), now.strings()) {
  _world.setServerOffset(now.serverMillis() - now.clock().wallMillis());
  _world.get<PlayerSync>().apply(now.get<PlayerSync>().tree());
}

void Trial::set(std::string_view path, Value value) {
  Value change = Value::map();
  tree::set(change, path, std::move(value));
  _world.get<PlayerSync>().apply(change);
}

bool Trial::pay(const GrowthStep& step) {
  const Bag& bag = _world.get<Bag>();
  if (!step.possible(bag)) return false;
  for (const Amount& cost : merged(step.costs))
    set(protocol::develop::kPlayer + "bag." + cost.id, bag.changed(cost.id, -cost.amount));
  return true;
}

}  // namespace qel
