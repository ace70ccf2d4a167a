/*
 * Saves a share of the diamonds that the player spends in a bowl, and gives a reward for each step
 * of spending. Spending arrives as deeds and moves the total, the step and its ratio together;
 * requests then empty the bowl or take a step's reward. Whatever is still due at the end is marked
 * as taken and mailed. The steps in "DiamondConfig" are walked in their order, so their "rank"
 * values must rise.
 */
#include <algorithm>

#include "common/Number.h"
#include "protocol/develop.h"
#include "qel/gameplay/activity/model/DiamondBowlActivity.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "server/core/Goods.h"
#include "server/features/activity/Activities.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

namespace codes = protocol::develop;

void beginDiamondBowl(PlayerData& player, const std::string& path, const ActivityRow& row) {
  for (const char* number : {"totalSpentAmount", "totalSavedAmount", "totalSavedStatus", "currentRankIndex"})
    player.set(path + number, 0);
  // Reads the first step without a check, so the config needs at least one.
  player.set(path + "currentRatio", row.activityConfig["DiamondConfig"].at(0)["ratio"]);
  for (std::size_t step = 0; step < row.activityConfig["DiamondConfig"].size(); ++step)
    player.set(path + "obtainedRankRewards." + std::to_string(step), 0);
}

/// Adds a share of the diamonds that the player spends to the bowl. Beyond the last step nothing is added, so that
/// nobody is tempted to spend for ever.
void countSpending(PlayerData& player, const std::string& path, const ActivityRow& row, const Deed& deed) {
  const bool diamonds = std::ranges::find(deed.with, CurrencyIdKind::kDiamond) != deed.with.end();
  if (deed.kind != DeedKind::kSpend || !diamonds) return;
  const Value& steps = row.activityConfig["DiamondConfig"];
  double now = player.at(path + "totalSpentAmount").number(), saved = 0;
  const double sum = now + deed.times;
  std::size_t place = 0;
  // Splits the spending at the ranks, since each step has its own ratio. With ranks 100 and 300,
  // ratios 0.5 and 0.2 and 50 spent before, spending 150 more saves 50 * 0.5 + 100 * 0.2 = 45.
  // Steps that were passed earlier give a part of 0 or less and are skipped.
  for (const Value& step : steps.items()) {
    const double part = std::min(sum, step["rank"].number()) - now;
    if (part > 0) {
      saved += part * step["ratio"].number();
      now += part;
    }
    // Moves on as soon as a rank is reached, but stays on the last step, so that `place` remains a
    // valid index.
    if (now >= step["rank"].number() && place + 1 < steps.size()) ++place;
  }
  player.set(path + "totalSpentAmount", sum);
  // The player has taken the diamonds from the bowl, so it begins to fill again from 0.
  if (saved > 0 && player.at(path + "totalSavedStatus").integer() != 0) {
    player.set(path + "totalSavedAmount", 0);
    player.set(path + "totalSavedStatus", 0);
  }
  // Must come after the reset above, or the new share would be wiped with the old amount.
  player.add(path + "totalSavedAmount", saved);
  player.set(path + "currentRankIndex", place);
  player.set(path + "currentRatio", steps.at(place)["ratio"]);
}

// Whole diamonds only: a bowl that holds less than one counts as empty, both for requests and for
// the mail at the end.
std::int64_t savedIn(const DiamondBowlActivity& bowl) {
  return static_cast<std::int64_t>(floorFixed(bowl.getSaveAmount()));
}

/// kTakeStep takes the reward of a step {index, from 1}, kEmptyBowl the diamonds in the bowl.
Answer answerDiamondBowl(PlayerData& player, const std::string& path, const ActivityRow& row, const Value& param) {
  const auto& bowl = modelOf<DiamondBowlActivity>(player, row);
  if (param["doActivityType"].integer() == DiamondBowlActivity::kEmptyBowl) {
    if (bowl.isSaveTaken()) return Answer::refuse(codes::kAlreadyDone);
    if (!bowl.isCanGetSaveReward() || savedIn(bowl) <= 0) return Answer::refuse(codes::kConditionMissing);
    const std::int64_t saved = savedIn(bowl);
    // Only the status changes here. The old amount stays in the data until countSpending() saves
    // something again and sets both back to 0.
    player.set(path + "totalSavedStatus", 1);
    return Value::map({{"rewards", give(player, Amounts{{std::string(CurrencyIdKind::kDiamond), saved}})}});
  }
  const auto index = static_cast<std::size_t>(countOf(param["index"]));
  // The range is checked before 1 is taken off the index below; an index of 0 would otherwise wrap
  // around.
  if (param["doActivityType"].integer() != DiamondBowlActivity::kTakeStep || index < 1 ||
      index > bowl.getSteps().size())
    return Answer::refuse(codes::kBadRequest);
  const DiamondBowlActivity::Step step = bowl.getSteps()[index - 1];
  if (step.status != 0) return Answer::refuse(codes::kAlreadyDone);
  if (!bowl.isReady(step)) return Answer::refuse(codes::kConditionMissing);
  // Requests count steps from 1, the stored fields from 0.
  player.set(path + "obtainedRankRewards." + std::to_string(index - 1), 1);
  return Value::map({{"rewards", give(player, step.reward)}});
}

void endDiamondBowl(PlayerData& player, const std::string& path, const ActivityRow& row) {
  const auto& bowl = modelOf<DiamondBowlActivity>(player, row);
  Value left = Value::list();
  const std::vector<DiamondBowlActivity::Step> steps = bowl.getSteps();
  for (const DiamondBowlActivity::Step& step : steps) {
    if (!bowl.isReady(step)) continue;
    addReward(left, player, step.reward);
    player.set(path + "obtainedRankRewards." + std::to_string(step.index - 1), 1);
  }
  // Unlike a request, this doesn't ask isCanGetSaveReward(): when the activity is over, every
  // whole diamond in the bowl is paid.
  if (!bowl.isSaveTaken() && savedIn(bowl) > 0) {
    left.push(rewardEntry(CurrencyIdKind::kDiamond, savedIn(bowl)));
    // Marked as taken so that a run that goes on later doesn't pay the same diamonds twice.
    player.set(path + "totalSavedStatus", 1);
  }
  mailUnclaimed(player, row, left);
}

}  // namespace

namespace kinds {

void diamondBowl(Server& server) {
  // Begins the activity's data again and then counts the wanted total as one spending, so that
  // bowl, step and ratio fit together as after real spending. Negative input counts as 0.
  server.get<DebugOperations>().add(562, [](PlayerData& player, const Value& values) {
    return changeRunning(player, "DIAMONDBOWL", [&](const std::string& path, const ActivityRow& row) {
      beginDiamondBowl(player, path, row);
      countSpending(player, path, row,
                    {DeedKind::kSpend, std::max(values["totalSpentAmount"].number(), 0.0), {CurrencyIdKind::kDiamond}});
    });
  });
  server.get<Activities>().add(
      "DIAMONDBOWL",
      {.begin = beginDiamondBowl, .deed = countSpending, .act = answerDiamondBowl, .end = endDiamondBowl});
}

}  // namespace kinds
}  // namespace qel
