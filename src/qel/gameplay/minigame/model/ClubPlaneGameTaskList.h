#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "qel/gameplay/minigame/model/ClubPlaneGameTask.h"

namespace qel {

/// The tasks that the club sets for the kite fight.
class ClubPlaneGameTaskList {
 public:
  explicit ClubPlaneGameTaskList(World& world) : _world(world) {}
  /// Takes over changed tasks, {id: data}. Tasks without a row of "Task" are left out.
  void synchronize(const Value& tasks);
  /// Null when the player does not have this task.
  const ClubPlaneGameTask* getTaskById(std::string_view id) const;
  const std::vector<std::unique_ptr<ClubPlaneGameTask>>& getTaskList() const { return _taskList; }
  /// A task is done and its reward waits to be claimed.
  bool hasRedPoint() const;

 private:
  World& _world;
  std::vector<std::unique_ptr<ClubPlaneGameTask>> _taskList;
};

}  // namespace qel
