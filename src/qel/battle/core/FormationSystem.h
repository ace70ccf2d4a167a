#pragma once

#include <vector>

#include "qel/battle/core/BattleRecords.h"
#include "qel/battle/core/BattleSetup.h"

namespace qel {

class BattleContext;
class BattlePlayer;
class Unit;

/// Where fighters stand: finds cells for them, brings them onto the field and takes them off it.
class FormationSystem {
 public:
  struct Allocation {
    int cell = 0;
    const UnitData* fighter = nullptr;
  };
  struct Allocations {
    Outcome outcome;
    std::vector<Allocation> cells;
    explicit operator bool() const { return bool(outcome); }
  };

  explicit FormationSystem(BattleContext& battle) : _battle(battle) {}

  /// Screens count the rival's cells below 0; the sign says nothing here.
  Allocations allocateCell(const BattlePlayer& player, int cell, const UnitData& fighter) const;
  bool hasRoomFor(const BattlePlayer& player, const std::vector<WaveMember>& formation) const;
  /// All members or none. One draw for each member without a choice of its own.
  Allocations allocateFormation(const BattlePlayer& player, const std::vector<WaveMember>& formation);

  std::vector<Unit*> spawn(BattlePlayer& player, const std::vector<Allocation>& cells,
                           std::optional<record::SpawnAnimation> animation);
  /// The same in two steps, for both sides at once: skills that greet or weaken rivals at the entrance shall find them.
  std::vector<Unit*> placeFighters(BattlePlayer& player, const std::vector<Allocation>& cells,
                                   std::optional<record::SpawnAnimation> animation);
  void entered(BattlePlayer& player, const std::vector<Unit*>& units);

  /// They leave once nothing holds them any more. False when the fighter is leaving already.
  bool excludeDyingFighter(Unit& unit) { return exclude(unit, true); }
  bool expelFighter(Unit& unit) { return exclude(unit, false); }
  /// Answers whether anybody left.
  bool processExcludingFighters() { return !_excluded.empty() && removeExcluded(); }
  bool arouseRevivingFighters() { return !_reviving.empty() && arouse(); }

 private:
  bool removeExcluded();
  bool arouse();
  struct Plan {
    Allocations chosen;
    // Who takes what is left.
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
