/*
 * Creates a node for each month card once and afterwards only updates it. The buttons are
 * connected during setup; whatever depends on time or on the purchase is set in refreshCardInfo.
 * That runs for every card at the end of setup, on the month card event and from a repeating
 * timer. Nodes and cards are matched by index, so the model's list has to keep its order.
 */
#include "qel/gameplay/recharge/view/RechargeMCMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/utils/Movements.h"

namespace qel {

void RechargeMCMediator::setupView() {
  const auto& cards = _system.getRechargeAndVipModel().getMonthCardList();
  for (std::size_t i = 0; i < cards.size(); ++i) {
    const MonthCardModel& card = *cards[i];
    Node& node = child("main.cards").add(child("card").clone());
    // refreshCardInfo looks the node up by this name, which counts from 1.
    node.setName("card" + std::to_string(i + 1)).setVisible(true);
    node.child<Label>("name").setText(card.getName());
    get<IconFactory>().fill(node.child("daily"), world().get<RewardSystem>().getContent(card.getDailyReward()),
                            {.size = 84});
    // Both handlers keep copies of the ids instead of a reference to the card.
    onTap(node.child("btn_get"), [this, id = card.getId()] { _system.requestObtainMCReward(id); });
    onTap(node.child("btn_buy"), [this, pay = card.getPayId()] { _system.buy(pay); });
  }
  Movements::riseInTurn(child("main.cards"));
  showWhileHeld("main.btn_info", "main.rules");
  mapEvent(EVT_REFRESH_MONTHCARD, &RechargeMCMediator::refreshAllCards);
  // A new day brings the next reward, or ends the card.
  every(1, [this] { refreshAllCards(); });
  refreshAllCards();
}

void RechargeMCMediator::refreshAllCards() {
  for (std::size_t i = 0; i < _system.getRechargeAndVipModel().getMonthCardList().size(); ++i) refreshCardInfo(i);
}

void RechargeMCMediator::refreshCardInfo(std::size_t index) {
  const MonthCardModel& card = *_system.getRechargeAndVipModel().getMonthCardList()[index];
  Node& node = child("main.cards.card" + std::to_string(index + 1));
  // Exactly one of three things is visible: the buy button without an active card, the get button
  // while today's reward waits, or the received mark after that.
  const bool active = card.isActive();
  node.child("btn_buy").setVisible(!active);
  node.child<Label>("btn_buy.name")
      .setText(text("Pay_Button", Value::map({{"num", _system.priceText(card.getPrice())}})));
  _system.markPrice(node.child<Label>("btn_buy.name"), card.getPrice());
  node.child("btn_get").setVisible(active && card.canReceive());
  node.child("received").setVisible(active && !card.canReceive());
  node.child<Label>("state").setText(
      active ? text("MonthCard_Text4", Value::map({{"day", card.getRemainDays()}}))
             : text("MonthCard_Text5", Value::map({{"num", GameStyle::amountText(card.getReturnNum())}})));
  node.child("rebate").setVisible(!active);
  // The rebate is a factor and is shown as a whole percentage: 1.5 becomes 150.
  node.child<Label>("rebate").setText(
      text("MonthCard_Rebate", Value::map({{"num", std::lround(card.getRebateNum() * 100)}})));
  // Before the purchase, the sum of all that the card gives; later, what it has given so far.
  node.child<Label>("caption").setText(text(active ? "MonthCard_Text6" : "MonthCard_AllInAll"));
  // For an active card the days gone by are counted: a last duration of 30 with 20 days remaining
  // gives the sum of 10 days. Otherwise the full duration is used.
  showSum(node.child("sum"), card.getSum(active ? card.getLastDuration() - card.getRemainDays() : card.getDuration()));
}

// Entries are reused: missing ones are added, surplus ones are hidden and never removed. If the
// row has three entries and the sum only two, the third is hidden until it is needed again.
void RechargeMCMediator::showSum(Node& row, const Rewards& sum) {
  while (row.children().size() < sum.size()) row.add(child("entry").clone()).setVisible(true);
  for (std::size_t i = 0; i < row.children().size(); ++i) {
    Node& entry = *row.children()[i];
    entry.setVisible(i < sum.size());
    // Has to stand before the lines below, which would otherwise read past the end of the sum.
    if (i >= sum.size()) continue;
    entry.child<Sprite>("icon").setPicture(get<IconFactory>().createPic(sum[i].code));
    entry.child<Label>("amount").setText(GameStyle::amountText(sum[i].amount));
  }
}

}  // namespace qel
