// Activities: tasks of a week, and swapping things. More kinds stand in the folder beside; features bring their own.
#include "protocol/activity.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/task/model/TaskModel.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/features/activity/Kinds.h"
#include "server/features/task/TaskBook.h"

namespace qel {
namespace {

using namespace protocol::activity;
namespace codes = protocol::develop;

constexpr int kClaim = 101;

TaskBook bookAt(const std::string& path) { return {"ActivityTask", path + "taskList."}; }

const Activities::Kind kTasks = {
    .begin =
        [](PlayerData& player, const std::string& path, const Value& row) {
          for (const Value& task : row["ActivityConfig"]["tasks"].items()) bookAt(path).begin(player, task.text());
          bookAt(path).measure(player);
        },
    .deed = [](PlayerData& player, const std::string& path, const Value&,
               const Deed& deed) { bookAt(path).count(player, deed); },
    .act = [](PlayerData& player, const std::string& path, const Value&, const Value& param) -> Answer {
      if (param["doActivityType"].integer() != kClaim) return Answer::refuse(codes::kBadRequest);
      return bookAt(path).claim(player, param["taskId"].text());
    },
    .end =
        [](PlayerData& player, const std::string& path, const Value& row) {
          Value left = Value::list();
          for (const auto& [id, task] : player.at(path + "taskList").members()) {
            if (task["taskStatus"].integer() != static_cast<int>(TaskStatus::kFinishNotGet)) continue;
            ConfigReader& config = player.world().config();
            const Value& reward = config.getDataByNameIdAndKey("ActivityTask", id, "Reward");
            for (const Value& entry : config.getDataByNameIdAndKey("Reward", reward.view(), "Content").items())
              left.push(entry);
          }
          if (left.size() > 0) sendMail(player, "Mail_Activity_Goal", Value::map({{"activityId", row["Id"]}}), left);
        },
};

/// 101 swaps {exchangeId, times}.
Answer swapThings(PlayerData& player, const std::string& path, const Value& row, const Value& param) {
  const std::string id = param["exchangeId"].text();
  const auto& offered = row["ActivityConfig"]["exchange"].items();
  const bool here = std::any_of(offered.begin(), offered.end(), [&](const Value& one) { return one.view() == id; });
  const int times = timesOf(param, "times", 999);
  if (param["doActivityType"].integer() != kClaim || !here || !times) return Answer::refuse(codes::kBadRequest);
  const std::string left = path + "exchangeAmount." + id;
  if (player.at(left).integer() < times) return Answer::refuse(codes::kNoTimesLeft);
  const Value& exchange = player.world().config().getRecordById("ActivityExchange", id);
  Amounts costs = readFields<Amounts>(exchange["Cost"]);
  for (Amount& cost : costs) cost.amount *= times;
  if (const int code = spend(player, costs)) return Answer::refuse(code);
  player.add(left, -times);
  return Value::map({{"rewards", give(player, exchange["Reward"].text(), times)}});
}

const Activities::Kind kExchange = {
    .begin =
        [](PlayerData& player, const std::string& path, const Value& row) {
          for (const Value& id : row["ActivityConfig"]["exchange"].items())
            player.set(path + "exchangeAmount." + id.text(),
                       player.world().config().getDataByNameIdAndKey("ActivityExchange", id.view(), "Amount"));
        },
    .act = swapThings,
};

}  // namespace

namespace features {

void activity(Server& server) {
  auto& activities = server.get<Activities>();
  activities.add("TASK", kTasks);
  activities.add("EXCHANGE", kExchange);
  server.handle(kDoActivity, [&activities](Request request) {
    return activities.act(request.player, request.params["activityId"].text(), request.params["childId"].text(),
                          request.params["param"]);
  });
  activities.add("QUESTION", questions());
  activities.add("QUESTIONANSWER", questions());
  activities.add("LOTTERY", scratchCards());
  activities.add("POTENTIAL", potentialTreasure());
  for (const char* type : {"RANK", "BATTLEVALUE"}) activities.add(type, rankings(server));
  server.handle(kActivityById, [&activities](Request request) {
    const bool runs =
        activities.look(request.player, request.params["activityId"].text(), request.params["childId"].text());
    return runs ? Answer() : Answer::refuse(codes::kLocked);
  });
}

}  // namespace features
}  // namespace qel
