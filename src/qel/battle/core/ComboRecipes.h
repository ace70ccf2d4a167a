#pragma once

#include <string>
#include <vector>

#include "qel/battle/core/BattleTypes.h"

/// What a combo earns by the timing of its taps, and by the costs of its cards.
namespace qel {

/// The grade of a tap that comes `sinceBarOpened` milliseconds after the bar has opened. A tap may be late by `grace`
/// milliseconds, which a network may have cost.
ComboGrade gradeOfTap(double sinceBarOpened, double grace = 0);
/// The position on the combo bar, in milliseconds from its left end, at `sinceBarOpened` milliseconds after it has
/// opened. A bar that waits for the player stops in the middle of the perfect range.
double placeOnBar(double sinceBarOpened, bool waits);

/// A combo whose cards cost `costs` energy points in this order starts the combo effect number `effect`. Computer
/// players use recipes, too.
struct ComboRecipe {
  int effect;
  std::vector<int> costs;
};
const std::vector<ComboRecipe>& comboRecipes();
/// The costs of the recipe with that number, as text: 4 gives "3-2".
std::string costsOf(int recipe);
/// The skill definition that a recipe runs, and its name in the player's data: 4 gives "ComboEffect_Trigger_0004".
std::string comboEffectId(int recipe);
/// The number of the longest recipe that `costs` end with; 0 when there is none, or when `completedBefore` has it
/// already.
int completedRecipe(const std::vector<int>& costs, const std::vector<int>& completedBefore);

}  // namespace qel
