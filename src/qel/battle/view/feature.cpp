/*
 * Registers the battle scene and the views for the fight, the pause popup and the result popup,
 * the views each with their layout and example parameters. The pause example takes its recipes
 * from allRecipes(), which turns the combo recipes into words.
 */
#include "config/Strings.h"
#include "qel/base/ViewRegistry.h"
#include "qel/battle/core/ComboRecipes.h"
#include "qel/battle/view/BattleMainMediator.h"
#include "qel/battle/view/BattlePauseMediator.h"
#include "qel/battle/view/BattleResultMediator.h"
#include "qel/battle/view/BattleSceneMediator.h"

namespace qel {
namespace {

/// All recipes in words, as an example for the pause popup.
std::vector<std::string> allRecipes(Client& client) {
  const Strings& strings = client.world().strings();
  std::vector<std::string> recipes;
  // `effect` gives both the costs and the key of the name, so effect 3 is named by
  // "Battle_Recipe_3"; that name is then filled into the "Battle_Recipe" sentence.
  for (const ComboRecipe& one : comboRecipes())
    recipes.push_back(strings.get("Battle_Recipe",
                                  Value::map({{"costs", costsOf(one.effect)},
                                              {"name", strings.get("Battle_Recipe_" + std::to_string(one.effect))}})));
  return recipes;
}

}  // namespace

namespace features {

void battle(Client& client) {
  ViewRegistry& views = client.views();
  views.addScene<BattleSceneMediator>("battleScene");
  views.add<BattleMainMediator>(kBattleView, "asset/ui/BattleMainView.csb", {.point = "M01P04"});
  // allRecipes() runs during registration, so the strings must be available by then.
  views.add<BattlePauseMediator>(kBattlePauseView, "asset/ui/BattlePauseView.csb",
                                 {.stars = {"Win", "Fewer than 3 fold", "Fewer than 2 fold"},
                                  .recipes = allRecipes(client),
                                  .leavingCosts = "Leaving costs 2 Pep."});
  // Holds reached goals and a missed one, so that the example covers both.
  views.add<BattleResultMediator>(
      kBattleResultView, "asset/ui/BattleResultView.csb",
      {.won = true,
       .reason = "WIPE_OUT",
       .stars = {{"Win", true}, {"Fewer than 2 fold", true}, {"Win in 60 seconds", false}}});
}

}  // namespace features
}  // namespace qel
