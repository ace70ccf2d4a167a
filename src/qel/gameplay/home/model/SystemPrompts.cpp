/*
 * Builds the list of prompts for what the player can do right now. Rows of the table
 * "SystemPrompt" pass if their weekday and time window fit, the player isn't done with them and
 * their function is unlocked. Those left are sorted and turned into texts with links.
 */
#include "qel/gameplay/home/model/SystemPrompts.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/ruxfight/model/RuxFightPlan.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"

namespace qel {
namespace {

/// Whether the activity runs, and something in it is left to play or to claim.
bool hasSomethingLeft(World& world, std::string_view activityId) {
  // An id that the activity list doesn't know counts as nothing left, which hides the prompt.
  const BaseActivity* activity = world.get<ActivityList>().getActivityById(activityId);
  return activity && activity->isOpen() && activity->hasRedPoint();
}

/// Whether the player has won all fights with today's team of Four Hands. Nobody can join a second team on the same
/// day.
bool isDoneWithTeam(World& world) {
  const TeamBattle today(world);
  // A player without a team today isn't done, so the prompt stays.
  return today.isHasJoinTeam() && today.isDone();
}

}  // namespace

std::vector<SystemPrompt> currentPrompts(World& world) {
  const auto& time = world.get<TimeUtil>();
  const DateTime date = time.remoteDate(time.now());
  // Seconds since midnight, to compare with the window's times: 18:30:05 gives (18 * 60 + 30) * 60
  // + 5 = 66605.
  const int now = (date.hour * 60 + date.min) * 60 + date.sec;
  std::vector<const Value*> rows;
  for (const std::string& id : world.config().getKeysOfTable("SystemPrompt")) {
    const auto row = world.config().row<"SystemPrompt">(id);
    const Value& window = row["Time"];
    const bool isToday = TimeUtil::isWeekDayInArray(time.getWeek(time.now()), row["Days"]);
    // The start belongs to the window and the end doesn't, so a prompt disappears in the very
    // second of its end.
    const bool isOn = isToday && TimeUtil::getSecByString(window["start"].view()) <= now &&
                      now < TimeUtil::getSecByString(window["end"].view());
    // Two prompts have their own test, chosen by row id. The activity test applies only to rows
    // that name an activity.
    const bool isDone = (id == "RUX_Enroll" && RuxFightPlan::isListed(world)) ||
                        (id == "TeamBattle_On" && isDoneWithTeam(world)) ||
                        (!row["Activity"].view().empty() && !hasSomethingLeft(world, row["Activity"].view()));
    if (isOn && !isDone && SystemKeeper(world).isUnlock(row["UnlockSystem"].view())) rows.push_back(&row.record());
  }
  std::ranges::sort(rows, {}, [](const Value* row) { return (*row)["DisplayOrder"].integer(); });
  std::vector<SystemPrompt> prompts;
  for (const Value* row : rows) {
    constexpr int kOwnText = 2;
    // Type 2 takes the text key from the row itself; other types share one general text. Both can
    // use the name and the end time.
    const std::string key = (*row)["PromptTextType"].integer() == kOwnText ? (*row)["Text"].text() : "SystemPrompt_On";
    // The window was compared in remoteDate()'s time, but the end passes through localClock()
    // before the player reads it.
    const Value params = Value::map({{"name", world.strings().get((*row)["SystemName"].view())},
                                     {"time", time.localClock((*row)["Time"]["end"].text())}});
    prompts.push_back({(*row)["Id"].text(), world.strings().get(key, params), (*row)["Link"].text()});
  }
  return prompts;
}

}  // namespace qel
