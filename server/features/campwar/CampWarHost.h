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
#include "server/core/StoredRecords.h"
#include "server/features/campwar/SeatAudience.h"
#include "server/features/campwar/SeatLetters.h"
#include "server/features/campwar/SeatNeighbours.h"
#include "server/features/campwar/SeatWeek.h"

namespace qel {

class Neighbours;

/// The Seat War: runs all that happens in the hall, the map of its seats, as time goes by, with or without players. A
/// server that was off makes up for all that it has missed, in the order in which it was due.
///
/// What seats earn and armies heal by the hour is worked out when somebody asks for it, or just before the rate
/// changes. So a player's record isn't changed for another player's sake.
///
/// A `place` is the number of a seat in SeatHall, and a `camp` a number from 1 to 4.
class CampWarHost {
 public:
  explicit CampWarHost(Server& server);
  CampWarHost(const CampWarHost&) = delete;
  CampWarHost& operator=(const CampWarHost&) = delete;

  /// Runs all that is due, and begins the first week if there is none. Every request calls it first.
  void catchUp();
  /// Pushes what has changed since the last call to all players who have the hall open. Every request ends with it.
  void announce();
  SeatAudience& audience() { return _audience; }
  SeatLetters& letters() { return _letters; }
  SeatNeighbours& neighbours() { return _neighbours; }
  /// Server milliseconds: when the event that runs was due, else the present.
  std::int64_t time() const { return _time; }

  // --- stored records
  const SeatWeek& week() const { return *_weeks.find(kHall); }
  SeatWeek& changeWeek() { return _weeks.edit(kHall); }
  const SeatCamp& camp(int number) const { return *_camps.find(std::to_string(number)); }
  SeatCamp& changeCamp(int number) { return _camps.edit(std::to_string(number)); }
  StoredRecords<CampWarMember>& members() { return _members; }
  StoredRecords<CampWarArmy>& armies() { return _armies; }
  StoredRecords<SeatTeam>& teams() { return _teams; }
  StoredRecords<SeatFight>& fights() { return _fights; }

  // --- rules
  const SeatHall& hall() const;
  // The constant "GB_Rules".
  const Value& rules() const;
  CampWarTechnology techs(const CampWarMember& member) const;
  /// The factor on the attributes of a camp's heroes: 1, or more for a camp with few seats.
  double attributeFactor(int camp) const;
  /// The camp's points in this week.
  double points(int camp) const;
  /// The row of "Reward" for the first camp that takes the seat; "" for none.
  std::string rewardUnder(int place) const;
  /// Rows of "Reward" that the camp has found and the member can take; this week's only after marching.
  std::vector<std::string> untakenFinds(const CampWarMember& member) const;

  // --- armies
  /// Brings the army's health up to date. A beaten army is at home again when its recovery is over.
  void heal(CampWarArmy& army) const;
  /// Brings the army's health up to date, and stores what its seat has earned until now.
  void healAndPay(CampWarArmy& army);
  /// The present health, from 0 to 1, of a hero who is in no army.
  double healed(const CampWarMember::Rest& hero) const;
  /// Stores what the member's base, a row of "GBCTechBase", has earned until now.
  void payBase(CampWarMember& member) const;
  /// Gives `amount` to a tech of the camp, at most what the next level still needs. Returns the tech's new state.
  protocol::campwar::SharedTech giveToTech(int camp, const std::string& tech, std::int64_t amount);
  /// Sends the army to a seat. False when there is no way.
  bool depart(CampWarArmy& army, int to);
  /// Makes the army walk back to where it came from, which takes as long as it has walked.
  void turnBack(CampWarArmy& army);
  /// Puts the army into its camp's home at once.
  void goHome(CampWarArmy& army);
  /// The keys of the armies on a seat.
  std::vector<std::string> armiesAt(int place) const;
  /// The army's team as fights read it, with full health.
  Value teamOf(const CampWarArmy& army);
  /// How strong the army is in fights that are only calculated.
  double strength(const CampWarArmy& army) const;
  /// The chance of an army to beat all who defend a seat, from 0 to 1.
  double chance(const CampWarArmy& army, int place);

  /// "Usher 12": the name of the guard who defends a seat without armies.
  std::string guardName(CampPlayerNameType who, int place) const;

  // --- bells, which reward those who hold certain seats at certain times
  /// When the next bell rings, in server milliseconds; far away after the last one of the week.
  std::int64_t nextBell() const;
  /// The seats that the next bell rewards.
  std::vector<int> nextBellPlaces() const;
  /// Milliseconds from the beginning of the game day until a time such as "10:30".
  static std::int64_t sinceMorning(const Value& clock);

  // --- what clients are told
  /// Updates what the player's home screen shows of the Seat War.
  void updateHomeScreen(PlayerData& player) const;
  /// Makes the next announce() tell of a seat that has changed.
  void noteChange(int place) { _cells.insert(place); }
  /// Makes the next announce() tell of an army that has changed, and of the seat that it is in.
  void noteChange(const CampWarArmy& army) {
    _marches.insert(army.key());
    if (army.state == CampWarTeamState::kSeated) noteChange(army.at);
  }
  /// A seat with its armies: the fields of a CampWarMapGrid.
  Value cell(int place) const;
  CampWarMarch march(const CampWarArmy& army) const;
  /// {army key: CampWarMarch} of all armies on their way.
  Value marches() const;
  /// The fields of a CampWarSeason.
  Value season() const;
  /// {camp id: the fields of a CampWarCamp}
  Value camps() const;
  /// Role ids with their honour of this week, the highest first. Of one camp, or with 0 of all.
  std::vector<std::pair<std::string, double>> byHonour(int camp = 0) const;
  /// The numbers of the camps, the one with the most points first.
  std::vector<int> byPoints() const;

