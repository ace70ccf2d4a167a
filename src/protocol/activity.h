#pragma once

#include <string>

/// What client and server say to each other about activities: what runs this week.
///
///   player.activities.activityMap {activity id:
///     timeStamp {openTs, finishTs (server ms), dailyReset}, todayOpen
///     taskList {task id: {taskStatus, taskValues}}: of those with tasks, rows of "ActivityTask"
///     exchangeAmount {exchange id: times left}, remindExchangeId [ids]
///     ...: what other kinds keep}
///
/// An activity is there for as long as it runs.
namespace qel::protocol::activity {

inline const std::string kActivityMap = "player.activities.activityMap.";

enum Opcode : int {
  /// {activityId, param: {doActivityType, ...}} -> what the kind of activity answers. 101 claims a task {taskId} or an
  /// exchange {exchangeId}, with {rewards}.
  kDoActivity = 10731,
  kActivityById = 10732,  // {activityId}: its data anew
};

}  // namespace qel::protocol::activity
