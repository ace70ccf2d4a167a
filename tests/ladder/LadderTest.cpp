/*
 * Plays ladder matches, friend duels and duel calls from the chat between two clients, Ann and
 * Bob, and judges them by what both screens show. The helpers build on each other: seek, choose
 * and fight lead in this order into a ladder match, meet and then duel into a duel between
 * friends. pass and until move both clients frame by frame, while run on one client leaves the
 * other without frames. From there the tests cut a line, give up, or start a second client for
 * Bob's account, and then wait for the view or text that must follow.
 */
#include <gtest/gtest.h>

#include <cstdio>

#include "common/Json.h"
#include "config/Strings.h"
#include "engine/Stage.h"
#include "protocol/chat.h"
#include "protocol/friends.h"
#include "protocol/live.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/view/BattleControls.h"
#include "qel/battle/view/LastBattle.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/ladder/controller/FriendPvpSystem.h"
#include "qel/gameplay/ladder/controller/LadderController.h"
#include "qel/gameplay/ladder/controller/LadderMatchSystem.h"
#include "qel/gameplay/ladder/controller/RTPVPController.h"
#include "qel/utils/LocalStorage.h"
#include "support/Look.h"

namespace qel {
namespace {

Value json(std::string_view text) { return parseJson(text).value; }

// The battle as this client recorded it, written as JSON so that two clients can be compared as
// plain strings.
std::string recordsOf(TestClient& client) {
  return writeJson(client.client().get<LastBattle>().records->dumpRecords());
}

/// Two people on one server, each at the end of a line of their own.
class LadderTest : public testing::Test {
 protected:
  // Counts 30 frames to a second and drops the fraction: pass(0.3) is 9 frames, pass(5) is 150.
  void pass(double seconds) {
    for (int frames = static_cast<int>(seconds * 30); frames > 0; --frames) frame();
  }
  // Ann steps first and Bob follows. A third client gets no frames here, so a test that starts one
  // has to call its follow() itself.
  void frame() { ann.step(), bob.follow(); }
  // Looks before every frame and once more after the last: 5 seconds are 150 frames and up to 151
  // looks. The condition may therefore do work of its own, as in choose(). A failed ASSERT_GT
  // leaves only this function, so the calling test goes on with its next line.
  void until(const std::function<bool()>& done, double seconds, const char* what) {
    for (int frames = static_cast<int>(seconds * 30); !done(); --frames) {
      ASSERT_GT(frames, 0) << what << ": " << ann.viewName() << " and " << bob.viewName();
      frame();
    }
  }
  bool bothAt(std::string_view view) { return ann.viewName() == view && bob.viewName() == view; }
  /// Both want a rival.
  void seek() {
    // Ann asks first, so she is already looking for a rival when Bob's client opens the entrance.
    for (TestClient* client : {&ann, &bob}) {
      client->open("RTPvpEntranceView");
      client->client().get<LadderMatchSystem>().requestMatch();
    }
  }
  /// Until both arrange what they have chosen, or stand where it leads on to that.
  void choose(std::string_view next = "ladderEmbattle") {
    // The condition does the choosing: a round makes at most one pick for each client, then lets 9
    // frames pass before it compares the views. With the frame that until() adds, a round takes 10
    // frames, so the limit of 60 stands for 1800 rounds and up to ten minutes of play.
    until(
        [&] {
          for (TestClient* client : {&ann, &bob}) {
            auto& controller = client->client().get<LadderController>();
            // Both conditions are needed: picks can be left while another view is still on top,
            // and the choosing view can be open while it is the rival's turn.
            if (controller.choice().left > 0 && client->viewName() == "ladderBanpick") controller.pick(free(*client));
          }
          pass(0.3);
          return bothAt(next);
        },
        60, "they never arrange");
  }
  /// From what both have chosen to the stage.
  void fight() {
    // Only Bob taps "Arrange" here, so Ann must have done so before the call; the tests that use
    // this do it right after choose().
    ann.tap("Ready");
    bob.tap("Arrange").tap("Ready");
    until([&] { return bothAt("rtpvpBattle"); }, 20, "they never fight");
  }
  // The first hero on offer that the player has not picked and that is not out, or an empty string
  // when none is left.
  static std::string free(TestClient& client) {
    const LadderChoice& choice = client.client().get<LadderController>().choice();
    const auto own = client.client().get<LadderController>().getPickHeroes(client.client().roleId());
    for (const std::string& id : choice.heroes)
      if (std::ranges::find(own, id) == own.end() && std::ranges::find(choice.out, id) == choice.out.end()) return id;
    return {};
  }
  /// Plays whatever goes, as somebody in a hurry would.
  static void play(TestClient& client) {
    // Does nothing unless a battle is the top view, so it can be called at any moment of a fight,
    // also when the result already covers it.
    auto* screen = dynamic_cast<BattleScreen*>(client.client().scene().topView());
    if (!screen) return;
    const BattleModel& battle = screen->model();
    const BattlePlayerModel* own = battle.player(client.client().roleId());
    // Goes through the player's own roles and taps the first card that the rules allow and the
    // screen shows. The return after the tap limits a call to one card, since that card may change
    // what can be played next.
    for (const BattleRoleModel& role : battle.roles())
      for (const BattleRoleModel::Card& card : role.cards())
        if (role.owner == own->id && whyNotCard(battle, *own, role, card) == WhyNot::Nothing)
          if (Node* node = screen->find(role.id, card.id); node && node->shown())
            return client.hand().tap(node->worldBounds().center());
  }

