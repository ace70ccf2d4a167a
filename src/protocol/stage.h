#pragma once

#include <string>
#include <string_view>

#include "protocol/develop.h"
#include "protocol/fight.h"

/// What client and server say to each other about the campaign.
///
///   player.stages {map id: {
///     points      {point id: {stars, isPass, boxReward: {status}, times, resetTimes}}   the last two of elite points
///                 of games gameStars {star: true}
///                 of hard points firstRewarded and allStarRewarded
///                 and runBoxes {"0": {initialPoint, initialStatus, inPoint}}: boxes that ran there from another point
///     starRewards [star counts whose boxes were taken]
///     continueDiamondTime (server seconds): when a chapter of the gala gave today's diamonds, or 0}}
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

using develop::Given;

/// The point alone is enough.
struct OnePoint {
  std::optional<std::string> mapId;
  std::string pointId;
  FIELDS(mapId, pointId)
};
struct OneMap {
  std::string mapId;
  FIELDS(mapId)
};

/// All is in the player's data.
inline constexpr Ask<> kGetAllStages{10401};

// --- fights

struct EnteredPoint {
  std::optional<std::string> mapId;
  std::string pointId;
  // The point's guide is beside the battle, and beside the server's, too.
  std::optional<bool> guided;
  FIELDS(mapId, pointId, guided)
};
inline constexpr Ask<EnteredPoint, BegunFight> kEnterStage{10402};
/// How a fight ended, and what it gave.
struct FinishedStage : FightEnd {
  // 0 for whoever has lost
  int stars = 0;
  Written<std::vector<Reward>> rewards, firstRewards;
  std::int64_t exp = 0;
  // Of points that take two teams: the other one's fight, as kEnterHardStage gives it.
  std::optional<BegunFight> next;
  template <class F>
  void fields(F& f) {
    FightEnd::fields(f);
    f("stars", stars), f("rewards", rewards), f("firstRewards", firstRewards), f("exp", exp), f("next", next);
  }
};
inline constexpr Ask<FightReport, FinishedStage> kFinishStage{10403};
inline constexpr Ask<> kLeaveStage{10416};

/// Points that take two teams. Both fights belong to one battle; the first victory brings the second fight.
struct EnteredHardPoint {
  std::optional<std::string> mapId;
  std::string pointId;
  // Who goes first
  std::optional<Whole<1, 2>> selectIndex;
  FIELDS(mapId, pointId, selectIndex)
};
/// Adds {team}: who fights first.
inline constexpr Ask<EnteredHardPoint, BegunFight> kEnterHardStage{10420};
inline constexpr Ask<FightReport, FinishedStage> kFinishHardStage{10421};
inline constexpr Ask<> kLeaveHardStage{10425};

struct Sweep {
  std::optional<std::string> mapId;
  std::string pointId;
  std::optional<Count> wipeTimes;
  // It ends once so many of it were found.
  std::optional<std::string> targetItem;
  std::optional<std::int64_t> targetNum;
  FIELDS(mapId, pointId, wipeTimes, targetItem, targetNum)
};
struct Swept {
  // Of each run
  Written<std::vector<std::vector<Reward>>> rewardItems;
  double rewardPlayerExp = 0, rewardGold = 0;
  // Experience for whoever is behind the world's level.
  std::optional<Written<std::vector<Reward>>> extraReward;
  // What activities have added to each run, where they do.
  std::optional<Written<std::vector<std::vector<Reward>>>> activityExtraReward;
  FIELDS(rewardItems, rewardPlayerExp, rewardGold, extraReward, activityExtraReward)
};
inline constexpr Ask<Sweep, Swept> kWipeStage{10406};
inline constexpr Ask<OnePoint> kResetStageTimes{10407};

// --- boxes

struct MapStars {
  std::string mapId;
  int stars = 0;
  FIELDS(mapId, stars)
};
inline constexpr Ask<MapStars, Given> kObtainStarReward{10404}, kObtainHardStarReward{10422};
inline constexpr Ask<OnePoint, Given> kObtainBoxReward{10405};
/// Of the box with legs that rests there.
inline constexpr Ask<OnePoint, Given> kRunBox{10414};
/// Of all boxes that lie ready on a map; of all points of a hard one.
inline constexpr Ask<OneMap, Given> kOneKeyGetReward{10418}, kOneKeyGetHardReward{10423};
/// What the audiences of all won galas throw on the stage today; the map is one of them.
inline constexpr Ask<OneMap, Given> kGetMapDiamond{10415};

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
