#include "skills/Aims.h"
#include "skills/ClubBoss.h"

namespace qel {
namespace {

// --- H001 Tarvik burns a column. He says something to enemies that he has hit often.

constexpr const char* kStruckByTarvik = "TARVIK";

/// Burns and hits the target's column. At a rarity of 14 or more the boss's attack rises first.
Steps hotWick(Cast& cast) {
  assignColumnRoles(cast);
  cast.runTo(cast.target, {-0.7, 0}, "skill3");

  co_await cast.at(166);
  const UnitSnapshot before = cast.loadUnit(cast.actor);
  const double more = cast.countBuffs(cast.actor, "REDFIRE") ? 0.2 : 0.1;
  if (before.rarity >= 14)
    changeAttribute(cast, cast.actor, "AtkUp", +attr::atkrate, more * effectStrength(before),
                    {"BUFF", "ATKUP", "UNDEFINED"});
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  applyBuffBurning(cast, cast.target);
  const auto strikeAndMark = [&](Unit& enemy, const Hits& hits) {
    strike(cast, self, enemy, hits);
    cast.applyBuff(enemy, {.duration = 3000, .group = kStruckByTarvik, .limit = 6, .tags = {kStruckByTarvik}},
                   {statusEffect()});
  };
  const Column column = columnOfTarget(cast);
  for (Unit* enemy : column.front)
    strikeAndMark(*enemy, {{0, 0.1}, {400, 0.1}, {633, 0.1}, {1167, 0.2}, {1567, 0.2}, {1867, 0.3}});
  for (Unit* enemy : column.behind) {
    cast.delayCall(1167, [&cast, enemy] { applyBuffBurning(cast, *enemy); });
    strikeAndMark(*enemy, {{1167, 0.4}, {1567, 0.4}, {1867, 0.2}});
  }

  co_await cast.at(1133);
  for (Unit* enemy : cast.enemyUnits(colOf(cast.target) && frontRow)) yellowFire(cast, *enemy, 1166);
  co_await cast.at(1333);
  for (Unit* enemy : cast.enemyUnits(colOf(cast.target) && !frontRow)) yellowFire(cast, *enemy, 966);
}

/// Burns and hits the target's column. The boss's attack rises with the target's burns.
Steps grandLighting(Cast& cast) {
  const Selector column = colOf(cast.target);
  cast.assignRoles(cast.target, "target1");
  cast.assignRoles(cast.enemyUnits(column), "target");
  cast.runTo(cast.target, {-0.7, 0}, "skill4");

  co_await cast.at(966);
  const double strength = effectStrength(cast.loadUnit(cast.actor));
  for (Unit* enemy : cast.enemyUnits(column)) applyBuffBurning(cast, *enemy);
  const int burns = cast.countBuffs(cast.target, "BURNING");
  changeAttribute(cast, cast.actor, "AtkUp", +attr::atkrate, 0.05 * burns * strength, {"BUFF", "ATKUP"});
  const auto strikeAndTakeRage = [&](const UnitSnapshot& self, Unit& enemy, double rage, const Hits& hits) {
    if (self.rarity >= 12 && cast.probTest(cast.evalProbValue1(enemy, 0.2 * burns))) cast.applyRPDown(enemy, rage);
    strike(cast, self, enemy, hits);
    if (cast.countBuffs(enemy, kStruckByTarvik) > 3) cast.speak(cast.actor, "SkillEasterEgg_TARVIK", 2000, 100);
  };
  strikeAndTakeRage(cast.loadUnit(cast.actor), cast.target, 300, {{0, 0.6}, {233, 0.1}, {933, 0.1}, {1333, 0.2}});

  co_await cast.at(1133);
  for (Unit* enemy : cast.enemyUnits(column)) yellowFire(cast, *enemy, 2000);
  co_await cast.at(1900);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* enemy : cast.enemyUnits(column && !oneself(cast.target)))
    strikeAndTakeRage(self, *enemy, 150, {{0, 0.4}, {400, 0.6}});
}

// --- H002 Brenic numbs his target.

/// Hits the target five times and numbs it.
Steps coldPress(Cast& cast) {
  cast.approach({-1.7, 0}, "skill3");
  co_await cast.at(600);
  strike(cast, cast.loadUnit(cast.actor), cast.target, evenly({0, 333, 767, 1033, 1267}));
  co_await cast.at(1867);
  applyBuffNumb(cast, cast.target);
}

/// Hits the target past a part of its defence, and numbs it.
Steps starchStorm(Cast& cast) {
  cast.approach({-1, 0}, "skill4");
  co_await cast.at(800);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  changeAttribute(cast, cast.actor, "", +attr::defweaken, 0.2 * effectStrength(self), {"DEBUFF", "DEFDOWN"}, "", 1000);
  strike(cast, self, cast.target, evenly({0, 300, 600, 900}));
  co_await cast.at(1700);
  applyBuffNumb(cast, cast.target);
}

// --- H004 Dovan makes enemies take more damage, and raises the attack of his side.

/// Hits the target and makes it take more damage; by chance its neighbours, too.
Steps crackedBell(Cast& cast) {
  cast.approach({-0.85, 0}, "skill3");
  co_await cast.at(200);
  strike(cast, cast.loadUnit(cast.actor), cast.target, {{0, 0.3}, {567, 0.3}, {1333, 0.4}});

  co_await cast.at(1600);
  const double value = 0.1 * effectStrength(cast.loadUnit(cast.actor));
  const auto weaken = [&](Unit& enemy) {
    changeAttribute(cast, enemy, "UnHurtRateDown", -attr::unhurtrate, value, {"DEBUFF", "DEFDOWN"}, "UNHURTRATEDOWNA");
  };
  weaken(cast.target);
  if (cast.probTest(cast.evalProbValue2(0.2)))
    for (Unit* enemy : cast.enemyUnits(neighborsOf(cast.target) && !oneself(cast.target))) weaken(*enemy);
}

/// Raises the attack of the boss's side and hits the target. In the front row the target may be dazed, in the back
/// row it takes extra damage.
Steps fullPeal(Cast& cast) {
  cast.approach({-0.85, 0}, "skill4");
  co_await cast.at(1000);
  const double strength = effectStrength(cast.loadUnit(cast.actor));
  for (Unit* friendly : cast.friendUnits())
    changeAttribute(cast, *friendly, "AtkUp", +attr::atkrate, 0.05 * strength, {"BUFF", "ATKUP"}, "ATKRATEUPA");
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (frontRow(cast.target)) {
    if (cast.probTest(cast.evalProbValue1(cast.target, 0.2))) applyBuffDaze(cast, cast.target);
    strike(cast, self, enemy, cast.target, kAtOnce);
  } else if (backRow(cast.target)) {
    strike(cast, self, enemy, cast.target, kAtOnce, 0.2 * self.atk);
  }
}

// --- H005 Hestrel gives shields to her column, and her own shield adds to her damage.

void giveShield(Cast& cast, Unit& unit, const UnitSnapshot& self, double usual) {
  const double value = self.def * cast.arg("shieldFactor1", usual) * (1 + 2 * self.effectstrg);
  cast.applyBuff(unit, {.display = {"Shield"}, .duration = 32000, .tags = {"BUFF", "DEFUP", "SHIELD"}},
                 {evalShieldValue(cast, value + cast.arg("shieldFactor2", 0))});
}

/// Gives shields to the boss's column and hits the target.
Steps looseTile(Cast& cast) {
  cast.approach({-1, 0}, "skill3");
  co_await cast.at(300);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* friendly : cast.friendUnits(colOf(cast.actor))) giveShield(cast, *friendly, self, 0.75);
  strike(cast, self, cast.target, evenly({0, 167, 567, 900}));
}

