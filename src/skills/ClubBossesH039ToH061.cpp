#include "skills/ClubBoss.h"

namespace qel {
namespace {

/// Extra damage against a bleeding enemy: a share of its full health, at most `most` times the boss's attack.
double bleedingBonus(const Cast& cast, const UnitSnapshot& self, const UnitSnapshot& enemy, double share, double most) {
  return cast.countBuffs(*enemy.unit, "BLEEDING") ? std::min(enemy.maxHp * share, most * self.atk) : 0;
}

// --- H039 Jilka takes rage from her target.

/// Raises the boss's chance of critical hits, hits the target, and may take rage from it.
Steps badgeThrow(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(267);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  const Damage damage = cast.evalDamage(self, cast.loadUnit(cast.target));
  changeAttribute(cast, cast.actor, "CritRateUp", +attr::critrate, 0.2 * effectStrength(self), {"BUFF", "ATKUP"},
                  "CRITRATEUPB", 16000);
  if (cast.probTest(cast.evalProbValue1(cast.target, 0.5))) cast.applyRPDown(cast.target, 100);
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.1}, {433, 0.2}, {1000, 0.3}, {1600, 0.4}});
}

/// Hits the target and takes rage from it. A target without any rage left may be dazed.
Steps fanMarch(Cast& cast) {
  cast.approach({-0.63, 0}, "skill4");
  co_await cast.at(733);
  strike(cast, cast.loadUnit(cast.actor), cast.target, {{0, 0.2}, {867, 0.2}, {1600, 0.2}, {2733, 0.4}});

  co_await cast.at(3480);
  cast.applyRPDown(cast.target, 350);
  if (cast.countBuffs(cast.target, "BURNING")) cast.applyRPDown(cast.target, 150);
  if (cast.loadUnit(cast.target).rp == 0 && cast.probTest(cast.evalProbValue1(cast.target, 0.2)))
    applyBuffDaze(cast, cast.target);
}

// --- H046 Zuzek numbs and silences a row.

void showSparks(Cast& cast) {
  for (Unit* enemy : cast.enemyUnits(rowOf(cast.target)))
    cast.applyBuff(*enemy, {.display = {"Senwa"}, .duration = 700}, {statusEffect()});
}

/// Lowers the attack of the target's row, hits it, and may numb it.
Steps balloonRow(Cast& cast) {
  const Selector row = rowOf(cast.target);
  cast.assignRoles(cast.enemyUnits(row), "target");
  cast.runToRow(cast.target, -0.6, "skill3");

  co_await cast.at(167);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* unit : cast.enemyUnits(row)) {
    const UnitSnapshot enemy = cast.loadUnit(*unit);
    if (cast.probTest(cast.evalProbValue1(*unit, 0.2))) applyBuffNumb(cast, *unit);
    changeAttribute(cast, *unit, "AtkDown", -attr::atkrate, 0.1 * effectStrength(self), {"DEBUFF", "ATKDOWN"});
    strike(cast, self, enemy, *unit, {{0, 0.2}, {267, 0.2}, {600, 0.2}, {1467, 0.4}});
  }
  co_await cast.at(1533);
  showSparks(cast);
}

/// Hits the target's row and may silence enemies there. The boss's side gets more effect strength.
Steps bigCrackle(Cast& cast) {
  const Selector row = rowOf(cast.target);
  cast.assignRoles(cast.enemyUnits(row), "target1");
  cast.assignRoles(cast.enemyUnits(!row), "target2");
  cast.runToRow(cast.target, -0.7, "skill4");

  co_await cast.at(467);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  const std::vector<Unit*> struck = cast.enemyUnits(row);
  // If there are several enemies, at least one is silenced. A single enemy may escape it.
  bool isAnySilenced = struck.size() == 1;
  for (Unit* unit : struck) {
    const UnitSnapshot enemy = cast.loadUnit(*unit);
    if (cast.probTest(cast.evalProbValue1(*unit, 0.2))) applyBuffSilence(cast, *unit), isAnySilenced = true;
    const Damage damage = cast.evalDamage(self, enemy) * (cast.countBuffs(*unit, "BLEEDING") ? 1.1 : 1);
    cast.applyHPMultiDamage(*unit, damage, {{0, 0.4}, {1000, 0.6}});
  }
  if (!isAnySilenced)
    for (Unit* unit : cast.randomN(1, cast.enemyUnits(row))) applyBuffSilence(cast, *unit);

  co_await cast.at(1300);
  const double strength = effectStrength(cast.loadUnit(cast.actor));
  for (Unit* friendly : cast.friendUnits())
    changeAttribute(cast, *friendly, "EffectStrgUp", +attr::effectstrg, 0.3 * strength, {"DEBUFF", "EFFECTRATEUP"});
  showSparks(cast);
}

