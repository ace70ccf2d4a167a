/*
 * Shows one piece of costume with its next upgrade and sends the request for it. CostumeOffer
 * holds the rules: showPage() lays out the page by the offer's kind and refusal, and the click
 * handlers build a new offer before they send anything. The base class supplies the piece, the
 * hero's id and the costs widget. Nothing changes on a tap itself; the success events lead to
 * onRisen().
 */
#include "qel/gameplay/hero/view/HeroCostumeMediator.h"

#include "engine/widgets/Label.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/hero/view/GrowthCostsWidget.h"

namespace qel {

using Kind = CostumeOffer::Kind;

void HeroCostumeMediator::setupPiece() {
  onTap("main.foot.btn_up", &HeroCostumeMediator::onClickUp);
  onTap("main.foot.btn_all", &HeroCostumeMediator::onClickAll);
  for (const auto& event : {EVT_EQUIP_UPLEVEL_SUCC, EVT_EQUIP_UPQUALITY_SUCC})
    mapEvent<EquipChanged>(event, [this](const EquipChanged&) { onRisen(); });
}

void HeroCostumeMediator::showPage(const HeroEquip& piece) {
  const CostumeOffer offer = CostumeOffer::of(world(), piece);
  setText("main.head.type", HeroEquip::getTypeName(world(), piece.getId()));
  setText("main.head.level",
          text("Costume_Level", Value::map({{"level", piece.getLevel()}, {"most", offer.levelCap}})));
  showGains(offer);
  costs().show(offer.step.costs);
  costs().setVisible(offer.kind != Kind::Done);

  // Only this refusal replaces the buttons with a hint about the player's level. Other refusals
  // leave them visible, and onClickUp() has to check.
  const bool waits = offer.step.refusal == protocol::develop::kConditionMissing;
  child("main.hint").setVisible(waits || offer.kind == Kind::Done);
  // The second text is also set when neither case applies, but then the hint is hidden.
  setText("main.hint",
          waits ? text("Costume_PlayerLevel", Value::map({{"level", offer.playerLevel}})) : text("Costume_Finished"));
  child("main.foot").setVisible(offer.kind != Kind::Done && !waits);
  // Raising everything at once exists only for levels, so onClickAll() needs no choice by kind.
  child("main.foot.btn_all").setVisible(offer.kind == Kind::Level);
  setText("main.foot.btn_up", text(offer.kind == Kind::Level ? "Costume_Sew" : "Costume_NewCut"));
}

void HeroCostumeMediator::showGains(const CostumeOffer& offer) {
  for (std::size_t i = 0; i < offer.gains.size(); ++i) {
    Node& shown = line(child("main.gains"), "gain", i);
    const CostumeOffer::Gain& gain = offer.gains[i];
    shown.child<Label>("name").setText(HeroAttrTypeConfig::getAttName(world().strings(), gain.attrType));
    shown.child<Label>("now").setText(HeroAttrTypeConfig::changePercentAttrNumStr(gain.attrType, gain.now));
    // The gain is the difference, formatted like the value itself: 0.12 growing to 0.15 shows the
    // text for 0.03 after a plus. Without growth the text is cleared, as the line may hold an
    // older one.
    const double more = gain.then - gain.now;
    shown.child<Label>("more").setText(more > 0 ? "+" + HeroAttrTypeConfig::changePercentAttrNumStr(gain.attrType, more)
                                                : "");
  }
}

void HeroCostumeMediator::onClickUp() {
  // Built again at the tap, because the player's state may have changed since the page was drawn.
  const CostumeOffer offer = CostumeOffer::of(world(), piece());
  // The refusal is tested first, so a step that can't be taken doesn't also complain about missing
  // items.
  if (offer.step.refusal || !get<BagSystem>().checkCostEnough(offer.step.costs, Shortage::Source)) return;
  if (offer.kind == Kind::Level)
    get<EquipSystem>().requestUpEquipLevel(heroId(), piece().getId());
  else
    get<EquipSystem>().requestUpEquipQuality(heroId(), piece().getId());
}

void HeroCostumeMediator::onClickAll() {
  const CostumeOffer offer = CostumeOffer::of(world(), piece());
  // Covers the costs of the offered step alone. The request names no number of levels.
  if (!get<BagSystem>().checkCostEnough(offer.step.costs, Shortage::Source)) return;
  get<EquipSystem>().requestOnceUpEquipLevel(heroId(), piece().getId());
}

}  // namespace qel
