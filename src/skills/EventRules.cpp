#include "skills/CursedFire.h"
#include "skills/Passives.h"

// Passive skills that fighters have in the battles of an event. Some make a hurt fighter turn into another hero, some
// revive it, some let it use its unique skill twice.

namespace qel {
namespace {

// Milliseconds: longer than any battle.
constexpr double kWholeFight = 999000;

/// How a fighter turns into another hero when it is hurt.
struct FormChange {
  const char* name;
  // The fighter changes when it has less than this share of its health.
  double below;
  // The fighter changes only after skills of enemies.
  bool byEnemies;
  const char* line;
  const char* state;
  Run::Look look;
  double rage;
};
const FormChange kFormChanges[] = {
    {"TO_H210",
     0.8,
     false,
     "EGGS_ACTIVITY_H010",
     "HERO_H210",
     {"Model_H210", 14, "SECT6", {"GANK", "SECT6", "FEMALE", "TEAM23", "H210", "HERO", "WOLF"}},
     1000},
    {"TO_H010",
     0.2,
     true,
     "EGGS_ACTIVITY_H210",
     "HERO_H010",
     {"Model_H010", 13, "SECT2", {"GANK", "SECT2", "FEMALE", "TEAM4", "H010", "HERO", "TIGER", "ASSASSIN"}},
     0},
};

void changeFormWhenHurt(Reaction& run, const FormChange& change) {
  if (change.byEnemies && isSkillOfOwnSide(run)) return;
  if (!run.actor.isAlive() || run.countBuffs(run.actor, change.name)) return;
  if (run.loadUnit(run.actor).hpRatio >= change.below) return;
  run.applyBuff(run.actor, {.duration = kWholeFight, .tags = {change.name}}, {statusEffect()});
  run.speak(run.actor, change.line, 3000, 1000);
  run.transfigure(run.actor, change.state, change.look);
  if (change.rage > 0) run.applyRP(run.actor, change.rage);
}

struct Revival {
  const char* name;
  double hp, ratio;
};
constexpr Revival kRevivals[] = {{"revival_once", 1, 0}, {"revival_once_10", 0, 0.1}, {"revival_once_20", 0, 0.2}};

/// Uses the unique skill a second time. The end of the second run only removes the mark, so that the next unique skill
/// comes twice again.
void playTwice(Reaction& run) {
  constexpr const char* kTwice = "twice_unique";
  if (run.dispelBuff(run.actor, kTwice)) return;
  run.applyBuff(run.actor, {.duration = kWholeFight, .tags = {kTwice}}, {statusEffect()});
  if (run.enemyUnits().empty()) run.dispelBuff(run.actor, kTwice);
  run.execActiveSkill(run.actor, SkillKind::Unique);
}

void healForKills(Reaction& run) {
  if (killedEnemies(run) > 0) run.applyHPRecovery(run.actor, 0.1 * run.loadUnit(run.actor).maxHp);
}

}  // namespace

void defineEventRules(SkillIndex& skills) {
  for (const FormChange& change : kFormChanges)
    afterSkills(skills, change.name, [&change](Reaction& run) { changeFormWhenHurt(run, change); });
  for (const Revival& revival : kRevivals)
    skills.passive(revival.name, Trigger::SelfEnter, [&revival](Reaction& run) {
      run.applyBuff(run.actor, {}, {revivalEffect(revival.hp, revival.ratio)});
    });
  skills.passive("twice_unique", Trigger::AfterUniqueSkill, playTwice).ownSkillsOnly();
  skills.passive("enter_cursed_fire", Trigger::SelfEnter, [](Reaction& run) {
    for (Unit* enemy : run.enemyUnits()) applyCursedFire(run, *enemy, 0.1);
  });
  afterSkills(skills, "kill_recover_hp", healForKills).ownSkillsOnly();
}

}  // namespace qel
