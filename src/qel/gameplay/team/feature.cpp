/*
 * Adds the button of the team screen to the home screen and registers the two team views with
 * their mediators and layouts. The lambdas hold the client by reference and look up DevelopSystem
 * when called, so the client has to outlive the entrance. `hasNew` asks about the main team alone.
 */
#include "qel/base/Client.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/team/api.h"
#include "qel/gameplay/team/view/SpStageTeamMediator.h"
#include "qel/gameplay/team/view/TeamEmbattleMainMediator.h"

namespace qel::features {

void team(Client& client) {
  client.get<HomeEntrances>().add(
      {.id = "team",
       .place = HomeEntrance::Place::Bottom,
       .order = 15,
       .icon = "sword",
       .name = "Team_Title",
       .unlock = "",
       .open = [&client] { client.get<DevelopSystem>().push(kTeamEmbattleMainView); },
       .hasNew = [&client] { return client.get<DevelopSystem>().isCanEmbattle(TeamType::kMain); },
       .subtitle = {}});
  client.views().add<TeamEmbattleMainMediator>(kTeamEmbattleMainView, "asset/ui/TeamEmbattleMainView.csb");
  client.views().add<SpStageTeamMediator>(kSpStageTeamView, "asset/ui/SpStageTeamView.csb");
}

}  // namespace qel::features
