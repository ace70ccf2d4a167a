#include "engine/Action.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/recharge/view/RechargeMainMediator.h"

namespace qel {

void RechargeMCMediator::setupView() {
  const auto& cards = _system.getRechargeAndVipModel().getMonthCardList();
  for (std::size_t i = 0; i < cards.size(); ++i) {
    const MonthCardModel& card = *cards[i];
    Node& node = child("main.cards").add(child("card").clone());
    node.setName("card" + std::to_string(i + 1)).setVisible(true);
    node.child<Label>("name").setText(card.getName());
    get<IconFactory>().fill(node.child("daily"), world().get<RewardSystem>().getContent(card.getDailyReward()),
                            {.size = 84});
    // All that it pays, told before anybody pays.
    Rewards all = world().get<RewardSystem>().getContent(card.getDailyReward());
    for (Reward& reward : all) reward.amount *= card.getDuration();
    all.insert(all.begin(), {.code = std::string(CurrencyIdKind::kDiamond), .amount = card.getReturnNum()});
    for (const Reward& reward : RewardSystem::mergeRewards({all})) {
      Node& entry = node.child("sum").add(child("entry").clone());
      entry.setVisible(true);
      entry.child<Sprite>("icon").setPicture(get<IconFactory>().createPic(reward.code));
      entry.child<Label>("amount").setText(GameStyle::amountText(reward.amount));
    }
    onTap(node.child("btn_get"), [this, id = card.getId()] { _system.requestObtainMCReward(id); });
    onTap(node.child("btn_buy"), [this, pay = card.getPayId()] { _system.buy(pay); });
    node.setOpacity(0);
    node.run(sequence({delay(0.05f * static_cast<float>(i)), fadeTo(0.3f, 255)}));
  }
  mapEvent(EVT_REFRESH_MONTHCARD, &RechargeMCMediator::refreshAllCards);
  refreshAllCards();
}

void RechargeMCMediator::refreshAllCards() {
  for (std::size_t i = 0; i < _system.getRechargeAndVipModel().getMonthCardList().size(); ++i) refreshCardInfo(i);
}

void RechargeMCMediator::refreshCardInfo(std::size_t index) {
  const MonthCardModel& card = *_system.getRechargeAndVipModel().getMonthCardList()[index];
  Node& node = child("main.cards.card" + std::to_string(index + 1));
  const bool active = card.isActive();
  node.child("btn_buy").setVisible(!active);
  node.child<Label>("btn_buy.name")
      .setText(text("Pay_Button", Value::map({{"num", _system.priceText(card.getPrice())}})));
  node.child("btn_get").setVisible(active && card.canReceive());
  node.child("received").setVisible(active && !card.canReceive());
  node.child<Label>("state").setText(
      active ? text("MonthCard_Text4", Value::map({{"day", card.getRemainDays()}}))
             : text("MonthCard_Text5", Value::map({{"num", GameStyle::amountText(card.getReturnNum())}})));
}

}  // namespace qel
