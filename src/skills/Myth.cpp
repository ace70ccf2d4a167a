/*
 * Applies the dazes, bleeds, shields and other effects that skills of the myth map have in common,
 * and registers passive skills for its fighters and stages. Optional strengths are read by name
 * with a default of 0, which leaves the effect in question out. Tags on units are the memory
 * between calls: BLEEDING lets addBuffSpecialBleeding add to a bleed, while MYTHDAMAGE and the
 * OPBUFF4 tags keep a gift from being given again. Where one helper reads a state that another
 * changes, the order of calls matters, as in applyCardDaze.
 */
#include "skills/Myth.h"

#include "skills/Passives.h"

namespace qel {
namespace {

/// Halves a harmful effect's number for a boss of the myth map.
double halvedForBoss(const Unit& unit, double value) { return marked({"MYTHBOSS"})(unit) ? value / 2 : value; }

// The buff sits on `unit`, but its end is counted in acts of the side of `run.actor`. The two can
// differ, so pass the run of the side whose act should use it up.
void forNextActOfSide(Run& run, Unit& unit, const char* display, const Attribute& attribute, double value) {
  run.applyBuff(unit, {.display = {display}, .times = acted(1, ofActorSide(run.actor)), .tags = {"UNDISPEL"}},
                {numericEffect(+attribute, value)});
}

// The buff holds a bare status effect and no number: it only puts the sign on the actor for 3
// seconds.
void showForAMoment(Run& run, const char* display) {
  run.applyBuff(run.actor, {.display = {display}, .duration = 3000}, {statusEffect()});
}

}  // namespace

// --- effects for any skill of the map

void applyBuffMythDaze(Run& run, Unit& unit, double chance, double rage, double energy) {
  // Rage and energy hang on this draw alone, not on whether the daze took hold. Both go to the
  // actor's side, not to the dazed unit.
  if (!run.probTest(chance)) return;
  applyBuffDaze(run, unit);
  if (rage > 0) run.applyRP(run.actor, rage);
  if (energy <= 0) return;
  // Energy is given in whole points and passed on in thousandths, so 0.5 becomes 500.
  run.delayIncreaseEnergy(500, run.actor.owner(), energy * 1000);
  run.showCollectEnergy();
}

void applyBuffMaim(Run& run, Unit& unit, double chance) {
  // The draw comes last, so a unit that isn't dazed, or a chance of 0, uses up no random number.
  // Maim lowers the attribute by 0.3, or by 0.15 for a boss.
  if (!isDazed(run, unit) || chance <= 0 || !run.probTest(chance)) return;
  run.applyBuff(
      unit,
      {.display = {"Maim"}, .duration = 360000, .group = "MAIM", .limit = 1, .tags = {"DEFDOWN", "DEBUFF", "MAIM"}},
      {numericEffect(-attr::unhurtrate, halvedForBoss(unit, 0.3))});
}

void applyBuffDazeRPUp(Run& run, const Unit& unit, double rage) {
  if (rage > 0 && isDazed(run, unit)) run.applyRP(run.actor, rage);
}

// Each positive number becomes a buff of its own, so either can be given without the other.
// Neither buff has a group or a limit.
void applyBuffShieldAddAttr(Run& run, Unit& unit, double reflection, double unhurtrate) {
  const auto raise = [&](const char* display, const Attribute& attribute, double value) {
    if (value > 0)
      run.applyBuff(unit, {.display = {display}, .duration = 32000, .tags = {"BUFF", "DEFUP"}},
                    {numericEffect(+attribute, value)});
  };
  raise("DefUp", attr::reflection, reflection);
  raise("UnHurtRateUp", attr::unhurtrate, unhurtrate);
}

void applyFireCrit(Run& run, Unit& unit, double critrate) {
  forNextActOfSide(run, unit, "FireCrit", attr::critrate, critrate);
}

void applyIgnoreDef(Run& run, Unit& unit, double defweaken) {
  forNextActOfSide(run, unit, "IgnoreDef", attr::defweaken, defweaken);
}

void applyRagingFire(Run& run, Unit& unit, double chance) {
  // The tick is fixed by the unit's health at this moment and doesn't follow it later. At 10000
  // health it is 500, or 250 for a boss, for each 4 seconds of the 16.
  const double tick = halvedForBoss(unit, 0.05) * run.loadUnit(unit).hp;
  if (!run.probTest(chance)) return;
  run.applyBuff(unit,
                {.display = {"RagingFire"},
                 .duration = 16000,
                 .group = "RAGINGFIRE",
                 .limit = 3,
                 .tags = {"DEBUFF", "DOT", "RAGINGFIRE"}},
                {periodHPDamage("RAGINGFIRE", tick, 4000)});
}

void applyMelt(Run& run, Unit& unit, double chance, double unhurtrate, double unblockrate) {
  // A negative number calls off the whole effect, while 0 only leaves out its own part. Only the
  // attack loss is halved for a boss; the other two are used as passed.
  if (!run.probTest(chance) || unhurtrate < 0 || unblockrate < 0) return;
  std::vector<std::string> display{"AtkDown", "Melt"};
  std::vector<OptionalEffect> effects{numericEffect(-attr::atkrate, halvedForBoss(unit, 0.3))};
  if (unhurtrate > 0) {
    // Goes in at the second place, so that Melt stays the last sign: AtkDown, UnHurtRateDown,
    // Melt. The unblockrate part below adds no sign.
    display.insert(display.begin() + 1, "UnHurtRateDown");
    effects.push_back(numericEffect(-attr::unhurtrate, unhurtrate));
  }
  if (unblockrate > 0) effects.push_back(numericEffect(-attr::unblockrate, unblockrate));
  // All parts share one buff, so they start and end together.
  run.applyBuff(
      unit, {.display = display, .duration = 30000, .group = "MELT", .limit = 1, .tags = {"DEBUFF", "ATKDOWN", "MELT"}},
      effects);
}

// Lays up to three buffs of equal duration: the bleed itself, a loss of unhurtrate, and an injury.
// `injury` is only a switch, its size isn't used, and `critstrg` has no effect unless `injury` is
// positive.
void applyBuffSpecialBleeding(Run& run, Unit& unit, double unhurtrate, double injury, double critstrg) {
  // Milliseconds for which the unit bleeds.
  constexpr double kBleeds = 24000;
  const UnitSnapshot self = run.loadUnit(run.actor);
  // The floor of 0.1 keeps a strong resistance from turning the tick to nothing or below. Bonus
  // 0.3 against resistance 0.5 gives 0.8; 0 against 1.5 would give -0.5 and becomes 0.1.
  const double rate = std::max(1 + self.custom("$bleedhurt") - run.loadUnit(unit).custom("$bleedunhurt"), 0.1);
  // Both switches look at the whole side of the actor, so one fighter with the buff is enough to
  // change the bleeds that its teammates cause.
  const bool isUnlimited = !run.friendUnits(hasBuff("UNLIMITEDLAYER")).empty();
  const bool isFast = !run.friendUnits(hasBuff("REDUCETIME")).empty();
  // With 1000 attack, no effect strength and rate 1 the tick is 200. The 24 seconds hold 6
  // periods, or 12 when isFast halves the period, which doubles the total.
  run.applyBuff(unit,
                {.display = {"Blood"},
                 .duration = kBleeds,
                 .group = "BLEEDING",
                 .limit = isUnlimited ? 999 : 5,
                 .tags = {"DEBUFF", "DOT", "BLEEDING"}},
                {periodHPDamage("BURNING", self.atk * 0.2 * (1 + self.effectstrg) * rate, isFast ? 2000 : 4000)});
  if (unhurtrate > 0)
    run.applyBuff(unit,
                  {.display = {"PemiroaUnHurtDown"},
                   .duration = kBleeds,
                   .group = "BLEEDINGUNHURT",
                   .limit = 1,
                   .tags = {"DEBUFF", "DOT", "BLEEDING", "UNHURTDOWN"}},
                  {numericEffect(-attr::unhurtrate, unhurtrate)});
  if (injury <= 0) return;
  std::vector<OptionalEffect> hurt{statusEffect()};
  if (critstrg > 0) hurt.push_back(numericEffect(-attr::critstrg, critstrg));
  run.applyBuff(unit,
                {.display = {"PemiroaInjured"},
                 .duration = kBleeds,
                 .group = "INJURED",
                 .limit = 1,
                 .tags = {"DEBUFF", "DOT", "INJURED", "PEMIROAINJUREDTAG"}},
                hurt);
}

// Never starts a bleed: a unit without the BLEEDING tag is left alone.
void addBuffSpecialBleeding(Run& run, Unit& unit, double unhurtrate, double injury, double critstrg) {
  if (run.countBuffs(unit, "BLEEDING")) applyBuffSpecialBleeding(run, unit, unhurtrate, injury, critstrg);
}

// --- what Dovan and Hestrel share

void giveBareMythShield(Run& run, Unit& unit, double value) {
  run.applyBuff(unit, {.display = {"Shield"}, .duration = 32000, .tags = {"BUFF", "DEFUP", "SHIELD"}},
                {evalShieldValue(run, value)});
}

void strengthenMythShield(Run& run, Unit& unit) {
  applyBuffShieldAddAttr(run, unit, run.arg("Myth_M03_opbuff_11", 0), run.arg("Myth_M03_opbuff_12", 0));
}

void giveMythShield(Run& run, Unit& unit, double value) {
  giveBareMythShield(run, unit, value);
  strengthenMythShield(run, unit);
}

// Evens out shields between the actor and each friend with the mark by giving the difference to
// whichever has less. With ownShield 500, a friend at 300 is given 200, while for a friend at 800
// the actor is given 300. ownShield isn't read again between friends, so the actor can gain
// several times.
void balanceMythShields(Cast& cast, double ownShield, const char* mark) {
  if (cast.arg("Myth_M03_opbuff_2", 0) <= 0) return;
  for (Unit* friendly : cast.friendUnits(marked({mark}))) {
    const double more = ownShield - cast.loadUnit(*friendly).shield;
    giveMythShield(cast, more > 0 ? *friendly : cast.actor, std::abs(more));
  }
}

void applyCardDaze(Cast& cast) {
  // Has to come before the daze below: this rage rewards a target that was dazed already. The
  // other way round, the card's own daze would earn it.
  applyBuffDazeRPUp(cast, cast.target, cast.arg("Myth_M03_opbuff_9", 0));
  applyBuffMythDaze(cast, cast.target, cast.arg("energy_dizzy", 0) + cast.arg("Myth_M03_opbuff_3", 0),
                    cast.arg("dizzy_rage", 0), cast.arg("Myth_M03_opbuff_8", 0));
}

void addMythBonuses(Cast& cast, Damage& damage, const UnitSnapshot& self, double shieldShare, bool showThump) {
  // The factor is applied before the shield share is added, so the share isn't multiplied. Damage
  // 1000 with thump 0.2 and a share worth 250 gives 1450, not 1500.
  if (const double thump = cast.arg("Myth_M03_opbuff_7", 0); thump > 0 && isDazed(cast, cast.target)) {
    damage *= 1 + thump;
    if (showThump) showForAMoment(cast, "Thump");
  }
  if (shieldShare <= 0) return;
  damage.value += self.shield * shieldShare;
  showForAMoment(cast, "ShieldAtk");
}

void helpTargetedOwner(Reaction& run) {
  // The draw is made before the tag is looked up, so an owner who already has the buff still uses
  // up a random number. A value of 0 makes no draw.
  const auto isGiven = [&run](double value, double chance, const char* tag) {
    return value > 0 && run.probTest(chance) && !run.countBuffs(run.actor, tag);
  };
  const BuffTimes forThisCombo = endCombo(1, ofActorSide(run.actor));
  if (const double block = run.arg("Myth_M03_opbuff_4", 0); isGiven(block, 0.2, "OPBUFF4A"))
    run.applyBuff(run.actor, {.display = {"BlockRateUp"}, .times = forThisCombo, .tags = {"OPBUFF4A"}},
                  {numericEffect(+attr::blockrate, block)});
  // This chance is for the energy only; the block and damage bonuses keep 0.2 for each kind of
  // skill.
  const double chance = run.event.skillType == SkillKind::Unique ? 0.2 : 0.3;
  if (const double energy = run.arg("Myth_M03_opbuff_5", 0); isGiven(energy, chance, "OPBUFF4B")) {
    run.delayIncreaseEnergy(500, run.actor.owner(), energy * 1000);
    run.showCollectEnergy();
    // Energy leaves nothing on the unit, so this empty buff carries the tag that stops a second
    // gift until the combo ends.
    run.applyBuff(run.actor, {.times = forThisCombo, .tags = {"OPBUFF4B"}}, {statusEffect()});
  }
  // Unlike the other two, this one lasts until the actor itself has acted, so that its own next
  // act can use it.
  if (const double hurt = run.arg("Myth_M03_opbuff_6", 0); isGiven(hurt, 0.2, "OPBUFF4C"))
    run.applyBuff(run.actor, {.display = {"HurtRateUp"}, .times = acted(1, ofActor(run.actor)), .tags = {"OPBUFF4C"}},
                  {numericEffect(+attr::hurtrate, hurt)});
}

// --- passive skills of the map's fighters, its stages and its companions

namespace {

/// Makes the actor stronger the less health it has. Called after every card and unique skill.
void strengthenByLostHealth(Reaction& run) {
  // At 40% health 0.6 is missing, which gives 0.3 critrate and atkrate, 0.12 unhurtrate and 0.48
  // for the last one. The group with limit 1 makes each call replace the numbers instead of adding
  // to them.
  const double missing = 1 - run.loadUnit(run.actor).hpRatio;
  run.applyBuff(run.actor, {.group = "MYTHPASSIVE1", .limit = 1},
                {numericEffect(+attr::critrate, missing * 0.5), numericEffect(+attr::atkrate, missing * 0.5),
                 numericEffect(+attr::unhurtrate, missing * 0.2),
                 numericEffect(+Attribute{"$undazedurationrate"}, missing * 0.8)});
}

void avengeFallen(Reaction& run, double value, const char* group) {
  // Only the first of the event's units decides whose loss this is, even if several are listed.
  if (run.event.units.empty() || run.event.units.front()->side() != run.actor.side()) return;
  for (Unit* friendly : run.friendUnits())
    run.applyBuff(*friendly, {.display = {"AtkUp"}, .group = group, .limit = *group ? 1 : 0},
                  {numericEffect(+attr::atkrate, value)});
}

void healOrHitHarder(Reaction& run) {
  const UnitSnapshot self = run.loadUnit(run.actor);
  // Exactly half health counts as low and heals.
  if (self.hpRatio > 0.5)
    run.applyBuff(run.actor, {.times = nextAct(run.actor)}, {numericEffect(+attr::hurtrate, 0.12)});
  else
    run.applyHPRecovery(run.actor, evalRecovery(self, self, {0.12, 0}));
}

/// Gives every fighter extra damage once: a share of the full health of the fighter with the tag MythHERO.
void giveExtraDamage(Reaction& run) {
  for (Unit* unit : run.allUnits()) {
    // This runs each time units enter, and the tag keeps those who were there before from getting
    // the bonus again. The amount is set once: 50000 full health gives 1000.
    if (run.countBuffs(*unit, "MYTHDAMAGE")) continue;
    for (const Unit* hero : run.allUnits())
      if (marked({"MythHERO"})(*hero))
        run.applyBuff(*unit, {.tags = {"MYTHDAMAGE"}},
                      {numericEffect(+attr::hurtval, 0.02 * run.loadUnit(*hero).maxHp)});
  }
}

/// By chance lowers this attribute of each enemy. weakenSome(), bringEnergy() and makeSomeBleed() are passive skills of
/// the monster Tandru (M004). They draw no random number when the skill has no number for them.
void weakenSome(Reaction& run, double value, const char* display, const Attribute& attribute) {
  if (value <= 0) return;
  // Each enemy has its own draw, so none, some or all of them may be weakened.
  for (Unit* enemy : run.enemyUnits())
    if (run.probTest(0.5)) run.applyBuff(*enemy, {.display = {display}}, {numericEffect(-attribute, value)});
}

void bringEnergy(Reaction& run) {
  if (const double energy = run.arg("tandru_jin", 0); energy > 0 && run.probTest(0.5))
    run.increaseEnergy(run.actor.owner(), energy * 1000);
}

void makeSomeBleed(Reaction& run) {
  const double chance = run.arg("tandru_ya", 0);
  if (chance <= 0) return;
  for (Unit* enemy : run.enemyUnits())
    if (run.probTest(chance)) applyBuffBleeding(run, *enemy);
}

void renewSomeCard(Reaction& run) {
  // The second draw, for which of the three cards to renew, happens only if the first succeeds.
  if (run.probTest(run.arg("Refresh", 0))) run.renewSkillCard(run.actor, run.random(1, 3));
}

}  // namespace

void defineMyth(SkillIndex& skills) {
  for (const char* name : {"Myth_Passive1", "Myth_Passive2"})
    skills.passive(name, Trigger::AfterCardSkill, strengthenByLostHealth)
        .triggeredBy(Trigger::AfterUniqueSkill, strengthenByLostHealth);
  // The fewer friends are left, the larger the bonus: 0.3 with three, 0.5 with one. The group lets
  // a later death replace the earlier buff.
  skills.passive("Myth_Passive3", Trigger::UnitsDied, [](Reaction& run) {
    avengeFallen(run, 0.6 - 0.1 * static_cast<double>(run.friendUnits().size()), "MYTHBOSSPASSIVE3");
  });
  skills.passive("Myth_Passive4", Trigger::UnitsDied, [](Reaction& run) { avengeFallen(run, 0.1, ""); });
  skills.passive("Myth_Passive5", Trigger::BeforeUniqueSkill, shortly(healOrHitHarder)).ownSkillsOnly();
  skills.passive("Env_MythStage1", Trigger::UnitsEnter, giveExtraDamage);
  skills.passive("Myth_M004_Passive1", Trigger::SelfEnter,
                 [](Reaction& run) { weakenSome(run, run.arg("tandru_zhua", 0), "AtkDown", attr::atkrate); });
  skills.passive("Myth_M004_Passive2", Trigger::SelfEnter,
                 [](Reaction& run) { weakenSome(run, run.arg("tandru_gu", 0), "DefDown", attr::defrate); });
  skills.passive("Myth_M004_Passive3", Trigger::SelfEnter, bringEnergy);
  skills.passive("Myth_M004_Passive4", Trigger::SelfEnter, makeSomeBleed);
  skills.passive("Myth_H028_Passive", Trigger::AfterCardSkill, renewSomeCard).ownSkillsOnly();
}

}  // namespace qel
