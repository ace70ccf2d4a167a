/*
 * Binds a carried item to its config row and updates its id and amount from server records.
 */
#include "qel/gameplay/myth/model/MythItem.h"

#include <stdexcept>
#include <utility>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/World.h"

namespace qel {
namespace {

RowOf<"MythItem"> itemRow(World& world, const std::string& id) {
  const auto row = world.config().row<"MythItem">(id);
  // Thrown while the constructor initialises its members, so an item with an unknown id never
  // comes into being.
  if (row.isNull()) throw std::runtime_error("error:cannot find config id = " + id);
  return row;
}

}  // namespace

// The row is looked up by _itemId because id has been moved from; _itemId must therefore be
// declared before _config.
MythItem::MythItem(World& world, std::string id)
    : _world(world), _itemId(std::move(id)), _config(itemRow(world, _itemId)) {}

void MythItem::sync(const Value& data) {
  if (data["itemId"].isText()) _itemId = data["itemId"].text();
  _amount = data["amount"].asInt(_amount);
}

std::string MythItem::getItemName() const { return _world.strings().get(_config["Name"].text()); }

}  // namespace qel
