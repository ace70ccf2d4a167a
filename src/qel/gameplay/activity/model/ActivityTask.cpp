#include "qel/gameplay/activity/model/ActivityTask.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "config/TextTemplate.h"
#include "legs/World.h"
#include "qel/gameplay/condition/model/ConditionText.h"
#include "qel/gameplay/task/model/TaskGoal.h"

namespace qel {

ActivityTask::ActivityTask(World& world, const std::string& id)
    : _world(world), _config(world.config().requireRecordById("ActivityTask", id)) {
  for (const Value& condition : getCondition().items()) _values.push_back({0, TaskGoal(condition).target()});
}

void ActivityTask::updateModel(const Value& data) {
  if (data.contains("taskStatus")) _status = static_cast<ActivityTaskStatus>(data["taskStatus"].integer());
  for (std::size_t i = 0; i < _values.size(); ++i) {
    const Value& value = data["taskValues"][std::to_string(i)];
    if (value.contains("currentValue")) _values[i].currentValue = value["currentValue"].number();
    if (value.contains("targetValue")) _values[i].targetValue = value["targetValue"].number();
  }
}

std::string ActivityTask::getName() const { return _world.strings().get(_config["Name"].text()); }

std::string ActivityTask::getDesc() const {
  const std::string key = _config["Desc"].text();
  return TextTemplate(_world.strings().find(key).value_or(key))
      .stringify([this](std::string_view name) { return conditionField(getCondition().at(0), name); },
                 conditionConverters(_world));
}

}  // namespace qel
