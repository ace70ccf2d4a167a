#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/practice/model/StagePracticePoint.h"

namespace qel {

/// All lessons, map by map, with the player's progress.
class StagePractices {
 public:
  struct Map {
    std::string id;
    std::vector<std::unique_ptr<StagePracticePoint>> points;
    /// The first lesson with a reward that can be claimed; null when there is none.
    StagePracticePoint* firstWithReward() const;
  };
  explicit StagePractices(World& world);

  const std::vector<Map>& maps() const { return _maps; }
  /// Whether the practice screen shows the button of a map. It does so some levels before the map is unlocked.
  bool canShow(const Map& map) const;
  SystemKeeper::Reached isUnlock(const Map& map) const;
  /// The lesson with this id; null for an unknown id.
  StagePracticePoint* getPointById(std::string_view id) const;
  /// The first unlocked lesson that the player has not passed; null when all are passed.
  StagePracticePoint* firstUnpassed() const;
  /// The lesson where the player goes on: the first with a reward to claim, or else the first to pass, or else the last
  /// unlocked one. Null while all are locked.
  StagePracticePoint* next() const;
  /// The lesson where the player goes on within one map; the map's first lesson while all are locked.
  StagePracticePoint& next(const Map& map) const;
  bool hasRedPoint() const;
  /// Whether there is a reward to claim or a lesson to pass.
  bool hasNew() const;
  /// Whether the server may unlock a lesson: the player has passed the lesson before it, and meets the conditions of
  /// its row.
  bool mayOpen(const StagePracticePoint& point) const;

 private:
  void synchronize(const Value& stageMaps);
  SystemKeeper::Reached reached(const Map& map, std::string_view condition) const;

  World& _world;
  std::vector<Map> _maps;
  Connection _syncing, _deleting;
};

}  // namespace qel
