/*
 * Keeps the models of the player's activities in step with the server's data, and works out when
 * activities run. ActivityList listens to deletions and changes of "activities.activityMap";
 * changes create, replace or update models, while deletions remove them or tell them which data is
 * gone. New models come from a table of types that is built once from models.inc, with
 * BaseActivity for types it lacks. windowOf() doesn't need the list: it turns the time fields of a
 * row into server seconds.
 */
#include "qel/gameplay/activity/model/ActivityList.h"

#include <algorithm>
#include <map>
#include <stdexcept>
#include <utility>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/activity/model/headers.inc"  // of every *Activity.h, written by CMake
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {

namespace {

using Make = std::unique_ptr<BaseActivity> (*)(World&, const std::string&);
// The functions that create models, by the "Type" of the activity's row.
using Makers = std::map<std::string_view, Make>;

template <class Kind>
std::unique_ptr<BaseActivity> make(World& world, const std::string& id) {
  return std::make_unique<Kind>(world, id);
}

template <class Kind>
void addTo(Makers& makers) {
  // emplace() leaves an existing entry alone and reports false, so a type claimed twice throws and
  // doesn't silently go to the first model. The keys are views, so the texts in kTypes must live
  // as long as the map.
  for (const std::string_view type : Kind::kTypes)
    if (!makers.emplace(type, make<Kind>).second)
      throw std::logic_error("Two models serve activities of the type " + std::string(type));
}

const Makers& makers() {
  // Built at the first call and then shared. A duplicate type therefore shows up when the first
  // activity is made.
  static const Makers all = [] {
    Makers makers;
#define MODEL(Kind) addTo<Kind>(makers);
#include "qel/gameplay/activity/model/models.inc"
#undef MODEL
    return makers;
  }();
  return all;
}

}  // namespace

std::unique_ptr<BaseActivity> makeActivity(World& world, const std::string& id) {
  const auto found = makers().find(world.config().row<ActivityRow>(id).type);
  return found == makers().end() ? make<BaseActivity>(world, id) : found->second(world, id);
}

void synchronizeActivities(World& world, ActivityMap& activities, const Value& map) {
  for (const auto& [key, data] : map.members()) {
    const std::string id(key);
    // The server may have activities that are newer than this client's tables.
    if (!world.config().find<ActivityRow>(id)) continue;
    // For a new id this inserts a null pointer, which the check below recognises and fills.
    auto& activity = activities[id];
    // A player who was away between two runs gets only the data of the new run. Nothing of the old run may remain.
    const Value& opens = data["timeStamp"]["openTs"];
    // A new run needs a known start (-1 means none) and an "openTs" that differs from it. With a
    // start of 1000, data with 2000 replaces the model, while data without "openTs" only updates
    // it. Replacing destroys the old model, and pointers to it with it.
    const bool anew =
        activity && activity->getStartTime() != -1 && opens.present() && opens.integer() != activity->getStartTime();
    if (!activity || anew) activity = makeActivity(world, id);
    activity->synchronize(data);
  }
}

void deleteActivities(ActivityMap& activities, const Value& gone) {
  for (const auto& [id, deleted] : gone.members()) {
    const auto found = activities.find(id);
    // Ids without a model are passed over, such as those that synchronizeActivities() skipped for
    // want of a row.
    if (found == activities.end()) continue;
    if (deleted.isMap())
      found->second->syncDeleteData(deleted);
    else
      activities.erase(found);
  }
}

ActivityList::ActivityList(World& world) {
  auto& player = world.get<PlayerSync>();
  // Both handlers reach the models through this, so the list must stay at its address while they
  // are connected.
  _connections.push_back(
      player.onDelete("activities.activityMap", [this](const Value& gone) { deleteActivities(_activities, gone); }));
  _connections.push_back(player.onChange(
      "activities.activityMap", [this, &world](const Value& map) { synchronizeActivities(world, _activities, map); }));
}

const BaseActivity* ActivityList::getActivityById(std::string_view id) const {
  const auto found = _activities.find(id);
  return found == _activities.end() ? nullptr : found->second.get();
}

std::vector<const BaseActivity*> ActivityList::getActivitysByType(std::string_view type) const {
  std::vector<const BaseActivity*> list = getAll();
  // Filtering keeps the order by show index that getAll() made.
  std::erase_if(list, [&](const BaseActivity* activity) { return activity->getType() != type; });
  return list;
}

std::vector<const BaseActivity*> ActivityList::getAll() const {
  std::vector<const BaseActivity*> list;
  for (const auto& [id, activity] : _activities) list.push_back(activity.get());
  // Activities with the same index keep the order of the map.
  std::ranges::stable_sort(
      list, [](const auto* one, const auto* other) { return one->getShowIndex() < other->getShowIndex(); });
  return list;
}

ActivityWindow activityWindow(World& world, std::string_view id) {
  const auto& row = world.config().row<ActivityRow>(id);
  return windowOf(world, row.time, row.timeFactor);
}

// A factor that is no map, or names goals, gives a window from 0 to 0, for which holds() is false
// at any time.
ActivityWindow windowOf(World& world, std::string_view kind, const Value& factor) {
  const auto& time = world.get<TimeUtil>();
  const auto stamp = [&](const Value& text) { return time.remoteTime(TimeUtil::parseDateTime(text.view())); };
  // Rows with "inheritPoint" name goals to reach, not dates.
  if (!factor.isMap() || factor.has("inheritPoint")) return {};
  // "day" counts from 1, so day 3 with 2 days opens two days after the first and finishes four
  // days after it.
  const auto daysFrom = [&factor](std::int64_t first) {
    const std::int64_t open = first + (factor["day"].integer(1) - 1) * TimeUtil::kDaySeconds;
    return ActivityWindow{open, open + factor["days"].integer(7) * TimeUtil::kDaySeconds};
  };
  // Days and weeks are counted from a Monday long ago, at 05:00.
  constexpr std::int64_t kDay = TimeUtil::kDaySeconds, kWeek = 7 * kDay;
  const std::int64_t monday = time.remoteTime(TimeUtil::parseDateTime("2020-01-06 05:00:00"));
  // The creation time is in milliseconds and is rounded down to the last 05:00. A player who began
  // at 04:00 thus belongs to the day before.
  if (kind == "REGISTER") return daysFrom(monday + (world.get<Player>().getCreateTime() / 1000 - monday) / kDay * kDay);
  if (kind != "WEEK") return {stamp(factor["start"].at(0)), stamp(factor["end"])};

  // At least 1, as the cycle is a divisor below.
  const std::int64_t cycle = std::max<std::int64_t>(factor["cycle"].integer(1), 1);
  // An activity that began some weeks ago may still run.
  std::int64_t week = (time.now() - monday) / kWeek - cycle;
  // Takes the first matching week whose window isn't over, so a present run wins over the next.
  // With a cycle of 4, week 2 and now in week 10, the search starts at 6; a run of 7 days from
  // there is over, so week 10 is returned.
  for (;; ++week) {
    if (week % cycle != factor["week"].integer() % cycle) continue;
    const ActivityWindow window = daysFrom(monday + week * kWeek);
    if (window.finish > time.now()) return window;
  }
}

}  // namespace qel
