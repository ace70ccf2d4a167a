#pragma once

#include <string>

/// What client and server say to each other about the Ladder. The match itself is live: see protocol/live.h.
///
///   player.rtpkInfo  LadderStanding: {season, grade, score, status, series, best, paid}
///   player.taskCenter.rtpkTaskManager.workingTasks  {task: {taskStatus, taskValues}}
namespace qel::protocol::ladder {

inline const std::string kInfo = "player.rtpkInfo";
inline const std::string kTasks = "player.taskCenter.rtpkTaskManager.workingTasks.";

enum Opcode : int {
  kSeason = 14501,         // {} -> {state, rank, order, begins, ends, rule, ticket, rival, map, unseen}
  kMatch = 14502,          // {} -> {}
  kCancelMatch = 14503,    // {} -> {}
  kHeartbeat = 14504,      // {} -> {}: whoever is silent for 15 s waits no longer
  kEnsureConnect = 14505,  // {} -> {}: I am choosing
  kBattleResult = 14506,   // {ticket} -> LadderResult
  kTaskReward = 14507,     // {taskId} -> {rewards}
};

enum Push : int {
  kMatched = 2401,      // {ticket, rival: {rid, nickname, headImg, headFrame, grade}, map}
  kMatchFailed = 2402,  // {}
};

inline constexpr int kBusy = 20301;       // in a match already
inline constexpr int kMatchOver = 20302;  // that match is over
inline constexpr int kHeroTaken = 20303;  // taken, or gone home

}  // namespace qel::protocol::ladder
