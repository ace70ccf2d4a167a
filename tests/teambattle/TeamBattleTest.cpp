// The views of Four Hands: from home to a team, through three fights, to a box.
#include <gtest/gtest.h>

#include "common/Json.h"
#include "engine/Figure.h"
#include "engine/Stage.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "protocol/friends.h"
#include "protocol/mailbox.h"
#include "protocol/teambattle.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/common/ItemTipsView.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/teambattle/api.h"
#include "qel/gameplay/teambattle/model/TeamBattle.h"
#include "server/features/teambattle/TeamBattles.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"
#include "support/AutoBattle.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

// Gives a player of level 25 with six heroes at the same level. The steps are kept in the
// NewPlayer and not bound to one client, so they can also be applied to a player who has already
// logged in, as the test with the lost connection does.
NewPlayer partner() {
  return newPlayer().with("player.level", 25).with([](PlayerData& player) {
    for (const char* hero : {"H002", "H014", "H009", "H026", "H019", "H015"})
      player.set(protocol::develop::heroPath(hero), Value::map({{"level", 25}, {"quality", 33}, {"star", 2}}));
    // These points open automatic play and the chat.
    wonUpTo("M01P07")(player);
  });
}

struct TeamBattleClient : TestClient {
  // Turns automatic play on, so that a fight goes on to its end without taps. The options decide
  // about the account and whether a server is shared.
  explicit TeamBattleClient(TestOptions options = {}) : TestClient(partner(), std::move(options)) {
    setAutoBattle(*this, true);
  }
  // Builds a new TeamBattle on each call, so a test that asks again after run gets what the world
  // holds by then.
  TeamBattle team() { return TeamBattle(player().world()); }
};

/// Ann and Bob on one server. Ann has founded a team.
struct AnnAndBob : testing::Test {
  // Runs when both clients exist already. The rival must be chosen before its btn_create can be
  // tapped, and the last run gives the answer time to arrive before a test begins.
  AnnAndBob() { ann.open(kTeamBattleView).run(0.5).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(1); }
  // The order matters: bob's options point to ann, whose server he uses, so ann must be built
  // first. Members are destroyed in reverse, so bob goes before the server he depends on.
  TeamBattleClient ann, bob{{.account = "bob", .sharesServerOf = &ann}};
};

TEST(TeamBattleViews, ThreeWonFightsOpenABox) {
  TeamBattleClient game;
  game.open(kTeamBattleView).run(1);
  game.savePictureIfWanted("tb-rivals.png");
  game.tap("TB_2.figure_area").run(1);
  game.savePictureIfWanted("tb-chosen.png");
  game.tap("TB_2.btn_create").run(2);
  EXPECT_TRUE(game.shows("Yet to play"));
  game.savePictureIfWanted("tb-alone.png");
  // While time passes, neighbours come to the team and fill the free places. No player joins here,
  // so the team becomes complete without a second client.
  game.run(40);
  game.savePictureIfWanted("tb-team.png");
  EXPECT_EQ(game.team().getTeamShortNums(), 0);
  EXPECT_FALSE(game.shows("Missing here"));
  game.tap("btn_buff").wait(kTeamBattleBuffView.name).run(1);
  game.savePictureIfWanted("tb-buff.png");
  std::string gift;
  // Picks a buff that no other member has and that isn't her own yet, so the comparison with
  // own().buffId below proves a real change. If several fit, the last one stays in gift.
  for (const std::string& buff : game.team().getSortBuffs())
    if (!game.team().isOtherPlayerBuff(buff) && buff != game.team().own().buffId) gift = buff;
  game.tap(gift).tap("main.btn_ok").run(0.2);
  EXPECT_EQ(game.team().own().buffId, gift);
  game.savePictureIfWanted("tb-given.png");
  game.run(1);
  for (int fight = 1; fight <= 3; ++fight) {
    game.tap("btn_battle").wait(kTeamBattleEmbattleView.name).run(1);
    if (fight == 1) game.tap("cell1").tap("cell5").run(0.5);
    game.savePictureIfWanted("tb-places.png");
    game.tap("btn_fight").wait("battlePlayer");
    // The fight is over when the alert with the result opens. The limit of 300 leaves automatic
    // play time to finish, and passStages must then have grown by one: 1, 2 and 3 after the three
    // fights.
    game.hand().waitFor([&] { return game.viewName() == "alertView"; }, "the result", 300);
    EXPECT_EQ(game.team().own().passStages, fight);
    game.run(1).tap("OK").wait(kTeamBattleView.name).run(1);
  }
  game.savePictureIfWanted("tb-done.png");
  game.tap("btn_boxes").wait(kTeamBattleDoneView.name).run(1);
  game.savePictureIfWanted("tb-boxes.png");
  // Counts the boxes that somebody has taken: a box without a rid is still closed. The sum goes
  // from 0, while the neighbours wait for her choice, to 4 when they have followed her.
  const auto open = [&] {
    int boxes = 0;
    for (int index = 1; index <= 4; ++index) boxes += !game.team().getTeamBoxGetInfo(index).rid.empty();
    return boxes;
  };
  game.clock().advance(300);
  game.run(5);
  EXPECT_EQ(open(), 0) << "neighbours leave her the choice";
  game.tap("box3").run(0.5);
  EXPECT_TRUE(game.team().hasOpenBox());
  EXPECT_FALSE(game.shows("Bravo!")) << "who sits in it is seen first";
  game.wait("Bravo!").run(1);
  game.savePictureIfWanted("tb-reward.png");
  game.tap("main.btn_ok").run(4);
  EXPECT_EQ(open(), 4);
  game.savePictureIfWanted("tb-opened.png");
  game.tap("btn_leave").wait(kTeamBattleView.name).run(1);
  game.tap("more.btn_collect").wait(kTeamBattleCollectView.name).run(1);
  game.tap("heroes.reward").wait(kItemTipsView.name);
  game.savePictureIfWanted("tb-finds.png");
}

