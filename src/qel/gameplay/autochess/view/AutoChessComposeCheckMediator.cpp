/*
 * Builds one button per category on entry, then rebuilds the filter buttons whenever a category or
 * a filter is tapped. `_chosen` is kept apart from the shown category, so the choice survives a
 * look at other categories. It leaves the popup as the answer when the player confirms.
 */
#include "qel/gameplay/autochess/view/AutoChessComposeCheckMediator.h"

#include "engine/widgets/Button.h"

namespace qel {
namespace {

void setChosen(Button& button, bool chosen) { button.setStyle(chosen ? Button::Style::Plain : Button::Style::Quiet); }

}  // namespace

void AutoChessComposeCheckMediator::enterWithData() {
  for (const ChessCategory category : kChessCategories) {
    Node& button = child("main.categories").add(child("choice").clone());
    const std::string number = std::to_string(static_cast<int>(category));
    button.setName("category" + number);
    setText("main.categories.category" + number, text("AutoChessFilterUI_" + number));
    onTap(button, [this, category] { showCategory(category); });
  }
  // Confirming without a choice answers with an empty condition, which lets all cards pass.
  // Cancelling uses the plain close of the base class and hands over no condition.
  onTap("main.buttons.btn_ok", [this] { close({_chosen}); });
  onTap("main.buttons.btn_cancel", [this] { QelPopupViewMediator::close(); });
}

void AutoChessComposeCheckMediator::showCategory(ChessCategory category) {
  _category = category;
  for (const ChessCategory each : kChessCategories)
    setChosen(view().child<Button>("main.categories.category" + std::to_string(static_cast<int>(each))),
              each == category);
  Node& factors = child("main.factors");
  factors.removeChildren();
  for (const ChessCondition& factor : getChessFactors(category)) {
    auto& button = dynamic_cast<Button&>(factors.add(child("choice").clone()));
    button.setName(factor.value);
    button.setText(text(factor.text));
    setChosen(button, factor == _chosen);
    // The factor is captured by value, because the list from getChessFactors() is gone after the
    // loop.
    onTap(button, [this, factor] { choose(factor); });
  }
}

void AutoChessComposeCheckMediator::choose(const ChessCondition& factor) {
  // A second tap on the chosen filter clears it. `_chosen` must be set before the rebuild, which
  // reads it to mark the buttons.
  _chosen = factor == _chosen ? ChessCondition{} : factor;
  showCategory(_category);
}

}  // namespace qel