/// Gives the boss a shield and hits the target's column. The shield from before adds to the damage.
Steps wholeRoof(Cast& cast) {
  const Selector column = colOf(cast.target);
  cast.assignRoles(cast.enemyUnits(column && frontRow), "target1");
  cast.assignRoles(cast.enemyUnits(column && !frontRow), "target2");
  cast.runTo(cast.target, {-1.3, 0}, "skill4");

  co_await cast.at(666);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  // `self` is from before this shield, so only the earlier one adds to the damage.
  giveShield(cast, cast.actor, self, 3.6);
  for (Unit* enemy : cast.enemyUnits(column && frontRow))
    strike(cast, self, *enemy, evenly({0, 133, 300, 433, 633}), self.shield);
  for (Unit* enemy : cast.enemyUnits(column && !frontRow))
    strike(cast, self, *enemy, evenly({433, 633, 733, 1000, 1133}), self.shield);
}

// --- H007 Cadra and H009 Avela give OverLord buffs to their side.

/// Gives OverLord buffs to fighters with the tag SECT4 and hits the target.
Steps yourSolo(Cast& cast) {
  cast.approach({-0.9, 0}, "skill3");
  co_await cast.at(233);
  const Damage damage = cast.evalDamage(cast.target);
  const double chance = cast.evalProbValue2(damage.crit ? 0.4 : 0.2);
  for (Unit* friendly : cast.friendUnits(marked({"SECT4"}))) {
    applyBuffOverLord(cast, *friendly);
    if (cast.probTest(chance)) applyBuffOverLord(cast, *friendly);
  }
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.2}, {367, 0.2}, {733, 0.2}, {1167, 0.4}});
}

