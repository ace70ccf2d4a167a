/*
 * Runs a whole server on a hand-driven clock and checks that live fights and duel rooms survive
 * trouble around them. Some tests start fights directly or through duel rooms, then let the
 * loading of a player or the callback for a result throw. Others send odd messages into a running
 * fight through a client link and an in-process network. Time stands still unless a test moves it,
 * and the polls that follow do what has become due.
 */
#include <gtest/gtest.h>

#include "server/features/ladder/LiveFights.h"

#include "LentSide.h"
#include "TestServer.h"
#include "common/Log.h"
#include "config/ConfigReader.h"
#include "engine/net/GameLink.h"
#include "engine/net/LocalNetwork.h"
#include "protocol/Frame.h"
#include "protocol/duel.h"
#include "protocol/ladder.h"
#include "protocol/live.h"
#include "server/features/ladder/DuelRooms.h"
#include "support/Calendar.h"

namespace qel {
namespace {

/// A server that fails to load one player, as with a bad disk.
class FailingServer : public GameServer {
 public:
  using GameServer::GameServer;
  // Throws in place of loading, so whatever server code asks for this player meets a database
  // error in the middle of its work.
  PlayerData* player(std::string_view role) override {
    if (role == failsFor) throw DatabaseError(DatabaseError::kOther, "the disk has a headache");
    return GameServer::player(role);
  }
  /// All players count as online.
  bool isHere(std::string_view) const override { return true; }
  // Tests set this only after the fixture has requested all four players, so the error strikes a
  // fight or room that already exists.
  std::string failsFor;
};

void beginFight(Server& server, const std::string& a, const std::string& b) {
  LivePlan plan;
  plan.ticket = a;
  plan.battleType = protocol::live::kLadderPvp;
  plan.seasonRule = "RTPK_Rule1";
  plan.playerA = lentSide(server.world(), a, {"H011", "H012", "H002", "H007", "H008", "H009"});
  plan.playerB = lentSide(server.world(), b, {"H014", "H019", "H015", "H016", "H023", "H024"});
  plan.strategyA = plan.strategyB = lentHand(server.world());
  server.get<LiveFights>().begin(std::move(plan));
}

class LiveFightsTest : public testing::Test {
 protected:
  // Silences the log, since these tests provoke errors. The sink is static and outlives the
  // fixture, so the destructor resets it.
  LiveFightsTest() {
    Log::setSink([](auto, auto, auto) {});
    registerFeatures(server);
    for (const char* who : {"1_1", "2_1", "3_1", "4_1"}) server.request(who, kRequestPlayerInfo);
  }
  ~LiveFightsTest() override { Log::setSink({}); }
  // Moves time by one frame before each poll, so 100 frames are about 3.3 seconds. A bare
  // clock.advance(31) is a single jump instead, which the server meets at its next poll.
  void pass(int frames) {
    for (int i = 0; i < frames; ++i) clock.advance(1.0 / 30), server.poll();
  }

