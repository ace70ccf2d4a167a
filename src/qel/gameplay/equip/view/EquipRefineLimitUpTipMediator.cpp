/*
 * Shows the limits of a piece's refined numbers and sends the request to raise them.
 * RefineLimitOffer works out limits, costs and refusal in one go; enterWithData draws them, and
 * onClickUpLimit asks for a fresh offer before it acts. The popup closes once the request is
 * answered.
 */
#include "qel/gameplay/equip/view/EquipRefineLimitUpTipMediator.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/EquipRefineConfig.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

namespace qel {

void EquipRefineLimitUpTipMediator::enterWithData(const EquipPiece& data) {
  _data = data;
  const HeroEquip* equip = get<EquipSystem>().getEquipById(data.heroId, data.equipId);
  // onClickUpLimit relies on this check and dereferences the same lookup.
  if (!equip) return after(0, [this] { close(); });
  const RefineLimitOffer offer = RefineLimitOffer::of(world(), *equip);
  for (const RefineLimitOffer::Limit& limit : offer.limits) showLimit(limit);
  child("main.none").setVisible(offer.limits.empty());
  setText("main.hint", text(offer.isEarly ? "Refine_LimitsEarly" : "Refine_LimitsHint"));
  auto& button = view().child<Button>("main.foot.upbtn");
  auto& costs = bindWidget<GrowthCostsWidget>("main.costs");
  costs.setPayButton(button);
  costs.showNames();
  costs.show(offer.costs);
  // Any refusal disables the button; the tap is then answered through refused() below, which leads
  // to the same handler.
  button.setEnabled(offer.refusal == RefineLimitOffer::Refusal::None);
  onTap("main.foot.upbtn", &EquipRefineLimitUpTipMediator::onClickUpLimit);
  keep(button.refused().connect([this] { onClickUpLimit(); }));
  showWhileHeld("main.foot.showbtn", "main.rules");
}

void EquipRefineLimitUpTipMediator::showLimit(const RefineLimitOffer::Limit& limit) {
  // Number, limit and raise go through one format chosen by the attribute, so the figures on a
  // line can be compared.
  const auto shown = [&limit](double number) {
    return HeroAttrTypeConfig::changePercentAttrNumStr(limit.attrType, number);
  };
  Node& line = child("main.limits").add(child("cellpanel").clone()).setVisible(true);
  Label& name = line.child<Label>("typelabel");
  name.setText(HeroAttrTypeConfig::getAttName(world().strings(), limit.attrType));
  EquipRefineConfig::setAttrTypeColotStyle(name, limit.showType);
  line.child<Label>("now").setText(shown(limit.number) + " /");
  line.child<Label>("numlabel").setText(shown(limit.limit));
  line.child("raise").setVisible(limit.mostRaise > 0);
  // With a mostRaise of 0 the label is hidden and its text left alone; with 3 and a leastRaise of
  // 1 it gives the range 1 to 3.
  if (limit.mostRaise > 0)
    line.child<Label>("raise").setText(
        text("Refine_RaiseBy", Value::map({{"least", shown(limit.leastRaise)}, {"most", shown(limit.mostRaise)}})));
  line.child("full").setVisible(limit.isHighest);
  line.child("rests").setVisible(limit.isRebornLocked);
}

void EquipRefineLimitUpTipMediator::onClickUpLimit() {
  using Refusal = RefineLimitOffer::Refusal;
  const HeroEquip& equip = *get<EquipSystem>().getEquipById(_data.heroId, _data.equipId);
  // Costs and refusal come from this offer, not from the one drawn at opening, which may be out of
  // date.
  const RefineLimitOffer offer = RefineLimitOffer::of(world(), equip);
  if (offer.refusal == Refusal::Unsaved) return showTip(text("Refine_LimitsWait"));
  if (offer.refusal == Refusal::RebornLock) return showTip(text("Refine_Rests"));
  if (offer.refusal == Refusal::NothingToRaise) return showTip(text("Washwork_Text_28"));
  // The request goes out only if the bag covers the costs; otherwise the popup stays open.
  if (get<BagSystem>().checkCostEnough(offer.costs, Shortage::Source))
    get<EquipSystem>().requestEquipRefineUpLimit(_data.heroId, _data.equipId, bind([this] { close(); }));
}

}  // namespace qel
