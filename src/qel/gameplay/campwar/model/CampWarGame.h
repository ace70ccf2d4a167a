#pragma once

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
  int number = 0, week = 1;
  bool dark = false;
  std::int64_t endMillis = 0, bellMillis = 0;
  FIELDS(id, phaseId, number, week, dark, endMillis, bellMillis)
};

/// The Seat War as the server last told it. Every answer and push of the mode goes through sync().
class CampWarGame {
 public:
  /// Until the server tells more, an empty hall.
  explicit CampWarGame(World& world);

  /// Takes whatever a record has, and leaves the rest as it was. `entering` lays out the hall anew.
  void sync(const Value& data, bool entering = false);
  /// {cells, marches, gone}
  void syncChanges(const Value& data);
  /// What the camp has made of one of its inventions: {id, level, exp}
  void syncTech(const protocol::campwar::SharedTech& tech);
  /// Somebody fights there now.
  void noteBattle(int place);
  /// Somebody has looked under this seat, by its key.
  void noteFound(int xy) { _found.insert(xy); }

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
  /// Server seconds: then boxes and inventions go, and everybody begins anew.
  std::int64_t getSeasonEnd() const;
  const std::string& getMyCampId() const { return _campId; }
  int getMyCamp() const { return SeatHall::campOf(_campId); }
  /// The camp's goal as a place, or -1.
  int getTarget() const;
  /// The camp holds this seat, and somebody with a title asks it to keep it.
  bool isToHold(int place) const;
  /// Nobody can walk home from there through seats of the same camp, so it earns nothing.
  bool isCutOff(int place) const;
  /// Where the next bell rings, as places.
  std::vector<int> getBellPlaces() const;
  /// What still lies under a seat, a row of "CampWarDynamic"; "" for nothing.
  std::string getItem(int place) const;
  /// Of what a seat shows, an hour, with the own inventions.
  std::int64_t getYield(int place) const;
  int getNewReport() const { return _newReport; }
  /// How many things that lay under seats are there for the player to take.
  int getWaiting() const { return _waiting; }
  const Value& getGroupNotice() const { return _notice; }

  const CampWarMember& getMember() const { return _member; }
  const std::vector<CampWarArmy>& getTeams() const { return _teams; }
  /// Null for an army that the player doesn't have.
  const CampWarArmy* getTeamByIndex(int index) const;
  /// The army that somebody marches in, or null.
  const CampWarArmy* getTeamOf(std::string_view hero) const;
  /// A hero's, from 0 to 1, in an army or at home.
  double getHealth(const std::string& hero) const;
  /// How full the can is, from 0 to 1.
  double getStored() const;
  /// What is known here of the own inventions; the camp's are asked for.
  CampWarTechnology getPlayerTech() const;
  /// The own box has a next level, and the player its price.
  bool mayRaiseBox() const;
  /// The camp's invention that the marshal wants to see raised; "" for none.
  const std::string& getRecommended() const { return _recommended; }
  /// Who sits there first, or whoever keeps the seat for somebody: "Usher 12".
  std::string getKeeperName(int place) const;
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
  std::string _recommended;
  std::set<int> _found;
  Value _notice;
  int _newReport = 0, _waiting = 0;
};

}  // namespace qel
