#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/RowOf.h"
#include "qel/gameplay/club/model/ClubBoss.h"

namespace qel {

class World;

/// Something that lies ready at a Giant's feet.
struct ClubBossReward {
  // Of what was taken.
  std::string key;
  // A text key
  std::string enemyName;
  // What for, and that it can be taken.
  std::string rewardDesT, rewardDesB;
  std::string rewardId, pointHead;
  // The Giant has fallen.
  bool pass = false;
  // His place in the row.
  int level = 0;
};

/// Which Giants there are, when they can be fought, and what they leave: the same for screens and server.
class ClubBossRules {
 public:
  explicit ClubBossRules(World& world) : _world(world) {}

  /// All Giants in their order.
  std::vector<std::string> getClubBossPoint() const;
  RowOf<"ClubStagePoint"> getPoint(std::string_view pointId) const;
  /// The club has to be as large as this.
  int getOpenLevel() const;
  int getDailyTimes() const;

  struct Window {
    // He comes on this weekday.
    bool day = true;
    // And is there now.
    bool open = true;
  };
  Window getWindow() const;
  /// Whoever has just changed clubs waits a day; the first club opens at once.
  bool isWaitOver(std::int64_t lastJoinTime, int joinedClubCount) const;

  /// What is left to take of one point; nothing for one that the club has not reached.
  std::optional<std::vector<ClubBossReward>> getPointReward(const ClubBoss& boss, std::string_view pointId) const;
  std::vector<ClubBossReward> getAllReward(const ClubBoss& boss) const;

 private:
  World& _world;
};

}  // namespace qel
