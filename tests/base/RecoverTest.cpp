// An unexpected exception ends the screen or the scene in which it happened, never the game.
#include <gtest/gtest.h>

#include "common/Log.h"
#include "engine/Stage.h"
#include "qel/base/Breadcrumbs.h"
#include "qel/base/Curtains.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/home/api.h"
#include "support/TestClient.h"

namespace qel {
namespace {

// Starts each test in the main scene and collects the text of logged errors, so a test can check
// that an exception was reported.
class Recover : public testing::Test {
 protected:
  Recover() {
    Log::setSink([this](LogLevel level, std::string_view, std::string_view line) {
      if (level == LogLevel::Error) log += line;
    });
    client.client().switchScene("mainScene");
    client.run(3);
  }
  // The sink refers to this object, so it must be taken away before `log` is destroyed.
  ~Recover() override { Log::setSink({}); }

  /// Runs frames as the program does, with Client::recover for exceptions.
  void play(double seconds) {
    // The try is the body of the loop, so frames go on after an exception. One that recover()
    // itself throws isn't caught here and leaves play().
    for (double passed = 0; passed < seconds; passed += 1.0 / 30) try {
        client.step();
      } catch (const std::exception& error) {
        client.client().recover(error);
      }
  }
  /// Makes the view on top throw in every frame.
  void breakScreen() {
    // An interval of 0 means each frame. The timer is started on the view that is on top now, so a
    // test calls this again for the next screen.
    client.client().scene().topView()->every(0, [] { throw std::runtime_error("a row is missing"); });
  }

  TestClient client;
  std::string log;
};

TEST_F(Recover, GoesToTheHomeScreenThenToTheLoginAndThenRethrows) {
  client.client().scene().pushView({"bagView", {}, {}, {}});
  client.run(2);
  breakScreen();
  play(2);
  EXPECT_EQ(client.viewName(), "homeView");
  EXPECT_TRUE(client.shows("Some scenery has fallen over"));
  EXPECT_NE(log.find("a row is missing"), std::string::npos);

  breakScreen();
  play(2);
  EXPECT_EQ(client.client().scene().getViewName(), "testScene") << "the home screen itself has thrown";
  // Time on the first scene, which has the login, doesn't count. So the next exception is the third in a row.
  play(20);
  client.client().switchScene("mainScene");
  play(3);
  breakScreen();
  // The first exception led to the home screen and the second to the first scene. At the third,
  // recover() gives up and throws, which ends play().
  EXPECT_THROW(play(1), std::runtime_error);
}

TEST_F(Recover, CarriesOutARebootThatWasAskedForBefore) {
  // Throws at the end of a frame, when the reboot has been asked for but not carried out. The
  // exception must not swallow it.
  client.client().stage().atFrameEnd([] { throw std::runtime_error("a scene has no floor"); });
  client.client().reboot();
  play(1);
  EXPECT_EQ(client.client().scene().getViewName(), "testScene");
  client.client().switchScene("mainScene");
  play(3);
  EXPECT_EQ(client.viewName(), "homeView") << "scenes can still change";
}

/// A node that throws once when `due` is set. It is updated after all nodes that were there before it.
struct Fault : Node {
  bool due = false;
  Fault() { needUpdates(true); }
  void update(float) override {
    // Clears `due` before throwing; otherwise the node would throw again in the next frame.
    if (std::exchange(due, false)) throw std::runtime_error("a lamp falls");
  }
};

TEST_F(Recover, ARebootAfterAnExceptionCancelsTheChangeOfScenes) {
  client.client().reboot();
  client.run(1);
  ASSERT_EQ(client.client().scene().getViewName(), "testScene");
  client.client().switchScene("mainScene");
  Fault& fault = client.client().stage().root().make<Fault>();
  // The fault is set off when the curtains have closed, in the middle of the change. As it was
  // added last, it can throw in that same frame.
  client.client().curtains().close([&] { fault.due = true; });
  play(3);
  EXPECT_EQ(client.client().scene().getViewName(), "testScene") << "the home screen must not open before the login";
}

TEST_F(Recover, CancelsAChangeOfScenesThatHasBegun) {
  client.client().switchScene("testScene");
  // One frame is enough to begin the change but not to finish it. recover() is then called
  // directly, so no view has to throw.
  client.step();
  client.client().recover(std::runtime_error("a lamp falls"));
  client.run(2).client().scene().pushView({"bagView", {}, {}, {}});
  EXPECT_EQ(client.run(2).viewName(), "bagView");
  EXPECT_EQ(client.client().scene().getViewName(), "mainScene") << "the canceled change must not happen later";
}

TEST_F(Recover, TellsThePlayerWhenAMessageOfTheServerHasFailed) {
  constexpr int kNonsense = 59009;
  // The handler throws while a message is delivered. The player must see a notice and be able to
  // return to the first scene, with the link to the server closed.
  const Connection hearing =
      client.client().gameServer().onPush(kNonsense, [](const Value&) { throw std::logic_error("No record"); });
  client.player().push(kNonsense, Value::map());
  play(2);
  EXPECT_TRUE(client.shows("nobody here can make out"));
  client.tap("To the entrance").run(1);
  EXPECT_EQ(client.client().scene().getViewName(), "testScene");
  EXPECT_EQ(client.client().gameServer().link().state(), GameLink::State::Closed);
}

TEST_F(Recover, TheWayBackSkipsScreensThatLackTheirData) {
  // The way back goes from the last screen to the first. BreakoutGameView is tried first, but its
  // parameters are empty, so bagView opens before homeView has its turn.
  client.client().get<Breadcrumbs>().addScreens(
      {{"homeView", {}, {}, {}}, {"bagView", {}, {}, {}}, {"BreakoutGameView", Payload::ofLink(Value::map()), {}, {}}});
  client.client().scene().switchView(Route{"ArenaEntranceView", {}, {}, {}});
  client.run(2);
  client.client().scene().topView()->dismiss();
  EXPECT_EQ(client.run(3).viewName(), "bagView") << "BreakoutGameView can't open without its data";
}

}  // namespace
}  // namespace qel
