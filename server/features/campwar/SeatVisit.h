#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/campwar.h"
#include "server/core/Server.h"
#include "server/features/campwar/CampWarHouse.h"

namespace qel {

struct BattleMatrixRow;

/// Somebody who asks for something in the hall: their part of the season and their armies. What belongs to others is
/// only looked at.
struct SeatVisit {
  Server& server;
  CampWarHouse& war;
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
  /// As it is now; null for one that the player doesn't have.
  CampWarArmy* army(int number) const;
  std::vector<CampWarArmy*> armies() const;
  /// Of what armies are made of, as long as there are heroes.
  const BattleMatrixRow& layout() const;

  /// Before anything else, though it matters once a season. A new one exchanges what the last one has left, and gives a
  /// welcome gift.
  void arrive();
  /// Everybody steps out of an army at home, as hurt as they are. Whoever lines up several armies begins with this, or
  /// heroes who change places would leave their wounds behind.
  void dismiss(CampWarArmy& army) const;
  /// Puts these heroes into an army at home. Their health comes along, and that of the others stays with them.
  int line(int number, const std::map<std::string, std::string>& heroes);
  /// Fills all armies at home with the strongest who are free, army 1 first.
  void lineUp();
  /// As its heroes are today: fights ask nobody else.
  void renew(CampWarArmy& army);
  void renewAll();

  /// The player's own part, as the hall's screens know it.
  protocol::campwar::Member own() const;
  Value notice() const;
  /// All that the hall's screen begins with.
  protocol::campwar::Record record() const;
};

}  // namespace qel
