/*
 * Lets the player pick a count of one item and sends a single request to sell it, use it or turn
 * it into essence. enterWithData sets up the texts and the slider for the given kind, the slider
 * calls refresh on a change, and onClickOk picks the request by the kind. The popup stays open
 * after the request and closes when a success event arrives.
 */
#include "qel/gameplay/bag/view/BagBatchUseSellMediator.h"

#include <algorithm>

#include "engine/widgets/Cell.h"
#include "protocol/develop.h"
#include "qel/gameplay/common/CountSliderWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/bag/ItemUse.h"

namespace qel {

void BagBatchUseSellMediator::enterWithData(const UseMany& data) {
  _data = data;
  const Item item(world(), data.entryId);
  const bool sells = data.selectType == UseMany::Kind::kForSell;
  _price = item.getSellNumber();
  // For a sale, Bag::spare sets the limit. Otherwise it is the smaller of the count in the bag and
  // the batch limit: 250 items with a limit of 100 offer 100.
  const std::int64_t offered = sells ? world().get<Bag>().spare(data.entryId)
                                     : std::min(_bag.getItemCount(data.entryId), _bag.getItemBatchUseCount().most);
  // Keeps the slider's range valid when nothing is offered; its lowest count is 1.
  const std::int64_t most = std::max<std::int64_t>(offered, 1);

  const char* title = sells && most == 1                          ? "Bag_SellOne"
                      : sells                                     ? "Bag_Text5"
                      : data.selectType == UseMany::Kind::kForUse ? "Bag_Text8"
                                                                  : "SoulTampleUI_20";
  setText("main.title", text(title));
  get<IconFactory>().show(view().child<Cell>("main.iconpanel"), data.entryId, 0, {.tips = false});
  setText("main.namelabel", item.getName());
  child("main.sellnode").setVisible(sells);
  // Tells what the item is for, so that nobody sells by mistake what a hero still needs.
  setText("main.what", world().get<RewardSystem>().getFunctionDesc({.code = data.entryId}));
  child("main.what").setVisible(sells);
  setText("main.btn_ok", text(sells ? "Bag_Sell" : "Common_Use"));
  // A sale starts at 1 and a use at the maximum, so with 30 items the slider stands at 1 or at 30.
  // It has to be bound before refresh, which reads it.
  _amount = &bindWidget<CountSliderWidget>("main.amount",
                                           {.choice = {sells ? 1 : most, most, 1}, .changed = [this] { refresh(); }});
  child("main.amount").setVisible(most > 1);
  onTap("main.btn_ok", &BagBatchUseSellMediator::onClickOk);
  // The screen that opened this popup shows the rewards.
  mapEvent(EVT_BAGUSEITEM_SUCC, [this](const BagChanged&) { close(); });
  mapEvent(EVT_USESELECTBOX_SUCC, &BagBatchUseSellMediator::onUsed);
  mapEvent(EVT_BAGUSESOULESSENCE_SUCC, &BagBatchUseSellMediator::onUsed);
  // The event doesn't name an item, so popups of the other kinds ignore it.
  mapEvent(EVT_SELL_ITEM_SUCC, [this, sells, most](const None&) {
    if (!sells) return;
    close();
    if (most == 1) showTip(text("BagUISellScuess"));
  });
  refresh();
}

void BagBatchUseSellMediator::refresh() {
  const CountChoice& choice = _amount->choice();
  setText("main.selectnumlabel", GameStyle::amountText(choice.count));
  setText("main.ownnumlabel", "/ " + GameStyle::amountText(choice.most));
  setText("main.sellnode.costnumlabel", GameStyle::amountText(choice.count * _price));
}

void BagBatchUseSellMediator::onClickOk() {
  // Looked up again, because the item may have left the bag while the popup was open.
  const BagEntry* entry = _bag.getEntryById(_data.entryId);
  const int count = _amount->count();
  if (!entry || count < 1) return;
  if (_data.selectType == UseMany::Kind::kForSell) return _bag.requestSellItem(_data.entryId, count);
  if (_data.selectType == UseMany::Kind::kEssence) return _bag.requestTransferSoulEssence(_data.entryId, count);
  // Refusal depends on the count. The popup stays open, so the player can pick a smaller one.
  if (ItemUse::of(world(), *entry->item, count).refusal == protocol::develop::kFull) return showTip(text("Bag_enery1"));
  _bag.tryUseOneItem(_data.entryId, count);
}

void BagBatchUseSellMediator::onUsed(const BagChanged& used) {
  popup(kGetRewardView, {.rewards = used.rewards});
  close();
}

}  // namespace qel
