/*
 * Keeps the kite fight's tasks and updates them in place. synchronize looks each id up among the
 * tasks it has, and makes a new one only if the id is unknown and has a table row. Nothing here
 * removes a task, and the order is that of first arrival.
 */
#include "qel/gameplay/minigame/model/ClubPlaneGameTaskList.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/task/model/TaskTableRow.h"

namespace qel {

void ClubPlaneGameTaskList::synchronize(const Value& tasks) {
  for (const auto& [id, data] : tasks.members()) {
    const auto known = std::ranges::find_if(_taskList, [&](const auto& task) { return task->getId() == id; });
    // A known task is updated and not replaced, so pointers from getTaskById stay good.
    if (known != _taskList.end()) {
      (*known)->updateModel(data);
    } else if (_world.config().find<TaskTableRow>(id)) {
      // A new task is made from its data alone, but the id is only the key of the map. It is
      // written into a copy, since `data` is const.
      Value entry = data;
      entry.set("taskId", id);
      _taskList.push_back(std::make_unique<ClubPlaneGameTask>(_world, entry));
    }
  }
}

const ClubPlaneGameTask* ClubPlaneGameTaskList::getTaskById(std::string_view id) const {
  const auto found = std::ranges::find_if(_taskList, [&](const auto& task) { return task->getId() == id; });
  return found == _taskList.end() ? nullptr : found->get();
}

bool ClubPlaneGameTaskList::hasRedPoint() const {
  // One finished task with an unclaimed reward is enough; an empty list gives false.
  return std::ranges::any_of(_taskList,
                             [](const auto& task) { return task->getStatus() == TaskStatus::kFinishNotGet; });
}

}  // namespace qel
