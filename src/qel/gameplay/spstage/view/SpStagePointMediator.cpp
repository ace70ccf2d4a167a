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

int percentOf(double share) { return static_cast<int>(floorFixed(share * 100)); }

}  // namespace

void SpStagePointMediator::enterWithData(const OpenSpStage& data) {
  _stage = data.stageId;
  if (shows().getConfig(_stage).isNull()) return after(0, [this] { dismiss(); });
  // After beating all enemies of a point, the player goes on to the next one.
  const bool stays = !data.pointId.empty() && shows().getProgress(data.pointId) < 1;
  _highest = shows().getMaxDftStage(_stage);
  _point = stays ? data.pointId : _highest;
  const std::string code =
      world().get<RewardSystem>().getContent(shows().getPointConfig(_point)["Reward"].text())[0].code;
  showTopInfo(*this, text(shows().getConfig(_stage)["Name"].view()), {code});
  onTap("point.btn_fight", [this] { get<SpStageSystem>().requestEnterSpStage(_point); });
  onTap("point.btn_sweep", [this] { get<SpStageSystem>().requestSweepSpStage(_point); });
  onTap("point.btn_quick", [this] { get<SpStageSystem>().requestQuickChallenge(_point); });
  onTap("point.btn_team", [this] {
    push(kTeamEmbattleMainView, {.teamType = shows().teamTypeOf(_stage), .environment = shows().environmentOf(_stage)});
  });
  onTap("point.btn_best", [this] { popup(kSpStageBestReportView, {_point}); });
  bindWidget<ResourceDoubleWidget>("point.double", {.environment = shows().environmentOf(_stage)});
  setClickEnv("spStage.fight_btn", "point.btn_fight");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &SpStagePointMediator::refresh);
  // Other shows play on a new day.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { refresh(); });
  refresh();
  showChosenRow();
}

void SpStagePointMediator::onRemove() { get<SpStageSystem>().setNewOpenPointSeen(SpStageSystem::News::AtShow, _stage); }

void SpStagePointMediator::onBack() { goBack(*this, Route::to(kSpStageMainView)); }

void SpStagePointMediator::refresh() {
  // Rewards without a fight can open another point, too.
  const std::string highest = shows().getMaxDftStage(_stage);
  const bool opensAnother = std::exchange(_highest, highest) != highest;
  if (opensAnother) _point = highest;
  showLadder();
  showBoxes();
  showPoint();
  if (opensAnother) showChosenRow();
}

void SpStagePointMediator::showChosenRow() {
  const auto chosen = std::ranges::find(_points, _point);
  view().child<TableView>("ladder.points").showRow(static_cast<int>(chosen - _points.begin()) + 1, false);
}

void SpStagePointMediator::choose(const std::string& pointId) {
  if (const std::string why = shows().whyClosed(pointId); !why.empty()) return showTip(why);
  _point = pointId;
  get<SpStageSystem>().setNewOpenPointSeen(SpStageSystem::News::AtShow, _stage);
  refresh();
}

void SpStagePointMediator::showLadder() {
  _points = shows().getShowPointIdList(_stage);
  // The easiest point stands at the bottom.
  std::ranges::reverse(_points);
  const bool isNews = get<SpStageSystem>().isShowNewOpenPoint(SpStageSystem::News::AtShow, _stage);
  const auto fill = [this, isNews](Node& cell, int row) {
    const std::string& id = _points[static_cast<std::size_t>(row - 1)];
    const double best = shows().getProgress(id);
    const bool closed = shows().isPointClose(id);
    cell.child<Label>("title").setText(
        text("StageSp_Point", Value::map({{"num", shows().getPointConfig(id)["Difficulty"]}})));
    cell.child<Label>("best").setText(closed     ? shows().whyClosed(id)
                                      : best > 0 ? text("StageSp_Best", Value::map({{"num", percentOf(best)}}))
                                                 : text("StageSp_Never"));
    cell.child<Label>("grade").setText(best > 0 ? shows().getScoreText(id, best) : "");
    cell.child("lock").setVisible(closed);
    cell.child("new").setVisible(isNews && shows().isNewPoint(id));
    cell.setName(id);
    cell.child("chosen").setVisible(id == _point);
    onTap(cell, [this, id] { choose(id); });
  };
  view().child<TableView>("ladder.points").show(_points.size(), fill, true);
}

