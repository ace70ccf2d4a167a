#include "qel/battle/core/skill/SkillKit.h"

// Fletta, the courier. Her unique skill raises the effect strength of her side, and more so the later it comes in a
// combo.

namespace qel {
namespace {

/// Hits the target.
Steps expressRound(Cast& cast) {
  cast.approach({-0.55, 0}, "skill1");
  co_await cast.at(167);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), evenly({0, 133, 400, 666}));
}

/// Hits the target and gives rage.
Steps signHere(Cast& cast) {
  cast.approach({-0.55, 0}, "skill2");
  co_await cast.at(200);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target),
                          {{0, 0.15}, {200, 0.15}, {400, 0.15}, {633, 0.15}, {767, 0.15}, {1233, 0.25}});
  cast.applyRP(cast.actor, cast.arg("rage", 100));
}

/// Hits the target, lowers its effect strength, and makes the first card of a random teammate ready again. Who hasn't
/// played a card would lose the one in hand by that. When nobody else has played, Fletta gets her own.
Steps returnedMail(Cast& cast) {
  cast.approach({-1.5, 0}, "skill3");
  co_await cast.at(633);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target), {{0, 0.2}, {200, 0.2}, {567, 0.35}, {733, 0.25}});
  if (cast.levelZero()) co_return;
  cast.applyBuff(cast.target, {.display = {"EffectStrgDown"}, .duration = 32000, .tags = {"DEBUFF", "EFFECTSTRGDOWN"}},
                 {numericEffect(-attr::effectstrg, 0.2)});
  const Selector hasPlayed = [](const Unit& unit) {
    return std::ranges::any_of(unit.cards, [](const auto& card) { return card && card->status == CardStatus::Used; });
  };
  std::vector<Unit*> served = cast.friendUnits(hasPlayed && !oneself(cast.actor));
  if (served.empty()) served = cast.friendUnits(hasPlayed);
  for (Unit* friendly : cast.randomN(1, served)) cast.renewSkillCard(*friendly, 1);
}

/// Hits the target twelve times and raises the effect strength of Fletta's side.
Steps twelveParcels(Cast& cast) {
  cast.approach({-0.6, 0}, "skill4");
  co_await cast.at(967);
  cast.applyHPMultiDamage(cast.target, cast.evalDamage(cast.target),
                          {{0, 0.05},
                           {100, 0.05},
                           {200, 0.05},
                           {333, 0.05},
                           {467, 0.05},
                           {633, 0.05},
                           {733, 0.05},
                           {933, 0.05},
                           {1067, 0.05},
                           {1267, 0.05},
                           {1600, 0.05},
                           {1833, 0.45}});
  if (cast.levelZero()) co_return;
  const double strength = 0.04 * cast.actcnt + (cast.awakened() ? 0.15 : 0);
  for (Unit* friendly : cast.friendUnits())
    cast.applyBuff(
        *friendly,
        {.display = {"EffectStrgUp"}, .times = endCombo(2, ofActorSide(cast.actor)), .tags = {"BUFF", "EFFECTSTRGUP"}},
        {numericEffect(+attr::effectstrg, strength)});
}

}  // namespace

void defineH035Fletta(SkillIndex& skills) {
  skills.card("SK_H035_A1", 1333, expressRound);
  skills.card("SK_H035_A2", 1900, signHere);
  skills.card("SK_H035_A3", 1834, returnedMail);
  skills.unique("SK_H035_A4", 3800, twelveParcels);
}

}  // namespace qel
