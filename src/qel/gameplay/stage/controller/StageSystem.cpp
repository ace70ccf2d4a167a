#include "qel/gameplay/stage/controller/StageSystem.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/recruit/Recruit.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/stage/controller/DailySilence.h"
#include "qel/gameplay/stage/controller/PointOffer.h"
#include "qel/gameplay/stage/controller/StageFights.h"
#include "qel/gameplay/stage/model/StagePoints.h"
#include "qel/gameplay/stage/service/StageService.h"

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

bool StageSystem::hasTries(const BaseStagePoint& point) {
  const auto* elite = dynamic_cast<const EliteStagePoint*>(&point);
  if (!elite || elite->getChallengeTimes() > 0) return true;
  const Value& price =
      world().config().constant("BuyEliteTimes_Cost").at(static_cast<std::size_t>(elite->getResetTimes()));
  if (price.isNull()) return showTip(text("Stage_NoMoreTries")), false;
  popup(kAlertView,
        {.content = text("Stage_BuyTries", Value::map({{"num", price.integer()}})), .sureBtn = true, .cancelBtn = true},
        [this, id = point.getId(), price = price.integer()](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK &&
              get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, price, Shortage::Source))
            requestResetPointTimes(id);
        });
  return false;
}

bool StageSystem::canPay(const BaseStagePoint& point) {
  return get<BagSystem>().checkCostEnough(CurrencyIdKind::kPower, point.getCostEnergy(), Shortage::Source);
}

void StageSystem::requestEnter(const std::string& pointId) {
  const BaseStagePoint* point = getPointById(pointId);
  if (!point) return;
  if (const Unlock unlock = point->isUnlock(); !unlock) return showTip(unlock.tip);
  if (get<DevelopSystem>().getTeamBook().activeTeam(teamTypeOf(*point)).empty()) return showTip(text("Stage_NoTeam"));
  if (!hasTries(*point) || !canPay(*point)) return;
  const auto enter = [this, pointId] { get<StageFights>().enter(pointId); };
  const double needed = point->getRecommendCombat();
  const double own = PointOffer::of(world(), *point).ownCombat;
  if (own >= needed * world().config().constant("Stage_WeakTeam").number() || isSilentToday(client(), kWeakTeamKey))
    return enter();
  const auto number = [](double combat) { return GameStyle::amountText(static_cast<std::int64_t>(combat)); };
  const std::optional<GrowthTip> help = getGrowthTip(*point);
  popup(kAdventureWeakTipView,
        {.content = text("Stage_WeakTeam_Tip", Value::map({{"needed", number(needed)}, {"own", number(own)}})),
         .okText = text("Stage_WeakTeam_Go"),
         .cancelText = help ? text(help->name) : "",
         .key = kWeakTeamKey},
        [this, enter, help](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) enter();
          if (answer.response == AlertResponse::kCancel && help) openLink(help->url);
        });
}

void StageSystem::requestWipe(const std::string& pointId, int times, const WipeTarget& target) {
  const BaseStagePoint* point = getPointById(pointId);
  if (!point || !hasTries(*point) || !canPay(*point)) return;
  Value params = placeOf(*point);
  params.set("wipeTimes", times);
  const std::int64_t missing = target.needCount - get<BagSystem>().getItemCount(target.id);
  if (!target.id.empty() && missing > 0) params.set("targetItem", target.id), params.set("targetNum", missing);
  get<StageService>().request(
      kWipeStage, params, bind([=, this](const Value& answer) {
        if (!Service::succeeded(answer)) return;
        StageWipe wipe = readFields<StageWipe>(answer["data"]);
        wipe.pointId = pointId, wipe.wipeTimes = times, wipe.wipeTarget = target;
        // A level that came along is told by what it brought, not by what the runs cost.
        get<DevelopSystem>().resetOldPower(getPointById(pointId)->getCostEnergy() * std::ssize(wipe.rewardItems));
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

std::optional<GrowthTip> StageSystem::getGrowthTip(const BaseStagePoint& point) const {
  std::vector<GrowthTip> tips = getFailedShowFuncList(point.getId(), teamTypeOf(point));
  if (tips.empty() || !tips.front().now) return {};
  return std::move(tips.front());
}

std::vector<GrowthTip> StageSystem::getFailedShowFuncList(std::string_view pointId, std::string_view teamType) const {
  const std::string type(teamType.empty() ? TeamType::kMain : teamType);
  const HeroSystem& heroes = get<HeroSystem>();
  struct Way {
    const char* function;  // of "UnlockSystem"; "" is always open
    const char* name;
    std::string url;
    bool now;
  };
  // A page of the hero's screen, and there the first of the team who can use it.
  const auto page = [&](const char* function, const char* name, int tab,
                        bool (HeroSystem::*can)(std::string_view) const) {
    const auto& owned = heroes.getOwnHeroIds();
    const Team& team = get<DevelopSystem>().getTeamBook().activeTeam(type);
    const auto who = std::find_if(owned.begin(), owned.end(),
                                  [&](const std::string& id) { return team.isInTeam(id) && (heroes.*can)(id); });
    const std::string url = "view://StrengthenView&viewType=push&tabType=" + std::to_string(tab);
    return who == owned.end() ? Way{function, name, url, false} : Way{function, name, url + "&id=" + *who, true};
  };
  const BaseStagePoint* point = getPointById(pointId);
  const int tab = point && point->getType() == StageType::kElite ? 2 : 1;
  const Way ways[] = {
      {"", "Stage_Tip_Team", "view://TeamEmbattleMainView&viewType=push&tabType=" + std::to_string(tab),
       get<DevelopSystem>().isCanEmbattle(type)},
      page("Hero_LevelUp", "Stage_Tip_Level", 2, &HeroSystem::hasRedPointByLevel),
      page("Hero_Quality", "Stage_Tip_Quality", 3, &HeroSystem::hasRedPointByQuality),
      page("Hero_Skill", "Stage_Tip_Skill", 4, &HeroSystem::hasRedPointBySkill),
      {"Draw_Hero", "Stage_Tip_Draw", "view://recruitHeroView&viewType=push", Recruit(world()).hasRedPoint()},
      page("Hero_StarUp", "Stage_Tip_Star", 5, &HeroSystem::hasRedPointByStar),
  };
  std::vector<GrowthTip> tips;
  for (const bool now : {true, false})
    for (const Way& way : ways) {
      const std::string function = way.function;
      if (way.now != now || tips.size() == 3) continue;
      if (!function.empty() && !SystemKeeper(world()).isUnlock(function)) continue;
      if (!client().views().find(Route::fromLink(way.url)->view)) continue;
      const std::string icon =
          function.empty() ? "heroes" : world().config().getDataByNameIdAndKey("UnlockSystem", function, "Icon").text();
      tips.push_back({icon, way.name, way.url, now});
    }
  return tips;
}

}  // namespace qel
