/*
 * Runs the screen on which an unlocked artifact grows. refreshView() loads the layout when the
 * artifact or its stage has changed, then redraws points, progress and details from the model.
 * `_selected` ties these together: a tap on a point sets it, next() derives from it and the
 * artifact what the button does, and both showDetail() and onClickUp() follow next(). Raising a
 * point goes out as a request; onRisen() handles the event that reports the rise, and may select
 * another point.
 */
#include "qel/gameplay/artifact/view/ArtifactDevelopMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Hold.h"
#include "engine/Layout.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/base/StatisticSystem.h"
#include "qel/gameplay/artifact/model/ArtifactCondition.h"
#include "qel/gameplay/artifact/view/ArtifactAttrShowWidget.h"
#include "qel/gameplay/artifact/view/ArtifactPicture.h"
#include "qel/gameplay/artifact/view/ArtifactViews.h"
#include "qel/gameplay/common/CombatChangeWidget.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/GrowthCostsWidget.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

void ArtifactDevelopMediator::setupView() {
  _sums = &bindWidget<ArtifactAttrShowWidget>("detail.sums");
  _costs = &bindWidget<GrowthCostsWidget>("detail.costs");
  _costs->setPayButton(view().child<Button>("detail.btn_up"), true);
  get<EventPointsSystem>().showCompanionEgg(*this, child("table.egg"));
  onTap("detail.btn_up", &ArtifactDevelopMediator::onClickUp);
  // Remembers what was selected when the finger came down. pointWhileHeld() compares it with the
  // present selection, so that a hold doesn't run on into a point that was selected later.
  keep(child("detail.btn_up").touched().connect([this](Node&, const Touch& touch) {
    if (touch.phase == Touch::Phase::Began) _atTouch = {artifact().getId(), _selected};
  }));
  // While the button is held, the point rises again and again, for as long as the player can pay.
  keep(onHold(
      child("detail.btn_up"),
      [this] {
        // Asked anew at each repeat, since the last rise may have filled the point or used up what
        // it costs. For an empty id, pointStep() answers kBadRequest.
        const std::string point = pointWhileHeld();
        if (!ArtifactGrowth(world()).pointStep(artifact(), point).possible(world().get<Bag>())) return;
        sendStatistic("_click");
        get<ArtifactSystem>().requestUpArtifactPoint(artifact().getId(), point);
      },
      0.4f, 0.25f));
  onTap("research.btn_gift", &ArtifactDevelopMediator::onClickReward);
  onTap("tools.btn_soul", [this] {
    sendStatistic("_soul_click");
    popup(kArtifactSoulView, {artifact().getId()});
  });
  onTap("tools.btn_sums", [this] { popup(kArtifactAttrEffectView, {artifact().getId()}); });
  onTap("tools.btn_log", [this] { popup(kArtifactLogTipView, {artifact().getId()}); });
  onTap("tools.btn_reset", [this] {
    if (!artifact().canRset()) return showTip(text("Artifact_NothingToReset"));
    popup(kArtifactRsetView, {artifact().getId()});
  });
  redPoint("tools.btn_soul", [this] { return artifact().hasActiveSoul(); });
  redPoint("tools.btn_log", [this] { return get<ArtifactSystem>().hasRedPointByArtifactLog(artifact()); });
  // Covers the same two sources as onClickReward(): rewards of the present stage, and those left
  // from earlier ones.
  redPoint("research.btn_gift",
           [this] { return artifact().hasStageRewardToGet() || !artifact().getOneGetRewards().empty(); });
  setClickEnv("artifact.up_btn", "detail.btn_up");
  mapEvent<ArtifactPointRaised>(EVT_ARTIFACTPOINT_LEVELUP, [this](const auto& raised) { onRisen(raised); });
  mapEvent<ArtifactRewards>(EVT_GETARTIFACT_REWARD,
                            [this](const auto& got) { popup(kGetRewardView, {.rewards = got.rewards}); });
  mapEvent<ArtifactRewards>(EVT_ARTIFACT_RSET, [this](const auto& back) { popup(kArtifactRsetResultView, back); });
}

