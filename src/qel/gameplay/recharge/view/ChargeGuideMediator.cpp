/*
 * Fills a popup with a cell for each charge guide that has a config row, and rebuilds all cells
 * whenever the refresh event arrives.
 */
#include "qel/gameplay/recharge/view/ChargeGuideMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/utils/Movements.h"

namespace qel {

void ChargeGuideMediator::enterWithData() {
  mapEvent(EVT_REFRESH_CHARGEGUIDE_VIEW, &ChargeGuideMediator::refresh);
  refresh();
  // The movement runs once on entry, after the cells exist; later refreshes don't repeat it.
  Movements::riseInTurn(view().child<ScrollView>("main.list").content());
}

void ChargeGuideMediator::refresh() {
  const RechargeAndVipModel& model = get<RechargeAndVipSystem>().getRechargeAndVipModel();
  Node& list = view().child<ScrollView>("main.list").content();
  list.removeChildren();
  for (const std::string& id : model.getChargeGuides()) {
    const auto row = world().config().row<"ChargeGuide">(id);
    // An id without a row in the config gets no cell.
    if (!row.isMap()) continue;
    Node& node = list.add(child("cell").clone());
    node.setVisible(true);
    // With a required sum of 100 and 30 paid, 70 is missing; with 120 paid, the lower limit makes
    // it 0.
    const double missing = std::max(row["OpenCondition"]["charge"].at(1).number() - model.getHasChargeNum(), 0.0);
    node.child<Label>("title").setText(text(row["Name"].text()));
    node.child<Label>("desc").setText(
        text(row["Desc"].text(), Value::map({{"factor", get<RechargeAndVipSystem>().priceText(missing)}})));
    node.child<Sprite>("icon").setPicture(row["Anim"].text());
    // The link is copied into the handler because the row lives only for this pass of the loop.
    onTap(node, [this, link = row["URL"].text()] {
      close();
      openLink(link);
    });
  }
  if (model.getChargeGuides().empty()) close();
}

}  // namespace qel
