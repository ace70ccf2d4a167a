/*
 * Connects the soul screens to the client. It adds an entry for souls to the entrances of a hero
 * and registers the view of each soul popup and screen under its key, with its layout and
 * mediator. Other code then opens a view by key alone.
 */
#include "qel/base/Client.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/soul/api.h"
#include "qel/gameplay/soul/controller/SoulAdvice.h"
#include "qel/gameplay/soul/view/GetHeroSoulMediator.h"
#include "qel/gameplay/soul/view/HeroSoulBagMediator.h"
#include "qel/gameplay/soul/view/HeroSoulDebrisCompareMediator.h"
#include "qel/gameplay/soul/view/HeroSoulRebirthMediator.h"
#include "qel/gameplay/soul/view/HeroSoulTempleMediator.h"
#include "qel/gameplay/soul/view/HeroSoulTempleSelectMediator.h"
#include "qel/gameplay/soul/view/HeroSoulUpTipMediator.h"
#include "qel/gameplay/soul/view/StrengthenSoulMediator.h"

namespace qel::features {

// The lambdas keep a reference to `client`, so it must outlive the entrance. They look up
// `HeroSoulSystem` when they are called, not while the feature is being registered.
void soul(Client& client) {
  client.get<HeroEntrances>().add(
      {.id = "soul",
       .order = 20,
       .icon = "shadowRoom",
       .name = "Soul_Title",
       .unlock = "Hero_Soul",
       .open = [&client](const std::string& hero) { client.get<HeroSoulSystem>().push(kStrengthenSoulView, {hero}); },
       .hasNew = [&client](const std::string& hero) { return client.get<HeroSoulSystem>().hasRedPoint(hero); },
       .advice = [&client](const std::string& hero) { return soulAdvice(client, hero); },
       .tabType = static_cast<int>(StrengthenViewType::kSoul)});
  // The last argument of `add` has the form of the data that the mediator's `enterWithData` takes,
  // so the two must change together.
  ViewRegistry& views = client.views();
  views.add<StrengthenSoulMediator>(kStrengthenSoulView, "asset/ui/StrengthenSoulView.csb", {"H002"});
  views.add<HeroSoulBagMediator>(kHeroSoulBagView, "asset/ui/HeroSoulBagView.csb", {"H002", "H002_SS2"});
  views.add<HeroSoulUpTipMediator>(kHeroSoulUpTipView, "asset/ui/HeroSoulUpTipView.csb",
                                   {.soulId = "1001", .heroId = "H002", .slotId = "H002_SS2"});
  // The temple's `enterWithData` takes no data, so none is given. It is the one view here with an
  // unlock of its own.
  views.add<HeroSoulTempleMediator>(kHeroSoulTempleView, "asset/ui/HeroSoulTempleView.csb").unlock = "Soul_Temple";
  // One of three needed units is chosen here, and the candidates mix a whole soul with a piece,
  // which is an item.
  views.add<HeroSoulTempleSelectMediator>(kHeroSoulTempleSelectTipView, "asset/ui/HeroSoulTempleSelectTipView.csb",
                                          {.selectList = {{"1001", "soul"}},
                                           .candidates = {{"1001", "soul"}, {"IM_FSoul1002", "item"}},
                                           .needCount = 3,
                                           .soulId = "1001"});
  // This popup takes the id of the piece, not of the soul, and finds the soul through the item.
  views.add<HeroSoulDebrisCompareMediator>(kHeroSoulDebrisCompareTipView, "asset/ui/HeroSoulDebrisCompareTipView.csb",
                                           {"IM_FSoul1001"});
  views.add<HeroSoulRebirthMediator>(kHeroSoulRebirthTipView, "asset/ui/HeroSoulRebirthTipView.csb",
                                     {"H002", "H002_SS2", "1001"});
  views.add<GetHeroSoulMediator>(kGetHeroSoulShowTipView, "asset/ui/GetHeroSoulShowTipView.csb", {"1001"});
}

}  // namespace qel::features
