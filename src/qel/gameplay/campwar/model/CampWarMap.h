#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/campwar/model/CampWarCamp.h"
#include "qel/gameplay/campwar/model/SeatHall.h"

namespace qel {

/// The camp that holds a seat, and the armies on it.
struct CampWarMapGrid {
  struct Army {
    std::string team, rid, nickname, hero;
    double hp = 1;
    FIELDS(team, rid, nickname, hero, hp)
  };
  std::string campId;
  std::vector<Army> armies;
  // Server ms of the last fight here that this client heard of.
  std::int64_t battleStatus = 0;
  FIELDS(campId, armies)
};

/// A bell of the week: it rewards the camps that hold the seats that it marks when it rings.
struct CampWarEvent {
  std::string id;
  // Server ms: the beginning of the first day of the phase in which the bell rings.
  std::int64_t phaseStartTs = 0;
  // The day of the phase, from 1.
  int date = 1;
  // The hour at which the bell rings, as "12:00".
  std::string clock;
  /// When the bell rings, in server ms.
  std::int64_t ringsAt() const;
};

/// The hall with everybody in it, as the server last told it.
class CampWarMap {
 public:
  CampWarMap(World& world, std::string_view mapId);

  /// Lays out the hall anew.
  void generate(std::string_view mapId);
  /// Takes whatever a record has: seats, bells, camps.
  void sync(const Value& mapInfo);
  void syncGrids(const Value& cells);
  void noteBattle(int place, std::int64_t now) { _cells.at(static_cast<std::size_t>(place)).battleStatus = now; }

  const std::string& getMapId() const { return _mapId; }
  const SeatHall& getHall() const { return *_hall; }
  const CampWarMapGrid& getMapGrid(int place) const { return _cells.at(static_cast<std::size_t>(place)); }
  SeatHall::Owners getOwners() const;
  const std::map<std::string, CampWarCamp>& getCamps() const { return _camps; }
  /// The next bell; null after the last one of the week.
  const CampWarEvent* getNextEvent() const;
  /// The places that a bell marks.
  std::vector<int> getEventPlaces(const CampWarEvent& event) const;

 private:
  void syncEventData(const Value& events);

  World& _world;
  std::string _mapId;
  std::unique_ptr<SeatHall> _hall;
  std::vector<CampWarMapGrid> _cells;
  std::map<std::string, CampWarCamp> _camps;
  // The bells of the week, the earliest first. When a bell rings, camps are rewarded for marked seats that they hold.
  std::vector<CampWarEvent> _events;
};

}  // namespace qel
