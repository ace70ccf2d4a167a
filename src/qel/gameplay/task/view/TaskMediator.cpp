/*
 * Sets up the tasks' screen: the tabs with their red points, a random hint in the speech bubble,
 * and the page below. A tap on a tab goes through showTab, which remembers the tab for
 * linkParameters and puts the matching page into the "page" slot. The pages redraw themselves on
 * their own event.
 */
#include "qel/gameplay/task/view/TaskMediator.h"

#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/DevelopSystem.h"

namespace qel {

void TaskMediator::enterWithData(const OpenTasks& data) {
  showTopInfo(*this, text("Task_Title"));
  const TaskListModel& tasks = get<TaskSystem>().getTaskListModel();
  // Makes one red point check for each type. The inner function copies `type`, which is gone once
  // `has` returns, but refers to the model and so sees its present state.
  const auto has = [&tasks](TaskType type) { return [&tasks, type] { return tasks.hasRedPoint(type); }; };
  // The index of a tab is cast to TaskTab, so the tabs must stand in the order of that enum's
  // values.
  bindWidget<TabBtnWidget>(
      "tabs",
      {.btnDatas = {{.tabText = text("Task_Today"), .redPointFunc = [&tasks] { return tasks.hasRedPointToday(); }},
                    {.tabText = text("Task_Chapters"), .redPointFunc = has(TaskType::kStage)},
                    {.tabText = text("Task_Growth"), .redPointFunc = has(TaskType::kGrow)}},
       .onClickTab = [this](int tab) { showTab(static_cast<TaskTab>(tab)); },
       .selected = static_cast<int>(data.tabType)});
  onTap("usher", &TaskMediator::showRandomHint);
  showRandomHint();
  mapEvent(EVT_TASK_TRIGGER_PLAYER_LEVELUP, &TaskMediator::checkPlayerLevelup);
}

void TaskMediator::resumeWithData(const Payload&) {
  // The slot may still be empty, in which case there is nothing to refresh.
  if (BaseViewMediator* shown = page("page")) shown->refreshView();
}

void TaskMediator::showTab(TaskTab tab) {
  _tab = tab;
  if (tab == TaskTab::kDaily) showPage("page", kTaskDailyView);
  if (tab == TaskTab::kStage) showPage("page", kTaskStageView);
  if (tab == TaskTab::kGrow) showPage("page", kTaskGrowView);
}

void TaskMediator::showRandomHint() {
  constexpr int kHints = 4;
  setText("bubble.text", text("Task_Hint_" + std::to_string(world().random().random(1, kHints))));
}

/// Shows the popup about a new player level at once, even if a tutorial is due. Tutorials begin on the home screen,
/// which would be too late.
void TaskMediator::checkPlayerLevelup() { get<DevelopSystem>().popupPlayerLevelup(); }

}  // namespace qel
