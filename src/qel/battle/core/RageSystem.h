#pragma once

#include <string_view>

#include "qel/battle/core/BattleTypes.h"

namespace qel {

class BattleContext;
class Unit;
struct RageChange;

/// Changes the rage of fighters and records the change.
class RageSystem {
 public:
  explicit RageSystem(BattleContext& battle) : _battle(battle) {}

  // Take rage away and give rage. Both return by how much the rage has really changed.
  double damage(Unit& target, double amount, RunId runId = 0);
  double recover(Unit& target, double amount, RunId runId = 0);
  /// Gives the rage that the fighter's rules (RageRules) have for this occasion: "killing", "injured" and so on.
  void giveFor(Unit& target, std::string_view rule, double x = 0, double y = 0, RunId runId = 0);

 private:
  void recordChange(Unit& target, const RageChange& change, std::string_view reason, RunId runId);

  BattleContext& _battle;
};

}  // namespace qel
