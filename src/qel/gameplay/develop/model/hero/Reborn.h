#pragma once

#include <string>
#include <string_view>

#include "common/Value.h"
#include "qel/gameplay/develop/model/GrowthStep.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"

namespace qel {

class Hero;

/// What a hero can undo. Each value is a row of "HeroReborn".
struct HeroRebornType {
  static constexpr std::string_view kHeroExp = "HeroExp";
  static constexpr std::string_view kHeroQuality = "HeroQuality";
  static constexpr std::string_view kHeroSkill = "HeroSkill";
  static constexpr std::string_view kEquipQuality = "EquipQuality";
  // Of one piece
  static constexpr std::string_view kEquipStar = "EquipStar";
  // Of a soul, free of charge.
  static constexpr std::string_view kHeroSoul = "HeroSoul";
};

/// A fresh sheet: one kind of growth is taken back, and what was paid for it comes back. Prices change with effects, so
/// the server writes down what each hero has cost ("paid"); nobody earns by growing cheaply and giving back dearly.
class Reborn {
 public:
  explicit Reborn(World& world) : _world(world) {}

  /// How often this kind may still be done today.
  int getTimes(std::string_view type) const;
  /// What comes back. `equipType` is the piece for kEquipStar, from 1.
  Amounts rewards(const Hero& hero, std::string_view type, int equipType = 1) const;
  /// The cocoa that stands for what a hero is about to learn without any.
  Amounts worthOf(const Hero& hero, const HeroGrowth::Fed& learnt) const;
  /// What it makes of the hero, written as the server sends changes: {level: 1, exp: 0, expPool: 0}.
  Value afresh(const Hero& hero, std::string_view type, int equipType = 1) const;
  /// How strong the hero is then, and what rests, comes off or shrinks with it, in words.
  struct Outlook {
    std::int64_t combat = 0;
    std::string besides;
  };
  Outlook outlook(const Hero& hero, std::string_view type, int equipType = 1) const;
  /// Why this growth can't be taken back at all, in words; "" when it can. Times and price are asked for apart.
  std::string getCheckRebornLimit(const Hero& hero, std::string_view type, int equipType = 1) const;
  /// Everything that counts, for whoever does it.
  GrowthStep step(const Hero& hero, std::string_view type, int equipType = 1) const;

 private:
  World& _world;
};

}  // namespace qel
