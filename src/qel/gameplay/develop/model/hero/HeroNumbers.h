#pragma once

#include <cstdint>

#include "common/Value.h"

namespace qel {

class Hero;

/// The numbers by which players judge a hero.
struct HeroNumbers {
  std::int64_t combat = 0, health = 0, attack = 0, defence = 0;
  // The chance of a critical hit: 0.05 for 5%.
  double critical = 0;

  static HeroNumbers of(const Hero& hero);
  /// The numbers after a change, written as the server sends it: {level: 12}, {equips: {H002_E1: {star: 3}}}.
  static HeroNumbers with(const Hero& hero, const Value& change);
};

}  // namespace qel
