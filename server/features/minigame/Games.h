#pragma once

#include "server/features/minigame/MiniGames.h"

namespace qel {

// What the server knows of each game besides what all share.
MiniGames::Game hop();
MiniGames::Game kites();
MiniGames::Game darts();

}  // namespace qel
