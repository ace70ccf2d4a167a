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

int MiniGameState::reached(int score) const {
  return static_cast<int>(std::ranges::count_if(steps, [&](const Step& step) { return step.score <= score; }));
}

Value withBoughtPlays(Value maxReward, int allowed, int bought) {
  if (allowed <= 0 || bought <= 0) return maxReward;
  // A copy, because the loop changes `maxReward`.
  const Value day = maxReward;
  for (const auto& [code, amount] : day.members()) maxReward.set(code, amount.integer() * (allowed + bought) / allowed);
  return maxReward;
}

const Value& miniGameSettings(World& world, std::string_view id) {
  const auto game = world.config().row<"ClubGame">(id);
  return game.isMap() ? game.record() : world.config().row<ActivityRow>(id).activityConfig;
}

MiniGameState miniGameFromTables(World& world, std::string_view id) {
  const Value& settings = miniGameSettings(world, id);
  const auto game = world.config().row<"ClubGame">(id);
  const auto* visit = world.config().find<ActivityRow>(id);
  MiniGameState stall;
  stall.id = id;
  stall.visits = visit != nullptr;
  stall.type = (visit ? settings["MiniGameConfig"]["type"] : game["GameType"]).text();
  stall.name = visit ? visit->title : game["Name"].text();
  stall.desc = visit ? visit->desc : game["Desc"].text();
  stall.icon = visit ? visit->icon : game["Icon"].text();
  stall.rules = rulesOf(visit ? settings["rules"] : game["Rules"], stall.icon);
  stall.allowed = (visit ? settings["maxTimes"] : game["Times"]).asInt();
  stall.maxReward = settings["MaxReward"];
  stall.steps = readFields<std::vector<MiniGameState::Step>>(settings["ScoreReward"]);
  return stall;
}

std::optional<MiniGameState> presentMiniGame(World& world, std::string_view id) {
  MiniGameState stall = miniGameFromTables(world, id);
  if (const BasicClubGame* game = world.get<ClubMiniGameList>().getGameById(id)) {
    stall.left = game->getTimes();
    stall.nextFree = game->isNextFree();
    stall.allowed = game->getTimesMax();
    stall.bought = game->getExtraTimes();
    stall.mayBuy = game->getBuyTimes();
    stall.price = {game->getBuyCostItemId(), game->getCostBuyTimes(stall.bought + 1)};
    stall.best = game->getHistoryHighScore();
    stall.limitReached = game->isGetRewardLimit();
    stall.maxReward = game->getMaxReward();
    stall.paid = game->getDailyReward();
    stall.scoreBuff = game->getScoreBuff();
    return stall;
  }
  const auto* visit = dynamic_cast<const MiniGameActivity*>(world.get<ActivityList>().getActivityById(id));
  if (!visit || !visit->isOpen()) return std::nullopt;
  stall.lastDay = visit->getEndTime() - world.serverMillis() <= TimeUtil::kDaySeconds * 1000;
  stall.left = visit->getCurTimes();
  stall.nextFree = visit->isNextFree();
  stall.bought = visit->getBuyTimes();
  stall.mayBuy = std::max(visit->getLimitBuyTimes() - stall.bought, 0);
  stall.price = visit->getCost();
  stall.best = visit->getHistoryHighestScore();
  stall.limitReached = visit->isLimitReward();
  stall.maxReward = withBoughtPlays(stall.maxReward, stall.allowed, stall.bought);
  stall.paid = visit->getDailyReward();
  return stall;
}

std::vector<std::string> miniGameIds(World& world) {
  std::vector<std::string> ids = world.config().getKeysOfTable("ClubGame");
  for (const std::string& id : world.config().getKeysOfTable("Activity"))
    if (world.config().row<ActivityRow>(id).type == "MINIGAME") ids.push_back(id);
  return ids;
}

bool boughtPlayHasPrize(World& world) {
  int bought = 0;
  for (const std::string& id : miniGameIds(world))
    if (const auto stall = presentMiniGame(world, id)) bought += stall->bought;
  return bought < kPrizesADay;
}

const char* whyNoPrize(World& world) {
  return world.get<ClubMiniGameList>().getPrizesLeft() > 0 ? "MiniGame_DoneHere" : "MiniGame_Done";
}

Rewards prizeOf(World& world, const MiniGameState::Step& step, int prizesLeft) {
  const bool someGone = !step.single.empty() && prizesLeft < kPrizesADay;
  Rewards prize = RewardSystem(world).getContent(someGone ? step.single : step.reward);
  for (Reward& one : prize)
    if (someGone) one.amount *= prizesLeft;
  return prize;
}

}  // namespace qel
