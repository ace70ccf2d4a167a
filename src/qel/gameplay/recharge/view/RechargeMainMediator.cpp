/*
 * Holds the frame around the recharge pages: the tabs, the area for the open page and the purse.
 * The table kPages links tabs and views in both directions: placeOf turns a RechargeTab into a tab
 * number, and the tap handler turns that number into a view. enterWithData has to run before
 * showTab, which uses the widget pointer stored there.
 */
#include "qel/gameplay/recharge/view/RechargeMainMediator.h"

#include <algorithm>
#include <iterator>

#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/recharge/view/DiscountShopMediator.h"
#include "qel/gameplay/recharge/view/RechargeViews.h"

namespace qel {

namespace {

/// The pages in the order of their tabs.
constexpr std::pair<RechargeTab, const InnerView<>*> kPages[] = {{RechargeTab::kGoods, &kRechargeGoodsView},
                                                                 {RechargeTab::kMonthCard, &kRechargeMCView},
                                                                 {RechargeTab::kPatron, &kRechargePatronView},
                                                                 {RechargeTab::kMember, &kRechargeMemberView},
                                                                 {RechargeTab::kPacks, &kDiscountShopView}};

/// The number of a page's tab, from 1; 1 for an unknown page.
int placeOf(RechargeTab tab) {
  // The third entry, kPatron, gives 3. A tab missing from the table opens the first page.
  const auto page =
      std::find_if(std::begin(kPages), std::end(kPages), [tab](const auto& one) { return one.first == tab; });
  return page == std::end(kPages) ? 1 : static_cast<int>(page - std::begin(kPages)) + 1;
}

}  // namespace

void RechargeMainMediator::enterWithData(const OpenRecharge& data) {
  showTopInfo(*this, text("Recharge_Title"), {CurrencyIdKind::kDiamond});
  auto& system = get<RechargeAndVipSystem>();
  // These items need the same order and number as kPages, because a tab is matched to its page by
  // position alone.
  std::vector<TabItem> tabs = {
      {.tabText = text("Recharge_Goods")},
      {.tabText = text("Recharge_Months"), .redPointFunc = [&system] { return system.hasMonthCardRedPoint(); }},
      {.tabText = text("Recharge_Patron")},
      {.tabText = text("Recharge_Member"),
       .lock = SystemKeeper(world()).isUnlock("Member_System").tip,
       .redPointFunc = [&system] { return system.hasMemberRedPoint(); }},
      {.tabText = text("Recharge_Packs")}};
  // Tab numbers start at 1 and the table at 0, so tab 2 shows kPages[1], the month cards.
  _tabs =
      &bindWidget<TabBtnWidget>("tabs", {.btnDatas = std::move(tabs),
                                         .onClickTab = [this](int tab) { showPage("page", *kPages[tab - 1].second); },
                                         .selected = placeOf(data.tabType)});
  // The month card event also brings the purse up to date, so its text doesn't wait for the page
  // to be opened again.
  mapEvent(EVT_REFRESH_MONTHCARD, &RechargeMainMediator::showPurse);
  showPurse();
}

// An empty text means that there is no purse to show, and the whole node is hidden.
void RechargeMainMediator::showPurse() {
  const std::string purse = get<RechargeAndVipSystem>().purseText();
  child("purse").setVisible(!purse.empty());
  setText("purse.text", purse);
}

void RechargeMainMediator::showTab(RechargeTab tab) { _tabs->selectTabByTag(placeOf(tab)); }

}  // namespace qel
