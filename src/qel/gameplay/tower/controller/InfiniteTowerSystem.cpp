#include "qel/gameplay/tower/controller/InfiniteTowerSystem.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/extensions/TowerBattle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/common/grid/GridPanels.h"
#include "qel/gameplay/stage/model/StageResult.h"
#include "qel/gameplay/tower/service/InfiniteTowerService.h"
#include "qel/gameplay/tower/view/TowerViews.h"
#include "qel/utils/LocalStorage.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

using namespace protocol::tower;

InfiniteTowerSystem::InfiniteTowerSystem(Client& client)
    : Actor(client),
      _floor({&client.world().config(), "InfinitiTowerStage"}),
      _effects(client, {.onTop =
                            [&client] {
                              return client.hasScene() && client.scene().getTopViewName() == kInfiniteTowerView.name;
                            },
                        .teamIsFull = [] { return true; },
                        .stories =
                            [this](const std::vector<std::string>& names, EffectPlayback::Next ended) {
                              get<StoryDirector>().getStoryAgent().trigger(names, [ended](StoryContext*) { ended(); });
                            }}),
      _actions(client, _floor, _effects,
               {.send =
                    [this](Value params, auto answered, auto failed) {
                      get<InfiniteTowerService>().syncActions(std::move(params), std::move(answered),
                                                              std::move(failed));
                    },
                .answered =
                    [this](const Value& data) {
                      _status = {};  // nothing else is answered before that is settled
                      dispatch(EVT_INFINITETOWER_SYNC_ACTIONS_SUCC, data);
                    },
                .enterAgain = [this] { requestEnterInfiniteGame({}); },
                .brokenFight = [this] { offerBrokenFight(); }}),
      _fight(client, {.name = "InfiniteTowerResult",
                      .finish = [this](const Value& report, auto answered,
                                       auto failed) { finishFight(report, std::move(answered), std::move(failed)); },
                      .late = [this](const ServerFight::Outcome& outcome) { showResult(outcome.data["res"], {}); }}) {
  _effects.on(MythEffectType::kBattle, [this](const Value& effect, const EffectPlayback::Next& next) {
    popup(kInfiniteTowerSingleBattleView, {.pos = static_cast<int>(effect["pos"].integer())});
    next();
  });
  // The fight that was left ended without the player.
  _effects.on(MythEffectType::kAutoBattle,
              [this](const Value& effect, const EffectPlayback::Next& next) { showResult(effect, next); });
  _effects.on(MythEffectType::kPopUp, [this](const Value& effect, const EffectPlayback::Next& next) {
    const Value& panel = effect["panel"];
    popup(panel["type"].view() == "REWARD" ? kMythGetRewardView : kMythInteractiveView, {panel, &_actions},
          [next](const None&) { next(); });
  });
}

bool InfiniteTowerSystem::hasRedPoint() const {
  const TimeUtil& time = world().get<TimeUtil>();
  return !time.isSameDay(client().storage().integer(client().roleId() + "enterInfiniteTower"), time.now());
}

void InfiniteTowerSystem::markVisit() {
  client().storage().set(client().roleId() + "enterInfiniteTower", static_cast<int>(world().get<TimeUtil>().now()));
  dispatch(EVT_REDPOINT_REFRESH);
}

void InfiniteTowerSystem::tryEnter() {
  requestEnterInfiniteGame([this] { push(kInfiniteTowerView); });
}

void InfiniteTowerSystem::requestEnterInfiniteGame(std::function<void()> done) {
  get<InfiniteTowerService>().ask(kEnterInfiniteGame, Value::map(),
                                  bind([this, done = std::move(done)](const Value& data) {
                                    take(data);
                                    if (done) done();
                                  }));
}

void InfiniteTowerSystem::take(const Value& entered) {
  const Value& floor = entered["floor"];
  _entered = true;
  _actions.enter(floor);
  _status = floor["status"];
  if (_lastFight = floor["fight"]; _lastFight.isMap())
    _stars = getStage(GridPos::of(static_cast<int>(_lastFight["pos"].integer())),
                      static_cast<int>(_lastFight["index"].integer()))["StarCondition"];
  dispatch(EVT_INFINITETOWER_SYNC_ACTIONS_SUCC, Value::map({{"d", Value::map({{"floor", floor["cells"]}})}}));
  const Value& lift = entered["lift"];
  if (lift["floor"].integer() <= 1) return;
  Value told = Value::list({Value::map(
      {{"type", MythEffectType::kTip}, {"text", text("Tower_Lift", Value::map({{"floor", lift["floor"]}}))}})});
  if (!lift["rewards"].empty()) told.push(Value::map({{"type", MythEffectType::kReward}, {"reward", lift["rewards"]}}));
  _effects.add(told);
}

void InfiniteTowerSystem::requestTeamUp(const Team& team, bool notShowTip, std::function<void()> done) {
  get<InfiniteTowerService>().ask(kTeamUp, Value::map({{"team", team.toValue()}}), bind([=, this](const Value&) {
                                    dispatch(EVT_INFINITETOWER_CHANGETEAM_SUCC);
                                    if (!notShowTip) showTip(text("MYTH_HAVE_SAVE_TEAM"));
                                    if (done) done();
                                  }));
}

