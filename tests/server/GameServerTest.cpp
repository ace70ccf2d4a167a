/*
 * Exercises a game server inside the test process, from single requests down to the database file
 * under it. Simple tests call `server->game()` directly. The GameLinkTest cases send the same
 * requests through a LocalNetwork, where connections can be broken at a chosen moment. Time comes
 * from a ManualClock, so nothing happens in the server or the links until a test advances the
 * clock and polls. The last tests work without the fixture: they open databases on simulated bad
 * disks, and ask the login service for logins, player lists and files.
 */
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <sqlite3.h>

#include <cerrno>
#include <chrono>
#include <csignal>
#include <filesystem>
#include <thread>

#include "common/Edition.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "engine/net/GameLink.h"
#include "engine/net/LocalNetwork.h"
#include "legs/TimeUtil.h"
#include "protocol/Frame.h"
#include "server/core/LocalServer.h"
#include "support/DatabaseFile.h"
#include "support/Tables.h"

namespace qel {
namespace {

// A text that can't be parsed fails the test with the parser's message, but doesn't stop it: the
// caller goes on with whatever value the result holds.
Value json(std::string_view text) {
  JsonResult result = parseJson(text);
  EXPECT_TRUE(result) << result.error;
  return result.value;
}

/// A model as features write them. It is told every change of the player's data.
struct GoldModel {
  explicit GoldModel(World&) {}
  double gold = 0;
};

// Parameters {price}: takes gold and gives a hat.
constexpr int kBuy = 50001;
// Parameters {to, gold}: gives gold to another player.
constexpr int kGive = 50002;
// Changes much, then throws.
constexpr int kBroken = 50003;
// Parameters {refuse}: sends a message to all players who are online, and is then refused if `refuse` is true.
constexpr int kShout = 50004;
// A message from a client that the server passes on to the others.
constexpr int kWave = 60;
// The result code with which the handlers below refuse. Tests look for it in `resCode` to tell a
// deliberate refusal from GS_SERVER_ERROR, which a thrown exception gives.
constexpr int kRefuse = 777;

// Each test begins with a fresh server whose data is in memory. A test that needs a file calls
// start() again with its path, which replaces the server and registers all handlers anew, because
// they belong to one server and not to the fixture.
class GameServerTest : public testing::Test {
 protected:
  GameServerTest() { start(); }

  void start(std::string file = ":memory:") {
    // The old server has to go before the new one is made. An assignment alone would build the new
    // one first, and two servers can't have the same file open.
    server.reset();
    ServerSettings settings;
    settings.dataFile = std::move(file);
    settings.passwordCost = 4;
    settings.features = nullptr;
    server = std::make_unique<LocalServer>(clock, testConfig(), testStrings(), settings);
    GameServer& game = server->game();
    game.onNewPlayer([](PlayerData& player) {
      // Most sums in the tests start from these 100 gold pieces. The rope is there to be removed
      // by kBuy, and the lamps show that untouched items stay out of an answer.
      player.set("player.bag", json(R"({"gold": 100, "items": {"rope": {"count": 1}, "lamp": {"count": 2}}})"));
    });
    game.onNewDay([](PlayerData& player) { player.add("player.days", 1); });
    game.onSync([](PlayerData& player, const Value& changes, const Value&) {
      // `changes` holds just what has changed, so gold is often missing from it. Then the model
      // must keep its old number instead of falling to 0.
      const Value& gold = changes["player"]["bag"]["gold"];
      if (gold.isNumber()) player.world().get<GoldModel>().gold = gold.number();
    });
    game.handle(kBuy, [this](Request request) -> Answer {
      // Counts how often the handler runs, refused requests included. The tests of broken
      // connections compare it with the number of requests, to prove that none ran twice.
      ++bought;
      if (whileBuying) whileBuying();
      const double price = request.params["price"].number();
      // The data is changed before the price is checked. So a refusal comes when there is already
      // something to undo, and the server has to take back all three changes.
      request.player.add("player.bag.gold", -price);
      request.player.add("player.bag.items.hat.count", 1);
      request.player.remove("player.bag.items.rope");
      // The models already have the change, so a rule may decide by them.
      if (request.player.world().get<GoldModel>().gold < 0) return Answer::refuse(kRefuse);
      return Value::map({{"hats", request.player.at("player.bag.items.hat.count")}});
    });
    game.handle(kGive, [this](Request request) -> Answer {
      PlayerData* other = server->game().player(request.params["to"].text());
      if (!other) return Answer::refuse(kRefuse);
      request.player.add("player.bag.gold", -request.params["gold"].number());
      // Changes a second player within the request of the first. The other one has asked for
      // nothing, so he can learn of it only by a push: one for the changed data and this message
      // 1234.
      other->add("player.bag.gold", request.params["gold"].number());
      other->push(1234, Value::map({{"from", request.player.roleId()}}));
      return {};
    });
    game.handle(kShout, [&game](Request request) {
      // The message is told before the request is refused, so the server must hold it back until
      // it knows how the request ends.
      game.tell(game.online(), kWave, Value::map({{"shout", true}}));
      return request.params["refuse"].present() ? Answer::refuse(kRefuse) : Answer();
    });
    game.hear(kWave, [&game](PlayerData& player, const Value& said) {
      // This changes the sender's own data, so the sender gets a push about it besides the wave
      // itself.
      player.add("player.waves", 1);
      game.tell(game.online(), kWave, Value::map({{"from", player.roleId()}, {"hand", said["hand"]}}));
    });
    game.handle(kBroken, [](Request request) -> Answer {
      // Damages both the visible data and a secret before it throws, so that a test can see
      // whether both are restored.
      request.player.set("player.bag", Value::map());
      request.player.secret("seed") = 5;
      throw std::runtime_error("a handler's mistake");
    });
  }

