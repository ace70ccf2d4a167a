/*
 * Runs the tower on top of GridRun: it loads the floor, saves teams, opens battles and shows how
 * they ended. The constructor gives GridRun the view, the service and the requests to use, and the
 * overrides fill in what is special to the tower. _status holds a sweep that waits for the player:
 * takeState sets it from the server's answer, floorChanged empties it. Screens hear of new floors
 * and teams through events, which are sent after this state has been updated.
 */
#include "qel/gameplay/tower/controller/InfiniteTowerSystem.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "qel/base/Events.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/extensions/TowerBattle.h"
#include "qel/battle/view/LeaveQuestion.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/tower/service/InfiniteTowerService.h"
#include "qel/gameplay/tower/view/TowerViews.h"

namespace qel {

using namespace protocol::tower;

namespace {
// The key for whether the player has opened the tower today.
constexpr const char* kVisited = "enterInfiniteTower";
}  // namespace

InfiniteTowerSystem::InfiniteTowerSystem(Client& client)
    : GridRun(client, {.view = kInfiniteTowerView.name,
                       .keptResult = "InfiniteTowerResult",
                       .service = client.get<InfiniteTowerService>(),
                       .enter = kEnterInfiniteGame,
                       .actions = kSyncActions}),
      _floor({&client.world().config(), "InfinitiTowerStage"}) {
  effects().on(MythEffectType::kBattle, [this](const Value& effect, const EffectPlayback::Next& next) {
    // If the player has quickly tapped two enemies, only the popup for the first one opens.
    if (this->client().scene().popups().getViewCount() == 0)
      popup(kInfiniteTowerSingleBattleView, {.pos = effect["pos"].asInt()});
    // Called whether the popup opened or not, so that the playback of effects can go on.
    next();
  });
}

bool InfiniteTowerSystem::hasRedPoint() const { return !hasSeenToday(client(), kVisited); }

// The mark is set before the event, so that a listener who asks hasRedPoint during it gets the new
// answer.
void InfiniteTowerSystem::markVisit() {
  markSeenToday(client(), kVisited);
  dispatch(EVT_REDPOINT_REFRESH);
}

void InfiniteTowerSystem::tryEnter() {
  requestEnter([this] { push(kInfiniteTowerView); });
}

// Takes over a whole floor. The floor and _status are set before the event, because its listeners
// may read both. `lift` is a map only when there is something to tell about the way up; its
// messages are played last.
void InfiniteTowerSystem::takeState(const Value& answer) {
  const auto [state, lift] = readFields<Entered>(answer);
  takeFloor(state);
  _status = state["status"];
  dispatch(EVT_INFINITETOWER_SYNC_ACTIONS_SUCC, Value::map({{"d", Value::map({{"floor", state["cells"]}})}}));
  if (!lift.isMap()) return;
  Value told = lift["display"];
  const Value floor = Value::map({{"floor", lift["floor"]}});
  // Adds one message at most to those from the server. Rewards come first; without them a plain
  // tip names the floor, but not for floor 1. A lift to floor 5 without rewards gives the tip, one
  // to floor 1 adds nothing.
  if (!lift["rewards"].empty())
    told.push(Value::map(
        {{"type", MythEffectType::kReward}, {"reward", lift["rewards"]}, {"desc", text("Tower_LiftPays", floor)}}));
  else if (lift["floor"].integer() > 1)
    told.push(Value::map({{"type", MythEffectType::kTip}, {"text", text("Tower_Lift", floor)}}));
  effects().add(told);
}

void InfiniteTowerSystem::floorChanged(const Value& data) {
  // The server answers other actions only after the sweep was confirmed.
  _status = {};
  dispatch(EVT_INFINITETOWER_SYNC_ACTIONS_SUCC, data);
}

// The callback copies its arguments, as the answer can come after this call has returned. `done`
// runs last, after the event and the tip.
void InfiniteTowerSystem::requestTeamUp(const Team& team, bool notShowTip, std::function<void()> done) {
  get<InfiniteTowerService>().ask(kTeamUp, {team.toValue()}, bind([=, this](const TowerTeam&) {
                                    dispatch(EVT_INFINITETOWER_CHANGETEAM_SUCC);
                                    if (!notShowTip) showTip(text("MYTH_HAVE_SAVE_TEAM"));
                                    if (done) done();
                                  }));
}

void InfiniteTowerSystem::requestAutoTeamUp() {
  get<InfiniteTowerService>().ask(kAutoTeamUp, {}, bind([this](const TowerTeam&) {
                                    dispatch(EVT_INFINITETOWER_CHANGETEAM_SUCC);
                                    showTip(text("MYTH_HAVE_SAVE_TEAM"));
                                  }));
}

// --- fights

RowOf<"InfinitiTowerStage"> InfiniteTowerSystem::getStage(GridPos pos, int index) const {
  // A cell that is missing, empty or without an enemy gives an empty row, so callers can ask about
  // any position.
  const GridCell* cell = _floor.getGrid(pos);
  if (!cell || !cell->getElement() || !cell->getElement()->isEnemy()) return {};
  const Value& effect = cell->getElement()->getStateEffect();
  const Value& hats = effect["stages"];
  // With a list of stages, `index` counts from 1 and anything lower is taken as 1: index 3 reads
  // entry 2, index 0 reads entry 0. Without a list there is a single stage and `index` plays no
  // part.
  const Value& id = hats.isList() ? hats.at(static_cast<std::size_t>(std::max(index, 1) - 1)) : effect["stage"];
  return world().config().row<"InfinitiTowerStage">(id.view());
}

void InfiniteTowerSystem::fight(GridPos pos, int index, const Team& team, std::function<void()> begun) {
  beginFight(pos, index, team.toValue(), std::move(begun));
}

// Builds the battle from what the server has prepared: stage, floor and player data all come from
// its answer, not from the present floor. An answer without a prepared battle opens nothing.
void InfiniteTowerSystem::enterBattle(const Value& fight) {
  const Value& prepared = fight["battle"];
  if (!prepared.isMap()) return;
  const auto stage = world().config().requireRow<"InfinitiTowerStage">(prepared["enemyStageId"].view());
  const auto floor = prepared["floorLevel"].asInt();
  BattlePlay shown = battleScreen(stage);
  shown.options.title = text("Tower_Floor", Value::map({{"floor", floor}}));
  shown.back = Route::to(kInfiniteTowerView);
  shown.leaving = askBeforeLeaving(*this, text("Tower_LeaveFolds"));
  play(std::move(shown), towerBattle(world(), floor, stage["Id"].view(), prepared["playerData"]), fight);
}

// Both outcomes pass `leave` on to their popup as `closed`, so the way out waits until the player
// closes it. After a win only the heroes who are still alive are shown.
void InfiniteTowerSystem::showResult(const Value& res, std::function<void()> leave) {
  const Value& result = res["result"];
  if (result["win"].boolean()) {
    std::vector<std::string> heroes;
    for (const Value& unit : result["playerUnitStatus"].items())
      if (!unit["dead"].boolean()) heroes.push_back(unit["heroId"].text());
    return popup(kInfiniteTowerWinView, {.star = res["star"].asInt(),
                                         .heroes = std::move(heroes),
                                         .reward = readFields<Rewards>(res["reward"]),
                                         .closed = std::move(leave)});
  }
  // With free places in the team, more heroes would help, not growth.
  const InfiniteTower& tower = getInfiniteTower();
  // Compares the units that fought with the places on the floor. With 4 units and 6 places `full`
  // is false and the popup speaks of more room. With 6 of 6, or when the run is over and nobody is
  // left to add, it points to growth.
  const bool full = static_cast<int>(result["playerUnitStatus"].size()) >= tower.getPlaces() || tower.isOver();
  LostFight lost{.teamType = std::string(TeamType::kInfiniteTower),
                 .growthHelps = full,
                 .closed = std::move(leave),
                 .encourageText = full ? "Infinite_Tower_UI_7" : "Tower_MoreRoom"};
  // The health of all enemies is added up, the beaten ones included, while enemyCount takes only
  // those who still stand.
  for (const Value& enemy : result["enemyUnitStatus"].items()) {
    lost.hp += enemy["hp"].number();
    lost.hpTotal += enemy["hpMax"].number();
    lost.enemyCount += !enemy["dead"].boolean();
  }
  popup(kNewStageLoseView, lost);
}

}  // namespace qel
