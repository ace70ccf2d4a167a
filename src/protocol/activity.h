#pragma once

#include <optional>
#include <string>

#include "protocol/Ask.h"

/// What client and server say to each other about activities, events that run for some days.
///
///   player.activities.activityMap {activity id:
///     timeStamp {openTs, finishTs (server ms), dailyReset}, todayOpen
///     taskList {task id: {taskStatus, taskValues}}: only in activities with tasks, which are rows of "ActivityTask"
///     children {activity id: the same fields}: only in activities that have parts
///     ...: further fields of the activity's type, which the model of that type reads}
///
/// An activity has an entry only while it runs.
namespace qel::protocol::activity {

inline const std::string kActivityMap = "player.activities.activityMap.";

/// What `param` holds depends on the activity's type, apart from its "doActivityType". Most types have only the
/// operation 101: {taskId} claims a task, {exchangeId, times} swaps, {answerId} answers a question, and the reply is
/// {rewards}. Further operations are described where the server handles them.
struct DoActivity {
  std::string activityId;
  // The id of the part that is meant, for activities that consist of several parts.
  std::optional<std::string> childId;
  Value param;
  FIELDS(activityId, childId, param)
};
struct AboutActivity {
  std::string activityId;
  std::optional<std::string> childId;
  FIELDS(activityId, childId)
};
inline constexpr Ask<DoActivity, Value> kDoActivity{10731};
// Makes the server update the activity's data and send what has changed.
inline constexpr Ask<AboutActivity> kActivityById{10732};

}  // namespace qel::protocol::activity
