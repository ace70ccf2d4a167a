/*
 * Runs the special stages: fights, wins without a fight, boxes, best reports and replays. A
 * request first checks on the client what it can, then asks SpStageService, and the reply leads to
 * a battle or a popup. A real fight goes from requestEnterSpStage through begin to _fight, which
 * reports the result either to the handler given in begin or to the late one set in the
 * constructor. Both end in the same result popup. Which new points the player has seen is kept in
 * the client's notes, apart from the stage data.
 */
#include "qel/gameplay/spstage/controller/SpStageSystem.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/battle/extensions/ResourceBattle.h"
#include "qel/battle/view/LeaveQuestion.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/spstage/api.h"
#include "qel/gameplay/spstage/service/SpStageService.h"
#include "qel/utils/LocalStorage.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

using namespace protocol::spstage;

namespace {

// The point id is set after reading, because readFields makes the whole struct anew and the id is
// known from the request.
SpStageFinish finishOf(const std::string& pointId, const Value& data) {
  SpStageFinish finish = readFields<SpStageFinish>(data);
  finish.pointId = pointId;
  return finish;
}

}  // namespace

SpStageSystem::SpStageSystem(Client& client)
    : Actor(client),
      _spStages(client.world()),
      _fight(client, {.name = "SpStageResult",
                      .finish = ServerFight::by<SpStageService>(client, kFinishSpStage),
                      .late =
                          [this](const auto& outcome) {
                            // The late result has no begin() around it, so the point id comes from
                            // the params that begin handed to play.
                            popup(kSpStageFinishView, finishOf(outcome.params["pointId"].text(), outcome.data));
                            noteFought();
                          },
                      .kind = SettingBattleTypes::kSpStage}) {}

bool SpStageSystem::hasRedPoint() const {
  const std::vector<std::string>& all = _spStages.getStageIds();
  return std::ranges::any_of(all, [this](const std::string& id) { return _spStages.hasRedPoint(id); });
}

// The entrance and the stage itself keep separate notes, so seeing the news at one leaves it at
// the other. For "StageSp_Gold" the keys end in "_Entrance_StageSp_Gold" and "_StageSp_Gold".
std::string SpStageSystem::seenKey(News where, const std::string& stageId) const {
  return std::string("SpStage_showNewOpen") + (where == News::AtEntrance ? "_Entrance_" : "_") + stageId;
}

// News means that the newest unlocked point is above the noted one: with 2 noted and 3 unlocked it
// is true, and once 3 is noted it is false until a higher point opens.
bool SpStageSystem::isShowNewOpenPoint(News where, const std::string& stageId) const {
  return _spStages.getUnlockNewPoint(stageId) > notesOf(client()).integer(seenKey(where, stageId));
}

void SpStageSystem::setNewOpenPointSeen(News where, const std::string& stageId) {
  if (isShowNewOpenPoint(where, stageId))
    notesOf(client()).set(seenKey(where, stageId), _spStages.getUnlockNewPoint(stageId));
}

// Besides answering, it tells the player why not: when no times are left, a tip names the weekday
// of the next refresh. Callers can therefore just return on false.
bool SpStageSystem::hasTimes(const std::string& pointId) {
  const std::string stage = _spStages.getStageOf(pointId);
  if (_spStages.getStageLeaveTime(stage) > 0) return true;
  // The remaining time is added to the present time before the weekday is taken, so a refresh two
  // days after a Tuesday reads as Thursday.
  const std::int64_t back = world().get<TimeUtil>().now() + _spStages.getRefreshRemainTime(stage);
  const int day = TimeUtil::localDate(back).weekday;
  showTip(text("StageSp_Done", Value::map({{"day", text("Weekday_" + std::to_string(day))}})));
  return false;
}

void SpStageSystem::requestEnterSpStage(const std::string& pointId) {
  // The order matters for the message: without times left the tip appears and _fight is not asked
  // at all.
  if (!hasTimes(pointId) || !_fight.mayBegin()) return;
  get<SpStageService>().ask(kEnterSpStage, {pointId}, bind([=, this](const Value& data) { begin(pointId, data); }));
}

