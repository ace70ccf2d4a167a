#include "server/features/ladder/LiveFight.h"

#include <gtest/gtest.h>

#include <deque>

#include "LentSide.h"
#include "TestServer.h"
#include "config/ConfigReader.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/interactor/RTPVPBattleDirector.h"

namespace qel {
namespace {

/// Two clients and a server with slow connections between them. One step is one frame of real time, 1/30 s.
class LiveFightTest : public TestServer {
 protected:
  struct Tap {
    // The frame of the battle in which the tap shall count, and its number
    int at, id;
    BattleInput input;
  };
  /// A client without a screen, whose player is the computer. Messages take `delay` frames in each direction, and are
  /// lost while `broken` is true.
  struct LiveClient {
    LiveClient(BattleSetup setup, int seed, std::string who, int frames)
        : rid(std::move(who)), delay(frames), simulator(std::move(setup), {.logic = seed}), director(simulator, feed) {
      const auto players = simulator.battle().players();
      BattlePlayer& player = *players[players[0]->id() == rid ? 0 : 1];
      hand = makeAutoStrategy(simulator.battle().logic(), player, 7, [this](const BattleInput& input) {
        if (!broken) taps.emplace_back(now + delay, Tap{simulator.frame() + feed->lead(), ++tapped, input});
        // The next tap waits until this one shows on the client's own screen.
        restsUntil = now + 18;
        return kDone;
      });
      hand->enabled = true;
    }
    std::string rid;
    int delay;
    bool broken = false;
    // The present frame, and the one until which the player taps nothing.
    int now = 0, restsUntil = 0;
    // How many taps were made, and how many of them the server has refused.
    int tapped = 0, refused = 0;
    std::shared_ptr<LiveFeed> feed = std::make_shared<LiveFeed>();
    BattleSimulator simulator;
    RTPVPBattleDirector director;
    std::unique_ptr<AutoStrategy> hand;
    // Taps on their way to the server, with the frame in which they arrive.
    std::deque<std::pair<int, Tap>> taps;
    // The server's frames on their way to the client, with the frame in which they arrive.
    std::deque<std::pair<int, LiveFrames>> frames;
  };

  BattleSetup plainSetup() { return lentFight(server->game().world(), kAnn, kBob); }
  BattleSetup setup() { return lentFightOnServer(server->game().world(), kAnn, kBob); }

