#include "qel/gameplay/stage/controller/StageFights.h"

#include "config/ConfigReader.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/GameServerAgent.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/extensions/StageGuides.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/guide/api.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/controller/PointOffer.h"
#include "qel/gameplay/stage/controller/StageStories.h"
#include "qel/gameplay/stage/model/StagePoints.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/gameplay/stage/service/StageService.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

namespace {

using namespace protocol::stage;

constexpr const char* kAutoKey = "Battle_Auto";
constexpr const char* kSpeedKey = "Battle_Speed";  // in hundredths

bool takesTwoTeams(const BaseStagePoint& point) { return point.getType() == StageType::kHard; }

/// `row` as the fighting team meets it.
BattleOptions battleOptions(const BaseStagePoint& point, const Value& row, World& world, const LocalStorage& storage) {
  const Value& background = world.config().getRecordById("Background", row["Background"].view());
  BattleOptions options;
  options.place = background["BackgroundPic"].text();
  options.music = background["BackgroundMusic"].text();
  options.title = world.get<Stages>().pointNumber(point) + "  " + point.getName();
  if (point.getConfig()["NewBeeTips"].number() == 1)
    options.reminder = {world.config().constant("NewGuide_Battle_Time_1").number(5),
                        world.config().constant("NewGuide_Battle_Time_2").number(5)};
  options.speed = storage.integer(kSpeedKey, 100) / 100.0;
  for (const Value& condition : point.getConfig()["StarCondition"].items())
    options.stars.push_back(starText(world, condition));
  const Value& rules = world.config().getRecordById("BattleConfig", point.getConfig()["StageBattleConfig"].view());
  takeBattleConfig(rules, options);
  // 2: only where no star is left to win.
  if (rules["IsSkip"]["SkipMode"].integer() == 2)
    options.skipButton.shown = point.getStarCount() == point.getTotalStarCount();
  return options;
}

StageWin winOf(const std::string& pointId, const Value& data) {
  StageWin win = readFields<StageWin>(data);
  win.pointId = pointId;
  return win;
}

}  // namespace

StageFights::StageFights(Client& client) : Actor(client), _kept(client, "StageResult") {
  mapEvent(EVT_VIEW_SHOWN, &StageFights::sendKeptResult);
}

void StageFights::enter(const std::string& pointId, int firstTeam) {
  const BaseStagePoint* point = world().get<Stages>().getPointById(pointId);
  if (!point) return;
  if (!mayFight(client())) return;
  if (std::exchange(_entering, true)) return;  // a second tap while the story begins would pay twice
  const bool guided = wantsGuide(client(), point->getConfig()["StageGuide"].text());
  Value params = Value::map({{"mapId", point->getOwner().getId()}, {"pointId", pointId}, {"guided", guided}});
  if (takesTwoTeams(*point)) params.set("selectIndex", firstTeam);
  const Opcode opcode = takesTwoTeams(*point) ? kEnterHardStage : kEnterStage;
  get<StageStories>().beforeFight(*point, bind([=, this] {
    _entering = false;
    get<StageService>().request(opcode, params, bind([=, this](const Value& answer) {
                                  if (Service::succeeded(answer)) begin(pointId, answer["data"], guided);
                                }));
  }));
}

void StageFights::begin(const std::string& pointId, const Value& battle, bool guided) {
  const BaseStagePoint& point = *world().get<Stages>().getPointById(pointId);
  const BattleSeeds seeds{battle["logicSeed"].integer(), battle["dataSeed"].integer()};
  _fighting = true;
  _pointId = pointId;
  _mapId = point.getOwner().getId();
  _answer.reset();
  _seen = false;
  LocalStorage& storage = client().storage();
  const auto* hard = dynamic_cast<const HardStagePoint*>(&point);
  const int team = static_cast<int>(battle["team"].integer());
  const Value row = hard ? hard->getSide(team) : point.getConfig();
  BattleOptions options = battleOptions(point, row, world(), storage);
  takeAuto(client(), storage.boolean(kAutoKey), options);
  if (hard) {
    options.title += " \u00B7 " + hard->getTeamNameByIndex(team);
    options.conditions = {
        text(world().config().getRecordById("StageHardRule", row["BuffSkill"].view())["Desc"].view())};
  }
  if (guided) options.rivalEnergy = true;  // what it speaks of has to be seen
  playBattle(client(),
             {.session = std::make_shared<BattleSession>(stageBattle(world(), row, battle["playerData"]), seeds,
                                                         BattleSession::Sends::Inputs,
                                                         guided ? stageGuide(row) : BattleSimulator::Wrap()),
              .options = std::move(options),
              .opened = bind([this](BattleScreen& battle) { followGuide(client(), battle); }),
              .ready = bind([=, this](BattleScreen& battle) {
                get<StageStories>().insideFight(*world().get<Stages>().getPointById(pointId), battle);
              }),
              .decided = bind([=, this](BattleSession& session) {
                report({pointId, seeds.logic, session.resultSummary()});
              }),
              .seen = bind([this](const BattleEnd&) {
                _seen = true;
                tryDisplayResult();
              }),
              .speedChanged = [&storage](double speed) { storage.set(kSpeedKey, static_cast<int>(speed * 100)); },
              .autoChanged = [&storage](bool on) { storage.set(kAutoKey, on); }});
}

