/*
 * Runs four timed attacks of one fighter and registers them under their ids. Each is a coroutine
 * that moves up to the target, waits for a moment of its animation, calculates the damage once and
 * deals it in portions. The two strongest first replace the attack in their own snapshot by a
 * value from attackByDefence(). Skills that also give buffs to her or her side load the snapshots
 * before those, so the same cast's damage is calculated without them.
 */
#include "qel/battle/core/skill/SkillKit.h"

// Lisk, the usher. Her defence decides how hard she hits, and she protects the back row.

namespace qel {
namespace {

/// The attack of Lisk's strongest skills: 2.5 times her defence, but at most twice her attack.
double attackByDefence(const UnitSnapshot& self, double attackRate) {
  // The attack caps the result: def 1000 and defrate 1.2 give 3000, but atk 1200 with an
  // attackRate of 1 allows 2400, so 2400 is returned. More defence then adds nothing until the
  // attack rises too.
  return std::min(self.def * 2.5 * self.defrate, self.atk * 2 * attackRate);
}

/// Hits the target.
Steps ticketFirst(Cast& cast) {
  cast.approach({-0.5, 0}, "skill1");
  co_await cast.at(cast.levelZero() ? 133 : 67);
  const Damage damage = cast.evalDamage(cast.target);
  // Both lists of shares add up to 1, so the level changes the rhythm of the hits and not their
  // total.
  if (cast.levelZero())
    cast.applyHPMultiDamage(cast.target, damage, {{0, 0.2}, {300, 0.2}, {833, 0.6}});
  else
    cast.applyHPMultiDamage(cast.target, damage, {{0, 0.2}, {367, 0.2}, {633, 0.6}});
}

/// Hits the target, gives rage, and may raise Lisk's defence.
Steps holdDoor(Cast& cast) {
  cast.approach({-0.6, 0}, "skill2");
  co_await cast.at(300);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (!cast.levelZero()) {
    cast.applyRP(cast.actor, cast.arg("rage", 100));
    // The effect rate scales the chance before it is evaluated: 0.2 with an effectrate of 0.5 goes
    // in as 0.3.
    if (cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.2) * (1 + self.effectrate))))
      cast.applyBuff(cast.actor,
                     {.display = {"DefUp"},
                      .times = endCombo(1, ofRivalSide(cast.actor)),
                      .group = "DEFRATEUPC",
                      .limit = 1,
                      .tags = {"BUFF", "DEFUP", "DEFRATEUPC"}},
                     {numericEffect(+attr::defrate, 0.15)});
  }
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy), evenly({0, 200, 667, 1000, 1400}));
}

// Front row units are left out whatever `whom` selects. Lisk isn't excluded, so she can get the
// buff herself when she stands in the back.
void guardBackRow(Cast& cast, const Selector& whom, double value) {
  for (Unit* guarded : cast.friendUnits(!frontRow && whom))
    cast.applyBuff(*guarded,
                   {.display = {"BlockRateUp"},
                    .times = endCombo(1, ofRivalSide(cast.actor)),
                    .group = "BLOCKRATEUPA",
                    .limit = 3,
                    .tags = {"BUFF", "BLOCKRATEUP"}},
                   {numericEffect(+attr::blockrate, value)});
}

/// Raises the block rate of Lisk's back row and hits the target, which can't block. The skill may make enemies attack
/// her.
Steps swingDoor(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(333);
  // Comes before the snapshots, which would miss a change of stats made after they are loaded.
  applyGrabEffect(cast, cast.actor);
  UnitSnapshot self = cast.loadUnit(cast.actor);
  const UnitSnapshot enemy = cast.loadUnit(cast.target);
  if (!cast.levelZero()) {
    // Changes the local copy, not Lisk herself. Passing atkrate lets attack bonuses lift the cap:
    // atk 1000 and atkrate 1.3 allow 2600, where slamDoor() stops at 2000.
    self.atk = attackByDefence(self, self.atkrate);
    // The two selectors are opposites, so a unit in the back row gets either 0.1 or 0.2, never
    // both.
    guardBackRow(cast, !isFemale, 0.1);
    guardBackRow(cast, isFemale, 0.2);
    if (cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.2) * (1 + self.effectrate))))
      cast.applyBuff(
          cast.actor,
          {.display = {"Taunt"}, .times = endCombo(2, ofRivalSide(cast.actor)), .group = "H026_A3", .limit = 1},
          {numericEffect(+attr::taunt, 0.3)});
  }
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy), {{0, 0.2}, {633, 0.8}});
}

// Uses the same buff group as holdDoor(), but with a limit of 3 instead of 1. A new group name
// here would separate the two.
void raiseOwnDefence(Cast& cast) {
  const auto until = endCombo(1, ofRivalSide(cast.actor));
  if (cast.awakened())
    cast.applyBuff(cast.actor,
                   {.display = {"DefUp", "BlockRateUp"},
                    .times = until,
                    .group = "DEFRATEUPC",
                    .limit = 3,
                    .tags = {"BUFF", "DEFUP", "DEFRATEUPC"}},
                   {numericEffect(+attr::defrate, 0.25), numericEffect(+attr::blockrate, 0.2)});
  else
    cast.applyBuff(cast.actor,
                   {.display = {"DefUp"},
                    .times = until,
                    .group = "DEFRATEUPC",
                    .limit = 3,
                    .tags = {"BUFF", "DEFUP", "DEFRATEUPC"}},
                   {numericEffect(+attr::defrate, 0.2)});
}

/// Raises Lisk's defence, hits the target, and may silence it.
Steps slamDoor(Cast& cast) {
  cast.approach({-0.7, 0}, "skill4");

  // The condition is the whole `||` expression, so either case alone gives 600.
  co_await cast.at(cast.awakened() || cast.debut() ? 600 : 533);
  UnitSnapshot self = cast.loadUnit(cast.actor);
  const UnitSnapshot enemy = cast.loadUnit(cast.target);
  // `self` is from before these buffs, so they don't count for this skill's damage.
  raiseOwnDefence(cast);
  // Must precede evalDamage(), which gets this copy.
  self.atk = attackByDefence(self, 1);
  const Damage damage = cast.evalDamage(self, enemy);
  if (cast.awakened())
    cast.applyHPMultiDamage(cast.target, damage,
                            {{0, 0.1},
                             {67, 0.05},
                             {567, 0.05},
                             {733, 0.05},
                             {900, 0.05},
                             {1367, 0.05},
                             {1467, 0.05},
                             {1933, 0.05},
                             {2400, 0.1},
                             {2400, 0.1},
                             {2666, 0.1},
                             {2900, 0.25}});
  else
    cast.applyHPMultiDamage(cast.target, damage,
                            {{0, 0.1},
                             {367, 0.1},
                             {667, 0.1},
                             {1033, 0.1},
                             {1433, 0.1},
                             {1933, 0.1},
                             {2133, 0.1},
                             {2333, 0.1},
                             {2633, 0.2}});

  co_await cast.at(3400);
  // Unlike the chances in holdDoor() and swingDoor(), this one isn't scaled by effectrate.
  if (cast.probTest(cast.evalProbValue2(cast.arg("chance", cast.awakened() ? 0.3 : 0.2))))
    applyBuffSilence(cast, cast.target);
}

}  // namespace

void defineH026Lisk(SkillIndex& skills) {
  skills.card("SK_H026_A1", 1500, ticketFirst);
  skills.card("SK_H026_A2", 2067, holdDoor);
  skills.card("SK_H026_A3", 1333, swingDoor);
  skills.unique("SK_H026_A4", 3567, slamDoor);
}

}  // namespace qel
