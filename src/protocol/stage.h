#pragma once

#include <string>
#include <string_view>

/// What client and server say to each other about the campaign.
///
///   player.stages {map id: {
///     points      {point id: {stars, isPass, boxReward: {status}, times, resetTimes}}   the last two of elite points
///                 of games gameStars {star: true}
///                 of hard points firstRewarded and allStarRewarded
///                 and runBoxes {"0": {initialPoint, initialStatus, inPoint}}: boxes that ran there from another point
///     starRewards [star counts whose boxes were taken]
///     continueDiamondTime (server seconds): when a chapter of the gala last gave its diamonds}}
///   player.stageBadgeInfo {
///     badgeTaken  {badge id: when it was won}
///     rewarded    {badge id: 1}}
///   player.heroPresents {id: 1}   of "StageHeroPresent": those who have come
///
/// Entering a point pays for it and starts a battle that stays open until it is finished or left; entering another one
/// leaves it. The server fights the battle again from the reported inputs and believes nothing else.
namespace qel::protocol::stage {

inline std::string mapPath(std::string_view map) { return "player.stages." + std::string(map); }
inline std::string pointPath(std::string_view map, std::string_view point, std::string_view field) {
  return mapPath(map) + ".points." + std::string(point) + "." + std::string(field);
}

inline std::string badgePath(std::string_view field, std::string_view badge) {
  return "player.stageBadgeInfo." + std::string(field) + "." + std::string(badge);
}

enum Opcode : int {
  kGetAllStages = 10401,      // {}: all is in the player's data
  kEnterStage = 10402,        // {mapId, pointId, guided} -> {playerData, logicSeed, dataSeed}
                              //   `guided`: the point's guide is beside the battle, and beside the server's, too
  kFinishStage = 10403,       // {battle, resultData} -> {result, stars, rewards, firstRewards, exp, hp, hpTotal}
                              //   `battle` is its logicSeed: a result counts for its own battle alone, and the last
                              //   one's answer is given again to whoever missed it
  kObtainStarReward = 10404,  // {mapId, stars} -> {rewards}
  kObtainBoxReward = 10405,   // {mapId, pointId} -> {rewards}
  kWipeStage = 10406,         // {mapId, pointId, wipeTimes, targetItem, targetNum} ->
                              //   {rewardItems: [rewards of each run], rewardPlayerExp, rewardGold,
                              //    extraReward: experience for whoever is behind the world's level}
  kResetStageTimes = 10407,   // {mapId, pointId}
  kRunBox = 10414,            // {mapId, pointId} -> {rewards}: of the box with legs that rests there
  kGetMapDiamond = 10415,     // {mapId} -> {rewards}: what the audience of a won gala throws on the stage today
  kLeaveStage = 10416,        // {}
  kOneKeyGetReward = 10418,   // {mapId} -> {rewards}: of all boxes that lie ready there
  kGetHeroPresent = 10417,    // {presentId} -> {rewards}
  // Points that take two teams. Both fights belong to one battle; the first victory brings the second fight.
  kEnterHardStage = 10420,   // {mapId, pointId, selectIndex: who goes first} -> {team, playerData, logicSeed, dataSeed}
  kFinishHardStage = 10421,  // as kFinishStage, and -> {next: as kEnterHardStage}
  kObtainHardStarReward = 10422,   // as kObtainStarReward
  kOneKeyGetHardReward = 10423,    // {mapId} -> {rewards}: of all its points
  kLeaveHardStage = 10425,         // {}
  kObtainHardPointReward = 10426,  // {mapId, pointId, kind: HardReward} -> {rewards}
  kGetBadgeReward = 10449,         // {badgeId} -> {reward}
};

enum HardReward : int { kFirstReward = 1, kStarReward = 2, kBothRewards = 3 };

}  // namespace qel::protocol::stage
