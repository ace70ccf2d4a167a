/*
 * Stands between the campaign's screens and its model, server requests and fights. Requests to
 * fight or sweep are checked here first for an open point, a team, stamina and tries, as far as
 * each applies; fights then go on to StageFights, and most other requests to StageService, whose
 * answers end in popups or events. It also keeps a note on the device of heroes still to be
 * introduced. Another part builds tips for growing stronger: growthWays() supplies the ways,
 * tipFor() gives each an icon, a name and a route, and growthTips() limits and completes the list.
 */
#include "qel/gameplay/stage/controller/StageSystem.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <sstream>

#include "config/ConfigReader.h"
#include "qel/gameplay/adventure/api.h"
#include "qel/gameplay/common/DailySilence.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/Skill.h"
#include "qel/gameplay/develop/model/team/BattleMatrixRow.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/gameplay/develop/model/team/TeamRules.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/equip/api.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/practice/api.h"
#include "qel/gameplay/practice/model/StagePractices.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/stage/controller/PointSummary.h"
#include "qel/gameplay/stage/controller/StageFights.h"
#include "qel/gameplay/stage/controller/Suggestion.h"
#include "qel/gameplay/stage/model/EliteStagePoint.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/stage/service/StageService.h"
#include "qel/gameplay/strong/model/GrowthWays.h"
#include "qel/gameplay/team/api.h"
#include "qel/launch/api.h"
#include "qel/utils/LocalStorage.h"

