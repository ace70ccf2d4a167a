#pragma once

#include <string>
#include <vector>

#include "qel/gameplay/activity/model/ActivityTypes.h"

namespace qel {

/// A task of an activity: its row of "ActivityTask", and how far it is.
class ActivityTask {
 public:
  ActivityTask(World& world, const std::string& id);
  void updateModel(const Value& data);

  std::string getId() const { return _config["Id"].text(); }
  ActivityTaskStatus getStatus() const { return _status; }
  int getOrderNum() const { return static_cast<int>(_config["OrderNum"].integer()); }
  std::string getName() const;
  std::string getDesc() const;
  const Value& getCondition() const { return _config["Condition"]; }
  /// A row of "Reward".
  std::string getReward() const { return _config["Reward"].text(); }
  std::string getDestUrl() const { return _config["Destination"].text(); }
  const std::vector<TaskModel::TaskValue>& getTaskValueList() const { return _values; }

 private:
  World& _world;
  const Value& _config;
  ActivityTaskStatus _status = ActivityTaskStatus::kUnfinish;
  std::vector<TaskModel::TaskValue> _values;
};

}  // namespace qel
