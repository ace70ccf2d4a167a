/*
 * Hooks friends into a client: it starts the system behind them, adds an entrance to the left side
 * of the home screen and registers four views under their route names. The entrance and the main
 * view share the unlock key `Friend_Entrance`, so the two must be changed together. The callbacks
 * of the entrance hold the client by reference and fetch the system at each call, so the client
 * must live as long as the entrance.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/friends/api.h"
#include "qel/gameplay/friends/view/FriendAddPopMediator.h"
#include "qel/gameplay/friends/view/FriendMainMediator.h"
#include "qel/gameplay/friends/view/FriendPkTeamMediator.h"
#include "qel/gameplay/friends/view/FriendRemarkMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel::features {

void friends(Client& client) {
  client.startWith<FriendSystem>();
  client.get<HomeEntrances>().add({.id = "friends",
                                   .place = HomeEntrance::Place::Left,
                                   .order = 40,
                                   .icon = "friends",
                                   .name = "Friend_UI47",
                                   .unlock = "Friend_Entrance",
                                   .open = [&client] { client.get<FriendSystem>().tryEnter(); },
                                   .hasNew = [&client] { return client.get<FriendSystem>().hasRedPoint(); },
                                   .subtitle = {}});
  client.views().add<FriendMainMediator>(kFriendView, "asset/ui/FriendView.csb").unlock = "Friend_Entrance";
  // One player serves both popups below, as each is entered with a `Friend`. Fields not set here
  // keep their defaults.
  Friend sample;
  sample.rid = "n1_1";
  sample.nickName = "QuietKettle";
  sample.level = 12;
  sample.headId = "P014";
  sample.topHeroesCombat = 2140;
  client.views().add<FriendAddPopMediator>(kFriendAddPopView, "asset/ui/FriendAddPopView.csb", sample);
  client.views().add<FriendRemarkMediator>(kFriendRemarkView, "asset/ui/FriendRemarkView.csb", sample);
  Value team = Value::list();
  for (const char* hero : {"H026", "H007", "H035", "H012", "H009", "H046"}) team.push(Value::map({{"id", hero}}));
  client.views().add<FriendPkTeamMediator>(
      kFriendPkTeamView, "asset/ui/FriendPkTeamView.csb",
      {Value::map({{"basicInfo", Value::map({{"rid", "n7_1"}, {"nickname", "AuntTeapot"}, {"topHeroesCombat", 38420}})},
                   {"team", team}})});
}

}  // namespace qel::features
