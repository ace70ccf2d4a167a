/*
 * Lists the campaign's badges and lets the player claim their rewards. The list belongs to
 * StageBadgeSystem; cells, taps and the count all read it from there, and each synchronization
 * redraws the cells and the count. A claim starts at a cell's button or in the reward box, and
 * both ways end in the same request.
 */
#include "qel/gameplay/stage/view/StageBadgeMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/TableView.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/gameplay/stage/controller/StageBadgeSystem.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

void StageBadgeMediator::enterWithData() {
  auto& list = view().child<TableView>("main.badges");
  // The handlers below keep a reference to this list, not a copy, so a reload shows the new state.
  // The list has to stay in place while the view is open.
  const auto& badges = get<StageBadgeSystem>().getBadgeList();
  // Rows count from 1 and the list from 0, so row 1 is badges[0].
  list.onTap("btn_claim", [this, &badges](int row) { claim(badges[static_cast<std::size_t>(row) - 1].id); });
  list.onTap("", [this, &badges](int row) { showReward(badges[static_cast<std::size_t>(row) - 1]); });
  list.show(badges.size(),
            [this, &badges](Node& cell, int row) { fillBadge(cell, badges[static_cast<std::size_t>(row) - 1]); });
  // Scrolls to the first badge with an unclaimed reward, even a locked one: with the first three
  // claimed, that is row 4.
  const auto unclaimed = std::ranges::find_if(badges, [](const StageBadge& one) { return !one.hasGotReward; });
  if (unclaimed != badges.end()) list.showRow(static_cast<int>(unclaimed - badges.begin()) + 1, false);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, [this, &list](const Value&) {
    list.reload();
    showCount();
  });
  showCount();
  get<IconFactory>().fill(child("main.total"), get<StageBadgeSystem>().getRewardList(), {.size = 60});
}

/// Shows how many badges the player has, and whether the sum of rewards beside it is still to come or already claimed.
void StageBadgeMediator::showCount() {
  const auto& badges = get<StageBadgeSystem>().getBadgeList();
  const auto earned =
      std::ranges::count_if(badges, [](const StageBadge& one) { return one.status != BadgeStatus::kLock; });
  // Locked badges hold this back too, as their rewards are still unclaimed.
  const bool done = std::ranges::all_of(badges, [](const StageBadge& one) { return one.hasGotReward; });
  setText("main.mine", text(done ? "Stage_Badges_Done" : "Stage_Badges_All",
                            Value::map({{"num", earned}, {"all", static_cast<int>(badges.size())}})));
}

// Waits until the view goes, because fillBadge needs kUnlockNotSee for the news mark as long as
// the list is open.
void StageBadgeMediator::onRemove() { get<StageBadgeSystem>().resetBadgesStatus(); }

void StageBadgeMediator::claim(const std::string& badge) {
  // Nothing is redrawn here; the cells change with the next EVT_PLAYER_SYNCHRONIZED.
  get<StageBadgeSystem>().requestGetBadgeReward(
      badge, bind([this](const Rewards& rewards) { popup(kGetRewardView, {.rewards = rewards}); }));
}

void StageBadgeMediator::showReward(const StageBadge& badge) {
  const auto config = world().config().row<"StageBadge">(badge.id);
  // A locked badge shows a closed box and the way to earn it; only an earned one is received or
  // ready.
  const bool locked = badge.status == BadgeStatus::kLock;
  popup(kRewardBoxView,
        {.title = text(config["Name"].text()),
         .desc = locked ? whereFrom(badge) : "",
         .rewards = world().get<RewardSystem>().getContent(config["Reward"].text()),
         .state = locked               ? RewardBox::State::kClosed
                  : badge.hasGotReward ? RewardBox::State::kReceived
                                       : RewardBox::State::kReady},
        [this, id = badge.id](const RewardBoxAnswer& answer) {
          if (answer.claim) claim(id);
        });
}

std::string StageBadgeMediator::whereFrom(const StageBadge& badge) const {
  const Stages& stages = world().get<Stages>();
  const auto config = world().config().row<"StageBadge">(badge.id);
  const BaseStagePoint* point = stages.getPointById(config["Condition"]["STAGE"].view());
  // A condition that leads to no point gives an empty text.
  return point ? text("Stage_Badge_From", Value::map({{"point", stages.pointNumber(*point)}})) : "";
}

void StageBadgeMediator::fillBadge(Node& cell, const StageBadge& badge) {
  constexpr float kIconSize = 72;
  const auto config = world().config().row<"StageBadge">(badge.id);
  const bool locked = badge.status == BadgeStatus::kLock;
  cell.child<Sprite>("icon").setPicture(Pictures::icon(config["Icon"].text(), kIconSize));
  cell.child("icon").setGray(locked).setOpacity(locked ? 110 : 255);
  cell.child<Label>("name").setText(text(config["Name"].text()));
  cell.child<Label>("state").setText(locked ? whereFrom(badge) : text("RewardBox_Received"));
  // Button and state text exclude each other. An earned, unclaimed badge has the button; a locked
  // one tells where it is earned, and a claimed one that it was received.
  const bool ready = !locked && !badge.hasGotReward;
  cell.child("state").setVisible(!ready);
  cell.child("btn_claim").setVisible(ready);
  cell.child("news").setVisible(badge.status == BadgeStatus::kUnlockNotSee && ready);
}

}  // namespace qel
