/*
 * Registers the rankings with the client: the system itself, the entrance on the home screen and
 * the views.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/rank/api.h"
#include "qel/gameplay/rank/view/ArenaGroupRankMediator.h"
#include "qel/gameplay/rank/view/CrossArenaRankListMediator.h"
#include "qel/gameplay/rank/view/HeritageRankMediator.h"
#include "qel/gameplay/rank/view/HeroRankMediator.h"
#include "qel/gameplay/rank/view/MythRankMediator.h"
#include "qel/gameplay/rank/view/RankMediator.h"
#include "qel/gameplay/rank/view/StagePointRankMediator.h"
#include "qel/gameplay/rank/view/SubRankMediator.h"

namespace qel::features {

// The entrance keeps lambdas that hold the client by reference, so the client must outlive them.
// They fetch RankSystem at each call instead of holding a pointer to it.
void rank(Client& client) {
  // Created at the start, because the server names the leaders at the login.
  client.startWith<RankSystem>();
  // Opening goes through tryEnter(), which checks the unlock and loads the first page before the
  // view appears.
  client.get<HomeEntrances>().add({.id = "rank",
                                   .place = HomeEntrance::Place::Left,
                                   .order = 60,
                                   .icon = "ranking",
                                   .name = "Rank_Title",
                                   .unlock = "Rank_Main",
                                   .open = [&client] { client.get<RankSystem>().tryEnter(); },
                                   .hasNew = [&client] { return client.get<RankSystem>().hasRedPoint(); },
                                   .subtitle = {}});
  // Seven of the eight views share RankView.csb, so a node renamed or moved in that layout affects
  // all of them; only StagePointRankMediator has a layout of its own. The unlock condition is set
  // here for kRankView alone.
  ViewRegistry& views = client.views();
  views.add<RankMediator>(kRankView, "asset/ui/RankView.csb").unlock = "Rank_Main";
  views.add<MythRankMediator>(kMythRankView, "asset/ui/RankView.csb");
  views.add<HeroRankMediator>(kHeroRankView, "asset/ui/RankView.csb", {"H002"});
  views.add<StagePointRankMediator>(kStagePointRankView, "asset/ui/StagePointRankView.csb", {"HARD", "H01P01"});
  views.add<CrossArenaRankListMediator>(kCrossArenaRankView, "asset/ui/RankView.csb");
  views.add<ArenaGroupRankMediator>(kArenaGroupRankView, "asset/ui/RankView.csb", {"Group_3"});
  views.add<SubRankMediator>(kSubRankView, "asset/ui/RankView.csb",
                             {protocol::rank::kCombat, "", "Rank_Title", "Rank_Value_Combat"});
  views.add<HeritageRankMediator>(kHeritageRankView, "asset/ui/RankView.csb");
}

}  // namespace qel::features
