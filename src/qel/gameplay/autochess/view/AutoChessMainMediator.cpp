/*
 * Switches between the page with the next boss and the page with the player's cards, and keeps the
 * progress text in the title current. A tap on a tab goes through showTab, which sets both button
 * styles and the page together, while showProgress runs on entry and again on each
 * EVT_PLAYER_SYNCHRONIZED.
 */
#include "qel/gameplay/autochess/view/AutoChessMainMediator.h"

#include "engine/widgets/Button.h"
#include "qel/base/Events.h"

namespace qel {

void AutoChessMainMediator::enterWithData(const ShowAutoChess& data) {
  onTap("edges.btn_back", [this] { onBack(); });
  onTap("edges.pages.page_1", [this] { showTab(AutoChessTab::kChallenge); });
  onTap("edges.pages.page_2", [this] { showTab(AutoChessTab::kCompose); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &AutoChessMainMediator::showProgress);
  showProgress();
  // Only 2 opens the cards; another number leads to the boss page.
  showTab(data.tabType == 2 ? AutoChessTab::kCompose : AutoChessTab::kChallenge);
}

void AutoChessMainMediator::showTab(AutoChessTab tab) {
  const bool cards = tab == AutoChessTab::kCompose;
  view().child<Button>("edges.pages.page_1").setStyle(cards ? Button::Style::Quiet : Button::Style::Plain);
  view().child<Button>("edges.pages.page_2").setStyle(cards ? Button::Style::Plain : Button::Style::Quiet);
  child("edges.title.progress").setVisible(!cards);
  showPage("page", cards ? kAutoChessComposeView : kAutoChessChallengeView);
}

void AutoChessMainMediator::showProgress() {
  const AutoChessFight& game = get<AutoChessSystem>().getAutoChessFight();
  setText("edges.title.progress", std::to_string(game.getStageId()) + "/" + std::to_string(game.getStageCount()));
}

}  // namespace qel
