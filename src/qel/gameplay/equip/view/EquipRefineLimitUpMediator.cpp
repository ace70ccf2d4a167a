/*
 * Shows how far each refined number of a piece may go and lets the player pay to raise those
 * limits. enterWithData draws a line per slot from two forecasts of EquipGrowth, then sets up
 * costs and button from limitStep. onClickUpLimit works the step out again, and either says why it
 * is refused or sends the request, which closes the popup when done.
 */
#include "qel/gameplay/equip/view/EquipRefineLimitUpMediator.h"

#include <algorithm>

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/EquipRefineConfig.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

namespace qel {

void EquipRefineLimitUpMediator::enterWithData(const EquipPiece& data) {
  _data = data;
  const HeroEquip* equip = get<EquipSystem>().getEquipById(data.heroId, data.equipId);
  if (!equip) return after(0, [this] { close(); });
  const EquipGrowth growth(world());
  const EquipGrowth::Refined numbers = growth.refineAtBest(*equip, true, {}), limits = growth.raiseLimitsAtBest(*equip);
  // Whether the next refining may reach a limit.
  bool isNear = false;
  Node& list = child("main.limits");
  for (const auto& slot : equip->getRefineSlotList()) {
    // Locked slots and those without an attribute have no limit to show.
    if (!slot->isUnlocked() || slot->getShowAttrType().empty()) continue;
    Node& line = list.add(child("cellpanel").clone()).setVisible(true);
    Label& name = line.child<Label>("typelabel");
    name.setText(HeroAttrTypeConfig::getAttName(world().strings(), slot->getShowAttrType()));
    EquipRefineConfig::setAttrTypeColotStyle(name, slot->getAddEquipAttr());
    line.child<Label>("now").setText(slot->shown(slot->getAttribute().num.value_or(0)) + " /");
    line.child<Label>("numlabel").setText(slot->getModfRefineLimit());
    const auto limit = limits.find(slot->getSlotId());
    line.child("raise").setVisible(limit != limits.end());
    if (limit != limits.end()) {
      const auto number = numbers.find(slot->getSlotId());
      // Counts only slots whose limit can rise. With a limit of 20, a best result of 20 is near
      // and 18 is not; a slot without a forecast counts as near.
      isNear |= number == numbers.end() || number->second >= slot->getRefineLimit();
      const double most = limit->second - slot->getAttribute().limit.value_or(0);
      // Keeps the range from running backwards: a most of 4 with a smallest step of 1 reads 1 to
      // 4, but a most of 0.5 reads 0.5 to 0.5.
      const double least = std::min(most, slot->smallestShown());
      line.child<Label>("raise").setText(
          text("Refine_RaiseBy", Value::map({{"least", slot->shown(least)}, {"most", slot->shown(most)}})));
    }
    line.child("full").setVisible(slot->canRefine() && slot->isRefineLimitMax());
    line.child("rests").setVisible(!slot->canRefine());
    // One such slot is enough; onClickUpLimit uses it to choose the tip.
    _rests |= !slot->canRefine();
  }
  child("main.none").setVisible(list.children().empty());
  setText("main.hint", text(isNear || limits.empty() ? "Refine_LimitsHint" : "Refine_LimitsEarly"));
  const GrowthStep step = growth.limitStep(*equip);
  auto& button = view().child<Button>("main.foot.upbtn");
  auto& costs = bindWidget<GrowthCostsWidget>("main.costs");
  costs.paidWith(button);
  costs.showNames();
  costs.show(merged({equip->getRefineLimitGoldCost(), equip->getRefineLimitItemCost()}));
  button.setEnabled(step.refusal == 0);
  onTap("main.foot.upbtn", &EquipRefineLimitUpMediator::onClickUpLimit);
  // The button is disabled when the step is refused, so the same handler also listens to refused()
  // and can give the reason.
  keep(button.refused().connect([this] { onClickUpLimit(); }));
  showWhileHeld("main.foot.showbtn", "main.rules");
}

void EquipRefineLimitUpMediator::onClickUpLimit() {
  // Asked anew, since the piece may have changed while the popup was open.
  const GrowthStep step = EquipGrowth(world()).limitStep(*get<EquipSystem>().getEquipById(_data.heroId, _data.equipId));
  // Has to come before the general check, which would catch this refusal too and show another tip.
  if (step.refusal == protocol::develop::kAlreadyDone) return showTip(text("Refine_LimitsWait"));
  if (step.refusal) return showTip(text(_rests ? "Refine_Rests" : "Washwork_Text_28"));
  if (get<BagSystem>().checkCostEnough(step.costs, Shortage::Source))
    get<EquipSystem>().requestEquipRefineUpLimit(_data.heroId, _data.equipId, bind([this] { close(); }));
}

}  // namespace qel
