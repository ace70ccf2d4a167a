/*
 * Breaks, slows and falsifies the connection to the game server and checks that the player either
 * gets back into the game or is led to the login. Most tests run a whole client whose connection
 * they cut, delay or alter, then look at the messages on the screen and count the answers. One
 * test drives a bare GameLink over a channel of its own, where it decides when time passes and
 * what arrives. Requests of the client tests go through TestService, which lets a test send one at
 * any moment.
 */
#include <gtest/gtest.h>

#include "engine/net/GameLink.h"
#include "protocol/Frame.h"
#include "protocol/ResultCode.h"
#include "qel/base/AlertView.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/Service.h"
#include "qel/base/WaitingManager.h"
#include "support/TestClient.h"

namespace qel {
namespace {

// Makes send() and the constructors public, so that a test can put a request on its way without a
// view that needs it.
class TestService : public Service {
 public:
  using Service::send;
  using Service::Service;
};

/// A player who has logged in through the login screens. Tests let the connection break in different moments.
struct LostConnection : testing::Test {
  LostConnection() : client({}, {.loggedIn = false}) {}
  void enterGame() { client.tap("That is me").tap("Raise the curtain").wait("homeView").run(2); }

  TestClient client;
};

TEST(ConnectionLoss, DuringTheLoginKeepsNobodyOut) {
  // Cuts the connection 3, 6, 9 and so on up to 57 frames after the tap, each time with a new
  // client, to hit the different stages of the login.
  for (int frame = 3; frame < 60; frame += 3) {
    SCOPED_TRACE(frame);
    TestClient client({}, {.loggedIn = false});
    client.tap("That is me").wait("Raise the curtain").run(1);
    client.hand().tap(client.hand().require("Raise the curtain").worldBounds().center());
    for (int i = 0; i < frame; ++i) client.step();
    client.breakConnection();
    client.wait("homeView");
  }
}

TEST_F(LostConnection, IsNotAssumedWhileASlowConnectionStillBringsAnswers) {
  client.tap("That is me").wait("Raise the curtain");
  // Messages take three seconds in each direction.
  client.setDelay(90);
  client.tap("Raise the curtain").run(30).wait("homeView").run(2);
  client.breakConnection();
  // A message and its answer now take six seconds together, so 25 seconds leave room for about
  // four exchanges before the link has to be open again.
  client.run(25);
  EXPECT_EQ(client.client().gameServer().link().state(), GameLink::State::Open);
}

TEST_F(LostConnection, AnswersRequestsOnceItIsBackHoweverLongItTook) {
  enterGame();
  client.setReachable(false);
  client.run(1);
  EXPECT_TRUE(client.shows("Mending it"));
  // Views that need no server still open.
  client.tap("Bag").wait("bagView");
  int answered = 0;
  // The request is sent while the server can't be reached. It has to be kept until the connection
  // is back.
  client.client().get<TestService>().send(kRequestGetCustomData, {}, [&](const Value&) { ++answered; });
  client.run(5);
  EXPECT_TRUE(client.shows("One moment"));
  client.client().stage().key(Key::Back);
  client.run(1);
  EXPECT_EQ(client.viewName(), "bagView") << "the Back key does nothing while the player waits for an answer";
  client.run(300);
  EXPECT_TRUE(client.shows("We keep knocking"));

  client.setReachable(true);
  client.run(8);
  EXPECT_EQ(client.viewName(), "bagView");
  // Exactly one: the request was neither lost during the five minutes nor answered twice after the
  // return.
  EXPECT_EQ(answered, 1);
  EXPECT_FALSE(client.client().get<WaitingManager>().showing());
}

TEST_F(LostConnection, OffersTheWayToTheLoginAlsoWhileTheScreenChanges) {
  enterGame();
  client.setReachable(false);
  client.run(60);
  EXPECT_EQ(client.viewName(), "homeView") << "no request waits, so nothing is shown";
  client.client().get<TestService>().send(kRequestGetCustomData, {});
  // The scene is switched 7.9 seconds into the wait, so the change falls into the time in which
  // the offer is due. The offer must survive it and be there to tap afterwards.
  client.run(7.9);
  client.client().switchScene("mainScene");
  client.run(5);
  client.tap("To the entrance").run(2);
  EXPECT_EQ(client.viewName(), "loginView");
  client.setReachable(true);
  client.tap("Try again").tap("Raise the curtain").wait("homeView");
}

TEST_F(LostConnection, ShowsTheWaitForLateRequestsButNotForHiddenOnes) {
  enterGame();
  client.setReachable(false);
  const auto ask = [this](Service::Waiting waiting) {
    client.client().get<TestService>().send(kRequestGetCustomData, {}, {}, {}, waiting);
  };
  // A hidden request may wait fifteen seconds without a sign. The late one below shows nothing
  // after one second, but does after four.
  ask(Service::Waiting::Hidden);
  client.run(15);
  EXPECT_FALSE(client.client().get<WaitingManager>().showing());
  ask(Service::Waiting::Late);
  client.run(1);
  EXPECT_FALSE(client.client().get<WaitingManager>().showing()) << "most answers come in time";
  client.run(3);
  EXPECT_TRUE(client.shows("One moment"));
  client.wait("Lights out").setReachable(true);
  client.run(8);
  EXPECT_FALSE(client.client().get<WaitingManager>().showing());
}

TEST_F(LostConnection, LeadsToTheLoginWhenTheTicketHasExpired) {
  enterGame();
  // The clock jumps sixty days at once. Breaking the connection afterwards makes the client return
  // with a ticket from before the jump.
  client.clock().advance(60.0 * 86400);
  client.breakConnection();
  client.wait("does not know you any more").tap("To the entrance").wait("loginView");
}

/// A network with one slow connection, whose messages come from the test.
struct SlowConnection : Network {
  // The channel handed to the link. It keeps no state but refers to the SlowConnection, so the
  // test can raise signals and set byte counts although the link owns the channel. The
  // SlowConnection must outlive it.
  struct End : Channel {
    explicit End(SlowConnection& all) : line(all) {}
    bool open() const override { return true; }
    std::size_t arriving() const override { return line.arrived; }
    // Notes the numbers of requests alone, so other messages from the link don't disturb the list
    // that the test compares.
    void send(std::string_view message) override {
      if (const auto said = decodeEnvelope(message); said->kind == Envelope::kRequest)
        line.asked.push_back(said->number);
    }
    Signal<>& opened() override { return line.opened; }
    Signal<std::string_view>& received() override { return line.received; }
    Signal<>& lost() override { return line.lost; }
    SlowConnection& line;
  };
  std::unique_ptr<Channel> connect(std::string_view, int) override { return std::make_unique<End>(*this); }
  Connection request(HttpRequest, Answered) override { return {}; }
  void poll() override {}

