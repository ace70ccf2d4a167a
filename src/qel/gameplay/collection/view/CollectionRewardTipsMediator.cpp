/*
 * Fills a popup with a team's stars, a bar, and one row for each reward step. Everything is read
 * once on entry; there is no refresh.
 */
#include "qel/gameplay/collection/view/CollectionRewardTipsMediator.h"

#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/collection/view/RewardBar.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

void CollectionRewardTipsMediator::enterWithData(const ShowRewardTips& data) {
  const Collection& book = get<CollectionSystem>().getCollection();
  const CollectionTeam* group = book.getGroupById(data.groupId);
  // Without such a team there is nothing to show, so the popup closes itself, through after()
  // instead of in the middle of entering.
  if (!group) return after(0, [this] { close(); });
  const int stars = book.getStars(*group);
  const std::string rewardHint = book.hasReward(*group) ? "\n" + text("Collect_InTheGift") : std::string();
  setText("main.desc",
          text("Collect_StarsOf", Value::map({{"name", text(group->getName())}, {"num", stars}})) + rewardHint);
  // With steps at 5, 10 and 15 stars, 7 stars fill 17 + 2 / 5 * (58 - 17) = 33.4 percent.
  view().child<Bar>("main.progress").setPercent(static_cast<float>(rewardBarPercent(group->getReward(), stars)));
  for (const Value& step : group->getReward().items()) {
    Node& cell = child("main.steps").add(child("step").clone());
    cell.setVisible(true).child<Label>("star").setText(text("Collect_PrizeAt", Value::map({{"star", step["star"]}})));
    get<IconFactory>().fill(cell.child("icons"), RewardSystem(world()).getContent(step["reward"].view()), {.size = 54});
    const bool reached = stars >= step["star"].integer();
    // The mark follows the reward's status, the opacity below the stars, so a row can be bright
    // and still have no mark.
    cell.child("done").setVisible(book.getRewardStatus(*group, step["star"].integer()) == CollectLockType::kUnlock);
    cell.child("icons").setOpacity(reached ? 255 : 140);
  }
}

}  // namespace qel
