/*
 * Shows a hard point with its two enemy sides, the player's team for each, the rewards and the
 * start button. `enterWithData` finds the point, connects the taps and adds the figures once;
 * `refresh` then fills in what can change, and runs again whenever the player's data is
 * synchronized. `_first`, the team that fights first, drives the cards, the figures and the beam,
 * and is handed to the next view at the start.
 */
#include "qel/gameplay/stage/view/HardPointDetailMediator.h"

#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Note.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"
#include "legs/GameConfigs.h"
#include "protocol/stage.h"
#include "qel/base/Events.h"
#include "qel/base/TapSound.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/rank/api.h"
#include "qel/gameplay/stage/controller/PointSummary.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/stage/view/RestraintStageWidget.h"

namespace qel {

namespace {

using namespace protocol::stage;

// The scale of the figures, and a factor for the figure inside the house, which is drawn smaller.
constexpr float kFigureScale = 1.3f, kInside = 0.62f;
// Seconds that the beam takes to turn.
constexpr float kSwing = 0.32f;
/// Where the two figures stand, outside and in the doorway: first the sun side, then the moon side.
constexpr Vec2 kOutside[] = {{120, 14}, {352, 14}}, kDoorway[] = {{146, 50}, {328, 50}};

/// The angle of the house's beam, in degrees. The beam sinks on the side of the team that fights first.
float beamTurn(int first) { return first == 1 ? 3.0f : -3.0f; }

kHardPointRewardStatus statusOf(const HardStagePoint& point, HardReward kind) {
  return kind == kFirstReward ? point.getFirstRewardStatus() : point.getStarRewardStatus();
}

}  // namespace

void HardPointDetailMediator::enterWithData(const OpenHardPoint& data) {
  // The cast gives null for an unknown id and also for a point of another kind.
  _point = dynamic_cast<HardStagePoint*>(get<StageSystem>().getPointById(data.pointId));
  // Closing is left to `after`, so that it doesn't happen in the middle of entering. Nothing below
  // may run without a point.
  if (!_point) return after(0, [this] { dismiss(); });
  // Anything but 2, such as an unset 0, becomes 1. So `_first` is 1 or 2, as the side indexes
  // need.
  _first = _point->getStartBattleIndex() == 2 ? 2 : 1;
  setText("title.subtitle", _point->getName());
  for (const auto& [node, sound] : {std::pair{"btn_rule", "Se_Click_Common_3"},
                                    {"btn_start", "Se_Click_Battle"},
                                    {"firstreward.lock", "Se_Ty_Error"},
                                    {"starreward.lock", "Se_Ty_Error"}})
    Note<TapSound>::on(child(node)).value = {sound};
  onTap("btn_back", [this] { onBack(); });
  onTap("btn_rule", [this] { popup(kHardStageRuleView, {text("Stage_Hard_Rules_Title"), "Stage_Hard_Rules"}); });
  child("btn_rank").setVisible(!world().get<GameConfigs>().has("closeStageRank"));
  onTap("btn_rank", &HardPointDetailMediator::onClickRank);
  onTap("btn_start", [this] {
    // Checked at each tap, because the player's means can change while the view is open.
    if (!mayFight(client()) || !get<StageSystem>().canPay(*_point)) return;
    push(kHardStageEmbattleView, {_point->getId(), _first});
  });
  // The taps belong to the panels themselves, which stay, while `showSide` replaces their
  // contents.
  for (const int team : {1, 2}) onTap("panel" + std::to_string(team), [this, team] { choose(team); });
  child("house.beam").setRotation(beamTurn(_first));
  // Must come before `refresh`, which places the figures through the pointers set here.
  addFigures();
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HardPointDetailMediator::refresh);
  refresh();
  if (data.showRankView) onClickRank();
}

Value HardPointDetailMediator::linkParameters() const {
  // Entering may have failed to find a point, hence the check.
  return _point ? writeFields(OpenHardPoint{_point->getId()}) : Value::map();
}

void HardPointDetailMediator::addFigures() {
  Node& house = child("house");
  for (const int side : {0, 1}) {
    // Sides count from 1 in the model but from 0 in `_figures`.
    const std::string model = _point->getSide(side + 1)["PointHead"].text();
    // The house owns the figure; `_figures` only points to it, so the house's children mustn't be
    // cleared while the view is in use.
    _figures[side] = &house.add(std::make_unique<Figure>(model, kFigureScale), 5);
    _figures[side]->setTouchable(false);
    // The figure of the moon side is mirrored, so that both figures look at each other.
    if (side == 1) _figures[side]->setScale(Vec2{-1, 1});
  }
}

void HardPointDetailMediator::choose(int team) {
  // A tap on the team that already fights first does nothing, so the beam and the figure don't
  // move again.
  if (team == _first) return;
  // Has to change before `refresh`, which reads it to light the card and place the figures.
  _first = team;
  refresh();
  // On entering the angle is set at once; here the beam swings to it, for example from 3 to -3
  // degrees when team 2 is chosen.
  child("house.beam").run(rotateTo(kSwing, beamTurn(team)).eased(Ease::outBack));
  _figures[team - 1]->play("win");
}

