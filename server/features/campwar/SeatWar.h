#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "qel/gameplay/campwar/model/SeatHall.h"
#include "server/core/Kept.h"
#include "server/features/campwar/SeatWeek.h"

namespace qel {

class Neighbours;

/// The Seat War: what happens in the hall as time goes by, whoever looks. Requests ask week(), which is always up to
/// now; a server that was off makes up for all that it has missed, in the order in which it was due.
class SeatWar {
 public:
  explicit SeatWar(Server& server);
  SeatWar(const SeatWar&) = delete;
  SeatWar& operator=(const SeatWar&) = delete;

  /// Opens the hall when the first person comes.
  SeatWeek& week();
  const SeatHall& hall(const SeatWeek& week);
  const Value& rules() const;  // "GB_Rules"
  CampWarTechnology techs(const SeatWeek& week, const CampWarMember& member) const;
  /// By how much the smallest camps hit harder: 1 and more.
  double banner(const SeatWeek& week, int camp) const;
  std::int64_t now() const;

  // --- armies
  /// Lets it rest until now: heroes heal at home, and a little on a seat.
  void rest(const SeatWeek& week, CampWarArmy& army) const;
  /// Off to a seat. False when there is no way.
  bool depart(SeatWeek& week, CampWarArmy& army, int to);
  /// Two neighbours come after it.
  void follow(SeatWeek& week, const CampWarArmy& army);
  void goHome(SeatWeek& week, CampWarArmy& army);
  std::vector<CampWarArmy*> sitting(SeatWeek& week, int place, int camp = 0) const;
  Kept<SeatTeam>& teams() { return _teams; }
  /// The chance of an army against whoever sits there, from 0 to 1.
  double chance(SeatWeek& week, const CampWarArmy& army, int place);
  Kept<SeatFight>& fights() { return _fights; }

  // --- who looks
  /// False when so long has passed since the last word that pushes went elsewhere: then everything is to be told anew.
  bool looks(const std::string& rid);
  /// For the next push to them.
  void changed(int place) { _cells.insert(place); }
  void changed(const CampWarArmy& army) { _marches.insert(army.key()); }
  void tell(int op, const Value& data, int camp = 0);
  Value cell(SeatWeek& week, int place);
  CampWarMarch march(const SeatWeek& week, const CampWarArmy& army);
  Value marches(const SeatWeek& week);
  Value season(const SeatWeek& week) const;
  /// {rid: honour}, the keenest first, of one camp or of all.
  std::vector<std::pair<std::string, double>> byHonour(const SeatWeek& week, int camp = 0) const;
  /// Camps, the best first.
  std::vector<int> byPoints(const SeatWeek& week) const;

 private:
  // SeatWar.cpp: time
  void begin();
  /// "10:30", in ms after the game day's beginning.
  static std::int64_t sinceMorning(const Value& clock);
  void run(SeatWeek& week, std::int64_t until, int most);
  std::int64_t next(const SeatWeek& week) const;
  std::int64_t bell(const SeatWeek& week) const;
  void happen(SeatWeek& week);
  void earn(SeatWeek& week, std::int64_t until);
  void ring(SeatWeek& week);
  void openDoors(SeatWeek& week);
  void closeDoors(SeatWeek& week);
  void reward(SeatWeek& week, bool seasonEnds);
  void turnSeason(SeatWeek& week);
  void announce();

  // SeatFights.cpp: who comes to a seat
  void arrive(SeatWeek& week, CampWarArmy& army);
  void sit(SeatWeek& week, CampWarArmy& army, int place);
  /// At its goal if there is room, else where its camp has some on the way back.
  void settle(SeatWeek& week, CampWarArmy& army);
  bool storm(SeatWeek& week, CampWarArmy& army, int place);
  bool fight(SeatWeek& week, CampWarArmy& attacker, CampWarArmy& defender, int place, CampPlayerNameType who);
  void fold(SeatWeek& week, CampWarArmy& army);
  /// Whoever keeps a seat where nobody of flesh or paper sits.
  CampWarArmy usher(const SeatWeek& week, int place) const;
  Value stand(const SeatWeek& week, const CampWarArmy& army, double confetti);
  double strength(const SeatWeek& week, const CampWarArmy& army) const;
  double teamCombat(const CampWarArmy& army);
  void report(SeatWeek& week, SeatFight fight);

  // SeatCompanies.cpp: neighbours
  void draft(SeatWeek& week);
  void marchOut(SeatWeek& week);
  void send(SeatWeek& week, int camp, int to);
  int choose(SeatWeek& week, int camp, double lots);
  void give(SeatWeek& week);

  Server& _server;
  Neighbours& _town;
  Kept<SeatWeek> _weeks;
  Kept<SeatTeam> _teams;
  Kept<SeatFight> _fights;
  std::unique_ptr<SeatHall> _hall;
  std::string _hallId;
  std::map<std::string, std::int64_t> _looking;  // server ms
  std::set<int> _cells;
  std::set<std::string> _marches;
  std::map<std::string, double> _combats;  // of neighbours' armies as they fight
};

}  // namespace qel
