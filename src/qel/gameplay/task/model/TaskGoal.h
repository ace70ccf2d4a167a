#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "common/Value.h"

namespace qel {

class World;

/// One thing that a task asks for: {"conditionType": "Condi_StageWin", "params": ["ELITE"], "factor1": [3]}.
///
/// Most goals count what players do (DeedKind). Others are measured, which means that they can be read from what the
/// player has.
class TaskGoal {
 public:
  /// The type of a condition that waits for other tasks, which "factorSt1" names.
  static constexpr std::string_view kTasks = "Condi_FinishTask";

  explicit TaskGoal(const Value& condition) : _condition(condition) {}

  /// The number to reach; 0 when there is nothing to count.
  double target() const;
  /// Whether something that the player has done counts for the goal. `deed` is a DeedKind, `with` says with what it was
  /// done.
  bool counts(std::string_view deed, const std::vector<std::string_view>& with) const;
  bool isMeasured() const;
  /// How far the player is now. Returns nullopt for a goal that counts what players do.
  std::optional<double> measure(World& world) const;
  /// Whether the goal can be reached at the player's present level, when `done` of it is done already. Heroes, their
  /// skills and their equipment may have nothing more to gain until he reaches the next one.
  bool isInReach(World& world, double done = 0) const;

 private:
  const Value& _condition;
};

}  // namespace qel
