#pragma once

/// What client and server say to each other about the World Stage.
///
///   player.crossArena {
///     season       ArenaSeason: the one that all this belongs to
///     matrix       the layout of its teams
///     stage        the grade, a row of "CrossArenaRank", and
///     rankInStage  the place in it, as they were told last
///     highest      the best grade of this season
///     winTimes     victories in a row within the grade
///     totalTimes   fights of this season
///     times        challenges left today
///     paid         those of them that were bought: they last until they are used
///     bought       how many were bought today
///     score        of today
///     boxes        {score: 1}   opened today
///     grades       {grade: 1}   rewards taken for having reached it: once for good
///     town         1 when this season's reward for the whole town is taken
///     boosts       cheers left today
///     beaten       1 when somebody attacked since the reports were read
///     declareText, headImg}
///
/// Everybody is told as an ArenaReport::Side, whose `rank` counts within the grade `stage`. What a request answers with
/// as "the stage" is {size, rivals: the highest first, own, best: the first of our town, members: the first three,
/// popularity: {rid: number}}. What is no longer so is refused as in protocol/arena.h.
namespace qel::protocol::crossarena {

enum Opcode : int {
  kCrossArenaData = 14401,     // {} -> the stage
  kRefreshRivals = 14402,      // {} -> the stage with other rivals
  kBuyChallengeTimes = 14403,  // {}: one
  kReports = 14405,            // {} -> {reports, great}: [ArenaReport]; they count as read
  kChangeSlogan = 14410,       // {declareText} -> {declareText}
  kEnterBattle = 14412,        // {rivalId, rivalRank}, or {reportId}: that rival again -> the stage, fight: ArenaFight
  kScoreReward = 14413,        // {score} -> {rewards}
  kAllScoreRewards = 14414,    // {} -> {rewards}
  kRankReward = 14415,         // {rankId: grade} -> {rewards}
  kAllRankRewards = 14416,     // {} -> {rewards}
  kServerReward = 14417,       // {} -> {rewards}: what the best of the town has earned for everybody
  kReportData = 14419,         // {reportId} -> {fight: ArenaFight}
  kBoost = 14420,              // {cheeredId} -> {rewards, popularity}
  kChangeHeadImg = 14423,      // {headImg}
};

enum Push : int {
  kPushNewReport = 2301,   // somebody attacked the player
  kPushRankChange = 2304,  // {stage, rankInStage}: and won
};

}  // namespace qel::protocol::crossarena
