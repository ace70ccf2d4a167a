#include "qel/gameplay/minigame/model/breakout/Breakout.h"

#include <algorithm>

#include "common/Value.h"
#include "config/ConfigReader.h"

namespace qel {

void Breakout::addRage(int amount) { _curUniquRage = std::max(0, _curUniquRage + amount); }

int Breakout::scoreOf(ConfigReader& config, const std::map<std::string, int>& kills) {
  int score = 0;
  for (const auto& [enemy, count] : kills)
    score += count * static_cast<int>(config.getRecordById("MiniBreakEnemy", enemy)["Score"].integer());
  return score;
}

}  // namespace qel
