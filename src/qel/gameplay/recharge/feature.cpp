/*
 * Hooks the till into the client: it starts the system behind it, registers the views with their
 * layouts, and adds the entrance on the home screen. The till's view and its entrance are both
 * tied to "Charge_System", the key that RechargeAndVipSystem::enter checks too. The callbacks run
 * later and fetch the system or the top view at that moment, so they reflect the state at the time
 * of the call.
 */
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/recharge/view/ChargeGuideMediator.h"
#include "qel/gameplay/recharge/view/DiscountShopMediator.h"
#include "qel/gameplay/recharge/view/RechargeGoodsMediator.h"
#include "qel/gameplay/recharge/view/RechargeMCMediator.h"
#include "qel/gameplay/recharge/view/RechargeMainMediator.h"
#include "qel/gameplay/recharge/view/RechargeMemberMediator.h"
#include "qel/gameplay/recharge/view/RechargeMemberPopMediator.h"
#include "qel/gameplay/recharge/view/RechargePatronMediator.h"
#include "qel/gameplay/recharge/view/RechargeSubscribeMediator.h"
#include "qel/gameplay/recharge/view/RechargeViews.h"

namespace qel::features {

void recharge(Client& client) {
  client.startWith<RechargeAndVipSystem>();
  ViewRegistry& views = client.views();
  ViewInfo& till = views.add<RechargeMainMediator>(kRechargeMainView, "asset/ui/RechargeMainView.csb");
  till.unlock = "Charge_System";
  // When the till is open already, only its tab changes.
  till.tryEnter = [](Client& client, const Value& parameters, const std::function<void()>& go) {
    // The cast succeeds only if the till itself is the top view. Then the open till switches its
    // tab and go isn't called, which avoids a second till above the first; of the parameters, just
    // tabType is used. With another view on top the cast gives null and the normal way in is
    // taken.
    if (auto* open = dynamic_cast<RechargeMainMediator*>(client.scene().topView()))
      return open->showTab(readFields<OpenRecharge>(parameters).tabType);
    // The callback may be empty, and calling an empty std::function would throw.
    if (go) go();
  };
  views.add<RechargeGoodsMediator>(kRechargeGoodsView, "asset/ui/RechargeGoodsView.csb");
  views.add<RechargeMCMediator>(kRechargeMCView, "asset/ui/RechargeMCView.csb");
  views.add<RechargePatronMediator>(kRechargePatronView, "asset/ui/RechargePatronView.csb");
  views.add<RechargeMemberMediator>(kRechargeMemberView, "asset/ui/RechargeMemberView.csb");
  views.add<DiscountShopMediator>(kDiscountShopView, "asset/ui/DiscountShopView.csb");
  // The strings follow the field order of ShowPrivilege: title, tips, rewardId, frameId.
  // Reordering the fields there would silently mix them up here.
  views.add<RechargeMemberPopMediator>(kRechargeMemberPopView, "asset/ui/RechargeMemberPopView.csb",
                                       {"Member_UI12", "Member_Tips1", "Member_Daily_Reward", ""});
  views.add<RechargeSubscribeMediator>(kRechargeSubscribeView, "asset/ui/RechargeSubscribeView.csb");
  views.add<ChargeGuideMediator>(kChargeGuideView, "asset/ui/ChargeGuideView.csb");
  client.get<HomeEntrances>().add({.id = "recharge",
                                   .place = HomeEntrance::Place::Left,
                                   .order = 60,
                                   .icon = "patron",
                                   .name = "Recharge_Title",
                                   .unlock = "Charge_System",
                                   .open = [&client] { client.open(Route::to(kRechargeMainView)); },
                                   .hasNew =
                                       [&client] {
                                         const auto& system = client.get<RechargeAndVipSystem>();
                                         // The entrance announces daily rewards that can be taken
                                         // now. The reminder from isMemberEntranceHasRedPoint, for
                                         // a membership never looked at or ending soon, doesn't
                                         // count here.
                                         return system.hasMonthCardRedPoint() || system.hasMemberRedPoint();
                                       },
                                   // With real money, the entrance has no subtitle.
                                   .subtitle =
                                       [&client] {
                                         const auto& system = client.get<RechargeAndVipSystem>();
                                         return system.usesPlayMoney() ? system.text("Recharge_Play") : std::string();
                                       }});
}

}  // namespace qel::features
