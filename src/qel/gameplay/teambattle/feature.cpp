/*
 * Connects Four Hands to the client: it starts the system, ties each view key to a mediator and a
 * layout, and adds an entrance to the home screen. The entrance and the main view name the same
 * unlock key. A request to open the main view passes through `tryEnter`, which either lets the
 * screen open or turns the request into one to join a team. The mark on the entrance is worked out
 * from the player's data whenever it is asked for.
 */
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/teambattle/api.h"
#include "qel/gameplay/teambattle/controller/TeamBattleSystem.h"
#include "qel/gameplay/teambattle/view/TeamBattleBuffMediator.h"
#include "qel/gameplay/teambattle/view/TeamBattleCollectMediator.h"
#include "qel/gameplay/teambattle/view/TeamBattleDifficultyMediator.h"
#include "qel/gameplay/teambattle/view/TeamBattleDoneMediator.h"
#include "qel/gameplay/teambattle/view/TeamBattleEmbattleMediator.h"
#include "qel/gameplay/teambattle/view/TeamBattleHeroMediator.h"
#include "qel/gameplay/teambattle/view/TeamBattleInviteMediator.h"
#include "qel/gameplay/teambattle/view/TeamBattleMediator.h"
#include "qel/gameplay/teambattle/view/TeamBattlePrepareMediator.h"

namespace qel::features {

void teambattle(Client& client) {
  // Created at the start, because it gets invitations.
  client.startWith<TeamBattleSystem>();
  ViewRegistry& views = client.views();
  // This has to be a reference, because the unlock key and `tryEnter` set below must reach the
  // registered entry and not a copy.
  ViewInfo& team = views.add<TeamBattleMediator>(kTeamBattleView, "asset/ui/TeamBattleView.csb");
  team.unlock = "TeamBattle_System";
  // The screen has a chat with links to teams. While it is open, a link only changes its page.
  team.tryEnter = [](Client& client, const Value& asked, const std::function<void()>& go) {
    // `requestJoin` ignores an empty id and the id of the player's own team, so such a link
    // changes nothing here. `go` is tested because calling an empty function would throw.
    if (client.scene().getTopViewName() == kTeamBattleView.name)
      client.get<TeamBattleSystem>().requestJoin(asked["teamId"].text());
    else if (go)
      go();
  };
  views.add<TeamBattleDifficultyMediator>(kTeamBattleDifficultyView, "asset/ui/TeamBattleDifficultyView.csb");
  views.add<TeamBattlePrepareMediator>(kTeamBattlePrepareView, "asset/ui/TeamBattlePrepareView.csb");
  views.add<TeamBattleEmbattleMediator>(kTeamBattleEmbattleView, "asset/ui/TeamBattleEmbattleView.csb");
  views.add<TeamBattleHeroMediator>(kTeamBattleHeroView, "asset/ui/TeamBattleHeroView.csb");
  views.add<TeamBattleBuffMediator>(kTeamBattleBuffView, "asset/ui/TeamBattleBuffView.csb");
  views.add<TeamBattleInviteMediator>(kTeamBattleInviteView, "asset/ui/TeamBattleInviteView.csb");
  views.add<TeamBattleDoneMediator>(kTeamBattleDoneView, "asset/ui/TeamBattleDoneView.csb");
  views.add<TeamBattleCollectMediator>(kTeamBattleCollectView, "asset/ui/TeamBattleCollectView.csb");
  client.get<HomeEntrances>().add({.id = "teamBattle",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 305,
                                   .icon = "fourHands",
                                   .name = "Unlock_TeamBattle_System_Name",
                                   .unlock = "TeamBattle_System",
                                   .open = [&client] { client.open(Route::to(kTeamBattleView)); },
                                   .hasNew =
                                       [&client] {
                                         const TeamBattle team(client.world());
                                         // A box that the player has earned but not opened. If
                                         // three fights are needed, `passStages` 3 sets the mark,
                                         // and it goes once a box has his `rid`.
                                         const bool box = team.isHasJoinTeam() && team.isDone() && !team.hasOpenBox();
                                         // Rewards for heroes met count without a team too.
                                         return box || team.isCollectRewardToGet();
                                       },
                                   .subtitle = {}});
}

}  // namespace qel::features
