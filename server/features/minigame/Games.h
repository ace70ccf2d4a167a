#pragma once

#include "server/features/minigame/MiniGames.h"

namespace qel {

class ClubPlaneGame;
class Neighbour;

// What the server knows of each game besides what all share.
MiniGames::Game hop();
MiniGames::Game kites();
MiniGames::Game darts();
MiniGames::Game proposal();
MiniGames::Game breakout();
MiniGames::Game sarvik();
MiniGames::Game circus();
MiniGames::Game plumber();

/// The activities of the kind "MINIGAME".
void visits(Server& server);
/// The one pick a day, which goes its own way.
void pairs(Server& server);
/// Games on the way of the campaign.
void points(Server& server);
/// What clubs do for the games that are always there: more plays, richer prizes, tasks of the day. That begins with
/// each day, and with the first look of who has joined one; it ends with leaving.
void clubTasks(Server& server);
void takeClubGains(Server& server, PlayerData& player);
/// The best plays of the week among the members, a page of protocol/rank.h; empty for who is in no club.
Value clubBoard(Server& server, PlayerData& player, const std::string& game, int from, int to);
/// {op: "task", taskId} or {op: "week", score}
Answer claimFromClub(Server& server, PlayerData& player, const ClubPlaneGame& kites, const Value& params);

/// What a neighbour has reached at best since a board began: the keen ones on its first evening, all from the second.
double likelyBest(World& world, const std::string& game, const Neighbour& one, std::int64_t since, bool firstDay);

/// The next board or show of a visit, up to the last one.
void nextStep(const MiniGameReport& play, int most);

}  // namespace qel
