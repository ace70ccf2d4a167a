#include "qel/gameplay/common/TopInfoWidget.h"

#include <algorithm>

#include "engine/Layout.h"
#include "engine/LayoutRules.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/Tab.h"
#include "qel/base/Events.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

namespace {

bool canBeRead(const Node& node) {
  const auto* panel = dynamic_cast<const Panel*>(&node);
  return (panel && !panel->look().empty()) || dynamic_cast<const Button*>(&node) || dynamic_cast<const Tab*>(&node) ||
         dynamic_cast<const Label*>(&node);
}

/// The left edge of the nearest text, button or panel to the right of the rectangle `from` and at its height; `end`
/// when there is none before `end`.
float nextThing(const Node& node, const Rect& from, float end) {
  if (!node.visible() || node.z() < 0) return end;
  const Rect area = node.worldBounds();
  const bool level = area.y < from.top() && area.top() > from.y;
  if (level && area.x > from.x && canBeRead(node)) return std::min(end, area.x);
  // What was scrolled out of a list can't be seen.
  if (!level && dynamic_cast<const ScrollView*>(&node)) return end;
  for (const auto& child : node.children()) end = nextThing(*child, from, end);
  return end;
}

}  // namespace

TopInfoWidget::TopInfoWidget(Client& client, Node& view, Data data) : BaseWidget(client, view) {
  updateTitle(data.title);
  getBtnBack().setVisible(data.btnHandler != nullptr);
  if (data.btnHandler) onTap("btn_back", std::move(data.btnHandler));
  setCurrencies(std::move(data.currencyInfo));
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &TopInfoWidget::refresh);
  every(1, [this] { fitTitle(); });
  after(0, [this] { fitTitle(); });
}

/// Makes a long title narrower, so that it doesn't cover the tabs and buttons that a screen has beside it.
void TopInfoWidget::fitTitle() {
  // A title narrower than kLeast couldn't be read.
  constexpr float kApart = 14, kLeast = 120;
  Label& title = label("title");
  const Rect area = title.worldBounds();
  const float end = nextThing(*view().parent(), area, view().worldBounds().right());
  const float room = std::max(kLeast, end - kApart - area.x);
  const float needed = Label(title.text(), title.style()).textSize().width;
  auto rules = std::make_shared<LayoutRules>(*title.layoutRules());
  rules->width = needed > room ? LayoutRules::Length{room, false} : LayoutRules::Length{};
  if (rules->width.value == title.layoutRules()->width.value) return;
  title.setLayoutRules(std::move(rules));
  title.layoutChanged();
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
    // Stamina recovers with time up to this limit.
    if (id == CurrencyIdKind::kPower) text += "/" + std::to_string(bag.recoveryLimit(id));
    if (amount.text() != text) amount.setText(text);
  }
}

TopInfoWidget& showTopInfo(QelAreaViewMediator& screen, std::string_view title,
                           const std::vector<std::string_view>& currencies) {
  return screen.addWidget<TopInfoWidget>(
      screen.view(), {std::string(title), {currencies.begin(), currencies.end()}, [&screen] { screen.onBack(); }});
}

}  // namespace qel
