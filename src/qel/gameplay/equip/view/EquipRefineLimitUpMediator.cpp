#include "qel/gameplay/equip/view/EquipRefineLimitUpMediator.h"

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
  Node& list = child("main.limits");
  for (const auto& slot : equip->getRefineSlotList()) {
    if (!slot->isUnlocked() || slot->getShowAttrType().empty()) continue;
    Node& line = list.add(child("cellpanel").clone()).setVisible(true);
    Label& name = line.child<Label>("typelabel");
    name.setText(HeroAttrTypeConfig::getAttName(world().strings(), slot->getShowAttrType()));
    EquipRefineConfig::setAttrTypeColotStyle(name, slot->getAddEquipAttr());
    line.child<Label>("numlabel").setText(slot->getModfRefineLimit());
    line.child("full").setVisible(slot->canRefine() && slot->isRefineLimitMax());
    line.child("rests").setVisible(!slot->canRefine());
    _rests |= !slot->canRefine();
  }
  child("main.none").setVisible(list.children().empty());
  const GrowthStep step = EquipGrowth(world()).limitStep(*equip);
  auto& costs = bindWidget<GrowthCostsWidget>("main.costs");
  costs.paidWith(view().child<Button>("main.foot.upbtn"));
  costs.show(merged({equip->getRefineLimitGoldCost(), equip->getRefineLimitItemCost()}));
  view().child<Button>("main.foot.upbtn").setRank(step.refusal ? Button::Rank::Quiet : Button::Rank::Main);
  onTap("main.foot.upbtn", &EquipRefineLimitUpMediator::onClickUpLimit);
  showWhileHeld("main.foot.showbtn", "main.rules");
}

void EquipRefineLimitUpMediator::onClickUpLimit() {
  const GrowthStep step = EquipGrowth(world()).limitStep(*get<EquipSystem>().getEquipById(_data.heroId, _data.equipId));
  if (step.refusal == protocol::develop::kAlreadyDone) return showTip(text("Refine_LimitsWait"));
  if (step.refusal) return showTip(text(_rests ? "Refine_Rests" : "Washwork_Text_28"));
  if (get<BagSystem>().checkCostEnough(step.costs, Shortage::Source))
    get<EquipSystem>().requestEquipRefineUpLimit(_data.heroId, _data.equipId, bind([this] { close(); }));
}

}  // namespace qel
