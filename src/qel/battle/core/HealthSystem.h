#pragma once

#include "qel/battle/core/BattleTypes.h"
#include "qel/battle/core/Damage.h"

namespace qel {

class BattleContext;
class Unit;

struct HurtResult {
  // The health that the target has lost.
  double eft = 0;
  // The part of the damage that shields took.
  double shield = 0;
  // The target dies of the hit.
  bool deadly = false;
};

/// Changes hit points: shields, immunity, extra lives, death, and what a hit gives back.
class HealthSystem {
 public:
  explicit HealthSystem(BattleContext& battle) : _battle(battle) {}

  /// Applies a skill's hit. `source` is the attacker and may be null. A random number is drawn only when the damage
  /// would kill a fighter that has an `unDeadRate`.
  HurtResult applyDamage(Unit* source, Unit& target, const Damage& damage, RunId runId = 0);
  /// Applies damage that no hit does, such as burning: without absorption, reflection and rage for being injured.
  /// `kind` is its name in the record.
  HurtResult applyPeriodDamage(Unit* source, Unit& target, double amount, std::string_view kind, RunId runId = 0);
  /// Heals up to full health and returns the health gained. A fallen fighter isn't healed.
  double applyRecovery(Unit& target, double amount, RunId runId = 0);
  void applyInstantDeath(Unit* source, Unit& target, RunId runId = 0);
  /// Has to be called after maxHp or maxHpRate has changed: hit points keep their share of the maximum.
  void refreshMaxHp(Unit& target, double ratioBefore, RunId runId = 0);

 private:
  HurtResult hurt(Unit* source, Unit& target, const Damage& damage, std::string_view kind, RunId runId);
  /// Saves a fighter without hit points by an extra life or by its `unDeadRate`. False when the fighter dies. `blow` is
  /// record::Hurt::blow().
  bool trySurvive(Unit& target, RunId blow);
  void die(Unit* source, Unit& target);

  BattleContext& _battle;
};

}  // namespace qel