TEST(TeamBattleViews, TheScreenCanBeginWithTheChoiceOfABuff) {
  TeamBattleClient game;
  // The tip comes at once, but the wish for the buff view has to wait, as a buff belongs to a
  // team. It is kept until btn_create is tapped at the end and then opens the view.
  game.open(kTeamBattleView, {.showTips = "TeamBattle_Tip19", .showBuff = true}).run(0.5);
  EXPECT_TRUE(game.shows("A new day. The rivals are back."));
  EXPECT_EQ(game.viewName(), kTeamBattleView.name) << "there is no team yet";
  game.tap("TB_2.figure_area").run(0.5).tap("TB_1.figure_area").run(0.5);
  EXPECT_FALSE(game.shows("TB_2.btn_create")) << "only one of them is meant";
  game.tap("TB_1.btn_create").wait(kTeamBattleBuffView.name);
}

TEST(TeamBattleViews, ClosingTheBoxesEarlyStillShowsTheReward) {
  TeamBattleClient game;
  game.open(kTeamBattleView).run(0.5).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(1);
  // Writes three won fights into place 1, the place of the founder, and so reaches the boxes
  // without playing.
  game.player().set("player.tbInfo.team.players.1.passStages", 3);
  // The leave button is tapped after 0.45, before the reward has opened by itself. The reward must
  // then appear on the way out, and not a second time after OK.
  game.run(1).tap("btn_boxes").wait(kTeamBattleDoneView.name).run(1).tap("box3").run(0.45).tap("btn_leave").run(0.5);
  EXPECT_TRUE(game.shows("Bravo!"));
  game.run(1).tap("main.btn_ok").run(2);
  EXPECT_EQ(game.viewName(), kTeamBattleView.name) << "told once";
}

TEST(TeamBattleViews, AWonFightSurvivesALostConnection) {
  // Logs in by hand, as the return after the lost connection goes through the login again. Heroes
  // and automatic play are then set for the player who came in this way.
  TeamBattleClient game({.loggedIn = false});
  game.wait("loginView").tap("That is me").tap("Raise the curtain").wait("homeView");
  partner().apply(game.player());
  setAutoBattle(game, true);
  game.run(1);
  game.open(kTeamBattleView).run(0.5).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(40);
  game.tap("btn_battle").wait(kTeamBattleEmbattleView.name).run(1).tap("btn_fight").wait("battlePlayer");
  // The server is cut off when the fight has begun, so the result can't be delivered. The client's
  // passStages stays 0 until the player has logged in again; then the win is counted and told.
  game.setReachable(false);
  // The battle ends while the server can't be reached.
  game.run(300);
  EXPECT_EQ(game.team().own().passStages, 0);
  game.tap("To the entrance").setReachable(true);
  game.tap("Try again").tap("Raise the curtain").wait("Fights won: 1 of 3.");
  EXPECT_EQ(game.team().own().passStages, 1);
  game.run(1).tap("OK").run(3);
  EXPECT_FALSE(game.shows("Fights won: 1 of 3.")) << "told once";
}

TEST(TeamBattleViews, AFightThatEndsOnTheNextDayPromisesNoBoxes) {
  TeamBattleClient game;
  game.open(kTeamBattleView).run(0.5).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(40);
  // Two wins are written in, so this fight is the third and would open the boxes. The day turns
  // during it, which ends the team, and the result has to speak of a letter instead.
  game.player().set("player.tbInfo.team.players.1.passStages", 2);
  game.run(1).tap("btn_battle").wait(kTeamBattleEmbattleView.name).run(1).tap("btn_fight").wait("battlePlayer");
  game.clock().advance(86400);
  game.hand().waitFor([&] { return game.viewName() == "alertView"; }, "the result", 300);
  EXPECT_TRUE(game.shows("Your box comes by letter.")) << ::testing::PrintToString(game.texts());
}

TEST(TeamBattleViews, AFullTeamTellsWhichRoleNobodyPlays) {
  TeamBattleClient game;
  game.open(kTeamBattleView).run(0.5);
  game.tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(40);
  ASSERT_EQ(game.team().getTeamShortNums(), 0);
  // DPS in all four places leaves two roles unplayed, and the screen has to name both.
  for (int slot = 1; slot <= 4; ++slot)
    game.player().set("player.tbInfo.team.players." + std::to_string(slot) + ".trait", "DPS");
  game.run(0.5);
  game.savePictureIfWanted("tb-lacking.png");
  EXPECT_TRUE(game.shows("Missing here: Guards, Tricksters"));
}

