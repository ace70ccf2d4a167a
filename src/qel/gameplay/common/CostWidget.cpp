/*
 * Writes a price into a view and colours it by whether the bag covers it. The widget repeats this
 * on each synchronization, while the static show() does it once for views that have no widget.
 */
#include "qel/gameplay/common/CostWidget.h"

#include "engine/Note.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/PriceGuard.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

CostWidget::CostWidget(Client& client, Node& view, Data data) : BaseWidget(client, view), _data(std::move(data)) {
  refresh();
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &CostWidget::refresh);
}

void CostWidget::setCost(Data data) {
  _data = std::move(data);
  refresh();
}

void CostWidget::show(Client& client, Node& view, const Data& data) {
  // PriceGuard reads the price from here.
  Note<Amount>::on(view).value = data.hasOwnConfirmation ? Amount() : Amount{data.id, data.amount};

  // An empty id means that nothing is paid: no icon, no look into the bag, and the colour for
  // enough.
  const bool free = data.id.empty();
  view.child("icon").setVisible(!free);
  if (!free) view.child<Sprite>("icon").setPicture(client.get<IconFactory>().createPic(data.id));
  const std::int64_t held = free ? 0 : client.world().get<Bag>().count(data.id);
  const std::string amount = GameStyle::amountText(data.amount);
  auto& label = view.child<Label>("amount");
  label.setText(data.showHeld ? GameStyle::amountText(held) + "/" + amount : amount);
  // Remembers the verdict by value, so that the handler connected below can set the colour again
  // when the button's surface changes, without counting the bag anew.
  const auto colour = [&label, enough = free || held >= data.amount] { GameStyle::setCostText(label, enough); };
  colour();
  for (Node* around = view.parent(); around; around = around->parent()) {
    auto* button = dynamic_cast<Button*>(around);
    if (!button) continue;
    PriceGuard::cover(client, *button);
    Note<Connection>::on(view).value = button->surfaceChanged().connect(colour);
  }
}

}  // namespace qel
