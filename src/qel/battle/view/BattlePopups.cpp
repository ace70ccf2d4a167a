/*
 * Connects the buttons of the pause and result popups to the answers they close with, and fills
 * the result with title, reason and music according to who won.
 */
#include "qel/battle/view/BattlePopups.h"

#include "qel/utils/Audio.h"

namespace qel {

void BattlePauseMediator::enterWithData() {
  onTap("main.btn_continue", [this] { close(BattlePauseAnswer::Continue); });
  onTap("main.btn_leave", [this] { close(BattlePauseAnswer::Leave); });
}

void BattleResultMediator::enterWithData(const BattleResultCard& data) {
  setText("main.title", text(data.won ? "Battle_Won" : "Battle_Lost"));
  const std::string why = "Battle_End_" + data.reason;
  // A lookup that gives back its own key counts as a missing text, and the reason is left blank:
  // otherwise players would read "Battle_End_" and the raw reason.
  const std::string written = text(why);
  setText("main.reason", written == why ? "" : written);
  child("main.burst").setVisible(data.won);
  child("main.btn_again").setVisible(data.canRepeat);
  onTap("main.btn_again", [this] { close(BattleResultAnswer::Again); });
  onTap("main.btn_watch", [this] { close(BattleResultAnswer::Watch); });
  onTap("main.btn_leave", [this] { close(BattleResultAnswer::Leave); });
  get<Audio>().play(data.won ? "Mus_Battle_Win" : "Mus_Battle_Lose");
}

}  // namespace qel