  // Declared before the server, as are the counter and the hook that its handlers use. Members are
  // destroyed in reverse order, so the server goes first and never outlives what it refers to.
  ManualClock clock;
  int bought = 0;
  // Runs when the server begins to carry out a request kBuy.
  std::function<void()> whileBuying;
  std::unique_ptr<LocalServer> server;
};

TEST_F(GameServerTest, RandomNumbersCanNotBePredicted) {
  // Tries two ways to foretell a number. First, two servers made at the same moment are compared.
  // If they differ, the generator of the first is copied, a request is carried out, and the copy
  // is asked for the next number. The result is false only if both ways fail.
  const auto foretold = [this](std::uint64_t seed) {
    ServerSettings settings{.passwordCost = 4, .seed = seed, .features = nullptr};
    LocalServer first(clock, testConfig(), testStrings(), settings),
        second(clock, testConfig(), testStrings(), settings);
    const auto draw = [](LocalServer& server) { return server.game().world().random().bits(); };
    const bool byTheClock = draw(first) == draw(second);
    GeneralRandom seen = first.game().world().random();
    first.game().request("1_1", kRequestPlayerInfo);
    return byTheClock || seen.bits() == draw(first);
  };
  EXPECT_FALSE(foretold(0));
  EXPECT_TRUE(foretold(7)) << "a world with a seed is like the last one";
}

TEST_F(GameServerTest, AnswersWithWhatChanged) {
  // The first request makes the player. Its answer has the whole data under `data`, so there is no
  // list of changes in `d`.
  const Value first = server->game().request("1_1", kRequestPlayerInfo);
  EXPECT_TRUE(first["data"]["player"]["isNew"].boolean());
  EXPECT_TRUE(first["data"]["extra"].contains("timeOffset"));
  EXPECT_FALSE(first.contains("d"));

  const Value answer = server->game().request("1_1", kBuy, json(R"({"price": 30})"));
  // 100 - 30 leaves 70 gold, and the missing hat count becomes 0 + 1 = 1. The removed rope is
  // named in `del`, because `d` can only tell what exists now. The lamps haven't changed and don't
  // appear.
  EXPECT_EQ(writeJson(answer),
            R"({"resCode":0,"data":{"hats":1},"d":{"player":{"bag":{"gold":70,"items":{"hat":{"count":1}}}}},)"
            R"("del":{"player":{"bag":{"items":{"rope":"1"}}}}})");
}

TEST_F(GameServerTest, ARefusedRequestLeavesNothingChanged) {
  server->game().request("1_1", kRequestPlayerInfo);
  const Value before = server->game().player("1_1")->tree();
  Log::setSink([](auto, auto, auto) {});
  // One more than the player has: 100 - 101 = -1, which the model already shows when the handler
  // checks it.
  const Value poor = server->game().request("1_1", kBuy, json(R"({"price": 101})"));
  const Value broken = server->game().request("1_1", kBroken);
  const Value unknown = server->game().request("1_1", 59999);
  Log::setSink({});

  EXPECT_EQ(poor["resCode"].integer(), kRefuse);
  EXPECT_FALSE(poor.contains("d") || poor.contains("del"));
  EXPECT_EQ(broken["resCode"].integer(), GS_SERVER_ERROR);
  EXPECT_EQ(unknown["resCode"].integer(), GS_UNKNOWN_OPCODE);
  EXPECT_TRUE(server->game().player("1_1")->tree() == before);
  EXPECT_TRUE(server->game().player("1_1")->secret("seed").isNull());
  // The model had been told of -1 gold. Restoring the data isn't enough: the models must be told
  // of the old value too, or later rules would decide by a wrong number.
  EXPECT_EQ(server->game().player("1_1")->world().get<GoldModel>().gold, 100);
}

TEST_F(GameServerTest, ReadAllSecretsIncludesSecretsThatAreNotStoredYet) {
  for (const char* role : {"1_1", "2_1"}) server->game().request(role, kRequestPlayerInfo);
  server->game().player("1_1")->secret("seed") = 5;
  // Merely reading a secret doesn't create it.
  server->game().player("2_1")->secret("seed");
  const std::vector<std::pair<std::string, Value>> expected{{"1_1", 5}};
  // Asked before and after the poll, the answer must be the same, wherever the secret is held at
  // that moment. Player 2_1 has no such secret and is left out instead of being listed with null.
  EXPECT_EQ(server->game().readAllSecrets("seed"), expected);
  server->poll();
  EXPECT_EQ(server->game().readAllSecrets("seed"), expected);
}

TEST_F(GameServerTest, ReadsTheLatestDataOfPlayersWhoAreNotInMemory) {
  GameServer& game = server->game();
  // So many players that the first one doesn't stay in memory.
  for (int i = 0; i < 110; ++i) game.request(std::to_string(i) + "_1", kRequestPlayerInfo);
  // The second round, with 7, would fail if a read still found the 5 of the first round somewhere.
  // Within a round each value is read twice, so the first read mustn't spoil the second.
  for (const int gold : {5, 7}) {
    PlayerData& bob = *game.player("0_1");
    bob.set("player.bag.gold", gold);
    bob.secret("debts") = gold;
    clock.advance(120);
    server->poll();
    for (int i = 0; i < 2; ++i) {
      EXPECT_EQ(game.read("0_1", "player.bag.gold").integer(), gold);
      EXPECT_EQ(game.readSecret("0_1", "debts").integer(), gold);
    }
  }
}

TEST_F(GameServerTest, AFeatureThatFailsKeepsNobodyFromLoggingIn) {
  Log::setSink([](auto, auto, auto) {});
  GameServer& game = server->game();
  game.request("1_1", kRequestPlayerInfo);
  // Writes something and then fails. The test expects `half` to be gone, so the work of a failing
  // feature is undone by itself, while the features registered after it still run.
  const auto fails = [](PlayerData& player) {
    player.set("player.half", 1);
    throw std::runtime_error("a feature's mistake");
  };
  game.onNewDay(fails);
  game.onNewDay([](PlayerData& player) { player.add("player.turned", 1); });
  game.onLogin(fails);
  game.onLogin([](PlayerData& player) { player.add("player.logins", 1); });
  // A whole day later, so the next request begins a new day and runs the functions of onNewDay.
  // Later requests on that day don't, which is why `turned` ends at 1.
  clock.advance(86400);
  for (int i = 0; i < 2; ++i) EXPECT_EQ(game.request("1_1", kRequestPlayerInfo)["resCode"].integer(), 0);
  const Value data = game.request("1_1", kRequestPlayerInfo)["data"]["player"];
  EXPECT_EQ(data["turned"].integer(), 1);
  // Two logins in the loop and one for `data`. Each request kRequestPlayerInfo counts as a login.
  EXPECT_EQ(data["logins"].integer(), 3);
  EXPECT_TRUE(data["half"].isNull());
  Log::setSink({});
}

TEST_F(GameServerTest, AllAnsweredRequestsSurviveAKilledServer) {
  const std::string file = testing::TempDir() + "qel-server-test.db";
  removeDatabase(file);
  start(file);
  server->game().request("1_1", kRequestPlayerInfo);
  server->game().request("1_1", kBuy, json(R"({"price": 10})"));
  server->game().player("1_1")->secret("seed") = 42;
  // Empty maps are easily lost when data is split up for storing. Both the empty `wares` here and
  // the emptied `player.bag.items` below must come back as maps, or the comparison of the trees
  // fails.
  server->game().player("1_1")->set("shop", json(R"({"open": true, "wares": {}})"));
  server->game().player("1_1")->set("player.bag.items", Value::map());
  // The changes since the last request were made outside any request, so no answer has caused them
  // to be stored. This poll does it.
  server->poll();
  const Value before = server->game().player("1_1")->tree();

  // The files as a killed process leaves them: nothing closed or tidied.
  const std::string copy = file + ".killed";
  removeDatabase(copy);
  // The server is still running while its files are copied. Recent changes may be only in the
  // `-wal` file, so the database without it would lack them. SQLite makes its shared index anew
  // from the log.
  for (const char* end : {"", "-wal"}) std::filesystem::copy_file(file + end, copy + end);
  start(copy);
  ASSERT_NE(server->game().player("1_1"), nullptr);
  EXPECT_TRUE(server->game().player("1_1")->tree() == before) << writeJson(server->game().player("1_1")->tree());
  EXPECT_EQ(server->game().player("1_1")->secret("seed").integer(), 42);
  EXPECT_EQ(server->game().player("2_1"), nullptr);
  // The fixture's server has the copy open at this moment, so a second one must refuse to start.
  // Otherwise both would write their own view of the players into one file.
  EXPECT_THROW(LocalServer(clock, testConfig(), testStrings(), {.dataFile = copy, .features = nullptr}),
               std::runtime_error)
      << "one file, two servers";
}

TEST_F(GameServerTest, ANewDayBeginsAtFiveInTheServersTimeZone) {
  const auto days = [&] { return server->game().player("1_1")->at("player.days").integer(); };
  // Monday, 20:00 in the server's zone.
  server->game().request("1_1", kRequestPlayerInfo);
  server->game().request("1_1", kRequestPlayerInfo);
  EXPECT_EQ(days(), 1);
  // 20:00 and 8.9 hours make 04:54, still the old day. Another 0.2 hours make 05:06, and the count
  // goes from 1 to 2.
  clock.advance(8.9 * 3600);
  server->game().request("1_1", kRequestPlayerInfo);
  EXPECT_EQ(days(), 1);
  clock.advance(0.2 * 3600);
  server->game().request("1_1", kRequestPlayerInfo);
  EXPECT_EQ(days(), 2);
}

TEST_F(GameServerTest, AWorldKeepsTheTimeZoneInWhichItWasMade) {
  const std::string file = testing::TempDir() + "qel-zone-test.db";
  removeDatabase(file);
  // Makes a server, notes its zone and lets it go at the end of the call, so the next call can
  // open the same file. The date asked for is that of time 0, midnight UTC, and doesn't depend on
  // the clock: 210 minutes earlier it is 20:30.
  const auto zoneIn = [&](int minutes) {
    LocalServer made(clock, testConfig(), testStrings(), {.dataFile = file, .zoneMinutes = minutes});
    made.game().request("1_1", kRequestPlayerInfo);
    const DateTime date = made.game().player("1_1")->world().get<TimeUtil>().remoteDate(0);
    return made.game().zone() + ", " + std::to_string(date.hour) + ":" + std::to_string(date.min);
  };
  EXPECT_EQ(zoneIn(-210), "-03:30, 20:30");
  // With 60 minutes it would be 1:0. The zone stored in the file wins over the one in the
  // settings, so days don't shift for an existing world.
  EXPECT_EQ(zoneIn(60), "-03:30, 20:30") << "its player has moved";
}

/// A client without screens: only its connection and its login.
struct Player {
  // The same name leads to the same account, because the password is always the same. So a second
  // Player called "ann" is another client of the same role, not another player. The pushes are
  // connected before the link is opened, so that none is missed.
  Player(LocalNetwork& network, LocalServer& server, Clock& clock, std::string_view name) : link(network, clock) {
    const auto login = server.accounts().login(name, "secret");
    role = std::to_string(login->id) + "_1";
    ticket = login->ticket;
    pushes = link.pushed().connect([this](int op, std::string_view body) { pushed.emplace_back(op, json(body)); });
    link.open({"local", 0, role, ticket});
  }
  void ask(int opcode, std::string_view params = "{}") {
    // `errors` gets an entry for each request that ends, `answers` only for those that brought a
    // body. The callback holds `this`, so a Player must stay at its address while a request is
    // under way.
    link.request(opcode, encodeRequest({role, "dev", json(params)}),
                 [this](GameLink::Error error, std::string_view body) {
                   errors.push_back(error);
                   if (!error) answers.push_back(json(body));
                 });
  }
  GameLink link;
  std::string role, ticket;
  std::vector<GameLink::Error> errors;
  std::vector<Value> answers;
  std::vector<std::pair<int, Value>> pushed;
  Connection pushes;
};

class GameLinkTest : public GameServerTest {
 protected:
  // Brings a client in completely: connection, login request and half a second for the answer. So
  // answers[0] is the login and a test's own requests start at answers[1]. The reference stays
  // valid when more players join, since the vector holds pointers, but not after the player is
  // removed from `players`.
  Player& join(std::string_view name) {
    Player& player = *players.emplace_back(std::make_unique<Player>(network, *server, clock, name));
    player.ask(kRequestPlayerInfo);
    run();
    return player;
  }
  // Plays the given time in steps of a thirtieth of a second without really waiting. In each step
  // the network goes first, then the clients, then the server. run(0.05) makes two such steps.
  // Only links in `players` are polled here; a GameLink that a test makes for itself has to get by
  // with the polls of the network and the server.
  void run(double seconds = 0.5) {
    for (const double end = clock.seconds() + seconds; clock.seconds() < end; clock.advance(1.0 / 30)) {
      network.poll();
      for (const auto& player : players) player->link.poll();
      server->poll();
    }
  }
  double gold(const Player& player) { return server->game().player(player.role)->at("player.bag.gold").number(); }

