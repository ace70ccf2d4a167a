#pragma once

#include <map>
#include <string>
#include <string_view>

#include "common/Value.h"

namespace qel {

/// A goal whose progress the server counts.
struct Condition {
  struct TaskValue {
    double currentValue = 0;
    double targetValue = 0;
  };
  std::string id;
  // What the numbers mean depends on the kind of task.
  int status = 0;
  // Progress and target by number, from 1; a goal may ask for several things.
  std::map<int, TaskValue> taskValues;

  /// The progress under this number, from 1, or null.
  const TaskValue* getTaskValueByIndex(int index) const;
};

/// Goals by their keys. An update only names what has changed.
class ConditionList {
 public:
  /// {key: {taskId, taskStatus, taskValues: {place from 0: {currentValue, targetValue}}}}. `suffix` goes behind every
  /// key and id, where two kinds of task share their keys.
  void synchronize(const Value& tasks, std::string_view suffix = {});
  void remove(std::string_view id);
  const Condition* getConditionById(std::string_view id) const;
  const std::map<std::string, Condition, std::less<>>& getMap() const { return _conditions; }

 private:
  std::map<std::string, Condition, std::less<>> _conditions;
};

}  // namespace qel
