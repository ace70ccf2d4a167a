#pragma once

#include <string>
#include <string_view>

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
  kHero = 31,        // one for each hero id
  kStagePoint = 32,  // one for each point id
  kMiniGame = 33,    // one for each activity id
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

enum Opcode : int {
  kRankData = 11701,         // {type, start, end} -> a page
  kSubRankData = 11702,      // {type, subId, start, end}
  kArenaRank = 11703,        // {subId: season, start, end}
  kArenaGroupRank = 11704,   // {subId: season, groupId, start, end}
  kMythLineRank = 11705,     // {subId: line, start, end}
  kClubArenaRank = 11706,    // {start, end}
  kWorship = 11707,          // {type, targetRid} -> {rewards, worshipNum}
  kSubWorship = 11708,       // {type, subId, targetRid}
  kStageRankReport = 10427,  // {rid, pointId, teamId} -> {records}: of the three quickest at a point
  kOnekeyWorship = 11709,    // {} -> {all_rewards: {type, code, amount}}
};

/// {heads: {key: {rid}}}: who leads where one may bow.
inline constexpr int kPushHeads = 1170;

}  // namespace qel::protocol::rank
