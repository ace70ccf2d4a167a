/*
 * Shows costs against what the bag holds and keeps the pay button in step with them. `show` stores
 * the costs, and `refresh` draws everything from the stored fields. It also runs on each
 * EVT_PLAYER_SYNCHRONIZED, even before the first `show`, so it must cope with empty costs and with
 * repeated runs.
 */
#include "qel/gameplay/common/GrowthCostsWidget.h"

#include "engine/widgets/Button.h"
#include "engine/widgets/Cell.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/common/PriceGuard.h"

namespace qel {

GrowthCostsWidget::GrowthCostsWidget(Client& client, Node& view) : BaseWidget(client, view) {
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &GrowthCostsWidget::refresh);
}

// Doesn't redraw, so the button changes only with the next `refresh`. The widget keeps the
// pointer, so the button has to live as long as refreshes may come.
void GrowthCostsWidget::setPayButton(Button& button, bool levels) {
  _button = &button;
  _eachTapPays = levels;
}

void GrowthCostsWidget::show(const Amounts& costs, bool open) {
  _costs = costs;
  _buttonPays = open;
  refresh();
}

void GrowthCostsWidget::refresh() {
  if (_button) {
    PriceGuard& guard = PriceGuard::cover(client(), *_button);
    guard.letRepeat(_eachTapPays);
    guard.setPrice(_buttonPays ? _costs : Amounts());
    _button->setGray(_buttonPays && !world().get<Bag>().covers(_costs));
  }
  Node& entries = child("entries");
  // Entries are reused and not removed. When three costs become one, the second and third entry
  // stay hidden until they are needed again.
  for (const auto& entry : entries.children()) entry->setVisible(false);
  for (std::size_t i = 0; i < _costs.size(); ++i) {
    // The handler is bound once, when the entry is made. It keeps the index and not the cost, so a
    // reused entry opens the source of the cost it shows now.
    if (entries.children().size() <= i)
      onTap(entries.add(child("cost").clone()).child("item"), [this, i] {
        popup(kSourceView, {.id = _costs.at(i).id, .needNum = _costs.at(i).amount, .hasWipeTip = true});
      });
    Node& entry = entries.children()[i]->setVisible(true);
    const Amount& cost = _costs[i];
    const std::int64_t held = world().get<Bag>().count(cost.id);
    Cell& cell = entry.child<Cell>("item");
    get<IconFactory>().show(cell, cost.id, 0, {.tips = false, .size = cell.size().width});
    Label& amount = entry.child<Label>("amount");
    // Players have millions of a currency, so only the price is shown.
    const bool currency = Item::isCurrency(cost.id);
    amount.setText((currency ? "" : GameStyle::amountText(held) + " / ") + GameStyle::amountText(cost.amount));
    GameStyle::setCostText(amount, held >= cost.amount);
    if (!_showsNames) continue;
    Label& name = entry.child<Label>("name");
    name.setVisible(!currency);
    name.setText(Item(world(), cost.id).getName());
    GameStyle::setQualityText(name, Item(world(), cost.id).getQuality());
  }
}

}  // namespace qel
