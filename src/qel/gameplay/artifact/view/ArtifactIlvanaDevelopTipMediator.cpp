/*
 * Runs a popup in which the player tries actions on one artifact and sees what each attempt
 * brought. Entry stores the artifact's id, binds the widgets and makes one button for each action,
 * after which refresh brings buttons, shape, sums and costs up to date. A tap passes the checks in
 * onClickAction before a request goes out, and the reply comes back to onActed, which compares the
 * sums with those from before and refreshes again. The artifact is looked up anew by its id at
 * each use, so the methods work on its present state.
 */
#include "qel/gameplay/artifact/view/ArtifactIlvanaDevelopTipMediator.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TextFloatWidget.h"
#include "qel/gameplay/artifact/view/ArtifactPicture.h"
#include "qel/gameplay/artifact/view/ArtifactShapeWidget.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/utils/Movements.h"

namespace qel {

// Leaves early for an unknown id, because artifact() dereferences the lookup without a check. The
// close is handed to after(0) and not called while the popup is still being entered.
void ArtifactIlvanaDevelopTipMediator::enterWithData(const OneArtifact& data) {
  _artifactId = data.artifactId;
  if (!get<ArtifactSystem>().getArtifactById(_artifactId)) return after(0, [this] { close(); });
  setText("main.head.title", get<ArtifactSystem>().getName(artifact()));
  // The portrait of the hero to whom the artifact belongs.
  Node& owner = child("main.head.owner");
  owner.add(makePortrait(artifact().getUIType() == ArtifactUIType::kMirenda ? "H017" : "H013", owner.size().width))
      .setPosition(owner.size().width / 2, owner.size().height / 2);
  // The lines of ArtifactShapeWidget are drawn over the artifact.
  showArtifactPicture(child("main.middle.shape.prop"), artifact(), {244, 176});
  _shape = &bindWidget<ArtifactShapeWidget>("main.middle.shape");
  _costs = &bindWidget<GrowthCostsWidget>("main.costs");
  _textFloats = &bindWidget<TextFloatWidget>("floats");
  onTap("main.btn_info", &ArtifactIlvanaDevelopTipMediator::showChances);
  // A synchronized player may own more or less than before, so the costs are shown again. Buttons,
  // shape and sums stay as they are until the next refresh.
  mapEvent(EVT_PLAYER_SYNCHRONIZED,
           [this](const auto&) { _costs->show(ArtifactGrowth(world()).nextCost(artifact())); });
  // The popup makes way here, as ArtifactListMediator opens the rarity popup on the same event.
  mapEvent<ArtifactPointRaised>(EVT_ARTIFACTILVANACHECKPOPRATE_SUCC, [this](const auto&) { close(); });
  _shape->refresh(artifact(), false);
  // The card of each point is also the button for an action.
  for (const std::string& id : artifact().getBehaviorArray()) {
    // The number comes from the buttons made so far: with none yet, the first action takes point1,
    // the next one point2. The layout needs a point for each id.
    const std::string part = "main.middle.shape.point" + std::to_string(_buttons.size() + 1) + ".shape_point";
    auto& button = view().child<Button>(part);
    button.child<Label>("title").setText(text(world().config().row<"ArtifactAction">(id)["Name"].view()));
    onTap(button, [this, id] { onClickAction(id); });
    // A refused tap takes the same way as an accepted one, so that onClickAction can tell the
    // player the reason.
    keep(button.refused().connect([this, id] { onClickAction(id); }));
    // Buttons keep the order of getBehaviorArray, since refresh pairs the two by index.
    _buttons.push_back(&button);
  }
  // Has to come after the loop, because refresh walks _buttons.
  refresh(false);
}

void ArtifactIlvanaDevelopTipMediator::refresh(bool hasAnim) {
  const ArtifactGrowth growth(world());
  for (std::size_t i = 0; i < _buttons.size(); ++i) {
    Button& button = *_buttons[i];
    button.setEnabled(growth.canRaisePoints(artifact(), artifact().getBehaviorArray()[i]));
    // The styles depend on the surface of the button, so they are set after setEnabled, which can
    // change how the button looks.
    for (const auto& [words, style] :
         {std::pair{"title", "left"}, {"part", "small quiet left"}, {"level", "number right"}})
      button.child<Label>(words).setStyle(Skin::text(style, button.surface()));
  }
  _shape->refresh(artifact(), hasAnim);
  const AttrNumbers sums = artifact().getAttrConfig();
  for (std::string_view type : {HeroAttributeType::kAttack, HeroAttributeType::kDefense, HeroAttributeType::kHp}) {
    const auto shown = HeroAttrTypeConfig::changeAttrForShow(world().strings(), type, sums[type]);
    const std::string line = "main.attributes." + std::string(type);
    setText(line + ".name", shown.name);
    setText(line + ".number", "+" + shown.number);
  }
  // Hides the parent, because the words before the costs have to go with them.
  child("main.costs").parent()->setVisible(!artifact().getAllPointLvMax());
  _costs->show(growth.nextCost(artifact()));
}

// Checks from the most general obstacle to the most particular: a stage that is due, the last
// stage, a refusal of this action, then the costs. The first that applies gives the tip and ends
// the call, so no request is sent.
void ArtifactIlvanaDevelopTipMediator::onClickAction(const std::string& actionId) {
  const Value& words = world().config().constant("Arti_Tobrine_Desc")[artifact().getShowType()];
  const ArtifactGrowth growth(world());
  if (artifact().canUp()) return showTip(text(words["stageUp"].view()));
  if (artifact().isMaxStage()) return showTip(text(words["max"].view()));
  const GrowthStep step = growth.actionStep(artifact(), actionId);
  if (step.refusal != 0) return showTip(text(words["grayBtn"].view()));
  const auto missing = world().get<Bag>().shortage(step.costs);
  // A shortage of gold gets no tip from here. checkCostEnough runs in either case and ends the
  // action when the costs are not covered.
  if (missing && missing->id != CurrencyIdKind::kGold) showTip(text(words["costNotEngouh"].view()));
  if (!get<BagSystem>().checkCostEnough(step.costs, Shortage::Source)) return;
  // The sums are copied into the callback before the request leaves, because onActed can't get the
  // old numbers from the artifact once it has changed.
  get<ArtifactSystem>().requestUpArtifactIlvana(
      _artifactId, actionId,
      bind([this, before = artifact().getAttrConfig()](const std::string& flag) { onActed(before, flag); }));
}

// Floats a text only for attributes that grew: with 120 before and 150 now, it shows +30, while an
// equal or lower number shows nothing.
void ArtifactIlvanaDevelopTipMediator::onActed(const AttrNumbers& before, const std::string& flag) {
  for (const auto& [type, number] : artifact().getAttrConfig())
    if (number > before[type])
      _textFloats->floatText(HeroAttrTypeConfig::getAttName(world().strings(), type) + " +" +
                             HeroAttrTypeConfig::changePercentAttrNumStr(type, number - before[type]));
  refresh(true);
  Movements::pop(child("main.middle.shape"));
  // Beside the costs, because in its usual place the number would hide a button.
  const Rect costs = child("main.costs").worldBounds();
  // The place is worked out in world coordinates, 140 to the right of the costs and level with
  // their middle, then converted for this view. Without a widget there is nothing to move.
  if (const CombatChangeWidget* change = get<DevelopSystem>().checkCombatChange(*this))
    placeAt(change->view(), view().fromWorld({costs.right() + 140, costs.center().y}));
  // A flag that has no entry for this type of artifact passes without a tip.
  const Value& result = world().config().constant("Ilvana_ResultMap")[artifact().getShowType()][flag];
  if (result.present()) showTip(text(result.view()));
}

/// Shows the chances of each action, with which the server draws.
void ArtifactIlvanaDevelopTipMediator::showChances() {
  Rules rules{.title = text("Artifact_Chances"), .ruleData = {}};
  for (const std::string& id : artifact().getBehaviorArray()) {
    std::string line = text(world().config().row<"ArtifactAction">(id)["Name"].view());
    // Outcomes that raise the same points, because others are full, stand in one line.
    std::vector<std::pair<std::string, double>> chances;
    // Sums the chances of outcomes with equal text. For example, 0.2 and 0.1 for the same point
    // and 0.7 for no point become two lines, 30 % and 70 %.
    for (const ArtifactOutcome& outcome : ArtifactGrowth(world()).outcomes(artifact(), id)) {
      std::string points;
      for (const auto& [point, levels] : outcome.points)
        points += (points.empty() ? "" : ", ") + text(artifact().getPointById(point)->getName());
      if (points.empty()) points = text("Artifact_ChanceNothing");
      // Outcomes are compared by their joined names, so the same points in another order would
      // make a line of their own. The number of levels is not part of the text.
      const auto same = std::ranges::find(chances, points, &std::pair<std::string, double>::first);
      if (same == chances.end())
        chances.emplace_back(std::move(points), outcome.chance);
      else
        same->second += outcome.chance;
    }
    // Each line is rounded to a whole percent by itself: 0.126 gives 13. The lines need not add up
    // to 100, as three chances of a third show 33 each.
    for (const auto& [points, chance] : chances)
      line += "\n" + numberText(floorFixed(chance * 100 + 0.5)) + " %: " + points;
    rules.ruleData.push_back(std::move(line));
  }
  popup(kArtifactRuleTipView, std::move(rules));
}

}  // namespace qel
