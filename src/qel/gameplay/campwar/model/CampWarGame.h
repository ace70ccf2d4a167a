#pragma once

#include <algorithm>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "legs/World.h"
#include "protocol/campwar.h"
#include "qel/gameplay/campwar/model/CampTitle.h"
#include "qel/gameplay/campwar/model/CampWarArmy.h"
#include "qel/gameplay/campwar/model/CampWarConfig.h"
#include "qel/gameplay/campwar/model/CampWarMap.h"
#include "qel/gameplay/campwar/model/CampWarMarch.h"
#include "qel/gameplay/campwar/model/CampWarMember.h"
#include "qel/gameplay/campwar/model/CampWarTechnology.h"

namespace qel {

struct CampWarSeason {
  std::string id, phaseId;
  // `number` is 0 until the server has told of a season.
  int number = 0, week = 1;
  // Monday, when no army can march.
  bool isRestDay = false;
  // Server ms: the end of this Monday or of this week, and when the next bell rings, which rewards camps for marked
  // seats; 0 when there is none.
  std::int64_t endMillis = 0, bellMillis = 0;
  template <class F>
  void fields(F& f) {
    f("id", id), f("phaseId", phaseId), f("number", number), f("week", week), f("dark", isRestDay);
    f("endMillis", endMillis), f("bellMillis", bellMillis);
  }
};

/// The Seat War as the server last told it. All answers and pushes of the mode go through the sync functions.
class CampWarGame {
 public:
  /// The hall is empty until the server's first answer.
  explicit CampWarGame(World& world);

  /// Takes whatever a record has, and leaves the rest as it was. `entering` lays out the hall anew.
  void sync(const Value& data, bool entering = false);
  /// {cells, marches, gone}
  void syncChanges(const Value& data);
  /// Takes the new level and exp of one of the camp's techs.
  void syncTech(const protocol::campwar::SharedTech& tech);
  /// Notes the time of a fight for a seat, so that the map can show it.
  void noteBattle(int place);
  /// Notes that what lay under a seat, given by its key, has been found.
  void noteFound(int xy) { _foundSeats.insert(xy); }

  bool isOpen() const { return _season.number > 0; }
  CampWarGameModeType getCampWarGameModeType() const;
  const CampWarMap& getMapData() const { return _map; }
  const CampTitle& getCampTitle() const { return _titles; }
  const SeatHall& getHall() const { return _map.getHall(); }
  const CampWarMapGrid& getMapGrid(int place) const { return _map.getMapGrid(place); }
  SeatHall::Owners getOwners() const { return _map.getOwners(); }
  const std::map<std::string, CampWarMarch>& getMarches() const { return _marches; }
  const std::map<std::string, CampWarCamp>& getCamps() const { return _map.getCamps(); }
  const CampWarSeason& getCampSeason() const { return _season; }
  /// The end of the season in server seconds. Then bases and techs are lost, and all players begin anew.
  std::int64_t getSeasonEnd() const;
  const std::string& getMyCampId() const { return _campId; }
  int getMyCamp() const { return SeatHall::campOf(_campId); }
  /// The camp in whose colours pictures are shown: the player's, or the first as long as he has none.
  int getShownCamp() const { return std::max(1, getMyCamp()); }
  /// The place of the seat that the player's camp wants to take next; -1 for none.
  int getTarget() const;
  /// The player's camp holds the seat, and a title holder asks to defend it.
  bool isToHold(int place) const;
  /// No way over seats of its camp leads home from this seat, so it earns nothing.
  bool isCutOff(int place) const;
  /// The places of the marked seats: camps that hold them when the next bell rings get a reward.
  std::vector<int> getBellPlaces() const;
  /// What still lies under a seat, a row of "CampWarDynamic"; "" for nothing.
  std::string getItem(int place) const;
  /// What a seat earns in an hour, with the bonus of the player's techs.
  std::int64_t getYield(int place) const;
  int getNewReport() const { return _newReport; }
  /// The number of finds under seats that the player can take.
  int getFindCount() const { return _findsToTake; }
  const Value& getGroupNotice() const { return _notice; }
  /// What the camp reads there: a text of the house when no member has written one.
  std::string getNoticeWords() const;

  const CampWarMember& getMember() const { return _member; }
  const std::vector<CampWarArmy>& getTeams() const { return _teams; }
  /// Null for an army that the player doesn't have.
  const CampWarArmy* getTeamByIndex(int index) const;
  /// The player's army to which a hero belongs, or null.
  const CampWarArmy* getTeamOf(std::string_view hero) const;
  /// A hero's health from 0 to 1, in an army or at home.
  double getHealth(const std::string& hero) const;
  bool isOurs(int place) const { return getMapGrid(place).campId == getMyCampId(); }
  /// Whether armies of the player's camp take all the room on a seat: those that sit there and those on their way to
  /// it.
  bool isFull(int place) const;
  /// Seats that the player's camp doesn't hold and that an army could reach: the camp's goal first, then the nearest
  /// ones. Those to which enough others march are only among them if all are. Only the player's home when there are
  /// none.
  std::vector<int> getSeatsToTake() const;
  /// How full the player's store of earnings is, from 0 to 1. A full one takes no more.
  double getStored() const;
  /// The techs of the player and his camp. The camp's are up to date after requestCampTechInfo.
  CampWarTechnology getPlayerTech() const;
  /// The player's base has a next level, and he can pay for it.
  bool mayRaiseBase() const;
  /// The camp's tech that the holder of its highest title recommends; "" for none.
  const std::string& getRecommended() const { return _recommendedTech; }
  /// The name of the first player on the seat, or of the guard of an empty one: "Usher 12".
  std::string getDefenderName(int place) const;
  /// "Moth aisle (1,3)", for sentences; and the same on two lines, for the map.
  std::string getSeatName(int place) const { return campWarSeatName(_world, getHall().seat(place).key); }
  std::string getGridNameByPos(int place) const { return campWarSeatName(_world, getHall().seat(place).key, true); }

 private:
  World& _world;
  CampWarMap _map;
  CampTitle _titles;
  std::string _campId;
  std::map<std::string, CampWarMarch> _marches;
  CampWarSeason _season;
  CampWarMember _member;
  std::vector<CampWarArmy> _teams;
  CampWarTechnology::SharedLevels _shared;
  std::string _recommendedTech;
  // The xy of the seats whose hidden rewards were found.
  std::set<int> _foundSeats;
  Value _notice;
  // The player's unread reports, and the rewards found by his camp that he has not taken yet.
  int _newReport = 0, _findsToTake = 0;
};

}  // namespace qel
