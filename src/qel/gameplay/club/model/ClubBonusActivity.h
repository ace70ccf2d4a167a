#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/activity/model/TaskActivity.h"

namespace qel {

struct ClubContribution {
  // "" for all helpers without a line of their own.
  std::string nickname;
  int times = 0;
  FIELDS(nickname, times)
};

/// Club Week: tasks that the members of a club do together, and who has helped with each.
class ClubBonusActivity : public TaskActivity {
 public:
  static constexpr std::string_view kTypes[] = {"ClubBonus"};
  // The most lines for the helpers of a task. When there are more helpers, the last line stands for all others.
  static constexpr std::size_t kMostShown = 9;
  ClubBonusActivity(World& world, std::string id) : TaskActivity(world, std::move(id), "ActivityClubTask") {}

  void synchronize(const Value& data) override {
    TaskActivity::synchronize(data);
    for (const auto& [id, task] : data["taskList"].members())
      if (task.has("contributions"))
        _contributions[std::string(id)] = readFields<std::vector<ClubContribution>>(task["contributions"]);
  }
  /// People come before neighbours, and within both groups the most helpful first.
  const std::vector<ClubContribution>& getContributions(const std::string& taskId) const {
    static const std::vector<ClubContribution> kNone;
    const auto found = _contributions.find(taskId);
    return found == _contributions.end() ? kNone : found->second;
  }

 private:
  std::map<std::string, std::vector<ClubContribution>> _contributions;
};

}  // namespace qel
