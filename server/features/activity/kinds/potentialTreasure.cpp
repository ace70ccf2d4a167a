/*
 * Lets the player break small and large stones, whose drawn rewards are stored first and handed
 * over on a later request. "rewards" holds those of the last stone, "kept" those of large stones
 * broken before it, and "drawNotObtainType" tells which kind of stone is waiting. A draw needs
 * that no stone is waiting, while taking, doubling and continuing need one that is. Taking empties
 * this state, and the end of the activity mails what is still in it.
 */
#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/PotentialTreasureActivity.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "server/features/activity/Activities.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

namespace codes = protocol::develop;
using Stones = PotentialTreasureActivity;

// The cast is unchecked, so the activity must be in the list and the one with this id must be a
// PotentialTreasureActivity.
const Stones& stones(PlayerData& player) {
  return *static_cast<const Stones*>(player.world().get<ActivityList>().getActivityById(Stones::kId));
}

// Returns a code that callers treat as a refusal unless it is zero. A price of 0 or less succeeds
// without a call to spend.
int pay(PlayerData& player, int diamonds) {
  return diamonds > 0 ? spend(player, {{std::string(CurrencyIdKind::kDiamond), diamonds}}) : GS_SUCCESS;
}

Value content(PlayerData& player, std::string_view reward) { return rewardContent(player.world(), reward); }

/// Draws one of the stone's rewards, and with some luck adds the extra reward of the day. The player has to take them
/// with kTake.
void breakStone(PlayerData& player, const std::string& path, const ActivityRow& row, Stones::Pending stone) {
  const Value& inside =
      (stone == Stones::Pending::kFree ? row.activityConfig["freeReward"] : row.activityConfig["payReward"]);
  auto& random = player.world().random();
  // For a list of 4 rewards the limits are 0 and 3, so they are valid indexes.
  const int drawn = random.random(0, static_cast<int>(inside.size()) - 1);
  Value rewards = content(player, inside.at(static_cast<std::size_t>(drawn)).view());
  const Value& today = stones(player).getCurrentConfig();
  const double luck = random.rand();
  // The comparison is strict: with a probability of 0.2, a luck of 0.19 adds the extra reward and
  // 0.2 doesn't.
  if (luck < today["probability"].number()) append(rewards, content(player, today["reward"].view()));
  // This overwrites the rewards of the stone before, so a caller that still owes them must move
  // them to "kept" first.
  player.set(path + "rewards", rewards);
  player.set(path + "drawNotObtainType", static_cast<int>(stone));
  // Doubling belongs to a single stone, so the next large one can be doubled again.
  player.set(path + "isRewardDoubled", false);
}

/// Breaks a stone {drawType: 0 for the small stone, 1 for the large one}. While the small stone is still growing, it
/// costs getFreeCostDiamond().
Answer draw(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const Stones& now = stones(player);
  // A new draw would overwrite rewards that are still waiting. The way to go on without taking
  // them is kContinue.
  if (now.getDrawNotObtainType() != Stones::Pending::kNone) return Answer::refuse(codes::kConditionMissing);
  const bool free = param["drawType"].integer() == 0;
  // Checked before the payment, so that a refusal for lack of draws costs nothing.
  if (!(free ? now.hasFreeDraw() : now.hasPayDraw())) return Answer::refuse(codes::kNoTimesLeft);
  if (const int code = pay(player, free ? now.getFreeCostDiamond() : now.getPayCostDiamond()))
    return Answer::refuse(code);
  player.add(path + (free ? "freeDrawTimes" : "payDrawTimes"), 1);
  // The end time is in milliseconds and the waiting time in seconds. The 64-bit factor keeps the
  // product from overflowing: 30 days are 2,592,000 seconds, and 2,592,000,000 doesn't fit into a
  // 32-bit int.
  if (free)
    player.set(path + "freeEndTime", player.world().serverMillis() + now.getFreeCloodsTimes() * std::int64_t{1000});
  breakStone(player, path, row, free ? Stones::Pending::kFree : Stones::Pending::kPay);
  return {};
}

Value doubled(Value rewards) {
  Value twice = Value::list();
  for (Value one : rewards.items()) {
    // An entry without an amount counts as 1 and so becomes 2.
    one.set("amount", one["amount"].integer(1) * 2);
    twice.push(one);
  }
  return twice;
}

/// The rewards that the player can take: those of the last stone, and of the stones that he has broken before it
/// without taking their rewards.
Value allRewards(PlayerData& player, const std::string& path) {
  // After a first large stone and two continues, "kept" holds the rewards of stones 1 and 2, and
  // "rewards" those of stone 3.
  const auto kept = readFields<Rewards>(player.at(path + "kept")),
             last = readFields<Rewards>(player.at(path + "rewards"));
  Value rewards = Value::list();
  for (const Reward& one : RewardSystem::mergeRewards({kept, last})) rewards.push(writeFields(one));
  return rewards;
}

