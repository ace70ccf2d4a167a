/*
 * Fills the popup for one privilege from the ShowPrivilege it is opened with: title, tips, and the
 * contents of a reward or a head frame.
 */
#include "qel/gameplay/recharge/view/RechargeMemberPopMediator.h"

#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

void RechargeMemberPopMediator::enterWithData(const ShowPrivilege& data) {
  setText("main.title", text(data.title));
  setText("main.tips", text(data.tips));
  get<IconFactory>().fill(child("main.rewards"), world().get<RewardSystem>().getContent(data.rewardId));
  // The frame is shown around the player's own head, so he sees how it would look on him.
  if (!data.frameId.empty())
    child("main.rewards").add(get<IconFactory>().createPlayerIcon(world().get<Player>().getHeadId(), 96, data.frameId));
}

}  // namespace qel
