#include "qel/gameplay/common/CostWidget.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

CostWidget::CostWidget(Client& client, Node& view, Data data) : BaseWidget(client, view) {
  setCost(std::move(data));
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &CostWidget::refresh);
}

void CostWidget::setCost(Data data) {
  _data = std::move(data);
  child("icon").setVisible(!_data.id.empty());
  if (!_data.id.empty()) view().child<Sprite>("icon").setPicture(get<IconFactory>().createPic(_data.id));
  refresh();
}

bool CostWidget::enough() const { return world().get<Bag>().count(_data.id) >= _data.amount; }

void CostWidget::refresh() {
  std::string amount = GameStyle::amountText(_data.amount);
  if (_data.showHeld) amount = GameStyle::amountText(world().get<Bag>().count(_data.id)) + "/" + amount;
  setText("amount", amount);
  GameStyle::setCostText(label("amount"), _data.id.empty() || enough());
}

}  // namespace qel