namespace qel {

using namespace protocol::stage;

namespace {

constexpr const char* kWeakTeamKey = "StageWeakTeam_Time";
// The key of the note with the ids of the heroes whom the map has still to introduce.
constexpr const char* kNewHeroesKey = "NewHeroes";
// growthTips() stops at this number, and getFailedShowFuncList() trims back to it after adding a
// tip of its own.
constexpr std::size_t kMostTips = 3;

/// Adds to the route of a tip that it leaves the battle's scene, because tips are also shown after a fight.
Route leavingBattle(Route way) {
  way.scene = "mainScene";
  return way;
}

/// How a tip shows a way to grow stronger, and where it leads.
struct WayTip {
  GrowthWay::Kind kind;
  const char* icon;
  const char* name;
  // The page of the hero's screen, for ways that lead there.
  StrengthenViewType page = StrengthenViewType::kShow;
};
// tipFor() uses the row it finds without checking for the end of the table, so each kind that
// growthWays() can return needs a row here.
constexpr WayTip kWayTips[] = {
    {GrowthWay::Kind::Team, "heroes", "Stage_Tip_Team"},
    {GrowthWay::Kind::Level, "potion", "Stage_Tip_Level", StrengthenViewType::kLevel},
    {GrowthWay::Kind::Quality, "IM_QualityUp", "Stage_Tip_Quality", StrengthenViewType::kEvolution},
    {GrowthWay::Kind::Skill, "IR_SkillPoint", "Stage_Tip_Skill", StrengthenViewType::kSkill},
    {GrowthWay::Kind::Equip, "wardrobe", "Stage_Tip_Equip"},
    {GrowthWay::Kind::Star, "star", "Stage_Tip_Star", StrengthenViewType::kStar},
    {GrowthWay::Kind::Draw, "casting", "Stage_Tip_Draw"},
};

/// The route to the screen of the team that fights at a point, or in another mode.
Route wayToTeam(const BaseStagePoint* point, std::string_view teamType) {
  // A hard point is tested first, because its screen needs the point's id and not only the type of
  // the team. The cast of a null `point` gives null, so callers without a point fall through to
  // the team type.
  if (const auto* hard = dynamic_cast<const HardStagePoint*>(point))
    return Route::to(kHardStageEmbattleView, {hard->getId()});
  if (teamType == TeamType::kAdventure) return Route::to(kAdventureEmbattleView);
  if (teamType == TeamType::kMain || teamType == TeamType::kElite)
    return Route::to(kTeamEmbattleMainView, {.tabType = teamType == TeamType::kElite ? 2 : 1, .leavesWhenSaved = true});
  // For arenas the type of the team and the name of its environment are the same.
  return Route::to(kTeamEmbattleMainView,
                   {.teamType = std::string(teamType), .environment = std::string(teamType), .leavesWhenSaved = true});
}

// Joins the row for the kind of way with the route to its screen. A `point` of null is allowed and
// matters only for the route to the team.
GrowthTip tipFor(const GrowthWay& way, const BaseStagePoint* point, std::string_view teamType) {
  const WayTip& tip = *std::find_if(std::begin(kWayTips), std::end(kWayTips),
                                    [&](const WayTip& candidate) { return candidate.kind == way.kind; });
  const auto open = [&] {
    if (way.kind == GrowthWay::Kind::Team) return wayToTeam(point, teamType);
    if (way.kind == GrowthWay::Kind::Draw) return Route::to(kRecruitHeroView);
    if (way.kind == GrowthWay::Kind::Equip) return Route::to(kEquipView, {.id = way.heroId});
    // Level, quality, skill and star all lead to the hero's screen and differ only in the page
    // from the table.
    return Route::to(kStrengthenView, {.id = way.heroId, .tabType = static_cast<int>(tip.page)});
  };
  return {tip.icon, tip.name, leavingBattle(open()), way.gain};
}

OnePoint idsOf(const BaseStagePoint& point) { return {point.getOwner().getId(), point.getId()}; }

}  // namespace

StageSystem::StageSystem(Client& client) : Actor(client) {
  // Points that are already open at login are not new to the player.
  mapEvent(EVT_ENTER_GAME, [this](const None&) { stages().noteOpenPoints(); });
}

bool StageSystem::isPointCanWipeOnce(std::string_view pointId) const {
  const BaseStagePoint* point = getPointById(pointId);
  return point && point->canWipeOnce();
}

// Collects the points that pass `fit`, map by map, from the unlocked maps only. Maps and points
// are counted from 1. A map without a fitting point is left out, and an unknown stage type gives
// an empty list. `fit` is a plain function pointer, so only lambdas without captures can be
// passed.
std::vector<StageSystem::FastMap> StageSystem::fastMapsWith(std::string_view stageType,
                                                            bool (*fit)(const BaseStagePoint&)) const {
  std::vector<FastMap> maps;
  const BaseStage* stage = getStage(stageType);
  for (int index = 1; stage && index <= stage->getUnlockMapCount(); ++index) {
    FastMap entry{stage->getMapByIndex(index), {}};
    for (int i = 1; i <= entry.map->getPointCount(); ++i)
      if (const BaseStagePoint* point = entry.map->getPointByIndex(i); fit(*point)) entry.pointList.push_back(point);
    if (!entry.pointList.empty()) maps.push_back(std::move(entry));
  }
  return maps;
}

std::vector<StageSystem::FastMap> StageSystem::getFastSweepList(std::string_view stageType) const {
  std::vector<FastMap> maps = fastMapsWith(stageType, [](const BaseStagePoint& point) { return point.isPass(); });
  // Only points with all their stars can be swept, so they come first.
  for (FastMap& map : maps) std::ranges::stable_sort(map.pointList, std::greater{}, &BaseStagePoint::getStarCount);
  return maps;
}

std::vector<StageSystem::FastMap> StageSystem::getFastChallengeList(std::string_view stageType) const {
  // A point that was never won qualifies too, as long as it is open and has a star left to earn.
  return fastMapsWith(stageType, [](const BaseStagePoint& point) {
    return point.isUnlock().open && point.getStarCount() < point.getTotalStarCount();
  });
}

int StageSystem::getSmallSweep() const { return stages().sweeps().once; }

// Gives the smaller of what the rules allow and what the stamina pays for. With 50 stamina and a
// cost of 6, 8 sweeps are affordable, so a limit of 10 becomes 8; an elite point with 3 tries left
// gives 3. The result is at least 1 even when nothing is affordable, and requestWipe() then checks
// the stamina itself. The inner max() avoids a division by zero for a point without a cost.
int StageSystem::getBigSweep(const BaseStagePoint& point) const {
  const auto affordable = static_cast<int>(get<BagSystem>().getPower() / std::max(1, point.getCostEnergy()));
  const auto* elite = dynamic_cast<const EliteStagePoint*>(&point);
  const int mostElite = world().config().constant("EliteStage_FastSweepTimes").asInt();
  const int most = elite ? std::min(elite->getChallengeTimes(), mostElite) : stages().sweeps().many;
  return std::max(1, std::min(most, affordable));
}

// Has a side effect: when an elite point has no tries left, it opens the offer to buy more. It
// returns false even if the player then buys them, so the fight or sweep has to be requested
// again.
bool StageSystem::hasTries(const BaseStagePoint& point) {
  const auto* elite = dynamic_cast<const EliteStagePoint*>(&point);
  if (!elite || elite->getChallengeTimes() > 0) return true;
  offerTries(point);
  return false;
}

void StageSystem::offerTries(const BaseStagePoint& point) {
  // Only elite points may come here, since the cast to a reference throws for others; hasTries()
  // makes sure of that. A null price means that no more tries are sold.
  const Value& price = dynamic_cast<const EliteStagePoint&>(point).getResetPrice();
  if (price.isNull()) return showTip(text("Stage_NoMoreTries"));
  popup(kAlertView,
        {.content = text("Stage_BuyTries", Value::map({{"num", price.integer()}})),
         .sureBtn = true,
         .cancelBtn = true,
         .pays = true},
        [this, id = point.getId(), price = price.integer()](const AlertAnswer& answer) {
          // Whether the player has enough diamonds is checked only after the player agrees. The id
          // and the price are copied into the lambda, because the answer comes after this method
          // has returned.
          if (answer.response == AlertResponse::kOK &&
              get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, price, Shortage::Source))
            requestResetPointTimes(id);
        });
}

