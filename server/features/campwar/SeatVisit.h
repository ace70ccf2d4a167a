#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/campwar.h"
#include "server/core/Server.h"
#include "server/features/campwar/CampWarHost.h"

namespace qel {

struct BattleMatrixRow;

/// A player who makes a request in the Seat War, with the player's part of the season and armies. What belongs to
/// others is only read.
struct SeatVisit {
  Server& server;
  CampWarHost& war;
  PlayerData& player;

  const SeatWeek& week() const { return war.week(); }
  const SeatHall& hall() const { return war.hall(); }
  const Value& rules() const { return war.rules(); }
  const CampWarMember& member() const { return *war.members().find(player.roleId()); }
  CampWarMember& changeMember() const { return war.members().edit(player.roleId()); }
  CampWarTechnology techs() const { return war.techs(member()); }
  const SeatCamp& camp() const { return war.camp(member().camp); }
  int home() const { return hall().homeOf(member().camp); }

  std::string key(int number) const { return player.roleId() + ":" + std::to_string(number); }
  /// The army as it is now; null for one that the player doesn't have.
  CampWarArmy* army(int number) const;
  std::vector<CampWarArmy*> armies() const;
  /// The places that the player's armies have for heroes.
  const BattleMatrixRow& layout() const;

  /// Called before every request. With the first one of a season it exchanges what the last season has left, and gives
  /// a welcome gift.
  void beginSeasonIfNew();
  /// Takes all heroes out of an army at home, and notes their health. Before you fill several armies, dismiss all of
  /// them: heroes who change from one to another would lose their wounds otherwise.
  void dismiss(CampWarArmy& army) const;
  /// Puts these heroes, {position: hero}, into an army at home instead of those who are there. All keep their health.
  int fillArmy(int number, const std::map<std::string, std::string>& heroes);
  /// Fills all armies at home with the strongest free heroes, army 1 first.
  void fillArmies();
  /// Lets heroes, {position: hero}, join an army with the health that they have.
  void join(CampWarArmy& army, const std::map<std::string, std::string>& heroes);
  /// Gives each army so many more heroes, the strongest free ones, wherever it is. Armies without heroes stay empty.
  void addHeroes(int more);
  /// Stores the army's heroes as they are now, because fights read only what is stored.
  void renew(CampWarArmy& army);
  void renewAll();

  /// The player's own part, as the hall's screens know it.
  protocol::campwar::Member own() const;
  Value notice() const;
  /// All that the hall's screen begins with.
  protocol::campwar::Record record() const;
};

}  // namespace qel
