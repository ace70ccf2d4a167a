/*
 * Packs the activities of the current week into lines so that no two on the same line share a day.
 * arrange() filters the config table, sorts by showIndex, cuts each run to days 1 to 7 and hangs
 * it on the first line with room, so those with a low showIndex get the upper lines first.
 */
#include "qel/gameplay/activity/view/WashingLine.h"

#include <algorithm>
#include <array>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

std::vector<WashingLine::Cloth> WashingLine::arrange(World& world) {
  const auto& time = world.get<TimeUtil>();
  const std::int64_t now = time.now();
  const int today = time.getWeek(now);
  std::vector<std::string> ids;
  for (const std::string& id : world.config().getKeysOfTable("Activity")) {
    const auto& row = world.config().row<ActivityRow>(id);
    const bool listed = row.showTab == static_cast<int>(ActivityShowTab::kInActivity);
    if (listed && row.enable == 1 && SystemKeeper(world).isConditionReached(row.clientCondition)) ids.push_back(id);
  }
  std::ranges::stable_sort(ids, [&](const std::string& one, const std::string& other) {
    return world.config().row<ActivityRow>(one).showIndex < world.config().row<ActivityRow>(other).showIndex;
  });
  std::vector<Cloth> hung;
  // For each line, the days that are covered by a cloth already.
  std::vector<std::array<bool, kDays + 1>> taken;
  for (const std::string& id : ids) {
    const ActivityWindow window = activityWindow(world, id);
    // The day of this week, from 1, on which a moment lies. Below 1 or above 7 for other weeks.
    const auto day = [&](std::int64_t at) {
      // daysBetween() gets the earlier moment first, so days in the past need the minus sign.
      return today + static_cast<int>(at < now ? -time.daysBetween(at, now) : time.daysBetween(now, at));
    };
    // `finish` itself is no longer part of the run, so the moment just before it decides the last
    // day. A run from day -1 to day 5 is cut to first 1 and last 5, and covers 5 days.
    const int first = std::max(day(window.open), 1), last = std::min(day(window.finish - 1), kDays);
    if (window.finish <= now || first > kDays || last < first) continue;
    const auto isFree = [&](const auto& days) {
      return std::none_of(days.begin() + first, days.begin() + last + 1, [](bool used) { return used; });
    };
    auto line = std::ranges::find_if(taken, isFree);
    if (line == taken.end()) line = taken.insert(taken.end(), std::array<bool, kDays + 1>{});
    std::fill(line->begin() + first, line->begin() + last + 1, true);
    hung.push_back({id, static_cast<int>(line - taken.begin()) + 1, first, last - first + 1});
  }
  return hung;
}

}  // namespace qel