void ArtifactDevelopMediator::sendStatistic(const char* control) {
  // A kind without a row in ArtifactUI sends nothing.
  if (const ArtifactUI* kind = ArtifactUI::find(artifact().getUIType()))
    get<StatisticSystem>().send("artifact_" + std::string(kind->name) + control, "clickpoint");
}

std::string ArtifactDevelopMediator::stageName() const {
  return text("Artifact_Coat_" + std::to_string(std::max(artifact().getStage(), 1)));
}

void ArtifactDevelopMediator::refreshView() {
  const Artifact& shown = artifact();
  // For a locked artifact the screen and `_shown` stay as they were.
  if (!shown.isUnLock()) return;
  // The layout is rebuilt only for another artifact or stage. Otherwise the nodes and the
  // selection stay, so a refresh after a rise doesn't undo what the player selected. showLayout()
  // has to run before showPoints(), which expects a node in `_points` for each point.
  const bool another = _shown != shown.getId() || _shownStage != shown.getStage();
  if (another) {
    showLayout();
    // Only growth by points starts with a point selected. The other kinds start with none, so
    // showDetail() shows the sums.
    _selected = shown.growsBy() == ArtifactGrowsBy::Points ? get<ArtifactSystem>().getCanLevelupPointId(shown) : "";
  }
  _shown = shown.getId();
  _shownStage = shown.getStage();
  child("tools.btn_soul").setVisible(!shown.getSoulSlotArray().empty());
  showPoints();
  showResearch();
  showDetail();
  refreshRedPoints();
}

/// Loads the layout of the artifact's kind, and shows the artifact and its points in it.
void ArtifactDevelopMediator::showLayout() {
  child("table.egg").setVisible(EventPointsSystem::holdsCompanionEgg(artifact().getId()));
  Node& slot = child("table.prop");
  slot.removeChildren();
  // The map points at nodes below `slot`, which have just been removed, so it has to be emptied
  // with them.
  _points.clear();
  const ArtifactUI* kind = ArtifactUI::find(artifact().getUIType());
  Node& table = slot.add(loadLayout(kind->csb, Surface::Lit));
  table.setPosition({slot.size().width / 2, slot.size().height / 2});
  Node& picture = table.child("picture");
  showArtifactPicture(picture, artifact(), picture.size());
  // The layout marks each place with a node named after the position: position 3 is at "p3".
  const auto place = [&](const ArtifactPoint& point) {
    return table.child("p" + std::to_string(point.getPosition())).position();
  };
  // Joins each point to the one that has to be raised before it. A point without one gets no line.
  for (const auto& point : artifact().getPointArray())
    if (const ArtifactPoint* before = artifact().getPointById(point->getPrePoint()))
      addLine(table, place(*before), place(*point));
  for (const auto& point : artifact().getPointArray()) {
    Node& stand = table.child("p" + std::to_string(point->getPosition())).setZ(1);
    Node& spot = stand.add(child("spot").clone());
    spot.setVisible(true).setName(point->getId());
    _points[point->getId()] = &spot;
    setClickEnv("artifact." + point->getId(), spot);
    // A second tap on the selected point clears the selection, which brings back the sums. The id
    // is copied into the callback, as that runs long after this loop.
    onTap(spot, [this, id = point->getId()] { select(_selected == id ? std::string() : id); });
  }
}

// The line is a cutout 3 high, as long as the way and placed at its middle: from (0, 0) to (30,
// 40) it is 50 long and lies at (15, 20).
void ArtifactDevelopMediator::addLine(Node& table, Vec2 from, Vec2 to) {
  auto& line = table.make<Cutout>("threadRed");
  const Vec2 way = to - from;
  line.setSize({way.length(), 3});
  line.setPosition({(from.x + to.x) / 2, (from.y + to.y) / 2});
  line.setRotation(-Vec2::angle({1, 0}, way));
}

void ArtifactDevelopMediator::select(const std::string& pointId) {
  _selected = pointId;
  get<Audio>().play("Se_Click_Common_2");
  showPoints();
  showDetail();
}