TEST_F(AnnAndBob, HallSkillsHelpHeroesWhomOthersLend) {
  EXPECT_FALSE(ann.shows("btn_halls")) << "none is open";
  // This hall strengthens heroes of the Dragon.
  ann.player().set("player.develop.inheritanceMuseumData.Hall001",
                   parseJson(R"({"status": 2, "skill": {"level": 3}})").value);
  const auto ask = [&](int opcode, const Value& params) {
    return ann.server().request(ann.client().roleId(), opcode, params);
  };
  ASSERT_EQ(ask(protocol::teambattle::kSelectHero, Value::map({{"heroId", "H014"}}))["resCode"].integer(), 0);
  // A hero whom Ann doesn't have.
  ASSERT_EQ(ann.server().get<TeamBattles>().addMember(ann.player(), "H007", 1, 2), "");
  ann.run(1);
  ann.savePictureIfWanted("tb-halls.png");
  ann.tap("btn_halls").run(1);
  ann.savePictureIfWanted("tb-dances.png");
  EXPECT_FALSE(ann.shows("Nobody here is a friend"));
  const Value battle =
      ask(protocol::teambattle::kEnterTeamBattle, Value::map({{"places", Value::map()}}))["data"]["playerData"];
  EXPECT_EQ(battle["skills"].at(0)["id"].text(), "Hall001_Skill") << writeJson(battle["skills"]);
}

TEST_F(AnnAndBob, ReadCallsForPartnersAndTheChatOfTheirTeam) {
  bob.open(kTeamBattleView).run(1);
  ann.server().request(ann.client().roleId(), protocol::teambattle::kWorldInvite, Value::map());
  bob.run(1);
  EXPECT_TRUE(bob.shows("looks for partners"));
  // Says a line in room type 3, the chat of the speaker's own team. The room id stays empty, so
  // the server has to find the team by the speaker.
  const auto say = [](TeamBattleClient& who, const char* line) {
    return who.server()
        .request(who.client().roleId(), protocol::chat::kSay,
                 Value::map({{"roomType", 3}, {"roomId", ""}, {"content", line}}))["resCode"]
        .integer();
  };
  // A second passes between the call and the message. A call that follows another at once is
  // refused with kTooFast, as the next test shows.
  ann.clock().advance(1);
  ASSERT_EQ(say(ann, "Who guards?"), 0);
  bob.run(1);
  EXPECT_FALSE(bob.shows("Who guards?")) << "he is in no team";
  bob.tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_join").run(1);
  // Bob sees the line although it was written before he joined: a new member also gets what was
  // said earlier.
  EXPECT_TRUE(bob.shows("Who guards?"));
  bob.savePictureIfWanted("tb-talk.png");
  bob.tap("chatMessage.pullBtn").run(0.5);
  bob.savePictureIfWanted("tb-unfolded.png");
  bob.tap("chatMessage.pullBtn").run(0.2).tap("Who guards?").run(1);
  EXPECT_EQ(bob.text("panel.main.title"), "My team");
  bob.tap("panel.main.btn_close").run(1).tap("more.btn_leave").run(1).tap("OK").run(1);
  EXPECT_FALSE(bob.shows("Who guards?")) << "he has left it";
  EXPECT_TRUE(bob.shows("looks for partners"));
}

TEST_F(AnnAndBob, ALinkInTheChatLeadsIntoTheTeam) {
  const auto call = [&] {
    return ann.server().request(ann.client().roleId(), protocol::teambattle::kWorldInvite, Value::map())["resCode"];
  };
  // The first tap turns quick entry off. Then a call is refused, since whoever followed the link
  // couldn't come in. The second tap turns it on again.
  ann.tap("challenge.quick").run(1);
  EXPECT_EQ(call().integer(), protocol::teambattle::kNotInvited) << "nobody could come";
  ann.tap("challenge.quick").run(1);
  ASSERT_EQ(call().integer(), 0);
  EXPECT_EQ(call().integer(), protocol::chat::kTooFast);
  bob.open(kTeamBattleView).run(1);
  // The number of screens is taken before the link is followed. The link leads to the view that is
  // open already, which has to show the team itself and not open a second copy.
  const std::size_t screens = bob.client().scene().getViewStackSize();
  bob.tap("looks for partners").run(1);
  bob.savePictureIfWanted("tb-call.png");
  bob.tap("against Yarko. Four Hands!").run(1);
  EXPECT_EQ(bob.team().getCaptainId(), ann.client().roleId());
  EXPECT_TRUE(bob.shows("btn_battle"));
  EXPECT_EQ(bob.client().scene().getViewStackSize(), screens) << "he was there already";
}

TEST_F(AnnAndBob, ALinkToAnotherTeamShowsATipToPlayersWithATeam) {
  bob.open(kTeamBattleView).run(0.5).tap("TB_2.figure_area").run(0.5).tap("TB_2.btn_create").run(1);
  const std::string own = bob.team().getTeamId();
  // The team id in the parameters asks the view to join that team. Bob has his own, so he gets a
  // tip and his id stays as it was.
  bob.open(kTeamBattleView, {ann.team().getTeamId()}).run(0.5);
  EXPECT_TRUE(bob.shows("One team at a time, and you have yours."));
  EXPECT_EQ(bob.team().getTeamId(), own);
}

TEST_F(AnnAndBob, ALinkToATeamThatHasPartedShowsATip) {
  // The id is taken before she leaves, as afterwards her client has no team to ask.
  const std::string team = ann.team().getTeamId();
  ann.tap("more.btn_leave").run(1).tap("OK").run(1);
  EXPECT_FALSE(ann.shows("A new day. The rivals are back."));
  ASSERT_FALSE(ann.team().isHasJoinTeam());
  bob.open(kTeamBattleView, {team}).run(0.5);
  EXPECT_TRUE(bob.shows("That team has parted."));
}

