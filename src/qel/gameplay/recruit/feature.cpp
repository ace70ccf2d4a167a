/*
 * Connects recruiting with the rest of the client. It starts RecruitDraws, adds the entrance on
 * the home screen, and registers the views with their mediators and layouts. Several views share a
 * mediator or a layout and differ only in their key or data. At the end the types of
 * LimitRecruitActivity are tied to their screen.
 */
#include "qel/base/Client.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/activity/ActivityPages.h"
#include "qel/gameplay/develop/RecruitSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/recruit/api.h"
#include "qel/gameplay/recruit/controller/RecruitDraws.h"
#include "qel/gameplay/recruit/view/HeroBoxActivityMediator.h"
#include "qel/gameplay/recruit/view/HeroBoxActivityResultMediator.h"
#include "qel/gameplay/recruit/view/HeroBoxCanGetHeroMediator.h"
#include "qel/gameplay/recruit/view/LimitHeroBoxMediator.h"
#include "qel/gameplay/recruit/view/LimitRecruitMediator.h"
#include "qel/gameplay/recruit/view/RecruitEquipMediator.h"
#include "qel/gameplay/recruit/view/RecruitHeroBoxMediator.h"
#include "qel/gameplay/recruit/view/RecruitHeroDiamondResultMediator.h"
#include "qel/gameplay/recruit/view/RecruitHeroMainMediator.h"
#include "qel/gameplay/recruit/view/RecruitHeroNormalMediator.h"
#include "qel/gameplay/recruit/view/RecruitPublicityMediator.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel::features {

void recruit(Client& client) {
  // RecruitDraws listens from here on, so a draw left unseen in an earlier session can open
  // without the player entering a recruiting screen first.
  client.startWith<RecruitDraws>();
  // The handlers keep a reference to the client, so it must live as long as the entrance. The
  // entrance and the main view below use the same unlock key, "Draw_Hero"; change both together.
  client.get<HomeEntrances>().add(
      {.id = "recruit",
       .place = HomeEntrance::Place::Left,
       .order = 30,
       .icon = "casting",
       .name = "Recruit_Title",
       .unlock = "Draw_Hero",
       .open = [&client] { client.get<RecruitSystem>().push(kRecruitHeroView); },
       .hasNew = [&client] { return client.get<RecruitSystem>().hasNormalRecruitHeroRedPoint(); },
       .subtitle = {}});
  ViewRegistry& views = client.views();
  views.add<RecruitHeroMainMediator>(kRecruitHeroView, "asset/ui/RecruitHeroMainView.csb").unlock = "Draw_Hero";
  views.add<RecruitHeroNormalMediator>(kRecruitHeroNormalView, "asset/ui/RecruitHeroNormalPage.csb");
  views.add<RecruitEquipMediator>(kRecruitEquipView, "asset/ui/RecruitEquipView.csb").unlock = "Hero_Relation";
  // The same mediator and layout as for kRecruitHeroNormalView, registered under a key of its own;
  // kLimitHeroUpView below does so too and adds an activity id.
  views.add<RecruitHeroNormalMediator>(kRecruitEquipNewView, "asset/ui/RecruitHeroNormalPage.csb");
  // Example rewards for the result screen: these two and the eight added below make ten, to go
  // with the pool "HeroDiamondTen". They include a hero, and an entry with a heroId, by which
  // DrawnCard::of tells a hero drawn again from plain pieces.
  Rewards sample = {{.type = RewardType::kHero, .code = "H026"}, {.code = "IM_FH002", .amount = 5, .heroId = "H002"}};
  // Ids that occur twice stay separate entries, as each entry is a reward of its own.
  for (const char* id :
       {"IM_FH012", "IM_QualityUp", "IM_Cocoa3", "IM_FH024", "IM_QualityUp", "IM_FH019", "IM_Cocoa3", "IM_FH007"})
    sample.push_back({.code = id, .amount = 5});
  // The sample is passed here, so it has to be complete before this call.
  views.add<RecruitHeroDiamondResultMediator>(kRecruitHeroDiamondResultView,
                                              "asset/ui/RecruitHeroDiamondResultView.csb", {"HeroDiamondTen", sample});
  views.add<RecruitHeroBoxMediator>(kRecruitHeroBoxView, "asset/ui/RecruitHeroBoxView.csb");
  views.add<RecruitPublicityMediator>(kRecruitPublicityView, "asset/ui/RecruitPublicityView.csb", {"HeroDiamondOnce"});
  views.add<LimitRecruitMediator>(kLimitRecruitView, "asset/ui/LimitRecruitView.csb", {"Act_LimitRecruit"});
  views.add<RecruitHeroNormalMediator>(kLimitHeroUpView, "asset/ui/RecruitHeroNormalPage.csb",
                                       {.activityId = "Act_HeroUp"});
  // Uses the layout of kRecruitHeroBoxView with another mediator, so a change to that layout
  // affects both popups.
  views.add<LimitHeroBoxMediator>(kLimitHeroBoxView, "asset/ui/RecruitHeroBoxView.csb", {"Act_HeroUp"});
  views.add<HeroBoxActivityMediator>(kHeroBoxActivityView, "asset/ui/HeroBoxActivityView.csb", {"HSB_200105"});
  // The data is a list of lists: five groups of rewards, of which the first holds a hero together
  // with 20 of an item and the others hold one reward each.
  views.add<HeroBoxActivityResultMediator>(
      kHeroBoxActivityResultView, "asset/ui/HeroBoxActivityResultView.csb",
      {{{{.type = RewardType::kHero, .code = "H024"}, {.code = "IR_Activity", .amount = 20}},
        {{.code = "IM_FAll13", .amount = 10}},
        {{.code = "IM_QualityUp", .amount = 20}},
        {{.code = "IM_Cocoa3", .amount = 2}},
        {{.code = "IM_GoldDraw", .amount = 5}}}});
  views.add<HeroBoxCanGetHeroMediator>(kHeroBoxCangetHeroView, "asset/ui/HeroBoxCangetHeroView.csb",
                                       {{{"H224", 1}, {"H024", 1}, {"H009", 1}, {"H016", 1}}});
  // Each type leads to the same screen, so a type added to kTypes gets its page without a change
  // here.
  for (const std::string_view type : LimitRecruitActivity::kTypes)
    client.get<ActivityPages>().add(std::string(type), kLimitRecruitView);
}

}  // namespace qel::features
