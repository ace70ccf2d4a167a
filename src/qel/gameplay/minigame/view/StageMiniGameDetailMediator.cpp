/*
 * Fills the popup from the stage point and its star conditions, and gathers only the rewards that
 * the player can still earn there. The begin button closes the popup and hands the point's id to
 * MiniGameSystem.
 */
#include "qel/gameplay/minigame/view/StageMiniGameDetailMediator.h"

#include "engine/Figure.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/minigame/api.h"
#include "qel/gameplay/stage/model/BaseStagePoint.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

void StageMiniGameDetailMediator::enterWithData(const OpenPoint& data) {
  const BaseStagePoint* point = world().get<Stages>().getPointById(data.pointId);
  // Closing waits until this method has returned, as the popup is still being entered.
  if (!point) return after(0, [this] { close(); });
  setText("main.title", point->getName());
  setText("main.desc", point->getDesc());
  child("main.who").add(makePortrait(point->getHeadId(), 110)).setPosition(55, 55);
  const auto& rewards = world().get<RewardSystem>();
  std::vector<Rewards> left;
  // At a point already passed with two of three stars, only the third star's reward is listed, if
  // it has one.
  if (!point->isPass()) left.push_back(rewards.getContent(point->getConfig()["FirstKillReward"].view()));
  for (const Value& condition : point->getPointGameConfig()["starCondition"].items()) {
    const bool kept = point->hasGameStar(condition["star"].asInt());
    Node& star = child("main.what.stars").add(child("star").clone()).setVisible(true);
    star.child("icon").setGray(!kept).setOpacity(kept ? 255 : 120);
    star.child<Label>("text").setText(text(condition["desc"].text()));
    if (!kept && condition.has("reward")) left.push_back(rewards.getContent(condition["reward"].view()));
  }
  // Several conditions may give rewards, so they are merged before the row is filled. With nothing
  // left to earn, the row is hidden.
  const Rewards all = RewardSystem::mergeRewards(left);
  child("main.rewards").setVisible(!all.empty());
  get<IconFactory>().fill(child("main.rewards"), all, {.size = 76});
  // The id is copied, because `data` is only a reference and the tap comes later.
  onTap("main.btn_begin", [this, id = data.pointId] {
    close();
    get<MiniGameSystem>().tryEnterByStage(id);
  });
}

}  // namespace qel
