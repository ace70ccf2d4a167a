/*
 * Carries a purchase from the question to the player through to the reward popup. With play money,
 * buy compares the price with the purse and waits for a yes before it calls order; with real money
 * it calls order directly. The order is offered to the Sdk first and paid with play money if the
 * Sdk declines it. Rewards in the server's answers go through showRewards, while changed player
 * data arrives separately as EVT_PLAYER_SYNCHRONIZED and is passed on as refresh events for the
 * views.
 */
#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "legs/TimeUtil.h"
#include "protocol/recharge.h"
#include "qel/base/AlertView.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/base/Service.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/recharge/api.h"
#include "sdk/Sdk.h"

namespace qel {

using namespace protocol::recharge;

RechargeAndVipSystem::RechargeAndVipSystem(Client& client) : Actor(client) {
  getRechargeAndVipModel().keepOnly([this](const std::string& payId) { return get<Sdk>().isMatchedPlatform(payId); });
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value& changes) {
    const Value& player = changes["player"];
    // Month cards and privileges share one refresh event, so a change that touches both parts
    // sends it once.
    if (player.contains("mallInfo") || player.contains("privilegeInfo")) dispatch(EVT_REFRESH_MONTHCARD);
    if (player.contains("chargeGuideInfo")) dispatch(EVT_REFRESH_CHARGEGUIDE_VIEW);
  });
}

std::string RechargeAndVipSystem::getMonthCardName(const std::string& cardId) const {
  const MonthCardModel* card = getRechargeAndVipModel().getMonthCardById(cardId);
  // An unknown id gives an empty name instead of a null access.
  return card ? card->getName() : std::string();
}

bool RechargeAndVipSystem::hasMonthCardRedPoint() const {
  const auto& cards = getRechargeAndVipModel().getMonthCardList();
  return std::ranges::any_of(cards, [](const auto& card) { return card->canReceive(); });
}

bool RechargeAndVipSystem::isMemberEntranceHasRedPoint() const {
  const std::int64_t seen = get<CustomDataSystem>().getValue(PrefixType::kGlobal, "MemberShowRedTime").integer();
  const auto& time = world().get<TimeUtil>();
  // A stored time of 0 shows the point to members and others alike. After that it needs a
  // membership that still runs, because mayBuy is also true for one that has ended. A look at the
  // page hides the point for the rest of that day.
  return seen == 0 || (getMember().isActive() && getMember().mayBuy() && !time.isSameDay(seen, time.now()));
}

void RechargeAndVipSystem::enter(const OpenRecharge& page) {
  const auto open = SystemKeeper(world()).isUnlock("Charge_System");
  open ? push(kRechargeMainView, page) : showTip(open.tip);
}

std::string RechargeAndVipSystem::purseText() const {
  if (!usesPlayMoney()) return {};
  return text("Recharge_Purse", Value::map({{"num", getRechargeAndVipModel().getPocketMoney()},
                                            {"more", world().config().constant("PocketMoney_Day")}}));
}

std::string RechargeAndVipSystem::priceText(double price) const {
  return text("NativeCurrency", Value::map({{"price", price}}));
}

void RechargeAndVipSystem::markPrice(Label& label, double price) const {
  // A purse that equals the price is enough: 30 held for a price of 30 is not short. Real money
  // never counts as short here.
  const bool isShort = usesPlayMoney() && static_cast<double>(getRechargeAndVipModel().getPocketMoney()) < price;
  GameStyle::setCostText(label, !isShort);
}

void RechargeAndVipSystem::showRewards(const Value& written) {
  const auto rewards = readFields<Rewards>(written);
  // An answer without rewards opens no popup.
  if (!rewards.empty()) popup(kGetRewardView, {.rewards = rewards});
}

void RechargeAndVipSystem::buy(const std::string& payId) {
  if (!usesPlayMoney()) return order(payId);
  const RechargeAndVipModel& model = getRechargeAndVipModel();
  const std::int64_t price = world().config().row<"Pay">(payId)["Price"].integer();
  // While days are left to wait, the player gets a message with a single button and an empty
  // handler, and the return keeps the order from being placed.
  if (const int days = model.daysUntil(price); days > 0)
    return popup(kAlertView,
                 {.title = text("Recharge_Title"),
                  .content = text("Recharge_InDays",
                                  Value::map({{"held", model.getPocketMoney()}, {"price", price}, {"num", days}})),
                  .sureBtn = true},
                 [](const AlertAnswer&) {});
  popup(kAlertView,
        {.title = text("Recharge_Title"),
         .content = text("Recharge_Sure", Value::map({{"price", priceText(static_cast<double>(price))},
                                                      {"left", model.getPocketMoney() - price}})),
         .sureBtn = true,
         .cancelBtn = true,
         .pays = true},
        [this, payId](const AlertAnswer& answer) {
          // The answer comes after buy has returned, so payId is captured by value. Any response
          // other than kOK ends the purchase before the server has heard of it.
          if (answer.response == AlertResponse::kOK) order(payId);
        });
}

bool RechargeAndVipSystem::usesPlayMoney() const {
  return !get<Sdk>().takesMoney() && !world().get<GameConfigs>().has("closePlayMoney");
}

void RechargeAndVipSystem::order(const std::string& payId) {
  // Payment takes two steps, since the server first has to create the order whose fields the Sdk
  // receives. If pay returns true, nothing more happens here and no rewards are shown by this
  // method. If it returns false, the same orderId is settled with play money, and that answer
  // carries the rewards.
  get<Service>().ask(kOrder, {payId}, [this](const Order& order) {
    if (get<Sdk>().pay(writeFields(order))) return;
    get<Service>().ask(kPayWithPlayMoney, {order.orderId},
                       [this](const Delivered& delivered) { showRewards(delivered.rewards); });
  });
}

void RechargeAndVipSystem::requestObtainMCReward(const std::string& cardId) {
  get<Service>().ask(kMonthCardReward, {cardId},
                     [this](const Delivered& delivered) { showRewards(delivered.rewards); });
}

void RechargeAndVipSystem::requestGetPrivilegeReward(const std::string& type) {
  get<Service>().ask(kPrivilegeReward, {type}, [this](const Delivered& delivered) {
    showRewards(delivered.rewards);
    // The event follows every successful answer, even one whose rewards are empty and show no
    // popup.
    dispatch(EVT_MEMBER_GETREWARD_SUCC);
  });
}

}  // namespace qel
