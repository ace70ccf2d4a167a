#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/Fields.h"
#include "common/Value.h"

namespace qel {

/// A hero of Top Billing, as cards show it.
struct RuxHero {
  std::string id;
  int level = 1, star = 0, quality = 0;
  FIELDS(id, level, star, quality)
};

/// A player's heroes for a round with their combat power, and how it ended for him: -1 not yet, 0 lost, 1 won.
struct RuxTeam {
  std::vector<RuxHero> heroes;
  std::vector<double> combats;
  int win = -1;
  FIELDS(heroes, combats, win)
};

/// A player who takes part, as the server tells of him.
struct RuxFightPlayer {
  std::string rid, nickname, avatar, avatarFrame, clubName;
  int vip = 0, level = 0, online = 0, wins = 0, loses = 0, rank = -1, score = 0;
  double combatSum = 0, energy = 0;
  // The heroes of the present team; for one of the last eight players, those of all four teams.
  std::vector<RuxHero> heroes;
  // The combat power of each of these heroes.
  std::vector<double> combats;
  bool isTop8 = false;
  // Teams by round, "1" to "13"; "14" are the substitutes.
  std::map<std::string, RuxTeam> formInfos;
  FIELDS(rid, nickname, avatar, avatarFrame, clubName, vip, level, online, wins, loses, rank, score, combatSum, energy,
         heroes, combats, isTop8, formInfos)

  /// Takes the fields that are there, and leaves the others.
  void synchronize(const Value& data);
  double getTotalCombat() const;
  /// The teams of the first ten rounds, by round.
  std::map<int, RuxTeam> getFirstTeam() const;
  /// The teams of the last three rounds as 1 to 3, and the substitutes as 4.
  std::map<int, RuxTeam> getFinalTeam() const;
};

}  // namespace qel
