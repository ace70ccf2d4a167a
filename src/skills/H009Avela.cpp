#include "skills/Aims.h"

// Avela, the singer. She gives OverLord buffs to her side, and her unique skill turns them into critical hits and rage.
// It brings energy, too.

namespace qel {
namespace {

/// Hits the target. With two potential breaks it hits harder and may bring energy.
Steps firstNote(Cast& cast) {
  cast.approach({-1, 0}, "skill1");
  co_await cast.at(167);
  Damage damage = cast.evalDamage(cast.target);
  if (!cast.levelZero() && cast.potentialBreak() > 1) {
    damage *= kSecondBreakDamage;
    if (cast.probTest(cast.evalProbValue1(cast.actor, cast.arg("chance", 0.25))))
      cast.delayIncreaseEnergy(500, cast.actor.owner(), 1000);
  }
  cast.applyHPMultiDamage(cast.target, damage, evenly({0, 800}));
}

/// Hits the target, gives rage, and may bring energy.
Steps fanFlutter(Cast& cast) {
  cast.approach({-0.65, 0}, "skill2");
  co_await cast.at(133);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (!cast.levelZero()) cast.applyRP(cast.actor, cast.arg("rage", 100));
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy), evenly({0, 667}));
  if (!cast.levelZero() && cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.2) * (1 + self.effectrate))))
    cast.increaseEnergy(cast.actor.owner(), 1000);
}

/// A random fighter of Avela's side gets rage, and by chance an OverLord buff.
void shareApplause(Cast& cast, double luck) {
  for (Unit* friendly : cast.randomN(1, cast.friendUnits())) {
    cast.applyRP(*friendly, 100);
    if (cast.probTest(cast.evalProbValue2(cast.arg("chance", 0.2) * luck))) applyBuffOverLord(cast, *friendly);
  }
}

/// Hits the target. A random fighter of Avela's side gets rage, and by chance an OverLord buff.
Steps sharedApplause(Cast& cast) {
  cast.approach({-0.8, 0}, "skill3");
  co_await cast.at(133);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  const Damage damage = cast.evalDamage(self, cast.loadUnit(cast.target));
  if (!cast.levelZero()) shareApplause(cast, (damage.crit ? 2 : 1) * (1 + self.effectrate));
  co_await cast.at(566);
  strikeWhoeverStands(cast, damage, {{0, 0.41}, {200, 0.11}, {934, 0.48}});
}

/// Gives OverLord buffs to all women on Avela's side, and to the men of the sect SECT2. At level 0 they go only to men
/// with the tag LIMIT, and only if Avela's rarity is 13 or more.
void giveOverLordBuffs(Cast& cast) {
  for (Unit* woman : cast.friendUnits(isFemale)) applyBuffOverLord(cast, *woman);
  if (cast.levelZero() && cast.loadUnit(cast.actor).rarity < 13) return;
  for (Unit* man : cast.friendUnits(isMale && (cast.levelZero() ? marked({"LIMIT"}) : underSect("SECT2"))))
    applyBuffOverLord(cast, *man);
}

/// Gives OverLord buffs to Avela's side, hits the target's column, and brings energy.
Steps sharedSpotlight(Cast& cast) {
  for (Unit* enemy : cast.enemyUnits(colOf(cast.target))) {
    cast.assignRoles(*enemy, "target");
    cast.runTo(cast.target, {-1.1, 0}, "skill4");
  }

  co_await cast.at(1300);
  giveOverLordBuffs(cast);
  if (!cast.levelZero()) raiseCriticalRate(cast, 1 + cast.loadUnit(cast.actor).effectstrg);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  bool anyCritical = false;
  for (Unit* enemy : cast.enemyUnits(colOf(cast.target))) {
    Damage damage = cast.evalDamage(self, cast.loadUnit(*enemy));
    anyCritical |= damage.crit;
    if (cast.awakened() || cast.debut()) damage *= 1 + 0.02 * countHaou(cast);
    cast.applyHPMultiDamage(*enemy, damage, evenly({0, 33, 66, 100}));
  }
  if (cast.levelZero()) co_return;
  cast.delayIncreaseEnergy(500, cast.actor.owner(), (anyCritical ? 2000 : 1000) * (1 + self.effectstrg * 0.5));
  cast.showCollectEnergy();
  if (!cast.awakened()) co_return;
  for (Unit* friendly : cast.friendUnits(hasBuff("HAOU"))) cast.applyRP(*friendly, 100);
}

}  // namespace

void defineH009Avela(SkillIndex& skills) {
  skills.card("SK_H009_A1", 1500, firstNote);
  skills.card("SK_H009_A2", 1666, fanFlutter);
  skills.card("SK_H009_A3", 2333, sharedApplause);
  skills.unique("SK_H009_A4", 2333, sharedSpotlight);
}

}  // namespace qel
