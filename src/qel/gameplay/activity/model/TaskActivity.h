#pragma once

#include <map>
#include <memory>
#include <vector>

#include "qel/gameplay/activity/model/ActivityTask.h"
#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// An activity with things to do: "ActivityConfig.tasks" names its rows of "ActivityTask".
class TaskActivity : public BaseActivity {
 public:
  using BaseActivity::BaseActivity;
  void synchronize(const Value& data) override;
  void syncDeleteData(const Value& deleted) override;
  bool hasRewardToGet() const override;
  bool isFinished() const override;

  /// Null for one that does not count here.
  const ActivityTask* getTaskById(std::string_view id) const;
  /// Claimable ones first, claimed ones last.
  std::vector<const ActivityTask*> getSortActivityList() const;

 private:
  std::map<std::string, std::unique_ptr<ActivityTask>, std::less<>> _taskList;
};

}  // namespace qel
