#include "skills/Passives.h"

// Passive skills of heroes who have no file of their own, because their other skills are plain ones.

namespace qel {
namespace {

/// Makes the burns that Mirenda causes do more damage.
void strengthenBurning(Reaction& run) {
  run.applyBuff(run.actor, {}, {numericEffect(+Attribute{"$burninghurt"}, run.arg("CommonFactor", 0.35))});
}

/// Raises Dovan's chance of critical hits by a part of the highest one on his side.
void raiseCriticalRateByBest(Reaction& run) {
  double best = 0;
  for (const Unit* unit : run.friendUnits()) best = std::max(best, run.loadUnit(*unit).critrate);
  run.applyBuff(run.actor,
                {.display = {"CritRateUp"},
                 .times = endCombo(1, ofActorSide(run.actor)),
                 .tags = {"BUFF", "CRITRATEUP", "CRITRATEUPA"}},
                {numericEffect(+attr::critrate, best * 0.3)});
}

/// Raises effect strength while there are two enemies or more, and critical strength while there are four or fewer.
void adaptToEnemyCount(Reaction& run) {
  const std::size_t enemies = run.enemyUnits().size();
  const auto keep = [&run](bool wanted, const char* display, const char* group, const char* tag,
                           const Attribute& attribute, double value) {
    if (!wanted)
      run.dispelBuff(run.actor, tag);
    else if (run.countBuffs(run.actor, tag) == 0)
      run.applyBuff(run.actor, {.display = {display}, .group = group, .limit = 1, .tags = {tag}},
                    {numericEffect(+attribute, value)});
  };
  const double strength = effectStrength(run);
  keep(enemies >= 2, "EffectStrgUp", "PASSIVEH050G1", "PASSIVEH0501", attr::effectstrg,
       run.arg("CommonFactor1", 0.2) * strength);
  keep(enemies <= 4, "CritStrgUp", "PASSIVEH050G2", "PASSIVEH0502", attr::critstrg,
       run.arg("CommonFactor2", 0.1) * strength);
}

/// The actor's row takes less damage from unique skills. In the front row the actor takes less from cards as well.
void protectRow(Reaction& run) {
  const double strength = effectStrength(run);
  for (Unit* unit : run.friendUnits(rowOf(run.actor)))
    run.applyBuff(*unit, {.display = {"UnHurtRateUp"}},
                  {numericEffect(+attr::uniqueUnhurt, run.arg("CommonFactor1", 0.05) * strength)});
  if (!frontRow(run.actor)) return;
  const double value = run.arg("CommonFactor2", 0.3) * strength;
  run.applyBuff(run.actor, {.display = {"UnHurtRateUp"}},
                {numericEffect(+attr::card1Unhurt, value), numericEffect(+attr::card2Unhurt, value),
                 numericEffect(+attr::card3Unhurt, value)});
}

}  // namespace

void defineHeroPassives(SkillIndex& skills) {
  skills.passive("PassiveSkill_H017", Trigger::SelfEnter, strengthenBurning);
  beforeUniques(skills, "PassiveSkill_H004", raiseCriticalRateByBest).ownSkillsOnly();
  skills.passive("PassiveSkill_H050", Trigger::UnitsEnter, adaptToEnemyCount)
      .triggeredBy(Trigger::UnitsDied, adaptToEnemyCount);
  skills.passive("PassiveSkill_H051", Trigger::UnitsEnter, protectRow);
}

}  // namespace qel
