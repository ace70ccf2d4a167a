#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// Makes the model of an activity by its row's "Type"; for kinds without a model of their own a BaseActivity.
std::unique_ptr<BaseActivity> makeActivity(World& world, const std::string& id);
/// Gives each activity its part of the server's data, and makes the models of new ones.
void synchronizeActivities(World& world, ActivityMap& activities, const Value& map);
/// Removes activities that are over, and tells the others which of their data is deleted.
void deleteActivities(ActivityMap& activities, const Value& gone);

/// All activities that run for the player. The list updates itself when the player's data changes.
class ActivityList {
 public:
  explicit ActivityList(World& world);

  /// Null for an activity that doesn't run.
  const BaseActivity* getActivityById(std::string_view id) const;
  std::vector<const BaseActivity*> getActivitysByType(std::string_view type) const;
  std::vector<const BaseActivity*> getAll() const;

 private:
  ActivityMap _activities;
  std::vector<Connection> _connections;
};

/// The time in which an activity runs.
struct ActivityWindow {
  // Server seconds
  std::int64_t open = 0, finish = 0;
  bool holds(std::int64_t time) const { return open <= time && time < finish; }
};
/// The time of an activity's present run, or else of its next one. For an activity that never comes again, that of its
/// last run. "TimeFactor" in its row has dates, days of certain weeks, or days after the player began.
ActivityWindow activityWindow(World& world, std::string_view id);
/// The present or else the next time that the fields "Time" and "TimeFactor" of any table's row describe.
ActivityWindow windowOf(World& world, std::string_view time, const Value& factor);

}  // namespace qel
