/*
 * Runs the screen of one special stage. enterWithData() settles the stage and the selected point
 * and binds the buttons; from then on refresh() redraws the list, the boxes and the point's
 * details from SpStages whenever the player's data changes, a new day starts, the screen resumes
 * or another row is chosen. Requests go out through SpStageSystem, and nothing here changes the
 * progress itself. The parts share _stage, _point, _highest and _points: refresh() settles _point
 * before it draws, and showPointList() has to fill _points before showChosenRow() can look for a
 * row.
 */
#include "qel/gameplay/spstage/view/SpStagePointMediator.h"

#include <algorithm>
#include <utility>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ResourceDoubleWidget.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/common/WayBack.h"
#include "qel/gameplay/develop/model/team/CombatSystem.h"
#include "qel/gameplay/spstage/view/Tickets.h"
#include "qel/gameplay/team/api.h"

namespace qel {

namespace {

// A share of 0.5 becomes 50. The cast leaves a whole number for the texts.
int percentOf(double share) { return static_cast<int>(floorFixed(share * 100)); }

}  // namespace

void SpStagePointMediator::enterWithData(const OpenSpStage& data) {
  _stage = data.stageId;
  // For an unknown stage the method ends before it binds handlers and events, which would read a
  // configuration that isn't there. after() puts off the dismissal instead of closing the screen
  // inside its own entry.
  if (spStages().getConfig(_stage).isNull()) return after(0, [this] { dismiss(); });
  // If the player has defeated all enemies of a point, the last unlocked point is selected instead.
  const bool stays = !data.pointId.empty() && spStages().getProgress(data.pointId) < 1;
  // Has to be set before the first refresh(). With _highest still empty, refresh() would take the
  // highest point for a newly unlocked one and select it in place of the point asked for.
  _highest = spStages().getMaxDftStage(_stage);
  _point = stays ? data.pointId : _highest;
  // The first item of the reward is the one that the top bar shows, so the Reward of a point needs
  // at least one entry. It is read on entry only; choosing another point doesn't change the bar.
  const std::string code =
      world().get<RewardSystem>().getContent(spStages().getPointConfig(_point)["Reward"].text())[0].code;
  showTopInfo(*this, text(spStages().getConfig(_stage)["Name"].view()), {code});
  // The handlers read _point when the tap comes, not now, so they follow the selection without
  // being bound again.
  onTap("point.btn_fight", [this] { get<SpStageSystem>().requestEnterSpStage(_point); });
  onTap("point.btn_sweep", [this] { get<SpStageSystem>().requestSweepSpStage(_point); });
  onTap("point.btn_quick", [this] { get<SpStageSystem>().requestQuickChallenge(_point); });
  onTap("point.btn_team", [this] {
    push(kTeamEmbattleMainView,
         {.teamType = spStages().teamTypeOf(_stage), .environment = spStages().environmentOf(_stage)});
  });
  onTap("point.btn_best", [this] { popup(kSpStageBestReportView, {_point}); });
  bindWidget<ResourceDoubleWidget>("point.double", {.environment = spStages().environmentOf(_stage)});
  setClickEnv("spStage.fight_btn", "point.btn_fight");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &SpStagePointMediator::refresh);
  // On a new day other stages are open.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { refresh(); });
  refresh();
  // refresh() scrolls only when another point was unlocked, which isn't so on entry because
  // _highest is already up to date. The list therefore has to be scrolled here, after refresh()
  // has filled it.
  showChosenRow();
}

// The news counts as seen on leaving, so the marks can stay on the rows while the player looks
// around. choose() does the same earlier, at the first choice of an open point.
void SpStagePointMediator::onRemove() {
  get<SpStageSystem>().setNewOpenPointSeen(SpStageSystem::News::AtStage, _stage);
}

void SpStagePointMediator::onBack() { goBack(*this, Route::to(kSpStageMainView)); }

void SpStagePointMediator::refresh() {
  // The player may have unlocked another point meanwhile, also without a fight.
  const std::string highest = spStages().getMaxDftStage(_stage);
  // exchange() stores the new id and returns the old one for the comparison. If _highest was "A"
  // and is now "B", this is true and "B" gets selected; if it is still "A", the player's own
  // choice stays.
  const bool opensAnother = std::exchange(_highest, highest) != highest;
  if (opensAnother) _point = highest;
  showPointList();
  showBoxes();
  showPoint();
  // Comes after showPointList(), since the row is looked up in the new _points.
  if (opensAnother) showChosenRow();
}

