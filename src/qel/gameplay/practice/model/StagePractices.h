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
    /// The first lesson with a reward that can be taken, or null.
    StagePracticePoint* firstWithReward() const;
  };
  explicit StagePractices(World& world);

  const std::vector<Map>& maps() const { return _maps; }
  /// Whether a map has a button. The button shows for some levels before the map unlocks.
  bool canShow(const Map& map) const;
  SystemKeeper::Reached isUnlock(const Map& map) const;
  /// Null for an unknown id.
  StagePracticePoint* getPointById(std::string_view id) const;
  /// The first open lesson that the player has not passed; null when he has passed all of them.
  StagePracticePoint* firstUnpassed() const;
  /// The lesson where the player goes on: one with a reward to take, else one to pass, else the last open one.
  StagePracticePoint* next() const;
  /// The lesson where the player goes on within one map; its first one while all are locked.
  StagePracticePoint& next(const Map& map) const;
  bool hasRedPoint() const;
  /// Whether the player can take a reward or pass a lesson.
  bool hasNew() const;
  /// Whether a lesson can be opened: the player has passed the one before it, and meets the conditions of its row.
  bool mayOpen(const StagePracticePoint& point) const;

 private:
  void synchronize(const Value& stageMaps);
  SystemKeeper::Reached reached(const Map& map, std::string_view condition) const;

  World& _world;
  std::vector<Map> _maps;
  Connection _syncing, _deleting;
};

}  // namespace qel
