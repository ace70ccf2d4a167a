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
///   player.playerWorship.dailyWorship {key: times}   bows of today; the moth map's total stands as "19_totalRank"
///
/// A page is {rows, self, total}. A row is {rank, rid, nickname, headImg, headFrame, groupId, clubName, level, avatar,
/// value, paper} and what its ranking tells besides; the own row has rank -1 for who is not in it.
namespace qel::protocol::rank {

/// Kinds of rankings. All have two digits, so that a kind with a sub id behind it can't be taken for another.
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

/// Of a plain list, or of one of the lists that a kind has.
inline std::string listKey(int type, std::string_view subId = {}) { return std::to_string(type) + std::string(subId); }
inline const std::string kMythTotalRank = listKey(kMythDp, "totalRank");

/// A page: see above.
struct RankPage;

/// Each list is asked for from one place to another, both included.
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
  // A season, or a line of the moth map.
  std::string subId;
  Count start, end;
  FIELDS(subId, start, end)
};
inline constexpr Ask<PartOf, Written<RankPage>> kArenaRank{11703}, kMythLineRank{11705};
struct CampOf {
  // Season and camp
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
// The second before a list with a sub id.
inline constexpr Ask<Bow, Bowed> kWorship{11707}, kSubWorship{11708};
struct BowedToAll {
  Written<Reward> all_rewards;
  FIELDS(all_rewards)
};
inline constexpr Ask<Nothing, BowedToAll> kOnekeyWorship{11709};

/// So many of the quickest at a point can be watched.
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

/// Who leads where one may bow: {key: {rid}}.
struct Heads {
  Value heads;
  FIELDS(heads)
};
inline constexpr qel::Push<Heads> kPushHeads{1170};

}  // namespace qel::protocol::rank
