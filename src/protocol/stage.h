#pragma once

#include <string>
#include <string_view>

#include "protocol/develop.h"
#include "protocol/fight.h"

/// The messages of client and server about the campaign, and the player's data that belongs to it.
///
///   player.stages {map id: {
///     points      {point id: {stars, isPass, boxReward: {status}}}
///                 elite points also have times and resetTimes, of today
///                 games also have gameStars {star: true}
///                 hard points also have firstRewarded and allStarRewarded
///                 runBoxes {"0": {initialPoint, initialStatus, inPoint}}: boxes that have moved there
///     starRewards [star counts whose boxes were taken]
///     continueDiamondTime (server seconds): when the player has taken today's diamonds of this elite map, or 0}}
///   player.stageBadgeInfo {
///     badgeTaken  {badge id: when it was won}
///     rewarded    {badge id: 1}}
///   player.heroPresents {id: 1}   rows of "StageHeroPresent" that the player has received
///
/// The player pays on entering a point. The fight stays open on the server until it is finished or left, or until the
/// player enters another point. The server simulates the battle again from the inputs that the client reports, and
/// trusts nothing else in the report.
namespace qel::protocol::stage {

inline std::string mapPath(std::string_view map) { return "player.stages." + std::string(map); }
inline std::string pointPath(std::string_view map, std::string_view point, std::string_view field) {
  return mapPath(map) + ".points." + std::string(point) + "." + std::string(field);
}

inline std::string badgePath(std::string_view field, std::string_view badge) {
  return "player.stageBadgeInfo." + std::string(field) + "." + std::string(badge);
}

using develop::Given;

/// Names a point for a request. The server needs only `pointId`.
struct OnePoint {
  std::optional<std::string> mapId;
  std::string pointId;
  FIELDS(mapId, pointId)
};
struct OneMap {
  std::string mapId;
  FIELDS(mapId)
};

/// Asks for all campaigns. The reply is empty, because the player's data already has them.
inline constexpr Ask<> kGetAllStages{10401};

// --- fights

struct EnteredPoint {
  std::optional<std::string> mapId;
  std::string pointId;
  // Whether the client plays the battle with the point's guide. The server then simulates it with the same guide.
  std::optional<bool> guided;
  FIELDS(mapId, pointId, guided)
};
inline constexpr Ask<EnteredPoint, BegunFight> kEnterStage{10402};
/// The result of a fight, and its rewards.
struct FinishedStage : FightEnd {
  // 0 after a defeat.
  int stars = 0;
  Written<std::vector<Reward>> rewards, firstRewards;
  std::int64_t exp = 0;
  // At a hard point, after the victory of the first team: the fight of the second team, as kEnterHardStage gives it.
  std::optional<BegunFight> next;
  template <class F>
  void fields(F& f) {
    FightEnd::fields(f);
    f("stars", stars), f("rewards", rewards), f("firstRewards", firstRewards), f("exp", exp), f("next", next);
  }
};
inline constexpr Ask<FightReport, FinishedStage> kFinishStage{10403};
inline constexpr Ask<> kLeaveStage{10416};

/// Hard points take two teams, which fight one after the other. Both fights count as one battle.
struct EnteredHardPoint {
  std::optional<std::string> mapId;
  std::string pointId;
  // Which team fights first; 1 when it is left out.
  std::optional<Whole<1, 2>> selectIndex;
  FIELDS(mapId, pointId, selectIndex)
};
/// The reply also has {team}: 1 or 2, the team that fights now.
inline constexpr Ask<EnteredHardPoint, BegunFight> kEnterHardStage{10420};
inline constexpr Ask<FightReport, FinishedStage> kFinishHardStage{10421};
inline constexpr Ask<> kLeaveHardStage{10425};

/// Asks for several fights at a point without a battle.
struct Sweep {
  std::optional<std::string> mapId;
  std::string pointId;
  std::optional<Count> wipeTimes;
  // The sweep ends early once it has brought `targetNum` of this item.
  std::optional<std::string> targetItem;
  std::optional<std::int64_t> targetNum;
  FIELDS(mapId, pointId, wipeTimes, targetItem, targetNum)
};
struct Swept {
  // The rewards of each run.
  Written<std::vector<std::vector<Reward>>> rewardItems;
  double rewardPlayerExp = 0, rewardGold = 0;
  // Extra experience for players whose level is below the world's.
  std::optional<Written<std::vector<Reward>>> extraReward;
  // Rewards that activities have added to each run, if any.
  std::optional<Written<std::vector<std::vector<Reward>>>> activityExtraReward;
  FIELDS(rewardItems, rewardPlayerExp, rewardGold, extraReward, activityExtraReward)
};
inline constexpr Ask<Sweep, Swept> kWipeStage{10406};
inline constexpr Ask<OnePoint> kResetStageTimes{10407};

// --- boxes

/// Names a star box: the box of the map that asks for so many stars.
struct MapStars {
  std::string mapId;
  int stars = 0;
  FIELDS(mapId, stars)
};
inline constexpr Ask<MapStars, Given> kObtainStarReward{10404}, kObtainHardStarReward{10422};
inline constexpr Ask<OnePoint, Given> kObtainBoxReward{10405};
/// Opens the box that has moved to this point from another one.
inline constexpr Ask<OnePoint, Given> kRunBox{10414};
/// Claims all rewards of a map that are ready. The server treats the two requests alike.
inline constexpr Ask<OneMap, Given> kOneKeyGetReward{10418}, kOneKeyGetHardReward{10423};
/// Claims today's diamonds of all elite maps that the player has passed. `mapId` is any one of them.
inline constexpr Ask<OneMap, Given> kGetMapDiamond{10415};

/// The rewards of a hard point: for the first victory, for all stars, or both.
enum HardReward : int { kFirstReward = 1, kStarReward = 2, kBothRewards = 3 };
struct HardPointReward {
  std::optional<std::string> mapId;
  std::string pointId;
  Whole<kFirstReward, kBothRewards> kind;
  FIELDS(mapId, pointId, kind)
};
inline constexpr Ask<HardPointReward, Given> kObtainHardPointReward{10426};

struct OnePresent {
  std::string presentId;
  FIELDS(presentId)
};
inline constexpr Ask<OnePresent, Given> kGetHeroPresent{10417};
struct OneBadge {
  std::string badgeId;
  FIELDS(badgeId)
};
inline constexpr Ask<OneBadge, develop::GivenBack> kGetBadgeReward{10449};

}  // namespace qel::protocol::stage
