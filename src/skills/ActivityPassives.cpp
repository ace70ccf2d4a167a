/*
 * Turns moments of a fight into healing, growth, rage or buffs, and adds one active skill that
 * hits all enemies. The functions keep no state between calls: whatever must last is put on
 * fighters as buffs, and a later call can look for those. Registration at the end ties each
 * function to its trigger, and it also decides whether only the fighter's own skills count.
 */
#include "skills/Passives.h"

// Skills that fighters get from activities and from the rules of the table "StageHardRule", besides their own.

namespace qel {
namespace {

// Milliseconds: longer than any fight.
constexpr double kWholeFight = 999000;

void healAfterCombos(Reaction& run) {
  // Registered without ownSkillsOnly, so the side is tested here. The share is of current health,
  // not of the maximum: a fighter with 500 left gets 50 by default.
  if (run.event.side == run.actor.side())
    applyHPRecovery1(run, run.actor, run.loadUnit(run.actor).hp * run.arg("CommonFactor1", 0.1));
}

void strongerWithTeammates(Reaction& run, double usual) {
  // Strictly more: with the default of 1, a list of two fighters is the smallest that gives the
  // buff.
  if (static_cast<double>(run.friendUnits().size()) > run.arg("CommonFactor1", 1))
    run.applyBuff(run.actor, {.display = {"HurtRateUp"}, .times = acted(1, ofActor(run.actor))},
                  {numericEffect(+attr::hurtrate, run.arg("CommonFactor2", usual))});
}

void growAfterUnique(Reaction& run) {
  constexpr Attribute kSize{"$sizefactor"};
  run.applyBuff(run.actor, {.duration = kWholeFight},
                {numericEffect(+kSize, run.arg("CommonFactor1", 0.13)),
                 numericEffect(+attr::hurtrate, run.arg("CommonFactor2", 0.025))});
  // Has to follow the buff above, because the snapshot loaded here must already contain the new
  // size factor.
  run.applyBuff(run.actor, {.duration = kWholeFight},
                {effect::resizeEffect(run.loadUnit(run.actor).custom(kSize.name))});
}

void fillRageOncePerCombo(Reaction& run) {
  constexpr const char* kFilled = "CLUBBOSSRP";
  // Count before marking: if the marker came first, the count would never be 0 and no rage would
  // be given.
  if (run.countBuffs(run.actor, kFilled) == 0) run.applyRP(run.actor, 9999);
  run.applyBuff(run.actor, {.times = endCombo(1, ofActorSide(run.actor)), .tags = {kFilled}}, {effect::statusEffect()});
}

void strengthenEnemies(Reaction& run) {
  const double factor = run.arg("CommonFactor1", 0.5);
  for (Unit* enemy : run.enemyUnits()) {
    // Taken before the buff raises the maximum: 1000 at the default factor gives 500.
    const double health = run.loadUnit(*enemy).maxHp * factor;
    run.applyBuff(*enemy, {.duration = kWholeFight},
                  {numericEffect(+attr::defrate, factor), numericEffect(+attr::maxHpRate, factor)});
    applyHPRecovery1(run, *enemy, health);
  }
}

/// Turns the actor's shields into health, and hits all enemies. The damage is twice as high at full health as at half
/// of it.
Steps everybodyOut(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(), "target");
  const double rank = cast.actor.side() == kBattleSideA ? -0.2 : 0.2;
  cast.performSkillAnimation({0, rank, 2}, "skill4");

  co_await cast.at(600);
  // The healing and the force both need values from before the shield is dispelled. With 400
  // health and a shield of 300, the healing is (40 + 300) / 2 = 170.
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  cast.applyHPRecovery(cast.actor, (self.hp * 0.1 + self.shield) / 2);
  cast.dispelBuff(cast.actor, "SHIELD");
  // 750 of 1000 health gives 1.5; below half it stays at 1.
  const double force = std::clamp(self.hp * 2 / self.maxHp, 1.0, 2.0);
  for (Unit* enemy : cast.enemyUnits())
    cast.applyHPMultiDamage(*enemy, cast.evalDamage(self, cast.loadUnit(*enemy)) * force, {{0, 0.4}, {800, 0.6}});
}

}  // namespace

void defineActivityPassives(SkillIndex& skills) {
  const std::string name = "Activity_Passive_20191024_0";
  skills.passive(name + "1", Trigger::ComboEnded, healAfterCombos);
  beforeSkills(skills, name + "2", [](Reaction& run) { strongerWithTeammates(run, 0.15); }).ownSkillsOnly();
  beforeSkills(skills, name + "3", [](Reaction& run) { strongerWithTeammates(run, 0.3); }).ownSkillsOnly();
  skills.passive(name + "4", Trigger::AfterUniqueSkill, growAfterUnique).ownSkillsOnly();
  skills.passive(name + "5", Trigger::AfterUniqueSkill, fillRageOncePerCombo).ownSkillsOnly();
  skills.passive(name + "6", Trigger::SelfEnter, strengthenEnemies);
  skills.one("SK_H020_A4_Activity", 2000, everybodyOut).cutIn("1#SK_H020_A4");
}

}  // namespace qel