void StageSystem::noteNewHeroes(const Rewards& won) {
  LocalStorage notes = notesOf(client());
  // The note is a list separated by spaces. Adding A and then B gives " A B", and newHeroes()
  // splits at white space, so the leading space does no harm.
  for (const Reward& reward : won)
    if (reward.type == RewardType::kHero) notes.set(kNewHeroesKey, notes.text(kNewHeroesKey) + " " + reward.code);
}

// Reads the note and drops heroes who were developed beyond their starting level or quality. With
// a start at level 1, a hero at level 2 is dropped. A hero who isn't in the player's list yet
// stays, since there is nothing to compare.
std::vector<std::string> StageSystem::newHeroes() const {
  std::istringstream noted(notesOf(client()).text(kNewHeroesKey));
  std::vector<std::string> heroes{std::istream_iterator<std::string>(noted), {}};
  std::erase_if(heroes, [this](const std::string& id) {
    const Hero* hero = world().get<HeroList>().getHeroById(id);
    const Value start = HeroGrowth(world()).newHero(id);
    return hero && (hero->getLevel() > start["level"].integer() || hero->getQuality() > start["quality"].integer());
  });
  return heroes;
}

// Takes one hero out of the note with each call. If the note holds A, B and C and B was levelled
// up meanwhile, the call returns A and leaves only C.
std::optional<Reward> StageSystem::takeNewHero() {
  LocalStorage notes = notesOf(client());
  if (notes.text(kNewHeroesKey).empty()) return {};
  const std::vector<std::string> heroes = newHeroes();
  // Notes the others again, without those who were developed meanwhile: after a reset they are not new.
  std::string others;
  for (std::size_t i = 1; i < heroes.size(); ++i) others += " " + heroes[i];
  notes.set(kNewHeroesKey, others);
  if (heroes.empty()) return {};
  return Reward{.type = RewardType::kHero, .code = heroes.front()};
}

