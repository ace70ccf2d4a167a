/*
 * Offers points of an artifact side by side, each with the level and effect it would reach, and
 * raises the one the player picks. Tapping an offer stores its id in `_selected` and enables the
 * button, and onClickUp then checks the cost and sends the request. The popup closes from the
 * callback of that request, not at the tap.
 */
#include "qel/gameplay/artifact/view/UpArtifactPemiroaTipMediator.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/AttrIcon.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/utils/Audio.h"

namespace qel {

void UpArtifactPemiroaTipMediator::enterWithData(const OneArtifact& data) {
  _artifactId = data.artifactId;
  if (!get<ArtifactSystem>().getArtifactById(_artifactId)) return after(0, [this] { close(); });
  _costs = &bindWidget<GrowthCostsWidget>("main.costs");
  _costs->setPayButton(view().child<Button>("main.upbtn"));
  // Ids for which the artifact has no point are left out.
  for (const std::string& id : artifact().getRamondIds())
    if (const ArtifactPoint* point = artifact().getPointById(id)) addOffer(*point);
  onTap("main.upbtn", &UpArtifactPemiroaTipMediator::onClickUp);
  auto& choose = view().child<Button>("main.upbtn");
  // Nothing is chosen yet. select enables the button, and until then a refused tap leads to
  // onClickUp, which shows a tip.
  choose.setEnabled(false);
  keep(choose.refused().connect([this] { onClickUp(); }));
  // Works out the cost anew at each call, so the display follows the player's data after a
  // synchronization.
  const auto showCosts = [this] { _costs->show(ArtifactGrowth(world()).nextCost(artifact())); };
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [showCosts](const auto&) { showCosts(); });
  showCosts();
}

void UpArtifactPemiroaTipMediator::addOffer(const ArtifactPoint& point) {
  Node& offer = child("main.offers").add(child("offer").clone());
  offer.setVisible(true).setName(point.getId());
  // The offer describes the level after the rise: a point at level 4 shows level 5 and the effect
  // of level 5.
  const int level = point.getLevel() + 1;
  offer.child<Label>("title").setText(text(point.getName()));
  offer.child<Label>("level").setText(text("Hero_LevelNum", Value::map({{"level", level}})));
  const SkillPrototype& skill = world().get<PrototypeFactory>().getSkillPrototype(point.getSkill());
  // The icon follows the first attribute effect. Without one, the picture of the cloned template
  // stays.
  if (const auto raises = skill.getAttrEffectIds(level); !raises.empty()) {
    const auto effect = world().config().row<"SkillAttrEffect">(raises.front());
    offer.child<Sprite>("icon").setPicture(Pictures::icon(attrIcon(effect["AttrType"].at(0).view()), 46));
  }
  const auto effects = skill.getEffectDescs(level);
  offer.child<Label>("effect").setText(effects.empty() ? std::string() : effects.front());
  onTap(offer, [this, id = point.getId()] { select(id); });
  // Keeps a plain pointer for select; the node itself hangs under "main.offers".
  _offers[point.getId()] = &offer;
}

void UpArtifactPemiroaTipMediator::select(const std::string& pointId) {
  _selected = pointId;
  for (const auto& [id, offer] : _offers) offer->child("chosen").setVisible(id == pointId);
  view().child<Button>("main.upbtn").setEnabled(true);
}

void UpArtifactPemiroaTipMediator::onClickUp() {
  if (_selected.empty()) return showTip(text("Artifact_Pemeroa_Text15"));
  // The cost is worked out again here instead of being taken from the display, and a shortage
  // leaves the popup open.
  if (!get<BagSystem>().checkCostEnough(ArtifactGrowth(world()).nextCost(artifact()), Shortage::Source)) return;
  get<ArtifactSystem>().requestUpArtifactPoint(_artifactId, _selected, bind([this] { close(); }));
}

}  // namespace qel