void SpStagePointMediator::showChosenRow() {
  const auto chosen = std::ranges::find(_points, _point);
  // Rows count from 1 and the vector from 0, so the first element is row 1. _point has to be in
  // _points; otherwise the result is one row past the end.
  view().child<TableView>("ladder.points").showRow(static_cast<int>(chosen - _points.begin()) + 1, false);
}

void SpStagePointMediator::choose(const std::string& pointId) {
  // A closed point gives only the reason as a tip; the selection and the news marks stay as they
  // are.
  if (const std::string why = spStages().whyClosed(pointId); !why.empty()) return showTip(why);
  // pointId refers to the string held by the row's tap handler. It is copied before refresh() sets
  // the handlers anew, and isn't used after that.
  _point = pointId;
  get<SpStageSystem>().setNewOpenPointSeen(SpStageSystem::News::AtStage, _stage);
  refresh();
}

void SpStagePointMediator::showPointList() {
  _points = spStages().getShowPointIdList(_stage);
  // The easiest point is at the bottom of the list.
  std::ranges::reverse(_points);
  const bool isNews = get<SpStageSystem>().isShowNewOpenPoint(SpStageSystem::News::AtStage, _stage);
  // isNews is captured by value and the ids come from the member _points, so the function needs
  // none of this method's locals when the table fills a row.
  const auto fill = [this, isNews](Node& cell, int row) {
    const std::string& id = _points[static_cast<std::size_t>(row - 1)];
    const double best = spStages().getProgress(id);
    const bool closed = spStages().isPointClose(id);
    cell.child<Label>("title").setText(
        text("StageSp_Point", Value::map({{"num", spStages().getPointConfig(id)["Difficulty"]}})));
    // The reason for being closed takes precedence over a result. A best of 0 counts as never
    // played.
    cell.child<Label>("best").setText(closed     ? spStages().whyClosed(id)
                                      : best > 0 ? text("StageSp_Best", Value::map({{"num", percentOf(best)}}))
                                                 : text("StageSp_Never"));
    cell.child<Label>("grade").setText(best > 0 ? spStages().getScoreText(id, best) : "");
    cell.child("lock").setVisible(closed);
    cell.child("new").setVisible(isNews && spStages().isNewPoint(id));
    cell.setName(id);
    cell.child("chosen").setVisible(id == _point);
    // id is a reference into _points, but the capture copies the string. The handler thus stays
    // valid when the next refresh() replaces the vector.
    onTap(cell, [this, id] { choose(id); });
  };
  view().child<TableView>("ladder.points").show(_points.size(), fill, true);
}

void SpStagePointMediator::showBoxes() {
  const std::vector<SpStageBox> boxes = spStages().getShowBoxList(_stage);
  const int total = spStages().getStageDamage(_stage), help = percentOf(spStages().getStageBuff(_stage));
  setText("boxes.total", spStages().hasBoxesLeft(_stage)
                             ? text("StageSp_Total", Value::map({{"num", GameStyle::amountText(total)}}))
                             : text("StageSp_AllOpen"));
  setText("boxes.help", help > 0 ? text("StageSp_Help", Value::map({{"num", help}})) : text("StageSp_NoHelp"));
  Node& row = child("boxes.row");
  // Each refresh clones the chests again, so the old ones have to go first.
  row.removeChildren();
  // Without boxes there is no last one to measure the bar by, and back() on an empty list is
  // undefined.
  if (boxes.empty()) return;
  // The value of the last box is the full length of the bar, so the list has to end with the
  // highest value, which mustn't be 0. A total of 300 with a last box at 400 fills 75 percent; a
  // total above 400 stops at 100.
  const auto most = static_cast<float>(boxes.back().value);
  view().child<Bar>("boxes.bar").setPercent(100 * std::min(1.0f, static_cast<float>(total) / most));
  for (const SpStageBox& box : boxes) {
    Node& chest = row.add(child("box").clone());
    chest.setVisible(true).setName(box.id);
    const std::string value = GameStyle::amountText(box.value);
    chest.child<Label>("value").setText(value);
    // The tap handler below keeps a reference to this value, so the configuration has to outlive
    // the chest.
    const Value& event = world().config().row<"StageSpProgress">(box.id)["Event"];
    const bool isBuff = event["type"].view() == "BUFF";
    if (isBuff) chest.child<Sprite>("icon").setPicture(Pictures::icon(event["pic"].view(), 46));
    chest.child("icon").setOpacity(box.state == SpStageBoxState::kHasReceived ? 110 : 255);
    redPoint(chest, [state = box.state] { return state == SpStageBoxState::kCanReceive; });
    // A box that is ready is requested at once, whatever it holds. Otherwise a buff is explained
    // in a tip, and other rewards are listed in a popup that tells received from closed. The box
    // is captured by value because the list is local.
    onTap(chest, [this, box, value, isBuff, &event] {
      if (box.state == SpStageBoxState::kCanReceive) return get<SpStageSystem>().requestOpenSpProgressReward(box.id);
      const Value help = Value::map({{"num", percentOf(event["percent"].number())}, {"points", value}});
      if (isBuff)
        return showTip(text(box.state == SpStageBoxState::kHasReceived ? "StageSp_Buff" : "StageSp_BuffAt", help));
      popup(kRewardBoxView, {.desc = text("StageSp_BoxAt", Value::map({{"num", value}})),
                             .rewards = world().get<RewardSystem>().getContent(event["reward"].text()),
                             .state = box.state == SpStageBoxState::kHasReceived ? RewardBox::State::kReceived
                                                                                 : RewardBox::State::kClosed});
    });
  }
  refreshRedPoints();
}

