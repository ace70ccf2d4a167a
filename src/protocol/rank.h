#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/Ask.h"

namespace qel {
struct Reward;
}

/// What client and server say to each other about rankings.
///
///   player.playerWorship.dailyWorship {key: times}   today's bows for each ranking; kMythTotalRank is "19_totalRank"
///
/// A page is {rows, self, total}. A row is {rank, rid, nickname, headImg, headFrame, groupId, clubName, level, avatar,
/// value, paper: true for a neighbour}, and some rankings add more. `self` is the player's own row, with rank -1 when
/// the player is not in the ranking.
namespace qel::protocol::rank {

/// Types of rankings. All have two digits, so that listKey() can put a sub id behind them.
enum RankType : int {
  kCombat = 11,
  kBlockStar = 12,
  kAdventureStars = 13,
  kHeroCombat = 14,
  kClub = 15,
  kRuxFight = 16,
  kClubArena = 17,
  kMythTotalScore = 18,
  kMythDp = 19,
  kArena = 21,
  kArenaChaoJi = 22,
  kArenaTolVek = 23,
  kArenaPaVoni = 24,
  kArenaYiShiJie = 25,
  kCrossArena = 26,
  // One for each hero id.
  kHero = 31,
  // One for each point id.
  kStagePoint = 32,
  // One for each activity id.
  kMiniGame = 33,
  kHeritage = 34,
  kStageStar = 41,
  kDiamondConsume = 42,
  kHeroStar = 43,
  kHardStageStar = 44,
  kActivityStage = 45,
  kBattleValueUp = 46,
  kCostCoin = 47,
  kInfiniteTower = 48,
  kSectLevel = 49,
};

/// The key of a ranking: its type, and the sub id if there are several rankings of the type.
inline std::string listKey(int type, std::string_view subId = {}) { return std::to_string(type) + std::string(subId); }
inline const std::string kMythTotalRank = listKey(kMythDp, "totalRank");

/// A page of a ranking: {rows, self, total}.
struct RankPage;

/// In all requests for a page, `start` and `end` are its first and its last place.
struct RankOf {
  int type = 0;
  Count start, end;
  FIELDS(type, start, end)
};
inline constexpr Ask<RankOf, Written<RankPage>> kRankData{11701};
struct SubRankOf {
  int type = 0;
  std::string subId;
  Count start, end;
  FIELDS(type, subId, start, end)
};
inline constexpr Ask<SubRankOf, Written<RankPage>> kSubRankData{11702};
struct PartOf {
  // The season for kArenaRank, the map for kMythLineRank.
  std::string subId;
  Count start, end;
  FIELDS(subId, start, end)
};
inline constexpr Ask<PartOf, Written<RankPage>> kArenaRank{11703}, kMythLineRank{11705};
struct CampOf {
  std::string subId, groupId;
  Count start, end;
  FIELDS(subId, groupId, start, end)
};
inline constexpr Ask<CampOf, Written<RankPage>> kArenaGroupRank{11704};
struct Places {
  Count start, end;
  FIELDS(start, end)
};
inline constexpr Ask<Places, Written<RankPage>> kClubArenaRank{11706};

struct Bow {
  int type = 0;
  std::optional<std::string> subId;
  std::string targetRid;
  FIELDS(type, subId, targetRid)
};
struct Bowed {
  int worshipNum = 0;
  Written<std::vector<Reward>> rewards;
  FIELDS(worshipNum, rewards)
};
// kSubWorship is for rankings with a sub id.
inline constexpr Ask<Bow, Bowed> kWorship{11707}, kSubWorship{11708};
struct BowedToAll {
  Written<Reward> all_rewards;
  FIELDS(all_rewards)
};
inline constexpr Ask<Nothing, BowedToAll> kOnekeyWorship{11709};

/// How many of the fastest fights at a campaign point can be watched.
inline constexpr int kQuickestToWatch = 3;
struct QuickFight {
  std::string rid, pointId, teamId;
  FIELDS(rid, pointId, teamId)
};
struct Records {
  Value records;
  FIELDS(records)
};
inline constexpr Ask<QuickFight, Records> kStageRankReport{10427};

/// The leaders of all rankings where players can bow: {key as in dailyWorship: {rid}}.
struct Leaders {
  Value heads;
  FIELDS(heads)
};
inline constexpr qel::Push<Leaders> kPushLeaders{1170};

}  // namespace qel::protocol::rank
