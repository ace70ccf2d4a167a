#include "qel/gameplay/hero/view/BuyEatItemMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Hold.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Cell.h"
#include "qel/base/Events.h"
#include "qel/base/IconFactory.h"
#include "qel/base/widgets/CostWidget.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/utils/GameStyle.h"

namespace qel {

void BuyEatItemMediator::enterWithData(const BuyEatItem& data) {
  _data = data;
  dispatch(EVT_SENDHEROUPSENDMESS_SUCC);
  const Amounts costs = Purchases(world()).expItem(data.itemId, 1).step.costs;
  if (!costs.empty()) _price = costs.front();
  const BagSystem& bag = get<BagSystem>();
  _choice = CountChoice::upTo(world().config().constant("Hero_BuyExp_MaxCount").integer(1), bag.getItemCount(_price.id),
                              _price.amount);

  get<IconFactory>().show(view().child<Cell>("main.item"), data.itemId, 0, {.tips = false});
  setText("main.name_text", world().get<RewardSystem>().getName({.code = data.itemId}));
  setText("main.item_count",
          text("Item_Held", Value::map({{"num", GameStyle::amountText(bag.getItemCount(data.itemId))}})));
  _cost = &bindWidget<CostWidget>("main.cost");
  keep(view().child<Slider>("main.slider").moved().connect([this](float percent) {
    _choice.setPercent(percent);
    refresh();
  }));
  bindStep("main.left_btn", -1);
  bindStep("main.right_btn", 1);
  onTap("main.maxbtn", &BuyEatItemMediator::onClickMax);
  onTap("main.btn_buy", &BuyEatItemMediator::onClickBuy);
  mapEvent(EVT_BUYEXPITEM_SUCC, &BuyEatItemMediator::onBought);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &BuyEatItemMediator::refresh);
  refresh();
}

void BuyEatItemMediator::bindStep(const char* button, int by) {
  onTap(button, [this, by] { change(by); });
  keep(onHold(
      child(button), [this, by] { change(by); }, 0.3f, 0.15f));
}

void BuyEatItemMediator::change(int by) {
  if (!_choice.step(by)) showTip(text(by > 0 ? "Strenghten_Text122" : "Strenghten_Text121"));
  refresh();
}

void BuyEatItemMediator::refresh() {
  view().child<Slider>("main.slider").setPercent(_choice.percent());
  setText("main.count", text("Strenghten_Text19", Value::map({{"num1", _choice.count}, {"num2", _choice.most}})));
  _cost->setCost({.id = _price.id, .amount = _price.amount * _choice.count});
}

void BuyEatItemMediator::onClickMax() { change(std::max(static_cast<int>(_choice.most - _choice.count), 1)); }

void BuyEatItemMediator::onClickBuy() {
  if (_choice.count == 0) return showTip(text("Strenghten_Text172"));
  const Shortage feedback = _price.id == CurrencyIdKind::kDiamond ? Shortage::Source : Shortage::Tip;
  if (!get<BagSystem>().checkCostEnough(_price.id, _price.amount * _choice.count, feedback)) return;
  get<BagSystem>().requestBuyEatItem(_data.itemId, static_cast<int>(_choice.count));
}

void BuyEatItemMediator::onBought() {
  showTip(text("BUY_EXPITEM_SCUESS"));
  close();
}

}  // namespace qel
