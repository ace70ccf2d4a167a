#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "qel/battle/core/skill/SkillKit.h"

/// The skills of Levro. Orvel (H024) uses them, too, once he has turned into Levro.
namespace qel {

/// Hits the target six times.
Steps lateLaugh(Cast& cast);

/// Hits the target three times. `byChance` is called by chance, before the first hit.
Steps lowBow(Cast& cast, void (*byChance)(Cast&));

/// The two steps of a skill that hits the target's row, lane 3 first and lane 1 last. sweepRow() calls `struck` for
/// each enemy; `curseDelay` is the number of milliseconds until a curse on that enemy should come.
void openSweep(Cast& cast);
void sweepRow(Cast& cast, const UnitSnapshot& self, const DamageFactor& factor,
              const std::function<void(Unit& enemy, double curseDelay)>& struck);

/// Numbers for violetCurtain().
struct Curtain {
  // The group of the buff that lowers defence, and by how much.
  const char* group;
  double defenceLoss;
  // Chance for each ailment of an enemy to reach another enemy.
  double spreadChance;
  // Factor for the damage.
  double strength = 1;
  // Enemies with one of these tags are hit a fifth harder.
  std::vector<std::string_view> hatedTags;
};
/// Burns, weakens and hits the target's row, and may pass ailments that enemies there have on to other enemies.
Steps violetCurtain(Cast& cast, Curtain curtain);
/// The version for level 0, which only hits the target's row.
Steps plainCurtain(Cast& cast);

}  // namespace qel
