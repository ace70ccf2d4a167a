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
///   player.clubId            "" for who is in none
///   player.playerClub {
///     donateCount {value}    gifts left today
///     lastJoinTime, lastQuitTime, joinedClubCount   server seconds; how many clubs so far
///     sendClubMailCount {value}, welcomeMsg, selfEditWelMsg, welcomeIndex   of the club, as the leader set them
///     training {spots, times, exp ...}              see server/features/club/Training.cpp
///     clubBossInfo, playerTVInfo                    see ClubBoss and ClubTolvekSystem
///   }
///
/// Others get a club without what is for members alone. Rows about players are cards as friends have them, with what
/// the list is about.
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
/// Of what the club builds, or a Giant.
struct OfPoint {
  std::string pointId;
  FIELDS(pointId)
};
struct Words {
  std::string text;
  FIELDS(text)
};
/// Places of a list, from 1; at most 20 rows come.
struct Page {
  std::optional<int> start, end;
  FIELDS(start, end)
};

/// The club as it is now. Without one the player has none.
struct ClubNow {
  std::optional<Written<ClubInfo>> club;
  FIELDS(club)
};
/// Cards of players, or clubs.
struct Rows {
  std::vector<Value> lb;
  // The player's own
  std::optional<Value> pr;
  std::optional<int> total, hasApplyCount;
  FIELDS(lb, pr, total, hasApplyCount)
};
struct Got {
  Written<std::vector<Reward>> rewards;
  FIELDS(rewards)
};

// --- the clubhouse

/// Something that the members remember for a while.
struct LogLine {
  // Server seconds
  std::int64_t time = 0;
  // Of a text
  std::string key;
  Value params;
  FIELDS(time, key, params)
};
struct ClubLog {
  // The newest first
  std::vector<LogLine> lb;
  FIELDS(lb)
};
struct Clubhouse {
  struct Today {
    // It whistles
    bool kettle = false;
    // Fights left, while there are any.
    std::optional<std::int64_t> derby;
    FIELDS(kettle, derby)
  };
  std::optional<Written<ClubInfo>> club;
  // Since the player was here.
  std::optional<std::vector<LogLine>> news;
  std::optional<Today> today;
  FIELDS(club, news, today)
};
struct Founding {
  std::string name, icon;
  FIELDS(name, icon)
};
struct Welcome {
  // of "Club_WelcomeMsg", from 1.
  std::optional<int> index;
  std::optional<std::string> text;
  FIELDS(index, text)
};
/// Its text takes no more bytes than this.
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
struct Kettle {
  Written<std::vector<Reward>> rewards;
  // In a row
  int days = 0;
  FIELDS(rewards, days)
};

inline constexpr Ask<Nothing, Clubhouse> kClubInfo{11901};
// Without the news, and of today the kettle alone.
inline constexpr Ask<Nothing, Clubhouse> kClubSimpleInfo{11924};
inline constexpr Ask<OfClub, ClubNow> kTargetClubInfo{11925};
inline constexpr Ask<Founding, ClubNow> kCreateClub{11906};
// For who never had one.
inline constexpr Ask<Founding, ClubNow> kCreateClubFree{11932};
inline constexpr Ask<Nothing, ClubLog> kLogList{11913};
inline constexpr Ask<Icon, ClubNow> kChangeHeadImg{11909};
inline constexpr Ask<Name, ClubNow> kChangeName{11910};
inline constexpr Ask<Words, ClubNow> kChangeAnnounce{11911};
inline constexpr Ask<Words, ClubNow> kModifyAnnounce{11926};
inline constexpr Ask<Welcome, ClubNow> kSetWelcome{11920};
inline constexpr Ask<Letter, ClubNow> kSendMail{11921};
// The kettle in the clubhouse, once a day.
inline constexpr Ask<Nothing, Kettle> kClubEgg{12104};
// On the third day in a row.
inline constexpr Ask<Nothing, Got> kClubEgg3{12105};

// --- the door

