#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "protocol/develop.h"
#include "protocol/fight.h"

/// The messages of client and server about the special stages, and the player's data that belongs to them.
///
///   player.spStages {stage id: {
///     used      tries used today
///     total     the total score: for each fight the share of the enemies' health that was taken, in percent
///     received  {box id: 1}
///     points    {point id: {progress}}   the largest share of the enemies' health taken in one fight, from 0 to 1}}
///
/// A fight uses up a try when it ends, whatever the result; a fight that began yesterday uses no try of today. The
/// server simulates the battle again from the inputs that the client reports.
namespace qel::protocol::spstage {

inline std::string stagePath(std::string_view stage, std::string_view field) {
  return "player.spStages." + std::string(stage) + "." + std::string(field);
}

using develop::Given;

/// Names a point of a special stage.
struct OneSpPoint {
  std::string pointId;
  FIELDS(pointId)
};
/// The reply also has {comboArt}: the day's combo, see protocol/eventpoints.h.
inline constexpr Ask<OneSpPoint, BegunFight> kEnterSpStage{10408};
/// The result of a fight, and its rewards.
struct SpFightResult {
  // The share of the enemies' health that the player took, from 0 to 1.
  double progress = 0;
  // The stage's total score before this fight, and what the fight has added.
  int lastScore = 0, score = 0;
  bool unlockNewPoint = false;
  Written<std::vector<Reward>> rewards;
  FIELDS(progress, lastScore, score, unlockNewPoint, rewards)
};
inline constexpr Ask<FightReport, SpFightResult> kFinishSpStage{10409};
/// Gives the rewards of the player's best fight at the point again, without a fight.
inline constexpr Ask<OneSpPoint, SpFightResult> kSweepSpStage{10410};
/// Counts as a full victory without a fight. Only allowed for teams that are much stronger than the enemies.
inline constexpr Ask<OneSpPoint, SpFightResult> kQuickChallenge{10447};

/// Names a box of a special stage.
struct OneSpBox {
  // The id of the box.
  std::string targetProgress;
  FIELDS(targetProgress)
};
inline constexpr Ask<OneSpBox, Given> kOpenSpProgressReward{10411};

/// One of the best fights of all players at a point. The best results come first; of equal results, that of the weakest
/// team.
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
/// The reply is {records}: the battle's records.
inline constexpr Ask<WatchedSpFight, Value> kWatchSpReport{10412};

}  // namespace qel::protocol::spstage
