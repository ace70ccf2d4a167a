#include "qel/gameplay/develop/model/bag/Item.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"

namespace qel {

Item::Item(World& world, std::string id)
    : _world(world), _id(std::move(id)), _config(world.config().row<"Item">(_id)) {}

std::string Item::getName() const {
  const std::string key = _config["Name"].text();
  return _world.strings().get(key.empty() ? _id : key);
}

std::string Item::getDesc() const { return _world.strings().get(_config["Desc"].text()); }

std::vector<std::string> Item::getRewardIds() const {
  const Value& reward = _config["Reward"];
  if (reward.isText()) return {reward.text()};
  std::vector<std::string> ids;
  for (const Value& id : reward.items()) ids.push_back(id.text());
  return ids;
}

RowOf<"Reward"> Item::getReward() const {
  const std::vector<std::string> ids = getRewardIds();
  return _world.config().row<"Reward">(ids.empty() ? std::string() : ids.front());
}

}  // namespace qel