// Discards the stored rewards, so callers must read them, and "inARow", beforehand.
// "isRewardDoubled" is left alone, because breakStone sets it anew for each stone.
void clearStones(PlayerData& player, const std::string& path) {
  player.set(path + "rewards", Value::list());
  player.set(path + "kept", Value::list());
  player.set(path + "drawNotObtainType", 0);
  player.set(path + "inARow", 0);
}

/// kDraw breaks a stone. kTake takes its reward {obtainType: 1 to pay for twice the reward of a small stone}. kContinue
/// breaks the next large stone before the reward of the last one is taken. kDouble doubles the reward of a large stone.
Answer answerPotentialTreasure(PlayerData& player, const std::string& path, const ActivityRow& row,
                               const Value& param) {
  const auto operation = param["doActivityType"].integer();
  if (operation == Stones::kDraw) return draw(player, path, row, param);
  const Stones& now = stones(player);
  const bool large = now.getDrawNotObtainType() == Stones::Pending::kPay;
  if (now.getDrawNotObtainType() == Stones::Pending::kNone) return Answer::refuse(codes::kConditionMissing);
  if (operation == Stones::kTake) {
    const bool twice = param["obtainType"].integer() == 1;
    // A large stone is doubled through kDouble instead, before it is taken.
    if (twice && large) return Answer::refuse(codes::kBadRequest);
    if (const int code = twice ? pay(player, now.getDoubleRewardDiamond()) : GS_SUCCESS) return Answer::refuse(code);
    const Value rewards = twice ? doubled(allRewards(player, path)) : allRewards(player, path);
    // "inARow" counts only the continues, so the first stone is added here: two continues make 3
    // stones. It has to be read before clearStones sets it to 0.
    const std::int64_t broken = player.at(path + "inARow").integer() + 1;
    clearStones(player, path);
    return Value::map({{"rewards", give(player, rewards)}, {"inARowTimes", broken}});
  }
  // Doubling in advance and continuing, the operations left from here on, are for large stones
  // only.
  if (!large) return Answer::refuse(codes::kBadRequest);
  if (operation == Stones::kDouble) {
    if (now.getIsRewardDoubled()) return Answer::refuse(codes::kAlreadyDone);
    if (const int code = pay(player, now.getDoubleRewardDiamond())) return Answer::refuse(code);
    // Only the last stone's rewards are doubled. Those in "kept" stay as they are.
    player.set(path + "rewards", doubled(player.at(path + "rewards")));
    player.set(path + "isRewardDoubled", true);
    return {};
  }
  if (operation != Stones::kContinue) return Answer::refuse(codes::kBadRequest);
  // Both refusals come before any change, so the waiting rewards survive when no draws are left or
  // the payment fails.
  if (!now.hasPayDraw()) return Answer::refuse(codes::kNoTimesLeft);
  if (const int code = pay(player, now.getPayCostDiamond())) return Answer::refuse(code);
  // Must come before breakStone, which replaces "rewards". allRewards includes what was kept
  // earlier, so nothing is lost over several continues.
  player.set(path + "kept", allRewards(player, path));
  player.add(path + "inARow", 1);
  player.add(path + "payDrawTimes", 1);
  breakStone(player, path, row, Stones::Pending::kPay);
  return {};
}

}  // namespace

namespace kinds {

void potentialTreasure(Server& server) {
  server.get<DebugOperations>().add(566, [](PlayerData& player, const Value& values) {
    return changeRunning(player, "POTENTIAL", [&](const std::string& path, const ActivityRow&) {
      // A "reset" of 1 gives back the large draws. Other values give back the small ones and also
      // end the wait for the small stone.
      const bool large = values["reset"].integer() == 1;
      player.set(path + (large ? "payDrawTimes" : "freeDrawTimes"), 0);
      if (!large) player.set(path + "freeEndTime", 0);
    });
  });
  server.get<Activities>().add("POTENTIAL",
                               {.begin =
                                    [](PlayerData& player, const std::string& path, const ActivityRow&) {
                                      // clearStones doesn't cover the two fields set after it, and
                                      // the draw counters are set by the new-day step.
                                      clearStones(player, path);
                                      player.set(path + "freeEndTime", 0);
                                      player.set(path + "isRewardDoubled", false);
                                    },
                                .newDay =
                                    [](PlayerData& player, const std::string& path, const ActivityRow&) {
                                      // Only the counters start again. A waiting stone, its
                                      // rewards and the growing time of the small stone carry over
                                      // into the new day.
                                      for (const char* times : {"freeDrawTimes", "payDrawTimes"})
                                        player.set(path + times, 0);
                                    },
                                .act = answerPotentialTreasure,
                                .end =
                                    [](PlayerData& player, const std::string& path, const ActivityRow& row) {
                                      // The mail has to be made up first, because clearStones
                                      // empties the lists that allRewards reads.
                                      mailUnclaimed(player, row, allRewards(player, path));
                                      clearStones(player, path);
                                    }});
}

}  // namespace kinds
}  // namespace qel
