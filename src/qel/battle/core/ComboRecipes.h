#pragma once

#include <string>
#include <vector>

#include "qel/battle/core/BattleTypes.h"

/// What a combo earns by its timing, and by the costs of its cards.
namespace qel {

/// The grade of a tap that comes `sinceBarOpened` milliseconds after the bar has opened. A tap may be late by `grace`
/// milliseconds, which a network may have cost.
ComboGrade gradeOfTap(double sinceBarOpened, double grace = 0);
/// Milliseconds that the bar shows after `sinceBarOpened`. A bar that waits for the player stops in the middle of the
/// perfect range.
double placeOnBar(double sinceBarOpened, bool waits);

/// A combo whose cards cost `costs` points in this order fires the effect number `effect`. Computer players aim at
/// recipes, too.
struct ComboRecipe {
  int effect;
  std::vector<int> costs;
};
const std::vector<ComboRecipe>& comboRecipes();
/// The costs of a recipe as text: 4 gives "3-2".
std::string costsOf(int recipe);
/// The skill definition that a recipe runs, and its name in the player's data: 4 gives "ComboEffect_Trigger_0004".
std::string comboEffectId(int recipe);
/// The effect of the longest recipe that `costs` end with; 0 when there is none, or when it is one of the `fired` ones.
int completedRecipe(const std::vector<int>& costs, const std::vector<int>& completedBefore);

}  // namespace qel
