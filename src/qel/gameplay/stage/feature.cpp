/*
 * Plugs the campaign into the client: it starts the systems, adds a debug command, sets two
 * tutorial checks, registers the views with their layouts, and adds the entrance on the home
 * screen. The entrance holds callbacks instead of finished values, so its subtitle and its mark
 * for something new are worked out from the player's current state at each call. nextFight and
 * hasSomethingToClaim do that work and change nothing themselves.
 */
#include <algorithm>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/common/StageElementBoardMediator.h"
#include "qel/gameplay/debug/api.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/stage/api.h"
#include "qel/gameplay/stage/controller/MapWay.h"
#include "qel/gameplay/stage/controller/StageBadgeSystem.h"
#include "qel/gameplay/stage/controller/StageFights.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/model/HeroPresents.h"
#include "qel/gameplay/stage/model/ReadyBoxes.h"
#include "qel/gameplay/stage/model/StagePointRow.h"
#include "qel/gameplay/stage/model/Stages.h"
#include "qel/gameplay/stage/view/AdventureWeakTipMediator.h"
#include "qel/gameplay/stage/view/HardPointDetailMediator.h"
#include "qel/gameplay/stage/view/HardStageEmbattleMediator.h"
#include "qel/gameplay/stage/view/MainStageWipeMediator.h"
#include "qel/gameplay/stage/view/NewStageLoseMediator.h"
#include "qel/gameplay/stage/view/StageAnswerTipMediator.h"
#include "qel/gameplay/stage/view/StageBadgeMediator.h"
#include "qel/gameplay/stage/view/StageHeroPresentMediator.h"
#include "qel/gameplay/stage/view/StageMapMediator.h"
#include "qel/gameplay/stage/view/StagePointDetailMediator.h"
#include "qel/gameplay/stage/view/StageSuperWipeMediator.h"
#include "qel/gameplay/stage/view/StageWayWidget.h"
#include "qel/gameplay/stage/view/StageWinMediator.h"
#include "qel/utils/LocalStorage.h"
#include "story/StoryDirector.h"

