/*
 * Lets the player set an amount and a way to pay for one food, then requests the exchange. The
 * slider and the tabs both lead to refresh(), which shows the food and the price for the current
 * pair of _way and the slider's count. The amount is kept by the slider alone.
 */
#include "qel/gameplay/collection/view/CollectionFoodExchangeSelectMediator.h"

#include <algorithm>

#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/collection/model/FoodExchange.h"
#include "qel/gameplay/common/CountSliderWidget.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"

namespace qel {

void CollectionFoodExchangeSelectMediator::enterWithData(const OneFood& data) {
  _foodId = data.itemId;
  const FoodExchange exchange(world());
  // A food without a way to pay leaves before the widgets are bound, so _count and _costs stay
  // null and the popup just closes.
  if (exchange.ways(_foodId) == 0) return after(0, [this] { close(); });
  setText("main.title", text("Collect_Swap", Value::map({{"name", RewardSystem(world()).getName({.code = _foodId})}})));
  _costs = &bindWidget<GrowthCostsWidget>("main.costs");
  _costs->setPayButton(view().child<Button>("main.btn_ok"));
  // The wished number is clamped, so 0 starts the slider at 1 and a number above kMost starts it
  // at kMost.
  _count = &bindWidget<CountSliderWidget>(
      "main.amount", {.choice = {std::clamp(data.needNum, 1, FoodExchange::kMost), FoodExchange::kMost, 1},
                      .changed = [this] { refresh(); }});
  std::vector<TabItem> ways;
  for (int way = 1; way <= exchange.ways(_foodId); ++way)
    ways.push_back({.tabText = RewardSystem(world()).getName({.code = exchange.price(_foodId, way).front().id})});
  // Ways count from 1 like the tabs, so the tab number is stored as it is. The callback reaches
  // _costs and _count through refresh(), which is why both are bound earlier.
  bindWidget<TabBtnWidget>("main.ways", {.btnDatas = std::move(ways), .onClickTab = [this](int way) {
                                           _way = way;
                                           refresh();
                                           client().stage().protect(child("main.btn_ok"));
                                         }});
  onTap("main.btn_ok", &CollectionFoodExchangeSelectMediator::onClickExchange);
}

void CollectionFoodExchangeSelectMediator::refresh() {
  get<IconFactory>().show(view().child<Cell>("main.item"), _foodId, _count->count());
  _costs->show(FoodExchange(world()).price(_foodId, _way, _count->count()));
}

void CollectionFoodExchangeSelectMediator::onClickExchange() {
  // The price is worked out again from the current choice; if the bag can't cover it, no request
  // is sent and the popup stays open.
  if (!get<BagSystem>().checkCostEnough(FoodExchange(world()).price(_foodId, _way, _count->count()), Shortage::Source))
    return;
  get<CollectionSystem>().requestExchangeFood(_foodId, _way, _count->count(), bind([this] { close(); }));
}

}  // namespace qel
