/*
 * Takes a point through its fight: enter() plays the story and asks the server for a battle,
 * begin() builds the screen and hands it to ServerFight, and showResult() opens the popup for a
 * victory or defeat. ServerFight calls back to send the result, to play the story after a victory
 * and to show results that arrive late. At a hard point the server's answer to the first battle
 * can carry the next one, which goes through begin() again. `_defeated` carries the fallen heroes
 * from one battle to the next.
 */
#include "qel/gameplay/stage/controller/StageFights.h"

#include <algorithm>
#include <utility>

#include "config/ConfigReader.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/battle/extensions/BattleBuilder.h"
#include "qel/battle/extensions/StageGuides.h"
#include "qel/battle/view/LastBattle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/guide/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/controller/PointSummary.h"
#include "qel/gameplay/stage/controller/StageStories.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/gameplay/stage/service/StageService.h"

namespace qel {

namespace {

using namespace protocol::stage;

// Accepts null, because pointOf() finds no point for an unknown id; such a result is sent as that
// of an ordinary fight.
bool takesTwoTeams(const BaseStagePoint* point) { return point && point->getType() == StageType::kHard; }

StageWin winOf(const std::string& pointId, const FinishedStage& end) {
  return {pointId, end.stars, end.rewards.read(), end.firstRewards.read(), end.exp};
}

}  // namespace

StageFights::StageFights(Client& client)
    : Actor(client),
      _fight(client, {.name = "StageResult",
                      .finish =
                          [this](const Value& result, auto answered, auto failed) {
                            // Only the point's id travels with the result, in the `params` set by
                            // begin(), so the kind of request is worked out from it again.
                            const bool isHard = takesTwoTeams(pointOf(result));
                            get<StageService>().send(isHard ? kFinishHardStage : kFinishStage,
                                                     readFields<protocol::FightReport>(result), std::move(answered),
                                                     std::move(failed));
                          },
                      .late = [this](const auto& verdict) { showLateWin(verdict); },
                      .before = [this](const auto& verdict, auto then) { beforeResult(verdict, std::move(then)); }}) {
  // `_entering` is otherwise cleared only when the story before the fight hands over. If a scene
  // fails and that never happens, the flag would block each later enter().
  mapEvent(EVT_SCENE_FAILED, [this](const None&) { _entering = false; });
}

const BaseStagePoint* StageFights::pointOf(const Value& result) const {
  return world().get<Stages>().getPointById(result["pointId"].view());
}

void StageFights::enter(const std::string& pointId, int firstTeam) {
  const BaseStagePoint* point = world().get<Stages>().getPointById(pointId);
  if (!point || !_fight.mayBegin()) return;
  // Ignores a second tap while the story before the fight begins, because it would pay twice.
  if (std::exchange(_entering, true)) return;
  // Heroes may be left here from a hard point whose second battle never reached its result. They
  // must not count in this fight.
  _defeated.clear();
  // Decided once, before the story, so that the request to the server and the battle that begin()
  // builds agree on whether the fight is guided.
  const bool guided = wantsGuide(client(), pointId);
  get<StageStories>().beforeFight(*point, bind([=, this, mapId = point->getOwner().getId()] {
    _entering = false;
    const auto entered = bind([=, this](const Value& data) { begin(pointId, data, guided); });
    if (takesTwoTeams(point))
      get<StageService>().ask(kEnterHardStage, {mapId, pointId, firstTeam}, entered);
    else
      get<StageService>().ask(kEnterStage, {mapId, pointId, guided}, entered);
  }));
}

// Starts one battle from the server's data, of which this method reads "team" and "playerData". It
// serves the first battle as well as the next one at a hard point, which showResult() and
// offerNext() start without a guide.
void StageFights::begin(const std::string& pointId, const Value& battle, bool guided) {
  const BaseStagePoint& point = *world().get<Stages>().getPointById(pointId);
  const auto* hard = dynamic_cast<const HardStagePoint*>(&point);
  const int team = battle["team"].asInt();
  // The point's row. For a hard point it has only the enemies and the scenery of the team that fights now.
  const Value row = hard ? hard->getSide(team) : point.getConfig();
  // The battle's rules come from the point's own row even at a hard point, while the background
  // and the enemies come from `row`, the side of the team that fights now.
  BattlePlay screen = _fight.screen(point.getConfig()["StageBattleConfig"].view(), row["Background"].view());
  setOptions(point, screen.options);
  // Boss fights have their own music.
  if (point.isBoss()) screen.options.music = "Mus_Battle_4";
  if (hard) {
    screen.options.music = "Mus_Battle_2";
    screen.options.title += " \u00B7 " + hard->getTeamNameByIndex(team);
    screen.options.conditions = {text(world().config().row<"StageHardRule">(row["BuffSkill"].view())["Desc"].view())};
  }
  BattleSetup setup = stageBattle(world(), row, battle["playerData"]);
  // These texts are appended only now, because the hard point's branch above assigns the whole
  // list and would drop them.
  for (const std::string& end : unusualEnds(world(), row)) screen.options.conditions.push_back(end);
  screen.back = Route::to(kStageView, {.mapId = point.getOwner().getId()});
  screen.loading = point.getConfig()["LoadingBorad"];
  screen.opened = bind([this](BattleScreen& battle) { followGuide(client(), battle); });
  screen.ready = bind([=, this](BattleScreen& battle) {
    get<StageStories>().insideFight(*world().get<Stages>().getPointById(pointId), battle);
  });
  _fight.play({.screen = std::move(screen),
               .setup = std::move(setup),
               .battle = battle,
               .guide = guided ? stageGuide(row) : BattleSimulator::Wrap(),
               .params = Value::map({{"pointId", pointId}}),
               .done = [=, this](const Value& data, auto) { showResult(pointId, readFields<FinishedStage>(data)); }});
}

void StageFights::setOptions(const BaseStagePoint& point, BattleOptions& options) const {
  ConfigReader& config = world().config();
  options.title = world().get<Stages>().pointNumber(point) + "  " + point.getName();
  if (point.getConfig()["NewBeeTips"].number() == 1)
    options.reminder = {config.constant("NewGuide_Battle_Time_1").number(5),
                        config.constant("NewGuide_Battle_Time_2").number(5)};
  // The bar is hidden only at a point that isn't won yet and isn't kBarPoint itself, and only as
  // long as kBarPoint still wants its guide.
  options.bar = point.getId() == kBarPoint || point.isPass() || !wantsGuide(client(), kBarPoint);
  for (const Value& condition : point.getConfig()["StarCondition"].items())
    options.stars.push_back(starText(world(), condition));
  // Leaving costs what isn't given back: a point that costs 12 and returns 10 shows 2. If
  // everything is returned, there is no text.
  const std::int64_t lost = point.getCostEnergy() - point.getConfig()["StaminaBack"].integer();
  if (lost > 0) options.leavingCosts = text("Stage_LeavingCosts", Value::map({{"num", lost}}));
  const auto rules = config.row<"BattleConfig">(point.getConfig()["StageBattleConfig"].view());
  // SkipMode 2: the battle can be skipped only when all stars are won.
  if (rules["IsSkip"]["SkipMode"].integer() == 2)
    options.skipButton.shown = point.getStarCount() == point.getTotalStarCount();
}

// The result waits for `then`, so each path has to pass it on or call it. A late result with a
// next battle is handled first, so no victory story is played before the second team's fight is
// offered.
void StageFights::beforeResult(const ServerFight::Verdict& verdict, std::function<void()> then) {
  const BaseStagePoint* point = pointOf(verdict.params);
  const auto end = readFields<FinishedStage>(verdict.data);
  if (verdict.late && end.next) return offerNext(verdict, std::move(then));
  if (!point || end.stars == 0) return then();
  get<StageStories>().afterVictory(*point, std::move(then));
}

void StageFights::offerNext(const ServerFight::Verdict& verdict, std::function<void()> then) {
  // The lambda copies the verdict, since the answer comes after this method has returned. `then`
  // runs for both answers, and before begin(), so that the old fight is finished when the next one
  // starts.
  popup(kAlertView,
        {.title = text("Stage_LateWin"),
         .content = text("Stage_LateWin_Next"),
         .okText = text("Stage_LateWin_GoOn"),
         .cancelText = text("Stage_LateWin_Stay"),
         .sureBtn = true,
         .cancelBtn = true,
         .notMaskClose = true},
        [=, this](const AlertAnswer& answer) {
          then();
          if (answer.response == AlertResponse::kOK) begin(verdict.params["pointId"].text(), verdict.data["next"]);
        });
}

void StageFights::showLateWin(const ServerFight::Verdict& verdict) {
  const StageWin win = winOf(verdict.params["pointId"].text(), readFields<FinishedStage>(verdict.data));
  if (win.stars == 0) return;
  // The popup shows the rewards of the first victory and the usual ones as one list.
  const Rewards rewards = RewardSystem::mergeRewards({win.firstRewards, win.rewards});
  const std::string title = text("Stage_LateWin");
  const auto showLevelup = [this](const auto&) { get<DevelopSystem>().popupPlayerLevelup(); };
  if (!rewards.empty())
    return popup(kGetRewardView, {.rewards = rewards, .title = title, .desc = text("Stage_LateWin_Desc")}, showLevelup);
  // Without rewards the player is only told by name which point was won. Either popup is followed
  // by the one for a new level.
  const std::string name = world().get<Stages>().getPointById(win.pointId)->getName();
  popup(kAlertView,
        {.title = title, .content = text("Stage_LateWin_Counts", Value::map({{"name", name}})), .sureBtn = true},
        showLevelup);
}

void StageFights::showResult(const std::string& pointId, const FinishedStage& end) {
  auto& defeated = get<LastBattle>().fallen;
  // Heroes of the first battle go in front of those of the second: if A fell first and B later,
  // the rival's list becomes A, B. exchange() empties `_defeated`, so they are added once only.
  for (const auto& [rival, heroes] : std::exchange(_defeated, {}))
    defeated[rival].insert(defeated[rival].begin(), heroes.begin(), heroes.end());
  if (end.next) {
    // At a hard point the second team fights after the victory of the first.
    _defeated = defeated;
    return begin(pointId, *end.next);
  }
  // Zero stars means a defeat; any star opens the victory popup.
  if (end.stars > 0) return popup(kStageWinView, winOf(pointId, end));
  popup(kNewStageLoseView, {.hp = end.hp, .hpTotal = end.hpTotal, .pointId = pointId});
}

}  // namespace qel
