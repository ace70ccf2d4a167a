#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/ExchangeActivity.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

bool holds(const Value& list, const std::string& id) {
  const auto& items = list.items();
  return std::ranges::any_of(items, [&](const Value& one) { return one.view() == id; });
}

/// Switches the reminder of an exchange on, or off again.
void toggleReminder(PlayerData& player, const std::string& path, const std::string& id) {
  const Value before = player.at(path + "remindExchangeId");
  Value wanted = Value::list();
  for (const Value& one : before.items())
    if (one.view() != id) wanted.push(one);
  if (!holds(before, id)) wanted.push(id);
  player.set(path + "remindExchangeId", wanted);
}

/// kSwap makes the exchange {exchangeId} so many {times}. kRemind switches the reminder of {exchangeId} on or off.
Answer answerExchange(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const std::string id = param["exchangeId"].text();
  const int times = timesOf(param, "times", 999);
  const auto operation = param["doActivityType"].integer();
  if (!holds(row.activityConfig["exchange"], id) || !times) return Answer::refuse(codes::kBadRequest);
  if (operation == ExchangeActivity::kRemind) {
    toggleReminder(player, path, id);
    return {};
  }
  if (operation != ExchangeActivity::kSwap) return Answer::refuse(codes::kBadRequest);
  const std::string left = path + "exchangeAmount." + id;
  if (player.at(left).integer() < times) return Answer::refuse(codes::kNoTimesLeft);
  const auto exchange = player.world().config().row<"ActivityExchange">(id);
  Amounts costs = readFields<Amounts>(exchange["Cost"]);
  for (Amount& cost : costs) cost.amount *= times;
  if (const int code = spend(player, costs)) return Answer::refuse(code);
  player.add(left, -times);
  return Value::map({{"rewards", give(player, exchange["Reward"].text(), times)}});
}

/// Sets how often the player can make each exchange from now on.
void resetExchanges(PlayerData& player, const std::string& path, const ActivityRow& row) {
  for (const Value& id : row.activityConfig["exchange"].items())
    player.set(path + "exchangeAmount." + id.text(),
               player.world().config().row<"ActivityExchange">(id.view())["Amount"]);
}

void beginExchange(PlayerData& player, const std::string& path, const ActivityRow& row) {
  player.set(path + "remindExchangeId", Value::list());
  resetExchanges(player, path, row);
}

/// Called on each new day. In activities with "Reset" 1 the player can then make all exchanges again.
void renewExchange(PlayerData& player, const std::string& path, const ActivityRow& row) {
  if (row.reset == 1) resetExchanges(player, path, row);
}

}  // namespace

namespace kinds {

void exchange(Server& server) {
  server.get<Activities>().add("EXCHANGE", {.begin = beginExchange, .newDay = renewExchange, .act = answerExchange});
}

}  // namespace kinds
}  // namespace qel