// --- the result's way to the server

Opcode StageFights::finishing(std::string_view pointId) const {
  const BaseStagePoint* point = world().get<Stages>().getPointById(pointId);
  return point && takesTwoTeams(*point) ? kFinishHardStage : kFinishStage;
}

void StageFights::report(const Result& result) {
  const Value params = writeFields(result);
  _kept.keep(params);
  const auto answered = [this](const Value& answer) {
    _answer = answer;
    tryDisplayResult();
  };
  get<StageService>().request(finishing(result.pointId), params, bind([=, this](const Value& answer) {
                                _kept.forget();
                                answered(answer);
                              }),
                              bind([=] { answered({}); }));
}

void StageFights::sendKeptResult() {
  if (_fighting || _sending) return;
  const Value params = _kept.left();
  if (params.isNull()) return;
  _sending = true;
  get<StageService>().request(finishing(params["pointId"].view()), params, bind([=, this](const Value& answer) {
                                const std::string pointId = params["pointId"].text();
                                const Value& next = answer["data"]["next"];
                                if (!next.isNull() && !_fighting) return offerNext(pointId, next);
                                _sending = false;
                                _kept.forget();
                                if (Service::succeeded(answer)) showLateWin(winOf(pointId, answer["data"]));
                              }),
                              bind([this] { _sending = false; }), Service::Waiting::Hidden);
}

void StageFights::offerNext(const std::string& pointId, const Value& battle) {
  popup(kAlertView,
        {.title = text("Stage_LateWin"),
         .content = text("Stage_LateWin_Next"),
         .okText = text("Stage_LateWin_GoOn"),
         .cancelText = text("Stage_LateWin_Stay"),
         .sureBtn = true,
         .cancelBtn = true,
         .notMaskClose = true},
        [=, this](const AlertAnswer& answer) {
          _sending = false;
          _kept.forget();
          if (answer.response == AlertResponse::kOK) begin(pointId, battle);
        });
}

void StageFights::showLateWin(const StageWin& win) {
  if (win.stars == 0) return;
  const Rewards rewards = RewardSystem::mergeRewards({win.firstRewards, win.rewards});
  const std::string title = text("Stage_LateWin");
  if (!rewards.empty())
    return popup(kGetRewardView, {.rewards = rewards, .title = title, .desc = text("Stage_LateWin_Desc")});
  const std::string name = world().get<Stages>().getPointById(win.pointId)->getName();
  popup(kAlertView,
        {.title = title, .content = text("Stage_LateWin_Counts", Value::map({{"name", name}})), .sureBtn = true});
}

// --- the result on the screen

void StageFights::tryDisplayResult() {
  if (!_fighting || !_seen || !_answer) return;
  if (client().gameServer().link().state() == GameLink::State::Lost) return;  // the game begins anew, and then sends it
  const Value answer = *std::exchange(_answer, std::nullopt);
  if (!answer.isNull() && Service::succeeded(answer)) {
    _fighting = false;
    return showResult(answer["data"]);
  }
  // Nothing is known of the result yet, or the server saw another battle.
  const auto back = [this](const AlertAnswer&) {
    _fighting = false;  // only now: a kept result is not handed in over this message
    leaveBattle(client(), Route::to(kStageView, {.mapId = _mapId}));
  };
  popup(kAlertView,
        {.title = text("Stage_NoResult"),
         .content = text(answer.isNull() ? "Stage_NoResult_Later" : "Stage_NoResult_Refused"),
         .sureBtn = true},
        back);
}

void StageFights::showResult(const Value& data) {
  if (data.has("next")) return begin(_pointId, data["next"]);  // the other team's turn
  if (const StageWin win = winOf(_pointId, data); win.stars > 0)
    return get<StageStories>().afterVictory(*world().get<Stages>().getPointById(_pointId),
                                            bind([=, this] { popup(kStageWinView, win); }));
  StageLose lose = readFields<StageLose>(data);
  lose.pointId = _pointId;
  popup(kNewStageLoseView, lose);
}

}  // namespace qel
