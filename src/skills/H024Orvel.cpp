#include "skills/H224Levro.h"

// Orvel, the doorman. Each use of his unique skill makes the next ones stronger, up to three times. At level 0 it may
// turn him into Levro instead.

namespace qel {
namespace {

// The figure state in which Orvel is Levro.
constexpr const char* kLevro = "HERO_H224";
constexpr const char* kSmile = "WEIXIAO";
// The name of the number that keeps the rage of Orvel's last target.
constexpr const char* kTargetsRage = "Die_Rp";

const Selector getsAttackBonus = marked({"BEAR2", "BEAR"}) || underSect("SECT8");

void raiseAttack(Cast& cast, Unit& unit, const char* group, double rate) {
  cast.applyBuff(unit,
                 {.display = {"AtkUp"},
                  .times = endCombo(2, ofActorSide(cast.actor)),
                  .group = group,
                  .limit = 3,
                  .tags = {"BUFF", "ATKUP"}},
                 {numericEffect(+attr::atkrate, rate)});
}

// --- Orvel

/// Hits the target.
Steps afterYou(Cast& cast) {
  cast.approach({-0.8, 0}, "skill1");
  co_await cast.at(467);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), {{0, 0.3}, {400, 0.3}, {867, 0.4}});
}

/// Hits the target, gives rage, and may raise Orvel's attack.
Steps firmGrip(Cast& cast) {
  cast.approach({-0.4, 0}, "skill2");
  co_await cast.at(233);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (!cast.levelZero()) {
    cast.applyRP(cast.actor, cast.arg("rage", 100));
    if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2))))
      // The higher attack counts from the next skill on.
      raiseAttack(cast, cast.actor, "ATKUP", 0.05);
  }
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy), {{0, 0.2}, {100, 0.2}, {633, 0.6}});
}

/// Raises the attack of Orvel and some teammates, and hits the target, which may take more damage from unique skills.
Steps politeCough(Cast& cast) {
  cast.approach({-0.7, 0}, "skill3");
  co_await cast.at(400);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (!cast.levelZero()) {
    raiseAttack(cast, cast.actor, "ATKUP", 0.1);
    for (Unit* friendly : cast.friendUnits(getsAttackBonus)) raiseAttack(cast, *friendly, "ATKUP2", 0.05);
    if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2))))
      cast.applyBuff(cast.target,
                     {.display = {"DefDown2"},
                      .times = endCombo(2, ofActorSide(cast.actor)),
                      .group = "DEFRATEDOWNB",
                      .limit = 3,
                      .tags = {"DEBUFF", "DEFDOWN", "DEFRATEDOWNB"}},
                     {numericEffect(-attr::uniqueUnhurt, 0.15)});
  }
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy), {{0, 0.2}, {367, 0.2}, {867, 0.2}, {1400, 0.4}});
}

void strengthenNextUniques(Cast& cast) {
  constexpr const char* kFaces[] = {"Weixiao1", "Weixiao2", "Weixiao3"};
  cast.applyBuff(cast.actor, {.group = kSmile, .limit = 3, .tags = {kSmile}}, {numericEffect(+attr::uniqueHurt, 0.3)});
  const int smiles = cast.countBuffs(cast.actor, kSmile);
  if (smiles >= 1 && smiles <= 3)
    cast.applyBuff(cast.actor, {.display = {kFaces[smiles - 1]}, .group = "Weixiaodisplay", .limit = 1},
                   {statusEffect()});
  if (smiles == 3) cast.applyBuff(cast.actor, {.display = {"Bust"}}, {statusEffect()});
  cast.applyRP(cast.actor, (cast.awakened() ? 300 : 200) + 100 * smiles);
}

void maybeBecomeLevro(Cast& cast) {
  if (cast.actor.sect != "SECT6" || !cast.probTest(0.35)) return;
  cast.transfigure(cast.actor, kLevro, {"Model_H224", 13, "SECT6", {"DPS", "SECT6", "MALE", "TEAM22", "H224", "HERO"}});
}

