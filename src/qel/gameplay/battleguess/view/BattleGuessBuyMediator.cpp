/*
 * Sells the next offer of coins for diamonds. The offer is read from the activity on entering, for
 * display, and again on the tap, so that limit and price are checked against the current state.
 * The popup closes when the purchase is answered, and the offer after it is read when the popup is
 * next opened.
 */
#include "qel/gameplay/battleguess/view/BattleGuessBuyMediator.h"

#include "protocol/battleguess.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

using namespace protocol::battleguess;

void BattleGuessBuyMediator::enterWithData(const OpenActivity& data) {
  _id = data.activityId;
  const BattleGuessActivity* activity = begin(_id);
  if (!activity) return;
  const BattleGuessActivity::Offer offer = activity->offer();
  setText("main.offer.num", std::to_string(offer.coins) + " " + text("Battle_Bet_UI14"));
  CostWidget::show(client(), child("main.button_ensure.cost"),
                   {.id = std::string(CurrencyIdKind::kDiamond), .amount = offer.price});
  setText("main.times", text("Battle_Bet_UI15") + ": " + std::to_string(offer.used) + "/" + std::to_string(offer.most));
  child("main.button_ensure").setGray(offer.soldOut());
  onTap("main.button_ensure", &BattleGuessBuyMediator::onClickBuy);
}

void BattleGuessBuyMediator::onClickBuy() {
  const auto* activity = dynamic_cast<const BattleGuessActivity*>(get<ActivitySystem>().getActivityById(_id));
  if (!activity) return close();
  const BattleGuessActivity::Offer offer = activity->offer();
  // offer() goes on returning the last offer after the limit is reached, so the limit has to be
  // tested apart from the price.
  if (offer.soldOut()) return showTip(text("Battle_Bet_Tips2"));
  if (!get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, offer.price, Shortage::Tip)) return;
  // The request names only the activity and the operation, neither the price nor the number of
  // coins.
  get<ActivitySystem>().requestDoActivity(_id, Value::map({{"doActivityType", int{kBuy}}}), bind([this](const Value&) {
                                            showTip(text("Battle_Bet_Tips6"));
                                            close();
                                          }));
}

}  // namespace qel
