/*
 * Sells goods for a limited number of pieces per player. A purchase names its goods by their place
 * in the activity's "goods" list, and the same place is the key of the counter under "sold." in
 * the player's data. The counters are set to zero when the activity begins, grow with each
 * purchase, and may be cleared again on a new day.
 */
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/DiamondShopLimitActivity.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

void beginSale(PlayerData& player, const std::string& path, const ActivityRow& row) {
  for (std::size_t place = 0; place < row.activityConfig["goods"].size(); ++place)
    player.set(path + "sold." + std::to_string(place), 0);
}

/// kBuy buys so many pieces {amount} of the goods {index: their place in the list, from 0}.
Answer buy(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto& goods = modelOf<DiamondShopLimitActivity>(player, row).getItemList();
  const Value& index = param["index"];
  const int amount = timesOf(param, "amount", 999);
  // The sign and the upper bound are checked on the signed number, before the cast to an unsigned
  // index below.
  if (param["doActivityType"].integer() != DiamondShopLimitActivity::kBuy || !index.isNumber() || index.integer() < 0 ||
      index.integer() >= static_cast<std::int64_t>(goods.size()) || amount == 0)
    return Answer::refuse(codes::kBadRequest);
  const DiamondShopLimitActivity::Sale sale = goods[static_cast<std::size_t>(index.integer())];
  // An order that exceeds the limit is refused as a whole, not cut down: with 3 of 5 sold, 2 more
  // pass and 3 are refused.
  if (sale.saleNums + amount > sale.limitSum) return Answer::refuse(codes::kNoTimesLeft);
  // The price is for one piece, so 4 pieces at 30 cost 120. A code other than 0 ends the purchase
  // before it is counted or any goods are given.
  if (const int code = spend(player, {{sale.price.id, sale.price.amount * amount}})) return Answer::refuse(code);
  player.add(path + "sold." + std::to_string(index.integer()), amount);
  return Value::map({{"rewards", give(player, sale.rewardId, amount)}});
}

}  // namespace

namespace kinds {

void sale(Server& server) {
  server.get<Activities>().add("TIME_LIMIT_SALE",
                               {.begin = beginSale,
                                .newDay =
                                    [](PlayerData& player, const std::string& path, const ActivityRow& row) {
                                      // With any other "reset" the counters carry over from day to
                                      // day until the activity begins anew.
                                      if (row.reset == 1) beginSale(player, path, row);
                                    },
                                .act = buy});
}

}  // namespace kinds
}  // namespace qel
