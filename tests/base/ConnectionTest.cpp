#include <gtest/gtest.h>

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

class Notes : public Service {
 public:
  using Service::send;
  using Service::Service;
};

/// A player who came in by the door, and taps what a test says while the line breaks.
struct LostConnection : testing::Test {
  LostConnection() : client({}, {.loggedIn = false}) {}
  void goHome() { client.tap("That is me").tap("Raise the curtain").wait("homeView").run(2); }

  TestClient client;
};

TEST(LostConnectionAnywhere, InTheLoginStopsNobody) {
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

TEST_F(LostConnection, IsNoneWhileASlowLineStillBringsAnswers) {
  client.tap("That is me").wait("Raise the curtain");
  // Three seconds each way.
  client.setDelay(90);
  client.tap("Raise the curtain").run(30).wait("homeView").run(2);
  client.breakConnection();
  client.run(25);
  EXPECT_EQ(client.client().gameServer().link().state(), GameLink::State::Open);
}

TEST_F(LostConnection, GoesOnWhereItWasHoweverLongItTook) {
  goHome();
  client.setReachable(false);
  client.run(1);
  EXPECT_TRUE(client.shows("Mending it"));
  // What needs no server goes on.
  client.tap("Bag").wait("bagView");
  int answered = 0;
  client.client().get<Notes>().send(kRequestGetCustomData, {}, [&](const Value&) { ++answered; });
  client.run(5);
  EXPECT_TRUE(client.shows("One moment"));
  client.client().stage().key(Key::Back);
  client.run(1);
  EXPECT_EQ(client.viewName(), "bagView") << "nobody leaves in the middle of a request";
  client.run(300);
  EXPECT_TRUE(client.shows("We keep knocking"));

  client.setReachable(true);
  client.run(8);
  EXPECT_EQ(client.viewName(), "bagView");
  EXPECT_EQ(answered, 1);
  EXPECT_FALSE(client.client().get<WaitingManager>().showing());
}

TEST_F(LostConnection, IsToldAlsoWhileTheScreenChanges) {
  goHome();
  client.setReachable(false);
  client.run(60);
  EXPECT_EQ(client.viewName(), "homeView") << "nobody is disturbed for nothing";
  client.client().get<Notes>().send(kRequestGetCustomData, {});
  client.run(7.9);
  client.client().switchScene("mainScene");
  client.run(5);
  client.tap("To the entrance").run(2);
  EXPECT_EQ(client.viewName(), "loginView");
  client.setReachable(true);
  client.tap("Try again").tap("Raise the curtain").wait("homeView");
}

TEST_F(LostConnection, IsToldToWhoeverWaitsForWhatHoldsNobodyUp) {
  goHome();
  client.setReachable(false);
  const auto ask = [this](Service::Waiting waiting) {
    client.client().get<Notes>().send(kRequestGetCustomData, {}, {}, {}, waiting);
  };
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

TEST_F(LostConnection, OfAGuestWhoseTicketHasRunOutLeadsToTheEntrance) {
  goHome();
  client.clock().advance(60.0 * 86400);
  client.breakConnection();
  client.wait("does not know you any more").tap("To the entrance").wait("loginView");
}

TEST(LostConnectionAnywhere, OfASingleAnswerIsMendedToo) {
  bool isLost = false;
  const auto lose = [&isLost](std::string_view message) {
    const auto envelope = decodeEnvelope(message);
    if (!envelope || envelope->kind != Envelope::kAnswer || !std::exchange(isLost, false)) return std::string(message);
    return encodeEnvelope({Envelope::kTold, 0, 0, "{}"});
  };
  TestClient client({}, {.line = lose});
  client.run(2);
  isLost = true;
  int answered = 0;
  client.client().get<Notes>().send(kRequestGetCustomData, {}, [&](const Value&) { ++answered; });
  client.run(50);
  EXPECT_TRUE(client.shows("One moment"));
  client.run(15);
  EXPECT_EQ(answered, 1);
  EXPECT_FALSE(client.client().get<WaitingManager>().showing());
}

/// Until there is a newer program, only the entrance knows what to do.
TEST(LostConnectionAnywhere, ToARenewedTheatreLeadsToTheEntrance) {
  bool isRenewed = false;
  const auto answer = [&isRenewed](std::string_view message) {
    const auto envelope = decodeEnvelope(message);
    if (!isRenewed || !envelope || envelope->kind != Envelope::kWelcome) return std::string(message);
    return encodeEnvelope({Envelope::kWelcome, 0, 0, R"({"resCode": )" + std::to_string(GS_VERSION_NOMATCH) + "}"});
  };
  TestClient client({}, {.line = answer, .loggedIn = false});
  client.tap("That is me").wait("Raise the curtain");
  isRenewed = true;
  client.tap("Raise the curtain").wait("begin again at the entrance").tap("main.ok_btn").wait("loginView");
  isRenewed = false;
  client.tap("Raise the curtain").wait("homeView");
  isRenewed = true;
  client.breakConnection();
  client.wait("another Lampside").tap("To the entrance").wait("loginView");
}

}  // namespace
}  // namespace qel
