#pragma once

#include <string>
#include <vector>

#include "protocol/Ask.h"

/// What client and server say to each other about the games of the Fairground.
///
///   player.playerClub.playerMGsInfo.playerClubMGs {id, a row of "ClubGame":
///     used, extraTimes (plays of today, and those bought), dailyReward {code: amount}
///     nextFree: the last play was interrupted, so the next one is free
///     dailyHighScore, dailyTotalScore, weeklyHighScore, weeklyTotalScore, historyHighScore, historyHighStage
///     week: the game day with which the week of these scores began
///     everKillBoss, weeklyRewardedScore {score: true}
///     club {times, scoreBuff, limit {code: amount}}: what the player's club adds}
///
/// Games that are only there for some days are activities: protocol/activity.h has their data, and the operations below
/// begin, buy, report and claim there.
///
/// The server measures the time between the beginning and the end of a play. What `params` of a report hold depends on
/// the game: for Hop {score, isWin, floor}, for the kite fight {score, isWin, rewards {row of "Reward": times}}, for
/// darts {count, rewards [{type, code, amount}]}.
namespace qel::protocol::minigame {

inline const std::string kClubGames = "player.playerClub.playerMGsInfo.playerClubMGs.";
/// How many prizes the player can still win today, in all games together.
inline const std::string kPrizesLeft = "player.playerClub.playerMGsInfo.prizesLeft";

/// A request about one of the games that are always there.
struct GameRequest {
  // A row of "ClubGame"
  std::string game;
  FIELDS(game)
};
/// `free` is true when the last play was interrupted and is played again.
struct BegunGame {
  int seed = 0;
  bool free = false;
  FIELDS(seed, free)
};
struct GameReport {
  std::string game;
  Value params;
  FIELDS(game, params)
};
struct WonReward {
  std::string id;
  std::int64_t num = 0;
  FIELDS(id, num)
};
struct PlayedGame {
  int score = 0;
  std::vector<WonReward> reward;
  int best = 0;
  bool record = false;
  // The part of the score that comes from the club's technology.
  int bonus = 0;
  FIELDS(score, reward, best, record, bonus)
};
struct GamePage {
  std::string game;
  Count start, end;
  FIELDS(game, start, end)
};
// The reply is the player's data of the game: `playerClubMGs` at the top of this file.
inline constexpr Ask<GameRequest, Value> kInfo{12341};
inline constexpr Ask<GameRequest, BegunGame> kStart{12342};
inline constexpr Ask<GameReport, PlayedGame> kFinish{12343};
// The server plays for the player. The reply is the player's data of the game, with score and reward besides.
inline constexpr Ask<GameRequest, Value> kSweep{12344};
inline constexpr Ask<GameRequest> kBuyTimes{12345};
/// `params` is {op "week", score} or {op "task", taskId} to claim a reward of the kite fight; the reply is {reward}.
/// For Hop it is {op "sweepBest"}: the server plays up to the player's best roof; the reply is {score, reward}.
inline constexpr Ask<GameReport, Value> kCustom{12346};
// The reply is a page as in protocol/rank.h.
inline constexpr Ask<GamePage, Value> kRanks{12347};

/// A point of the campaign that is a minigame. It is passed once the player has got through, and its stars are kept.
struct PointRequest {
  std::string pointId;
  FIELDS(pointId)
};
struct BegunPoint {
  int seed = 0;
  FIELDS(seed)
};
struct PointReport {
  std::string pointId;
  Value params;
  FIELDS(pointId, params)
};
struct PlayedPoint {
  int score = 0, stars = 0;
  std::vector<WonReward> reward;
  int best = 0;
  bool record = false;
  FIELDS(score, stars, reward, best, record)
};
inline constexpr Ask<PointRequest, BegunPoint> kEnterMiniGame{12348};
inline constexpr Ask<PointReport, PlayedPoint> kFinishMiniGame{12349};

/// The game of hoops reports its score and asks for its ranking with requests of its own.
struct HoopsPage {
  std::string activityId;
  Count start, end;
  FIELDS(activityId, start, end)
};
struct HoopsReport {
  std::string activityId;
  int score = 0;
  bool ended = false;
  FIELDS(activityId, score, ended)
};
// The reply is a page as in protocol/rank.h.
inline constexpr Ask<HoopsPage, Value> kCircusRank{12303};
inline constexpr Ask<HoopsReport, PlayedGame> kCircusResult{12304};

/// "doActivityType" of the games that are only there for some days, as an activity. 101 answers {seed, free}, 103
/// {score, reward, best, record}.
enum Operation : int {
  kBegin = 101,
  kBuy = 102,
  // The parameters are the report itself.
  kResult = 103,
  // {taskId} -> {reward}
  kGetReward = 104,
  // -> {seed, free}
  kBuyAndBegin = 105,
  // {taskId} -> {reward}
  kGetCumulative = 106,
  // The same as kBegin.
  kRunnerBegin = 131,
};

enum ResultCode : int {
  kNoOpenPlay = 20701,
  kImpossibleScore = 20702,
  kNoPlaysLeft = 20703,
  kGameGone = 20704,
  kNotReached = 20705,
  kNoPrizesLeft = 20706,
};

}  // namespace qel::protocol::minigame
