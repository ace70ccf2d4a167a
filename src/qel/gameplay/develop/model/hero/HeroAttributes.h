#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "legs/World.h"
#include "qel/gameplay/develop/model/effect/AttrEffect.h"

namespace qel {

class Hero;

/// The one place where a hero's attributes are put together.
///
/// For attack, defence and health, with G = (QualityBaseValue + QualityFactor x level) x (1 + 0.05 x star):
///   1. own value       a = Default + Base + Factor x G                 (and what ADDBASEATTR effects add to it)
///   2. flat effects    (a + c)
///   3. shares          x (1 + b + d)                                   b everywhere, d only in this environment
///   4. flat, only here + f
///   5. rounded down
/// All other attributes: what the hero is born with + a + b, where b counts only in this environment.
///
/// The effects come from, in this order: equipment, refining, skills, souls, relations, inner attributes, potentials;
/// then the player's sects, signets, mask halls and other features (EffectManager); then what other heroes share with
/// a group that this hero belongs to.
class HeroAttributes {
 public:
  using Flags = std::set<std::string, std::less<>>;

  explicit HeroAttributes(World& world);

  const AttrNumbers& numbers(const Hero& hero, std::string_view environment) {
    return result(hero, environment).numbers;
  }
  /// (0.4 x attack + defence + health / 20) x (1 + skill levels + half of what was gained in rates), rounded down.
  double combat(const Hero& hero, std::string_view environment) { return result(hero, environment).combat; }

  /// A hero's own special effects.
  const std::vector<SpecialEffect>& specials(const Hero& hero) { return sources(hero).specials; }
  /// The flags that the hero has gained by growing, besides those of its row.
  const Flags& addedFlags(const Hero& hero) { return sources(hero).addedFlags; }
  /// The special effects of the player and of all heroes.
  const std::vector<SpecialEffect>& allSpecials() {
    collectShared();
    return _allSpecials;
  }

 private:
  struct Result {
    AttrNumbers numbers;
    double combat = 0;
  };
  struct Sources {
    std::vector<AttrEffect> attributes;
    std::vector<SpecialEffect> specials;
    Flags addedFlags;
    std::map<std::string, Result, std::less<>> results;
  };
  void clearOutdated();
  Sources& sources(const Hero& hero);
  void collect(const Hero& hero, Sources& to);
  const Result& result(const Hero& hero, std::string_view environment);
  void collectShared();
  bool fits(const Hero& hero, std::string_view target);
  /// How much of an attribute the hero has by his level, quality and stars. Of all effects, only those of the type
  /// SpecialEffectType::kAddBaseAttr are in it.
  double ownValue(const Hero& hero, std::string_view attrType);

  World& _world;
  std::uint64_t _version = 0;
  std::map<std::string, Sources, std::less<>> _heroes;
  // Effects of the player and of heroes that reach more than one hero.
  std::vector<AttrEffect> _shared;
  std::vector<SpecialEffect> _allSpecials;
  bool _sharedReady = false;
};

}  // namespace qel
