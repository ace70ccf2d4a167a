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
  // On its way to a seat that its camp doesn't hold.
  kMarch,
  kSeated,
  // On its way to a seat of its own camp.
  kMovement,
  // Beaten: it recovers for an hour and can't march.
  kRecovers,
};
/// The kinds of armies on the map: a player's army, the guard of an empty seat that a camp holds, the guard of a free
/// seat, an army that is stronger because its camp has few seats.
enum class CampPlayerNameType { kPlayer = 0, kCampDef, kNoCampDef, kQiangXi };

/// An army of the Seat War as the server keeps it and its owner sees it. Places count as SeatHall's do.
struct CampWarArmy {
  // The owner's role id, and the hero whose head stands for the army.
  std::string rid, hero;
  int number = 1, camp = 0;
  CampWarTeamState state = CampWarTeamState::kHome;
  // The place where the army is or started, and the one to which it marches; -1 for none.
  int at = 0, to = -1;
  // The place to which the army marched until it was called back; it returns by the same way. -1 for none.
  int turned = -1;
  // Server ms: begin and end of its march or recovery.
  std::int64_t start = 0, end = 0;
  // {position: hero}. Empty for a neighbour, played by the server, who always brings his best heroes.
  std::map<std::string, std::string> heroes;
  // Health from 0 to 1 of hurt heroes. A neighbour's army has one value as a whole, "all".
  std::map<std::string, double> hp;
  // Server ms up to which the army has healed and its seat has paid.
  std::int64_t updatedUntil = 0;
  double combat = 0;
  // Only a neighbour's army keeps its honour here.
  double honour = 0;
  template <class F>
  void fields(F& f) {
    f("rid", rid), f("hero", hero), f("number", number), f("camp", camp), f("state", state), f("at", at), f("to", to);
    f("turned", turned), f("start", start), f("end", end), f("heroes", heroes), f("hp", hp), f("rested", updatedUntil);
    f("combat", combat), f("honour", honour);
  }

  /// Names the army among those of all players.
  std::string key() const { return rid + ":" + std::to_string(number); }
  bool onTheWay() const { return state == CampWarTeamState::kMarch || state == CampWarTeamState::kMovement; }
  /// A hero's health from 0 to 1.
  double left(const std::string& hero) const {
    const auto found = hp.find(hero);
    return found == hp.end() ? 1 : found->second;
  }
  /// The health of all heroes together, from 0 to 1.
  double health() const {
    if (heroes.empty()) return left("all");
    double sum = 0;
    for (const auto& [position, hero] : heroes) sum += left(hero);
    return sum / static_cast<double>(heroes.size());
  }
  /// Percent of its health that the army lacks, rounded up. The price of healing is based on it.
  std::int64_t wounds() const { return static_cast<std::int64_t>(std::ceil((1 - health()) * 100 - 1e-6)); }
};

}  // namespace qel