bool StageSystem::canPay(const BaseStagePoint& point) {
  return get<BagSystem>().checkCostEnough(CurrencyIdKind::kPower, point.getCostEnergy(), Shortage::Source);
}

// Checks run from the plainest obstacle to the last question, and each failure ends the request
// with its own message or popup. Only an ordinary point gets as far as the warning about a weak
// team.
void StageSystem::requestEnter(const std::string& pointId) {
  const BaseStagePoint* point = getPointById(pointId);
  if (!point) return;
  if (const Unlock unlock = point->isUnlock(); !unlock) return showTip(unlock.tip);
  // Hard points leave here, because enterWithTwoTeams() has its own check of the teams and they
  // have no limit on tries.
  if (const auto* hard = dynamic_cast<const HardStagePoint*>(point)) return enterWithTwoTeams(*hard);
  if (TeamRules(world()).forFight(teamTypeOf(*point)).empty()) return showTip(text("Stage_NoTeam"));
  // hasTries() comes last, because it may offer to sell tries, which are of no use without the
  // stamina.
  if (!canPay(*point) || !hasTries(*point)) return;
  const auto enter = [this, pointId] { get<StageFights>().enter(pointId); };
  const double needed = point->getRecommendCombat();
  const double own = PointSummary::of(world(), *point).ownCombat;
  // If the constant were 0.8, a team with 800 would enter a point that recommends 1000 without a
  // warning, and one with 799 would see it. The player can also silence the warning for the day.
  if (own >= needed * world().config().constant("Stage_WeakTeam").number() || isSilentToday(client(), kWeakTeamKey))
    return enter();
  const auto number = [](double combat) { return GameStyle::amountText(static_cast<std::int64_t>(combat)); };
  // The best tip, if there is one, becomes the cancel button and opens its screen. Without a tip
  // that button gets no text, and cancelling does nothing more.
  const std::optional<GrowthTip> help = getGrowthTip(*point);
  popup(kAdventureWeakTipView,
        {.content = text("Stage_WeakTeam_Tip", Value::map({{"needed", number(needed)}, {"own", number(own)}})),
         .okText = text("Stage_WeakTeam_Go"),
         .cancelText = help ? text(help->name, help->nameParams) : "",
         .key = kWeakTeamKey},
        [this, enter, help](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) enter();
          if (answer.response == AlertResponse::kCancel && help) client().open(help->way);
        });
}

void StageSystem::enterWithTwoTeams(const HardStagePoint& point) {
  const Team teams = TeamRules(world()).forFight(TeamType::kHard);
  // Both teams must have at least one hero. The number of waves is tested first, so that members
  // are counted only for a team that exists.
  for (const int team : {1, 2})
    if (teams.getWaveCount() < team || teams.getOccupiedMemberCount(team) == 0)
      return showTip(text("Stage_Hard_NeedsTwo"));
  // enter() expects team 1 or 2, so a start index below 1 becomes 1.
  if (canPay(point)) get<StageFights>().enter(point.getId(), std::max(1, point.getStartBattleIndex()));
}

