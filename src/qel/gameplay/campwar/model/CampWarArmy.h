#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "common/Value.h"

namespace qel {

enum class CampWarTeamState {
  kHome = 1,
  kMarch,     // to a foreign seat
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
  int at = 0, to = -1;             // where it is or came from, where it goes
  std::int64_t start = 0, end = 0; // server ms, of its way or its ironing
  std::map<std::string, std::string> heroes;  // {position: hero}; neighbours bring their best and name nobody
  std::map<std::string, double> hp;           // from 0 to 1, of whoever is hurt; a neighbour's army as a whole: "all"
  std::int64_t rested = 0;                    // server ms: until then it has healed, and its seat has paid
  double combat = 0;
  double honour = 0;  // a neighbour's
  template <class F>
  void fields(F& f) {
    f("rid", rid), f("name", name), f("hero", hero), f("number", number), f("camp", camp), f("state", state);
    f("at", at), f("to", to), f("start", start), f("end", end), f("heroes", heroes), f("hp", hp), f("rested", rested);
    f("combat", combat), f("honour", honour);
  }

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

/// What the Seat War knows of a person.
struct CampWarMember {
  struct Rest {
    double hp = 1;
    std::int64_t time = 0;
    template <class F>
    void fields(F& f) {
      f("hp", hp), f("time", time);
    }
    /// `rate` is what an hour at home heals.
    double now(std::int64_t millis, double rate) const {
      return std::min(1.0, hp + rate * static_cast<double>(millis - time) / 3'600'000);
    }
  };
  int camp = 0;
  int season = 0;                         // the one that all this belongs to
  int base = 0;                           // the level of the own box
  std::map<std::string, int> techs;       // levels of own inventions
  std::map<std::string, double> stored;   // what seats and box have earned
  std::int64_t taken = 0;                 // server ms, the last time: the can holds eight hours since then
  std::int64_t boxPaid = 0;               // server ms: until then the own box is among what is stored
  double honour = 0;                      // of this week
  std::int64_t marched = 0;               // server ms: when the week began in which an army last left home
  int finds = 0;                          // of this week's, from under the seats, that have been taken
  std::vector<std::string> found;         // rows of "Reward" that earlier weeks have left
  std::map<std::string, Rest> fighters;   // hurt heroes who are in no army
  std::vector<std::int64_t> reports;      // the latest first
  int newReports = 0;
  int letters = 0;                        // written today
  std::int64_t lettersDay = 0;
  std::int64_t toldGoal = 0;              // server ms: when the week began whose goal the camp has written of
  template <class F>
  void fields(F& f) {
    f("camp", camp), f("season", season), f("base", base), f("techs", techs), f("stored", stored);
    f("taken", taken), f("boxPaid", boxPaid), f("finds", finds);
    f("honour", honour), f("marched", marched), f("found", found), f("fighters", fighters), f("reports", reports);
    f("newReports", newReports), f("letters", letters), f("lettersDay", lettersDay);
    f("toldGoal", toldGoal);
  }
};

/// An army on its way, as everybody sees it.
struct CampWarMarch {
  std::string teamKeyStr, rid, campId, avatarId, nickname, hero;
  int fromXy = 0, toXy = 0;
  std::int64_t startMillis = 0, endMillis = 0;
  CampPlayerNameType prTypeCode = CampPlayerNameType::kPlayer;
  std::vector<int> way;  // keys, from the first step to the goal
  template <class F>
  void fields(F& f) {
    f("teamKeyStr", teamKeyStr), f("rid", rid), f("campId", campId), f("avatarId", avatarId), f("nickname", nickname);
    f("hero", hero), f("fromXy", fromXy), f("toXy", toXy), f("startMillis", startMillis), f("endMillis", endMillis);
    f("prTypeCode", prTypeCode), f("way", way);
  }
};

}  // namespace qel
