#include "qel/gameplay/campwar/model/CampWarGame.h"

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/gameplay/campwar/model/CampWarEffectManager.h"

namespace qel {

CampWarGame::CampWarGame(World& world) : _world(world) {
  layOut(world.config().getDataByNameIdAndKey("GBCSeason", "GBSeasonDefault", "MapConfig").text());
}

void CampWarGame::layOut(const std::string& mapId) {
  _mapId = mapId;
  _hall = std::make_unique<SeatHall>(_world.config(), mapId);
  _cells.assign(_hall->seats().size(), {});
}

void CampWarGame::sync(const Value& data, bool entering) {
  const Value& map = data["mapInfo"];
  if (entering && map.has("mapConfigId")) layOut(map["mapConfigId"].text());
  if (data.has("groupNotice")) _notice = data["groupNotice"];
  if (const Value& player = data["gbPlayer"]; player.isMap()) {
    _member = readFields<CampWarMember>(player);
    _campId = player["playerInherit"]["campId"].text();
    _teams.clear();
    for (const auto& [number, army] : player["teams"].members()) _teams.push_back(readFields<CampWarArmy>(army));
  }
  if (data.has("season")) _season = readFields<CampWarSeason>(data["season"]);
  if (data.contains("newReport")) _newReport = static_cast<int>(data["newReport"].integer());
  const Value& camps = map.has("camps") ? map["camps"] : data["camps"];
  if (camps.isMap()) _camps = readFields<std::map<std::string, CampWarCamp>>(camps);
  if (data.has("marches")) _marches = readFields<std::map<std::string, CampWarMarch>>(data["marches"]);
  if (data.contains("techs")) _shared = readFields<CampWarTechnology::SharedLevels>(data["techs"]);
  if (data.contains("recommended")) _recommended = data["recommended"].text();
  _world.get<CampWarEffectManager>().refreshEffect(getPlayerTech());
  syncChanges(Value::map({{"cells", map["gbCellInfoMap"]}}));
}

void CampWarGame::syncTech(const Value& data) {
  _shared[data["id"].text()] = readFields<CampWarTechnology::Shared>(data);
  _world.get<CampWarEffectManager>().refreshEffect(getPlayerTech());
}

void CampWarGame::syncChanges(const Value& data) {
  for (const auto& [key, cell] : data["cells"].members())
    if (const int place = _hall->placeOf(static_cast<std::int64_t>(parseNumber(key).value_or(-1))); place >= 0)
      _cells[static_cast<std::size_t>(place)] = readFields<CampWarMapGrid>(cell);
  for (const auto& [key, march] : data["marches"].members()) _marches[std::string(key)] = readFields<CampWarMarch>(march);
  for (const Value& key : data["gone"].items()) _marches.erase(key.text());
}

SeatHall::Owners CampWarGame::getOwners() const {
  SeatHall::Owners owners;
  for (const CampWarMapGrid& cell : _cells) owners.push_back(SeatHall::campOf(cell.campId));
  return owners;
}

int CampWarGame::getTarget() const {
  const auto camp = _camps.find(_campId);
  return camp == _camps.end() ? -1 : _hall->placeOf(camp->second.targetCell);
}

CampWarTechnology CampWarGame::getPlayerTech() const {
  return {_world.config(), _mapId, _member.base, _member.techs, _shared, _season.week};
}

std::string CampWarGame::getGridNameByPos(int place) const {
  const std::string key = std::to_string(_hall->seat(place).key);
  return _world.strings().get(_world.config().constant("GB_PointName")[key].text());
}

}  // namespace qel
