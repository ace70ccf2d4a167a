#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "protocol/Ask.h"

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
  std::optional<Value> pr;  // the player's own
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
  std::int64_t time = 0;  // server seconds
  std::string key;        // of a text
  Value params;
  FIELDS(time, key, params)
};
struct Log {
  std::vector<LogLine> lb;  // the newest first
  FIELDS(lb)
};
struct Clubhouse {
  struct Today {
    bool kettle = false;                // it whistles
    std::optional<std::int64_t> derby;  // fights left, while there are any
    FIELDS(kettle, derby)
  };
  std::optional<Written<ClubInfo>> club;
  std::optional<std::vector<LogLine>> news;  // since the player was here
  std::optional<Today> today;
  FIELDS(club, news, today)
};
struct Founding {
  std::string name, icon;
  FIELDS(name, icon)
};
struct Welcome {
  std::optional<int> index;  // of "Club_WelcomeMsg", from 1
  std::optional<std::string> text;
  FIELDS(index, text)
};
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
  int days = 0;  // in a row
  FIELDS(rewards, days)
};

inline constexpr Ask<Nothing, Clubhouse> kClubInfo{11901};
inline constexpr Ask<Nothing, ClubNow> kClubSimpleInfo{11924};
inline constexpr Ask<OfClub, ClubNow> kTargetClubInfo{11925};
inline constexpr Ask<Founding, ClubNow> kCreateClub{11906};
inline constexpr Ask<Founding, ClubNow> kCreateClubFree{11932};  // for who never had one
inline constexpr Ask<Nothing, Log> kLogList{11913};
inline constexpr Ask<Icon, ClubNow> kChangeHeadImg{11909};
inline constexpr Ask<Name, ClubNow> kChangeName{11910};
inline constexpr Ask<Words, ClubNow> kChangeAnnounce{11911};
inline constexpr Ask<Words, ClubNow> kModifyAnnounce{11926};
inline constexpr Ask<Welcome, ClubNow> kSetWelcome{11920};
inline constexpr Ask<Letter, ClubNow> kSendMail{11921};
inline constexpr Ask<Nothing, Kettle> kClubEgg{12104};  // the kettle in the clubhouse, once a day
inline constexpr Ask<Nothing, Got> kClubEgg3{12105};    // on the third day in a row

// --- the door

struct ClubSearch {
  std::optional<int> start, end;
  std::string name;  // "" gives those with free chairs
  FIELDS(start, end, name)
};
struct LetIn {
  std::optional<bool> gone;  // nobody waits there any more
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
  std::int64_t recruitTime = 0;  // server seconds
  FIELDS(recruitTime)
};
struct SomePlayers {
  std::vector<std::string> rids;
  FIELDS(rids)
};

inline constexpr Ask<ClubSearch, Rows> kSearchClub{11907};
inline constexpr Ask<OfClub, ClubNow> kApplyEnterClub{11904};  // with the club when its door stood open
inline constexpr Ask<OfClub> kCancelJoinApply{11908};
inline constexpr Ask<Nothing, Rows> kApplyList{11902};  // clubs that the player has asked
inline constexpr Ask<Nothing, ClubNow> kQuickJoinClub{11905};
inline constexpr Ask<Page, Rows> kAuditList{11914};  // who has asked, and when
inline constexpr Ask<OfPlayer, LetIn> kAgreeApply{11915};
inline constexpr Ask<OfPlayer, ClubNow> kRefuseApply{11916};  // or "All"
inline constexpr Ask<Nothing, Terms> kThresholdMax{11917};
inline constexpr Ask<Terms, ClubNow> kSetThreshold{11918};
inline constexpr Ask<Nothing, CalledOut> kSendRecruit{11919};
inline constexpr Ask<Nothing, Rows> kInviteList{11927};
inline constexpr Ask<OfPlayer, ClubNow> kInviteOne{11928};
inline constexpr Ask<SomePlayers, ClubNow> kInviteAll{11929};
inline constexpr Ask<OfClub, ClubNow> kAgreeInvite{11930};
inline constexpr Ask<OfClub> kDenyInvite{11931};

// --- the members

struct MemberPage {
  std::optional<int> start, end;
  std::optional<std::string> clubId;  // else the player's own
  FIELDS(start, end, clubId)
};
struct NewPosition {
  std::string rid;   // the player himself asks a neighbour who leads for the key
  int position = 0;  // the leader's own hands the key over
  FIELDS(rid, position)
};

