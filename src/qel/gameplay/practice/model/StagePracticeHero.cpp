/*
 * Ties the id of a practice hero to its row in the "StageEnemy" table.
 */
#include "qel/gameplay/practice/model/StagePracticeHero.h"

#include "config/ConfigReader.h"
#include "legs/World.h"

namespace qel {

// Looks the row up by _id, because the parameter has been moved from. _id must therefore be
// declared before _config.
StagePracticeHero::StagePracticeHero(World& world, std::string id)
    : _id(std::move(id)), _config(world.config().row<"StageEnemy">(_id)) {}

}  // namespace qel
