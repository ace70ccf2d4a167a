/*
 * Answers events of the fight, such as fighters entering, skills about to begin or enemies dying,
 * with buffs, shields, rage, energy and healing. The function at the end ties each reaction to a
 * soul's skill name and a trigger; numbers missing in the skill's row are replaced by the usual
 * ones given in the code. Nothing is remembered in variables: counters and once-only marks are
 * tagged buffs on the fighters, so unrelated skills must not share a tag or group. Reactions
 * wrapped in shortly() act a moment after their event, the others at once.
 */
#include "skills/Passives.h"

// Passive skills of souls, by the soul's hero and stars. `run.actor` is the hero that carries the soul.

namespace qel {
namespace {

// --- H001: unique skills of teammates do more damage, from when they enter

std::vector<OptionalEffect> strongerUniques(Reaction& run, double rate, double value) {
  // The strength of the soul's owner counts, not that of the teammate who gets the buff. With
  // 0.12, 500 and an effect strength of 0.5 the effects are 0.18 and 750.
  const double strength = effectStrength(run);
  return {numericEffect(+attr::uniqueHurt, run.arg("CommonFactor", rate) * strength),
          numericEffect(+attr::uniqueHurtVal, run.arg("CommonFactor2", value) * strength)};
}

// Runs when teammates enter and, with `shown` false, when they revive. The group with its limit of
// 1 keeps a teammate that does both from having the buff twice.
void boostForGood(Reaction& run, bool shown) {
  const std::vector<OptionalEffect> effects = strongerUniques(run, 0.12, 500);
  for (Unit* unit : teammatesAmong(run)) {
    run.applyBuff(*unit, {.group = "SoulSkill_H001_Common_Star5", .limit = 1, .tags = kLastingAttackTags}, effects);
    if (shown) showPlus(run, *unit);
  }
  if (shown) showSoulText(run, "H001", 5);
}

/// Like boostForGood(), but the buff ends `until` milliseconds after the beginning of the fight.
void boostEarly(Reaction& run, int star, double until, double rate, double value) {
  const std::vector<OptionalEffect> effects = strongerUniques(run, rate, value);
  // The later a teammate enters, the shorter the buff: with `until` at 48000, an entry at 30000
  // leaves 18000. From 48000 on there is neither a buff nor a text.
  const double left = until - run.battleTime();
  if (left <= 0) return;
  for (Unit* unit : teammatesAmong(run)) {
    run.applyBuff(*unit, {.duration = left}, effects);
    showPlus(run, *unit);
  }
  showSoulText(run, "H001", star);
}

// --- H002, H003, H005, H006: effects before the owner's own skills

void ignoreDefence(Reaction& run) {
  // The row can change both strengths, but not the chance of 0.8.
  const double strength = effectStrength(run);
  if (run.probTest(0.8))
    run.applyBuff(run.actor, {.times = nextAct(run.actor), .tags = {"UNDISPELABLE"}},
                  {numericEffect(+attr::defweaken, run.arg("CommonFactor", 0.3) * strength),
                   numericEffect(+attr::defdec, run.arg("CommonFactor2", 120) * strength)});
}

// Reads CommonFactor2, because dazeTarget() and dazeBlockers() use CommonFactor for the chance to
// daze.
void hurtMore(Reaction& run, double usual, std::vector<std::string> tags) {
  run.applyBuff(run.actor, {.times = nextAct(run.actor), .tags = std::move(tags)},
                {numericEffect(+attr::hurtval, run.arg("CommonFactor2", usual) * effectStrength(run))});
}

void dazeTarget(Reaction& run) {
  if (worksOnTarget(run, run.arg("CommonFactor", 0.12))) applyBuffDaze(run, *run.event.target);
  // The extra damage comes whether the daze has worked or not.
  hurtMore(run, 300, kLastingAttackTags);
}

// An attack of 1000 with an attack rate of 1 and the numbers 2.8 and 1600 give 2800 + 1600 = 4400.
// Effect strength has no part in this sum.
void shieldOwner(Reaction& run, double factor, double value) {
  const UnitSnapshot self = run.loadUnit(run.actor);
  applyBuffShield(run, run.actor,
                  self.atk * run.arg("CommonFactor", factor) * self.atkrate + run.arg("CommonFactor2", value));
}

void drainEnergy(Reaction& run) {
  // The chance is computed with the owner as its own target, so the real target makes no difference.
  const UnitSnapshot self = run.loadUnit(run.actor);
  // Effect strength counts only half for the amount: 0.4 makes it 2000 * 1.2 = 2400.
  if (run.probTest(evalProb1(run.actor, run.actor, run.arg("CommonFactor", 0.5))))
    run.decreaseEnergy(run.event.target->owner(), 2000 * (1 + self.effectstrg * 0.5));
}

// --- H007, H008: better critical hits for teammates that enter, even more if three fighters of the side are of the
// owner's sect

void raiseCriticals(Reaction& run, const char* hero, const Attribute& attribute, double usual) {
  const auto sameSect = [&run](const Unit& unit) { return unit.sect == run.actor.sect; };
  // Counted at the moment of entering, so buffs given earlier keep their value if a third fighter
  // of the sect comes later. With three, the usual 0.15 becomes 0.225, before effect strength.
  const double more = run.friendUnits(Selector(sameSect)).size() > 2 ? 1.5 : 1;
  const double value = run.arg("CommonFactor", usual) * more * effectStrength(run);
  for (Unit* unit : teammatesAmong(run)) {
    run.applyBuff(*unit, {}, {numericEffect(+attribute, value)});
    showPlus(run, *unit);
  }
  showSoulText(run, hero, 4);
}

// --- H009: energy when a fighter of the side enters, once in a battle

void giveEnergyOnce(Reaction& run, int star) {
  // Both star levels use this one tag, so if a side has both souls, only the first to react gives
  // energy.
  constexpr const char* kGiven = "SOULH009STAR5";
  const std::vector<Unit*> entered = teammatesAmong(run);
  // The check for an empty list also protects the calls of front() below, as the event may be
  // about enemies only.
  if (entered.empty() || countOnSide(run, kGiven) > 0) return;
  BattlePlayer& player = entered.front()->owner();
  run.increaseEnergy(player, star == 5 ? 2000 : 1000);
  showPlus(run, run.actor);
  showSoulText(run, "H009", star);
  // Only the soul with five stars makes this draw; the one with three stars leaves the random
  // numbers untouched.
  if (star == 5 && run.probTest(run.arg("CommonFactor", 0.4))) run.increaseEnergy(player, 1000);
  // The mark sits on a fighter that entered, who need not be the owner. That is why the check
  // above looks at the whole side.
  run.applyBuff(*entered.front(), {.duration = 100000000, .tags = {kGiven, "UNDISPELABLE"}}, {effect::statusEffect()});
}

// --- H010: rage and strength for the owner after its cards, and after the death of enemies

void gainRageByCards(Reaction& run, double usual, std::vector<std::string> tags) {
  // Effect strength counts half here, too: 150 rage with a strength of 0.4 becomes 180. The buff
  // after it only shows the gain.
  run.applyRPRecovery(run.actor, run.arg("CommonFactor", usual) * (1 + run.loadUnit(run.actor).effectstrg * 0.5));
  run.applyBuff(run.actor, {.display = {"RPUp"}, .duration = 3000, .tags = std::move(tags)}, {effect::statusEffect()});
}

void strengthenByCards(Reaction& run) {
  const double strength = effectStrength(run);
  // One rate serves attack and defence alike, and so does one fixed value. The limit of 1 below
  // keeps the buffs of several cards from adding up.
  const double rate = run.arg("CommonFactor2", 0.1) * strength, value = run.arg("CommonFactor3", 500) * strength;
  gainRageByCards(run, 150, {});
  run.applyBuff(run.actor,
                {.display = {"AtkUp", "DefUp"},
                 .duration = 32000,
                 .group = "H010STAR5",
                 .limit = 1,
                 .tags = {"BUFF", "DEFUP", "ATKUP"}},
                {numericEffect(+attr::atkrate, rate), numericEffect(+attr::atk, value),
                 numericEffect(+attr::defrate, rate), numericEffect(+attr::def, value)});
}

void strengthenByEnemyDeaths(Reaction& run) {
  // Milliseconds: longer than any battle.
  constexpr double kForGood = 9999999;
  // The first of the dead decides for the whole event, and several deaths in one event count as
  // one step.
  if (run.event.units.empty() || run.event.units.front()->side() == run.actor.side()) return;
  run.applyBuff(run.actor, {.duration = kForGood, .group = "SLAYTHRESHOLD", .limit = 1},
                {numericEffect(+attr::slaythreshold, 0.3)});
  // The limit allows three steps, so the usual 0.1 grows to 0.3 at most.
  run.applyBuff(run.actor,
                {.display = {"HurtRateUp"},
                 .duration = kForGood,
                 .group = "H010SOUL4",
                 .limit = 3,
                 .tags = {"BUFF", "HURTRATEUP"}},
                {numericEffect(+attr::slayfactor, run.arg("CommonFactor", 0.1))});
}

// --- H011, H012, H013

/// Dazes the target, more likely the higher its block rate is.
void dazeBlockers(Reaction& run) {
  // A block rate of 0.3 gives a chance of 0.3 * 0.5 + 0.1 = 0.25. Unlike in dazeTarget(), it goes
  // to the draw without evalProbValue1().
  const double blocks = run.loadUnit(*run.event.target).blockrate;
  if (run.probTest(blocks * 0.5 + run.arg("CommonFactor", 0.1))) applyBuffDaze(run, *run.event.target);
  hurtMore(run, 600, {"ATKUP"});
  mark(run, run.actor, "SOULH011STAR4");
}

void raiseDefenceByEnemyCards(Reaction& run) {
  // isSkillOfOwnSide() is false without an actor, too, so without the first check such an event
  // would pass for an enemy's card. Ten buffs of the usual 0.06 make 0.6 at most, before effect
  // strength.
  if (!run.event.actor || isSkillOfOwnSide(run) || run.event.skillType != SkillKind::Card1) return;
  run.applyBuff(run.actor, {.display = {"DefUp"}, .group = "SOULH012", .limit = 10, .tags = {"BUFF", "DEFUP"}},
                {numericEffect(+attr::defrate, run.arg("CommonFactor", 0.06) * effectStrength(run))});
}

/// After every `cards` cards of the side, heals the teammate with the smallest share of health.
struct CardHealing {
  int star, cards;
  RecoveryFactor usual;
};
constexpr CardHealing kCardHealings[] = {{5, 3, {0.5, 0}}, {4, 4, {0.4, 500}}, {3, 5, {32, 300}}};

void healAfterCards(Reaction& run, const CardHealing& healing) {
  if (!isSkillOfOwnSide(run)) return;
  // Each star level counts with a tag of its own, so two such souls don't count each other's
  // marks.
  const std::string counted = "SOULH013STAR" + std::to_string(healing.star);
  mark(run, run.actor, counted.c_str());
  // Each card adds one mark, so the count meets the number exactly: with five stars, the third
  // card heals.
  if (run.countBuffs(run.actor, counted) != healing.cards) return;
  for (Unit* weakest : slice(sortBy(run.friendUnits(), '<', &UnitSnapshot::hpRatio), 1, 1)) {
    // With five stars the second number stays 0, even if the row has one.
    const double more = healing.star == 5 ? 0 : run.arg("CommonFactor2", healing.usual.b);
    applyHPRecovery1(run, *weakest,
                     evalRecovery(run.loadUnit(run.actor), run.loadUnit(*weakest),
                                  {run.arg("CommonFactor", healing.usual.a), more}));
  }
  // Begins the count anew. Without this it would grow past the number, and no later card would
  // heal.
  run.dispelBuff(run.actor, counted);
}

}  // namespace

void defineSoulSkillsH001ToH013(SkillIndex& skills) {
  skills.passive(soulSkill("H001", 5), Trigger::UnitsEnter, [](Reaction& run) { boostForGood(run, true); })
      .triggeredBy(Trigger::UnitsRevived, [](Reaction& run) { boostForGood(run, false); });
  skills.passive(soulSkill("H001", 4), Trigger::UnitsEnter,
                 [](Reaction& run) { boostEarly(run, 4, 48000, 0.08, 300); });
  skills.passive(soulSkill("H001", 3), Trigger::UnitsEnter, [](Reaction& run) { boostEarly(run, 3, 36000, 0.5, 180); });

  skills.passive(soulSkill("H002", 3), Trigger::BeforeCardSkill, ignoreDefence).ownSkillsOnly();
  beforeSkills(skills, soulSkill("H003", 4), dazeTarget).ownSkillsOnly();
  beforeUniques(skills, soulSkill("H005", 4), shortly([](Reaction& run) { shieldOwner(run, 2.8, 1600); }))
      .ownSkillsOnly();
  beforeUniques(skills, soulSkill("H005", 3), shortly([](Reaction& run) {
                  // With three stars the mark limits the shield to the first unique skill or
                  // debut; with four stars it comes each time. The mark is tested in the delayed
                  // call, right before the shield is given.
                  constexpr const char* kOnce = "SOULH005STAR3";
                  if (run.countBuffs(run.actor, kOnce) > 0) return;
                  shieldOwner(run, 1.6, 1000);
                  mark(run, run.actor, kOnce);
                }))
      .ownSkillsOnly();
  beforeUniques(skills, soulSkill("H006", 3), shortly(drainEnergy)).ownSkillsOnly();

  skills.passive(soulSkill("H007", 4), Trigger::UnitsEnter,
                 [](Reaction& run) { raiseCriticals(run, "H007", attr::critstrg, 0.15); });
  skills.passive(soulSkill("H008", 4), Trigger::UnitsEnter,
                 [](Reaction& run) { raiseCriticals(run, "H008", attr::critrate, 0.08); });
  // The lambda copies `star`, because the loop variable is gone when the event comes.
  for (const int star : {3, 5})
    skills.passive(soulSkill("H009", star), Trigger::UnitsEnter, [star](Reaction& run) { giveEnergyOnce(run, star); });

  skills.passive(soulSkill("H010", 5), Trigger::AfterCardSkill, shortly(strengthenByCards)).ownSkillsOnly();
  skills.passive(soulSkill("H010", 4), Trigger::UnitsDied, strengthenByEnemyDeaths);
  skills
      .passive(soulSkill("H010", 3), Trigger::AfterCardSkill,
               shortly([](Reaction& run) { gainRageByCards(run, 50, {"UNDISPELABLE"}); }))
      .ownSkillsOnly();
  beforeUniques(skills, soulSkill("H011", 4), shortly(dazeBlockers)).ownSkillsOnly();
  // This reaction and the next go without ownSkillsOnly(), since they need the cards of enemies
  // and of teammates. Each checks the side itself.
  skills.passive(soulSkill("H012", 3), Trigger::AfterCardSkill, shortly(raiseDefenceByEnemyCards));
  // The rows can be held by reference, as the table lives as long as the program.
  for (const CardHealing& healing : kCardHealings)
    skills.passive(soulSkill("H013", healing.star), Trigger::AfterCardSkill,
                   shortly([&healing](Reaction& run) { healAfterCards(run, healing); }));
}

}  // namespace qel
