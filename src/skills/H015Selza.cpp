#include "skills/H015Selza.h"

#include "qel/battle/core/skill/SkillKit.h"

// Selza sells fizz. What a bottle does surprises her too, but whatever good it did her, the enemy gets as a hiccup.

namespace qel {
namespace {

/// Each kind of good that she carries gives its opposite to the enemy.
struct Hiccup {
  const char* have;
  const char* display;
  const Attribute* attribute;  // none: damage over time
  const char* tag;
};
constexpr Hiccup kHiccups[] = {
    {"ATKUP", "AtkDown", &attr::atkrate, "ATKDOWN"},
    {"DEFUP", "DefDown", &attr::defrate, "DEFDOWN"},
    {"HOT", "Blood", nullptr, "DOT"},
    {"CRITRATEUP", "CritRateDown", &attr::critrate, "CRITRATEDOWN"},
    {"CRITSTRGUP", "CritStrgDown", &attr::critstrg, "CRITSTRGDOWN"},
    {"UNCRITRATEUP", "UnCritRateDown", &attr::uncritrate, "UNCRITRATEDOWN"},
    {"BLOCKRATEUP", "BlockRateDown", &attr::blockrate, "BLOCKRATEDOWN"},
    {"BLOCKSTRGUP", "BlockStrgDown", &attr::blockstrg, "BLOCKSTRGDOWN"},
    {"UNBLOCKRATEUP", "UnBlockRateDown", &attr::unblockrate, "UNBLOCKRATEDOWN"},
    {"EFFECTRATEUP", "EffectRateDown", &attr::effectrate, "EFFECTRATEDOWN"},
    {"UNEFFECTRATEUP", "UnEffectRateDown", &attr::uneffectrate, "UNEFFECTRATEDOWN"},
    {"EFFECTSTRGUP", "EffectStrgDown", &attr::effectstrg, "EFFECTSTRGDOWN"},
    {"REFLECTIONUP", "ReflectionDown", &attr::reflection, "REFLECTIONDOWN"},
    {"ABSORPTIONUP", "AbsorptionDown", &attr::absorption, "ABSORPTIONDOWN"},
};

void giveHiccups(Run& run, Unit& enemy) {
  const UnitSnapshot self = run.snapshot(run.actor);
  for (const Hiccup& hiccup : kHiccups) {
    if (!run.countBuffs(run.actor, hiccup.have)) continue;
    const auto effect =
        hiccup.attribute
            ? lower(*hiccup.attribute, 0.1 * (1 + self.effectstrg))
            : hurtsEvery(3000, "DOT",
                         std::min(run.snapshot(enemy).maxHp * 0.03 * (1 + 0.3 * self.effectstrg), 2 * self.atk));
    run.buff(enemy, {.display = {hiccup.display}, .until = run.rivalCombos(1), .tags = {"DEBUFF", hiccup.tag}},
             {effect});
  }
}

/// A bottle of the wrong crate. 1 draw.
void randomTrouble(Run& run, Unit& enemy) {
  switch (run.random(1, 6)) {
    case 1:
      return daze(run, enemy);
    case 2:
      return burn(run, enemy);
    case 3:
      return silence(run, enemy);
    case 4:
      return numb(run, enemy);
    case 5:
      return bleed(run, enemy);
    default:
      return poison(run, enemy);
  }
}

/// One of five buffs until the drinker's rivals have ended a combo.
void drink(Run& run, Unit& drinker, double strength) {
  const double maxHp = run.snapshot(drinker).maxHp;
  const int kind = run.random(1, 5);
  const double fill = run.random(0, 100) / 100.0;
  const double value = (0.1 + 0.05 * fill) * (1 + strength);
  const Until until = combosOf(opposeBattleSide(drinker.side()), 1);
  const auto pour = [&](const char* display, const char* group, const char* tag, const EffectWord& effect) {
    run.buff(drinker, {.display = {display}, .until = until, .group = group, .limit = 1, .tags = {"BUFF", tag, group}},
             {effect});
  };
  switch (kind) {
    case 1:
      return pour("AtkUp", "WINE1", "ATKUP", raise(attr::atkrate, value));
    case 2:
      return pour("DefUp", "WINE2", "DEFUP", raise(attr::defrate, value));
    case 3:
      return pour("CritRateUp", "WINE3", "CRITRATEUP", raise(attr::critrate, value));
    case 4:
      return pour("BlockRateUp", "WINE4", "BLOCKRATEUP", raise(attr::blockrate, value));
    default:
      return pour("", "WINE5", "HOT", healsEvery(4000, "HEAL", (0.01 + 0.02 * fill) * maxHp * (1 + 2 * strength)));
  }
}

Steps corkPop(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  co_await cast.at(267);
  Damage damage = cast.strike(cast.target);
  if (!cast.levelZero() && cast.hasBreak(2)) {
    damage *= 1.45;
    if (cast.affects(cast.target, cast.chance(0.25))) burn(cast, cast.target);
  }
  cast.hits(cast.target, damage, {{0, 0.1}, {433, 0.45}, {967, 0.45}});
}

Steps shakenBottle(Cast& cast) {
  cast.approach({-0.4, 0}, "skill2");
  co_await cast.at(233);
  const Damage damage = cast.strike(cast.target);
  if (!cast.levelZero() && cast.affects(cast.target, cast.chance(0.2))) burn(cast, cast.target);
  cast.hits(cast.target, damage, {{0, 0.1}, {333, 0.1}, {800, 0.1}, {933, 0.1}, {1100, 0.1}, {1200, 0.5}});
  if (cast.levelZero()) co_return;
  cast.giveRage(cast.actor, cast.flair(100));
  if (cast.hasBreak(3)) cast.giveRage(cast.actor, 80);
}

Steps fizzyRound(Cast& cast) {
  cast.mark(cast.enemies(rowOf(cast.target)), "target");
  cast.runAndPlay(cast.placeOf(cast.target, {-0.7, 0}), "skill3");
  co_await cast.at(300);
  if (!cast.levelZero()) drinkFizz(cast);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  if (!cast.levelZero() && cast.manages(cast.chance(0.2) * (1 + self.effectrate))) drinkFizz(cast);
  for (Unit* enemy : cast.enemies(rowOf(cast.target)))  // and a tenth more foams over
    cast.hits(*enemy, cast.strike(self, cast.snapshot(*enemy)), {{0, 0.1}, {300, 0.1}, {766, 0.4}, {1300, 0.5}});
}

/// The crate goes to the first or the last row that holds anybody. 1 draw when there is a choice.
bool aimsAtFirstRow(Cast& cast) {
  const bool front = !cast.enemies(inFrontRow).empty(), behind = !cast.enemies(!inFrontRow).empty();
  return front && behind ? cast.test(0.5) : !front;
}

Steps shakenCrate(Cast& cast) {
  const bool firstRow = aimsAtFirstRow(cast);
  const auto row = [&] { return firstRow ? cast.firstEnemyRow() : cast.lastEnemyRow(); };
  cast.mark(row(), "target");
  const int forward = cast.actor.side() == kBattleSideA ? -1 : 1;
  cast.runAndPlay({0, firstRow ? -0.5 * forward : forward, 2}, cast.awakened() ? "skill5:H015_skill4" : "skill4");

  co_await cast.at(660);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  if (cast.awakened())
    for (Unit* guest : cast.friends()) serveFizz(cast, *guest);
  const bool scares = cast.debut() != firstRow;  // three flames on an enemy cost it flair
  for (Unit* unit : row()) {
    UnitSnapshot enemy = cast.snapshot(*unit);
    if (!cast.levelZero()) {
      giveHiccups(cast, *unit);
      if (!firstRow) enemy = cast.snapshot(*unit);  // in the last row the hiccups weaken this very hit
      burn(cast, *unit);
      if (scares && cast.countBuffs(*unit, "BURNING") >= 3) cast.takeRage(*unit, cast.awakened() ? 200 : 100);
    }
    cast.hits(*unit, cast.strike(self, enemy), evenly({0, 300, 600, 933, 1133}));
  }
  if (!cast.awakened()) co_return;

  co_await cast.at(cast.debut() ? 2200 - kRunTime : 1800);
  for (Unit* unit : row())
    if (cast.affects(*unit, cast.chance(0.4))) randomTrouble(cast, *unit);
}

/// What an awakened Selza does once her creases have broken: the whole crate for one lane.
Steps wholeCrate(Cast& cast) {
  cast.mark(cast.target, "target1");
  cast.mark(cast.enemies(columnOf(cast.target)), "target");
  cast.runAndPlay(cast.placeOf(cast.target, {-0.7, 0}), "skill6:H015_skill4");

  co_await cast.at(834);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  for (Unit* guest : cast.friends()) serveFizz(cast, *guest);
  for (Unit* unit : cast.enemies(columnOf(cast.target))) {
    const UnitSnapshot enemy = cast.snapshot(*unit);
    burn(cast, *unit);
    cast.hits(*unit, cast.strike(self, enemy),
              {{0, 0.1}, {167, 0.1}, {334, 0.1}, {500, 0.1}, {667, 0.1}, {834, 0.2}, {10000, 0.3}});
    if (cast.affects(*unit, cast.chance(0.4) * (1 + self.effectstrg))) randomTrouble(cast, *unit);
    const int flames = cast.countBuffs(*unit, "BURNING");
    cast.takeRage(*unit, 100 * flames);
    cast.buff(*unit, {.display = {"RPSpeedDown"}, .until = cast.rivalCombos(1), .tags = {"DEBUFF", "DEFDOWN"}},
              {lower(attr::rageRate, 0.1 * flames)});
  }
  for (Unit* guest : cast.friends(marked({"DRAGON2", "WOLF2", "DRAGON", "WOLF"}))) {
    cast.buff(*guest, {.display = {"HurtRateUp"}, .until = cast.rivalCombos(1), .tags = {"BUFF", "HURTRATEUP"}},
              {raise(attr::hurtrate, 0.1)});
    cast.buff(*guest, {.display = {"EffectStrgUp"}, .until = cast.rivalCombos(1), .tags = {"BUFF", "EFFECTSTRGUP"}},
              {raise(attr::effectstrg, 0.1)});
  }
}

}  // namespace

void drinkFizz(Run& run) { drink(run, run.actor, run.snapshot(run.actor).effectstrg); }
void serveFizz(Run& run, Unit& drinker) { drink(run, drinker, 0); }

void defineH015Selza(SkillIndex& skills) {
  skills.card("SK_H015_A1", 1867, corkPop);
  skills.card("SK_H015_A2", 1733, shakenBottle).onEntering(guardAgainstUniques);
  skills.card("SK_H015_A3", 2300, fizzyRound);
  skills.unique("SK_H015_A4", 2067, shakenCrate).cutIn("3#SK_H015_A4").cutIn("1#SK_H015_A4", kAwakened);
  skills.passive("PassiveSkill_H015", Trigger::SelfEnter, [](Reaction& run) { drinkFizz(run); });
  skills.one("SK_H015_A4_Awaken_Break", 4034, wholeCrate, kAwakened).cutIn("3#SK_H015_Awaken_Potential");
}

}  // namespace qel
