#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/practice/model/StagePracticePoint.h"

namespace qel {

/// All lessons, map by map, as the player's data tells of them.
class StagePractices {
 public:
  struct Map {
    std::string id;
    std::vector<std::unique_ptr<StagePracticePoint>> points;
    /// The first lesson whose prize waits to be taken, or null.
    StagePracticePoint* unpaid() const;
  };
  explicit StagePractices(World& world);

  const std::vector<Map>& maps() const { return _maps; }
  /// A hall's door is there for a while before it opens.
  bool canShow(const Map& map) const;
  SystemKeeper::Reached isUnlock(const Map& map) const;
  /// Null for an unknown one.
  StagePracticePoint* getPointById(std::string_view id) const;
  /// The first open one that was not passed; null when all were.
  StagePracticePoint* toLearn() const;
  /// Where the player goes on: what was learnt is paid first. Then comes what is to be learnt, else the last open one.
  StagePracticePoint* next() const;
  /// The same within one hall; its first one while all are locked.
  StagePracticePoint& next(const Map& map) const;
  bool hasRedPoint() const;
  /// Something can be taken or learnt.
  bool hasNew() const;
  /// Whether the player has got to a point, by its row: the one before it, and what else it asks for.
  bool mayOpen(const StagePracticePoint& point) const;

 private:
  void synchronize(const Value& stageMaps);
  SystemKeeper::Reached reached(const Map& map, std::string_view condition) const;

  World& _world;
  std::vector<Map> _maps;
  Connection _syncing, _deleting;
};

}  // namespace qel
