#pragma once

#include <string>
#include <vector>

#include "server/core/Server.h"

namespace qel {

/// What players find out about a map by doing things there: forty tasks a map, each worth some points, and prizes for
/// the points of a map and of all together.
class MythFinds {
 public:
  explicit MythFinds(PlayerData& player) : _player(player) {}

  /// From the first visit to a map on, everything there counts.
  void begin(const std::string& map);
  /// Answers those that are complete now: {id, currentValue, targetValue}.
  std::vector<Value> count(const std::string& map, const Deed& deed);
  /// The same for what would have been done on floors that were passed over: rows of "DPTaskSchedule".
  std::vector<Value> countPassed(const std::string& map, const Value& schedule);
  /// The prize at a place, from 1; without a map, of all maps.
  Answer take(const std::string& map, int index);

 private:
  std::vector<Value> score(const std::string& map, const Value& before);
  PlayerData& _player;
};

}  // namespace qel
