// The Ladder and its live fights: see LadderHouse.
#include "protocol/ladder.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/live.h"
#include "qel/gameplay/ladder/model/LadderTasks.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/ladder/DuelRooms.h"
#include "server/features/ladder/LadderHouse.h"
#include "server/features/task/TaskBook.h"

namespace qel {

using namespace protocol::ladder;
namespace live = protocol::live;

namespace {

void addDebugOperations(Server& server, LadderHouse& house) {
  auto& debug = server.get<DebugOperations>();
  debug.add(382, [](PlayerData& player, const Value& values) -> std::string {
    auto standing = readFields<LadderStanding>(player.at(kInfo));
    const auto score = static_cast<int>(std::clamp<std::int64_t>(values["score"].integer(), 0, 9999));
    for (int id = 1; id <= LadderGrade::highest(player.world()); ++id)
      if (LadderGrade(player.world(), id).low() <= score) standing.grade = id;
    standing.score = score;
    standing.status = LadderChallengeStatus::kNormal;
    standing.best = std::max(standing.best, standing.grade);
    player.set(kInfo, writeFields(standing));
    return LadderGrade(player.world(), standing.grade).getName();
  });
  const auto endSeason = [&house](PlayerData& player) {
    player.set(kInfo + ".season", -1);
    house.turnSeason(player);
  };
  // Seasons follow each other without a pause, so the time between two is over at once.
  debug.add(383, [endSeason](PlayerData& player, const Value& values) -> std::string {
    if (values["state"].integer() == 2) endSeason(player);
    return {};
  });
  debug.add(384, [&house](PlayerData& player, const Value&) -> std::string {
    player.set(kInfo, writeFields(LadderStanding()));
    house.turnSeason(player);
    return {};
  });
  debug.add(385, [](PlayerData& player, const Value& values) -> std::string {
    player.set(kInfo + ".paid", std::clamp<std::int64_t>(values["battle"].integer(), 0, 99));
    return {};
  });
}

}  // namespace

namespace features {

void ladder(Server& server) {
  auto& house = server.get<LadderHouse>();
  server.get<DuelRooms>();
  const auto handle = [&](int opcode, std::function<Answer(PlayerData&, const Value&)> work) {
    server.handle(opcode, [work = std::move(work)](Request request) { return work(request.player, request.params); });
  };
  handle(kSeason, [&](PlayerData& player, const Value&) { return house.season(player); });
  handle(kMatch, [&](PlayerData& player, const Value&) { return house.match(player); });
  handle(kCancelMatch, [&](PlayerData& player, const Value&) { return house.cancel(player); });
  handle(kHeartbeat, [&](PlayerData& player, const Value&) { return house.heartbeat(player); });
  handle(kEnsureConnect, [&](PlayerData& player, const Value&) { return house.heartbeat(player); });
  handle(kBattleResult,
         [&](PlayerData& player, const Value& params) { return house.result(player, params["ticket"].text()); });

  handle(live::kRoom, [](PlayerData&, const Value&) { return Answer(Value::map()); });
  handle(live::kJoin, [&](PlayerData& player, const Value& params) {
    return house.join(player, params["battleData"]["ticket"].text());
  });
  handle(live::kPick,
         [&](PlayerData& player, const Value& params) { return house.pick(player, params["heroId"].text()); });
  handle(live::kReady, [&](PlayerData& player, const Value& params) { return house.ready(player, params); });
  handle(live::kPickTime, [&](PlayerData& player, const Value&) { return house.passTime(player); });
  handle(live::kEmbattleTime, [&](PlayerData& player, const Value&) { return house.passTime(player); });
  handle(live::kPickStatus, [&](PlayerData& player, const Value&) { return house.pickStatus(player); });
  handle(live::kLeave, [&](PlayerData& player, const Value&) {
    return house.leave(player) ? Answer(Value::map()) : Answer::refuse(kMatchOver);
  });

  const TaskBook tasks{"Task", kTasks};
  const auto eachTask = [](PlayerData& player, const std::function<void(const std::string&)>& work) {
    ConfigReader& config = player.world().config();
    for (const std::string& id : config.getKeysOfTable("Task"))
      if (config.getDataByNameIdAndKey("Task", id, "TaskType").integer() == static_cast<int>(kLadderTasks)) work(id);
  };
  handle(kTaskReward, [=](PlayerData& player, const Value& params) {
    const std::string id = params["taskId"].text();
    return player.at(kTasks + id).isNull() ? Answer::refuse(GS_BAD_REQUEST) : tasks.claim(player, id);
  });
  server.onDeed([=](PlayerData& player, const Deed& deed) { tasks.count(player, deed); });
  server.onNewDay([=, &house](PlayerData& player) {
    house.turnSeason(player);
    eachTask(player, [&](const std::string& id) { tasks.begin(player, id); });
  });
  resetBy(server, "RTPK_Task", [=](PlayerData& player) {
    std::vector<Rewards> left;  // earned and not taken in time: it goes by letter
    eachTask(player, [&](const std::string& id) {
      const std::string_view reward = player.world().config().getDataByNameIdAndKey("Task", id, "Reward").view();
      if (tasks.take(player, id) == GS_SUCCESS) left.push_back(RewardSystem(player.world()).getContent(reward));
      tasks.beginAnew(player, id);
    });
    if (!left.empty()) sendMail(player, "Mail_Task_Left", {}, writeFields(RewardSystem::mergeRewards(left)));
  });
  resetBy(server, "RTPK_RewardTimes", kInfo + ".paid");
  constexpr std::int64_t kNoon = 7 * 3600;  // after 05:00
  every(server, "ladder.town", TimeUtil::kDaySeconds, kNoon, [&](std::int64_t) { house.tellTheTown(); });
  addDebugOperations(server, house);
}

}  // namespace features
}  // namespace qel
