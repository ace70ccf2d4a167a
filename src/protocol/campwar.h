#pragma once

/// What client and server say to each other about the Seat War. The hall and everybody's armies are the server's; no
/// request leaves anything half done.
///
/// Seats are told by their key, 1000 x + y; `team` is the number of one of the player's armies, from 1.
/// "The record" is {groupNotice, mapInfo: {seasonId, mapConfigId, id, camps, gbCellInfoMap, eventSupervisor}, gbPlayer:
/// CampWarMember, season, newReport, campTitleCells, found: [xy] of seats under which somebody has looked, techs,
/// recommended, marches: {team key: CampWarMarch}}: see CampWarGame.
namespace qel::protocol::campwar {

enum Opcode : int {
  kQueryMapInfo = 15201,             // {} -> the record: all that the hall's screen begins with
  kObtainReward = 15202,             // {} -> {rewards, gbPlayer}: what the seats have earned
  kHeartbeat = 15203,                // {}: the hall is open, so tell what happens there
  kPlayerTechLevelUp = 15204,        // {id} -> {gbPlayer}
  kCampTechLevelUp = 15205,          // {id, amount} -> {exp, level, gbPlayer}
  kSaveGbTeams = 15206,              // {teams: {army: {position: hero}}} -> {gbPlayer}
  kTeamGoMarch = 15207,              // {team, to} -> {gbPlayer, marches}
  kQueryAllMarch = 15208,            // {} -> {marches}
  kQueryCellInfo = 15209,            // {xy} -> {cell, ways: {army: {chance: 0 for no way, 1 to 4, steps, oil}}, reports}
  kQueryBattleReport = 15210,        // {id} -> {fight: ArenaFight}
  kQueryCampBattleReport = 15211,    // {} -> {reports: [ArenaReport with `xy`, `taken`]}
  kQuerySelfBattleReport = 15212,    // {} -> the same of the player; they count as read
  kObtainBattleRewards = 15213,      // {} -> {rewards}: what lay under the seats
  kQueryTakeAwayTeam = 15214,        // {team, now} -> {gbPlayer, marches}: back, or home; `now` ends the ironing
  kQueryCellSimpleInfo = 15215,      // {cells: [xy]} -> {cells}
  kGetGroupNotice = 15216,           // {} -> {groupNotice}
  kUpdateGroupNotice = 15217,        // {notice, createTime: of the one that was read, -1 for an empty door, 0 to write over it}
  kCampTechInfo = 15218,             // {} -> {techs: {id: {level, exp}}, recommended}
  kHpCure = 15219,                   // {team} -> {gbPlayer}
  kBaseTechUnlock = 15220,           // {id} -> {gbPlayer}
  kGetCureCost = 15221,              // {team} -> {amount}
  kRequestRank = 15222,              // {start, end} -> {camps: [{id, points}]}
  kAutoGBTeamup = 15223,             // {} -> {gbPlayer}: the strongest, army 1 first
  kGetGBOverview = 15224,            // {} -> {camps: {id: {seats, points, banner}}}
  kGetGBTeamInfo = 15225,            // {rid, team} -> {heroes}
  kGetGroupBattleRank = 15226,       // {start, end} -> {ranks: [{rid, nickname, campId, honour}], own}
  kGetGBRankPlayerInfo = 15227,      // {rid} -> {nickname, level, combat, headImg, campId, honour}
  kSendGroupBattleMail = 15228,      // {title, text, xy: or -1} -> {left}
  kRecommendTech = 15229,            // {id}
};

enum Push : int {
  kCellsChangeDiff = 2101,     // {cells, marches, gone: [team key]}
  kBattleDataUpdate = 2102,    // {newReport}
  kHourlyReward = 2103,        // {stored}
  kGroupInfoUpdate = 2104,     // {camps}
  kGroupSeasonChange = 2105,   // {season, mapInfo}
  kGroupPhaseChange = 2106,    // {season, mapInfo}
  kGroupFirstBoxReward = 2107, // {xy, campId: whose it is, rewards}
  kGroupTechLevelUp = 2108,    // {id, level, exp}
  kGroupEnemyCome = 2109,      // {xy, endMillis}
  kGroupInBattle = 2110,       // {xy}
  kGroupTitle = 2111,          // {camps}
  kGroupTargetPlot = 2112,     // {xy, camps}
  kDefendChange = 2113,        // {campTitleCells}
};

enum Code : int {
  kNoWay = 15251,
  kTooHurt = 15252,
  kNoOil = 15253,
  kDark = 15254,
  kChanged = 15255,  // look again
  kTooLate = 15256,
  kNoCamp = 15258,
  kNoticeChanged = 15259,
  kNoLetters = 15260,
};

}  // namespace qel::protocol::campwar
