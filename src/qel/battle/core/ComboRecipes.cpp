/*
 * Grades taps on the combo bar and matches card costs against a fixed table of recipes. Nothing
 * here keeps battle state: the caller passes in the costs and the recipes completed so far.
 */
#include "qel/battle/core/ComboRecipes.h"

#include <algorithm>
#include <cstdio>

#include "qel/battle/core/BattleRules.h"

namespace qel {

ComboGrade gradeOfTap(double sinceBarOpened, double grace) {
  // The grace extends only the late end of a range; an early tap gains nothing.
  const auto within = [&](double from, double to) { return sinceBarOpened >= from && sinceBarOpened <= to + grace; };
  if (within(rules::kPerfectFrom, rules::kPerfectTo)) return ComboGrade::Perfect;
  return within(rules::kGoodFrom, rules::kGoodTo) ? ComboGrade::Good : ComboGrade::Bad;
}

double placeOnBar(double sinceBarOpened, bool waits) {
  constexpr double kMiddle = (rules::kPerfectFrom + rules::kPerfectTo) / 2;
  return waits ? std::min(sinceBarOpened, kMiddle) : sinceBarOpened;
}

const std::vector<ComboRecipe>& comboRecipes() {
  static const std::vector<ComboRecipe> kRecipes{{1, {1, 1, 1}}, {2, {3, 1}},     {3, {2, 3}},     {4, {3, 2}},
                                                 {5, {2, 3, 2}}, {6, {3, 3, 2}},  {7, {1, 2}},     {8, {1, 2, 3}},
                                                 {9, {1, 3}},    {10, {3, 2, 1}}, {11, {1, 1, 3}}, {12, {2, 2}},
                                                 {13, {2, 1}},   {14, {1, 1, 2}}, {15, {1, 2, 2}}, {16, {3, 3, 3}}};
  return kRecipes;
}

// Compares from the last card backwards. Costs 3, 2, 1 end with recipes 10 and 13, and the longer
// one, 10, wins. If 10 was completed before, the result is 0, not 13.
int completedRecipe(const std::vector<int>& costs, const std::vector<int>& completedBefore) {
  const ComboRecipe* best = nullptr;
  for (const ComboRecipe& recipe : comboRecipes()) {
    // The length test must come first, since std::equal reads as many costs as the recipe has.
    if (recipe.costs.size() > costs.size() || (best && best->costs.size() >= recipe.costs.size())) continue;
    if (std::equal(recipe.costs.rbegin(), recipe.costs.rend(), costs.rbegin())) best = &recipe;
  }
  return best && std::ranges::find(completedBefore, best->effect) == completedBefore.end() ? best->effect : 0;
}

std::string costsOf(int recipe) {
  std::string words;
  for (const ComboRecipe& known : comboRecipes())
    if (known.effect == recipe)
      for (const int cost : known.costs) words += (words.empty() ? "" : "-") + std::to_string(cost);
  return words;
}

std::string comboEffectId(int recipe) {
  char name[32];
  std::snprintf(name, sizeof name, "ComboEffect_Trigger_%04d", recipe);
  return name;
}

}  // namespace qel
