#include "skills/ClubBoss.h"

namespace qel {
namespace {

// --- H029 Higgle hits harder the healthier his target is, his twin H030 Haggle the more health it has lost.

void gainRage(Cast& cast, const UnitSnapshot& self) { cast.applyRP(cast.actor, 200 * effectStrength(self)); }

/// Makes the boss hit harder while its health is low, and hits the target, harder the more health it has.
Steps halfPrice(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(233);
  const double strength = effectStrength(cast.loadUnit(cast.actor));
  cast.applyBuff(cast.actor, {.duration = 9999999, .group = "FATALTHRESHOLD", .limit = 1},
                 {numericEffect(+attr::fatalthreshold, 0.3)});
  changeAttribute(cast, cast.actor, "Fatal", +attr::fatalfactor, 0.2 * strength, {"BUFF", "ATKUP", "FATALTHRESHOLD"});
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  strike(cast, self, enemy, cast.target, {{0, 0.2}, {433, 0.2}, {967, 0.2}, {1567, 0.4}},
         std::min(enemy.hp * 0.05, self.atk * 3));
}

/// Hits the target, harder the more health it has. The boss gets rage if that is over 80%.
Steps soldOut(Cast& cast) {
  cast.approach({-0.6, 0}, "skill4");
  co_await cast.at(666);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (enemy.hpRatio > 0.8) gainRage(cast, self);
  strike(cast, self, enemy, cast.target,
         {{0, 0.05}, {66, 0.05}, {267, 0.05}, {400, 0.05}, {500, 0.2}, {600, 0.2}, {700, 0.4}},
         std::min(enemy.hp * 0.06, self.atk * 3));
}

/// Makes the boss hit weakened targets harder, and hits the target, harder the more health it has lost.
Steps otherHalf(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(233);
  applyGrabEffect(cast, cast.actor);
  const double strength = effectStrength(cast.loadUnit(cast.actor));
  cast.applyBuff(cast.actor, {.duration = 9999999, .group = "SLAYTHRESHOLD", .limit = 1},
                 {numericEffect(+attr::slaythreshold, 0.3)});
  changeAttribute(cast, cast.actor, "Slay", +attr::slayfactor, 0.2 * strength, {"BUFF", "ATKUP", "SLAYTHRESHOLD"});
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  strike(cast, self, enemy, cast.target, evenly({0, 333, 767, 1100, 2433}),
         std::min((enemy.maxHp - enemy.hp) * 0.05, self.atk * 3));
}

/// Hits the target, harder the more health it has lost. The boss gets rage if less than 30% is left.
Steps lastOffer(Cast& cast) {
  cast.approach({-0.7, 0}, "skill4");
  co_await cast.at(1333);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (enemy.hpRatio < 0.3) gainRage(cast, self);
  strike(cast, self, enemy, cast.target, {{0, 0.3}, {633, 0.3}, {1567, 0.4}},
         std::min((enemy.maxHp - enemy.hp) * 0.06, self.atk * 3));
}

// --- H032 Ulsa gives OverLord buffs to the sect SECT2. Each one also raises its owner's block rate.

/// Gives OverLord buffs to the sect SECT2, hits the target, and may daze it.
Steps sixHats(Cast& cast) {
  cast.approach({-0.5, 0}, "skill3");
  co_await cast.at(333);
  for (Unit* friendly : cast.friendUnits(underSect("SECT2"))) applyBuffOverLord(cast, *friendly);
  const Damage damage = cast.evalDamage(cast.target);
  if (cast.probTest(cast.evalProbValue1(cast.target, damage.crit ? 0.4 : 0.2))) applyBuffDaze(cast, cast.target);
  cast.applyHPMultiDamage(
      cast.target, damage,
      restWithLast(0.05, {0, 300, 967, 1067, 1167, 1267, 1367, 1467, 1567, 1667, 1767, 1867, 1967, 2067, 2600}));
}

/// Gives OverLord buffs to the sect SECT2, and hits the target's column.
Steps everyPart(Cast& cast) {
  const Selector others = colOf(cast.target) && !oneself(cast.target);
  cast.assignRoles(cast.target, "target1");
  cast.assignRoles(cast.enemyUnits(others), "target2");
  cast.runTo(cast.target, {-0.9, 0}, "skill4");

  co_await cast.at(533);
  const double strength = effectStrength(cast.loadUnit(cast.actor));
  for (Unit* friendly : cast.friendUnits(underSect("SECT2"))) applyBuffOverLord(cast, *friendly);
  raiseCriticalRate(cast, strength);
  for (Unit* friendly : cast.friendUnits())
    changeAttribute(cast, *friendly, "BlockRateUp", +attr::blockrate,
                    0.06 * cast.countBuffs(*friendly, "HAOU") * strength, {"BUFF", "BLOCKRATEUP"}, "HAOUBLOCK", 0);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  Hits hits;
  for (const double moment : {0, 33, 367, 667, 867, 1100, 1300, 1600}) hits.push_back({moment, 0.03});
  hits.insert(hits.end(), {{1767, 0.06}, {2600, 0.7}});
  strike(cast, self, cast.target, hits);
  for (Unit* enemy : cast.enemyUnits(others)) strike(cast, self, *enemy, {{2600, 1}});
}

// --- H033 Roskel burns a column, and strengthens the sect SECT5.

/// Hits the target, and raises attack and defence of the sect SECT5.
Steps hotPan(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(500);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  strike(cast, self, cast.target, {{0, 0.2}, {433, 0.2}, {767, 0.2}, {900, 0.4}});
  const double value = 0.08 * effectStrength(self);
  for (Unit* friendly : cast.friendUnits(underSect("SECT5"))) {
    changeAttribute(cast, *friendly, "DefUp", +attr::defrate, value, {"BUFF", "DEFUP"}, "DEFRATEUPA");
    changeAttribute(cast, *friendly, "AtkUp", +attr::atkrate, value, {"BUFF", "ATKUP"}, "ATKRATEUPA");
  }
}

/// Burns and hits the target's column, and raises the effect strength of the sect SECT5.
Steps roastChestnuts(Cast& cast) {
  const Selector column = colOf(cast.target);
  cast.assignRoles(cast.enemyUnits(column), "target");
  cast.runTo(cast.target, {-1.35, 0}, "skill4");

  co_await cast.at(1333);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  const double strength = effectStrength(self);
  for (Unit* enemy : cast.enemyUnits(column)) {
    applyBuffBurning(cast, *enemy);
    if (cast.probTest(cast.countBuffs(*enemy, "BURNING") * 0.25))
      cast.applyBuff(
          *enemy,
          {.display = {"Retribution"},
           .duration = 16000,
           // The tag BURNING counts as a burn, so it makes the next buff of this kind more likely.
           .tags = {"DEBUFF", "DOT", "RETRIBUTION", "BURNING"}},
          {periodHPDamage("RETRIBUTION", self.atk * 0.3 * strength, 4000), periodRPDamage("RPBURNING", 200, 4000)});
    strike(cast, self, *enemy, kAtOnce);
  }
  for (Unit* friendly : cast.friendUnits(underSect("SECT5")))
    changeAttribute(cast, *friendly, "EffectStrgUp", +attr::effectstrg, 0.2 * strength, {"DEBUFF", "EFFECTSTRGUP"},
                    "EFFECTSTRGUPB");
}

// --- H035 Fletta lowers the effect strength of her target, and raises that of her side.

/// Hits the target and lowers its effect strength.
Steps returnedMail(Cast& cast) {
  cast.approach({-1.5, 0}, "skill3");
  co_await cast.at(633);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  strike(cast, self, enemy, cast.target, {{0, 0.2}, {200, 0.2}, {567, 0.35}, {733, 0.25}});
  changeAttribute(cast, cast.target, "EffectStrgDown", -attr::effectstrg, 0.2 * enemy.effectstrg * effectStrength(self),
                  {"DEBUFF", "EFFECTSTRGDOWN"}, "EFFECTSTRGDOWNB");
}

/// Hits the target twelve times, and raises the effect strength of the boss's side, more so the later it comes in a
/// combo.
Steps twelveParcels(Cast& cast) {
  cast.approach({-0.6, 0}, "skill4");
  co_await cast.at(967);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  strike(cast, self, cast.target, restWithLast(0.05, {0, 100, 200, 333, 467, 633, 733, 933, 1067, 1267, 1600, 1833}));
  for (Unit* friendly : cast.friendUnits())
    cast.applyBuff(*friendly,
                   {.display = {"EffectStrgUp"},
                    .times = endCombo(2, ofActorSide(cast.actor)),
                    .group = "EFFECTSTRGUPH035",
                    .limit = 1,
                    .tags = {"BUFF", "EFFECTSTRGUP", "EFFECTSTRGUPH035"}},
                   {numericEffect(+attr::effectstrg, 0.04 * cast.actcnt * effectStrength(self))});
}

// --- H037 Ostrin poisons enemies, and gives himself a shield.

/// Lowers the target's attack, hits it, and may poison it.
Steps wetSalute(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(200);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  changeAttribute(cast, cast.target, "AtkRateDown", -attr::atkrate, 0.05 * effectStrength(self), {"DEBUFF", "DEFDOWN"},
                  "ATKRATEDOWNA");
  const UnitSnapshot enemy = cast.loadUnit(cast.target);
  if (cast.probTest(cast.evalProbValue1(cast.target, 0.2))) applyBuffPoison(cast, cast.target);
  strike(cast, self, enemy, cast.target, {{0, 0.2}, {467, 0.3}, {1100, 0.5}});
}

/// Hits the target's column, poisoned enemies harder, and may poison it. The boss gets a shield.
Steps grandEntrance(Cast& cast) {
  const Selector column = colOf(cast.target);
  cast.assignRoles(cast.enemyUnits(column), "target");
  cast.runTo(cast.target, {-0.7, 0}, "skill4");

  co_await cast.at(767);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  for (Unit* enemy : cast.enemyUnits(column)) {
    const bool isPoisoned = cast.countBuffs(*enemy, "POISON") > 0;
    cast.applyHPDamage(*enemy, cast.evalDamage(self, cast.loadUnit(*enemy)) * (isPoisoned ? 1.2 : 1));
    if (cast.probTest(cast.evalProbValue1(*enemy, 0.8))) applyBuffPoison(cast, *enemy);
  }

  co_await cast.at(1000);
  const UnitSnapshot after = cast.loadUnit(cast.actor);
  cast.applyBuff(cast.actor, {.display = {"Shield"}, .duration = 32000, .tags = {"BUFF", "SHIELD"}},
                 {evalShieldValue(cast, after.atk * 0.2 * effectStrength(after))});
}

}  // namespace

void defineClubBossesH029ToH037(SkillIndex& skills) {
  skills.one("ClubBoss_H029_A3", 2167, halfPrice);
  skills.one("ClubBoss_H029_A4", 2334, soldOut).cutIn("1#SK_H029_A4");
  skills.one("ClubBoss_H030_A3", 2833, otherHalf);
  skills.one("ClubBoss_H030_A4", 3566, lastOffer).cutIn("3#SK_H030_A4");
  skills.one("ClubBoss_H032_A3", 3434, sixHats);
  skills.one("ClubBoss_H032_A4", 3400, everyPart).cutIn("1#SK_H032_A4");
  skills.one("ClubBoss_H033_A3", 2500, hotPan);
  skills.one("ClubBoss_H033_A4", 2000, roastChestnuts).cutIn("1#SK_H033_A4");
  skills.one("ClubBoss_H035_A3", 1834, returnedMail);
  skills.one("ClubBoss_H035_A4", 3800, twelveParcels).cutIn("1#SK_H035_A4");
  skills.one("ClubBoss_H037_A3", 1900, wetSalute);
  skills.one("ClubBoss_H037_A4", 1200, grandEntrance).cutIn("1#SK_H037_A4");
}

}  // namespace qel
