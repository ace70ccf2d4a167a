/*
 * Lets the player choose a stake for one side of a fight and sends the bet. Entering finds the
 * fight and the player by their ids and makes one tab for each configured stake; stake() later
 * turns the selected tab back into an amount. A check each second closes the popup when betting
 * ends, and so does the answer to the bet.
 */
#include "qel/gameplay/battleguess/view/BattleGuessBetMediator.h"

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/widgets/Tab.h"
#include "protocol/battleguess.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

using namespace protocol::battleguess;

void BattleGuessBetMediator::enterWithData(const GuessOn& data) {
  _data = data;
  const BattleGuessActivity* activity = begin(data.activityId);
  // Each step passes null on to the next, so the single test of `side` covers a missing activity,
  // fight or player.
  const BattleGuessRecord* battle = activity ? activity->getBattleById(data.battleId) : nullptr;
  const BattleGuessPlayer* side = battle ? battle->sideOf(data.rid) : nullptr;
  if (!side) return close();
  setText("main.title", text("Bet_Who", Value::map({{"name", side->nickname}})));
  get<IconFactory>().showPlayer(child("main.head"), side->headImg, side->headFrame);
  std::vector<Node*> stakes;
  for (const Value& stake : world().config().constant("Bet_Stakes").items()) {
    Node& button = child("main.stakes").add(child("stake").clone()).setVisible(true);
    dynamic_cast<Tab&>(button).caption().setText(stake.text());
    stakes.push_back(&button);
  }
  // The odds are copied on opening, so later updates do not change the payout shown here. It is
  // rounded down: 50 coins at odds of 1.85 make 92.5 and show as 92.
  _stakes = &autoManageObject(
      std::make_unique<TabController>(client(), std::move(stakes), [this, odds = side->odds](int tab) {
        const auto coins = world().config().constant("Bet_Stakes").at(static_cast<std::size_t>(tab - 1)).number();
        setText("main.pays", text("Bet_Pays", Value::map({{"num", floorFixed(coins * odds)}, {"odds", odds}})));
        return true;
      }));
  // A tab has to be selected before the player can bet, because stake() uses its number, counted
  // from 1, less 1 as the index of the stake.
  _stakes->selectTabByTag(1);
  onTap("main.btn_say", &BattleGuessBetMediator::onClickBet);
  every(1, [this] {
    // Looked up by id each time instead of keeping the pointer from above, so a fight or activity
    // that has disappeared ends the popup just like a decided one.
    const auto* guessing =
        dynamic_cast<const BattleGuessActivity*>(get<ActivitySystem>().getActivityById(_data.activityId));
    const BattleGuessRecord* fight = guessing ? guessing->getBattleById(_data.battleId) : nullptr;
    if (fight && !guessing->isDecided(*fight)) return;
    showTip(text("20309"));
    close();
  });
}

int BattleGuessBetMediator::stake() const {
  return world().config().constant("Bet_Stakes").at(static_cast<std::size_t>(_stakes->selected() - 1)).asInt();
}

void BattleGuessBetMediator::onClickBet() {
  if (!get<BagSystem>().checkCostEnough(CurrencyIdKind::kBattleGuess, stake(), Shortage::Tip)) return;
  get<ActivitySystem>().requestDoActivity(
      _data.activityId,
      Value::map({{"doActivityType", int{kBet}}, {"betNumId", _data.battleId}, {"rid", _data.rid}, {"coins", stake()}}),
      bind([this](const Value&) { close(); }));
}

}  // namespace qel