void ArtifactDevelopMediator::showPoints() {
  // Left empty when the red point check says no, so that no point is marked as news.
  const std::string bestPoint = get<ArtifactSystem>().checkLevelUpRedPointById(artifact().getId())
                                    ? get<ArtifactSystem>().getCanLevelupPointId(artifact())
                                    : std::string();
  for (const auto& point : artifact().getPointArray()) {
    Node& spot = *_points.at(point->getId());
    const bool done = point->isMax();
    // A point with a level stays open even while it is locked. With growth by choice,
    // getLockState() gives kLock for a raised point that isn't among those offered now.
    const bool open = point->getLockState() != ArtifactPointLockState::kLock || point->getLevel() > 0;
    spot.child<Cutout>("picture").setCutout(done ? "spotShiny" : open ? "spotOpen" : "spotDull");
    spot.child("lock").setVisible(!open);
    spot.child("level").setVisible(open && !done);
    spot.child<Label>("level").setText(std::to_string(point->getLevel()));
    spot.child("news").setVisible(point->getId() == bestPoint && artifact().growsBy() == ArtifactGrowsBy::Points);
    spot.setScale(point->getId() == _selected ? 1.35f : 1.0f);
    // Above the lines between the points.
    spot.parent()->setZ(point->getId() == _selected ? 2 : 1);
  }
}

void ArtifactDevelopMediator::showResearch() {
  const int progress = artifact().getProgress();
  setText("research.coat", text("Artifact_Coat" + std::to_string(artifact().getStage())));
  view().child<Bar>("research.progress").setPercent(static_cast<float>(progress));
  setText("research.percent", std::to_string(progress) + "%");
}

// The order matters. canUp() comes first because an artifact whose points are all full may be
// ready for its next stage, and the test after it would answer Nothing. Choices and actions need
// no selected point, as they are made in a popup; growth by points does.
ArtifactDevelopMediator::Next ArtifactDevelopMediator::next() const {
  const Artifact& shown = artifact();
  if (shown.canUp()) return Next::Stage;
  if (shown.getAllPointLvMax()) return Next::Nothing;
  if (shown.growsBy() == ArtifactGrowsBy::Choices) return Next::Choice;
  if (shown.growsBy() == ArtifactGrowsBy::Actions) return Next::Action;
  return _selected.empty() ? Next::Nothing : Next::Point;
}

// Shows either the selected point or the sums, then the costs, the reason to wait, and the button.
// Costs, caption and visibility all follow one answer of next(), so that they agree with each
// other.
void ArtifactDevelopMediator::showDetail() {
  const Artifact& shown = artifact();
  const ArtifactPoint* point = shown.getPointById(_selected);
  const Next now = next();
  setText("detail.name", get<ArtifactSystem>().getName(shown));
  child("detail.point").setVisible(point != nullptr);
  child("detail.air").setVisible(point != nullptr);
  child("detail.sums").setVisible(point == nullptr);
  if (point)
    showPointDetail(*point);
  else
    _sums->refreshView(shown);

  const ArtifactGrowth growth(world());
  // Only a point can be refused here. Choices and actions show just the price of the next one,
  // because the popup settles which it will be. For Stage and Nothing the step is empty: no costs
  // and no refusal.
  const GrowthStep step = now == Next::Point                           ? growth.pointStep(shown, _selected)
                          : now == Next::Choice || now == Next::Action ? GrowthStep{growth.nextCost(shown)}
                                                                       : GrowthStep{};
  child("detail.costs").setVisible(!step.costs.empty() && step.refusal == 0);
  if (step.refusal == 0) _costs->show(step.costs, now == Next::Point);
  std::string why;
  if (step.refusal != 0) {
    // A refused point that isn't full and has another before it is waiting for that one, so the
    // text names it and the level it needs.
    const ArtifactPoint* before = point ? shown.getPointById(point->getPrePoint()) : nullptr;
    why = point && !point->isMax() && before
              ? text("Artifact_PointFirst",
                     Value::map({{"name", text(before->getName())}, {"level", point->getPrePointNeedLevel()}}))
              : text("Artifact_PointDone");
  } else if (now == Next::Nothing && shown.getAllPointLvMax()) {
    why = text("Artifact_AllDone");
    // The last stage has no next one to wait for. With several conditions unmet, the last in the
    // list is shown, as each overwrites the text before it.
    if (!shown.isMaxStage())
      for (const ArtifactCondition& condition : artifactConditions(world(), shown))
        if (!condition.met) why = text("Artifact_CoatWaits", Value::map({{"condition", condition.text}}));
  } else if (now == Next::Stage) {
    why = text("Artifact_CoatReady");
  } else if (now == Next::Choice) {
    why = text("Artifact_HoldToChoose");
  }
  child("detail.why").setVisible(!why.empty());
  setText("detail.why", why);
  // Indexed by the value of Next, so the entries have to keep the order of that enum. Nothing
  // needs an entry too, since the caption is set even while the button is hidden.
  constexpr const char* kCaptions[] = {"Artifact_Polish", "Artifact_Choose", "Artifact_Rehearse", "Artifact_NextCoat",
                                       "Artifact_Polish"};
  child("detail.btn_up").setVisible(now != Next::Nothing && step.refusal == 0);
  setText("detail.btn_up", text(kCaptions[static_cast<int>(now)]));
}