// --- H047 Harko lowers attack and effect strength, and freezes enemies.

/// Lowers the attack of the target's column and hits it. By chance the whole column is frozen.
Steps flatNote(Cast& cast) {
  const Selector column = colOf(cast.target);
  cast.assignRoles(cast.enemyUnits(column), "target");
  cast.runTo(cast.target, {-0.7, 0}, "skill3");

  co_await cast.at(633);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* enemy : cast.enemyUnits(column)) {
    changeAttribute(cast, *enemy, "AtkDown", -attr::atkrate, 0.1 * effectStrength(self), {"DEBUFF", "ATKDOWN"},
                    "ATKRATEDOWNB");
    strike(cast, self, *enemy, evenly({0, 333, 666, 1000}));
  }
  co_await cast.at(1800);
  if (cast.probTest(cast.evalProbValue1(cast.target, 0.2)))
    for (Unit* enemy : cast.enemyUnits(column)) applyBuffFreeze(cast, *enemy);
}

/// Lowers the effect strength of all enemies, hits the target, and may freeze it. The attack can't be blocked.
Steps finalTuning(Cast& cast) {
  applyGrabEffect(cast, cast.actor);
  cast.approach({-0.7, 0}, "skill4");
  co_await cast.at(3567);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  for (Unit* unit : cast.enemyUnits())
    changeAttribute(cast, *unit, "EffectStrgDown", -attr::effectstrg, 0.05 * effectStrength(self),
                    {"DEBUFF", "EFFECTSTRGDOWN"}, "EFFECTSTRGDOWNB");
  strike(cast, self, enemy, cast.target, kAtOnce);
  co_await cast.at(3600);
  if (cast.probTest(cast.evalProbValue1(cast.target, 0.3))) applyBuffFreeze(cast, cast.target);
}

// --- H048 burns enemies, and gives shields that grow with the target's burns.

/// Hits the target and may burn it. The boss takes less damage for some time.
Steps warmGloves(Cast& cast) {
  cast.approach({-0.8, 0}, "skill3");
  co_await cast.at(133);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  strike(cast, self, cast.target, restWithLast(0.1, {0, 533, 900, 1200, 1533, 1800, 2100, 2367}));
  changeAttribute(cast, cast.actor, "UnHurtRateUp", +attr::unhurtrate, 0.1 * effectStrength(self),
                  {"BUFF", "UNHURTRATEUP"}, "UNHURTRATEUPA");
  if (cast.probTest(cast.evalProbValue1(cast.target, 0.2))) applyBuffBurning(cast, cast.target);
  co_await cast.at(1033);
  yellowFire(cast, cast.target, 1800);
}

/// Burns and hits the target's column. The boss's side gets shields that grow with the target's burns.
Steps fireScreen(Cast& cast) {
  const Selector column = colOf(cast.target);
  cast.assignRoles(cast.enemyUnits(column), "target");
  cast.runTo(cast.target, {-0.8, 0}, "skill4");

  co_await cast.at(933);
  for (Unit* enemy : cast.enemyUnits(column)) yellowFire(cast, *enemy, 1500);
  co_await cast.at(1167);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* enemy : cast.enemyUnits(column)) applyBuffBurning(cast, *enemy);
  const double shieldPerBurn = self.def * cast.arg("shieldFactor1", 1.2) * (1 + 2 * self.effectstrg);
  const OptionalEffect shield =
      evalShieldValue(cast, cast.countBuffs(cast.target, "BURNING") * shieldPerBurn + cast.arg("shieldFactor2", 0));
  for (Unit* friendly : cast.friendUnits())
    cast.applyBuff(*friendly, {.display = {"Shield"}, .duration = 32000, .tags = {"BUFF", "SHIELD"}}, {shield});
  for (Unit* enemy : cast.enemyUnits(column)) strike(cast, self, *enemy, kAtOnce);
}

// --- H049 Getalin strikes all enemies, and then each one again for every neighbour it has.

