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

  /// The data of a new hero.
  Value newHero(std::string_view heroId) const;
  /// The pieces that make a hero.
  Amount composeCost(std::string_view heroId) const;
  /// The pieces that the player gets in place of a hero already owned.
  Amount piecesForOwned(std::string_view heroId) const;
  /// How many pieces an owned hero still takes: those of the next star, and after the last star those of all masks that
  /// are missing.
  struct PiecesNeeded {
    std::int64_t amount = 0;
    bool forStar = false;
  };
  PiecesNeeded piecesNeeded(const Hero& hero) const;

  /// Experience from a level to the next; 0 at the highest level.
  std::int64_t needExp(int level) const;
  /// The level up to which a hero may grow: the player's own, some more with special exp items.
  int levelLimit(bool specialItems) const;
  struct ExpResult {
    int level = 1;
    std::int64_t exp = 0;
    // Experience beyond the level limit, kept for later.
    std::int64_t pool = 0;
  };
  ExpResult afterExp(const Hero& hero, std::int64_t exp, int levelLimit) const;
  /// The experience of items with the player's bonus on it.
  std::int64_t extraExp(std::int64_t exp) const;
  /// The experience that all normal exp items in the bag give.
  std::int64_t expInBag() const;

  /// The next quality; 0 at the highest quality.
  int nextQuality(int quality) const;
  /// The level that a hero of this quality needs for the next one.
  int levelForQuality(int quality) const;
  GrowthStep qualityStep(const Hero& hero) const;
  /// What the next quality changes in the player's data: pairs of a path and its new value. Slots that open with a
  /// fixed soul also give the player this soul.
  std::vector<std::pair<std::string, Value>> nextQualityChanges(const Hero& hero) const;
  /// The price from `quality` to the next.
  Amounts qualityCosts(const Hero& hero, int quality) const;
  /// Takes the hero's own pieces first, then those for every hero of the rarity, unless the player has locked them.
  GrowthStep starStep(const Hero& hero) const;

  /// The gold from `level` of any skill to the next.
  std::int64_t skillGold(std::string_view heroId, int level) const;
  /// `times` levels at once; refused when the hero's level doesn't allow all of them.
  GrowthStep skillStep(const Hero& hero, std::string_view slotId, int times = 1) const;
  GrowthStep skillUnlock(const Hero& hero, std::string_view slotId) const;
  /// Raises the hero's skills evenly, the lowest first, each by up to `times` levels, as far as the bag can pay.
  /// `levels` has the new levels by slot.
  struct QuickSkills {
    std::vector<std::pair<std::string, int>> levels;
    Amounts costs;
  };
  QuickSkills quickSkills(const Hero& hero, int times) const;

  /// Opens point `index`, from 1, of the hero's page of inner attributes.
  GrowthStep innerPoint(const Hero& hero, int index) const;

 private:
  World& _world;
};

}  // namespace qel
