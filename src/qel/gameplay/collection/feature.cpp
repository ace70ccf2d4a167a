/*
 * Puts the collection into the client: one entrance on the home screen, then a registration for
 * each of its views. A registration ties a view name to a mediator class and a layout file, so
 * that code elsewhere can open the view by name alone. The entrance, the main view and the favor
 * view carry the same unlock key.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/collection/api.h"
#include "qel/gameplay/collection/view/CharacterFavorMediator.h"
#include "qel/gameplay/collection/view/CollectionCharacterMediator.h"
#include "qel/gameplay/collection/view/CollectionFileMediator.h"
#include "qel/gameplay/collection/view/CollectionFoodExchangeMediator.h"
#include "qel/gameplay/collection/view/CollectionFoodExchangeSelectMediator.h"
#include "qel/gameplay/collection/view/CollectionMainMediator.h"
#include "qel/gameplay/collection/view/CollectionMemoryMediator.h"
#include "qel/gameplay/collection/view/CollectionPictureMediator.h"
#include "qel/gameplay/collection/view/CollectionRewardTipsMediator.h"
#include "qel/gameplay/collection/view/CollectionSuperFoodBuyMediator.h"
#include "qel/gameplay/collection/view/FoodMakePopMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel::features {

void collection(Client& client) {
  // Both lambdas hold `client` by reference, so it must outlive the entrance list. They run on
  // demand: the red point is asked of CollectionSystem at each call, not fixed here.
  client.get<HomeEntrances>().add({.id = "scrapbook",
                                   .place = HomeEntrance::Place::Bottom,
                                   .order = 40,
                                   .icon = "scrapbook",
                                   .name = "Collect_Home",
                                   .unlock = "Collect_Photograph",
                                   .open = [&client] { client.open(Route::to(kCollectionMainView)); },
                                   .hasNew = [&client] { return client.get<CollectionSystem>().hasRedPoint(); },
                                   .subtitle = {}});
  ViewRegistry& views = client.views();
  // `add` returns a registration whose `unlock` is filled in afterwards. The key repeats the one
  // of the home entrance, because the view can also be opened without that button.
  views.add<CollectionMainMediator>(kCollectionMainView, "asset/ui/CollectionMainView.csb").unlock =
      "Collect_Photograph";
  views.add<CollectionPictureMediator>(kCollectionPictureView, "asset/ui/CollectionPictureView.csb");
  views.add<CollectionCharacterMediator>(kCollectionCharacterView, "asset/ui/CollectionCharacterView.csb");
  views.add<CollectionFileMediator>(kCollectionFileView, "asset/ui/CollectionFileView.csb");
  views.add<CollectionMemoryMediator>(kCollectionMemoryView, "asset/ui/CollectionMemoryView.csb");
  views.add<CharacterFavorMediator>(kCharacterFavorView, "asset/ui/CharacterFavorView.csb", {"H002"}).unlock =
      "Collect_Photograph";
  // The braces hold a hero id and a food id, the same pair in the same order that
  // CharacterFavorMediator passes when it opens this popup.
  views.add<FoodMakePopMediator>(kFoodMakePopView, "asset/ui/FoodMakePopView.csb", {"H002", "CollectPhase_H002_1_3"});
  views.add<CollectionFoodExchangeMediator>(kCollectionFoodExchangeView, "asset/ui/CollectionFoodExchangeView.csb");
  views.add<CollectionFoodExchangeSelectMediator>(kCollectionFoodExchangeSelectView,
                                                  "asset/ui/CollectionFoodExchangeSelectView.csb", {"IM_Food03", 2});
  views.add<CollectionSuperFoodBuyMediator>(kCollectionSuperFoodBuyView, "asset/ui/CollectionSuperFoodBuyView.csb",
                                            {"IM_Food03", 2});
  views.add<CollectionRewardTipsMediator>(kCollectionRewardTipsView, "asset/ui/CollectionRewardTipsView.csb",
                                          {"CollectGroup_1"});
}

}  // namespace qel::features
