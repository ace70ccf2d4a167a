#pragma once

#include <string>
#include <string_view>

/// What client and server say to each other about the games of the Fairground.
///
///   player.playerClub.playerMGsInfo.playerClubMGs {id, a row of "ClubGame":
///     used, extraTimes (plays of today, and those bought), dailyReward {code: amount}
///     nextFree: the last play was cut off, and is begun again for nothing
///     dailyHighScore, dailyTotalScore, weeklyHighScore, weeklyTotalScore, historyHighScore, historyHighStage
///     week: the game day with which the week of these scores began
///     everKillBoss, weeklyRewardedScore {score: true}
///     club {times, scoreBuff, limit {code: amount}}: what the player's club adds}
///
/// Games that visit for some days are activities: protocol/activity.h has their data, and the operations below begin,
/// buy, report and claim there.
///
/// A play begins and ends on the server's clock. What a report holds besides is its game's to say: `params` of hop are
/// {score, isWin, floor}, of the kite fight {score, isWin, rewards {row of "Reward": times}}, of darts {count, rewards
/// [{type, code, amount}]}.
namespace qel::protocol::minigame {

inline const std::string kClubGames = "player.playerClub.playerMGsInfo.playerClubMGs.";
/// Of all games together, today.
inline const std::string kPrizesLeft = "player.playerClub.playerMGsInfo.prizesLeft";

enum Opcode : int {
  kInfo = 12341,      // {game} -> the game's data
  kStart = 12342,     // {game} -> {seed, free}: free when the last play was cut off and is played again
  kFinish = 12343,    // {game, params} -> {score, reward [{id, num}], best, record}
  kSweep = 12344,     // {game} -> its data, score, reward
  kBuyTimes = 12345,  // {game}
  kCustom = 12346,    // {game, params {op ...}} -> {reward}: "week" {score}, "task" {taskId}, "sweepBest"
  kRanks = 12347,     // {game, start, end} -> a page of protocol/rank.h
};

/// A point of the campaign that is a game. It is won once somebody has got through; each star stays.
enum StageOpcode : int {
  kEnterMiniGame = 12348,   // {pointId} -> {seed}
  kFinishMiniGame = 12349,  // {pointId, params} -> {score, stars, reward [{id, num}], best, record}
};

/// Hoops hand in their score and ask for their board by requests of their own.
enum CircusOpcode : int {
  kCircusRank = 12303,    // {activityId, start, end} -> a page of protocol/rank.h
  kCircusResult = 12304,  // {activityId, score, ended} -> as 103
};

/// "doActivityType" of the games that visit. 101 answers {seed, free}, 103 {score, reward, best, record}.
enum Operation : int {
  kBegin = 101,
  kBuy = 102,
  kResult = 103,         // the report itself
  kGetReward = 104,      // {taskId} -> {reward}
  kBuyAndBegin = 105,    // -> {seed, free}
  kGetCumulative = 106,  // {taskId} -> {reward}
  kRunnerBegin = 131,    // as 101
};

enum Refusal : int {
  kNoOpenPlay = 20701,
  kImpossibleScore = 20702,
  kNoPlaysLeft = 20703,
  kStallGone = 20704,
  kNotReached = 20705,
  kNoPrizesLeft = 20706,
};

}  // namespace qel::protocol::minigame
