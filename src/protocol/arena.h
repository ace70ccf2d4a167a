#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "protocol/develop.h"

namespace qel {
struct ArenaFight;
struct ArenaAfterFight;
struct ArenaNow;
struct ArenaReportLists;
}  // namespace qel

/// What client and server say to each other about the Arena and the Camp Arena. Requests of the Camp Arena have
/// `arenaType` "groupArena".
///
///   player.arena, player.groupArena {
///     season     the number of the season that all this belongs to
///     seasonId   the season's row in its table
///     tip        the number of the last season whose special rule the player has read
///     matrix     the layout of the season's teams
///     times      challenges left today
///     paid       how many of them were bought: those last until they are used
///     bought     challenges bought today
///     score      today's score
///     boxes      {score: 1}   score rewards taken today
///     best       the best place after a fight of this season
///     yesterday  the place at the beginning of the day
///     steps      {place: 1}   rewards taken for reaching that place in this season
///     prize      {seasonId, rank}   the reward for the last season, until it is taken
///     worships   {rid: 1}   players to whom the player has bowed today
///     beaten     1 when somebody has beaten the player since he last read the reports
///     declareText, headImg}
namespace qel::protocol::arena {

inline constexpr std::string_view kGroupArenaType = "groupArena";

using develop::Given;

/// Names the arena that a request is about. Without `arenaType` it is the Arena.
struct InArena {
  std::optional<std::string> arenaType;
  FIELDS(arenaType)
};
inline constexpr Ask<InArena, ArenaNow> kArenaData{11301};
/// Proposes other rivals.
inline constexpr Ask<InArena, ArenaNow> kRefreshPlayer{11303};
/// The player's place. `resting` is true between two seasons, when nobody fights.
struct OwnPlace {
  int rank = 0;
  bool resting = false;
  FIELDS(rank, resting)
};
inline constexpr Ask<InArena, OwnPlace> kMyRank{10013};

// --- fights

struct ChosenRival {
  std::optional<std::string> arenaType;
  // The rival's place when the player chose him. The request is refused if somebody else has it by now.
  int rival = 0;
  std::string rid;
  FIELDS(arenaType, rival, rid)
};
inline constexpr Ask<ChosenRival, ArenaAfterFight> kChallenge{11302};
/// Beats a much weaker neighbour without a fight.
inline constexpr Ask<ChosenRival, ArenaAfterFight> kArenaWipe{11318};
/// Repeats kArenaWipe while there are challenges left and a neighbour above who is weak enough.
inline constexpr Ask<InArena, ArenaAfterFight> kGetAllOnekeyStronger{11323};
struct OneReport {
  std::optional<std::string> arenaType;
  std::string reportId;
  FIELDS(arenaType, reportId)
};
inline constexpr Ask<OneReport, ArenaAfterFight> kArenaRevenge{11320};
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
/// Bows to each of the first three players.
inline constexpr Ask<InArena, Given> kGetAllOnekeyWorship{11322};

// --- reports

/// The reports; they count as read from then on.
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
/// Likes one of the fights that are listed as today's best.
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
/// The player has read the season's special rule.
inline constexpr Ask<InArena> kOffTip{11312};
/// Saves the strongest possible team and gives it back.
inline constexpr Ask<InArena, develop::TeamReply> kAutoEmbattleTeam{11314};

// --- camps

struct Camp {
  std::string id;
  // How many players and neighbours belong to the camp.
  int count = 0;
  FIELDS(id, count)
};
struct Camps {
  std::vector<Camp> groups;
  // The camp with the fewest players.
  std::string recommended;
  FIELDS(groups, recommended)
};
inline constexpr Ask<Nothing, Camps> kQueryGroups{13901};
struct OneCamp {
  std::string groupId;
  FIELDS(groupId)
};
/// Joins a camp. The player can't change it later.
inline constexpr Ask<OneCamp, OneCamp> kEnterGroup{13902};
/// Joins the recommended camp.
inline constexpr Ask<Nothing, OneCamp> kRandomJoin{13903};
struct Joined {
  std::string nickname, groupId;
  FIELDS(nickname, groupId)
};
/// Who joined a camp last, the newest first.
struct JoinedLately {
  std::vector<Joined> joined;
  FIELDS(joined)
};
inline constexpr Ask<Nothing, JoinedLately> kQueryBroadCast{13904};

/// Somebody has beaten the player.
inline constexpr Push<InArena> kPushBeaten{1901};

enum ResultCode : int {
  // The rival has another place by now. The challenge was not used up.
  kRivalsChanged = 10714,
  // No season is running at the moment, or another one has begun.
  kArenaChanged = 10715,
  // The fight can't be shown any more: it is too old, or the rules have changed since and it would end in another way.
  kFightForgotten = 10716,
};

}  // namespace qel::protocol::arena
