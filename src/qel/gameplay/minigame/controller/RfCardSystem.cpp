/*
 * Runs the daily game Pairs from its popup to the rewards. The pick goes to RfCardService, and a
 * good answer first calls the caller back, then refreshes the red points, and after a delay opens
 * the rewards. The card's data is only read here, both for the result and for the state.
 */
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
constexpr float kRewardDelay = 2.6f;

}  // namespace

const RfCard& RfCardSystem::getRfCard() const { return world().get<RfCard>(); }

void RfCardSystem::tryEnter(std::function<void()> callback) {
  popup(kRfCardView, {}, [callback = std::move(callback)](const None&) {
    if (callback) callback();
  });
}

void RfCardSystem::requestRfCardReward(const std::string& cardType, std::function<void()> callback) {
  get<RfCardService>().requestRfCardReward(cardType, [this, callback = std::move(callback)](const Value& answer) {
    // A refused pick stops here, without callback or popup.
    if (!Service::succeeded(answer)) return;
    if (callback) callback();
    dispatch(EVT_REDPOINT_REFRESH);
    const Value& rewards = answer["data"]["rewards"];
    if (!rewards.present()) return;
    // `won` is read now, because a new day may have another card when the popup opens.
    keep(client().stage().scheduler().after(
        kRewardDelay, bind([this, won = getRfCard().hasWon(), all = readFields<Rewards>(rewards)] {
          // A win uses the popup's own title; a loss shows its rewards too, under a title and text
          // of its own.
          if (won) return popup(kGetRewardView, {.rewards = all});
          popup(kGetRewardView, {.rewards = all, .title = text("Ondrava_LostTitle"), .desc = text("Ondrava_Lost")});
        })));
  });
}

MiniGameState RfCardSystem::state() const {
  MiniGameState state;
  state.type = MiniGameType::kRfCard;
  state.name = "Pairs_Name";
  state.desc = "Pairs_Desc";
  state.icon = "pairs";
  state.allowed = 1;
  // There is one play a day, so `left` is 1 until the reward has been taken and 0 afterwards.
  state.left = getRfCard().getHasGet() ? 0 : 1;
  state.maxReward = Value::map();
  // Lists the content of a single reward by code and amount.
  for (const Reward& one : world().get<RewardSystem>().getContent(RfCard::rewardId(world().config(), true)))
    state.maxReward.set(one.code, one.amount);
  return state;
}

}  // namespace qel