  // Goes straight to the server without any screen: Ann applies to Bob, then Bob accepts, naming
  // Ann. The order matters, as there is nothing to answer before the application.
  void befriend() {
    const std::string a = ann.client().roleId(), b = bob.client().roleId();
    ann.server().request(a, protocol::friends::kApplyFriend, Value::map({{"rid", b}, {"message", "Hello!"}}));
    ann.server().request(b, protocol::friends::kAnswerApply, Value::map({{"rid", a}, {"yes", true}}));
  }

  /// Into one room, as far as the button that begins.
  void meet() {
    // Ann is the host and Bob the guest afterwards. They become friends first, because the room
    // invites from among friends.
    befriend();
    const std::string b = bob.client().roleId();
    ann.client().get<FriendPvpSystem>().tryEnter();
    until([&] { return ann.viewName() == "FriendPvpView"; }, 5, "no room");
    ann.client().get<FriendPvpSystem>().requestInviteFriend(b);
    until([&] { return bob.shows("Come in"); }, 5, "no invitation");
    bob.run(1).tap("Come in");
    until([&] { return bothAt("FriendPvpView"); }, 5, "nobody comes");
  }
  // Needs meet() before it. The guest has to be ready first: the host's button of the same name
  // appears only then, and her tap starts the fight. The last 5 seconds take both well into the
  // battle.
  void duel() {
    bob.run(1).tap("main.btn_fight");
    until([&] { return ann.shows("main.btn_fight"); }, 5, "he is never ready");
    ann.tap("main.btn_fight");
    until([&] { return bothAt("rtpvpBattle"); }, 15, "they never fight");
    pass(5);
  }