/// Gives OverLord buffs to the sect SECT2 and to everybody who has such a buff, and hits the target's column.
Steps grandParade(Cast& cast) {
  const Selector column = colOf(cast.target);
  cast.assignRoles(cast.enemyUnits(column), "target");
  cast.runTo(cast.target, {-1, 0}, "skill4");

  co_await cast.at(700);
  const double strength = effectStrength(cast.loadUnit(cast.actor));
  for (Unit* friendly : cast.friendUnits(underSect("SECT2"))) applyBuffOverLord(cast, *friendly);
  for (Unit* friendly : cast.friendUnits(hasBuff("HAOU"))) applyBuffOverLord(cast, *friendly);
  raiseCriticalRate(cast, strength);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* enemy : cast.enemyUnits(column)) strike(cast, self, *enemy, evenly({0, 100, 233, 367}));
}

/// Hits the target. A random fighter of the boss's side gets rage, and by chance an OverLord buff.
Steps shareApplause(Cast& cast) {
  cast.approach({-0.8, 0}, "skill3");
  co_await cast.at(133);
  const Damage damage = cast.evalDamage(cast.target);
  for (Unit* friendly : cast.randomN(1, cast.friendUnits())) {
    cast.applyRP(*friendly, 100);
    if (cast.probTest(cast.evalProbValue2(damage.crit ? 0.4 : 0.2))) applyBuffOverLord(cast, *friendly);
  }
  co_await cast.at(566);
  strikeWhoeverStands(cast, damage, {{0, 0.41}, {200, 0.11}, {934, 0.48}});
}

/// Gives OverLord buffs to the women on the boss's side, hits the target's column, and may bring energy.
Steps sharedSpotlight(Cast& cast) {
  const Selector column = colOf(cast.target);
  for (Unit* enemy : cast.enemyUnits(column)) {
    cast.assignRoles(*enemy, "target");
    cast.runTo(cast.target, {-1.1, 0}, "skill4");
  }

  co_await cast.at(1300);
  for (Unit* woman : cast.friendUnits(isFemale)) applyBuffOverLord(cast, *woman);
  raiseCriticalRate(cast, effectStrength(cast.loadUnit(cast.actor)));
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  bool anyCritical = false;
  for (Unit* enemy : cast.enemyUnits(column)) {
    const Damage damage = cast.evalDamage(self, cast.loadUnit(*enemy));
    anyCritical |= damage.crit;
    cast.applyHPMultiDamage(*enemy, damage, evenly({0, 33, 66, 100}));
  }
  if (!cast.probTest(cast.evalProbValue2(0.5))) co_return;
  cast.delayIncreaseEnergy(500, cast.actor.owner(), (anyCritical ? 2000 : 1000) * (1 + 0.5 * self.effectstrg));
  cast.showCollectEnergy();
}

