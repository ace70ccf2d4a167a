#include "skills/ClubBoss.h"

namespace qel {
namespace {

// --- H012 Hegra dazes her target, and hits harder in the first 32 seconds.

/// Hits the target nine times, harder in the first 32 seconds, and may daze it.
Steps safetyNet(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(133);
  Damage damage = cast.evalDamage(cast.target);
  if (cast.battleTime() < 32000) damage *= 1.2;
  cast.applyHPMultiDamage(cast.target, damage, restWithLast(0.1, {0, 333, 433, 567, 700, 833, 1067, 1200, 1467}));
  co_await cast.at(1600);
  if (cast.probTest(cast.evalProbValue1(cast.target, 0.2))) applyBuffDaze(cast, cast.target);
}

/// Hits the target past a part of its defence, harder the higher its block rate is. The attack can't be blocked.
Steps lastCatch(Cast& cast) {
  cast.approach({-0.4, 0}, "skill4");
  co_await cast.at(1433);
  applyGrabEffect(cast, cast.actor);
  UnitSnapshot enemy = cast.loadUnit(cast.target);
  enemy.defrate -= 0.3;
  const Damage damage = cast.evalDamage(cast.loadUnit(cast.actor), enemy) * (1 + std::min(0.3 * enemy.blockrate, 0.3));
  cast.applyHPMultiDamage(cast.target, damage, evenly({0, 967, 1933, 2500}));
}

// --- H013 Ilvana heals her side.

/// Hits the target, and heals the fighter of the boss's side with the smallest share of health.
Steps warmApplause(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(867);
  applyGrabEffect(cast, cast.actor);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  strike(cast, self, cast.target, {{0, 0.3}, {666, 0.5}, {867, 0.1}, {1067, 0.1}});
  for (Unit* weakest : slice(sortBy(cast.friendUnits(), '<', &UnitSnapshot::hpRatio), 1, 1)) {
    const RecoveryFactor factor{cast.arg("cureFactor1", 0.4), cast.arg("cureFactor2", 400)};
    applyHPRecovery1(cast, *weakest, evalRecovery(self, cast.loadUnit(*weakest), factor));
    if (self.rarity >= 14) cast.dispel(*weakest, "DEBUFF");
  }
}

/// Heals the first row of the boss's side, and removes harmful buffs from the whole side. Hits nobody.
Steps curtainCall(Cast& cast) {
  cast.performSkillAnimation({0, 0, 2}, "skill4");
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  const RecoveryFactor factor{cast.arg("cureFactor1", 2.5), cast.arg("cureFactor2", 800)};
  for (Unit* friendly : cast.friendUnits(firstNonEmptyRow)) {
    const double amount = evalRecovery(self, cast.loadUnit(*friendly), factor);
    applyHPMultiRecovery(cast, *friendly, amount, evenly({900, 1400, 1900, 2400}));
    cast.dispel(*friendly, "BLEEDING");
  }
  co_await cast.at(2200);
  for (Unit* friendly : cast.friendUnits()) cast.dispel(*friendly, "DEBUFF");
}

// --- H015 Selza raises her own attributes by chance, and lowers the same ones of her enemies.

struct WineBuff {
  const char* display;
  Attribute attribute;
  const char* tag;
  const char* group;
};
constexpr WineBuff kWineBuffs[] = {{"AtkUp", attr::atkrate, "ATKUP", "WINE1"},
                                   {"BlockRateUp", attr::blockrate, "BLOCKRATEUP", "WINE4"},
                                   {"CritRateUp", attr::critrate, "CRITRATEUP", "WINE3"}};

/// Raises one of three attributes, by 10 to 15%. 2 draws.
void clubwine(Cast& cast) {
  const WineBuff& wine = kWineBuffs[cast.random(1, 3) - 1];
  const double value = 0.1 + 0.05 * cast.random(0, 100) / 100;
  changeAttribute(cast, cast.actor, wine.display, +wine.attribute, value * effectStrength(cast.loadUnit(cast.actor)),
                  {"BUFF", wine.tag}, wine.group);
}

/// Lowers those attributes of the enemy that the boss's own buffs have raised for the boss.
void clubintoxicated(Cast& cast, Unit& enemy) {
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  const auto weaken = [&](const char* have, const char* display, const Attribute& attribute, const char* tag) {
    if (cast.countBuffs(cast.actor, have))
      changeAttribute(cast, enemy, display, -attribute, 0.2 * effectStrength(self), {"DEBUFF", tag});
  };
  weaken("ATKUP", "AtkDown", attr::atkrate, "ATKDOWN");
  weaken("DEFUP", "DefDown", attr::defrate, "DEFDOWN");
  if (cast.countBuffs(cast.actor, "HOT")) {
    const double most = cast.loadUnit(enemy).maxHp * 0.03 * (1 + 0.3 * self.effectstrg);
    cast.applyBuff(enemy, {.display = {"Blood"}, .duration = 32000, .tags = {"DEBUFF", "DOT"}},
                   {periodHPDamage("DOT", std::min(most, 2 * self.atk), 3000)});
  }
  weaken("CRITRATEUP", "CritRateDown", attr::critrate, "CRITRATEDOWN");
  weaken("BLOCKRATEUP", "BlockRateDown", attr::blockrate, "BLOCKRATEDOWN");
}

/// Raises one or two of the boss's attributes and hits the target's row.
Steps fizzyRound(Cast& cast) {
  const Selector row = rowOf(cast.target);
  cast.assignRoles(cast.enemyUnits(row && !oneself(cast.target)), "target2");
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(300);
  clubwine(cast);
  if (cast.probTest(cast.evalProbValue1(cast.actor, 0.2))) clubwine(cast);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  strike(cast, self, cast.target, {{0, 0.1}, {300, 0.1}, {766, 0.4}, {1300, 0.5}});
  // The row includes the target, which is hit once more.
  for (Unit* enemy : cast.enemyUnits(row)) strike(cast, self, *enemy, {{766, 0.4}, {1300, 0.6}});
}

/// Weakens, burns and hits the first or the last row of the enemies.
Steps shakenCrate(Cast& cast) {
  const bool hasChoice = !cast.enemyUnits(frontRow).empty() && !cast.enemyUnits(!frontRow).empty();
  const bool first = hasChoice && cast.probTest(0.5);
  const Selector& row = first ? firstNonEmptyRow : lastNonEmptyRow;
  cast.assignRoles(cast.enemyUnits(row), "target");
  const double side = cast.actor.side() == kBattleSideA ? -1 : 1;
  cast.performSkillAnimation({0, (first ? -0.5 : 1) * side, 2}, "skill4");

  co_await cast.at(660);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* unit : cast.enemyUnits(row)) {
    const UnitSnapshot before = cast.loadUnit(*unit);
    clubintoxicated(cast, *unit);
    // In the last row the damage is computed with the lowered attributes, in the first row without.
    const UnitSnapshot enemy = first ? before : cast.loadUnit(*unit);
    applyBuffBurning(cast, *unit);
    strike(cast, self, enemy, *unit, evenly({0, 300, 600, 933, 1133}));
  }
}

// --- H017 Mirenda burns enemies, and gets more rage when they burn already.

/// Hits the target and its neighbours, and may burn the target. The boss may get rage.
Steps sorrySparks(Cast& cast) {
  const Selector around = neighborsOf(cast.target) && !oneself(cast.target);
  cast.assignRoles(cast.target, "target1");
  cast.assignRoles(cast.enemyUnits(around), "target2");
  cast.runTo(cast.target, {-0.8, 0}, "skill3");

  co_await cast.at(733);
  const Damage damage = cast.evalDamage(cast.target);
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.1}, {666, 0.3}, {933, 0.6}});
  for (Unit* enemy : cast.enemyUnits(around)) cast.applyHPMultiDamage(*enemy, damage, {{967, 0.1}});
  const bool burns = cast.countBuffs(cast.target, "BURNING") > 0;
  if (cast.probTest(cast.evalProbValue2(burns ? 0.4 : 0.2))) cast.applyRP(cast.actor, 200);
  if (cast.probTest(cast.evalProbValue1(cast.target, 0.25))) applyBuffBurning(cast, cast.target);
}