  static NewPlayer grown() {
    return newPlayer()
        .with("player.level", 60)
        .with("player.stages.M01.points.M01P07.isPass", true)
        .withItem("IR_Gold", 5000);
  }
  // Ann has to be declared before Bob, whose options point to her. Members are destroyed in
  // reverse order, so she also outlives him.
  TestClient ann{grown()};
  TestClient bob{grown(), {.account = "bob", .beside = &ann}};
};

TEST_F(LadderTest, TwoPeopleMeetAndFightToTheEndWhileALineBreaks) {
  // Bob's line stays slow for the whole match, whereas Ann's is slow only for the hasty taps
  // below.
  bob.setDelay(3);
  seek();
  until([&] { return bothAt("ladderBanpick"); }, 20, "they never choose");
  EXPECT_TRUE(ann.shows("Send 1 home"));
  // A hasty finger on a slow line.
  ann.setDelay(15);
  // Two different heroes, so that the taps below cover both a repeated choice and a change of mind
  // while the first request is still on its way.
  const std::string first = free(ann), last = ann.client().get<LadderController>().choice().heroes.back();
  ann.tap("main.poster." + first).tap("main.poster." + first).tap("main.poster." + last).run(1).setDelay(0);
  // Three taps, one request: until the first pick is answered, neither the same hero nor another
  // may be sent.
  EXPECT_EQ(ann.sent(protocol::live::kPick).size(), 1u);
  look(ann, "ladder-choosing.png");
  choose();
  ann.tap("Arrange");
  look(ann, "ladder-arranging.png");
  fight();

  // Grows by one with each look of until(), which is one frame, so 300 is ten seconds into the
  // fight.
  int frames = 0;
  const auto over = [&] { return ann.shows("edges.btn_exit") && bob.shows("edges.btn_exit"); };
  until(
      [&] {
        // Ann's line is down from frame 300 to 450, five seconds. Both go on tapping every 20
        // frames, so eight of her attempts fall into the gap and the two battles have to come
        // together again afterwards.
        if (++frames == 200) look(ann, "ladder-fight.png");
        if (frames == 300) ann.setReachable(false);
        if (frames == 450) ann.setReachable(true);
        if (frames % 20 == 0) play(ann), play(bob);
        return over();
      },
      240, "it never ends");
  // Both clients must have recorded the same battle, despite Bob's delay and the gap in Ann's
  // line.
  EXPECT_EQ(recordsOf(ann), recordsOf(bob));
  // Exactly one of them has won: the check fails if both see the applause and also if neither
  // does.
  EXPECT_NE(ann.shows("Applause!"), bob.shows("Applause!"));
  EXPECT_TRUE(ann.shows("edges.btn_replay"));
  ann.run(2);
  look(ann, "ladder-result.png");
  bob.tap("On we go").run(1);
  EXPECT_EQ(bob.viewName(), "RTPvpEntranceView");
  ann.tap("edges.btn_replay").run(2);
  EXPECT_EQ(ann.viewName(), "battlePlayer");
  ann.tap("buttons.btn_skip").run(5);
  EXPECT_EQ(ann.viewName(), "RTPvpEntranceView") << "whoever has seen it again is where the result leads, too";
  EXPECT_EQ(ann.client().get<LadderMatchSystem>().getStanding().paid, 1);
}

TEST_F(LadderTest, WhoeverGivesUpWhileChoosingHasLost) {
  seek();
  until([&] { return bothAt("ladderBanpick"); }, 20, "they never choose");
  // Going back only brings up a question; the match is given up with the "OK" a second later.
  ann.client().scene().topView()->onBack();
  ann.run(1).tap("OK");
  until([&] { return ann.shows("edges.btn_exit") && bob.shows("edges.btn_exit"); }, 10, "no result");
  EXPECT_TRUE(bob.shows("Applause!"));
  EXPECT_TRUE(ann.shows("Folded flat"));
  EXPECT_FALSE(ann.shows("edges.btn_replay")) << "there was nothing to watch";
}

/// The next screen would come over the result.
TEST_F(LadderTest, WhoeverGivesUpWhileBothCastsPassByLeavesAResult) {
  seek();
  until([&] { return bothAt("ladderBanpick"); }, 20, "they never choose");
  // Stops at the loading view, after the last pick and before anybody can arrange.
  choose("ladderLoading");
  ann.client().scene().topView()->onBack();
  ann.run(1).tap("OK");
  // Time enough for the delayed change of screen to come, if giving up did not cancel it. The
  // result is looked for only afterwards.
  pass(6);
  EXPECT_TRUE(bob.shows("Applause!"));
  EXPECT_TRUE(ann.shows("Folded flat"));
}

TEST_F(LadderTest, ADuelEndsWhereItBegan) {
  meet();
  EXPECT_FALSE(ann.shows("main.btn_fight"));
  look(ann, "duel-room.png");
  duel();
  // The guest gives up, so the host has to learn of her victory from the server.
  bob.client().scene().topView()->onBack();
  bob.run(1).tap("OK");
  until([&] { return bob.shows("Once more"); }, 15, "it never ends");
  bob.run(1).tap("Once more").run(2);
  EXPECT_EQ(bob.viewName(), "FriendPvpView");
  EXPECT_EQ(bob.client().get<FriendPvpSystem>().room().getHostInfo().id, ann.client().roleId());
  until([&] { return ann.shows("Once more"); }, 8, "she never learns that she has won");
  // Bob left the result by its button, Ann leaves it by the key; both have to end in the same
  // room.
  ann.run(1).client().stage().key(Key::Back);
  ann.run(2);
  EXPECT_EQ(ann.viewName(), "FriendPvpView") << "the Back key leads there, too";
  // Now the host leaves the room itself. Bob must be taken out of it, while Ann must not be told
  // what she did herself.
  ann.client().scene().topView()->onBack();
  ann.run(1);
  bob.run(1);
  EXPECT_FALSE(ann.shows(ann.client().world().strings().get("FriendPvp_TIPS08"))) << "it was she who left";
  EXPECT_NE(bob.viewName(), "FriendPvpView");
}

TEST_F(LadderTest, WhoeverComesOnlineCanBeAskedToADuel) {
  befriend();
  // Bob is away long enough to count as offline before Ann opens the room, so her list starts
  // without a button to ask him.
  bob.setReachable(false);
  pass(30);
  ann.client().get<FriendPvpSystem>().tryEnter();
  pass(2);
  ASSERT_EQ(ann.viewName(), "FriendPvpView");
  EXPECT_FALSE(ann.shows("btn_ask"));
  // Ann's view stays open, so the button can only appear if the list is refreshed by itself.
  bob.setReachable(true);
  until([&] { return ann.shows("btn_ask"); }, 60, "he stays grey");
}

/// A phone call, and the picture stands still meanwhile.
TEST_F(LadderTest, WhoeverLooksAwayForTooLongLearnsThatTheRoomIsDark) {
  meet();
  const std::string gone = ann.client().world().strings().get("FriendPvp_RoomGone");
  // Only Ann gets frames for these 35 seconds, so Bob's client stands still. He is told once
  // until() moves both again.
  ann.run(35);
  until([&] { return bob.shows(gone); }, 15, "the guest sits in a room that looks alive");
  EXPECT_EQ(ann.viewName(), "FriendPvpView");
  // The same the other way round: this time the host's client stands still, and she has to read
  // the same message as the guest did.
  bob.run(35);
  until([&] { return ann.shows(gone); }, 15, "the host is told of another host");
}

TEST_F(LadderTest, AnOpenEntranceHearsOfTheNewSeason) {
  ann.open("RTPvpEntranceView").run(1);
  // A reference, so the check at the end sees what the client has learned meanwhile; the order is
  // copied because it would change along with it.
  const LadderSeason& season = ann.client().get<LadderMatchSystem>().getLadderSeason();
  const int order = season.order;
  // The season ends at a time in seconds, while the server's clock is in milliseconds. With an end
  // at 2000 and a clock at 500000, the jump is 2000 - 500 = 1500 seconds.
  ann.clock().advance(static_cast<double>(season.ends - ann.client().world().serverMillis() / 1000));
  // Once a minute the client looks whether something begins anew.
  ann.run(65);
  EXPECT_EQ(season.order, order + 1);
}

TEST_F(LadderTest, TwoWhoWaitForEachOtherMeet) {
  befriend();
  for (TestClient* client : {&ann, &bob}) client->client().get<FriendPvpSystem>().tryEnter();
  until([&] { return bothAt("FriendPvpView"); }, 5, "no rooms");
  // Each is host of a room and invites the other, so two invitations cross.
  ann.client().get<FriendPvpSystem>().requestInviteFriend(bob.client().roleId());
  bob.client().get<FriendPvpSystem>().requestInviteFriend(ann.client().roleId());
  until([&] { return ann.shows("Come in") && bob.shows("Come in"); }, 5, "no invitations");
  ann.run(1).tap("Come in");
  // Hers is no room any more, and she sits in his.
  bob.tap("Come in").run(1);
  // Bob's late "Come in" must neither open a second room view nor take him out of the room in
  // which Ann now sits.
  EXPECT_EQ(bob.client().scene().getViewStackSize(), 1u);
  EXPECT_EQ(ann.client().scene().getViewStackSize(), 1u) << "one room, one screen";
  // The parts are swapped compared with duel(): Ann is the guest here and has to be ready before
  // Bob can begin.
  ann.run(1).tap("main.btn_fight");
  until([&] { return bob.shows("main.btn_fight"); }, 5, "she is never ready");
  bob.tap("main.btn_fight");
  until([&] { return bothAt("rtpvpBattle"); }, 15, "they never fight");
}

/// Whoever has to start his client anew in the middle of a fight is led back into it, and plays on.
TEST_F(LadderTest, ANewStartLeadsBackIntoADuel) {
  meet();
  duel();
  // The first client is only cut off, not closed. The second one logs in to the same account
  // beside it.
  bob.setReachable(false);
  TestClient again{{}, {.account = "bob", .beside = &ann}};
  again.open("homeView");
  // until() moves only Ann and the first Bob, so the condition itself moves the new client before
  // it looks.
  until([&] { return again.follow(), again.viewName() == "rtpvpBattle"; }, 10, "he looks for it in vain");
  // Three seconds of fight for all three clients, to show that the battle goes on after the
  // return.
  for (int frames = 0; frames < 90; ++frames) frame(), again.follow();
  again.client().scene().topView()->onBack();
  again.run(1).tap("OK");
  until([&] { return again.follow(), again.shows("Once more"); }, 15, "it never ends");
  again.run(1).tap("Once more").run(2);
  EXPECT_EQ(again.viewName(), "FriendPvpView");
}

/// The end of it, and the news of that, are lost with the line; the room is dark before she is back.
TEST_F(LadderTest, WhoeverIsAwayWhenADuelEndsStillHearsHowItEnded) {
  meet();
  duel();
  ann.setReachable(false);
  pass(1);
  bob.client().scene().topView()->onBack();
  bob.run(1).tap("OK");
  // Longer than the 35 seconds after which a room is dark, so Ann can't learn the result from the
  // room.
  pass(70);
  ann.setReachable(true);
  until([&] { return ann.viewName() == "FriendPvpWinView"; }, 60, "she waits on an empty stage");
}

/// The same on the Ladder, while both still choose.
TEST_F(LadderTest, ANewStartLeadsBackIntoAMatch) {
  seek();
  until([&] { return bothAt("ladderBanpick"); }, 20, "they never choose");
  bob.setReachable(false);
  TestClient again{{}, {.account = "bob", .beside = &ann}};
  again.open("homeView");
  until([&] { return again.follow(), again.viewName() == "ladderBanpick"; }, 10, "he looks for it in vain");
  // The new client never asked for a match itself; it must have taken this from the server when it
  // was led back.
  EXPECT_TRUE(again.client().get<LadderMatchSystem>().isEnterPvp());
  again.client().scene().topView()->onBack();
  again.run(1).tap("OK");
  until([&] { return again.follow(), again.shows("edges.btn_exit"); }, 10, "no result");
  again.run(1);
  EXPECT_FALSE(again.client().get<LadderMatchSystem>().isEnterPvp()) << "friends may ask again";
}

TEST_F(LadderTest, ANewStartTellsOfAMatchThatEndedMeanwhile) {
  seek();
  until([&] { return bothAt("ladderBanpick"); }, 20, "they never choose");
  choose();
  ann.tap("Arrange");
  fight();
  bob.setReachable(false);
  // Bob's line is already cut, so neither the end of the match nor its result reaches his first
  // client.
  ann.client().scene().topView()->onBack();
  ann.run(1).tap("OK");
  pass(3);
  TestClient again{{}, {.account = "bob", .beside = &ann}};
  again.open("homeView");
  until([&] { return again.follow(), again.shows("Applause!"); }, 10, "he never learns that he has won");
  EXPECT_FALSE(again.shows("edges.btn_replay")) << "another battle would be shown";
  again.run(1).tap("On we go").run(1);
  EXPECT_EQ(again.viewName(), "RTPvpEntranceView");
}

/// She gives up as soon as it begins, while he still looks at his rival.
TEST_F(LadderTest, AMatchThatEndsAtOnceIsToldAtOnce) {
  seek();
  // Waits for the choice to have begun on Ann's client alone, without asking which view Bob sees.
  // She then leaves through the controller, as the question on the screen would take another
  // second.
  until([&] { return ann.client().get<LadderController>().choice().pick > 0; }, 20, "they never choose");
  ann.client().get<RTPVPController>().leave();
  until([&] { return bob.shows("Applause!"); }, 10, "he never learns that he has won");
}

/// The battle server does not know the match any more: one goes home, and nobody waits for him.
TEST_F(LadderTest, AMatchThatIsLostFromSightLeadsHome) {
  seek();
  until([&] { return bothAt("ladderBanpick"); }, 20, "they never choose");
  choose();
  // Raised in Ann's world only, as if her connection had reported it. Bob's client knows nothing
  // of it and has to get his victory from the server.
  ann.client().world().dispatch(EVT_RTPVP_CONN_ERROR);
  ann.run(1);
  EXPECT_TRUE(ann.shows("The string to this match broke."));
  ann.tap("OK");
  until([&] { return bob.shows("edges.btn_exit"); }, 10, "the other one waits for ever");
  EXPECT_TRUE(bob.shows("Applause!"));
}

/// A call in the chat, a rival who comes, and a fight that both play themselves.
TEST_F(LadderTest, ACallFromTheChatIsPlayedByBoth) {
  using namespace protocol::chat;
  const std::string caller = ann.client().roleId();
  EXPECT_EQ(
      ann.server()
          .request(caller, kSendDate,
                   json(R"({"roomType": 8, "roomId": "", "message": {"content": "One duel before tea?"}})"))["resCode"]
          .integer(),
      0);
  // The call is found by the id of its chat message, which the server keeps with the caller.
  const std::int64_t call = ann.player().at("player.dateBattle.messageId").integer();
  // Taken before the fight, because the end is recognised by this number going down.
  const std::int64_t times = ann.player().at("player.dateBattle.times").integer();
  bob.client().get<ChatSystem>().requestTakeDate(call);
  until([&] { return bothAt("FriendPvpView"); }, 10, "they never meet");
  EXPECT_TRUE(ann.shows("Call for a duel"));
  bob.run(1).tap("main.btn_fight");
  until([&] { return ann.shows("main.btn_fight"); }, 5, "he is never ready");
  ann.tap("main.btn_fight");
  until([&] { return bothAt("rtpvpBattle"); }, 15, "they never fight");
  ann.run(4).tap("btn_emoji").tap("choice.emoji_4");
  until([&] { return bob.shows("rival.picture"); }, 3, "no picture comes");
  bob.client().scene().topView()->onBack();
  bob.run(1).tap("OK");
  // Bob has given up, so the call counts as used and the caller's reward is entered once the
  // server has settled the duel.
  until([&] { return ann.player().at("player.dateBattle.times").integer() < times; }, 15, "nobody is paid");
  EXPECT_EQ(ann.player().at("player.dateBattle.rewards.1").integer(), 1);
  const Value report = ann.server().request(caller, kDateReport, Value::map({{"id", call}}))["data"];
  EXPECT_FALSE(report["records"].isNull());
}

TEST_F(LadderTest, ACallFromTheChatTearsNobodyOutOfABattle) {
  using namespace protocol::chat;
  ann.server().request(ann.client().roleId(), kSendDate,
                       json(R"({"roomType": 8, "roomId": "", "message": {"content": "Anyone?"}})"));
  ann.client().open(*Route::fromLink("view://battlePlayer&viewType=switch&scene=battleScene&point=M01P04"));
  ann.wait("battlePlayer").run(2);
  // Bob takes the call while Ann is in the middle of a stage, so she can't follow him into a room.
  bob.client().get<ChatSystem>().requestTakeDate(ann.player().at("player.dateBattle.messageId").integer());
  pass(4);
  EXPECT_EQ(ann.viewName(), "battlePlayer");
  EXPECT_NE(bob.viewName(), "FriendPvpView") << "nobody waits in an empty room";
}

// Doesn't use the fixture, because the server has to stop and start again on the same database
// file, and the fixture's clients live as long as the test.
TEST(DuelCall, GivesTheStakeBackWhenTheServerStopsBeforeTheFight) {
  using namespace protocol::chat;
  const std::string file = testing::TempDir() + "qel-stake-test.db";
  const auto remove = [&] {
    // SQLite can leave a write-ahead log and a shared memory file beside the database; an old log
    // must not be applied to a new file.
    for (const char* end : {"", "-wal", "-shm"}) std::remove((file + end).c_str());
  };
  remove();
  const NewPlayer caller = newPlayer()
                               .with("player.level", 60)
                               .with("player.stages.M01.points.M01P07.isPass", true)
                               .withItem("IR_Gold", 5000);
  const auto gold = [](TestClient& who) { return who.player().world().get<Bag>().count("IR_Gold"); };
  std::int64_t before = 0;
  {
    TestClient ann{caller, {.serverFile = file, .account = "ann"}}, bob{caller, {.account = "bob", .beside = &ann}};
    before = gold(ann);
    ann.client().get<ChatSystem>().requestSendDate(ChatRoomType::kDateBattle, "", json(R"({"content": "Who?"})"));
    ann.run(1);
    // Without a stake that was really taken, the comparison at the end would prove nothing.
    ASSERT_LT(gold(ann), before);
    bob.client().get<ChatSystem>().requestTakeDate(ann.player().at("player.dateBattle.messageId").integer());
    bob.run(3);
    ann.run(3);
    // The call is taken, but nobody has begun the fight when the block ends and the server goes
    // down with its clients.
    ASSERT_EQ(bob.viewName(), "FriendPvpView");
  }
  {
    // Started with an empty player on the same file, so the gold counted below is what the file
    // holds plus what the server gave back.
    TestClient ann{{}, {.serverFile = file, .account = "ann"}};
    ann.run(2);
    EXPECT_EQ(gold(ann), before);
  }
  remove();
}

/// Somebody found a rival while he was away, and comes back when nobody knows of that match any more.
TEST_F(LadderTest, AnOldMatchIsNoNews) {
  for (TestClient* client : {&ann, &bob}) client->open("RTPvpEntranceView");
  bob.client().get<LadderMatchSystem>().requestMatch();
  // Bob has to be waiting before his line is cut, or there would be no search for Ann to run into.
  until([&] { return bob.viewName() == "LadderMatchView"; }, 5, "he never waits");
  bob.setReachable(false);
  ann.client().get<LadderMatchSystem>().requestMatch();
  // Long enough for the match to be found and forgotten without him. On his return he must land at
  // the entrance and not in a match that is gone.
  pass(100);
  bob.setReachable(true);
  until([&] { return bob.viewName() == "RTPvpEntranceView"; }, 40, "he is led somewhere");
}

}  // namespace
}  // namespace qel
