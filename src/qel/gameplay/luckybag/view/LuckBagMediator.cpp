/*
 * Shows the bag on offer, with its price, its goods and the time left, and lets the player buy or
 * exchange. refresh() redraws the texts and buttons on each change of the bag, while the goods are
 * drawn apart from it, so that an exchange can first play its animation. A timer checks the end of
 * the offer each second. Every redraw starts by closing the popup if the bag is gone.
 */
#include "qel/gameplay/luckybag/view/LuckBagMediator.h"

#include <cmath>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/widgets/Label.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

namespace {

// Where the goods lie, in an arc around the bag.
constexpr Vec2 kArc[] = {{185, 303}, {267, 434}, {418, 502}, {582, 502}, {733, 434}, {815, 303}};
constexpr Vec2 kBagPicture{500, 232};
// Seconds between two goods that leave the bag, and for the flight of each.
constexpr float kApart = 0.07f, kFlight = 0.3f;

}  // namespace

void LuckBagMediator::enterWithData() {
  if (bag().getShopType().empty()) return close();
  onTap("main.buttons.btn_refresh", &LuckBagMediator::swap);
  onTap("main.buttons.btn_buy", [this] { get<RechargeAndVipSystem>().buy(bag().getConfig()["Pay"].text()); });
  mapEvent(EVT_LUCKBAG_DIFFSTATE, &LuckBagMediator::refresh);
  // The timer first fires after a second, so showTime() is also called directly below to fill in
  // the time at once.
  every(1, [this] { showTime(); });
  refresh();
  animateGoods();
  showTime();
}

void LuckBagMediator::refresh() {
  // This runs on the change event too, which is also sent when the bag was cleared. Everything
  // below needs the bag's row.
  if (bag().getShopType().empty()) return close();
  auto& till = get<RechargeAndVipSystem>();
  const double price = bag().getPrice(), worth = bag().getFullPrice();
  // Without a price there is nothing to compare with, and the ratio would divide by 0.
  child("main.worth").setVisible(price > 0);
  // The product comes before the division, because 29 of 100 would become 28 otherwise.
  if (price > 0) setText("main.worth.ratio", std::to_string(static_cast<int>(floorFixed(worth * 100 / price))) + "%");
  setText("main.worth.worth", till.priceText(worth));
  setText("main.buttons.btn_buy.price", till.priceText(price));
  till.markPrice(view().child<Label>("main.buttons.btn_buy.price"), price);
  setText("main.buttons.btn_buy.count",
          text("TimeLimited_Pack_Text2", Value::map({{"num", bag().getConfig()["Times"]}})));
  const std::string purse = bag().isSoldOut() ? "" : till.purseText();
  child("main.purse").setVisible(!purse.empty());
  setText("main.purse.text", purse);
  // Goods that were bought can't be exchanged any more, so both buttons are hidden.
  child("main.buttons").setVisible(!bag().isSoldOut());
  child("main.sold").setVisible(bag().isSoldOut());
  // Empty when all exchanges are used up: the button turns gray, but still shows the last price of
  // the list. With a limit of 3 and 1 exchange used, the counter reads "2/3".
  const auto cost = bag().getRefreshCost();
  const int left = bag().getRefreshLimit() - bag().getRefreshTimes();
  child("main.buttons.btn_refresh").setGray(!cost);
  setText("main.buttons.btn_refresh.left", std::to_string(left) + "/" + std::to_string(bag().getRefreshLimit()));
  const Value& costs = world().config().constant("Mystery_Refresh");
  CostWidget::show(client(), child("main.buttons.btn_refresh.cost"),
                   {.id = std::string(CurrencyIdKind::kDiamond),
                    .amount = cost ? *cost : costs.at(costs.size() - 1).integer(),
                    .hasOwnConfirmation = true});
}

void LuckBagMediator::showTime() {
  if (bag().getShopType().empty()) return close();
  // The end is in server milliseconds, so it is compared with the server's time and not with the
  // device's clock.
  const auto left = static_cast<double>(bag().getEndTime() - world().serverMillis()) / 1000;
  if (left > 0) return setText("main.time.time", TimeUtil::formatTime("${HH}:${MM}:${SS}", left));
  showTip(text("TimeLimited_Pack_Text5", Value::map({{"name", text("LuckyBag_Title")}})));
  close();
  // This sends the event that refresh() listens to, so the popup is told to close before the bag
  // is emptied.
  _system.clear();
}

void LuckBagMediator::animateGoods() {
  Node& air = child("main.rewards");
  // The goods are drawn again after each exchange, and the old icons, hidden by then, would pile
  // up.
  air.removeChildren();
  const Rewards& things = bag().getShopRewards();
  // Goods beyond the six places of the arc are not drawn. Three goods get the places 0, 2 and 5,
  // since 1 * 5 / 2 is rounded down to 2; a single one gets place 2.
  for (std::size_t i = 0; i < things.size() && i < std::size(kArc); ++i) {
    // However many goods there are, they fill the whole arc.
    const std::size_t place =
        things.size() > 1 ? i * (std::size(kArc) - 1) / (std::min(things.size(), std::size(kArc)) - 1) : 2;
    Node& thing = air.add(get<IconFactory>().createRewardIcon(things[i], {.size = 92}));
    // Each one starts small at the bag. The tilt grows by 3 degrees a place, from -7 at place 0 to
    // 8 at place 5.
    thing.setPosition(kBagPicture).setScale(0.2f).setRotation(-7 + 3 * static_cast<float>(place));
    // The hovering never ends by itself, so exchangeGoods() has to stop it.
    thing.run(sequence(
        {delay(kApart * static_cast<float>(i)),
         together({moveTo(kFlight, kArc[place]).eased(Ease::outBack), scaleTo(kFlight, 1.0f)}),
         repeatForever(sequence({moveBy(1.2f, {0, 8}).eased(Ease::sine), moveBy(1.2f, {0, -8}).eased(Ease::sine)}))}));
  }
}

void LuckBagMediator::swap() {
  const auto cost = bag().getRefreshCost();
  if (!cost) return showTip(text("MysteryShop_Text3"));
  // No new exchange can begin while the old goods are still falling, and the diamonds are checked
  // before the player is asked to confirm.
  if (_falling || !get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, *cost, Shortage::Source)) return;
  popup(kAlertView,
        {.title = text("MysteryShop_Text1"),
         .content = text("MysteryShop_Text2", Value::map({{"value", *cost}})),
         .sureBtn = true,
         .pays = true},
        [this](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK)
            _system.requestNewTimeLimitRefresh(bind([this] { exchangeGoods(); }));
        });
}

void LuckBagMediator::exchangeGoods() {
  _falling = true;
  float last = 0;
  for (const auto& thing : child("main.rewards").children()) {
    // Otherwise the hovering would go on and pull against the fall.
    thing->stopActions();
    thing->run(sequence(
        {delay(last), together({moveTo(kFlight, kBagPicture).eased(Ease::inSine), scaleTo(kFlight, 0.2f)}), hide()}));
    last += kApart;
  }
  // By now `last` is one step past the start of the last fall. With six goods that fall ends after
  // 0.65 seconds and this runs after 0.72, so no icon is removed in flight. animateGoods() then
  // reads the goods from the model.
  after(last + kFlight, [this] {
    _falling = false;
    animateGoods();
  });
}

}  // namespace qel
