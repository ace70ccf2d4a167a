#include "qel/gameplay/monthsign/view/MonthSignInRecTipsMediator.h"

#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/recharge/api.h"

namespace qel {

void MonthSignInRecTipsMediator::enterWithData(const MonthSignInRecTips& data) {
  setText("main.words", text("Charge_Tips12"));
  child("main.reward").setVisible(!data.reward.code.empty());
  if (!data.reward.code.empty()) get<IconFactory>().fill(child("main.reward"), {data.reward}, {.size = 96});
  setText("main.way",
          text("Charge_Tips09", Value::map({{"factor1", get<RechargeAndVipSystem>().getVipNeedDiamond(data.vip)},
                                            {"factor2", data.vip}})));
  onTap("main.button_ensure", [this] {
    const auto open = SystemKeeper(world()).isUnlock("Charge_System");
    close();
    open ? push(kRechargeMainView, {.tabType = RechargeTab::kPatron, .from = "monthSignIn"}) : showTip(open.tip);
  });
}

}  // namespace qel
