/*
 * Gives the steps before a fight their shared parts: noticing the match's end, a countdown and
 * portraits. begin listens for this ticket's result and for a reconnection; both lead to end,
 * which asks for the result.
 */
#include "qel/gameplay/ladder/view/LadderStepMediator.h"

#include "engine/Figure.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"
#include "qel/gameplay/ladder/model/LentHeroes.h"

namespace qel {

void LadderStepMediator::begin() {
  mapEvent(EVT_RTPVP_BATTLE_RESULT, [this](const RTPVPResult& result) {
    if (result.ticket == _ticket) end();
  });
  mapEvent(EVT_RECONNECTION_SUCC,
           [this](const auto&) { _system.refreshMatch(bind([this](const std::string&) { end(); })); });
  // The match may have ended before the listening began.
  if (_system.hasEnded(_ticket)) end();
}

void LadderStepMediator::end() {
  // Several events can lead here, but only the first sends the request.
  if (!std::exchange(_over, true)) after(0.5f, [this] { _system.requestBattleResult(_ticket); });
}

void LadderStepMediator::onBack() {
  popup(kAlertView, {.title = text("Tower_Text48"), .content = text("RTPK_UI_60"), .sureBtn = true, .cancelBtn = true},
        [this](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) get<RTPVPController>().leave();
        });
}

void LadderStepMediator::countDown(int seconds, std::function<void(int)> tick) {
  _secondsLeft = seconds;
  tick(_secondsLeft);
  // The count isn't stopped at zero, so tick must cope with negative numbers.
  every(1, [this, tick = std::move(tick)] { tick(--_secondsLeft); });
}

void LadderStepMediator::showHead(Node& place, const std::string& hero) const {
  // Emptied first, so a new choice replaces the old portrait.
  place.removeChildren();
  Node& head = place.add(makePortrait(LentHeroes(world()).heroOf(hero), place.size().width));
  head.setTouchable(false).setPosition(place.size().width / 2, place.size().height / 2);
}

}  // namespace qel
