/*
 * Works out the strength and duration of effects that many skills share, and hands them to the run
 * as buffs, heals or texts. The buff functions read snapshots of the actor, and of the target
 * where its attributes matter, at the moment of the call, so the amounts passed on are fixed from
 * then on. Tags tie the functions together: countHaou() finds by tag what applyBuffOverLord()
 * gave, and raiseCriticalRate() builds on that count. Parts of a heal and texts that have to wait
 * go through the run's delayed calls.
 */
#include "qel/battle/core/skill/StandardEffects.h"

#include <algorithm>
#include <cmath>

#include "qel/battle/core/BattlePlayer.h"

namespace qel {
using namespace effect;

namespace {

/// Shortens a duration in fights of one against one, where losing a turn costs too much.
double inDuel(const Run& run, double duration) {
  // The 20000 ms of a daze become 6000 when the actor has the ONEONONE buff.
  return run.countBuffs(run.actor, "ONEONONE") ? duration * 0.3 : duration;
}

/// How much more damage burning, bleeding or poison does, as a share: the actor's attribute `hurt` less the target's
/// `unhurt`.
double ailmentBonus(const UnitSnapshot& actor, std::string_view hurt, const UnitSnapshot& target,
                    std::string_view unhurt) {
  // Only the difference counts, so 0.5 against 0.2 gives 0.3. The limit of 2 means that an ailment
  // does at most three times its normal damage once the caller has added 1.
  return std::min(actor.custom(hurt) - target.custom(unhurt), 2.0);
}

}  // namespace

void applyBuffNumb(Run& run, Unit& unit, double duration) {
  // With an effect strength of 0.25, the default 32000 ms become 40000. The loss of effectrate
  // belongs to the same buff, so it ends together with the numbness.
  run.applyBuff(unit,
                {.display = {"Numb"},
                 .duration = duration * (1 + run.loadUnit(run.actor).effectstrg),
                 .group = "NUMB",
                 .limit = 1,
                 .tags = {"DEBUFF", "NUMB"}},
                {numb(), numericEffect(-attr::effectrate, 0.5)});
}

void applyBuffDaze(Run& run, Unit& unit, double duration) {
  const UnitSnapshot actor = run.loadUnit(run.actor), target = run.loadUnit(unit);
  const double rate = std::min(actor.custom("$dazedurationrate") - target.custom("$undazedurationrate"), 1.0);
  // The factors come first and the flat changes last: 20000 ms with strength 0.2 and rate 0.5 are
  // 36000, then $dazeduration is added and $undazeduration taken off. The floor of 100 keeps
  // strong resistance from bringing the duration to 0, which would mean a buff without end.
  // inDuel() shortens the result afterwards, so a duel can go below the floor, down to 30 ms.
  const double lasts = std::max(100.0, duration * (1 + actor.effectstrg) * (1 + rate) + actor.custom("$dazeduration") -
                                           target.custom("$undazeduration"));
  run.applyBuff(
      unit,
      {.display = {"Daze"}, .duration = inDuel(run, lasts), .group = "DAZE", .limit = 1, .tags = {"DAZE", "DEBUFF"}},
      {daze()});
}

void applyBuffFreeze(Run& run, Unit& unit, double duration) {
  const double lasts = duration * (1 + run.loadUnit(run.actor).effectstrg);
  // The effect is the same daze() as in applyBuffDaze(), but the group and tags differ, so skills
  // that look for DAZE don't find a frozen fighter. The daze attributes of actor and target play
  // no part here.
  run.applyBuff(unit,
                {.display = {"Freeze"},
                 .duration = inDuel(run, lasts),
                 .group = "FREEZE",
                 .limit = 1,
                 .tags = {"CONTROL", "FREEZE", "DEBUFF"}},
                {daze()});
}

void applyBuffSilence(Run& run, Unit& unit, int combos) {
  // Two limits work side by side, the combos of the rivals and the 40000 ms. Effect strength
  // changes neither of them.
  run.applyBuff(unit,
                {.display = {"Silence"},
                 .duration = 40000,
                 .times = endCombo(combos, ofRivalSide(run.actor)),
                 .group = "SILENCE",
                 .limit = 1,
                 .tags = {"CONTROL", "SILENCE", "DEBUFF"}},
                {silence()});
}

void applyBuffPoison(Run& run, Unit& unit, double duration) {
  const UnitSnapshot actor = run.loadUnit(run.actor), target = run.loadUnit(unit);
  const double rate = 1 + ailmentBonus(actor, "$poisonhurt", target, "$poisonunhurt");
  // The tick is a share of the HP the target has now, not of its maximum, and it never exceeds the
  // actor's attack. With 100000 HP, strength 0.2 and rate 1 it would be 2400; an actor with 2000
  // attack gets 2000.
  const double tick = std::min(target.hp * 0.02 * (1 + actor.effectstrg) * rate, actor.atk);
  run.applyBuff(
      unit,
      {.display = {"Poison"}, .duration = duration, .group = "POISON", .limit = 1, .tags = {"DEBUFF", "DOT", "POISON"}},
      {periodHPDamage("POISON", tick, 4000), numericEffect(-attr::becuredrate, 0.5),
       numericEffect(-attr::shieldRate, 0.5)});
}

void applyBuffBurning(Run& run, Unit& unit, int copies, double duration) {
  const UnitSnapshot actor = run.loadUnit(run.actor), target = run.loadUnit(unit);
  // The rate stays between 0.1 and 3. Without the floor, a target with high resistance would take
  // no damage, or a negative amount.
  const double rate = std::max(1 + ailmentBonus(actor, "$burninghurt", target, "$burningunhurt"), 0.1);
  const double tick = actor.atk * 0.1 * (1 + actor.effectstrg) * rate;
  const double interval = (4000 + actor.custom("$burnig_sep_delta")) * (1 + actor.custom("$burning_sep_delta_rate"));
  const BuffConfig burning{
      .display = {"Burn"},
      .duration = (duration + actor.custom("$burning_time_delta")) * (1 + actor.custom("$burnig_time_delta_rate")),
      .group = "BURNING",
      .limit = 3 + static_cast<int>(actor.custom("$burning_limit_delta")),
      .tags = {"DEBUFF", "BURNING", "DEFDOWN"}};
  // The tick was worked out before the loop, so all copies burn equally hard, although each of
  // them also lowers defrate by 0.05. With `copies` at 0 or less nothing happens.
  for (; copies > 0; --copies)
    run.applyBuff(unit, burning, {periodHPDamage("BURNING", tick, interval), numericEffect(-attr::defrate, 0.05)});
}

void applyBuffBleeding(Run& run, Unit& unit, int copies) {
  const UnitSnapshot actor = run.loadUnit(run.actor), target = run.loadUnit(unit);
  const double rate = std::max(1 + ailmentBonus(actor, "$bleedhurt", target, "$bleedunhurt"), 0.1);
  const double tick = actor.atk * 0.2 * (1 + actor.effectstrg) * rate;
  const double interval = (4000 + actor.custom("$bleeding_sep_delta")) * (1 + actor.custom("$bleeding_sep_delta_rate"));
  // The flat change comes before the relative one: with a time delta of 4000 and a rate of 0.25,
  // the buff lasts (32000 + 4000) * 1.25 = 45000 ms. The limit drops the fraction of its delta, so
  // 1.9 allows one more copy.
  const BuffConfig bleeding{
      .display = {"Blood"},
      .duration = (32000 + actor.custom("$bleeding_time_delta")) * (1 + actor.custom("$bleeding_time_delta_rate")),
      .group = "BLEEDING",
      .limit = 5 + static_cast<int>(actor.custom("$bleeding_limit_delta")),
      .tags = {"DEBUFF", "DOT", "BLEEDING"}};
  for (; copies > 0; --copies) run.applyBuff(unit, bleeding, {periodHPDamage("BURNING", tick, interval)});
}

void applyBuffBloodCurse(Run& run, Unit& unit) {
  // An effect strength of 0.5 makes this 0.015 for each attribute, which is 0.075 once five curses
  // have added up.
  const double value = 0.01 * (1 + run.loadUnit(run.actor).effectstrg);
  run.applyBuff(unit,
                {.display = {"Vasmors"},
                 .group = "BLOODCURSE",
                 .limit = 5,
                 .tags = {"DEBUFF", "HURTRATEDOWN", "UNHURTRATEDOWN", "BLOODCURSE"}},
                {numericEffect(-attr::atkrate, value), numericEffect(-attr::defrate, value),
                 numericEffect(-attr::critrate, value), numericEffect(-attr::blockrate, value),
                 numericEffect(-attr::unblockrate, value), numericEffect(-attr::uncritrate, value),
                 numericEffect(-attr::blockstrg, value), numericEffect(-attr::critstrg, value),
                 numericEffect(-attr::effectstrg, value), numericEffect(-attr::effectrate, value),
                 numericEffect(-attr::uneffectrate, value)});
}

void applyBuffOverLord(Run& run, Unit& unit, int copies) {
  for (; copies > 0; --copies) {
    // Counted again for every copy, and with the new one included, so the display grows within a
    // single call: buffs 1 and 2 show OverLord, 3 to 6 DoubleOverLord, and from 7 on
    // TripleOverLord.
    const int count = run.countBuffs(unit, "HAOU") + 1;
    const char* display = count < 3 ? "OverLord" : count < 7 ? "DoubleOverLord" : "TripleOverLord";
    run.applyBuff(unit, {.display = {display}, .group = "HAOU", .limit = 8, .tags = {"BUFF", "ATKUP", "HAOU"}},
                  {numericEffect(+attr::critrate, 0.06)});
  }
}

int countHaou(const Run& run) { return countOnSide(run, "HAOU"); }

void raiseCriticalRate(Run& run, double strength) {
  // The bonus is fixed here. With five HAOU buffs on the side and strength 1.5 it is 5 * 0.02 *
  // 1.5 = 0.15, and it stays so even if the number of those buffs changes before the actor has
  // acted.
  run.applyBuff(run.actor,
                {.display = {"CritRateUp"}, .times = acted(1, ofActor(run.actor)), .tags = {"BUFF", "CRITRATEUP"}},
                {numericEffect(+attr::critrate, countHaou(run) * 0.02 * strength)});
}

void applyBuffShield(Run& run, Unit& unit, double value, int combos) {
  // The shield rate is that of the fighter who gets the shield, while effect strength comes from
  // the actor. A value of 1000 with shield rate 0.5 and strength 0.2 gives 1000 * 1.2 * 1.5 =
  // 1800.
  const double rate = 1 + std::min(run.loadUnit(unit).custom("$shieldrate"), 2.0);
  run.applyBuff(unit,
                {.display = {"Shield"}, .times = endCombo(combos, ofRivalSide(run.actor)), .tags = {"BUFF", "SHIELD"}},
                {shieldEffect(value * (1 + run.loadUnit(run.actor).effectstrg) * rate)});
}

OptionalEffect evalShieldValue(const Run& run, double value) {
  // Unlike applyBuffShield(), this takes the shield rate from the actor and leaves effect strength
  // out. A caller that wants it has to multiply it into `value`, as applyBuffFightingSpirit()
  // does.
  return shieldEffect(value * (1 + std::min(run.loadUnit(run.actor).custom("$shieldrate"), 2.0)));
}

void applyBuffDamageImmunity(Run& run, Unit& unit, double duration) {
  run.applyBuff(unit,
                {.display = {"DamageImmunity"},
                 .duration = duration,
                 .group = "DamageImmunity",
                 .limit = 1,
                 .tags = {"DamageImmunity"}},
                {damageImmunity()});
}

void applyBuffStorm(Run& run, Unit& unit, double duration) {
  const double strength = run.loadUnit(run.actor).effectstrg;
  // Effect strength counts twice in the bonus: 0.5 gives 0.5 * 0.2 * 1.5 = 0.15.
  run.applyBuff(
      unit,
      {.display = {"Strom"}, .duration = duration, .group = "STORM", .limit = 1, .tags = {"BUFF", "EFFECTSTRGUP"}},
      {numericEffect(+attr::effectstrg, strength * 0.2 * (1 + strength)), immuneEffect("DEBUFF"),
       numericEffect(+attr::hurtrate, 0.2)});
}

void applyBuffFightingSpirit(Run& run, Unit& unit) {
  constexpr const char* kUnderworld = "UNDERWORLD";
  const UnitSnapshot actor = run.loadUnit(run.actor);
  const double spirit = actor.custom("$spirit_factor");
  // Rounding up makes any positive fraction worth another full 32000 ms: a factor of 0.3 gives
  // 64000, a factor of 0 leaves 32000.
  const double lasts = 32000 * (1 + std::ceil(spirit));
  const double own = unit.side() == run.actor.side() && unit.tags.has(kUnderworld) ? 1.5 : 1;
  // An UNDERWORLD fighter on the actor's side with a spirit factor of 0.3 gets 1.5 * 1.3 = 1.95
  // times the shield, reflection and attack.
  const double strength = own * (1 + spirit);
  // Shield, reflection and attack are three buffs with groups and tags of their own, so that other
  // skills can find each of them separately.
  run.applyBuff(unit, {.duration = lasts, .group = "FIGHTSPIRITSHIELD1", .limit = 1, .tags = {"BUFF", "SHIELD"}},
                {evalShieldValue(run, strength * actor.maxHp * 0.1 * (1 + actor.effectstrg))});
  run.applyBuff(
      unit, {.display = {"DQ"}, .duration = lasts, .group = "FIGHTSPIRITREFLECT", .limit = 1, .tags = {"BUFF", "DQ"}},
      {numericEffect(+attr::reflection, strength * 0.1 * (1 + 0.5 * actor.effectstrg))});
  run.applyBuff(unit, {.duration = lasts, .group = "H061FIGHTSPIRITATK", .limit = 1, .tags = {"BUFF", "ATKUP"}},
                {numericEffect(+attr::atkrate, strength * 0.05 * (1 + 0.5 * actor.effectstrg))});
  if (run.friendUnits(marked({kUnderworld})).size() >= 2) run.speak(run.actor, "SkillEasterEgg_UNDERWORLD", 2000, 100);
}

void applyHPRecovery1(Run& run, Unit& unit, double amount) {
  run.applyHPRecovery(unit, amount);
  run.dispel(unit, "BLEEDING");
}

void applyHPMultiRecovery(Run& run, Unit& unit, double amount, const Hits& hits) {
  for (const Hit& hit : hits) {
    const double part = amount * hit.share;
    // Later parts run from a delayed call that refers to the run and the fighter, so both must
    // still exist by then. Each part goes through applyHPRecovery1() and so also stops bleeding
    // that began after the part before. 900 HP over three even hits are 300 each.
    if (hit.at <= 0)
      applyHPRecovery1(run, unit, part);
    else
      run.delayCall(hit.at, [&run, &unit, part] { applyHPRecovery1(run, unit, part); });
  }
}

void applyGrabEffect(Run& run, Unit& unit) {
  // It ends with the next action of `unit`, who need not be the run's actor.
  run.applyBuff(unit, {.times = acted(1, ofActor(unit))},
                {numericEffect(-attr::critstrg, 0.3), numericEffect(+attr::unblockrate, 10000)});
}

int countOnSide(const Run& run, std::string_view tag) {
  int count = 0;
  // Counts buffs, not fighters: one fighter with three of them adds three.
  for (const Unit* unit : run.friendUnits()) count += run.countBuffs(*unit, tag);
  return count;
}

void guardAgainstUniques(Reaction& run) {
  if (!run.hasPotentialBreak(3)) return;
  run.applyBuff(
      run.actor,
      {.display = {"UnHurtRateUp"}, .times = endCombo(1, ofRivalSide(run.actor)), .group = "POUNHUNT", .limit = 1},
      {numericEffect(+attr::uniqueUnhurt, run.arg("CommonFactor", 0.1))});
}

void paleFire(Run& run, Unit& unit, double duration) {
  run.applyBuff(unit, {.display = {"Fire_Purple"}, .duration = duration}, {statusEffect()});
}

void paleBoom(Run& run, Unit& unit) {
  run.applyBuff(unit, {.display = {"Boom_Purple"}, .duration = 3000}, {statusEffect()});
}

void yellowFire(Run& run, Unit& unit, double duration) {
  run.applyBuff(unit, {.display = {"Fire_Yellow"}, .duration = duration}, {statusEffect()});
}

void dalayqipao(Run& run, Unit& unit, std::string_view textKey, int fontSize, double delay) {
  constexpr const char* kFloating = "MAOZIPANDING";
  record::PlayVFX text;
  text.anim = "piaozi_toudingpiaozi";
  text.richText = textKey;
  text.fontSize = fontSize;
  text.point = {0.5, 1};
  // The marker buff tells for 2000 ms that a text is already over this fighter. A text that has to
  // wait doesn't set the marker itself. It is moved into the delayed call, so the function must
  // return here and not go on to use it.
  if (run.countBuffs(unit, kFloating)) {
    run.delayCall(delay, [&run, &unit, text = std::move(text)] { run.playVFX(unit, text); });
    return;
  }
  run.applyBuff(unit, {.duration = 2000, .tags = {kFloating}}, {statusEffect()});
  run.playVFX(unit, std::move(text));
}

}  // namespace qel
