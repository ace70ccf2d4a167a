#pragma once

#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct LadderResult;
struct LadderSeason;
struct Reward;
}  // namespace qel

/// What client and server say to each other about the Ladder. The match itself is live: see protocol/live.h.
///
///   player.rtpkInfo  LadderStanding: {season, grade, score, status, series, best, paid}
///   player.taskCenter.rtpkTaskManager.workingTasks  {task: {taskStatus, taskValues}}
namespace qel::protocol::ladder {

inline const std::string kInfo = "player.rtpkInfo";
inline const std::string kTasks = "player.taskCenter.rtpkTaskManager.workingTasks.";

inline constexpr Ask<Nothing, Written<LadderSeason>> kSeason{14501};
inline constexpr Ask<> kMatch{14502}, kCancelMatch{14503};

/// Whoever is silent for 15 s, as a device that sleeps, is forgotten, and learns it when he is heard again.
struct Search {
  bool goesOn = false;
  FIELDS(goesOn)
};
inline constexpr Ask<Nothing, Search> kHeartbeat{14504};
/// I am choosing.
inline constexpr Ask<Nothing, Search> kEnsureConnect{14505};

struct Ticket {
  std::string ticket;
  FIELDS(ticket)
};
inline constexpr Ask<Ticket, Written<LadderResult>> kBattleResult{14506};

struct LadderTask {
  std::string taskId;
  FIELDS(taskId)
};
struct LadderTaskPaid {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};
inline constexpr Ask<LadderTask, LadderTaskPaid> kTaskReward{14507};

enum : int {
  // {ticket, rival: {rid, nickname, headImg, headFrame, grade}, map}
  kMatched = 2401,
  // {}
  kMatchFailed = 2402,
};

// In a match already.
inline constexpr int kBusy = 20301;
// That match is over.
inline constexpr int kMatchOver = 20302;
// Taken, or gone home.
inline constexpr int kHeroTaken = 20303;

}  // namespace qel::protocol::ladder
