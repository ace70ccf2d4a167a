#include "qel/gameplay/battleguess/view/BattleGuessBuyMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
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
  const int bought = activity->getDbCoinTimes(), most = activity->getMaxDbCoinTimes();
  const auto offer = static_cast<std::size_t>(std::min(bought, most - 1));
  const auto offered = [&](const char* list) { return world().config().constant(list).at(offer).text(); };
  setText("main.offer.num", offered("Bet_BuyCoins") + " " + text("Battle_Bet_UI14"));
  CostWidget::show(client(), child("main.button_ensure.cost"),
                   {.id = std::string(CurrencyIdKind::kDiamond),
                    .amount = world().config().constant("Bet_BuyPrice").at(offer).integer()});
  setText("main.times", text("Battle_Bet_UI15") + ": " + std::to_string(bought) + "/" + std::to_string(most));
  child("main.button_ensure").setGray(bought >= most);
  onTap("main.button_ensure", &BattleGuessBuyMediator::onClickBuy);
}

void BattleGuessBuyMediator::onClickBuy() {
  const auto* activity = dynamic_cast<const BattleGuessActivity*>(get<ActivitySystem>().getActivityById(_id));
  if (!activity) return close();
  const int bought = activity->getDbCoinTimes();
  if (bought >= activity->getMaxDbCoinTimes()) return showTip(text("Battle_Bet_Tips2"));
  const auto price = world().config().constant("Bet_BuyPrice").at(static_cast<std::size_t>(bought)).integer();
  if (!get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, price, Shortage::Tip)) return;
  get<ActivitySystem>().requestDoActivity(_id, Value::map({{"doActivityType", int{kBuy}}}), bind([this](const Value&) {
                                            showTip(text("Battle_Bet_Tips6"));
                                            close();
                                          }));
}

}  // namespace qel
