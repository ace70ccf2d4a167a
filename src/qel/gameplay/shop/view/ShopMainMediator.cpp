/*
 * Shows one shop at a time and rebuilds its shelves whenever something they depend on changes. A
 * tab leads to showShop(), which sets _shopId and calls refresh(); that reads the goods again,
 * lays them out and remembers in _nextStock when the first of them grows. A timer compares this
 * with the server time each second, and otherwise only updates the countdown in showRenewal().
 * Buying happens in popups, which get the ids of shop and position and look up the goods
 * themselves.
 */
#include "qel/gameplay/shop/view/ShopMainMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

void ShopMainMediator::enterWithData(const OpenShop& data) {
  _top = &showTopInfo(*this, text("Shop_Title"), {CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  onTap("renew.btn_renew", &ShopMainMediator::offerNewGoods);
  onTap("btn_sell", [this] { popup(kShopSellView); });
  mapEvent(EVT_SHOP_REFRESH_SUCC, &ShopMainMediator::refresh);
  // How many goods fit on a shelf depends on the width of the list, so a new size needs a new
  // layout.
  keep(client().stage().resized().connect([this] { refresh(); }));
  // Prices are coloured by what the player can pay, so a change of the bag matters here. Other
  // changes of the player don't rebuild the shelves.
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value& changes) {
    if (changes["player"].contains("bag")) refresh();
  });
  // refresh() ends with showRenewal(), so the early return skips no countdown.
  every(1, [this] {
    if (_nextStock > 0 && _nextStock <= _system.getCurSystemTime()) return refresh();
    showRenewal();
  });

  const std::vector<std::string> ids = _system.getShops().ids();
  std::vector<TabItem> tabs;
  // Tabs count from 1. The first stays selected when data.shopId names none of the shops.
  int selected = 1;
  for (const std::string& id : ids) {
    const auto row = world().config().row<"Shop">(id);
    tabs.push_back(
        {.tabText = text(row["Name"].text()), .picture = row["Icon"].text(), .lock = _system.getShops().whyClosed(id)});
    if (id == data.shopId) selected = static_cast<int>(tabs.size());
  }
  // The ids are copied into the callback, because it is used after this method has returned. It
  // subtracts 1 to get from a tab to its index.
  bindWidget<TabBtnWidget>("tabs",
                           {.btnDatas = std::move(tabs),
                            .onClickTab = [this, ids](int tab) { showShop(ids[static_cast<std::size_t>(tab - 1)]); },
                            .selected = selected});
  // The position of the item is only known after the layout.
  if (!data.itemId.empty()) after(0, [this, wanted = data.itemId] { reveal(wanted); });
}

// Finds the node by its number, so it relies on refresh() having named the nodes in the same order
// of goods: the third goods are "good3". An item that the shop doesn't sell leaves the list where
// it is.
void ShopMainMediator::reveal(const std::string& itemId) {
  const std::vector<ShopGoodsModel> goods = _system.getShops().goods(_shopId);
  const auto wanted = std::ranges::find(goods, itemId, [](const ShopGoodsModel& one) { return one.reward.code; });
  if (wanted == goods.end()) return;
  const std::string good = "good" + std::to_string(wanted - goods.begin() + 1);
  view().child<ScrollView>("stall.list").reveal(child(good), false);
}

// _shopId must be set before refresh(), which reads it. The list goes back to its top, since the
// position in the last shop means nothing here.
void ShopMainMediator::showShop(const std::string& shopId) {
  _shopId = shopId;
  const auto row = world().config().row<"Shop">(shopId);
  std::vector<std::string> currencies;
  for (const Value& currency : row["Currencies"].items()) currencies.push_back(currency.text());
  _top->setCurrencies(std::move(currencies));
  Node& place = child("keeper");
  place.removeChildren();
  place.make<Figure>(row["Keeper"].text(), 1.56f);
  setText("bubble.text", text(row["Saying"].text()));
  view().child<ScrollView>("stall.list").scrollTo({0, 0});
  refresh();
}

void ShopMainMediator::refresh() {
  const std::vector<ShopGoodsModel> goods = _system.getShops().goods(_shopId);
  qel::adjustLayout(view());
  Node& boards = view().child<ScrollView>("stall.list").content();
  boards.removeChildren();
  // The first goods decide the pattern for the whole shop, so packs and single goods can't be
  // mixed in one list. An empty shop measures with "good".
  const char* pattern = !goods.empty() && goods.front().isPack() ? "pack" : "good";
  constexpr float kGap = 10, kBoardGap = 8;
  // One gap is added because the last goods on a shelf need none after them. With a list of 650
  // and a pattern of 150, 660 / 160 gives 4 per shelf, each 660 / 4 - 10 = 155 wide, and 4 * 155 +
  // 3 * 10 fills the 650 again. At least 1 per shelf is needed, or the loop below would never
  // advance.
  const float room = child("stall.list").size().width + kGap;
  const auto onBoard = static_cast<std::size_t>(std::max(room / (child(pattern).size().width + kGap), 1.0f));
  // Goods are made wider, so that each shelf is full to its end.
  const Size place{room / static_cast<float>(onBoard) - kGap, child(pattern).size().height};
  _nextStock = 0;
  // Keeps the earliest time of all goods. 0 means none so far, so it must not take part in the
  // minimum.
  for (const ShopGoodsModel& one : goods)
    if (one.updateTime > 0) _nextStock = _nextStock == 0 ? one.updateTime : std::min(_nextStock, one.updateTime);
  for (std::size_t first = 0; first < goods.size(); first += onBoard) {
    Node& board = boards.add(child("shelf").clone());
    board.setVisible(true);
    for (std::size_t i = first; i < std::min(first + onBoard, goods.size()); ++i) {
      Node& good = board.child("row").add(child(pattern).clone());
      good.setName("good" + std::to_string(i + 1)).setVisible(true).setSize(place);
      showGoods(good, goods[i]);
    }
  }
  // Empty shelves fill the rest of the list. A cat lies on the first one.
  const std::size_t used = boards.children().size();
  const float height = child("shelf").size().height + kBoardGap;
  // The gap is added here too, as the last shelf needs none. With a list 400 high and shelves of
  // 92, 408 / 100 gives 4; if 2 are used, 2 empty ones follow and the first of them has the cat.
  // When the goods need more shelves than fit, none are added.
  const auto fit = static_cast<std::size_t>((child("stall.list").size().height + kBoardGap) / height);
  for (std::size_t i = used; i < fit; ++i)
    boards.add(child("shelf").clone()).setVisible(true).child("cat").setVisible(i == used);
  showRenewal();
}

