/*
 * Shows the tasks of an activity as a list of rows, in the order the model gives. Each refresh()
 * builds the rows anew from the model, with state, progress, rewards and the actions for claiming
 * and for following the task's link, and hands them to the list widget. One view serves both UI
 * names that tasks() registers.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/activity/ActivityView.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/TaskActivity.h"
#include "qel/gameplay/common/TaskListWidget.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {
namespace {

/// The popup of TaskActivity: a list of tasks, each with its reward.
class TaskActivityMediator : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;
  void enterWithData(const OpenActivity& data);

 private:
  void refresh() override;
  TaskListWidget* _list = nullptr;
};

void TaskActivityMediator::enterWithData(const OpenActivity& data) {
  if (!begin<TaskActivity>(data)) return;
  // Must come before refresh(), which uses the pointer without a check.
  _list = &bindWidget<TaskListWidget>("main.list");
  refresh();
  _list->fadeIn();
}

void TaskActivityMediator::refresh() {
  std::vector<TaskRow> rows;
  for (const ActivityTask* task : activityAs<TaskActivity>().getSortActivityList()) {
    TaskRow row{.title = task->getName(),
                .desc = task->getDesc(),
                .rewards = world().get<RewardSystem>().getContent(task->getReward()),
                .tag = {},
                .claim = {},
                .go = {}};
    // Any status besides these two leaves the row in its default state.
    if (task->getStatus() == ActivityTaskStatus::kFinishNotGet) row.state = TaskRow::State::Ready;
    if (task->getStatus() == ActivityTaskStatus::kGet) row.state = TaskRow::State::Received;
    // Only the first condition's progress is shown, and fractions are cut off: 2.9 of 5 is shown
    // as 2 of 5. A task without conditions keeps the row's defaults.
    if (!task->getTaskValueList().empty()) {
      row.done = static_cast<std::int64_t>(task->getTaskValueList()[0].currentValue);
      row.needed = static_cast<std::int64_t>(task->getTaskValueList()[0].targetValue);
    }
    // Keeps the id and not the task pointer, so a later tap doesn't depend on the task object
    // still existing.
    row.claim = [this, id = task->getId()] {
      actForReward(activityAs<TaskActivity>().getClaimType(), Value::map({{"taskId", id}}));
    };
    // Without a destination the row's go action stays empty.
    if (const std::string link = task->getDestUrl(); !link.empty())
      row.go = [this, link] {
        close();
        openLink(link);
      };
    rows.push_back(std::move(row));
  }
  _list->show(rows);
}

}  // namespace

namespace kinds {

void tasks(Client& client) {
  client.views().add<TaskActivityMediator>(kTaskActivityView, "asset/ui/TaskActivityView.csb", {"Act_Task_1"});
  for (const char* ui : {"Task", "Task_noTime"}) client.get<ActivityPages>().add(ui, kTaskActivityView);
}

}  // namespace kinds
}  // namespace qel
