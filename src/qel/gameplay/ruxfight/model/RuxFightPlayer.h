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

/// Whom somebody sends into a round, and how it ended for him: -1 not yet, 0 lost, 1 won.
struct RuxTeam {
  std::vector<RuxHero> heroes;
  std::vector<double> combats;
  int win = -1;
  FIELDS(heroes, combats, win)
};

/// Somebody who takes part, as the server tells of him.
struct RuxFightPlayer {
  std::string rid, nickname, avatar, avatarFrame, clubName;
  int vip = 0, level = 0, online = 0, wins = 0, loses = 0, rank = -1, score = 0;
  double combatSum = 0, energy = 0;
  // Of the present team; of one of the last eight all twelve.
  std::vector<RuxHero> heroes;
  // Of each of them.
  std::vector<double> combats;
  bool isTop8 = false;
  // By round; "14" waits in the wings.
  std::map<std::string, RuxTeam> formInfos;
  FIELDS(rid, nickname, avatar, avatarFrame, clubName, vip, level, online, wins, loses, rank, score, combatSum, energy,
         heroes, combats, isTop8, formInfos)

  /// Takes the fields that are there, and leaves the others.
  void synchronize(const Value& data);
  double getTotalCombat() const;
  /// By round.
  std::map<int, RuxTeam> getFirstTeam() const;
  /// 1 to 3 for the last three rounds, 4 for the wings.
  std::map<int, RuxTeam> getFinalTeam() const;
};

}  // namespace qel
