#pragma once

#include <functional>
#include <map>

#include "common/Value.h"

namespace qel {

class World;

/// The parts of a change to the player's data, in the order in which they are applied: first all deletions, then all
/// changes. Level parts run only when the level changes.
enum class DiffPart {
  DeletePlayer,  // the whole "del"
  DeleteShop,    // the whole "del"
  DeleteTasks,   // the whole "del"
  DeleteClubArena,
  DeleteAutoChess,
  BeforeLevel,  // what has to remember how things stood before a level-up
  BeforeLevelPractice,
  Player,  // the whole "d"
  Shop,    // the whole "d"
  TaskCenter,
  Arena,
  GroupArena,
  ClubArena,
  HeroPresents,
  StageBadges,
  EventPoints,
  SurprisePoints,
  Worship,
  Tournament,
  ClubTreasure,
  ClubTreasurePrize,
  ClubTreasureFinish,
  Supply,
  CrossArena,
  AfterLevelPractice,
  AfterLevelDiscount,
  AutoChess,
  Unlocks,  // after every diff
};

/// Who takes which part of a change to the player's data. A part that nobody takes is skipped.
///
///   client.diffParts().take(DiffPart::Arena, [&](const Value& part) { client.get<ArenaSystem>().syncDiff(part); });
class DiffParts {
 public:
  using Receiver = std::function<void(const Value& part)>;
  void take(DiffPart part, Receiver receiver);
  /// Applies an answer's "d" and "del" and then tells the screens. Nothing happens when neither is present.
  void synchronize(World& world, const Value& answer) const;

 private:
  void apply(const Value& diff, const Value& del) const;
  std::multimap<DiffPart, Receiver> _receivers;
};

}  // namespace qel
