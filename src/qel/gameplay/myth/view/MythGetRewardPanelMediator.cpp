/*
 * Shows the description, portrait and rewards of a map cell's panel, and its button queues an
 * action that takes them all.
 */
#include "qel/gameplay/myth/view/MythGetRewardPanelMediator.h"

#include "common/Fields.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/grid/GridActions.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

void MythGetRewardPanelMediator::enterWithData(const GridPanel& data) {
  const Value& panel = data.panel;
  setText("main.words.desc", text(panel["desc"].view()));
  Node& head = child("main.words.head");
  // Other image types leave the head empty.
  if (panel["img"]["type"].view() == "HERO")
    head.add(makePortrait(panel["img"]["value"].view(), head.size().width))
        .setPosition(head.size().width / 2, head.size().height / 2);
  for (const Reward& reward : readFields<Rewards>(panel["rewards"])) {
    Node& cell = child("main.rewards").add(child("reward_cell").clone());
    cell.child<Sprite>("icon").setPicture(Pictures::icon(RewardSystem(world()).getPicture(reward), 108));
    cell.child<Label>("count").setText(GameStyle::amountText(reward.amount));
  }
  // The panel data is copied into the handler, because the tap comes long after the reference has
  // ended.
  onTap("main.btn_take", [this, data] { take(data); });
}

void MythGetRewardPanelMediator::take(const GridPanel& data) {
  // Without an action queue the popup simply closes. The cell's position comes from "pos" in the
  // panel.
  if (data.actions) {
    data.actions->add(ActionType::kTakeRewardType, GridPos::of(data.panel["pos"].asInt()));
    data.actions->syncActions();
  }
  close();
}

}  // namespace qel
