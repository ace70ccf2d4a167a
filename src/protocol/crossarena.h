#pragma once

#include <map>
#include <string>
#include <vector>

#include "protocol/arena.h"

namespace qel {
struct CrossArenaFought;
struct CrossArenaNow;
}  // namespace qel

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
/// What is no longer so is refused as in protocol/arena.h.
namespace qel::protocol::crossarena {

using develop::Given;

inline constexpr Ask<Nothing, CrossArenaNow> kCrossArenaData{14401};
/// With other rivals.
inline constexpr Ask<Nothing, CrossArenaNow> kRefreshRivals{14402};
/// One.
inline constexpr Ask<> kBuyChallengeTimes{14403};

/// A rival as the player saw him, or that of a report again.
struct MetRival {
  std::optional<std::string> rivalId;
  std::optional<int> rivalRank;
  std::optional<std::string> reportId;
  FIELDS(rivalId, rivalRank, reportId)
};
inline constexpr Ask<MetRival, CrossArenaFought> kEnterBattle{14412};

/// They count as read.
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
/// What the best of the town has earned for everybody.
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

/// Somebody attacked the player.
inline constexpr Push<> kPushNewReport{2301};
struct NewPlace {
  int stage = 0, rankInStage = 0;
  FIELDS(stage, rankInStage)
};
/// And won.
inline constexpr Push<NewPlace> kPushRankChange{2304};

}  // namespace qel::protocol::crossarena
