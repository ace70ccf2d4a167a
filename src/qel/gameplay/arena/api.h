#pragma once

/// The arenas for other features: what all of them share, and the screen with a door for each contest. README.md tells
/// how to add an arena.
#include "qel/gameplay/arena/controller/Arenas.h"
#include "qel/gameplay/arena/controller/ContestDoors.h"
#include "qel/gameplay/arena/keys.h"
#include "qel/gameplay/arena/view/ArenaPodium.h"
#include "qel/gameplay/arena/view/ArenaSteps.h"
#include "qel/gameplay/arena/view/ArenaTries.h"
