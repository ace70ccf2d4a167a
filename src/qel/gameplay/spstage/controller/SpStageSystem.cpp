#include "qel/gameplay/spstage/controller/SpStageSystem.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/base/AlertView.h"
#include "qel/battle/controller/PerformedCombos.h"
#include "qel/battle/extensions/ResourceBattle.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/spstage/api.h"
#include "qel/gameplay/spstage/service/SpStageService.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

using namespace protocol::spstage;

namespace {

constexpr const char* kAutoKey = "SpStage_Auto";
constexpr const char* kSpeedKey = "SpStage_Speed";  // in hundredths

SpStageFinish finishOf(const std::string& pointId, const Value& data) {
  SpStageFinish finish = readFields<SpStageFinish>(data);
  finish.pointId = pointId;
  return finish;
}

}  // namespace

bool SpStageSystem::hasRedPoint() const {
  const std::vector<std::string>& all = _shows.getStageIds();
  return std::any_of(all.begin(), all.end(), [this](const std::string& id) { return _shows.hasRedPoint(id); });
}

bool SpStageSystem::hasTimes(const std::string& pointId) {
  const bool left = _shows.getStageLeaveTime(_shows.getStageOf(pointId)) > 0;
  if (!left) showTip(text("StageSp_Done"));
  return left;
}

void SpStageSystem::requestEnterSpStage(const std::string& pointId) {
  if (!hasTimes(pointId) || !mayFight(client())) return;
  get<SpStageService>().request(kEnterSpStage, Value::map({{"pointId", pointId}}), bind([=, this](const Value& answer) {
                                  if (Service::succeeded(answer)) begin(pointId, answer["data"]);
                                }));
}

/// What all fights there look like, fought or watched.
BattleOptions SpStageSystem::optionsOf(const std::string& pointId) const {
  const Value& point = _shows.getPointConfig(pointId);
  const Value& background = world().config().getRecordById("Background", point["Background"].view());
  BattleOptions options;
  takeBattleConfig(world().config().getRecordById("BattleConfig", point["StageBattleConfig"].view()), options);
  options.place = background["BackgroundPic"].text();
  options.music = background["BackgroundMusic"].text();
  options.title =
      text(_shows.getConfig(_shows.getStageOf(pointId))["Name"].view()) + " " + point["Difficulty"].text();
  options.speed = client().storage().integer(kSpeedKey, 100) / 100.0;
  return options;
}

void SpStageSystem::begin(const std::string& pointId, const Value& battle) {
  const Value& point = _shows.getPointConfig(pointId);
  const std::string stage = _shows.getStageOf(pointId);
  _pointId = pointId;
  _answer.reset();
  _seen = false;
  LocalStorage& storage = client().storage();
  const BattleSeeds seeds{battle["logicSeed"].integer(), battle["dataSeed"].integer()};
  BattlePlay play{.session = std::make_shared<BattleSession>(
                      resourceBattle(world(), point, battle["playerData"], _shows.getStageBuff(stage)), seeds,
                      BattleSession::Sends::Inputs)};
  play.options = optionsOf(pointId);
  play.options.conditions = {text(_shows.getConfig(stage)["Rule"].view())};
  if (const std::string number = get<EventPointsSystem>().beginCombo(battle["comboArt"]); !number.empty())
    play.options.conditions.push_back(number);
  takeAuto(client(), storage.boolean(kAutoKey), play.options);
  play.speedChanged = [&storage](double speed) { storage.set(kSpeedKey, static_cast<int>(speed * 100)); };
  play.autoChanged = [&storage](bool on) { storage.set(kAutoKey, on); };
  play.decided = bind([=, this](BattleSession& session) {
    _combos = performedCombos(session.records(), world().get<Player>().getRid());
    const Value params =
        Value::map({{"pointId", pointId}, {"battle", seeds.logic}, {"resultData", session.resultSummary()}});
    const auto answered = [this](const Value& answer) {
      _answer = answer;
      tryDisplayResult();
    };
    get<SpStageService>().request(kFinishSpStage, params, bind(answered), bind([=] { answered({}); }));
  });
  play.seen = bind([this](const BattleEnd&) {
    _seen = true;
    tryDisplayResult();
  });
  playBattle(client(), std::move(play));
}

/// Once the server has answered and the last bow was seen.
void SpStageSystem::tryDisplayResult() {
  if (!_seen || !_answer) return;
  const Value answer = *std::exchange(_answer, std::nullopt);
  _seen = false;
  const auto back = [this] {
    leaveBattle(client(), Route::to(kSpStagePointView, {_shows.getStageOf(_pointId), _pointId}));
  };
  if (!answer.isNull() && Service::succeeded(answer))
    return popup(kSpStageFinishView, finishOf(_pointId, answer["data"]),
                 [this, back](const None&) { get<EventPointsSystem>().checkComboEvent(_combos, back); });
  popup(kAlertView, {.title = text("Stage_NoResult"), .content = text("StageSp_NoResult"), .sureBtn = true},
        [back](const AlertAnswer&) { back(); });
}

void SpStageSystem::settle(int opcode, const std::string& pointId) {
  if (!hasTimes(pointId)) return;
  get<SpStageService>().request(static_cast<Opcode>(opcode), Value::map({{"pointId", pointId}}),
                                bind([=, this](const Value& answer) {
                                  if (!Service::succeeded(answer)) return;
                                  const SpStageFinish finish = finishOf(pointId, answer["data"]);
                                  if (opcode == kQuickChallenge) dispatch(EVT_QUICKCHALLENGE_SUCC, finish);
                                  popup(kSpStageFinishView, finish);
                                }));
}

void SpStageSystem::requestSweepSpStage(const std::string& pointId) { settle(kSweepSpStage, pointId); }
void SpStageSystem::requestQuickChallenge(const std::string& pointId) { settle(kQuickChallenge, pointId); }

void SpStageSystem::requestOpenSpProgressReward(const std::string& boxId) {
  get<SpStageService>().request(
      kOpenSpProgressReward, Value::map({{"targetProgress", boxId}}), bind([=, this](const Value& answer) {
        if (!Service::succeeded(answer)) return;
        const Value& event = world().config().getDataByNameIdAndKey("StageSpProgress", boxId, "Event");
        if (event["type"].view() == "BUFF") return popup(kSpStageGetBuffRewardView, {boxId});
        popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["rewards"])});
      }));
}

void SpStageSystem::requestGetBestReports(const std::string& pointId,
                                          std::function<void(std::vector<BestReport>)> done) {
  get<SpStageService>().request(kGetBestReports, Value::map({{"pointId", pointId}}),
                                bind([done = std::move(done)](const Value& answer) {
                                  if (Service::succeeded(answer))
                                    done(readFields<std::vector<BestReport>>(answer["data"]["bestReports"]));
                                }));
}

void SpStageSystem::requestWatchSpReport(const std::string& pointId, const std::string& rid) {
  if (!mayFight(client())) return;
  get<SpStageService>().request(
      kWatchSpReport, Value::map({{"pointId", pointId}, {"rid", rid}}), bind([=, this](const Value& answer) {
        if (!Service::succeeded(answer)) return;
        BattlePlay play{.options = optionsOf(pointId)};
        play.back = Route::to(kSpStagePointView, {_shows.getStageOf(pointId), pointId});
        watchBattle(client(), answer["data"]["records"], std::move(play));
      }));
}

}  // namespace qel
