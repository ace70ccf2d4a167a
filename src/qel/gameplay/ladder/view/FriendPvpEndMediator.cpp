/*
 * Fills the end screen of a duel from its result, with music, title, effects and both figures,
 * then connects the buttons and a repeated heartbeat.
 */
#include "qel/gameplay/ladder/view/FriendPvpEndMediator.h"

#include "engine/Figure.h"
#include "qel/gameplay/ladder/view/LadderViews.h"
#include "qel/utils/Audio.h"

namespace qel {

void FriendPvpEndMediator::enterWithData(const FriendPvpEnd& end) {
  get<Audio>().stopAll(AudioType::Music);
  get<Audio>().play(end.won ? "Mus_Battle_Win" : "Mus_Battle_Lose");
  // Only the text of a defeat takes the winner's name.
  setText("main.ribbon.title",
          end.won ? text("FriendPvp_Won") : text("FriendPvp_Lost", Value::map({{"name", end.winner}})));
  child("rays").setVisible(end.won);
  child("confetti").setVisible(end.won);
  standOn(world(), child("main.winner"), end.winnerHead, 1.35f).play("win");
  standOn(world(), child("main.loser"), end.loserHead, 1.05f, true).play("down");
  // Shown only after duels that didn't come from the chat, which are the ones without rewards.
  child("main.fun").setVisible(!end.isFromChat);
  onTap("main.buttons.btn_again", &FriendPvpEndMediator::onBack);
  onTap("main.buttons.btn_stop", [this] { get<FriendPvpSystem>().stop(); });
  // Keeps the player's place in the room.
  askEvery(FriendPvpSystem::kHeartbeat, [this] { get<FriendPvpSystem>().requestHeartBeat(); });
}

}  // namespace qel