void SpStagePointMediator::showBoxes() {
  const std::vector<SpStageBox> boxes = shows().getShowBoxList(_stage);
  const int total = shows().getStageDamage(_stage), help = percentOf(shows().getStageBuff(_stage));
  setText("boxes.total", shows().hasBoxesLeft(_stage)
                             ? text("StageSp_Total", Value::map({{"num", GameStyle::amountText(total)}}))
                             : text("StageSp_AllOpen"));
  setText("boxes.help", help > 0 ? text("StageSp_Help", Value::map({{"num", help}})) : text("StageSp_NoHelp"));
  Node& row = child("boxes.row");
  row.removeChildren();
  if (boxes.empty()) return;
  const auto most = static_cast<float>(boxes.back().value);
  view().child<Bar>("boxes.bar").setPercent(100 * std::min(1.0f, static_cast<float>(total) / most));
  for (const SpStageBox& box : boxes) {
    Node& chest = row.add(child("box").clone());
    chest.setVisible(true).setName(box.id);
    const std::string value = GameStyle::amountText(box.value);
    chest.child<Label>("value").setText(value);
    const Value& event = world().config().row<"StageSpProgress">(box.id)["Event"];
    const bool isHelp = event["type"].view() == "BUFF";
    if (isHelp) chest.child<Sprite>("icon").setPicture(Pictures::icon(event["pic"].view(), 46));
    chest.child("icon").setOpacity(box.state == SpStageBoxState::kHasReceived ? 110 : 255);
    redPoint(chest, [state = box.state] { return state == SpStageBoxState::kCanReceive; });
    onTap(chest, [this, box, value, isHelp, &event] {
      if (box.state == SpStageBoxState::kCanReceive) return get<SpStageSystem>().requestOpenSpProgressReward(box.id);
      const Value help = Value::map({{"num", percentOf(event["percent"].number())}, {"points", value}});
      if (isHelp)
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
  const auto point = shows().getPointConfig(_point);
  setText("point.title", text("StageSp_Point", Value::map({{"num", point["Difficulty"]}})));
  setText("point.rule", text(shows().getConfig(_stage)["Rule"].view()));
  Node& enemy = child("point.enemy");
  enemy.removeChildren();
  enemy.make<Figure>(point["PointHead"].text(), 1.05f).setTouchable(false).setScale(Vec2{-1, 1});
  get<IconFactory>().fill(child("point.rewards"), world().get<RewardSystem>().getContent(point["Reward"].text()),
                          {.size = 84});
  const double own =
      CombatSystem(world()).getSimpleTeamCombat(shows().teamTypeOf(_stage), shows().environmentOf(_stage));
  const double needed = point["CombatValue"].number();
  setText("point.own", GameStyle::amountText(static_cast<std::int64_t>(own)));
  setText("point.needed",
          text("StageSp_Needs", Value::map({{"num", GameStyle::amountText(static_cast<std::int64_t>(needed))}})));
  child("point.part").setVisible(own < needed);
  GameStyle::setCostText(label("point.own"), own >= needed);
  showWays();
}

/// Called again and again, because a new day may begin while the screen is open.
void SpStagePointMediator::showWays() {
  const bool plays = shows().isStageOpen(_stage);
  setText("point.closed", text("StageSp_PlaysOn", Value::map({{"days", shows().getOpenTimeStr(_stage)}})));
  child("point.closed").setVisible(!plays);
  for (const char* part : {"point.btn_fight", "point.tickets"}) child(part).setVisible(plays);
  const int left = plays ? shows().getStageLeaveTime(_stage) : 0;
  showTickets(child("point.tickets"), child("ticket"), left, shows().getDailyTimes(_stage));
  // A sweep gives the best result so far. It isn't offered to a player who could win completely without a fight.
  const double best = shows().getProgress(_point);
  const bool wins = best < 1 && shows().isCanQuickChallenge(_point);
  child("point.btn_quick").setVisible(left > 0 && wins);
  child("point.btn_sweep").setVisible(left > 0 && !wins && shows().canSweep(_point));
  setText("point.btn_quick.what", text("StageSp_SureSweep"));
  setText("point.btn_sweep.what", text("StageSp_Sweep", Value::map({{"num", percentOf(best)}})));
  child("point.left").setVisible(left > 0);
  child("point.btn_fight.ticket").setVisible(left > 0);
  setText("point.btn_fight.what", text(left > 0 ? "StageSp_Play" : "StageSp_DoneShort"));
  view().child<Button>("point.btn_fight").setStyle(left > 0 ? Button::Style::Main : Button::Style::Plain);
}

}  // namespace qel
