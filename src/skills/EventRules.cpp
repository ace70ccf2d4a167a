#include "skills/CursedFire.h"
#include "skills/Passives.h"

// Passive skills that fighters have in the battles of an event. Some turn into another hero when they are hurt, some
// revive, some use their unique skill twice.

namespace qel {
namespace {

constexpr double kAllFight = 999000;

struct Turning {
  const char* name;
  // The fighter turns when it has less than this share of its health.
  double below;
  // Only skills of enemies make the fighter turn.
  bool byEnemies;
  const char* line;
  const char* state;
  Run::Look look;
  double rage;
};
const Turning kTurnings[] = {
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

void turnWhenHurt(Reaction& run, const Turning& turning) {
  if (turning.byEnemies && isSkillOfOwnSide(run)) return;
  if (!run.actor.isAlive() || run.countBuffs(run.actor, turning.name)) return;
  if (run.loadUnit(run.actor).hpRatio >= turning.below) return;
  run.applyBuff(run.actor, {.duration = kAllFight, .tags = {turning.name}}, {statusEffect()});
  run.speak(run.actor, turning.line, 3000, 1000);
  run.transfigure(run.actor, turning.state, turning.look);
  if (turning.rage > 0) run.applyRP(run.actor, turning.rage);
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
  run.applyBuff(run.actor, {.duration = kAllFight, .tags = {kTwice}}, {statusEffect()});
  if (run.enemyUnits().empty()) run.dispelBuff(run.actor, kTwice);
  run.execActiveSkill(run.actor, SkillKind::Unique);
}

void liveOnVictims(Reaction& run) {
  if (felledEnemies(run) > 0) run.applyHPRecovery(run.actor, 0.1 * run.loadUnit(run.actor).maxHp);
}

}  // namespace

void defineEventRules(SkillIndex& skills) {
  for (const Turning& turning : kTurnings)
    afterSkills(skills, turning.name, [&turning](Reaction& run) { turnWhenHurt(run, turning); });
  for (const Revival& revival : kRevivals)
    skills.passive(revival.name, Trigger::SelfEnter, [&revival](Reaction& run) {
      run.applyBuff(run.actor, {}, {revivalEffect(revival.hp, revival.ratio)});
    });
  skills.passive("twice_unique", Trigger::AfterUniqueSkill, playTwice).ownSkillsOnly();
  skills.passive("enter_cursed_fire", Trigger::SelfEnter, [](Reaction& run) {
    for (Unit* enemy : run.enemyUnits()) applyCursedFire(run, *enemy, 0.1);
  });
  afterSkills(skills, "kill_recover_hp", liveOnVictims).ownSkillsOnly();
}

}  // namespace qel
