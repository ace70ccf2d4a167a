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

/// A reward for today's score, or for the best place in this season.
struct ArenaRewardEntry {
  ArenaRewardType type = ArenaRewardType::kScore;
  // The score or the place that is needed.
  int goal = 0;
  // A row of "Reward"
  std::string reward;
  ArenaRewardStatus status = ArenaRewardStatus::kUnfinish;
};

/// The rules of the Arena and the Camp Arena for one player, the same on client and server: tries, score and rewards.
/// Places, rivals and times come from the server.
class Arena {
 public:
  explicit Arena(World& world, ArenaSystemType type = ArenaSystemType::kArena);

  const ArenaKind& kind() const { return _kind; }
  /// The player's data of this arena, as protocol/arena.h describes them.
  const Value& data() const;
  /// The row of the season that the player's data belong to.
  const Value& getSeasonConfig() const;

  int getChallengeTime() const { return number("times"); }
  int getMaxChallengeTime() const;
  int getBuyChallengeTimes() const { return number("bought"); }
  /// The price of one more try in diamonds, after `times` were bought today.
  int getBuyChallengeCost(int times) const;
  /// The price of `count` more tries together, after `times` were bought today.
  int getBuyChallengeCost(int times, int count) const;

  int getCurScore() const { return number("score"); }
  /// The best place after a fight of this season; 0 without one.
  int getCurHighestRank() const { return number("best"); }
  /// What a fight adds to today's score.
  int getFightScore(bool won) const;

  /// All rewards of a type, the easiest first.
  std::vector<ArenaRewardEntry> getArenaRewardList(ArenaRewardType type) const;
  /// The rewards of an entry, with what the player's effects add to them.
  Rewards getRewards(const ArenaRewardEntry& entry) const;
  /// Scores with a special item: {item, Num}, the item and the score.
  const Value& getKeyPoints() const { return constant("KeyPoint"); }
  /// The rewards for all places reached so far, claimed or not.
  Rewards getTotalIncome() const;
  bool hasRedPointByType(ArenaRewardType type) const;
  bool hasSeasonReward() const { return data()["prize"].has("rank"); }
  /// The reward for the last season, which the player has not claimed yet: a row of "Reward".
  std::string getSeasonReward() const;
  /// How many places are missing to the next reward. Empty while the player is still far from it.
  std::optional<int> getShowNextBubbleLevel(int rank) const;
  /// Diamonds that a climb to this place would bring.
  std::int64_t getCanGetDiamondRewardCounts(int rank) const;

  /// Whether one side is so much stronger that it wins without a fight.
  bool canWipe(double combat, double rival) const;

 private:
  int number(std::string_view field) const { return data()[field].asInt(); }
  const Value& constant(std::string_view name) const;
  World& _world;
  const ArenaKind& _kind;
};

}  // namespace qel
