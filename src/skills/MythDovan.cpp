#include "skills/Myth.h"
#include "skills/Passives.h"

// Skills of Dovan (H004) on the myth map. He dazes enemies, hits dazed ones harder, and gives shields to teammates with
// the tag BROTHER.

namespace qel {
namespace {

constexpr const char* kBrother = "BROTHER";

void applyDazeEffects(Cast& cast) {
  applyBuffMaim(cast, cast.target, cast.arg("dizzy_crippled", 0));
  applyCardDaze(cast);
}

/// The damage of one hit on `enemy`. `more` is added before the bonuses of addMythBonuses().
Damage evalHit(Cast& cast, const UnitSnapshot& self, const UnitSnapshot& enemy, bool showThump = true,
               double factor = 1, double more = 0) {
  Damage damage = cast.evalDamage(self, enemy) * factor;
  damage.value += more;
  addMythBonuses(cast, damage, self, cast.arg("Myth_M03_opbuff_10", 0), showThump);
  return damage;
}

void shieldBrothers(Cast& cast) {
  const double factor = cast.arg("energy_shield_dovan", 0);
  if (factor <= 0) return;
  const double value = cast.loadUnit(cast.actor).atk * factor;
  for (Unit* brother : cast.friendUnits(marked({kBrother}))) giveMythShield(cast, *brother, value);
}

void weaken(Cast& cast, Unit& enemy, double strength, const char* display, const char* group,
            const Attribute& attribute) {
  cast.applyBuff(
      enemy,
      {.display = {display}, .duration = 32000, .group = group, .limit = 1, .tags = {"DEBUFF", "DEFDOWN", group}},
      {numericEffect(-attribute, 0.1 * strength)});
}

/// Hits the target and may daze it.
Steps firstStroke(Cast& cast) {
  cast.approach({-0.7, 0}, "skill1");
  co_await cast.at(100);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  applyDazeEffects(cast);
  cast.applyHPMultiDamage(cast.target, evalHit(cast, self, enemy), evenly({0, 233, 600, 833, 1067}));
  co_await cast.at(1267);
  shieldBrothers(cast);
}

/// Hits the target, gives rage, and may daze the target and lower the defence around it.
Steps rattledRoof(Cast& cast) {
  cast.approach({-0.7, 0}, "skill2");
  co_await cast.at(133);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  cast.applyRP(cast.actor, 100);
  if (cast.probTest(cast.evalProbValue2(0.2)))
    for (Unit* enemy : cast.enemyUnits(neighborsOf(cast.target)))
      weaken(cast, *enemy, 1 + self.effectstrg, "DefDown", "DEFRATEDOWNA", attr::defrate);
  applyDazeEffects(cast);
  const Damage damage = evalHit(cast, self, cast.loadUnit(cast.target), false);
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.2}, {433, 0.2}, {1233, 0.6}});
  co_await cast.at(1367);
  shieldBrothers(cast);
}

/// Hits the target, may daze it, and makes it take more damage; by chance its neighbours, too.
Steps crackedBell(Cast& cast) {
  cast.approach({-0.85, 0}, "skill3");
  co_await cast.at(200);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  applyDazeEffects(cast);
  cast.applyHPMultiDamage(cast.target, evalHit(cast, self, enemy), {{0, 0.3}, {567, 0.3}, {1333, 0.4}});
  co_await cast.at(1600);
  shieldBrothers(cast);
  const double strength = 1 + cast.loadUnit(cast.actor).effectstrg;
  const auto weakenMore = [&](Unit& unit) {
    weaken(cast, unit, strength, "UnHurtRateDown", "UNHURTRATEDOWNA", attr::unhurtrate);
  };
  weakenMore(cast.target);
  if (!cast.probTest(cast.evalProbValue2(0.2))) co_return;
  for (Unit* enemy : cast.enemyUnits(neighborsOf(cast.target) && !oneself(cast.target))) weakenMore(*enemy);
}

// --- the unique skills

/// Raises the attack of Dovan's side. Some numbers in the skill's row do more, such as a chance to maim the target.
void raiseAttackOfSide(Cast& cast) {
  applyBuffMaim(cast, cast.target, cast.arg("dizzy_crippled", 0));
  applyBuffDazeRPUp(cast, cast.target, cast.arg("Myth_M03_opbuff_9", 0));
  const double attack = 0.05 * (1 + cast.loadUnit(cast.actor).effectstrg) + std::max(0.0, cast.arg("Unique_atk", 0));
  for (Unit* friendly : cast.friendUnits())
    cast.applyBuff(*friendly,
                   {.display = {"AtkUp"},
                    .duration = 20000,
                    .group = "ATKRATEUPA",
                    .limit = 1,
                    .tags = {"BUFF", "ATKUP", "ATKRATEUPA"}},
                   {numericEffect(+attr::atkrate, attack)});
  const double weak = cast.arg("Unique_weak", 0);
  if (weak <= 0) return;
  // A known fault: these buffs are shown as lowered attributes, but raise them. Without the fault, stored battles would
  // end differently.
  for (Unit* enemy : cast.enemyUnits())
    cast.applyBuff(*enemy,
                   {.display = {"UnBlockRateDown", "CritRateDown"}, .duration = 20000, .tags = {"BUFF", "ATKUP"}},
                   {numericEffect(+attr::blockrate, weak), numericEffect(+attr::critrate, weak)});
}

