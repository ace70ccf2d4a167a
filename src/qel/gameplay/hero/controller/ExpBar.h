#pragma once

#include <cstdint>

#include "qel/gameplay/develop/model/hero/HeroGrowth.h"

namespace qel {

/// The level and the bar on the screen, which run after what has been fed.
struct ExpBar {
  int level = 1;
  std::int64_t exp = 0;

  enum class Step { Rests, Moves, LevelUp };
  /// One frame. `need` leads from the shown level to the next; the further it is behind, the faster it runs.
  Step follow(const HeroGrowth::Fed& target, std::int64_t need);
};

}  // namespace qel
