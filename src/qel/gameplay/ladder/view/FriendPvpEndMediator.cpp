#include "qel/gameplay/ladder/view/FriendPvpEndMediator.h"

#include "qel/utils/Audio.h"

namespace qel {

void FriendPvpEndMediator::enterWithData(const FriendPvpEnd& end) {
  get<Audio>().stopAll(AudioType::Music);
  get<Audio>().play(end.won ? "Mus_Battle_Win" : "Mus_Battle_Lose");
  setText("main.title", end.won ? text("FriendPvp_Won") : text("FriendPvp_Lost", Value::map({{"name", end.winner}})));
  onTap("main.btn_again", &FriendPvpEndMediator::onBack);
  every(FriendPvpSystem::kHeartbeat, [this] { get<FriendPvpSystem>().requestHeartBeat(); });  // the room waits
}

}  // namespace qel
