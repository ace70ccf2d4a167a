/*
 * Draws a key for each entry of the goods list and one bill for the selected key. A tap goes
 * through choose, which stores the index and has refresh redraw the marks and the bill from the
 * model; a change of the player's data runs the same refresh. The selection is an index into the
 * model's list, so the list must not shrink or change its order while the page is open.
 */
#include "qel/gameplay/recharge/view/RechargeGoodsMediator.h"

#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

void RechargeGoodsMediator::setupView() {
  const auto& goods = _system.getRechargeAndVipModel().getRechargeGoodsList();
  for (std::size_t i = 0; i < goods.size(); ++i) {
    Node& key = child("scenery.keys").add(child("key").clone());
    // Names count from 1, and refresh finds the keys by them: index 0 is "key1".
    key.setName("key" + std::to_string(i + 1)).setVisible(true);
    key.child<Label>("goods.amount").setText(GameStyle::amountText(goods[i]->getNumber()));
    key.child<Label>("goods.price").setText(_system.priceText(goods[i]->getPrice()));
    onTap(key.child("goods"), [this, i] { choose(i); });
  }
  // Without goods the receipt is hidden and setup ends below. Neither the event nor choose may be
  // reached then, because refresh reads goods[_chosen] unchecked.
  child("scenery.receipt").setVisible(!goods.empty());
  // This platform's store sells no diamonds.
  if (goods.empty()) return;
  // The selected index is read at the moment of the tap, so one handler serves every key.
  onTap("scenery.receipt.bill.btn_pay",
        [this] { _system.buy(_system.getRechargeAndVipModel().getRechargeGoodsList()[_chosen]->getPayId()); });
  onTap("scenery.bubble", [this] {
    if (!_system.getRechargeAndVipModel().getChargeGuides().empty()) popup(kChargeGuideView);
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &RechargeGoodsMediator::refresh);
  // The smallest amount is selected first, so that nobody is led to the largest one.
  choose(goods.size() - 1);
}

void RechargeGoodsMediator::choose(std::size_t place) {
  _chosen = place;
  refresh();
}

void RechargeGoodsMediator::refresh() {
  const RechargeAndVipModel& model = _system.getRechargeAndVipModel();
  const auto& goods = model.getRechargeGoodsList();
  child("scenery.bubble.more").setVisible(!model.getChargeGuides().empty());
  for (std::size_t i = 0; i < goods.size(); ++i)
    child("scenery.keys.key" + std::to_string(i + 1) + ".chosen").setVisible(i == _chosen);
  const RechargeGoodsModel& chosen = *goods[_chosen];
  const std::string price = _system.priceText(chosen.getPrice());
  setText("scenery.shown", price);
  const std::string bill = "scenery.receipt.bill.";
  setText(bill + "amount", GameStyle::amountText(chosen.getNumber()));
  setText(bill + "price", price);
  child(bill + "once").setVisible(chosen.getIsFirstRecharge());
  setText(bill + "once.first", GameStyle::changeText(chosen.getFirstBuyNumber()));
  child(bill + "gift").setVisible(chosen.getGiftNumber() > 0);
  setText(bill + "gift.more", GameStyle::changeText(chosen.getGiftNumber()));
  const auto& player = world().get<Player>();
  // The experience at which the current level and the next one begin, the two ends of the bar.
  const std::int64_t now = model.getVipExp(player.getVipLevel()), next = model.getVipExp(player.getVipLevel() + 1);
  setText(bill + "patron", text("Recharge_PatronLevel", Value::map({{"level", player.getVipLevel()}})));
  // If the level begins at 100, the next at 300, and the player has 150, the bar shows 100 * 50 /
  // 200 = 25 percent. When the next threshold isn't higher, the bar is full, which also avoids a
  // division by zero.
  view()
      .child<Bar>(bill + "bar")
      .setPercent(next > now ? 100 * static_cast<float>(player.getVipExp() - now) / static_cast<float>(next - now)
                             : 100);
  setText(bill + "sum", _system.priceText(model.getHasChargeNum()));
  setText(bill + "btn_pay.price", price);
  _system.markPrice(view().child<Label>(bill + "btn_pay.price"), chosen.getPrice());
}

}  // namespace qel