  Signal<> opened, lost;
  Signal<std::string_view> received;
  // How many bytes of an incomplete message have arrived.
  std::size_t arrived = 0;
  // The numbers of the requests that were sent.
  std::vector<std::uint32_t> asked;
};

TEST(GameLink, AsksAgainWhenAnAnswerTakesTooLong) {
  ManualClock clock;
  SlowConnection line;
  GameLink link(line, clock);
  const auto pass = [&](double seconds) { clock.advance(seconds), link.poll(); };
  link.open({});
  line.opened();
  line.received(encodeEnvelope({Envelope::kWelcome, 0, 0, R"({"millis": 0})"}));
  for (int i = 0; i < 3; ++i) link.request(kRequestGetCustomData, {}, {});
  // Each round adds one byte before 15 seconds pass. In 75 seconds no message is completed, yet
  // the growing count is enough to show that the line is alive.
  for (int i = 0; i < 5; ++i) ++line.arrived, pass(15);
  EXPECT_TRUE(link.hasJustHeard());
  pass(2);
  EXPECT_FALSE(link.hasJustHeard()) << "a part of the answer has come, and nothing follows";
  line.arrived = 0;
  // Answers to 1 and 2 arrive 15 seconds apart. Each is a sign of life that spares the requests
  // still waiting, so number 3 is not sent again yet.
  for (const std::uint32_t number : {1, 2}) {
    pass(15);
    line.received(encodeEnvelope({Envelope::kAnswer, number, 0, "{}"}));
  }
  pass(15);
  EXPECT_EQ(line.asked, (std::vector<std::uint32_t>{1, 2, 3})) << "no request was repeated";
  line.received(encodeEnvelope({Envelope::kPush, 1, 0, "{}"}));
  // Ten polls follow, one second apart. Number 3 must be repeated once among them, not at every
  // poll.
  for (int i = 0; i < 10; ++i) pass(1);
  EXPECT_EQ(line.asked, (std::vector<std::uint32_t>{1, 2, 3, 3}))
      << "a push is no answer, so the third request is repeated";
}

/// The connection stays open, but the server's answers are lost while `isLost` is true.
struct LostAnswer : testing::Test {
  LostAnswer()
      : client({}, {.changeMessage = [this](std::string_view message) { return withoutAnswers(message); },
                    .loggedIn = false}) {
    client.tap("That is me").tap("Raise the curtain").wait("homeView").run(2);
    isLost = true;
    client.client().get<TestService>().send(kRequestGetCustomData, {}, [this](const Value&) { ++answered; });
  }
  std::string withoutAnswers(std::string_view message) const {
    const auto envelope = decodeEnvelope(message);
    if (!isLost || !envelope || envelope->kind != Envelope::kAnswer) return std::string(message);
    // The answer is replaced instead of dropped, so the client still receives a message. Only the
    // answer to its request is missing.
    return encodeEnvelope({Envelope::kTold, 0, 0, "{}"});
  }