TEST(TeamBattleViews, ABoxThatWasEarnedComesByMailWhenTheDayTurns) {
  TeamBattleClient game;
  game.open(kTeamBattleView).run(0.5);
  game.tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(1);
  game.player().set("player.tbInfo.team.players.1.passStages", 3);
  game.run(1);
  // Moves the clock on by 86400 seconds, one day. The box was earned with three wins and not
  // opened, so the team goes and a mail has to come in its place.
  game.clock().advance(86400);
  game.run(2);
  EXPECT_FALSE(game.team().isHasJoinTeam());
  EXPECT_TRUE(game.shows("TB_1")) << "the rivals are back";
  const Value mails = game.server().request(game.client().roleId(), protocol::mailbox::kAllMails, Value::map());
  EXPECT_NE(writeJson(mails).find("Mail_TeamBattle"), std::string::npos) << writeJson(mails);
}

TEST_F(AnnAndBob, PopupsAboutATeamCloseWhenANewDayEndsTheTeam) {
  // Ann opens the question whether to leave the team, and closes it again. Then she is told of the new day like
  // everybody.
  ann.tap("more.btn_leave").run(1).tap("main.close_btn").run(1);
  // The buff view lies over the team screen when the day turns. It has to go with the team, as
  // there is nobody left to give a buff to, and the rivals must take taps again.
  ann.tap("btn_buff").wait(kTeamBattleBuffView.name).run(1);
  ann.clock().advance(86400);
  ann.run(3);
  EXPECT_EQ(ann.viewName(), kTeamBattleView.name);
  EXPECT_TRUE(ann.shows("A new day. The rivals are back."));
  ann.tap("TB_2.figure_area").run(0.5);
  EXPECT_TRUE(ann.shows("TB_2.btn_create"));
}

TEST_F(AnnAndBob, NobodyStaysInATeamThatAWrongDateHasParted) {
  // Sends the clock 30 days ahead, lets Ann found a team there, and sets it back. Her team then
  // belongs to a day still to come, and she must not be held in it after Bob has founded one on
  // the right day.
  ann.clock().advance(30 * 86400);
  ann.run(3).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(1);
  ann.clock().advance(-30 * 86400);
  ann.run(1);
  bob.run(1).open(kTeamBattleView).run(0.5).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(1);
  ann.run(2);
  EXPECT_FALSE(ann.team().isHasJoinTeam()) << "nothing could be done there";
}

TEST_F(AnnAndBob, TheInviteListIsNotCalledEmptyBeforeItHasLoaded) {
  // Holds the answer back beyond the short run of the view, so the list is still loading when it
  // is looked at.
  ann.setDelay(30);
  ann.open(kTeamBattleInviteView).run(0.5);
  EXPECT_FALSE(ann.shows("main.nobody"));
}

/// Bob joins the team while Ann's finger lies on his row, to which the next player moves up.
TEST_F(AnnAndBob, NobodyIsInvitedWhoHasOnlyMovedUnderTheFinger) {
  ann.open(kTeamBattleInviteView).run(1);
  auto& rows = dynamic_cast<TableView&>(ann.hand().require("main.players"));
  ASSERT_EQ(rows.cell(1)->child<Label>("name").text(), "bob");
  // The place of the button is kept as a point on the screen. Later the finger is lifted at the
  // same point, where by then the row of another player lies.
  const Vec2 button = rows.cell(1)->child("btn_invite").worldBounds().center();
  ann.client().stage().touch({.phase = Touch::Phase::Began, .at = button});
  const std::string a = ann.client().roleId(), b = bob.client().roleId();
  // Both requests go straight to the server, without a tap on Ann's screen. This is the one
  // kInvite that the count at the end expects, so a second would come from the lifted finger.
  ann.server().request(a, protocol::teambattle::kInvite, Value::map({{"rid", b}}));
  ann.server().request(b, protocol::teambattle::kJoinTeam, Value::map({{"teamId", ann.team().getTeamId()}}));
  ann.run(1);
  ASSERT_NE(rows.cell(1)->child<Label>("name").text(), "bob");
  ann.client().stage().touch({.phase = Touch::Phase::Ended, .at = button});
  ann.run(1);
  EXPECT_EQ(ann.sent(protocol::teambattle::kInvite).size(), 1u) << "only his, from above";
}

TEST_F(AnnAndBob, AnInvitedPlayerJoinsTheTeam) {
  ann.server().request(ann.client().roleId(), protocol::teambattle::kInvite,
                       Value::map({{"rid", bob.client().roleId()}}));
  // Bob is not at home yet, so the invitation is kept. It is shown after the switch to mainScene.
  bob.run(3);
  EXPECT_NE(bob.viewName(), "alertView") << "elsewhere than at home he is not to be disturbed";
  bob.client().switchScene("mainScene");
  bob.hand().waitFor([&] { return bob.viewName() == "alertView"; }, "the invitation", 20);
  bob.run(1).tap("OK").wait(kTeamBattleView.name).run(1);
  EXPECT_EQ(bob.team().getCaptainId(), ann.client().roleId());
  ann.run(1);
  EXPECT_EQ(ann.team().getPlayerByRid(bob.client().roleId()).rid, bob.client().roleId());
}

