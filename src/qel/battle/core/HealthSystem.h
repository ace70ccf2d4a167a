#pragma once

#include "qel/battle/core/BattleTypes.h"
#include "qel/battle/core/Damage.h"

namespace qel {

class BattleContext;
class Unit;

struct HurtResult {
  // Health lost
  double eft = 0;
  // What shields took
  double shield = 0;
  // The target dies of the hit.
  bool deadly = false;
};

/// Changes hit points: shields, immunity, extra lives, death, and what a hit gives back.
class HealthSystem {
 public:
  explicit HealthSystem(BattleContext& battle) : _battle(battle) {}

  /// Applies a skill's hit. `source` may be null. Draws one random number only when the hit would kill a fighter that
  /// has an `unDeadRate`.
  HurtResult applyDamage(Unit* source, Unit& target, const Damage& damage, RunId runId = 0);
  /// Applies damage of burning and the like. It gives no absorption, no reflection and no rage for being injured.
  /// `kind` goes into the record.
  HurtResult applyPeriodDamage(Unit* source, Unit& target, double amount, std::string_view kind, RunId runId = 0);
  /// Heals up to full health and returns the health gained. The dead stay dead.
  double applyRecovery(Unit& target, double amount, RunId runId = 0);
  void applyInstantDeath(Unit* source, Unit& target, RunId runId = 0);
  /// Has to be called after maxHp or maxHpRate has changed: hit points keep their share of the maximum.
  void refreshMaxHp(Unit& target, double ratioBefore, RunId runId = 0);

 private:
  HurtResult hurt(Unit* source, Unit& target, const Damage& damage, std::string_view kind, RunId runId);
  bool trySurvive(Unit& target);
  void die(Unit* source, Unit& target);

  BattleContext& _battle;
};

}  // namespace qel
