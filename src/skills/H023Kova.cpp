#include "qel/battle/core/skill/SkillKit.h"

// Kova, the wardrobe keeper, dresses her side in the best of what stands on the field. As Kovalindra, all needles, she
// leaves enemies stiff and strikes whoever is stiff already.

namespace qel {
namespace {

constexpr const char* kKovalindra = "KOVALINDRA";
const Selector isStiff = carrying("NUMB");

// --- Kova

Steps pinPrick(Cast& cast) {
  cast.approach({-1, 0}, "skill1");
  co_await cast.at(750);
  cast.hits(cast.target, cast.strike(cast.target), evenly({0, 480, 810, 1080}));
}

void strengthen(Cast& cast, Unit& unit, const char* group, int limit, double value) {
  cast.buff(unit,
            {.display = {"EffectStrgUp"},
             .until = cast.ownCombos(2),
             .group = group,
             .limit = limit,
             .tags = {"BUFF", "EFFECTSTRGUP", "EFFECTSTRGUPC"}},
            {raise(attr::effectstrg, value)});
}

Steps tightHem(Cast& cast) {
  cast.approach({-0.5, 0}, "skill2");
  co_await cast.at(330);
  const UnitSnapshot self = cast.snapshot(cast.actor), enemy = cast.snapshot(cast.target);
  if (!cast.levelZero()) cast.giveRage(cast.actor, cast.flair(100));
  cast.hits(cast.target, cast.strike(self, enemy), {{0, 0.3}, {510, 0.7}});
  if (!cast.levelZero() && cast.affects(cast.target, cast.chance(0.2)))
    strengthen(cast, cast.actor, "EFFECTSTRGUPC", 3, 0.2);
}

Steps costumeCall(Cast& cast) {
  cast.approach({-0.9, 0}, "skill3");
  co_await cast.at(180);
  if (!cast.levelZero()) grab(cast, cast.actor);
  const UnitSnapshot self = cast.snapshot(cast.actor), enemy = cast.snapshot(cast.target);
  if (!cast.levelZero()) {
    strengthen(cast, cast.actor, "EFFECTSTRGUPC", 3, 0.2);
    for (Unit* customer : cast.friends(isFemale || ofSect("SECT8")))
      strengthen(cast, *customer, "EFFECTSTRGUPC3", 3, 0.1);
    if (cast.affects(cast.target, cast.chance(0.2)))
      for (Unit* patient : first(1, byHealth(cast.friends())))
        cast.buff(*patient, {.lasts = 20000, .group = "HEAL", .limit = 3, .tags = {"BUFF", "HEAL"}},
                  {healsEvery(4000, "HEAL", self.atk * 0.25 * (1 + self.effectstrg))});
  }
  cast.hits(cast.target, cast.strike(self, enemy), {{0, 0.1}, {150, 0.2}, {390, 0.1}, {690, 0.3}, {930, 0.3}});
}

/// The best of everything that anybody wears.
struct BestCostume {
  double critrate = 0, shield = 0, def = 0, hp = 0;
  explicit BestCostume(const std::vector<Unit*>& units) {
    for (const Unit* unit : units) {
      const UnitSnapshot worn(*unit);
      critrate = std::max(critrate, worn.critrate);
      shield = std::max(shield, worn.shield);
      def = std::max(def, worn.def);
      hp = std::max(hp, worn.hp);
    }
  }
};

void dress(Cast& cast, Unit& unit, const BestCostume& best, double fit) {
  if (best.critrate > 0)
    cast.buff(unit,
              {.display = {"CritRateUp"},
               .until = cast.ownCombos(2),
               .group = "ATKUP1",
               .limit = 3,
               .tags = {"BUFF", "ATKUP"}},
              {raise(attr::critrate, fit * best.critrate)});
  if (best.shield > 0)
    cast.buff(unit,
              {.display = {"Shield"},
               .until = cast.rivalCombos(2),
               .group = "SHIELD1",
               .limit = 3,
               .tags = {"BUFF", "SHIELD"}},
              {shieldEffect(cast, fit * best.shield)});
  if (best.def > 0)
    cast.buff(
        unit,
        {.display = {"DefUp"}, .until = cast.rivalCombos(2), .group = "DEFUP1", .limit = 3, .tags = {"BUFF", "DEFUP"}},
        {raise(attr::def, fit * best.def)});
}

void unpin(Cast& cast, Unit& unit) {
  for (const char* pinned : {"DAZE", "SILENCE", "NUMB", "FREEZE"}) cast.dispel(unit, pinned);
}

void dressSide(Cast& cast, const UnitSnapshot& self) {
  const double strength = 1 + self.effectstrg;
  for (Unit* friendly : cast.friends()) strengthen(cast, *friendly, "EFFECTSTRGUPC4", 1, 0.3 * strength);
  // Called in during the battle, she has seen only her own side yet.
  const BestCostume best(cast.debut() ? cast.friends() : cast.everybody());
  for (Unit* friendly : cast.friends(columnOf(cast.actor))) {
    dress(cast, *friendly, best, (cast.awakened() ? 0.3 : 0.25) * strength);
    if (cast.awakened())
      cast.heal(*friendly, best.hp * 0.3 * strength);
    else
      unpin(cast, *friendly);
  }
  if (!cast.awakened()) return;
  for (Unit* friendly : cast.friends(columnOf(cast.actor) || isFemale || ofSect("SECT8"))) unpin(cast, *friendly);
}

Steps bestCostume(Cast& cast) {
  cast.approach({-0.6, 0}, "skill4");
  co_await cast.at(180);
  grab(cast, cast.actor);
  const UnitSnapshot self = cast.snapshot(cast.actor), enemy = cast.snapshot(cast.target);
  if (!cast.levelZero()) dressSide(cast, self);
  cast.hits(cast.target, cast.strike(self, enemy), {{0, 0.3}, {960, 0.7}});
}

// --- Kovalindra

Steps longNeedle(Cast& cast) {
  cast.approach({-0.8, 0}, "skill1");
  co_await cast.at(600);
  cast.hits(cast.target, cast.strike(cast.target), {{0, 0.2}, {690, 0.25}, {750, 0.25}, {810, 0.3}});
}

Steps coldStitch(Cast& cast) {
  cast.approach({-0.4, 0}, "skill2");
  co_await cast.at(420);
  const Damage damage = cast.strike(cast.target);
  cast.giveRage(cast.actor, cast.flair(100));
  cast.hits(cast.target, damage, {{0, 0.33}, {210, 0.33}, {360, 0.34}});
  if (cast.levelZero()) co_return;
  co_await cast.at(1288);
  if (cast.affects(cast.target, cast.chance(0.2))) numb(cast, cast.target);
}

Steps needleRow(Cast& cast) {
  const Hits kStitches{{0, 0.2}, {510, 0.2}, {990, 0.3}, {1230, 0.3}};
  cast.approach({-1.1, 0}, "skill3");
  co_await cast.at(630);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  const double chance = cast.chanceOn(cast.target, 0.2);
  cast.hits(cast.target, cast.strike(self, cast.snapshot(cast.target)), kStitches);
  if (cast.levelZero()) co_return;
  numb(cast, cast.target);
  for (Unit* enemy : cast.enemies(isStiff && !only(cast.target))) {
    if (!cast.test(chance)) continue;
    cast.mark(*enemy, "target2");
    cast.hits(*enemy, cast.strike(self, cast.snapshot(*enemy)), kStitches);
    cast.restartBuffs(*enemy, "NUMB");
  }
}

Until nextUnique(const Cast&) {
  return {1, BuffTiming::Acted, [](const BuffTiming& timing) { return timing.kind == SkillKind::Unique; }};
}

Steps allNeedles(Cast& cast) {
  const Hits kStitches{{0, 0.16}, {180, 0.16}, {390, 0.16}, {600, 0.16}, {720, 0.16}, {900, 0.2}};
  cast.mark(cast.enemies(isStiff), "target");
  cast.mark(cast.target, "target2");
  cast.runAndPlay(cast.placeOf(cast.target, {-0.8, 0}), "skill4");
  if (cast.levelZero()) {
    co_await cast.at(570);
    cast.hits(cast.target, cast.strike(cast.target), {{0, 0.1}, {120, 0.1}, {330, 0.2}, {450, 0.2}, {570, 0.4}});
    co_return;
  }

  co_await cast.at(600);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  const Damage damage = cast.strike(self, cast.snapshot(cast.target));
  numb(cast, cast.target);
  const double strength = 1 + self.effectstrg;
  if (marked({"H055", "H046", "H002", "H223"})(cast.target))  // old customers
    cast.buff(cast.actor, {.until = nextUnique(cast)}, {raise(attr::uniqueHurt, 0.1 * strength)});
  if (isStiff(cast.target))
    cast.buff(cast.actor, {.until = nextUnique(cast)}, {raise(attr::uniqueHurt, 0.2 * strength)});
  const auto stiff = static_cast<double>(cast.enemies(isStiff).size());
  cast.takeEnergy(cast.target, std::max(stiff, 3.0) * 1000 * (1 + self.effectstrg * 0.5));
  cast.hits(cast.target, damage, kStitches);
  for (Unit* enemy : cast.enemies(isStiff && !only(cast.target))) {
    cast.restartBuffs(*enemy, "NUMB");
    cast.hits(*enemy, damage, kStitches);
  }
}

}  // namespace

void defineH023Kova(SkillIndex& skills) {
  skills.card("SK_H023_A1", 2266, pinPrick).inState(kKovalindra, 1627, longNeedle);
  skills.card("SK_H023_A2", 1410, tightHem).inState(kKovalindra, 1230, coldStitch);
  skills.card("SK_H023_A3", 1770, costumeCall).inState(kKovalindra, 2280, needleRow);
  skills.unique("SK_H023_A4", 1950, bestCostume)
      .opensDuringCutIn()
      .inState(kKovalindra, 1500, allNeedles, "1#SK_H223_A4")
      .opensDuringCutIn(kLevelZero);
}

}  // namespace qel