/// Hits and burns all enemies. Each one that burns already gives rage to the boss's side.
Steps threeTorches(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(), "target");
  cast.performSkillAnimation({0, 0, 2}, "skill4");

  co_await cast.at(967);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  int burning = 0;
  for (Unit* enemy : cast.enemyUnits()) {
    if (cast.countBuffs(*enemy, "BURNING")) ++burning;
    strike(cast, self, *enemy, evenly({0, 167, 333, 500, 667}));
  }
  if (burning)
    for (Unit* friendly : cast.friendUnits()) cast.applyRP(*friendly, 30 * burning);
  for (Unit* enemy : cast.enemyUnits()) applyBuffBurning(cast, *enemy);
}

// --- H018 Wadrik raises his own block rate and that of his front row.

void raiseBlockRate(Cast& cast, Unit& unit, double value, const char* group) {
  changeAttribute(cast, unit, "BlockRateUp", +attr::blockrate, value, {"DEFUP", "BUFF"}, group);
}

/// Raises the boss's block rate and hits the target six times.
Steps rainCheck(Cast& cast) {
  cast.approach({-0.6, 0}, "skill3");
  co_await cast.at(67);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  raiseBlockRate(cast, cast.actor, 0.2 * effectStrength(self), "BLOCKRATEUPC");
  strike(cast, self, cast.target, restWithLast(0.1, {0, 333, 667, 1000, 1300, 1600}));
}