// --- H010 Zinka strikes the enemy behind the front row that is nearest to her target.

void runBeside(Cast& cast, Unit& enemy, const char* animation) {
  cast.assignRoles(enemy, "target");
  cast.runTo(enemy, {-0.6, 0}, animation);
}

/// Removes the helpful buffs of an enemy behind the front row and hits it. By chance this heals the boss.
Steps quietStep(Cast& cast) {
  Unit& enemy = nearestBehind(cast);
  runBeside(cast, enemy, "skill3");
  co_await cast.at(333);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  cast.dispel(enemy, "BUFF");
  const Damage damage = cast.evalDamage(self, cast.loadUnit(enemy));
  if (cast.probTest(cast.evalProbValue2(0.2)))
    cast.applyHPRecovery(cast.actor, cast.evalRecovery(self, self, {0.2, 0}, 0.2 * damage.value));
  cast.applyHPMultiDamage(enemy, damage, {{0, 0.1}, {333, 0.1}, {533, 0.1}, {1167, 0.3}, {1433, 0.4}});
}

/// Hits an enemy behind the front row, harder the more health it has lost, and may kill it when little is left.
Steps ropesEnd(Cast& cast) {
  Unit& enemy = nearestBehind(cast);
  runBeside(cast, enemy, "skill4");
  co_await cast.at(1033);
  const UnitSnapshot hurt = cast.loadUnit(enemy);
  strike(cast, cast.loadUnit(cast.actor), hurt, enemy, {{0, 0.4}, {600, 0.6}}, 0.15 * (hurt.maxHp - hurt.hp));

  // An enemy with little health may die at once. A boss doesn't.
  co_await cast.at(2500);
  const UnitSnapshot wounded = cast.loadUnit(enemy);
  const bool falls = wounded.hpRatio <= 0.3 && !marked({"BOSS"})(enemy) &&
                     cast.probTest(cast.evalProbValue2(0.2 + 4 * (0.3 - wounded.hpRatio)));
  if (!falls) {
    cast.exitSkill();
    co_return;
  }
  cast.delayCall(300, [&cast, &enemy, all = wounded.maxHp] { cast.applyHPDamage(enemy, {all}); });
  cast.perform("win");
}

}  // namespace

void defineClubBossesH001ToH010(SkillIndex& skills) {
  skills.one("ClubBoss_H001_A3", 2500, hotWick);
  skills.one("ClubBoss_H001_A4", 2833, grandLighting).cutIn("1#SK_H001_A4");
  skills.one("ClubBoss_H002_A3", 2267, coldPress);
  skills.one("ClubBoss_H002_A4", 2333, starchStorm).cutIn("2#SK_H002_A4");
  skills.one("ClubBoss_H004_A3", 2067, crackedBell);
  skills.one("ClubBoss_H004_A4", 1500, fullPeal).cutIn("1#SK_H004_A4");
  skills.one("ClubBoss_H005_A3", 1800, looseTile);
  skills.one("ClubBoss_H005_A4", 2334, wholeRoof).cutIn("2#SK_H005_A4");
  skills.one("ClubBoss_H007_A3", 1900, yourSolo);
  skills.one("ClubBoss_H007_A4", 1433, grandParade).cutIn("1#SK_H007_A4");
  skills.one("ClubBoss_H009_A3", 2333, shareApplause);
  skills.one("ClubBoss_H009_A4", 2333, sharedSpotlight).cutIn("1#SK_H009_A4");
  skills.one("ClubBoss_H010_A3", 2500, quietStep);
  skills.one("ClubBoss_H010_A4", 3500, ropesEnd).cutIn("1#SK_H010_A4");
}

}  // namespace qel
