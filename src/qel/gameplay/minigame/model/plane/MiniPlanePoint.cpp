/*
 * Reads the settings row and then the enemy row that each wave names; emplace keeps one entry for
 * an enemy that several waves share.
 */
#include "qel/gameplay/minigame/model/plane/MiniPlanePoint.h"

#include "config/ConfigReader.h"

namespace qel {

MiniPlanePoint readMiniPlanePoint(ConfigReader& config, std::string_view id) {
  auto point = readFields<MiniPlanePoint>(config.requireRow<"MiniPlanePoint">(id));
  for (const MiniPlanePoint::Wave& wave : point.waves)
    point.enemies.emplace(wave.enemy, readFields<MiniPlaneEnemy>(config.requireRow<"MiniPlaneEnemy">(wave.enemy)));
  return point;
}

}  // namespace qel
