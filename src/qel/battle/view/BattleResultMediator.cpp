/*
 * Shows how a battle ended, to someone who fought it or only watched, and closes with the answer
 * of the tapped button. The stars, the hint and the button for another fight appear only if the
 * card provides for them.
 */
#include "qel/battle/view/BattleResultMediator.h"

#include "engine/widgets/Label.h"
#include "qel/battle/view/LastBattle.h"
#include "qel/battle/view/api.h"
#include "qel/utils/Audio.h"

namespace qel {

void BattleResultMediator::enterWithData(const BattleResultCard& data) {
  // A winner's name marks a battle of others. It overrides `won` below: the title names the
  // winner, and applause and winning music come even if `won` is false.
  const bool onlyWatched = !data.winner.empty();
  setText("main.card.ribbon.title", onlyWatched ? text("Battle_WonBy", Value::map({{"name", data.winner}}))
                                                : text(data.won ? "Battle_Won" : "Battle_Lost"));
  // The last argument is true only for the player's own defeat, not for a watched battle.
  setText("main.card.reason", textOfEnd(world().strings(), data.reason, !data.won && !onlyWatched));
  Node& stars = child("main.card.stars");
  stars.setVisible(!data.stars.empty());
  for (const BattleResultCard::Star& star : data.stars) {
    Node& row = stars.add(child("main.card.star").clone());
    row.child<Label>("text").setText(star.desc);
    // A missed star stays in the list, but grey and at 90 of 255 opacity.
    row.child("icon").setGray(!star.met).setOpacity(star.met ? 255 : 90);
  }
  setText("main.card.hint", data.hint);
  child("main.card.hint").setVisible(!data.hint.empty());
  for (const char* applause : {"main.rays", "main.confetti", "main.burst"})
    child(applause).setVisible(data.won || onlyWatched);
  if (data.won && !onlyWatched) showWinners(client(), child("main.card.winners"));
  child("main.btn_again").setVisible(data.canRepeat);
  // Otherwise the button keeps the label it has in the view.
  if (!data.leadsHome) setText("main.btn_leave", text("Common_Back"));
  onTap("main.btn_again", [this] { close(BattleResultAnswer::Again); });
  onTap("main.btn_watch", [this] { close(BattleResultAnswer::Watch); });
  onTap("main.btn_leave", [this] { close(BattleResultAnswer::Leave); });
  get<Audio>().play(data.won || onlyWatched ? "Mus_Battle_Win" : "Mus_Battle_Lose");
}

}  // namespace qel
