/*
 * Turns Hestrel's defence and attack into shields, and her shield into damage. Her skills take a
 * snapshot of her before they hit, so a shield given during a skill doesn't raise that skill's own
 * hits. Every hit goes through strike(), which lets the share of the shield count in cards and
 * unique skills alike. The reactions are tied to the first card but answer events of the fight.
 * Several extras need a number in the skill's row and are left out at 0.
 */
#include "skills/Myth.h"
#include "skills/Passives.h"

// Skills of Hestrel (H005) on the myth map. She gives shields to herself, her column and fighters with the tag
// MythHERO, and her own shield adds to her damage.

namespace qel {
namespace {

constexpr const char* kHero = "MythHERO";

// `usual` counts only if the row has no shieldFactor1, and effect strength counts twice. A defence
// of 1000, the factor 0.75 and an effect strength of 0.1 give 1000 * 0.75 * 1.2 = 900, plus
// shieldFactor2.
double shieldValue(const Cast& cast, const UnitSnapshot& self, double usual) {
  return self.def * cast.arg("shieldFactor1", usual) * (1 + 2 * self.effectstrg) + cast.arg("shieldFactor2", 0);
}

// `more` goes in before addMythBonuses(), so the bonuses work on the sum. The enemy is read here,
// after any daze by the caller, while `self` is the caller's earlier snapshot.
void strike(Cast& cast, const UnitSnapshot& self, Unit& enemy, double more, const Hits& hits) {
  Damage damage = cast.evalDamage(self, cast.loadUnit(enemy));
  damage.value += more;
  addMythBonuses(cast, damage, self, cast.arg("Myth_M03_opbuff_10", 0) + cast.arg("shield_damage", 0));
  cast.applyHPMultiDamage(enemy, damage, hits);
}

struct CardSkill {
  const char* name;
  const char* animation;
  // Milliseconds: how long the skill lasts, when it hits first, and when Hestrel gives herself a shield.
  double duration, hitTime, shieldTime;
  // Offsets from hitTime, not from the beginning: the first card's last hit comes at 133 + 1200 =
  // 1333, just before its shield at 1340.
  Hits hits;
  double rage;
  bool shieldsColumn;
};
// The defined skills keep references to these rows, so the table has to outlive them and can't
// become a local variable.
const CardSkill kCardSkills[] = {
    {"Myth_H005_A1", "skill1", 1734, 133, 1340, evenly({0, 400, 800, 1200}), 0, false},
    {"Myth_H005_A2", "skill2", 1800, 166, 1440, evenly({0, 400, 533, 1233}), 100, false},
    {"Myth_H005_A3", "skill3", 1800, 300, 1440, evenly({0, 167, 567, 900}), 0, true},
};

/// Plays one of Hestrel's three cards: hits the target, may daze it, and may give her a shield.
Steps playCardSkill(Cast& cast, const CardSkill& card) {
  cast.approach({-0.8, 0}, card.animation);
  co_await cast.at(card.hitTime);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  // The daze comes before the hits, so that a target dazed by this very card already counts as
  // dazed.
  applyCardDaze(cast);
  if (card.shieldsColumn) {
    for (Unit* friendly : cast.friendUnits(colOf(cast.actor)))
      giveBareMythShield(cast, *friendly, shieldValue(cast, self, 0.75));
    // Only Hestrel gets what the row adds to a shield; the rest of her column keeps the bare one.
    strengthenMythShield(cast, cast.actor);
  }
  strike(cast, self, cast.target, 0, card.hits);
  if (card.rage > 0) cast.applyRP(cast.actor, card.rage);

  co_await cast.at(card.shieldTime);
  if (const double factor = cast.arg("energy_shield_wenro", 0); factor > 0)
    giveMythShield(cast, cast.actor, cast.loadUnit(cast.actor).atk * factor);
}

/// Gives Hestrel a shield and hits the target's column. The shield from before adds to the damage.
Steps wholeRoof(Cast& cast) {
  const Selector inFront = colOf(cast.target) && frontRow, behind = colOf(cast.target) && !frontRow;
  cast.assignRoles(cast.enemyUnits(inFront), "target1");
  cast.assignRoles(cast.enemyUnits(behind), "target2");
  const double ranks = cast.enemyUnits(inFront).empty() ? -2.3 : -1.3;
  cast.runTo(cast.target, {ranks, 0}, "skill4");

  co_await cast.at(666);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  applyBuffDazeRPUp(cast, cast.target, cast.arg("Myth_M03_opbuff_9", 0));
  // This shield comes too late for these hits, which count the one from before.
  giveMythShield(cast, cast.actor, shieldValue(cast, self, 3.6));
  // Each enemy takes the full earlier shield as extra damage, and strike() adds its share on top.
  // The last hit behind lands at 666 + 1133 = 1799, when the next step begins.
  for (Unit* enemy : cast.enemyUnits(inFront)) strike(cast, self, *enemy, self.shield, evenly({0, 133, 300, 433, 633}));
  for (Unit* enemy : cast.enemyUnits(behind))
    strike(cast, self, *enemy, self.shield, evenly({433, 633, 733, 1000, 1133}));

  co_await cast.at(1799);
  // Read once, with the new shield in it. The shares, the reflection and the balance all use this
  // number, even if a step in between changes her shield.
  const double shield = cast.loadUnit(cast.actor).shield;
  if (const double share = cast.arg("Unique_shield_wenro", 0); share > 0)
    for (Unit* hero : cast.friendUnits(marked({kHero}))) giveMythShield(cast, *hero, shield * share);
  // With the number 0.1 she gets a reflection of 0.35 if she has a shield left, otherwise 0.25.
  if (const double more = cast.arg("Unique_reflection", 0); more > 0)
    cast.applyBuff(cast.actor, {.display = {"DefUp"}, .duration = 32000, .tags = {"BUFF", "DEFUP", "REFLECTIONB"}},
                   {numericEffect(+attr::reflection, 0.25 + (shield > 0 ? more : 0))});
  if (const double block = cast.arg("Unique_stronger", 0); block > 0)
    for (Unit* friendly : cast.friendUnits())
      cast.applyBuff(*friendly,
                     {.display = {"BlockRateUp"}, .duration = 20000, .tags = {"DEFUP", "BUFF", "BLOCKRATEUPA"}},
                     {numericEffect(+attr::blockrate, block)});
  balanceMythShields(cast, shield, kHero);
}

// --- reactions to events

void shieldHeroes(Reaction& run) {
  const double factor = run.arg("atk_shield", 0);
  if (factor <= 0) return;
  const double value = run.loadUnit(run.actor).atk * factor;
  giveMythShield(run, run.actor, value);
  for (Unit* hero : run.friendUnits(marked({kHero}))) giveMythShield(run, *hero, value);
}

// The less health she has, the stronger the buff: at 40% health the number 0.5 gives 0.1 + 0.6 *
// 0.5 = 0.4. It doesn't matter whose skill has ended.
void strengthenBlocksByLostHealth(Reaction& run) {
  const double factor = run.arg("hp_blockStrg", 0);
  if (factor <= 0) return;
  run.applyBuff(run.actor, {.display = {"BlockStrgUp"}, .group = "MYTHH005BLOCK", .limit = 1},
                {numericEffect(+attr::blockstrg, 0.1 + (1 - run.loadUnit(run.actor).hpRatio) * factor)});
}

// Her block rate is the chance to lower the attacker's attack for one act. Without the number
// there is no draw. This draw comes before those of helpTargetedOwner(); swapping them would
// change what the same random numbers lead to.
void weakenAttacker(Reaction& run) {
  if (!isAimedAtOwner(run)) return;
  const double weaken = run.arg("BlockRate_AtkWeaken", 0);
  if (weaken > 0 && run.probTest(run.loadUnit(run.actor).blockrate))
    run.applyBuff(*run.event.actor, {.display = {"AtkDown"}, .times = acted(1, ofActor(*run.event.actor))},
                  {numericEffect(-attr::atkrate, weaken)});
  helpTargetedOwner(run);
}

}  // namespace

void defineMythHestrel(SkillIndex& skills) {
  for (const CardSkill& card : kCardSkills) {
    SkillFamily family =
        skills.one(card.name, card.duration, [&card](Cast& cast) { return playCardSkill(cast, card); });
    // Only the first card carries the reactions. On all three cards they would run three times for
    // each event.
    if (&card != kCardSkills) continue;
    family.onEntering(shieldHeroes)
        .triggeredBy(Trigger::AfterCardSkill, shortly(strengthenBlocksByLostHealth))
        .triggeredBy(Trigger::AfterUniqueSkill, shortly(strengthenBlocksByLostHealth))
        .triggeredBy(Trigger::BeforeCardSkill, shortly(weakenAttacker))
        .triggeredBy(Trigger::BeforeUniqueSkill, shortly(weakenAttacker));
  }
  for (const char* name : {"Myth_H005_A4", "Myth_H005_A4_Awaken"})
    skills.one(name, 2334, wholeRoof).cutIn("2#SK_H005_A4");
}

}  // namespace qel
