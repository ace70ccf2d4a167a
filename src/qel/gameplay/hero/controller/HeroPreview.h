#pragma once

#include <cstdint>

#include "common/Value.h"

namespace qel {

class Hero;

/// The numbers by which players judge a hero.
struct HeroNumbers {
  std::int64_t combat = 0, health = 0, attack = 0, defence = 0;
  double critical = 0;  // a share

  static HeroNumbers of(const Hero& hero);
  /// As they would be with these fields of the hero changed: {level: 12}. Nothing stays changed.
  static HeroNumbers with(Hero& hero, const Value& change);
};

}  // namespace qel