/// The battle screen of a point, for fights and for replays.
BattlePlay SpStageSystem::screenOf(const std::string& pointId) const {
  // Holds only what fights and replays share. The way back leads to the same point of the same
  // stage.
  const auto point = _spStages.getPointConfig(pointId);
  const std::string stage = _spStages.getStageOf(pointId);
  BattlePlay screen = _fight.screen(point["StageBattleConfig"].view(), point["Background"].view());
  screen.options.title = text(_spStages.getConfig(stage)["Name"].view()) + " " + point["Difficulty"].text();
  screen.back = Route::to(kSpStagePointView, {stage, pointId});
  return screen;
}

// Turns the server's reply into a battle. The rule text, the combo and the question before leaving
// are added here and not in screenOf, since a replay does without them.
void SpStageSystem::begin(const std::string& pointId, const Value& battle) {
  const std::string stage = _spStages.getStageOf(pointId);
  BattlePlay screen = screenOf(pointId);
  screen.options.conditions = {text(_spStages.getConfig(stage)["Rule"].view())};
  screen.options.chain = get<EventPointsSystem>().beginCombo(battle["comboArt"]);
  screen.leaving = askBeforeLeaving(*this, text("StageSp_Leave"));
  _fight.play({.screen = std::move(screen),
               .setup = resourceBattle(world(), _spStages.getPointConfig(pointId), battle["playerData"],
                                       _spStages.getStageBuff(stage)),
               .battle = battle,
               .params = Value::map({{"pointId", pointId}}),
               .done = [=, this](const Value& data, auto leave) {
                 // leave is passed on to the combo check, which starts only when the result popup
                 // has been answered. The tutorial note below does not wait for that.
                 popup(kSpStageFinishView, finishOf(pointId, data), [this, leave](const None&) {
                   get<EventPointsSystem>().checkComboEvent(_fight.session()->records(), leave);
                 });
                 noteFought();
               }});
}

/// Notes the tutorial about these fights as done, because the player has found them without help.
void SpStageSystem::noteFought() { get<StoryDirector>().getGuideAgent().saveGuideStep({"guide_spStage_battle"}); }

// Shared path of sweep and quick challenge, which differ only in the request and in the event. The
// arguments are captured by value, as the reply comes after this method has returned.
void SpStageSystem::finishWithoutFight(const Ask<OneSpPoint, SpFightResult>& ask, const std::string& pointId) {
  if (!hasTimes(pointId)) return;
  get<SpStageService>().ask(ask, {pointId}, bind([=, this](const SpFightResult& data) {
                              // The typed reply is written back to a Value so that finishOf can
                              // read it like the result of a fight; fields are matched by name.
                              const SpStageFinish finish = finishOf(pointId, writeFields(data));
                              // Only the quick challenge is announced to other listeners, and this
                              // happens before the popup opens.
                              if (ask == kQuickChallenge) dispatch(EVT_QUICKCHALLENGE_SUCC, finish);
                              popup(kSpStageFinishView, finish);
                            }));
}

void SpStageSystem::requestSweepSpStage(const std::string& pointId) { finishWithoutFight(kSweepSpStage, pointId); }
void SpStageSystem::requestQuickChallenge(const std::string& pointId) { finishWithoutFight(kQuickChallenge, pointId); }

void SpStageSystem::requestOpenSpProgressReward(const std::string& boxId) {
  get<SpStageService>().ask(kOpenSpProgressReward, {boxId}, bind([=, this](const Given& given) {
                              const Value& event = world().config().row<"StageSpProgress">(boxId)["Event"];
                              // A buff box has a popup of its own, and returning here skips both
                              // the tutorial step and the view of goods.
                              if (event["type"].view() == "BUFF") return popup(kSpStageGetBuffRewardView, {boxId});
                              get<StoryDirector>().getGuideAgent().saveGuideStep({"guide_spStage_box"});
                              popup(kGetRewardView, {.rewards = given.rewards.read()});
                            }));
}

void SpStageSystem::requestGetBestReports(const std::string& pointId,
                                          std::function<void(std::vector<BestReport>)> done) {
  get<SpStageService>().ask(kGetBestReports, {pointId},
                            bind([done = std::move(done)](const BestReports& best) { done(best.bestReports); }));
}

void SpStageSystem::requestWatchSpReport(const std::string& pointId, const std::string& rid) {
  // Replays need the client to be free for a battle, but they use up no times, so hasTimes is not
  // asked.
  if (!mayFight(client())) return;
  get<SpStageService>().ask(kWatchSpReport, {pointId, rid}, bind([=, this](const Value& data) {
                              watchBattle(client(), data["records"], screenOf(pointId));
                            }));
}

}  // namespace qel
