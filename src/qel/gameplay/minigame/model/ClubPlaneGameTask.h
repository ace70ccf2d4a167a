#pragma once

#include "qel/gameplay/task/model/TaskModel.h"

namespace qel {

/// A task that the club sets for the kite fight.
class ClubPlaneGameTask : public TaskModel {
 public:
  using TaskModel::TaskModel;
  const Value& getCondition() const { return getConfig()["Condition"]; }
  int getOrderNum() const { return getConfig()["OrderNum"].asInt(); }
};

}  // namespace qel
