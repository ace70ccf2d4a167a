#include "qel/battle/core/skill/SkillKit.h"

// Selza, who sells drinks. Her skills give her random buffs. Her unique skill lowers those attributes of the enemies
// that her own buffs have raised for her.

namespace qel {
namespace {

/// What an enemy gets if Selza has a buff with the tag `have`.
struct Weakening {
  const char* have;
  const char* display;
  // Null for damage over time.
  const Attribute* attribute;
  const char* tag;
};
constexpr Weakening kWeakenings[] = {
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

void weakenByOwnBuffs(Run& run, Unit& enemy) {
  const UnitSnapshot self = run.loadUnit(run.actor);
  for (const Weakening& weakening : kWeakenings) {
    if (!run.countBuffs(run.actor, weakening.have)) continue;
    const auto effect =
        weakening.attribute
            ? numericEffect(-*weakening.attribute, 0.1 * (1 + self.effectstrg))
            : periodHPDamage(
                  "DOT", std::min(run.loadUnit(enemy).maxHp * 0.03 * (1 + 0.3 * self.effectstrg), 2 * self.atk), 3000);
    run.applyBuff(enemy,
                  {.display = {weakening.display},
                   .times = endCombo(1, ofRivalSide(run.actor)),
                   .tags = {"DEBUFF", weakening.tag}},
                  {effect});
  }
}

/// Gives the enemy one of six ailments. 1 draw.
void giveRandomAilment(Run& run, Unit& enemy) {
  switch (run.random(1, 6)) {
    case 1:
      return applyBuffDaze(run, enemy);
    case 2:
      return applyBuffBurning(run, enemy);
    case 3:
      return applyBuffSilence(run, enemy);
    case 4:
      return applyBuffNumb(run, enemy);
    case 5:
      return applyBuffBleeding(run, enemy);
    default:
      return applyBuffPoison(run, enemy);
  }
}

/// Gives the fighter one of five buffs, which lasts until the rivals have ended a combo. 2 draws.
void giveRandomBuff(Run& run, Unit& unit, double strength) {
  const double maxHp = run.loadUnit(unit).maxHp;
  const int kind = run.random(1, 5);
  const double luck = run.random(0, 100) / 100.0;
  const double value = (0.1 + 0.05 * luck) * (1 + strength);
  const BuffTimes times = endCombo(1, ofRivalSide(unit));
  const auto give = [&](const char* display, const char* group, const char* tag, const OptionalEffect& effect) {
    run.applyBuff(unit,
                  {.display = {display}, .times = times, .group = group, .limit = 1, .tags = {"BUFF", tag, group}},
                  {effect});
  };
  switch (kind) {
    case 1:
      return give("AtkUp", "WINE1", "ATKUP", numericEffect(+attr::atkrate, value));
    case 2:
      return give("DefUp", "WINE2", "DEFUP", numericEffect(+attr::defrate, value));
    case 3:
      return give("CritRateUp", "WINE3", "CRITRATEUP", numericEffect(+attr::critrate, value));
    case 4:
      return give("BlockRateUp", "WINE4", "BLOCKRATEUP", numericEffect(+attr::blockrate, value));
    default:
      return give("", "WINE5", "HOT", periodHPRecover("HEAL", (0.01 + 0.02 * luck) * maxHp * (1 + 2 * strength), 4000));
  }
}

/// Give Selza or a teammate a random buff. Only Selza's own grows with her effect strength.
void strengthenHerself(Run& run) { giveRandomBuff(run, run.actor, run.loadUnit(run.actor).effectstrg); }
void strengthenTeammate(Run& run, Unit& unit) { giveRandomBuff(run, unit, 0); }

/// Hits the target. With the second potential break it hits harder and may burn the target.
Steps corkPop(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  co_await cast.at(267);
  Damage damage = cast.evalDamage(cast.target);
  if (!cast.levelZero() && cast.hasPotentialBreak(2)) {
    damage *= kSecondBreakDamage;
    if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.25)))) applyBuffBurning(cast, cast.target);
  }
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.1}, {433, 0.45}, {967, 0.45}});
}

/// Hits the target, gives rage, and may burn the target.
Steps shakenBottle(Cast& cast) {
  cast.approach({-0.4, 0}, "skill2");
  co_await cast.at(233);
  const Damage damage = cast.evalDamage(cast.target);
  if (!cast.levelZero() && cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2))))
    applyBuffBurning(cast, cast.target);
  cast.applyHPMultiDamage(cast.target, damage,
                          {{0, 0.1}, {333, 0.1}, {800, 0.1}, {933, 0.1}, {1100, 0.1}, {1200, 0.5}});
  if (cast.levelZero()) co_return;
  cast.applyRP(cast.actor, cast.arg("rage", 100));
  if (cast.hasPotentialBreak(3)) cast.applyRP(cast.actor, kThirdBreakRage);
}

/// Gives Selza one or two random buffs and hits the target's row.
Steps fizzyRound(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(rowOf(cast.target)), "target");
  cast.runTo(cast.target, {-0.7, 0}, "skill3");
  co_await cast.at(300);
  if (!cast.levelZero()) strengthenHerself(cast);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  if (!cast.levelZero() && cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.2) * (1 + self.effectrate))))
    strengthenHerself(cast);
  // The shares add up to 1.1, so the damage is a tenth higher.
  for (Unit* enemy : cast.enemyUnits(rowOf(cast.target)))
    cast.applyHPMultiDamage(*enemy, cast.evalDamage(self, cast.loadUnit(*enemy)),
                            {{0, 0.1}, {300, 0.1}, {766, 0.4}, {1300, 0.5}});
}