struct ClubSearch {
  std::optional<int> start, end;
  // "" gives those with free chairs.
  std::string name;
  FIELDS(start, end, name)
};
struct LetIn {
  // Nobody waits there any more.
  std::optional<bool> gone;
  std::optional<Written<ClubInfo>> club;
  FIELDS(gone, club)
};
/// What the door asks of who wants to come in; see ClubAuditCondition.
struct Terms {
  int type = 1;
  std::optional<int> level;
  std::optional<double> combat;
  FIELDS(type, level, combat)
};
struct CalledOut {
  // Server seconds
  std::int64_t recruitTime = 0;
  FIELDS(recruitTime)
};
struct SomePlayers {
  std::vector<std::string> rids;
  FIELDS(rids)
};
struct Guests {
  // Than those that the last answer had.
  std::optional<bool> others;
  FIELDS(others)
};

inline constexpr Ask<ClubSearch, Rows> kSearchClub{11907};
// With the club when its door stood open.
inline constexpr Ask<OfClub, ClubNow> kApplyEnterClub{11904};
inline constexpr Ask<OfClub> kCancelJoinApply{11908};
// Clubs that the player has asked.
inline constexpr Ask<Nothing, Rows> kApplyList{11902};
inline constexpr Ask<Nothing, ClubNow> kQuickJoinClub{11905};
// Who has asked, and when.
inline constexpr Ask<Page, Rows> kAuditList{11914};
inline constexpr Ask<OfPlayer, LetIn> kAgreeApply{11915};
// or "All"
inline constexpr Ask<OfPlayer, ClubNow> kRefuseApply{11916};
inline constexpr Ask<Nothing, Terms> kThresholdMax{11917};
inline constexpr Ask<Terms, ClubNow> kSetThreshold{11918};
inline constexpr Ask<Nothing, CalledOut> kSendRecruit{11919};
inline constexpr Ask<Guests, Rows> kInviteList{11927};
inline constexpr Ask<OfPlayer, ClubNow> kInviteOne{11928};
inline constexpr Ask<SomePlayers, ClubNow> kInviteAll{11929};
inline constexpr Ask<OfClub, ClubNow> kAgreeInvite{11930};
inline constexpr Ask<OfClub> kDenyInvite{11931};

// --- the members

struct MemberPage {
  std::optional<int> start, end;
  // Else the player's own.
  std::optional<std::string> clubId;
  FIELDS(start, end, clubId)
};
struct NewPosition {
  // The player himself asks a neighbour who leads for the key.
  std::string rid;
  // The leader's own hands the key over.
  int position = 0;
  FIELDS(rid, position)
};

inline constexpr Ask<MemberPage, Rows> kMemberList{11903};
inline constexpr Ask<OfPlayer, ClubNow> kKickOut{11922};
inline constexpr Ask<NewPosition, ClubNow> kChangePosition{11923};
inline constexpr Ask<> kQuitClub{11912};

// --- gifts

struct Gift {
  // A row of "ClubDonation"
  std::string techId, pointId, donation;
  // 0 for all that are left, as far as the point needs them.
  std::optional<int> times;
  FIELDS(techId, pointId, donation, times)
};
struct Given {
  std::int64_t exp = 0;
  // Not all of it fitted into the hat.
  bool full = false;
  Written<std::vector<Reward>> rewards;
  Written<ClubInfo> club;
  FIELDS(exp, full, rewards, club)
};
struct Givers {
  struct Giver {
    std::string nickname;
    int times = 0;
    FIELDS(nickname, times)
  };
  // Of today
  std::vector<Giver> gifts;
  FIELDS(gifts)
};

inline constexpr Ask<OfPoint, Givers> kDonationInfo{12301};
inline constexpr Ask<Gift, Given> kDonate{12302};
// The leader asks for gifts there.
inline constexpr Ask<OfPoint, ClubNow> kRecommendPoint{12330};

// --- training

struct TrainingNow {
  struct Spot {
    std::string heroId;
    // That the hero has learnt there.
    std::int64_t exp = 0;
    double minutes = 0;
    FIELDS(heroId, exp, minutes)
  };
  struct Next {
    int cheers = 0, speed = 0;
    FIELDS(cheers, speed)
  };
  std::vector<Spot> spots;
  // That there could be.
  int places = 0;
  // Of the next one.
  std::optional<std::int64_t> price;
  // Cheers left
  std::int64_t times = 0;
  // Of the whole club today; percent.
  int cheers = 0, speed = 0;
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
  // Names
  std::vector<std::string> cheered;
  FIELDS(cheered)
};

