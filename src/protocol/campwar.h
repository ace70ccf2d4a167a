#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "protocol/Ask.h"

/// What client and server say to each other about the Seat War. The server keeps the map and the armies of all players.
///
/// In messages a seat is a number, 1000 x + y, mostly called `xy`. `team` is the number of one of the player's armies,
/// from 1. A team key, "role id:number", names anybody's army.
///
/// A Record is whatever an answer or a push tells of the map, for CampWarGame::sync(). It can have {groupNotice,
/// mapInfo: {seasonId, mapConfigId, id, camps, gbCellInfoMap, eventSupervisor}, gbPlayer: CampWarMember, season,
/// newReport, campTitleCells, found: [xy] of seats whose hidden rewards were found, techs, recommended, marches: {team
/// key: CampWarMarch}, stored}.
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
using Marches = Written<std::map<std::string, CampWarMarch>>;

/// The player's own part: armies, techs and what they have earned.
struct OwnMember {
  Member gbPlayer;
  FIELDS(gbPlayer)
};

// --- the map

struct Seat {
  int xy = -1;
  FIELDS(xy)
};
struct Seats {
  // The xy of each seat.
  std::vector<int> cells;
  FIELDS(cells)
};
struct Cells {
  // {xy: the fields of a CampWarMapGrid}
  std::map<std::string, Value> cells;
  FIELDS(cells)
};
/// An army's way to a seat, and its chances there.
struct Way {
  // From 1, poor, to 4, safe; 0 when the army can't go there.
  int chance = 0;
  int steps = 0;
  std::int64_t oil = 0;
  FIELDS(chance, steps, oil)
};
struct SeatReports {
  // Each is an ArenaReport with `xy` and `taken` besides: see CampWarReport.
  std::vector<Value> reports;
  std::optional<int> newReport;
  FIELDS(reports, newReport)
};
struct CellInfo {
  Value cell;
  // {number of one of the player's armies: its way to this seat}
  std::map<std::string, Way> ways;
  // The latest fights on this seat.
  std::vector<Value> reports;
  FIELDS(cell, ways, reports)
};
struct AllMarches {
  Marches marches;
  FIELDS(marches)
};

// Everything that the Seat War's screen needs when it opens.
inline constexpr Ask<Nothing, Record> kQueryMapInfo{15201};
// Sent every half minute while the screen is open, because only players who send it get pushes about the hall.
inline constexpr Ask<Nothing, Record> kHeartbeat{15203};
inline constexpr Ask<Nothing, AllMarches> kQueryAllMarch{15208};
inline constexpr Ask<Seat, CellInfo> kQueryCellInfo{15209};
inline constexpr Ask<Seats, Cells> kQueryCellSimpleInfo{15215};

// --- armies

struct TeamNumber {
  int team = 0;
  FIELDS(team)
};
struct MarchOrder {
  // `to` is the xy of the seat to which the army marches.
  int team = 0, to = 0;
  FIELDS(team, to)
};
struct TeamRecall {
  int team = 0;
  // Pays for a beaten army to be ready at once.
  std::optional<bool> now;
  FIELDS(team, now)
};
struct Teams {
  // {number of an army: {position: hero id}}
  std::map<std::string, std::map<std::string, std::string>> teams;
  FIELDS(teams)
};
struct Marched {
  Marches marches;
  Member gbPlayer;
  FIELDS(marches, gbPlayer)
};
/// The oil that healing an army costs.
struct OilPrice {
  std::int64_t amount = 0;
  FIELDS(amount)
};
struct ArmyKey {
  std::string rid;
  std::optional<int> team;
  FIELDS(rid, team)
};
struct ArmyHeroes {
  // The fields of ArenaReport::Hero.
  std::vector<Value> heroes;
  FIELDS(heroes)
};

