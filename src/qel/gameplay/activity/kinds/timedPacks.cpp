/*
 * Shows two popups that sell packs for money, one with a single pack and one with several beside
 * each other. Both read prices, contents and what is left from their activity's model in
 * refresh(), and leave price texts and the purchase to RechargeAndVipSystem. The single pack also
 * watches its own end time and closes with a tip once that has passed. timedPacks() registers both
 * views and ties each to the UI name of its activities.
 */
#include <cmath>

#include "common/Number.h"
#include "engine/widgets/Button.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/LimitShopActivity.h"
#include "qel/gameplay/activity/model/NewTimeLimitGiftActivity.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {
namespace {

constexpr Popup<OpenActivity> kNewTimeLimitGiftView{"NewTimeLimitGiftView"};
constexpr Popup<OpenActivity> kActivityShopLimitView{"ActivityShopLimitView"};

/// The popup of NewTimeLimitGiftActivity: one pack for money, with what its contents are worth.
class NewTimeLimitGiftMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data) {
    if (!begin<NewTimeLimitGiftActivity>(data)) return;
    // The "Pay" field is read at the tap and not when the popup opens, so it comes from the model
    // as it is then.
    onTap("main.btn_buy", [this] { get<RechargeAndVipSystem>().buy(pack().getConfigData()["Pay"].text()); });
    refresh();
  }
  // Taps beside the popup don't close it; the player has to tap the cross.
  void onTouchMaskLayer() override {}
  // Going back still closes the popup, unlike a tap on the mask.
  void onBack() override { close(); }

 private:
  void refresh() override;
  void showTime() override;
  // In milliseconds, since showTime() compares the same value with serverMillis().
  std::int64_t closes() const override { return pack().getTimeEnd(); }
  std::string overText() const override {
    return text("TimeLimited_Pack_Text5", Value::map({{"name", text("TimeLimited_Pack_Text1")}}));
  }
  const NewTimeLimitGiftActivity& pack() const { return activityAs<NewTimeLimitGiftActivity>(); }
};

void NewTimeLimitGiftMediator::refresh() {
  auto& till = get<RechargeAndVipSystem>();
  const double price = pack().getPrice(), worth = pack().getConfigData()["PrePrice"].number();
  view().child<Button>("main.btn_buy").setText(till.priceText(price));
  till.markPrice(view().child<Button>("main.btn_buy").caption(), price);
  // The percentage sets the worth against the price: a worth of 30 at a price of 6 gives 500.
  // Prices below 1 count as 1 here, which keeps a price of 0 from dividing by zero.
  setText("main.parcel.worth",
          text("TimeLimited_Pack_Worth", Value::map({{"worth", till.priceText(worth)},
                                                     {"percent", floorFixed(worth * 100 / std::max(price, 1.0))}})));
  setText("main.purse", till.purseText());
  setText("main.Text_desc", text("TimeLimited_Pack_Text2", Value::map({{"num", pack().getBuyTimesLimit()}})));
  // Button and sold-out picture depend on the same flag, so exactly one of them is visible.
  child("main.btn_buy").setVisible(!pack().getSoldOutSta());
  child("main.Image_buySta").setVisible(pack().getSoldOutSta());
  Node& rewards = child("main.parcel.rewards");
  rewards.removeChildren();
  get<IconFactory>().fill(rewards, pack().getRewards(), {.size = 96});
}

void NewTimeLimitGiftMediator::showTime() {
  // The end itself already counts as over: the countdown goes on only while the end is later than
  // the server's time. After that the base class is no longer called.
  if (pack().getTimeEnd() > world().serverMillis()) return ActivityPage::showTime();
  showTip(overText());
  close();
}

/// The popup of LimitShopActivity: several packs for money beside each other.
class ActivityShopLimitMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data) {
    if (begin<LimitShopActivity>(data)) refresh();
  }

 private:
  void refresh() override;
};

void ActivityShopLimitMediator::refresh() {
  auto& till = get<RechargeAndVipSystem>();
  setText("main.purse", till.purseText());
  Node& packs = child("main.packs");
  // refresh() can run again while the popup is open. Without this, the new parcels would be added
  // behind the old ones.
  packs.removeChildren();
  for (const LimitShopActivity::Pack& pack : activityAs<LimitShopActivity>().getPacks()) {
    // Each parcel is a copy of the node "pack". The copy is made visible explicitly, so the
    // template itself can stay hidden.
    Node& parcel = packs.add(child("pack").clone()).setVisible(true);
    parcel.child<Label>("name").setText(text(pack.row["Desc1"].text()));
    get<IconFactory>().fill(parcel.child("rewards"), world().get<RewardSystem>().getContent(pack.row["Reward"].view()),
                            {.size = 84});
    // "ShowPrice" is only displayed as the worth; the button below carries "ActualPrice".
    parcel.child<Label>("worth").setText(till.priceText(pack.row["ShowPrice"].number()));
    parcel.child<Label>("left").setText(text("Shop_Left", Value::map({{"num", pack.left()}})));
    // With 0 left the sold mark replaces the button; with 1 or more the button shows and the mark
    // is hidden.
    parcel.child("sold").setVisible(pack.left() == 0);
    auto& buy = parcel.child<Button>("btn_buy");
    buy.setVisible(pack.left() > 0);
    buy.setText(till.priceText(pack.row["ActualPrice"].number()));
    till.markPrice(buy.caption(), pack.row["ActualPrice"].number());
    // The reference leads to the system itself and not to a local variable, so it may outlive this
    // method. Each button holds the "Pay" value of its own pack.
    onTap(buy, [&till, pay = pack.row["Pay"].text()] { till.buy(pay); });
  }
}

}  // namespace

namespace kinds {

void timedPacks(Client& client) {
  client.views().add<NewTimeLimitGiftMediator>(kNewTimeLimitGiftView, "asset/ui/NewTimeLimitGiftView.csb",
                                               {"Act_Pack"});
  client.get<ActivityPages>().add("TIMELIMITEDPACK", kNewTimeLimitGiftView);
  client.views().add<ActivityShopLimitMediator>(kActivityShopLimitView, "asset/ui/ActivityShopLimitView.csb",
                                                {"Act_Parcels"});
  client.get<ActivityPages>().add("TIME_LIMIT_PURCHASE", kActivityShopLimitView);
}

}  // namespace kinds
}  // namespace qel