inline constexpr Ask<MemberPage, Rows> kMemberList{11903};
inline constexpr Ask<OfPlayer, ClubNow> kKickOut{11922};
inline constexpr Ask<NewPosition, ClubNow> kChangePosition{11923};
inline constexpr Ask<> kQuitClub{11912};

// --- gifts

struct Gift {
  std::string techId, pointId, donation;  // a row of "ClubDonation"
  std::optional<int> times;               // 0 for all that are left
  FIELDS(techId, pointId, donation, times)
};
struct Given {
  std::int64_t exp = 0;
  bool full = false;  // not all of it fitted into the hat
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
  std::vector<Giver> gifts;  // of today
  FIELDS(gifts)
};

inline constexpr Ask<OfPoint, Givers> kDonationInfo{12301};
inline constexpr Ask<Gift, Given> kDonate{12302};
inline constexpr Ask<OfPoint, ClubNow> kRecommendPoint{12330};  // the leader asks for gifts there

// --- training

struct TrainingNow {
  struct Spot {
    std::string heroId;
    std::int64_t exp = 0;  // that the hero has learnt there
    double minutes = 0;
    FIELDS(heroId, exp, minutes)
  };
  struct Next {
    int cheers = 0, speed = 0;
    FIELDS(cheers, speed)
  };
  std::vector<Spot> spots;
  int places = 0;                     // that there could be
  std::optional<std::int64_t> price;  // of the next one
  std::int64_t times = 0;             // cheers left
  int cheers = 0, speed = 0;          // of the whole club today; percent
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
  std::vector<std::string> cheered;  // names
  FIELDS(cheered)
};

inline constexpr Ask<Nothing, Trained> kTrainInfo{12308};
inline constexpr Ask<Trainee, Trained> kChangeTrainTeam{12309};  // whoever stood there takes what he has learnt
inline constexpr Ask<TrainSpot, Trained> kLeaveTrain{12316};
inline constexpr Ask<Nothing, Trained> kBuyTrainSpot{12314};
inline constexpr Ask<OfPlayer, Trained> kTrainStar{12311};  // the leader names the star of the day
inline constexpr Ask<OfPlayer, Trained> kBoostPlayer{12307};
inline constexpr Ask<Nothing, Trained> kAutoBoostOnce{12312};  // whoever has the fewest cheers
inline constexpr Ask<Nothing, Trained> kAutoBoostAll{12313};
inline constexpr Ask<Page, Rows> kTrainBoard{12310};  // with cheers, and cheered: by the player
inline constexpr Ask<OfPlayer, CheeredBy> kTrainBoostInfo{12306};
inline constexpr Ask<OfPlayer, CheeredBy> kTrainBoostInfo2{12317};

// --- the Giant. Health counts in ten-thousandths.

