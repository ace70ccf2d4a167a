/*
 * Lists the club boss rewards that can be taken, with one button that requests them together. The
 * list is a copy held in _rewards, which refresh replaces on entering and after a successful
 * request, before the rows are drawn from it.
 */
#include "qel/gameplay/club/view/ClubBossGetRewardMediator.h"

#include "engine/Figure.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void ClubBossGetRewardMediator::enterWithData() {
  onTap("main.Button_get", [this] { _system.requestOneKeyTakeReward(bind([this] { refresh(); })); });
  refresh();
}

void ClubBossGetRewardMediator::refresh() {
  _rewards = _system.getAllReward();
  child("main.Node_none").setVisible(_rewards.empty());
  child("main.Button_get").setVisible(!_rewards.empty());
  view().child<TableView>("main.rows").show(_rewards.size(), [this](Node& row, int place) {
    // Places count from 1, the vector from 0.
    const ClubBossReward& reward = _rewards[static_cast<std::size_t>(place) - 1];
    row.child<Label>("Text_level").setText(ClubBossSystem::filled(text("Club_Boss_UI46"), reward.level));
    row.child<Label>("Text_name").setText(text(reward.enemyName));
    row.child("Image_pass").setVisible(reward.pass);
    row.child<Label>("Text_des_1").setText(reward.rewardDesT);
    row.child<Label>("Text_des_2").setText(reward.rewardDesB);
    Node& head = row.child("Panel_role");
    // The same row may be filled more than once, so the old portrait is removed before a new one
    // is added.
    head.removeChildren();
    head.add(makePortrait(reward.pointHead, 70)).setPosition(38, 38);
    Node& goods = row.child("Panel_reward");
    goods.removeChildren();
    get<IconFactory>().fill(goods, world().get<RewardSystem>().getContent(reward.rewardId), {.size = 66});
  });
}

}  // namespace qel
