#pragma once

#include <string>

/// What client and server say to each other about money.
///
///   player.mallInfo       rechargedIds [goods bought at least once], sumCharge (money paid so far), pocketMoney,
///                         monthCards {card id: {endTimes, lastRewardTimes (server ms), lastDuration (days)}}
///   player.privilegeInfo  member and subscribe {endTime, rewardTime (server ms)}
///   player.payShopInfo    boughtTimes and openTimes (server s) {row of "PayShop": number}
///   player.chargeGuideInfo.chargeGuides   [rows of "ChargeGuide" to show]
///
/// Buying has two steps. An order says what is bought and what it costs; then money comes, from a publisher or from the
/// purse of play money that fills by itself, a little each day. Goods are delivered when it has come: once an order,
/// however often that is told.
namespace qel::protocol::recharge {

inline const std::string kMall = "player.mallInfo.";
inline const std::string kPocketMoney = kMall + "pocketMoney";
inline const std::string kPrivileges = "player.privilegeInfo.";
inline const std::string kPacks = "player.payShopInfo.";

enum Opcode : int {
  kOrder = 10721,             // {payId} -> {orderId, price, playMoney}
  kPayWithPlayMoney = 10722,  // {orderId} -> {rewards}
  kMonthCardReward = 10723,   // {id} -> {rewards}
  kPrivilegeReward = 10724,   // {type: "member"} -> {rewards}
};

}  // namespace qel::protocol::recharge
