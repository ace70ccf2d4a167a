#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <string>

#include "common/Fields.h"

namespace qel {

enum class CampWarTeamState {
  kHome = 1,
  // To a foreign seat.
  kMarch,
  kSeated,
  // To a seat of its own camp.
  kMovement,
  // Beaten: ironed for an hour.
  kBack,
};
/// How the map marks whoever marches or sits.
enum class CampPlayerNameType { kPlayer = 0, kCampDef, kNoCampDef, kQiangXi };

/// An army of the Seat War as the server keeps it and its owner sees it. Places count as SeatHall's do.
struct CampWarArmy {
  // Whose, and whose head walks in front.
  std::string rid, hero;
  int number = 1, camp = 0;
  CampWarTeamState state = CampWarTeamState::kHome;
  // Where it is or came from, where it goes.
  int at = 0, to = -1;
  // Where it wanted to go until it was called back; its way there is its way back.
  int turned = -1;
  // Server ms, of its way or its ironing.
  std::int64_t start = 0, end = 0;
  // {position: hero}; neighbours bring their best and name nobody.
  std::map<std::string, std::string> heroes;
  // From 0 to 1, of whoever is hurt; a neighbour's army as a whole: "all"
  std::map<std::string, double> hp;
  // Server ms: until then it has healed, and its seat has paid.
  std::int64_t rested = 0;
  double combat = 0;
  // A neighbour's
  double honour = 0;
  FIELDS(rid, hero, number, camp, state, at, to, turned, start, end, heroes, hp, rested, combat, honour)

  std::string key() const { return rid + ":" + std::to_string(number); }
  bool onTheWay() const { return state == CampWarTeamState::kMarch || state == CampWarTeamState::kMovement; }
  double left(const std::string& hero) const {
    const auto found = hp.find(hero);
    return found == hp.end() ? 1 : found->second;
  }
  /// Of all its heroes together, from 0 to 1.
  double health() const {
    if (heroes.empty()) return left("all");
    double sum = 0;
    for (const auto& [position, hero] : heroes) sum += left(hero);
    return sum / static_cast<double>(heroes.size());
  }
  /// Hundredths of its health that it lacks: what mending is paid by.
  std::int64_t wounds() const { return static_cast<std::int64_t>(std::ceil((1 - health()) * 100 - 1e-6)); }
};

}  // namespace qel
