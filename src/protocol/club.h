#pragma once

/// What client and server say to each other about clubs.
///
///   player.clubId            "" for who is in none
///   player.playerClub {
///     donateCount {value}    gifts left today
///     lastJoinTime, lastQuitTime, joinedClubCount   server seconds; how many clubs so far
///     sendClubMailCount {value}, welcomeMsg, selfEditWelMsg, welcomeIndex   of the club, as the leader set them
///     training {spots, times, exp ...}              see ClubPractice
///     clubBossInfo, playerTVInfo                    see ClubBoss and ClubTolvekSystem
///   }
///
/// A `club` is {clubId, name, icon, level, position, proprieterRid, proprieterName, proprieterHero, manifesto,
/// auditCondition {type, level, combat}, playerCount, memberLimit, eliteLimit, recruitTime, techs {tech: {points:
/// {point: {level, exp}}}}, recommend, expToday, expLimit}; others get it without what is for members alone. Pages are
/// {start, end} -> {lb, pr}, at most 20 rows of {rank ...}; a player's row is a card as friends have them, with what
/// the list is about.
namespace qel::protocol::club {

enum Opcode : int {
  kClubInfo = 11901,         // {} -> {club, news, today}; without a club {}. `today` is {kettle: it whistles, derby:
                             //   fights left, absent while there are none}
  kApplyList = 11902,        // {} -> {lb}: clubs that the player has asked
  kMemberList = 11903,       // page -> rows with position, joined, gifts (of this week), cheered
  kApplyEnterClub = 11904,   // {clubId} -> {club} when the door stood open
  kQuickJoinClub = 11905,    // {} -> {club}
  kCreateClub = 11906,       // {name, icon} -> {club}
  kSearchClub = 11907,       // page and {name} -> {lb, total}: clubs; "" gives those with free chairs
  kCancelJoinApply = 11908,  // {clubId}
  kChangeHeadImg = 11909,    // {icon} -> {club}, as all that follow up to the next gap
  kChangeName = 11910,       // {name}
  kChangeAnnounce = 11911,   // {text}
  kQuitClub = 11912,         // {}
  kLogList = 11913,          // {} -> {lb}: {time, key, params}, the newest first
  kAuditList = 11914,        // page -> rows with applyTime, and hasApplyCount
  kAgreeApply = 11915,       // {rid}
  kRefuseApply = 11916,      // {rid}, or "All"
  kThresholdMax = 11917,     // {} -> {level, combat}
  kSetThreshold = 11918,     // {type, level, combat} -> {club}
  kSendRecruit = 11919,      // {} -> {recruitTime}
  kSetWelcome = 11920,       // {index}, from 1, or {text}
  kSendMail = 11921,         // {title, text}
  kKickOut = 11922,          // {rid}
  kChangePosition = 11923,   // {rid, position}; the leader's own position hands the key over; {rid} of the player
                             //   himself asks a leader of paper for it
  kClubSimpleInfo = 11924,   // {} -> {club}
  kTargetClubInfo = 11925,   // {clubId} -> {club}
  kModifyAnnounce = 11926,   // {text} -> {club}
  kInviteList = 11927,       // {} -> {lb, total}
  kInviteOne = 11928,        // {rid}
  kInviteAll = 11929,        // {rids}
  kAgreeInvite = 11930,      // {clubId} -> {club}
  kDenyInvite = 11931,       // {clubId}
  kCreateClubFree = 11932,   // {name, icon} -> {club}: for who never had one

  kClubEgg = 12104,   // {} -> {rewards, days}: the kettle in the clubhouse, once a day
  kClubEgg3 = 12105,  // {} -> {rewards}: on the third day in a row

  kDonationInfo = 12301,  // {pointId} -> {gifts: [{nickname, times}]}: who gave today
  kDonate = 12302,  // {techId, pointId, donation: row of "ClubDonation", times: 1, or 0 for all} -> {exp, rewards}
  kRecommendPoint = 12330,  // {pointId} -> {club}: the leader asks for gifts there