/// Makes the boss do more damage and take less, hits the target, and may slow down its rage.
Steps dueToday(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(233);
  const UnitSnapshot before = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (cast.probTest(cast.evalProbValue1(cast.target, 0.2)))
    changeAttribute(cast, cast.target, "RPSpeedDown", -attr::rageRate,
                    std::min(0.5 * (1 + before.effectstrg * 0.5) * enemy.hpRatio, 0.5), {"DEBUFF", "DEFDOWN"}, "",
                    8000);
  const double value = 0.1 * effectStrength(before);
  changeAttribute(cast, cast.actor, "HurtRateUp", +attr::hurtrate, value, {"BUFF", "HURTRATEUP"}, "HURTRATEUPA");
  changeAttribute(cast, cast.actor, "UnHurtRateUp", +attr::unhurtrate, value, {"BUFF", "UNHURTRATEUP"},
                  "UNHURTRATEUPA");
  strike(cast, cast.loadUnit(cast.actor), enemy, cast.target, {{0, 0.2}, {433, 0.2}, {733, 0.2}, {1167, 0.4}});
}

/// Hits all enemies, then each one again for every neighbour it has, and may daze them.
Steps finalReminder(Cast& cast) {
  constexpr const char* kHitAgain = "VELSHARQUAKE";
  cast.assignRoles(cast.enemyUnits(), "target");
  cast.performSkillAnimation({0, cast.actor.side() == kBattleSideA ? -1.0 : 1.0, 2}, "skill4");

  co_await cast.at(500);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* enemy : cast.enemyUnits()) {
    strike(cast, self, *enemy, {{0, 0.5}, {1067, 0.5}});
    if (cast.probTest(cast.evalProbValue1(cast.target, 0.12))) applyBuffDaze(cast, *enemy);
  }

  co_await cast.at(2400);
  for (const Unit* source : cast.enemyUnits())
    for (Unit* neighbour : cast.enemyUnits(neighborsOf(*source) && !oneself(*source))) {
      cast.applyHPDamage(*neighbour, cast.evalDamage(self, cast.loadUnit(*neighbour), {1, 0.2, 0}));
      mark(cast, *neighbour, kHitAgain, 1000);
    }
  for (Unit* enemy : cast.enemyUnits(hasBuff(kHitAgain))) {
    changeAttribute(cast, *enemy, "AtkDown", -attr::atkrate, 0.1 * effectStrength(self), {"DEBUFF", "ATKDOWN"},
                    "ATKRATEDOWNB", 16000);
    if (cast.probTest(cast.evalProbValue1(cast.target, 0.08))) applyBuffDaze(cast, *enemy);
  }
}

// --- H050 Adda strikes the target and its neighbours, or six random enemies.

/// Hits the target and its neighbours, and may daze the last enemy in the target's column.
Steps longDivision(Cast& cast) {
  const Selector column = colOf(cast.target), around = neighborsOf(cast.target);
  const Selector high = around && above(cast.target), middle = around && column, low = around && below(cast.target);
  cast.assignRoles(cast.enemyUnits(high), "targethigh");
  cast.assignRoles(cast.enemyUnits(middle), "targetmid");
  cast.assignRoles(cast.enemyUnits(low), "targetlow");
  cast.runTo(cast.target, {-0.8, 0}, "skill3");

  co_await cast.at(567);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  // For enemies with nobody in front of them: every hit is critical, but with half the critical strength.
  UnitSnapshot surelyCritical = self;
  surelyCritical.critrate = 10;
  surelyCritical.critstrg /= 2;
  int struck = 0;
  for (Unit* enemy : cast.enemyUnits(high)) {
    strike(cast, self, *enemy, restWithLast(0.1, {0, 167, 733, 867, 967, 1400}));
    ++struck;
  }
  for (Unit* enemy : cast.enemyUnits(middle)) {
    strike(cast, cast.enemyUnits(frontOf(*enemy)).empty() ? surelyCritical : self, *enemy,
           restWithLast(0.1, {167, 333, 600, 733, 967, 1067, 1267, 1400}));
    ++struck;
  }
  for (Unit* enemy : cast.enemyUnits(low)) {
    strike(cast, self, *enemy, restWithLast(0.1, {333, 467, 600, 1067, 1167, 1267, 1400}));
    ++struck;
  }

  co_await cast.at(2100);
  for (Unit* enemy : cast.enemyUnits(column))
    if (cast.enemyUnits(backOf(*enemy)).empty() && cast.probTest(cast.evalProbValue1(*enemy, 0.2 + 0.15 * struck)))
      applyBuffDaze(cast, *enemy);
}

