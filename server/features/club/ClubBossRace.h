#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "common/Value.h"

namespace qel {

struct Club;
struct ClubBossRecord;
class Server;

/// Two clubs to which the same boss came on the same day race to fell it. A club's rival is one with real players if
/// there is any, else an active club of the town, whose progress is only calculated. server.get<ClubBossRace>() is the
/// only one.
class ClubBossRace {
 public:
  explicit ClubBossRace(Server& server) : _server(server) {}
  ClubBossRace(const ClubBossRace&) = delete;
  ClubBossRace& operator=(const ClubBossRace&) = delete;

  /// Chooses a rival for the club, whose new boss has just come.
  void findRival(Club& club);
  /// Health left of the rival's boss, in parts of kFullBossHealth.
  int rivalHpPct(const ClubBossRecord& boss) const;
  /// Damage and role ids of those who hit hardest for the rival. For neighbours the damage is an estimate.
  std::vector<std::pair<double, std::string>> rivalHitters(const ClubBossRecord& boss) const;
  /// Stores how far the club is, so that its rivals see it. `hitters` has the most damage first.
  void storeProgress(const Club& club, const std::vector<std::pair<double, std::string>>& hitters);
  /// Takes a club out of the race when no real player is left in it.
  void leaveRace(const std::string& clubId);

  /// Call it when the club's boss has fallen. Tells the club whether it has won, and notes the date for whoFelled.
  void endRace(Club& club);
  /// Clubs that have felled this boss in this month, the first one first: {server seconds, club}.
  std::vector<std::pair<std::int64_t, std::string>> whoDefeated(const std::string& point) const;
  void forgetDefeats();

 private:
  /// Days that a club of the town takes for a boss. `lot`, from 0 to 1, chooses between the fewest and the most.
  double daysFor(double lot) const;
  /// Seconds that a rival of the town takes for the boss that both race for.
  std::int64_t townClubNeeds(const ClubBossRecord& boss) const;

  Server& _server;
};

}  // namespace qel
