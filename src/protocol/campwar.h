#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "protocol/Ask.h"

/// What client and server say to each other about the Seat War. The hall and everybody's armies are the server's; no
/// request leaves anything half done.
///
/// Seats are told by their key, 1000 x + y; `team` is the number of one of the player's armies, from 1.
///
/// CampWarGame takes whatever an answer or a push tells of the hall: {groupNotice, mapInfo: {seasonId, mapConfigId, id,
/// camps, gbCellInfoMap, eventSupervisor}, gbPlayer: CampWarMember, season, newReport, campTitleCells, found: [xy] of
/// seats under which somebody has looked, techs, recommended, marches: {team key: CampWarMarch}, stored}. "The record"
/// is all of that.
namespace qel {

struct ArenaFight;
struct ArenaReport;
class CampWarGame;
struct CampWarMarch;
struct CampWarMember;
struct Reward;

namespace protocol::campwar {

using Record = Written<CampWarGame>;
using Member = Written<CampWarMember>;
// By team key
using Marches = Written<std::map<std::string, CampWarMarch>>;

struct Own {
  Member gbPlayer;
  FIELDS(gbPlayer)
};

// --- the hall

struct Seat {
  int xy = -1;
  FIELDS(xy)
};
struct Seats {
  // xy
  std::vector<int> cells;
  FIELDS(cells)
};
struct Cells {
  // By xy: see CampWarMapGrid.
  std::map<std::string, Value> cells;
  FIELDS(cells)
};
/// How an army would fare on a seat.
struct Way {
  // 1 to 4; 0 for no way.
  int chance = 0;
  int steps = 0;
  std::int64_t oil = 0;
  FIELDS(chance, steps, oil)
};
/// A fight on a seat, and which.
struct SeatReports {
  // an ArenaReport with `xy`, `taken`: see CampWarReport.
  std::vector<Value> reports;
  std::optional<int> newReport;
  FIELDS(reports, newReport)
};
struct CellInfo {
  Value cell;
  // Of the own armies.
  std::map<std::string, Way> ways;
  // The latest fights there.
  std::vector<Value> reports;
  FIELDS(cell, ways, reports)
};
struct AllMarches {
  Marches marches;
  FIELDS(marches)
};

// All that the hall's screen begins with.
inline constexpr Ask<Nothing, Record> kQueryMapInfo{15201};
// The hall is open, so tell what happens there.
inline constexpr Ask<Nothing, Record> kHeartbeat{15203};
inline constexpr Ask<Nothing, AllMarches> kQueryAllMarch{15208};
inline constexpr Ask<Seat, CellInfo> kQueryCellInfo{15209};
inline constexpr Ask<Seats, Cells> kQueryCellSimpleInfo{15215};

// --- armies

struct OfTeam {
  int team = 0;
  FIELDS(team)
};
struct Goal {
  int team = 0, to = 0;
  FIELDS(team, to)
};
struct CallBack {
  int team = 0;
  // Ends the ironing
  std::optional<bool> now;
  FIELDS(team, now)
};
struct Teams {
  // {army: {position: hero}}
  std::map<std::string, std::map<std::string, std::string>> teams;
  FIELDS(teams)
};
struct Marched {
  Marches marches;
  Member gbPlayer;
  FIELDS(marches, gbPlayer)
};
struct OilPrice {
  std::int64_t amount = 0;
  FIELDS(amount)
};
struct ArmyOf {
  std::string rid;
  std::optional<int> team;
  FIELDS(rid, team)
};
struct ArmyHeroes {
  // ArenaReport::Hero
  std::vector<Value> heroes;
  FIELDS(heroes)
};

inline constexpr Ask<Teams, Own> kSaveGbTeams{15206};
// The strongest, army 1 first.
inline constexpr Ask<Nothing, Own> kAutoGBTeamup{15223};
inline constexpr Ask<Goal, Marched> kTeamGoMarch{15207};
// Back, or home
inline constexpr Ask<CallBack, Marched> kQueryTakeAwayTeam{15214};
inline constexpr Ask<OfTeam, Own> kHpCure{15219};
inline constexpr Ask<OfTeam, OilPrice> kGetCureCost{15221};
inline constexpr Ask<ArmyOf, ArmyHeroes> kGetGBTeamInfo{15225};

// --- what is earned, and fights

struct Earned {
  Written<std::vector<Reward>> rewards;
  Member gbPlayer;
  FIELDS(rewards, gbPlayer)
};
struct OfFight {
  std::string id;
  FIELDS(id)
};
struct Replay {
  // Null when nobody remembers how it went.
  Written<ArenaFight> fight;
  FIELDS(fight)
};

// What the seats have earned.
inline constexpr Ask<Nothing, Earned> kObtainReward{15202};
// What lay under the seats.
inline constexpr Ask<Nothing, Earned> kObtainBattleRewards{15213};
inline constexpr Ask<OfFight, Replay> kQueryBattleReport{15210};
inline constexpr Ask<Nothing, SeatReports> kQueryCampBattleReport{15211};
// The player's own count as read.
inline constexpr Ask<Nothing, SeatReports> kQuerySelfBattleReport{15212};

// --- inventions

struct OfTech {
  std::string id;
  FIELDS(id)
};
struct Help {
  std::string id;
  Count amount;
  FIELDS(id, amount)
};
struct SharedTech {
  std::string id;
  int level = 0;
  std::int64_t exp = 0;
  std::optional<Member> gbPlayer;
  FIELDS(id, level, exp, gbPlayer)
};
struct SharedTechs {
  // {id: {level, exp}}
  Value techs;
  std::string recommended;
  FIELDS(techs, recommended)
};

inline constexpr Ask<OfTech, Own> kBaseTechUnlock{15220};
inline constexpr Ask<OfTech, Own> kPlayerTechLevelUp{15204};
inline constexpr Ask<Help, SharedTech> kCampTechLevelUp{15205};
inline constexpr Ask<Nothing, SharedTechs> kCampTechInfo{15218};
inline constexpr Ask<OfTech, SharedTechs> kRecommendTech{15229};

// --- the camp

struct Notice {
  // {releasePerson, notice, createTime, canUpdate}
  Value groupNotice;
  FIELDS(groupNotice)
};
struct NewNotice {
  std::string notice;
  // Of the one that was read, -1 for an empty door, 0 to write over it.
  std::int64_t createTime = 0;
  FIELDS(notice, createTime)
};
struct CampLetter {
  std::optional<std::string> title;
  std::string text;
  // A seat that it names, or -1.
  std::optional<int> xy;
  FIELDS(title, text, xy)
};
struct LettersLeft {
  // Today
  std::int64_t left = 0;
  Member gbPlayer;
  FIELDS(left, gbPlayer)
};

inline constexpr Ask<Nothing, Notice> kGetGroupNotice{15216};
inline constexpr Ask<NewNotice, Notice> kUpdateGroupNotice{15217};
inline constexpr Ask<CampLetter, LettersLeft> kSendGroupBattleMail{15228};

// --- rankings

struct Places {
  // From 1
  std::optional<int> start, end;
  FIELDS(start, end)
};
struct CampRanking {
  struct Camp {
    std::string id;
    std::int64_t points = 0;
    FIELDS(id, points)
  };
  // The best first
  std::vector<Camp> camps;
  FIELDS(camps)
};
struct HonourRanking {
  struct Player {
    int rank = 0;
    std::string rid, nickname, headImg, campId;
    std::int64_t honour = 0;
    FIELDS(rank, rid, nickname, headImg, campId, honour)
  };
  std::vector<Player> ranks;
  // The player's place; 0 for none.
  int own = 0;
  FIELDS(ranks, own)
};
struct OfPlayer {
  std::string rid;
  FIELDS(rid)
};
/// Somebody as the hall knows them.
struct Person {
  std::string nickname;
  int level = 1;
  double combat = 0;
  std::string headImg, campId;
  // Of this week
  std::int64_t honour = 0;
  FIELDS(nickname, level, combat, headImg, campId, honour)
};
struct Overview {
  // {id: {seats, points, banner}}: see CampWarCamp.
  Value camps;
  FIELDS(camps)
};

inline constexpr Ask<Places, CampRanking> kRequestRank{15222};
inline constexpr Ask<Places, HonourRanking> kGetGroupBattleRank{15226};
inline constexpr Ask<OfPlayer, Person> kGetGBRankPlayerInfo{15227};
inline constexpr Ask<Nothing, Overview> kGetGBOverview{15224};

// --- what the server says by itself, to who looks

struct HallChanges {
  std::map<std::string, Value> cells;
  Marches marches;
  // Team keys
  std::vector<std::string> gone;
  FIELDS(cells, marches, gone)
};
struct OwnFight {
  int newReport = 0;
  // Xy of a seat that an own army had, was folded at while others of its camp hold it, or came too late for.
  std::optional<int> lost, folded, late;
  FIELDS(newReport, lost, folded, late)
};
struct Stored {
  std::map<std::string, double> stored;
  FIELDS(stored)
};
struct NewPhase {
  // See CampWarSeason
  Value season;
  FIELDS(season)
};
struct FirstFind {
  int xy = -1;
  // Whose it is
  std::string campId;
  // A row of "Reward"
  std::string rewards;
  FIELDS(xy, campId, rewards)
};
struct EnemyComes {
  int xy = -1;
  std::int64_t endMillis = 0;
  FIELDS(xy, endMillis)
};
struct NewTarget {
  int xy = -1;
  Value camps;
  FIELDS(xy, camps)
};
struct ToHold {
  // xy
  std::vector<int> campTitleCells;
  FIELDS(campTitleCells)
};

inline constexpr Push<HallChanges> kCellsChangeDiff{2101};
inline constexpr Push<OwnFight> kBattleDataUpdate{2102};
inline constexpr Push<Stored> kHourlyReward{2103};
inline constexpr Push<Overview> kGroupInfoUpdate{2104};
inline constexpr Push<NewPhase> kGroupSeasonChange{2105};
inline constexpr Push<NewPhase> kGroupPhaseChange{2106};
inline constexpr Push<FirstFind> kGroupFirstBoxReward{2107};
inline constexpr Push<SharedTech> kGroupTechLevelUp{2108};
inline constexpr Push<EnemyComes> kGroupEnemyCome{2109};
inline constexpr Push<Seat> kGroupInBattle{2110};
inline constexpr Push<Overview> kGroupTitle{2111};
inline constexpr Push<NewTarget> kGroupTargetPlot{2112};
inline constexpr Push<ToHold> kDefendChange{2113};

enum ResultCode : int {
  kNoWay = 15251,
  kTooHurt = 15252,
  kNoOil = 15253,
  kDark = 15254,
  // Look again
  kChanged = 15255,
  kTooLate = 15256,
  kNoCamp = 15258,
  kNoticeChanged = 15259,
  kNoLetters = 15260,
  kEmptyCan = 15261,
};

}  // namespace protocol::campwar
}  // namespace qel
