/*
 * Lists requests of the club protocol with their payloads and hands them, together with three
 * functions that prepare data, to one constant at namespace scope. The first function fills Ann's
 * own data, the second stores the club she belongs to, and the third enlarges that stored club for
 * the screens. The payloads name ids which these functions create, so a change on one side has to
 * be carried over to the other. The third function reads the club back by its id and therefore
 * needs the second to have run before it.
 */
#include "protocol/club.h"

#include "legs/TimeUtil.h"
#include "server/features/club/Clubs.h"
#include "support/HonestRequests.h"

namespace qel {
namespace {

using namespace protocol::club;

// The same id goes into Ann's data, the stored club and the leagues, and fillClub looks the club
// up by it. The kAddLike row repeats it as plain text, so change both together.
constexpr const char* kClub = "9_1";

// Ann is in a club from the start. The rows for applying, quick joining, creating a club and
// agreeing to an invitation are marked kRefused.
void prepare(PlayerData& ann) {
  ann.set("player.clubId", kClub);
  ann.set("player.playerClub.joinedClubCount", 1);
  // Spot 2 is filled and spot 1 is not: the kLeaveTrain row names spot 2, while kChangeTrainTeam
  // names spot 1.
  ann.set("player.playerClub.training", json(R"({"spots": {"2": {"heroId": "H012"}}})"));
  ann.set("player.playerClub.playerTVInfo",
          json(R"({"packs": [{"gems": [2, 2, 3, 2, 4], "rewardId": "R_TolVek_1"}], "free": 3, "paid": 9})"));
  ann.set("player.playerClub.clubBossInfo", json(R"({"fought": {"CB01": true}})"));
  ann.set("player.teams.CLUB_BOSS", json(R"({"waves": [{"1": "H002", "2": "H012", "3": "H014"}], "sub": {}})"));
}

/// Ann leads a club in which a neighbour is a member, and Bob wants to join.
void prepareServer(Server& server) {
  // Player 2_1 must exist by now, because the result is dereferenced at once.
  PlayerData& bob = *server.player("2_1");
  bob.set("player.level", 40);
  bob.set("player.clubId", "");
  bob.secret(Clubs::kInvitations) = {};
  // The 9 agrees with the first number of kClub. The assignment replaces the whole value, so it
  // comes before the club is kept.
  server.secret("clubs") = json(R"({"last": 9})");
  auto& clubs = server.get<Clubs>();
  Club club;
  club.id = kClub;
  club.name = "The Wet Umbrellas";
  club.icon = "clubIcon2";
  club.day = clubs.today();
  club.manifesto = "Rehearsal at eight. Bring biscuits and a voice.";
  club.members["1_1"].position = ClubPosition::kProprieter;
  // Naming a key is enough to add a member with default values. Rows such as kKickOut and
  // kChangePosition need n9_1 to be there.
  club.members["n9_1"], club.members["n17_1"];
  // This key is the rid that the kAgreeApply and kRefuseApply rows send.
  club.applicants["2_1"] = server.world().get<TimeUtil>().now() - 600;
  club.techs = json(R"({"ClubTech_House": {"points": {"Club_Contribute_1": {"level": 3, "exp": 4200},
                                                  "Club_Contribute_ExtraNumber": {"level": 1, "exp": 600}}}})");
  club.expToday = 2300;
  club.boss.point = "CB01";
  // 1.04e9 of 4e9 leaves the boss 26 percent, which is below half and so fits the Club_News_Half
  // entry in the log.
  club.boss.hp = 1.04e9;
  club.boss.hpMax = 4e9;
  club.boss.since = server.world().get<TimeUtil>().now();
  club.boss.damage = {{"1_1", 1.2e8}};
  club.boss.neighboursDealt = 1e9;
  // The entry borrows its time from the boss, so since has to be set first.
  club.log = {{club.boss.since, "Club_News_Half", Value::map({{"giant", "Big Roskel"}})}};
  clubs.keep(club);
  // The number of the week, which begins on Mondays. 1970 began on a Thursday.
  const std::int64_t week = (clubs.today() + 3) / 7;
  // Day 3, a Sunday, gives (3 + 3) / 7 = 0, and day 4, the first Monday, gives 7 / 7 = 1.
  server.secret("derbyWeek.now") =
      Value::map({{"number", week}, {"leagues", Value::map({{kClub, 1}, {"n1_1", 1}, {"n2_1", 1}, {"n3_1", 1}})}});
  server.player("1_1")->push(kPushClubChange, Value::map({{"club", clubs.describe(club, "1_1")}}));
}

