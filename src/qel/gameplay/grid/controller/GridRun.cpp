/*
 * Carries a run on a map of cells between the screens, the server and the battle. The answer of
 * "enter" goes to the mode's takeState(), which gives the floor and an unfinished fight to
 * takeFloor(). beginFight() queues the fight as an action and sends it; the answer goes to
 * enterBattle(), where the mode prepares the battle and calls play(). The report goes back through
 * sendResult(), and showResult() then shows the outcome.
 */
#include "qel/gameplay/grid/GridRun.h"

#include <utility>

#include "qel/base/AlertView.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/controller/BattleSession.h"
#include "qel/gameplay/common/grid/GridPanels.h"
#include "qel/gameplay/eventpoints/api.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

// _mode is declared before _effects and _fight and so exists when they are built. The name for
// _fight is read from _mode, because the parameter has been moved from by then.
GridRun::GridRun(Client& client, Mode mode)
    : GridActions(client),
      _mode(std::move(mode)),
      _effects(client, {.isOnTop =
                            [this] {
                              return this->client().hasScene() && this->client().scene().getTopViewName() == _mode.view;
                            },
                        .isInTeam = [this](const std::string& fighter) { return isInTeam(fighter); },
                        .playStories =
                            [this](const std::vector<std::string>& names, EffectPlayback::Next ended) {
                              get<StoryDirector>().getStoryAgent().trigger(names, [ended](StoryContext*) { ended(); });
                            }}),
      _fight(client, {.name = _mode.keptResult,
                      .finish = [this](const Value& report, auto answered,
                                       auto failed) { sendResult(report, std::move(answered), std::move(failed)); },
                      .late = [this](const ServerFight::Verdict& verdict) { showResult(verdict.data["res"], [] {}); },
                      .kind = SettingBattleTypes::kMyth}) {
  // The server has ended a fight that the player had left, so only its result is shown.
  _effects.on(MythEffectType::kAutoBattle,
              [this](const Value& effect, const EffectPlayback::Next& next) { showResult(effect, next); });
  // The popup's answer calls `next`, so the following effects wait until the player is done with
  // the panel. `next` is captured by copy, since the reference may not outlive this call.
  _effects.on(MythEffectType::kPopUp, [this](const Value& effect, const EffectPlayback::Next& next) {
    const Value& panel = effect["panel"];
    popup(panel["type"].view() == "REWARD" ? kMythGetRewardView : kMythInteractiveView, {panel, this},
          [next](const None&) { next(); });
  });
}

void GridRun::requestEnter(std::function<void()> done) {
  _mode.service.ask(_mode.enter, Value::map(), bind([this, done = std::move(done)](const Value& state) {
                      _entered = true;
                      takeState(state);
                      if (done) done();
                    }));
}

// _lastFight is replaced even when the state has no fight. A fight that is over on the server is
// thus not offered again, and offerUnfinishedFight() loads the state instead.
void GridRun::takeFloor(const Value& state) {
  syncFloor(state);
  _lastFight = state["fight"];
}

void GridRun::sendActions(Value params, Service::Answered answered, Service::Failed failed) {
  _mode.service.send(_mode.actions, std::move(params), std::move(answered), std::move(failed),
                     Service::Waiting::Hidden);
}

// --- fights

void GridRun::beginFight(GridPos pos, int index, const Value& team, std::function<void()> begun) {
  // This check comes before _lastFight changes, so a refused attempt doesn't overwrite the fight
  // that the player can still go back to.
  if (!_fight.mayBegin()) return;
  _lastFight = Value::map({{"pos", pos.code()}, {"index", index}, {"team", team}});
  add(ActionType::kFightBeginType, pos, Value::map({{"team", team}, {"index", index}}));
  syncActions(
      [this, begun = std::move(begun)](const Value& data) {
        // A fight that the player has left too often has ended on the server: the answer has no battle then.
        if (begun && data["res"]["battle"].isMap()) begun();
        // This runs even when the answer has no battle, so each mode's enterBattle() has to cope
        // with that case.
        enterBattle(data["res"]);
      },
      Service::Waiting::Shown);
}

BattlePlay GridRun::battleScreen(const Value& stage) const {
  return _fight.screen(stage["StageBattleConfig"].view(), stage["Background"].view());
}

void GridRun::play(BattlePlay screen, BattleSetup setup, const Value& fight) {
  const bool hasDailyCombo = fight.has("comboArt");
  if (hasDailyCombo) screen.options.chain = get<EventPointsSystem>().beginCombo(fight["comboArt"]);
  _fight.play({.screen = std::move(screen),
               .setup = std::move(setup),
               .battle = fight,
               .done = [this, hasDailyCombo](const Value& data, std::function<void()> leave) {
                 // With a combo, `leave` is handed on to the check for the combo event, which gets
                 // the records of the session after the result has been shown.
                 if (!hasDailyCombo) return showResult(data["res"], std::move(leave));
                 showResult(data["res"], [this, leave = std::move(leave)] {
                   get<EventPointsSystem>().checkComboEvent(_fight.session()->records(), leave);
                 });
               }});
}

/// Sends the report of a fight. The request "enter" must come first, because its answer says how many batches of
/// actions the server has counted.
void GridRun::sendResult(const Value& report, Service::Answered answered, Service::Failed failed) {
  if (_entered) return finishFight(report, std::move(answered), std::move(failed));
  _mode.service.send(_mode.enter, Value::map(), bind([=, this](const Value& answer) {
                       // A failed "enter" is passed on as the answer to the report. _entered stays
                       // false, so the next report asks for the state first again.
                       if (!Service::succeeded(answer)) return answered(answer);
                       _entered = true;
                       takeState(answer["data"]);
                       finishFight(report, answered, failed);
                     }),
                     failed);
}

/// Asks the player whether to go back to a fight that he has not finished, or to let it be fought automatically.
void GridRun::offerUnfinishedFight() {
  if (!_lastFight.isMap()) return requestEnter();
  popup(kAlertView,
        {.title = text("BattleAFKUI1"),
         .content = text("BattleAFKUI2"),
         .okText = text("BattleAFKUI4"),
         .cancelText = text("BattleAFK_Cancel"),
         .sureBtn = true,
         .cancelBtn = true,
         .notMaskClose = true},
        [this](const AlertAnswer& answer) {
          const GridPos pos = GridPos::of(_lastFight["pos"].asInt());
          // Any answer but OK counts as the choice of the automatic fight.
          const bool back = answer.response == AlertResponse::kOK;
          add(back ? ActionType::kFightBeginType : ActionType::kFightAutoType, pos, _lastFight);
          syncActions(
              [this, back](const Value& data) {
                // An automatic fight has no battle to enter here; the handler for kAutoBattle in
                // the constructor shows its result.
                if (back) enterBattle(data["res"]);
              },
              Service::Waiting::Shown);
        });
}

}  // namespace qel
