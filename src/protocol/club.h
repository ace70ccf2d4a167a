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
///   player.clubId            "" when the player is in no club
///   player.playerClub {
///     donateCount {value}    gifts that the player can still make today
///     lastJoinTime, lastQuitTime, joinedClubCount   server seconds; number of clubs that the player has been in
///     sendClubMailCount {value}, welcomeMsg, selfEditWelMsg, welcomeIndex   the club's, sent to its leader only
///     training {spots, times, exp ...}              see server/features/club/Training.cpp
///     clubBossInfo, playerTVInfo                    see ClubBoss and ClubTolvekSystem
///   }
///
/// Players get only a part of the data of other clubs. In lists, a row about a player is a card of protocol/friends.h
/// with what the list is about besides.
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

/// The club as it is now; left out when the player is in none.
struct ClubNow {
  std::optional<Written<ClubInfo>> club;
  FIELDS(club)
};
/// Cards of players, or clubs.
struct Rows {
  std::vector<Value> lb;
  // The player's own row.
  std::optional<Value> pr;
  std::optional<int> total, hasApplyCount;
  FIELDS(lb, pr, total, hasApplyCount)
};
struct TakenRewards {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};

// --- the clubhouse

/// An event that the club's log keeps for a while.
struct LogLine {
  // Server seconds
  std::int64_t time = 0;
  // The key of a text, and what fills it.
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
    // The player can still take today's reward from the kettle: see kTakeDailyGift.
    bool kettle = false;
    // Fights left in the Derby (ClubArena) today; left out while the player can't take part.
    std::optional<std::int64_t> derby;
    FIELDS(kettle, derby)
  };
  std::optional<Written<ClubInfo>> club;
  // The log since the player was last here.
  std::optional<std::vector<LogLine>> news;
  std::optional<Today> today;
  FIELDS(club, news, today)
};
struct Founding {
  std::string name, icon;
  FIELDS(name, icon)
};
struct Welcome {
  // From 1: a wording of "Club_WelcomeMsg". 0 stands for `text`.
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
  // Days in a row on which the player has taken this reward.
  int days = 0;
  FIELDS(rewards, days)
};

inline constexpr Ask<Nothing, Clubhouse> kClubInfo{11901};
// Like kClubInfo, but without `news` and `today.derby`.
inline constexpr Ask<Nothing, Clubhouse> kClubSimpleInfo{11924};
inline constexpr Ask<OfClub, ClubNow> kTargetClubInfo{11925};
inline constexpr Ask<Founding, ClubNow> kCreateClub{11906};
// Founds a club for free. Only for players who were never in one.
inline constexpr Ask<Founding, ClubNow> kCreateClubFree{11932};
inline constexpr Ask<Nothing, ClubLog> kLogList{11913};
inline constexpr Ask<Icon, ClubNow> kChangeHeadImg{11909};
inline constexpr Ask<Name, ClubNow> kChangeName{11910};
inline constexpr Ask<Words, ClubNow> kChangeAnnounce{11911};
inline constexpr Ask<Words, ClubNow> kModifyAnnounce{11926};
inline constexpr Ask<Welcome, ClubNow> kSetWelcome{11920};
inline constexpr Ask<Letter, ClubNow> kSendMail{11921};
// Takes the daily reward of the kettle in the clubhouse.
inline constexpr Ask<Nothing, DailyGift> kTakeDailyGift{12104};
// Takes the kettle's extra reward, on the third day in a row.
inline constexpr Ask<Nothing, TakenRewards> kTakeThirdDayGift{12105};

// --- joining a club