// Fills a clone of the pattern. A pack shows its whole content and its own name, other goods show
// their one reward.
void ShopMainMediator::showGoods(Node& node, const ShopGoodsModel& goods) {
  const auto& rewards = world().get<RewardSystem>();
  if (goods.isPack())
    get<IconFactory>().fill(node.child("item"), rewards.getContent(goods.rewardId), {.tips = false, .size = 68});
  else
    get<IconFactory>().show(node.child<Cell>("item"), goods.reward, {.tips = false});
  node.child<Label>("what.text").setText(goods.isPack() ? goods.name : rewards.getName(goods.reward));
  const bool gone = goods.stock == 0;
  node.child("item").setOpacity(gone ? 90 : 255);
  node.child("price").setVisible(!gone);
  node.child("sold").setVisible(gone);
  node.child("off").setVisible(!gone && goods.off > 0);
  node.child<Label>("off.text").setText("-" + std::to_string(goods.off) + "%");
  // The discount and the small stock are never shown together; the discount wins. The stock is
  // told from 9 down to 1.
  node.child("left").setVisible(!gone && goods.off == 0 && goods.stock > 0 && goods.stock < 10);
  node.child<Label>("left.text").setText(text("Shop_Left", Value::map({{"num", goods.stock}})));
  node.child<Sprite>("price.icon").setPicture(get<IconFactory>().createPic(goods.costType));
  const bool payable = world().get<Bag>().covers({{goods.costType, goods.costPrice}});
  node.child<Label>("price.amount").setText(GameStyle::amountText(goods.costPrice));
  node.child<Label>("price.amount").setStyle(Skin::text(payable ? "number small" : "number small bad", Surface::Lit));
  // The goods are captured by value, because the list in refresh() is gone when the player taps.
  onTap(node, [this, goods] { onTapGoods(goods); });
}

// Packs are sorted out first, whatever they cost. Of the rest, the currency alone decides between
// the two popups.
void ShopMainMediator::onTapGoods(const ShopGoodsModel& goods) {
  const ShopBuy open{goods.shopId, goods.positionId};
  if (goods.isPack()) return popup(kShopTimeLimitBuyView, open);
  goods.costType == CurrencyIdKind::kEquip ? popup(kEquipExchangePopView, open) : popup(kShopBuyView, open);
}

void ShopMainMediator::showRenewal() {
  const Shops& shops = _system.getShops();
  const std::vector<ShopGoodsModel> goods = shops.goods(_shopId);
  // Goods that never run out are never renewed.
  const bool runsOut =
      std::ranges::any_of(goods, [](const ShopGoodsModel& one) { return one.storage != ShopGoodsModel::kNoLimit; });
  child("renew").setVisible(runsOut);
  if (!runsOut) return;
  // front() is valid here, because runsOut is only true when the shop has goods. Packs count down
  // to the end of their sale, other goods to the next free replacement.
  const std::int64_t next = goods.front().isPack() ? goods.front().endTime : shops.nextRefresh(_shopId);
  const std::int64_t left = next - _system.getCurSystemTime();
  setText("renew.next.time", left > TimeUtil::kDaySeconds
                                 ? TimeUtil::formatTime("${d} d ${HH}:${MM}", static_cast<double>(left))
                                 : TimeUtil::formatTime("${HH}:${MM}:${SS}", static_cast<double>(left)));
  // Without a price the goods can't be replaced by hand, so the button goes, but the countdown
  // stays.
  const auto price = shops.refreshPrice(_shopId);
  child("renew.btn_renew").setVisible(price.has_value());
  if (!price) return;
  CostWidget::show(client(), child("renew.btn_renew.cost"),
                   {.id = std::string(CurrencyIdKind::kDiamond), .amount = *price, .hasOwnConfirmation = true});
}

void ShopMainMediator::offerNewGoods() {
  // Asks for the price again instead of using the one on the button, and offers nothing when there
  // is none or the player can't pay it.
  const auto price = _system.getShops().refreshPrice(_shopId);
  if (!price || !get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, *price, Shortage::Source)) return;
  popup(kAlertView,
        {.title = text("Shop_Renew"),
         .content = text("Shop_RenewSure", Value::map({{"value", *price}})),
         .sureBtn = true,
         .cancelBtn = true,
         .pays = true},
        [this, shop = _shopId, next = _system.getShops().nextRefresh(_shopId)](const AlertAnswer& answer) {
          if (answer.response != AlertResponse::kOK) return;
          // The goods may have been replaced for free while the player was asked.
          next == _system.getShops().nextRefresh(shop) ? _system.requestRefresh(shop) : showTip(text("Shop_Changed"));
        });
}

}  // namespace qel