// Sweeps a point `times` times, if wanted with an item as the target. The popup and the event get
// the same StageWipe, built from the server's answer.
void StageSystem::requestWipe(const std::string& pointId, int times, const WipeTarget& target) {
  const BaseStagePoint* point = getPointById(pointId);
  // The stamina is checked first, because hasTries() sells more tries, which are useless without stamina.
  if (!point || !canPay(*point) || !hasTries(*point)) return;
  Sweep sweep{
      .mapId = point->getOwner().getId(), .pointId = pointId, .wipeTimes = times, .targetItem = {}, .targetNum = {}};
  // The server gets the number still missing, not the full need: with 10 needed and 4 in the bag
  // it is 6. Without a target, or when the bag already has enough, the target fields stay empty.
  const std::int64_t missing = target.needCount - get<BagSystem>().getItemCount(target.id);
  if (!target.id.empty() && missing > 0) {
    sweep.targetItem = target.id;
    sweep.targetNum = missing;
  }
  get<StageService>().ask(
      kWipeStage, sweep, bind([=, this](const Swept& swept) {
        // The stamina reported to DevelopSystem below is counted by the entries in rewardItems,
        // not by the sweeps asked for: 3 entries at a cost of 6 count as 18.
        const StageWipe wipe{.pointId = pointId,
                             .wipeTimes = times,
                             .rewardItems = swept.rewardItems.read(),
                             .activityExtraReward =
                                 swept.activityExtraReward ? swept.activityExtraReward->read() : std::vector<Rewards>(),
                             .extraReward = swept.extraReward ? swept.extraReward->read() : Rewards(),
                             .rewardPlayerExp = static_cast<std::int64_t>(swept.rewardPlayerExp),
                             .rewardGold = static_cast<std::int64_t>(swept.rewardGold),
                             .wipeTarget = target};
        // Without this, a level-up popup would count the stamina that the sweep cost as a loss by the new level.
        get<DevelopSystem>().resetOldPower(getPointById(pointId)->getCostEnergy() * std::ssize(wipe.rewardItems));
        // The event closes the popup of the previous sweep.
        dispatch(EVT_STAGE_WIPE_SUCC, wipe);
        popup(kMainStageWipeView, wipe);
      }));
}

// The common answer to the claims below: it opens a popup with what was given.
std::function<void(const Given&)> StageSystem::showRewards() {
  return bind([this](const Given& given) { popup(kGetRewardView, {.rewards = given.rewards.read()}); });
}

void StageSystem::requestOpenMapBox(const std::string& mapId, int stars) {
  get<StageService>().ask(kObtainStarReward, {mapId, stars}, showRewards());
}

void StageSystem::requestOpenPointBox(const std::string& pointId) {
  // An unknown id sends no request, as idsOf() needs the point and its map.
  if (const BaseStagePoint* point = getPointById(pointId))
    get<StageService>().ask(kObtainBoxReward, idsOf(*point), showRewards());
}

void StageSystem::requestOpenRunBox(const std::string& pointId) {
  if (const BaseStagePoint* point = getPointById(pointId))
    get<StageService>().ask(kRunBox, idsOf(*point), showRewards());
}

void StageSystem::requestMapDiamond(const std::string& mapId) {
  get<StageService>().ask(kGetMapDiamond, {mapId}, showRewards());
}

void StageSystem::requestHardPointReward(const std::string& pointId, HardReward kind) {
  const BaseStagePoint* point = getPointById(pointId);
  if (!point) return;
  get<StageService>().ask(kObtainHardPointReward, {point->getOwner().getId(), pointId, kind},
                          bind([this, show = showRewards()](const Given& given) {
                            // Listeners hear of the claim before the popup with the rewards opens.
                            dispatch(EVT_HARDSTAGE_POINTREWARD_SUCC);
                            show(given);
                          }));
}

void StageSystem::requestOneKeyGetReward(const std::string& mapId) {
  get<StageService>().ask(kOneKeyGetReward, {mapId}, showRewards());
}

void StageSystem::requestOneKeyGetHardReward(const std::string& mapId) {
  get<StageService>().ask(kOneKeyGetHardReward, {mapId}, showRewards());
}

// Doesn't look at the price; offerTries() has the player confirm it and checks the diamonds before
// it calls this.
void StageSystem::requestResetPointTimes(const std::string& pointId) {
  if (const BaseStagePoint* point = getPointById(pointId))
    get<StageService>().ask(kResetStageTimes, idsOf(*point),
                            bind([this](const Nothing&) { dispatch(EVT_STAGE_RESETTIMES_SUCC); }));
}

// Returns the first of growthTips(), whose order comes from growthWays(), or nothing if there is
// no tip.
std::optional<GrowthTip> StageSystem::getGrowthTip(const BaseStagePoint& point) const {
  std::vector<GrowthTip> tips = growthTips(&point, teamTypeOf(point));
  if (tips.empty()) return {};
  return std::move(tips.front());
}

