#pragma once

#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about money.
///
///   player.mallInfo       rechargedIds [goods bought at least once], sumCharge (money paid so far), pocketMoney,
///                         monthCards {card id: {endTimes, lastRewardTimes (server ms), lastDuration (days)}}
///   player.privilegeInfo  member and subscribe {endTime, rewardTime (server ms)}
///   player.payShopInfo    boughtTimes and openTimes (server s) {row of "PayShop": number}
///   player.chargeGuideInfo.chargeGuides   [rows of "ChargeGuide" to show]
///
/// Buying takes two steps. The client places an order, which fixes the goods and the price. Then the order is paid, by
/// a publisher or with play money, of which the player gets a little each day. The server delivers the goods once for
/// each order, even if it is told of the payment several times.
namespace qel::protocol::recharge {

inline const std::string kMall = "player.mallInfo.";
inline const std::string kPocketMoney = kMall + "pocketMoney";
inline const std::string kPrivileges = "player.privilegeInfo.";
inline const std::string kPacks = "player.payShopInfo.";

struct OrderedGoods {
  // A row of "Pay"
  std::string payId;
  FIELDS(payId)
};
struct Order {
  std::string orderId;
  double price = 0;
  bool playMoney = false;
  FIELDS(orderId, price, playMoney)
};
inline constexpr Ask<OrderedGoods, Order> kOrder{10721};

struct Delivered {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
struct Payment {
  std::string orderId;
  FIELDS(orderId)
};
inline constexpr Ask<Payment, Delivered> kPayWithPlayMoney{10722};

struct CardOfMonth {
  std::string id;
  FIELDS(id)
};
inline constexpr Ask<CardOfMonth, Delivered> kMonthCardReward{10723};
struct Privilege {
  // The privilege whose daily reward is asked for; only "member" has one.
  std::string type;
  FIELDS(type)
};
inline constexpr Ask<Privilege, Delivered> kPrivilegeReward{10724};

}  // namespace qel::protocol::recharge
