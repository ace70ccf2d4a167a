#pragma once

#include <string_view>

/// What client and server say to each other about the Arena and the Camp Arena. Requests of the Camp Arena have
/// {arenaType: "groupArena"} besides.
///
///   player.arena, player.groupArena {
///     season     the number of the one that all this belongs to
///     seasonId   its row
///     tip        the season whose rule was read
///     matrix     the layout of its teams
///     times      challenges left today
///     paid       those of them that were bought: they last until they are used
///     bought     how many were bought today
///     score      of today
///     boxes      {score: 1}   opened today
///     best       the best place after a fight of this season
///     yesterday  the place with which the day began
///     steps      {place: 1}   rewards taken for having come so far
///     prize      {seasonId, rank}   what a season's end has left to be taken
///     worships   {rid: 1}     bows of today
///     beaten     1 when somebody attacked since the reports were read
///     declareText, headImg}
///
/// Everybody is told as an ArenaReport::Side. What a request answers with as "the arena" is
///   {season: ArenaSeason, resting, rank, size, rivals, members: the first three, own}
namespace qel::protocol::arena {

inline constexpr std::string_view kGroupArenaType = "groupArena";

enum Opcode : int {
  kMyRank = 10013,                // {} -> {rank, resting}
  kArenaData = 11301,             // {} -> the arena
  kChallenge = 11302,             // {rival: place, rid} -> the arena, fight: ArenaFight
  kRefreshPlayer = 11303,         // {} -> the arena with other rivals
  kBuyChallengeTimes = 11304,     // {times, useTicket}
  kGetScoreReward = 11305,        // {score} -> {rewards}
  kGetRankReward = 11306,         // {rank} -> {rewards}
  kChangeDeclare = 11307,         // {declareText}
  kGetSeasonReward = 11309,       // {} -> {rewards}
  kArenaReport = 11310,           // {} -> {reports: [ArenaReport], great: the same of today's best}; they count as read
  kGiveThumbsUp = 11317,          // {reportId}: of a great one -> {hearts}
  kOffTip = 11312,                // {}: the season's rule was read
  kReport = 11313,                // {reportId} -> {fight: ArenaFight}
  kAutoEmbattleTeam = 11314,      // {} -> {team}: the strongest; it is saved
  kChangePlayerImage = 11315,     // {headImg}
  kArenaWipe = 11318,             // {rival: place, rid} -> as kChallenge, without a fight
  kArenaWorship = 11319,          // {rank, rid} -> {rewards}
  kArenaRevenge = 11320,          // {reportId} -> as kChallenge
  kGetAllScoreReward = 11321,     // {} -> {rewards}
  kGetAllOnekeyWorship = 11322,   // {} -> {rewards}: bows before the first three
  kGetAllOnekeyStronger = 11323,  // {} -> as kArenaWipe, with all tries that are left; wins: how many
  // --- camps
  kQueryGroups = 13901,     // {} -> {groups: [{id, count}], recommended}
  kEnterGroup = 13902,      // {groupId}: once, and for good
  kRandomJoin = 13903,      // {} -> {groupId}: into the smallest
  kQueryBroadCast = 13904,  // {} -> {joined: [{nickname, groupId}]}: the latest
};

/// {arenaType}: somebody has beaten the player.
inline constexpr int kPushBeaten = 1901;

enum ResultCode : int {
  kRivalsChanged = 10714,   // the rival stands elsewhere by now; nothing was paid
  kArenaChanged = 10715,    // the season rests, or another one has begun
  kFightForgotten = 10716,  // the rules have changed since: it would end otherwise today
};

}  // namespace qel::protocol::arena
