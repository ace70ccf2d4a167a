#pragma once

#include <vector>

#include "qel/battle/core/BattleRecords.h"
#include "qel/battle/core/BattleSetup.h"

namespace qel {

class BattleContext;
class BattlePlayer;
class Unit;

/// Finds cells for fighters, brings them onto the field and takes them off it.
class FormationSystem {
 public:
  /// A fighter and the cell where it will stand.
  struct Allocation {
    int cell = 0;
    const UnitData* fighter = nullptr;
  };
  struct Allocations {
    // Why there are no cells, if so.
    Outcome outcome;
    std::vector<Allocation> cells;
    explicit operator bool() const { return bool(outcome); }
  };

  explicit FormationSystem(BattleContext& battle) : _battle(battle) {}

  /// The sign of `cell` doesn't matter, because screens count the rival's cells below 0.
  Allocations allocateCell(const BattlePlayer& player, int cell, const UnitData& fighter) const;
  bool hasRoomFor(const BattlePlayer& player, const std::vector<WaveMember>& formation) const;
  /// Finds cells for all members or for none. Draws one random number for each member that takes any cell.
  Allocations allocateFormation(const BattlePlayer& player, const std::vector<WaveMember>& formation);

  std::vector<Unit*> spawn(BattlePlayer& player, const std::vector<Allocation>& cells,
                           std::optional<record::SpawnAnimation> animation);
  /// The two steps of spawn(): placeFighters() puts the fighters on the field, then triggerEntry() lets skills react.
  /// When both sides get fighters at once, all are placed first, so that these skills find their rivals.
  std::vector<Unit*> placeFighters(BattlePlayer& player, const std::vector<Allocation>& cells,
                                   std::optional<record::SpawnAnimation> animation);
  void triggerEntry(BattlePlayer& player, const std::vector<Unit*>& units);

  /// Makes a dead or an expelled fighter leave the field as soon as no running skill needs it. False when the fighter
  /// is leaving already.
  bool excludeDyingFighter(Unit& unit) { return exclude(unit, true); }
  bool expelFighter(Unit& unit) { return exclude(unit, false); }
  /// Removes the leaving fighters that no skill needs any more. False when nobody left.
  bool processExcludingFighters() { return !_excluded.empty() && removeExcluded(); }
  /// Brings back the fighters that revive. False when there are none.
  bool arouseRevivingFighters() { return !_reviving.empty() && arouse(); }

 private:
  bool removeExcluded();
  bool arouse();
  struct Plan {
    // Members that get one of the cells that they prefer.
    Allocations chosen;
    // Members that take any of the `empty` cells.
    std::vector<const UnitData*> anywhere;
    std::vector<int> empty;
  };
  Plan plan(const BattlePlayer& player, const std::vector<WaveMember>& formation) const;
  bool exclude(Unit& unit, bool dying);
  void removeExpelled(const std::vector<Unit*>& units);
  void removeDead(const std::vector<Unit*>& units);

  BattleContext& _battle;
  std::vector<Unit*> _excluded;
  std::vector<Unit*> _reviving;
};

}  // namespace qel
