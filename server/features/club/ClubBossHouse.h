#pragma once

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include "common/Value.h"
#include "server/features/club/Clubs.h"

namespace qel {

class ClubBoss;

/// The bosses of all clubs. One after the other comes to a club, is fought by all members, falls, and leaves rewards
/// for everybody who is a member then. ClubBossFights has the fights, ClubBossRace the races against other clubs.
/// server.get<ClubBossHouse>() is the only one.
class ClubBossHouse {
 public:
  explicit ClubBossHouse(Server& server);
  ClubBossHouse(const ClubBossHouse&) = delete;
  ClubBossHouse& operator=(const ClubBossHouse&) = delete;

  /// Subtracts what neighbours have dealt since the last call. If the club has no boss, the next one comes, provided
  /// that the club's level is high enough and real players are active. Call it before you use club.giant.
  void bringUpToDate(Club& club);
  /// Takes damage off the boss. `rid` is who has dealt it; "" for the neighbours together.
  void hit(Club& club, const std::string& rid, double damage);
  /// Lets the boss of this row of "ClubStagePoint" come now.
  void bringBoss(Club& club, const std::string& point);
  /// Mails the rewards that members haven't taken, and begins a new round with no boss fallen.
  void endRound(Club& club);

  /// Damage and role id of everybody who has fought this boss in the present round, the most damage first. Neighbours
  /// share what they have dealt together. Some may have dealt 0.
  std::vector<std::pair<double, std::string>> hitters(const Club& club, const std::string& point) const;

  /// Members who have fought the boss today, with the number of their fights. Neighbours come in the course of the day.
  std::map<std::string, int> cameToday(const Club& club) const;

  // --- a player's rewards
  /// The boss as the player sees it. The rewards that the player can take follow from it.
  ClubBoss bossOf(const PlayerData& player, const Club& club) const;
  /// Gives those rewards whose keys are `wanted`. Returns what was in them; empty for nothing.
  Value takeRewards(PlayerData& player, const Club& club, const std::function<bool(const std::string& key)>& wanted);

  /// Path of the player's own data about the boss.
  static inline const std::string kInfo = "player.playerClub.clubBossInfo";

 private:
  /// Combat of all active players in the club together.
  double combatOfPeople(const Club& club) const;
  /// True for a neighbour who fights the boss at some hour of today.
  bool comesToday(const Club& club, const std::string& rid) const;
  void defeat(Club& club, const std::string& last);
  void announceDefeat(Club& club, const std::string& hero);
  void mailRewardsLeft(PlayerData& player, const Club& club);
  /// Marks all rewards that wait now as taken, because a new member has no part in them. Otherwise players could go
  /// from club to club to collect.
  void markRewardsTaken(PlayerData& player, const Club& club);

  Server& _server;
};

}  // namespace qel
