// The activity "ClubBonus", called Club Week: members do tasks together, and each may take the rewards.
#include <algorithm>
#include <numeric>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/develop.h"
#include "protocol/rank.h"
#include "qel/gameplay/club/model/ClubBonusActivity.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"
#include "server/features/club/ClubRequests.h"
#include "server/features/task/TaskBook.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

TaskBook bookAt(const std::string& path) { return {"ActivityClubTask", path + "taskList."}; }

/// Members who have done a deed in the activity's week, and how often: real players before neighbours, and in both
/// groups who has done most first. For a week that is over, only the sum of all members is known. `deed` is a ClubDeed.
std::vector<ClubContribution> helpersOf(Server& server, const Club& club, const std::string& deed,
                                        std::int64_t startTime) {
  // Role ids, and how often each has done it.
  std::vector<std::pair<std::string, int>> done;
  const std::int64_t week = clubWeekOf(server.world().get<TimeUtil>().dayNumber(startTime / 1000));
  if (deed == ClubDeed::kStars) {
    const std::string stars = protocol::rank::listKey(protocol::rank::kBlockStar);
    for (const auto& [rid, member] : club.members)
      done.emplace_back(rid, static_cast<int>(server.get<Ranks>().valueOf(stars, rid)));
  } else if (week == clubWeekOf(club.day)) {
    if (const auto now = club.week.find(deed); now != club.week.end())
      done.assign(now->second.begin(), now->second.end());
  } else if (const auto before = club.weeksBefore.find(std::to_string(week)); before != club.weeksBefore.end()) {
    if (const auto whole = before->second.find(deed); whole != before->second.end())
      return {{club.name, whole->second}};
  }
  std::ranges::stable_sort(done, {},
                           [](const auto& one) { return std::pair(Neighbours::isNeighbour(one.first), -one.second); });
  std::vector<ClubContribution> helpers;
  for (const auto& [rid, times] : done)
    if (times > 0) helpers.push_back({server.get<Neighbours>().resident(rid).name, times});
  return helpers;
}

/// Shortens a long list of contributions: the last ones are added up in one entry without a name.
void showOthersAsOne(std::vector<ClubContribution>& helpers) {
  for (; helpers.size() > ClubBonusActivity::kMostShown; helpers.pop_back()) {
    ClubContribution& others = helpers[ClubBonusActivity::kMostShown - 1];
    others = {.times = others.times + helpers.back().times};
  }
}

/// Updates the player's tasks of Club Week by what the members of his club have done.
void updateTasks(Server& server, PlayerData& player, const std::string& path, const ActivityRow& row) {
  const auto club = server.get<Clubs>().of(player);
  const std::int64_t startTime = player.at(path + "timeStamp.openTs").integer();
  const TaskBook book = bookAt(path);
  for (const Value& id : row.activityConfig["tasks"].items()) {
    const auto task = server.world().config().row<"ActivityClubTask">(id.view());
    const std::string before = task["Before"].text(), own = book.path + id.text();
    const auto statusOf = [&](const std::string& at) {
      return static_cast<ActivityTaskStatus>(player.at(at + ".taskStatus").integer());
    };
    if (!before.empty() && statusOf(book.path + before) == ActivityTaskStatus::kUnfinish) continue;
    book.begin(player, id.text());
    // The progress of a completed task doesn't change any more.
    if (statusOf(own) != ActivityTaskStatus::kUnfinish) continue;

    const Value& condition = task["Condition"].at(0);
    std::vector<ClubContribution> helpers;
    if (club) helpers = helpersOf(server, *club, condition["type"].text(), startTime);
    const int all = std::accumulate(helpers.begin(), helpers.end(), 0,
                                    [](int sum, const ClubContribution& one) { return sum + one.times; });
    showOthersAsOne(helpers);
    const std::int64_t target = condition["target"].integer(1);
    player.set(own + ".taskValues.0",
               Value::map({{"currentValue", std::min<std::int64_t>(all, target)}, {"targetValue", target}}));
    player.set(own + ".contributions", writeFields(helpers));
    if (all >= target) player.set(own + ".taskStatus", static_cast<int>(ActivityTaskStatus::kFinishNotGet));
  }
}

/// Gives the player the rewards of all completed tasks that he has not taken yet.
Answer claimAll(PlayerData& player, const TaskBook& book, const ActivityRow& row) {
  Value rewards = Value::list();
  for (const Value& id : row.activityConfig["tasks"].items())
    if (const Answer one = book.claim(player, id.text()); one.resCode == GS_SUCCESS)
      append(rewards, one.data["rewards"]);
  if (rewards.empty()) return Answer::refuse(protocol::develop::kConditionMissing);
  return Value::map({{"rewards", rewards}});
}

}  // namespace

void clubBonus(Server& server) {
  const auto lookAgain = [&server](PlayerData& player, const std::string& path, const ActivityRow& row) {
    updateTasks(server, player, path, row);
  };
  const auto settle = [lookAgain](PlayerData& player, const std::string& path, const ActivityRow& row) {
    lookAgain(player, path, row);
    mailUnclaimed(player, row, bookAt(path).takeUnclaimed(player));
  };
  const auto claim = [lookAgain](PlayerData& player, const std::string& path, const ActivityRow& row,
                                 const Value& param) -> Answer {
    if (param["doActivityType"].integer() != BaseActivity::kClaim)
      return Answer::refuse(protocol::develop::kBadRequest);
    lookAgain(player, path, row);
    const std::string task = param["taskId"].text();
    return task.empty() ? claimAll(player, bookAt(path), row) : bookAt(path).claim(player, task);
  };
  server.get<Activities>().add("ClubBonus", {.begin = lookAgain, .refresh = lookAgain, .act = claim, .end = settle});
  server.get<Clubs>().onLeaving([settle](PlayerData& player, Club&) {
    changeRunning(player, "ClubBonus",
                  [&](const std::string& path, const ActivityRow& row) { settle(player, path, row); });
  });
}

}  // namespace qel
