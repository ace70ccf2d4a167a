#include "qel/gameplay/minigame/controller/RfCardSystem.h"

#include "engine/Stage.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/minigame/model/MiniGameConfig.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"
#include "qel/gameplay/minigame/model/rfCard/RfCard.h"
#include "qel/gameplay/minigame/service/RfCardService.h"
#include "qel/gameplay/minigame/view/VisitingGames.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {
namespace {

// Seconds in which the player sees whether he has won, before the rewards are shown.
constexpr float kLook = 2.6f;

}  // namespace

const RfCard& RfCardSystem::getRfCard() const { return world().get<RfCard>(); }

void RfCardSystem::tryEnter(std::function<void()> callback) {
  popup(kRfCardView, {}, [callback = std::move(callback)](const None&) {
    if (callback) callback();
  });
}

void RfCardSystem::requestRfCardReward(const std::string& cardType, std::function<void()> callback) {
  get<RfCardService>().requestRfCardReward(cardType, [this, callback = std::move(callback)](const Value& answer) {
    if (!Service::succeeded(answer)) return;
    if (callback) callback();
    dispatch(EVT_REDPOINT_REFRESH);
    const Value& rewards = answer["data"]["rewards"];
    if (!rewards.present()) return;
    // `won` is read now, because a new day may have another card when the popup opens.
    keep(client().stage().scheduler().after(
        kLook, bind([this, won = getRfCard().hasWon(), all = readFields<Rewards>(rewards)] {
          if (won) return popup(kGetRewardView, {.rewards = all});
          popup(kGetRewardView, {.rewards = all, .title = text("Ondrava_LostTitle"), .desc = text("Ondrava_Lost")});
        })));
  });
}

MiniGameState RfCardSystem::stall() const {
  MiniGameState stall;
  stall.type = MiniGameType::kRfCard;
  stall.name = "Pairs_Name";
  stall.desc = "Pairs_Desc";
  stall.icon = "pairs";
  stall.allowed = 1;
  stall.left = getRfCard().getHasGet() ? 0 : 1;
  stall.maxReward = Value::map();
  for (const Reward& one : world().get<RewardSystem>().getContent(RfCard::rewardId(world().config(), true)))
    stall.maxReward.set(one.code, one.amount);
  return stall;
}

}  // namespace qel
