#include "skills/Aims.h"
#include "skills/CursedFire.h"
#include "skills/Passives.h"

// Skills of Zinka (H010) and her other form Akniz (H210) in an event, where each may turn into the other and then has
// the other's skills. Zinka may kill weakened enemies at once. Akniz burns herself to hit harder.

namespace qel {
namespace {

void runBeside(Cast& cast, Unit& enemy, double ranks, const char* animation) {
  cast.assignRoles(enemy, "target");
  cast.runTo(enemy, {ranks, 0}, animation);
}

// --- Zinka

/// Hits the enemy that `aim` chooses.
Steps threeSteps(Cast& cast, Aim aim) {
  Unit& enemy = aim(cast);
  runBeside(cast, enemy, -0.6, "skill1");
  co_await cast.at(567);
  cast.applyHPMultiDamage(enemy, cast.evalDamage(enemy), {{0, 0.1}, {400, 0.1}, {733, 0.8}});
}

/// Hits the enemy, gives rage, and may make later hits on weakened enemies stronger.
Steps noSafetyNet(Cast& cast, Aim aim) {
  Unit& enemy = aim(cast);
  runBeside(cast, enemy, -0.6, "skill2");
  co_await cast.at(333);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  cast.applyRP(cast.actor, 100);
  const Damage damage = cast.evalDamage(self, cast.loadUnit(enemy));
  // These buffs don't count for this skill, whose damage is computed already.
  if (cast.probTest(cast.evalProbValue2(0.2))) {
    cast.applyBuff(cast.actor, {.duration = 9999999, .group = "SLAYTHRESHOLD", .limit = 1},
                   {numericEffect(+attr::slaythreshold, 0.3)});
    cast.applyBuff(cast.actor, {.display = {"AtkUp"}, .duration = 32000, .tags = {"BUFF", "ATKUP"}},
                   {numericEffect(+attr::slayfactor, 0.3 * (1 + self.effectstrg))});
  }
  cast.applyHPMultiDamage(
      enemy, damage,
      {{0, 0.1}, {400, 0.1}, {633, 0.2}, {1100, 0.1}, {1200, 0.1}, {1300, 0.1}, {1400, 0.1}, {1500, 0.2}});
}

/// Removes the enemy's helpful buffs and hits it. By chance this heals Zinka.
Steps quietStep(Cast& cast, Aim aim) {
  Unit& enemy = aim(cast);
  runBeside(cast, enemy, -0.6, "skill3");
  co_await cast.at(333);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  cast.dispel(enemy, "BUFF");
  const Damage damage = cast.evalDamage(self, cast.loadUnit(enemy));
  if (cast.probTest(cast.evalProbValue2(0.2)))
    cast.applyHPRecovery(cast.actor, evalRecovery(self, self, {0.2, 0.2 * damage.value}));
  cast.applyHPMultiDamage(enemy, damage, {{0, 0.1}, {333, 0.1}, {533, 0.1}, {1167, 0.3}, {1433, 0.4}});
}

/// Decides by chance whether Zinka kills an enemy at once: impossible above 30% of its health, and certain, without a
/// draw, up to 10%.
bool killsAtOnce(Cast& cast, double hpRatio) {
  if (hpRatio > 0.3) return false;
  return hpRatio <= 0.1 || cast.probTest(cast.evalProbValue2(hpRatio <= 0.2 ? 0.2 : 0.05));
}

/// Hits the enemy, harder the more health it has lost, and may kill it when little is left.
Steps ropesEnd(Cast& cast, Aim aim) {
  Unit& enemy = aim(cast);
  runBeside(cast, enemy, -0.6, "skill4");
  co_await cast.at(1033);
  const UnitSnapshot self = cast.loadUnit(cast.actor), hurt = cast.loadUnit(enemy);
  Damage damage = cast.evalDamage(self, hurt);
  damage.value += std::min(0.15 * (hurt.maxHp - hurt.hp), 3 * self.atk);
  cast.applyHPMultiDamage(enemy, damage, {{0, 0.4}, {600, 0.6}});

  co_await cast.at(2500);
  const double attack = cast.loadUnit(cast.actor).atk;
  const UnitSnapshot wounded = cast.loadUnit(enemy);
  if (!killsAtOnce(cast, wounded.hpRatio)) {
    cast.exitSkill();
    co_return;
  }
  const double last = marked({"BOSS"})(enemy) ? 2 * attack : wounded.maxHp;
  cast.delayCall(300, [&cast, &enemy, last] { cast.applyHPDamage(enemy, {last}); });
  cast.perform("win");
  co_await cast.at(3500);
}

// --- Akniz

/// Burns a share of Akniz's full health, but never more than she has, and adds it to her next hit.
void burnHerself(Cast& cast, double share, double duration, double interval) {
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  const double burnt = std::min(self.hp, share * self.maxHp);
  cast.applyBuff(cast.actor, {.duration = duration}, {periodHPDamage("BURNING", burnt, interval)});
  cast.applyBuff(cast.actor, {.times = acted(1, ofActorSide(cast.actor))}, {numericEffect(+attr::hurtval, burnt)});
}

/// Hits the enemy that `aim` chooses.
Steps oneStep(Cast& cast, Aim aim) {
  Unit& enemy = aim(cast);
  runBeside(cast, enemy, -0.6, "skill1");
  co_await cast.at(1332);
  cast.applyHPDamage(enemy, cast.evalDamage(enemy));
}

/// Hits the enemy, or by chance its whole column. The rage that Akniz gains and takes is then divided by the number of
/// enemies there.
Steps cutRope(Cast& cast, Aim aim) {
  Unit& enemy = aim(cast);
  const bool column = cast.probTest(0.2);
  cast.assignRoles(enemy, "target1");
  if (column) cast.assignRoles(cast.enemyUnits(neighborsOf(enemy) && !rowOf(enemy)), "target2");
  cast.runTo(enemy, {-0.6, 0}, "skill2");

  co_await cast.at(1332);
  if (!column) {
    cast.applyHPDamage(enemy, cast.evalDamage(enemy));
    cast.applyRP(cast.actor, 100);
    co_return;
  }
  const std::vector<Unit*> struck = cast.enemyUnits(colOf(enemy));
  const double rage = 100.0 / static_cast<double>(struck.size());
  for (Unit* unit : struck) {
    cast.applyHPDamage(*unit, cast.evalDamage(*unit));
    cast.applyRP(cast.actor, rage);
    cast.applyRPDamage(*unit, rage);
  }
}

/// Hits the enemy and removes its helpful buffs. By chance Akniz burns herself to hit harder.
Steps burningStep(Cast& cast, Aim aim) {
  Unit& enemy = aim(cast);
  runBeside(cast, enemy, -0.45, "skill3");
  co_await cast.at(266);
  const UnitSnapshot hurt = cast.loadUnit(enemy);
  if (cast.probTest(0.2)) burnHerself(cast, 0.05, 1100, 1000);
  cast.applyHPMultiDamage(enemy, cast.evalDamage(cast.loadUnit(cast.actor), hurt), evenly({0, 200, 999, 1299}));
  cast.dispel(enemy, "ATKUP");
  for (const char* help : {"DEFUP", "HURTRATEUP", "UNHURTRATEUP", "CRITRATEUP", "UNCRITRATEUP", "EFFECTSTRGUP",
                           "EFFECTRATEUP", "UNEFFECTRATEUP", "BLOCKRATEUP", "ABSORPTIONUP", "REFLECTIONUP"})
    cast.dispelBuff(enemy, help);
}

const std::vector<std::string> kCursedFireShown{"UnHurtRateDown", "CursedFire"};

/// Burns Akniz, hits the enemy, and makes it take more damage.
Steps ropeOnFire(Cast& cast, Aim aim) {
  Unit& enemy = aim(cast);
  runBeside(cast, enemy, -1.4, "skill4");
  co_await cast.at(765);
  const UnitSnapshot hurt = cast.loadUnit(enemy);
  burnHerself(cast, 0.03, 300, 200);
  cast.applyHPMultiDamage(enemy, cast.evalDamage(cast.loadUnit(cast.actor), hurt), {{0, 0.05}, {3131, 0.95}});
  applyCursedFire(cast, enemy, 0.1, kCursedFireShown);
}

// --- what both do to enemies with the buff "cursed fire", after each skill of their side

/// Kills enemies with cursed fire that have less than 8% of their health. For bosses the cursed fire gets stronger
/// instead. True when there was such an enemy.
bool killBurntEnemies(Reaction& run, const std::vector<std::string>& display) {
  bool any = false;
  const auto each = [&](const Selector& which, const std::function<void(Unit&)>& finish) {
    for (Unit* enemy : run.enemyUnits(hasBuff(kCursedFire) && which)) {
      if (enemy->health.hp >= 0.08 * enemy->health.maximum()) continue;
      finish(*enemy);
      run.applyRP(run.actor, 200);
      any = true;
    }
  };
  const auto burnHarder = [&](Unit& enemy) { applyCursedFire(run, enemy, 0.15, display); };
  each(!marked({"BOSS", "MYTHBOSS"}), [&](Unit& enemy) { run.applyInstantDeath(enemy); });
  each(marked({"BOSS"}), burnHarder);
  each(marked({"MYTHBOSS"}), burnHarder);
  return any;
}

void killBurntEnemiesAfterSkills(SkillFamily& family, const std::vector<std::string>& display) {
  const React card = [display](Reaction& run) {
    if (isSkillOfOwnSide(run)) killBurntEnemies(run, display);
  };
  // When killBurntEnemies() has found nobody, the fighter's own unique skill still gives rage if it has killed an
  // enemy.
  const React unique = [display](Reaction& run) {
    if (!isSkillOfOwnSide(run) || killBurntEnemies(run, display) || !isOwnSkill(run)) return;
    if (killedEnemies(run) > 0) run.delayCall(100, [&run] { run.applyRP(run.actor, 200); });
  };
  family.triggeredBy(Trigger::AfterCardSkill, card)
      .triggeredBy(Trigger::AfterUniqueSkill, unique)
      .triggeredBy(Trigger::AfterDebutSkill, unique);
}

// --- a passive skill of Akniz: she is stronger while she has teammates

void strengthenWithTeammates(Reaction& run) {
  constexpr const char* kFriends = "FriendNum";
  if (run.friendUnits().size() <= 1) {
    run.dispelBuff(run.actor, kFriends, 10);
    return;
  }
  if (run.countBuffs(run.actor, kFriends)) return;
  const double health = run.loadUnit(run.actor).maxHp;
  const auto raise = [&run](const char* display, const char* group, const Attribute& attribute) {
    run.applyBuff(run.actor, {.display = {display}, .group = group, .limit = 1, .tags = {kFriends}},
                  {numericEffect(+attribute, 0.3)});
  };
  raise("AtkUp", "FriendNum1", attr::atkrate);
  raise("DefUp", "FriendNum2", attr::defrate);
  raise("", "FriendNum3", attr::maxHpRate);
  run.applyHPRecovery(run.actor, 0.3 * health);
}

struct FormSkill {
  double duration;
  Steps (*play)(Cast& cast, Aim aim);
  Aim aim;
  const char* cutIn = "";

