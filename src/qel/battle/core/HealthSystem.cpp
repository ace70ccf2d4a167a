/*
 * Changes hit points through damage, healing and instant death, and records the changes. Hits and
 * periodic damage both go through hurt(), where shields take their part before health does; at 0
 * hit points trySurvive() may leave the fighter 1, otherwise die() follows. applyDamage() adds
 * rage, absorption and reflection, which periodic damage doesn't have. die() doesn't take the
 * fighter off the field but hands it to the formation system, which does so later.
 */
#include "qel/battle/core/HealthSystem.h"

#include "common/Number.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleSkillSystem.h"
#include "qel/battle/core/FormationSystem.h"
#include "qel/battle/core/RageSystem.h"
#include "qel/battle/core/Unit.h"

namespace qel {

HurtResult HealthSystem::applyDamage(Unit* source, Unit& target, const Damage& damage, RunId runId) {
  const HurtResult result = hurt(source, target, damage, "", runId);
  // When immunity or shields have kept off the whole hit, there is no rage and nothing to absorb
  // or reflect.
  if (result.eft <= 0) return result;
  // Rage depends on the share of health lost: 50 of a maximum of 200 passes 0.25.
  _battle.rage().giveFor(target, "injured", result.eft / target.health.maximum(), 0, runId);
  if (!source || !source->isAlive()) return result;

  // Reflected damage isn't reflected again; otherwise two fighters could go on for ever.
  const double absorbed =
      floorFixed(result.eft * std::clamp(source->attributes.absorption.value(), 0.0, rules::kMaxReturned));
  if (absorbed > 0) {
    const double before = source->health.hp;
    source->health.hp = std::min(source->health.maximum(), before + absorbed);
    if (source->health.hp > before)
      _battle.record(*source, record::Absorb{source->health.hp - before, source->health.hp, runId});
  }
  const double returned =
      floorFixed(result.eft * std::clamp(target.attributes.reflection.value(), 0.0, rules::kMaxReturned));
  // Comes after absorption, so that healing can save the attacker from the returned damage. A
  // target that this hit has killed still gives its share back.
  if (returned > 0) {
    const HurtResult back = hurt(&target, *source, {returned}, "REFLECTED", runId);
    _battle.record(*source,
                   record::Reflected{back.eft, source->health.hp, source->health.shield(), target.id(), runId});
  }
  return result;
}

HurtResult HealthSystem::applyPeriodDamage(Unit* source, Unit& target, double amount, std::string_view kind,
                                           RunId runId) {
  return hurt(source, target, {amount}, kind, runId);
}

HurtResult HealthSystem::hurt(Unit* source, Unit& target, const Damage& damage, std::string_view kind, RunId runId) {
  HurtResult result;
  // Written as a negation so that NaN is turned away too.
  if (!target.isAlive() || !(damage.value > 0)) return result;
  record::Hurt hurt;
  hurt.raw = std::max(1.0, floorFixed(damage.value));
  hurt.crit = damage.crit;
  hurt.block = damage.block;
  hurt.kind = kind;
  hurt.act = runId;
  hurt.immune = target.hasStatus(Status::DamageImmunity);

  if (!hurt.immune) {
    double left = hurt.raw;
    // Shields are used up in their order: a hit of 100 on shields of 30 and 50 leaves 20 for
    // health. An empty shield stays in the list with 0.
    for (Health::Shield& shield : target.health.shields) {
      const double taken = std::min(shield.value, left);
      shield.value -= taken;
      left -= taken;
      result.shield += taken;
    }
    const double before = target.health.hp;
    target.health.hp = std::max(0.0, before - left);
    result.deadly = target.health.hp <= 0 && !trySurvive(target, hurt.blow());
    // Taken after trySurvive(), which may have set the health to 1. A hit of 100 on 30 hit points
    // gives 30 when deadly and 29 when survived, never 100.
    result.eft = before - target.health.hp;
  }
  hurt.eft = result.eft;
  hurt.val = target.health.hp;
  hurt.shield = result.shield;
  hurt.deadly = result.deadly;
  // Recorded before die(), so that the hit stands ahead of everything its death sets off.
  _battle.record(target, std::move(hurt));
  if (result.deadly) die(source, target);
  return result;
}

// Extra lives are spent before the chance is tried, and a number is drawn only when no life is
// left. The chance can succeed once in all; a failed draw doesn't use it up.
bool HealthSystem::trySurvive(Unit& target, RunId blow) {
  Health& health = target.health;
  // What saves from a skill's first deadly hit also saves from its others.
  if (!health.survived.contains(blow)) {
    const auto lives = std::ranges::find_if(health.lives, [](const auto& some) { return some.left > 0; });
    if (lives != health.lives.end())
      --lives->left;
    else if (target.data().unDeadRate > 0 && !health.undeadUsed && probTest(target.data().unDeadRate, _battle.random))
      health.undeadUsed = true;
    else
      return false;
    // A blow of 0 isn't remembered, or all later damage with 0 would be survived as well.
    if (blow) health.survived.insert(blow);
  }
  health.hp = 1;
  return true;
}

// `dying` is set before anything else runs, so damage from the triggers can't start a second
// death. The fighter's actions are stopped before its last trigger, and it is queued for removal
// after that. Only a kill on the other side brings rage and energy.
void HealthSystem::die(Unit* source, Unit& target) {
  if (target.dying) return;
  target.dying = true;
  target.health.hp = 0;
  _battle.skills().stopActionsOf(target, "abort");
  _battle.skills().retargetSkills(target);
  TriggerData data;
  data.actor = &target;
  data.target = source;
  _battle.skills().trigger(Trigger::SelfWillDie, data);
  _battle.formation().excludeDyingFighter(target);
  if (!source || source->side() == target.side()) return;
  _battle.rage().giveFor(*source, "killing", 1);
  if (source->owner().setup().energy.killRecover > 0)
    source->owner().gainEnergy(source->owner().setup().energy.killRecover);
}

// Returns what was really gained: 20 for a fighter with 95 of 100 gives 5. The record holds both
// numbers.
double HealthSystem::applyRecovery(Unit& target, double amount, RunId runId) {
  if (!target.isAlive() || !(amount >= 1)) return 0;
  const double before = target.health.hp;
  const double raw = floorFixed(amount);
  target.health.hp = std::min(target.health.maximum(), before + raw);
  if (target.health.hp == before) return 0;
  _battle.record(target, record::Cured{raw, target.health.hp - before, target.health.hp, runId});
  return target.health.hp - before;
}

// Passes by shields and immunity, but an extra life or the chance in trySurvive() still saves the
// fighter.
void HealthSystem::applyInstantDeath(Unit* source, Unit& target, RunId runId) {
  if (!target.isAlive()) return;
  target.health.hp = 0;
  const bool deadly = !trySurvive(target, runId);
  _battle.record(target, record::InstantDeath{deadly, target.health.hp, runId});
  if (deadly) die(source, target);
}

// `ratioBefore` has to be taken before the maximum changes. With 0.5 and a new maximum of 200, the
// fighter has 100; a living one keeps at least 1.
void HealthSystem::refreshMaxHp(Unit& target, double ratioBefore, RunId runId) {
  if (target.health.hp <= 0) return;
  const double maximum = target.health.maximum();
  target.health.hp = std::clamp(floorFixed(maximum * ratioBefore), 1.0, maximum);
  _battle.record(target, record::MaxHpChanged{target.health.hp, maximum, runId});
}

}  // namespace qel
