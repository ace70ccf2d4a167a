/*
 * Connects the hero feature to the client at startup. It starts the sect news, adds the entrance
 * on the home screen, and registers a mediator with its layout file for each view or page. Other
 * code then opens these by their view constants, as the entrance does with the hero list. Some
 * registrations also pass arguments for the mediator.
 */
#include "qel/base/Client.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/hero/controller/SectNews.h"
#include "qel/gameplay/hero/view/AllPowerfulTabMediator.h"
#include "qel/gameplay/hero/view/BuyEatItemMediator.h"
#include "qel/gameplay/hero/view/HeroInfoShowMediator.h"
#include "qel/gameplay/hero/view/HeroListMediator.h"
#include "qel/gameplay/hero/view/HeroPages.h"
#include "qel/gameplay/hero/view/HeroShowMediator.h"
#include "qel/gameplay/hero/view/NewHeroMediator.h"
#include "qel/gameplay/hero/view/PlayerLevelupMediator.h"
#include "qel/gameplay/hero/view/RecruitShowHeroMediator.h"
#include "qel/gameplay/hero/view/SectNewSectGetMediator.h"
#include "qel/gameplay/hero/view/SkillShowTipMediator.h"
#include "qel/gameplay/hero/view/StrengthenGrowthMediator.h"
#include "qel/gameplay/hero/view/StrengthenLevelMediator.h"
#include "qel/gameplay/hero/view/StrengthenLockSkillMediator.h"
#include "qel/gameplay/hero/view/StrengthenMediator.h"
#include "qel/gameplay/hero/view/StrengthenSkillMediator.h"
#include "qel/gameplay/hero/view/StrengthenStarRuleMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel::features {

void hero(Client& client) {
  // SectNews listens from its constructor on and takes its first set of sects at login, so it
  // should run before then. Started later, it would use the first showing of the home view only to
  // fill that set.
  client.startWith<SectNews>();
  ViewRegistry& views = client.views();
  // The lambdas hold the client by reference, so it must outlive the entrance. News is asked for
  // on each call, not stored here. The named fields have to follow the order in which the struct
  // declares them.
  client.get<HomeEntrances>().add({.id = "hero",
                                   .place = HomeEntrance::Place::Bottom,
                                   .order = 10,
                                   .icon = "heroes",
                                   .name = "Home_Heroes",
                                   .open = [&client] { client.get<HeroSystem>().push(kHeroListView); },
                                   .hasNew = [&client] { return client.get<HeroSystem>().hasAnyRedPoint(); }});
  views.add<HeroListMediator>(kHeroListView, "asset/ui/HeroListView.csb");
  views.add<StrengthenMediator>(kStrengthenView, "asset/ui/StrengthenView.csb", {.id = "H002"});
  // This view uses the same layout file as the one above, but with its own mediator; a change to
  // the layout affects both.
  views.add<HeroInfoShowMediator>(kHeroInfoShowView, "asset/ui/StrengthenView.csb", {.heroId = "H026"});
  views.add<HeroShowMediator>(kHeroShowPage, "asset/ui/HeroShowPage.csb");
  views.add<StrengthenLevelMediator>(kStrengthenLevelPage, "asset/ui/StrengthenLevelPage.csb");
  views.add<StrengthenSkillMediator>(kStrengthenSkillPage, "asset/ui/StrengthenSkillPage.csb");
  views.add<StrengthenGrowthMediator>(kStrengthenQualityPage, "asset/ui/StrengthenGrowthPage.csb");
  // Quality and star share both mediator and layout, so only the view constant tells the two pages
  // apart.
  views.add<StrengthenGrowthMediator>(kStrengthenStarPage, "asset/ui/StrengthenGrowthPage.csb");

  views.add<SkillShowTipMediator>(kSkillShowTipView, "asset/ui/SkillShowTipView.csb", {.heroId = "H002", .index = 2});
  views.add<StrengthenLockSkillMediator>(kStrengthenLockSkillView, "asset/ui/StrengthenLockSkillView.csb", {"H002", 2});
  views.add<StrengthenStarRuleMediator>(
      kStrengthenStarRuleView, "asset/ui/StrengthenStarRuleView.csb",
      {"H002", {"Unique", "Skill1", "Passive1"}, {"Hero_StarRule_1", "Hero_StarRule_2", "Hero_StarRule_3"}});
  views.add<BuyEatItemMediator>(kBuyEatItemView, "asset/ui/BuyEatItemView.csb", {"IM_CocoaExp", "H002"});
  views.add<NewHeroMediator>(kNewHeroView, "asset/ui/NewHeroView.csb", {.heroId = "H009", .callback = {}});
  views.add<AllPowerfulTabMediator>(kAllPowerfulTabView, "asset/ui/AllPowerfulTabView.csb", {"H002"});
  // The same mediator and layout serve a second view, this time without a hero id, so the mediator
  // has to work without one.
  views.add<AllPowerfulTabMediator>(kDebrisUniversalView, "asset/ui/AllPowerfulTabView.csb");
  // The arguments have the shape that SectNews sends: first the sect to show, then the list of the
  // others.
  views.add<SectNewSectGetMediator>(kSectNewSectGetView, "asset/ui/SectNewSectGetView.csb",
                                    {"Sect_3", {"Sect_4", "Sect_8"}});
  views.add<PlayerLevelupMediator>(kPlayerLevelupView, "asset/ui/PlayerLevelupView.csb",
                                   {.levelupBackup = {.level = 0, .power = 5, .recoveryPowerLimit = 60}});
  views.add<RecruitShowHeroMediator>(kRecruitShowHeroView, "asset/ui/RecruitShowHeroView.csb",
                                     {.heroData = {.type = RewardType::kHero, .code = "H026"}, .callback = {}});
}

}  // namespace qel::features
