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

/// The bosses of all clubs. A club has one boss after the other. All members fight the same one, and once he is
/// defeated, everybody who is a member then can take rewards. ClubBossFights has the fights, ClubBossRace the races
/// against other clubs. server.get<ClubBossHost>() is the only one.
class ClubBossHost {
 public:
  explicit ClubBossHost(Server& server);
  ClubBossHost(const ClubBossHost&) = delete;
  ClubBossHost& operator=(const ClubBossHost&) = delete;

  /// Takes the damage that neighbours have dealt since the last call off the boss's health. If the club has no boss,
  /// the next one comes, provided that the club's level is high enough and real players are active. To be called before
  /// club.boss is used.
  void bringUpToDate(Club& club);
  /// Takes damage off the boss's health. `rid` is the role id of the player who has dealt it; "" for the neighbours
  /// together.
  void hit(Club& club, const std::string& rid, double damage);
  /// Makes this boss, a row of "ClubStagePoint", the club's present one.
  void bringBoss(Club& club, const std::string& point);
  /// Mails the rewards that members haven't taken, and begins a new round, in which no boss is defeated yet.
  void endRound(Club& club);

  /// Damage and role id of everybody who has fought this boss in the present round, the most damage first. The damage
  /// of all neighbours together is divided among them, so that some may have 0.
  std::vector<std::pair<double, std::string>> hitters(const Club& club, const std::string& point) const;

  /// How often members have fought the boss today, by role id. Neighbours appear in the course of the day.
  std::map<std::string, int> cameToday(const Club& club) const;

  // --- a player's rewards
  /// The boss as the player sees it. The rewards that the player can take follow from it.
  ClubBoss bossOf(const PlayerData& player, const Club& club) const;
  /// Gives the player those rewards that he can take and whose keys are `wanted`. Returns them; empty for none.
  Value takeRewards(PlayerData& player, const Club& club, const std::function<bool(const std::string& key)>& wanted);

  /// Path of the player's own data about the boss.
  static inline const std::string kInfo = "player.playerClub.clubBossInfo";

 private:
  /// Combat of all active players in the club together.
  double combatOfPeople(const Club& club) const;
  /// Whether `rid` is a neighbour who fights the boss at some hour of today.
  bool comesToday(const Club& club, const std::string& rid) const;
  /// Ends a boss whose health is gone: notes the defeat, and lets the next boss come. `last` is the role id of the
  /// player who has dealt the last damage; "" for the neighbours.
  void defeat(Club& club, const std::string& last);
  void announceDefeat(Club& club, const std::string& hero);
  /// Mails the player the boss rewards that he could have taken, but has not.
  void mailRewardsLeft(PlayerData& player, const Club& club);
  /// Marks all boss rewards that the club has earned so far as taken, because the player is a new member. Otherwise
  /// players could go from club to club and collect them.
  void markRewardsTaken(PlayerData& player, const Club& club);

  Server& _server;
};

}  // namespace qel
