#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/arena.h"

namespace qel {
struct CrossArenaAfterFight;
struct CrossArenaNow;
}  // namespace qel

/// What client and server say to each other about the World Stage.
///
///   player.crossArena {
///     season       the ArenaSeason that all this belongs to
///     matrix       the layout of the season's teams
///     stage        the grade, a row of "CrossArenaRank", as the player was last told
///     rankInStage  the place within the grade, as the player was last told
///     highest      the best grade of this season
///     winTimes     victories in a row within the grade
///     totalTimes   fights of this season
///     times        challenges left today
///     paid         how many of them were bought: those last until they are used
///     bought       challenges bought today
///     score        today's score
///     boxes        {score: 1}   score rewards taken today
///     grades       {grade: 1}   rewards taken for reaching that grade, which each player gets only once
///     town         1 when the player has taken this season's reward for all players of the server
///     boosts       how many times the player can still cheer for others today
///     beaten       1 when somebody has beaten the player since he last read the reports
///     declareText, headImg}
///
/// Requests about something that has changed meanwhile are refused with the codes of protocol/arena.h.
namespace qel::protocol::crossarena {

using develop::Given;

inline constexpr Ask<Nothing, CrossArenaNow> kCrossArenaData{14401};
/// Proposes other rivals.
inline constexpr Ask<Nothing, CrossArenaNow> kRefreshRivals{14402};
/// Buys one challenge.
inline constexpr Ask<> kBuyChallengeTimes{14403};

/// The rival as the player saw him, or the report of a fight whose other side is challenged again.
struct ChallengedRival {
  std::optional<std::string> rivalId;
  std::optional<int> rivalRank;
  std::optional<std::string> reportId;
  FIELDS(rivalId, rivalRank, reportId)
};
inline constexpr Ask<ChallengedRival, CrossArenaAfterFight> kEnterBattle{14412};

/// The reports; they count as read from then on.
inline constexpr Ask<Nothing, ArenaReportLists> kReports{14405};
struct OneReport {
  std::string reportId;
  FIELDS(reportId)
};
inline constexpr Ask<OneReport, arena::ShownFight> kReportData{14419};

struct ScoreBox {
  Count score;
  FIELDS(score)
};
inline constexpr Ask<ScoreBox, Given> kScoreReward{14413};
inline constexpr Ask<Nothing, Given> kAllScoreRewards{14414};
struct GradeReached {
  Count rankId;
  FIELDS(rankId)
};
inline constexpr Ask<GradeReached, Given> kRankReward{14415};
inline constexpr Ask<Nothing, Given> kAllRankRewards{14416};
/// Takes the reward that all players of the server get for the season's best place among them.
inline constexpr Ask<Nothing, Given> kServerReward{14417};

struct Cheer {
  std::string cheeredId;
  FIELDS(cheeredId)
};
struct Cheered {
  Written<std::vector<Reward>> rewards;
  std::map<std::string, int> popularity;
  FIELDS(rewards, popularity)
};
inline constexpr Ask<Cheer, Cheered> kBoost{14420};

struct Motto {
  std::string declareText;
  FIELDS(declareText)
};
inline constexpr Ask<Motto, arena::MottoNow> kChangeSlogan{14410};
struct Head {
  std::string headImg;
  FIELDS(headImg)
};
inline constexpr Ask<Head> kChangeHeadImg{14423};

/// Somebody has fought the player, who has a new report.
inline constexpr Push<> kPushNewReport{2301};
struct NewPlace {
  int stage = 0, rankInStage = 0;
  FIELDS(stage, rankInStage)
};
/// Somebody has challenged the player and won. The data is the player's place after that.
inline constexpr Push<NewPlace> kPushRankChange{2304};

}  // namespace qel::protocol::crossarena
