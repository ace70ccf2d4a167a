#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class World;

/// One thing that a task asks for: {"conditionType": "Condi_StageWin", "params": ["ELITE"], "factor1": [3]}.
///
/// Most goals are counted as players do things (DeedKind). Others can be seen from what the player has, whenever it was
/// done: those are measured.
class TaskGoal {
 public:
  /// Other tasks that have to be done, named in "factorSt1".
  static constexpr std::string_view kTasks = "Condi_FinishTask";

  explicit TaskGoal(const Value& condition) : _condition(condition) {}

  /// How often, or how much; 0 when there is nothing to count.
  double target() const;
  /// Whether a deed of this kind, done with these things, brings the goal nearer.
  bool counts(std::string_view deed, const std::vector<std::string_view>& with) const;
  bool isMeasured() const;
  /// How far the player is now; nothing for a goal that is counted.
  std::optional<double> measure(World& world) const;
  /// Whether it can be reached before the player gains a level, when so much of it is done: heroes, their skills and
  /// their costumes may have no room to grow until then.
  bool isInReach(World& world, double done = 0) const;

 private:
  const Value& _condition;
};

}  // namespace qel