  // Belongs to the server that the fixture's constructor made. A test that calls start() again
  // must make its own network for the new server.
  LocalNetwork network{*server};
  std::vector<std::unique_ptr<Player>> players;
};

TEST_F(GameLinkTest, EachRequestRunsOnceWhenTheConnectionBreaks) {
  Player& ann = join("ann");
  EXPECT_EQ(ann.answers.size(), 1u);
  EXPECT_EQ(ann.link.zone(), "+08:00");
  EXPECT_EQ(ann.link.serverOffset(), 0);

  // The server carries out the request, but the connection breaks before the answer arrives. The answer that comes
  // later must include changes made since.
  whileBuying = [&] {
    network.breakConnections();
    whileBuying = nullptr;
  };
  ann.ask(kBuy, R"({"price": 10})");
  run(0.1);
  EXPECT_EQ(ann.answers.size(), 1u);
  EXPECT_EQ(ann.link.state(), GameLink::State::Repairing);
  // Asked while the link is being repaired, so it has to wait. Gold goes from 100 to 90 by the
  // first request, is then set to 50, and falls to 30 when this one runs.
  ann.ask(kBuy, R"({"price": 20})");
  server->game().player(ann.role)->set("player.bag.gold", 50);
  run(3);

  ASSERT_EQ(ann.answers.size(), 3u);
  // Two requests, two runs. The first was not carried out again after the repair: its answer was
  // kept, and only the changes in `d` were brought up to date.
  EXPECT_EQ(bought, 2);
  EXPECT_EQ(ann.answers[1]["data"]["hats"].integer(), 1);
  EXPECT_EQ(ann.answers[1]["d"]["player"]["bag"]["gold"].integer(), 50) << "as it is now, not as it was";
  EXPECT_EQ(gold(ann), 30);

  // Even ten minutes without a network don't make the client give up. The request stays with the
  // link and is carried out once when the server can be reached again: 30 - 5 = 25.
  network.setReachable(false);
  ann.ask(kBuy, R"({"price": 5})");
  run(600);
  EXPECT_EQ(ann.link.state(), GameLink::State::Repairing);
  network.setReachable(true);
  run(10);
  EXPECT_EQ(ann.answers.size(), 4u);
  EXPECT_EQ(gold(ann), 25);

  network.setReachable(false);
  ann.ask(kBuy, R"({"price": 5})");
  // Closing the link ends the waiting. A request without an answer is then reported as lost, so
  // its callback runs in any case.
  ann.link.close();
  run();
  EXPECT_EQ(ann.errors.back(), GameLink::kLost);
}

TEST_F(GameLinkTest, ALoginThatChangesNothingSurvivesABrokenConnection) {
  // Only the first login makes a player. The later ones find everything in place and change
  // nothing, and it is the last client, the one that still holds the role, whose connection must
  // be repaired.
  for (int i = 0; i < 3; ++i) join("ann");
  network.breakConnections();
  run(3);
  EXPECT_EQ(players.back()->link.state(), GameLink::State::Open);
}

TEST_F(GameLinkTest, ARefusedLoginCanBeRepeatedAfterABrokenConnection) {
  Log::setSink([](auto, auto, auto) {});
  bool fails = true;
  server->game().onNewPlayer([&](PlayerData&) {
    // Throws at the first call only. A player who is only half made can't be let in, so here a
    // failure refuses the login, unlike one in onLogin or onNewDay.
    if (std::exchange(fails, false)) throw std::runtime_error("a feature's mistake");
  });
  Player& ann = join("ann");
  EXPECT_EQ(ann.answers.at(0)["resCode"].integer(), GS_SERVER_ERROR);
  network.breakConnections();
  run(3);
  // The refusal concerned the request, not the connection. The link is repaired as usual, and the
  // same client may try the login again.
  EXPECT_EQ(ann.link.state(), GameLink::State::Open);
  ann.ask(kRequestPlayerInfo);
  run();
  EXPECT_EQ(ann.answers.at(1)["resCode"].integer(), GS_SUCCESS);
  Log::setSink({});
}

TEST_F(GameLinkTest, ManyRequestsAtOnceRunOnceEach) {
  Player& ann = join("ann");
  whileBuying = [&] {
    // Breaks the connection in the middle of a request, once near the start and once when many
    // answers are already behind it. Both sides must then agree on which of the 150 requests have
    // run and which answers are still owed.
    if (bought == 1 || bought == 90) network.breakConnections();
  };
  for (int i = 0; i < 150; ++i) ann.ask(kBuy, R"({"price": 0})");
  run(20);
  EXPECT_EQ(ann.answers.size(), 151u);
  EXPECT_EQ(bought, 150);
}

TEST_F(GameLinkTest, AClientCanNotReconnectAfterAnotherOneHasPlayed) {
  Log::setSink([](auto, auto, auto) {});
  Player& ann = join("ann");
  network.setReachable(false);
  run();
  network.setReachable(true);
  GameLink second(network, clock);
  // Opened before Ann's link is polled again, so the second client takes the role while hers is
  // still being repaired. When she returns, resuming her old connection would show her a state
  // without the other client's changes, so she is refused with GS_KickOut.
  second.open({"local", 0, ann.role, ann.ticket});
  bool entered = false;
  second.request(kRequestPlayerInfo, encodeRequest({ann.role, "dev", Value::map()}),
                 [&](GameLink::Error, std::string_view) { entered = true; });
  run(10);
  EXPECT_TRUE(entered);
  EXPECT_EQ(second.state(), GameLink::State::Open);
  EXPECT_EQ(ann.link.state(), GameLink::State::Lost);
  EXPECT_EQ(ann.link.refusal(), GS_KickOut);
  Log::setSink({});
}

TEST_F(GameLinkTest, PlayersLearnByPushWhatOthersHaveChanged) {
  Player& ann = join("ann");
  Player& bob = join("bob");
  ann.ask(kGive, R"({"to": ")" + bob.role + R"(", "gold": 25})");
  run();
  EXPECT_EQ(ann.answers[1]["d"]["player"]["bag"]["gold"].integer(), 75);
  // The change of data comes first and the message second, so the client already knows the new
  // gold, 100 + 25, when it handles message 1234.
  ASSERT_EQ(bob.pushed.size(), 2u);
  EXPECT_EQ(bob.pushed[0].first, kPushPlayerData);
  EXPECT_EQ(bob.pushed[0].second["d"]["player"]["bag"]["gold"].integer(), 125);
  EXPECT_EQ(bob.pushed[1].second["from"].text(), ann.role);

  // Removing the player destroys the object behind `bob`, so its role is copied first.
  const std::string role = bob.role;
  players.pop_back();
  run();
  EXPECT_FALSE(server->game().player(role)->online());
  ann.ask(kGive, R"({"to": ")" + role + R"(", "gold": 25})");
  run();
  Player& again = join("bob");
  run();
  EXPECT_EQ(again.answers[0]["data"]["player"]["bag"]["gold"].integer(), 150);
  // The second gift came while Bob was away. His login already has 125 + 25 = 150 gold, so no push
  // of changes is needed. The message 1234 isn't part of the data and has waited for him.
  ASSERT_EQ(again.pushed.size(), 1u) << "the whole data tells the rest";
  EXPECT_EQ(again.pushed[0].first, 1234);
}

TEST_F(GameLinkTest, MessagesOfTellReachOnlyPlayersWhoAreConnectedNow) {
  Player& ann = join("ann");
  Player& bob = join("bob");
  ann.link.tell(kWave, R"({"hand": "left"})");
  run(0.1);
  ASSERT_EQ(bob.pushed.size(), 1u);
  EXPECT_EQ(writeJson(bob.pushed[0].second), R"({"from":")" + ann.role + R"(","hand":"left"})");
  ASSERT_EQ(ann.pushed.size(), 2u) << "her own wave, and what changed with it";

  ann.ask(kShout, R"({"refuse": true})");
  run(0.1);
  EXPECT_EQ(bob.pushed.size(), 1u) << "what was refused never happened";
  ann.ask(kShout);
  run(0.1);
  EXPECT_EQ(bob.pushed.size(), 2u);

  network.breakConnections();
  // A message of tell() isn't kept while the connection is broken, so `waves` stays at 1. The
  // request after it is kept and runs after the repair. Whether Bob is back by then is open, hence
  // at most 3 messages and not exactly 3.
  ann.link.tell(kWave, "{}");
  ann.ask(kShout);
  run(3);
  EXPECT_EQ(bob.link.state(), GameLink::State::Open);
  EXPECT_EQ(server->game().player(ann.role)->at("player.waves").integer(), 1) << "too late is never";
  EXPECT_LE(bob.pushed.size(), 3u);
}

/// More players than the server serves in one poll.
TEST_F(GameLinkTest, ManyPlayersGetAllMessagesInOrderAndTheNewDay) {
  for (int i = 0; i < 130; ++i) join("guest" + std::to_string(i));
  run(1);
  for (const auto& one : players) one->pushed.clear();
  for (const char* hand : {"left", "right"})
    players.front()->link.tell(kWave, R"({"hand": ")" + std::string(hand) + R"("})");
  run(1);
  for (const auto& one : players) {
    std::string heard;
    // The first player also gets a push about his own `waves`. It has no `hand` and adds nothing
    // to the text, so the same comparison fits all players.
    for (const auto& [op, data] : one->pushed) heard += data["hand"].text();
    EXPECT_EQ(heard, "leftright");
  }

  int visits = 0;
  server->game().forEverybody([&](PlayerData& player) {
    // One visit of the 130 fails, so 129 players are marked. The failure mustn't end the round for
    // those who come after.
    if (++visits == 3) throw std::runtime_error("somebody's broken data");
    player.set("player.visited", 1);
  });
  clock.advance(24 * 3600);
  Log::setSink([](auto, auto, auto) {});
  run(3);
  Log::setSink({});
  int visited = 0;
  for (const auto& one : players) {
    const PlayerData& player = *server->game().player(one->role);
    visited += player.at("player.visited").asInt();
    // Nobody sends a request after the clock has moved. The second day must reach all players by
    // the server's own polls, even the one whose visit failed.
    EXPECT_EQ(player.at("player.days").integer(), 2);
  }
  EXPECT_EQ(visited, 129);
}

TEST_F(GameLinkTest, PushesWaitForAPlayerWhoIsAwayWhileOthersGetMany) {
  Player& ann = join("ann");
  Player& bob = join("bob");
  const std::string away = join("cat").role;
  players.pop_back();
  run();
  const auto give = [&](const std::string& to) {
    // A gift of 0 gold changes no data, so each gift causes exactly one push, the message 1234.
    ann.ask(kGive, R"({"to": ")" + to + R"(", "gold": 0})");
    run(0.05);
  };
  give(away);
  // Far more messages than the server keeps for one player. If they shared one store with those
  // for the absent player, his first message would be pushed out before he returns.
  for (int i = 0; i < 250; ++i) give(bob.role);
  give(away);
  EXPECT_EQ(bob.pushed.size(), 250u);
  Player& cat = join("cat");
  run();
  EXPECT_EQ(cat.pushed.size(), 2u);
}

TEST_F(GameLinkTest, AClientThatReconnectsMissesNoChange) {
  Player& bob = join("bob");
  // Cuts the line, does the work 250 times and lets the client reconnect. The list is cleared once
  // the line is cut, so it then holds only what the repair brings. A poll after each piece of work
  // makes each one a separate piece of news.
  const auto whileAway = [&](const std::function<void(PlayerData&)>& work) {
    network.setReachable(false);
    run(0.1);
    bob.pushed.clear();
    for (int i = 0; i < 250; ++i) {
      work(*server->game().player(bob.role));
      server->poll();
    }
    network.setReachable(true);
    run(10);
  };
  server->game().player(bob.role)->set("player.bag.gold", 3700);
  run();
  whileAway([](PlayerData& player) {
    // True only in the first round. The items are removed and set again in one step, so the client
    // must hear of both: without `del` it would merge the new lamp into the old items and keep the
    // rope.
    if (player.at("player.bag.gold").integer() == 3700) {
      player.add("player.bag.gold", 1);
      player.remove("player.bag.items");
      player.set("player.bag.items", json(R"({"lamp": {"count": 1}})"));
    }
    player.push(1234, Value::map());
  });
  // One change of data and 200 of the 250 messages. Messages may be dropped from the oldest on,
  // but the change of data, although older than all of them, is still there.
  ASSERT_EQ(bob.pushed.size(), 201u) << "the oldest news go";
  EXPECT_EQ(
      writeJson(bob.pushed[0].second),
      R"({"d":{"player":{"bag":{"gold":3701,"items":{"lamp":{"count":1}}}}},"del":{"player":{"bag":{"items":"1"}}}})");

  whileAway([](PlayerData& player) { player.add("player.bag.gold", 1); });
  EXPECT_EQ(bob.link.state(), GameLink::State::Lost);
  EXPECT_EQ(bob.link.refusal(), GS_NOT_LOGGED_IN) << "too much for him, so he gets everything anew";
  // Here each of the 250 rounds changed data, which can't be dropped without leaving the client
  // wrong. So it is sent back to a full login, which shows 3701 + 250 = 3951.
  EXPECT_EQ(join("bob").answers[0]["data"]["player"]["bag"]["gold"].integer(), 3951);
}

TEST_F(GameLinkTest, ARoleOpensOnlyToItsAccountAndToOneClient) {
  Player& ann = join("ann");
  GameLink thief(network, clock), nobody(network, clock), second(network, clock);
  // A valid ticket, but of another account. Knowing the role isn't enough, and such attempts
  // mustn't disturb the client who is playing.
  thief.open({"local", 0, ann.role, server->accounts().login("bob", "secret")->ticket});
  nobody.open({"local", 0, ann.role, ""});
  run();
  EXPECT_EQ(thief.state(), GameLink::State::Lost);
  EXPECT_EQ(nobody.state(), GameLink::State::Lost);
  EXPECT_EQ(ann.link.state(), GameLink::State::Open);

  // With the right ticket the newer client wins and the older one loses its connection.
  second.open({"local", 0, ann.role, ann.ticket});
  run();
  EXPECT_EQ(second.state(), GameLink::State::Open);
  EXPECT_EQ(ann.link.state(), GameLink::State::Lost);
}

TEST_F(GameLinkTest, OnePlayersDamagedDataStopsNobodyElse) {
  Log::setSink([](auto, auto, auto) {});
  const std::string file = testing::TempDir() + "qel-broken-test.db";
  removeDatabase(file);
  start(file);
  // 1001 is the number of the first account on a new server. So the player made here is the one
  // whom Ann gets below, when she logs in before Bob.
  server->game().request("1001_1", kRequestPlayerInfo);
  server.reset();
  // Leaves a text that isn't complete JSON. The server was ended first, so that the file is free
  // and the damage isn't covered by data in memory.
  Database(file).run("UPDATE branch SET content = '{' WHERE role = '1001_1'");
  start(file);
  // The fixture's network and run() belong to the first server, which is gone. So this test has
  // its own lines and plays one second by hand.
  LocalNetwork lines(*server);
  Player ann(lines, *server, clock, "ann"), bob(lines, *server, clock, "bob");
  ann.ask(kRequestPlayerInfo);
  bob.ask(kRequestPlayerInfo);
  for (int i = 0; i < 30; ++i, clock.advance(1.0 / 30)) lines.poll(), ann.link.poll(), bob.link.poll(), server->poll();
  EXPECT_EQ(ann.link.state(), GameLink::State::Lost);
  EXPECT_EQ(bob.answers.size(), 1u);
  Log::setSink({});
}

TEST_F(GameLinkTest, RequestsBeforeTheLoginAreRefused) {
  join("ann");
  Player& again = *players.emplace_back(std::make_unique<Player>(network, *server, clock, "ann"));
  // The connection is open and the ticket is valid, and the player exists on the server. Still,
  // each new client has to ask for the player's data first, because changes mean nothing to a
  // client without the data they apply to.
  again.ask(kBuy);
  run();
  ASSERT_EQ(again.answers.size(), 1u);
  EXPECT_EQ(again.answers[0]["resCode"].integer(), GS_NOT_LOGGED_IN);
  EXPECT_EQ(bought, 0);
}

TEST_F(GameLinkTest, NonsenseGetsAnErrorAndHarmsNobody) {
  Log::setSink([](auto, auto, auto) {});
  Player& ann = join("ann");
  const auto answerTo = [&](std::string payload) {
    std::string answer;
    ann.link.request(kBuy, std::move(payload), [&](auto, std::string_view body) { answer = body; });
    run(0.1);
    return json(answer)["resCode"].integer();
  };
  EXPECT_EQ(answerTo(""), GS_BAD_REQUEST);
  EXPECT_EQ(answerTo("\x01\xFFtoo short"), GS_BAD_REQUEST);
  // A proper request with one character too many. The one after it is well formed but names a role
  // other than that of the connection.
  EXPECT_EQ(answerTo(encodeRequest({ann.role, "dev", {}}) + "}"), GS_BAD_REQUEST);
  EXPECT_EQ(answerTo(encodeRequest({"1_1", "dev", {}})), GS_NOT_LOGGED_IN);

  // Sent over a bare connection, without a GameLink that would put them into proper form. The
  // lengths are given because the texts contain zero bytes, at which a string_view made from a
  // literal alone would end.
  for (const std::string_view message :
       {std::string_view(""), std::string_view("H"), std::string_view("R\0\0\0\1\0\0\0\1{}", 11),
        std::string_view("H\0\0\0\0\0\0\0\0[[[", 12)}) {
    const auto stranger = network.connect("local", 0);
    bool lost = false;
    const Connection opened = stranger->opened().connect([&] { stranger->send(message); });
    const Connection gone = stranger->lost().connect([&] { lost = true; });
    run(0.2);
    EXPECT_TRUE(lost);
  }
  Log::setSink({});
  EXPECT_EQ(bought, 0);
  EXPECT_EQ(ann.link.state(), GameLink::State::Open);
}

TEST_F(GameLinkTest, TheLoginServiceLogsInAndRefusesBadRequests) {
  const auto ask = [&](std::string method, std::string path, std::string body = {}) {
    HttpAnswer answer;
    HttpRequest request;
    request.url = "http://local" + path;
    request.method = std::move(method);
    request.body = std::move(body);
    // The Connection is held until run() has brought the answer. The callback writes into a local
    // variable, so the answer must arrive before the function returns.
    const Connection call = network.request(request, [&](const HttpAnswer& got) { answer = got; });
    run(0.1);
    return answer;
  };
  EXPECT_EQ(json(ask("GET", "/version?version=dev").body)["data"]["webApiRoot"].text(), "http://local");
  // With `onlyKnown` an unknown name is reported and no account is made. The next login proves it:
  // it succeeds with a different password and gets 1001, the first number.
  const auto slip = ask("POST", "/login", R"({"account": "cleo", "password": "mine", "onlyKnown": true})");
  EXPECT_EQ(json(slip.body), Value::map({{"isNew", true}})) << "and the name is still to be had";
  const Value login = json(ask("POST", "/login", R"({"account": "cleo", "password": "owl"})").body);
  EXPECT_EQ(login["uid"].integer(), 1001);
  EXPECT_EQ(login["sec_list"].at(0)["recommend"].integer(), 1);
  EXPECT_EQ(server->accounts().owner(login["ticket"].text()), 1001);

  EXPECT_EQ(ask("POST", "/login", R"({"account": "cleo", "password": "cat"})").status, 403);
  EXPECT_EQ(ask("POST", "/login", R"({"account": "", "password": "cat"})").status, 403);
  std::string verse;
  // Each of these letters takes two bytes in UTF-8, so the password has 128 bytes but only 64
  // letters.
  for (int letter = 0; letter < 64; ++letter) verse += "ж";
  const auto visit = [&] { return writeJson(Value::map({{"account", "dasha"}, {"password", verse}})); };
  EXPECT_EQ(ask("POST", "/login", visit()).status, 200) << "as many letters as the field takes, in any alphabet";
  verse += "ж";
  EXPECT_EQ(ask("POST", "/login", visit()).status, 403);
  EXPECT_EQ(ask("POST", "/login", "{").status, 400);
  EXPECT_EQ(ask("GET", "/files/../../etc/passwd").status, 404);
  network.setReachable(false);
  EXPECT_FALSE(ask("GET", "/version").error.empty());

  clock.advance(31 * 24 * 3600);
  EXPECT_FALSE(server->accounts().owner(login["ticket"].text())) << "a ticket ends";
}

TEST(GameServer, RefusesDataThatANewerProgramHasWritten) {
  const std::string file = testing::TempDir() + "qel-newer-test.db";
  removeDatabase(file);
  ManualClock clock;
  const ServerSettings settings{.dataFile = file, .features = nullptr};
  // The first start creates the file, the second shows that data of the program's own edition is
  // accepted. So the refusal below comes from the raised number alone.
  for (int starts = 0; starts < 2; ++starts) LocalServer(clock, testConfig(), testStrings(), settings).poll();
  Database(file).run("UPDATE secret SET content = content + 1 WHERE name = 'core.edition'");
  try {
    const LocalServer server(clock, testConfig(), testStrings(), settings);
    ADD_FAILURE() << "it would write into it";
  } catch (const DatabaseError& error) {
    EXPECT_EQ(error.reason, DatabaseError::kNewer);
  }
  removeDatabase(file);
}

/// A file system of SQLite in which files are opened by the function given here.
class BadDisk {
 public:
  // Copies SQLite's usual file system and replaces how it opens files. It is registered as the
  // default, so a Database uses it without knowing. The reported system error is ENOSPC, which is
  // how a full disk can be told from other failures.
  explicit BadDisk(decltype(sqlite3_vfs::xOpen) open) : _bad(*whole()) {
    _bad.zName = "bad";
    _bad.xOpen = open;
    _bad.xGetLastError = [](sqlite3_vfs*, int, char*) { return ENOSPC; };
    sqlite3_vfs_register(&_bad, 1);
  }
  ~BadDisk() { sqlite3_vfs_unregister(&_bad); }
  // SQLite keeps a pointer to `_bad` while it is registered, so the object must stay where it is.
  BadDisk(const BadDisk&) = delete;

