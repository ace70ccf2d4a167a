#include "qel/gameplay/stage/controller/StageSystem.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/base/GetRewardView.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/stage/controller/DailySilence.h"
#include "qel/gameplay/stage/controller/PointOffer.h"
#include "qel/gameplay/stage/controller/StageFights.h"
#include "qel/gameplay/stage/model/StagePoints.h"
#include "qel/gameplay/stage/service/StageService.h"
#include "qel/utils/GameStyle.h"

namespace qel {

using namespace protocol::stage;

namespace {

constexpr const char* kWeakTeamKey = "StageWeakTeam_Time";

Value placeOf(const BaseStagePoint& point) {
  return Value::map({{"mapId", point.getOwner().getId()}, {"pointId", point.getId()}});
}

}  // namespace

bool StageSystem::isPointCanWipeOnce(std::string_view pointId) const {
  const BaseStagePoint* point = getPointById(pointId);
  return point && point->canWipeOnce();
}

int StageSystem::getSweepTimes(const BaseStagePoint& point) const {
  const auto affordable = static_cast<int>(get<BagSystem>().getPower() / std::max(1, point.getCostEnergy()));
  int most = 1;
  if (const auto* elite = dynamic_cast<const EliteStagePoint*>(&point)) {
    most = elite->getChallengeTimes();
  } else {
    for (const Value& step : world().config().constant("Stage_FastSweepTimes").items())
      if (world().get<Player>().getLevel() >= step["level"].number()) most = static_cast<int>(step["many"].integer());
  }
  return std::max(1, std::min(most, affordable));
}

bool StageSystem::canPay(const BaseStagePoint& point) {
  return get<BagSystem>().checkCostEnough(CurrencyIdKind::kPower, point.getCostEnergy(), Shortage::Source);
}

void StageSystem::requestEnter(const std::string& pointId) {
  const BaseStagePoint* point = getPointById(pointId);
  if (!point) return;
  if (const Unlock unlock = point->isUnlock(); !unlock) return showTip(unlock.tip);
  const bool elite = point->getType() == StageType::kElite;
  if (get<DevelopSystem>().getTeamBook().activeTeam(elite ? TeamType::kElite : TeamType::kMain).empty())
    return showTip(text("Stage_NoTeam"));
  if (!canPay(*point)) return;
  const auto enter = [this, pointId] { get<StageFights>().enter(pointId); };
  const double needed = point->getRecommendCombat();
  const double own = PointOffer::of(world(), *point).ownCombat;
  if (own >= needed * world().config().constant("Stage_WeakTeam").number() || isSilentToday(client(), kWeakTeamKey))
    return enter();
  const auto number = [](double combat) { return GameStyle::amountText(static_cast<std::int64_t>(combat)); };
  popup(kAdventureWeakTipView,
        {.content = text("Stage_WeakTeam_Tip", Value::map({{"needed", number(needed)}, {"own", number(own)}})),
         .okText = text("Stage_WeakTeam_Go"),
         .cancelText = {},
         .key = kWeakTeamKey},
        [enter](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) enter();
        });
}

void StageSystem::requestWipe(const std::string& pointId, int times, const WipeTarget& target) {
  const BaseStagePoint* point = getPointById(pointId);
  if (!point || !canPay(*point)) return;
  Value params = placeOf(*point);
  params.set("wipeTimes", times);
  const std::int64_t missing = target.needCount - get<BagSystem>().getItemCount(target.id);
  if (!target.id.empty() && missing > 0) params.set("targetItem", target.id), params.set("targetNum", missing);
  get<StageService>().request(kWipeStage, params, bind([=, this](const Value& answer) {
                                if (!Service::succeeded(answer)) return;
                                StageWipe wipe = readFields<StageWipe>(answer["data"]);
                                wipe.pointId = pointId, wipe.wipeTimes = times, wipe.wipeTarget = target;
                                dispatch(EVT_STAGE_WIPE_SUCC, wipe);
                              }));
}

void StageSystem::showRewards(const Value& answer) {
  if (Service::succeeded(answer)) popup(kGetRewardView, {.rewards = readFields<Rewards>(answer["data"]["rewards"])});
}

void StageSystem::requestOpenMapBox(const std::string& mapId, int stars) {
  get<StageService>().request(kObtainStarReward, Value::map({{"mapId", mapId}, {"stars", stars}}),
                              bind([this](const Value& answer) { showRewards(answer); }));
}

void StageSystem::requestOpenPointBox(const std::string& pointId) {
  if (const BaseStagePoint* point = getPointById(pointId))
    get<StageService>().request(kObtainBoxReward, placeOf(*point),
                                bind([this](const Value& answer) { showRewards(answer); }));
}

void StageSystem::requestResetPointTimes(const std::string& pointId) {
  if (const BaseStagePoint* point = getPointById(pointId))
    get<StageService>().request(kResetStageTimes, placeOf(*point), bind([this](const Value& answer) {
                                  if (Service::succeeded(answer)) dispatch(EVT_STAGE_RESETTIMES_SUCC);
                                }));
}

std::vector<GrowthTip> StageSystem::getFailedShowFuncList(std::string_view pointId, std::string_view teamType) const {
  const std::string type(teamType.empty() ? TeamType::kMain : teamType);
  const HeroSystem& heroes = get<HeroSystem>();
  const auto anyInTeam = [&](bool (HeroSystem::*can)(std::string_view) const) {
    const auto& owned = heroes.getOwnHeroIds();
    const Team& team = get<DevelopSystem>().getTeamBook().activeTeam(type);
    return std::any_of(owned.begin(), owned.end(),
                       [&](const std::string& id) { return team.isInTeam(id) && (heroes.*can)(id); });
  };
  struct Way {
    const char* function;  // of "UnlockSystem"; "" is always open
    const char* name;
    std::string url;
    bool helps;
  };
  const BaseStagePoint* point = getPointById(pointId);
  const int tab = point && point->getType() == StageType::kElite ? 2 : 1;
  const std::string hero = "view://StrengthenView&viewType=push&tabType=";
  const Way ways[] = {
      {"", "Stage_Tip_Team", "view://TeamEmbattleMainView&viewType=push&tabType=" + std::to_string(tab),
       get<DevelopSystem>().isCanEmbattle(type)},
      {"Hero_LevelUp", "Stage_Tip_Level", hero + "2", anyInTeam(&HeroSystem::hasRedPointByLevel)},
      {"Hero_Quality", "Stage_Tip_Quality", hero + "3", anyInTeam(&HeroSystem::hasRedPointByQuality)},
      {"Hero_Skill", "Stage_Tip_Skill", hero + "4", anyInTeam(&HeroSystem::hasRedPointBySkill)},
      {"Draw_Hero", "Stage_Tip_Draw", "view://recruitHeroView&viewType=push", Recruit(world()).hasRedPoint()},
      {"Hero_StarUp", "Stage_Tip_Star", hero + "5", anyInTeam(&HeroSystem::hasRedPointByStar)},
  };
  std::vector<GrowthTip> tips;
  for (const bool helping : {true, false})  // what can be done at once comes first
    for (const Way& way : ways) {
      const std::string function = way.function;
      if (way.helps != helping || tips.size() == 3) continue;
      if (!function.empty() && !SystemKeeper(world()).isUnlock(function)) continue;
      if (!client().views().find(Route::fromLink(way.url)->view)) continue;
      tips.push_back({function.empty() ? "heroes" : "asset/ui/unlock/icon_" + function + ".png", way.name, way.url});
    }
  return tips;
}

}  // namespace qel
