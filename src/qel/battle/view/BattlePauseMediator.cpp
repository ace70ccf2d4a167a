/*
 * Fills the popup of a paused battle and turns its two buttons into answers. Stars and recipes
 * become rows cloned from templates in the view, and a section without content is hidden.
 */
#include "qel/battle/view/BattlePauseMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"

namespace qel {

void BattlePauseMediator::enterWithData(const BattlePause& data) {
  // `row` names the template, which stays as it is; each line gets a clone, so three lines add
  // three rows and an empty list none. Rows from an earlier call aren't removed here.
  const auto fill = [this](Node& column, const char* row, const std::vector<std::string>& lines) {
    for (const std::string& line : lines) column.add(child(row).clone()).child<Label>("text").setText(line);
  };
  fill(child("main.stars").setVisible(!data.stars.empty()), "star", data.stars);
  // The recipes scroll, because a newcomer may find all of them in one fight.
  ScrollView& recipes = view().child<ScrollView>("main.recipes");
  recipes.setVisible(!data.recipes.empty());
  fill(recipes.content(), "recipe", data.recipes);
  child("main.help").setVisible(!data.help.empty());
  setText("main.help", text(data.help));
  child("main.price").setVisible(!data.leavingCosts.empty());
  setText("main.price", data.leavingCosts);
  onTap("main.btn_continue", [this] { close(BattlePauseAnswer::Continue); });
  onTap("main.btn_leave", [this] { close(BattlePauseAnswer::Leave); });
}

}  // namespace qel