void ArtifactDevelopMediator::showPointDetail(const ArtifactPoint& point) {
  setText("detail.point.head.name", text(point.getName()));
  setText("detail.point.head.plaque.level", std::to_string(point.getLevel()));
  setText("detail.point.head.plaque.most", "/" + std::to_string(point.getMaxLevel()));
  const std::string skill = point.getSkill();
  const auto effects = world().get<PrototypeFactory>().getSkillPrototype(skill).getAttrEffectIds(0);
  // Reads only the first attribute of the skill's first effect, for whatever level is asked, so
  // the present, next and highest numbers are worked out alike. The skill has to have at least one
  // attribute effect.
  const auto number = [&](int level) {
    const auto given = AttrEffectFormula::getAttrMapByEffectId(world().config(), effects.at(0), level);
    const auto& first = given->attrList.at(0);
    return HeroAttrTypeConfig::changeAttrForShow(world().strings(), first.attrType, first.attrNum);
  };
  const std::string target = world().config().row<"SkillAttrEffect">(effects.at(0))["Target"].text();
  setText("detail.point.now.whom", text(world().config().constant("Arti_Range_Text")[target].view()));
  // The name is read at level 1, as the point itself may still be at 0.
  setText("detail.point.now.row.name", number(1).name);
  setText("detail.point.now.row.from", "+" + number(point.getLevel()).number);
  child("detail.point.now.row.arrow").setVisible(!point.isMax());
  child("detail.point.now.row.to").setVisible(!point.isMax());
  setText("detail.point.now.row.to", "+" + number(point.getLevel() + 1).number);
  child("detail.point.most").setVisible(!point.isMax());
  setText("detail.point.most.at", text("Artifact_AtLevel", Value::map({{"level", point.getMaxLevel()}})));
  setText("detail.point.most.number", "+" + number(point.getMaxLevel()).number);
}

/// The point that rises while the button is held: the selected one, unless another point or artifact was selected when
/// the player touched the button. For growth by choice it is the first point that is offered, since all have to rise in
/// the end.
std::string ArtifactDevelopMediator::pointWhileHeld() const {
  const auto& [artifactId, pointId] = _atTouch;
  // The hold belongs to the artifact on which it began, and ends when another is shown.
  if (artifactId != artifact().getId()) return "";
  const std::vector<std::string>& offered = artifact().getRamondIds();
  if (next() == Next::Choice && !offered.empty()) return offered.front();
  // Say point A was selected at the touch and is full now, and onRisen() has selected B.
  // `_selected` and `pointId` differ then, and the empty id keeps B from rising until the button
  // is touched again.
  return next() == Next::Point && _selected == pointId ? _selected : "";
}