struct PointPage {
  std::string pointId;
  std::optional<int> start, end;
  FIELDS(pointId, start, end)
};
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
    std::optional<std::int64_t> ts;  // ms: when he fell
    int rank = -1;                   // -1 for none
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
struct GiantFight {
  std::optional<bool> killedByOther;
  std::optional<int> battleExpired;  // 1 for who has left the club
  std::optional<double> damage, damagePct;
  std::optional<int> hpPct;
  std::optional<bool> last;  // the last blow
  std::optional<Written<std::vector<Reward>>> rewards;
  std::optional<int> fights;  // of those that the team has fought alone
  FIELDS(killedByOther, battleExpired, damage, damagePct, hpPct, last, rewards, fights)
};
struct GiantStep {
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
inline constexpr Ask<OfPoint, Value> kBeginFight{13503};  // {stageId, playerData, bossHp, bossHpMax, counterFactor,
                                                          //   logicSeed, dataSeed}
inline constexpr int kEndFight = 13504;                   // {battle, resultData, pointId} -> GiantFight
inline constexpr Ask<OfPoint, Got> kTakePassReward{13505};
inline constexpr Ask<GiantStep, Got> kTakeProgressReward{13506};
inline constexpr Ask<PointPage, Fellers> kPointPassRank{13507};
inline constexpr Ask<PointPage, Hitters> kDamageRank{13508};
inline constexpr Ask<Nothing, WhoCame> kMembersProgress{13509};  // today
inline constexpr Ask<Nothing, AllGot> kTakeAllRewards{13510};
inline constexpr Ask<Clap, Got> kAddLike{13511};
inline constexpr Ask<OfPoint, GiantFight> kQuickFight{13512};  // all fights that are left

// --- Tolvek's Trunk

struct PackIndex {
  int index = 0;  // from 1
  FIELDS(index)
};
struct Since {
  std::int64_t since = 0;  // ms
  FIELDS(since)
};
struct Finds {
  struct Find {
    std::int64_t time = 0;  // ms
    std::string nickname, itemId;
    int amount = 0;
    FIELDS(time, nickname, itemId, amount)
  };
  std::vector<Find> announces;  // the oldest first
  FIELDS(announces)
};
struct Finders {
  struct Finder {
    std::string rid, nickname, headImg, headFrame;
    std::int64_t value = 0;  // of today's beads
    int rank = 0;
    FIELDS(rid, nickname, headImg, headFrame, value, rank)
  };
  std::vector<Finder> lb;
  std::optional<Finder> pr;
  FIELDS(lb, pr)
};

inline constexpr Ask<Nothing, Written<TolvekPack>> kOpenNewPack{12328};
inline constexpr Ask<PackIndex, Written<TolvekPack>> kReopenPack{12325};  // no bead gets worse
inline constexpr Ask<Nothing, Got> kTolvekFinish{12329};                  // of all packs of the day
inline constexpr Ask<Since, Finds> kGetAnnounce{12326};
inline constexpr Ask<Page, Finders> kTolvekRank{12327};

// --- the Derby

struct OfTheme {
  std::string themeId;
  FIELDS(themeId)
};
struct DerbyNow {
  Written<ClubArena> main;
  FIELDS(main)
};
struct DerbyRival {
  std::string themeId, rid;
  int place = 0;  // where the player has seen him
  FIELDS(themeId, rid, place)
};
struct DerbyFought {
  Written<ArenaFight> fight;
  Written<std::vector<Reward>> rewards;
  Written<ClubArena> main;
  FIELDS(fight, rewards, main)
};
struct DerbyReports {
  Written<std::vector<ArenaReport>> reports;
  FIELDS(reports)
};
struct OfReport {
  std::string reportId;
  FIELDS(reportId)
};
struct DerbyReplay {
  Written<ArenaFight> fight;
  FIELDS(fight)
};
struct DerbyScores {
  struct Score {
    std::string themeId;
    int rank = 0, score = 0;
    double weight = 0;
    FIELDS(themeId, rank, score, weight)
  };
  std::vector<Score> details;  // the best first
  FIELDS(details)
};
struct DerbyTeam {
  std::string themeId;
  std::vector<std::string> heroes;
  FIELDS(themeId, heroes)
};
struct DerbyBox {
  Written<std::vector<Reward>> rewards;
  Written<ClubArena> main;
  FIELDS(rewards, main)
};

inline constexpr Ask<Nothing, DerbyNow> kArenaMain{13601};
inline constexpr Ask<OfTheme, DerbyNow> kArenaRivals{13602};  // others to fight with
inline constexpr Ask<DerbyRival, DerbyFought> kArenaFight{13603};
inline constexpr Ask<Nothing, DerbyReports> kArenaReports{13604};
inline constexpr Ask<OfReport, DerbyReplay> kArenaReport{13605};
inline constexpr Ask<Nothing, DerbyScores> kArenaSelfScore{13606};
inline constexpr Ask<DerbyTeam, DerbyNow> kArenaTeam{13607};
inline constexpr Ask<Nothing, DerbyBox> kArenaTakeBox{13608};  // all steps that are reached, and the club's prize
inline constexpr Ask<Nothing, DerbyNow> kArenaBuyTimes{13609};

// --- what the server says by itself

struct MembersChange {
  std::optional<std::vector<std::string>> joined, left;  // role ids
  FIELDS(joined, left)
};
struct Positions {
  std::map<std::string, int> positions;  // by role id
  FIELDS(positions)
};
struct AtTheDoor {
  bool apply = false;  // somebody stands there
  FIELDS(apply)
};
struct GiantNow {
  std::string id;
  int hpPct = 0;
  FIELDS(id, hpPct)
};

inline constexpr Push<ClubNow> kPushClubChange{1008};
inline constexpr Push<MembersChange> kPushPlayerChange{1009};
inline constexpr Push<Positions> kPushPositionChange{1010};
inline constexpr Push<AtTheDoor> kPushRedPoint{1011};
inline constexpr Push<> kPushTrainChange{1013};
inline constexpr Push<ClubNow> kPushRecommend{1803};  // an invitation
inline constexpr Push<GiantNow> kPushBossPoint{1804};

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
  kHelpersFull = 20213,
  kKeyTooEarly = 20214,  // it takes some days in the club
  kDerbyOver = 20215,
};

}  // namespace protocol::club
}  // namespace qel