/// Hits six times, each time a random enemy. An enemy that wasn't hit yet takes more damage than the one before. One
/// that was hit already bleeds, and the hit heals Adda.
Steps sixSums(Cast& cast) {
  constexpr const char* kHitBefore = "JUATTACK";
  struct Charge {
    // Milliseconds: when Adda runs, when she hits, and for how long the enemy is marked as hit.
    double starts, strikes, marked;
  };
  constexpr Charge kCharges[] = {{700, 900, 2634},   {1133, 1333, 2200}, {1533, 1733, 1800},
                                 {1900, 2100, 1400}, {2267, 2467, 1034}, {2600, 2833, 0}};
  int picked = 0;
  const auto pick = [&]() -> Unit* {
    ++picked;
    const std::vector<Unit*> one = cast.randomN(1, cast.enemyUnits());
    cast.assignRoles(one, "target" + std::to_string(picked));
    return one.empty() ? nullptr : one.front();
  };
  const auto charge = [&](const Unit& enemy, double start) {
    record::Animation both;
    both.par.resize(2);
    both.par[0].move = {cast.unitPos(enemy, {-1.1, 0}), 50};
    both.par[1].name = "skill4";
    both.par[1].strt = start;
    cast.perform(cast.actor, std::move(both));
  };

  Unit* enemy = pick();
  cast.performSkillAnimation({0, 0, 2}, "skill4");
  DamageFactor factor = cast.dmgFactor();
  for (const Charge& next : kCharges) {
    co_await cast.at(next.starts);
    const bool first = &next == kCharges;
    if (!first) enemy = pick();
    if (enemy && enemy->isAlive()) charge(*enemy, next.starts);

    co_await cast.at(next.strikes);
    if (!enemy || !enemy->isAlive()) continue;
    const UnitSnapshot self = cast.loadUnit(cast.actor), before = cast.loadUnit(*enemy);
    if (cast.countBuffs(*enemy, kHitBefore)) {
      applyBuffBleeding(cast, *enemy);
      cast.applyHPRecovery(cast.actor, 0.05 * self.atk);
      cast.dispel(cast.actor, "BLEEDING");
    } else if (!first) {
      factor.k = std::min(factor.k * 1.15, 2.0);
    }
    cast.applyHPDamage(*enemy, cast.evalDamage(self, before, factor));
    if (next.marked > 0) mark(cast, *enemy, kHitBefore, next.marked);
  }
}

// --- H051 Lumeo makes enemies bleed, and hits bleeding ones harder.

/// Hits the target's column, bleeding enemies harder, and may make it bleed.
Steps sharpString(Cast& cast) {
  assignColumnRoles(cast);
  cast.runTo(cast.target, {-0.7, 0}, "skill3");

  co_await cast.at(300);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  const auto cut = [&](Unit& unit, const Hits& hits) {
    const UnitSnapshot enemy = cast.loadUnit(unit);
    strike(cast, self, enemy, unit, hits, bleedingBonus(cast, self, enemy, 0.03, 3));
    if (cast.probTest(cast.evalProbValue1(unit, 0.2))) applyBuffBleeding(cast, unit);
  };
  const Column column = columnOfTarget(cast);
  for (Unit* enemy : column.front) cut(*enemy, {{0, 0.3}, {333, 0.3}, {700, 0.4}});
  for (Unit* enemy : column.behind)
    if (backRow(*enemy)) cut(*enemy, {{333, 0.4}, {700, 0.6}});
}

/// Makes one of the sixteen hits of sixteenBars(). Each further one on the same enemy is weaker.
void hitOnce(Cast& cast, const UnitSnapshot& self, Unit& unit) {
  constexpr const char* kHitTag = "yolantu4thtag";
  if (!unit.isAlive()) return;
  const UnitSnapshot enemy = cast.loadUnit(unit);
  const double extra = bleedingBonus(cast, self, enemy, 0.01, 2);
  if (cast.probTest(cast.evalProbValue1(unit, 0.07)))
    applyBuffBleeding(cast, unit);
  else
    // The result isn't used, but the random number has to be drawn, or stored battles would end differently.
    cast.probTest(0.5);
  cast.applyBuff(unit, {.display = {"AddDamage"}, .duration = 3267, .group = "YOLANTU", .limit = 16, .tags = {kHitTag}},
                 {statusEffect()});
  double factor = 1;
  for (int hit = cast.countBuffs(unit, kHitTag); hit > 1; --hit) factor *= 0.88;
  Damage damage = cast.evalDamage(self, enemy);
  damage.value += extra;
  cast.applyHPDamage(unit, damage * std::max(factor, 0.2));
}

