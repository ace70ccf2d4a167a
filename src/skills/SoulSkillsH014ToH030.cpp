/*
 * Registers passive battle skills and holds the handlers that carry them out.
 * defineSoulSkillsH014ToH030() ties a handler to a hero, a star level and a trigger, and when the
 * trigger comes the handler gets a Reaction with the owner and the event. Handlers read health and
 * strength from it and answer with buffs, healing, shields or dispels. Nothing is stored here
 * between events: what a later call must know is kept on the units as tagged buffs or marks, so a
 * tag has to be the same where it is set, counted and removed.
 */
#include "skills/Passives.h"

// Passive skills of the souls of later heroes. `run.actor` is the hero that carries the soul.

namespace qel {
namespace {

// --- H014: more damage while the owner has more than half of its health, else healing

void healOrHurtMore(Reaction& run) {
  const UnitSnapshot self = run.loadUnit(run.actor);
  // Exactly half health counts as hurt and leads to healing.
  if (self.hpRatio > 0.5)
    run.applyBuff(run.actor, {.times = nextAct(run.actor), .tags = kLastingAttackTags},
                  {numericEffect(+attr::hurtrate, run.arg("CommonFactor", 0.3) * (1 + self.effectstrg)),
                   numericEffect(+attr::hurtval, run.arg("CommonFactor2", 200) * (1 + self.effectstrg))});
  else
    run.applyHPRecovery(run.actor,
                        evalRecovery(self, self, {run.arg("CommonFactor3", 2.4), run.arg("CommonFactor4", 1000)}));
}

// --- H015: random buffs for random teammates, unless the side has some already

struct RandomBuff {
  const char* display;
  Attribute attribute;
  const char* tag;
};
constexpr RandomBuff kRandomBuffs[] = {
    {"AtkUp", attr::atkrate, "ATKUP"},       {"DefUp", attr::defrate, "DEFUP"},
    {"CritRateUp", attr::critrate, "ATKUP"}, {"BlockRateUp", attr::blockrate, "DEFUP"},
    {"HurtRateUp", attr::hurtrate, "ATKUP"}, {"UnHurtRateUp", attr::unhurtrate, "DEFUP"},
};

void giveRandomBuffs(Reaction& run, int star, int rounds, double duration, double usual) {
  // The tag holds the star level, as in SOULH015STAR4, so buffs of one level don't keep the other
  // level from giving its own.
  const std::string tag = "SOULH015STAR" + std::to_string(star);
  const double value = run.arg("CommonFactor", usual) * effectStrength(run);
  // The side is checked once, before the loop. Checked in every round, the first buff given would
  // stop the remaining rounds. Since each round draws anew, the same teammate may be chosen twice.
  if (!teammatesAmong(run).empty() && countOnSide(run, tag) == 0)
    for (int round = 0; round < rounds; ++round)
      for (Unit* unit : run.randomN(1, run.friendUnits(isAlive))) {
        // The draw from 1 to 6 becomes an index from 0 to 5, so a 4 picks BlockRateUp. The 6 must
        // follow the length of kRandomBuffs when entries are added or removed.
        const RandomBuff& buff = kRandomBuffs[run.random(1, 6) - 1];
        run.applyBuff(*unit, {.display = {buff.display}, .duration = duration, .tags = {"BUFF", buff.tag, tag}},
                      {numericEffect(+buff.attribute, value)});
        showPlus(run, *unit);
      }
  showSoulText(run, "H015", star);
}

// --- H016: cards of the side's tanks and ganks may silence their target

void silenceByCards(Reaction& run) {
  if (!isSkillOfOwnSide(run) || !(isTank || isGank)(*run.event.actor) || marked({"BOSS"})(*run.event.target)) return;
  // The chance is worked out from the fighter who played the card, who need not be the owner of
  // the soul.
  const double chance = evalProb1(*run.event.actor, *run.event.target, run.arg("CommonFactor", 0.2));
  if (run.probTest(chance)) applyBuffSilence(run, *run.event.target, 1);
}

// --- H017, H021: the owner's cards may burn their target or make it bleed

void burnByCards(Reaction& run) {
  if (worksOnTarget(run, run.arg("CommonFactor2", 0.4))) applyBuffBurning(run, *run.event.target, 1);
  const double value = run.arg("CommonFactor", 0.3);
  // This doesn't depend on whether the burn succeeded. All three card attributes are raised
  // because the handler doesn't look at which card is being played.
  run.applyBuff(run.actor, {.times = nextAct(run.actor), .tags = kLastingAttackTags},
                {numericEffect(+attr::card1Hurt, value), numericEffect(+attr::card2Hurt, value),
                 numericEffect(+attr::card3Hurt, value)});
}

void strengthenBurns(Reaction& run) {
  // This runs on entry and again after revivals. The group with a limit of one keeps repeated
  // calls from piling up the bonus on the same teammate.
  for (Unit* unit : teammatesAmong(run))
    run.applyBuff(*unit, {.group = soulSkill("H017", 4), .limit = 1, .tags = kLastingAttackTags},
                  {numericEffect(+Attribute{"$burninghurt"}, run.arg("CommonFactor2", 0.2)),
                   numericEffect(+attr::hurtrate, run.arg("CommonFactor", 0.03))});
}

void bleedByCards(Reaction& run) {
  if (worksOnTarget(run, run.arg("CommonFactor1", 0.35))) applyBuffBleeding(run, *run.event.target);
  run.applyBuff(run.actor, {.times = nextAct(run.actor), .tags = kLastingAttackTags},
                {numericEffect(+attr::hurtrate, 0.15 * effectStrength(run))});
}

// --- H018, H027: a buff while the owner's health is above or below a threshold, checked when a skill aims at the owner

void setBuff(Reaction& run, bool wanted, const std::string& tag, const char* kind, const Attribute& attribute,
             double value) {
  // Repeated calls are harmless: the buff is removed when it isn't wanted and added only when it
  // is missing. A buff that stays keeps the value it was given at first, even if a later call
  // passes another one.
  if (!wanted)
    run.dispelBuff(run.actor, tag);
  else if (run.countBuffs(run.actor, tag) == 0)
    run.applyBuff(run.actor, {.tags = {tag, kind, "UNDISPELABLE"}}, {numericEffect(+attribute, value)});
}

// Health is compared only when a skill is about to hit the owner, so the buff may outlast a drop
// in health until the next such skill. Health exactly at the threshold removes the buff.
void blockWhileHealthy(Reaction& run, int star, double threshold, double usual) {
  if (!isAimedAtOwner(run)) return;
  setBuff(run, run.actor.health.ratio() > threshold, "SOULH018STAR" + std::to_string(star), "BLOCKRATEUP",
          attr::blockrate, run.arg("CommonFactor", usual) * effectStrength(run));
}

void reflectWhileHurt(Reaction& run, int star, double threshold, double usual) {
  if (!isAimedAtOwner(run)) return;
  setBuff(run, run.actor.health.ratio() < threshold, "SOULH027STAR" + std::to_string(star), "REFLECTIONUP",
          attr::reflection, run.arg("CommonFactor1", usual));
}

// --- H019, H020, H022: protection

void shieldOwnRow(Reaction& run) {
  constexpr const char* kCovered = "SOULH019STAR4";
  // The tag counted here is the one handed to showPlus() below. Both must stay the same, or later
  // entries would give the row new shields.
  if (teammatesAmong(run).empty() || countOnSide(run, kCovered) > 0) return;
  for (Unit* unit : run.friendUnits(rowOf(run.actor))) {
    const UnitSnapshot self = run.loadUnit(run.actor);
    // The shield is sized by the defence of the owner, not of the unit that gets it. With def
    // 1000, defrate 1.2 and factor 1.8 it is 2160.
    applyBuffShield(run, *unit, self.def * run.arg("CommonFactor", 1.8) * self.defrate);
    showPlus(run, *unit, {kCovered});
  }
  showSoulText(run, "H019", 4);
}

void takeLessAfterUnique(Reaction& run) {
  run.applyBuff(run.actor, {.display = {"UnHurtRateUp"}, .duration = 40000, .tags = {"BUFF", "DEFUP"}},
                {numericEffect(+attr::unhurtrate, run.arg("CommonFactor", 0.25) * effectStrength(run))});
}

constexpr const char* kNeighbour = "SOUKSKILLH022COMMONSTAR3";
// Remembers the neighbours at entry, so that shieldMarked() can find the same units when the owner
// is about to die, wherever the units stand by then. The owner is left out.
void markNeighbours(Reaction& run) {
  for (Unit* unit : run.friendUnits(neighborsOf(run.actor) && !oneself(run.actor))) mark(run, *unit, kNeighbour);
}
void shieldMarked(Reaction& run) {
  for (Unit* unit : run.friendUnits(hasBuff(kNeighbour))) {
    const UnitSnapshot guarded = run.loadUnit(*unit);
    // Health and effect strength are those of the guarded unit, and the flat part isn't scaled.
    // With maxHp 10000, effectstrg 0.5, rate 0.12 and 800 added, the shield is 10000 * 0.12 * 1.5
    // + 800 = 2600.
    const double value =
        guarded.maxHp * run.arg("CommonFactor1", 0.12) * (1 + guarded.effectstrg) + run.arg("CommonFactor2", 800);
    run.applyBuff(*unit, {.display = {"Shield"}, .tags = {"BUFF", "SHIELD"}}, {effect::shieldEffect(value)});
  }
}

// --- H023: effect strength, and buffs of the target

/// Raises the owner's effect strength when fighters die: by as many buffs as fighters have died, times the teammates
/// among them.
void strengthenByDeaths(Reaction& run) {
  // If three fighters died and two of them were teammates, the loop runs 3 * 2 = 6 times. Without
  // a teammate among them the product is 0 and nothing happens.
  const std::size_t times = run.event.units.size() * teammatesAmong(run).size();
  for (std::size_t i = 0; i < times; ++i)
    run.applyBuff(run.actor, {.display = {"EffectStrgUp"}, .limit = 3, .tags = {"BUFF", "EFFECTSTRGUP"}},
                  {numericEffect(+attr::effectstrg, run.arg("CommonFactor1", 0.06) * effectStrength(run)),
                   effect::statusEffect()});
}

void dispelTargetsBuff(Reaction& run) {
  if (worksOnTarget(run, run.arg("CommonFactor1", 0.5) * effectStrength(run))) run.dispel(*run.event.target, "BUFF", 1);
}

void raiseEffectStrengthOnce(Reaction& run) {
  // The buff itself ends after the owner has acted, so it can't show later that it was given. The
  // separate mark set at the end does that and stops every later call.
  constexpr const char* kOnce = "SOULH023STAR5";
  if (run.countBuffs(run.actor, kOnce) > 0) return;
  run.applyBuff(run.actor,
                {.display = {"EffectStrgUp"},
                 .times = acted(1, ofActor(run.actor)),
                 .tags = {"BUFF", "EFFECTSTRGUP", "EFFECTSTRGUPC"}},
                {numericEffect(+attr::effectstrg, run.arg("CommonFactor2", 0.25))});
  mark(run, run.actor, kOnce);
}

// --- H024, H025

void raiseAttackOnEntry(Reaction& run) {
  for (Unit* unit : teammatesAmong(run))
    run.applyBuff(*unit, {.tags = kLastingAttackTags}, {numericEffect(+attr::atk, run.arg("CommonFactor3", 200))});
}
void helpDpsPastDefence(Reaction& run) {
  if (!isSkillOfOwnSide(run) || !isDps(*run.event.actor)) return;
  const double strength = effectStrength(run);
  // The buff's duration follows the acts of the fighter who uses the skill, not those of the
  // owner.
  run.applyBuff(*run.event.actor, {.times = nextAct(*run.event.actor), .tags = kLastingAttackTags},
                {numericEffect(+attr::defweaken, run.arg("CommonFactor", 0.12) * strength),
                 numericEffect(+attr::defdec, run.arg("CommonFactor2", 50) * strength)});
}
void dispelTargetsDefence(Reaction& run) {
  // This is registered before the unique skill, so shields and defence buffs are dispelled ahead
  // of its hit.
  run.dispel(*run.event.target, "SHIELD");
  run.dispel(*run.event.target, "DEFUP");
}

void weakenByCards(Reaction& run) {
  const double strength = run.loadUnit(run.actor).effectstrg;
  if (!worksOnTarget(run, run.arg("CommonFactor", 0.08))) return;
  Unit& target = *run.event.target;
  // Energy is taken from the target's owner, not from the target. Effect strength counts by half
  // and only here: at 0.4 the loss is 1000 * 1.2 = 1200, while the attack reduction below stays
  // unscaled.
  run.decreaseEnergy(target.owner(), 1000 * (1 + strength * 0.5));
  run.applyBuff(target, {.display = {"AtkDown"}, .duration = 40000, .tags = {"DEBUFF", "ATKDOWN"}},
                {numericEffect(-attr::atkrate, run.arg("CommonFactor3", 0.15)),
                 numericEffect(-attr::atk, run.arg("CommonFactor2", 300))});
}

// --- H028: takes attack and health from the target

void takeAttackAndHealth(Reaction& run, double duration) {
  // Read before the buff raises maximum health. The healing at the end then equals the health
  // gained: with 20000, rate 0.12 and value 2400 it is 4800. Read afterwards, the rate would apply
  // to the raised maximum.
  const double maxHp = run.loadUnit(run.actor).maxHp;
  const double atkrate = run.arg("CommonFactor1", 0.12), atk = run.arg("CommonFactor2", 200);
  const double rate = run.arg("CommonFactor3", 0.12), value = run.arg("CommonFactor4", 2400);
  run.applyBuff(run.actor, {.display = {"AtkUp", "MaxHpUp"}, .duration = duration, .group = "BUFF"},
                {numericEffect(+attr::atkrate, atkrate), numericEffect(+attr::atk, atk),
                 numericEffect(+attr::maxHpRate, rate), numericEffect(+attr::maxHp, value)});
  run.applyBuff(*run.event.target, {.display = {"AtkDown", "MaxHpDown"}, .duration = duration, .group = "BUFF"},
                {numericEffect(-attr::atkrate, atkrate), numericEffect(-attr::atk, atk),
                 numericEffect(-attr::maxHpRate, rate), numericEffect(-attr::maxHp, value)});
  applyHPRecovery1(run, run.actor, maxHp * rate + value);
}

// --- H029: more damage against targets with much health. H030: against targets with little

struct TargetBonus {
  const char* hero;
  int star;
  // Chooses the direction of the comparison: true asks for health above the threshold, false for
  // health below it.
  bool healthy;
  double threshold, rate, value;
  // Before cards and debuts the buff is removed again if the target has too little health.
  bool endsForOthers = false;
};
constexpr TargetBonus kTargetBonuses[] = {{"H029", 4, true, 0.4, 0.3, 1000, true},
                                          {"H029", 3, true, 0.55, 0.18, 500},
                                          {"H030", 4, false, 0.6, 0.3, 1000},
                                          {"H030", 3, false, 0.45, 0.18, 500}};

void applyTargetBonus(Reaction& run, const TargetBonus& bonus, SkillKind kind) {
  const std::string tag = std::string("SOUL") + bonus.hero + "STAR" + std::to_string(bonus.star);
  const double health = run.event.target->health.ratio();
  // Both comparisons are strict. A target at 50% earns the bonus of H029 with star 4, since 0.5 >
  // 0.4, but not with star 3, whose threshold is 0.55.
  if (bonus.healthy ? health > bonus.threshold : health < bonus.threshold) {
    // Keeps a second copy from being added while the first one still lasts.
    if (run.countBuffs(run.actor, tag) == 0)
      run.applyBuff(run.actor, {.times = nextAct(run.actor), .tags = {tag, "ATKUP", "UNDISPELABLE"}},
                    {numericEffect(+attr::hurtrate, run.arg("CommonFactor1", bonus.rate)),
                     numericEffect(+attr::hurtval, run.arg("CommonFactor2", bonus.value))});
  } else if (bonus.endsForOthers && kind != SkillKind::Unique) {
    run.dispelBuff(run.actor, tag);
  }
}

}  // namespace

// Skills registered with ownSkillsOnly() leave the choice of events to the registration. The other
// handlers for skill events are called more widely and test the event themselves, with
// isSkillOfOwnSide() or isAimedAtOwner(), so those tests must stay.
void defineSoulSkillsH014ToH030(SkillIndex& skills) {
  beforeUniques(skills, soulSkill("H014", 4), shortly(healOrHurtMore)).ownSkillsOnly();
  skills.passive(soulSkill("H015", 4), Trigger::UnitsEnter,
                 [](Reaction& run) { giveRandomBuffs(run, 4, 3, 60000, 0.08); });
  skills.passive(soulSkill("H015", 3), Trigger::UnitsEnter,
                 [](Reaction& run) { giveRandomBuffs(run, 3, 2, 48000, 0.06); });
  skills.passive(soulSkill("H016", 4), Trigger::AfterCardSkill, silenceByCards);
  skills.passive(soulSkill("H017", 5), Trigger::BeforeCardSkill, burnByCards).ownSkillsOnly();
  skills.passive(soulSkill("H017", 4), Trigger::UnitsEnter, strengthenBurns)
      .triggeredBy(Trigger::UnitsRevived, strengthenBurns);
  beforeSkills(skills, soulSkill("H018", 4), [](Reaction& run) { blockWhileHealthy(run, 4, 0.3, 0.35); });
  beforeSkills(skills, soulSkill("H018", 3), [](Reaction& run) {
    // The threshold depends on the incoming skill. At 45% health a card lets the owner have the
    // buff, while a unique skill takes it away.
    blockWhileHealthy(run, 3, run.event.skillType == SkillKind::Unique ? 0.5 : 0.4, 0.25);
  });
  skills.passive(soulSkill("H019", 4), Trigger::UnitsEnter, shieldOwnRow);
  skills.passive(soulSkill("H020", 4), Trigger::AfterUniqueSkill, takeLessAfterUnique).ownSkillsOnly();
  skills.passive(soulSkill("H021", 4), Trigger::BeforeCardSkill, bleedByCards).ownSkillsOnly();
  skills.passive(soulSkill("H022", 3), Trigger::UnitsEnter, markNeighbours)
      .triggeredBy(Trigger::SelfWillDie, shieldMarked);
  skills.passive(soulSkill("H023", 3), Trigger::UnitsDied, strengthenByDeaths);
  beforeSkills(skills, soulSkill("H023", 4), dispelTargetsBuff).ownSkillsOnly();
  beforeUniques(skills, soulSkill("H023", 5), shortly(raiseEffectStrengthOnce)).ownSkillsOnly();
  beforeSkills(skills, soulSkill("H024", 4), helpDpsPastDefence).triggeredBy(Trigger::UnitsEnter, raiseAttackOnEntry);
  beforeUniques(skills, soulSkill("H024", 3), dispelTargetsDefence).ownSkillsOnly();
  skills.passive(soulSkill("H025", 5), Trigger::AfterCardSkill, shortly(weakenByCards)).ownSkillsOnly();
  beforeSkills(skills, soulSkill("H027", 4), [](Reaction& run) { reflectWhileHurt(run, 4, 0.5, 0.3); });
  beforeSkills(skills, soulSkill("H027", 3), [](Reaction& run) { reflectWhileHurt(run, 3, 0.4, 0.25); });
  // The handlers run long after this loop has ended, so they capture the duration by value.
  for (const auto& [star, duration] : {std::pair(5, 36000), std::pair(4, 30000)})
    skills
        .passive(soulSkill("H028", star), Trigger::AfterUniqueSkill,
                 [duration](Reaction& run) { takeAttackAndHealth(run, duration); })
        .triggeredBy(Trigger::AfterDebutSkill, [duration](Reaction& run) { takeAttackAndHealth(run, duration); })
        .ownSkillsOnly();
  // Capturing by reference works because the entries of kTargetBonuses live as long as the
  // program. A copy made in the loop, or a local table, would leave the handlers with a dangling
  // reference.
  for (const TargetBonus& bonus : kTargetBonuses)
    beforeSkills(skills, soulSkill(bonus.hero, bonus.star), [&bonus](Reaction& run) {
      applyTargetBonus(run, bonus, run.event.skillType);
    }).ownSkillsOnly();
}

}  // namespace qel
