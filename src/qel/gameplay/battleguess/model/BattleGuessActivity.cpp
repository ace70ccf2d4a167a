/*
 * Keeps the fights and the player's bets as the server sends them, in two maps with the id of the
 * fight as the key. synchronize() merges updates into them, and the queries work out their answers
 * from the maps on each call, so no derived state has to be kept up to date. Whether betting is
 * still open follows from today's fights and in turn decides about the red point.
 */
#include "qel/gameplay/battleguess/model/BattleGuessActivity.h"

#include <algorithm>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

void BattleGuessActivity::synchronize(const Value& data) {
  BaseActivity::synchronize(data);
  // A new id gets a fresh record, and a known one is updated in place. Pointers handed out earlier
  // stay valid, because std::map does not move its elements.
  for (const auto& [id, changes] : data["fights"].members()) fields::read(changes, _fights[std::string(id)]);
  for (const auto& [id, changes] : data["bets"].members()) fields::read(changes, _bets[std::string(id)]);
  // An update without this key leaves the counter as it was; the same holds for the next one.
  if (data.contains("right")) _rightGuesses = data["right"].asInt();
  if (data.contains("dbCoinTimes")) _offersBought = data["dbCoinTimes"].asInt();
}

bool BattleGuessActivity::hasRedPoint() const {
  // The first stake is taken as the smallest, so the constant has to list the stakes in ascending
  // order.
  const std::int64_t least = _world.config().constant("Bet_Stakes").at(0).integer();
  return hasOpenFight() && _world.get<Bag>().count(CurrencyIdKind::kBattleGuess) >= least;
}

bool BattleGuessActivity::hasOpenFight() const {
  const auto today = getFightsOfDay();
  return std::ranges::any_of(today, [this](const BattleGuessRecord* battle) {
    return !isDecided(*battle) && !getHisBattleTimesById(battle->betNumId);
  });
}

std::vector<const BattleGuessRecord*> BattleGuessActivity::getHisBetBattleList() const {
  std::vector<const BattleGuessRecord*> list;
  for (const auto& [id, battle] : _fights) list.push_back(&battle);
  // Fights with the same time keep the order of their ids, so each call gives the same order. The
  // main screen relies on that when it pairs scales and fights by index.
  std::ranges::stable_sort(list,
                           [](const auto* one, const auto* other) { return one->recordTime > other->recordTime; });
  return list;
}

std::vector<const BattleGuessRecord*> BattleGuessActivity::getFightsOfDay(int daysAgo) const {
  const auto& time = _world.get<TimeUtil>();
  std::vector<const BattleGuessRecord*> list = getHisBetBattleList();
  std::erase_if(list, [&](const BattleGuessRecord* battle) {
    return time.daysBetween(battle->recordTime / 1000, time.now()) != daysAgo;
  });
  return list;
}

const BattleGuessRecord* BattleGuessActivity::getBattleById(std::string_view battleId) const {
  const auto found = _fights.find(battleId);
  return found == _fights.end() ? nullptr : &found->second;
}

const BattleGuessBet* BattleGuessActivity::getHisBattleTimesById(std::string_view battleId) const {
  const auto found = _bets.find(battleId);
  return found == _bets.end() ? nullptr : &found->second;
}

bool BattleGuessActivity::isDecided(const BattleGuessRecord& battle) const {
  return battle.recordTime <= _world.serverMillis() || !battle.winRid.empty();
}

bool BattleGuessActivity::canStillGuess() const {
  const auto today = getFightsOfDay();
  const std::int64_t day = TimeUtil::kDaySeconds * std::int64_t{1000};
  // Without an open fight, the next one is assumed a day after today's latest, which is the front
  // of the list. If that was at 20:00 and the activity ends at noon tomorrow, the answer is no; if
  // it ends at midnight tomorrow, yes. A day without fights counts as yes and has to be tested
  // before front().
  return hasOpenFight() || today.empty() || today.front()->recordTime + day < getEndTime();
}

std::vector<BattleGuessActivity::RewardInfo> BattleGuessActivity::getRewardInfo() const {
  return readFields<std::vector<RewardInfo>>(getActivityConfig()["rewards"]);
}

BattleGuessActivity::Offer BattleGuessActivity::offer() const {
  ConfigReader& config = _world.config();
  // The place stops at the last offer: with 3 a day, 0, 1 and 2 bought give places 0, 1 and 2, and
  // 3 bought gives 2 again, while `used` then reports it as sold out.
  const int most = config.constant("Bet_BuyTimes").asInt(), place = std::min(_offersBought, most - 1);
  return {.coins = stepAt(config.constant("Bet_BuyCoins"), place).integer(),
          .price = stepAt(config.constant("Bet_BuyPrice"), place).integer(),
          .used = _offersBought,
          .most = most};
}

}  // namespace qel
