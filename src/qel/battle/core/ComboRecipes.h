#pragma once

#include <string>
#include <vector>

#include "qel/battle/core/BattleTypes.h"

/// What a combo earns by its timing, and by the costs of its cards.
namespace qel {

/// The grade of a tap so many milliseconds after the bar has opened. `grace` goes to a tap that came over the network.
ComboGrade gradeOfTap(double sinceBarOpened, double grace = 0);
/// How far the bar has come by then: where it waits for the player, it rests in the middle of gold.
double placeOnBar(double sinceBarOpened, bool waits);

/// What the order of costs earns: {3, 2} fires the fourth. Computer players aim at these, too.
struct ComboRecipe {
  int effect;
  std::vector<int> costs;
};
const std::vector<ComboRecipe>& comboRecipes();
/// 4 -> "3-2"
std::string costsOf(int recipe);
/// 4 -> "ComboEffect_Trigger_0004": what it does, and how the player's data names it.
std::string comboEffectId(int recipe);
/// The effect of the longest recipe that these costs end with, unless it has fired in this combo; 0 for none.
int completedRecipe(const std::vector<int>& costs, const std::vector<int>& fired);

}  // namespace qel
