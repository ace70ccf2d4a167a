#include "qel/battle/core/skill/SkillKit.h"

// Kova, the wardrobe keeper. She raises attributes of her side by a part of the best values on the field. In her other
// form, Kovalindra, she numbs enemies, and her skills also hit enemies that are numbed already.

namespace qel {
namespace {

constexpr const char* kKovalindra = "KOVALINDRA";
const Selector isNumbed = hasBuff("NUMB");

// --- Kova

/// Hits the target.
Steps pinPrick(Cast& cast) {
  cast.approach({-1, 0}, "skill1");
  co_await cast.at(750);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), evenly({0, 480, 810, 1080}));
}

void raiseEffectStrength(Cast& cast, Unit& unit, const char* group, int limit, double value) {
  cast.applyBuff(unit,
                 {.display = {"EffectStrgUp"},
                  .times = endCombo(2, ofActorSide(cast.actor)),
                  .group = group,
                  .limit = limit,
                  .tags = {"BUFF", "EFFECTSTRGUP", "EFFECTSTRGUPC"}},
                 {numericEffect(+attr::effectstrg, value)});
}

/// Hits the target, gives rage, and may raise Kova's effect strength.
Steps tightHem(Cast& cast) {
  cast.approach({-0.5, 0}, "skill2");
  co_await cast.at(330);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (!cast.levelZero()) cast.applyRP(cast.actor, cast.arg("rage", 100));
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy), {{0, 0.3}, {510, 0.7}});
  if (!cast.levelZero() && cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2))))
    raiseEffectStrength(cast, cast.actor, "EFFECTSTRGUPC", 3, 0.2);
}

/// Raises the effect strength of Kova and some teammates, hits the target, and may heal her side's weakest fighter.
Steps costumeCall(Cast& cast) {
  cast.approach({-0.9, 0}, "skill3");
  co_await cast.at(180);
  if (!cast.levelZero()) applyGrabEffect(cast, cast.actor);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (!cast.levelZero()) {
    raiseEffectStrength(cast, cast.actor, "EFFECTSTRGUPC", 3, 0.2);
    for (Unit* friendly : cast.friendUnits(isFemale || underSect("SECT8")))
      raiseEffectStrength(cast, *friendly, "EFFECTSTRGUPC3", 3, 0.1);
    if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2))))
      for (Unit* weakest : slice(sortBy(cast.friendUnits(), '<', &UnitSnapshot::hpRatio), 1, 1))
        cast.applyBuff(*weakest, {.duration = 20000, .group = "HEAL", .limit = 3, .tags = {"BUFF", "HEAL"}},
                       {periodHPRecover("HEAL", self.atk * 0.25 * (1 + self.effectstrg), 4000)});
  }
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy),
                          {{0, 0.1}, {150, 0.2}, {390, 0.1}, {690, 0.3}, {930, 0.3}});
}

/// The highest value of each of these attributes among some fighters.
struct BestValues {
  double critrate = 0, shield = 0, def = 0, hp = 0;
  explicit BestValues(const std::vector<Unit*>& units) {
    for (const Unit* unit : units) {
      const UnitSnapshot values(*unit);
      critrate = std::max(critrate, values.critrate);
      shield = std::max(shield, values.shield);
      def = std::max(def, values.def);
      hp = std::max(hp, values.hp);
    }
  }
};

void raiseByBest(Cast& cast, Unit& unit, const BestValues& best, double share) {
  if (best.critrate > 0)
    cast.applyBuff(unit,
                   {.display = {"CritRateUp"},
                    .times = endCombo(2, ofActorSide(cast.actor)),
                    .group = "ATKUP1",
                    .limit = 3,
                    .tags = {"BUFF", "ATKUP"}},
                   {numericEffect(+attr::critrate, share * best.critrate)});
  if (best.shield > 0)
    cast.applyBuff(unit,
                   {.display = {"Shield"},
                    .times = endCombo(2, ofRivalSide(cast.actor)),
                    .group = "SHIELD1",
                    .limit = 3,
                    .tags = {"BUFF", "SHIELD"}},
                   {evalShieldValue(cast, share * best.shield)});
  if (best.def > 0)
    cast.applyBuff(unit,
                   {.display = {"DefUp"},
                    .times = endCombo(2, ofRivalSide(cast.actor)),
                    .group = "DEFUP1",
                    .limit = 3,
                    .tags = {"BUFF", "DEFUP"}},
                   {numericEffect(+attr::def, share * best.def)});
}

void removeAilments(Cast& cast, Unit& unit) {
  for (const char* ailment : {"DAZE", "SILENCE", "NUMB", "FREEZE"}) cast.dispelBuff(unit, ailment);
}

void strengthenSide(Cast& cast, const UnitSnapshot& self) {
  const double strength = 1 + self.effectstrg;
  for (Unit* friendly : cast.friendUnits()) raiseEffectStrength(cast, *friendly, "EFFECTSTRGUPC4", 1, 0.3 * strength);
  // When Kova enters with this skill, only the values of her own side count.
  const BestValues best(cast.debut() ? cast.friendUnits() : cast.allUnits());
  for (Unit* friendly : cast.friendUnits(colOf(cast.actor))) {
    raiseByBest(cast, *friendly, best, (cast.awakened() ? 0.3 : 0.25) * strength);
    if (cast.awakened())
      cast.applyHPRecovery(*friendly, best.hp * 0.3 * strength);
    else
      removeAilments(cast, *friendly);
  }
  if (!cast.awakened()) return;
  for (Unit* friendly : cast.friendUnits(colOf(cast.actor) || isFemale || underSect("SECT8")))
    removeAilments(cast, *friendly);
}

