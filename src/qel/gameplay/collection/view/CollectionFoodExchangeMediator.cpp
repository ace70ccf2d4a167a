/*
 * Fills a list with a row for each offer of FoodExchange, showing the food's name, quality and the
 * number held in the bag. Tapping a row's button opens the popup in which the exchange itself is
 * made.
 */
#include "qel/gameplay/collection/view/CollectionFoodExchangeMediator.h"

#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/collection/model/FoodExchange.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void CollectionFoodExchangeMediator::enterWithData() {
  const FoodExchange exchange(world());
  for (const Value& offer : exchange.offers().items()) {
    const std::string id = offer["id"].text();
    Node& place = view().child<ScrollView>("main.listview").content().add(child("offer").clone());
    place.setVisible(true).setName(id);
    const Reward reward{.code = id};
    place.child<Label>("title").setText(RewardSystem(world()).getName(reward));
    GameStyle::setQualityText(place.child<Label>("title"), RewardSystem(world()).getQuality(reward));
    const auto show = [this, id, &place] {
      get<IconFactory>().show(place.child<Cell>("item"), id, world().get<Bag>().count(id), {.size = 84});
    };
    show();
    // The rows are built once, so the held number is kept current here: show() counts the bag
    // again after each synchronization of the player.
    mapEvent(EVT_PLAYER_SYNCHRONIZED, [show](const auto&) { show(); });
    onTap(place.child("btn_swap"), [this, id] { popup(kCollectionFoodExchangeSelectView, {id, 1}); });
  }
}

}  // namespace qel
