/*
 * Shows one page of a hero's inner attribute points and requests the next step. firstClosedPoint
 * steers both the display and the button: a number from 1 is the point to open, 0 means that the
 * page is complete and can be turned. The answer to a request only ends the waiting; the new state
 * is drawn by refresh when EVT_PLAYER_SYNCHRONIZED arrives.
 */
#include "qel/gameplay/potential/view/HeroInnerAttrMediator.h"

#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/AttrIcon.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/StrengthWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/develop/model/hero/InnerAttr.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

void HeroInnerAttrMediator::enterWithData(const OpenPotential& data) {
  _heroId = get<HeroSystem>().getOwnHero(data.heroId);
  // Returns before anything calls hero(), which needs a valid id. The delay of 0 lets this method
  // finish before the popup closes.
  if (_heroId.empty()) return after(0, [this] { close(); });
  _strength = &bindWidget<StrengthWidget>("main.strength");
  _costs = &bindWidget<GrowthCostsWidget>("main.foot.costs");
  _costs->setPayButton(view().child<Button>("main.foot.btn_find"));
  // The names count from 1 like the points themselves; showPoint and onClickNext find the nodes by
  // them.
  for (int index = 1; index <= hero().getInnerAttr().getSubPointCount(); ++index)
    child("main.points").add(child("point").clone()).setVisible(true).setName("point" + std::to_string(index));
  onTap("main.btn_close", [this] { close(); });
  onTap("main.foot.btn_find", &HeroInnerAttrMediator::onClickNext);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroInnerAttrMediator::refresh);
  refresh();
}

// Looked up at each call instead of being stored, so refresh reads the hero as he is after a
// synchronization.
const Hero& HeroInnerAttrMediator::hero() const { return *get<HeroSystem>().getHeroById(_heroId); }

int HeroInnerAttrMediator::firstClosedPoint() const {
  const InnerAttr& inner = hero().getInnerAttr();
  for (int index = 1; index <= inner.getSubPointCount(); ++index)
    if (!inner.isPointOpen(index)) return index;
  return 0;
}

void HeroInnerAttrMediator::showPoint(int index) {
  const InnerAttr& inner = hero().getInnerAttr();
  const auto gives = AttrEffectFormula::getAttrMapByEffectId(world().config(), inner.getPointEffect(index), 1);
  Node& point = child("main.points.point" + std::to_string(index));
  Cell& cell = point.child<Cell>("cell");
  // The cell has room for one attribute, so only the first of the effect is shown; refresh counts
  // all of them for the combat. Without an effect an empty attribute is used.
  const AttrEffectFormula::AttrOfEffect attr = gives ? gives->attrList.front() : AttrEffectFormula::AttrOfEffect();
  cell.setPicture(Pictures::icon(attrIcon(attr.attrType), 52));
  // An open point on page 1 gets quality 3, on page 2 quality 4; a closed one gets 0.
  cell.setQuality(inner.isPointOpen(index) ? inner.getPage() + 2 : 0);
  cell.setChosen(index == firstClosedPoint());
  point.child<Label>("gives").setText("+" + HeroAttrTypeConfig::changePercentAttrNumStr(attr.attrType, attr.attrNum));
}

void HeroInnerAttrMediator::refresh() {
  const InnerAttr& inner = hero().getInnerAttr();
  const int next = firstClosedPoint();
  const bool last = next == 0 && inner.getPage() >= inner.getPageCount();
  setText("main.page", text("InnerAttr_Page", Value::map({{"hero", get<HeroSystem>().getHeroName(_heroId).name},
                                                          {"page", inner.getPage()},
                                                          {"count", inner.getPageCount()}})));
  for (int index = 1; index <= inner.getSubPointCount(); ++index) showPoint(index);

  double then = 0;
  if (const auto gives = AttrEffectFormula::getAttrMapByEffectId(world().config(), inner.getPointEffect(next), 1)) {
    Value sums = Value::map();
    // These are new totals, not additions: a sum of 120 and a point that gives 15 make 135. Types
    // that the point doesn't touch are left out of the change.
    for (const auto& [type, number] : gives->attrMap) sums.set(type, inner.getSums()[type] + number);
    then = HeroNumbers::with(hero(), Value::map({{"innerAttr", Value::map({{"sum", sums}})}})).combat;
  }
  _strength->show(HeroNumbers::of(hero()).combat, then);
  _costs->setVisible(next > 0);
  // With 0 there is no point to price, so empty costs are shown.
  _costs->show(next ? HeroGrowth(world()).innerPoint(hero(), next).costs : Amounts());
  setText("main.foot.btn_find", text(next ? "InnerAttr_Find" : "InnerAttr_Turn"));
  child("main.foot").setVisible(!last);
  child("main.done").setVisible(last);
}

void HeroInnerAttrMediator::onClickNext() {
  if (_isWaiting) return;
  const int next = firstClosedPoint();
  // Costs are checked only for opening a point, not for turning the page. A shortage returns
  // before _isWaiting is set, so the button can be tapped again.
  if (next > 0 &&
      !get<BagSystem>().checkCostEnough(HeroGrowth(world()).innerPoint(hero(), next).costs, Shortage::Source))
    return;
  _isWaiting = true;
  const auto onAnswer = bind([this] { _isWaiting = false; });
  // Leaves before the animation, because there is no node for point 0.
  if (next == 0) return get<HeroSystem>().requestUpInnerAttribute(_heroId, onAnswer);
  get<Audio>().play("Se_Click_Levelup");
  Movements::pop(child("main.points.point" + std::to_string(next)));
  get<HeroSystem>().requestUpInnerAttributePoint(_heroId, next, onAnswer);
}

}  // namespace qel