  static sqlite3_vfs* whole() {
    // Found once and kept. The constructor calls this before it registers its own file system;
    // asked later, SQLite would name the bad one as the default, and opening a file would call
    // itself without end.
    static sqlite3_vfs* const whole = sqlite3_vfs_find(nullptr);
    return whole;
  }

 private:
  sqlite3_vfs _bad;
};

/// Simulates a full disk: the log beside the database can't be created.
int openFull(sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* opened) {
  sqlite3_vfs* const disk = BadDisk::whole();
  // SQLite passes no name for temporary files. These and all files except the log are opened by
  // the usual file system.
  if (!name || !std::string_view(name).ends_with("-wal")) return disk->xOpen(disk, name, file, flags, opened);
  // Null tells SQLite that the file was never opened, so it doesn't try to close it.
  file->pMethods = nullptr;
  return SQLITE_IOERR;
}

/// Simulates a disk that fails to store what is written to the database file, and reports the error.
int openLossy(sqlite3_vfs*, const char* name, sqlite3_file* file, int flags, int* opened) {
  sqlite3_vfs* const disk = BadDisk::whole();
  const int result = disk->xOpen(disk, name, file, flags, opened);
  // Only the database file itself gets the fault. The log is still stored properly, so what has
  // been committed can be found there.
  if (result != SQLITE_OK || !(flags & SQLITE_OPEN_MAIN_DB)) return result;
  // SQLite uses this table as long as the file is open, so it must outlive the function. It is a
  // copy because the original serves all other files as well.
  static sqlite3_io_methods lossy;
  lossy = *file->pMethods;
  lossy.xSync = [](sqlite3_file*, int) { return SQLITE_IOERR_FSYNC; };
  file->pMethods = &lossy;
  return result;
}

TEST(Database, TellsAFullDiskFromADamagedFile) {
  const std::string file = testing::TempDir() + "qel-full-test.db";
  removeDatabase(file);
  const auto reason = [&] {
    try {
      Database database(file);
      return -1;
    } catch (const DatabaseError& error) {
      return static_cast<int>(error.reason);
    }
  };
  EXPECT_EQ(reason(), -1);
  {
    const BadDisk disk(openFull);
    EXPECT_EQ(reason(), DatabaseError::kFull);
  }
  // The bad disk is unregistered by now. The same file opens again, so the failed attempt was
  // neither taken for damage nor allowed to change the file.
  EXPECT_EQ(reason(), -1) << "and it was left as it is";
  ASSERT_TRUE(writeFile(file, std::string(20'000, 'x')));
  EXPECT_EQ(reason(), DatabaseError::kDamaged);
}

/// A disk reports lost data only once, so the server must end. If it went on, it would overwrite the log, which is the
/// only place where the data still is.
TEST(Database, EndsTheServerWhenADiskLosesDataAndRestoresItAtTheNextStart) {
  const std::string file = testing::TempDir() + "qel-lossy-test.db";
  removeDatabase(file);
  Database(file).run("CREATE TABLE kept (number)");
  // The child process then starts the test program afresh instead of continuing as a copy of this
  // one, which would lack its other threads. It runs the lines above again and so begins with the
  // same empty table.
  GTEST_FLAG_SET(death_test_style, "threadsafe");
  const auto play = [&] {
    const BadDisk disk(openLossy);
    Database database(file);
    database.run("INSERT INTO kept VALUES (7)");
    // While somebody reads, SQLite doesn't copy the whole log. Otherwise it would notice the fault by itself.
    sqlite3* reader = nullptr;
    sqlite3_open(file.c_str(), &reader);
    sqlite3_exec(reader, "BEGIN; SELECT * FROM kept", nullptr, nullptr, nullptr);
    database.run("INSERT INTO kept VALUES (8)");
    // Gives the server time to meet the fault outside the calls made here. If the process didn't
    // end itself within this minute, play() would return and the test would fail.
    std::this_thread::sleep_for(std::chrono::minutes(1));
  };
  EXPECT_EXIT(play(), testing::ExitedWithCode(EXIT_FAILURE), "the disk has lost some");
  // The bad disk existed only in the child process. Here the file is opened on the usual one, and
  // 7 + 8 = 15 shows that both rows came back from the log.
  EXPECT_EQ(Database(file).query("SELECT sum(number) FROM kept")[0][0], "15");
}

/// While a backup still reads, SQLite remembers that the whole log has been copied. The next start must not rely on
/// that.
TEST(Database, RestoresLostDataEvenWhenItStartsDuringABackup) {
  const std::string file = testing::TempDir() + "qel-mended-test.db", before = file + ".before";
  removeDatabase(file);
  Database(file).run("CREATE TABLE kept (number)");
  std::filesystem::copy_file(file, before, std::filesystem::copy_options::overwrite_existing);
  sqlite3* backup = nullptr;
  {
    Database database(file);
    database.run("INSERT INTO kept VALUES (7)");
    sqlite3_open(file.c_str(), &backup);
    // The checkpoint copies the log into the database file, and the open transaction then keeps
    // the connection reading. As it isn't closed with the Database, SQLite doesn't remove the log,
    // which a last connection does when it closes.
    sqlite3_exec(backup, "PRAGMA wal_checkpoint; BEGIN; SELECT * FROM kept", nullptr, nullptr, nullptr);
  }
  ASSERT_NE(readFile(file), readFile(before)) << "it was copied";
  // Puts back the file from before the copying, as if the disk had lost what it was given. The 7
  // is now only in the log, although SQLite has noted it as copied.
  std::filesystem::copy_file(before, file, std::filesystem::copy_options::overwrite_existing);
  {
    Database database(file);
    // If the start trusted that note, this row could be written over the log's beginning and the 7
    // would be lost. The sum 15 needs both.
    database.run("INSERT INTO kept VALUES (8)");
    sqlite3_close(backup);
  }
  EXPECT_EQ(Database(file).query("SELECT sum(number) FROM kept")[0][0], "15");
}

TEST(LoginService, OnADeviceItListsPlayersAndSurvivesAFullDisk) {
  ManualClock clock;
  const std::string file = testing::TempDir() + "qel-device-test.db";
  removeDatabase(file);
  const auto ask = [](LocalServer& server, std::string url, std::string body = {}) {
    HttpAnswer answer;
    HttpRequest request;
    request.url = std::move(url);
    request.method = body.empty() ? "GET" : "POST";
    request.body = std::move(body);
    // Asks the server directly, without a network or polls, so the answer must be given before
    // this call returns.
    server.answer(request, [&](const HttpAnswer& got) { answer = got; });
    return answer;
  };
  const auto settings = [&](bool onDevice) {
    return ServerSettings{.dataFile = file, .passwordCost = 4, .onDevice = onDevice, .features = nullptr};
  };
  {
    LocalServer server(clock, testConfig(), testStrings(), settings(true));
    for (const char* name : {"ann", "bob", "cat", "ann"}) {
      EXPECT_EQ(ask(server, "/login", R"({"account": ")" + std::string(name) + "\"}").status, 200);
      clock.advance(60);
    }
    // Logins come a minute apart, and Ann's second is the latest. The list is ordered by the last
    // login, newest first, and names each player once.
    EXPECT_EQ(writeJson(json(ask(server, "/version").body)["data"]["players"]), R"(["ann","cat","bob"])");

    // From here on every write fails, as on a full disk.
    Log::setSink([](auto, auto, auto) {});
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    // A write beyond the limit normally ends the process with this signal. When it is ignored, the
    // write merely returns an error, as it does on a full disk.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit none = before;
    // Only the soft limit is lowered, because a process without special rights can't raise the
    // hard one again. It holds for the whole process, so it is lifted before anything else is
    // checked or logged.
    none.rlim_cur = 0;
    setrlimit(RLIMIT_FSIZE, &none);
    const int status = ask(server, "/login", R"({"account": "dan"})").status;
    setrlimit(RLIMIT_FSIZE, &before);
    Log::setSink({});
    EXPECT_GE(status, 500);
    EXPECT_EQ(ask(server, "/login", R"({"account": "dan"})").status, 200) << "as soon as there is room";
  }
  LocalServer server(clock, testConfig(), testStrings(), settings(false));
  EXPECT_TRUE(json(ask(server, "/version").body)["data"]["players"].isNull()) << "that is nobody else's business";
}

TEST(LoginService, OffersFilesOnlyToProgramsOfItsEdition) {
  const std::string files = testing::TempDir() + "qel-offered-files";
  std::filesystem::create_directories(files + "/assets/whole");
  // Writes the two edition marks of the offered files. If they differ, the files are not a
  // complete set.
  const auto offer = [&](int edition, int last) {
    writeFile(files + "/assets/edition", std::to_string(edition) + "\n");
    writeFile(files + "/assets/whole/edition", std::to_string(last) + "\n");
  };
  ManualClock clock;
  ServerSettings settings{.files = files, .features = nullptr};
  settings.assetVersion = 8;
  offer(kEdition, kEdition);
  // Editors leave such files beside a table that is being edited. The server must ignore them.
  for (const char* left : {"/assets/Item.json~", "/assets/whole/.Item.json.swp"}) writeFile(files + left, "{");
  LocalServer server(clock, testConfig(), testStrings(), settings);
  const struct {
    std::string asked, says;
  } programs[] = {{"/version?version=7&edition=" + std::to_string(kEdition), ""},
                  // A program from before editions were counted.
                  {"/version?version=7", "a newer Lampside than yours"},
                  {"/version?version=dev&edition=0", "a newer Lampside than yours"},
                  {"/version?lastedition=" + std::to_string(kEdition), "a newer Lampside than yours"},
                  {"/version?version=7&edition=" + std::to_string(kEdition + 1), "an earlier Lampside than yours"}};
  // An empty `says` marks the one program that is served: it gets two entries in `files` and no
  // `maintain`. All others get a `maintain` text that says which side is newer, and nothing to
  // load.
  for (const auto& [asked, says] : programs)
    server.answer({.url = "http://local" + asked}, [&](const HttpAnswer& answer) {
      const Value data = json(answer.body)["data"];
      EXPECT_EQ(data.contains("maintain"), !says.empty()) << asked;
      EXPECT_NE(data["maintain"].text().find(says), std::string::npos) << asked;
      EXPECT_EQ(data["update"]["edition"].integer(), says.empty() ? kEdition : 0) << asked;
      EXPECT_EQ(data["update"]["files"].size(), says.empty() ? 2u : 0u) << asked;
    });
  const auto refuses = [&] {
    EXPECT_THROW(LocalServer(clock, testConfig(), testStrings(), settings), std::runtime_error);
  };
  // The files belong to another edition, or only half of them have been copied.
  for (const int edition : {kEdition - 1, kEdition}) {
    offer(edition, kEdition - 1);
    refuses();
  }
  offer(kEdition, kEdition);
  // The editions are right again, so the refusal can only come from this table, which has a comma
  // after its end.
  writeFile(files + "/assets/figure.json", "{},");
  refuses();
  // The folder keeps its name from run to run. If the broken table stayed, the next run couldn't
  // start its first server.
  std::filesystem::remove(files + "/assets/figure.json");
}

}  // namespace
}  // namespace qel
