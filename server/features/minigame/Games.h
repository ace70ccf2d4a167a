#pragma once

#include "server/features/minigame/MiniGames.h"

namespace qel {

class ClubPlaneGame;
class Neighbour;

// Each function returns what the server knows of one game besides what all games share.
MiniGames::Game hop();
MiniGames::Game kites();
MiniGames::Game darts();
MiniGames::Game proposal();
MiniGames::Game breakout();
MiniGames::Game sarvik();
MiniGames::Game circus();
MiniGames::Game plumber();

/// Registers the activities of the kind "MINIGAME": games that visit for some days.
void visits(Server& server);
/// Registers the game Pairs, which allows one pick a day and doesn't use MiniGames.
void pairs(Server& server);
/// Registers the requests for points of the campaign that are games.
void points(Server& server);
/// Registers what a club adds to the games that are always there: more plays, better prizes, daily tasks. A member has
/// the additions from the next day on, or from the first look at the games, and until leaving the club.
void clubTasks(Server& server);
/// Writes what the player's club adds now into the player's data.
void storeClubGains(Server& server, PlayerData& player);
/// The ranking of the week's best plays in the player's club, as a page of protocol/rank.h; empty without a club.
/// `from` and `to` are places.
Value clubRanking(Server& server, PlayerData& player, const std::string& game, int from, int to);
/// Pays a reward for one of the club's tasks, {op: "task", taskId}, or for the week's sum of scores, {op: "week",
/// score}.
Answer claimClubReward(Server& server, PlayerData& player, const ClubPlaneGame& kites, const Value& params);

/// The best score that a neighbour has reached since `since`, when the ranking began; 0 for none. On the first day only
/// rich neighbours have a score.
double neighbourBest(World& world, const std::string& game, const Neighbour& one, std::int64_t since, bool firstDay);

/// Takes a visiting game to its next level, but not beyond `most`.
void nextStep(const MiniGameReport& play, int most);

}  // namespace qel
