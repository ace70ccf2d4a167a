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
/// The game of pairs: one pick a day. It doesn't use MiniGames.
void pairs(Server& server);
/// Points of the campaign that are games.
void points(Server& server);
/// What a club adds to the permanent games: more plays, better prizes, daily tasks. A member has it from the next day
/// on, or from the first look at the games, and until leaving the club.
void clubTasks(Server& server);
/// Writes what the player's club adds now into the player's data.
void storeClubGains(Server& server, PlayerData& player);
/// The ranking of the week's best plays in the player's club, as a page of protocol/rank.h; empty without a club.
/// `from` and `to` are places.
Value clubRanking(Server& server, PlayerData& player, const std::string& game, int from, int to);
/// Gives a reward for the club's tasks. `params` is {op: "task", taskId} or {op: "week", score}.
Answer claimClubReward(Server& server, PlayerData& player, const ClubPlaneGame& kites, const Value& params);

/// A neighbour's best score since a board began. On the first day only rich neighbours have one.
double neighbourBest(World& world, const std::string& game, const Neighbour& one, std::int64_t since, bool firstDay);

/// Takes a visiting game to its next level, but not beyond `most`.
void nextStep(const MiniGameReport& play, int most);

}  // namespace qel