inline constexpr Ask<Nothing, Trained> kTrainInfo{12308};
// Whoever stood there takes what he has learnt.
inline constexpr Ask<Trainee, Trained> kChangeTrainTeam{12309};
inline constexpr Ask<TrainSpot, Trained> kLeaveTrain{12316};
inline constexpr Ask<Nothing, Trained> kBuyTrainSpot{12314};
// The leader names the star of the day.
inline constexpr Ask<OfPlayer, Trained> kTrainStar{12311};
inline constexpr Ask<OfPlayer, Trained> kBoostPlayer{12307};
// Whoever has the fewest cheers.
inline constexpr Ask<Nothing, Trained> kAutoBoostOnce{12312};
inline constexpr Ask<Nothing, Trained> kAutoBoostAll{12313};
// With cheers, and cheered: by the player.
inline constexpr Ask<Page, Rows> kTrainBoard{12310};
inline constexpr Ask<OfPlayer, CheeredBy> kTrainBoostInfo{12306};
inline constexpr Ask<OfPlayer, CheeredBy> kTrainBoostInfo2{12317};

// --- the Giant. Health counts in ten-thousandths.

struct PointPage {
  std::string pointId;
  std::optional<int> start, end;
  FIELDS(pointId, start, end)
};
/// The Giant's health, of which "hpPct" tells what is left and "progress" what is gone.
inline constexpr int kWholeGiant = 10000;

