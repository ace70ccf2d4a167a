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

// Seconds before a server that has failed hears of a late result again.
constexpr float kRest = 30;

/// The server has looked at the result. Otherwise the same one may well count a little later.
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
  // These two come in any order; the answer is null when the server gave none.
  std::optional<Value> answer = {};
  bool seen = false;
  // While the player does.
  Connection waits = {};
};

ServerFight::ServerFight(Client& client, Mode mode)
    : Actor(client), _mode(std::move(mode)), _kept(client, _mode.name, _mode.finish) {
  mapEvent(EVT_VIEW_SHOWN, [this](const auto&) {
    if (!_fight) sendLeft();
  });
}

bool ServerFight::mayBegin() {
  if (!mayFight(client())) return false;
  // The old result first: the server forgets a fight when the next one begins.
  _rests = false;
  sendLeft();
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
  // The game begins anew, and then sends it.
  if (client().gameServer().link().state() == GameLink::State::Lost) return;
  const Value answer = *std::exchange(fight->answer, std::nullopt);
  const auto leave = [&client = client(), back = fight->back] { leaveBattle(client, back); };
  if (!answer.isNull() && Service::succeeded(answer))
    return showVerdict({fight->params, answer["data"]}, [=, this] {
      _fight.reset();
      fight->done(answer["data"], leave);
    });
  // Nothing is known of the result yet, or the server saw another battle.
  if (isJudged(answer)) _kept.forget(fight->params);
  popup(kAlertView,
        {.title = text("Stage_NoResult"),
         .content = text(answer.isNull()    ? "Stage_NoResult_Later"
                         : isJudged(answer) ? "Stage_NoResult_Refused"
                                            : "Stage_NoResult_Trouble"),
         .sureBtn = true},
        [=, this](const AlertAnswer&) {
          // Only now: a kept result is not handed in over this message.
          _fight.reset();
          leave();
        });
}

void ServerFight::sendLeft() {
  const Value params = _telling || _rests ? Value() : _kept.left();
  if (params.isNull()) return;
  _kept.report(params, bind([this, params](const Value& answer) {
                 if (!isJudged(answer)) {
                   _rests = true;
                   keep(client().stage().scheduler().after(kRest, [this] { _rests = false; }));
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

/// The result stays until what stands before it was seen.
void ServerFight::showVerdict(const Verdict& verdict, std::function<void()> then) {
  _telling = true;
  const auto told = [this, params = verdict.params, then = std::move(then)] {
    _telling = false;
    _kept.forget(params);
    then();
  };
  _mode.before ? _mode.before(verdict, bind(told)) : told();
}

}  // namespace qel
