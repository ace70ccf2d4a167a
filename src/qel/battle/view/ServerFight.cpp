#include "qel/battle/view/ServerFight.h"

#include <optional>
#include <utility>

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/WaitingHandler.h"

namespace qel {

namespace {

// Seconds before a late result is sent again to a server that has failed.
constexpr float kRest = 30;

/// Whether the server has looked at the result. If not, the same result may well count a little later.
bool isJudged(const Value& answer) {
  if (answer.isNull()) return false;
  const auto code = answer["resCode"].integer();
  return code != GS_SERVER_ERROR && code != GS_NOT_LOGGED_IN && code != GS_VERSION_NOMATCH && code != GS_KickOut;
}

}  // namespace

struct ServerFight::Fight {
  Value params;
  Route back;
  std::function<void(const Value&, std::function<void()>)> done;
  // The answer and the end of the battle come in any order. The answer is null if the server gave none.
  std::optional<Value> answer = {};
  bool seen = false;
  // Shows that the player waits for the server, until it is disconnected.
  Connection waits = {};
};

ServerFight::ServerFight(Client& client, Mode mode)
    : Actor(client), _mode(std::move(mode)), _kept(client, _mode.name, _mode.finish) {
  mapEvent(EVT_VIEW_SHOWN, [this](const auto&) {
    if (!_fight) sendUnreported();
  });
  mapEvent(EVT_SCENE_FAILED, [this](const None&) {
    if (const auto fight = std::exchange(_fight, nullptr)) fight->waits.disconnect();
    // The result that was being shown is still kept, so it comes again.
    _isShowing = false;
  });
}

bool ServerFight::mayBegin() {
  if (!mayFight(client())) return false;
  // The old result first: the server forgets a fight when the next one begins.
  _isServerDown = false;
  sendUnreported();
  return true;
}

BattlePlay ServerFight::screen(std::string_view config, std::string_view background) const {
  SettingSystem& settings = get<SettingSystem>();
  const BattleSetting chosen = settings.getBattleSetting(_mode.kind);
  const auto place = world().config().row<"Background">(background);
  BattlePlay screen;
  takeBattleConfig(world().config().row<"BattleConfig">(config), screen.options);
  screen.options.place = place["BackgroundPic"].text();
  screen.options.music = place["BackgroundMusic"].text();
  screen.options.speed = chosen.speed;
  takeAuto(client(), chosen.isAuto, screen.options);
  screen.speedChanged = [&settings, kind = _mode.kind](double speed) { settings.setBattleSetting(kind, speed); };
  screen.autoChanged = [&settings, kind = _mode.kind](bool on) { settings.setBattleSetting(kind, {}, on); };
  return screen;
}

void ServerFight::play(Play play) {
  BattlePlay& screen = play.screen;
  const BattleSeeds seeds{play.battle["logicSeed"].integer(), play.battle["dataSeed"].integer()};
  const auto fight = std::make_shared<Fight>(Fight{std::move(play.params), screen.back, std::move(play.done)});
  _fight = fight;
  _session = std::make_shared<BattleSession>(std::move(play.setup), seeds, BattleSession::Sends::Inputs, play.guide);
  screen.session = _session;
  screen.decided = bind([this, fight, seeds, decided = std::move(screen.decided)](BattleSession& session) {
    if (decided) decided(session);
    fight->params.set("battle", seeds.logic);
    fight->params.set("resultData", session.resultSummary());
    _kept.report(fight->params, bind([this, fight](const Value& answer) { answered(fight, answer); }),
                 bind([this, fight] { answered(fight, {}); }));
  });
  screen.seen = bind([this, fight, seen = std::move(screen.seen)](const BattleEnd& end) {
    fight->seen = true;
    if (fight->done) {
      if (!fight->answer) fight->waits = client().gameServer().getWaitingHandler().wait();
      return tryToShow(fight);
    }
    _fight.reset();
    seen(end);
  });
  playBattle(client(), std::move(screen));
}

void ServerFight::answered(const std::shared_ptr<Fight>& fight, const Value& answer) {
  if (!fight->done) {
    if (isJudged(answer)) _kept.forget(fight->params);
    return;
  }
  fight->waits.disconnect();
  fight->answer = answer;
  tryToShow(fight);
}

void ServerFight::tryToShow(const std::shared_ptr<Fight>& fight) {
  if (_fight != fight || !fight->seen || !fight->answer) return;
  // After a lost connection the game starts anew, and then sends the result.
  if (client().gameServer().link().state() == GameLink::State::Lost) return;
  const Value answer = *std::exchange(fight->answer, std::nullopt);
  const auto leave = [&client = client(), back = fight->back] { leaveBattle(client, back); };
  if (!answer.isNull() && Service::succeeded(answer))
    return showVerdict({fight->params, answer["data"]}, [=, this] {
      _fight.reset();
      fight->done(answer["data"], leave);
    });
  // The server hasn't judged the result yet, or has refused it.
  if (isJudged(answer)) _kept.forget(fight->params);
  popup(kAlertView,
        {.title = text("Stage_NoResult"),
         .content = text(answer.isNull()    ? "Stage_NoResult_Later"
                         : isJudged(answer) ? "Stage_NoResult_Refused"
                                            : "Stage_NoResult_Trouble"),
         .sureBtn = true},
        [=, this](const AlertAnswer&) {
          // Only now, because sendUnreported() would send the kept result while this message is open.
          _fight.reset();
          leave();
        });
}

void ServerFight::sendUnreported() {
  const Value params = _isShowing || _isServerDown ? Value() : _kept.unreported();
  if (params.isNull()) return;
  _kept.report(params, bind([this, params](const Value& answer) {
                 if (!isJudged(answer)) {
                   _isServerDown = true;
                   keep(client().stage().scheduler().after(kRest, [this] { _isServerDown = false; }));
                   return;
                 }
                 if (!Service::succeeded(answer) || _fight) {
                   _kept.forget(params);
                   if (answer["resCode"].integer() == GS_BATTLE_VERIFY_ERROR2 && !_fight)
                     popup(
                         kAlertView,
                         {.title = text("Stage_NoResult"), .content = text("Stage_NoResult_Refused"), .sureBtn = true});
                   return;
                 }
                 const Verdict verdict{params, answer["data"], true};
                 showVerdict(verdict, [this, verdict] {
                   if (_mode.late) _mode.late(verdict);
                 });
               }));
}

/// Shows what comes before a result, then the result. The result is kept until then.
void ServerFight::showVerdict(const Verdict& verdict, std::function<void()> then) {
  _isShowing = true;
  const auto told = [this, params = verdict.params, then = std::move(then)] {
    _isShowing = false;
    _kept.forget(params);
    then();
  };
  _mode.before ? _mode.before(verdict, bind(told)) : told();
}

}  // namespace qel
