#include "qel/gameplay/recharge/view/RechargeMainMediator.h"

#include <algorithm>
#include <iterator>

#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/recharge/view/DiscountShopMediator.h"

namespace qel {

void RechargeMainMediator::enterWithData(const OpenRecharge& data) {
  showTopInfo(*this, text("Recharge_Title"), {CurrencyIdKind::kDiamond});
  auto& system = get<RechargeAndVipSystem>();
  constexpr RechargeTab kTabs[] = {RechargeTab::kGoods, RechargeTab::kMonthCard, RechargeTab::kPatron,
                                   RechargeTab::kMember, RechargeTab::kPacks};
  std::vector<TabItem> tabs = {
      {.tabText = text("Recharge_Goods")},
      {.tabText = text("Recharge_Months"), .redPointFunc = [&system] { return system.hasMonthCardRedPoint(); }},
      {.tabText = text("Recharge_Patron")},
      {.tabText = text("Recharge_Member"),
       .lock = SystemKeeper(world()).isUnlock("Member_System").tip,
       .redPointFunc = [&system] { return system.hasMemberRedPoint(); }},
      {.tabText = text("Recharge_Packs")}};
  const auto place = std::find(std::begin(kTabs), std::end(kTabs), data.tabType) - std::begin(kTabs);
  bindWidget<TabBtnWidget>("tabs", {.btnDatas = std::move(tabs),
                                    .onClickTab =
                                        [this](int tab) {
                                          const View<> pages[] = {kRechargeGoodsView, kRechargeMCView,
                                                                  kRechargePatronView, kRechargeMemberView,
                                                                  kDiscountShopView};
                                          showPage("page", pages[tab - 1]);
                                        },
                                    .selected = place < std::ssize(kTabs) ? static_cast<int>(place) + 1 : 1});
}

}  // namespace qel
