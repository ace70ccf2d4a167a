/*
 * Builds the game by reading its row of "MiniJumpPoint" once, which "Point" names in the row that
 * the base class has already loaded.
 */
#include "qel/gameplay/minigame/model/ClubJumpGame.h"

#include "config/ConfigReader.h"

namespace qel {

ClubJumpGame::ClubJumpGame(World& world, std::string id)
    : BasicClubGame(world, std::move(id)),
      _point(readFields<MiniJumpPoint>(world.config().requireRow<"MiniJumpPoint">(getConfig()["Point"].view()))) {}

}  // namespace qel