/// Adds twenty neighbours to the club, and what some of them have done today.
void fillClub(Server& server) {
  auto& clubs = server.get<Clubs>();
  // This is a copy, so the changes below count only once keep stores it again.
  Club club = *clubs.read(kClub);
  // The ids run from n20_1 in steps of 7 to n153_1 and so miss n9_1 and n17_1. With the three
  // earlier members the club has 23. The gifts repeat 0 to 4.
  for (int i = 0; i < 20; ++i) club.members["n" + std::to_string(20 + i * 7) + "_1"].gifts = i % 5;
  club.members["n20_1"].position = ClubPosition::kElite;
  const std::int64_t now = server.world().get<TimeUtil>().now();
  const Value quill = Value::map({{"name", "LadyQuill"}});
  // The new entries go in front, oldest first, because the entry already there is younger than all
  // three.
  club.log.insert(club.log.begin(), {{now - 90000, "Club_News_Join", quill},
                                     {now - 7200, "Club_News_Bead", quill},
                                     {now - 1800, "Club_News_Helper", quill}});
  clubs.keep(club);
  PlayerData& ann = *server.player("1_1");
  // The path ends at packs, so the free and paid counts beside it keep their values.
  ann.set(
      "player.playerClub.playerTVInfo.packs",
      json(R"([{"gems": [2, 2, 3, 2, 4], "rewardId": "R_TolVek_1"}, {"gems": [3, 2, 2, 3, 3], "rewardId": "R_TolVek_1"},
                   {"gems": [4, 3, 5, 2, 3], "rewardId": "R_TolVek_2"}])"));
  // The description pushed by prepareServer still had the small club, so Ann is sent a new one.
  ann.push(kPushClubChange, Value::map({{"club", clubs.describe(club, "1_1")}}));
}

