#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "qel/battle/core/skill/SkillKit.h"

/// The skills of Levro, which Orvel uses, too, once he has turned into him.
namespace qel {

/// Six hits on one enemy.
Steps lateLaugh(Cast& cast);

/// Three hits on one enemy. `lucky` is called by chance, before the first hit.
Steps lowBow(Cast& cast, void (*byChance)(Cast&));

/// openSweep() and then sweepRow() strike the target's row lane by lane, the lowest first. `struck` is called for each
/// enemy. `curseDelay` is the time until a curse on that enemy should come, in milliseconds.
void openSweep(Cast& cast);
void sweepRow(Cast& cast, const UnitSnapshot& self, const DamageFactor& factor,
              const std::function<void(Unit& enemy, double curseDelay)>& struck);

struct Curtain {
  // The group of the buff that lowers defence, and by how much.
  const char* group;
  double defenceLoss;
  // Chance that each ailment of an enemy reaches another one.
  double spreadChance;
  double strength = 1;
  // Enemies with one of these tags are hit a fifth harder.
  std::vector<std::string_view> hatedTags;
};
/// Burns and weakens the target's whole row, and passes ailments that enemies there already have on to others.
Steps violetCurtain(Cast& cast, Curtain curtain);
/// Only strikes the target's row, as at level 0.
Steps plainCurtain(Cast& cast);

}  // namespace qel
