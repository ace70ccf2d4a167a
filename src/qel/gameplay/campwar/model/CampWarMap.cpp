/*
 * Holds the hall as the server tells it: the owner and armies of each seat, the camps and the
 * bells. generate makes one cell for each seat, so a place indexes both, and syncGrids turns the
 * server's keys into places. getOwners boils the cells down to the camp numbers that SeatHall's
 * searches read.
 */
#include "qel/gameplay/campwar/model/CampWarMap.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"

namespace qel {

std::int64_t CampWarEvent::ringsAt() const {
  // Days of a phase begin at the reset, not at midnight, so the reset is taken off the clock: date
  // 3 with "12:00" rings two days and the time from reset to noon after the start.
  const std::int64_t morning = TimeUtil::getSecByString(clock + ":00") - TimeUtil::kResetSeconds;
  return phaseStartTs + (std::int64_t{date - 1} * TimeUtil::kDaySeconds + morning) * 1000;
}

CampWarMap::CampWarMap(World& world, std::string_view mapId) : _world(world) { generate(mapId); }

void CampWarMap::generate(std::string_view mapId) {
  _mapId = mapId;
  _hall = std::make_unique<SeatHall>(_world.config(), mapId);
  _cells.assign(_hall->seats().size(), {});
}

void CampWarMap::sync(const Value& mapInfo) {
  syncGrids(mapInfo["gbCellInfoMap"]);
  if (mapInfo["camps"].isMap()) _camps = readFields<std::map<std::string, CampWarCamp>>(mapInfo["camps"]);
  if (mapInfo["eventSupervisor"].has("allEvents")) syncEventData(mapInfo["eventSupervisor"]["allEvents"]);
}

void CampWarMap::syncGrids(const Value& cells) {
  // A key that is no number becomes -1, for which placeOf finds no place, so it is skipped.
  for (const auto& [key, cell] : cells.members())
    if (const int place = _hall->placeOf(static_cast<std::int64_t>(parseNumber(key).value_or(-1))); place >= 0) {
      CampWarMapGrid& grid = _cells[static_cast<std::size_t>(place)];
      // battleStatus is not among the FIELDS, so the fresh grid would reset it to 0.
      const std::int64_t battle = grid.battleStatus;
      grid = readFields<CampWarMapGrid>(cell);
      grid.battleStatus = battle;
    }
}

void CampWarMap::syncEventData(const Value& events) {
  _events.clear();
  for (const Value& event : events.items()) {
    const Value& outer = event["timeConfig"];
    const Value& inner = outer["timeConfig"];
    _events.push_back({event["id"].text(), outer["phaseStartTs"].integer(), inner["date"].at(0).asInt(1),
                       inner["time"].at(1).text()});
  }
  // getNextEvent takes the first later bell, so it needs this order.
  std::ranges::stable_sort(_events, {}, &CampWarEvent::ringsAt);
}

SeatHall::Owners CampWarMap::getOwners() const {
  SeatHall::Owners owners;
  for (const CampWarMapGrid& cell : _cells) owners.push_back(SeatHall::campOf(cell.campId));
  return owners;
}

const CampWarEvent* CampWarMap::getNextEvent() const {
  const auto next = std::ranges::find_if(
      _events, [now = _world.serverMillis()](const CampWarEvent& event) { return event.ringsAt() > now; });
  return next == _events.end() ? nullptr : &*next;
}

std::vector<int> CampWarMap::getEventPlaces(const CampWarEvent& event) const {
  return _hall->marked(_world.config().row<"GBCEvent">(event.id)["Param"]["point"]);
}

}  // namespace qel
