#pragma once

#include <string>
#include <vector>

#include "server/core/Server.h"

namespace qel {

/// A player's achievements on the Moth Map: each map has forty tasks, which are worth some points. There are rewards
/// for the points of each map, and for those of all maps together.
class MythAchievements {
 public:
  explicit MythAchievements(PlayerData& player) : _player(player) {}

  /// Begins a map's tasks when the player first enters it.
  void begin(const std::string& map);
  /// Counts a deed, and returns the tasks that it has completed: {id, currentValue, targetValue}.
  std::vector<Value> count(const std::string& map, const Deed& deed);
  /// Counts what a player would have done on skipped floors, by the column "DPTaskSchedule", and returns the same as
  /// count().
  std::vector<Value> countPassed(const std::string& map, const Value& schedule);
  /// Gives the reward with this number, from 1, for the points of a map, or with an empty `map` for those of all maps.
  Answer take(const std::string& map, int index);

 private:
  std::vector<Value> score(const std::string& map, const Value& before);
  PlayerData& _player;
};

}  // namespace qel
