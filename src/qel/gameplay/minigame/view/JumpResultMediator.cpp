/*
 * Adds two buttons to the shared result card, with which the server plays up to a roof. A tap only
 * sends an event; `JumpMediator` asks the player, sends the request and, when the new result is
 * there, sends back the event that closes this card.
 */
#include "qel/gameplay/minigame/view/JumpResultMediator.h"

#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/minigame/controller/JumpSystem.h"
#include "qel/gameplay/minigame/model/ClubJumpGame.h"

namespace qel {

void JumpResultMediator::enterWithData(const MiniGameCard& data) {
  const ClubJumpGame& game = *get<JumpSystem>().getClubGameJumpData();
  setText("main.sweeps.sweepbtn", text("Jump_UI10", Value::map({{"num", game.getSweepFloor()}})));
  bindWidget<CostWidget>(
      "main.sweeps.sweepbestbtn.cost",
      {.id = std::string(CurrencyIdKind::kDiamond), .amount = game.getSweepMaxDiamond(), .hasOwnConfirmation = true});
  onTap("main.sweeps.sweepbtn", [this] { dispatch(EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPSTAGE_CONFIRM); });
  onTap("main.sweeps.sweepbestbtn", [this] { dispatch(EVT_CLUB_MINIGAME_ASKMAINVIEWSWEEPHIGHEST_CONFIRM); });
  // `replaced` tells the host that another card follows, so it neither goes idle nor begins a
  // play.
  mapEvent<None>(EVT_CLUB_MINIGAME_CLOSERESULT_CONFIRM, [this](const None&) { close({.replaced = true}); });
  MiniGameResultMediator::enterWithData(data);
}

void JumpResultMediator::refreshPlays() {
  MiniGameResultMediator::refreshPlays();
  const ClubJumpGame& game = *get<JumpSystem>().getClubGameJumpData();
  child("main.sweeps").setVisible(game.canSweep());
  // Takes effect only while "main.sweeps" is visible, since the button lies inside it.
  child("main.sweeps.sweepbestbtn").setVisible(game.canSweepBest());
}

void JumpResultMediator::onClickAgain() {
  if (get<JumpSystem>().getClubGameJumpData()->getTimes() > 0) dispatch(EVT_JUMP_PLAYAGAIN);
  MiniGameResultMediator::onClickAgain();
}

void JumpResultMediator::onRemove() { dispatch(EVT_JUMP_RESULTCLOSE); }

}  // namespace qel
