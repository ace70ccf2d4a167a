/*
 * Keeps the rage of a play from falling below 0 and adds up a score from kills and the enemies'
 * table rows.
 */
#include "qel/gameplay/minigame/model/breakout/Breakout.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "common/Value.h"
#include "config/ConfigReader.h"

namespace qel {

void Breakout::addRage(int amount) { _curUniquRage = std::max(0, _curUniquRage + amount); }

int Breakout::scoreOf(ConfigReader& config, const std::map<std::string, int>& kills) {
  // 64 bits, because a client may report any number.
  std::int64_t score = 0;
  for (const auto& [enemy, count] : kills) score += count * config.row<"MiniBreakEnemy">(enemy)["Score"].integer();
  // A sum that an int can't hold becomes the largest int.
  return static_cast<int>(std::min<std::int64_t>(score, std::numeric_limits<int>::max()));
}

}  // namespace qel
