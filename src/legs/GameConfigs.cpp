/*
 * Fills the switches from the table, each row's "content" under the row's name.
 */
#include "legs/GameConfigs.h"

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

GameConfigs::GameConfigs(World& world) {
  for (const auto& [name, row] : world.config().getDataTable("GameConfigs").members()) set(name, row["content"]);
}

}  // namespace qel
