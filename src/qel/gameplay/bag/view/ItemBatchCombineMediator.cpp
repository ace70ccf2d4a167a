/*
 * Lets the player choose with a slider how often to combine pieces, and sends that count as one
 * request. Changes of the slider or of the bag lead to refresh(), which redraws the amounts.
 * Success arrives as an event with the rewards. They wait in _made while a clip plays and go to
 * the reward popup when it ends, or when this popup closes earlier.
 */
#include "qel/gameplay/bag/view/ItemBatchCombineMediator.h"

#include <utility>

#include "engine/Clip.h"
#include "engine/widgets/Cell.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CountSliderWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/Events.h"

namespace qel {

void ItemBatchCombineMediator::enterWithData(const CombineItem& data) {
  _combining = Combining::of(world(), data.id);
  // Nothing can be made from this item. Returning here means that the handlers below, which need
  // _amount, are not bound.
  if (_combining.to.empty()) return after(0, [this] { close(); });
  get<IconFactory>().show(view().child<Cell>("main.papers.from"), _combining.from, 0, {.tips = false});
  get<IconFactory>().show(view().child<Cell>("main.papers.to"), _combining.to);
  setText("main.Text_desc", text("Strenghten_Text178", Value::map({{"num", _combining.cost}})));
  _amount = &bindWidget<CountSliderWidget>("main.amount", {.choice = {}, .changed = [this] { refresh(); }});
  onTap("main.papers.from", [this] { popup(kSourceView, {.id = _combining.from, .needNum = _combining.cost}); });
  onTap("main.btn_combine", &ItemBatchCombineMediator::onClickCombine);
  // The player may now have more or fewer pieces.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this](const auto&) {
    // If nothing could be combined before, there is no choice to keep, and new pieces select the
    // full amount. Otherwise the player's count stays, cut to what the pieces allow: with a cost
    // of 10, a count of 5 and 32 pieces left, most() is 3 and so is the new count.
    if (_amount->choice().most == 0) return chooseAll();
    _amount->setChoice({std::min<std::int64_t>(_amount->count(), most()), most(), 0, CountChoice::Rounding::Nearest});
    refresh();
  });
  mapEvent(EVT_BAG_COMPOSEITEM_SUCC, [this](const BagChanged& made) { onCombined(made.rewards); });
  chooseAll();
}

void ItemBatchCombineMediator::chooseAll() {
  // The count starts at its maximum: 47 pieces at a cost of 10 allow 4, and 7 pieces stay over.
  _amount->setChoice({most(), most(), 0, CountChoice::Rounding::Nearest});
  refresh();
}

void ItemBatchCombineMediator::refresh() {
  const std::int64_t held = _bag.getItemCount(_combining.from);
  setText("main.papers.Text_count1", GameStyle::amountText(held));
  GameStyle::setCostText(label("main.papers.Text_count1"), held >= _combining.cost);
  setText("main.papers.Text_count2", "/ " + GameStyle::amountText(_combining.cost));
  setText("main.papers.Text_count3", "\u00D7" + GameStyle::amountText(_amount->count()));
  child("main.btn_combine").setGray(_amount->count() == 0);
}

void ItemBatchCombineMediator::onClickCombine() {
  const int count = _amount->count();
  if (_busy) return;
  if (count == 0) return showTip(text("Strenghten_Text180"));
  // Set before the request goes out, so that a second tap does not send the same pieces again.
  _busy = true;
  _bag.requestComposeItem(_combining.from, count, bind([this] { _busy = false; }));
}

void ItemBatchCombineMediator::onCombined(const Rewards& rewards) {
  // Kept in the mediator and not in the callback of the clip, so that willBeClosed() can still
  // show them if the popup closes before the clip ends.
  _made = rewards;
  Clip& clip = view().add(std::make_unique<Clip>("hecheng_choukasuipianhecheng"), 10);
  clip.setPosition(view().fromWorld(child("main.papers").worldBounds().center())).setTouchable(false);
  clip.atEnd([this, &clip] {
    clip.remove();
    _busy = false;
    chooseAll();
    showMadeItems();
  });
  clip.playOnce();
}

void ItemBatchCombineMediator::showMadeItems() {
  // Reading _made also empties it, so the end of the clip and willBeClosed() can both call this,
  // and the same items are shown only once.
  if (const Rewards made = std::exchange(_made, {}); !made.empty()) popup(kGetRewardView, {.rewards = made});
}

}  // namespace qel
