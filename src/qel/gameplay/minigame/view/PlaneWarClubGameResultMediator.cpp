/*
 * Adds a sweep to the shared result card: the server plays, and its answer is shown on the same
 * card as a new result. `refreshPlays` decides whether the button is there, `onClickSweep` checks
 * plays and prize limit, and `sweep` sends the request.
 */
#include "qel/gameplay/minigame/view/PlaneWarClubGameResultMediator.h"

#include "protocol/minigame.h"
#include "qel/base/AlertView.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/minigame/controller/PlaneWarSystem.h"
#include "qel/gameplay/minigame/model/ClubPlaneGame.h"

namespace qel {

void PlaneWarClubGameResultMediator::enterWithData(const MiniGameCard& data) {
  onTap("main.sweeps.sweepbtn", &PlaneWarClubGameResultMediator::onClickSweep);
  MiniGameResultMediator::enterWithData(data);
}

void PlaneWarClubGameResultMediator::refreshPlays() {
  MiniGameResultMediator::refreshPlays();
  child("main.sweeps").setVisible(get<PlaneWarSystem>().canSweep());
}

void PlaneWarClubGameResultMediator::onClickSweep() {
  const ClubPlaneGame& game = *get<PlaneWarSystem>().getClubGamePlaneData();
  // The order of the checks matters: without plays the player is led to buying, and only with
  // plays left does the prize limit count. A player at the limit gets just a tip when in no club,
  // and otherwise must confirm.
  if (game.getTimes() <= 0) return get<MiniGameSystem>().tryBuyTimes(game.getId());
  if (!game.isGetRewardLimit()) return sweep();
  if (!get<ClubSystem>().getHasJoinClub()) return showTip(text(std::to_string(protocol::minigame::kNoPrizesLeft)));
  popup(kAlertView, {.content = text("MiniPlane_LimitTip"), .sureBtn = true, .cancelBtn = true},
        [this](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) sweep();
        });
}

void PlaneWarClubGameResultMediator::sweep() {
  const ClubPlaneGame& game = *get<PlaneWarSystem>().getClubGamePlaneData();
  get<MiniGameSystem>().getClubGameSweep(game.getId(), bind([this, &game](const Value& answer) {
                                           MiniGameCard next = card();
                                           // Starting from the shown card keeps the fields that a
                                           // sweep doesn't change; the outcome is replaced below.
                                           next.isWin = true;
                                           next.score = answer["data"]["score"].asInt();
                                           next.bonus = 0;
                                           next.highscore = game.getHistoryHighScore();
                                           next.isHightScore = false;
                                           next.rewards = miniGameRewards(answer["data"]["reward"]);
                                           showResult(next);
                                         }));
}

}  // namespace qel
