#pragma once

#include "server/features/minigame/MiniGames.h"

namespace qel {

// What the server knows of each game besides what all share.
MiniGames::Game hop();
MiniGames::Game proposal();
MiniGames::Game breakout();
MiniGames::Game sarvik();
MiniGames::Game circus();
MiniGames::Game plumber();

/// The activities of the kind "MINIGAME".
void visits(Server& server);
/// The one pick a day, which goes its own way.
void pairs(Server& server);
MiniGames::Game kites();
MiniGames::Game darts();

/// The next board or show of a visit, up to the last one.
void nextStep(const MiniGameReport& play, int most);

}  // namespace qel
