/*
 * Shows the price of a reset and what it returns, then passes the confirmed reset to
 * ArtifactSystem. The kind of reset decides the texts, the price and the refund. The price is
 * worked out once, when the popup opens, and confirm checks that same list.
 */
#include "qel/gameplay/artifact/view/ArtifactRsetMediator.h"

#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

void ArtifactRsetMediator::enterWithData(const ArtifactRset& data) {
  auto& system = get<ArtifactSystem>();
  const Artifact* artifact = system.getArtifactById(data.id);
  if (!artifact) return after(0, [this] { close(); });
  const bool souls = data.rSetState == ArtifactRsetType::kSoul;
  const ArtifactGrowth growth(world());
  const Amounts price = (souls ? growth.soulResetStep(*artifact) : growth.resetStep(*artifact)).costs;
  setText("main.name", text("ArtifactRset_Text", Value::map({{"name", system.getName(*artifact)}})));
  setText("main.desc", text(souls ? "Artifact_Text36" : "Artifact_ResetDesc"));
  Rewards back;
  // For souls `back` stays empty, which also hides the icons below.
  if (!souls)
    for (const Amount& one : artifact->getPaid()) back.push_back({.code = one.id, .amount = one.amount});
  child("main.icons").setVisible(!back.empty());
  get<IconFactory>().fill(child("main.icons"), back, {.size = 72});
  // The button shows the first cost, while confirm checks the whole list.
  bindWidget<CostWidget>("main.foot.btn_ok.cost", {.id = price.front().id, .amount = price.front().amount});
  onTap("main.foot.btn_no", [this] { close(); });
  onTap("main.foot.btn_ok", [this, data, price] { confirm(data, price); });
}

void ArtifactRsetMediator::confirm(const ArtifactRset& data, const Amounts& price) {
  // On a shortage no request is sent and the popup stays open.
  if (!get<BagSystem>().checkCostEnough(price, Shortage::Source)) return;
  if (data.rSetState == ArtifactRsetType::kSoul)
    get<ArtifactSystem>().requestRsetSoul(data.id);
  else
    get<ArtifactSystem>().requestRsetArtifact(data.id);
  close();
}

}  // namespace qel
