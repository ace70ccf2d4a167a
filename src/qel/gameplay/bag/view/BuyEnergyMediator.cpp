/*
 * Adds to the daily purchase popup what is special about stamina: the time until it is full and an
 * item from the bag that can be used instead. The base class drives the purchase and calls the
 * overrides here. Both a purchase and a used item end in the same animation of the gain.
 */
#include "qel/gameplay/bag/view/BuyEnergyMediator.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "qel/gameplay/bag/api.h"
#include "qel/gameplay/bag/view/EnergyGain.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/common/TimeAgo.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/utils/Audio.h"

namespace qel {

void BuyEnergyMediator::enterWithData() {
  onTap("main.Panel_item.Button_use", &BuyEnergyMediator::onClickUse);
  PriceGuard::cover(client(), view().child<Button>("main.Panel_item.Button_use"));
  mapEvent(EVT_BUYENERGY_SUCC, [this](const EnergyBought& bought) { playEnergyGain(*this, view(), bought.addNum); });
  mapEvent(EVT_BAGUSEITEM_SUCC, [this](const BagChanged& used) {
    if (!used.rewards.empty()) playEnergyGain(*this, view(), used.rewards.front().amount);
  });
  // open calls refresh, which already runs the override below. The last value hides the button
  // that buys everything left.
  open({std::string(CurrencyIdKind::kPower), "Tapenergy_Tips01", "BuyStamina_Times", false});
  every(1, [this] { showRecovery(); });
  get<EventPointsSystem>().showEventPoints(*this, kBuyEnergyView.name);
}

void BuyEnergyMediator::refresh() {
  DailyBuyMediator::refresh();
  showRecovery();
  const std::vector<std::string> ids = _bag.getPowerEntryIds();
  // Only the first stamina item is offered. When it is used up, the next refresh takes the one
  // that is then first, or hides the panel.
  _itemId = ids.empty() ? "" : ids.front();
  child("main.Panel_item").setVisible(!_itemId.empty());
  const BagEntry* entry = _bag.getEntryById(_itemId);
  if (!entry) return;
  get<IconFactory>().show(view().child<Cell>("main.Panel_item.icon"), _itemId, 0, {.tips = false});
  setText("main.Panel_item.name", entry->item->getName());
  setText("main.Panel_item.count", text("Item_Held", Value::map({{"num", GameStyle::amountText(entry->count)}})));
}

/// Shows when the stamina will be full again without any purchase.
void BuyEnergyMediator::showRecovery() {
  // An empty text means that there is no time to show, so the line is hidden.
  const std::string wait =
      timeUntilHeld(world(), CurrencyIdKind::kPower, world().get<Bag>().recoveryLimit(CurrencyIdKind::kPower));
  child("main.back").setVisible(!wait.empty());
  setText("main.back", text("Tapenergy_Back", Value::map({{"time", wait}})));
}

// The count can be ignored, because without the button for all purchases it is 1.
void BuyEnergyMediator::buy(int) {
  get<Audio>().play("Se_Click_Energy");
  _bag.requestBuyEnergy();
}

void BuyEnergyMediator::onClickUse() {
  const BagEntry* entry = _bag.getEntryById(_itemId);
  if (!entry) return;
  const std::string why = _bag.whyNotUsable(*entry->item);
  if (why.empty()) {
    // An item with a link is used elsewhere, so no request is sent.
    if (const std::string link = entry->item->getLink(); !link.empty()) return static_cast<void>(openLink(link));
    return _bag.tryUseOneItem(_itemId, 1);
  }
  get<Audio>().play("Se_Ty_Error");
  showTip(text(why));
}

}  // namespace qel