  CastSteps at(Aim other) const {
    return [play = play, aim = other ? other : aim](Cast& cast) { return play(cast, aim); };
  }
};
const FormSkill kZinka[] = {{1667, threeSteps, atTarget},
                            {2133, noSafetyNet, atTarget},
                            {2500, quietStep, nearestBehind},
                            {kUntilDone, ropesEnd, nearestBehind, "1#SK_H010_A4"}};
const FormSkill kAkniz[] = {{1698, oneStep, atTarget},
                            {1998, cutRope, atTarget},
                            {2131, burningStep, backOfColumn},
                            {4628, ropeOnFire, backOfColumn, "1#SK_H210_A4"}};

/// The weakest enemy. backOfColumn() is called only because it may draw a random number: without that, stored battles
/// would end differently.
Unit& weakestWithDraw(Cast& cast) {
  backOfColumn(cast);
  return weakest(cast);
}

}  // namespace

void defineZinkaAndAkniz(SkillIndex& skills) {
  for (int i = 0; i < 4; ++i) {
    const FormSkill &zinka = kZinka[i], &akniz = kAkniz[i];
    const std::string slot = "_A" + std::to_string(i + 1);
    const auto define = [&](const std::string& name, const FormSkill& own, const char* turned, const FormSkill& other,
                            Aim ownAim = nullptr, Aim otherAim = nullptr) {
      return skills.one(name + slot, own.duration, own.at(ownAim))
          .cutIn(own.cutIn)
          .entryPoint(turned, other.duration, other.at(otherAim), other.cutIn);
    };
    SkillFamily families[] = {
        define("ASK_H010", zinka, "HERO_H210", akniz), define("ASK_H210", akniz, "HERO_H010", zinka),
        define("A2SK_H210", akniz, "HERO_H010", zinka, i < 2 ? weakest : weakestWithDraw, weakest)};
    if (i < 3) continue;
    killBurntEnemiesAfterSkills(families[0], kCursedFireShown);
    killBurntEnemiesAfterSkills(families[1], {});
    killBurntEnemiesAfterSkills(families[2], {});
  }
  skills.passive("A2SK_H210_FriendNum", Trigger::UnitsEnter, strengthenWithTeammates)
      .triggeredBy(Trigger::AfterDebutSkill, strengthenWithTeammates)
      .triggeredBy(Trigger::AfterCardSkill, strengthenWithTeammates);
}

}  // namespace qel
