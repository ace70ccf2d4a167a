#include "qel/gameplay/recruit/view/DrawPriceWidget.h"

#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

DrawPriceWidget::DrawPriceWidget(Client& client, Node& view)
    : BaseWidget(client, view),
      _coupons(bindWidget<CostWidget>("coupons")),
      _lastCost(bindWidget<CostWidget>("rest")) {}

void DrawPriceWidget::show(const Amounts& costs) {
  setVisible(!costs.empty());
  const bool both = costs.size() > 1;
  _coupons.setVisible(both);
  if (both) _coupons.setCost({.id = costs.front().id, .amount = costs.front().amount});
  if (costs.empty()) return;
  // When diamonds cover missing coupons, RecruitDraws::draw asks by itself, with more words than a button has room for.
  const bool hasOwnConfirmation = both && costs.back().id == CurrencyIdKind::kDiamond;
  _lastCost.setCost({.id = costs.back().id, .amount = costs.back().amount, .hasOwnConfirmation = hasOwnConfirmation});
}

}  // namespace qel