void SpStagePointMediator::showPoint() {
  const auto point = spStages().getPointConfig(_point);
  setText("point.title", text("StageSp_Point", Value::map({{"num", point["Difficulty"]}})));
  setText("point.rule", text(spStages().getConfig(_stage)["Rule"].view()));
  Node& enemy = child("point.enemy");
  enemy.removeChildren();
  // The negative x scale mirrors the figure.
  enemy.make<Figure>(point["PointHead"].text(), 1.05f).setTouchable(false).setScale(Vec2{-1, 1});
  get<IconFactory>().fill(child("point.rewards"), world().get<RewardSystem>().getContent(point["Reward"].text()),
                          {.size = 84});
  // Measured for the stage's own team type and environment, the same pair that the team button
  // opens, so the number matches the team the player arranges there.
  const double own =
      CombatSystem(world()).getSimpleTeamCombat(spStages().teamTypeOf(_stage), spStages().environmentOf(_stage));
  const double needed = point["CombatValue"].number();
  setText("point.own", GameStyle::amountText(static_cast<std::int64_t>(own)));
  setText("point.needed",
          text("StageSp_Needs", Value::map({{"num", GameStyle::amountText(static_cast<std::int64_t>(needed))}})));
  // Compares the exact values, while the texts drop fractions: 999.6 against 1000 appears as 999
  // and is too low. Equal values are enough.
  child("point.part").setVisible(own < needed);
  GameStyle::setCostText(label("point.own"), own >= needed);
  showButtons();
}

void SpStagePointMediator::showButtons() {
  const bool plays = spStages().isStageOpen(_stage);
  setText("point.closed", text("StageSp_PlaysOn", Value::map({{"days", spStages().getOpenTimeStr(_stage)}})));
  child("point.closed").setVisible(!plays);
  for (const char* part : {"point.btn_fight", "point.tickets"}) child(part).setVisible(plays);
  // On a day when the stage is closed this is 0, which also hides the sweep, the quick challenge
  // and the tries left below.
  const int left = plays ? spStages().getStageLeaveTime(_stage) : 0;
  showTickets(child("point.tickets"), child("ticket"), left, spStages().getDailyTimes(_stage));
  // A sweep gives the rewards of the best result so far. It isn't offered to a player who can get the full rewards
  // without a fight.
  const double best = spStages().getProgress(_point);
  // At most one of the two buttons shows. With a best of 0.6 and a quick challenge possible, it is
  // the quick one; with a best of 1 only the sweep can show.
  const bool wins = best < 1 && spStages().isCanQuickChallenge(_point);
  child("point.btn_quick").setVisible(left > 0 && wins);
  child("point.btn_sweep").setVisible(left > 0 && !wins && spStages().canSweep(_point));
  setText("point.btn_quick.what", text("StageSp_SureSweep"));
  setText("point.btn_sweep.what", text("StageSp_Sweep", Value::map({{"num", percentOf(best)}})));
  child("point.left").setVisible(left > 0);
  child("point.btn_fight.ticket").setVisible(left > 0);
  // Without tries the fight button loses its ticket and its main style but keeps its handler, so a
  // tap still sends the request.
  setText("point.btn_fight.what", text(left > 0 ? "StageSp_Play" : "StageSp_DoneShort"));
  view().child<Button>("point.btn_fight").setStyle(left > 0 ? Button::Style::Main : Button::Style::Plain);
}

}  // namespace qel
