/*
 * Runs the popup that buys one position of a shop. enterWithData() fills in what stays the same
 * and binds the widgets; reload() then takes the current goods from the shop, and refresh() shows
 * what depends on them, on the chosen amount and on the bag. Subclasses change the flow only
 * through most() and tellsNext().
 */
#include "qel/gameplay/shop/view/ShopBuyMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cell.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/CountSliderWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/bag/Item.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

int ShopBuyMediator::most(const ShopGoodsModel& goods) const {
  return goods.stock == ShopGoodsModel::kNoLimit ? 1 : goods.stock;
}

void ShopBuyMediator::enterWithData(const ShopBuy& data) {
  const auto goods = _system.getShops().goodsAt(data.shopId, data.positionId);
  // The position may be empty by now. Leaving here keeps _amount and _cost null, so nothing below
  // may run before this check.
  if (!goods) return close();
  _goods = *goods;
  _amount = &bindWidget<CountSliderWidget>("main.bg.amount", {.choice = {1, 1, 1}, .changed = [this] { refresh(); }});
  _cost = &bindWidget<CostWidget>("main.bg.btn_buy.cost");
  get<IconFactory>().show(view().child<Cell>("main.icon"), _goods.reward, {.tips = false, .size = 112});
  auto keeper = std::make_unique<Figure>(world().config().row<"Shop">(_goods.shopId)["Keeper"].text(), 1.56f);
  child("main.keeper").add(std::move(keeper));
  setText("main.bg.title", world().get<RewardSystem>().getName(_goods.reward));
  GameStyle::setQualityText(label("main.bg.title"), world().get<RewardSystem>().getQuality(_goods.reward));
  setText("main.bg.desc", world().get<RewardSystem>().getFunctionDesc(_goods.reward));
  const std::string words = world().config().row<"Item">(_goods.reward.code)["Desc"].text();
  child("main.bg.words").setVisible(!words.empty());
  setText("main.bg.words", text(words));
  onTap("main.bg.btn_buy", &ShopBuyMediator::onClickedBuyBtn);
  mapEvent(EVT_SHOP_REFRESH_SUCC, &ShopBuyMediator::reload);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &ShopBuyMediator::refresh);
  // Fetches the goods again each second only where a waiting time matters: when none are left, or
  // when a subclass always tells the next growth. The countdown and the new stock both come from
  // this.
  every(1, [this] {
    if (_goods.cdTime > 0 && (_goods.stock == 0 || tellsNext())) reload();
  });
  reload();
}

/// Closes the popup when other goods have taken the position.
void ShopBuyMediator::reload() {
  // A position can get other goods while the popup is open. Comparing goodsId keeps the player
  // from buying something that the title and icon don't show.
  const auto now = _system.getShops().goodsAt(_goods.shopId, _goods.positionId);
  if (!now || now->goodsId != _goods.goodsId) return close();
  _goods = *now;
  // The slider offers the whole stock. If the player can't pay for so many, the price is red and the button tells what
  // is missing.
  const int limit = std::max(most(_goods), 1);
  // Keeps the player's choice where possible: 8 chosen with a limit of 5 becomes 5. The limit is
  // at least 1, because most() gives 0 for goods that are out of stock.
  _amount->setChoice({std::clamp(_amount->count(), 1, limit), limit, 1, CountChoice::Rounding::Nearest});
  refresh();
}

void ShopBuyMediator::refresh() {
  // The slider and the count are hidden when only one can be bought, since there is nothing to
  // choose.
  const bool any = _goods.stock != 0, choice = any && most(_goods) > 1;
  setText(
      "main.bg.owned",
      text("Shop_Owned", Value::map({{"num", GameStyle::amountText(world().get<Bag>().count(_goods.reward.code))}})));
  child("main.bg.amount").setVisible(choice);
  child("main.bg.count").setVisible(choice);
  setText("main.bg.count", std::to_string(_amount->count()) + "/" + std::to_string(most(_goods)));
  child("main.bg.btn_buy").setVisible(any);
  _cost->setCost({.id = _goods.costType, .amount = _goods.costPrice * _amount->count()});
  child("main.bg.soldout").setVisible(_goods.soldOut());
  const double left = static_cast<double>(std::max<std::int64_t>(_goods.updateTime - _system.getCurSystemTime(), 0));
  // While some are left, the countdown needs tellsNext(), a time still ahead and room in the
  // storage. With none left, it shows unless the goods are sold out for good.
  const bool coming = any ? tellsNext() && left > 0 && _goods.stock < _goods.storage : !_goods.soldOut();
  child("main.bg.coming").setVisible(coming);
  if (!coming) return;
  child("main.bg.coming.stock").setVisible(!any);
  setText("main.bg.coming.stock", "0/" + std::to_string(_goods.storage));
  setText("main.bg.coming.time",
          text("Shop_Coming", Value::map({{"time", TimeUtil::formatTime("${HH}:${MM}:${SS}", left)}})));
  // The bar fills as the wait passes: with cdTime 3600 and 900 seconds left, it stands at 75.
  view().child<Bar>("main.bg.coming.bar").setPercent(static_cast<float>(100 * (_goods.cdTime - left) / _goods.cdTime));
}

void ShopBuyMediator::onClickedBuyBtn() {
  const Shortage feedback = _goods.costType == CurrencyIdKind::kDiamond ? Shortage::Source : Shortage::Tip;
  if (!get<BagSystem>().checkCostEnough(_goods.costType, _goods.costPrice * _amount->count(), feedback)) return;
  // A shop with no goods group any more gets a tip instead of a request. The popup closes in both
  // cases, but stays open when the cost check fails, so that the player can choose fewer.
  if (_system.getShopGroupById(_goods.shopId).empty())
    showTip(text("Shop_Timesout_Tips"));
  else
    _system.requestBuy(_goods, _amount->count());
  close();
}

}  // namespace qel
