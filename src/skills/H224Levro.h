#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "qel/battle/core/skill/SkillKit.h"

/// What Levro does, and Orvel too once he has turned into him.
namespace qel {

/// The third laugh burns: six blows on one enemy.
Steps lateLaugh(Cast& cast);

/// Three blows in passing. What luck brings besides comes before the first of them.
Steps lowBow(Cast& cast, void (*lucky)(Cast&));

/// Runs through the target's row and strikes it lane by lane, the lowest first. `struck` is told for each enemy when
/// its curse would come; what it does about that is its own.
void openSweep(Cast& cast);
void sweepRow(Cast& cast, const UnitSnapshot& self, const DamageFactor& factor,
              const std::function<void(Unit& enemy, double curseDelay)>& struck);

struct Curtain {
  // Of the lowered defence.
  const char* group;
  double cut;
  // Chance that each ailment of an enemy reaches another one.
  double spread;
  double strength = 1;
  // They are hit a fifth harder.
  std::vector<std::string_view> grudges;
};
/// Burns the target's whole row, weakens it, and passes on what its enemies suffer from already.
Steps violetCurtain(Cast& cast, Curtain curtain);
/// Without any of that.
Steps plainCurtain(Cast& cast);

}  // namespace qel