/// Raises the block rate of the boss and its front row, and hits the target.
Steps heavyLuggage(Cast& cast) {
  cast.approach({-0.6, 0}, "skill4");
  co_await cast.at(633);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* friendly : cast.friendUnits(frontRow || oneself(cast.actor))) {
    raiseBlockRate(cast, *friendly, 0.3 * effectStrength(self), "BLOCKRATEUPC");
    if (isFemale(*friendly)) raiseBlockRate(cast, *friendly, 0.1 * effectStrength(self), "BLOCKRATEUPA");
  }
  Hits hits;
  for (const double moment : {0, 300, 500, 600, 767, 1000}) hits.push_back({moment, 0.01});
  for (const double moment : {1200, 1467, 1733, 1967, 2233, 2533, 2700, 2867}) hits.push_back({moment, 0.1});
  hits.push_back({3067, 0.14});
  strike(cast, self, cast.target, hits);
}

// --- H021 Nibbet lowers resistance to effects, and the defence of bleeding enemies.

/// Lowers the target's resistance to effects, hits it, and may make it bleed.
Steps looseScrew(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(533);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  changeAttribute(cast, cast.target, "UnEffectRateDown", -attr::uneffectrate, 0.2 * effectStrength(self),
                  {"DEBUFF", "DEFUP"}, "UNEFFECTRATEDOWNB");
  if (cast.probTest(cast.evalProbValue1(cast.target, 0.2))) applyBuffBleeding(cast, cast.target);
  strike(cast, self, enemy, cast.target,
         restWithLast(0.05, {0, 167, 333, 500, 666, 833, 1000, 1167, 1333, 1900, 2033, 2167, 2300}));
}

/// Hits the target's row, lowers the defence of enemies there that bleed, and may make them bleed more.
Steps fullService(Cast& cast) {
  constexpr const char* kRoles[] = {"targethigh", "targetmid", "targetlow"};
  // When each lane is hit, in milliseconds.
  constexpr double kHitTimes[] = {33, 700, 1367};
  const auto laneOf = [](const Unit& unit) { return static_cast<int>(unit.position().lane) - 1; };
  const Selector row = rowOf(cast.target);
  for (Unit* enemy : cast.enemyUnits(row)) cast.assignRoles(*enemy, kRoles[laneOf(*enemy)]);
  cast.runToRow(cast.target, -0.8, "skill4", 0.7);

  co_await cast.at(800);
  const double strength = effectStrength(cast.loadUnit(cast.actor));
  for (Unit* enemy : cast.enemyUnits(row))
    cast.applyBuff(
        *enemy,
        {.display = {"DefDown"}, .duration = 32000, .group = "DEFDOWNH021", .limit = 1, .tags = {"BUFF", "DEFUP"}},
        {numericEffect(-attr::defrate, 0.08 * cast.countBuffs(*enemy, "BLEEDING") * strength)});
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* enemy : cast.enemyUnits(row)) {
    strike(cast, self, *enemy, {{kHitTimes[laneOf(*enemy)], 1}});
    if (cast.probTest(cast.evalProbValue1(*enemy, 0.6)))
      cast.delayCall(33, [&cast, enemy] { applyBuffBleeding(cast, *enemy); });
  }
}

}  // namespace

void defineClubBossesH012ToH021(SkillIndex& skills) {
  skills.one("ClubBoss_H012_A3", 2100, safetyNet);
  skills.one("ClubBoss_H012_A4", 4634, lastCatch).cutIn("1#SK_H012_A4");
  skills.one("ClubBoss_H013_A3", 2500, warmApplause);
  skills.one("ClubBoss_H013_A4", 2833, curtainCall).cutIn("1#SK_H013_A4");
  skills.one("ClubBoss_H015_A3", 2300, fizzyRound);
  skills.one("ClubBoss_H015_A4", 2067, shakenCrate).cutIn("3#SK_H015_A4");
  skills.one("ClubBoss_H017_A3", 2333, sorrySparks);
  skills.one("ClubBoss_H017_A4", 2234, threeTorches).cutIn("1#SK_H017_A4");
  skills.one("ClubBoss_H018_A3", 2634, rainCheck);
  skills.one("ClubBoss_H018_A4", 3800, heavyLuggage).cutIn("1#SK_H018_A4");
  skills.one("ClubBoss_H021_A3", 3067, looseScrew);
  skills.one("ClubBoss_H021_A4", 3500, fullService).cutIn("1#SK_H021_A4");
}

}  // namespace qel
