#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "protocol/develop.h"

namespace qel {
struct ArenaFight;
struct ArenaFought;
struct ArenaNow;
struct ArenaReportLists;
}  // namespace qel

/// What client and server say to each other about the Arena and the Camp Arena. Requests of the Camp Arena have
/// `arenaType` "groupArena".
///
///   player.arena, player.groupArena {
///     season     the number of the one that all this belongs to
///     seasonId   its row
///     tip        the season whose rule was read
///     matrix     the layout of its teams
///     times      challenges left today
///     paid       those of them that were bought: they last until they are used
///     bought     how many were bought today
///     score      of today
///     boxes      {score: 1}   opened today
///     best       the best place after a fight of this season
///     yesterday  the place with which the day began
///     steps      {place: 1}   rewards taken for having come so far
///     prize      {seasonId, rank}   what a season's end has left to be taken
///     worships   {rid: 1}     bows of today
///     beaten     1 when somebody attacked since the reports were read
///     declareText, headImg}
namespace qel::protocol::arena {

inline constexpr std::string_view kGroupArenaType = "groupArena";

using develop::Given;

struct InArena {
  std::optional<std::string> arenaType;
  FIELDS(arenaType)
};
inline constexpr Ask<InArena, ArenaNow> kArenaData{11301};
/// With other rivals.
inline constexpr Ask<InArena, ArenaNow> kRefreshPlayer{11303};
struct OwnPlace {
  int rank = 0;
  bool resting = false;
  FIELDS(rank, resting)
};
inline constexpr Ask<InArena, OwnPlace> kMyRank{10013};

// --- fights

struct ChosenRival {
  std::optional<std::string> arenaType;
  // His place, as the player saw it.
  int rival = 0;
  std::string rid;
  FIELDS(arenaType, rival, rid)
};
inline constexpr Ask<ChosenRival, ArenaFought> kChallenge{11302};
/// Without a fight.
inline constexpr Ask<ChosenRival, ArenaFought> kArenaWipe{11318};
/// The same with all tries that are left.
inline constexpr Ask<InArena, ArenaFought> kGetAllOnekeyStronger{11323};
struct OneReport {
  std::optional<std::string> arenaType;
  std::string reportId;
  FIELDS(arenaType, reportId)
};
inline constexpr Ask<OneReport, ArenaFought> kArenaRevenge{11320};
struct MoreTries {
  std::optional<std::string> arenaType;
  std::optional<Whole<1, 5>> times;
  std::optional<bool> useTicket;
  FIELDS(arenaType, times, useTicket)
};
inline constexpr Ask<MoreTries> kBuyChallengeTimes{11304};

// --- rewards

struct ScoreBox {
  std::optional<std::string> arenaType;
  Count score;
  FIELDS(arenaType, score)
};
inline constexpr Ask<ScoreBox, Given> kGetScoreReward{11305};
inline constexpr Ask<InArena, Given> kGetAllScoreReward{11321};
struct PlaceReached {
  std::optional<std::string> arenaType;
  Count rank;
  FIELDS(arenaType, rank)
};
inline constexpr Ask<PlaceReached, Given> kGetRankReward{11306};
inline constexpr Ask<InArena, Given> kGetSeasonReward{11309};
struct Bow {
  std::optional<std::string> arenaType;
  std::optional<int> rank;
  std::string rid;
  FIELDS(arenaType, rank, rid)
};
inline constexpr Ask<Bow, Given> kArenaWorship{11319};
/// Before the first three.
inline constexpr Ask<InArena, Given> kGetAllOnekeyWorship{11322};

// --- reports

/// They count as read.
inline constexpr Ask<InArena, ArenaReportLists> kArenaReport{11310};
struct ShownFight {
  Written<ArenaFight> fight;
  FIELDS(fight)
};
inline constexpr Ask<OneReport, ShownFight> kReport{11313};
struct Hearts {
  std::int64_t hearts = 0;
  FIELDS(hearts)
};
/// Of one of today's best.
inline constexpr Ask<OneReport, Hearts> kGiveThumbsUp{11317};

// --- how the player appears

struct Motto {
  std::optional<std::string> arenaType;
  std::string declareText;
  FIELDS(arenaType, declareText)
};
struct MottoNow {
  std::string declareText;
  FIELDS(declareText)
};
inline constexpr Ask<Motto, MottoNow> kChangeDeclare{11307};
struct Head {
  std::optional<std::string> arenaType;
  std::string headImg;
  FIELDS(arenaType, headImg)
};
inline constexpr Ask<Head> kChangePlayerImage{11315};
/// The season's rule was read.
inline constexpr Ask<InArena> kOffTip{11312};
/// The strongest; it is saved.
inline constexpr Ask<InArena, develop::TeamNow> kAutoEmbattleTeam{11314};

// --- camps

struct Camp {
  std::string id;
  // Of people and neighbours
  int count = 0;
  FIELDS(id, count)
};
struct Camps {
  std::vector<Camp> groups;
  // The one with the fewest people
  std::string recommended;
  FIELDS(groups, recommended)
};
inline constexpr Ask<Nothing, Camps> kQueryGroups{13901};
struct OneCamp {
  std::string groupId;
  FIELDS(groupId)
};
/// Once, and for good.
inline constexpr Ask<OneCamp, OneCamp> kEnterGroup{13902};
/// Into the smallest.
inline constexpr Ask<Nothing, OneCamp> kRandomJoin{13903};
struct Joined {
  std::string nickname, groupId;
  FIELDS(nickname, groupId)
};
/// The latest.
struct JoinedLately {
  std::vector<Joined> joined;
  FIELDS(joined)
};
inline constexpr Ask<Nothing, JoinedLately> kQueryBroadCast{13904};

/// Somebody has beaten the player.
inline constexpr Push<InArena> kPushBeaten{1901};

enum ResultCode : int {
  // The rival stands elsewhere by now; nothing was paid.
  kRivalsChanged = 10714,
  // The season rests, or another one has begun.
  kArenaChanged = 10715,
  // The rules have changed since: it would end otherwise today.
  kFightForgotten = 10716,
};

}  // namespace qel::protocol::arena
