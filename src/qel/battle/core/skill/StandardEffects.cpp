#include "qel/battle/core/skill/StandardEffects.h"

#include <algorithm>
#include <cmath>

#include "qel/battle/core/BattlePlayer.h"

namespace qel {
namespace {

/// In a duel of one against one, losing a turn costs too much.
double inDuel(const Run& run, double duration) {
  return run.countBuffs(run.actor, "ONEONONE") ? duration * 0.3 : duration;
}

/// How much harder an ailment hits: what the actor adds to it less what the target has against it.
double contest(const UnitSnapshot& actor, std::string_view hurt, const UnitSnapshot& target, std::string_view unhurt) {
  return std::min(actor.custom(hurt) - target.custom(unhurt), 2.0);
}

}  // namespace

void numb(Run& run, Unit& unit, double duration) {
  run.buff(unit,
           {.display = {"Numb"},
            .lasts = duration * (1 + run.snapshot(run.actor).effectstrg),
            .group = "NUMB",
            .limit = 1,
            .tags = {"DEBUFF", "NUMB"}},
           {effect::numb(), lower(attr::effectrate, 0.5)});
}

void daze(Run& run, Unit& unit, double duration) {
  const UnitSnapshot actor = run.snapshot(run.actor), target = run.snapshot(unit);
  const double rate = std::min(actor.custom("$dazedurationrate") - target.custom("$undazedurationrate"), 1.0);
  const double lasts = std::max(100.0, duration * (1 + actor.effectstrg) * (1 + rate) + actor.custom("$dazeduration") -
                                           target.custom("$undazeduration"));
  run.buff(unit,
           {.display = {"Daze"}, .lasts = inDuel(run, lasts), .group = "DAZE", .limit = 1, .tags = {"DAZE", "DEBUFF"}},
           {effect::daze()});
}

void freeze(Run& run, Unit& unit, double duration) {
  const double lasts = duration * (1 + run.snapshot(run.actor).effectstrg);
  run.buff(unit,
           {.display = {"Freeze"},
            .lasts = inDuel(run, lasts),
            .group = "FREEZE",
            .limit = 1,
            .tags = {"CONTROL", "FREEZE", "DEBUFF"}},
           {effect::daze()});
}

void silence(Run& run, Unit& unit, int combos) {
  run.buff(unit,
           {.display = {"Silence"},
            .lasts = 40000,
            .until = run.rivalCombos(combos),
            .group = "SILENCE",
            .limit = 1,
            .tags = {"CONTROL", "SILENCE", "DEBUFF"}},
           {effect::silence()});
}

void poison(Run& run, Unit& unit, double duration) {
  const UnitSnapshot actor = run.snapshot(run.actor), target = run.snapshot(unit);
  const double rate = 1 + contest(actor, "$poisonhurt", target, "$poisonunhurt");
  const double tick = std::min(target.hp * 0.02 * (1 + actor.effectstrg) * rate, actor.atk);
  run.buff(
      unit,
      {.display = {"Poison"}, .lasts = duration, .group = "POISON", .limit = 1, .tags = {"DEBUFF", "DOT", "POISON"}},
      {hurtsEvery(4000, "POISON", tick), lower(attr::becuredrate, 0.5), lower(attr::shieldRate, 0.5)});
}

void burn(Run& run, Unit& unit, int copies, double duration) {
  const UnitSnapshot actor = run.snapshot(run.actor), target = run.snapshot(unit);
  const double rate = std::max(1 + contest(actor, "$burninghurt", target, "$burningunhurt"), 0.1);
  const double tick = actor.atk * 0.1 * (1 + actor.effectstrg) * rate;
  const double interval = (4000 + actor.custom("$burnig_sep_delta")) * (1 + actor.custom("$burning_sep_delta_rate"));
  const BuffWords burning{
      .display = {"Burn"},
      .lasts = (duration + actor.custom("$burning_time_delta")) * (1 + actor.custom("$burnig_time_delta_rate")),
      .group = "BURNING",
      .limit = 3 + static_cast<int>(actor.custom("$burning_limit_delta")),
      .tags = {"DEBUFF", "BURNING", "DEFDOWN"}};
  for (; copies > 0; --copies)
    run.buff(unit, burning, {hurtsEvery(interval, "BURNING", tick), lower(attr::defrate, 0.05)});
}

void bleed(Run& run, Unit& unit, int copies) {
  const UnitSnapshot actor = run.snapshot(run.actor), target = run.snapshot(unit);
  const double rate = std::max(1 + contest(actor, "$bleedhurt", target, "$bleedunhurt"), 0.1);
  const double tick = actor.atk * 0.2 * (1 + actor.effectstrg) * rate;
  const double interval = (4000 + actor.custom("$bleeding_sep_delta")) * (1 + actor.custom("$bleeding_sep_delta_rate"));
  const BuffWords bleeding{
      .display = {"Blood"},
      .lasts = (32000 + actor.custom("$bleeding_time_delta")) * (1 + actor.custom("$bleeding_time_delta_rate")),
      .group = "BLEEDING",
      .limit = 5 + static_cast<int>(actor.custom("$bleeding_limit_delta")),
      .tags = {"DEBUFF", "DOT", "BLEEDING"}};
  for (; copies > 0; --copies) run.buff(unit, bleeding, {hurtsEvery(interval, "BURNING", tick)});
}

void curse(Run& run, Unit& unit) {
  const double value = 0.01 * (1 + run.snapshot(run.actor).effectstrg);
  run.buff(unit,
           {.display = {"Vasmors"},
            .group = "BLOODCURSE",
            .limit = 5,
            .tags = {"DEBUFF", "HURTRATEDOWN", "UNHURTRATEDOWN", "BLOODCURSE"}},
           {lower(attr::atkrate, value), lower(attr::defrate, value), lower(attr::critrate, value),
            lower(attr::blockrate, value), lower(attr::unblockrate, value), lower(attr::uncritrate, value),
            lower(attr::blockstrg, value), lower(attr::critstrg, value), lower(attr::effectstrg, value),
            lower(attr::effectrate, value), lower(attr::uneffectrate, value)});
}

void spotlight(Run& run, Unit& unit, int copies) {
  for (; copies > 0; --copies) {
    const int count = run.countBuffs(unit, "HAOU") + 1;
    const char* display = count < 3 ? "OverLord" : count < 7 ? "DoubleOverLord" : "TripleOverLord";
    run.buff(unit, {.display = {display}, .group = "HAOU", .limit = 8, .tags = {"BUFF", "ATKUP", "HAOU"}},
             {raise(attr::critrate, 0.06)});
  }
}

int sideSpotlights(const Run& run) {
  int count = 0;
  for (const Unit* unit : run.friends()) count += run.countBuffs(*unit, "HAOU");
  return count;
}

void shield(Run& run, Unit& unit, double value, int combos) {
  const double rate = 1 + std::min(run.snapshot(unit).custom("$shieldrate"), 2.0);
  run.buff(unit, {.display = {"Shield"}, .until = run.rivalCombos(combos), .tags = {"BUFF", "SHIELD"}},
           {effect::shield(value * (1 + run.snapshot(run.actor).effectstrg) * rate)});
}

EffectWord shieldEffect(const Run& run, double value) {
  return effect::shield(value * (1 + std::min(run.snapshot(run.actor).custom("$shieldrate"), 2.0)));
}

void laminate(Run& run, Unit& unit, double duration) {
  run.buff(unit,
           {.display = {"DamageImmunity"},
            .lasts = duration,
            .group = "DamageImmunity",
            .limit = 1,
            .tags = {"DamageImmunity"}},
           {damageImmunity()});
}

void storm(Run& run, Unit& unit, double duration) {
  const double strength = run.snapshot(run.actor).effectstrg;
  run.buff(
      unit, {.display = {"Strom"}, .lasts = duration, .group = "STORM", .limit = 1, .tags = {"BUFF", "EFFECTSTRGUP"}},
      {raise(attr::effectstrg, strength * 0.2 * (1 + strength)), effect::immune("DEBUFF"), raise(attr::hurtrate, 0.2)});
}

void fightingSpirit(Run& run, Unit& unit) {
  constexpr const char* kUnderworld = "UNDERWORLD";
  const UnitSnapshot actor = run.snapshot(run.actor);
  const double spirit = actor.custom("$spirit_factor");
  const double lasts = 32000 * (1 + std::ceil(spirit));
  const double own = unit.side() == run.actor.side() && unit.tags.has(kUnderworld) ? 1.5 : 1;
  const double strength = own * (1 + spirit);
  run.buff(unit, {.lasts = lasts, .group = "FIGHTSPIRITSHIELD1", .limit = 1, .tags = {"BUFF", "SHIELD"}},
           {shieldEffect(run, strength * actor.maxHp * 0.1 * (1 + actor.effectstrg))});
  run.buff(unit, {.display = {"DQ"}, .lasts = lasts, .group = "FIGHTSPIRITREFLECT", .limit = 1, .tags = {"BUFF", "DQ"}},
           {raise(attr::reflection, strength * 0.1 * (1 + 0.5 * actor.effectstrg))});
  run.buff(unit, {.lasts = lasts, .group = "H061FIGHTSPIRITATK", .limit = 1, .tags = {"BUFF", "ATKUP"}},
           {raise(attr::atkrate, strength * 0.05 * (1 + 0.5 * actor.effectstrg))});
  if (run.friends(marked({kUnderworld})).size() >= 2) run.say(run.actor, "SkillEasterEgg_UNDERWORLD", 2000, 100);
}

void nurse(Run& run, Unit& unit, double amount) {
  run.heal(unit, amount);
  run.strip(unit, "BLEEDING");
}

void nurseInBites(Run& run, Unit& unit, double amount, const Hits& bites) {
  for (const Hit& bite : bites) {
    const double part = amount * bite.share;
    if (bite.at <= 0)
      nurse(run, unit, part);
    else
      run.later(bite.at, [&run, &unit, part] { nurse(run, unit, part); });
  }
}

void grab(Run& run, Unit& unit) {
  run.buff(unit, {.until = acts(unit)}, {lower(attr::critstrg, 0.3), raise(attr::unblockrate, 10000)});
}

void guardAgainstUniques(Reaction& run) {
  if (!run.hasBreak(3)) return;
  run.buff(run.actor, {.display = {"UnHurtRateUp"}, .until = run.rivalCombos(1), .group = "POUNHUNT", .limit = 1},
           {raise(attr::uniqueUnhurt, run.factor("CommonFactor", 0.1))});
}

void violetFire(Run& run, Unit& unit, double duration) {
  run.buff(unit, {.display = {"Fire_Purple"}, .lasts = duration}, {onlyShown()});
}

void violetBlast(Run& run, Unit& unit) { run.buff(unit, {.display = {"Boom_Purple"}, .lasts = 3000}, {onlyShown()}); }

void yellowFire(Run& run, Unit& unit, double duration) {
  run.buff(unit, {.display = {"Fire_Yellow"}, .lasts = duration}, {onlyShown()});
}

void floatText(Run& run, Unit& unit, std::string_view textKey, int fontSize, double delay) {
  constexpr const char* kFloating = "MAOZIPANDING";
  record::PlayVFX text;
  text.anim = "piaozi_toudingpiaozi";
  text.richText = textKey;
  text.fontSize = fontSize;
  text.point = {0.5, 1};
  if (run.countBuffs(unit, kFloating)) {
    run.later(delay, [&run, &unit, text] { run.show(unit, text); });
    return;
  }
  run.buff(unit, {.lasts = 2000, .tags = {kFloating}}, {onlyShown()});
  run.show(unit, text);
}

}  // namespace qel
