/*
 * Drives the popups that stake on a fight, list the rewards and sell more Hunches. Each
 * enterWithData passes through begin(), which registers the closing events and yields the
 * activity, or null once it is gone. Staking and buying both check the bag before they send a
 * request, and the popup closes when the answer arrives.
 */
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Tab.h"
#include "engine/widgets/TableView.h"
#include "protocol/battleguess.h"
#include "qel/gameplay/battleguess/view/BattleGuessViews.h"
#include "qel/gameplay/develop/api.h"
#include "qel/gameplay/develop/model/GameTypes.h"

namespace qel {

using namespace protocol::battleguess;

// The events are registered before the lookup, so they are in place even when null is returned.
// The cast also gives null for an id that belongs to another kind of activity.
const BattleGuessActivity* BattleGuessPopup::begin(const std::string& activityId) {
  mapEvent(EVT_BATTLE_GUESS_RESET, [this](const None&) { close(); });
  mapEvent<ActivityEvent>(EVT_ACTIVITY_CLOSE, [this, activityId](const ActivityEvent& event) {
    if (event.activityId == activityId) close();
  });
  const auto* activity = dynamic_cast<const BattleGuessActivity*>(get<ActivitySystem>().getActivityById(activityId));
  if (!activity) close();
  return activity;
}

// --- the stake

void BattleGuessBetMediator::enterWithData(const GuessOn& data) {
  _data = data;
  const BattleGuessActivity* activity = begin(data.activityId);
  const BattleGuessRecord* battle = activity ? activity->getBattleById(data.battleId) : nullptr;
  const BattleGuessPlayer* side = battle ? battle->sideOf(data.rid) : nullptr;
  // A missing activity, an unknown fight and a rid without a side all pass null down the chain and
  // end here.
  if (!side) return close();
  setText("main.title", text("Bet_Who", Value::map({{"name", text(side->nickname)}})));
  std::vector<Node*> stakes;
  for (const Value& stake : world().config().constant("Bet_Stakes").items()) {
    Node& button = child("main.stakes").add(child("stake").clone()).setVisible(true);
    dynamic_cast<Tab&>(button).caption().setText(stake.text());
    stakes.push_back(&button);
  }
  // Tabs count from 1 but Bet_Stakes from 0, so tab 2 reads entry 1. The odds are copied into the
  // callback, which then needs no record: a stake of 100 at odds of 1.5 makes 150.
  _stakes = &autoManageObject(
      std::make_unique<TabController>(client(), std::move(stakes), [this, odds = side->odds](int tab) {
        const auto coins = world().config().constant("Bet_Stakes").at(static_cast<std::size_t>(tab - 1)).number();
        setText("main.pays", text("Bet_Pays", Value::map({{"num", floorFixed(coins * odds)}})));
        return true;
      }));
  _stakes->selectTabByTag(1);
  onTap("main.btn_say", &BattleGuessBetMediator::onClickSay);
}

int BattleGuessBetMediator::stake() const {
  return static_cast<int>(
      world().config().constant("Bet_Stakes").at(static_cast<std::size_t>(_stakes->selected() - 1)).integer());
}

void BattleGuessBetMediator::onClickSay() {
  if (!get<BagSystem>().checkCostEnough(CurrencyIdKind::kBattleGuess, stake(), Shortage::Tip)) return;
  get<ActivitySystem>().requestDoActivity(
      _data.activityId,
      Value::map({{"doActivityType", int{kBet}}, {"betNumId", _data.battleId}, {"rid", _data.rid}, {"coins", stake()}}),
      bind([this](const Value&) { close(); }));
}

// --- what it brings

void BattleGuessRewardMediator::enterWithData(const OpenActivity& data) {
  const BattleGuessActivity* activity = begin(data.activityId);
  if (!activity) return;
  const auto rewards = activity->getRewardInfo();
  // Row 1 is rewards[0]. The callback holds its own copy of the list, because the local one ends
  // with this method.
  view().child<TableView>("main.list").show(rewards.size(), [this, rewards](Node& cell, int row) {
    const BattleGuessActivity::RewardInfo& reward = rewards[static_cast<std::size_t>(row - 1)];
    cell.child("words.title.times").setVisible(reward.times > 0);
    cell.child<Label>("words.title.times").setText(std::to_string(reward.times));
    cell.child<Label>("words.title.name")
        .setText(text(reward.times > 0 ? "Battle_Bet_Win_Rewards" : "Battle_Bet_Lose_Rewards"));
    cell.child<Label>("words.desc").setText(text(reward.translate));
  });
}

// --- more Hunches

void BattleGuessBuyMediator::enterWithData(const OpenActivity& data) {
  _id = data.activityId;
  const BattleGuessActivity* activity = begin(_id);
  if (!activity) return;
  const int bought = activity->getDbCoinTimes(), most = activity->getMaxDbCoinTimes();
  // After 2 of 5 purchases this is entry 2, the third offer. After all 5, min(5, 4) stays on the
  // last offer instead of running past it, and the button turns grey.
  const auto offer = static_cast<std::size_t>(std::min(bought, most - 1));
  const auto offered = [&](const char* list) { return world().config().constant(list).at(offer).text(); };
  setText("main.offer.num", offered("Bet_BuyCoins") + " " + text("Battle_Bet_UI14"));
  setText("main.button_ensure.cost", offered("Bet_BuyPrice"));
  setText("main.times", text("Battle_Bet_UI15") + ": " + std::to_string(bought) + "/" + std::to_string(most));
  child("main.button_ensure").setGray(bought >= most);
  onTap("main.button_ensure", &BattleGuessBuyMediator::onClickBuy);
}

void BattleGuessBuyMediator::onClickBuy() {
  // Only the id is kept from opening, so the count and the limit are read afresh at each tap.
  const auto* activity = dynamic_cast<const BattleGuessActivity*>(get<ActivitySystem>().getActivityById(_id));
  if (!activity) return close();
  const int bought = activity->getDbCoinTimes();
  // The limit is checked before the price is read, because the number of purchases is also the
  // index into Bet_BuyPrice.
  if (bought >= activity->getMaxDbCoinTimes()) return showTip(text("Battle_Bet_Tips2"));
  const auto price = world().config().constant("Bet_BuyPrice").at(static_cast<std::size_t>(bought)).integer();
  if (!get<BagSystem>().checkCostEnough(CurrencyIdKind::kDiamond, price, Shortage::Tip)) return;
  get<ActivitySystem>().requestDoActivity(_id, Value::map({{"doActivityType", int{kBuy}}}), bind([this](const Value&) {
                                            showTip(text("Battle_Bet_Tips6"));
                                            close();
                                          }));
}

}  // namespace qel