  // The order matters: the server is built from the members above it and is destroyed before them.
  ManualClock clock;
  Database database{":memory:"};
  Accounts accounts{database, clock, 4};
  GeneralRandom random{5};
  FailingServer server{database,
                       accounts,
                       clock,
                       [this] { return std::make_unique<World>(clock, random, testConfig(), testStrings()); },
                       {}};
};

TEST_F(LiveFightsTest, AFightThatFailsEndsNoOtherFight) {
  const auto& fights = server.get<LiveFights>();
  beginFight(server, "1_1", "2_1");
  beginFight(server, "3_1", "4_1");
  pass(100);
  const int before = fights.fightOf("3_1")->battle().frame();
  ASSERT_TRUE(fights.fightOf("1_1"));
  // One player fails, but her rival is in the same fight, so both must become free. The other
  // fight must meanwhile run on at about one battle frame per poll.
  server.failsFor = "1_1";
  pass(100);
  EXPECT_FALSE(fights.fightOf("1_1") || fights.fightOf("2_1")) << "both are free for another one";
  ASSERT_TRUE(fights.fightOf("3_1"));
  EXPECT_NEAR(fights.fightOf("3_1")->battle().frame(), before + 100, 2);
}

/// When a duel's room fails, the code that has opened it must be told, because the duel may be for a stake.
TEST_F(LiveFightsTest, TheCallerIsToldWhenTheRoomOfADuelFails) {
  int parted = 0;
  server.get<DuelRooms>().meet("1_1", "2_1", [&](const LiveFight* fight, const Value&) { parted += !fight; });
  pass(10);
  ASSERT_EQ(parted, 0);
  server.failsFor = "2_1";
  // The host has sent nothing for too long, so the room closes.
  clock.advance(31);
  pass(10);
  EXPECT_EQ(parted, 1);
  EXPECT_FALSE(server.get<DuelRooms>().isBusy("1_1"));
}

TEST_F(LiveFightsTest, ADuelWhoseResultIsLostCountsAsNotFought) {
  using namespace protocol::duel;
  int lost = 0, parted = 0;
  server.get<DuelRooms>().meet("1_1", "2_1", [&](const LiveFight* fight, const Value&) {
    // Counts before it throws, so a result that fails to arrive shows in lost, and the later call
    // without a fight in parted.
    ++(fight ? lost : parted);
    if (fight) throw DatabaseError(DatabaseError::kOther, "the disk has a headache");
  });
  server.request("2_1", kBattleReady.opcode);
  server.request("1_1", kBattleStart.opcode);
  for (const char* who : {"1_1", "2_1"}) server.request(who, kAckEnterBattle.opcode);
  server.get<LiveFights>().leave("1_1");
  pass(10);
  ASSERT_EQ(lost, 1);
  // The exception must not make the duel vanish: once the room has been silent for too long, the
  // caller still hears that it has parted.
  clock.advance(31);
  pass(10);
  EXPECT_EQ(parted, 1);
}

TEST_F(LiveFightsTest, AnInvitationStaysWhileTheFriendIsBusy) {
  using namespace protocol::duel;
  const auto code = [&](const char* who, int opcode, const Value& params = Value::map()) {
    return server.request(who, opcode, params)["resCode"].asInt();
  };
  server.player("1_1")->secret("friends") =
      parseJson(R"({"friends": {"2_1": {"close": 0}, "3_1": {"close": 0}}})").value;
  server.player("2_1")->set("player.level", 60);
  server.poll();
  ASSERT_EQ(code("1_1", kCreateRoom), 0);
  for (const char* guest : {"2_1", "3_1"}) ASSERT_EQ(code("1_1", kInviteFriend, Value::map({{"guestId", guest}})), 0);
  // Waiting for a ladder match makes the friend busy. Her acceptance is refused for now, but the
  // invitation must survive, so that the same request succeeds after she cancels.
  ASSERT_EQ(code("2_1", protocol::ladder::kMatch), 0);
  const Value host = Value::map({{"hostId", "1_1"}});
  EXPECT_EQ(code("2_1", kAcceptInvitation, host), kTheyAreBusy);
  EXPECT_EQ(code("2_1", protocol::ladder::kCancelMatch), 0);
  EXPECT_EQ(code("2_1", kAcceptInvitation, host), 0);
  EXPECT_EQ(code("3_1", kAcceptInvitation, host), kTheyAreBusy) << "the room is there, but full";
  EXPECT_EQ(code("2_1", kBattleReady), 0);
  EXPECT_EQ(code("1_1", kBattleStart), 0);
  EXPECT_EQ(code("2_1", kLeaveRoom), 0);
  EXPECT_EQ(code("1_1", kAckEnterBattle), 0) << "her room isn't gone";
}

class LiveTaps : public TestServer {
 protected:
  LiveTaps() {
    ask(kRequestPlayerInfo, "{}", kBob);
    link.open({"local", 0, role, login.ticket});
    link.request(kRequestPlayerInfo, encodeRequest({role, "dev", {}}), [](auto, auto) {});
    pass(10);
    beginFight(server->game(), role, kBob);
    pass(150);
  }
  void pass(int frames) {
    for (int i = 0; i < frames; ++i) clock.advance(1.0 / 30), server->poll(), network.poll(), link.poll();
  }

  LocalNetwork network{*server};
  GameLink link{network, clock};
  const Accounts::Login login = *server->accounts().login("ann", "owl");
  const std::string role = std::to_string(login.id) + "_1";
};

/// Sanitizers report values that the battle can't compute with.
TEST_F(LiveTaps, WithExtremeValuesDoNoHarm) {
  // Both ends of the 32-bit integers, numbers far beyond any integer type, and a fraction, each
  // tried in six fields.
  for (const double edge : {-2147483648.0, 2147483647.0, 1e300, -1e300, 0.5})
    for (const char* field : {"at", "id", "cell", "idx", "frame", "check"}) {
      const Value input = Value::map({{"player", role}, {"op", "SwitchTarget"}, {field, edge}});
      const Value said = Value::map({{"at", 1}, {"id", 1}, {"input", input}, {field, edge}});
      link.tell(protocol::live::kTap, writeJson(said));
      link.tell(protocol::live::kSignOfLife, writeJson(said));
      pass(2);
    }
  EXPECT_TRUE(server->game().get<LiveFights>().fightOf(role));
}

TEST_F(LiveTaps, AreCorrectedEvenAfterTheClockWasSetBack) {
  int corrected = 0;
  const Connection pushes =
      link.pushed().connect([&](int opcode, std::string_view) { corrected += opcode == protocol::live::kMatch; });
  const auto fightsAnother = [&] {
    link.tell(protocol::live::kSignOfLife, R"({"frame": 1, "check": 0.5})");
    pass(3);
  };
  // Two wrong signs of life within six frames bring a single correction, so corrections keep a
  // distance in time. After the date goes back by an hour the next one must still come, rather
  // than wait until the clock has caught up.
  for (int times = 0; times < 2; ++times) fightsAnother();
  EXPECT_EQ(corrected, 1);
  shiftDate(clock, -3600);
  fightsAnother();
  EXPECT_EQ(corrected, 2);
}

}  // namespace
}  // namespace qel
