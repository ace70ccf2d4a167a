/*
 * Runs the page on which the slots of a piece are refined. What it shows is derived from the piece
 * on each refresh: unsaved() decides which results still wait, and refreshView() draws slots,
 * strength and buttons to match. Taps send a request, open a popup or toggle a lock. Numbers from
 * the server reach the screen through EVT_PLAYER_SYNCHRONIZED, which runs refreshView() again. The
 * locks are kept by the page itself and go into the steps, the forecast and the request.
 */
#include "qel/gameplay/equip/view/EquipRefineMediator.h"

#include <algorithm>

#include "engine/widgets/Bar.h"
#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/EquipRefineConfig.h"
#include "qel/gameplay/common/StrengthWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroNumbers.h"
#include "qel/gameplay/equip/view/EquipPopups.h"

namespace qel {

void EquipRefineMediator::setupView() {
  // Must be bound before refreshView() runs at the end, because that uses the pointer without a
  // check.
  _strength = &bindWidget<StrengthWidget>("strength");
  onTap("roll.btn_refine", [this] { refine(false); });
  onTap("roll.btn_special", [this] { refine(true); });
  onTap("btn_limits", [this] { popup(kEquipRefineLimitUpTipView, {heroId(), piece().getId()}); });
  onTap("btn_catalogue", [this] { popup(kEquipRefineAttrTipView, {heroId(), piece().getId()}); });
  // One button takes both kinds of results. Which kind waits is asked at the tap, since it can
  // change with each synchronization.
  onTap("take.btn_take", [this] {
    if (unsaved() == Unsaved::Limits)
      get<EquipSystem>().requestEquipRefineUpLimitSave(heroId(), piece().getId());
    else
      get<EquipSystem>().requestEquipRefineSave(heroId(), piece().getId());
  });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &EquipRefineMediator::refreshView);
  refreshView();
}

// A raised limit in one slot outranks rolled numbers in the others. After that, one changed number
// is enough for Numbers, while NoGain needs a preview in some slot and a difference in none.
EquipRefineMediator::Unsaved EquipRefineMediator::unsaved() const {
  const auto& slots = piece().getRefineSlotList();
  if (std::ranges::any_of(slots, [](const auto& slot) { return slot->getLimitAttribute().limit.has_value(); }))
    return Unsaved::Limits;
  const auto rolled = [](const auto& slot) { return slot->getPreviewAttribute().present(); };
  const auto changed = [](const auto& slot) {
    const auto then = slot->getPreviewAttribute().num;
    // A slot without a number counts as 0. A preview of 12 over 12 is no change, and neither is 0
    // over nothing, but 5 over nothing is one.
    return then && *then != slot->getAttribute().num.value_or(0);
  };
  return std::ranges::any_of(slots, changed)  ? Unsaved::Numbers
         : std::ranges::any_of(slots, rolled) ? Unsaved::NoGain
                                              : Unsaved::Nothing;
}

void EquipRefineMediator::refreshView() {
  // Locks hold for one piece. Without this, slots of the next piece that have the same ids would
  // start out locked.
  if (_pieceId != piece().getId()) {
    _locked.clear();
    _strength->forget();
  }
  _pieceId = piece().getId();
  Node& list = child("slots");
  const auto& slots = piece().getRefineSlotList();
  for (std::size_t i = 0; i < slots.size(); ++i) {
    // Clones the template only while there are fewer lines than slots, so later refreshes draw
    // into the same lines.
    if (list.children().size() <= i) list.add(child("slot").clone()).setVisible(true);
    showSlot(*list.children()[i], *slots[i]);
  }
  const Unsaved state = unsaved();
  showStrength(state);
  child("take").setVisible(state == Unsaved::Limits || state == Unsaved::Numbers);
  // Raised limits have to be taken before the player can roll or raise again, so both ways are
  // hidden. Rolled numbers don't block a further roll.
  child("btn_limits").setVisible(state != Unsaved::Limits);
  child("roll").setVisible(state != Unsaved::Limits);
  const EquipGrowth growth(world());
  showStep("roll.btn_refine", growth.refineStep(piece(), false, locked()));
  showStep("roll.btn_special", growth.refineStep(piece(), true, locked()));
  setText("hint", text(state == Unsaved::Limits    ? "Refine_LimitsWait"
                       : state == Unsaved::Numbers ? "Refine_NumbersWait"
                       : state == Unsaved::NoGain  ? "Refine_NoGain"
                                                   : "Refine_AtBest"));
}

