#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// The grades of the World Stage, rows of "CrossArenaRank". One ranking of all players is divided into grades from the
/// top, and the lowest grade holds the rest. How many places a grade has may change with the day of the month.
class CrossArenaGrades {
 public:
  explicit CrossArenaGrades(World& world) : _world(world) {}

  struct Place {
    // A grade and the place in it, from 1.
    int stage = 0, rank = 0;
  };
  /// The grade and place of a position in the whole ranking.
  Place at(int place) const;
  /// The first position of a grade in the whole ranking.
  int firstOf(int stage) const;

  /// The id of the highest grade. Ids count from 1, the lowest one.
  int getTopGradeId() const;
  RowOf<"CrossArenaRank"> row(int stage) const;
  std::string getName(int stage) const;
  /// Places of a grade today.
  int getRankSpace(int stage) const;
  /// The last place of a grade from which a player can fight for the next grade; 0 for the top grade.
  int getPromoteCondition(int stage) const;
  /// The day of the month. Days begin at 05:00, so the first night of a month is day 0.
  int getTodayIsMatchOrderDay() const;

  /// What some places of a grade get, a row of "RankReward".
  struct Band {
    int stage = 0, from = 1, to = 1;
    // A row of "Reward"
    std::string reward;
  };
  /// `field` is "DailyRankReward", "SeasonRankReward" or "BestPlayerReward".
  std::vector<Band> getBands(int stage, std::string_view field) const;
  /// The reward of a place; "" for none.
  std::string getReward(Place place, std::string_view field) const;

 private:
  World& _world;
};

}  // namespace qel
