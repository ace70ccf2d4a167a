#include "qel/gameplay/common/TopInfoWidget.h"

#include "engine/Layout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

TopInfoWidget::TopInfoWidget(Client& client, Node& view, Data data) : BaseWidget(client, view) {
  updateTitle(data.title);
  getBtnBack().setVisible(data.btnHandler != nullptr);
  if (data.btnHandler) onTap("btn_back", std::move(data.btnHandler));
  setCurrencies(std::move(data.currencyInfo));
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &TopInfoWidget::refresh);
  every(1, [this] { refresh(); });  // stamina and its kind grow by themselves
}

void TopInfoWidget::setCurrencies(std::vector<std::string> ids) {
  _currencies = std::move(ids);
  Node& row = child("bars");
  row.removeChildren();
  const Node& pattern = child("currency_bar");
  for (const std::string& id : _currencies) {
    Node& bar = row.add(pattern.clone());
    bar.setName(id).setVisible(true);
    bar.child<Sprite>("icon_node").setPicture(get<IconFactory>().createPic(id));
    get<IconFactory>().bindTouchHander(bar, {.code = id});
  }
  refresh();
}

Node* TopInfoWidget::getBarNode(std::string_view currency) const { return child("bars").find(currency); }

void TopInfoWidget::refresh() {
  const Bag& bag = world().get<Bag>();
  for (const std::string& id : _currencies) {
    Label& amount = child("bars").child(id).child<Label>("amount");
    std::string text = GameStyle::amountText(bag.count(id));
    if (id == CurrencyIdKind::kPower) text += "/" + std::to_string(bag.recoveryLimit(id));  // it grows up to there
    if (amount.text() != text) amount.setText(text);
  }
}

TopInfoWidget& showTopInfo(QelAreaViewMediator& screen, std::string_view title,
                           const std::vector<std::string_view>& currencies) {
  return screen.addWidget<TopInfoWidget>(
      screen.view(), {std::string(title), {currencies.begin(), currencies.end()}, [&screen] { screen.onBack(); }});
}

}  // namespace qel
