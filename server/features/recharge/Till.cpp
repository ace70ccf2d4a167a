/*
 * Takes a purchase from the order to its delivery. An order is accepted only if something sells
 * that row of "Pay" and its limits allow it, and is then kept among the player's secrets until the
 * payment is reported. The payment finds the player through the order id, hands out the goods,
 * counts the money and stores the rewards in the order. These stored rewards mark it as delivered,
 * so a repeated report gets the same answer and gives nothing twice.
 */
#include "server/features/recharge/Till.h"

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/recharge.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/recharge/model/DiscountShop.h"
#include "qel/gameplay/recharge/model/RechargeAndVipModel.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"

namespace qel {
namespace {

using namespace protocol::recharge;
namespace codes = protocol::develop;

// The player's secret with orders: {order id: {payId, delivered}}
constexpr const char* kOrders = "recharge.orders";

/// The entry of a list that is paid with this row of "Pay"; null for none.
template <class List>
auto soldFor(const List& list, const std::string& payId) -> decltype(list.front().get()) {
  // The list still owns what is returned, so the pointer must not outlive its entry.
  for (const auto& one : list)
    if (one->getPayId() == payId) return one.get();
  return nullptr;
}

/// The last millisecond of the game day that is so many days after today.
std::int64_t endOfDay(World& world, int daysLater) {
  const auto& time = world.get<TimeUtil>();
  // With 0 days this is the last millisecond of today, just before the next game day begins.
  return (time.dayBegins(time.now()) + (daysLater + 1) * std::int64_t{TimeUtil::kDaySeconds}) * 1000 - 1;
}

Value deliverGoods(PlayerData& player, const RechargeGoodsModel& goods) {
  const std::string id = goods.getProductId();
  // Worked out before the id is noted as bought, because the first purchase bonus depends on that.
  // With 60 diamonds, a gift of 6 and a first bonus of 60, the first purchase brings 126 and later
  // ones 66.
  const std::int64_t onTop = goods.getGiftNumber() + (goods.getIsFirstRecharge() ? goods.getFirstBuyNumber() : 0);
  if (goods.getIsFirstRecharge()) {
    Value bought = player.at(kMall + "rechargedIds");
    bought.push(id);
    player.set(kMall + "rechargedIds", bought);
  }
  return give(player, Amounts{{std::string(CurrencyIdKind::kDiamond), goods.getNumber() + onTop}});
}

/// A month that is paid before the last one is over is added to it.
Value deliverCard(PlayerData& player, const MonthCardModel& card) {
  const bool active = card.isActive();
  const std::int64_t days = card.getDuration(), diamonds = card.getReturnNum();
  // Today counts as the first day of a new card, hence the minus one: 30 days end with the 29th
  // day after today. An active card just gets its days added, as can happen when an order from
  // before its activation is paid late.
  const std::int64_t end = active ? card.getEndTimes() + days * TimeUtil::kDaySeconds * 1000
                                  : endOfDay(player.world(), card.getDuration() - 1);
  // The duration must grow along with the end, because the letters for missed rewards reckon the
  // card's first day from both. A card of 30 days that is prolonged by 30 stores 60.
  player.set(kMall + "monthCards." + card.getId(),
             Value::map({{"endTimes", end},
                         {"lastRewardTimes", active ? card.getLastRewardTimes() : 0},
                         {"lastDuration", active ? card.getLastDuration() + days : days}}));
  return give(player, Amounts{{std::string(CurrencyIdKind::kDiamond), diamonds}});
}

/// Adds a month to what is left of the last one.
Value deliverPrivilege(PlayerData& player, const PrivilegeModel& privilege) {
  constexpr int kDays = 30;
  constexpr std::int64_t kDayMillis = std::int64_t{TimeUtil::kDaySeconds} * 1000;
  // With five days left, the new end is 35 days from now; after the end, time starts from now.
  // These are spans of 24 hours, not cut at the end of a game day as for cards.
  const std::int64_t now = player.world().serverMillis(), begins = std::max(privilege.getEndTime(), now);
  const std::string path = kPrivileges + privilege.getType();
  player.set(path + ".endTime", begins + kDays * kDayMillis);
  // Other types have only an end time; the reward time and the head frame below are for members.
  if (privilege.getType() != "member") return Value::list();
  // The first gift is today's: nothing was missed before.
  if (begins == now) player.set(path + ".rewardTime", std::max(privilege.getRewardTime(), now - kDayMillis));
  return give(player, Value::list({Value::map({{"type", static_cast<int>(RewardType::kHeadFrame)},
                                               {"code", player.world().config().constant("MemberFrameId")}})}));
}

/// Forgets old orders that were delivered. The latest stay, since a publisher may tell twice of a payment, and so do
/// all that may still be paid.
void forgetOld(Value& orders) {
  constexpr std::size_t kMostDelivered = 50;
  // The ids are copied first, since erasing while going through members() would change what is
  // being read.
  std::vector<std::string> delivered;
  for (const auto& [id, order] : orders.members())
    if (order.has("delivered")) delivered.emplace_back(id);
  // With 52 delivered orders, the first two go. Adding on the left avoids subtracting 50 from a
  // smaller unsigned size, which would wrap around.
  for (std::size_t i = 0; i + kMostDelivered < delivered.size(); ++i) orders.erase(delivered[i]);
}

}  // namespace

// Every seller that knows the row can refuse it, and at least one must know it. Limits are checked
// before an open order is looked for, so one that can't be bought any more isn't offered again.
Answer Till::order(PlayerData& player, const std::string& payId) {
  const auto pay = player.world().config().row<"Pay">(payId);
  if (!pay.isMap()) return Answer::refuse(codes::kBadRequest);
  const auto& shop = player.world().get<RechargeAndVipModel>();
  const MonthCardModel* card = soldFor(shop.getMonthCardList(), payId);
  if (card && card->isActive()) return Answer::refuse(codes::kAlreadyDone);
  bool sold = card || soldFor(shop.getRechargeGoodsList(), payId);
  for (const PrivilegeModel* privilege : {&shop.getMember(), &shop.getSubscribe()}) {
    if (privilege->getConfigId() != payId) continue;
    if (!privilege->mayBuy()) return Answer::refuse(codes::kAlreadyDone);
    sold = true;
  }
  const DiscountShop packs(player.world());
  if (const std::string pack = packs.packFor(payId); !pack.empty()) {
    if (!packs.isOpen(pack)) return Answer::refuse(codes::kNoTimesLeft);
    sold = true;
  }
  for (const Goods& goods : _goods) {
    if (!goods.knows(player, payId)) continue;
    if (!goods.mayBuy(player, payId)) return Answer::refuse(codes::kNoTimesLeft);
    sold = true;
  }
  // The row has a price, but no feature would deliver it.
  if (!sold) return Answer::refuse(codes::kNotForSale);

  const auto ordered = [&pay](const std::string& orderId) {
    return Value::map({{"orderId", orderId}, {"price", pay["Price"]}, {"playMoney", true}});
  };
  Value& orders = player.secret(kOrders);
  if (!orders.isMap()) orders = Value::map();
  // An order that was never paid is used again. With several of them the player could buy beyond the limit.
  for (const auto& [id, order] : orders.members())
    if (!order.has("delivered") && order["payId"].view() == payId) return ordered(std::string(id));
  // The counter is kept apart from the orders, so forgetting old ones never frees a number for use
  // again.
  const std::int64_t number = player.secret("recharge.number").integer() + 1;
  player.secret("recharge.number") = number;
  const std::string orderId = player.roleId() + "-" + std::to_string(number);
  // The orders are fetched anew, so that nothing depends on the reference taken before another
  // secret was written.
  player.secret(kOrders).set(orderId, Value::map({{"payId", payId}}));
  return ordered(orderId);
}

// An unknown or delivered order costs 0. Paying with play money then takes nothing from the purse
// and leaves the answer to paid().
std::int64_t Till::owed(PlayerData& player, const std::string& orderId) const {
  const Value& order = std::as_const(player).secret(kOrders)[orderId];
  if (!order.isMap() || order.has("delivered")) return 0;
  return player.world().config().row<"Pay">(order["payId"].view())["Price"].integer();
}

// Limits aren't asked again here: what was ordered in time is delivered even if the offer has
// closed meanwhile.
Answer Till::paid(const std::string& orderId) {
  // The role id is all that stands before the first "-", as order() has put it together, so a role
  // id must not contain one.
  PlayerData* player = _server.player(orderId.substr(0, orderId.find('-')));
  if (!player) return Answer::refuse(codes::kBadRequest);
  const Value order = std::as_const(*player).secret(kOrders)[orderId];
  if (!order.isMap()) return Answer::refuse(codes::kBadRequest);
  if (order.has("delivered")) return Value::map({{"rewards", order["delivered"]}});

  const std::string payId = order["payId"].text();
  const auto& shop = player->world().get<RechargeAndVipModel>();
  // Read before anything is given, to tell at the end whether this payment has raised the level.
  const int patron = player->world().get<Player>().getVipLevel();
  const double price = player->world().config().row<"Pay">(payId)["Price"].number();
  Value rewards = Value::list();
  if (const auto* goods = soldFor(shop.getRechargeGoodsList(), payId)) rewards = deliverGoods(*player, *goods);
  if (const auto* card = soldFor(shop.getMonthCardList(), payId)) rewards = deliverCard(*player, *card);
  for (const char* type : {"member", "subscribe"}) {
    // The model is fetched in each round, because a delivery before it may have changed the
    // player's data. The type is compared as a string_view, since comparing two char pointers
    // would compare addresses.
    const auto& now = player->world().get<RechargeAndVipModel>();
    const PrivilegeModel& privilege = type == std::string_view("member") ? now.getMember() : now.getSubscribe();
    if (privilege.getConfigId() == payId) rewards = deliverPrivilege(*player, privilege);
  }
  if (const std::string id = DiscountShop(player->world()).packFor(payId); !id.empty()) {
    // The reward is copied before the purchase is counted, so that the count can't influence which
    // reward is given.
    const std::string reward = DiscountShop(player->world()).pack(id).reward;
    player->add(kPacks + "boughtTimes." + id, 1);
    rewards = give(*player, reward);
  }
  for (const Goods& goods : _goods)
    if (goods.knows(*player, payId)) rewards = goods.deliver(*player, payId);
  // The sum and the VIP experience come before the deed, so that whoever reacts to the payment
  // finds it counted. A price of 6 brings 60 experience.
  player->add(kMall + "sumCharge", price);
  // VIP exp: ten for each unit of money, whatever it has bought.
  give(*player, Amounts{{std::string(CurrencyIdKind::kVipExp), static_cast<std::int64_t>(10 * price)}});
  player->did({DeedKind::kPay, price, {payId}, &rewards});
  Value delivered = order;
  delivered.set("delivered", rewards);
  player->secret(kOrders).set(orderId, delivered);
  // Runs after the new mark is stored, so this order already counts among the delivered ones.
  forgetOld(player->secret(kOrders));
  // One letter is sent even if several levels were gained: from 2 to 4, it names only 4.
  if (const int level = player->world().get<Player>().getVipLevel(); level > patron)
    sendMail(*player, "Mail_Patron", Value::map({{"level", level}}));
  return Value::map({{"rewards", rewards}});
}

}  // namespace qel
