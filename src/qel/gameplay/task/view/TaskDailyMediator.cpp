/*
 * Draws the page of today's tasks and the boxes for activity points, and sends taps on boxes to
 * TaskSystem. setupView creates the day's boxes once; after that, updateView reads the model
 * afresh and sets every part of the page that depends on it. The refresh event calls updateView
 * alone, while refreshView also fades the list in.
 */
#include "qel/gameplay/task/view/TaskDailyMediator.h"

#include "engine/widgets/Bar.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/BarMarks.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/task/view/TaskMediator.h"

namespace qel {

using State = TaskListModel::Box::State;

double livenessPercent(int points, const std::vector<TaskListModel::Box>& boxes) {
  // The points of a box don't affect where it stands. With four boxes the marks are at 25, 50, 75
  // and 100 percent, even if the boxes open at 10, 20, 50 and 100 points. The number of marks is
  // read before the new one is added, hence the + 1.
  std::vector<BarMark> marks;
  for (const TaskListModel::Box& box : boxes)
    marks.push_back({static_cast<double>(box.points),
                     100 * static_cast<double>(marks.size() + 1) / static_cast<double>(boxes.size())});
  return barPercent(points, marks);
}

void TaskDailyMediator::setupView() {
  _list = &bindWidget<TaskListWidget>("card.list");
  mapEvent(EVT_TASK_REFRESHVIEW, &TaskDailyMediator::updateView);
  const auto boxes = _system.getTaskListModel().getDayBoxes();
  // showDay finds the boxes by these names, box1 onwards, so they must exist before refreshView
  // runs. The week's boxes aren't created here: showWeek expects them in the layout under the same
  // kind of name.
  for (std::size_t i = 0; i < boxes.size(); ++i)
    child("card.rail.boxes").add(child("daybox").clone()).setName("box" + std::to_string(i + 1)).setVisible(true);
  refreshView();
  const auto tasks = _system.getShowDailyTaskList();
  // The id is copied when the page is set up, so the action keeps to that task even when the list
  // is sorted anew.
  if (!tasks.empty())
    setClickEnv("task.getReward_btn", child("card.list"),
                [this, id = tasks.front()->getId()] { _system.requestTaskReward(id); });
  notifyWaiting("enter_taskDaily_view");
  get<EventPointsSystem>().showEventPoints(*this, kTaskDailyView.name);
}

void TaskDailyMediator::refreshView() {
  updateView();
  _list->fadeIn();
}

void TaskDailyMediator::updateView() {
  std::vector<TaskRow> rows;
  for (const TaskModel* task : _system.getShowDailyTaskList()) rows.push_back(_system.row(*task));
  _list->show(rows);
  showDay();
  showWeek();
}

void TaskDailyMediator::showDay() {
  const TaskListModel& tasks = _system.getTaskListModel();
  const auto boxes = tasks.getDayBoxes();
  setText("card.day.points", std::to_string(tasks.getDayLiveness()));
  view().child<Bar>("card.rail.bar").setPercent(static_cast<float>(livenessPercent(tasks.getDayLiveness(), boxes)));
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    const TaskListModel::Box& box = boxes[i];
    Node& node = child("card.rail.boxes.box" + std::to_string(i + 1));
    const Rewards rewards = world().get<RewardSystem>().getContent(box.reward);
    auto& cell = node.child<Cell>("thing.cell");
    // Only the first reward of a box gets an icon. The popup in onTapBox lists them all.
    if (!rewards.empty()) get<IconFactory>().show(cell, rewards.front(), {.tips = false, .size = 66});
    cell.setOpacity(box.state == State::kReceived ? 110 : 255);
    node.child("thing.light").setVisible(box.state == State::kReady);
    node.child("thing.redpoint").setVisible(box.state == State::kReady);
    node.child("thing.got").setVisible(box.state == State::kReceived);
    // The bulb stays on after the box was received, as the points are still reached. Only the
    // light and the red point go out.
    node.child<Sprite>("bulb").setPicture(box.state == State::kClosed ? "bulbOff" : "bulbOn");
    node.child<Label>("points").setText(std::to_string(box.points));
    node.child<Label>("points").setStyle(
        Skin::text(box.state == State::kClosed ? "number small quiet" : "number small gold", Surface::Night));
    // The handler holds its own copy of the box, because `boxes` ends with this method. The copy's
    // state is that of the last drawing, so showDay must run again after a change for a tap to act
    // on the new state.
    onTap(node, [this, box] { onTapBox(box, false); });
  }
}

void TaskDailyMediator::showWeek() {
  const TaskListModel& tasks = _system.getTaskListModel();
  setText("week.sum.points", std::to_string(tasks.getWeekLiveness()));
  const auto boxes = tasks.getWeekBoxes();
  for (std::size_t i = 0; i < boxes.size(); ++i) {
    const TaskListModel::Box& box = boxes[i];
    Node& node = child("week.boxes.box" + std::to_string(i + 1));
    node.child("chest.icon").setOpacity(box.state == State::kReceived ? 90 : 255);
    node.child("chest.got").setVisible(box.state == State::kReceived);
    node.child("chest.redpoint").setVisible(box.state == State::kReady);
    node.child<Label>("points").setText(std::to_string(box.points));
    onTap(node.child("chest"), [this, box] { onTapBox(box, true); });
  }
}

void TaskDailyMediator::onTapBox(const TaskListModel::Box& box, bool ofWeek) {
  // Only a box that is ready sends a request, and the points tell the server's side which box is
  // meant. Any other box opens a preview, so the popup needs just two states.
  if (box.state == State::kReady)
    return ofWeek ? _system.requestWeekBoxReward(box.points) : _system.requestBoxReward(box.points);
  popup(kRewardBoxView,
        {.desc = text(ofWeek ? "RewardPreview_2" : "Task_DayBox", Value::map({{"num", box.points}})),
         .rewards = world().get<RewardSystem>().getContent(box.reward),
         .state = box.state == State::kReceived ? RewardBox::State::kReceived : RewardBox::State::kClosed});
}

}  // namespace qel
