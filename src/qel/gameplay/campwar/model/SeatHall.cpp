/*
 * Lays out the seats of a hall from its config row, finds ways over them and turns positions for
 * each camp's view. Seats are built column by column, so a place is x * height + y, while keys are
 * 1000 * x + y; the neighbour lists hold places. Who holds what is not kept here: callers pass
 * Owners, indexed by place, and both way and connected read the result of one search, spread.
 */
#include "qel/gameplay/campwar/model/SeatHall.h"

#include <algorithm>
#include <set>
#include <utility>

#include "qel/gameplay/campwar/model/GBCMapRow.h"

namespace qel {

const RowKind GBCMapRow::kTable = readRows<GBCMapRow>("GBCMap");

SeatHall::SeatHall(ConfigReader& config, std::string_view mapId) : _homes(kCamps + 1, -1) {
  const GBCMapRow& map = config.row<GBCMapRow>(mapId);
  _width = map.size["width"].asInt();
  _height = map.size["height"].asInt();
  std::set<std::pair<int, int>> rails;
  // Each rail is stored both ways round, since the neighbour check below asks from either side.
  for (const std::vector<int>& rail : map.rails) {
    rails.emplace(rail.at(0), rail.at(1));
    rails.emplace(rail.at(1), rail.at(0));
  }
  constexpr std::string_view kHome = "GBP_Home";
  for (int x = 0; x < _width; ++x)
    for (int y = 0; y < _height; ++y) {
      Seat& seat = _seats.emplace_back();
      seat.key = 1000 * x + y;
      seat.id = map.cells[std::to_string(seat.key)].text();
      const auto point = config.row<"GBCPoint">(seat.id);
      seat.type = point["Type"].text();
      seat.earnedItem = point["PointShow"].text();
      seat.level = point["Level"].asInt(1);
      seat.room = point["Room"].asInt();
      seat.amount = point["Amount"].asInt();
      if (seat.id.starts_with(kHome)) {
        // The last character of the id is the camp's number: an id ending in 3 is the home of camp
        // 3. The at below throws for a number beyond kCamps.
        seat.home = seat.id.back() - '0';
        _homes.at(static_cast<std::size_t>(seat.home)) = static_cast<int>(_seats.size()) - 1;
      }
      for (const auto& [dx, dy] : {std::pair{0, 1}, {1, 0}, {0, -1}, {-1, 0}}) {
        const int toX = x + dx, toY = y + dy;
        if (toX < 0 || toY < 0 || toX >= _width || toY >= _height || rails.contains({seat.key, 1000 * toX + toY}))
          continue;
        seat.next.push_back(toX * _height + toY);
      }
    }
}

int SeatHall::placeOf(std::int64_t key) const {
  const std::int64_t x = key / 1000, y = key % 1000;
  // In a hall of height 6, key 2003 is x 2 and y 3, so place 2 * 6 + 3 = 15.
  return key < 0 || x >= _width || y >= _height ? -1 : static_cast<int>(x * _height + y);
}

std::vector<int> SeatHall::marked(const Value& points) const {
  std::vector<int> places;
  for (const Value& point : points.items())
    if (const int place = placeOf(1000 * (point.at(0).integer() - 1) + point.at(1).integer() - 1); place >= 0)
      places.push_back(place);
  return places;
}

SeatHall::Owners SeatHall::firstOwners() const {
  Owners owners;
  for (const Seat& seat : _seats) owners.push_back(seat.home);
  return owners;
}

// A breadth-first search. The result holds for each place the one it was reached from, -1 if it
// wasn't reached, and `from` for the start itself.
std::vector<int> SeatHall::spread(const Owners& owners, int camp, int from, bool beyond) const {
  std::vector<int> before(_seats.size(), -1), open{from};
  before.at(static_cast<std::size_t>(from)) = from;
  // The list grows inside the loop, so it is walked by index; iterators would not survive
  // push_back.
  for (std::size_t i = 0; i < open.size(); ++i) {
    // The camp doesn't hold this seat: it can be reached, but not crossed.
    if (owners[static_cast<std::size_t>(open[i])] != camp) continue;
    for (const int next : seat(open[i]).next) {
      const auto at = static_cast<std::size_t>(next);
      const bool own = owners[at] == camp;
      // The first visit comes by a shortest way, so later ones don't overwrite it. With `beyond`,
      // seats of others may be entered, but not their homes.
      if (before[at] >= 0 || (!own && (!beyond || _seats[at].home))) continue;
      before[at] = open[i];
      open.push_back(next);
    }
  }
  return before;
}

std::vector<int> SeatHall::way(const Owners& owners, int camp, int from, int to) const {
  std::vector<int> way;
  if (from == to || owners.at(static_cast<std::size_t>(from)) != camp) return way;
  const std::vector<int> before = spread(owners, camp, from, true);
  if (before.at(static_cast<std::size_t>(to)) < 0) return way;
  // The chain runs from the goal back to the start, which is left out, so it has to be reversed.
  for (int place = to; place != from; place = before[static_cast<std::size_t>(place)]) way.push_back(place);
  std::ranges::reverse(way);
  return way;
}

std::vector<bool> SeatHall::connected(const Owners& owners, int camp) const {
  std::vector<bool> connected;
  // The search starts at home and crosses own seats alone, so an own seat behind a rival's counts
  // as cut off.
  for (const int before : spread(owners, camp, homeOf(camp), false)) connected.push_back(before >= 0);
  return connected;
}

int SeatHall::campOf(std::string_view groupId) {
  const bool known = groupId.size() == 7 && groupId.starts_with("Group_") && groupId[6] >= '1' && groupId[6] <= '4';
  return known ? groupId[6] - '0' : 0;
}

// Turns the hall by quarters for the camp's view. With dimension 6, camp 2 sees (1,2) at (2,4),
// and campWarServerPosition turns (2,4) back into (1,2). The two must stay inverse, so a change to
// one case needs its match in the other.
SeatPosition CampWarChangeShowPosData(int x, int y, std::string_view campCode, int dimension) {
  const int last = dimension - 1;
  switch (SeatHall::campOf(campCode)) {
    case 2:
      return {y, last - x};
    case 3:
      return {last - x, last - y};
    case 4:
      return {last - y, x};
    default:
      return {x, y};
  }
}

SeatPosition campWarServerPosition(int x, int y, std::string_view campCode, int dimension) {
  const int last = dimension - 1;
  switch (SeatHall::campOf(campCode)) {
    case 2:
      return {last - y, x};
    case 3:
      return {last - x, last - y};
    case 4:
      return {y, last - x};
    default:
      return {x, y};
  }
}

}  // namespace qel
