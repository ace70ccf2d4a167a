/*
 * Connects the World Stage to the rest of the client. It starts the system, adds it to the arenas,
 * registers its screens and popups, and describes its entrance among the contests. The entrance
 * consists of functions that ask the system at the time of the call, so its texts follow the
 * current season and standing.
 */
#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/arena/api.h"
#include "qel/gameplay/crossarena/view/CrossArenaBoostMediator.h"
#include "qel/gameplay/crossarena/view/CrossArenaMediator.h"
#include "qel/gameplay/crossarena/view/CrossArenaPromoteRuleMediator.h"
#include "qel/gameplay/crossarena/view/CrossArenaReward.h"

namespace qel::features {

void crossarena(Client& client) {
  // Looks the system up at each call. The functions below keep a reference to `client`, which
  // therefore has to outlive them.
  const auto stage = [&client]() -> CrossArenaSystem& { return client.get<CrossArenaSystem>(); };
  // Created at the start, because it has to notice when other players attack.
  client.startWith<CrossArenaSystem>();
  // Makes the system reachable as an AnyArena by its type, for code that doesn't know this class.
  client.get<Arenas>().add(ArenaSystemType::kCrossArena, [stage]() -> AnyArena& { return stage(); });

  ViewRegistry& views = client.views();
  views.add<CrossArenaMediator>(kCrossArenaView, "asset/ui/CrossArenaView.csb").unlock = "CrossArena";
  views.add<CrossArenaReward>(kCrossArenaRewardView, "asset/ui/ArenaAwardView.csb").unlock = "CrossArena";
  views.add<CrossArenaPromoteRuleMediator>(kCrossArenaRuleView, "asset/ui/CrossArenaRuleView.csb");
  views.add<CrossArenaBoostMediator>(kCrossArenaBoostView, "asset/ui/CrossArenaBoostView.csb",
                                     {.rid = "n1_1", .nickName = "MidnightTea", .headImg = "P014", .headFrame = {}});

  client.get<ContestDoors>().add(
      {.id = "crossArena",
       .order = 10,
       .unlock = "CrossArena",
       .closeSwitch = "closeCrossArena",
       .icon = "worldStage",
       .scene = "taiguo",
       .hero = "H030",
       .state =
           [&client, stage] {
             // During the rest no fights are possible, so a text replaces the number of tries. In
             // the other states the tries are shown.
             if (stage().getCrossArena().getSeasonStatus() == CrossArenaState::kRest)
               return stage().text("Arean_Text128");
             return client.get<ContestDoors>().triesText(stage().getChallengeTime(), stage().getMaxChallengeTime());
           },
       .rank =
           [stage] {
             // Stage 0 means that the player has no grade. The line then stays empty instead of
             // showing the "none" of standingText(). The Side is filled with just the two fields
             // which that method reads when `before` is false.
             const CrossArenaGrades::Place own = stage().getCrossArena().getGrade();
             return own.stage ? stage().standingText({.rank = own.rank, .stage = own.stage}, false) : std::string();
           },
       .ask =
           // Before the player's first visit, the client doesn't know the season.
       [stage](std::function<void()> done) {
         // `done` is called once the data has arrived. With a known season nothing is requested
         // and `done` isn't called.
         if (!stage().getCrossArena().data().has("season")) stage().requestCrossArenaData(std::move(done));
       },
       .now = [stage] { return stage().getCrossArena().haveRewardManito() ? stage().text("Arena_PrizeWaits") : ""; },
       .reward = [&client] { return client.world().config().constant("CrossArena_EntranceShow").text(); },
       .desc = "CrossArena_EntranceDesc",
       .hasNew = [stage] { return stage().hasRedPoint(); },
       .open = [stage] { stage().tryEnter(); }});
}

}  // namespace qel::features
