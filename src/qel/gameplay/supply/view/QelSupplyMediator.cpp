#include "qel/gameplay/supply/view/QelSupplyMediator.h"

#include <algorithm>

#include "engine/Layout.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "protocol/supply.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/supply/api.h"
#include "qel/gameplay/supply/model/QelSupply.h"

namespace qel {

void QelSupplyMediator::enterWithData() {
  onTap("main.btn_close", [this] { close(); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &QelSupplyMediator::refresh);
  mapEvent(EVT_SUPPLY_FINISH, [this](const None&) { after(0, [this] { close(); }); });
  get<QelSupplySystem>().setCurLoginShown();
  onTap("main.btn_all", &QelSupplyMediator::takeFreeShares);
  const auto entries = QelSupply(world()).getSupplyList();
  child("main.btn_all").setVisible(std::ranges::count_if(entries, &SupplyEntry::isWaiting) > 1);
  refresh();
}

/// Shows no tip for each share, since the last ones would still come over the next screens. The rows get ticks.
void QelSupplyMediator::takeFreeShares() {
  for (const SupplyEntry& entry : QelSupply(world()).getSupplyList())
    if (entry.isWaiting())
      get<QelSupplySystem>().ask(protocol::supply::kGetSupplyReward, {entry.id, entry.next()->stageId});
}

/// Tells a player who closes the popup that the free shares are kept for him.
void QelSupplyMediator::willBeClosed(Payload&) {
  if (QelSupply(world()).isWaiting()) showTip(text("Supply_Waits"));
}

void QelSupplyMediator::refresh() {
  for (const CostWidget* cost : std::exchange(_costs, {})) dispose(*cost);
  child("main.list").removeChildren();
  for (const SupplyEntry& entry : QelSupply(world()).getSupplyList()) addEntry(entry);
  // The button is disabled instead of hidden, because the buttons that cost something would move under the finger.
  view().child<Button>("main.btn_all").setEnabled(QelSupply(world()).isWaiting());
}

void QelSupplyMediator::addEntry(const SupplyEntry& entry) {
  Node& row = child("main.list").add(child("entry").clone());
  row.setVisible(true).setName(entry.id);
  const RecoverStage* next = entry.next();
  get<IconFactory>().show(row.child<Cell>("icon"), entry.resource, next ? next->amount : 0);
  row.child<Label>("name").setText(text(entry.resource + "_Name"));
  row.child<Label>("share").setText(next ? text("Supply_Share", Value::map({{"percent", next->percent}}))
                                         : text("Supply_All"));
  // The button with a price is elsewhere than the free button, where the player's finger may still be.
  const bool isFree = next && next->diamondCost == 0;
  row.child("btn_get").setVisible(isFree);
  row.child("got").setVisible(!isFree);
  row.child("btn_rest").setVisible(next && !isFree);
  if (!next) return;
  const Amount cost{std::string(CurrencyIdKind::kDiamond), next->diamondCost};
  if (!isFree)
    _costs.push_back(&bindWidget<CostWidget>(row.child("btn_rest.cost"), {.id = cost.id, .amount = cost.amount}));
  onTap(row.child(isFree ? "btn_get" : "btn_rest"), [this, isFree, cost, position = entry.id, stage = next->stageId] {
    if (isFree || get<BagSystem>().checkCostEnough({cost}, Shortage::Source))
      get<QelSupplySystem>().requestGetSupplyReward(position, stage, !isFree);
  });
}

}  // namespace qel
