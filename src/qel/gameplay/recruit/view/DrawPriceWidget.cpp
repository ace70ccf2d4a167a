#include "qel/gameplay/recruit/view/DrawPriceWidget.h"

#include "qel/gameplay/common/CostWidget.h"

namespace qel {

DrawPriceWidget::DrawPriceWidget(Client& client, Node& view)
    : BaseWidget(client, view), _coupons(bindWidget<CostWidget>("coupons")), _rest(bindWidget<CostWidget>("rest")) {}

void DrawPriceWidget::show(const Amounts& costs) {
  setVisible(!costs.empty());
  // What Invitations don't cover wants more words than a button has room for.
  const bool both = costs.size() > 1;
  _coupons.setVisible(both);
  if (both) _coupons.setCost({.id = costs.front().id, .amount = costs.front().amount, .asksItself = true});
  if (!costs.empty()) _rest.setCost({.id = costs.back().id, .amount = costs.back().amount, .asksItself = both});
}

}  // namespace qel
