#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "protocol/Ask.h"
#include "protocol/fight.h"

/// What client and server say to each other about clubs.
///
///   player.clubId            "" while the player is in no club
///   player.playerClub {
///     donateCount {value}    donations that the player can still make today
///     lastJoinTime, lastQuitTime, joinedClubCount   server seconds; number of clubs that the player has been in
///     sendClubMailCount {value}, welcomeMsg, selfEditWelMsg, welcomeIndex   of the club; only its leader has them
///     training {spots, times, exp ...}              see server/features/club/Training.cpp
///     clubBossInfo, playerTVInfo                    see ClubBoss and ClubTolvekSystem
///   }
///
/// Players get only a part of the data of other clubs. In lists, a row about a player has the fields of a card in
/// protocol/friends.h and a few more.
namespace qel {

struct ArenaFight;
struct ArenaReport;
struct ClubArena;
class ClubBoss;
struct ClubInfo;
struct Reward;
struct TolvekPack;

namespace protocol::club {

struct OfClub {
  std::string clubId;
  FIELDS(clubId)
};
struct OfPlayer {
  std::string rid;
  FIELDS(rid)
};
/// A point of the club's technology, or of the club boss.
struct OfPoint {
  std::string pointId;
  FIELDS(pointId)
};
struct Words {
  std::string text;
  FIELDS(text)
};
/// The first and last place of a list, from 1. An answer has at most 20 rows.
struct Page {
  std::optional<int> start, end;
  FIELDS(start, end)
};

/// The club after a request; left out when the player is in no club.
struct ClubNow {
  std::optional<Written<ClubInfo>> club;
  FIELDS(club)
};
/// A page of a list of players or clubs.
struct Rows {
  // One row for each player or club.
  std::vector<Value> lb;
  // The row of the player who asks.
  std::optional<Value> pr;
  // `total` counts the players or clubs on all pages, `hasApplyCount` all applicants of the club.
  std::optional<int> total, hasApplyCount;
  FIELDS(lb, pr, total, hasApplyCount)
};
/// The rewards that the player has just been given.
struct TakenRewards {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};

// --- the clubhouse

/// An event that the club's log keeps for a while.
struct LogLine {
  // Server seconds when the event happened.
  std::int64_t time = 0;
  // The key of a text, and the values of the text's parameters.
  std::string key;
  Value params;
  FIELDS(time, key, params)
};
struct ClubLog {
  // The newest line first.
  std::vector<LogLine> lb;
  FIELDS(lb)
};
struct Clubhouse {
  struct Today {
    // The player can still take today's gift, which the clubhouse's kettle holds: see kTakeDailyGift.
    bool kettle = false;
    // Fights left in the Derby (ClubArena) today; left out while the player can't take part.
    std::optional<std::int64_t> derby;
    FIELDS(kettle, derby)
  };
  std::optional<Written<ClubInfo>> club;
  // Lines of the club's log since the player last opened the clubhouse, the oldest first.
  std::optional<std::vector<LogLine>> news;
  std::optional<Today> today;
  FIELDS(club, news, today)
};
struct Founding {
  std::string name, icon;
  FIELDS(name, icon)
};
struct Welcome {
  // The place of a ready greeting in "Club_WelcomeMsg", from 1; 0 for the leader's own words in `text`.
  std::optional<int> index;
  std::optional<std::string> text;
  FIELDS(index, text)
};
/// The most bytes that the text of a Letter may have.
inline constexpr std::size_t kLongestLetter = 301;
struct Letter {
  std::optional<std::string> title;
  std::string text;
  FIELDS(title, text)
};
/// The new icon of a club: an `id` of "Club_Icon".
struct Icon {
  std::string icon;
  FIELDS(icon)
};
struct Name {
  std::string name;
  FIELDS(name)
};
struct DailyGift {
  Written<std::vector<Reward>> rewards;
  // Days in a row on which the player has taken the daily gift.
  int days = 0;
  FIELDS(rewards, days)
};

inline constexpr Ask<Nothing, Clubhouse> kClubInfo{11901};
// Answers like kClubInfo, but without `news` and `today.derby`.
inline constexpr Ask<Nothing, Clubhouse> kClubSimpleInfo{11924};
inline constexpr Ask<OfClub, ClubNow> kTargetClubInfo{11925};
inline constexpr Ask<Founding, ClubNow> kCreateClub{11906};
// Founds a club for free. Only for players who were never in one.
inline constexpr Ask<Founding, ClubNow> kCreateClubFree{11932};
inline constexpr Ask<Nothing, ClubLog> kLogList{11913};
inline constexpr Ask<Icon, ClubNow> kChangeHeadImg{11909};
inline constexpr Ask<Name, ClubNow> kChangeName{11910};
// Both requests change the club's notice.
inline constexpr Ask<Words, ClubNow> kChangeAnnounce{11911};
inline constexpr Ask<Words, ClubNow> kModifyAnnounce{11926};
inline constexpr Ask<Welcome, ClubNow> kSetWelcome{11920};
inline constexpr Ask<Letter, ClubNow> kSendMail{11921};
// Takes the gift that the clubhouse's kettle holds for each member once a day.
inline constexpr Ask<Nothing, DailyGift> kTakeDailyGift{12104};
// Takes another gift, for members who have taken the daily gift on three days in a row.
inline constexpr Ask<Nothing, TakenRewards> kTakeThirdDayGift{12105};

// --- joining a club

struct ClubSearch {
  std::optional<int> start, end;
  // Lists clubs whose name contains this text; clubs with room for new members when it is "".
  std::string name;
  FIELDS(start, end, name)
};
struct AcceptedApplicant {
  // The applicant has withdrawn the application, or is in another club.
  std::optional<bool> gone;
  std::optional<Written<ClubInfo>> club;
  FIELDS(gone, club)
};
/// The conditions for joining a club: see ClubAuditCondition.
struct JoinTerms {
  int type = 1;
  std::optional<int> level;
  std::optional<double> combat;
  FIELDS(type, level, combat)
};
struct RecruitSent {
  // Server seconds when the club's call for members was posted in the chat.
  std::int64_t recruitTime = 0;
  FIELDS(recruitTime)
};
struct ManyPlayers {
  std::vector<std::string> rids;
  FIELDS(rids)
};
struct InviteSearch {
  // Asks for other players than those of the last answer.
  std::optional<bool> others;
  FIELDS(others)
};

inline constexpr Ask<ClubSearch, Rows> kSearchClub{11907};
// Joins the club at once when it is open or has invited the player. Otherwise it gets an application, and the answer
// has no club.
inline constexpr Ask<OfClub, ClubNow> kApplyEnterClub{11904};
inline constexpr Ask<OfClub> kCancelJoinApply{11908};
// Clubs to which the player has applied.
inline constexpr Ask<Nothing, Rows> kApplyList{11902};
inline constexpr Ask<Nothing, ClubNow> kQuickJoinClub{11905};
// Players who have applied to the club, each with `applyTime`.
inline constexpr Ask<Page, Rows> kAuditList{11914};
inline constexpr Ask<OfPlayer, AcceptedApplicant> kAgreeApply{11915};
// Refuses one application, or all of them for the rid "All".
inline constexpr Ask<OfPlayer, ClubNow> kRefuseApply{11916};
// The highest conditions that the leader may set.
inline constexpr Ask<Nothing, JoinTerms> kThresholdMax{11917};
// Sets the conditions for joining the club.
inline constexpr Ask<JoinTerms, ClubNow> kSetThreshold{11918};
// Calls for members in the chat of the town.
inline constexpr Ask<Nothing, RecruitSent> kSendRecruit{11919};
// Players whom the club could invite, each with `isInvited`.
inline constexpr Ask<InviteSearch, Rows> kInviteList{11927};
inline constexpr Ask<OfPlayer, ClubNow> kInviteOne{11928};
inline constexpr Ask<ManyPlayers, ClubNow> kInviteAll{11929};
inline constexpr Ask<OfClub, ClubNow> kAgreeInvite{11930};
inline constexpr Ask<OfClub> kDenyInvite{11931};

// --- the members

struct MemberPage {
  std::optional<int> start, end;
  // Left out for the player's own club.
  std::optional<std::string> clubId;
  FIELDS(start, end, clubId)
};
struct NewPosition {
  // With the player's own rid, the request asks a neighbour who leads the club to hand the leadership over.
  std::string rid;
  // A ClubPosition. With the leader's, the player hands his leadership over.
  int position = 0;
  FIELDS(rid, position)
};

inline constexpr Ask<MemberPage, Rows> kMemberList{11903};
inline constexpr Ask<OfPlayer, ClubNow> kKickOut{11922};
inline constexpr Ask<NewPosition, ClubNow> kChangePosition{11923};
inline constexpr Ask<> kQuitClub{11912};

// --- donations
struct Donation {
  // A row of "ClubDonation"
  std::string techId, pointId, donation;
  // 0 makes all donations that the player has left and the point still needs; any other number makes one.
  std::optional<int> times;
  FIELDS(techId, pointId, donation, times)
};
struct DonationResult {
  // Exp that the donation has added to the technology point.
  std::int64_t exp = 0;
  // The club has reached its daily limit of exp, so a part of the donation added none.
  bool full = false;
  Written<std::vector<Reward>> rewards;
  Written<ClubInfo> club;
  FIELDS(exp, full, rewards, club)
};
struct Donors {
  struct Donor {
    std::string nickname;
    int times = 0;
    FIELDS(nickname, times)
  };
  // Members who have donated to the technology point today.
  std::vector<Donor> gifts;
  FIELDS(gifts)
};

inline constexpr Ask<OfPoint, Donors> kDonationInfo{12301};
inline constexpr Ask<Donation, DonationResult> kDonate{12302};
// The leader recommends a technology point for the members' donations.
inline constexpr Ask<OfPoint, ClubNow> kRecommendPoint{12330};

// --- training

struct TrainingNow {
  struct Spot {
    std::string heroId;
    // Exp that the hero has earned in this training so far.
    std::int64_t exp = 0;
    // Minutes of training so far, without those that cheers have added.
    double minutes = 0;
    FIELDS(heroId, exp, minutes)
  };
  /// The next higher speed of training.
  struct Next {
    // How many cheers the members need for it in one day, and by how many percent training is faster then.
    int cheers = 0, speed = 0;
    FIELDS(cheers, speed)
  };
  std::vector<Spot> spots;
  // How many training spots a player can have at most.
  int places = 0;
  // The price of the next training spot in diamonds; left out when the player has all spots.
  std::optional<std::int64_t> price;
  // How many times the player can still cheer today.
  std::int64_t times = 0;
  // Today's cheers of all members together, and by how many percent they make training faster.
  int cheers = 0, speed = 0;
  // The role id of the member for whom each cheer counts twice today; "" for none.
  std::string star;
  std::optional<Next> next;
  FIELDS(spots, places, price, times, cheers, speed, star, next)
};
struct Trained {
  TrainingNow training;
  // What the player got for cheering.
  std::optional<Written<std::vector<Reward>>> rewards;
  FIELDS(training, rewards)
};
struct TrainSpot {
  int spot = 0;
  FIELDS(spot)
};
struct Trainee {
  int spot = 0;
  std::string heroId;
  FIELDS(spot, heroId)
};
struct CheeredBy {
  // Names of the members who have cheered for this player today.
  std::vector<std::string> cheered;
  FIELDS(cheered)
};

inline constexpr Ask<Nothing, Trained> kTrainInfo{12308};
// Puts a hero on a training spot. The hero who was there gets the exp that he has earned.
inline constexpr Ask<Trainee, Trained> kChangeTrainTeam{12309};
inline constexpr Ask<TrainSpot, Trained> kLeaveTrain{12316};
inline constexpr Ask<Nothing, Trained> kBuyTrainSpot{12314};
// The leader chooses the member for whom each cheer counts twice today.
inline constexpr Ask<OfPlayer, Trained> kTrainStar{12311};
inline constexpr Ask<OfPlayer, Trained> kBoostPlayer{12307};
// Cheers for the member who has the fewest cheers.
inline constexpr Ask<Nothing, Trained> kAutoBoostOnce{12312};
inline constexpr Ask<Nothing, Trained> kAutoBoostAll{12313};
// Lists the other members, each with `cheers`, today's cheers for him, and `cheered`: whether the player was among
// those who cheered.
inline constexpr Ask<Page, Rows> kTrainBoard{12310};
// Both requests tell who has cheered for a member today.
inline constexpr Ask<OfPlayer, CheeredBy> kTrainBoostInfo{12306};
inline constexpr Ask<OfPlayer, CheeredBy> kTrainBoostInfo2{12317};

// --- the club boss, called Giant on the screen
struct PointPage {
  std::string pointId;
  std::optional<int> start, end;
  FIELDS(pointId, start, end)
};
/// The health of an unhurt club boss in messages. `hpPct` tells how much of it is left, `progress` how much is gone.
inline constexpr int kFullBossHealth = 10000;

/// Players by the damage that they have dealt to a club boss.
struct BossDamageRanking {
  struct Hitter {
    std::string rid, nickname, headImg, headFrame;
    // Damage in all fights together.
    double dps = 0;
    int rank = 0;
    FIELDS(rid, nickname, headImg, headFrame, dps, rank)
  };
  std::vector<Hitter> lb;
  // The row of the player who asks; left out when he has dealt no damage.
  std::optional<Hitter> pr;
  // Health that the boss has left, of kFullBossHealth. Only in answers to kBossPointInfo.
  std::optional<int> hpPct;
  FIELDS(lb, pr, hpPct)
};
/// Clubs by when they have defeated a club boss in this month.
struct BossDefeatRanking {
  struct ClubRow {
    std::string clubId, clubName, headImg;
    // Server ms when the club defeated the boss.
    std::optional<std::int64_t> ts;
    // From 1; -1 while the club has not defeated the boss.
    int rank = -1;
    // Health that the club has taken off the boss, of kFullBossHealth. Only for the player's own club.
    std::optional<int> progress;
    FIELDS(clubId, clubName, headImg, ts, rank, progress)
  };
  std::vector<ClubRow> lb;
  ClubRow selfClub;
  FIELDS(lb, selfClub)
};
/// The members who have fought the club boss today.
struct BossAttendance {
  struct Fighter {
    std::string rid, nickname, headImg;
    // Fights of today.
    int times = 0;
    FIELDS(rid, nickname, headImg, times)
  };
  std::vector<Fighter> lb;
  // The number of members who have fought, and of all members.
  int came = 0, all = 0;
  FIELDS(lb, came, all)
};
/// The result of one or several fights against the club boss, or the reason why a fight doesn't count.
struct ClubBossFight {
  // Others have defeated the boss during the fight.
  std::optional<bool> killedByOther;
  // Set when the client's report comes too late: 0 if the server had already ended and counted the fight, 1 if the
  // fight doesn't count, for example because the player has left the club.
  std::optional<int> battleExpired;
  // The damage, and how much that is of the boss's full health, counted as kFullBossHealth.
  std::optional<double> damage, damagePct;
  // Health that the boss has left, of kFullBossHealth.
  std::optional<int> hpPct;
  // This fight has defeated the boss.
  std::optional<bool> last;
  std::optional<Written<std::vector<Reward>>> rewards;
  // Only in answers to kQuickFight: how many fights there were.
  std::optional<int> fights;
  FIELDS(killedByOther, battleExpired, damage, damagePct, hpPct, last, rewards, fights)
};
/// One of a club boss's rewards for health that he has lost.
struct ClubBossStep {
  std::string pointId;
  // The place in "ProgressReward" of the boss's row, from 1.
  int index = 0;
  FIELDS(pointId, index)
};
struct AllRewards {
  // Left out when the player had no rewards to take.
  std::optional<Written<std::vector<Reward>>> reward;
  FIELDS(reward)
};
struct Like {
  std::string rid;
  std::optional<std::string> clubId;
  FIELDS(rid, clubId)
};

inline constexpr Ask<Nothing, Written<ClubBoss>> kBossEnter{13501};
inline constexpr Ask<PointPage, BossDamageRanking> kBossPointInfo{13502};
// Begins a fight against the club boss. The answer also has {stageId, bossHp, bossHpMax, counterFactor, comboArt}.
inline constexpr Ask<OfPoint, BegunFight> kBeginFight{13503};
inline constexpr Ask<FightReport, ClubBossFight> kEndFight{13504};
// Takes the reward for a defeated club boss.
inline constexpr Ask<OfPoint, TakenRewards> kTakePassReward{13505};
// Takes a reward for health that the club boss has lost.
inline constexpr Ask<ClubBossStep, TakenRewards> kTakeProgressReward{13506};
// The clubs that have defeated this boss.
inline constexpr Ask<PointPage, BossDefeatRanking> kPointPassRank{13507};
// The members of the player's club by the damage that they have dealt to this boss.
inline constexpr Ask<PointPage, BossDamageRanking> kDamageRank{13508};
// Asks which members have fought the club boss today.
inline constexpr Ask<Nothing, BossAttendance> kMembersProgress{13509};
inline constexpr Ask<Nothing, AllRewards> kTakeAllRewards{13510};
inline constexpr Ask<Like, TakenRewards> kAddLike{13511};
// The server plays all of today's remaining fights against the club boss, with the player's team.
inline constexpr Ask<OfPoint, ClubBossFight> kQuickFight{13512};

// --- Tolvek's Trunk

struct PackIndex {
  // The place of the pack in the player's list, from 1.
  int index = 0;
  FIELDS(index)
};
struct Since {
  // Server ms. Only later finds are sent.
  std::int64_t since = 0;
  FIELDS(since)
};
/// Orange gems that players have found in Tolvek's Trunk.
struct Finds {
  struct Find {
    // Server ms when the player found the gems.
    std::int64_t time = 0;
    // `itemId` is the item that stands for the gems, `amount` their number.
    std::string nickname, itemId;
    int amount = 0;
    FIELDS(time, nickname, itemId, amount)
  };
  // The oldest find first.
  std::vector<Find> announces;
  FIELDS(announces)
};
/// The ranking of today's gems from Tolvek's Trunk.
struct GemRanking {
  struct Row {
    std::string rid, nickname, headImg, headFrame;
    // The score of all gems that the player has found today.
    std::int64_t value = 0;
    int rank = 0;
    FIELDS(rid, nickname, headImg, headFrame, value, rank)
  };
  std::vector<Row> lb;
  // The row of the player who asks; left out when he has opened no pack today.
  std::optional<Row> pr;
  FIELDS(lb, pr)
};

inline constexpr Ask<Nothing, Written<TolvekPack>> kOpenNewPack{12328};
// Draws all gems of a pack again. Each stays if the new one is worse.
inline constexpr Ask<PackIndex, Written<TolvekPack>> kReopenPack{12325};
// Takes the rewards of all packs of the day. After that no more can be opened.
inline constexpr Ask<Nothing, TakenRewards> kTolvekFinish{12329};
// Asks what players have found since a time.
inline constexpr Ask<Since, Finds> kGetAnnounce{12326};
inline constexpr Ask<Page, GemRanking> kTolvekRank{12327};

// --- the club arena, called Derby on the screen

struct OfTheme {
  std::string themeId;
  FIELDS(themeId)
};
struct ClubArenaNow {
  Written<ClubArena> main;
  FIELDS(main)
};
struct ClubArenaRival {
  std::string themeId, rid;
  // The rival's place when the player chose him. The request is refused if somebody else has it by now.
  int place = 0;
  FIELDS(themeId, rid, place)
};
struct ClubArenaFought {
  Written<ArenaFight> fight;
  Written<std::vector<Reward>> rewards;
  Written<ClubArena> main;
  FIELDS(fight, rewards, main)
};
struct ClubArenaReports {
  Written<std::vector<ArenaReport>> reports;
  FIELDS(reports)
};
struct OfReport {
  std::string reportId;
  FIELDS(reportId)
};
struct ClubArenaReplay {
  Written<ArenaFight> fight;
  FIELDS(fight)
};
/// The player's scores in the week's themes.
struct ClubArenaScores {
  struct Score {
    std::string themeId;
    int rank = 0, score = 0;
    // How much of the score counts for the club: 1 for all, 0.5 for half.
    double weight = 0;
    FIELDS(themeId, rank, score, weight)
  };
  // The best score first.
  std::vector<Score> details;
  FIELDS(details)
};
struct ClubArenaTeam {
  std::string themeId;
  std::vector<std::string> heroes;
  FIELDS(themeId, heroes)
};
struct ClubArenaBox {
  Written<std::vector<Reward>> rewards;
  Written<ClubArena> main;
  FIELDS(rewards, main)
};

inline constexpr Ask<Nothing, ClubArenaNow> kArenaMain{13601};
// Proposes other rivals in a theme.
inline constexpr Ask<OfTheme, ClubArenaNow> kArenaRivals{13602};
inline constexpr Ask<ClubArenaRival, ClubArenaFought> kArenaFight{13603};
inline constexpr Ask<Nothing, ClubArenaReports> kArenaReports{13604};
inline constexpr Ask<OfReport, ClubArenaReplay> kArenaReport{13605};
inline constexpr Ask<Nothing, ClubArenaScores> kArenaSelfScore{13606};
inline constexpr Ask<ClubArenaTeam, ClubArenaNow> kArenaTeam{13607};
// Takes the rewards for all score steps that the player has reached, and on Sunday the one for the club's place.
inline constexpr Ask<Nothing, ClubArenaBox> kArenaTakeBox{13608};
// Buys one more fight for diamonds.
inline constexpr Ask<Nothing, ClubArenaNow> kArenaBuyTimes{13609};

// --- pushes

struct MembersChange {
  // Role ids of the members who have joined or left the club.
  std::optional<std::vector<std::string>> joined, left;
  FIELDS(joined, left)
};
struct Positions {
  // New positions of members, each a ClubPosition, by role id.
  std::map<std::string, int> positions;
  FIELDS(positions)
};
struct NewApplication {
  // Somebody has applied to join the club.
  bool apply = false;
  FIELDS(apply)
};
/// The health of a club boss after a fight.
struct ClubBossNow {
  // The boss's row of "ClubStagePoint".
  std::string id;
  // Health that the boss has left, of kFullBossHealth; 0 once he is defeated.
  int hpPct = 0;
  FIELDS(id, hpPct)
};

// With a club: an application was accepted and this is the new club, or another member's donation has changed these
// fields of the club. Without a club: something else has changed, or the player is in no club any more, so the client
// has to ask.
inline constexpr Push<ClubNow> kPushClubChange{1008};
inline constexpr Push<MembersChange> kPushPlayerChange{1009};
inline constexpr Push<Positions> kPushPositionChange{1010};
inline constexpr Push<NewApplication> kPushRedPoint{1011};
// Another member has cheered for the player.
inline constexpr Push<> kPushTrainChange{1013};
// A club invites the player.
inline constexpr Push<ClubNow> kPushRecommend{1803};
inline constexpr Push<ClubBossNow> kPushBossPoint{1804};

enum ResultCode : int {
  kClubGone = 20201,
  kClubFull = 20202,
  // The club takes no applications, or the player doesn't meet its conditions.
  kMayNotJoin = 20203,
  // The member's position doesn't allow this.
  kNotAllowed = 20204,
  kNameTaken = 20205,
  kBadName = 20206,
  kHasClub = 20207,
  // The club has called for members in the chat only a while ago.
  kTooSoon = 20208,
  kNoMailsLeft = 20209,
  // The player has already applied to the club, or the club has already invited the player.
  kAskedAlready = 20210,
  // A rival in the club arena has another place by now.
  kRivalMoved = 20211,
  // The club's level is too low for this.
  kClubLevelTooLow = 20212,
  // The club has no room for another elite member.
  kEliteFull = 20213,
  // The player has not been a member for long enough to lead the club.
  kTooNewToLead = 20214,
  // The week's fights in the club arena are over.
  kClubArenaOver = 20215,
  // The player's club takes no part in the club arena this week.
  kNotInClubArena = 20216,
};

}  // namespace protocol::club
}  // namespace qel
