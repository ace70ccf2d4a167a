/*
 * Starts the share system with the client, adds a poster button to the entrances of a hero, and
 * registers the poster views.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/share/api.h"
#include "qel/gameplay/share/view/SharePosterMediator.h"

namespace qel::features {

void share(Client& client) {
  client.startWith<ShareSystem>();
  client.get<HeroEntrances>().add({.id = "poster",
                                   .order = 90,
                                   .icon = "scrapbook",
                                   .name = "Share_Poster",
                                   .unlock = "Chat_System",
                                   .open =
                                       [&client](const std::string& hero) {
                                         // The hero's id is enough here: openShareView sets
                                         // shareId, and isNewHero stays false, so the text comes
                                         // from the row of the kind.
                                         client.get<ShareSystem>().openShareView(ShareId::kHero, {.heroId = hero});
                                       },
                                   .hasNew = {}});
  // The four views share one mediator and one layout. What differs comes from SharePoster: shareId
  // picks the row with title, text and styles, and an empty heroId means the main team.
  client.views().add<SharePosterMediator>(kShareHeroView, "asset/ui/SharePosterView.csb",
                                          {.shareId = ShareId::kHero, .heroId = "H002"});
  client.views().add<SharePosterMediator>(kShareHomeTeamView, "asset/ui/SharePosterView.csb");
  client.views().add<SharePosterMediator>(kShareCombatRankView, "asset/ui/SharePosterView.csb",
                                          {.shareId = ShareId::kCombatRank, .number = 12});
  client.views().add<SharePosterMediator>(kShareMonthSignInView, "asset/ui/SharePosterView.csb",
                                          {.shareId = ShareId::kMonthSignIn, .number = 7});
}

}  // namespace qel::features
