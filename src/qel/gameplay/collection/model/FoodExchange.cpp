/*
 * Looks up the prices of foods in a config constant and scales them by the wanted amount.
 */
#include "qel/gameplay/collection/model/FoodExchange.h"

#include "config/ConfigReader.h"

namespace qel {

const Value& FoodExchange::offers() const { return _world.config().constant("Collect_RareFoodExchange"); }

const Value& FoodExchange::offer(std::string_view foodId) const {
  // Static, because a reference to it is returned and must outlive the call.
  static const Value kNone;
  for (const Value& one : offers().items())
    if (one["id"].view() == foodId) return one;
  return kNone;
}

Amounts FoodExchange::price(std::string_view foodId, int way, int amount) const {
  Amounts price;
  // Ways count from 1; 0 would wrap round in the index below.
  if (way < 1) return price;
  for (const Value& cost : offer(foodId)["ways"].at(static_cast<std::size_t>(way - 1)).items())
    price.push_back({cost["id"].text(), cost["amount"].integer() * amount});
  return price;
}

}  // namespace qel
