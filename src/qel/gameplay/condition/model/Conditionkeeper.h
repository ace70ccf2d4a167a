#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "common/Owner.h"
#include "qel/gameplay/condition/model/ConditionList.h"

namespace qel {

class World;

/// Knows every goal that tables set: {"conditionType": "PlayerLevelReach", "factor1": [14]}. It tells them in words,
/// tests those that the client can test, and holds the progress of those that the server counts.
class Conditionkeeper {
 public:
  using ValueFunction = std::function<double(World&)>;
  /// `value` is empty when no function is registered for it.
  using Algorithm = std::function<bool(std::optional<double> value, const Value& factor1)>;

  explicit Conditionkeeper(World& world);

  /// The progress of a sect's task. The ids of tasks for manners end with "_manner", those for postures are as in the
  /// table.
  const Condition* getConditionById(std::string_view id) const { return _conditions.getConditionById(id); }
  /// The tasks that unlock the next potential of heroes, without finished ones.
  const ConditionList& getPotentialTasks() const { return _potentialTasks; }

  /// The condition in words; "" for a kind without a text.
  std::string getConditionDesc(const Value& condition) const;
  /// Whether the condition is reached. False also for conditions that only the server can test.
  bool isConditionReach(const Value& condition) const;

  /// Register functions that find a value and functions that compare it, by their keys in "ConditionTypeClient".
  void registerConditionValueFunc(std::string key, ValueFunction function);
  void registerAlgorlthm(std::string key, Algorithm algorithm);

 private:
  void syncDevelopConditions(const Value& center);

  World& _world;
  ConditionList _conditions, _potentialTasks;
  std::map<std::string, ValueFunction, std::less<>> _values;
  std::map<std::string, Algorithm, std::less<>> _algorithms;
  Connection _synced;
};

}  // namespace qel
