/*
 * Sells reduced goods in limited numbers. The screen builds one cell for each sale in the
 * activity's list and afterwards only updates the cells; a tap opens the popup with the activity's
 * id and the place of the goods. The popup looks the sale up again, lets the player choose an
 * amount and sends the purchase. Places count from 1 between screen and popup, but from 0 in the
 * list and in the request.
 */
#include <cmath>

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/DiamondShopLimitActivity.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/CountSliderWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/api.h"

namespace qel {
namespace {

constexpr View<OpenActivity> kActivityDiamondShopLimitView{"ActivityDiamondShopLimitView"};
struct LimitBuy {
  std::string activityId;
  // The place of the goods in DiamondShopLimitActivity::getItemList(), from 1.
  int index = 0;
};
constexpr Popup<LimitBuy> kActivityLimitBuyView{"ActivityLimitBuyView"};

using Sale = DiamondShopLimitActivity::Sale;

/// How many percent cheaper something is: 25 for the discount 0.75, which is the share of the price that is left to
/// pay.
long percentOff(double discount) { return std::lround((1 - discount) * 100); }

// Only the first reward of the content is sold as the goods; empty content gives a default Reward.
Reward goodsOf(World& world, const Sale& sale) {
  const Rewards inside = world.get<RewardSystem>().getContent(sale.rewardId);
  return inside.empty() ? Reward() : inside[0];
}

/// The screen of DiamondShopLimitActivity: reduced goods, each on a tape measure. The tape is longer for goods of which
/// the player pays more of the original price.
class ActivityDiamondShopLimitMediator : public ActivityScreen {
 public:
  using ActivityScreen::ActivityScreen;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  void showTime() override;
  void show(Node& cell, const Sale& sale);
  const DiamondShopLimitActivity& shop() const { return activityAs<DiamondShopLimitActivity>(); }
  // In the order of getItemList(), which is how refresh finds the sale for a cell. The nodes
  // belong to the scroll view.
  std::vector<Node*> _cells;
};

void ActivityDiamondShopLimitMediator::enterWithData(const OpenActivity& data) {
  if (!begin<DiamondShopLimitActivity>(data)) return;
  showTopInfo(*this, activity()->getTitle(), {CurrencyIdKind::kDiamond});
  const auto date = [](std::int64_t ms) { return TimeUtil::localDate(dates::kDay, ms / 1000); };
  setText("main.foot.time", date(activity()->getStartTime()) + " – " + date(activity()->getEndTime()));
  // The discount is the share left to pay, so the smallest one gives the highest percentage: 0.6
  // becomes 40.
  setText("main.foot.percent", text("ActivitySale_Most", Value::map({{"num", percentOff(shop().getMinDiscount())}})));
  child("main.foot.text_reset").setVisible(activity()->getReset());
  int place = 0;
  // Icons and names are set once here. What changes with a purchase is left to show().
  for (const Sale& sale : shop().getItemList()) {
    Node& cell = view().child<ScrollView>("main.tableview").content().add(child("cell").clone()).setVisible(true);
    _cells.push_back(&cell);
    const Reward goods = goodsOf(world(), sale);
    cell.child("offer.goods").add(get<IconFactory>().createRewardIcon(goods, {.size = 124})).setPosition(62, 62);
    for (const char* name : {"offer.name", "soldout.name"})
      cell.child<Label>(name).setText(world().get<RewardSystem>().getName(goods));
    // The place is counted up when the handler is made, so the first cell keeps 1. Whether the
    // goods are sold out is read at the tap, as they may have run out since the cell was built.
    onTap(cell, [this, index = ++place] {
      if (!shop().getItemList()[static_cast<std::size_t>(index - 1)].isSoldOut())
        popup(kActivityLimitBuyView, {_id, index});
    });
  }
  refresh();
}

void ActivityDiamondShopLimitMediator::refresh() {
  // Relies on the list keeping its order and not getting shorter while the screen is open.
  for (std::size_t i = 0; i < _cells.size(); ++i) show(*_cells[i], shop().getItemList()[i]);
}

void ActivityDiamondShopLimitMediator::show(Node& cell, const Sale& sale) {
  constexpr double kLongTape = 0.8;
  cell.child("offer").setVisible(!sale.isSoldOut());
  cell.child("soldout").setVisible(sale.isSoldOut());
  cell.child<Label>("offer.sold.limit").setText(std::to_string(sale.saleNums) + "/" + std::to_string(sale.limitSum));
  // Exactly one tape is visible: a discount of 0.8 gets the long one, 0.75 the short one.
  cell.child("offer.tape80").setVisible(sale.discount >= kLongTape);
  cell.child("offer.tape75").setVisible(sale.discount < kLongTape);
  cell.child<Label>("offer.price.cur").setText(GameStyle::amountText(sale.price.amount));
  cell.child<Label>("offer.old.original").setText(GameStyle::amountText(sale.originalPrice));
  cell.child<Label>("offer.discount").setText("-" + std::to_string(percentOff(sale.discount)) + "%");
}

void ActivityDiamondShopLimitMediator::showTime() {
  const auto left = static_cast<double>(_system.getActivityRemainTime(_id)) / 1000;
  // When the time is over, the last text stays instead of a negative time.
  if (left >= 0) setText("leave_time_bg.left", TimeUtil::formatTime("${HH}:${MM}:${SS}", left));
}

class ActivityLimitBuyMediator : public QelPopupViewMediator {
 public:
  using QelPopupViewMediator::QelPopupViewMediator;
  void enterWithData(const LimitBuy& data);

