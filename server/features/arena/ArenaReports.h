#pragma once

#include <optional>

#include "qel/gameplay/arena/model/ArenaReport.h"

namespace qel {

class Contest;
class PlayerData;
class Server;
struct ContestFight;

/// A fight of a contest in the form that the client's popups and lists show. `path` names the arena's part of a
/// player's data ("arena"), which may have a portrait and a motto for this arena.
ArenaReport arenaReport(Server& server, const ContestFight& fight, std::string_view path);

/// A player or neighbour in the form that the arena's screens show, without a fight. With a `team` it has that team's
/// heroes and combat, too.
ArenaReport::Side arenaSide(Server& server, std::string_view roleId, std::string_view path, const Value& team = {});
std::vector<ArenaReport::Hero> arenaHeroes(const Value& team, const Value& left = {});

/// Stores a real player's fight among the best of today, if it was for a place high enough.
void noteBestFight(Server& server, const Contest& contest, const ContestFight& fight);
/// Today's best fights: first those of real players, the highest places first, then those of neighbours. They are more
/// than a list shows, because a list that was opened earlier may have others.
std::vector<ContestFight> bestFightsOfDay(Server& server, Contest& contest);

/// The player's own fights and the best ones of the day. The player's own fights are new until the first call.
ArenaReportLists arenaReports(Server& server, Contest& contest, PlayerData& player, std::string_view path);
/// A fight from the lists of arenaReports(); empty when it isn't there any more.
std::optional<ContestFight> findReport(Server& server, Contest& contest, const PlayerData& player,
                                       std::string_view reportId);
/// One of the player's own fights for the chat, as ChatShares::Reports wants it.
Value shownReport(Server& server, const Contest& contest, const PlayerData& player, std::string_view reportId);

}  // namespace qel
