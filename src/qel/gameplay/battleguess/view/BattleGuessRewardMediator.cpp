/*
 * Fills the rewards popup with a row for each entry of getRewardInfo(), putting the amounts of its
 * reward into the translated description. Nothing is shown if begin() returns null.
 */
#include "qel/gameplay/battleguess/view/BattleGuessRewardMediator.h"

#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

void BattleGuessRewardMediator::enterWithData(const OpenActivity& data) {
  const BattleGuessActivity* activity = begin(data.activityId);
  if (!activity) return;
  const auto rewards = activity->getRewardInfo();
  view().child<TableView>("main.list").show(rewards.size(), [this, rewards](Node& cell, int row) {
    const BattleGuessActivity::RewardInfo& reward = rewards[static_cast<std::size_t>(row - 1)];
    cell.child("words.title.times").setVisible(reward.times > 0);
    cell.child<Label>("words.title.times").setText(std::to_string(reward.times));
    cell.child<Label>("words.title.name")
        .setText(text(reward.times > 0 ? "Battle_Bet_Win_Rewards" : "Battle_Bet_Lose_Rewards"));
    // Maps each reward code to its amount text, so the description can refer to amounts by code.
    // The contents are looked up when the row is filled.
    Value amounts = Value::map();
    for (const Reward& one : world().get<RewardSystem>().getContent(reward.reward))
      amounts.set(one.code, GameStyle::amountText(one.amount));
    cell.child<Label>("words.desc").setText(text(reward.translate, amounts));
  });
}

}  // namespace qel
