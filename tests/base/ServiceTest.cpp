/*
 * Drives the client's request layer against a server whose handlers the test supplies. A request
 * goes out through TestService, the server changes the player or refuses, and a later frame brings
 * the answer back: first the changed data, then the event, then the callback. Around this path the
 * tests check tips and alerts, lost and closed connections, the waiting display, pushes, stored
 * custom data and the daily reset. They share one fixture, whose handlers read its state while
 * requests arrive.
 */
#include <gtest/gtest.h>

#include "qel/base/Service.h"

#include "common/Log.h"
#include "engine/Stage.h"
#include "qel/base/CustomDataSystem.h"
#include "qel/base/Events.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ResetSystem.h"
#include "qel/base/ToastManager.h"
#include "qel/base/WaitingHandler.h"
#include "qel/base/WaitingManager.h"
#include "qel/gameplay/develop/model/PlayerSync.h"
#include "support/TestClient.h"

namespace qel {
namespace {

// Request that changes the player and answers.
constexpr int kGive = 59001;
// Request that answers with the result code in its parameter.
constexpr int kRefuse = 59002;

// Republishes send and onPush, so that a test can play the part of a screen's service and call
// them directly.
class TestService : public Service {
 public:
  using Service::onPush;
  using Service::send;
  using Service::Service;
};

class ServiceTest : public testing::Test {
 protected:
  ServiceTest()
      : client(newPlayer(), {.server = [this](Server& server) {
                 // The code is read anew for each request that saves custom data, so a test can
                 // switch the trouble on and off between frames. Other requests get 0 and go on to
                 // their handlers.
                 server.onRequest(
                     [this](PlayerData&, int opcode) { return opcode == kRequestSaveCustomData ? trouble : 0; });
                 server.handle(kGive, [](Request request) -> Answer {
                   request.player.set("player.arena.rank", 7);
                   return Value::map({{"said", "yes"}});
                 });
                 // Without "why" the refusal carries only the bare code. With it, the player's
                 // because() joins the code to the reason, which the client then shows in place of
                 // its own wording.
                 server.handle(kRefuse, [](Request request) -> Answer {
                   const auto code = request.params["code"].asInt();
                   const Value& why = request.params["why"];
                   return Answer::refuse(why.isNull() ? code : request.player.because(code, why.view()));
                 });
               }}) {}

  TestService& service() { return client.client().get<TestService>(); }
  // Sends a request and runs the client until the answer is there. The optional tells "no answer
  // yet" from an answer that is itself null. The callback writes to a local variable, so the wait
  // has to come before the return.
  Value ask(int opcode, Value params = Value::map()) {
    std::optional<Value> got;
    service().send(opcode, std::move(params), [&](const Value& answer) { got = answer; });
    client.hand().waitFor([&] { return got.has_value(); }, "an answer");
    return *got;
  }