/// Hits the target, whose shield adds to the damage, and makes Orvel's next unique skills stronger. At level 0 it may
/// turn him into Levro instead.
Steps thirdSmile(Cast& cast) {
  if (!cast.levelZero()) cast.assignRoles(cast.target, "target");
  cast.runTo(cast.target, {-0.7, 0}, cast.awakened() ? "skill5" : "skill4");
  if (cast.levelZero())
    for (const char* role : {"target1", "target2"}) cast.assignRoles(cast.target, role);
  co_await cast.at(600);
  const UnitSnapshot enemy = cast.loadUnit(cast.target);
  Damage damage = cast.evalDamage(cast.loadUnit(cast.actor), enemy);
  // The target's shield adds to the damage, so that the shield is no help.
  if (!cast.levelZero()) damage.value += enemy.shield;
  cast.applyHPMultiDamage(cast.target, damage, evenly({0, 433, 733, 1067, 1400}));
  if (cast.awakened()) cast.playerNumber(kTargetsRage) = enemy.rp;
  if (!cast.levelZero()) {
    strengthenNextUniques(cast);
    co_return;
  }
  co_await cast.at(2250);
  maybeBecomeLevro(cast);
}

/// Gives Orvel half the rage of an enemy that he has killed. His awakened unique skill and his awakened debut both
/// react, so he gets all of it.
void gainRageForKill(Reaction& run) {
  if (run.event.actor != &run.actor) return;
  for (const SkillHurt& hurt : run.event.hurts)
    if (hurt.deadly && hurt.unit->side() != run.actor.side())
      return run.applyRP(run.actor, run.playerNumber(kTargetsRage) / 2);
}

// --- as Levro

/// Hits the target, gives rage, and may raise Levro's attack.
Steps levroBow(Cast& cast) {
  // The higher attack counts for this skill already.
  return lowBow(cast, [](Cast& cast) { raiseAttack(cast, cast.actor, "ATKUP", 0.05); });
}

/// Raises Levro's attack, hits the target's row, and may curse enemies there.
Steps levroSweep(Cast& cast) {
  openSweep(cast);
  co_await cast.at(133);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  if (!cast.levelZero()) {
    raiseAttack(cast, cast.actor, "ATKUP", 0.1);
    for (std::size_t i = cast.friendUnits(getsAttackBonus).size(); i > 0; --i)
      raiseAttack(cast, cast.actor, "ATKUP2", 0.05);
  }
  DamageFactor factor = cast.dmgFactor();
  factor.k *= 0.55;
  sweepRow(cast, self, factor, [&cast](Unit& enemy, double curseDelay) {
    // This chance is fixed, because the one in the skill's row is for politeCough().
    if (!cast.levelZero() && cast.probTest(cast.evalProbValue1(enemy, 0.3)))
      cast.delayCall(curseDelay, [&cast, &enemy] { applyBuffBloodCurse(cast, enemy); });
  });
}

/// Burns, weakens and hits the target's row.
Steps levroCurtain(Cast& cast) {
  if (cast.levelZero()) return plainCurtain(cast);
  return violetCurtain(cast, {.group = "DEFRATEDOWNB",
                              .defenceLoss = 0.15,
                              .spreadChance = 0.2,
                              .strength = 0.55,
                              .hatedTags = {"H001", "H017", "H015", "H033"}});
}

}  // namespace

void defineH024Orvel(SkillIndex& skills) {
  skills.card("SK_H024_A1", 1833, afterYou).entryPoint(kLevro, 2234, lateLaugh);
  skills.card("SK_H024_A2", 1667, firmGrip).entryPoint(kLevro, 1633, levroBow);
  skills.card("SK_H024_A3", 2500, politeCough).entryPoint(kLevro, 1567, levroSweep);
  skills.unique("SK_H024_A4", 2400, thirdSmile)
      .awakenedDuration(3000)
      .entryPoint(kLevro, 2366, levroCurtain, "1#SK_H224_A4")
      .awakenedTriggeredBy(Trigger::AfterUniqueSkill, gainRageForKill)
      .awakenedTriggeredBy(Trigger::AfterDebutSkill, gainRageForKill);
}

}  // namespace qel