/// Raises attributes of Kova's column by a part of the best values on the field, and hits the target.
Steps bestCostume(Cast& cast) {
  cast.approach({-0.6, 0}, "skill4");
  co_await cast.at(180);
  applyGrabEffect(cast, cast.actor);
  const UnitSnapshot self = cast.loadUnit(cast.actor), enemy = cast.loadUnit(cast.target);
  if (!cast.levelZero()) strengthenSide(cast, self);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, enemy), {{0, 0.3}, {960, 0.7}});
}

// --- Kovalindra

/// Hits the target.
Steps longNeedle(Cast& cast) {
  cast.approach({-0.8, 0}, "skill1");
  co_await cast.at(600);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), {{0, 0.2}, {690, 0.25}, {750, 0.25}, {810, 0.3}});
}

/// Hits the target, gives rage, and may numb the target.
Steps coldStitch(Cast& cast) {
  cast.approach({-0.4, 0}, "skill2");
  co_await cast.at(420);
  const Damage damage = cast.evalDamage(cast.target);
  cast.applyRP(cast.actor, cast.arg("rage", 100));
  cast.applyHPMultiDamage(cast.target, damage, {{0, 0.33}, {210, 0.33}, {360, 0.34}});
  if (cast.levelZero()) co_return;
  co_await cast.at(1288);
  if (cast.probTest(cast.evalProbValue1(cast.target, cast.arg("chance", 0.2)))) applyBuffNumb(cast, cast.target);
}

/// Hits the target and numbs it. Enemies that are numbed already may be hit, too.
Steps needleRow(Cast& cast) {
  const Hits kHits{{0, 0.2}, {510, 0.2}, {990, 0.3}, {1230, 0.3}};
  cast.approach({-1.1, 0}, "skill3");
  co_await cast.at(630);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  const double chance = cast.evalProbValue1(cast.target, 0.2);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(self, cast.loadUnit(cast.target)), kHits);
  if (cast.levelZero()) co_return;
  applyBuffNumb(cast, cast.target);
  for (Unit* enemy : cast.enemyUnits(isNumbed && !oneself(cast.target))) {
    if (!cast.probTest(chance)) continue;
    cast.assignRoles(*enemy, "target2");
    cast.applyHPMultiDamage(*enemy, cast.evalDamage(self, cast.loadUnit(*enemy)), kHits);
    cast.resetBuffsTiming(*enemy, "NUMB");
  }
}

/// Hits the target and all numbed enemies, numbs the target, and takes energy from its player.
Steps allNeedles(Cast& cast) {
  const Hits kHits{{0, 0.16}, {180, 0.16}, {390, 0.16}, {600, 0.16}, {720, 0.16}, {900, 0.2}};
  cast.assignRoles(cast.enemyUnits(isNumbed), "target");
  cast.assignRoles(cast.target, "target2");
  cast.runTo(cast.target, {-0.8, 0}, "skill4");
  if (cast.levelZero()) {
    co_await cast.at(570);
    cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target),
                            {{0, 0.1}, {120, 0.1}, {330, 0.2}, {450, 0.2}, {570, 0.4}});
    co_return;
  }

  co_await cast.at(600);
  const UnitSnapshot self = cast.loadUnit(cast.actor);
  const Damage damage = cast.evalDamage(self, cast.loadUnit(cast.target));
  applyBuffNumb(cast, cast.target);
  const double strength = 1 + self.effectstrg;
  // Against these heroes Kovalindra gets a bonus.
  if (marked({"H055", "H046", "H002", "H223"})(cast.target))
    cast.applyBuff(cast.actor, {.times = acted(1, ofActionType(SkillKind::Unique))},
                   {numericEffect(+attr::uniqueHurt, 0.1 * strength)});
  if (isNumbed(cast.target))
    cast.applyBuff(cast.actor, {.times = acted(1, ofActionType(SkillKind::Unique))},
                   {numericEffect(+attr::uniqueHurt, 0.2 * strength)});
  const auto numbed = static_cast<double>(cast.enemyUnits(isNumbed).size());
  cast.decreaseEnergy(cast.target.owner(), std::max(numbed, 3.0) * 1000 * (1 + self.effectstrg * 0.5));
  cast.applyHPMultiDamage(cast.target, damage, kHits);
  for (Unit* enemy : cast.enemyUnits(isNumbed && !oneself(cast.target))) {
    cast.resetBuffsTiming(*enemy, "NUMB");
    cast.applyHPMultiDamage(*enemy, damage, kHits);
  }
}

}  // namespace

void defineH023Kova(SkillIndex& skills) {
  skills.card("SK_H023_A1", 2266, pinPrick).entryPoint(kKovalindra, 1627, longNeedle);
  skills.card("SK_H023_A2", 1410, tightHem).entryPoint(kKovalindra, 1230, coldStitch);
  skills.card("SK_H023_A3", 1770, costumeCall).entryPoint(kKovalindra, 2280, needleRow);
  skills.unique("SK_H023_A4", 1950, bestCostume)
      .opensDuringCutIn()
      .entryPoint(kKovalindra, 1500, allNeedles, "1#SK_H223_A4")
      .opensDuringCutIn(kLevelZero);
}

}  // namespace qel
