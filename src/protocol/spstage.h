#pragma once

#include <string>
#include <string_view>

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

enum Opcode : int {
  kEnterSpStage = 10408,   // {pointId} -> {playerData, logicSeed, dataSeed, comboArt}
  kFinishSpStage = 10409,  // {battle, resultData} -> {progress, rewards, lastScore, score, unlockNewPoint}
                           //   `battle` is its logicSeed: the last battle's answer is given again to whoever missed it
  kSweepSpStage = 10410,   // {pointId} -> the same, as good as the best fight there
  kOpenSpProgressReward = 10411,  // {targetProgress: box id} -> {rewards}
  kWatchSpReport = 10412,         // {pointId, rid} -> {records}: one of the best fights
  kGetBestReports = 10413,        // {pointId} -> {bestReports: [BestReport]}, the best first
  kQuickChallenge = 10447,        // {pointId} -> as kFinishSpStage: for teams to whom it is no fight
};

/// One of the best fights of all players at a point: who folded most of the house, with the weakest team.
struct BestReport {
  std::string rid, nickname, headImg, headFrame;
  int level = 0;
  double combat = 0, progress = 0;
  FIELDS(rid, nickname, headImg, headFrame, level, combat, progress)
};

}  // namespace qel::protocol::spstage
