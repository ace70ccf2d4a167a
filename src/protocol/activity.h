#pragma once

#include <string>

/// What client and server say to each other about activities: what runs this week.
///
///   player.activities.activityMap {activity id:
///     timeStamp {openTs, finishTs (server ms), dailyReset}, todayOpen
///     taskList {task id: {taskStatus, taskValues}}: of those with tasks, rows of "ActivityTask"
///     exchangeAmount {exchange id: times left}, remindExchangeId [ids]
///     rankScore, obtainedRewards {score: 1 when reached}, curScore, curRank, closeTime (server ms): of rankings
///     currQuestId, currQuestState, answerId, rewardProgress (questions answered): of questions
///     scratchStatus, result {outcomeId, goodDesc, badDesc, rewardId}, totalScratchNum, isAutoScratch: of scratch cards
///     freeDrawTimes, payDrawTimes, freeEndTime, drawNotObtainType, rewards, isRewardDoubled: of odd stones
///     curTimes (plays left), buyTimes, highestScore, totalScore, isLimitReward, step (board or show): of mini games
///     rewardStatus {order: 2 when taken, 0 again on a new day}: of free stamina
///     children {activity id: the same}: of those that have parts
///     ...: what other kinds keep}
///
/// An activity is there for as long as it runs.
namespace qel::protocol::activity {

inline const std::string kActivityMap = "player.activities.activityMap.";

enum Opcode : int {
  /// {activityId, param: {doActivityType, ...}} -> what the kind of activity answers. 101 claims a task {taskId}, swaps
  /// {exchangeId, times} or answers a question {answerId}, with {rewards}; scratch cards and stones have operations
  /// from
  /// 101 to 104, told where the server does them.
  kDoActivity = 10731,
  kActivityById = 10732,  // {activityId}: its data anew
  // Both take a "childId" for a part of that activity.
};

}  // namespace qel::protocol::activity
