/*
 * Sells the subscription and shows its state on a single button. enterWithData builds the rows
 * once; updateView then runs each second and on EVT_REFRESH_MONTHCARD, and switches the button
 * between the price and the time left.
 */
#include "qel/gameplay/recharge/view/RechargeSubscribeMediator.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/recharge/view/RechargeMemberMediator.h"

namespace qel {

void RechargeSubscribeMediator::enterWithData() {
  setRichText("main.about.text", "Member_UI18", {});
  for (const PrivilegeModel::Row& row : _system.getSubscribe().getPrivilegeList()) {
    Node& node = child("main.rows").add(child("privilege").clone());
    // The row takes its text key as its name, so that the path in the next call finds it. Each key
    // must therefore occur only once in the list.
    node.setVisible(true).setName(row.desc);
    setRichText("main.rows." + row.desc + ".desc", row.desc, {});
    node.child<Sprite>("icon").setPicture(row.icon);
  }
  onTap("main.btn_buy", &RechargeSubscribeMediator::onClickBuy);
  mapEvent(EVT_REFRESH_MONTHCARD, &RechargeSubscribeMediator::updateView);
  every(1, [this] { updateView(); });
  updateView();
}

void RechargeSubscribeMediator::updateView() {
  const PrivilegeModel& subscribe = _system.getSubscribe();
  if (subscribe.isActive()) {
    const double left = static_cast<double>(subscribe.getEndTime() - world().serverMillis()) / 1000;
    // A running subscription returns here, so the button shows the countdown and the price is
    // neither written nor marked.
    return setText("main.btn_buy", text("Member_UI22") + ": " + timeLeftText(*this, left));
  }
  setText("main.btn_buy", text("Member_UI16", Value::map({{"price", _system.priceText(subscribe.getPrice())}})));
  _system.markPrice(view().child<Button>("main.btn_buy").caption(), subscribe.getPrice());
}

void RechargeSubscribeMediator::onClickBuy() {
  if (_system.getSubscribe().isActive()) return showTip(text("Member_UI23"));
  _system.buy(_system.getSubscribe().getConfigId());
}

}  // namespace qel
