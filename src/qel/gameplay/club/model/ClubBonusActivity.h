#pragma once

#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/activity/model/TaskActivity.h"

namespace qel {

/// How much a member has done for one of the club's tasks.
struct ClubContribution {
  // "" in the last entry of a long list, which stands for all other members together.
  std::string nickname;
  // How often the member has done what the task asks for.
  int times = 0;
  FIELDS(nickname, times)
};

/// The activity Club Week: tasks that the members of a club do together, and who has helped with each task.
class ClubBonusActivity : public TaskActivity {
 public:
  static constexpr std::string_view kTypes[] = {"ClubBonus"};
  // The most contributions that are listed for a task. When more members have helped, the last one stands for the rest.
  static constexpr std::size_t kMostShown = 9;
  ClubBonusActivity(World& world, std::string id) : TaskActivity(world, std::move(id), "ActivityClubTask") {}

  void synchronize(const Value& data) override {
    TaskActivity::synchronize(data);
    for (const auto& [id, task] : data["taskList"].members())
      if (task.has("contributions"))
        _contributions[std::string(id)] = readFields<std::vector<ClubContribution>>(task["contributions"]);
  }
  /// The members who have helped with a task: real players before neighbours, and in both groups who has done most
  /// first.
  const std::vector<ClubContribution>& getContributions(const std::string& taskId) const {
    static const std::vector<ClubContribution> kNone;
    const auto found = _contributions.find(taskId);
    return found == _contributions.end() ? kNone : found->second;
  }

 private:
  std::map<std::string, std::vector<ClubContribution>> _contributions;
};

}  // namespace qel