namespace qel::features {

namespace {

/// The text below "The Play" on the home screen: the next fight of the main campaign, such as "1-3 Sand Ring", or the
/// level that unlocks it. When all fights are won, it says how many stars the player has.
std::string nextFight(World& world) {
  // Finished is checked first, because the star count replaces the fight's number only when no
  // fight is left.
  const BaseStage& main = *world.get<Stages>().getStage(StageType::kMain);
  if (isFinished(main)) {
    const StarCount stars = starsOf(main);
    return world.strings().get("Stage_StarsOf", Value::map({{"num", stars.held}, {"most", stars.most}}));
  }
  const BaseStageMap* map = nextMap(main);
  // A point that is locked by level takes precedence over nextPoint, so the text names the level
  // that the player has to reach. Without a map, both pointers stay null and the text is empty.
  const BaseStagePoint* locked = map ? nextLockedByLevel(*map) : nullptr;
  const BaseStagePoint* point = locked ? locked : map ? nextPoint(*map) : nullptr;
  if (!point) return {};
  // Both indexes count from 1, so the third point of the second map gives "2-3". The locked text
  // gets the same number, but not the point's name.
  const std::string number = std::to_string(map->getIndex()) + "-" + std::to_string(point->getIndex());
  if (!locked) return number + " " + point->getName();
  return world.strings().get("Stage_LevelOpens", Value::map({{"level", locked->getOpenLevel()}, {"point", number}}));
}

/// Whether a hero, a badge's reward or a box on any map can be claimed.
bool hasSomethingToClaim(Client& client) {
  // The checks run one after another and the first hit ends them, so the campaigns are searched
  // only if neither heroes nor badges have anything.
  const HeroPresents presents(client.world());
  if (presents.hasRedPoint(presents.current())) return true;
  const auto& badges = client.get<StageBadgeSystem>();
  // canShow is asked first, so a badge reward doesn't count while the badges can't be shown.
  if (badges.canShow() && badges.hasRedPoint()) return true;
  constexpr std::string_view kStages[] = {StageType::kMain, StageType::kElite, StageType::kHard};
  // any_of stops at the first campaign with something to take. The main, elite and hard campaigns
  // are looked up by type, so another campaign would have to be added to kStages to count here.
  return std::ranges::any_of(kStages, [&stages = client.world().get<Stages>()](std::string_view type) {
    return hasSomethingToTake(*stages.getStage(type));
  });
}

}  // namespace

// Sets up the whole feature for one client. The callbacks made here keep a reference to `client`
// and run later, so the client must outlive them. StageBadgeSystem is started here because
// hasSomethingToClaim fetches it from the client.
void stage(Client& client) {
  client.startWith<StageSystem>();
  client.startWith<StageFights>();
  client.startWith<StageBadgeSystem>();
  // Erases the stored kCaughtRunBoxes entry when the debug command runs, not at startup.
  client.get<DebugBox>().addLocalWork("ClearStageRunBoxBubble",
                                      [&client](const Value&) { client.storage().erase(kCaughtRunBoxes); });
  // These checks of tutorials never hold: no tutorial opens the map before the last new hero was shown there, and the
  // map celebrates a passed map only after a fight.
  for (const char* check : {"hasStageHeroPresent", "hasNewMapAnim"})
    client.get<StoryDirector>().setCheck(check, [](StoryContext&, const Value&) { return false; });
  // The rewards of one fight, used by both the sweep and the victory view below. Their numbers
  // belong together: four runs of 410 gold make the sweep's 1640, and four times the victory's 6
  // experience makes its 24. Whoever changes an amount here should change those sums too.
  const Rewards run = {
      {.code = "IR_Gold", .amount = 410}, {.code = "IM_CocoaExp", .amount = 5}, {.code = "IM_QualityUp"}};
  ViewRegistry& views = client.views();
  views.add<StageMapMediator>(kStageView, "asset/ui/StageMapView.csb");
  views.add<StagePointDetailMediator>(kStagePointDetailView, "asset/ui/StagePointDetailView.csb", {"M01P01"});
  // The elite view shares mediator and layout with the one above. Just the view's name and the
  // point id differ.
  views.add<StagePointDetailMediator>(kElitePointDetailView, "asset/ui/StagePointDetailView.csb", {"E01P01"});
  views.add<MainStageWipeMediator>(kMainStageWipeView, "asset/ui/StageWipeView.csb",
                                   {.pointId = "M01P01",
                                    .wipeTimes = 4,
                                    .rewardItems = {run, run, run, run},
                                    .rewardPlayerExp = 24,
                                    .rewardGold = 1640,
                                    .wipeTarget = {"IM_QualityUp", 30}});
  views.add<StageWinMediator>(kStageWinView, "asset/ui/StageWinView.csb",
                              {.pointId = "M01P01", .stars = 2, .rewards = run, .firstRewards = run, .exp = 6});
  views.add<NewStageLoseMediator>(kNewStageLoseView, "asset/ui/NewStageLoseView.csb",
                                  {.hp = 30, .hpTotal = 200, .pointId = "M01P01", .combatCmpRid = "n5_1"});

  views.add<StageSuperWipeMediator>(kStageSuperWipeView, "asset/ui/StageSuperWipeView.csb");
  views.add<StageBadgeMediator>(kStageBadgeView, "asset/ui/StageBadgeView.csb");
  views.add<StageHeroPresentMediator>(kStageHeroPresentView, "asset/ui/StageHeroPresentView.csb");
  // The question comes from the config row of point M02P05 instead of being written out here, so
  // that row has to stay in the config with its `element` fields.
  views.add<StageAnswerTipMediator>(
      kStageAnswerTipView, "asset/ui/StageAnswerTipView.csb",
      readFields<StageQuestion>(client.world().config().row<StagePointRow>("M02P05").element));
  views.add<HardPointDetailMediator>(kHardPointDetailView, "asset/ui/HardPointDetailView.csb", {"H02P03"});
  views.add<HardStageEmbattleMediator>(kHardStageEmbattleView, "asset/ui/HardStageEmbattleView.csb", {"H02P03"});
  views.add<StageElementBoardMediator>(kHardStageRuleView, "asset/ui/StageElementBoardView.csb",
                                       {.title = "Storm Night", .text = "Stage_Hard_Rules"});
  views.add<AdventureWeakTipMediator>(kAdventureWeakTipView, "asset/ui/AdventureWeakTipView.csb",
                                      {.content = "They look much stronger than your team. Go in anyway?"});
  // The name is a text key, while the subtitle is finished text from nextFight. Opening the
  // entrance leads to kStageView without naming a campaign or a map.
  client.get<HomeEntrances>().add({.id = "stage_btn",
                                   .place = HomeEntrance::Place::Main,
                                   .icon = "play",
                                   .name = "Stage_Tab_Main",
                                   .open = [&client] { client.open(Route::to(kStageView)); },
                                   .hasNew = [&client] { return hasSomethingToClaim(client); },
                                   .subtitle = [&client] { return nextFight(client.world()); }});
}

}  // namespace qel::features
