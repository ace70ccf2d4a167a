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
  /// `value` is nothing when no function finds it.
  using Algorithm = std::function<bool(std::optional<double> value, const Value& factor1)>;

  explicit Conditionkeeper(World& world);

  /// Tasks of sects: postures under their own keys, manners with "_manner" behind.
  const Condition* getConditionById(std::string_view id) const { return _conditions.getConditionById(id); }
  /// What heroes do for their next crease; finished ones are gone.
  const ConditionList& getPotentialTasks() const { return _potentialTasks; }

  /// Empty for a kind without a text.
  std::string getConditionDesc(const Value& condition) const;
  /// False, too, for what only the server can know.
  bool isConditionReach(const Value& condition) const;

  /// Kinds of progress and ways to compare, by the keys that "ConditionTypeClient" names.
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
