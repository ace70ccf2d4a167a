#include "qel/gameplay/recruit/view/DrawPriceWidget.h"

#include "qel/gameplay/common/CostWidget.h"

namespace qel {

DrawPriceWidget::DrawPriceWidget(Client& client, Node& view)
    : BaseWidget(client, view), _coupons(bindWidget<CostWidget>("coupons")), _rest(bindWidget<CostWidget>("rest")) {}

void DrawPriceWidget::show(const Amounts& costs) {
  setVisible(!costs.empty());
  _coupons.setVisible(costs.size() > 1);
  if (costs.size() > 1) _coupons.setCost({.id = costs.front().id, .amount = costs.front().amount});
  if (!costs.empty()) _rest.setCost({.id = costs.back().id, .amount = costs.back().amount});
}

}  // namespace qel
