/*
 * Takes a Ladder match through choosing and arranging heroes into the fight. The server's news
 * replaces _choice as a whole before the event goes out, so a listener that calls choice() reads
 * the new step. pick() and ready() don't touch _choice themselves. When the fight begins,
 * RTPVPController shows it, and its end leads to LadderMatchSystem for the result.
 */
#include "qel/gameplay/ladder/controller/LadderController.h"

#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"
#include "qel/gameplay/ladder/view/LadderViews.h"

namespace qel {

using namespace protocol::live;

LadderController::LadderController(Client& client) : Actor(client) {
  _service.listen(kBanpickStart, [this](const Value& told) {
    setChoice(told);
    dispatch(EVT_LADDER_BANPICK_START);
  });
  _service.listen(kConfirmPick, [this](const Value& told) {
    setChoice(told);
    dispatch(EVT_LADDER_PICK_HERO);
  });
  _service.listen(kTeamupStart, [this](const Value& told) {
    setChoice(told);
    dispatch(EVT_LADDER_TEAMUP_START);
  });
  // Leaves _choice as it is: the ready players travel in the event itself.
  _service.listen(kEmbattleReady, [this](const Value& told) {
    dispatch(EVT_LADDER_EMBATTLE_READY, {readFields<std::vector<std::string>>(told["ready"])});
  });
  mapEvent(EVT_RTPVP_BATTLE_MATCH, [this](const RTPVPMatch& match) {
    // After a restart of the client the season isn't known yet. LadderMatchSystem::comeBack() asks for the match again.
    if (match.battleType != kLadderPvp || !get<LadderMatchSystem>().isEnterPvp()) return;
    // The ticket is copied, because the callback runs long after `match` has gone. An end with a
    // reason counts as watched, one without does not.
    get<RTPVPController>().show(match, [this, ticket = match.ticket](const BattleEnd& end) {
      get<LadderMatchSystem>().requestBattleResult(ticket, !end.reason.empty());
    });
  });
}

std::vector<std::string> LadderController::getPickHeroes(const std::string& rid) const {
  const auto picks = _choice.picks.find(rid);
  return picks == _choice.picks.end() ? std::vector<std::string>() : picks->second;
}

void LadderController::pick(const std::string& heroId) {
  _service.ask(kPick, {heroId}, {}, {}, Service::Waiting::Late);
}

// A failure is reported as EVT_RTPVP_CONN_ERROR, on which LadderMatchSystem gives the match up and
// becomes idle.
void LadderController::ready(const std::map<std::string, std::string>& waves) {
  _service.ask(kReady, {waves, Value::map()}, {}, bind([this] { dispatch(EVT_RTPVP_CONN_ERROR); }),
               Service::Waiting::Late);
}

// If the request fails, the callback doesn't run.
void LadderController::askTime(const Ask<Nothing, StepTime>& ask, std::function<void(int)> callback) {
  _service.ask(
      ask, {}, [callback = std::move(callback)](const StepTime& told) { callback(static_cast<int>(told.passTime)); },
      {}, Service::Waiting::Hidden);
}

void LadderController::requestPickStatus() {
  _service.ask(kPickStatus, {}, [this](const Written<LadderChoice>& told) {
    setChoice(told);
    if (_choice.pick > 0)
      switchView(kLadderBanpickView);
    else
      switchView(kLadderEmbattleView);
  });
}

}  // namespace qel