struct ClubSearch {
  std::optional<int> start, end;
  // Lists clubs whose name contains this text; clubs with room for new members when it is "".
  std::string name;
  FIELDS(start, end, name)
};
struct AcceptedApplicant {
  // The applicant doesn't want to join any more, or is in another club.
  std::optional<bool> gone;
  std::optional<Written<ClubInfo>> club;
  FIELDS(gone, club)
};
/// What a club asks of new members: see ClubAuditCondition.
struct JoinTerms {
  int type = 1;
  std::optional<int> level;
  std::optional<double> combat;
  FIELDS(type, level, combat)
};
struct RecruitSent {
  // Server seconds
  std::int64_t recruitTime = 0;
  FIELDS(recruitTime)
};
struct ManyPlayers {
  std::vector<std::string> rids;
  FIELDS(rids)
};
struct InviteSearch {
  // Lists other players than the last answer.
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
inline constexpr Ask<Nothing, JoinTerms> kThresholdMax{11917};
inline constexpr Ask<JoinTerms, ClubNow> kSetThreshold{11918};
inline constexpr Ask<Nothing, RecruitSent> kSendRecruit{11919};
inline constexpr Ask<InviteSearch, Rows> kInviteList{11927};
inline constexpr Ask<OfPlayer, ClubNow> kInviteOne{11928};
inline constexpr Ask<ManyPlayers, ClubNow> kInviteAll{11929};
inline constexpr Ask<OfClub, ClubNow> kAgreeInvite{11930};
inline constexpr Ask<OfClub> kDenyInvite{11931};

// --- the members

struct MemberPage {
  std::optional<int> start, end;
  // The player's own club when it is left out.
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

// --- gifts

struct Donation {
  // A row of "ClubDonation"
  std::string techId, pointId, donation;
  // 0 makes all gifts that the player has left and the point still needs; any other number makes one.
  std::optional<int> times;
  FIELDS(techId, pointId, donation, times)
};
struct DonationResult {
  std::int64_t exp = 0;
  // The club has reached its daily limit, so that not all of the gift has counted.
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
  // Today's gifts for the point.
  std::vector<Donor> gifts;
  FIELDS(gifts)
};

inline constexpr Ask<OfPoint, Donors> kDonationInfo{12301};
inline constexpr Ask<Donation, DonationResult> kDonate{12302};
// The leader recommends a point for the members' gifts.
inline constexpr Ask<OfPoint, ClubNow> kRecommendPoint{12330};

// --- training

struct TrainingNow {
  struct Spot {
    std::string heroId;
    // Experience that the hero has earned there so far.
    std::int64_t exp = 0;
    double minutes = 0;
    FIELDS(heroId, exp, minutes)
  };
  struct Next {
    // How many cheers in all the next higher speed takes, and that speed.
    int cheers = 0, speed = 0;
    FIELDS(cheers, speed)
  };
  std::vector<Spot> spots;
  // How many training spots a player can have at most.
  int places = 0;
  // Diamonds for the next training spot; left out when the player has all.
  std::optional<std::int64_t> price;
  // How many times the player can still cheer today.
  std::int64_t times = 0;
  // Cheers for all members together today, and by how many percent training is faster because of them.
  int cheers = 0, speed = 0;
  // The role id of today's star: see kTrainStar.
  std::string star;
  std::optional<Next> next;
  FIELDS(spots, places, price, times, cheers, speed, star, next)
};
struct Trained {
  TrainingNow training;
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
// Puts a hero on a training spot. The hero who was there gets the experience that he has earned.
inline constexpr Ask<Trainee, Trained> kChangeTrainTeam{12309};
inline constexpr Ask<TrainSpot, Trained> kLeaveTrain{12316};
inline constexpr Ask<Nothing, Trained> kBuyTrainSpot{12314};
// The leader names today's star, for whom each cheer counts twice.
inline constexpr Ask<OfPlayer, Trained> kTrainStar{12311};
inline constexpr Ask<OfPlayer, Trained> kBoostPlayer{12307};
// Cheers for the member who has the fewest cheers.
inline constexpr Ask<Nothing, Trained> kAutoBoostOnce{12312};
inline constexpr Ask<Nothing, Trained> kAutoBoostAll{12313};
// The other members, each with `cheers` and with `cheered`: whether the player has cheered for him today.
inline constexpr Ask<Page, Rows> kTrainBoard{12310};
inline constexpr Ask<OfPlayer, CheeredBy> kTrainBoostInfo{12306};
inline constexpr Ask<OfPlayer, CheeredBy> kTrainBoostInfo2{12317};

// --- the club boss. His health is counted in ten-thousandths

struct PointPage {
  std::string pointId;
  std::optional<int> start, end;
  FIELDS(pointId, start, end)
};
/// The health of an unhurt boss. "hpPct" tells how much of it is left, "progress" how much is gone.
inline constexpr int kFullBossHealth = 10000;

struct BossDamageRanking {
  struct Hitter {
    std::string rid, nickname, headImg, headFrame;
    double dps = 0;
    int rank = 0;
    FIELDS(rid, nickname, headImg, headFrame, dps, rank)
  };
  std::vector<Hitter> lb;
  std::optional<Hitter> pr;
  std::optional<int> hpPct;
  FIELDS(lb, pr, hpPct)
};
struct BossDefeatRanking {
  struct ClubRow {
    std::string clubId, clubName, headImg;
    // When the club has beaten the boss, in ms.
    std::optional<std::int64_t> ts;
    // From 1; -1 when the club has not beaten the boss.
    int rank = -1;
    std::optional<int> progress;
    FIELDS(clubId, clubName, headImg, ts, rank, progress)
  };
  std::vector<ClubRow> lb;
  ClubRow selfClub;
  FIELDS(lb, selfClub)
};
struct BossAttendance {
  struct Fighter {
    std::string rid, nickname, headImg;
    int times = 0;
    FIELDS(rid, nickname, headImg, times)
  };
  std::vector<Fighter> lb;
  int came = 0, all = 0;
  FIELDS(lb, came, all)
};
/// The result of one or several fights against the club boss, or the reason why a fight doesn't count.
struct ClubBossFight {
  std::optional<bool> killedByOther;
  // Set when this report doesn't decide the fight: 0 if the server had ended and counted it already, 1 if it doesn't
  // count because the player has left the club.
  std::optional<int> battleExpired;
  std::optional<double> damage, damagePct;
  std::optional<int> hpPct;
  // This fight has beaten the boss.
  std::optional<bool> last;
  std::optional<Written<std::vector<Reward>>> rewards;
  // Only in answers to kQuickFight: how many fights there were.
  std::optional<int> fights;
  FIELDS(killedByOther, battleExpired, damage, damagePct, hpPct, last, rewards, fights)
};
struct ClubBossStep {
  std::string pointId;
  int index = 0;
  FIELDS(pointId, index)
};
struct AllRewards {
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
// The answer also has {stageId, bossHp, bossHpMax, counterFactor, comboArt}.
inline constexpr Ask<OfPoint, BegunFight> kBeginFight{13503};
inline constexpr Ask<FightReport, ClubBossFight> kEndFight{13504};
inline constexpr Ask<OfPoint, TakenRewards> kTakePassReward{13505};
inline constexpr Ask<ClubBossStep, TakenRewards> kTakeProgressReward{13506};
inline constexpr Ask<PointPage, BossDefeatRanking> kPointPassRank{13507};
inline constexpr Ask<PointPage, BossDamageRanking> kDamageRank{13508};
// The members who have fought the boss today.
inline constexpr Ask<Nothing, BossAttendance> kMembersProgress{13509};
inline constexpr Ask<Nothing, AllRewards> kTakeAllRewards{13510};
inline constexpr Ask<Like, TakenRewards> kAddLike{13511};
// The team plays all fights that the player has left by itself.
inline constexpr Ask<OfPoint, ClubBossFight> kQuickFight{13512};

// --- Tolvek's Trunk

struct PackIndex {
  // The place of the pack in the player's list, from 1.
  int index = 0;
  FIELDS(index)
};
struct Since {
  // Server ms.
  std::int64_t since = 0;
  FIELDS(since)
};
struct Finds {
  struct Find {
    // Server ms.
    std::int64_t time = 0;
    std::string nickname, itemId;
    int amount = 0;
    FIELDS(time, nickname, itemId, amount)
  };
  // The oldest find first.
  std::vector<Find> announces;
  FIELDS(announces)
};
struct GemRanking {
  struct Row {
    std::string rid, nickname, headImg, headFrame;
    // The score of today's gems.
    std::int64_t value = 0;
    int rank = 0;
    FIELDS(rid, nickname, headImg, headFrame, value, rank)
  };
  std::vector<Row> lb;
  std::optional<Row> pr;
  FIELDS(lb, pr)
};

inline constexpr Ask<Nothing, Written<TolvekPack>> kOpenNewPack{12328};
// Draws all gems of the pack anew. None of them gets worse.
inline constexpr Ask<PackIndex, Written<TolvekPack>> kReopenPack{12325};
// Takes the rewards of all packs of the day.
inline constexpr Ask<Nothing, TakenRewards> kTolvekFinish{12329};
inline constexpr Ask<Since, Finds> kGetAnnounce{12326};
inline constexpr Ask<Page, GemRanking> kTolvekRank{12327};

// --- the Derby (ClubArena)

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
struct ClubArenaScores {
  struct Score {
    std::string themeId;
    int rank = 0, score = 0;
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
// Proposes other rivals.
inline constexpr Ask<OfTheme, ClubArenaNow> kArenaRivals{13602};
inline constexpr Ask<ClubArenaRival, ClubArenaFought> kArenaFight{13603};
inline constexpr Ask<Nothing, ClubArenaReports> kArenaReports{13604};
inline constexpr Ask<OfReport, ClubArenaReplay> kArenaReport{13605};
inline constexpr Ask<Nothing, ClubArenaScores> kArenaSelfScore{13606};
inline constexpr Ask<ClubArenaTeam, ClubArenaNow> kArenaTeam{13607};
// Takes the rewards for all score steps that the player has reached, and in the end the one for the club's place.
inline constexpr Ask<Nothing, ClubArenaBox> kArenaTakeBox{13608};
inline constexpr Ask<Nothing, ClubArenaNow> kArenaBuyTimes{13609};

// --- pushes

struct MembersChange {
  // Role ids
  std::optional<std::vector<std::string>> joined, left;
  FIELDS(joined, left)
};
struct Positions {
  // {role id: ClubPosition}
  std::map<std::string, int> positions;
  FIELDS(positions)
};
struct NewApplication {
  // Somebody has applied to join the club.
  bool apply = false;
  FIELDS(apply)
};
struct ClubBossNow {
  std::string id;
  int hpPct = 0;
  FIELDS(id, hpPct)
};

// The club when the player was let in, or the parts of it that another member's gift has changed. Without a club:
// something else has changed, or the player is in none any more, so the client has to ask.
inline constexpr Push<ClubNow> kPushClubChange{1008};
inline constexpr Push<MembersChange> kPushPlayerChange{1009};
inline constexpr Push<Positions> kPushPositionChange{1010};
inline constexpr Push<NewApplication> kPushRedPoint{1011};
inline constexpr Push<> kPushTrainChange{1013};
// A club invites the player.
inline constexpr Push<ClubNow> kPushRecommend{1803};
inline constexpr Push<ClubBossNow> kPushBossPoint{1804};

enum ResultCode : int {
  kClubGone = 20201,
  kClubFull = 20202,
  // The club takes no applications, or the player doesn't meet its terms.
  kMayNotJoin = 20203,
  kNotAllowed = 20204,
  kNameTaken = 20205,
  kBadName = 20206,
  kHasClub = 20207,
  kTooSoon = 20208,
  kNoMailsLeft = 20209,
  kAskedAlready = 20210,
  kRivalMoved = 20211,
  // The club's level is too low for this.
  kClubLevelTooLow = 20212,
  kEliteFull = 20213,
  // The player has not been in the club for long enough to lead it.
  kTooNewToLead = 20214,
  kClubArenaOver = 20215,
  // The player's club takes no part in this week's Derby.
  kNotInClubArena = 20216,
};

}  // namespace protocol::club
}  // namespace qel
