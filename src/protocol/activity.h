#pragma once

#include <optional>
#include <string>

#include "protocol/Ask.h"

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

/// `param` is the kind's own: {doActivityType, ...}. 101 is what most kinds need alone: to claim a task {taskId}, to
/// swap {exchangeId, times}, to answer a question {answerId}, with {rewards}. Further operations are told where the
/// server does them.
struct DoActivity {
  std::string activityId;
  // A part of it.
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
// Brings its data up to date.
inline constexpr Ask<AboutActivity> kActivityById{10732};

}  // namespace qel::protocol::activity
