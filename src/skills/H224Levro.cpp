/*
 * Plays Levro's three cards and his unique skill as coroutines that wait for moments of the skill,
 * work out damage, hand it over as a list of timed hits and set off paleFire. What differs between
 * users is passed in: lowBow and sweepRow take a callback, and violetCurtain takes its numbers as
 * a Curtain, so the movement and hits can be reused with other effects. Damage comes from unit
 * snapshots, so whether a buff counts depends on whether it is applied before or after the
 * snapshot is taken.
 */
#include "skills/H224Levro.h"

// Levro, the other form of Orvel (H024). His unique skill may pass an enemy's ailments on to other enemies.

namespace qel {

Steps lateLaugh(Cast& cast) {
  cast.approach({-1, 0}, "skill1");
  co_await cast.at(200);
  // The shares add up to 1 (0.2 + 4 * 0.1 + 0.4), so the split only spreads the damage over time.
  // Keep that sum when adding or dropping a hit.
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target),
                          {{0, 0.2}, {367, 0.1}, {633, 0.1}, {867, 0.1}, {1133, 0.1}, {1533, 0.4}});
  co_await cast.at(367);
  paleFire(cast, cast.target, 1333);
}

Steps lowBow(Cast& cast, void (*byChance)(Cast&)) {
  cast.approach({-0.8, 0}, "skill2");
  co_await cast.at(133);
  // Taken before byChance runs, while the actor is loaded again only for the damage below. A
  // change that byChance makes to the actor at once can therefore count, unlike one to the target.
  const UnitSnapshot enemy = cast.loadUnit(cast.target);
  if (!cast.levelZero()) {
    cast.applyRP(cast.actor, cast.arg("rage", 100));
    if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2)))) byChance(cast);
  }
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.loadUnit(cast.actor), enemy),
                          {{0, 0.2}, {433, 0.1}, {1000, 0.7}});
  co_await cast.at(967);
  paleFire(cast, cast.target, 800);
}

void openSweep(Cast& cast) {
  constexpr const char* kRoles[] = {"targethigh", "targetmid", "targetlow"};
  // Lanes count from 1, hence the - 1: lane 1 gets targethigh and lane 3 targetlow. This table and
  // kLanes in sweepRow both need an entry for each lane.
  for (Unit* enemy : cast.enemyUnits(rowOf(cast.target)))
    cast.assignRoles(*enemy, kRoles[static_cast<int>(enemy->position().lane) - 1]);
  cast.runToRow(cast.target, -0.8, "skill3", 2.3);
}

void sweepRow(Cast& cast, const UnitSnapshot& self, const DamageFactor& factor,
              const std::function<void(Unit& enemy, double curseDelay)>& struck) {
  struct Lane {
    double first, second, curse;
  };
  constexpr Lane kLanes[] = {{533, 733, 533}, {200, 533, 200}, {0, 200, 33}};
  for (Unit* enemy : cast.enemyUnits(rowOf(cast.target))) {
    const Lane& lane = kLanes[static_cast<int>(enemy->position().lane) - 1];
    // Worked out before `struck` is called, so an ailment that the callback applies at once can't
    // change this hit.
    const Damage damage = cast.evalDamage(self, cast.loadUnit(*enemy), factor);
    cast.applyHPMultiDamage(*enemy, damage, evenly({lane.first, lane.second}));
    // Called right away, not when the curse is due. A callback that wants the delay has to
    // schedule it itself, as violetSweep does.
    struck(*enemy, lane.curse);
    // The pointer is captured by value because the loop variable is gone when the call comes. The
    // cast is captured by reference and has to live until then.
    cast.delayCall(lane.curse, [&cast, enemy] { paleFire(cast, *enemy, 800); });
  }
}