/// Whether the skill strikes the first row that isn't empty, and not the last one. 1 draw when there is a choice.
bool aimsAtFirstRow(Cast& cast) {
  const bool front = !cast.enemyUnits(frontRow).empty(), behind = !cast.enemyUnits(!frontRow).empty();
  return front && behind ? cast.probTest(0.5) : !front;
}

/// Burns and hits the first or the last row of the enemies, and lowers attributes there that Selza's own buffs have
/// raised for her.
Steps shakenCrate(Cast& cast) {
  const bool firstRow = aimsAtFirstRow(cast);
  const auto row = [&] { return firstRow ? cast.enemyUnits(firstNonEmptyRow) : cast.enemyUnits(lastNonEmptyRow); };
  cast.assignRoles(row(), "target");
  const int forward = cast.actor.side() == kBattleSideA ? -1 : 1;
  cast.performSkillAnimation({0, firstRow ? -0.5 * forward : forward, 2},
                             cast.awakened() ? "skill5:H015_skill4" : "skill4");

  co_await cast.at(660);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  if (cast.awakened())
    for (Unit* friendly : cast.friendUnits()) strengthenTeammate(cast, *friendly);
  // Whether enemies with three burns or more lose rage.
  const bool takesRage = cast.debut() != firstRow;
  for (Unit* unit : row()) {
    UnitSnapshot enemy = cast.loadUnit(*unit);
    if (!cast.levelZero()) {
      weakenByOwnBuffs(cast, *unit);
      // In the last row the damage is computed with the lowered attributes, in the first row without.
      if (!firstRow) enemy = cast.loadUnit(*unit);
      applyBuffBurning(cast, *unit);
      if (takesRage && cast.countBuffs(*unit, "BURNING") >= 3) cast.applyRPDown(*unit, cast.awakened() ? 200 : 100);
    }
    cast.applyHPMultiDamage(*unit, cast.evalDamage(self, enemy), evenly({0, 300, 600, 933, 1133}));
  }
  if (!cast.awakened()) co_return;

  co_await cast.at(cast.debut() ? 2200 - kRunTime : 1800);
  for (Unit* unit : row())
    if (cast.probTest(cast.evalProbValue1(*unit, cast.arg("chance", 0.4)))) giveRandomAilment(cast, *unit);
}

/// Selza's awakened unique skill after a potential break, which strikes the target's column.
Steps wholeCrate(Cast& cast) {
  cast.assignRoles(cast.target, "target1");
  cast.assignRoles(cast.enemyUnits(colOf(cast.target)), "target");
  cast.runTo(cast.target, {-0.7, 0}, "skill6:H015_skill4");

  co_await cast.at(834);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* friendly : cast.friendUnits()) strengthenTeammate(cast, *friendly);
  for (Unit* unit : cast.enemyUnits(colOf(cast.target))) {
    const UnitSnapshot enemy = cast.loadUnit(*unit);
    applyBuffBurning(cast, *unit);
    cast.applyHPMultiDamage(*unit, cast.evalDamage(self, enemy),
                            {{0, 0.1}, {167, 0.1}, {334, 0.1}, {500, 0.1}, {667, 0.1}, {834, 0.2}, {1000, 0.3}});
    if (cast.probTest(cast.evalProbValue1(*unit, cast.arg("chance", 0.4) * (1 + self.effectstrg))))
      giveRandomAilment(cast, *unit);
    const int burns = cast.countBuffs(*unit, "BURNING");
    cast.applyRPDown(*unit, 100 * burns);
    cast.applyBuff(
        *unit,
        {.display = {"RPSpeedDown"}, .times = endCombo(1, ofRivalSide(cast.actor)), .tags = {"DEBUFF", "DEFDOWN"}},
        {numericEffect(-attr::rageRate, 0.1 * burns)});
  }
  for (Unit* friendly : cast.friendUnits(marked({"DRAGON2", "WOLF2", "DRAGON", "WOLF"}))) {
    cast.applyBuff(
        *friendly,
        {.display = {"HurtRateUp"}, .times = endCombo(1, ofRivalSide(cast.actor)), .tags = {"BUFF", "HURTRATEUP"}},
        {numericEffect(+attr::hurtrate, 0.1)});
    cast.applyBuff(
        *friendly,
        {.display = {"EffectStrgUp"}, .times = endCombo(1, ofRivalSide(cast.actor)), .tags = {"BUFF", "EFFECTSTRGUP"}},
        {numericEffect(+attr::effectstrg, 0.1)});
  }
}

}  // namespace

void defineH015Selza(SkillIndex& skills) {
  skills.card("SK_H015_A1", 1867, corkPop);
  skills.card("SK_H015_A2", 1733, shakenBottle).onEntering(guardAgainstUniques);
  skills.card("SK_H015_A3", 2300, fizzyRound);
  skills.unique("SK_H015_A4", 2067, shakenCrate).cutIn("3#SK_H015_A4").cutIn("1#SK_H015_A4", kAwakened);
  skills.passive("PassiveSkill_H015", Trigger::SelfEnter, [](Reaction& run) { strengthenHerself(run); });
  skills.one("SK_H015_A4_Awaken_Break", 4034, wholeCrate, kAwakened).cutIn("3#SK_H015_Awaken_Potential");
}

}  // namespace qel
