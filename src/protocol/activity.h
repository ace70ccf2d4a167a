#pragma once

#include <string>

/// What client and server say to each other about activities: what runs this week.
///
///   player.activities.activityMap {activity id:
///     timeStamp {openTs, finishTs (server ms), dailyReset}, todayOpen
///     taskList {task id: {taskStatus, taskValues}}: of those with tasks, rows of "ActivityTask"
///     children {activity id: the same}: of those that have parts
///     ...: what its kind keeps; the model of the kind reads it}
///
/// An activity is there for as long as it runs.
namespace qel::protocol::activity {

inline const std::string kActivityMap = "player.activities.activityMap.";

enum Opcode : int {
  /// {activityId, param: {doActivityType, ...}} -> what the kind of activity answers. 101 is what most kinds need
  /// alone:
  /// to claim a task {taskId}, to swap {exchangeId, times}, to answer a question {answerId}, with {rewards}. Further
  /// operations are told where the server does them.
  kDoActivity = 10731,
  kActivityById = 10732,  // {activityId}: its data anew
  // Both take a "childId" for a part of that activity.
};

}  // namespace qel::protocol::activity
