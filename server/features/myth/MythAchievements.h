#pragma once

#include <string>
#include <vector>

#include "server/core/Server.h"

namespace qel {

/// What players find out about a map by doing things there: forty tasks a map, each worth some points, and prizes for
/// the points of a map and of all together.
class MythAchievements {
 public:
  explicit MythAchievements(PlayerData& player) : _player(player) {}

  /// Begins a map's tasks, with the player's first visit.
  void begin(const std::string& map);
  /// Counts a deed, and returns the tasks that are complete by it: {id, currentValue, targetValue}.
  std::vector<Value> count(const std::string& map, const Deed& deed);
  /// The same for what would have been done on floors that were passed over: rows of "DPTaskSchedule".
  std::vector<Value> countPassed(const std::string& map, const Value& schedule);
  /// Gives the prize with this number, from 1, for the points of a map; without a map, for those of all maps.
  Answer take(const std::string& map, int index);

 private:
  std::vector<Value> score(const std::string& map, const Value& before);
  PlayerData& _player;
};

}  // namespace qel
