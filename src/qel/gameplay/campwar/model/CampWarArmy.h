#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <string>

namespace qel {

enum class CampWarTeamState {
  kHome = 1,
  kMarch,  // to a foreign seat
  kSeated,
  kMovement,  // to a seat of its own camp
  kBack,      // beaten: ironed for an hour
};
/// How the map marks whoever marches or sits.
enum class CampPlayerNameType { kPlayer = 0, kCampDef, kNoCampDef, kQiangXi };

/// An army of the Seat War as the server keeps it and its owner sees it. Places count as SeatHall's do.
struct CampWarArmy {
  std::string rid, name, hero;  // whose, and whose head walks in front
  int number = 1, camp = 0;
  CampWarTeamState state = CampWarTeamState::kHome;
  int at = 0, to = -1;              // where it is or came from, where it goes
  int turned = -1;                  // where it wanted to go until it was called back; its way there is its way back
  std::int64_t start = 0, end = 0;  // server ms, of its way or its ironing
  std::map<std::string, std::string> heroes;  // {position: hero}; neighbours bring their best and name nobody
  std::map<std::string, double> hp;           // from 0 to 1, of whoever is hurt; a neighbour's army as a whole: "all"
  std::int64_t rested = 0;                    // server ms: until then it has healed, and its seat has paid
  double combat = 0;
  double honour = 0;  // a neighbour's
  FIELDS(rid, name, hero, number, camp, state, at, to, turned, start, end, heroes, hp, rested, combat, honour)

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
