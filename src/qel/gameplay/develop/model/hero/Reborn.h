#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"

namespace qel {

class Hero;

/// The kinds of growth that can be taken back. Each value is a row of "HeroReborn".
struct HeroRebornType {
  static constexpr std::string_view kHeroExp = "HeroExp";
  static constexpr std::string_view kHeroQuality = "HeroQuality";
  static constexpr std::string_view kHeroSkill = "HeroSkill";
  static constexpr std::string_view kEquipQuality = "EquipQuality";
  // The stars of one piece of equipment.
  static constexpr std::string_view kEquipStar = "EquipStar";
  // The levels of a soul. The row has the price, and how often a day it is free.
  static constexpr std::string_view kHeroSoul = "HeroSoul";
};

/// Takes one kind of a hero's growth back and returns what was paid for it. Effects change prices, so the server notes
/// what each hero has cost ("paid"). Otherwise a player could grow a hero cheaply and get the full price back.
class Reborn {
 public:
  explicit Reborn(World& world) : _world(world) {}

  /// How often the player may still take this kind of growth back today.
  int getTimes(std::string_view type) const;
  /// What the player gets back. `equipType` is the piece of equipment for kEquipStar, from 1.
  Amounts rewards(const Hero& hero, std::string_view type, int equipType = 1) const;
  /// The exp items that are worth the experience which a hero has gained without items, for example from a stage. They
  /// count as paid, so taking growth back returns them. `after`: the hero's experience after the gain.
  Amounts expItemsWorth(const Hero& hero, const HeroGrowth::ExpResult& after) const;
  /// What taking the growth back changes in the hero's data, written as the server sends changes:
  /// {level: 1, exp: 0, expPool: 0}.
  Value resetChanges(const Hero& hero, std::string_view type, int equipType = 1) const;
  /// The hero's combat after taking the growth back, and in words what else is lost and what stays.
  struct Consequences {
    std::int64_t combat = 0;
    std::string otherLosses;
  };
  Consequences consequences(const Hero& hero, std::string_view type, int equipType = 1) const;
  /// Why there is nothing to take back, in words; "" when there is. The times left and the price are not checked here.
  std::string getCheckRebornLimit(const Hero& hero, std::string_view type, int equipType = 1) const;
  /// The price and all conditions, for screens and server.
  GrowthStep step(const Hero& hero, std::string_view type, int equipType = 1) const;

 private:
  World& _world;
};

}  // namespace qel
