/*
 * Jumps when the target is behind, otherwise runs level by level, then closes the last gap by
 * fifths.
 */
#include "qel/gameplay/hero/controller/ExpBar.h"

#include <algorithm>

namespace qel {

ExpBar::Step ExpBar::follow(const HeroGrowth::ExpResult& target, std::int64_t need) {
  constexpr int kFramesPerLevel = 9;
  if (level > target.level || (level < target.level && need <= 0)) {
    *this = {target.level, target.exp};
    return Step::Moves;
  }
  if (level < target.level) {
    // Three levels behind gives 9 - 3 = 6 frames for this level; from seven behind on, it stays at
    // 2.
    const int frames = std::max(kFramesPerLevel - (target.level - level), 2);
    exp += std::max<std::int64_t>(need / frames, 1);
    if (exp < need) return Step::Moves;
    exp = 0;
    ++level;
    return Step::LevelUp;
  }
  if (exp == target.exp) return Step::Rests;
  exp = target.exp < exp ? target.exp : exp + std::max<std::int64_t>((target.exp - exp) / 5, 1);
  return Step::Moves;
}

}  // namespace qel
