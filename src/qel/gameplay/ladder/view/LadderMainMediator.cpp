/*
 * Draws the Ladder's main screen from the season and the standing that LadderMatchSystem holds.
 * enterWithData binds the buttons and events, sends a request for the season and draws at once
 * with what is known so far. Later redraws go through refresh, after a reply, a player update or a
 * resume, so it must bear being called repeatedly and with a season that is still empty. The
 * standing decides the texts and the height of the figure, while the tasks come from
 * TaskListModel.
 */
#include "qel/gameplay/ladder/view/LadderMainMediator.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "legs/TimeUtil.h"
#include "qel/base/Events.h"
#include "qel/base/ResetSystem.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/ladder/controller/FriendPvpSystem.h"
#include "qel/gameplay/ladder/model/LadderTasks.h"
#include "qel/gameplay/ladder/view/LadderViews.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/task/model/TaskListModel.h"

namespace qel {

namespace {

constexpr float kHostScale = 1.17f;
// The height of the figure's feet on the first rung of the ladder, and on the last one.
constexpr float kGround = 166, kTop = 386;

}  // namespace

void LadderMainMediator::enterWithData(const ShowLadder& data) {
  showTopInfo(*this, text("Ladder_Title"), {CurrencyIdKind::kRtpk});
  onTap("edges.btn_match", [this] { _system.requestMatch(); });
  onTap("edges.btn_friend", [this] { get<FriendPvpSystem>().tryEnter(); });
  onTap("edges.btn_rule", [this] { popup(kLadderRuleView); });
  onTap("main.season", [this] { popup(kLadderThemeView); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const auto&) { refresh(); });
  setText("edges.btn_match.Text_wait",
          text("Ladder_Wait", Value::map({{"sec", world().config().constant("RTPK_MatchPeopleTime")}})));
  // A reset changes nothing on the screen by itself: the season is requested again, and the redraw
  // waits for the reply.
  mapEvent(EVT_RESET_DONE, [this](const auto&) { _system.refreshSeasonInfo(bind([this] { refresh(); })); });
  if (!data.tips.empty()) showTip(data.tips);
  // The reply comes after this method may have returned, so the callback takes the one fact it
  // needs from data by value instead of keeping the reference.
  _system.refreshSeasonInfo(bind([this, duel = data.tabType == 2] {
    refresh();
    // A match may have ended before it had a screen that shows its result.
    if (_system.isEnterPvp() || !_system.getLadderSeason().unseen.empty()) return _system.comeBack();
    // A friend duel is opened only if the player isn't sent back to a match or to an unseen result
    // above.
    if (duel) get<FriendPvpSystem>().tryEnter();
  }));
  refresh();
}

void LadderMainMediator::onBack() { get<ContestDoors>().leave(*this); }

void LadderMainMediator::refresh() {
  const LadderSeason& season = _system.getLadderSeason();
  const LadderStanding standing = _system.getStanding();
  showStanding(standing);
  // Rounds up to whole days: one second left still counts as 1 day, a day and one second as 2, and
  // nothing left as 0. From 1 downwards the text for the last day is used.
  const auto days = (_system.getSeasonLeft() + TimeUtil::kDaySeconds - 1) / TimeUtil::kDaySeconds;
  setText("main.season.Text_season", season.rule.empty()
                                         ? std::string()
                                         : text(days > 1 ? "Ladder_Season" : "Ladder_SeasonLast",
                                                Value::map({{"name", _system.getRuleName()}, {"day", days}})));
  // Icon n turns gray when fewer than n paid matches are left: with one left, the first stays
  // bright and the second is dimmed.
  for (int ticket = 1; ticket <= 2; ++ticket) {
    Node& icon = child("edges.paid.paid_" + std::to_string(ticket));
    icon.setGray(standing.paidMatchesLeft < ticket).setOpacity(standing.paidMatchesLeft < ticket ? 120 : 255);
  }
  setText("edges.paid.words", text(standing.paidMatchesLeft > 0 ? "Ladder_PaidToday" : "Ladder_PaidOver"));
  showTasks();
}

// The score text is settled by overwriting: points within the grade first, then the place, then
// the series, then the notice that the grade is kept. The last condition that holds wins, so the
// order of these lines matters.
void LadderMainMediator::showStanding(const LadderStanding& standing) {
  const LadderGrade grade(world(), standing.grade);
  view().child<Sprite>("main.grade.Image_grade").setPicture(Pictures::icon(grade.getPicture(), 62));
  setText("main.grade.name", grade.getName());
  // Points are counted from the bottom of the grade: a score of 1290 in a grade from 1200 to 1500
  // reads 90/300.
  const int range = grade.highestScore() - grade.lowestScore(), points = standing.score - grade.lowestScore();
  std::string score = std::to_string(points) + "/" + std::to_string(range);
  if (grade.isScoreTypeGrade())
    score = text("Ladder_Place", Value::map({{"rank", std::max(1, _system.getLadderSeason().rank)}}));
  // Counts the match to come, not those played: after two matches of a series the text names the
  // third.
  if (standing.status == LadderChallengeStatus::kPromote)
    score = text("Ladder_SeriesNow",
                 Value::map({{"num", standing.series.size() + 1}, {"most", grade.getConfig()["UpgradeMatch"]}}));
  if (standing.status == LadderChallengeStatus::kKeepGrade) score = text("Ladder_KeepGrade");
  setText("main.grade.Text_score", score);

  // A grade of the score type puts the figure at the top without a division. Elsewhere the clamp
  // keeps it on the ladder if the score lies outside the grade's bounds.
  const float share = grade.isScoreTypeGrade() ? 1 : std::clamp(static_cast<float>(points) / range, 0.0f, 1.0f);
  Node& own = child("backgroundBG.scene.own");
  // Snaps to tenths of the ladder: a share of 0.34 rounds to 0.3, which gives 166 + 220 * 0.3 =
  // 232.
  own.setPosition(own.position().x, kGround + (kTop - kGround) * std::round(share * 10) / 10);
  standOn(world(), own, world().get<Player>().getHeadId(), kHostScale);
  child("main.grade_next").setVisible(!grade.isScoreTypeGrade());
  // Must come before the next grade is built, because that one is looked up as the current id plus
  // one.
  if (grade.isScoreTypeGrade()) return;
  const LadderGrade next(world(), standing.grade + 1);
  view().child<Sprite>("main.grade_next.icon").setPicture(Pictures::icon(next.getPicture(), 38));
  setText("main.grade_next.name", next.getName());
}

void LadderMainMediator::showTasks() {
  Node& card = child("main.season");
  std::vector<const TaskModel*> tasks = world().get<TaskListModel>().getTaskListByType(kLadderTasks);
  for (const TaskModel* task : tasks) {
    Node* cell = card.find(task->getId());
    // A cell is cloned from the template once and named after its task, so later refreshes find it
    // by that name and update it instead of adding another.
    if (!cell) cell = &card.add(child("cell").clone()).setName(task->getId());
    showTask(*cell, *task);
  }
}

void LadderMainMediator::showTask(Node& cell, const TaskModel& task) {
  const TaskModel::TaskValue value =
      task.getTaskValueList().empty() ? TaskModel::TaskValue{} : task.getTaskValueList().front();
  const bool ready = task.getStatus() == TaskStatus::kFinishNotGet, taken = task.getStatus() == TaskStatus::kGet;
  cell.child<Label>("name").setText(text(task.getConfig()["Desc"].view(), Value::map({{"num", value.targetValue}})));
  // The divisor is at least 1, so a task with a target of zero doesn't divide by zero. 3 of 12
  // gives 25 percent.
  cell.child<Bar>("bar").setPercent(static_cast<float>(value.currentValue / std::max(1.0, value.targetValue) * 100));
  cell.child<Label>("count").setText(ready ? text("Common_Claim")
                                           : std::to_string(static_cast<int>(value.currentValue)) + "/" +
                                                 std::to_string(static_cast<int>(value.targetValue)));
  // Shows just the amount of the first item of the reward. An empty reward leaves the label as it
  // is.
  if (const Rewards prize = RewardSystem(world()).getContent(task.getReward()); !prize.empty())
    cell.child<Label>("prize").setText(GameStyle::amountText(prize.front().amount));
  cell.child("new").setVisible(ready);
  cell.setOpacity(taken ? 130 : 255);
  // Keeps the id, not the task, and looks the task up again on each tap, since its status may have
  // changed since the cell was drawn. A task that is gone, unfinished or already claimed sends no
  // request.
  onTap(cell, [this, id = task.getId()] {
    const TaskModel* now = world().get<TaskListModel>().getTaskById(id);
    if (now && now->getStatus() == TaskStatus::kFinishNotGet) _system.requestTaskReward(id);
  });
}

}  // namespace qel
