#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/campwar/model/CampWarArmy.h"
#include "qel/gameplay/campwar/model/CampWarTechnology.h"
#include "qel/gameplay/campwar/model/SeatHall.h"

namespace qel {

/// Who sits on one seat.
struct CampWarMapGrid {
  struct Army {
    std::string team, rid, nickname, hero;
    double hp = 1;
    template <class F>
    void fields(F& f) {
      f("team", team), f("rid", rid), f("nickname", nickname), f("hero", hero), f("hp", hp);
    }
  };
  std::string campId;
  std::vector<Army> armies;
  template <class F>
  void fields(F& f) {
    f("campId", campId), f("armies", armies);
  }
};

struct CampWarSeason {
  std::string id, phaseId;
  int number = 0, week = 1;
  bool dark = false;
  std::int64_t endMillis = 0, bellMillis = 0;
  template <class F>
  void fields(F& f) {
    f("id", id), f("phaseId", phaseId), f("number", number), f("week", week), f("dark", dark);
    f("endMillis", endMillis), f("bellMillis", bellMillis);
  }
};

struct CampWarCamp {
  int seats = 0, targetCell = -1;
  double points = 0, banner = 1;
  std::vector<std::string> titleRids;
  template <class F>
  void fields(F& f) {
    f("seats", seats), f("targetCell", targetCell), f("points", points), f("banner", banner), f("titleRids", titleRids);
  }
};

/// The Seat War as the server last told it. Every answer and push of the mode goes through sync().
class CampWarGame {
 public:
  /// Until the server tells more, an empty hall.
  explicit CampWarGame(World& world);

  /// Takes whatever a record has, and leaves the rest as it was. `entering` lays out the hall anew.
  void sync(const Value& data, bool entering = false);
  /// {id, level, exp} of one of the camp's inventions.
  void syncTech(const Value& data);
  /// {cells, marches, gone}
  void syncChanges(const Value& data);

  bool isOpen() const { return _season.number > 0; }
  const SeatHall& getHall() const { return *_hall; }
  const CampWarMapGrid& getMapGrid(int place) const { return _cells.at(static_cast<std::size_t>(place)); }
  SeatHall::Owners getOwners() const;
  const std::map<std::string, CampWarMarch>& getMarches() const { return _marches; }
  const std::map<std::string, CampWarCamp>& getCamps() const { return _camps; }
  const CampWarSeason& getCampSeason() const { return _season; }
  const std::string& getMyCampId() const { return _campId; }
  int getMyCamp() const { return SeatHall::campOf(_campId); }
  /// The camp's goal as a place, or -1.
  int getTarget() const;
  std::vector<int> getBellPlaces() const { return {}; }
  std::string getItem(int) const { return {}; }
  int getNewReport() const { return _newReport; }
  const Value& getGroupNotice() const { return _notice; }

  const CampWarMember& getMember() const { return _member; }
  const std::vector<CampWarArmy>& getTeams() const { return _teams; }
  /// What is known here of the own inventions; the camp's are asked for.
  CampWarTechnology getPlayerTech() const;
  /// The one of the camp's that all should help with, or "".
  const std::string& getRecommended() const { return _recommended; }
  /// "Moth aisle"
  std::string getGridNameByPos(int place) const;

 private:
  void layOut(const std::string& mapId);

  World& _world;
  std::unique_ptr<SeatHall> _hall;
  std::string _mapId, _campId, _recommended;
  std::vector<CampWarMapGrid> _cells;
  std::map<std::string, CampWarMarch> _marches;
  std::map<std::string, CampWarCamp> _camps;
  CampWarSeason _season;
  CampWarMember _member;
  std::vector<CampWarArmy> _teams;
  CampWarTechnology::SharedLevels _shared;
  Value _notice;
  int _newReport = 0;
};

}  // namespace qel
