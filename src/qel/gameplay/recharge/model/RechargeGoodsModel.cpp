/*
 * Finds what a row costs by following its reference into "Pay".
 */
#include "qel/gameplay/recharge/model/RechargeGoodsModel.h"

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

double moneyPrice(World& world, const Value& row) {
  return world.config().row<"Pay">(row["Pay"].view())["Price"].number();
}

// The price is read from _config, so _config has to stay declared before _price.
RechargeGoodsModel::RechargeGoodsModel(World& world, const std::string& id)
    : _id(id), _config(world.config().requireRow<"Mall">(id)), _price(moneyPrice(world, _config)) {}

}  // namespace qel
