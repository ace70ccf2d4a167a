#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "qel/gameplay/develop/model/GrowthStep.h"

namespace qel {

class Hero;

/// How heroes grow: what each step takes, when it is allowed, and what comes out. The screens ask it what to offer, the
/// server what to accept.
class HeroGrowth {
 public:
  explicit HeroGrowth(World& world) : _world(world) {}

  /// The data of a hero that has just arrived.
  Value newHero(std::string_view heroId) const;
  /// Snippets that make a hero, and how many one gives that the player already has.
  Amount composeCost(std::string_view heroId) const;
  Amount doubleWorth(std::string_view heroId) const;

  /// From a level to the next; 0 at the last one.
  std::int64_t needExp(int level) const;
  /// The level up to which a hero may grow: the player's own, some more with special cocoa.
  int levelLimit(bool specialItems) const;
  struct Fed {
    int level = 1;
    std::int64_t exp = 0;
    // For later: the limit did not let it in.
    std::int64_t pool = 0;
  };
  Fed fed(const Hero& hero, std::int64_t exp, int levelLimit) const;
  /// The experience of items with the player's bonus on it.
  std::int64_t extraExp(std::int64_t exp) const;
  /// What all the ordinary cocoa in the bag gives.
  std::int64_t expInBag() const;

  /// The next quality, or 0 at the last one.
  int nextQuality(int quality) const;
  /// That the hero needs for it.
  int levelForQuality(const Hero& hero) const;
  GrowthStep qualityStep(const Hero& hero) const;
  /// What the next quality changes in the player's data, by its paths. It also brings those of the hero's own Shadows
  /// whose slots it opens.
  std::vector<std::pair<std::string, Value>> nextQualityChanges(const Hero& hero) const;
  /// From a quality to the next.
  Amounts qualityCosts(const Hero& hero, int quality) const;
  /// Own Snippets first; then those that fit every hero of the rarity, unless the player has locked them.
  GrowthStep starStep(const Hero& hero) const;

  /// From a level of any skill to the next.
  std::int64_t skillGold(std::string_view heroId, int level) const;
  /// `times` levels at once; fewer when the hero's level stops them.
  GrowthStep skillStep(const Hero& hero, std::string_view slotId, int times = 1) const;
  GrowthStep skillUnlock(const Hero& hero, std::string_view slotId) const;
  /// The cheapest way to raise the lowest skills together by up to `times` levels: the new levels by slot.
  struct QuickSkills {
    std::vector<std::pair<std::string, int>> levels;
    Amounts costs;
  };
  QuickSkills quickSkills(const Hero& hero, int times) const;

  GrowthStep innerPoint(const Hero& hero, int index) const;

 private:
  World& _world;
};

}  // namespace qel
