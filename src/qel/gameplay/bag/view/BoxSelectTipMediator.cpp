/*
 * Shows the rewards of a box as a row of choices and opens one or more boxes for the chosen one.
 * enterWithData builds the choices and the slider; a tap on a choice or a move of the slider leads
 * to refresh. The request carries the count and the place of the choice, and its success event
 * shows the rewards and closes the popup.
 */
#include "qel/gameplay/bag/view/BoxSelectTipMediator.h"

#include <algorithm>

#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "qel/gameplay/common/CountSliderWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/Events.h"
#include "qel/gameplay/develop/model/bag/ItemUse.h"

namespace qel {

void BoxSelectTipMediator::enterWithData(const ChooseFromBox& data) {
  _boxId = data.itemId;
  const Item item(world(), _boxId);
  setText("main.title", item.getName());
  int place = 0;
  for (const std::string& id : item.getRewardIds()) {
    // Counts choices without content too, so that a place stays the position in the box's list. If
    // the second of three is empty, places 1 and 3 are shown.
    ++place;
    // A choice may bring several items; the first one is shown for all.
    if (const Rewards content = world().get<RewardSystem>().getContent(id); !content.empty())
      addChoice(place, content.front());
  }
  const std::int64_t held = std::max<std::int64_t>(_bag.getItemCount(_boxId), 1);
  // With 7 boxes held and at most 5 for one use, the slider ends at 5.
  const std::int64_t most = std::min<std::int64_t>(held, ItemUse::of(world(), item).most);
  _amount = &bindWidget<CountSliderWidget>("main.amount", {.choice = {1, most, 1}, .changed = [this] { refresh(); }});
  child("main.amount").setVisible(most > 1);
  child("main.count").setVisible(most > 1);
  onTap("main.btn_ok", &BoxSelectTipMediator::onClickOk);
  mapEvent(EVT_USESELECTBOX_SUCC, [this](const BagChanged& used) {
    popup(kGetRewardView, {.rewards = used.rewards});
    close();
  });
  refresh();
}

void BoxSelectTipMediator::addChoice(int place, const Reward& reward) {
  Node& entry = child("main.choices").add(child("choice").clone());
  // choose compares this tag with the chosen place to set the mark.
  entry.setVisible(true).setTag(place);
  get<IconFactory>().show(entry.child<Cell>("icon"), reward, {.tips = false});
  entry.child<Label>("name").setText(world().get<RewardSystem>().getName(reward));
  onTap(entry, [this, place] { choose(place); });
}

void BoxSelectTipMediator::choose(int place) {
  _chosen = place;
  for (const auto& entry : child("main.choices").children())
    entry->child<Cell>("icon").setChosen(entry->tag() == place);
  refresh();
}

void BoxSelectTipMediator::refresh() {
  const CountChoice& choice = _amount->choice();
  setText("main.count", GameStyle::amountText(choice.count) + " / " + GameStyle::amountText(choice.most));
  // Nothing is chosen at first, so the button stays disabled until a tap on a choice.
  view().child<Button>("main.btn_ok").setEnabled(_chosen > 0);
}

void BoxSelectTipMediator::onClickOk() {
  if (_chosen > 0) _bag.tryUseOneItem(_boxId, _amount->count(), _chosen);
}

}  // namespace qel
