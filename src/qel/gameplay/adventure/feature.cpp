/*
 * Starts the Road Show's system, registers its views and puts its entrance on the home screen. The
 * entrance's mark and bubble build a new AdventureStage at each call, so they follow the player's
 * current data and need no refresh. The callbacks hold a reference to `client`, which has to live
 * as long as they can be called.
 */
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/adventure/api.h"
#include "qel/gameplay/adventure/controller/AdventureSystem.h"
#include "qel/gameplay/adventure/view/AdventureBoxMediator.h"
#include "qel/gameplay/adventure/view/AdventureEmbattleMediator.h"
#include "qel/gameplay/adventure/view/AdventureMapMediator.h"
#include "qel/gameplay/adventure/view/AdventureStageMediator.h"
#include "qel/gameplay/home/api.h"

namespace qel::features {

namespace {

/// The icon in the bubble over the entrance; "" for none.
std::string bubbleOf(const AdventureStage& stage) {
  const auto bubble = stage.isShowHomeAdventureBubble();
  if (!bubble) return {};
  // Only a box needs the bubble's quality, to find its picture in the table. The other types have
  // a fixed icon.
  switch (bubble->type) {
    case AdventureBubbleType::kBox:
      return stage.getBoxConfig(bubble->quality)["Picture"].text();
    case AdventureBubbleType::kVigour:
      return std::string(CurrencyIdKind::kVigour);
    case AdventureBubbleType::kReward:
      return "roadSack";
    case AdventureBubbleType::kGold:
      return std::string(CurrencyIdKind::kGold);
  }
  // Each case above returns, so only a type without a case gets here and shows no icon.
  return {};
}

}  // namespace

void adventure(Client& client) {
  client.startWith<AdventureSystem>();
  ViewRegistry& views = client.views();
  views.add<AdventureStageMediator>(kAdventureStageView, "asset/ui/AdventureStageView.csb").unlock = "Adventure_Stage";
  views.add<AdventureMapMediator>(kAdventureMapView, "asset/ui/AdventureMapView.csb");
  views.add<AdventureEmbattleMediator>(kAdventureEmbattleView, "asset/ui/AdventureEmbattleView.csb",
                                       {.battleIndex = 1});
  views.add<AdventureBoxMediator>(kAdventureBoxView, "asset/ui/AdventureBoxView.csb");
  client.get<HomeEntrances>().add({.id = "adventure",
                                   .place = HomeEntrance::Place::Right,
                                   .order = 302,
                                   .icon = "roadshow",
                                   .name = "Unlock_Adventure_Stage_Name",
                                   .unlock = "Adventure_Stage",
                                   .open = [&client] { client.open(Route::to(kAdventureStageView)); },
                                   .hasNew =
                                       [&client] {
                                         const AdventureStage stage(client.world());
                                         // While `load` is empty, isShowHomeAdventureBubble gives
                                         // no bubble, so before any goods are stored this mark is
                                         // what draws the player in.
                                         return stage.data()["load"].empty() || stage.isVigourFull();
                                       },
                                   .subtitle = {},
                                   .bubble = [&client] { return bubbleOf(AdventureStage(client.world())); }});
}

}  // namespace qel::features
