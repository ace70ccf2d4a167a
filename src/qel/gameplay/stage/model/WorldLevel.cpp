/*
 * Turns the player's gap to the world level into a factor for experience. The gap, the two
 * switches and the unlock condition must all allow it, otherwise the factor is 1.
 */
#include "qel/gameplay/stage/model/WorldLevel.h"

#include "config/ConfigReader.h"
#include "legs/GameConfigs.h"
#include "legs/World.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

double worldLevelRate(World& world) {
  const Player& player = world.get<Player>();
  const int behind = player.getWorldLevel() - player.getLevel();
  ConfigReader& config = world.config();
  if (behind <= 0 || config.constant("GlobeLevelOpen").integer() == 0) return 1;
  if (world.get<GameConfigs>().has("closeWorldLevel")) return 1;
  if (!SystemKeeper(world).isConditionReached(config.constant("GlobeLevelUnlock"))) return 1;
  double rate = 1;
  for (const std::string& id : config.getKeysOfTable("GlobeLevelBuff")) {
    const auto row = config.row<"GlobeLevelBuff">(id);
    const Value& range = row["Range"];
    // Both ends count: a range of 5 to 9 fits gaps 5 and 9. If ranges overlap, the later row wins;
    // if none fits, the factor stays 1.
    if (behind >= range.at(0).integer() && behind <= range.at(1).integer()) rate = row["TeamExpRate"].number(1);
  }
  return rate;
}

}  // namespace qel
