/*
 * Gathers what the Fairground shows of a game into one MiniGameStall, from the tables and from the
 * player's data of today. miniGameStall tries the permanent games first and then the open
 * activities, and fills the same fields from either. miniGameIds lists the games of both kinds,
 * and boughtPlayHasPrize walks that list to add up the bought plays.
 */
#include "qel/gameplay/minigame/model/MiniGameStall.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/activity/model/MiniGameActivity.h"
#include "qel/gameplay/minigame/model/ClubMiniGameList.h"

namespace qel {

namespace {

/// Each is a text alone, or {desc, icon}.
std::vector<MiniGameStall::Rule> rulesOf(const Value& rules, const std::string& icon) {
  // A rule that is a map brings its own icon; a plain text takes the one passed in.
  std::vector<MiniGameStall::Rule> lines;
  for (const Value& rule : rules.items())
    lines.push_back(rule.isMap() ? MiniGameStall::Rule{rule["desc"].text(), rule["icon"].text()}
                                 : MiniGameStall::Rule{rule.text(), icon});
  return lines;
}

}  // namespace

int MiniGameStall::reached(int score) const {
  // Counts every step at or below the score, so the order of the steps doesn't matter. With steps
  // at 100, 200 and 300, a score of 200 gives 2.
  return static_cast<int>(
      std::count_if(steps.begin(), steps.end(), [&](const Step& step) { return step.score <= score; }));
}

const Value& miniGameSettings(World& world, std::string_view id) {
  // "ClubGame" goes first: an id that has a row there is not looked up among the activities.
  const Value& game = world.config().getRecordById("ClubGame", id);
  return game.isMap() ? game : world.config().getDataByNameIdAndKey("Activity", id, "ActivityConfig");
}

std::optional<MiniGameStall> miniGameStall(World& world, std::string_view id) {
  MiniGameStall stall;
  stall.id = id;
  const Value& settings = miniGameSettings(world, id);
  // Read before the two kinds part, because both keep their steps under the same key.
  stall.steps = readFields<std::vector<MiniGameStall::Step>>(settings["ScoreReward"]);

  if (const BasicClubGame* game = world.get<ClubMiniGameList>().getGameById(id)) {
    stall.type = game->getGameType();
    stall.name = settings["Name"].text();
    stall.desc = settings["Desc"].text();
    stall.icon = settings["Icon"].text();
    // The icon must be set by now, as plain rules take it over.
    stall.rules = rulesOf(settings["Rules"], stall.icon);
    // `left` already includes bought plays, `allowed` does not. With 3 plays a day, 1 bought and 2
    // used, they are 2 and 3.
    stall.left = game->getTimes();
    stall.allowed = game->getTimesMax();
    stall.bought = game->getExtraTimes();
    stall.mayBuy = game->getBuyTimes();
    // The price is that of the next play: after 2 bought ones it asks for the third.
    stall.price = {game->getBuyCostItemId(), game->getCostBuyTimes(stall.bought + 1)};
    stall.best = game->getHistoryHighScore();
    stall.limitReached = game->isGetRewardLimit();
    return stall;
  }

  const auto* visit = dynamic_cast<const MiniGameActivity*>(world.get<ActivityList>().getActivityById(id));
  // A null visit means an unknown id or an activity of another kind. Both end like a closed one,
  // with nothing to show.
  if (!visit || !visit->isOpen()) return std::nullopt;
  stall.visits = true;
  stall.type = settings["MiniGameConfig"]["type"].text();
  const Value& row = world.config().getRecordById("Activity", id);
  stall.name = row["Title"].text();
  stall.desc = row["Desc"].text();
  stall.icon = row["Icon"].text();
  stall.rules = rulesOf(settings["rules"], stall.icon);
  stall.left = visit->getCurTimes();
  stall.allowed = static_cast<int>(settings["maxTimes"].integer());
  stall.bought = visit->getBuyTimes();
  // Held at 0, should more have been bought than the limit allows.
  stall.mayBuy = std::max(visit->getLimitBuyTimes() - stall.bought, 0);
  stall.price = visit->getCost();
  stall.best = visit->getHistoryHighestScore();
  stall.limitReached = visit->isLimitReward();
  return stall;
}

std::vector<std::string> miniGameIds(World& world) {
  std::vector<std::string> ids = world.config().getKeysOfTable("ClubGame");
  for (const std::string& id : world.config().getKeysOfTable("Activity"))
    if (world.config().getDataByNameIdAndKey("Activity", id, "Type").view() == "MINIGAME") ids.push_back(id);
  return ids;
}

bool boughtPlayHasPrize(World& world) {
  int bought = 0;
  // Games that are away give no stall and add nothing. Two plays bought at one game and one at
  // another make 3, and the next bought play brings no further prize.
  for (const std::string& id : miniGameIds(world))
    if (const auto stall = miniGameStall(world, id)) bought += stall->bought;
  return bought < kPrizesADay;
}

}  // namespace qel
