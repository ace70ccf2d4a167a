// The Ladder and its live fights: see LadderSeasons and LadderHost.
#include "protocol/ladder.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/live.h"
#include "qel/gameplay/ladder/model/LadderTasks.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/task/model/TaskTableRow.h"
#include "server/core/Mail.h"
#include "server/core/Timing.h"
#include "server/features/debug/DebugOperations.h"
#include "server/features/ladder/DuelRooms.h"
#include "server/features/ladder/LadderHost.h"
#include "server/features/task/TaskBook.h"

namespace qel {

using namespace protocol::ladder;
namespace live = protocol::live;

namespace {

void addDebugOperations(Server& server) {
  auto& seasons = server.get<LadderSeasons>();
  auto& debug = server.get<DebugOperations>();
  debug.add(382, [](PlayerData& player, const Value& values) -> std::string {
    auto standing = readFields<LadderStanding>(player.at(kInfo));
    const auto score = static_cast<int>(std::clamp<std::int64_t>(values["score"].integer(), 0, 9999));
    // The last grade whose lowest score isn't above the score wins, so with lowest scores of 0,
    // 100 and 200 a score of 150 would end at grade 2. When no grade fits, the old one stays.
    for (int id = 1; id <= LadderGrade::highest(player.world()); ++id)
      if (LadderGrade(player.world(), id).lowestScore() <= score) standing.grade = id;
    standing.score = score;
    standing.status = LadderChallengeStatus::kNormal;
    // The best grade can only rise here, even when the new score puts the player into a lower
    // grade than before.
    standing.best = std::max(standing.best, standing.grade);
    player.set(kInfo, writeFields(standing));
    return LadderGrade(player.world(), standing.grade).getName();
  });
  const auto endSeason = [&seasons](PlayerData& player) {
    // The stored season has to be overwritten before enterSeason() runs, because that call works
    // on the player's stored standing.
    player.set(kInfo + ".season", -1);
    seasons.enterSeason(player);
  };
  // State 2 ends the season. State 1 would end the pause after it, but seasons follow each other without a pause.
  debug.add(383, [endSeason](PlayerData& player, const Value& values) -> std::string {
    if (values["state"].integer() == 2) endSeason(player);
    return {};
  });
  debug.add(384, [&seasons](PlayerData& player, const Value&) -> std::string {
    // Writes a default standing over the whole record, score and best grade included, while
    // operation 383 changes only the season before it enters the season again.
    player.set(kInfo, writeFields(LadderStanding()));
    seasons.enterSeason(player);
    return {};
  });
  debug.add(385, [](PlayerData& player, const Value& values) -> std::string {
    // Values outside 0 to 99 are cut off, so 150 is stored as 99. This is the same field that
    // "RTPK_RewardTimes" resets in ladder().
    player.set(kInfo + ".paid", std::clamp<std::int64_t>(values["battle"].integer(), 0, 99));
    return {};
  });
}

}  // namespace

namespace features {

void ladder(Server& server) {
  auto& host = server.get<LadderHost>();
  auto& seasons = server.get<LadderSeasons>();
  // Fetched only for its effect: the constructor of DuelRooms registers its requests and its poll,
  // and the reference isn't needed here.
  server.get<DuelRooms>();
  server.handle(kSeason, [&](PlayerData& player) { return host.season(player); });
  server.handle(kMatch, [&](PlayerData& player) { return host.match(player); });
  server.handle(kCancelMatch, [&](PlayerData& player) { return host.cancel(player); });
  // Both requests count as a sign of life and are answered with the state of the search that host
  // returns.
  for (const auto& ask : {kHeartbeat, kEnsureConnect})
    server.handle(ask, [&](PlayerData& player) { return Search{host.noteSignOfLife(player)}; });
  server.handle(kBattleResult,
                [&](PlayerData& player, const Ticket& asked) { return host.result(player, asked.ticket); });

  server.handle(live::kRoom, [](PlayerData&, const live::RoomKind&) { return Nothing(); });
  server.handle(live::kJoin, [&](PlayerData& player, const live::Join& asked) {
    return host.join(player, asked.battleData.ticket);
  });
  server.handle(live::kPick,
                [&](PlayerData& player, const live::HeroPick& asked) { return host.pick(player, asked.heroId); });
  server.handle(live::kReady,
                [&](PlayerData& player, const live::Lineup& asked) { return host.ready(player, asked.waves); });
  for (const auto& ask : {live::kPickTime, live::kEmbattleTime})
    server.handle(ask, [&](PlayerData& player) { return host.secondsPassed(player); });
  server.handle(live::kPickStatus, [&](PlayerData& player) { return host.pickStatus(player); });
  // A false from leave() becomes kMatchOver, so the client can tell a late request from one that
  // took effect.
  server.handle(live::kLeave, [&](PlayerData& player) -> AnswerTo<Nothing> {
    if (host.leave(player)) return Nothing();
    return kMatchOver;
  });

  const TaskBook tasks{"Task", kTasks};
  // Table "Task" also holds rows of other types, so they are filtered by taskType. The handlers
  // below run long after ladder() has returned, which is why they copy this lambda and `tasks`
  // instead of referring to them.
  const auto eachTask = [](PlayerData& player, const std::function<void(const std::string&)>& work) {
    ConfigReader& config = player.world().config();
    for (const std::string& id : config.getKeysOfTable("Task"))
      if (config.row<TaskTableRow>(id).taskType == static_cast<int>(kLadderTasks)) work(id);
  };
  // The task id comes from the client. An id without an entry under kTasks was never begun for
  // this player and is refused before the TaskBook sees it.
  server.handle(kTaskReward, [=](PlayerData& player, const LadderTask& asked) {
    return player.at(kTasks + asked.taskId).isNull() ? Answer::refuse(GS_BAD_REQUEST)
                                                     : tasks.claim(player, asked.taskId);
  });
  server.onDeed([=](PlayerData& player, const Deed& deed) { tasks.count(player, deed); });
  server.onNewDay([=, &seasons](PlayerData& player) {
    seasons.enterSeason(player);
    eachTask(player, [&](const std::string& id) { tasks.begin(player, id); });
  });
  resetBy(server, "RTPK_Task", [=](PlayerData& player) {
    // Rewards that were earned and not claimed in time come by mail.
    std::vector<Rewards> left;
    eachTask(player, [&](const std::string& id) {
      const std::string_view reward = player.world().config().row<TaskTableRow>(id).reward;
      // The reward must be taken before beginAnew() starts the task over, or the finished state
      // would be lost. A task that can't be taken adds nothing to the mail but is started over
      // just the same.
      if (tasks.take(player, id) == GS_SUCCESS) left.push_back(RewardSystem(player.world()).getContent(reward));
      tasks.beginAnew(player, id);
    });
    // All leftovers are merged into a single mail, and a player without any gets none.
    if (!left.empty()) sendMail(player, "Mail_Task_Left", {}, writeFields(RewardSystem::mergeRewards(left)));
  });
  resetBy(server, "RTPK_RewardTimes", kInfo + ".paid");
  // Seconds after 05:00.
  constexpr std::int64_t kNoon = 7 * 3600;
  every(server, "ladder.town", TimeUtil::kDaySeconds, kNoon, [&](std::int64_t) { seasons.addNeighbourNews(); });
  addDebugOperations(server);
}

}  // namespace features
}  // namespace qel