  /// Runs one frame of the server and of all clients.
  static void pass(LiveFight& fight, const std::vector<LiveClient*>& clients, int now) {
    for (LiveClient* client : clients) {
      client->now = now;
      for (; !client->taps.empty() && client->taps.front().first <= now; client->taps.pop_front()) {
        const Tap& tap = client->taps.front().second;
        fight.tap(client->rid, tap.at, tap.id, tap.input);
      }
    }
    fight.step();
    if (now % 2 == 0 || fight.isOver()) {
      const LiveFrames news = fight.news();
      for (LiveClient* client : clients)
        if (!client->broken) client->frames.emplace_back(now + client->delay, news);
    }
    for (LiveClient* client : clients) {
      while (!client->frames.empty() && client->frames.front().first <= now) {
        const LiveFrames news = std::move(client->frames.front().second);
        client->frames.pop_front();
        if (!client->feed->syncFrameEvent(news))
          client->feed->syncFrameEvent(fight.since(client->feed->lastKnownFrame()));
      }
      client->refused += static_cast<int>(client->feed->takeRefusals().size());
      if (client->feed->lastKnownFrame() - client->simulator.frame() > RTPVPBattleDirector::kFarBehind)
        client->director.displayToTheEnd();
      client->director.update(1.0 / 30);
      if (!client->broken && now >= client->restsUntil) client->hand->step();
      if (!client->broken && now % 30 == 0)
        EXPECT_TRUE(fight.noteSignOfLife(client->rid, client->simulator.frame(), checksumOf(client->simulator)));
    }
  }
};

TEST_F(LiveFightTest, BothClientsShowTheServersFightOverSlowConnections) {
  for (const auto& [ann, bob] : {std::pair(0, 0), {2, 0}, {2, 2}, {5, 1}}) {
    SCOPED_TRACE(std::to_string(ann) + " and " + std::to_string(bob) + " frames each way");
    LiveFight fight(setup(), {.logic = 11, .ai = 3}, {}, {});
    LiveClient a(setup(), 11, kAnn, ann), b(setup(), 11, kBob, bob);
    int now = 0;
    for (; !(a.director.isOver() && b.director.isOver()); ++now) {
      ASSERT_LT(now, 200 * 30) << "it never ends";
      pass(fight, {&a, &b}, now);
    }
    EXPECT_EQ(a.simulator.records().dumpRecords(), fight.battle().records().dumpRecords());
    EXPECT_EQ(b.simulator.records().dumpRecords(), fight.battle().records().dumpRecords());
    EXPECT_GT(a.tapped, 4);
    EXPECT_LT(a.refused, a.tapped / 2);
    EXPECT_GE(fight.lead(), std::max(ann, bob) * 2);
    EXPECT_LE(fight.lead(), 12);
  }
}

/// Clients leave out the computer's rules that the server has ready for absent players. The battle must be the same,
/// whether or not combos can be interrupted.
TEST_F(LiveFightTest, ClientsNeedNotKnowForWhomTheComputerCanPlay) {
  for (const bool breaking : {true, false}) {
    BattleSetup own = setup(), theirs = plainSetup();
    own.breakingEnabled = theirs.breakingEnabled = breaking;
    LiveFight fight(own, {.logic = 15, .ai = 3}, {kAnn, kBob}, {});
    while (!fight.isOver()) fight.step();
    const auto again = replayBattle(theirs, {.logic = 15}, fight.battle().inputHistory());
    EXPECT_EQ(again->records().dumpRecords(), fight.battle().records().dumpRecords()) << breaking;
  }
}

TEST_F(LiveFightTest, ABrokenConnectionDoesNotDelayTheRival) {
  LiveFight fight(setup(), {.logic = 12, .ai = 3}, {}, {});
  LiveClient a(setup(), 12, kAnn, 2), b(setup(), 12, kBob, 1);
  int now = 0;
  const auto passUntil = [&](int end) {
    for (; now < end; ++now) pass(fight, {&a, &b}, now);
  };
  passUntil(300);
  a.broken = true;
  passUntil(350);
  EXPECT_FALSE(b.feed->isDisconnected(kAnn)) << "the rival notices nothing yet";
  passUntil(450);
  EXPECT_TRUE(b.feed->isDisconnected(kAnn));
  EXPECT_GT(b.simulator.frame(), 440);
  EXPECT_LT(a.simulator.frame(), 310) << "nobody plays on without the server";
  a.broken = false;
  passUntil(470);
  EXPECT_FALSE(b.feed->isDisconnected(kAnn));
  EXPECT_GT(a.simulator.frame(), 460);
  while (now < 200 * 30 && !(a.director.isOver() && b.director.isOver())) passUntil(now + 1);
  EXPECT_EQ(a.simulator.records().dumpRecords(), fight.battle().records().dumpRecords());
}

TEST_F(LiveFightTest, APlayerWhoStaysAwayOrLeavesHasLost) {
  LiveFight fight(setup(), {.logic = 13, .ai = 3}, {kBob}, {});
  while (!fight.isOver()) fight.step();
  EXPECT_LE(fight.battle().frame(), 902);
  EXPECT_EQ(fight.battle().winners().front(), kBob);

  LiveFight left(setup(), {.logic = 13, .ai = 3}, {}, {});
  LiveClient a(setup(), 13, kAnn, 1), b(setup(), 13, kBob, 1);
  for (int now = 0; now < 200; ++now) {
    if (now == 150) left.leave(kAnn, "surrender");
    pass(left, {&a, &b}, now);
  }
  ASSERT_TRUE(a.director.isOver() && b.director.isOver());
  EXPECT_EQ(b.simulator.winners().front(), kBob);
  EXPECT_EQ(b.simulator.result()->detail.text(), "surrender");
}

/// Four seconds after its start nobody has enough energy for the computer to begin a combo by itself.
TEST_F(LiveFightTest, AutoPlaysTheTurnThatItIsHanded) {
  LiveFight fight(setup(), {.logic = 14, .ai = 3}, {}, {.ownTeams = true});
  while (!fight.battle().battle().logic().canOpen(*fight.battle().battle().players()[0])) fight.step();
  const BattleInput autoPlay{.player = kAnn, .op = BattleOp::kAuto, .on = true};
  EXPECT_TRUE(fight.battle().inputHistory().empty());
  fight.tap(kAnn, fight.battle().frame(), 1, autoPlay);
  EXPECT_EQ(fight.battle().inputHistory().back().input.op, BattleOp::kExertSkill);
}

TEST_F(LiveFightTest, AClientThatLiesChangesNothing) {
  LiveFight fight(setup(), {.logic = 14, .ai = 3}, {}, {});
  const BattleSimulator& battle = fight.battle();
  for (int now = 0; now < 200; ++now) fight.step();
  const auto inputs = battle.inputHistory().size();
  BattleInput leave{kBob, "Leave"}, other{kBob, "Auto"}, card{kBob, "ExertSkill"};
  card.actor = "b1";
  card.idx = 1;
  card.id = battle.battle().players()[1]->fighters().front()->card(1)->id;
  for (const BattleInput& input : {leave, other, card}) fight.tap(kAnn, battle.frame(), 1, input);
  for (int i = 0; i < 100; ++i) fight.tap("3_1", battle.frame(), 1, card);
  for (int now = 0; now < 20; ++now) fight.step();
  EXPECT_FALSE(fight.isOver());
  for (std::size_t i = inputs; i < battle.inputHistory().size(); ++i)
    EXPECT_NE(battle.inputHistory()[i].input.actor, "b1");
  const double check = checksumOf(battle);
  EXPECT_TRUE(fight.noteSignOfLife(kAnn, battle.frame(), check));
  EXPECT_FALSE(fight.noteSignOfLife(kAnn, battle.frame(), check + 1));
  EXPECT_FALSE(fight.noteSignOfLife(kAnn, 1 << 20, check));
  EXPECT_FALSE(fight.noteSignOfLife(kAnn, -1, check));
}

}  // namespace
}  // namespace qel