void ArtifactDevelopMediator::onClickUp() {
  const std::string id = artifact().getId();
  sendStatistic("_click");
  switch (next()) {
    case Next::Point:
      // showDetail() hides the button for a refused step, so only the costs are checked here.
      if (get<BagSystem>().checkCostEnough(ArtifactGrowth(world()).pointStep(artifact(), _selected).costs,
                                           Shortage::Source))
        get<ArtifactSystem>().requestUpArtifactPoint(id, _selected);
      return;
    case Next::Choice:
      return popup(kUpArtifactPemiroaTipView, {id});
    case Next::Action:
      return popup(kArtifactIlvanaDevelopTipView, {id});
    case Next::Stage:
      // The movement and the tip wait in the callback given to the request, instead of playing at
      // the tap.
      return get<ArtifactSystem>().requestUpArtifact(
          id, bind([this] {
            Movements::dropIn(child("table.prop"));
            showCombat();
            showTip(text("Artifact_NewCoat", Value::map({{"name", get<ArtifactSystem>().getName(artifact())}})));
          }));
    case Next::Nothing:
      return;
  }
}

/// Rewards of earlier stages come first, all together.
void ArtifactDevelopMediator::onClickReward() {
  sendStatistic("_box_click");
  const Artifact& shown = artifact();
  if (!shown.getOneGetRewards().empty()) return popup(kArtifactRewardListTipView, {shown.getId()});
  // Rewards of this stage that are ready are fetched in one request. If there are none, the first
  // that can't be had yet is shown in a box, with the progress it takes. The tip is left for when
  // there is no such reward either.
  const auto rewards = shown.getRewardListByStage();
  std::vector<std::string> ready;
  for (const ArtifactReward& reward : rewards)
    if (reward.state == ArtifactRewardState::kCanGet) ready.push_back(reward.id);
  if (!ready.empty()) return get<ArtifactSystem>().requestArtiRewards(shown.getId(), ready);
  for (const ArtifactReward& reward : rewards)
    if (reward.state == ArtifactRewardState::kNotGet)
      return popup(kRewardBoxView,
                   {.desc = text("Artifact_RewardAt", Value::map({{"num", reward.rate}, {"stage", stageName()}})),
                    .rewards = RewardSystem(world()).getContent(reward.id)});
  showTip(text("Artifact_NoMoreGifts"));
}

/// Shows the change of the team's combat above the costs, where it covers nothing.
void ArtifactDevelopMediator::showCombat() {
  // Without a change to show, nothing is placed. The centre of "detail.air" is in world
  // coordinates and has to be converted to those of this view.
  if (const CombatChangeWidget* change = get<DevelopSystem>().checkCombatChange(*this))
    placeAt(change->view(), view().fromWorld(child("detail.air").worldBounds().center()));
}

void ArtifactDevelopMediator::onRisen(const ArtifactPointRaised& raised) {
  const auto spot = _points.find(raised.pointId);
  // The event names its artifact, and the player may be looking at another one by now. Both tests
  // have to pass before `spot` is used.
  if (raised.artifactId != artifact().getId() || spot == _points.end()) return;
  get<Audio>().play("Se_Click_Jihuo_Shenqi");
  Movements::pop(spot->second->child("picture"));
  showCombat();
  // The rarity popup needs a hero in the event and all points full. Returning here leaves the
  // selection as it is.
  if (!raised.heroId.empty() && artifact().getAllPointLvMax()) return popup(kArtifactRarityView, raised);
  const ArtifactPoint* point = artifact().getPointById(_selected);
  // A point that can still rise stays selected, so a hold goes on with it.
  if (!point || !point->isMax()) return;
  // The same button raises another point now. Taps that follow quickly were meant for the last one, and don't count.
  client().stage().protect(child("detail.btn_up"));
  // Once all points are full, the empty id brings back the sums instead of a point.
  select(artifact().getAllPointLvMax() ? std::string() : get<ArtifactSystem>().getCanLevelupPointId(artifact()));
}

}  // namespace qel