namespace {

void beginCurtain(Cast& cast) {
  cast.assignRoles(cast.enemyUnits(rowOf(cast.target)), "target");
  cast.runToRow(cast.target, -1, "skill4");
}

void hitInCurtain(Cast& cast, Unit& enemy, const Damage& damage) {
  cast.applyHPMultiDamage(enemy, damage, evenly({0, 133, 267, 400, 500}));
}

void burnRow(Cast& cast) {
  for (Unit* enemy : cast.enemyUnits(rowOf(cast.target))) paleFire(cast, *enemy, 1600);
}

/// By this chance, each ailment of the enemy `from` also reaches another enemy; being numbed reaches the skill's
/// target. 1 draw for each kind of ailment, and 1 more for each that reaches somebody.
void spreadAilments(Cast& cast, Unit& from, double chance) {
  const auto reaches = [&](const char* ailment) -> Unit* {
    // The draw comes first, so it is made even if the enemy lacks the ailment. Swapping the two
    // tests would change how many random numbers are used and shift later results.
    if (!cast.probTest(cast.evalProbValue1(from, chance)) || !cast.countBuffs(from, ailment)) return nullptr;
    const std::vector<Unit*> next = cast.randomN(1, cast.enemyUnits(!oneself(from)));
    return next.empty() ? nullptr : next.front();
  };
  if (Unit* next = reaches("BLOODCURSE")) applyBuffBloodCurse(cast, *next);
  if (Unit* next = reaches("DAZE")) applyBuffDaze(cast, *next);
  if (Unit* next = reaches("BURNING")) applyBuffBurning(cast, *next);
  // The drawn enemy only shows that somebody besides `from` is there. The buff goes to the target,
  // which can be `from` itself.
  if (reaches("NUMB")) applyBuffNumb(cast, cast.target);
}

/// Hits the target three times, gives rage, and may curse the target.
Steps coldBow(Cast& cast) {
  // The curse doesn't count for this skill's hits, whose damage uses the target's attributes from before.
  return lowBow(cast, [](Cast& cast) { applyBuffBloodCurse(cast, cast.target); });
}

/// Raises the attack of Levro's row, hits the target's row, and may curse enemies there.
Steps violetSweep(Cast& cast) {
  openSweep(cast);
  co_await cast.at(133);
  // Taken before the attack buff, so this sweep's own damage doesn't profit from it. The same
  // snapshot scales the buff: effect strength 0.2 gives 0.05 * 1.2 = 0.06.
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  if (!cast.levelZero())
    for (Unit* friendly : cast.friendUnits(rowOf(cast.actor)))
      cast.applyBuff(*friendly,
                     {.display = {"AtkUp"},
                      .duration = 32000,
                      .group = "ATKRATEUPA",
                      .limit = 1,
                      .tags = {"BUFF", "ATKUP", "ATKRATEUPA"}},
                     {numericEffect(+attr::atkrate, 0.05 * (1 + self.effectstrg))});
  sweepRow(cast, self, cast.dmgFactor(), [&cast](Unit& enemy, double curseDelay) {
    if (!cast.levelZero() && cast.probTest(cast.evalProbValue1(enemy, cast.arg("chance", 0.3))))
      cast.delayCall(curseDelay, [&cast, &enemy] { applyBuffBloodCurse(cast, enemy); });
  });
}

/// Burns, weakens and hits the target's row, and may pass its ailments on to other enemies.
Steps purpleCurtain(Cast& cast) {
  if (cast.levelZero()) return plainCurtain(cast);
  // Awakening and debut both bring the stronger defence loss, but only awakening raises the spread
  // chance.
  const bool plain = !cast.awakened() && !cast.debut();
  return violetCurtain(cast, {.group = plain ? "DEFRATEDOWNA" : "DEFRATEDOWNB",
                              .defenceLoss = plain ? 0.1 : 0.15,
                              .spreadChance = cast.awakened() ? 0.3 : 0.2,
                              .hatedTags = {"H001", "H017", "H015", "H033", "H055", "H224"}});
}

}  // namespace

// Takes the Curtain by value because the coroutine goes on after purpleCurtain has returned: a
// reference to the temporary made there would dangle.
Steps violetCurtain(Cast& cast, Curtain curtain) {
  const Selector isHated = marked(curtain.hatedTags);
  beginCurtain(cast);
  co_await cast.at(800);
  const double defenceLoss = curtain.defenceLoss * (1 + cast.loadUnit(cast.actor).effectstrg);
  DamageFactor factor = cast.dmgFactor();
  factor.k *= curtain.strength;
  for (Unit* enemy : cast.enemyUnits(rowOf(cast.target))) {
    const UnitSnapshot self = cast.loadUnit(cast.actor);
    applyBuffBurning(cast, *enemy);
    cast.applyBuff(*enemy,
                   {.display = {"DefDown"},
                    .duration = 32000,
                    .group = curtain.group,
                    .limit = 1,
                    .tags = {"DEBUFF", "DEFRATEDOWN", curtain.group}},
                   {numericEffect(-attr::defrate, defenceLoss)});
    // The enemy is loaded after its defence was lowered, so the loss already counts for this hit.
    Damage damage = cast.evalDamage(self, cast.loadUnit(*enemy), factor);
    if (isHated(*enemy)) damage *= 1.2;
    // Runs inside the loop, so an enemy further on can receive an ailment here and pass it on in
    // its own turn.
    spreadAilments(cast, *enemy, cast.arg("chance", curtain.spreadChance));
    hitInCurtain(cast, *enemy, damage);
  }
  co_await cast.at(867);
  burnRow(cast);
}

Steps plainCurtain(Cast& cast) {
  beginCurtain(cast);
  co_await cast.at(800);
  for (Unit* enemy : cast.enemyUnits(rowOf(cast.target))) hitInCurtain(cast, *enemy, cast.evalDamage(*enemy));
  co_await cast.at(867);
  burnRow(cast);
}

void defineH224Levro(SkillIndex& skills) {
  skills.card("SK_H224_A1", 2234, lateLaugh);
  skills.card("SK_H224_A2", 1633, coldBow);
  skills.card("SK_H224_A3", 1567, violetSweep);
  skills.unique("SK_H224_A4", 2366, purpleCurtain);
}

}  // namespace qel
