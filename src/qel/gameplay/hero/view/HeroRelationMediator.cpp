/*
 * Shows the bonds between a hero and a piece of equipment, and takes the next step in them. Both
 * showPage and onClickUp work out a RelationOffer from the current data, so the button's text and
 * its effect follow the same rules. A successful step comes back as an event, and onRisen then
 * redraws the popup.
 */
#include "qel/gameplay/hero/view/HeroRelationMediator.h"

#include "engine/widgets/Label.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/hero/controller/RelationOffer.h"

namespace qel {

using Kind = RelationOffer::Kind;

void HeroRelationMediator::setupPiece() {
  onTap("main.btn_up", &HeroRelationMediator::onClickUp);
  for (const auto& event : {EVT_EQUIP_UPSTAR_SUCC, EVT_EQUIP_UPEVOLVE_SUCC})
    mapEvent<EquipChanged>(event, [this](const EquipChanged&) { onRisen(); });
}

void HeroRelationMediator::showPage(const HeroEquip& piece) {
  const RelationOffer offer = RelationOffer::of(world(), piece);
  // The larger number is taken so that this count never falls below the stars the piece already
  // has: 3 stars against an offer of 2 gives 3.
  showStars(child("main.head.stars"), piece.getStar(), std::max(piece.getStar(), offer.stars), 24);
  for (std::size_t i = 0; i < offer.bonds.size(); ++i) {
    Node& bond = line(child("main.bonds"), "bond", i);
    bond.child("tick").setVisible(offer.bonds[i].reached);
    bond.child("lock").setVisible(!offer.bonds[i].reached);
    bond.child<Label>("effect").setText(offer.bonds[i].effect);
  }
  // A missing condition doesn't disable the button but changes its purpose: it then leads to the
  // equipment popup, and so has another text.
  const bool waits = offer.step.refusal == protocol::develop::kConditionMissing;
  const bool done = offer.kind == Kind::Done;
  costs().show(offer.step.costs);
  costs().setVisible(!done);
  child("main.btn_up").setVisible(!done);
  setText("main.btn_up", text(waits ? "Equip_Sew" : offer.kind == Kind::Star ? "Bond_Star" : "Bond_Deepen"));
  const Value words = Value::map({{"level", offer.level}, {"star", offer.stars}});
  // The order of the tests matters: a finished bond wins over a missing condition, and that over
  // the kind of step.
  setText("main.hint", text(done                       ? "Bond_Finished"
                            : waits                    ? "Bond_PieceLevel"
                            : offer.kind == Kind::Star ? "Bond_Stars"
                                                       : "Bond_Another",
                            words));
}

void HeroRelationMediator::onClickUp() {
  // Worked out anew at the tap, as the piece may have changed since the page was drawn.
  const RelationOffer offer = RelationOffer::of(world(), piece());
  if (offer.step.refusal == protocol::develop::kConditionMissing)
    return popup(kHeroEquipView, {heroId(), piece().getIndex()});  // and back, with a better piece
  // Any other refusal ends the tap without a request, and so does a failed cost check.
  if (offer.step.refusal || !get<BagSystem>().checkCostEnough(offer.step.costs, Shortage::Source)) return;
  if (offer.kind == Kind::Star)
    get<EquipSystem>().requestUpEquipStar(heroId(), piece().getId());
  else
    get<EquipSystem>().requestFadteEquipStar(heroId(), piece().getId());
}

}  // namespace qel
