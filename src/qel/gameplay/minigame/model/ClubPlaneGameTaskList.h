#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "qel/gameplay/minigame/model/ClubPlaneGameTask.h"

namespace qel {

/// What the kites' players are asked to do.
class ClubPlaneGameTaskList {
 public:
  explicit ClubPlaneGameTaskList(World& world) : _world(world) {}
  /// By their ids; those without a row of "Task" are left out.
  void synchronize(const Value& tasks);
  /// Null for one that is not set.
  const ClubPlaneGameTask* getTaskById(std::string_view id) const;
  const std::vector<std::unique_ptr<ClubPlaneGameTask>>& getTaskList() const { return _taskList; }
  /// One is done and waits to be claimed.
  bool hasRedPoint() const;

 private:
  World& _world;
  std::vector<std::unique_ptr<ClubPlaneGameTask>> _taskList;
};

}  // namespace qel