// Lines are reused, so both branches set the visibility of "open" and "closed". A closed slot
// needs nothing but the condition that opens it.
void EquipRefineMediator::showSlot(Node& line, const EquipRefineSlot& slot) {
  const bool open = slot.isUnlocked();
  line.child("open").setVisible(open);
  line.child("closed").setVisible(!open);
  if (!open) {
    line.child<Label>("closed.text")
        .setText(text("Refine_OpensAt", Value::map({{"star", slot.getUnlockCondition()["star"]}})));
    return;
  }
  const double now = slot.getAttribute().num.value_or(0), limit = slot.getRefineLimit();
  Label& name = line.child<Label>("open.name");
  name.setText(HeroAttrTypeConfig::getAttName(world().strings(), slot.getAttr()));
  EquipRefineConfig::setAttrTypeColotStyle(name, slot.getAddEquipAttr());
  // A number of 30 with a limit of 40 gives 75 percent. A limit of 0 gives an empty bar instead of
  // a division by zero.
  line.child<Bar>("open.bar").setPercent(limit > 0 ? static_cast<float>(100 * now / limit) : 0);
  const bool raised = slot.getLimitAttribute().limit.has_value(), isRebornLocked = !slot.canRefine();
  const bool full = !isRebornLocked && !raised && slot.isFull();
  line.child<Label>("open.now").setText(slot.shown(now) + " / " + slot.shown(raised ? slot.getRaisedLimit() : limit));
  line.child<Label>("open.now").setStyle(Skin::text(isRebornLocked ? "number small bad right" : "number small right"));
  Label& then = line.child<Label>("open.then");
  const auto rolled = slot.getPreviewAttribute().num;
  const std::string change = slot.shownChange(now, rolled.value_or(now));
  // Takes the direction from the finished text, so that the color agrees with the sign that the
  // player reads.
  const bool falls = change.starts_with('-');
  then.setVisible(rolled.has_value() || raised || isRebornLocked || full);
  // The order of these four lines is their priority, as a later text replaces an earlier one: a
  // raised limit wins over a rolled number, that over the resting note, and that over the full
  // note.
  if (full) then.setText(text("Refine_FullShort"));
  if (isRebornLocked) then.setText(text("Refine_RestsShort"));
  if (rolled) then.setText(change);
  if (raised) then.setText(slot.shownChange(limit, slot.getRaisedLimit()));
  then.setStyle(Skin::text(isRebornLocked || falls ? "number small bad right" : "number small good right"));
  auto& keep = line.child<CheckBox>("open.keep");
  keep.setOn(_locked.contains(slot.getSlotId()));
  // The id is copied into the handler, because `slot` is a reference that belongs to this call.
  // erase() returns 0 for a slot that wasn't locked, and only then is it inserted, so each tap
  // toggles the lock. The refresh brings steps and forecast in line with it.
  onTap(keep, [this, id = slot.getSlotId()] {
    if (!_locked.erase(id)) _locked.insert(id);
    refreshView();
  });
}

// Compares the hero's strength now with the strength after a change. If no changed number waits,
// the change is the forecast of refineAtBest(); with Numbers it is the waiting previews. With
// Limits `then` stays empty, so the change carries no numbers.
void EquipRefineMediator::showStrength(Unsaved state) {
  EquipGrowth::Refined then;
  if (state == Unsaved::Nothing || state == Unsaved::NoGain)
    then = EquipGrowth(world()).refineAtBest(piece(), true, locked());
  if (state == Unsaved::Numbers)
    for (const auto& slot : piece().getRefineSlotList())
      if (slot->getPreviewAttribute().present()) then[slot->getSlotId()] = *slot->getPreviewAttribute().num;
  Value slots = Value::map();
  // Nests each number by slot id: 36 for the slot "a" becomes
  // equipRefineInfo.a.equipRefineAttr.num = 36.
  for (const auto& [id, number] : then) slots.set(id, Value::map({{"equipRefineAttr", Value::map({{"num", number}})}}));
  const Value change = onHero(Value::map({{"equipRefineInfo", slots}}));
  _strength->show(HeroNumbers::of(hero()).combat, HeroNumbers::with(hero(), change).combat);
  const bool isAtBest = state != Unsaved::Numbers && child("strength.then").visible();
  setText("strength.name", text(isAtBest ? "Refine_PowerAtBest" : "Hero_Power"));
}

void EquipRefineMediator::showStep(const std::string& button, const GrowthStep& step) {
  const Amounts& costs = step.costs;
  // Gray buttons can still be tapped and say what is missing.
  child(button).setGray(!step.possible(world().get<Bag>()));
  // The button has two places for prices. A step with one cost fills "price1" and hides "price2".
  for (std::size_t i = 0; i < 2; ++i) {
    const std::string price = button + ".price" + std::to_string(i + 1);
    child(price).setVisible(i < costs.size());
    if (i < costs.size()) CostWidget::show(client(), child(price), {.id = costs[i].id, .amount = costs[i].amount});
  }
}

// Works out the step again at the tap, since a gray button reacts too. A refusal ends in a tip,
// and costs that the bag can't cover end in checkCostEnough(); the request goes out only after
// both tests.
void EquipRefineMediator::refine(bool special) {
  const GrowthStep step = EquipGrowth(world()).refineStep(piece(), special, locked());
  if (step.refusal) {
    const auto& slots = piece().getRefineSlotList();
    const bool isRebornLocked =
        std::ranges::any_of(slots, [](const auto& slot) { return slot->isUnlocked() && !slot->canRefine(); });
    // A full slot that is locked doesn't count as the reason, because the roll would leave it
    // alone. A resting slot is named before a full one.
    const bool full = std::ranges::any_of(slots, [this](const auto& slot) {
      return slot->canRefine() && slot->isFull() && !_locked.contains(slot->getSlotId());
    });
    return showTip(text(isRebornLocked ? "Refine_Rests" : full ? "Refine_Full" : "Refine_NothingOpen"));
  }
  if (get<BagSystem>().checkCostEnough(step.costs, Shortage::Source))
    get<EquipSystem>().requestEquipRefine(heroId(), piece().getId(), special, locked());
}

}  // namespace qel
