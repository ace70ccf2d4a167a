/*
 * Connects the reset screen to the client: it adds an entrance to the hero screens and registers
 * the reset view together with the popup for choosing a hero.
 */
#include "qel/base/Client.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/develop/RebornSystem.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/reborn/api.h"
#include "qel/gameplay/reborn/view/HeroRebornHeroListMediator.h"
#include "qel/gameplay/reborn/view/HeroRebornMediator.h"

namespace qel::features {

void reborn(Client& client) {
  // The open handler keeps a reference to the client, which must therefore outlive this entrance.
  client.get<HeroEntrances>().add(
      {.id = "reborn",
       .order = 50,
       .icon = "freshSheet",
       .name = "HeroReborn_UI04",
       .unlock = "Hero_Reborn",
       .open = [&client](const std::string& hero) { client.get<RebornSystem>().push(kHeroRebornView, {hero}); },
       .hasNew = {}});
  client.views().add<HeroRebornMediator>(kHeroRebornView, "asset/ui/HeroRebornView.csb", {"H002"});
  client.views().add<HeroRebornHeroListMediator>(kHeroRebornHeroListView, "asset/ui/HeroRebornHeroListView.csb");
}

}  // namespace qel::features