void InfiniteTowerSystem::requestAutoTeamUp() {
  get<InfiniteTowerService>().ask(kAutoTeamUp, Value::map(), bind([this](const Value&) {
                                    dispatch(EVT_INFINITETOWER_CHANGETEAM_SUCC);
                                    showTip(text("MYTH_HAVE_SAVE_TEAM"));
                                  }));
}

// --- fights

const Value& InfiniteTowerSystem::getStage(GridPos pos, int index) const {
  static const Value kNobody;
  const GridCell* cell = _floor.getGrid(pos);
  if (!cell || !cell->getElement() || !cell->getElement()->isEnemy()) return kNobody;
  const Value& effect = cell->getElement()->getStateEffect();
  const Value& hats = effect["stages"];
  const Value& id = hats.isList() ? hats.at(static_cast<std::size_t>(std::max(index, 1) - 1)) : effect["stage"];
  return world().config().getRecordById("InfinitiTowerStage", id.view());
}

void InfiniteTowerSystem::fight(GridPos pos, int index, const Team& team) {
  if (!_fight.mayBegin()) return;
  _lastFight = Value::map({{"pos", pos.code()}, {"index", index}, {"team", team.toValue()}});
  _stars = getStage(pos, index)["StarCondition"];
  _actions.add(ActionType::kFightBeginType, pos, Value::map({{"team", team.toValue()}, {"index", index}}));
  _actions.syncActions([this](const Value& data) { enterBattle(data["res"]); });
}

void InfiniteTowerSystem::enterBattle(const Value& fight) {
  const Value& prepared = fight["battle"];
  const Value& stage = world().config().requireRecordById("InfinitiTowerStage", prepared["enemyStageId"].view());
  const auto floor = static_cast<int>(prepared["floorLevel"].integer());
  BattlePlay screen = _fight.screen(stage["StageBattleConfig"].view(), stage["Background"].view());
  screen.options.title = text("Tower_Floor", Value::map({{"floor", floor}}));
  screen.back = Route::to(kInfiniteTowerView);
  _fight.play({.screen = std::move(screen),
               .setup = towerBattle(world(), floor, stage["Id"].view(), prepared["playerData"]),
               .battle = fight,
               .done = [this](const Value& data, std::function<void()> leave) { showResult(data["res"], leave); }});
}

/// The server counts batches, and tells who comes back how many there were.
void InfiniteTowerSystem::finishFight(const Value& report, Service::Answered answered, Service::Failed failed) {
  if (_entered) return _actions.finishFight(report, std::move(answered), std::move(failed));
  get<InfiniteTowerService>().send(kEnterInfiniteGame, Value::map(), bind([=, this](const Value& answer) {
                                     if (!Service::succeeded(answer)) return answered(answer);
                                     take(answer["data"]);
                                     _actions.finishFight(report, answered, failed);
                                   }),
                                   failed);
}

void InfiniteTowerSystem::showResult(const Value& res, std::function<void()> leave) {
  const Value& result = res["result"];
  if (result["win"].boolean()) {
    const auto units = result["playerUnitStatus"].items();
    const auto folded =
        std::count_if(units.begin(), units.end(), [](const Value& unit) { return unit["dead"].boolean(); });
    return popup(kInfiniteTowerWinView, {.star = earnedStars(_stars, static_cast<int>(folded)),
                                         .reward = readFields<Rewards>(res["reward"]),
                                         .closed = std::move(leave)});
  }
  double hp = 0, all = 0;
  for (const Value& unit : result["enemyUnitStatus"].items()) hp += unit["hp"].number(), all += unit["hpMax"].number();
  popup(kNewStageLoseView,
        {.hp = hp, .hpTotal = all, .closed = std::move(leave), .encourageText = "Infinite_Tower_UI_7"});
}

/// A battle that was begun must end: the player goes back to it, or the company finishes it alone.
void InfiniteTowerSystem::offerBrokenFight() {
  if (_lastFight.isNull()) return requestEnterInfiniteGame({});
  popup(kAlertView,
        {.title = text("BattleAFKUI1"),
         .content = text("BattleAFKUI2"),
         .okText = text("BattleAFKUI4"),
         .cancelText = text("BattleAFK_Cancel"),
         .sureBtn = true,
         .cancelBtn = true,
         .notMaskClose = true},
        [this](const AlertAnswer& answer) {
          const GridPos pos = GridPos::of(static_cast<int>(_lastFight["pos"].integer()));
          const bool back = answer.response == AlertResponse::kOK;
          _actions.add(back ? ActionType::kFightBeginType : ActionType::kFightAutoType, pos, _lastFight);
          _actions.syncActions([this, back](const Value& data) {
            if (back && data["res"]["battle"].isMap()) enterBattle(data["res"]);
          });
        });
}

}  // namespace qel
