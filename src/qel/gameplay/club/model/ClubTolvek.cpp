/*
 * Answers questions about today's packs and works out what gems are worth. Nothing is cached: the
 * day's state is read anew from PlayerSync, while chances, values and scores come from the
 * configuration. drawGems picks the gems, rewardFor turns them into a reward id, and getRewards
 * turns that id into goods. Several of these steps depend on the order of the configured rows.
 */
#include "qel/gameplay/club/model/ClubTolvek.h"

#include <algorithm>

#include "common/Fields.h"
#include "config/ConfigReader.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/PlayerSync.h"

namespace qel {
namespace {
constexpr int kGemsPerPack = 5;
// How many kinds of rewards the screen has room for.
constexpr std::size_t kMostShown = 6;
}  // namespace

const Value& ClubTolvek::data() const { return _world.get<PlayerSync>().part("playerClub.playerTVInfo"); }

std::vector<TolvekPack> ClubTolvek::getRecordList() const {
  return readFields<std::vector<TolvekPack>>(data()["packs"]);
}

int ClubTolvek::getPackNumber() const { return _world.config().constant("TolVek_PackNumber").asInt(5); }
// Zero once the day is finished. Otherwise a limit of 5 with 2 packs opened leaves 3, and the
// clamp prevents a negative result when the limit is below the number already opened.
int ClubTolvek::getLeaveOpenCount() const {
  return getManualFinish() ? 0 : std::max(getPackNumber() - getCurOpenPackIndex(), 0);
}
// The presence of the field decides, not its value.
bool ClubTolvek::getManualFinish() const { return data()["manualFinish"].present(); }
int ClubTolvek::getFreeReopenCount() const { return data()["free"].asInt(); }
int ClubTolvek::getLeaveDiamondReopenCount() const {
  return getManualFinish() ? 0 : getFreeReopenCount() + data()["paid"].asInt();
}
std::int64_t ClubTolvek::getDiamondReopenCost() const { return _world.config().constant("TolVek_ResetCost").integer(); }

int ClubTolvek::getGemsNumByQuality(GemQuality quality) const {
  int count = 0;
  for (const TolvekPack& pack : getRecordList())
    count += static_cast<int>(std::ranges::count(pack.gemsQualityList, static_cast<int>(quality)));
  return count;
}

// The ribbons raise a kClub entry that the reward already contains; no entry is added for them.
Rewards ClubTolvek::getRewards(const TolvekPack& pack) const {
  Rewards rewards = _world.get<RewardSystem>().getContent(pack.rewardId);
  for (Reward& reward : rewards)
    if (reward.code == CurrencyIdKind::kClub) reward.amount += pack.ribbons;
  return rewards;
}

Rewards ClubTolvek::getAllRewards() const {
  std::vector<Rewards> all;
  for (const TolvekPack& pack : getRecordList()) all.push_back(getRewards(pack));
  return RewardSystem::mergeRewards(all);
}

Rewards ClubTolvek::getTotalRewards() const {
  Rewards all = getAllRewards();
  // Cut only when longer, since resize would otherwise pad the list with empty rewards.
  if (all.size() > kMostShown) all.resize(kMostShown);
  return all;
}

// Finds the row by the Quality of its item. A quality that no row has is treated like the first
// row's.
const Value& ClubTolvek::gem(int quality) const {
  const Value& chances = _world.config().constant("TolVek_GemChance");
  for (const Value& one : chances.items())
    if (_world.config().row<"Item">(one["id"].view())["Quality"].integer() == quality) return one;
  return chances.at(0);
}

std::string ClubTolvek::getGemItem(int quality) const { return gem(quality)["id"].text(); }

std::int64_t ClubTolvek::getScore(const std::vector<TolvekPack>& packs) const {
  std::int64_t score = 0;
  for (const Value& rule : _world.config().constant("TolVek_RankScoreRule").items())
    for (const TolvekPack& pack : packs)
      for (const int quality : pack.gemsQualityList)
        if (getGemItem(quality) == rule["id"].view()) score += rule["score"].integer();
  return score;
}

// Takes as many gems as fit for one rule and passes the remainder to the next, so the rules must
// run from the highest score to the lowest. With scores of 10, 5 and 1, a score of 27 gives 2, 1
// and 2 gems.
std::vector<ClubTolvek::Gems> ClubTolvek::getRankGemsInfo(std::int64_t score) const {
  std::vector<Gems> gems;
  for (const Value& rule : _world.config().constant("TolVek_RankScoreRule").items()) {
    // At least 1, so that a rule with a score of 0 can't cause a division by zero.
    const std::int64_t worth = std::max<std::int64_t>(rule["score"].integer(), 1), count = score / worth;
    const Value& quality = _world.config().row<"Item">(rule["id"].view())["Quality"];
    if (count > 0) gems.push_back({static_cast<int>(count), quality.asInt()});
    score -= count * worth;
  }
  return gems;
}

std::vector<int> ClubTolvek::drawGems(double luck) const {
  const Value& chances = _world.config().constant("TolVek_GemChance");
  std::vector<int> qualities;
  for (const Value& one : chances.items())
    qualities.push_back(_world.config().row<"Item">(one["id"].view())["Quality"].asInt());
  std::vector<int> gems;
  for (int i = 0; i < kGemsPerPack; ++i) {
    double lot = _world.random().rand();
    std::size_t place = 0;
    // Takes the chance of each row passed off the lot. With chances 0.5, 0.3 and 0.2, a lot of 0.6
    // leaves 0.1 after the first row and stops at the second. The last row takes whatever remains.
    while (place + 1 < chances.size() && lot >= chances.at(place)["chance"].number())
      lot -= chances.at(place++)["chance"].number();
    const double better = _world.random().rand();
    // One better means the next row, so the rows must run from the lowest quality to the highest.
    // The last one stays as it is.
    if (better < luck) place = std::min(place + 1, chances.size() - 1);
    gems.push_back(qualities[place]);
  }
  return gems;
}

// The last step whose value is reached wins, so the steps must ascend: with 0, 10 and 20, a value
// of 14 gives the second. The first step also serves values below its own.
std::string ClubTolvek::rewardFor(const std::vector<int>& gems, double better) const {
  double value = better;
  for (const int quality : gems) value += gem(quality)["value"].number();
  std::string reward;
  for (const Value& step : _world.config().constant("TolVek_RewardStep").items())
    if (reward.empty() || step["value"].number() <= value) reward = step["reward"].text();
  return reward;
}

// Relies on the same ascending order of steps as rewardFor. Without steps no pack is the best.
bool ClubTolvek::isBest(const TolvekPack& pack) const {
  const Value& steps = _world.config().constant("TolVek_RewardStep");
  return !steps.empty() && steps.at(steps.size() - 1)["reward"].view() == pack.rewardId;
}

}  // namespace qel
