#include "qel/gameplay/myth/view/MythBuyPerksMediator.h"

#include "config/ConfigReader.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

void MythBuyPerksMediator::enterWithData() {
  onTap("main.btn_close", [this] { close(); });
  onTap("main.sure_btn", [this] { _system.requestBuyPerks(); });
  mapEvent(EVT_MYTH_BUY_PERKS_SUCCESS, [this](const None&) { refresh(); });
  refresh();
}

void MythBuyPerksMediator::refresh() {
  const Value& offer = world().config().constant("Myth_BuyPerks");
  const auto bought = static_cast<std::size_t>(_system.getMythGame().getMythPlayer().getCurBuyPerkTime());
  const Value& price = offer["price"].at(bought);
  setText("main.amount", text("Myth_Grow_Buy", Value::map({{"count", offer["amount"]}})));
  CostWidget::show(client(), child("main.sure_btn.cost"),
                   {.id = std::string(CurrencyIdKind::kDiamond), .amount = price.integer()});
  child("main.sure_btn").setVisible(price.present());
  child("main.done").setVisible(!price.present());
}

}  // namespace qel
