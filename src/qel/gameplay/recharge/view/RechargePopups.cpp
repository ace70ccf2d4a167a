/*
 * Holds popups of the till: a privilege closer by, the offer of the subscription, and the guide to
 * what further payments unlock. Each is filled in enterWithData. The subscription and the guide
 * also map an event to the method that brings them up to date, and call that method once
 * themselves for the first showing.
 */
#include "qel/gameplay/recharge/view/RechargePopups.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

// Title and tips arrive as text keys and are translated here. The rewards are filled in first, and
// a head frame is added to the same node.
void RechargeMemberPopMediator::enterWithData(const ShowPrivilege& data) {
  setText("main.title", text(data.title));
  setText("main.tips", text(data.tips));
  get<IconFactory>().fill(child("main.rewards"), world().get<RewardSystem>().getContent(data.rewardId));
  if (!data.frameId.empty())
    child("main.rewards").add(get<IconFactory>().createPlayerIcon(world().get<Player>().getHeadId(), 96, data.frameId));
}

// The rows are built once; later events only change the text of the button through updateView.
void RechargeSubscribeMediator::enterWithData() {
  for (const PrivilegeModel::Row& row : _system.getSubscribe().getPrivilegeList()) {
    Node& node = child("main.rows").add(child("privilege").clone());
    node.setVisible(true);
    node.child<Label>("desc").setText(text(row.desc));
    node.child<Sprite>("icon").setPicture(row.icon);
  }
  onTap("main.btn_buy", &RechargeSubscribeMediator::onClickBuy);
  mapEvent(EVT_REFRESH_MONTHCARD, &RechargeSubscribeMediator::updateView);
  updateView();
}

void RechargeSubscribeMediator::updateView() {
  const PrivilegeModel& subscribe = _system.getSubscribe();
  setText("main.btn_buy", text(subscribe.isActive() ? "Member_UI22" : "Member_UI16",
                               Value::map({{"price", _system.priceText(subscribe.getPrice())}})));
}

void RechargeSubscribeMediator::onClickBuy() {
  // While the subscription runs, a tap only gives a tip, so no second purchase is started from
  // here.
  if (_system.getSubscribe().isActive()) return showTip(text("Member_UI23"));
  _system.buy(_system.getSubscribe().getConfigId());
}

void ChargeGuideMediator::enterWithData() {
  mapEvent(EVT_REFRESH_CHARGEGUIDE_VIEW, &ChargeGuideMediator::refresh);
  refresh();
}

void ChargeGuideMediator::refresh() {
  const RechargeAndVipModel& model = get<RechargeAndVipSystem>().getRechargeAndVipModel();
  Node& list = view().child<ScrollView>("main.list").content();
  // refresh runs again on each event, so the old cells have to go first or they would pile up.
  list.removeChildren();
  for (const std::string& id : model.getChargeGuides()) {
    const Value& row = world().config().getRecordById("ChargeGuide", id);
    // An id without a record in the ChargeGuide table gets no cell.
    if (!row.isMap()) continue;
    Node& node = list.add(child("cell").clone());
    node.setVisible(true);
    // What is still to be paid, never below zero: with a condition of 100 and 30 paid it is 70,
    // and with 120 paid it is 0.
    const double missing = std::max(row["OpenCondition"]["charge"].at(1).number() - model.getHasChargeNum(), 0.0);
    node.child<Label>("title").setText(text(row["Name"].text()));
    node.child<Label>("desc").setText(
        text(row["Desc"].text(), Value::map({{"factor", get<RechargeAndVipSystem>().priceText(missing)}})));
    node.child<Sprite>("icon").setPicture(row["Anim"].text());
    // The handler keeps its own copy of the link, apart from the table row.
    onTap(node, [this, link = row["URL"].text()] {
      close();
      openLink(link);
    });
  }
  // The event can arrive after the last guide has gone, and then the popup closes itself.
  if (model.getChargeGuides().empty()) close();
}

}  // namespace qel
