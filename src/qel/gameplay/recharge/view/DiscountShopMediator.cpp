/*
 * Shows packs in tabs and keeps the selected tab valid while packs and activities come and go. A
 * tap on another tab, an event and a return to the page all end in refreshButtonState, which
 * corrects the selection, updates the tabs and has showPacks rebuild the list. Packs aren't stored
 * but worked out by each call of packs. Which packs were seen is kept in the client's notes,
 * written by showPacks and read by isNew.
 */
#include "qel/gameplay/recharge/view/DiscountShopMediator.h"

#include <algorithm>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Tab.h"
#include "legs/DateText.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

void DiscountShopMediator::setupView() {
  // The enum values are part of the node names, tab1 to tab3, so they have to match the layout.
  for (const Tab tab : {kAd, kActivity, kAlways}) {
    const std::string path = "main.tabs.tab" + std::to_string(tab);
    onTap(path, [this, tab] {
      if (tab == _selectIndex) return;
      _selectIndex = tab;
      refreshButtonState();
    });
  }
  mapEvent(EVT_ACTIVITY_RESET, &DiscountShopMediator::chooseTab);
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this](const ActivityEvent&) { refreshButtonState(); });
  mapEvent<Value>(EVT_PLAYER_SYNCHRONIZED, [this](const Value& changes) {
    // Other changes to the player's data are ignored, since a refresh throws away and rebuilds
    // every cell.
    if (changes["player"].contains("payShopInfo")) refreshButtonState();
  });
  chooseTab();
}

/// Opens the tab with the newest pack, if there is one.
void DiscountShopMediator::chooseTab() {
  _selectIndex = isAdViewOpen() ? kAd : kAlways;
  refreshButtonState();
}

std::vector<DiscountShop::Pack> DiscountShopMediator::packs(Tab tab) const {
  const DiscountShop shop(world());
  if (tab == kAlways) return shop.getOpenAlwaysData();
  if (tab == kAd) {
    // Only the newest of the packs that have opened within a day.
    const std::int64_t now = world().get<TimeUtil>().now();
    std::vector<DiscountShop::Pack> fresh = shop.getOpenAlwaysData();
    std::erase_if(fresh, [now](const DiscountShop::Pack& pack) {
      return pack.left <= 0 || now - pack.openTime > TimeUtil::kDaySeconds;
    });
    // Keeps only the last pack, which counts as the newest as long as the shop lists its packs in
    // the order of their opening.
    if (fresh.size() > 1) fresh.erase(fresh.begin(), fresh.end() - 1);
    return fresh;
  }
  // Without a running activity this tab has no packs, and the list is empty.
  const BaseActivity* activity = get<ActivitySystem>().getActivityByType("PAYSHOP");
  return activity ? shop.packsOf(activity->getActivityConfig()["goods"]) : std::vector<DiscountShop::Pack>();
}

// The id "12" gives the key "12DiscountShop".
std::string DiscountShopMediator::seenKey(const std::string& id) const { return id + "DiscountShop"; }

bool DiscountShopMediator::isNew(Tab tab) const {
  const std::int64_t now = world().get<TimeUtil>().now();
  const auto all = packs(tab);
  return std::ranges::any_of(all, [&](const DiscountShop::Pack& pack) {
    // A pack with an opening time of 0 is never new.
    const bool fresh = pack.openTime > 0 && now - pack.openTime <= TimeUtil::kDaySeconds;
    // The note holds the opening time and not a mere mark, so a pack that opens again at another
    // time counts as new once more.
    return fresh && pack.left > 0 && notesOf(client()).integer(seenKey(pack.id)) != pack.openTime;
  });
}

void DiscountShopMediator::refreshButtonState() {
  const BaseActivity* activity = get<ActivitySystem>().getActivityByType("PAYSHOP");
  // The selection is corrected before anything is drawn: when the activity has ended, or the
  // newest pack is sold out or older than a day, the page falls back to the tab that is always
  // there.
  if (_selectIndex == kActivity && !activity) _selectIndex = kAlways;
  if (_selectIndex == kAd && !isAdViewOpen()) _selectIndex = kAlways;
  child("main.tabs.tab1").setVisible(isAdViewOpen());
  child("main.tabs.tab2").setVisible(activity != nullptr);
  child("main.period").setVisible(activity != nullptr);
  if (activity) {
    // The activity's times are in milliseconds, the date function takes seconds.
    const auto moment = [](std::int64_t ms) { return TimeUtil::localDate(dates::kMoment, ms / 1000); };
    setText("main.period", text("PayShop_Text4", Value::map({{"begins", moment(activity->getStartTime())},
                                                             {"ends", moment(activity->getEndTime())}})));
  }
  for (const Tab tab : {kAd, kActivity, kAlways}) {
    const std::string path = "main.tabs.tab" + std::to_string(tab);
    view().child<qel::Tab>(path).setOpen(tab == _selectIndex);
    child(path + ".new").setVisible(tab != kAd && isNew(tab));
  }
  // Has to come last: showPacks notes its packs as seen, so earlier it would wipe out the marks
  // that the loop above is about to show.
  showPacks();
}

void DiscountShopMediator::showPacks() {
  Node& list = view().child<ScrollView>("main.list").content();
  list.removeChildren();
  const auto all = packs(_selectIndex);
  child("main.nothing").setVisible(all.empty());
  for (const DiscountShop::Pack& pack : all) {
    Node& node = list.add(child(_selectIndex == kAd ? "poster" : "pack").clone());
    node.setVisible(true);
    node.child<Label>("name").setText(pack.name);
    get<IconFactory>().fill(node.child("rewards"), world().get<RewardSystem>().getContent(pack.reward),
                            {.size = _selectIndex == kAd ? 110.0f : 72.0f});
    node.child<Label>("left").setText(text("Shop_Left", Value::map({{"num", pack.left}})));
    auto& buy = node.child<Button>("btn_buy");
    // A pack that is used up stays in the list, but its button is disabled and its price isn't
    // marked.
    buy.setEnabled(pack.left > 0);
    buy.setText(_system.priceText(pack.price));
    if (buy.enabled()) _system.markPrice(buy.caption(), pack.price);
    // The pay id is copied, because the list of packs is gone when the player taps.
    onTap(buy, [this, pay = pack.payId] { _system.buy(pay); });
    // The key depends only on the id, so a pack seen as a poster in the first tab is no longer new
    // in the third either.
    notesOf(client()).set(seenKey(pack.id), pack.openTime);
  }
}

}  // namespace qel
