#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "qel/gameplay/ruxfight/model/RuxFightPlan.h"
#include "server/neighbours/Contest.h"

namespace qel {

// The rounds of an evening. Teams are kept by round, and the substitutes, who fill gaps in the last rounds, as if
// kSubstitutes were a round.
inline constexpr int kFirstRounds = RuxFightPlan::kFristMatchMaxRound, kLastRound = RuxFightPlan::kLastRound;
inline constexpr int kSubstitutes = RuxFightPlan::kOver;

/// A fight between two players, with its result once it is over.
struct RuxBout {
  // The fight; without teams when one side had no heroes for this round.
  ContestFight fight;
  bool over = false;
  // 1 when the attacker has won, 0 when the defender has; -1 before, and in the first rounds when neither had heroes.
  int atkWin = -1;
  int atkScore = 0, defScore = 0;
  FIELDS(fight, over, atkWin, atkScore, defScore)
  bool isOf(std::string_view rid) const { return fight.attacker == rid || fight.defender == rid; }
  const std::string& winner() const { return atkWin == 1 ? fight.attacker : fight.defender; }
  const std::string& loser() const { return atkWin == 1 ? fight.defender : fight.attacker; }
  /// Sets who has won, and both scores. `attackerLeft` and `defenderLeft` are the shares of health that are left.
  void decide(bool attackerWon, double attackerLeft, double defenderLeft);
};

struct RuxRound {
  std::vector<RuxBout> bouts;
  FIELDS(bouts)
  const RuxBout* of(std::string_view rid) const;
};

/// A player's teams: hero ids by round, and the substitutes as "14".
using RuxForms = std::map<std::string, std::vector<std::string>>;

/// One list of one evening: who is on it, and how far they have come.
struct RuxEvening {
  struct Entrant {
    std::string rid;
    // Average combat of the player's heroes.
    double strength = 0;
    int points = 0, wins = 0, loses = 0;
    // A neighbour on whom players can bet. No real player takes this place.
    bool listed = false;
    // The teams of a real player; empty for neighbours, whose teams are worked out.
    RuxForms forms;
    // Rounds whose rewards were taken.
    std::vector<int> opened;
    FIELDS(rid, strength, points, wins, loses, listed, forms, opened)
  };
  struct Bet {
    std::string who, on;
    // The stake: 0 for the small one, 1 for the big one.
    int type = 0;
    // How many stakes the bet brings if it is right.
    double odd = 0;
    FIELDS(who, on, type, odd)
  };

  std::int64_t day = 0;
  std::vector<Entrant> entrants;
  std::vector<Bet> bets;
  // The last round whose pairs are known, and the last round that was fought.
  int round = 0, fought = 0;
  // Whether all rounds are over, and whether rewards that nobody took were mailed.
  bool over = false, closed = false;
  // Role ids of all players, the best first.
  std::vector<std::string> places;
  // Role ids of the eight who have come to the last rounds.
  std::vector<std::string> eight;
  // Debug operations may let the evening run at another time and speed: since `real` (server seconds) it has counted
  // from `played` (seconds of the day).
  std::int64_t real = 0, played = 0;
  double speed = 1;
  FIELDS(day, entrants, bets, round, fought, over, closed, places, eight, real, played, speed)

  const Entrant* find(std::string_view rid) const;
  Entrant* find(std::string_view rid) { return const_cast<Entrant*>(std::as_const(*this).find(rid)); }
  /// The player's present place; 0 for players who are not on the list.
  int placeOf(std::string_view rid) const;
  /// The number of real players on the list.
  int people() const;

  /// Role ids of players who fight each other.
  using Pairs = std::vector<std::pair<std::string, std::string>>;
  /// Pairs for the next round: players with about equal points, who have not met before if that is possible. `lot`
  /// decides the order of players with equal points.
  Pairs pairUp(const std::vector<const RuxRound*>& before, const std::function<double()>& lot) const;
  /// Pairs of the last eight: the first against the eighth, and so on.
  Pairs pairEight() const;
  /// Adds the points, victories and defeats of a round, and sorts the places anew.
  void count(const RuxRound& round);
  /// Sorts the last eight by how far they have come in `finals`.
  void rankEight(const std::vector<const RuxRound*>& finals);
};

/// Teams of one hero for each of the first rounds, and of three for each of the last, so that no hero fights more often
/// than necessary. `best` are the player's heroes, the strongest first: where some have to fight again, it is these.
/// `lot` decides who fights earlier. Rounds before `from` stay as they are in `forms`.
RuxForms arrangeForms(const std::vector<std::string>& best, const std::function<double(const std::string&)>& lot,
                      RuxForms forms = {}, int from = 1);

}  // namespace qel