double dazeChance(const Cast& cast) { return cast.arg("Unique_dizzy", 0) * (marked({"BOSS"})(cast.target) ? 0.5 : 1); }

void tryDaze(Cast& cast, double chance) {
  applyBuffMythDaze(cast, cast.target, chance, cast.arg("dizzy_rage", 0), cast.arg("Myth_M03_opbuff_8", 0));
}

bool isTargetIn(const Cast& cast, const Selector& row) { return !cast.enemyUnits(oneself(cast.target) && row).empty(); }

/// Strikes the target if it is in the back row, with a fifth of Dovan's attack on top.
void strikeBehind(Cast& cast, const UnitSnapshot& self, const UnitSnapshot& enemy, double chance) {
  if (!isTargetIn(cast, backRow)) return;
  tryDaze(cast, chance);
  cast.applyHPDamage(cast.target, evalHit(cast, self, enemy, true, 1, 0.2 * self.atk));
}

/// Raises the attack of Dovan's side, hits the target and may daze it.
Steps fullPeal(Cast& cast) {
  cast.approach({-0.85, 0}, "skill4");
  co_await cast.at(1000);
  raiseAttackOfSide(cast);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  const double chance = dazeChance(cast);
  if (isTargetIn(cast, frontRow)) {
    tryDaze(cast, chance + 0.2);
    cast.applyHPDamage(cast.target, evalHit(cast, self, enemy));
  }
  strikeBehind(cast, self, enemy, chance);
  co_await cast.at(1140);
  balanceMythShields(cast, cast.loadUnit(cast.actor).shield, kBrother);
}

/// Raises the attack of Dovan's side and hits the target: twice if it is in the back row and somebody stands in front
/// of it.
Steps doublePeal(Cast& cast) {
  const Selector column = colOf(cast.target);
  cast.assignRoles(cast.enemyUnits(column && frontRow), "target1");
  cast.assignRoles(cast.enemyUnits(column && !frontRow), "target2");
  cast.runTo(cast.target, {frontRow(cast.target) ? -1.42 : -2.42, 0}, "skill5");

  co_await cast.at(760);
  const bool guarded = !cast.enemyUnits(column && frontRow).empty();
  if (guarded) {
    const bool alone = cast.enemyUnits(column && !frontRow).empty();
    raiseAttackOfSide(cast);
    const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
    tryDaze(cast, dazeChance(cast) + 0.2);
    cast.applyHPDamage(cast.target, evalHit(cast, self, enemy, true, alone ? 1.2 : 1));
  }

  co_await cast.at(1233);
  raiseAttackOfSide(cast);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  const double chance = dazeChance(cast) + (guarded ? 0 : 0.2);
  tryDaze(cast, chance);
  strikeBehind(cast, self, enemy, chance);

  co_await cast.at(2240);
  balanceMythShields(cast, cast.loadUnit(cast.actor).shield, kBrother);
}

/// Dovan's block rate is the chance that his own skill, which is about to begin, ignores a part of the defence. Before
/// skills that aim at him he may get helpful buffs.
void beforeSkill(Reaction& run) {
  const double weaken = run.arg("BlockRate_DefWeaken", 0);
  if (isOwnSkill(run) && weaken > 0 && run.probTest(run.loadUnit(run.actor).blockrate))
    run.applyBuff(run.actor, {.display = {"IgnoreDef"}, .times = acted(1, ofActor(run.actor))},
                  {numericEffect(+attr::defweaken, weaken)});
  if (isAimedAtOwner(run)) helpTargetedOwner(run);
}

}  // namespace

void defineMythDovan(SkillIndex& skills) {
  skills.one("Myth_H004_A1", 2000, firstStroke)
      .triggeredBy(Trigger::BeforeCardSkill, shortly(beforeSkill))
      .triggeredBy(Trigger::BeforeUniqueSkill, shortly(beforeSkill));
  skills.one("Myth_H004_A2", 2167, rattledRoof);
  skills.one("Myth_H004_A3", 2067, crackedBell);
  skills.one("Myth_H004_A4", 1500, fullPeal).cutIn("1#SK_H004_A4");
  skills.one("Myth_H004_A4_Awaken", 3567, doublePeal).cutIn("1#SK_H004_A4");
}

}  // namespace qel
