#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "common/Value.h"
#include "server/core/Server.h"
#include "server/features/club/Clubs.h"

namespace qel {

class BattleSimulator;
class ClubBoss;

/// The Giants at the clubs' windows. Each member fights alone, and all share what is left of him. A fight that nobody
/// ends goes on by itself after half an hour.
class Giants {
 public:
  explicit Giants(Server& server);
  Giants(const Giants&) = delete;
  Giants& operator=(const Giants&) = delete;

 private:
  /// The club's Giant as he stands now: neighbours have taken their part meanwhile, and the first one has come.
  void settle(Club& club);
  void settlePaper(Club& club);
  void come(Club& club, const std::string& point);
  void hit(Club& club, const std::string& rid, double damage);
  void fall(Club& club, const std::string& last);
  void endRound(Club& club);
  /// Who was faster than the other club, when ours has fallen.
  void tellRace(Club& club);
  /// What clubs know of each other's Giants: where one stands, and who hits hardest.
  void tellOthers(const Club& club);
  void findRival(Club& club);
  int rivalPct(const ClubGiant& giant) const;
  std::vector<std::pair<std::int64_t, std::string>> whoPassed(const std::string& point) const;

  Answer begin(PlayerData& player, Club& club, const Value& params);
  Answer end(Request request);
  Answer quick(PlayerData& player, Club& club, const Value& params);
  /// What a battle took off, told and rewarded.
  Answer count(PlayerData& player, Club& club, BattleSimulator& battle, const Value& fight);
  bool stands(const PlayerData& player, const Club& club) const;
  /// Fights that nobody has ended.
  void expire();
  bool fightOn(PlayerData& player);
  bool hasFallenMeanwhile(PlayerData& player, const Club& club, const Value& fight) const;
  Value battleOf(PlayerData& player, const Club& club) const;

  int whyNot(PlayerData& player, const Club& club) const;
  int timesLeft(const PlayerData& player) const;
  ClubBoss bossOf(PlayerData& player, const Club& club) const;
  Value state(PlayerData& player, const Club& club) const;
  /// Everybody who has hit a Giant of this round, the hardest first; neighbours share what they took.
  std::vector<std::pair<double, std::string>> hitters(const Club& club, const std::string& point) const;
  Value topPlayer(std::size_t place, const std::string& rid, double damage) const;
  Value side(const Club& club) const;
  Value rivalSide(const Club& club) const;
  Value take(PlayerData& player, const Club& club, const std::function<bool(const std::string& key)>& wanted);
  void sendLeft(PlayerData& player, const Club& club);
  Answer damageRank(PlayerData& player, const Club& club, const Value& params) const;
  Answer passRank(PlayerData& player, const Club& club, const Value& params);
  void addDebugOperations();
  Answer like(PlayerData& player, const Club& club, const Value& params);

  Server& _server;
};

}  // namespace qel
