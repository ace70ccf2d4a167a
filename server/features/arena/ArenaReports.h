#pragma once

#include "qel/gameplay/arena/model/ArenaReport.h"

namespace qel {

class Server;
struct ContestFight;

/// A fight of a contest as the client's cards and lists show it. `path` names the arena's part of a player's data
/// ("arena"), which may hold a head and a motto of their own.
ArenaReport arenaReport(Server& server, const ContestFight& fight, std::string_view path);

/// Anybody as the arena shows them, without a fight.
ArenaReport::Side arenaSide(Server& server, std::string_view roleId, std::string_view path);
std::vector<ArenaReport::Hero> arenaHeroes(const Value& team, const Value& left = {});

}  // namespace qel