std::vector<GrowthTip> StageSystem::getFailedShowFuncList(std::string_view pointId, std::string_view teamType) const {
  const BaseStagePoint* point = getPointById(pointId);
  const std::string_view own = point ? teamTypeOf(*point) : std::string_view(TeamType::kMain);
  // A given team type goes before the one of the point. With neither a type nor a known point, the
  // tips are for the main team.
  const std::string_view type = teamType.empty() ? own : teamType;
  std::vector<GrowthTip> tips = growthTips(point, type);
  // Without a point there is no needed combat value to compare with, so no practice fight is
  // suggested.
  const bool strong = point && !PointSummary::of(world(), *point).weak();
  if (!strong || !SystemKeeper(world()).isUnlock("Stage_Practice")) return tips;
  const StagePracticePoint* practice = world().get<StagePractices>().next();
  if (!practice || practice->getPassed()) return tips;
  // The team was strong enough, so a practice fight helps more than a stronger team.
  tips.insert(tips.begin(), {.icon = "rehearsal",
                             .name = "Stage_Tip_Lesson",
                             .way = leavingBattle(Route::to(kStagePracticeView, {practice->getId()}))});
  // One removal is enough: growthTips() returns at most 3 tips, so there are at most 4 after the
  // insertion, and the last one goes.
  if (tips.size() > kMostTips) tips.pop_back();
  return tips;
}

// Takes the ways in the order of growthWays() until the list is full, then uses a place that is
// still free for a tip on where to earn more. `point` may be null; the environment is then the
// normal one and the last tip is left out.
std::vector<GrowthTip> StageSystem::growthTips(const BaseStagePoint* point, std::string_view teamType) const {
  const std::string environment = point ? point->getType() : std::string(GameEnvType::kNormal);
  const TeamRules teams(world());
  const Team team = teams.forFight(teamType);
  // Places on the stage and on the bench are counted separately, because the tip about the team is
  // worded by which of them still has room.
  const bool isStageFull = team.getOccupiedMemberCount() >= teams.layout(teamType).places();
  const bool isBenchFull = team.getOccupiedSupportCount() >= teams.benchSize(teamType);
  std::vector<GrowthTip> tips;
  for (const GrowthWay& way : growthWays(world(), teamType, environment)) {
    if (tips.size() == kMostTips) break;
    tips.push_back(tipFor(way, point, teamType));
    // With room on the stage, the name from the table stays. With a full stage and room on the
    // bench the tip is about the bench, and when both are full it becomes "Team_Auto".
    if (way.kind == GrowthWay::Kind::Team && isStageFull)
      tips.back().name = isBenchFull ? "Team_Auto" : "Stage_Tip_Bench";
  }
  // If the team is still too weak, a tip says where to earn more. Before quests are unlocked there is no such tip,
  // because only victories bring anything then.
  if (point && tips.size() < kMostTips && SystemKeeper(world()).isUnlock("Task_System") &&
      PointSummary::of(world(), *point).weak()) {
    // The first getOwner() gives the point's map, the second the stage that the map belongs to.
    const Route way = leavingBattle(suggestMeanwhile(world(), point->getOwner().getOwner()).way);
    // Both tips below lead to the same place. The first is used only when there is a level above 0
    // to name in its text.
    const int level = nextLevelToGrow(world(), teamType);
    if (level > 0)
      tips.push_back({"IR_Exp", "UnlockTip_Level", way, 0, Value::map({{"uLevel", level}})});
    else
      tips.push_back({"gold", "Stage_Tip_Earn", way});
  }
  return tips;
}

// Serves callers that have only a client and a team type. Where no point is found, the practice
// tip and the one about earning more drop out, since both compare the team with a point.
std::vector<GrowthTip> getGrowthTips(Client& client, std::string_view teamType) {
  return client.get<StageSystem>().getFailedShowFuncList({}, teamType);
}

}  // namespace qel
