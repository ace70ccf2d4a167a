#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/Owner.h"
#include "qel/gameplay/activity/model/BaseActivity.h"

namespace qel {

/// The model of an activity by its row's "Type"; kinds without one of their own have what every activity has.
std::unique_ptr<BaseActivity> makeActivity(World& world, const std::string& id);
/// Hands each its part of the server's data, and makes those that are new.
void synchronizeActivities(World& world, ActivityMap& activities, const Value& map);
/// Drops those that are over, and tells the others what they have lost.
void deleteActivities(ActivityMap& activities, const Value& gone);

/// All activities that run for the player. Follows the player's data by itself.
class ActivityList {
 public:
  explicit ActivityList(World& world);

  /// Null for one that does not run.
  const BaseActivity* getActivityById(std::string_view id) const;
  std::vector<const BaseActivity*> getActivitysByType(std::string_view type) const;
  std::vector<const BaseActivity*> getAll() const;

 private:
  ActivityMap _activities;
  std::vector<Connection> _connections;
};

/// When an activity runs.
struct ActivityWindow {
  // Server seconds
  std::int64_t open = 0, finish = 0;
  bool holds(std::int64_t time) const { return open <= time && time < finish; }
};
/// The time in which it runs now, or else will run next: "TimeFactor" says from when to when, on which days of which
/// weeks, or on which days after the player began. It has passed for what never comes again.
ActivityWindow activityWindow(World& world, std::string_view id);
/// The same for what other tables say in their "Time" and "TimeFactor".
ActivityWindow windowOf(World& world, std::string_view time, const Value& factor);

}  // namespace qel