/// Puts the enemy of the team that fights first outside the house, and the other enemy into the doorway.
void HardPointDetailMediator::placeFigures() {
  for (const int side : {0, 1}) {
    // With `_first` 2, side 1 is the one outside, at full size and in front of the other.
    const bool out = side + 1 == _first;
    Figure& figure = *_figures[side];
    const float size = out ? 1 : kInside;
    figure.setPosition(out ? kOutside[side] : kDoorway[side]).setOpacity(out ? 255 : 150).setZ(out ? 6 : 5);
    // This replaces the scale set in `addFigures`, so the mirroring must be put in again: the moon
    // side in the doorway gets -0.62 by 0.62.
    figure.setScale(Vec2{side == 1 ? -size : size, size});
    child("house.glow" + std::to_string(side + 1)).setVisible(out);
  }
}

/// Fills the card of a team. The card of the team that fights first is lit.
void HardPointDetailMediator::showSide(int team) {
  const bool first = team == _first;
  auto& card = view().child<Panel>("panel" + std::to_string(team));
  card.setLook(first ? "lit" : "night");
  // Without this, each refresh would lay another layout over the last one.
  card.removeChildren();
  Note<TapSound>::on(card).value = {"Se_Click_Tab_6"};
  Node& side = card.add(loadLayout("asset/ui/HardSideWidget.csb", card.surface()));
  const Value config = _point->getSide(team);
  side.child<Sprite>("sky").setPicture(Pictures::icon(team == 1 ? "weatherSun" : "weatherMoon", 50));
  side.child<Label>("name").setText(_point->getTeamNameByIndex(team));
  side.child<Label>("order").setText(text(first ? "Stage_Hard_First" : "Stage_Hard_Second"));
  side.child<Label>("storm").setText(
      text(world().config().row<"StageHardRule">(config["BuffSkill"].view())["Desc"].view()));

  // The widget only fills its layout and isn't kept, because the card is made anew with every change.
  if (const Value& counter = config["CounterHero"]; !counter.empty())
    RestraintStageWidget(client(),
                         side.child("restraint").add(loadLayout(RestraintStageWidget::kLayout, card.surface())),
                         {counter.at(0)});

  const Team teams = TeamRules(world()).forFight(TeamType::kHard);
  Team own;
  // Each wave of the hard team faces one side. If only one wave is set, team 2 finds none, `own`
  // stays empty and the card shows "nobody" instead of heads.
  if (teams.getWaveCount() >= team) own.setWaves({teams.getWaves()[static_cast<std::size_t>(team) - 1]});
  for (const Team::Places& wave : own.getWaves())
    for (const auto& [place, hero] : wave) side.child("heads").add(makePortrait(hero, 42));
  side.child("heads").setVisible(!own.empty());
  side.child("nobody").setVisible(own.empty());
  // Only this wave's strength is measured against this side's CombatValue, not that of both waves
  // together.
  const double combat = CombatSystem(world()).combatOf(own, GameEnvType::kHard);
  const double needed = config["CombatValue"].number();
  side.child<Label>("own").setText(GameStyle::amountText(static_cast<std::int64_t>(combat)));
  side.child<Label>("needed").setText("/ " + GameStyle::amountText(static_cast<std::int64_t>(needed)));
  // Reaching the needed value exactly is enough.
  GameStyle::setCostText(side.child<Label>("own"), combat >= needed);
}

void HardPointDetailMediator::refresh() {
  placeFigures();
  for (const int team : {1, 2}) showSide(team);
  Node& stars = child("title.stars");
  // The stars are added anew each time, so the old ones have to go first.
  stars.removeChildren();
  qel::showStars(stars, _point->getStarCount(), _point->getTotalStarCount(), 24);
  setText("btn_start.cost", std::to_string(_point->getCostEnergy()));
  showReward("firstreward", _point->getFirstKillReward(), kFirstReward);
  showReward("starreward", _point->getAllStarReward(), kStarReward);
}

void HardPointDetailMediator::showReward(const char* panel, const Value& content, HardReward kind) {
  const std::string path = std::string(panel) + ".";
  get<IconFactory>().fill(child(path + "goods"), readFields<Rewards>(content), {.size = 62});
  const kHardPointRewardStatus status = statusOf(*_point, kind);
  // The status picks which of the three nodes shows: the button while the reward waits, the lock
  // before it is earned, the mark once it is taken.
  child(path + "btn_get").setVisible(status == kHardPointRewardStatus::kCanGet);
  child(path + "lock").setVisible(status == kHardPointRewardStatus::kUnFinish);
  child(path + "taken").setVisible(status == kHardPointRewardStatus::kAllGet);
  // The tap only sends the request. The button stays until a later refresh reads a changed status.
  onTap(path + "btn_get", [this, kind] { get<StageSystem>().requestHardPointReward(_point->getId(), kind); });
  onTap(path + "lock", [this, kind] {
    if (kind == kFirstReward) return showTip(text("Stage_Hard_Tips_1"));
    // The tip quotes the point's last star condition, worked out at the tap. `back` needs at least
    // one star in the summary.
    const Value last = Value::map({{"what", PointSummary::of(world(), *_point).stars.back().text}});
    showTip(text("Stage_Hard_Tips_2") + " " + text("Stage_ThirdStar", last));
  });
}

void HardPointDetailMediator::onClickRank() {
  popup(kStagePointRankView, {.stageType = _point->getType(), .pointId = _point->getId()});
}

}  // namespace qel
