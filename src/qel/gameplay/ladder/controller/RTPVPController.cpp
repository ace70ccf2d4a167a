/*
 * Connects live fights with the server, for the Ladder and for duels alike. enterRTPVP() stores
 * what connectSucc() later sends to join, so they must be called in this order. When a match
 * begins, onMatch() makes a new LiveFeed and announces the match; the mode that owns it calls
 * show(), which hands the same feed to the director. From then on onFrames() fills the feed while
 * the fight reads from it.
 */
#include "qel/gameplay/ladder/controller/RTPVPController.h"

#include "config/ConfigReader.h"
#include "qel/base/GameServerAgent.h"
#include "qel/battle/extensions/RTPVPBattleSession.h"
#include "qel/battle/interactor/RTPVPBattleDirector.h"

namespace qel {

using namespace protocol::live;

RTPVPController::RTPVPController(Client& client) : Actor(client) {
  _service.listen(protocol::live::kMatch, [this](const Value& told) { onMatch(told); });
  _service.listen(kFrames, [this](const Value& told) { onFrames(readFields<LiveFrames>(told)); });
  _service.listen(kEmoji,
                  [this](const Value& told) { dispatch(EVT_RTPVP_BATTLE_EMOJI, readFields<RTPVPEmoji>(told)); });
  _service.listen(kResult, [this](const Value& told) {
    dispatch(EVT_RTPVP_BATTLE_RESULT, readFields<RTPVPResult>(told["resultData"]));
  });
}

void RTPVPController::enterRTPVP(const std::string& address, int port, const std::string& roomId,
                                 const Value& battleData, std::string_view type) {
  _roomId = roomId;
  _battleData = battleData;
  _type = type;
  // There is only the game's own server so far. Any other address leads to EVT_RTPVP_CONN_FAIL.
  const bool reached = address.empty() && port == 0 && client().gameServer().link().state() == GameLink::State::Open;
  // The answer comes through the scheduler, not from within this call, so the caller can finish
  // its own work before the event reaches it.
  _reaching = client().stage().scheduler().after(
      0, [this, reached] { dispatch(reached ? EVT_RTPVP_CONN_SUCC : EVT_RTPVP_CONN_FAIL); });
}

void RTPVPController::connectSucc() { _service.join(_battleData, _roomId, _type); }

void RTPVPController::leave() { _service.leave(); }

// Takes the same path as a match that has just begun: onMatch() gets the frames so far together
// with the match. `gone` runs when the request fails.
void RTPVPController::comeBack(std::function<void()> gone) {
  _service.ask(
      kCatchUp, {}, [this](const CaughtUp& told) { onMatch(writePresent(told)); }, std::move(gone));
}

void RTPVPController::onMatch(const Value& told) {
  // A new feed for each match keeps frames of an earlier fight out of this one. It must exist, and
  // hold the frames that came along, before the event goes out, because show() may take it during
  // the dispatch.
  _feed = std::make_shared<LiveFeed>();
  _asking = false;
  if (told.contains("frames")) onFrames(readFields<LiveFrames>(told["frames"]));
  dispatch(EVT_RTPVP_BATTLE_MATCH, readFields<RTPVPMatch>(told["match"]));
}

void RTPVPController::onFrames(LiveFrames frames) {
  // When the feed doesn't accept the frames, the missing ones are requested from the last known
  // frame on. exchange() lets one request through at a time: the first failure finds _asking false
  // and asks, a second one meanwhile finds it true and returns.
  if (_feed->syncFrameEvent(std::move(frames)) || std::exchange(_asking, true)) return;
  _service.ask(
      kCatchUp, {_feed->lastKnownFrame()},
      [this, feed = _feed](const CaughtUp& told) {
        _asking = false;
        feed->syncFrameEvent(told.frames.read());
      },
      [this] { _asking = false; }, Service::Waiting::Hidden);
}

void RTPVPController::sendTap(int at, int id, const BattleInput& input) {
  _service.tell(kTap, Value::map({{"at", at}, {"id", id}, {"input", writeFields(input)}}));
}

void RTPVPController::sendSignOfLife(int frame, double check) {
  _service.tell(kSignOfLife, Value::map({{"frame", frame}, {"check", check}}));
}

void RTPVPController::sendEmoji(const std::string& id) { _service.tell(kEmoji, Value::map({{"id", id}})); }

std::shared_ptr<RTPVPBattleSession> RTPVPController::fetchBattleData(const RTPVPMatch& match) {
  return std::make_shared<RTPVPBattleSession>(world(), match.seasonRule, match.playerA, match.playerB, match.logicSeed);
}

void RTPVPController::show(const RTPVPMatch& match, std::function<void(const BattleEnd&)> seen) {
  ConfigReader& config = world().config();
  const auto rule = config.requireRow<"RTPKRule">(match.seasonRule);
  const auto background = config.row<"Background">(config.constant("RealTimeFight_Background").view());
  BattlePlay play;
  play.session = fetchBattleData(match);
  // The feed is captured now, since _feed may belong to another match by the time the director is
  // made.
  play.director = [feed = _feed](BattleSession& session) -> std::unique_ptr<BattleDirector> {
    return std::make_unique<RTPVPBattleDirector>(session.simulator(), feed);
  };
  play.player = client().roleId();
  takeBattleConfig(config.row<"BattleConfig">(rule["BattleConfig"].view()), play.options);
  play.options.place = background["BackgroundPic"].text();
  play.options.music = background["BackgroundMusic"].text();
  play.options.speeds = {1};
  // Two players share the time of the fight, so neither can pause it or speed it up.
  for (BattleButton* button : {&play.options.speedButton, &play.options.pauseButton, &play.options.skipButton})
    button->shown = false;
  // In the Ladder the player has to fight by hand; in other live fights, such as duels by
  // invitation, he may switch to auto.
  play.options.autoButton.shown = match.battleType != kLadderPvp;
  play.seen = std::move(seen);
  playBattle(client(), std::move(play), kRtpvpBattleView);
}

}  // namespace qel
