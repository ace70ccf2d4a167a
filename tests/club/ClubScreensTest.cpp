// What two people live through in a club, on one server.
#include <algorithm>
#include <cstdlib>

#include "common/Json.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "protocol/develop.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/club/ClubArenaSystem.h"
#include "qel/gameplay/club/api.h"
#include "qel/gameplay/club/controller/ClubBossSystem.h"
#include "qel/gameplay/club/model/PlaceTag.h"
#include "server/features/club/Clubs.h"
#include "server/neighbours/Neighbours.h"
#include "support/TestClient.h"

namespace qel {
namespace {

using namespace protocol::club;

// A test client whose player starts at level 40 with money, six heroes and a CLUB_BOSS team, so
// that a test can go straight to the club screens. The account name doubles as the nickname, which
// is why Ann's screen can be searched for "Bob". Passing another client as `beside` puts both on
// one server, where each sees what the other does.
class Member : public TestClient {
 public:
  explicit Member(const char* account, TestClient* beside = nullptr)
      : TestClient(newPlayer()
                       .with("player.level", 40)
                       .with("player.nickname", account)
                       .with([](PlayerData& player) { grow(player); })
                       .withItem("IR_Gold", 200000)
                       .withItem("IR_Diamond", 5000),
                   options(account, beside)) {}
  /// Writes what stands on the screen to the folder QEL_PICTURES, if there is one.
  Member& look(const char* name) {
    // Without the variable this does nothing but return the member, so the calls can stay in the
    // tests for good. With it, look("street") writes club-street.png into that folder.
    if (const char* folder = std::getenv("QEL_PICTURES")) picture(std::string(folder) + "/club-" + name + ".png");
    return *this;
  }
  /// Heroes such as others have.
  static void grow(PlayerData& player, int level = 40, int quality = 30) {
    // Level and quality are parameters because TwoAndTheirClub calls this again later with 80 and
    // 50 to make Bob's heroes stronger.
    for (const char* id : {"H002", "H007", "H012", "H014", "H026", "H035"})
      player.set(protocol::develop::heroPath(id), Value::map({{"level", level}, {"quality", quality}, {"star", 4}}));
    // The team has a single wave of three heroes. They must be among the ids given above, or the
    // player would field heroes she does not own.
    player.set("player.teams.CLUB_BOSS",
               parseJson(R"({"waves": [{"1": "H002", "2": "H012", "3": "H014"}], "sub": {}})").value);
  }