/// Hits sixteen times, each time a random enemy.
Steps sixteenBars(Cast& cast) {
  constexpr double kMoments[] = {633,  767,  933,  1100, 1233, 1367, 1567, 2100,
                                 2167, 2233, 2300, 2367, 2433, 2500, 2567, 2633};
  cast.performSkillAnimation({0, 0, 2}, "skill4");
  UnitSnapshot self = cast.loadUnit(cast.actor);
  self.atk *= 0.8;
  int number = 0;
  for (const double moment : kMoments) {
    co_await cast.at(moment);
    ++number;
    for (Unit* enemy : cast.randomN(1, cast.enemyUnits())) {
      cast.assignRoles(*enemy, "target" + std::to_string(number));
      cast.delayCall(400, [&cast, self, enemy] { hitOnce(cast, self, *enemy); });
    }
  }
}

// --- H056 Umbrel strengthens her side, in a way that depends on her target's role.

void giveExtraLife(Cast& cast, Unit& unit) {
  cast.applyBuff(unit, {.display = {"NeverDie"}, .duration = 1000000, .tags = {"BUFF", "NEVERDIE"}}, {neverDie(1)});
}

/// Hits the target. The boss takes less damage for some time, and may get an extra life.
Steps poorFit(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(233);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  if (cast.probTest(cast.evalProbValue2(0.1))) giveExtraLife(cast, cast.actor);
  changeAttribute(cast, cast.actor, "UnHurtRateUp", +attr::unhurtrate, 0.2 * effectStrength(self),
                  // Not UNHURTRATEUP, so that skills which dispel that tag leave the boss this buff.
                  {"BUFF", "UNHERTRATEUP"});
  strike(cast, self, cast.target, {{0, 0.2}, {267, 0.2}, {933, 0.6}});
}

/// Strengthens the boss and its back row in a way that depends on the target's role, and hits the target.
Steps perfectFit(Cast& cast) {
  const Selector strengthened = backRow || oneself(cast.actor);
  cast.approach({-0.7, 0}, "skill4");
  co_await cast.at(500);
  const UnitSnapshot enemy = cast.loadUnit(cast.target);
  const double strength = effectStrength(cast.loadUnit(cast.actor));
  if (isDps(cast.target)) {
    for (Unit* friendly : cast.friendUnits(strengthened))
      changeAttribute(cast, *friendly, "HurtRateUp", +attr::hurtrate, 0.1 * strength, {"BUFF", "HURTRATEUP"});
  } else if (isTank(cast.target)) {
    for (Unit* friendly : cast.friendUnits(strengthened))
      changeAttribute(cast, *friendly, "BlockRateUp", +attr::blockrate, 0.6 * strength, {"BUFF", "BLOCKRATEUP"});
    cast.applyBuff(cast.actor, {.times = acted(1, ofActor(cast.actor))},
                   {numericEffect(+attr::defweaken, 0.8 * strength)});
  } else if (isGank(cast.target)) {
    for (Unit* friendly : cast.friendUnits(strengthened))
      changeAttribute(cast, *friendly, "UnEffectRateUp", +attr::uneffectrate, 0.4 * strength,
                      {"BUFF", "UNEFFECTRATEUP"});
    if (cast.probTest(cast.evalProbValue1(cast.target, 0.6))) applyBuffDaze(cast, cast.target);
  }
  strike(cast, cast.loadUnit(cast.actor), enemy, cast.target, {{0, 0.2}, {667, 0.8}});

  co_await cast.at(1867);
  const double chance = cast.evalProbValue2(0.12 * static_cast<double>(cast.enemyUnits().size()) - 0.07);
  for (Unit* friendly : cast.friendUnits(strengthened))
    if (cast.probTest(chance)) giveExtraLife(cast, *friendly);
}

// --- H061 Hadrel gives his side buffs called fighting spirit. When an enemy aims at him, each fighter loses one of
// them, and he is healed.

// The tag of a fighting spirit buff.
constexpr const char* kSpirit = "DQ";

