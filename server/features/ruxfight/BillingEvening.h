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

// The rounds of an evening. Heroes who wait in the wings, as if for one more, fill gaps.
inline constexpr int kFirstRounds = RuxFightPlan::kFristMatchMaxRound, kLastRound = RuxFightPlan::kLastRound;
inline constexpr int kWings = RuxFightPlan::kOver;

/// Two who meet, and then what came of it.
struct BillingBout {
  // Without teams where somebody had sent nobody.
  ContestFight fight;
  bool over = false;
  // -1 as well when neither had sent anybody.
  int atkWin = -1;
  int atkScore = 0, defScore = 0;
  FIELDS(fight, over, atkWin, atkScore, defScore)
  bool isOf(std::string_view rid) const { return fight.attacker == rid || fight.defender == rid; }
  const std::string& winner() const { return atkWin == 1 ? fight.attacker : fight.defender; }
  const std::string& loser() const { return atkWin == 1 ? fight.defender : fight.attacker; }
  /// With the points that this is worth. `left` is the share of health that each has kept.
  void decide(bool attackerWon, double attackerLeft, double defenderLeft);
};

struct BillingRound {
  std::vector<BillingBout> bouts;
  FIELDS(bouts)
  const BillingBout* of(std::string_view rid) const;
};

/// Whom somebody sends: hero ids by round, and those who wait in the wings as "14".
using BillingForms = std::map<std::string, std::vector<std::string>>;

/// One list of one evening: who is on it, and how far they have come.
struct BillingEvening {
  struct Entrant {
    std::string rid;
    // Of an ordinary hero of his.
    double strength = 0;
    int points = 0, wins = 0, loses = 0;
    // A neighbour on whom one can bet, so nobody takes his place.
    bool listed = false;
    // Of a person
    BillingForms forms;
    // Rounds whose boxes are empty.
    std::vector<int> opened;
    FIELDS(rid, strength, points, wins, loses, listed, forms, opened)
  };
  struct Bet {
    std::string who, on;
    // 0 the small one, 1 the big one.
    int type = 0;
    double odd = 0;
    FIELDS(who, on, type, odd)
  };

  std::int64_t day = 0;
  std::vector<Entrant> entrants;
  std::vector<Bet> bets;
  // The last one whose pairs are known, and the last one that was fought.
  int round = 0, fought = 0;
  bool over = false, closed = false;
  // The best first
  std::vector<std::string> places;
  // Who came through the first rounds.
  std::vector<std::string> eight;
  // A maker may let the evening run at another time and speed: since `real` (server seconds) it has counted from
  // `played` (seconds of the day).
  std::int64_t real = 0, played = 0;
  double speed = 1;
  FIELDS(day, entrants, bets, round, fought, over, closed, places, eight, real, played, speed)

  const Entrant* find(std::string_view rid) const;
  Entrant* find(std::string_view rid) { return const_cast<Entrant*>(std::as_const(*this).find(rid)); }
  /// Of now; 0 for who is not on the list.
  int placeOf(std::string_view rid) const;
  int people() const;

  /// Who meets whom next: equals in points, and nobody twice as long as it can be helped. `lot` orders who has as many.
  using Pairs = std::vector<std::pair<std::string, std::string>>;
  Pairs pairUp(const std::vector<const BillingRound*>& before, const std::function<double()>& lot) const;
  /// The first against the eighth, and so on.
  Pairs pairEight() const;
  /// Adds up what a round has brought, and puts everybody in his place.
  void count(const BillingRound& round);
  /// Of the last eight whoever came further stands higher.
  void rankEight(const std::vector<const BillingRound*>& finals);
};

/// A hero for each of the first rounds, and three for each of the last, so that nobody fights more often than he must.
/// `best` are the player's, the strongest first, who fight again before others do; `lot` tells who comes earlier.
/// Rounds before `from` stay as they are.
BillingForms arrangeForms(const std::vector<std::string>& best, const std::function<double(const std::string&)>& lot,
                          BillingForms forms = {}, int from = 1);
/// How many of the first ten rounds one of so many heroes may fight.
int mostRounds(std::size_t heroes);
/// The same for the last three.
int mostFinals(std::size_t heroes);

}  // namespace qel
