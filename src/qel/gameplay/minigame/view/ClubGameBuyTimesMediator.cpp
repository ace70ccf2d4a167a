/*
 * Shows the price of one more play and buys it through the request that fits the kind of game.
 */
#include "qel/gameplay/minigame/view/ClubGameBuyTimesMediator.h"

#include "qel/base/Service.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"

namespace qel {

void ClubGameBuyTimesMediator::enterWithData(const MiniGameId& data) {
  _game = data.game;
  const auto state = presentMiniGame(world(), _game);
  setText("main.about", text(boughtPlayHasPrize(world()) ? "MiniGame_Buy_Prize" : "MiniGame_Buy_Text",
                             Value::map({{"num", state ? state->mayBuy : 0}})));
  // Without a state there is no price to show, and the text above counts 0 plays.
  if (state) bindWidget<CostWidget>("main.btn_buy.cost", {state->price.id, state->price.amount});
  onTap("main.btn_buy", &ClubGameBuyTimesMediator::onClickBuy);
}

void ClubGameBuyTimesMediator::onClickBuy() {
  // Read again at the tap, because the state may have changed or gone since the popup opened.
  const auto state = presentMiniGame(world(), _game);
  if (!state) return close();
  // If the bag can't cover the price, no request is sent, and a popup about the missing item
  // opens.
  if (!world().get<Bag>().covers({state->price})) return popup(kSourceView, {state->price.id});
  const auto done = bind([this](const Value& answer) {
    // After a failed answer the popup stays open.
    if (Service::succeeded(answer)) close();
  });
  auto& games = get<MiniGameSystem>();
  if (state->isActivity)
    games.requestActivityGameBuyTimes(_game, done);
  else
    games.requestClubGameBuyTimes(_game, done);
}

}  // namespace qel
