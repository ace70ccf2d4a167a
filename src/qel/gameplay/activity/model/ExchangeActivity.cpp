/*
 * Merges the server's counts and reminders with the rows of the config, and judges from the
 * player's bag which exchanges can be made. An entry comes into being when its count first
 * arrives; the lookups, the sorted list and the reminder check all read that one map.
 */
#include "qel/gameplay/activity/model/ExchangeActivity.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

void ExchangeActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  for (const auto& [key, amount] : data["exchangeAmount"].members()) {
    const std::string id(key);
    const auto config = _world.config().row<"ActivityExchange">(id);
    // Ids without a config row get no entry. This keeps config non-null in every stored exchange,
    // which isPossible relies on when it reads the cost.
    if (!config.isMap()) continue;
    Exchange& exchange = _exchanges[id];
    if (!exchange.config) {
      exchange.id = id;
      exchange.config = &config.record();
      exchange.index = getExchangeIndex(id);
    }
    exchange.amount = amount.asInt();
  }
  if (!data.contains("remindExchangeId")) return;
  // The list of reminders is complete whenever it comes, so all flags are cleared before the
  // listed ones are set. This runs after the counts, so that exchanges new in the same message can
  // be flagged too.
  for (auto& [id, exchange] : _exchanges) exchange.isRemind = false;
  for (const Value& id : data["remindExchangeId"].items())
    if (const auto found = _exchanges.find(id.view()); found != _exchanges.end()) found->second.isRemind = true;
}

bool ExchangeActivity::isPossible(const Exchange& exchange) const {
  return exchange.amount > 0 && _world.get<Bag>().covers(readFields<Amounts>((*exchange.config)["Cost"]));
}

bool ExchangeActivity::hasRewardToGet() const {
  return std::ranges::any_of(_exchanges,
                             [this](const auto& one) { return one.second.isRemind && isPossible(one.second); });
}

int ExchangeActivity::getExchangeIndex(std::string_view id) const {
  int index = 0;
  for (const Value& listed : getActivityConfig()["exchange"].items()) {
    ++index;
    if (listed.view() == id) return index;
  }
  return 0;
}

// The pointer stays good across later synchronize calls, since map entries do not move and none is
// erased here.
const ExchangeActivity::Exchange* ExchangeActivity::getExchangeDataById(std::string_view id) const {
  const auto found = _exchanges.find(id);
  return found == _exchanges.end() ? nullptr : &found->second;
}

std::vector<const ExchangeActivity::Exchange*> ExchangeActivity::getSortExchangeList() const {
  std::vector<const Exchange*> list;
  for (const auto& [id, exchange] : _exchanges) list.push_back(&exchange);
  std::ranges::sort(list, [](const Exchange* one, const Exchange* other) {
    // False sorts before true, so exchanges with times left lead. Places 1, 2 and 3 with 0, 2 and
    // 5 times left come out as 2, 3, 1.
    return std::pair(one->amount == 0, one->index) < std::pair(other->amount == 0, other->index);
  });
  return list;
}

}  // namespace qel
