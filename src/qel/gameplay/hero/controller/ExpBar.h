#pragma once

#include <cstdint>

#include "qel/gameplay/develop/model/hero/HeroGrowth.h"

namespace qel {

/// The level and the experience that the bar on the screen shows. Frame by frame they come closer to the hero's own.
struct ExpBar {
  int level = 1;
  std::int64_t exp = 0;

  enum class Step { Rests, Moves, LevelUp };
  /// Moves the bar for one frame: the further it is behind, the faster. `need`: experience from the shown level to the
  /// next; 0 at the highest.
  Step follow(const HeroGrowth::ExpResult& target, std::int64_t need);
};

}  // namespace qel
