#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/RowOf.h"
#include "qel/gameplay/club/model/ClubBoss.h"

namespace qel {

class World;

/// A reward of a club boss that the player can take.
struct ClubBossReward {
  // The reward's entry in ClubBoss::rewardTaken, once it is taken.
  std::string key;
  // A text key
  std::string enemyName;
  // Two lines of text for the player: what the reward is for, and that he can take it.
  std::string rewardDesT, rewardDesB;
  std::string rewardId, pointHead;
  // The boss is defeated.
  bool pass = false;
  // The boss's place in the order of all bosses, from 1.
  int level = 0;
};

/// Which club bosses there are, when they can be fought, and their rewards. Client and server share these rules. An id
/// of a boss is a row of "ClubStagePoint".
class ClubBossRules {
 public:
  explicit ClubBossRules(World& world) : _world(world) {}

  /// The ids of all bosses, in the order in which a club meets them.
  std::vector<std::string> getClubBossPoint() const;
  RowOf<"ClubStagePoint"> getPoint(std::string_view pointId) const;
  /// The club level from which a club has bosses.
  int getOpenLevel() const;
  /// How often a player can fight the boss each day.
  int getDailyTimes() const;

  /// Whether the boss can be fought today at all, and now.
  struct Window {
    // False on weekdays on which nobody can fight the boss.
    bool day = true;
    // False also at hours at which nobody can fight the boss.
    bool open = true;
  };
  Window getWindow() const;
  /// False for a day after the player has changed clubs. In his first club he needn't wait.
  bool isWaitOver(std::int64_t lastJoinTime, int joinedClubCount) const;

  /// The rewards of one boss that the player can take now; nullopt for a boss that the club has not reached.
  std::optional<std::vector<ClubBossReward>> getPointReward(const ClubBoss& boss, std::string_view pointId) const;
  /// The rewards of all bosses that the player can take now.
  std::vector<ClubBossReward> getAllReward(const ClubBoss& boss) const;

 private:
  World& _world;
};

}  // namespace qel
