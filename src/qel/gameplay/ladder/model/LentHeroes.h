#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/Value.h"
#include "config/RowOf.h"

namespace qel {

class World;

/// The Ladder's own heroes, rows of "RTPKHeroBase": everybody gets the same, equally strong.
class LentHeroes {
 public:
  explicit LentHeroes(World& world) : _world(world) {}

  const std::vector<std::string>& all() const;
  /// The row of a lent hero; null for an unknown id.
  RowOf<"RTPKHeroBase"> row(std::string_view id) const;
  std::string heroOf(std::string_view id) const { return row(id)["HeroBase"].text(); }
  std::string nameOf(std::string_view id) const;

  /// Sorts heroes for a team's places: tanks, damage dealers, then the others; in each group the strongest first.
  std::vector<std::string> sortedForTeam(std::vector<std::string> heroes) const;
  /// Sorts heroes for the bench, the strongest first.
  std::vector<std::string> sortedForBench(std::vector<std::string> heroes) const;
  /// A hero from `free` for a player who doesn't choose in time: two tanks first, then anybody. `chosen` are the heroes
  /// that he has already, `random` is any number from 0.
  std::string choose(const std::vector<std::string>& chosen, const std::vector<std::string>& free, int random) const;

  /// One side of the match in the form that battles take. `waves` is {"1": hero, ...}; `player` is {rid, nickname,
  /// headImg, level}; `strategy` says how the computer plays this side; `energy` is added to what both sides begin
  /// with.
  Value side(const Value& player, const Value& waves, const Value& strategy, double energy) const;

 private:
  Value fighter(std::string_view id, const Value& strategy) const;
  World& _world;
};

}  // namespace qel
