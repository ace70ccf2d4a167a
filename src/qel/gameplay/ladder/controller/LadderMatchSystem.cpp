/*
 * Keeps the state of the player's Ladder season in _season and moves it from idle through the
 * search and the found rival to the result. Server news and answers change _season.state first,
 * then dispatch an event or open a screen, so whoever reacts sees the new state. Other classes ask
 * isEnterPvp(), which rests on that state alone, so each way out of a match has to set it back to
 * idle. The result of a fight is noted in _ended until requestBattleResult() asks for it.
 */
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/live.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/ladder/controller/LadderController.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"
#include "qel/gameplay/ladder/view/LadderViews.h"

namespace qel {

using namespace protocol::ladder;

bool isInLadderMatch(Client& client) { return client.get<LadderMatchSystem>().isEnterPvp(); }

LadderMatchSystem::LadderMatchSystem(Client& client) : Actor(client) {
  _service.listenMatch([this](const Value& found) {
    _season.state = LadderPlayerStatus::kMatched;
    _season.ticket = found["ticket"].text();
    _season.map = found["map"].text();
    _season.rival = readFields<LadderRival>(found["rival"]);
    dispatch(EVT_LADDER_MATCH_SUCC);
  });
  _service.listenMatchFail([this](const Value&) {
    _season.state = LadderPlayerStatus::kIdle;
    dispatch(EVT_LADDER_MATCH_FAIL);
  });
  // The result may come between two screens, when neither of them listens.
  mapEvent(EVT_RTPVP_BATTLE_RESULT, [this](const RTPVPResult& result) { _ended = result.ticket; });
  // From here on isEnterPvp() is false, so LadderController ignores a fight of the Ladder that the
  // server begins, until the state changes again.
  mapEvent(EVT_RTPVP_CONN_ERROR, [this](const None&) { _season.state = LadderPlayerStatus::kIdle; });
}

LadderStanding LadderMatchSystem::getStanding() const {
  return readFields<LadderStanding>(world().get<PlayerSync>().part("rtpkInfo"));
}

// Never negative: a season that ended 30 seconds ago gives 0, not -30.
std::int64_t LadderMatchSystem::getSeasonLeft() const {
  return std::max<std::int64_t>(0, _season.ends - world().get<TimeUtil>().now());
}

std::string LadderMatchSystem::getRuleName() const {
  return text(world().config().row<"RTPKRule">(_season.rule)["Name"].view());
}

std::string LadderMatchSystem::getRuleDesc() const {
  return text(world().config().row<"RTPKRule">(_season.rule)["Desc"].view());
}

// Before a rival is found there is no map yet, so the first one in "RTPK_Maps" stands in. The
// texts are looked up by the map's name with an ending: a map "X" has "X_Time", "X_City" and
// "X_Name".
LadderMatchSystem::Map LadderMatchSystem::getMapInfo() const {
  const std::string map = _season.map.empty() ? world().config().constant("RTPK_Maps").at(0).text() : _season.map;
  return {text(map + "_Time"), text(map + "_City"), text(map + "_Name"),
          world().config().constant("RTPK_MapPlaces")[map].text()};
}

// The answer replaces the whole of _season, with state, ticket and rival, so nothing kept there by
// the client alone survives it. If the request fails, _season stays as it was and `done` doesn't
// run. An empty `done` is allowed.
void LadderMatchSystem::refreshSeasonInfo(std::function<void()> done) {
  _service.ask(
      kSeason, {},
      [this, done = std::move(done)](const Written<LadderSeason>& told) {
        _season = told.read();
        if (done) done();
      },
      {}, Service::Waiting::Hidden);
}

void LadderMatchSystem::refreshMatch(std::function<void(const std::string&)> over) {
  // The ticket is taken before the request, because the answer overwrites _season and an idle
  // season may no longer name the match. `over` is called without a check, so it must not be
  // empty.
  refreshSeasonInfo([this, ticket = _season.ticket, over = std::move(over)] {
    if (_season.state == LadderPlayerStatus::kIdle) over(ticket);
  });
}

void LadderMatchSystem::requestMatch() {
  if (!mayFight(client())) return;
  // Forgets the last rival and ticket before the search, so that the match screen can't show them
  // and refreshMatch() reports "" while nobody is found.
  _season.rival = {};
  _season.ticket.clear();
  _service.ask(protocol::ladder::kMatch, {}, [this](const Nothing&) {
    // After a reconnection the rival may come before this answer.
    if (_season.state == LadderPlayerStatus::kIdle) _season.state = LadderPlayerStatus::kMatching;
    push(kLadderMatchView);
  });
}

void LadderMatchSystem::requestCancelMatch() {
  _service.ask(kCancelMatch, {}, [this](const Nothing&) {
    _season.state = LadderPlayerStatus::kIdle;
    dispatch(EVT_LADDER_CANCELMATCH_SUCC);
  });
}

/// Keeps the search alive. If the server has ended it while the client was asleep, begins it again.
void LadderMatchSystem::refreshMatchingHeartbeat() {
  _service.ask(
      kHeartbeat, {},
      [this](const Search& search) {
        // Asks again only while this client still believes that it is searching. If a rival was
        // found or the search was cancelled while the heartbeat was on its way, the state is no
        // longer kMatching and no new search begins.
        if (!search.goesOn && _season.state == LadderPlayerStatus::kMatching)
          _service.ask(protocol::ladder::kMatch, {}, {}, {}, Service::Waiting::Hidden);
      },
      {}, Service::Waiting::Hidden);
}

void LadderMatchSystem::requestEnsureConnectPvp() {
  _service.ask(kEnsureConnect, {}, {}, {}, Service::Waiting::Hidden);
}

void LadderMatchSystem::enterRtPvp() {
  get<RTPVPController>().enterRTPVP("", 0, _season.ticket, Value::map({{"ticket", _season.ticket}}),
                                    protocol::live::kLadderPvp);
}

void LadderMatchSystem::requestBattleResult(const std::string& ticket, bool watched) {
  // Once the result is asked for, hasEnded() must be false for this match, or a screen that checks
  // it would take the result as still waiting.
  _ended.clear();
  _service.ask(
      kBattleResult, {ticket},
      [this, watched](const Written<LadderResult>& told) {
        _season.state = LadderPlayerStatus::kIdle;
        LadderResult result = told.read();
        result.watched = watched;
        popup(kLadderResultView, result);
      },
      // After a restart the server doesn't know the match any more.
      bind([this] { enterLadderMainView(text("RTPK_UI_58")); }));
}

void LadderMatchSystem::requestTaskReward(const std::string& task) {
  _service.ask(kTaskReward, {task}, [this](const LadderTaskPaid& got) { popup(kGetRewardView, {got.rewards.read()}); });
}

void LadderMatchSystem::enterLadderMainView(const std::string& tips) {
  // Set before leaving, so that the Ladder's main screen already finds the player outside a match.
  _season.state = LadderPlayerStatus::kIdle;
  leaveBattle(client(), Route::to(kRTPvpEntranceView, {tips}));
}

// Decides by _season, so refreshSeasonInfo() has to be done first. An idle player may still have a
// result that he hasn't seen, and gets it now.
void LadderMatchSystem::comeBack() {
  if (!isEnterPvp()) {
    if (!_season.unseen.empty()) requestBattleResult(_season.unseen);
    return;
  }
  if (_season.state == LadderPlayerStatus::kFighting) return get<RTPVPController>().comeBack({});
  // Relies on the order of the LadderPlayerStatus values. Idle and fighting are dealt with above,
  // so this takes the search and the found rival; later states go to the screen of their step.
  if (_season.state <= LadderPlayerStatus::kMatched) return push(kLadderMatchView);
  get<LadderController>().requestPickStatus();
}

}  // namespace qel
