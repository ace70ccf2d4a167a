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

/// Clubs to which the same Giant came on the same day race to fell him: people's clubs against each other, else against
/// the lively ones of the town, which are reckoned. server.get<ClubBossRace>() is the only one.
class ClubBossRace {
 public:
  explicit ClubBossRace(Server& server) : _server(server) {}
  ClubBossRace(const ClubBossRace&) = delete;
  ClubBossRace& operator=(const ClubBossRace&) = delete;

  /// Against whom the club's new Giant is raced for.
  void findRival(Club& club);
  /// Health left of the rival's Giant, in ten-thousandths.
  int rivalPct(const ClubBossRecord& giant) const;
  /// Who hits hardest there: people by what they have dealt, neighbours by what they would have.
  std::vector<std::pair<double, std::string>> rivalBest(const ClubBossRecord& giant) const;
  /// Others learn how far the club is. `hitters` has the hardest first.
  void tellOthers(const Club& club, const std::vector<std::pair<double, std::string>>& hitters);
  /// Nobody fights on, so the club races no more.
  void giveUp(const std::string& clubId);

  /// The club's Giant has fallen: who was faster.
  void end(Club& club);
  /// Clubs that have felled this one in this month, the first first: {server seconds, club}.
  std::vector<std::pair<std::int64_t, std::string>> whoFelled(const std::string& point) const;
  void forgetWhoFelled();

 private:
  /// What a club of the town takes for a Giant; `lot` from 0 to 1 makes the difference.
  double daysFor(double lot) const;
  /// Seconds that a rival of the town takes for the Giant they race for.
  std::int64_t townNeeds(const ClubBossRecord& giant) const;

  Server& _server;
};

}  // namespace qel