inline constexpr Ask<Teams, OwnMember> kSaveGbTeams{15206};
// Makes the strongest possible armies of the player's heroes, army 1 first.
inline constexpr Ask<Nothing, OwnMember> kAutoGBTeamup{15223};
inline constexpr Ask<MarchOrder, Marched> kTeamGoMarch{15207};
// Turns a marching army back, or calls one home from its seat.
inline constexpr Ask<TeamRecall, Marched> kQueryTakeAwayTeam{15214};
inline constexpr Ask<TeamNumber, OwnMember> kHpCure{15219};
inline constexpr Ask<TeamNumber, OilPrice> kGetCureCost{15221};
inline constexpr Ask<ArmyKey, ArmyHeroes> kGetGBTeamInfo{15225};

// --- what is earned, and fights

struct Earned {
  Written<std::vector<Reward>> rewards;
  Member gbPlayer;
  FIELDS(rewards, gbPlayer)
};
struct FightId {
  std::string id;
  FIELDS(id)
};
struct Replay {
  // Null when the fight can't be shown any more.
  Written<ArenaFight> fight;
  FIELDS(fight)
};

// Takes what the player's seats have earned.
inline constexpr Ask<Nothing, Earned> kObtainReward{15202};
// Takes the rewards that the player's camp has found under seats.
inline constexpr Ask<Nothing, Earned> kObtainBattleRewards{15213};
inline constexpr Ask<FightId, Replay> kQueryBattleReport{15210};
inline constexpr Ask<Nothing, SeatReports> kQueryCampBattleReport{15211};
// The player's own reports; they count as read from then on.
inline constexpr Ask<Nothing, SeatReports> kQuerySelfBattleReport{15212};

// --- technologies, of the player and of the camp

struct TechId {
  std::string id;
  FIELDS(id)
};
struct TechSupport {
  std::string id;
  // How much the player gives to this tech of the camp.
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
  // {technology id: {level, exp}}
  Value techs;
  std::string recommended;
  FIELDS(techs, recommended)
};

inline constexpr Ask<TechId, OwnMember> kBaseTechUnlock{15220};
inline constexpr Ask<TechId, OwnMember> kPlayerTechLevelUp{15204};
inline constexpr Ask<TechSupport, SharedTech> kCampTechLevelUp{15205};
inline constexpr Ask<Nothing, SharedTechs> kCampTechInfo{15218};
inline constexpr Ask<TechId, SharedTechs> kRecommendTech{15229};

// --- the camp

struct Notice {
  // {releasePerson, notice, createTime, canUpdate}: canUpdate tells whether this player may write it.
  Value groupNotice;
  FIELDS(groupNotice)
};
struct NewNotice {
  std::string notice;
  // createTime of the notice that the player has read, -1 when there was none. The change is refused when somebody else
  // has written a newer one; 0 replaces any notice.
  std::int64_t createTime = 0;
  FIELDS(notice, createTime)
};
struct CampLetter {
  std::optional<std::string> title;
  std::string text;
  // A seat to attack or to hold, which the letter names; -1 for none.
  std::optional<int> xy;
  FIELDS(title, text, xy)
};
struct LettersLeft {
  // How many letters the player may still write today.
  std::int64_t left = 0;
  Member gbPlayer;
  FIELDS(left, gbPlayer)
};

inline constexpr Ask<Nothing, Notice> kGetGroupNotice{15216};
inline constexpr Ask<NewNotice, Notice> kUpdateGroupNotice{15217};
inline constexpr Ask<CampLetter, LettersLeft> kSendGroupBattleMail{15228};

// --- rankings

struct RankRange {
  // The first and last place to list, from 1.
  std::optional<int> start, end;
  FIELDS(start, end)
};
struct CampRanking {
  struct Camp {
    std::string id;
    std::int64_t points = 0;
    FIELDS(id, points)
  };
  // The best camp first.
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
  // The player's own place; 0 when he has none.
  int own = 0;
  FIELDS(ranks, own)
};
struct PlayerId {
  std::string rid;
  FIELDS(rid)
};
/// A player as the ranking shows him.
struct RankedPlayer {
  std::string nickname;
  int level = 1;
  double combat = 0;
  std::string headImg, campId;
  // The honour of this week.
  std::int64_t honour = 0;
  FIELDS(nickname, level, combat, headImg, campId, honour)
};
struct Overview {
  // {camp id: {seats, points, banner}}: see CampWarCamp.
  Value camps;
  FIELDS(camps)
};