 private:
  void refresh();
  void buy();
  LimitBuy _data;
  // A copy from the moment of opening. Price and limit in the popup don't follow later changes of
  // the activity.
  Sale _sale;
  CountSliderWidget* _amount = nullptr;
  CostWidget* _cost = nullptr;
};

void ActivityLimitBuyMediator::enterWithData(const LimitBuy& data) {
  const auto* shop =
      dynamic_cast<const DiamondShopLimitActivity*>(get<ActivitySystem>().getActivityById(data.activityId));
  // The cast gives null for a missing activity or one of another kind. With six goods, the places
  // 1 to 6 are accepted; for anything else the popup closes before a widget is bound.
  if (!shop || data.index < 1 || data.index > static_cast<int>(shop->getItemList().size())) return close();
  _data = data;
  _sale = shop->getItemList()[static_cast<std::size_t>(data.index - 1)];
  // What the player may still buy: with a limit of 5 and 3 bought, 2. It never falls below 1, so
  // that the slider's range doesn't end before it starts.
  const int most = std::max(_sale.limitSum - _sale.saleNums, 1);
  const Reward goods = goodsOf(world(), _sale);
  get<IconFactory>().fill(child("main.goods"), {goods}, {.size = 112});
  setText("main.name", world().get<RewardSystem>().getName(goods));
  GameStyle::setQualityText(label("main.name"), world().get<RewardSystem>().getQuality(goods));
  setText("main.desc", world().get<RewardSystem>().getFunctionDesc(goods));
  _cost = &bindWidget<CostWidget>("main.btn_buy.cost");
  _amount = &bindWidget<CountSliderWidget>(
      "main.amount", {.choice = {1, most, 1, CountChoice::Rounding::Nearest}, .changed = [this] { refresh(); }});
  // Both widgets are bound by now, which the refresh below needs: it reads the count from one and
  // sets the total on the other.
  onTap("main.btn_buy", &ActivityLimitBuyMediator::buy);
  refresh();
}

void ActivityLimitBuyMediator::refresh() {
  setText("main.count", std::to_string(_amount->count()) + "/" + std::to_string(_sale.limitSum - _sale.saleNums));
  // The total for the chosen amount: 4 pieces at 30 cost 120. buy() checks the same product.
  _cost->setCost({.id = _sale.price.id, .amount = _sale.price.amount * _amount->count()});
}

void ActivityLimitBuyMediator::buy() {
  // Only missing diamonds lead to the popup that shows their source; for other currencies a tip
  // has to do.
  const Shortage feedback = _sale.price.id == CurrencyIdKind::kDiamond ? Shortage::Source : Shortage::Tip;
  if (!get<BagSystem>().checkCostEnough(_sale.price.id, _sale.price.amount * _amount->count(), feedback)) return;
  auto& system = get<ActivitySystem>();
  // The callback captures the system and not this popup, because close() follows at once and the
  // answer arrives later.
  system.requestDoActivity(_data.activityId,
                           Value::map({{"doActivityType", DiamondShopLimitActivity::kBuy},
                                       {"index", _data.index - 1},
                                       {"amount", _amount->count()}}),
                           [&system](const Value& answer) { system.showRewards(answer); });
  close();
}

}  // namespace

namespace kinds {

void sale(Client& client) {
  client.views().add<ActivityDiamondShopLimitMediator>(kActivityDiamondShopLimitView,
                                                       "asset/ui/ActivityDiamondShopLimitView.csb", {"Act_Sale"});
  client.views().add<ActivityLimitBuyMediator>(kActivityLimitBuyView, "asset/ui/ActivityLimitBuyView.csb",
                                               {"Act_Sale", 1});
  client.get<ActivityPages>().add("TIME_LIMIT_SALE", kActivityDiamondShopLimitView);
}

}  // namespace kinds
}  // namespace qel
