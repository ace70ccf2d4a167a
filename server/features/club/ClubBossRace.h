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

/// Two clubs to which the same boss came on the same day race to defeat him first. A club's rival is one with real
/// players if there is any, else an active club of the town, whose progress is only calculated.
/// server.get<ClubBossRace>() is the only one.
class ClubBossRace {
 public:
  explicit ClubBossRace(Server& server) : _server(server) {}
  ClubBossRace(const ClubBossRace&) = delete;
  ClubBossRace& operator=(const ClubBossRace&) = delete;

  /// Chooses a rival for the club, whose new boss has just come.
  void findRival(Club& club);
  /// The health that the rival's boss has left, of kFullBossHealth.
  int rivalHpPct(const ClubBossRecord& boss) const;
  /// Damage and role ids of the rival's members who have dealt most. For neighbours the damage is an estimate.
  std::vector<std::pair<double, std::string>> rivalHitters(const ClubBossRecord& boss) const;
  /// Stores how much health the club's boss has left, for the clubs that race against this one. `hitters` are damage
  /// and role ids, the most damage first.
  void storeProgress(const Club& club, const std::vector<std::pair<double, std::string>>& hitters);
  /// Takes a club out of the race when no real player is left in it.
  void leaveRace(const std::string& clubId);

  /// To be called when the club has defeated its boss. Tells the club whether it has won the race, and stores the time
  /// for whoDefeated.
  void endRace(Club& club);
  /// Clubs that have defeated this boss in this month, the first one first: {server seconds, club}. `own` is the
  /// record of the club that asks.
  std::vector<std::pair<std::int64_t, std::string>> whoDefeated(const std::string& point,
                                                                const ClubBossRecord& own) const;
  void forgetDefeats();

 private:
  /// How many days a club of the town needs to defeat a boss. `lot`, a random number from 0 to 1, chooses between the
  /// fewest and the most days.
  double daysFor(double lot) const;
  /// How many seconds a rival of the town needs to defeat the boss of this race.
  std::int64_t townClubNeeds(const ClubBossRecord& boss) const;

  Server& _server;
};

}  // namespace qel
