/*
 * Presents a piece of equipment, its gains and its costs, and requests the next level or quality.
 * It runs the same course as HeroCostumeMediator, but with EquipOffer and texts of its own, so a
 * change to the flow of one may be needed in the other. Each draw and each tap works out the offer
 * anew from the current piece, and no offer is stored between them.
 */
#include "qel/gameplay/hero/view/HeroEquipMediator.h"

#include "engine/widgets/Label.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"

namespace qel {

using Kind = EquipOffer::Kind;

void HeroEquipMediator::setupPiece() {
  onTap("main.foot.btn_up", &HeroEquipMediator::onClickUp);
  onTap("main.foot.btn_all", &HeroEquipMediator::onClickAll);
  // Level and quality upgrades report success through separate events with the same payload, and
  // both end in onRisen().
  for (const auto& event : {EVT_EQUIP_UPLEVEL_SUCC, EVT_EQUIP_UPQUALITY_SUCC})
    mapEvent<EquipChanged>(event, [this](const EquipChanged&) { onRisen(); });
}

void HeroEquipMediator::showPage(const HeroEquip& piece) {
  const EquipOffer offer = EquipOffer::of(world(), piece);
  setText("main.head.type", HeroEquip::getTypeName(world(), piece.getId()));
  setText("main.head.level", text("Equip_Level", Value::map({{"level", piece.getLevel()}, {"most", offer.levelCap}})));
  showGains(offer);
  costs().show(offer.step.costs);
  // A finished piece has no next step, so costs and buttons go and the hint takes their place.
  costs().setVisible(offer.kind != Kind::Done);

  // When the player's level is too low, the costs stay visible as a preview while the buttons are
  // hidden.
  const bool waits = offer.step.refusal == protocol::develop::kConditionMissing;
  child("main.hint").setVisible(waits || offer.kind == Kind::Done);
  // If a piece both waits and is finished, the text about the level wins.
  setText("main.hint",
          waits ? text("Equip_PlayerLevel", Value::map({{"level", offer.playerLevel}})) : text("Equip_Finished"));
  child("main.foot").setVisible(offer.kind != Kind::Done && !waits);
  child("main.foot.btn_all").setVisible(offer.kind == Kind::Level);
  // Any kind other than Level gets the label for a new cut, which matches the quality request in
  // onClickUp(). For a finished piece the label doesn't matter, since the foot is hidden.
  setText("main.foot.btn_up", text(offer.kind == Kind::Level ? "Equip_Sew" : "Equip_NewCut"));
}

void HeroEquipMediator::showGains(const EquipOffer& offer) {
  for (std::size_t i = 0; i < offer.gains.size(); ++i) {
    Node& shown = line(child("main.gains"), "gain", i);
    const EquipOffer::Gain& gain = offer.gains[i];
    shown.child<Label>("name").setText(HeroAttrTypeConfig::getAttName(world().strings(), gain.attrType));
    shown.child<Label>("now").setText(HeroAttrTypeConfig::changePercentAttrNumStr(gain.attrType, gain.now));
    // Only a real increase gets a text; the plus is added here, by hand.
    const double more = gain.then - gain.now;
    shown.child<Label>("more").setText(more > 0 ? "+" + HeroAttrTypeConfig::changePercentAttrNumStr(gain.attrType, more)
                                                : "");
  }
}

void HeroEquipMediator::onClickUp() {
  const EquipOffer offer = EquipOffer::of(world(), piece());
  // checkCostEnough() runs only for a step that isn't refused, so the player gets at most one
  // reason.
  if (offer.step.refusal || !get<BagSystem>().checkCostEnough(offer.step.costs, Shortage::Source)) return;
  // The kind comes from the offer built for this tap, so the request fits the piece as it is now,
  // not as it was drawn.
  if (offer.kind == Kind::Level)
    get<EquipSystem>().requestUpEquipLevel(heroId(), piece().getId());
  else
    get<EquipSystem>().requestUpEquipQuality(heroId(), piece().getId());
}

void HeroEquipMediator::onClickAll() {
  const EquipOffer offer = EquipOffer::of(world(), piece());
  if (!get<BagSystem>().checkCostEnough(offer.step.costs, Shortage::Source)) return;
  get<EquipSystem>().requestOnceUpEquipLevel(heroId(), piece().getId());
}

}  // namespace qel