TEST_F(AnnAndBob, PlayersWithATeamCantBeInvited) {
  bob.open(kTeamBattleView).run(0.5).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(1);
  const Value answer = ann.server().request(ann.client().roleId(), protocol::teambattle::kInvite,
                                            Value::map({{"rid", bob.client().roleId()}}));
  EXPECT_EQ(answer["reason"].text(), "They can't come just now.");
}

TEST_F(AnnAndBob, AcceptingAnInvitationOpensTheScreenOnlyOnce) {
  // Bob arrives in mainScene with the team view open, so accepting has to fill this view and leave
  // the number of screens as it was.
  bob.client().switchScene("mainScene", Route::to(kTeamBattleView));
  bob.wait(kTeamBattleView.name).run(1);
  const std::size_t screens = bob.client().scene().getViewStackSize();
  ann.server().request(ann.client().roleId(), protocol::teambattle::kInvite,
                       Value::map({{"rid", bob.client().roleId()}}));
  bob.hand().waitFor([&] { return bob.viewName() == "alertView"; }, "the invitation", 20);
  bob.run(1).tap("OK").run(2);
  EXPECT_TRUE(bob.shows("btn_battle"));
  EXPECT_EQ(bob.client().scene().getViewStackSize(), screens);
}

TEST_F(AnnAndBob, InvitationsEndWithTheDay) {
  ann.server().request(ann.client().roleId(), protocol::teambattle::kInvite,
                       Value::map({{"rid", bob.client().roleId()}}));
  bob.run(3);
  ASSERT_NE(bob.viewName(), "alertView");
  ann.clock().advance(86400);
  bob.run(3);
  bob.client().switchScene("mainScene");
  bob.wait(kHomeView.name).run(5);
  EXPECT_NE(bob.viewName(), "alertView");
}

/// Bob's connection was lost when Ann invited him, and is back on the next day.
TEST_F(AnnAndBob, InvitationsOfYesterdayAreNotShown) {
  bob.client().switchScene("mainScene");
  bob.wait(kHomeView.name).run(4);
  // Pushes an invitation to Bob without a request from Ann, with a time of the test's choice. For
  // 86400 the stamp lies 86,400,000 milliseconds back, which is yesterday, and no question opens;
  // for 0 it is now.
  const auto invite = [&](std::int64_t seconds) {
    ann.server()
        .player(bob.client().roleId())
        ->push(protocol::teambattle::kPushInvite,
               Value::map({{"teamId", ann.team().getTeamId()},
                           {"rivalId", "TB_1"},
                           {"nickname", "Ann"},
                           {"at", ann.client().world().serverMillis() - seconds * 1000}}));
    bob.run(2);
    return bob.viewName() == "alertView";
  };
  EXPECT_FALSE(invite(86400));
  EXPECT_TRUE(invite(0));
}

/// Bob was busy when two players invited him, and each question is one of the few a day.
TEST_F(AnnAndBob, InvitationsThatHaveWaitedCannotPushEachOtherOut) {
  TeamBattleClient cat{{.account = "cat", .sharesServerOf = &ann}};
  cat.open(kTeamBattleView).run(0.5).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(1);
  for (TeamBattleClient* host : {&ann, &cat}) {
    // Thirty seconds go by before each invitation, so Cat's is the newer one. Bob is asked about
    // hers first, and about Ann's after he has declined.
    ann.clock().advance(30);
    ann.server().request(host->client().roleId(), protocol::teambattle::kInvite,
                         Value::map({{"rid", bob.client().roleId()}}));
    bob.run(1);
  }
  bob.client().switchScene("mainScene");
  const auto isAskedBy = [this](TeamBattleClient& host) {
    bob.hand().waitFor([&] { return bob.viewName() == "alertView"; }, "the invitation", 20);
    return bob.run(1).text("main.content_text").find(host.player().at("player.nickname").text()) != std::string::npos;
  };
  EXPECT_TRUE(isAskedBy(cat));
  // The change of scene closes the question without an answer. It has to come back at home, and
  // with Cat's name again, since no answer is not a refusal.
  bob.client().switchScene("mainScene");
  bob.wait(kHomeView.name);
  EXPECT_TRUE(isAskedBy(cat)) << "the question has gone with its screen";
  bob.tap("Cancel").run(0.5);
  EXPECT_TRUE(isAskedBy(ann));
  bob.tap("OK").wait(kTeamBattleView.name).run(3);
  EXPECT_EQ(bob.team().getCaptainId(), ann.client().roleId());
  EXPECT_NE(bob.viewName(), "alertView");
}

TEST_F(AnnAndBob, WhoeverIsInvitedDuringAFightFindsRoomAfterIt) {
  ann.hand().waitFor([&] { return ann.team().getTeamShortNums() == 0; }, "a full team", 120);
  const std::string bobsId = bob.client().roleId();
  const auto ask = [&](const std::string& who, int opcode, const char* key, const std::string& value) {
    return ann.server().request(who, opcode, Value::map({{key, value}}))["resCode"].asInt();
  };
  ASSERT_EQ(ask(ann.client().roleId(), protocol::teambattle::kInvite, "rid", bobsId), 0);
  // After 240 seconds Bob still finds room. After 60 more, 300 in all, the neighbours have their
  // three fights behind them, so a late guest doesn't delay the boxes.
  ann.clock().advance(240);
  ann.run(2);
  EXPECT_EQ(ask(bobsId, protocol::teambattle::kJoinTeam, "teamId", ann.team().getTeamId()), 0);
  ann.clock().advance(60);
  ann.run(2);
  for (int slot = 1; slot <= TeamBattle::kPlaces; ++slot)
    if (const TeamBattleMember member = ann.team().getPlayerByIndex(slot); member.isNeighbour)
      EXPECT_EQ(member.passStages, 3) << "who waits for him doesn't keep the others waiting for the boxes";
}

