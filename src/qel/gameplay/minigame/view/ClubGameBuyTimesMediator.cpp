#include "qel/gameplay/minigame/view/ClubGameBuyTimesMediator.h"

#include "qel/base/Service.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"

namespace qel {

void ClubGameBuyTimesMediator::enterWithData(const AboutMiniGame& data) {
  _game = data.game;
  const auto stall = presentMiniGame(world(), _game);
  setText("main.about", text("MiniGame_Buy_Text", Value::map({{"num", stall ? stall->mayBuy : 0}})));
  if (stall) bindWidget<CostWidget>("main.btn_buy.cost", {stall->price.id, stall->price.amount});
  onTap("main.btn_buy", &ClubGameBuyTimesMediator::onClickBuy);
}

void ClubGameBuyTimesMediator::onClickBuy() {
  const auto stall = presentMiniGame(world(), _game);
  if (!stall) return close();
  if (!world().get<Bag>().covers({stall->price})) return popup(kSourceView, {stall->price.id});
  const auto done = bind([this](const Value& answer) {
    if (Service::succeeded(answer)) close();
  });
  auto& games = get<MiniGameSystem>();
  if (stall->visits)
    games.requestActivityGameBuyTimes(_game, done);
  else
    games.requestClubGameBuyTimes(_game, done);
}

}  // namespace qel
