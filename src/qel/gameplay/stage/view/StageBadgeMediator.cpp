#include "qel/gameplay/stage/view/StageBadgeMediator.h"

#include "config/ConfigReader.h"
#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/stage/controller/StageBadgeSystem.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

void StageBadgeMediator::enterWithData() {
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &StageBadgeMediator::refresh);
  get<IconFactory>().fill(child("main.total"), get<StageBadgeSystem>().getRewardList(), {.size = 60});
  refresh();
}

void StageBadgeMediator::onRemove() { get<StageBadgeSystem>().resetBadgesStatus(); }

void StageBadgeMediator::refresh() {
  constexpr float kIconSize = 72;
  const Stages& stages = world().get<Stages>();
  Node& row = child("main.badges");
  row.removeChildren();
  for (const StageBadge& badge : get<StageBadgeSystem>().getBadgeList()) {
    const Value& config = world().config().getRecordById("StageBadge", badge.id);
    const bool locked = badge.status == BadgeStatus::kLock;
    Node& entry = row.add(child("badge").clone());
    entry.setVisible(true);
    entry.child<Sprite>("icon").setPicture(Pictures::icon(config["Icon"].text(), kIconSize));
    entry.child("icon").setGray(locked).setOpacity(locked ? 110 : 255);
    entry.child<Label>("name").setText(text(config["Name"].text()));
    const BaseStagePoint* point = stages.getPointById(config["Condition"]["STAGE"].view());
    entry.child<Label>("state").setText(
        !locked ? text("RewardBox_Received")
        : point ? text("Stage_Badge_From", Value::map({{"point", stages.pointNumber(*point)}}))
                : "");
    const bool ready = !locked && !badge.hasGotReward;
    entry.child("state").setVisible(!ready);
    entry.child("btn_claim").setVisible(ready);
    entry.child("news").setVisible(badge.status == BadgeStatus::kUnlockNotSee);
    onTap(entry.child("btn_claim"), [this, id = badge.id] {
      get<StageBadgeSystem>().requestGetBadgeReward(
          id, bind([this](const Rewards& rewards) { popup(kGetRewardView, {.rewards = rewards}); }));
    });
  }
}

}  // namespace qel
