#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "protocol/develop.h"
#include "protocol/fight.h"

/// What client and server say to each other about the daily shows.
///
///   player.spStages {stage id: {
///     used      tries of today
///     total     what all fights together have folded, in percent of a house
///     received  {box id: 1}
///     points    {point id: {progress}}   the best fight there, from 0 to 1}}
///
/// A fight costs its try when it ends, however it ends; one that began yesterday costs none of today's. The server
/// fights it again from the reported inputs.
namespace qel::protocol::spstage {

inline std::string stagePath(std::string_view stage, std::string_view field) {
  return "player.spStages." + std::string(stage) + "." + std::string(field);
}

using develop::Given;

struct OneShow {
  std::string pointId;
  FIELDS(pointId)
};
/// Adds {comboArt}: the chain of the day.
inline constexpr Ask<OneShow, BegunFight> kEnterSpStage{10408};
/// How a fight went, and what it gave.
struct ShowFinish {
  // Of the house, from 0 to 1.
  double progress = 0;
  int lastScore = 0, score = 0;
  bool unlockNewPoint = false;
  Written<std::vector<Reward>> rewards;
  FIELDS(progress, lastScore, score, unlockNewPoint, rewards)
};
inline constexpr Ask<FightReport, ShowFinish> kFinishSpStage{10409};
/// As good as the best fight there.
inline constexpr Ask<OneShow, ShowFinish> kSweepSpStage{10410};
/// For teams to whom it is no fight.
inline constexpr Ask<OneShow, ShowFinish> kQuickChallenge{10447};

struct ShowBox {
  // Its id
  std::string targetProgress;
  FIELDS(targetProgress)
};
inline constexpr Ask<ShowBox, Given> kOpenSpProgressReward{10411};

/// One of the best fights of all players at a point: who folded most of the house, with the weakest team.
struct BestReport {
  std::string rid, nickname, headImg, headFrame;
  int level = 0;
  double combat = 0, progress = 0;
  FIELDS(rid, nickname, headImg, headFrame, level, combat, progress)
};

/// The best first.
struct BestReports {
  std::vector<BestReport> bestReports;
  FIELDS(bestReports)
};
inline constexpr Ask<OneShow, BestReports> kGetBestReports{10413};
struct WatchedShow {
  std::string pointId, rid;
  FIELDS(pointId, rid)
};
/// Gives {records}.
inline constexpr Ask<WatchedShow, Value> kWatchSpReport{10412};

}  // namespace qel::protocol::spstage
