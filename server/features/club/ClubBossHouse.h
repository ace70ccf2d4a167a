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

/// The Giants at the clubs' windows: one after the other comes, is hit by everybody, falls, and leaves parcels for all
/// who were members then. server.get<ClubBossHouse>() is the only one. ClubBossFights has the fights, ClubBossRace what
/// other clubs do.
class ClubBossHouse {
 public:
  explicit ClubBossHouse(Server& server);
  ClubBossHouse(const ClubBossHouse&) = delete;
  ClubBossHouse& operator=(const ClubBossHouse&) = delete;

  /// Neighbours have taken their part meanwhile, and the first one has come if the club's level is high enough and
  /// people look in. Whoever looks at a club's Giant begins with it.
  void bringUpToDate(Club& club);
  /// Somebody's blow; "" for the neighbours together.
  void hit(Club& club, const std::string& rid, double damage);
  /// This one stands at the window now.
  void come(Club& club, const std::string& point);
  /// What nobody has taken comes by letter, and all begins anew.
  void endRound(Club& club);

  /// Everybody who has hit a Giant of this round, the hardest first; neighbours share what they took. Those who
  /// have only begun come last, with 0.
  std::vector<std::pair<double, std::string>> hitters(const Club& club, const std::string& point) const;

  /// Who has come to him today, and how often; neighbours in the course of the day.
  std::map<std::string, int> cameToday(const Club& club) const;

  // --- the player's part
  /// His parcels hang on it.
  ClubBoss bossOf(const PlayerData& player, const Club& club) const;
  /// Takes those parcels that are wanted, by their key: what was in them, or nothing.
  Value take(PlayerData& player, const Club& club, const std::function<bool(const std::string& key)>& wanted);

  /// Where the player's own part stands.
  static inline const std::string kInfo = "player.playerClub.clubBossInfo";

 private:
  /// Of the people who come, together.
  double combatOfPeople(const Club& club) const;
  /// Of a neighbour, at some hour.
  bool comesToday(const Club& club, const std::string& rid) const;
  void fall(Club& club, const std::string& last);
  void tellTown(Club& club, const std::string& hero);
  void sendLeft(PlayerData& player, const Club& club);
  /// What the others had done before somebody came is not his: nobody goes from club to club to collect.
  void leaveToOthers(PlayerData& player, const Club& club);

  Server& _server;
};

}  // namespace qel
