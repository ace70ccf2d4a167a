/*
 * Keeps the field and the bench of a team as two maps and turns signed spot numbers into their
 * keys: above 0 the field, below 0 the bench by absolute value. After construction, heroes get a
 * spot only through put(); join() picks a free spot and hands it over. The constructor reads the
 * first wave only, and team() gives back a team with that one wave.
 */
#include "qel/gameplay/team/Formation.h"

#include <algorithm>
#include <cmath>

#include "qel/gameplay/develop/model/team/TeamRules.h"

namespace qel {

Formation::Formation(const Team& team, Room room) : _room(room) {
  if (!team.getWaves().empty())
    for (const auto& [cell, hero] : team.getWaves().front())
      if (cell >= 1 && cell <= room.cells && members() < room.members) _field[cell] = hero;
  for (const auto& [place, hero] : team.getSupport())
    if (place >= 1 && place <= room.bench) _bench[place] = hero;
}

const std::string& Formation::at(int spot) const {
  static const std::string kNobody;
  const Team::Places& places = spot < 0 ? _bench : _field;
  const auto found = places.find(std::abs(spot));
  return found == places.end() ? kNobody : found->second;
}

int Formation::spotOf(const std::string& heroId) const {
  for (const auto& [cell, hero] : _field)
    if (hero == heroId) return cell;
  for (const auto& [place, hero] : _bench)
    if (hero == heroId) return -place;
  return 0;
}

bool Formation::put(const std::string& heroId, int spot) {
  if (spot == 0 || spot > _room.cells || -spot > _room.bench) return false;
  const int from = spotOf(heroId);
  // Copied, because set() overwrites or erases the entry to which at() refers.
  const std::string other = at(spot);
  // Only a hero who comes from outside the field onto a free cell raises the count, so swaps work
  // on a full field.
  if (spot > 0 && from <= 0 && other.empty() && members() >= _room.members) return false;
  const auto set = [this](int place, const std::string& hero) {
    Team::Places& places = place < 0 ? _bench : _field;
    if (hero.empty())
      places.erase(std::abs(place));
    else
      places[std::abs(place)] = hero;
  };
  // With A on 2 and B on 5, put(A, 5) puts B on 2, then A on 5. If 5 is free, `other` is empty and
  // 2 is freed.
  if (from != 0) set(from, other);
  set(spot, heroId);
  return true;
}

bool Formation::join(const std::string& heroId, bool guard) {
  if (spotOf(heroId) != 0) return true;
  const int cell = TeamRules::freeCell(_field, _room.cells, guard);
  if (cell && members() < _room.members) return put(heroId, cell);
  for (int place = 1; place <= _room.bench; ++place)
    if (at(-place).empty()) return put(heroId, -place);
  return false;
}

void Formation::leave(const std::string& heroId) {
  const int spot = spotOf(heroId);
  if (spot > 0) _field.erase(spot);
  if (spot < 0) _bench.erase(-spot);
}

Team Formation::team() const {
  Team team;
  team.setWaves({_field});
  team.setSupport(_bench);
  return team;
}

}  // namespace qel
