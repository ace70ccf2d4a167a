/*
 * Answers questions about one item from its "Item" row, which the constructor looks up once and
 * keeps. Most answers only read a field. Selling a hero's pieces also asks the Bag, and getPieces
 * may turn to other tables, so those answers can differ between items whose own rows look alike.
 */
#include "qel/gameplay/develop/model/bag/Item.h"

#include <algorithm>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulLibRow.h"

namespace qel {

// The row is looked up with _id and not with id, which has been moved from by then. This relies on
// _id being declared before _config.
Item::Item(World& world, std::string id)
    : _world(world), _id(std::move(id)), _config(world.config().row<"Item">(_id)) {}

std::string Item::getName() const {
  const std::string key = _config["Name"].text();
  return _world.strings().get(key.empty() ? _id : key);
}

std::string Item::getDesc() const { return _world.strings().get(_config["Desc"].text()); }

std::int64_t Item::getSellNumber() const {
  if (getType() == ItemType::kHeroPiece && _world.get<Bag>().spare(_id) == 0) return 0;
  return _config["SellPrice"].integer();
}

std::vector<std::string> Item::getRewardIds() const {
  const Value& reward = _config["Reward"];
  // The table writes a single reward as plain text and several as a list; both come out as a list
  // here.
  if (reward.isText()) return {reward.text()};
  std::vector<std::string> ids;
  for (const Value& id : reward.items()) ids.push_back(id.text());
  return ids;
}

std::int64_t Item::getPieces() const {
  ConfigReader& config = _world.config();
  const Value& target = getTargetId();
  const std::string type = getType();
  // The row's own amountNeed holds unless one of the three piece types below replaces it.
  std::int64_t pieces = target["amountNeed"].integer();
  if (type == ItemType::kHeroPiece) {
    pieces = config.row<"HeroBase">(target["hero"].view())["CombineCost"].integer();
  } else if (type == ItemType::kEquipPiece) {
    pieces = config.constant("Equip_ComposeNum").integer(100);
  } else if (type == ItemType::kHeroSoulPiece) {
    const std::int64_t star = config.row<HeroSoulLibRow>(target["soul"].view()).star;
    // Stars count from 1 but steps from 0, so a soul of star 3 reads the step at index 2.
    pieces = stepAt(config.constant("HeroSoul_FragAmount"), star - 1).integer();
  }
  // A count of 0, as for an item that is no piece, becomes 1.
  return std::max<std::int64_t>(pieces, 1);
}

RowOf<"Reward"> Item::getReward() const {
  const std::vector<std::string> ids = getRewardIds();
  // Only the first id counts here; getRewardIds has the rest.
  return _world.config().row<"Reward">(ids.empty() ? std::string() : ids.front());
}

}  // namespace qel
