/*
 * Works out the state of a Fairground game in two layers. miniGameFromTables fills in what the
 * tables know, also for games that are away, and presentMiniGame lays the player's data of today
 * over it, or gives nothing if the game is not there. The other functions serve these two or the
 * prizes: withBoughtPlays raises a day's limit, and prizeOf and boughtPlayHasPrize reckon with the
 * kPrizesADay prizes that all games share.
 */
#include "qel/gameplay/minigame/model/MiniGameState.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/ActivityRow.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/minigame/model/ClubMiniGameList.h"

namespace qel {

namespace {

/// Reads "rules", a list of text keys or of {desc, icon}. A text key alone gets the game's own icon.
std::vector<MiniGameState::Rule> rulesOf(const Value& rules, const std::string& icon) {
  std::vector<MiniGameState::Rule> lines;
  for (const Value& rule : rules.items())
    lines.push_back(rule.isMap() ? MiniGameState::Rule{rule["desc"].text(), rule["icon"].text()}
                                 : MiniGameState::Rule{rule.text(), icon});
  return lines;
}

}  // namespace

int MiniGameState::reachedSteps(int score) const {
  // A score equal to a step's counts as reached, and below the first step the result is 0.
  return static_cast<int>(std::ranges::count_if(steps, [&](const Step& step) { return step.score <= score; }));
}

Value withBoughtPlays(Value maxReward, int allowed, int bought) {
  // Besides sparing the work when nothing was bought, this keeps the division below from dividing
  // by 0.
  if (allowed <= 0 || bought <= 0) return maxReward;
  // A copy, because the loop changes `maxReward`.
  const Value day = maxReward;
  // Each bought play adds the share of one regular play. Multiplying first keeps the rounding
  // small: 100 with 3 plays and 1 bought gives 400 / 3 = 133, while dividing first would give 33 *
  // 4 = 132.
  for (const auto& [code, amount] : day.members()) maxReward.set(code, amount.integer() * (allowed + bought) / allowed);
  return maxReward;
}

const Value& miniGameSettings(World& world, std::string_view id) {
  // An id without a row in "ClubGame" is taken for an activity, whose settings lie in its
  // activityConfig.
  const auto game = world.config().row<"ClubGame">(id);
  return game.isMap() ? game.record() : world.config().row<ActivityRow>(id).activityConfig;
}

MiniGameState miniGameFromTables(World& world, std::string_view id) {
  const Value& settings = miniGameSettings(world, id);
  const auto game = world.config().row<"ClubGame">(id);
  // Whether the id has a row in "Activity" picks the source of each field below. Null means a
  // permanent game, and `visit` is not touched then.
  const auto* visit = world.config().find<ActivityRow>(id);
  MiniGameState state;
  state.id = id;
  state.isActivity = visit != nullptr;
  state.type = (visit ? settings["MiniGameConfig"]["type"] : game["GameType"]).text();
  state.name = visit ? visit->title : game["Name"].text();
  state.desc = visit ? visit->desc : game["Desc"].text();
  state.icon = visit ? visit->icon : game["Icon"].text();
  // Needs state.icon, which plain rules take over, so it has to come after it.
  state.rules = rulesOf(visit ? settings["rules"] : game["Rules"], state.icon);
  state.allowed = (visit ? settings["maxTimes"] : game["Times"]).asInt();
  state.maxReward = settings["MaxReward"];
  state.steps = readFields<std::vector<MiniGameState::Step>>(settings["ScoreReward"]);
  return state;
}

std::optional<MiniGameState> presentMiniGame(World& world, std::string_view id) {
  // The tables go first, so that the code below only replaces what depends on the player.
  MiniGameState state = miniGameFromTables(world, id);
  if (const BasicClubGame* game = world.get<ClubMiniGameList>().getGameById(id)) {
    state.left = game->getTimes();
    state.nextFree = game->isNextFree();
    // Replaces the number from the table, since the player's club can add plays.
    state.allowed = game->getTimesMax();
    state.bought = game->getExtraTimes();
    state.mayBuy = game->getBuyTimes();
    state.price = {game->getBuyCostItemId(), game->getCostBuyTimes(state.bought + 1)};
    state.best = game->getHistoryHighScore();
    state.limitReached = game->isGetRewardLimit();
    // Bought plays are already in this limit. Passing it through withBoughtPlays again would count
    // them twice.
    state.maxReward = game->getMaxReward();
    state.paid = game->getDailyReward();
    state.scoreBuff = game->getScoreBuff();
    return state;
  }
  const auto* visit = dynamic_cast<const MiniGameActivity*>(world.get<ActivityList>().getActivityById(id));
  // Covers unknown ids, activities that are no mini game, and those that are closed.
  if (!visit || !visit->isOpen()) return std::nullopt;
  // Both times are in milliseconds, so the day's seconds are multiplied by 1000. With 20 hours to
  // go it is the last day, with 30 it is not.
  state.lastDay = visit->getEndTime() - world.serverMillis() <= TimeUtil::kDaySeconds * 1000;
  state.left = visit->getCurTimes();
  state.nextFree = visit->isNextFree();
  state.bought = visit->getBuyTimes();
  state.mayBuy = std::max(visit->getLimitBuyTimes() - state.bought, 0);
  state.price = visit->getCost();
  state.best = visit->getHistoryHighestScore();
  state.limitReached = visit->isLimitReward();
  // Reads the limit, the plays and the bought plays set above, so it must come after state.bought.
  state.maxReward = withBoughtPlays(state.maxReward, state.allowed, state.bought);
  state.paid = visit->getDailyReward();
  return state;
}

std::vector<std::string> miniGameIds(World& world) {
  // Permanent games come first, then activities, whether open or not; callers that need present
  // games ask presentMiniGame.
  std::vector<std::string> ids = world.config().getKeysOfTable("ClubGame");
  for (const std::string& id : world.config().getKeysOfTable("Activity"))
    if (world.config().row<ActivityRow>(id).type == "MINIGAME") ids.push_back(id);
  return ids;
}

bool boughtPlayHasPrize(World& world) {
  int bought = 0;
  for (const std::string& id : miniGameIds(world))
    if (const auto state = presentMiniGame(world, id)) bought += state->bought;
  return bought < kPrizesADay;
}

const char* whyNoPrize(World& world) {
  // Prizes that are left can still be won at another game, so the text differs from the one for a
  // day that is done.
  return world.get<ClubMiniGameList>().getPrizesLeft() > 0 ? "MiniGame_DoneHere" : "MiniGame_Done";
}

Rewards prizeOf(World& world, const MiniGameState::Step& step, int prizesLeft) {
  // A step without `single` pays its full reward however many prizes are left.
  const bool someGone = !step.single.empty() && prizesLeft < kPrizesADay;
  Rewards prize = RewardSystem(world).getContent(someGone ? step.single : step.reward);
  for (Reward& one : prize)
    if (someGone) one.amount *= prizesLeft;
  return prize;
}

}  // namespace qel
