/*
 * Works out the tries, prices, scores and rewards of one arena from the player's data and the
 * config tables. The ArenaKind chosen in the constructor decides which part of the data, which
 * season table and which prefixed constants are read. getArenaRewardList is the centre: it
 * compares each goal with the player's score or best place and sets a status, and the red points,
 * total income, next-reward bubble and diamond count are derived from that list. Nothing is cached
 * here, so each call reads the current data.
 */
#include "qel/gameplay/arena/model/Arena.h"

#include <algorithm>

#include "common/Steps.h"
#include "config/ConfigReader.h"
#include "legs/ResetRow.h"
#include "legs/TimeUtil.h"
#include "legs/World.h"
#include "qel/gameplay/arena/model/ArenaSeason.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/recharge/model/RechargeAndVipModel.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/reward/model/RewardRow.h"

namespace qel {

Arena::Arena(World& world, ArenaSystemType type) : _world(world), _kind(ArenaKind::of(type)) {}

const Value& Arena::data() const { return _world.get<PlayerSync>().part(_kind.part); }

// Puts the arena's prefix before the name: "ScoreReward" becomes "Arena_ScoreReward" or
// "Group_Arena_ScoreReward". Constants that are read straight from the config elsewhere in this
// class are shared by both arenas.
const Value& Arena::constant(std::string_view name) const {
  return _world.config().constant(_kind.constants + std::string(name));
}

const Value& Arena::getSeasonConfig() const {
  return _world.config().getRecordById(_kind.seasons, data()["seasonId"].view());
}

int Arena::getMaxChallengeTime() const {
  return static_cast<int>(_world.config().row<ResetRow>("Arena_ChallengeTimes").resetValue());
}

int Arena::getBuyChallengeCost(int times) const {
  return stepAt(_world.config().constant(_kind.buyCost), times).asInt();
}

// Adds up single prices, because the price can change with each try: after 2 bought tries, 3 more
// cost the prices for 2, 3 and 4. A count of 0 costs nothing.
int Arena::getBuyChallengeCost(int times, int count) const {
  int sum = 0;
  for (int i = 0; i < count; ++i) sum += getBuyChallengeCost(times + i);
  return sum;
}

// The subscription matters only for a lost fight; a win scores the same with or without it.
int Arena::getFightScore(bool won) const {
  const bool subscribed = _world.get<RechargeAndVipModel>().getSubscribe().isActive();
  const char* name = won ? "Arena_WinScore" : subscribed ? "Arena_LoseDoubleScore" : "Arena_LoseScore";
  return _world.config().constant(name).asInt();
}

std::vector<ArenaRewardEntry> Arena::getArenaRewardList(ArenaRewardType type) const {
  const bool byScore = type == ArenaRewardType::kScore;
  const Value& rows = byScore ? constant("ScoreReward") : getSeasonConfig()["MaxRankReward"];
  const std::int64_t last = _world.config().constant("Arena_Rank_Num").integer();
  const int reached = byScore ? getCurScore() : getCurHighestRank();
  // Claimed rewards are kept as keys that are the goal written as text, so two rows with the same
  // goal would count as claimed together.
  const Value& taken = (byScore ? data()["boxes"] : data()["steps"]);
  std::vector<ArenaRewardEntry> entries;
  for (const Value& row : rows.items()) {
    ArenaRewardEntry entry{type, (byScore ? row["score"] : row["rank"]).asInt(), row["reward"].text()};
    // Leaves out rewards for places that this arena doesn't have.
    if (!byScore && entry.goal > last) continue;
    // Claimed is checked first, so a reward that was taken can't become ready again. Lower places
    // are better: a best place of 80 reaches the goal 100 but not 50. The best place is 0 before
    // the first fight and must not count as reached.
    if (taken.has(std::to_string(entry.goal)))
      entry.status = ArenaRewardStatus::kGet;
    else if (byScore ? reached >= entry.goal : reached > 0 && reached <= entry.goal)
      entry.status = ArenaRewardStatus::kFinishNotGet;
    entries.push_back(std::move(entry));
  }
  // Scores rise and places fall, for example 10, 20, 30 but 100, 50, 10. The step below relies on
  // this order to find the easiest reward at the front.
  std::ranges::stable_sort(entries, [&](const ArenaRewardEntry& a, const ArenaRewardEntry& b) {
    return byScore ? a.goal < b.goal : a.goal > b.goal;
  });
  // The first fight always earns the first reward, even at a place that is worse than its goal.
  if (!byScore && reached > 0 && !entries.empty() && entries.front().status == ArenaRewardStatus::kUnfinish)
    entries.front().status = ArenaRewardStatus::kFinishNotGet;
  return entries;
}

Rewards Arena::getRewards(const ArenaRewardEntry& entry) const {
  auto rewards = _world.config().row<RewardRow>(entry.reward).content.read();
  // Effects raise only the rewards for score; those for places stay as the table has them.
  if (entry.type == ArenaRewardType::kScore)
    for (Reward& reward : rewards)
      reward.amount =
          ConsumeSystem(_world).getProduce(ConsumeEffectType::kArenaProduce, reward.code).apply(reward.amount);
  return rewards;
}

Rewards Arena::getTotalIncome() const {
  std::vector<Rewards> all;
  for (const ArenaRewardEntry& entry : getArenaRewardList(ArenaRewardType::kRank))
    if (entry.status != ArenaRewardStatus::kUnfinish) all.push_back(getRewards(entry));
  return RewardSystem::mergeRewards(all);
}

bool Arena::hasRedPointByType(ArenaRewardType type) const {
  const std::vector<ArenaRewardEntry> entries = getArenaRewardList(type);
  return std::ranges::any_of(
      entries, [](const ArenaRewardEntry& entry) { return entry.status == ArenaRewardStatus::kFinishNotGet; });
}

std::string Arena::getSeasonReward() const {
  // The prize carries its own season id, because the player's data may already belong to the next
  // season.
  const Value& prize = data()["prize"];
  const Value& season = _world.config().getRecordById(_kind.seasons, prize["seasonId"].view());
  return rankRewardOf(_world, season["RankReward"], prize["rank"].asInt());
}

// Goes from the easiest goal to the hardest and compares the distance to a goal with the gap
// between it and the goal before. With goals 100 and 50 and a rate of 0.5, the distance must be
// below 25: place 70 gives 20, while place 80 gives nothing. The first goal has none before it and
// so never gives a result.
std::optional<int> Arena::getShowNextBubbleLevel(int rank) const {
  const double rate = _world.config().constant("Group_Arena_ShowNextLevelBubble_Rate").number(0.5);
  const ArenaRewardEntry* before = nullptr;
  const std::vector<ArenaRewardEntry> entries = getArenaRewardList(ArenaRewardType::kRank);
  for (const ArenaRewardEntry& entry : entries) {
    if (rank > entry.goal && entry.status == ArenaRewardStatus::kUnfinish && before &&
        rank - entry.goal < rate * (before->goal - entry.goal))
      return rank - entry.goal;
    before = &entry;
  }
  return std::nullopt;
}

// Counts only rewards that are still unearned: for place 60 the goal 100 counts and 50 doesn't.
// Rewards that are ready but unclaimed are left out.
std::int64_t Arena::getCanGetDiamondRewardCounts(int rank) const {
  std::int64_t sum = 0;
  for (const ArenaRewardEntry& entry : getArenaRewardList(ArenaRewardType::kRank))
    if (entry.goal >= rank && entry.status == ArenaRewardStatus::kUnfinish)
      for (const Reward& reward : getRewards(entry))
        if (reward.code == CurrencyIdKind::kDiamond) sum += reward.amount;
  return sum;
}

bool Arena::canWipe(double combat, double rival) const {
  return combat >= rival * _world.config().constant("Arena_WipeCombat").number();
}

}  // namespace qel