/// The ranking of the camps.
inline constexpr Ask<RankRange, CampRanking> kRequestRank{15222};
/// The ranking of the players by honour.
inline constexpr Ask<RankRange, HonourRanking> kGetGroupBattleRank{15226};
inline constexpr Ask<PlayerId, RankedPlayer> kGetGBRankPlayerInfo{15227};
inline constexpr Ask<Nothing, Overview> kGetGBOverview{15224};

// --- pushes, for players who have the screen open

struct HallChanges {
  // {xy: the fields of a CampWarMapGrid}
  std::map<std::string, Value> cells;
  Marches marches;
  // Team keys of armies that are no longer on the way.
  std::vector<std::string> gone;
  FIELDS(cells, marches, gone)
};
struct OwnFight {
  int newReport = 0;
  // The xy of a seat where something has happened to one of the player's armies. lost: it was beaten, and its camp has
  // lost the seat; folded: it was beaten, but others of its camp hold the seat; late: it found no free place there and
  // went home.
  std::optional<int> lost, folded, late;
  FIELDS(newReport, lost, folded, late)
};
struct StoredGoods {
  // What the player's seats and base have earned: amounts by item.
  std::map<std::string, double> stored;
  FIELDS(stored)
};
struct NewPhase {
  // The fields of a CampWarSeason.
  Value season;
  FIELDS(season)
};
struct FirstFind {
  int xy = -1;
  // The camp that has found the reward.
  std::string campId;
  // A row of "Reward"
  std::string rewards;
  FIELDS(xy, campId, rewards)
};
struct EnemyComes {
  // The seat that is attacked, and the server ms when the army arrives.
  int xy = -1;
  std::int64_t endMillis = 0;
  FIELDS(xy, endMillis)
};
struct NewTarget {
  // The seat that the camp wants to take next, and all camps as in Overview.
  int xy = -1;
  Value camps;
  FIELDS(xy, camps)
};
struct SeatsToHold {
  // The xy of seats that the camp is asked to hold.
  std::vector<int> campTitleCells;
  FIELDS(campTitleCells)
};

inline constexpr Push<HallChanges> kCellsChangeDiff{2101};
/// One of the player's armies has fought.
inline constexpr Push<OwnFight> kBattleDataUpdate{2102};
inline constexpr Push<StoredGoods> kHourlyReward{2103};
/// Camps have won or lost seats.
inline constexpr Push<Overview> kGroupInfoUpdate{2104};
/// A new season has begun.
inline constexpr Push<NewPhase> kGroupSeasonChange{2105};
/// A new week of the season has begun, or its Monday is over, on which no army marches.
inline constexpr Push<NewPhase> kGroupPhaseChange{2106};
/// A camp has found the reward under a seat.
inline constexpr Push<FirstFind> kGroupFirstBoxReward{2107};
inline constexpr Push<SharedTech> kGroupTechLevelUp{2108};
inline constexpr Push<EnemyComes> kGroupEnemyCome{2109};
/// Armies fight on this seat.
inline constexpr Push<Seat> kGroupInBattle{2110};
/// A new week has begun, so the camps have other seats, points and titles.
inline constexpr Push<Overview> kGroupTitle{2111};
inline constexpr Push<NewTarget> kGroupTargetPlot{2112};
inline constexpr Push<SeatsToHold> kDefendChange{2113};

enum ResultCode : int {
  // The army can't walk to the seat over seats of its camp.
  kNoWay = 15251,
  // The army has too little health to march.
  kTooHurt = 15252,
  kNoOil = 15253,
  // On Mondays no army marches.
  kRestDay = 15254,
  // The map or the army has changed since the player looked.
  kChanged = 15255,
  // The army has marched on a foreign seat for too long to turn back.
  kTooLate = 15256,
  // The player has not chosen a camp.
  kNoCamp = 15258,
  // Somebody else has written the notice since the player read it.
  kNoticeChanged = 15259,
  // The player has no title, or has written all letters of the day.
  kNoLetters = 15260,
  // The player's seats and base have earned nothing that could be taken.
  kNothingStored = 15261,
};

}  // namespace protocol::campwar
}  // namespace qel
