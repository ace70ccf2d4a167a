/*
 * Shows the current dust offer and sends the request to buy it. A successful purchase comes back
 * as an event, upon which refresh() works out the next offer from the number of purchases so far.
 */
#include "qel/gameplay/myth/view/MythBuyPerksMediator.h"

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
  const DustOffer offer = dustOffer(world(), _system.getMythGame().getMythPlayer().getCurBuyPerkTime());
  setText("main.amount", text("Myth_Grow_Buy", Value::map({{"count", offer.amount}})));
  CostWidget::show(client(), child("main.sure_btn.cost"),
                   {.id = std::string(CurrencyIdKind::kDiamond), .amount = offer.price});
  // A price of 0 means that no further offer exists, so the button gives way to the "done" node.
  child("main.sure_btn").setVisible(offer.price > 0);
  child("main.done").setVisible(offer.price == 0);
}

}  // namespace qel