  // Declared before client, so that it has its value before any message can reach
  // withoutAnswers(), which reads it.
  bool isLost = false;
  int answered = 0;
  TestClient client;
};

TEST_F(LostAnswer, IsAskedForAgain) {
  client.run(5);
  // The first answer is already gone, so from here on only a repeated request can bring one.
  isLost = false;
  EXPECT_TRUE(client.shows("One moment"));
  client.run(5);
  EXPECT_TRUE(client.shows("We keep knocking"));
  client.run(12);
  EXPECT_EQ(answered, 1);
  EXPECT_FALSE(client.client().get<WaitingManager>().showing());
  EXPECT_FALSE(client.shows("We keep knocking"));
}

TEST_F(LostAnswer, LeadsToTheLoginWhenItNeverComes) {
  client.run(50).wait("To the entrance").tap("To the entrance").wait("loginView");
  // Leaving for the login drops the request without running its callback.
  EXPECT_EQ(answered, 0);
}

/// The client is too old for the updated server, and only the login screens can tell the player what to do.
TEST(ConnectionLoss, ToAnUpdatedServerLeadsToTheLogin) {
  bool isRenewed = false;
  // While isRenewed is true, every welcome is turned into a refusal for the wrong version. Other
  // messages pass unchanged, so the test can switch the server between old and new at any time.
  const auto answer = [&isRenewed](std::string_view message) {
    const auto envelope = decodeEnvelope(message);
    if (!isRenewed || !envelope || envelope->kind != Envelope::kWelcome) return std::string(message);
    return encodeEnvelope({Envelope::kWelcome, 0, 0, R"({"resCode": )" + std::to_string(GS_VERSION_NOMATCH) + "}"});
  };
  TestClient client({}, {.changeMessage = answer, .loggedIn = false});
  client.tap("That is me").wait("Raise the curtain");
  isRenewed = true;
  client.tap("Raise the curtain").wait("begin again at the entrance").tap("main.ok_btn").wait("loginView");
  isRenewed = false;
  client.tap("Raise the curtain").wait("homeView");
  // The first refusal met a player who was logging in. This one meets a player inside the game,
  // when the broken connection is made anew.
  isRenewed = true;
  client.breakConnection();
  client.wait("another Lampside").tap("To the entrance").wait("loginView");
}

}  // namespace
}  // namespace qel
