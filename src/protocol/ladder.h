#pragma once

#include <string>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct LadderResult;
struct LadderSeason;
struct Reward;
}  // namespace qel

/// What client and server say to each other about the Ladder. The match itself is described in protocol/live.h.
///
///   player.rtpkInfo  LadderStanding: {season, grade, score, status, series, best, played, paid}; `paid` is how many
///   matches
///                    still bring rewards today
///   player.taskCenter.rtpkTaskManager.workingTasks  {task: {taskStatus, taskValues}}
namespace qel::protocol::ladder {

inline const std::string kInfo = "player.rtpkInfo";
inline const std::string kTasks = "player.taskCenter.rtpkTaskManager.workingTasks.";

inline constexpr Ask<Nothing, Written<LadderSeason>> kSeason{14501};
inline constexpr Ask<> kMatch{14502}, kCancelMatch{14503};

/// Whether the search or the match goes on. A player who sends nothing for 15 s, for example while the device sleeps,
/// is taken out of the search.
struct Search {
  bool goesOn = false;
  FIELDS(goesOn)
};
inline constexpr Ask<Nothing, Search> kHeartbeat{14504};
/// The same as kHeartbeat, sent while the player chooses heroes.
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
  // {}: the match was called off, because a player has not joined it or has left.
  kMatchFailed = 2402,
};

// The player is in a match already.
inline constexpr int kBusy = 20301;
// The match that the request is about is over.
inline constexpr int kMatchOver = 20302;
// The hero is banned, or the player has chosen him or enough others already.
inline constexpr int kHeroTaken = 20303;

}  // namespace qel::protocol::ladder
