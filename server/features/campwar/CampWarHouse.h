#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "protocol/campwar.h"
#include "qel/gameplay/campwar/model/CampWarMarch.h"
#include "qel/gameplay/campwar/model/SeatHall.h"
#include "server/core/Kept.h"
#include "server/features/campwar/SeatAudience.h"
#include "server/features/campwar/SeatCompanies.h"
#include "server/features/campwar/SeatPosts.h"
#include "server/features/campwar/SeatWeek.h"

namespace qel {

class Neighbours;

/// The Seat War: what happens in the hall as time goes by, whoever looks. A server that was off makes up for all that
/// it has missed, in the order in which it was due.
///
/// What earns or heals by the hour is worked out when somebody asks, or just before the rate changes. So nobody's
/// record is touched for another one's sake.
class CampWarHouse {
 public:
  explicit CampWarHouse(Server& server);
  CampWarHouse(const CampWarHouse&) = delete;
  CampWarHouse& operator=(const CampWarHouse&) = delete;

  /// Plays all that is due. Every request begins with it; the first person opens the hall.
  void catchUp();
  /// Tells whoever looks what has changed since the last time. Every request ends with it.
  void announce();
  SeatAudience& audience() { return _audience; }
  SeatPosts& posts() { return _posts; }
  SeatCompanies& companies() { return _companies; }
  /// When what is happening happens: now, or when it was due. Server milliseconds.
  std::int64_t time() const { return _time; }

  // --- what is kept
  const SeatWeek& week() const { return *_weeks.find(kHall); }
  SeatWeek& changeWeek() { return _weeks.edit(kHall); }
  const SeatCamp& camp(int number) const { return *_camps.find(std::to_string(number)); }
  SeatCamp& changeCamp(int number) { return _camps.edit(std::to_string(number)); }
  Kept<CampWarMember>& members() { return _members; }
  Kept<CampWarArmy>& armies() { return _armies; }
  Kept<SeatTeam>& teams() { return _teams; }
  Kept<SeatFight>& fights() { return _fights; }

  // --- rules
  const SeatHall& hall() const;
  // "GB_Rules"
  const Value& rules() const;
  CampWarTechnology techs(const CampWarMember& member) const;
  /// By how much the smallest camps hit harder: 1 and more.
  double banner(int camp) const;
  double points(int camp) const;
  /// The row of "Reward" that lies under a seat; "" for none.
  std::string rewardUnder(int place) const;
  /// Rows of "Reward" for what the camp has found and the member has yet to take: this week's are for who marched.
  std::vector<std::string> finds(const CampWarMember& member) const;

  // --- armies
  /// Heals until now, and is home when its ironing is over.
  void heal(CampWarArmy& army) const;
  /// The same, and takes what its seat has earned into the can.
  void rest(CampWarArmy& army);
  /// The health of a hero who is in no army.
  double healed(const CampWarMember::Rest& hero) const;
  /// What the own box has earned.
  void payBox(CampWarMember& member) const;
  /// Something for one of a camp's inventions, no more than its level needs; as it stands then.
  protocol::campwar::SharedTech help(int camp, const std::string& tech, std::int64_t amount);
  /// Off to a seat. False when there is no way.
  bool depart(CampWarArmy& army, int to);
  /// Back to where it came from, as long as it has been on its way.
  void turnBack(CampWarArmy& army);
  void goHome(CampWarArmy& army);
  /// Keys of armies.
  std::vector<std::string> sitting(int place) const;
  /// As reckoning takes it.
  double strength(const CampWarArmy& army) const;
  /// The chance of an army against whoever sits there, from 0 to 1.
  double chance(const CampWarArmy& army, int place);

  /// "Usher 12": what a defender is called who is nobody in person.
  std::string keeperName(CampPlayerNameType who, int place) const;

  // --- bells
  /// When the next one rings; far away after the last one of the week.
  std::int64_t bell() const;
  /// The seats that it marks.
  std::vector<int> bellPlaces() const;
  /// "10:30", in ms after the game day's beginning.
  static std::int64_t sinceMorning(const Value& clock);

