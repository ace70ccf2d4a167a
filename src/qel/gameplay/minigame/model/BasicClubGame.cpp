/*
 * Joins one game's table row with what the player has done in it today, and derives plays, prices
 * and prize limits from the two. synchronize merges changed data into the fields, and del resets
 * or erases what was deleted. The limits are worked out afresh on each call, so nothing has to be
 * refreshed after an update.
 */
#include "qel/gameplay/minigame/model/BasicClubGame.h"

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "protocol/rank.h"
#include "qel/gameplay/minigame/model/MiniGameState.h"
#include "qel/gameplay/rank/model/RankModel.h"

namespace qel {

BasicClubGame::BasicClubGame(World& world, std::string id)
    : _world(world), _id(std::move(id)), _config(world.config().requireRow<"ClubGame">(_id)) {}

void BasicClubGame::synchronize(const Value& data) {
  for (const auto& [field, key] : {std::pair(&_used, "used"),
                                   {&_extraTimes, "extraTimes"},
                                   {&_historyHighScore, "historyHighScore"},
                                   {&_historyHighStage, "historyHighStage"}})
    if (data.contains(key)) *field = data[key].asInt();
  if (data.contains("nextFree")) _nextFree = data["nextFree"].boolean();
  for (const auto& [name, effect] : data["club"].members()) _club.set(name, effect);
  for (const auto& [code, amount] : data["dailyReward"].members()) _dailyReward.set(code, amount);
}

void BasicClubGame::del(const Value& deleted) {
  for (const auto& [field, key] :
       {std::pair(&_used, "used"), {&_extraTimes, "extraTimes"}, {&_historyHighScore, "historyHighScore"}})
    if (deleted.contains(key)) *field = 0;
  const Value& paid = deleted["dailyReward"];
  // A deletion comes in two shapes: a value that is no map drops all of today's payments, while a
  // map names the codes to erase and leaves the others.
  if (deleted.contains("dailyReward") && !paid.isMap()) _dailyReward = Value();
  for (const auto& [code, gone] : paid.members()) _dailyReward.erase(code);
}

int BasicClubGame::getTimesMax() const {
  return static_cast<int>(_config["Times"].integer() + _club["times"].integer());
}

Value BasicClubGame::getMaxReward() const {
  Value most = _config["MaxReward"];
  // The club's additions go in before the scaling, so bought plays enlarge them too. With 100 from
  // the table, 20 from the club, 3 plays in the table and 1 bought, the limit is 120 * 4 / 3 =
  // 160.
  for (const auto& [code, more] : _club["limit"].members()) most.set(code, most[code].number() + more.number());
  // Plays that the club adds don't raise the limit, so the number of plays comes from the table.
  return withBoughtPlays(std::move(most), _config["Times"].asInt(), _extraTimes);
}

// n counts from 1 and the price list from 0, so the first bought play reads entry 0. Anything
// below 1 costs 0.
int BasicClubGame::getCostBuyTimes(int n) const { return n < 1 ? 0 : stepAt(_config["Cost"]["amount"], n - 1).asInt(); }

bool BasicClubGame::isGetRewardLimit() const {
  const Value most = getMaxReward();
  // One code below its limit is enough for false. Codes that were paid but have no limit play no
  // part.
  for (const auto& [code, amount] : most.members())
    if (_dailyReward[code].number() < amount.number()) return false;
  // Without any limit the loop has nothing to compare, so an empty map has to count as not
  // reached.
  return !most.empty();
}

RankList* BasicClubGame::getRankList() const {
  return &_world.get<RankModel>().list(protocol::rank::listKey(protocol::rank::kMiniGame, _id));
}

}  // namespace qel
