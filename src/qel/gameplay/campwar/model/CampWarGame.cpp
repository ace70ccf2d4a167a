/*
 * Keeps the player's view of the Seat War and answers the screens' questions about it. Full
 * answers go through sync, which replaces the parts they contain, while syncChanges merges changed
 * cells and marches into what is there. Questions about seats combine the map's owners, the
 * marches under way and the player's techs. Seats have two names here: a place is an index into
 * the hall, a key is the number that server data and config use, and the hall converts between
 * them. After new levels arrive, the effects on the heroes are refreshed.
 */
#include "qel/gameplay/campwar/model/CampWarGame.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/campwar/model/CampWarEffectManager.h"
#include "qel/gameplay/campwar/model/GBCMapRow.h"
#include "qel/gameplay/develop/model/bag/Bag.h"

namespace qel {

// The season's default map serves until sync brings the id of another one.
CampWarGame::CampWarGame(World& world)
    : _world(world),
      _map(world, world.config().row<"GBCSeason">("GBSeasonDefault")["MapConfig"].view()),
      _titles(world) {}

void CampWarGame::sync(const Value& data, bool entering) {
  const Value& map = data["mapInfo"];
  // The map must be generated before _map.sync below fills it. Entering rebuilds it even if the id
  // is the same.
  if (map.has("mapConfigId") && (entering || map["mapConfigId"].view() != _map.getMapId()))
    _map.generate(map["mapConfigId"].view());
  if (data.has("groupNotice")) _notice = data["groupNotice"];
  if (const Value& player = data["gbPlayer"]; player.isMap()) {
    _member = readFields<CampWarMember>(player);
    _campId = player["playerInherit"]["campId"].text();
    _findsToTake = player["waiting"].asInt();
    // The list is rebuilt, so pointers from getTeamByIndex and getTeamOf don't survive a sync that
    // brings the player's data.
    _teams.clear();
    for (const auto& [number, army] : player["teams"].members()) _teams.push_back(readFields<CampWarArmy>(army));
  }
  if (data.has("season")) _season = readFields<CampWarSeason>(data["season"]);
  // Without map data the camps alone are wrapped in the same shape, so that _map.sync can take
  // them. The titles are read from the camps afterwards and need this order.
  _map.sync(map.isMap() ? map : Value::map({{"camps", data["camps"]}}));
  _titles.syncTitle(_map.getCamps());
  if (data.contains("campTitleCells")) _titles.syncDefendPoss(readFields<std::vector<int>>(data["campTitleCells"]));
  if (data.contains("newReport")) _newReport = data["newReport"].asInt();
  // Must follow the reading of `gbPlayer`, which replaces the whole _member and would overwrite
  // this value.
  if (data.has("stored")) _member.stored = readFields<std::map<std::string, double>>(data["stored"]);
  if (data.has("marches")) _marches = readFields<std::map<std::string, CampWarMarch>>(data["marches"]);
  if (data.contains("found")) {
    const auto found = readFields<std::vector<int>>(data["found"]);
    _foundSeats = {found.begin(), found.end()};
  }
  if (data.contains("techs")) _shared = readFields<CampWarTechnology::SharedLevels>(data["techs"]);
  if (data.contains("recommended")) _recommendedTech = data["recommended"].text();
  // Comes last because getPlayerTech reads the map id, the season, the player's levels and the
  // shared ones, which may all have changed above.
  _world.get<CampWarEffectManager>().refreshEffect(getPlayerTech());
}

void CampWarGame::syncChanges(const Value& data) {
  _map.syncGrids(data["cells"]);
  for (const auto& [key, march] : data["marches"].members())
    _marches[std::string(key)] = readFields<CampWarMarch>(march);
  // Removal follows the merge, so a march named in both lists ends up gone.
  for (const Value& key : data["gone"].items()) _marches.erase(key.text());
}

void CampWarGame::syncTech(const protocol::campwar::SharedTech& tech) {
  _shared[tech.id] = {.level = tech.level, .exp = tech.exp};
  _world.get<CampWarEffectManager>().refreshEffect(getPlayerTech());
}

void CampWarGame::noteBattle(int place) { _map.noteBattle(place, _world.serverMillis()); }

std::int64_t CampWarGame::getSeasonEnd() const {
  constexpr std::int64_t kDay = TimeUtil::kDaySeconds, kWeek = 7 * kDay;
  // Start of the present week, in seconds. On a rest day the phase ends one day after it,
  // otherwise seven days after it.
  const std::int64_t monday = _season.endMillis / 1000 - (_season.isRestDay ? kDay : kWeek);
  // A season has as many weeks as there are lines of the camp's techs.
  const auto weeks = static_cast<int>(getPlayerTech().getGroupTechPointIdList().size());
  // The present week counts too: with 4 lines in week 2, the season ends 3 weeks after this week's
  // start.
  return monday + (weeks + 1 - _season.week) * kWeek;
}

int CampWarGame::getTarget() const {
  const auto camp = getCamps().find(_campId);
  return camp == getCamps().end() ? -1 : getHall().placeOf(camp->second.targetCell);
}

bool CampWarGame::isToHold(int place) const {
  const std::vector<int>& cells = _titles.getDefendPoss();
  return getMapGrid(place).campId == _campId && std::ranges::find(cells, getHall().seat(place).key) != cells.end();
}

bool CampWarGame::isCutOff(int place) const {
  const int camp = SeatHall::campOf(getMapGrid(place).campId);
  // Camp 0 stands for no owner, and such a seat is never cut off.
  return camp && !getHall().connected(getOwners(), camp).at(static_cast<std::size_t>(place));
}

CampWarGameModeType CampWarGame::getCampWarGameModeType() const {
  return static_cast<CampWarGameModeType>(_world.config().row<GBCMapRow>(_map.getMapId()).mode);
}

std::string CampWarGame::getNoticeWords() const {
  const std::string words = _notice["notice"].text();
  if (!words.empty()) return words;
  const bool town = getCampWarGameModeType() == CampWarGameModeType::kCampMode;
  return _world.strings().get(town ? "CampWar_Notice_Default_Content" : "CampWar_Cross_Notice_Default_Content");
}

bool CampWarGame::isFull(int place) const {
  const SeatHall::Seat& seat = getHall().seat(place);
  const auto coming = std::ranges::count_if(_marches, [&](const auto& march) {
    return march.second.campId == getMyCampId() && march.second.toXy == seat.key;
  });
  // Seated armies count only on the camp's own seats, because the defenders of a foreign seat take
  // no room from attackers. With room for 3, an own seat with 2 armies and 1 on its way is full.
  return coming + (isOurs(place) ? std::ssize(getMapGrid(place).armies) : 0) >= seat.room;
}

std::vector<int> CampWarGame::getSeatsToTake() const {
  const SeatHall& hall = getHall();
  const SeatHall::Owners owners = getOwners();
  const int camp = getMyCamp(), home = hall.homeOf(camp);
  // Places by the number of steps to them. The camp's goal counts as 0 steps, so it comes first.
  std::vector<std::pair<std::size_t, int>> free, full;
  // An empty way means that the camp can't get there from its home, or that the place is home
  // itself; both are passed over, as are seats that the camp holds.
  for (int place = 0; place < static_cast<int>(owners.size()); ++place)
    if (const std::size_t steps = hall.way(owners, camp, home, place).size();
        steps > 0 && owners[static_cast<std::size_t>(place)] != camp)
      (isFull(place) ? full : free).emplace_back(place == getTarget() ? 0 : steps, place);
  // Where the whole camp marches already, another army still helps if the first ones are beaten.
  auto& order = free.empty() ? full : free;
  // Pairs compare by steps first and then by place, so seats equally far away keep a fixed order.
  // With no seat to take at all, the result is the camp's home and never empty.
  std::ranges::sort(order);
  std::vector<int> places;
  for (const auto& [steps, place] : order) places.push_back(place);
  return places.empty() ? std::vector{home} : places;
}

std::vector<int> CampWarGame::getBellPlaces() const {
  const CampWarEvent* next = _season.isRestDay ? nullptr : _map.getNextEvent();
  return next ? _map.getEventPlaces(*next) : std::vector<int>();
}

std::string CampWarGame::getItem(int place) const {
  const int xy = getHall().seat(place).key;
  // Once something has been found under a seat, nothing is shown there any more, though the config
  // still lists it.
  if (_foundSeats.contains(xy)) return {};
  return _world.config().row<GBCMapRow>(_map.getMapId()).items[std::to_string(xy)].text();
}

std::int64_t CampWarGame::getYield(int place) const {
  return std::lround(getHall().seat(place).amount * getPlayerTech().getSeatRate());
}

const CampWarArmy* CampWarGame::getTeamByIndex(int index) const {
  const auto army = std::ranges::find_if(_teams, [index](auto& one) { return one.number == index; });
  return army == _teams.end() ? nullptr : &*army;
}

const CampWarArmy* CampWarGame::getTeamOf(std::string_view hero) const {
  for (const CampWarArmy& army : _teams)
    for (const auto& [position, member] : army.heroes)
      if (member == hero) return &army;
  return nullptr;
}

double CampWarGame::getHealth(const std::string& hero) const {
  // For a hero in an army, the army's record counts. Others heal with time from their entry in
  // `fighters`, and a hero without an entry is in full health.
  if (const CampWarArmy* army = getTeamOf(hero)) return army->left(hero);
  const auto hurt = _member.fighters.find(hero);
  if (hurt == _member.fighters.end()) return 1;
  return hurt->second.now(_world.serverMillis(), _world.config().row<GBCMapRow>(_map.getMapId()).recoverSpeedBase);
}

double CampWarGame::getStored() const {
  const double storeMillis = _world.config().constant("GB_Rules")["StoredHours"].number() * 3'600'000;
  // The share of the store that is filled, by time since the last taking: with StoredHours 10, 5
  // hours give 0.5. It stays at 1 when full, and a `taken` of 0 gives 0.
  return _member.taken ? std::clamp(static_cast<double>(_world.serverMillis() - _member.taken) / storeMillis, 0.0, 1.0)
                       : 0;
}

bool CampWarGame::mayRaiseBase() const {
  const Amount price = getPlayerTech().getBasePrice();
  // An empty price id means that there is nothing to pay for, so the base can't be raised whatever
  // the bag holds.
  return !price.id.empty() && _world.get<Bag>().covers({price});
}

CampWarTechnology CampWarGame::getPlayerTech() const {
  // A rest day opens its week, so that week doesn't count yet: the bool subtracts 1, and week 3
  // passes 2 to the techs.
  return {_world.config(), _map.getMapId(), _member.base, _member.techs, _shared, _season.week - _season.isRestDay};
}

std::string CampWarGame::getDefenderName(int place) const {
  const CampWarMapGrid& cell = getMapGrid(place);
  // The first army in the cell gives its name to the whole defence. An empty seat names its guard
  // by place, counted from 1.
  if (!cell.armies.empty()) return cell.armies.front().nickname;
  return _world.strings().get(cell.campId.empty() ? "GB_Robot_NormalName" : "GB_Robot_GroupName",
                              Value::map({{"number", place + 1}}));
}

}  // namespace qel
