#pragma once

#include <cstdint>

#include "qel/gameplay/develop/model/hero/HeroGrowth.h"

namespace qel {

/// The level and the experience that the bar on the screen shows. They move towards what the hero has got.
struct ExpBar {
  int level = 1;
  std::int64_t exp = 0;

  enum class Step { Rests, Moves, LevelUp };
  /// Moves by one frame, the faster the further it is behind. `need`: experience from the shown level to the next.
  Step follow(const HeroGrowth::ExpResult& target, std::int64_t need);
};

}  // namespace qel
