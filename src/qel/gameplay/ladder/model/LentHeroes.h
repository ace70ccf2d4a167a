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
  // Null for an unknown one.
  RowOf<"RTPKHeroBase"> row(std::string_view id) const;
  std::string heroOf(std::string_view id) const { return row(id)["HeroBase"].text(); }
  std::string nameOf(std::string_view id) const;

  /// Guards first, then those who hit; among these the better ones, then by their ids.
  std::vector<std::string> arranged(std::vector<std::string> heroes) const;
  /// As they wait on the bench: the better ones first.
  std::vector<std::string> sorted(std::vector<std::string> heroes) const;
  /// Whom somebody takes who can't decide: two guards, then whoever comes. `chosen` he has already.
  std::string choose(const std::vector<std::string>& chosen, const std::vector<std::string>& free, int lot) const;

  /// A side of the match as battles take it. `waves` is {"1": hero, ...}; `player` {rid, nickname, headImg, level},
  /// `hand` how the computer would play it, `energy` what both begin with besides.
  Value side(const Value& player, const Value& waves, const Value& hand, double energy) const;

 private:
  Value fighter(std::string_view id, const Value& hand) const;
  World& _world;
};

}  // namespace qel