struct Hitters {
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
struct Fellers {
  struct ClubRow {
    std::string clubId, clubName, headImg;
    // ms: when he fell.
    std::optional<std::int64_t> ts;
    // -1 for none
    int rank = -1;
    std::optional<int> progress;
    FIELDS(clubId, clubName, headImg, ts, rank, progress)
  };
  std::vector<ClubRow> lb;
  ClubRow selfClub;
  FIELDS(lb, selfClub)
};
struct WhoCame {
  struct Fighter {
    std::string rid, nickname, headImg;
    int times = 0;
    FIELDS(rid, nickname, headImg, times)
  };
  std::vector<Fighter> lb;
  int came = 0, all = 0;
  FIELDS(lb, came, all)
};
/// What fights have taken off the Giant; or why they count for nothing.
struct ClubBossFight {
  std::optional<bool> killedByOther;
  // 1 for who has left the club.
  std::optional<int> battleExpired;
  std::optional<double> damage, damagePct;
  std::optional<int> hpPct;
  // The last blow
  std::optional<bool> last;
  std::optional<Written<std::vector<Reward>>> rewards;
  // Of those that the team has fought alone.
  std::optional<int> fights;
  FIELDS(killedByOther, battleExpired, damage, damagePct, hpPct, last, rewards, fights)
};
struct ClubBossStep {
  std::string pointId;
  int index = 0;
  FIELDS(pointId, index)
};
struct AllGot {
  std::optional<Written<std::vector<Reward>>> reward;
  FIELDS(reward)
};
struct Clap {
  std::string rid;
  std::optional<std::string> clubId;
  FIELDS(rid, clubId)
};

inline constexpr Ask<Nothing, Written<ClubBoss>> kBossEnter{13501};
inline constexpr Ask<PointPage, Hitters> kBossPointInfo{13502};
// Adds {stageId, bossHp, bossHpMax, counterFactor, comboArt}.
inline constexpr Ask<OfPoint, BegunFight> kBeginFight{13503};
inline constexpr Ask<FightReport, ClubBossFight> kEndFight{13504};
inline constexpr Ask<OfPoint, Got> kTakePassReward{13505};
inline constexpr Ask<ClubBossStep, Got> kTakeProgressReward{13506};
inline constexpr Ask<PointPage, Fellers> kPointPassRank{13507};
inline constexpr Ask<PointPage, Hitters> kDamageRank{13508};
// Today
inline constexpr Ask<Nothing, WhoCame> kMembersProgress{13509};
inline constexpr Ask<Nothing, AllGot> kTakeAllRewards{13510};
inline constexpr Ask<Clap, Got> kAddLike{13511};
// All fights that are left.
inline constexpr Ask<OfPoint, ClubBossFight> kQuickFight{13512};

// --- Tolvek's Trunk

struct PackIndex {
  // From 1
  int index = 0;
  FIELDS(index)
};
struct Since {
  // ms
  std::int64_t since = 0;
  FIELDS(since)
};
struct Finds {
  struct Find {
    // ms
    std::int64_t time = 0;
    std::string nickname, itemId;
    int amount = 0;
    FIELDS(time, nickname, itemId, amount)
  };
  // The oldest first
  std::vector<Find> announces;
  FIELDS(announces)
};
struct Finders {
  struct Finder {
    std::string rid, nickname, headImg, headFrame;
    // Of today's beads
    std::int64_t value = 0;
    int rank = 0;
    FIELDS(rid, nickname, headImg, headFrame, value, rank)
  };
  std::vector<Finder> lb;
  std::optional<Finder> pr;
  FIELDS(lb, pr)
};

inline constexpr Ask<Nothing, Written<TolvekPack>> kOpenNewPack{12328};
// No bead gets worse.
inline constexpr Ask<PackIndex, Written<TolvekPack>> kReopenPack{12325};
// Of all packs of the day.
inline constexpr Ask<Nothing, Got> kTolvekFinish{12329};
inline constexpr Ask<Since, Finds> kGetAnnounce{12326};
inline constexpr Ask<Page, Finders> kTolvekRank{12327};

// --- the Derby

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
  // Where the player has seen him.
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
  // The best first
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
// Others to fight with.
inline constexpr Ask<OfTheme, ClubArenaNow> kArenaRivals{13602};
inline constexpr Ask<ClubArenaRival, ClubArenaFought> kArenaFight{13603};
inline constexpr Ask<Nothing, ClubArenaReports> kArenaReports{13604};
inline constexpr Ask<OfReport, ClubArenaReplay> kArenaReport{13605};
inline constexpr Ask<Nothing, ClubArenaScores> kArenaSelfScore{13606};
inline constexpr Ask<ClubArenaTeam, ClubArenaNow> kArenaTeam{13607};
// All steps that are reached, and the club's prize.
inline constexpr Ask<Nothing, ClubArenaBox> kArenaTakeBox{13608};
inline constexpr Ask<Nothing, ClubArenaNow> kArenaBuyTimes{13609};

// --- what the server says by itself

struct MembersChange {
  // Role ids
  std::optional<std::vector<std::string>> joined, left;
  FIELDS(joined, left)
};
struct Positions {
  // By role id
  std::map<std::string, int> positions;
  FIELDS(positions)
};
struct AtTheDoor {
  // Somebody stands there
  bool apply = false;
  FIELDS(apply)
};
struct ClubBossNow {
  std::string id;
  int hpPct = 0;
  FIELDS(id, hpPct)
};

// With the club when the player was let in; after a gift of somebody else with what has changed by it. Without one
// somebody has changed the club, or the player is in none any more.
inline constexpr Push<ClubNow> kPushClubChange{1008};
inline constexpr Push<MembersChange> kPushPlayerChange{1009};
inline constexpr Push<Positions> kPushPositionChange{1010};
inline constexpr Push<AtTheDoor> kPushRedPoint{1011};
inline constexpr Push<> kPushTrainChange{1013};
// An invitation
inline constexpr Push<ClubNow> kPushRecommend{1803};
inline constexpr Push<ClubBossNow> kPushBossPoint{1804};

enum ResultCode : int {
  kClubGone = 20201,
  kClubFull = 20202,
  // Or the player does not meet its terms.
  kDoorClosed = 20203,
  kNotAllowed = 20204,
  kNameTaken = 20205,
  kBadName = 20206,
  kHasClub = 20207,
  kTooSoon = 20208,
  kNoMailsLeft = 20209,
  kAskedAlready = 20210,
  kRivalMoved = 20211,
  // Its level does not reach.
  kClubTooSmall = 20212,
  kHelpersFull = 20213,
  // It takes some days in the club.
  kKeyTooEarly = 20214,
  kClubArenaOver = 20215,
  // The player's club fights in no league of this week.
  kNotInClubArena = 20216,
};

}  // namespace protocol::club
}  // namespace qel