TEST_F(AnnAndBob, AnInvitationCoversNoFightThatJustBegins) {
  bob.client().switchScene("mainScene");
  bob.wait(kHomeView.name).run(4);
  // The way into the fight is opened before the invitation is sent, so the question could
  // otherwise appear while the scenes change and lie over the battle.
  bob.client().open(*Route::fromLink("view://battlePlayer&viewType=switch&scene=battleScene&point=M01P04"));
  ann.server().request(ann.client().roleId(), protocol::teambattle::kInvite,
                       Value::map({{"rid", bob.client().roleId()}}));
  bob.wait("battlePlayer").run(2);
  EXPECT_EQ(bob.viewName(), "battlePlayer");
  bob.client().switchScene("mainScene");
  bob.hand().waitFor([&] { return bob.viewName() == "alertView"; }, "the invitation", 20);
}

TEST_F(AnnAndBob, AnInvitationWaitsUnderAnotherScreen) {
  bob.client().switchScene("mainScene");
  bob.wait(kHomeView.name).run(4);
  ann.server().request(ann.client().roleId(), protocol::teambattle::kInvite,
                       Value::map({{"rid", bob.client().roleId()}}));
  bob.hand().waitFor([&] { return bob.viewName() == "alertView"; }, "the invitation", 20);
  // The bag stays open for 30, longer than the 21 after which an unanswered question is gone in
  // InvitationsAreLimited. The question must still be there when the bag is closed, so time under
  // another screen doesn't count.
  bob.open("bagView").run(30).client().scene().topView()->dismiss();
  bob.run(1).tap("OK").wait(kTeamBattleView.name);
}

TEST_F(AnnAndBob, InvitationsWaitForTheEndOfATutorial) {
  bob.client().switchScene("mainScene");
  bob.wait(kHomeView.name).run(1);
  GuideAgent& lessons = bob.client().get<StoryDirector>().getGuideAgent();
  // Starts a tutorial by hand. As long as it runs, the question is held back, and stop is what
  // lets it through.
  lessons.play({"equipGuide"});
  ASSERT_TRUE(lessons.isGuiding());
  ann.server().request(ann.client().roleId(), protocol::teambattle::kInvite,
                       Value::map({{"rid", bob.client().roleId()}}));
  bob.run(3);
  EXPECT_NE(bob.viewName(), "alertView");
  lessons.stop();
  bob.hand().waitFor([&] { return bob.viewName() == "alertView"; }, "the invitation", 20);
}

TEST_F(AnnAndBob, InvitationsWaitUntilAMessageIsWritten) {
  bob.client().switchScene("mainScene");
  bob.wait(kHomeView.name).run(1);
  // Leaves an unfinished word in the input, as an input method does. The typing must go on without
  // a question taking the focus, and the final line holds the word just once.
  bob.open(kChatMainView).run(1).tap("panel.main.operator.text").client().stage().composition("On Satur");
  ann.server().request(ann.client().roleId(), protocol::teambattle::kInvite,
                       Value::map({{"rid", bob.client().roleId()}}));
  bob.run(3).type("On Saturday at eight ").run(3).type("we fight the Giant");
  EXPECT_EQ(bob.text("panel.main.operator.text"), "On Saturday at eight we fight the Giant");
  bob.tap("Say");
  bob.hand().waitFor([&] { return bob.viewName() == "alertView"; }, "the invitation", 20);
}

TEST_F(AnnAndBob, TheCaptainKeepsOthersOutAsLongAsNeighboursMakeRoom) {
  ann.hand().waitFor([&] { return ann.team().getTeamShortNums() == 0; }, "a full team", 120);
  const auto ask = [this](int opcode, const Value& params) {
    return ann.server().request(ann.client().roleId(), opcode, params)["resCode"].asInt();
  };
  const Value guest = Value::map({{"rid", bob.client().roleId()}});
  EXPECT_TRUE(ann.run(1).shows("Anyone may join"));
  EXPECT_EQ(ask(protocol::teambattle::kInvite, guest), 0);
  EXPECT_EQ(ask(protocol::teambattle::kWorldInvite, Value::map()), 0);
  // Until now a team full of neighbours still took guests. After 600 seconds they have had their
  // fights, so the notice goes and both kinds of invitation are refused with kTeamFull.
  ann.clock().advance(600);
  EXPECT_FALSE(ann.run(2).shows("Anyone may join")) << "all have fought";
  EXPECT_EQ(ask(protocol::teambattle::kInvite, guest), protocol::teambattle::kTeamFull);
  EXPECT_EQ(ask(protocol::teambattle::kWorldInvite, Value::map()), protocol::teambattle::kTeamFull);
}

