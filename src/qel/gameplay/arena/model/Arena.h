#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "qel/gameplay/arena/model/ArenaKind.h"
#include "qel/gameplay/reward/model/Reward.h"

namespace qel {

class World;

enum class ArenaRewardType { kScore = 1, kRank = 2 };
enum class ArenaRewardStatus { kUnfinish = 0, kFinishNotGet = 1, kGet = 2 };

/// Something to be had for so much score of today, or for having come so far up in this season.
struct ArenaRewardEntry {
  ArenaRewardType type = ArenaRewardType::kScore;
  // A score or a place.
  int goal = 0;
  // A row of "Reward"
  std::string reward;
  ArenaRewardStatus status = ArenaRewardStatus::kUnfinish;
};

/// What is true of one player in the Arena or the Camp Arena: tries, score, what is to be had. Client and server ask
/// the same rules. Places, rivals and times are the server's to tell.
class Arena {
 public:
  explicit Arena(World& world, ArenaSystemType type = ArenaSystemType::kArena);

  const ArenaKind& kind() const { return _kind; }
  /// The player's part, as protocol/arena.h describes it.
  const Value& data() const;
  /// The row of the season that the player's data belong to.
  const Value& getSeasonConfig() const;

  int getChallengeTime() const { return number("times"); }
  int getMaxChallengeTime() const;
  int getBuyChallengeTimes() const { return number("bought"); }
  /// In diamonds, when so many were bought today.
  int getBuyChallengeCost(int times) const;
  /// Of `count` more.
  int getBuyChallengeCost(int times, int count) const;

  int getCurScore() const { return number("score"); }
  /// The best place after a fight of this season; 0 without one.
  int getCurHighestRank() const { return number("best"); }
  /// What a fight adds to today's score.
  int getFightScore(bool won) const;

  /// The easiest first.
  std::vector<ArenaRewardEntry> getArenaRewardList(ArenaRewardType type) const;
  /// What an entry gives, with what the player's effects add.
  Rewards getRewards(const ArenaRewardEntry& entry) const;
  /// The scores worth working for, {item, Num}: what is to be had there, and how much it takes.
  const Value& getKeyPoints() const { return constant("KeyPoint"); }
  /// All that the reached places have given and will give.
  Rewards getTotalIncome() const;
  bool hasRedPointByType(ArenaRewardType type) const;
  bool hasSeasonReward() const { return data()["prize"].has("rank"); }
  /// What waits since a season's end: a row of "Reward".
  std::string getSeasonReward() const;
  /// Places that a climb to the next reward takes, once most of the way is done.
  std::optional<int> getShowNextBubbleLevel(int rank) const;
  /// Diamonds that a climb to this place would bring.
  std::int64_t getCanGetDiamondRewardCounts(int rank) const;

  /// So much stronger that nobody need watch it.
  bool canWipe(double combat, double rival) const;

 private:
  int number(std::string_view field) const { return data()[field].asInt(); }
  const Value& constant(std::string_view name) const;
  World& _world;
  const ArenaKind& _kind;
};

}  // namespace qel