  // `training` is {spots: [{heroId, exp, minutes}], places, price, times, cheers, speed, next {cheers, speed}, star}
  kTrainInfo = 12308,        // {} -> {training}, as all up to the board
  kChangeTrainTeam = 12309,  // {spot, heroId}: whoever stood there takes what he has learnt
  kLeaveTrain = 12316,       // {spot}
  kBuyTrainSpot = 12314,     // {}: the next one
  kTrainStar = 12311,        // {rid}: the leader names the star of the day
  kBoostPlayer = 12307,      // {rid} -> {training, rewards}
  kAutoBoostOnce = 12312,    // {}: whoever has the fewest cheers
  kAutoBoostAll = 12313,     // {}: the same with all that are left
  kTrainBoard = 12310,       // page -> rows with cheers, and cheered: by the player
  kTrainBoostInfo = 12306,   // {rid} -> {cheered: [nickname]}
  kTrainBoostInfo2 = 12317,  // the same

  kBossEnter = 13501,       // {} -> what ClubBoss knows
  kBossPointInfo = 13502,   // {pointId} -> {hpPct, lb, pr: as the damage ranking}
  kBeginFight = 13503,      // {pointId} -> {stageId, playerData, bossHp, bossHpMax, counterFactor, logicSeed, dataSeed}
  kEndFight = 13504,        // {battle, resultData, pointId} -> {damage, damagePct, hpPct, last, rewards}, or
                            // {killedByOther}, or {battleExpired: 1 for who has left the club}
  kTakePassReward = 13505,  // {pointId} -> {rewards}
  kTakeProgressReward = 13506,  // {pointId, index} -> {rewards}
  kPointPassRank = 13507,       // {pointId, start, end} -> rows {clubId, clubName, headImg, ts (ms)}, selfClub
  kDamageRank = 13508,          // the same -> rows with dps
  kMembersProgress = 13509,     // {} -> {lb: who came today, with times; came, all}
  kTakeAllRewards = 13510,      // {} -> {reward}
  kAddLike = 13511,             // {rid, clubId} -> {rewards}
  kQuickFight = 13512,          // {pointId} -> as the end of a fight, for all tries that are left

  kOpenNewPack = 12328,   // {} -> a pack: {gems: [quality], rewardId, ribbons}
  kReopenPack = 12325,    // {index} -> the pack; no bead gets worse
  kTolvekFinish = 12329,  // {} -> {rewards}: of all packs of the day
  kGetAnnounce = 12326,   // {since} -> {announces: [{time (ms), nickname, itemId, amount}]}
  kTolvekRank = 12327,    // page -> rows with value: the worth of today's beads

  // Of the Derby. `main` is what ClubArena reads.
  kArenaMain = 13601,       // {} -> {main}
  kArenaRivals = 13602,     // {themeId} -> {main}: others to fight with
  kArenaFight = 13603,      // {themeId, rid, place} -> {fight: as all arenas have it, rewards, main}
  kArenaReports = 13604,    // {} -> {reports}
  kArenaReport = 13605,     // {themeId, reportId} -> {fight}
  kArenaSelfScore = 13606,  // {} -> {details: [{themeId, rank, score, weight}]}
  kArenaTeam = 13607,       // {themeId, heroes} -> {main}
  kArenaTakeBox = 13608,    // {} -> {rewards, main}: all steps that are reached, and the prize of the club's place
  kArenaBuyTimes = 13609,   // {} -> {main}
};

enum Push : int {
  kPushClubChange = 1008,      // {club}; without one the player has no club any more
  kPushPlayerChange = 1009,    // {joined, left}: role ids
  kPushPositionChange = 1010,  // {positions: {rid: position}}
  kPushRedPoint = 1011,        // {apply}: whether somebody stands at the door
  kPushTrainChange = 1013,     // {}
  kPushRecommend = 1803,       // {club}: an invitation
  kPushBossPoint = 1804,       // {id, hpPct}
};

enum ResultCode : int {
  kClubGone = 20201,
  kClubFull = 20202,
  kDoorClosed = 20203,  // or the player does not meet its terms
  kNotAllowed = 20204,
  kNameTaken = 20205,
  kBadName = 20206,
  kHasClub = 20207,
  kTooSoon = 20208,
  kNoMailsLeft = 20209,
  kAskedAlready = 20210,
  kRivalMoved = 20211,
  kClubTooSmall = 20212,  // its level does not reach
};

}  // namespace qel::protocol::club
