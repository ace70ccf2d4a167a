/*
 * Starts the task system, registers the task screen with the views for its kinds of tasks, and
 * adds the entrance on the home screen. The red point comes straight from TaskListModel and covers
 * boxes and tasks alike.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/task/view/TaskDailyMediator.h"
#include "qel/gameplay/task/view/TaskGrowMediator.h"
#include "qel/gameplay/task/view/TaskMediator.h"
#include "qel/gameplay/task/view/TaskStageMediator.h"

namespace qel::features {

void task(Client& client) {
  client.startWith<TaskSystem>();
  ViewRegistry& views = client.views();
  // The entrance below names the same unlock; the two have to agree, or it would lead to a view
  // that is still locked. The other three views are added without one.
  views.add<TaskMediator>(kTaskView, "asset/ui/TaskView.csb").unlock = "Task_System";
  views.add<TaskDailyMediator>(kTaskDailyView, "asset/ui/TaskDailyView.csb");
  views.add<TaskStageMediator>(kTaskStageView, "asset/ui/TaskStageView.csb");
  views.add<TaskGrowMediator>(kTaskGrowView, "asset/ui/TaskGrowView.csb");
  client.get<HomeEntrances>().add({.id = "task",
                                   .place = HomeEntrance::Place::Left,
                                   .order = 10,
                                   .icon = "quests",
                                   .name = "Task_Title",
                                   .unlock = "Task_System",
                                   .open = [&client] { client.open(Route::to(kTaskView)); },
                                   .hasNew = [&client] { return client.world().get<TaskListModel>().hasRedPoint(); },
                                   .subtitle = {}});
}

}  // namespace qel::features