  // --- what others learn
  /// What home shows of the hall.
  void tellHome(PlayerData& player) const;
  /// For the next push to them.
  void changed(int place) { _cells.insert(place); }
  Value cell(int place) const;
  CampWarMarch march(const CampWarArmy& army) const;
  Value marches() const;
  Value season() const;
  Value camps() const;
  /// {rid: honour}, the keenest first, of one camp or of all.
  std::vector<std::pair<std::string, double>> byHonour(int camp = 0) const;
  /// Camps, the best first.
  std::vector<int> byPoints() const;

  // --- short ways for makers
  /// To the beginning of the next season, as if its weeks were over.
  void endSeason();

 private:
  static constexpr const char* kHall = "hall";
  const CampWarMember* person(std::string_view rid) const { return _members.find(rid); }
  void changed(const CampWarArmy& army) { _marches.insert(army.key()); }
  // A share of all health, by the hour.
  double homeRecover() const;
  void addHonour(CampWarArmy& army, double amount);
  double storedHours(CampWarMember& member, std::int64_t since) const;

  // CampWarHouse.cpp: time
  void begin();
  void dismissLost();
  void run(int most);
  void goBack(std::int64_t now);
  std::int64_t next() const;
  std::string bellId() const;
  void happen();
  void ring();
  void openDoors();
  std::int64_t nextWeek() const;
  void closeDoors(std::int64_t nextMonday);
  void emptyHall();
  void payWeek();
  void payPlaces(const std::string& rid, int campPlace, int place);
  /// What is left of the season's goods becomes something that lasts.
  void sayFarewell(const std::string& rid, int campPlace);
  void giveTitles();
  void enterWeek(std::int64_t monday);
  void turnSeason(int season);
  void tellStored();

  // SeatFights.cpp: who comes to a seat
  void countMarch(const CampWarArmy& army);
  bool bringOilHome(const CampWarArmy& army);
  void arrive(CampWarArmy& army);
  void sit(CampWarArmy& army, int place);
  /// Off its seat or its way.
  void leave(CampWarArmy& army);
  /// At its goal if there is room, else where its camp has some on the way back.
  void seatArmy(CampWarArmy& army);
  void conquer(const CampWarArmy& army, int place);
  /// The town hears of what has just happened to a neighbour: a row of "ChatOccasion".
  void talk(const char* occasion, const std::string& rid, int camp, Value facts);
  void talkOfSeat(const char* occasion, const std::string& rid, int camp, const SeatHall::Seat& seat);
  void thank(const SeatWeek::Follow& follow, const std::string& follower);
  /// Seats that can walk home, after one has changed hands. Whatever they earned until then counts by the old ways.
  void relink();
  void countPoints();
  bool storm(CampWarArmy& army, int place);
  void tellFolded(const std::string& rid, int place, bool held);
  bool fight(CampWarArmy& attacker, CampWarArmy& defender, int place, CampPlayerNameType who);
  void fold(CampWarArmy& army);
  /// Whoever keeps a seat where nobody of flesh or paper sits.
  CampWarArmy usher(int place) const;
  Value stand(const CampWarArmy& army, double confetti);
  double teamCombat(const CampWarArmy& army);
  void report(SeatFight fight, const std::set<int>& camps);

  Server& _server;
  Neighbours& _town;
  Kept<SeatWeek> _weeks;
  Kept<SeatCamp> _camps;
  Kept<CampWarMember> _members;
  Kept<CampWarArmy> _armies;
  Kept<SeatTeam> _teams;
  Kept<SeatFight> _fights;
  SeatPosts _posts;
  SeatCompanies _companies;
  SeatAudience _audience;
  std::int64_t _time = 0;
  mutable std::unique_ptr<SeatHall> _hall;
  mutable std::string _hallId;
  std::set<int> _cells;
  std::set<std::string> _marches;
  // Of neighbours' armies as they fight.
  std::map<std::string, double> _combats;
  // Of the town: neighbours grow from day to day.
  double _combatsDay = -1;
};

}  // namespace qel
