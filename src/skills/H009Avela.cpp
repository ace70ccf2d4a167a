#include "qel/battle/core/skill/SkillKit.h"

// Avela, the singer, shares her spotlight, mostly with friends, and turns what the side holds into applause: critical
// hits, energy and flair.

namespace qel {
namespace {

Steps firstNote(Cast& cast) {
  cast.approach({-1, 0}, "skill1");
  co_await cast.at(167);
  Damage damage = cast.strike(cast.target);
  if (!cast.levelZero() && cast.countBreaks() > 1) {
    damage *= 1.45;
    if (cast.affects(cast.actor, cast.chance(0.25))) cast.giveEnergy(1000, 500);
  }
  cast.hits(cast.target, damage, evenly({0, 800}));
}

Steps fanFlutter(Cast& cast) {
  cast.approach({-0.65, 0}, "skill2");
  co_await cast.at(133);
  const UnitSnapshot self = cast.snapshot(cast.actor), enemy = cast.snapshot(cast.target);
  if (!cast.levelZero()) cast.giveRage(cast.actor, cast.flair(100));
  cast.hits(cast.target, cast.strike(self, enemy), evenly({0, 667}));
  if (!cast.levelZero() && cast.manages(cast.chance(0.2) * (1 + self.effectrate))) cast.giveEnergy(1000);
}

Steps sharedApplause(Cast& cast) {
  cast.approach({-0.8, 0}, "skill3");
  co_await cast.at(133);
  const UnitSnapshot self = cast.snapshot(cast.actor);
  const Damage damage = cast.strike(self, cast.snapshot(cast.target));
  cast.hits(cast.target, damage, {{433, 0.41}, {633, 0.11}, {1367, 0.48}});
  if (cast.levelZero()) co_return;
  for (Unit* guest : cast.pick(1, cast.friends())) {
    cast.giveRage(*guest, 100);
    if (cast.manages((damage.crit ? 2 * cast.chance(0.2) : cast.chance(0.2)) * (1 + self.effectrate)))
      spotlight(cast, *guest);
  }
}

/// Every lady on her side gets a spotlight. Gentlemen have to belong to her school; a beginner knows only the limited
/// ones, and those only once she is a star herself.
void shareSpotlight(Cast& cast) {
  for (Unit* lady : cast.friends(isFemale)) spotlight(cast, *lady);
  if (cast.levelZero() && cast.snapshot(cast.actor).rarity < 13) return;
  for (Unit* gentleman : cast.friends(isMale && (cast.levelZero() ? marked({"LIMIT"}) : ofSect("SECT2"))))
    spotlight(cast, *gentleman);
}

Steps sharedSpotlight(Cast& cast) {
  for (Unit* enemy : cast.enemies(columnOf(cast.target))) {
    cast.mark(*enemy, "target");
    cast.runAndPlay(cast.placeOf(cast.target, {-1.1, 0}), "skill4");
  }

  co_await cast.at(1300);
  shareSpotlight(cast);
  if (!cast.levelZero())
    cast.buff(cast.actor, {.display = {"CritRateUp"}, .until = acts(cast.actor), .tags = {"BUFF", "CRITRATEUP"}},
              {raise(attr::critrate, sideSpotlights(cast) * 0.02 * (1 + cast.snapshot(cast.actor).effectstrg))});
  const UnitSnapshot self = cast.snapshot(cast.actor);
  bool applause = false;
  for (Unit* enemy : cast.enemies(columnOf(cast.target))) {
    Damage damage = cast.strike(self, cast.snapshot(*enemy));
    applause |= damage.crit;
    if (cast.awakened() || cast.debut()) damage *= 1 + 0.02 * sideSpotlights(cast);
    cast.hits(*enemy, damage, evenly({0, 33, 66, 100}));
  }
  if (cast.levelZero()) co_return;
  cast.giveEnergy((applause ? 2000 : 1000) * (1 + self.effectstrg * 0.5), 500);
  cast.showEnergyGain();
  if (!cast.awakened()) co_return;
  for (Unit* star : cast.friends(carrying("HAOU"))) cast.giveRage(*star, 100);
}

}  // namespace

void defineH009Avela(SkillIndex& skills) {
  skills.card("SK_H009_A1", 1500, firstNote);
  skills.card("SK_H009_A2", 1666, fanFlutter);
  skills.card("SK_H009_A3", 2333, sharedApplause);
  skills.unique("SK_H009_A4", 2333, sharedSpotlight);
}

}  // namespace qel