// A row holds a request, its payload and, where the server should say no, kRefused.
const HonestRequests kRequests(
    {
        {kClubInfo, "{}"},
        {kApplyList, "{}"},
        {kMemberList, R"({"start": 1, "end": 20})"},
        {kApplyEnterClub, R"({"clubId": "n1_1"})", kRefused},
        {kQuickJoinClub, "{}", kRefused},
        {kCreateClub, R"({"name": "The Dry Umbrellas", "icon": "clubIcon1"})", kRefused},
        {kSearchClub, R"({"name": "", "start": 1, "end": 20})"},
        {kCancelJoinApply, R"({"clubId": "n1_1"})"},
        {kChangeHeadImg, R"({"icon": "clubIcon1"})"},
        {kChangeName, R"({"name": "The Dry Umbrellas"})"},
        {kChangeAnnounce, R"({"text": "Rehearsal at eight"})"},
        {kQuitClub, "{}"},
        {kLogList, "{}"},
        {kAuditList, R"({"start": 1, "end": 20})"},
        {kAgreeApply, R"({"rid": "2_1"})"},
        {kRefuseApply, R"({"rid": "2_1"})"},
        {kThresholdMax, "{}"},
        {kSetThreshold, R"({"type": 2, "level": 20, "combat": 100})"},
        {kSendRecruit, "{}"},
        {kSetWelcome, R"({"index": 2})"},
        {kSendMail, R"({"title": "", "text": "Bring biscuits"})"},
        {kKickOut, R"({"rid": "n9_1"})"},
        {kChangePosition, R"({"rid": "n9_1", "position": 2})"},
        {kClubSimpleInfo, "{}"},
        {kTargetClubInfo, R"({"clubId": "n1_1"})"},
        {kModifyAnnounce, R"({"text": "Rehearsal at eight"})"},
        {kInviteList, "{}"},
        {kInviteOne, R"({"rid": "2_1"})"},
        {kInviteAll, R"({"rids": ["2_1"]})"},
        {kAgreeInvite, R"({"clubId": "n1_1"})", kRefused},
        {kDenyInvite, R"({"clubId": "n1_1"})"},
        {kCreateClubFree, R"({"name": "The Dry Umbrellas", "icon": "clubIcon1"})", kRefused},
        {kTakeDailyGift, "{}"},
        {kTakeThirdDayGift, "{}", kRefused},
        {kDonationInfo, R"({"pointId": "Club_Contribute_1"})"},
        {kDonate, R"({"techId": "ClubTech_House", "pointId": "Club_Contribute_1", "donation": "ClubDonation_1",
                  "times": 1})"},
        {kRecommendPoint, R"({"pointId": "Club_Contribute_1"})"},
        {kTrainInfo, "{}"},
        {kChangeTrainTeam, R"({"spot": 1, "heroId": "H002"})"},
        {kLeaveTrain, R"({"spot": 2})"},
        {kBuyTrainSpot, "{}"},
        {kTrainStar, R"({"rid": "n9_1"})"},
        {kBoostPlayer, R"({"rid": "n9_1"})"},
        {kAutoBoostOnce, "{}"},
        {kAutoBoostAll, "{}"},
        {kTrainBoard, R"({"start": 1, "end": 20})"},
        {kTrainBoostInfo, R"({"rid": "n9_1"})"},
        {kTrainBoostInfo2, R"({"rid": "n9_1"})"},
        {kBossEnter, "{}"},
        {kBossPointInfo, R"({"pointId": "CB01", "start": 1, "end": 20})"},
        {kBeginFight, R"({"pointId": "CB01"})"},
        {kEndFight, R"({"battle": 1, "resultData": {}, "pointId": "CB01"})", kRefused},
        {kTakePassReward, R"({"pointId": "CB01"})", kRefused},
        {kTakeProgressReward, R"({"pointId": "CB01", "index": 1})"},
        {kPointPassRank, R"({"pointId": "CB01", "start": 1, "end": 20})"},
        {kDamageRank, R"({"pointId": "CB01", "start": 1, "end": 20})"},
        {kMembersProgress, "{}"},
        {kTakeAllRewards, "{}"},
        {kAddLike, R"({"rid": "n9_1", "clubId": "9_1"})"},
        {kQuickFight, R"({"pointId": "CB01"})"},
        {kOpenNewPack, "{}"},
        {kReopenPack, R"({"index": 1})"},
        {kTolvekFinish, "{}"},
        {kGetAnnounce, R"({"since": 0})"},
        {kTolvekRank, R"({"start": 1, "end": 20})"},
        {kArenaMain, "{}"},
        {kArenaRivals, R"({"themeId": "1"})"},
        {kArenaFight, R"({"themeId": "1", "rid": "n9_1", "place": 3})", kRefused},
        {kArenaReports, "{}"},
        {kArenaReport, R"({"themeId": "1", "reportId": "1.1"})", kRefused},
        {kArenaSelfScore, "{}"},
        {kArenaTeam, R"({"themeId": "1", "heroes": ["H002"]})"},
        {kArenaTakeBox, "{}", kRefused},
        {kArenaBuyTimes, "{}"},
    },
    {.player = prepare, .server = prepareServer, .screens = fillClub});

}  // namespace
}  // namespace qel
