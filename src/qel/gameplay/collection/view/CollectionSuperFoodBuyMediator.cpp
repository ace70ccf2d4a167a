/*
 * Lets the player choose how many of one rare food to buy and pays for them. The slider holds the
 * chosen count; refresh() and onClickBuy() both read it there and ask Purchases for a new offer,
 * so the price shown and the price checked come from the same rule.
 */
#include "qel/gameplay/collection/view/CollectionSuperFoodBuyMediator.h"

#include <algorithm>

#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "qel/gameplay/common/CountSliderWidget.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

void CollectionSuperFoodBuyMediator::enterWithData(const OneFood& data) {
  _foodId = data.itemId;
  const Purchases::Offer offer = Purchases(world()).rareFood(_foodId, 1);
  const int left = offer.most - offer.used;
  setText("main.title",
          text("Collect_BuyRare", Value::map({{"name", RewardSystem(world()).getName({.code = _foodId})}})));
  setText("main.left", text("Collect_BuyLeft", Value::map({{"num", left}})));
  _costs = &bindWidget<GrowthCostsWidget>("main.costs");
  _costs->setPayButton(view().child<Button>("main.btn_ok"));
  // Keeps the range valid when nothing is left to buy: the slider then stands at 1. A need of 5
  // with 3 left starts at 3.
  const int most = std::max(left, 1);
  _count = &bindWidget<CountSliderWidget>(
      "main.amount", {.choice = {std::clamp(data.needNum, 1, most), most, 1}, .changed = [this] { refresh(); }});
  onTap("main.btn_ok", &CollectionSuperFoodBuyMediator::onClickBuy);
  // Both widgets must be bound before this, since refresh() uses both pointers unchecked.
  refresh();
}

void CollectionSuperFoodBuyMediator::refresh() {
  get<IconFactory>().show(view().child<Cell>("main.item"), _foodId, _count->count());
  _costs->show(Purchases(world()).rareFood(_foodId, _count->count()).step.costs);
}

void CollectionSuperFoodBuyMediator::onClickBuy() {
  const Purchases::Offer offer = Purchases(world()).rareFood(_foodId, _count->count());
  // The refusal is tested before the costs, so a player who may not buy isn't asked to find the
  // means first.
  if (offer.step.refusal) return showTip(text("Collect_RareFoodBuy_Tip"));
  if (!get<BagSystem>().checkCostEnough(offer.step.costs, Shortage::Source)) return;
  get<BagSystem>().requestBuyRareFood(_foodId, _count->count(), bind([this] { close(); }));
}

}  // namespace qel