void giveFightingSpirit(Cast& cast, Unit& unit, int count, int limit) {
  const double strength = 1 + 0.5 * cast.loadUnit(cast.actor).effectstrg;
  const double reflection = marked({"UNDERWORLD"})(unit) ? 0.06 : 0.03;
  for (; count > 0; --count)
    cast.applyBuff(
        unit,
        {.display = {"DQ"},
         .duration = 32000,
         .group = "FightingSpirit",
         .limit = limit,
         .tags = {"BUFF", "ATKRATEUP", kSpirit}},
        {numericEffect(+attr::reflection, reflection * strength), numericEffect(+attr::atkrate, 0.03 * strength)});
}

/// Gives shields to the boss's front row and hits the target.
Steps thickBoard(Cast& cast) {
  cast.approach({-1.1, 0}, "skill3");
  co_await cast.at(600);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  for (Unit* friendly : cast.friendUnits(frontRow)) {
    cast.applyBuff(*friendly, {.display = {"Shield"}, .duration = 32000, .tags = {"BUFF", "DEFUP", "SHIELD"}},
                   {evalShieldValue(cast, 0.03 * self.maxHp)});
    if (cast.probTest(cast.evalProbValue2(0.2)))
      changeAttribute(cast, *friendly, "ReflectionUp", +attr::reflection, 0.2 * effectStrength(self),
                      {"BUFF", "REFLECTIONUP"});
  }
  strike(cast, self, enemy, cast.target, {{0, 0.15}, {500, 0.15}, {833, 0.35}, {1300, 0.35}});
}

void spendSpirit(Reaction& run) {
  if (run.event.target != &run.actor || run.countBuffs(run.actor, kSpirit) == 0) return;
  for (Unit* friendly : run.friendUnits()) run.dispelBuff(*friendly, kSpirit, 1);
  const UnitSnapshot self = run.loadUnit(run.actor);
  run.applyHPRecovery(run.actor, evalRecovery(self, self, {0, 0.03 * self.atk}));
}

/// Hits all enemies, and gives fighting spirit to the boss's side.
Steps stageQuake(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(), "target");
  cast.performSkillAnimation({-cast.actor.side(), 1.5, 2}, "skill4");
  co_await cast.at(600);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* enemy : cast.enemyUnits()) strike(cast, self, *enemy, kAtOnce);
  for (Unit* friendly : cast.friendUnits()) giveFightingSpirit(cast, *friendly, 6, 6);
}

}  // namespace

void defineClubBossesH039ToH061(SkillIndex& skills) {
  skills.one("ClubBoss_H039_A3", 2600, badgeThrow);
  skills.one("ClubBoss_H039_A4", 3833, fanMarch).cutIn("1#SK_H039_A4");
  skills.one("ClubBoss_H046_A3", 2100, balloonRow);
  skills.one("ClubBoss_H046_A4", 2667, bigCrackle).cutIn("1#SK_H046_A4");
  skills.one("ClubBoss_H047_A3", 2067, flatNote);
  skills.one("ClubBoss_H047_A4", 4467, finalTuning).cutIn("1#SK_H047_A4");
  skills.one("ClubBoss_H048_A3", 2966, warmGloves);
  skills.one("ClubBoss_H048_A4", 1933, fireScreen).cutIn("3#SK_H048_A4");
  skills.one("ClubBoss_H049_A3", 2200, dueToday);
  skills.one("ClubBoss_H049_A4", 2834, finalReminder).cutIn("1#SK_H049_A4");
  skills.one("ClubBoss_H050_A3", 2267, longDivision);
  skills.one("ClubBoss_H050_A4", 3500, sixSums).cutIn("1#SK_H050_A4");
  skills.one("ClubBoss_H051_A3", 1666, sharpString);
  skills.one("ClubBoss_H051_A4", 3167, sixteenBars).cutIn("1#SK_H051_A4");
  skills.one("ClubBoss_H056_A3", 1734, poorFit);
  skills.one("ClubBoss_H056_A4", 1967, perfectFit).cutIn("1#SK_H056_A4");
  skills.one("ClubBoss_H061_A3", 2200, thickBoard)
      .triggeredBy(Trigger::BeforeCardSkill, spendSpirit)
      .triggeredBy(Trigger::BeforeUniqueSkill, spendSpirit)
      .triggeredBy(Trigger::BeforeDebutSkill, spendSpirit);
  skills.one("ClubBoss_H061_A4", 1934, stageQuake).cutIn("1#SK_H061_A4");
}

}  // namespace qel