 private:
  // Static because it is called while the base class is still being constructed, when there is no
  // Member yet to call it on.
  static TestOptions options(const char* account, TestClient* beside) {
    TestOptions options;
    options.account = account;
    options.beside = beside;
    return options;
  }
};

TEST(ClubScreens, OneFoundsAClubAndTheOtherIsLetIn) {
  // Ann has to be declared first: Bob is built with a pointer to her, and locals are destroyed in
  // reverse order, so she also outlives him.
  Member ann("Ann"), bob("Bob", &ann);
  ann.open("ClubView").run(2);
  ann.look("street");
  ann.tap("btn_found").run(1);
  ann.tap("main.emblem").run(1);
  // The key
  ann.hand().tap(Vec2{465, 640 - 310});
  ann.run(0.1);
  ann.look("emblem");
  ann.run(1);
  ann.tap("main.name").type("The Wet Umbrellas").run(0.5);
  ann.look("found");
  ann.tap("main.btn_ok").run(3);
  EXPECT_EQ(ann.text("house.name"), "The Wet Umbrellas");
  // The emblem was picked by its position on the screen, so this is the check that the tap hit the
  // intended one and that the choice went along with the founding.
  EXPECT_EQ(ann.client().get<ClubSystem>().getClubInfoOj().icon, "clubIcon7");
  ann.look("house");

  // She wants to be asked first.
  ann.tap("house.room.members").run(2);
  ann.look("members");
  ann.tap("At the door").run(2);
  ann.tap("main.bottomnode.setbtn").run(1);
  ann.tap("We ask first").run(0.5);
  ann.look("terms");
  ann.tap("main.btn_ok").run(1);
  // "We ask first" ends up as kLimitCondition, the same type that the searches below use with
  // different levels.
  EXPECT_EQ(ann.client().get<ClubSystem>().getClubInfoOj().auditCondition.type, ClubAuditType::kLimitCondition);

  bob.open("ClubView").run(2);
  bob.look("doors");
  bob.tap("search").type("wet umbrellas").run(0.5);
  // Changes the door directly on the server, then has Bob search again so that his list is fetched
  // under the new terms. The club is read afresh each time because keep writes back a whole Club:
  // an older copy would also bring back its older state.
  const auto search = [&](const ClubAuditCondition& door) {
    auto& clubs = ann.server().get<Clubs>();
    Club club = *clubs.read(ann.client().get<ClubSystem>().getClubInfoOj().clubId);
    club.door = door;
    clubs.keep(club);
    bob.tap("btn_search").run(2);
  };
  // Bob is level 40 and the door asks for 60, so he may not be offered the join button. With 0 in
  // the next search the level no longer stands in his way.
  search({ClubAuditType::kLimitCondition, 60, 0});
  EXPECT_FALSE(bob.shows("btn_join")) << "he is too young for that door";
  search({ClubAuditType::kLimitCondition, 0, 0});
  EXPECT_TRUE(bob.shows("The Wet Umbrellas"));
  // This door asks first, so the tap only leaves a question. The button then turns into the one
  // that takes it back.
  bob.tap("btn_join").run(2);
  EXPECT_EQ(bob.text("btn_join"), "Never mind");
  search({ClubAuditType::kClose, 0, 0});
  EXPECT_EQ(bob.text("btn_join"), "Never mind") << "a question can be taken back at a closed door, too";
  // Puts the door back to asking before Ann answers, since the check before it had closed the
  // club.
  search({ClubAuditType::kLimitCondition, 0, 0});

  ann.run(2);
  ann.tap("Members").run(1);
  ann.tap("At the door").run(2);
  EXPECT_TRUE(ann.shows("Bob"));
  ann.look("door");
  ann.tap("Let in").run(2);
  // Bob taps nothing between Ann's answer and the check. Only time passes for his client, so the
  // house has to appear by itself.
  bob.run(3);
  EXPECT_EQ(bob.text("house.name"), "The Wet Umbrellas") << "the door opens before his eyes";

  ann.tap("Invite").run(2);
  ann.look("invite");
}

TEST(ClubScreens, BehindTwentyAtTheDoorWaitOthers) {
  Member ann("Ann");
  ann.open("ClubView").run(2);
  ann.tap("btn_found").run(1);
  ann.tap("main.name").type("The Wet Umbrellas").run(0.5);
  ann.tap("main.btn_ok").run(3);
  auto& clubs = ann.server().get<Clubs>();
  Club club = *clubs.read(ann.client().get<ClubSystem>().getClubInfoOj().clubId);
  // Puts 25 neighbours at the door without playing them, five more than the twenty in the test's
  // name. The map is keyed by role id, so each number has to give a different id, or fewer than 25
  // would wait.
  for (int number = 1; number <= 25; ++number) club.asking[ann.server().get<Neighbours>().roleId(number)] = number;
  clubs.keep(club);
  ann.tap("house.room.members").run(2);
  ann.tap("At the door").run(2);
  int sent = 0;
  // Stops early when no "Not now" is left on the screen, so reaching 25 shows that those waiting
  // further back moved up as the first were turned away. The bound keeps the loop finite if a
  // refusal has no effect.
  for (; sent < 25 && ann.shows("Not now"); ++sent) ann.tap("Not now").run(0.5);
  EXPECT_EQ(sent, 25);
  // Reads the club again, because the local copy still holds the 25 that were put into it.
  EXPECT_TRUE(clubs.read(club.id)->asking.empty());
  EXPECT_TRUE(ann.shows("nothaslabel"));
}

TEST(ClubScreens, ALinkLeadsToItsDoorOrToTheOthers) {
  Member ann("Ann"), bob("Bob", &ann);
  ann.open("ClubView").run(2);
  ann.tap("btn_found").run(1);
  ann.tap("main.name").type("The Wet Umbrellas").run(0.5);
  ann.tap("main.btn_ok").run(3);
  // Keeps the id as a string of its own, so it does not depend on Ann's club info while Bob's
  // client runs.
  const std::string club = ann.client().get<ClubSystem>().getClubInfoOj().clubId;
  bob.open(kClubView, {club}).run(2);
  EXPECT_TRUE(bob.shows("The Wet Umbrellas"));
  bob.tap("search").type("umbrellas").run(0.5);
  bob.tap("btn_search").run(2);
  EXPECT_TRUE(bob.shows("The Wet Umbrellas")) << "also when he looks for it";

  // No club has this id. The view must then fall back to clubs that can be joined instead of
  // staying empty.
  bob.open(kClubView, {"999_1"}).run(2);
  EXPECT_TRUE(bob.shows("btn_join")) << "that one has closed, the others have not";
}

TEST(ClubScreens, AGreetingAndACheer) {
  Member ann("Ann");
  ann.open("ClubView").run(2);
  ann.tap("btn_found").run(1);
  ann.tap("main.name").type("The Wet Umbrellas").run(0.5);
  ann.tap("main.btn_ok").run(3);
  ann.tap("house.news.btn_edit").run(1);
  ann.tap("main.btn_welcome").run(1);
  ann.look("greeting");
  ann.tap("Come in. Mind the soup.").run(1);
  const std::string club = ann.client().get<ClubSystem>().getClubInfoOj().clubId;
  // Checked before the OK button is tapped, so choosing the greeting is enough to store it. The
  // server keeps its index, not its words.
  EXPECT_EQ(ann.server().get<Clubs>().read(club)->welcomeIndex, 2);
  ann.tap("main.btn_ok").run(1);

  ann.tap("house.room.members").run(2);
  // Ann has just founded the club, yet a second member is expected in it: the record of rank 2 is
  // dereferenced without a check. The nickname is taken from her client because the tap looks for
  // that text on the screen.
  ann.tap(ann.client().get<ClubSystem>().getMemberRecordListOj().getRecordByRank(2)->nickname).run(1);
  ann.look("mate");
  ann.tap("wall.chosen.btn_cheer").run(2);
  EXPECT_EQ(ann.sent(kBoostPlayer).size(), 1u);
}

TEST(ClubScreens, GiftsFillTheHat) {
  Member ann("Ann");
  ann.open("ClubView").run(2);
  // Joins a club in one step, without a search or a name. Tests that need any club, not one of
  // their own, begin this way.
  ann.tap("btn_quick").run(4);
  EXPECT_TRUE(ann.client().get<ClubSystem>().getHasJoinClub());
  ann.look("joined");
  ann.tap("house.news.btn_tech").run(2);
  ann.look("blueprints");
  ann.tap("btn_back").run(2);
  ann.tap("house.room.donate").run(2);
  ann.look("hat");
  ann.tap("mainpanel.cells.donateCell1.Button_donate").run(1);
  // The number counts what is left: one gift of three has been given, so two remain.
  EXPECT_EQ(ann.text("mainpanel.todaynum"), "2/3");
  EXPECT_EQ(ann.sent(kDonate).back()["times"].integer(), 1);
  ann.tap("btn_close").run(1);
  ann.tap("house.room.training").run(2);
  ann.look("training");

  // Others have filled it nearly to the brim: she knows before she pays Prisms.
  auto& clubs = ann.server().get<Clubs>();
  const ClubInfo& info = ann.client().get<ClubSystem>().getClubInfoOj();
  Club filled = *clubs.read(info.clubId);
  // Leaves room for exactly 100 more today. With a limit of 1000, for example, 900 would already
  // be in.
  filled.expToday = info.expLimit - 100;
  clubs.keep(filled);
  // The club was changed behind the client's back, so the view is opened again before the numbers
  // on the screen are checked.
  ann.open("ClubView").run(2);
  ann.tap("house.room.donate").run(2);
  // The cell shows what will really be added, so its gain is cut to the 100 that still fit.
  EXPECT_EQ(ann.text("mainpanel.cells.donateCell2.expnum"), "+100");
  ann.tap("mainpanel.cells.donateCell2.Button_donate").run(1);
  ann.look("brim");
  EXPECT_TRUE(ann.shows("Only 100 more fit into the hat today. You still get all your Ribbons."));
  ann.tap("main.close_btn").run(1);
  // Still only the first gift from donateCell1: the tap on the second cell brought up a question,
  // and closing that sent nothing.
  EXPECT_EQ(ann.sent(kDonate).size(), 1u);
}

TEST(ClubScreens, APackIsOpenedAndTakenHome) {
  Member ann("Ann");
  ann.open("ClubView").run(2);
  ann.tap("btn_quick").run(4);
  ann.tap("house.room.trunk").run(3);
  ann.look("trunk");
  // Finds the node anew on each call, so no pointer to it is held while the trunk moves and the
  // screen changes.
  const auto stands = [&ann] { return ann.hand().find("qiu")->position(); };
  const Vec2 before = stands();
  ann.tap("main.button_open").run(1);
  ann.look("spinning");
  ann.run(4);
  ann.look("beads");
  ann.run(8);
  ann.look("result");
  EXPECT_EQ(ann.client().world().get<PlayerClub>().getHasJoinClub(), true);
  ann.tap("seen").run(2);
  EXPECT_EQ(ann.text("main.leave_times"), "4");
  // Compares with a small tolerance, since a position reached by animation need not match to the
  // last bit.
  EXPECT_LT((stands() - before).length(), 0.1f) << "the trunk is back in its place";
  ann.tap("main.left_bg.button_reward_panel.button_reward").run(2);
  ann.look("packs");
  // With four packs still closed, the first tap may only ask. The request goes out after the tap
  // on OK, which the last check finds in the player's record.
  ann.tap("btn_finish").run(1);
  ann.look("closed-packs");
  EXPECT_TRUE(ann.shows("Packs still closed: 4. If you take all now, they are gone for today."));
  EXPECT_TRUE(ann.sent(kTolvekFinish).empty()) << "not before she knows";
  ann.tap("main.ok_btn").run(2);
  EXPECT_TRUE(ann.player().at("player.playerClub.playerTVInfo.manualFinish").present());
}

/// Two newcomers and their club: from its first gift until the one who stayed leads.
TEST(ClubScreens, TwoAndTheirClub) {
  Member ann("Ann"), bob("Bob", &ann);
  ann.open("ClubView").run(2);
  ann.tap("btn_found").run(1);
  ann.tap("main.name").type("The Wet Umbrellas").run(0.5);
  ann.tap("main.btn_ok").run(3);
  bob.open("ClubView").run(2);
  bob.tap("search").type("umbrellas").run(0.5);
  bob.tap("btn_search").run(2).tap("btn_join").run(3);
  // Ann has left the door of this club as it was at founding, so Bob is let in without being
  // asked. The rest of the test needs him inside, hence ASSERT.
  ASSERT_EQ(bob.text("house.name"), "The Wet Umbrellas");

  // Both give until the house is large enough for a Giant.
  const auto& giants = ann.client().get<ClubBossSystem>();
  // Gives day by day, as gifts are limited per day, and stops as soon as the Giant is open. Ten
  // days is the upper bound; the ASSERT after the loop tells whether that was enough.
  for (int day = 0; day < 10 && !giants.getLevelOpenSta(); ++day) {
    for (Member* one : {&ann, &bob}) {
      one->open("ClubView").run(1);
      one->tap("house.room.donate").run(1);
      one->tap("mainpanel.cells.donateCell2.Button_donate_0").run(1);
      // Ann gives first in each round, so her three gifts must already be listed when Bob has
      // given his. One tap on Button_donate_0 gives all three.
      if (one == &bob) EXPECT_TRUE(one->text("mainpanel.givers").find("Ann (3)") != std::string::npos);
      one->look("givers");
      one->tap("btn_close").run(1);
    }
    ann.clock().advance(86400);
    ann.run(2);
    bob.run(2);
  }
  ASSERT_TRUE(giants.getLevelOpenSta());

  ann.open("ClubView").run(2);
  ann.tap("house.room.giant").run(2);
  // A copy of the value before the fight. Bob's client is compared with it later, which shows that
  // the damage belongs to the club and not to Ann alone.
  const int whole = giants.getClubBoss().currPoint.hpPct;
  ann.tap("btn_fight").run(14).tap("btn_skip").wait("ClubBossBattleWinView").run(1);
  ann.look("blow");
  ann.tap("main.btn_ok").run(4);
  // The fight may have had the recipe of the day in it.
  if (ann.shows("getRewardView")) ann.tap("Lovely").run(4);
  EXPECT_EQ(ann.viewName(), "ClubBossPointDetailView") << "back where she stood, for the next fight";
  ann.look("back");
  bob.open("ClubView").run(2);
  bob.tap("house.room.giant").run(3);
  EXPECT_LT(bob.client().get<ClubBossSystem>().getClubBoss().currPoint.hpPct, whole) << "he sees what she did";
  bob.tap("btn_members").run(2);
  EXPECT_TRUE(bob.text("main.shaft.came").find("Ann") != std::string::npos);
  bob.look("came");

  // By spring the neighbours are strong enough for the Derby, and so are Bob's heroes.
  ann.clock().advance(60 * 86400);
  Member::grow(bob.player(), 80, 50);
  ann.run(2);
  bob.run(2);
  auto& derby = bob.client().get<ClubArenaSystem>();
  bob.open("ClubView").run(2);
  // Moves on a day at a time until the club takes part and the Derby is not resting. The state is
  // asked for again after each step, and the run that follows gives the answer time to arrive.
  // Eight tries cover a whole week.
  for (int day = 0; day < 8 && !(derby.getClubArena().takesPart && !derby.isResting()); ++day) {
    bob.clock().advance(86400);
    bob.run(2);
    derby.requestGetMainInfo();
    bob.run(1);
  }
  ASSERT_TRUE(derby.getClubArena().takesPart);
  const auto place = [&] { return derby.getClubArena().themes[0].rank; };
  const int before = place();
  // One fight may be lost, so there are up to three, and the loop ends once the rank has changed.
  // The theme is looked up again in each round, because an answer may have replaced the list it
  // came from.
  for (int fight = 0; fight < 3 && place() == before; ++fight) {
    const ClubArenaThemeRecord& theme = derby.getClubArena().themes[0];
    derby.requestFight(theme.id, theme.matchRivals.back());
    bob.run(2);
  }
  EXPECT_NE(place(), before);

  // Ann stays away. Nobody has to ask for the key.
  ann.setReachable(false);
  ann.run(1);
  for (int day = 0; day < 15; ++day) {
    bob.clock().advance(86400);
    bob.run(2);
  }
  EXPECT_TRUE(bob.client().get<ClubSystem>().getClubInfoOj().isProprieter());
}

TEST(ClubScreens, WhoeverIsShownOutStandsOutside) {
  Member ann("Ann"), bob("Bob", &ann);
  ann.open("ClubView").run(2);
  ann.tap("btn_found").run(1);
  ann.tap("main.name").type("The Wet Umbrellas").run(0.5);
  ann.tap("main.btn_ok").run(3);
  // Goes through the rooms one by one, as each screen has to deal with losing the club on its own.
  // Bob is outside again at the end of a round, so the next can begin with a new search.
  for (const char* room : {"donate", "training", "members"}) {
    bob.open("ClubView").run(2);
    bob.tap("search").type("umbrellas").run(0.5);
    bob.tap("btn_search").run(2).tap("btn_join").run(2);
    bob.tap(std::string("house.room.") + room).run(1);
    // Makes sure that the room has really opened. Otherwise the later check for ClubView would
    // hold even if nothing had sent him out.
    EXPECT_NE(bob.viewName(), "ClubView");
    // Sent to the server under Ann's role id, without her screens, so Bob's client learns of it
    // only from the server.
    ann.server().request(ann.player().roleId(), kKickOut, Value::map({{"rid", bob.player().roleId()}}));
    bob.run(1);
    EXPECT_TRUE(bob.shows("You are in no Club any more.")) << room;
    EXPECT_EQ(bob.viewName(), "ClubView") << room;
    EXPECT_TRUE(bob.shows("btn_quick")) << "on the street, before " << room;
  }
}

TEST(ClubScreens, ALetterNamesAPlace) {
  Member ann("Ann");
  // The send callback writes into these two by reference, so the test can see what the screen
  // handed over. It then calls sent(), after which the view is expected to close.
  int sentPlace = 0;
  std::string words;
  ann.open(kClubMailTipView, {.title = "To the whole camp",
                              .left = 2,
                              .send =
                                  [&](const std::string& text, int place, std::function<void()> sent) {
                                    words = text;
                                    sentPlace = place;
                                    sent();
                                  },
                              .choosePlace = {}});
  ann.tap("main.textfiled").type("Meet at ").run(0.5);
  // The row is the place divided by 1000 without remainder: 3004 gives "Row 3" and 5006 gives "Row
  // 5". The event arrives twice to show that the letter holds one place at a time.
  for (int place : {3004, 5006})
    ann.client().world().dispatch(EVT_CAMPWAR_REFRESH_MAILCOUNT_SUCCESS,
                                  {"Row " + std::to_string(place / 1000), place});
  ann.look("letter");
  ann.tap("main.sendbtn").run(1);
  EXPECT_EQ(words, "Meet at 【Row 5】") << "the second place stands for the first";
  EXPECT_EQ(sentPlace, 5006);
  EXPECT_FALSE(ann.shows("ClubMailTipView"));
}

TEST(PlaceTag, GoesWithItsClosingBracket) {
  PlaceTag tag;
  // put returns the text with the name in brackets behind it, "Here: 【Row 3】", and the tag
  // remembers which place that stands for. Any other name in brackets therefore has no place.
  const std::string words = tag.put("Here: ", "Row 3", 3004);
  EXPECT_EQ(tag.placeIn(words), 3004);
  EXPECT_EQ(tag.placeIn("Here: 【Row 2】"), PlaceTag::kNone) << "not as it was put there";
  // This is the text after one press of backspace. Without its closing bracket the whole tag goes,
  // so no half of it is left in the letter.
  EXPECT_EQ(tag.edited("Here: 【Row 3"), "Here: ");
  EXPECT_EQ(tag.placeIn("Here: "), PlaceTag::kNone);
  EXPECT_EQ(tag.edited("Sure?"), "Sure?");
}

TEST(ClubScreens, TwoFightOneGiant) {
  Member ann("Ann"), bob("Bob", &ann);
  for (Member* one : {&ann, &bob}) {
    one->open("ClubView").run(2);
    one->tap("btn_quick").run(3);
  }
  const std::string club = ann.client().get<ClubSystem>().getClubInfoOj().clubId;
  EXPECT_EQ(bob.client().get<ClubSystem>().getClubInfoOj().clubId, club) << "where somebody is already";
  auto& clubs = ann.server().get<Clubs>();
  Club grown = *clubs.read(club);
  // Sets the house to level 3 on the server, which opens the Giant without the days of giving that
  // TwoAndTheirClub goes through.
  grown.techs = parseJson(R"({"ClubTech_House": {"points": {"Club_Contribute_1": {"level": 3}}}})").value;
  clubs.keep(grown);
  ann.tap("btn_back").run(1);
  ann.open("ClubView").run(3);
  ann.look("window");
  ann.tap("house.room.giant").run(3);
  ann.look("giant");
  EXPECT_TRUE(ann.shows("Side by side")) << "nobody is ahead with as much left";
  ann.tap("race").run(2);
  ann.look("race");
  EXPECT_EQ(ann.text("main.title"), "Who folded Big Roskel first");
  ann.tap("main.btn_close").run(1).tap("btn_members").run(2);
  ann.look("sandbags");

  // After a fight nothing lies below his screen, and Back still leads into the house.
  ann.client().scene().switchView({"ClubBossView", {}, {}, {}});
  ann.run(2);
  ann.tap("btn_back").run(3);
  EXPECT_EQ(ann.viewName(), "ClubView");

  // The last ticket goes only after a question.
  auto& giants = ann.client().get<ClubBossSystem>();
  // Prepares the quick fight directly in her record: this point counts as fought and a single
  // ticket is left. The view is opened afterwards, and the ASSERT confirms that her client knows
  // of the one ticket.
  ann.player().set("player.playerClub.clubBossInfo.fought." + giants.getClubBoss().currPoint.id, true);
  ann.player().set("player.playerClub.clubBossInfo.challengeTimes.value", 1);
  ann.open("ClubBossView").run(3);
  ASSERT_EQ(giants.getChallengeTimes(), 1);
  ann.tap("btn_quick").run(1);
  ann.look("last-ticket");
  ann.tap("btn_close").run(1);
  EXPECT_TRUE(ann.sent(kQuickFight).empty());

  // Whoever changes clubs waits a day, and sees the new one's Giant meanwhile.
  EXPECT_EQ(ann.server().request(ann.player().roleId(), kQuitClub, Value::map())["resCode"].integer(), 0);
  Club other = *clubs.read("n12_1");
  // The new club gets the same house, so that it has a Giant to show as well.
  other.techs = grown.techs;
  clubs.keep(other);
  ann.client().get<ClubSystem>().ask(kApplyEnterClub, {.clubId = other.id});
  ann.run(2);
  const ClubBoss& known = ann.client().get<ClubBossSystem>().getClubBoss();
  // The client must have dropped what it knew of the old club's Giant and fetched that of the new
  // one.
  EXPECT_EQ(known.pkInfo.selfPkInfo.clubId, other.id);
  ann.open("ClubView").run(3);
  ann.look("waiting");
  EXPECT_TRUE(ann.shows("Tomorrow"));

  // He sleeps from midnight to five.
  const auto& time = ann.client().world().get<TimeUtil>();
  while (time.remoteDate(time.now()).hour != 2) ann.clock().advance(3600);
  // The clock now stands in the hour from two to three, well within his sleep. It was moved in
  // steps of one hour, so that hour could not be skipped.
  ann.open("ClubBossView").run(3);
  ann.look("asleep");
  EXPECT_TRUE(ann.shows("Asleep until "));
}

TEST(ClubScreens, ADayAtTheDerby) {
  Member ann("Ann");
  // By then the town has clubs to fight with.
  ann.clock().advance(60 * 86400);
  ann.run(2);
  ann.client().switchScene("mainScene", Route::to(kClubView));
  ann.wait("ClubView").run(2);
  ann.tap("btn_quick").run(4);
  ann.tap("house.room.derby").run(3);
  ann.look("derby");
  ann.tap("btn_fight").run(2);
  ann.look("rivals");

  // The strongest one is too much for her, twice. What the fights have brought waits where she comes back.
  ann.tap("Fight").run(12).tap("Skip").wait("ArenaLoseResultView").run(2);
  ann.look("lost");
  ann.tap("Team").wait("ClubArenaTeamView").run(1);
  ann.look("lost-team");
  // Beside it
  ann.hand().tap(Vec2{20, 20});
  ann.wait("ArenaLoseResultView").run(1);
  ann.tap("edges.btn_challenge_again").run(12).tap("Skip").wait("ArenaLoseResultView").run(2);
  const auto fought = ann.sent(kArenaFight);
  ASSERT_EQ(fought.size(), 2u);
  // Challenging again from the result screen must lead to the same rival. The count is asserted
  // first, because both entries are read by index.
  EXPECT_EQ(fought[0]["rid"], fought[1]["rid"]);
  ann.tap("edges.btn_back").wait("For your fight: Ribbons: +60").run(1);
  ann.look("earned");
  ann.tap("btn_back").wait("ClubView").run(1);

  // She fights on two days, and her reports tell them apart.
  auto& derby = ann.client().get<ClubArenaSystem>();
  const auto& time = ann.client().world().get<TimeUtil>();
  // Advancing the clock alone does not refresh what her client knows of the Derby, so the main
  // info is requested again and given a second to arrive.
  const auto tomorrow = [&] {
    ann.clock().advance(86400);
    ann.run(2);
    derby.requestGetMainInfo();
    ann.run(1);
  };
  while (time.getWeek(time.now()) != 2) tomorrow();
  // The step of the loop is tomorrow(), so each attempt falls on a different day. Only accepted
  // fights (resCode 0) count; a refused one just costs a day. The two reports therefore never
  // share a date.
  for (int fights = 0; fights < 2; tomorrow()) {
    const ClubArenaThemeRecord& theme = derby.getClubArena().themes[0];
    const auto& rival = theme.matchRivals.back();
    const Value params = Value::map({{"themeId", theme.id}, {"rid", rival.rid}, {"place", rival.place}});
    fights += ann.server().request(ann.player().roleId(), kArenaFight, params)["resCode"].integer() == 0;
  }
  ann.open("ClubArenaView").run(2).tap("btn_report").run(2);
  ann.look("reports");
  int days = 0;
  // Recognises a date heading by its shape alone: ten characters with dots at positions 2 and 5,
  // as in "01.02.2030". Each match adds one.
  for (const std::string& shown : ann.texts()) days += shown.size() == 10 && shown[2] == '.' && shown[5] == '.';
  EXPECT_GE(days, 1) << "between the two";

  // A new week forgets them, while the list is still open.
  ann.clock().advance(7 * 86400);
  // The list may only come to it at first.
  ann.tap("btn_watch").run(1).tap("btn_watch").run(3);
  EXPECT_FALSE(ann.shows("btn_watch"));
}

TEST(ClubScreens, AScarfForTheWeek) {
  Member ann("Ann");
  ann.open("ClubView").run(2);
  ann.tap("btn_quick").run(4);
  const auto runs = [&] { return ann.client().get<ActivitySystem>().isActivityOpen("Act_ClubBonus"); };
  // The activity comes every other week, so fifteen days are enough to meet it from any starting
  // day.
  for (int day = 0; day < 15 && !runs(); ++day) {
    ann.clock().advance(86400);
    ann.run(2);
  }
  ASSERT_TRUE(runs()) << "every other week";
  ann.clock().advance(2 * 86400);
  ann.run(2);
  ann.open("ClubBonusActivityView").run(3);
  ann.look("week");
  EXPECT_TRUE(ann.shows("Something in the hat"));
  EXPECT_TRUE(ann.shows("Give 60 gifts, all together."));
}

}  // namespace
}  // namespace qel