TEST_F(AnnAndBob, InvitationsAreLimited) {
  ann.tap("challenge.quick").run(1);
  ASSERT_FALSE(ann.team().getQuickEnter());
  bob.client().switchScene("mainScene");
  bob.wait(kHomeView.name).run(4);
  const auto ask = [](TeamBattleClient& who, int opcode, const char* key, const std::string& value) {
    return who.server().request(who.client().roleId(), opcode, Value::map({{key, value}}))["resCode"].integer();
  };
  const auto invite = [&] { return ask(ann, protocol::teambattle::kInvite, "rid", bob.client().roleId()); };
  const std::string team = ann.team().getTeamId();
  EXPECT_EQ(ask(bob, protocol::teambattle::kJoinTeam, "teamId", team), protocol::teambattle::kNotInvited);
  // One host may ask the same player three times a day. In each round the second request is
  // refused because the first question is still open; run(21) lets it go by itself, which makes
  // way for the next.
  for (int times = 0; times < 3; ++times) {
    EXPECT_EQ(invite(), 0);
    EXPECT_EQ(invite(), protocol::teambattle::kAskedEnough) << "the question still hangs there";
    bob.hand().waitFor([&] { return bob.viewName() == "alertView"; }, "the invitation", 20);
    bob.run(21);
    EXPECT_NE(bob.viewName(), "alertView") << "it goes by itself";
  }
  EXPECT_EQ(invite(), protocol::teambattle::kAskedEnough) << "that was enough for today";
  TeamBattleClient cat{{.account = "cat", .sharesServerOf = &ann}};
  cat.open(kTeamBattleView).run(0.5).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_create").run(1);
  EXPECT_EQ(ask(cat, protocol::teambattle::kInvite, "rid", bob.client().roleId()), 0) << "others may ask him, too";
  // Invitations that ran out on the screen are still good for joining.
  EXPECT_EQ(ask(bob, protocol::teambattle::kJoinTeam, "teamId", team), 0) << "he may still think better of it";
}

TEST_F(AnnAndBob, IgnoredPlayersCanNeitherInviteNorJoin) {
  using namespace protocol::teambattle;
  const std::string annsId = ann.client().roleId(), bobsId = bob.client().roleId();
  const auto code = [&](const std::string& who, int opcode, const char* key, const std::string& value) {
    return ann.server().request(who, opcode, Value::map({{key, value}}))["resCode"].integer();
  };
  const std::string team = ann.team().getTeamId();
  ASSERT_EQ(code(bobsId, protocol::friends::kAddToBlackList, "rid", annsId), 0);
  bob.open(kTeamBattleView).run(1);
  ASSERT_EQ(code(annsId, kWorldInvite, "", ""), 0);
  bob.run(1);
  EXPECT_FALSE(bob.shows("looks for partners"));
  // Goes through both directions, Bob ignoring Ann and Ann ignoring Bob, with the same results.
  // Bob has Ann on his list before the first round, so adding a player twice must also answer 0.
  // Removing at the end clears the way for the second round.
  for (const auto& [who, whom] : {std::pair(bobsId, annsId), std::pair(annsId, bobsId)}) {
    ASSERT_EQ(code(who, protocol::friends::kAddToBlackList, "rid", whom), 0);
    EXPECT_EQ(code(annsId, kInvite, "rid", bobsId), protocol::develop::kConditionMissing);
    EXPECT_EQ(code(bobsId, kJoinTeam, "teamId", team), kNotInvited);
    EXPECT_EQ(code(bobsId, kQuickJoin, "rivalId", "TB_1"), 0);
    EXPECT_NE(bob.team().getTeamId(), team);
    EXPECT_EQ(code(bobsId, kLeaveTeam, "", ""), 0);
    ASSERT_EQ(code(who, protocol::friends::kLeaveBlackList, "rid", whom), 0);
  }
  EXPECT_EQ(code(annsId, kInvite, "rid", bobsId), 0);
  // An invitation that was given loses its force when the host ignores the guest afterwards.
  ASSERT_EQ(code(annsId, protocol::friends::kAddToBlackList, "rid", bobsId), 0);
  EXPECT_EQ(code(bobsId, kJoinTeam, "teamId", team), kNotInvited) << "she has thought better of it";
}

TEST_F(AnnAndBob, NobodyKeepsOthersOutOfATeamByIgnoringThem) {
  using namespace protocol::teambattle;
  TeamBattleClient cat({.account = "cat", .sharesServerOf = &ann});
  const auto code = [](TeamBattleClient& who, int opcode, const char* key, const std::string& value) {
    return who.server().request(who.client().roleId(), opcode, Value::map({{key, value}}))["resCode"].integer();
  };
  const std::string team = ann.team().getTeamId(), catsId = cat.client().roleId();
  ASSERT_EQ(code(bob, kJoinTeam, "teamId", team), 0);
  // Bob is a plain member. His list keeps Cat from joining by herself, but the captain's
  // invitation counts for more, and nobody has to leave when she comes.
  ASSERT_EQ(code(bob, protocol::friends::kAddToBlackList, "rid", catsId), 0);
  EXPECT_EQ(code(cat, kJoinTeam, "teamId", team), kNotInvited);
  EXPECT_EQ(code(ann, kInvite, "rid", catsId), 0);
  EXPECT_EQ(code(cat, kJoinTeam, "teamId", team), 0) << "she is welcome to Ann";
  for (TeamBattleClient* who : {&ann, &bob, &cat}) {
    who->run(0.5);
    EXPECT_EQ(who->team().getTeamId(), team);
  }
}