  // The result code with which the server answers requests that store custom data; 0 for success.
  int trouble = 0;
  // Has to stay below trouble: members are built in the order of their declaration and destroyed
  // in reverse, and the server's handler reads trouble through this for as long as the client
  // lives.
  TestClient client;
};

TEST_F(ServiceTest, TheDiffIsAppliedBeforeTheCallback) {
  // All three callbacks write to the same list, so the comparison at the end proves their order
  // and also that each ran just once.
  std::vector<std::string> order;
  const Connection taking = client.client().world().get<PlayerSync>().onChange(
      "arena", [&](const Value& part) { order.push_back("arena " + part["rank"].text()); });
  const Connection listening = client.client().world().events().on<Value>(
      EVT_PLAYER_SYNCHRONIZED, [&](const Value&) { order.push_back("synchronized"); });
  service().send(kGive, Value::map(), [&](const Value& answer) { order.push_back(answer["data"]["said"].text()); });
  EXPECT_TRUE(order.empty()) << "answers come in a later frame";
  client.run(1);
  EXPECT_EQ(order, (std::vector<std::string>{"arena 7", "synchronized", "yes"}));
}

TEST_F(ServiceTest, RefusalsShowATipAndStillReachTheCallback) {
  EXPECT_EQ(ask(kRefuse, Value::map({{"code", GS_NOT_LOGGED_IN}}))["resCode"].integer(), GS_NOT_LOGGED_IN);
  EXPECT_TRUE(client.shows("Please log in again."));
  // Gives the tip time to go away, so that the next check can't be met by the text of an earlier
  // refusal.
  client.run(4);
  ask(kRefuse, Value::map({{"code", GS_BAD_REQUEST}, {"why", "Stage_NoTeam"}}));
  EXPECT_TRUE(client.shows("Nobody is on the stage. Set a team first."))
      << "the server's own reason is shown in place of the code's text";
  client.run(4);
  ask(kRefuse, Value::map({{"code", 987654}}));
  EXPECT_TRUE(client.shows("987654")) << "a code without a wording shows itself";
  // Here the pause is needed for the check itself: it demands that no toast is playing, so the one
  // with 987654 must have ended. Being kicked out shows no toast of its own.
  client.run(4);
  ask(kRefuse, Value::map({{"code", GS_KickOut}}));
  EXPECT_FALSE(client.client().get<ToastManager>().isPlaying());

  int doubted = 0;
  // This code is also announced as an event. As doubted starts at 0, it can equal the code only if
  // the event came and carried it.
  const Connection listening = client.client().world().events().on<BattleVerifyFailed>(
      EVT_BATTLE_VERIFY_FAILED, [&](const BattleVerifyFailed& failure) { doubted = failure.errorCode; });
  ask(kRefuse, Value::map({{"code", GS_BATTLE_VERIFY_ERROR2}}));
  EXPECT_EQ(doubted, GS_BATTLE_VERIFY_ERROR2);
}

TEST_F(ServiceTest, AnOutdatedVersionShowsOneAlertAndReboots) {
  // Two refused requests must open only one popup.
  for (int i = 0; i < 2; ++i) ask(kRefuse, Value::map({{"code", GS_VERSION_NOMATCH}}));
  client.wait("alertView");
  client.run(1);
  EXPECT_EQ(client.client().alerts().getViewCount(), 1u);
  client.tap("main.ok_btn").run(1);
  EXPECT_FALSE(client.shows("alertView"));
  // Confirming the alert reboots the client, which leaves the link closed instead of connecting
  // again with the outdated version.
  EXPECT_EQ(client.client().gameServer().link().state(), GameLink::State::Closed);
}

TEST_F(ServiceTest, ARequestSurvivesALostConnection) {
  int back = 0, answered = 0;
  const Connection listening =
      client.client().world().events().on<None>(EVT_RECONNECTION_SUCC, [&](const None&) { ++back; });
  // Only successful answers are counted, so the 1 expected below rules out both a lost request and
  // a callback that runs twice after the reconnection.
  service().send(kGive, Value::map(), [&](const Value& answer) { answered += Service::succeeded(answer); });
  // The connection breaks before a single frame has passed, so the answer can't have come yet.
  client.breakConnection();
  client.run(20);
  EXPECT_EQ(answered, 1);
  EXPECT_EQ(back, 1);
  EXPECT_FALSE(client.client().get<WaitingManager>().showing());
}

TEST_F(ServiceTest, ARequestFailsWhenTheConnectionIsClosed) {
  bool failed = false, answered = false;
  service().send(
      kGive, Value::map(), [&](const Value&) { answered = true; }, [&] { failed = true; });
  // Closing on purpose differs from a broken connection: the open request isn't kept for a
  // reconnection but ends through its failure callback, and the wait ends with it.
  client.client().gameServer().closeConnect();
  client.run(0.5);
  EXPECT_TRUE(failed);
  EXPECT_FALSE(answered);
  EXPECT_TRUE(client.shows("The stage door is stuck"));
  EXPECT_FALSE(client.client().get<WaitingManager>().showing());
}

/// Waiting cancels the touches of all fingers. A wheel that was being turned stops then, and may ask the server what
/// it has stopped at.
TEST_F(ServiceTest, AWaitEndsAlsoWhenACanceledTouchHasSentARequest) {
  Stage& stage = client.client().stage();
  Node& wheel = stage.root().make<Node>();
  // The wheel covers the whole stage, so the touch below is sure to land on it.
  wheel.setAnchor({0, 0}).setSize(stage.size());
  const auto ask = [this] { service().send(kGive, Value::map(), [](const Value&) {}); };
  const Connection turning = wheel.touched().connect([&](Node&, const Touch& touch) {
    if (touch.phase == Touch::Phase::Canceled) ask();
  });
  // This touch is never lifted. The wait started by the next request cancels it, and the wheel's
  // handler then sends a second request while the first wait is still being set up. Both waits
  // have to end for the "waiting" node to go.
  stage.touch({.at = {500, 300}});
  ask();
  EXPECT_NE(stage.root().find("waiting"), nullptr);
  client.run(1);
  EXPECT_EQ(stage.root().find("waiting"), nullptr);
}

TEST_F(ServiceTest, AWaitEndsWithTheObjectThatKeepsIt) {
  struct Asker : Actor {
    using Actor::Actor;
    // The wait starts with the object, through this initializer, and nothing disconnects it by
    // hand. So only the destruction of the object, here by the reboot, can end it.
    Connection wait = client().gameServer().getWaitingHandler().wait();
  };
  client.client().get<Asker>();
  EXPECT_TRUE(client.client().get<WaitingManager>().showing());
  client.client().reboot();
  client.run(1);
  EXPECT_FALSE(client.client().gameServer().getWaitingHandler().waiting());
}

TEST_F(ServiceTest, SeveralTapsInOneFrameSendOneRequest) {
  client.open("alertView").run(1);
  QelPopupViewMediator& popup = *client.client().scene().popups().top();
  Node& button = popup.child("main.ok_btn");
  popup.onTap(button, [&] { service().send(kGive, Value::map()); });
  Stage& stage = client.client().stage();
  const Rect place = button.worldBounds();
  const Vec2 middle{place.x + place.width / 2, place.y + place.height / 2};
  const auto finger = [&](int id, Touch::Phase phase) { stage.touch({id, phase, middle}); };
  // One finger taps twice while another one already rests on the button.
  finger(1, Touch::Phase::Began);
  // With the finger that rests there, the button gets three presses and releases before a frame
  // runs: one by finger 1 and two by finger 0. Still only one request may be sent.
  for (int i = 0; i < 2; ++i) finger(0, Touch::Phase::Began), finger(0, Touch::Phase::Ended);
  finger(1, Touch::Phase::Ended);
  client.run(1);
  EXPECT_EQ(client.sent(kGive).size(), 1u);
}

TEST_F(ServiceTest, EveryPushChangesThePlayerDataAndReachesAllListeners) {
  std::string heard;
  const auto rank = [&] { return client.client().world().get<PlayerSync>().part("arena.rank").text(); };
  TestService first(client.client()), second(client.client());
  // The rank is read inside the listener. Hearing "4" therefore proves that the push's change was
  // applied before any listener was called, and not after the first of them.
  first.onPush(59003, [&](const Value&) { heard += "first " + rank() + " "; });
  second.onPush(59003, [&](const Value&) { heard += "second " + rank() + " "; });
  client.player().set("player.arena.rank", 3);
  // No service listens to this push, but its change counts.
  client.player().push(59004, Value::map());
  client.run(1);
  EXPECT_EQ(rank(), "3");
  client.player().set("player.arena.rank", 4);
  client.player().push(59003, Value::map());
  client.run(1);
  EXPECT_EQ(heard, "first 4 second 4 ");
}

TEST_F(ServiceTest, RebootsFromInsideAnAnswer) {
  service().send(kGive, Value::map(), [&](const Value&) {
    // The client reboots while the answer's callback is still running. The request after it is
    // sent from the same callback, and its own answer must not be delivered although two seconds
    // pass.
    client.client().reboot();
    service().send(kGive, Value::map(), [](const Value&) { ADD_FAILURE() << "the one who asked is gone"; });
  });
  client.run(2);
  EXPECT_TRUE(client.client().hasScene());
}

TEST_F(ServiceTest, CustomDataIsKeptOnTheServer) {
  CustomDataSystem& notes = client.client().get<CustomDataSystem>();
  // The save of "late" is refused. The value must not be forgotten: it has to reach the server
  // with a later save, once trouble is 0 again.
  trouble = GS_SERVER_ERROR;
  notes.setValue(PrefixType::kGlobal, "late", 4);
  client.run(1);
  trouble = 0;
  notes.setValue(PrefixType::kGuide, "first_steps", true);
  notes.setValue(PrefixType::kGlobal, "hint", 3, false);
  notes.setValue(PrefixType::kGlobal, "other", "x");
  // Set and removed within one frame, the entry must end up missing on the server, so the last
  // change wins.
  notes.removeValue(PrefixType::kGuide, "first_steps");
  client.run(1);

  // A second system starts without the first one's memory, so what it returns after load can only
  // come from the server.
  CustomDataSystem another(client.client());
  bool loaded = false;
  another.load([&] { loaded = true; });
  client.hand().waitFor([&] { return loaded; }, "the notes");
  EXPECT_EQ(another.getValue(PrefixType::kGlobal, "hint").integer(), 3);
  EXPECT_EQ(another.getValue(PrefixType::kGlobal, "late").integer(), 4) << "saved again after the server's error";
  EXPECT_EQ(another.getValue(PrefixType::kGlobal, "other").text(), "x");
  EXPECT_FALSE(another.has(PrefixType::kGuide, "first_steps"));
  EXPECT_EQ(another.getValue(PrefixType::kGlobal, "none", 5).integer(), 5);
}

TEST_F(ServiceTest, OnlyTheConnectionWithTheSmallestPriorityMakesThePlayerWait) {
  WaitingManager& manager = client.client().get<WaitingManager>();
  WaitingHandler& game = client.client().gameServer().getWaitingHandler();
  WaitingHandler battle;
  manager.registerHandler(battle, WaitingHandlerPriority::kRTPVPServer);
  EXPECT_TRUE(manager.isActive(battle));
  // The game's wait is running but hidden, because the battle's handler is the active one. Once
  // that is unregistered, the game's handler takes over and its wait shows at once, without being
  // started again.
  Connection wait = game.wait();
  EXPECT_FALSE(manager.showing());
  manager.unregister(battle);
  EXPECT_TRUE(manager.showing());
  wait.disconnect();
  EXPECT_FALSE(manager.showing());
}

TEST_F(ServiceTest, ScreensHearOfANewDayOnce) {
  // The result isn't used. The call makes sure that the system exists before the clock moves.
  client.client().get<ResetSystem>();
  std::vector<ResetDone> resets;
  const Connection listening = client.client().world().events().on<ResetDone>(
      EVT_RESET_DONE, [&](const ResetDone& done) { resets.push_back(done); });
  client.run(5);
  EXPECT_TRUE(resets.empty());
  // Other counters, such as those of the shop, are reset several times a day.
  for (int hour = 0; hour < 24; ++hour) {
    // 24 steps of 3600 seconds make one day, so the change of day is passed once, whatever hour
    // the test starts at. The short run lets the client notice each hour by itself.
    client.clock().advance(3600);
    client.run(0.1);
  }
  client.run(5);
  ASSERT_EQ(resets.size(), 1u);
  // The event names the counters that were reset. Power_BuyTime belongs to the daily ones,
  // Power_Recover doesn't.
  EXPECT_TRUE(resets[0].has("Power_BuyTime"));
  EXPECT_FALSE(resets[0].has("Power_Recover"));
}

}  // namespace
}  // namespace qel
