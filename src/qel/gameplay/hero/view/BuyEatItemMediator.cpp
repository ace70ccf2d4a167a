/*
 * Sells one kind of exp item to the player on behalf of a hero. The price of a single item is read
 * once into `_price`; offer() turns it and the money held into slider limits, and refresh()
 * redraws held items, count and total. The buy button sends a request, and the popup closes only
 * when the success event arrives.
 */
#include "qel/gameplay/hero/view/BuyEatItemMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/widgets/Cell.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/CountSliderWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

void BuyEatItemMediator::enterWithData(const BuyEatItem& data) {
  _data = data;
  dispatch(EVT_SENDHEROUPSENDMESS_SUCC);
  // Asked for a quantity of 1, so that `_price` can be multiplied by the slider's count later.
  // Only the first cost is used.
  const Amounts costs = Purchases(world()).expItem(data.itemId, 1, data.heroId).step.costs;
  if (!costs.empty()) _price = costs.front();

  get<IconFactory>().show(view().child<Cell>("main.item"), data.itemId, 0, {.tips = false});
  setText("main.name_text", world().get<RewardSystem>().getName({.code = data.itemId}));
  _cost = &bindWidget<CostWidget>("main.btn_buy.cost");
  _amount = &bindWidget<CountSliderWidget>("main.amount", {.choice = offer(), .changed = [this] { refresh(); }});
  onTap("main.btn_buy", &BuyEatItemMediator::onClickBuy);
  mapEvent(EVT_BUYEXPITEM_SUCC, &BuyEatItemMediator::onBought);
  // A popup above this one may have brought more money.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const Value&) {
    // A new offer brings its own count, so the player's choice is put back, cut to what is
    // affordable now: 20 chosen with a most of 12 becomes 12.
    CountChoice now = offer();
    now.count = std::min<std::int64_t>(_amount->count(), now.most);
    _amount->setChoice(now);
    refresh();
  });
  refresh();
}

// The result depends on the money held at this moment, so it must be asked for again whenever the
// bag changes.
CountChoice BuyEatItemMediator::offer() const {
  return CountChoice::upTo(world().config().constant("Hero_BuyExp_MaxCount").integer(),
                           get<BagSystem>().getItemCount(_price.id), _price.amount);
}

void BuyEatItemMediator::refresh() {
  setText("main.item_count",
          text("Item_Held", Value::map({{"num", GameStyle::amountText(get<BagSystem>().getItemCount(_data.itemId))}})));
  const CountChoice& choice = _amount->choice();
  setText("main.count", text("Strenghten_Text19", Value::map({{"num1", choice.count}, {"num2", choice.most}})));
  const Amount cost{_price.id, _price.amount * choice.count};
  _cost->setCost({.id = cost.id, .amount = cost.amount});
  // Gray is only a look: onClickBuy() still gets the tap and explains what is missing.
  child("main.btn_buy").setGray(choice.count == 0 || !world().get<Bag>().covers({cost}));
}

void BuyEatItemMediator::onClickBuy() {
  if (_amount->count() == 0) return showTip(text("Strenghten_Text172"));
  const Shortage feedback = _price.id == CurrencyIdKind::kDiamond ? Shortage::Source : Shortage::Tip;
  // Checks the total, not the unit price: 4 items at 30 need 120. If the money is short, nothing
  // is sent and the popup stays open.
  if (!get<BagSystem>().checkCostEnough(_price.id, _price.amount * _amount->count(), feedback)) return;
  get<BagSystem>().requestBuyEatItem(_data.itemId, _amount->count(), _data.heroId);
}

void BuyEatItemMediator::onBought() {
  showTip(text("BUY_EXPITEM_SCUESS"));
  close();
}

}  // namespace qel
