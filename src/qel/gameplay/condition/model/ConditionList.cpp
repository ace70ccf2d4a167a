/*
 * Merges partial updates from the server into a list of goals. synchronize() creates an entry at
 * its first mention and later overwrites only the values that an update carries; entries leave
 * through remove(). The lookups give null for unknown keys, and a pointer they return is valid
 * until its entry is removed.
 */
#include "qel/gameplay/condition/model/ConditionList.h"

#include "common/Number.h"

namespace qel {

const Condition::TaskValue* Condition::getTaskValueByIndex(int index) const {
  const auto found = taskValues.find(index);
  return found == taskValues.end() ? nullptr : &found->second;
}

void ConditionList::synchronize(const Value& tasks, std::string_view suffix) {
  for (const auto& [key, record] : tasks.members()) {
    if (!record.isMap()) continue;
    // With the suffix "_manner", key "7" becomes "7_manner", as key and as id; taskId is then
    // ignored.
    const std::string id = std::string(key) + std::string(suffix);
    Condition& condition = _conditions[id];
    if (!suffix.empty())
      condition.id = id;
    else if (record.has("taskId"))
      condition.id = record["taskId"].text();
    // The old value is the default, so an update without a status keeps it.
    condition.status = record["taskStatus"].asInt(condition.status);
    for (const auto& [place, value] : record["taskValues"].members()) {
      const auto number = parseNumber(place);
      if (!number) continue;
      // Place "0" becomes number 1.
      Condition::TaskValue& known = condition.taskValues[static_cast<int>(*number) + 1];
      known.currentValue = value["currentValue"].number(known.currentValue);
      known.targetValue = value["targetValue"].number(known.targetValue);
    }
  }
}

void ConditionList::remove(std::string_view id) {
  if (const auto found = _conditions.find(id); found != _conditions.end()) _conditions.erase(found);
}

const Condition* ConditionList::getConditionById(std::string_view id) const {
  const auto found = _conditions.find(id);
  return found == _conditions.end() ? nullptr : &found->second;
}

}  // namespace qel
