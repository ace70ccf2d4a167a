#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// The grades of the World Stage, rows of "CrossArenaRank": all companies stand in one order, which is cut into grades
/// from the top. The lowest holds whoever is left. How many places a grade has may change with the day of the month.
class CrossArenaGrades {
 public:
  explicit CrossArenaGrades(World& world) : _world(world) {}

  struct Place {
    // A grade and the place in it, from 1.
    int stage = 0, rank = 0;
  };
  /// Where the one at that place of the whole order stands today.
  Place at(int place) const;
  /// The first place of a grade, in the whole order.
  int firstOf(int stage) const;

  /// Ids count from 1, the lowest grade.
  int getTopGradeId() const;
  RowOf<"CrossArenaRank"> row(int stage) const;
  std::string getName(int stage) const;
  /// Places of a grade today.
  int getRankSpace(int stage) const;
  /// Whoever stands there or better may fight for the next grade; 0 at the top.
  int getPromoteCondition(int stage) const;
  /// The day of the month, which turns at 05:00: 0 on its first morning.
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