  // --- debug operations
  /// Ends the season now, as if its weeks were over.
  void endSeason();

 private:
  // The id of the only record in _weeks.
  static constexpr const char* kHall = "hall";
  /// The record of a real player; null for neighbours, and for players who have never opened the hall.
  const CampWarMember* person(std::string_view rid) const { return _members.find(rid); }
  // The share of full health that armies at home regain in an hour.
  double homeRecover() const;
  void addHonour(CampWarArmy& army, double amount);
  double storedHours(CampWarMember& member, std::int64_t since) const;

  // CampWarHost.cpp: what happens as time goes by
  void beginFirstSeason();
  void removeLostArmies();
  /// Runs the events that are due by now, at most so many.
  void runEvents(int most);
  void moveTimesBack(std::int64_t now);
  /// When the next event is due, in server milliseconds.
  std::int64_t nextEvent() const;
  std::string bellId() const;
  void runNextEvent();
  void ringBell();
  /// Begins the marches of the week on Tuesday morning.
  void endRestDay();
  std::int64_t nextWeek() const;
  void endWeek(std::int64_t nextMonday);
  void resetHall();
  void payWeek();
  /// Mails a player the week's prizes for the camp's rank and for the own rank. `people` is the result of byHonour().
  void payRanks(const std::string& rid, int campRank, const std::vector<std::pair<std::string, double>>& people);
  /// Writes the letter with which the season ends for a player. SeatLetters delivers it.
  void writeSeasonLetter(const std::string& rid, int campRank);
  void giveTitles();
  void enterWeek(std::int64_t monday);
  void enterSeason(int season);
  void tellStored();

  // SeatFights.cpp: who comes to a seat
  void countMarch(const CampWarArmy& army);
  bool bringOilHome(const CampWarArmy& army);
  void arrive(CampWarArmy& army);
  /// Puts the army onto a seat of its camp.
  void sit(CampWarArmy& army, int place);
  /// Takes the army off its seat or its way.
  void leave(CampWarArmy& army);
  /// Finds a seat for an army that has reached a seat of its own camp: this one, or if it is full, another one on the
  /// way back. Without a free seat the army goes home.
  void findSeat(CampWarArmy& army);
  /// Gives the army's camp a seat that the army has won.
  void conquer(const CampWarArmy& army, int place);
  /// Lets the town's chat talk of what has just happened to a neighbour. `occasion` is a row of "ChatOccasion".
  void talk(const char* occasion, const std::string& rid, int camp, Value facts);
  void talkOfSeat(const char* occasion, const std::string& rid, int camp, const SeatHall::Seat& seat);
  /// Notes that a neighbour follows the army of a real player: the chat tells of it, and the two have met.
  void noteFollower(const SeatWeek::Follow& follow, const std::string& follower);
  /// Works out which seats are connected with their camp's home, after a seat has gone to another camp. Armies on seats
  /// for which that changes get their earnings until now by the old state.
  void relink();
  void countPoints();
  /// Fights all armies on the seat, or its guard. True when the attacker has beaten them.
  bool attackSeat(CampWarArmy& army, int place);
  void tellBeaten(const std::string& rid, int place, bool held);
  bool fight(CampWarArmy& attacker, CampWarArmy& defender, int place, CampPlayerNameType who);
  void sendBeatenHome(CampWarArmy& army);
  /// The guard who defends a seat without armies.
  CampWarArmy guardOf(int place) const;
  Value battleTeamOf(const CampWarArmy& army, double healthTaken);
  double teamCombat(const CampWarArmy& army);
  /// Adds a fight to the reports of both players and of these camps.
  void report(SeatFight fight, const std::set<int>& camps);

  Server& _server;
  Neighbours& _town;
  StoredRecords<SeatWeek> _weeks;
  StoredRecords<SeatCamp> _camps;
  StoredRecords<CampWarMember> _members;
  StoredRecords<CampWarArmy> _armies;
  StoredRecords<SeatTeam> _teams;
  StoredRecords<SeatFight> _fights;
  SeatLetters _letters;
  SeatNeighbours _neighbours;
  SeatAudience _audience;
  std::int64_t _time = 0;
  // The hall of the map `_hallId`, made when it is first needed.
  mutable std::unique_ptr<SeatHall> _hall;
  mutable std::string _hallId;
  // What the next announce() tells of: the places of seats, and the keys of armies.
  std::set<int> _cells;
  std::set<std::string> _marches;
  // Combat of neighbours' armies by role id, on the day `_combatsDay`.
  std::map<std::string, double> _combats;
  // In days since the town began. Neighbours grow from day to day.
  double _combatsDay = -1;
};

}  // namespace qel
