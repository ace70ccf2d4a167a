#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "protocol/develop.h"
#include "protocol/fight.h"

/// What client and server say to each other about the daily shows.
///
///   player.spStages {stage id: {
///     used      tries used today
///     total     the share of the enemies that all fights together have beaten, in percent
///     received  {box id: 1}
///     points    {point id: {progress}}   the largest share of the enemies beaten there in one fight, from 0 to 1}}
///
/// A fight uses up a try when it ends, whatever the result; if it began yesterday, it uses none of today's. The server
/// plays it again from the inputs that the client reports.
namespace qel::protocol::spstage {

inline std::string stagePath(std::string_view stage, std::string_view field) {
  return "player.spStages." + std::string(stage) + "." + std::string(field);
}

using develop::Given;

struct OneSpPoint {
  std::string pointId;
  FIELDS(pointId)
};
/// The reply also has {comboArt}: the day's combo, see protocol/eventpoints.h.
inline constexpr Ask<OneSpPoint, BegunFight> kEnterSpStage{10408};
/// The result of a fight, and its rewards.
struct SpFightResult {
  // The share of the enemies that was beaten, from 0 to 1.
  double progress = 0;
  // In percent: the stage's total before this fight, and what the fight has added.
  int lastScore = 0, score = 0;
  bool unlockNewPoint = false;
  Written<std::vector<Reward>> rewards;
  FIELDS(progress, lastScore, score, unlockNewPoint, rewards)
};
inline constexpr Ask<FightReport, SpFightResult> kFinishSpStage{10409};
/// Gives the same as the best fight there, without a fight.
inline constexpr Ask<OneSpPoint, SpFightResult> kSweepSpStage{10410};
/// Counts as a full victory without a fight. Only for teams that are much stronger than the enemies.
inline constexpr Ask<OneSpPoint, SpFightResult> kQuickChallenge{10447};

struct OneSpBox {
  // The id of the box.
  std::string targetProgress;
  FIELDS(targetProgress)
};
inline constexpr Ask<OneSpBox, Given> kOpenSpProgressReward{10411};

/// One of the best fights of all players at a point. Those that beat most of the enemies come first, then those with
/// the weakest teams.
struct BestReport {
  std::string rid, nickname, headImg, headFrame;
  int level = 0;
  double combat = 0, progress = 0;
  FIELDS(rid, nickname, headImg, headFrame, level, combat, progress)
};

struct BestReports {
  std::vector<BestReport> bestReports;
  FIELDS(bestReports)
};
inline constexpr Ask<OneSpPoint, BestReports> kGetBestReports{10413};
struct WatchedSpFight {
  std::string pointId, rid;
  FIELDS(pointId, rid)
};
/// The reply is {records}.
inline constexpr Ask<WatchedSpFight, Value> kWatchSpReport{10412};

}  // namespace qel::protocol::spstage
