/*
 * Holds what the popups for daily purchases share: the offer, the prices, the counter and the hint
 * at a higher VIP level. A derived class calls open once with its Sale and supplies offer and buy.
 * refresh redraws everything from a new offer after each synchronization, and tryToBuy checks the
 * offer again before it calls buy.
 */
#include "qel/gameplay/bag/view/DailyBuyMediator.h"

#include <utility>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/gameplay/bag/controller/VipHint.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/utils/Audio.h"

namespace qel {

void DailyBuyMediator::open(Sale sale) {
  _sale = std::move(sale);
  setText("main.title", text(_sale.title));
  view().child<Sprite>("main.offer.icon").setPicture(Pictures::icon(_sale.currency, 84));
  // Both widgets have to be bound before the first refresh, which writes the prices into them.
  _price = &bindWidget<CostWidget>("buybtn.cost");
  _priceOfAll = &bindWidget<CostWidget>("buymanybtn.cost");
  PriceGuard::cover(client(), view().child<Button>("buybtn")).askOnlyIf([this] { return offer(1).step.refusal == 0; });
  onTap("buybtn", [this] { tryToBuy(1); });
  onTap("buymanybtn", [this] {
    // Worked out at the tap: with 4 of 10 purchases used, it asks for 6.
    const Purchases::Offer next = offer(1);
    tryToBuy(next.most - next.used);
  });
  onTap("main.btn_till", [this] {
    if (const auto unlock = SystemKeeper(world()).isUnlock("Charge_System"); !unlock) return showTip(unlock.tip);
    openLink("view://rechargeMainView&viewType=push");
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) { refresh(); });
  refresh();
}

void DailyBuyMediator::refresh() {
  const Purchases::Offer next = offer(1);
  const int left = next.most - next.used;
  const auto show = [this](CostWidget& widget, const Amounts& costs) {
    if (costs.empty()) return;
    widget.setCost({.id = costs.front().id, .amount = costs.front().amount});
    // Comes after setCost, because it replaces the amount 0 with words.
    if (costs.front().amount == 0) widget.view().child<Label>("amount").setText(text("Tapgold_Tips12"));
  };
  show(*_price, next.step.costs);
  child("buymanybtn").setVisible(_sale.canBuyAll && left > 1);
  if (left > 1) show(*_priceOfAll, offer(left).step.costs);

  setText("main.offer.gain", GameStyle::changeText(next.amount));
  setText("main.counter", text("Tapenergy_Tips10", Value::map({{"num", next.used}, {"most", next.most}})));
  child("main.buttons").setVisible(left > 0);
  label("main.counter").setStyle(Skin::text(left > 0 ? "small quiet center" : "small bad center", Surface::Lit));
  child("main.limit").setVisible(left <= 0);
  const VipHint hint =
      VipHint::of(world().config().constant(_sale.mostByVipLevel), world().get<Player>().getVipLevel());
  const Value words = Value::map({{"level", hint.level}, {"num", hint.more}});
  setText("main.limit", hint.level > 0 ? text("Tapenergy_Patron", words) : text("Tapenergy_Tips11"));
  // The way to recharge is offered only when today's purchases are used up and a higher level
  // would allow more.
  child("main.btn_till").setVisible(left <= 0 && hint.level > 0);
}

void DailyBuyMediator::tryToBuy(int times) {
  const Purchases::Offer wanted = offer(times);
  // The refusal's number is also the key of its text, and 0 means that the purchase is allowed.
  if (wanted.step.refusal != 0) {
    get<Audio>().play("Se_Ty_Error");
    return showTip(text(std::to_string(wanted.step.refusal)));
  }
  if (_bag.checkCostEnough(wanted.step.costs, Shortage::Source)) buy(times);
}

}  // namespace qel