TEST_F(AnnAndBob, NeighboursWhomSomebodyIgnoresDoNotComeIntoHisTeam) {
  using namespace protocol::teambattle;
  // A founder alone has three free places, so less than three means that somebody has come. The
  // first to come sits in place 2, after the founder.
  const auto firstToCome = [&] {
    ann.hand().waitFor([&] { return ann.team().getTeamShortNums() < 3; }, "a neighbour", 60);
    return ann.player().at("player.tbInfo.team.players.2.rid").text();
  };
  const std::string one = firstToCome();
  // Ids of neighbours begin with n, so this makes sure that no player has come instead.
  ASSERT_EQ(one[0], 'n');
  const auto ask = [&](int opcode, const Value& params) {
    return ann.server().request(ann.client().roleId(), opcode, params)["resCode"].integer();
  };
  ASSERT_EQ(ask(protocol::friends::kAddToBlackList, Value::map({{"rid", one}})), 0);
  EXPECT_EQ(ann.player().at("player.tbInfo.team.players.2.rid").text(), one) << "whoever is there stays";
  // The list doesn't touch a team that has already met. It takes a new team against the same rival
  // to show that the neighbour is passed over.
  ASSERT_EQ(ask(kLeaveTeam, Value::map()), 0);
  ASSERT_EQ(ask(kCreateTeam, Value::map({{"rivalId", "TB_1"}})), 0);
  EXPECT_NE(firstToCome(), one);
}

TEST_F(AnnAndBob, TheQuestionAboutFreePlacesFollowsTheTeam) {
  // The question stays open while the team changes. Its number goes from 3 to 2 when Bob joins,
  // and with no place free it closes by itself, so the team view is on top again.
  ann.tap("btn_battle").run(1);
  EXPECT_TRUE(ann.shows("Free places: 3. Each would lend you a hero and a gift. Fight without waiting?"));
  bob.open(kTeamBattleView).run(0.5).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_join").run(1);
  ann.run(0.5);
  EXPECT_TRUE(ann.shows("Free places: 2. Each would lend you a hero and a gift. Fight without waiting?"));
  ann.hand().waitFor([&] { return ann.team().getTeamShortNums() == 0; }, "the last partner", 60);
  ann.run(1);
  EXPECT_EQ(ann.viewName(), kTeamBattleView.name);
}

TEST_F(AnnAndBob, NewMembersAppearWhileHeroesArePlaced) {
  ann.tap("btn_battle").run(1).tap("OK").wait(kTeamBattleEmbattleView.name).run(1);
  // Counts the cells from 1 to 6 in which a figure stands. Ann's hero makes 1, and Bob's must be
  // added while the view is open.
  const auto heroes = [&] {
    int count = 0;
    for (int cell = 1; cell <= 6; ++cell)
      count += !ann.hand().find("cell" + std::to_string(cell) + ".figure")->children().empty();
    return count;
  };
  EXPECT_EQ(heroes(), 1);
  bob.open(kTeamBattleView).run(0.5).tap("TB_1.figure_area").run(0.5).tap("TB_1.btn_join").run(1);
  ann.run(0.5);
  EXPECT_EQ(heroes(), 2);
  ann.savePictureIfWanted("tb-joined.png");
  ann.tap("btn_fight").wait("battlePlayer");
}

TEST_F(AnnAndBob, AHeroCountsAsMetAlsoWhenAPlayerHasTakenHisPlaceDuringTheFight) {
  ann.hand().waitFor([&] { return ann.team().getTeamShortNums() == 0; }, "a full team", 120);
  const std::string hero = ann.team().getPlayerByIndex(4).heroId;
  ann.tap("btn_battle").wait(kTeamBattleEmbattleView.name).run(1).tap("btn_fight").wait("battlePlayer");
  // Bob enters through the server while Ann's battle runs and takes the place of the neighbour in
  // slot 4. The count must go to the hero who was there when the fight began, so his id is kept
  // above.
  ann.server().request(bob.client().roleId(), protocol::teambattle::kQuickJoin, Value::map({{"rivalId", "TB_1"}}));
  ASSERT_NE(ann.team().getPlayerByIndex(4).heroId, hero);
  ann.hand().waitFor([&] { return ann.viewName() == "alertView"; }, "the result", 300);
  EXPECT_EQ(ann.player().at("player.tbInfo.collect.TBC_" + hero + ".count").integer(), 1);
}

TEST_F(AnnAndBob, WhoeverComesInPlaceOfANeighbourStandsWhereHisHeroBelongs) {
  ann.hand().waitFor([&] { return ann.team().getTeamShortNums() == 0; }, "a full team", 120);
  ann.tap("btn_battle").wait(kTeamBattleEmbattleView.name).run(1);
  ann.server().request(bob.client().roleId(), protocol::teambattle::kQuickJoin, Value::map({{"rivalId", "TB_1"}}));
  ann.run(1);
  const std::string hero = ann.team().getPlayerByRid(bob.client().roleId()).heroId;
  // Bob's hero must be a tank for the check below to mean something: cells 1 to 3 are the front,
  // where a tank belongs, whichever cell the neighbour left.
  ASSERT_EQ(ann.team().getPlayerByRid(bob.client().roleId()).trait, HeroType::kTank);
  for (int cell = 1; cell <= 6; ++cell)
    for (const auto& figure : ann.hand().find("cell" + std::to_string(cell) + ".figure")->children())
      if (dynamic_cast<Figure&>(*figure).id() == hero) EXPECT_LE(cell, 3) << "in front";
}

}  // namespace
}  // namespace qel
