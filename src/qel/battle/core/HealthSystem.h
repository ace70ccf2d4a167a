#pragma once

#include "qel/battle/core/BattleTypes.h"
#include "qel/battle/core/Damage.h"

namespace qel {

class BattleContext;
class Unit;

/// What a hit came to.
struct HurtResult {
  // Health lost
  double eft = 0;
  // What shields took
  double shield = 0;
  // The target dies of it.
  bool deadly = false;
};

/// Changes hit points: shields, immunity, extra lives, death, and what a hit gives back.
class HealthSystem {
 public:
  explicit HealthSystem(BattleContext& battle) : _battle(battle) {}

  /// A skill's hit. `source` may be null. No draw, but one when a blow kills a fighter with a chance to stay.
  HurtResult applyDamage(Unit* source, Unit& target, const Damage& damage, WorkId work = 0);
  /// Burning and the like: nothing is absorbed, reflected or earned by it. `kind` goes into the record.
  HurtResult applyPeriodDamage(Unit* source, Unit& target, double amount, std::string_view kind, WorkId work = 0);
  /// What was healed; full health ends it and the dead stay dead.
  double applyRecovery(Unit& target, double amount, WorkId work = 0);
  void applyInstantDeath(Unit* source, Unit& target, WorkId work = 0);
  /// After maxHp or maxHpRate changed: hit points keep their share of the full ones.
  void refreshMaxHp(Unit& target, double ratioBefore, WorkId work = 0);

 private:
  HurtResult hurt(Unit* source, Unit& target, const Damage& damage, std::string_view kind, WorkId work);
  bool survives(Unit& target);
  void die(Unit* source, Unit& target);

  BattleContext& _battle;
};

}  // namespace qel
