#pragma once

#include <optional>

#include "qel/gameplay/arena/model/ArenaReport.h"

namespace qel {

class Contest;
class PlayerData;
class Server;
struct ContestFight;

/// A fight of a contest as the client's cards and lists show it. `path` names the arena's part of a player's data
/// ("arena"), which may hold a head and a motto of their own.
ArenaReport arenaReport(Server& server, const ContestFight& fight, std::string_view path);

/// Anybody as the arena shows them, without a fight; with a team, if there is one to be met.
ArenaReport::Side arenaSide(Server& server, std::string_view roleId, std::string_view path, const Value& team = {});
std::vector<ArenaReport::Hero> arenaHeroes(const Value& team, const Value& left = {});

/// Keeps a person's fight among the best of today, if it was for a place high enough.
void noteGreatFight(Server& server, const Contest& order, const ContestFight& fight);
/// The best of today: what people fought, the highest places first, then the town's. More than a list shows, as one
/// that was opened earlier has others.
std::vector<ContestFight> greatFights(Server& server, Contest& order);

/// The player's own are new until this was asked once.
ArenaReportLists arenaReports(Server& server, Contest& order, PlayerData& player, std::string_view path);
/// One of them.
std::optional<ContestFight> findReport(Server& server, Contest& order, const PlayerData& player,
                                       std::string_view reportId);
/// One of the player's own for the chat, as ChatShares::Reports wants it.
Value shownReport(Server& server, const Contest& order, const PlayerData& player, std::string_view reportId);

}  // namespace qel
