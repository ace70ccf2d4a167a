/*
 * Shows a food's effect and materials and sends the request to make it. The popup keeps just the
 * hero's and the food's ids; step() derives the costs from the collection each time, so refresh()
 * can redraw the materials whenever the player's data changes. Making the food doesn't close the
 * popup by itself: that is left to the event which enterWithData() subscribes to.
 */
#include "qel/gameplay/collection/view/FoodMakePopMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Cell.h"
#include "engine/widgets/Label.h"
#include "legs/GameConfigs.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/utils/Audio.h"

namespace qel {

void FoodMakePopMediator::enterWithData(const FoodMake& data) {
  _data = data;
  const HeroCollectionState* hero = get<CollectionSystem>().getCollection().getHeroState(data.heroId);
  const auto dish = world().config().row<"CollectPhase">(data.phaseId);
  // step() uses the hero's state without a check, so a hero without one has to be turned away
  // here, before the first refresh().
  if (!hero || dish.isNull()) return after(0, [this] { close(); });
  view().child<Cell>("main.dish").setIcon(dish["PhaseImg"].view());
  view().child<Cell>("main.dish").setQuality(4);
  setText("main.name", text(dish["ItemName"].view()));
  std::string gives;
  for (const auto& line : get<CollectionSystem>().getFoodAttrDesc(dish["Attr"].view()))
    gives += (gives.empty() ? "" : "\n") + line.attrName + " +" + line.attrNum;
  setText("main.gives", gives);
  const bool made = hero->getPhaseStatusById(data.phaseId) == CollectLockType::kUnlock;
  child("main.made").setVisible(made);
  child("main.costs").setVisible(!made);
  child("main.make_btn").setVisible(!made);
  onTap("main.make_btn", &FoodMakePopMediator::onClickMake);
  setClickEnv("foodMake.make_btn", "main.make_btn");
  // Closes on this event whichever hero it carries; the argument isn't looked at.
  mapEvent<HeroChanged>(EVT_COLLECT_UNLOCKFAVOR_SUCC, [this](const auto&) { close(); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &FoodMakePopMediator::refresh);
  refresh();
}

GrowthStep FoodMakePopMediator::step() const {
  return get<CollectionSystem>().getCollection().getHeroState(_data.heroId)->foodStep(_data.phaseId);
}

void FoodMakePopMediator::refresh() {
  const Amounts costs = step().costs;
  // The grey button still takes taps: it tells what is missing.
  child("main.make_btn").setGray(!world().get<Bag>().covers(costs));
  Node& row = child("main.costs");
  // The rows are built anew on each call, so the old ones must go first or they would pile up with
  // each synchronization.
  row.removeChildren();
  for (const Amount& cost : costs) {
    Node& material = row.add(child("cost").clone());
    material.setVisible(true).setName(cost.id);
    const std::int64_t held = world().get<Bag>().count(cost.id);
    get<IconFactory>().show(material.child<Cell>("item"), cost.id, 0, {.tips = false, .size = 72});
    material.child("item").setGray(held < cost.amount);
    material.child<Label>("amount").setText(GameStyle::amountText(held) + "/" + GameStyle::amountText(cost.amount));
    GameStyle::setCostText(material.child<Label>("amount"), held >= cost.amount);
    // The cost is captured by value, because the list it comes from ends with this method while
    // the tap comes later.
    onTap(material.child("item"), [this, cost] { onClickMaterial(cost); });
  }
}

void FoodMakePopMediator::onClickMaterial(const Amount& cost) {
  const bool rare = Item(world(), cost.id).getType() == ItemType::kCollectTeam;
  const bool lacks = world().get<Bag>().count(cost.id) < cost.amount;
  // A rare food that is short can be bought, unless the configuration closes this. Any other
  // material goes straight to the popup with its sources.
  if (rare && lacks && !world().get<GameConfigs>().has("closesuperFoodBuy")) {
    const Purchases::Offer offer = Purchases(world()).rareFood(cost.id, 1);
    const int left = offer.most - offer.used;
    // The popup starts with no more than may still be bought: a cost of 5 with 3 left passes 3.
    // With none left, the player gets the tip and then also the sources below.
    if (left > 0)
      return popup(kCollectionSuperFoodBuyView, {cost.id, static_cast<int>(std::min<std::int64_t>(cost.amount, left))});
    showTip(text("Collect_RareFoodBuy_Tip"));
  }
  popup(kSourceView, {.id = cost.id, .needNum = cost.amount, .hasWipeTip = true});
}

void FoodMakePopMediator::onClickMake() {
  std::string missing;
  // Checks each cost on its own to list everything that is short, not just the first. The no-break
  // spaces keep a number on the same line as the start of its item's name.
  for (const Amount& cost : step().costs)
    if (const auto lacks = world().get<Bag>().shortage({cost}))
      missing += (missing.empty() ? "" : ", ") + std::to_string(lacks->amount) + "\u00A0\u00D7\u00A0" +
                 Item(world(), cost.id).getName();
  if (!missing.empty()) {
    get<Audio>().play("Se_Ty_Error");
    return showTip(text("Collection_Text3", Value::map({{"what", missing}})));
  }
  get<Audio>().play("Se_Effect_Cook");
  get<CollectionSystem>().requestUnlockFavor(_data.heroId, _data.phaseId);
}

}  // namespace qel
