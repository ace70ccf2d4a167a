/*
 * Runs the real server program as a child process and talks to it through sockets, to test what a
 * server inside the test can't show: sudden ends, command line options and crowds of connections.
 * ServerProcess starts and ends the program and learns its port from its first line of output. The
 * fixture prepares a database file, starts the server on it, and offers players whose links move
 * only while pollUntil() runs. The file and the port outlive a restart, so clients can go on with
 * the new process.
 */
#include <arpa/inet.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <filesystem>

#include "ListeningSocket.h"
#include "TestServer.h"
#include "engine/net/GameLink.h"
#include "engine/net/SocketNetwork.h"
#include "protocol/Frame.h"
#include "protocol/develop.h"
#include "support/DatabaseFile.h"

namespace qel {
namespace {

using namespace protocol::develop;

/// qel-server as a process of its own, which can be killed at any moment.
class ServerProcess {
 public:
  explicit ServerProcess(std::string file) : _file(std::move(file)) { start(); }
  ~ServerProcess() { kill(); }

  /// Starts on the port that the server had before.
  void start(const char* host = "127.0.0.1") {
    // The server's output goes through this pipe, so that start() can wait for the line that says
    // it is listening.
    int words[2];
    ASSERT_EQ(pipe(words), 0);
    _process = fork();
    if (_process == 0) {
      dup2(words[1], STDOUT_FILENO);
      close(words[0]);
      // Without the limit for each account, because these tests send more requests at once than it allows on a slow
      // machine.
      execl(QEL_SERVER, QEL_SERVER, "--port", std::to_string(port).c_str(), "--data", _file.c_str(), "--share", "0",
            "--host", host, nullptr);
      // Reached only if the program couldn't be started. _exit() leaves at once, without running
      // the test's own cleanup a second time in the child.
      _exit(127);
    }
    // The parent has to give up its writing end. Otherwise a server that dies early would never
    // bring the end of the file, and the reading below would wait forever.
    close(words[1]);
    std::FILE* said = fdopen(words[0], "r");
    // Waits until the server can be reached. The first start passes port 0 and gets a free one;
    // its number is stored and passed again at later starts. Six characters and the final zero
    // just fill `zone`.
    ASSERT_EQ(std::fscanf(said, "Listening on 127.0.0.1:%d in a world at %6s", &port, zone), 2);
    std::fclose(said);
  }
  void kill() { end(SIGKILL); }
  /// Ends the process with a signal. Returns the status of waitpid(): 0 for a clean end.
  int end(int signal) {
    int status = 0;
    if (_process <= 0) return status;
    ::kill(_process, signal);
    // Forgets the process before waiting, so that a second call, such as the one from the
    // destructor, does nothing. Waiting also makes sure that the old server is gone before another
    // one uses its port and file.
    waitpid(std::exchange(_process, 0), &status, 0);
    return status;
  }
  int port = 0;
  // The time zone of the server's world, such as "+05:45".
  char zone[7] = "";

 private:
  std::string _file;
  pid_t _process = 0;
};

/// Two accounts with many items to sell, and a server that both reach by sockets.
class ServerProcessTest : public testing::Test {
 protected:
  // How many pieces of IM_CocoaExp each account has.
  static constexpr int kCocoas = 99'000;
  // The gold that a player gets for selling one of them.
  static constexpr int kGold = 25;

  ServerProcessTest() {
    removeDatabase(file);
    {
      // The data begins today. Otherwise the server would first compute all days since, and its clients would give up.
      ManualClock time(clock.wallMillis());
      // This server inside the test writes the accounts and items into the file. It lives in a
      // block of its own, so it has let go of the file before the process opens it.
      LocalServer before(time, _config, _strings, {.dataFile = file, .passwordCost = 4});
      // A request that exists only here; it hands out the items to sell.
      before.game().handle(59999, [](Request request) -> Answer {
        return give(request.player, Amounts{{"IM_CocoaExp", kCocoas}});
      });
      for (const char* name : {"ann", "bob"}) {
        const std::string role = std::to_string(before.accounts().login(name, "owl")->id) + "_1";
        EXPECT_EQ(before.game().request(role, 59999)["resCode"].integer(), GS_SUCCESS);
      }
    }
    server = std::make_unique<ServerProcess>(file);
  }

  // The callback of a request keeps `this`, so a Player must not move. That is why `players` holds
  // pointers, which also keeps references from join() valid when more join.
  struct Player {
    Player(SocketNetwork& network, const Clock& clock) : link(network, clock) {}
    void ask(int opcode, const char* params) {
      link.request(opcode, encodeRequest({role, "dev", parseJson(params).value}),
                   [this](GameLink::Error error, std::string_view body) {
                     EXPECT_EQ(error, GameLink::kNoError);
                     answer = parseJson(body).value;
                     ++answers;
                     // An answer without a code reads as -1 and doesn't count as granted.
                     good += answer["resCode"].integer(-1) == GS_SUCCESS;
                   });
      ++asked;
    }
    GameLink link;
    std::string role, ticket;
    Value answer;
    // How many requests were sent, how many were answered, and how many of these were granted.
    int asked = 0, answers = 0, good = 0;
  };

  // Nothing is sent or received unless this runs. The condition is checked before the first poll,
  // so one that already holds returns at once. After the time limit the check fails and ends only
  // this function; the test itself goes on.
  void pollUntil(const std::function<bool()>& done) {
    for (const double end = clock.seconds() + kMostWaitSeconds; !done(); usleep(500)) {
      ASSERT_LT(clock.seconds(), end) << "nothing came";
      network.poll();
      for (const auto& player : players) player->link.poll();
    }
  }
  // Callers keep the returned connection until the answer has come.
  Connection logIn(const char* name, std::function<void(const HttpAnswer&)> answered) {
    HttpRequest request;
    request.url = "http://127.0.0.1:" + std::to_string(server->port) + "/login";
    request.method = "POST";
    request.timeout = kMostWaitSeconds;
    request.body = std::string(R"({"password": "owl", "account": ")") + name + "\"}";
    return network.request(request, std::move(answered));
  }
  // Goes the way of a real client: log in over HTTP, take the role and ticket from the answer,
  // open the link with them, and request the player's data. Afterwards `asked` is 1 and `answer`
  // holds that data.
  Player& join(const char* name) {
    Player& player = *players.emplace_back(std::make_unique<Player>(network, clock));
    std::optional<Value> login;
    const Connection call = logIn(name, [&](const HttpAnswer& got) { login = parseJson(got.body).value; });
    pollUntil([&] { return login.has_value(); });
    player.role = (*login)["uid"].text() + "_1";
    player.ticket = (*login)["ticket"].text();
    player.link.open({"127.0.0.1", server->port, player.role, player.ticket});
    player.ask(kRequestPlayerInfo, "{}");
    pollUntil([&] { return player.answers == player.asked; });
    return player;
  }

  // Members are destroyed in reverse order, so the players and their links go before the network
  // and the clock they were built with.
  const std::string file = testing::TempDir() + "qel-process-test.db";
  SystemClock clock;
  ConfigReader _config;
  Strings _strings;
  std::unique_ptr<ServerProcess> server;
  SocketNetwork network;
  std::vector<std::unique_ptr<Player>> players;
};

// A server may die after it has carried out a request but before the answer is out. The client
// then can't know and sends it again, and the sale must still count once.
TEST_F(ServerProcessTest, EveryRequestCountsOnceHoweverOftenTheServerIsKilled) {
  join("ann");
  join("bob");
  const std::int64_t gold = players[0]->answer["data"]["player"]["bag"]["IR_Gold"]["count"].integer();
  for (int round = 0; round < 6; ++round) {
    for (int i = 0; i < 15; ++i)
      for (const auto& player : players) player->ask(kSellItem, R"({"itemId": "IM_CocoaExp", "amount": 1})");
    // The server is killed at another point of its work each time.
    const int enough = players[0]->answers + 2 * round;
    // Round 0 waits for nothing, round 5 for ten answers, so the kill hits requests in different
    // states.
    pollUntil([&] { return players[0]->answers >= enough; });
    server->kill();
    server->start();
    pollUntil([&] { return players[0]->answers == players[0]->asked && players[1]->answers == players[1]->asked; });
  }
  for (const auto& player : players) {
    EXPECT_EQ(player->good, player->asked);
    player->ask(kRequestPlayerInfo, "{}");
    pollUntil([&] { return player->answers == player->asked; });
    const Value& bag = player->answer["data"]["player"]["bag"];
    // Requests for the player's data are no sales: one came from join(), one from just above. That
    // leaves 6 * 15 = 90 sales, so 98,910 pieces remain and 2250 gold came in. Both accounts
    // started alike, so ann's gold serves for both.
    const int sold = player->asked - 2;
    EXPECT_EQ(bag["IM_CocoaExp"]["count"].integer(), kCocoas - sold);
    EXPECT_EQ(bag["IR_Gold"]["count"].integer(), gold + sold * kGold);
  }
}

// The host option only changes the addresses that clients are told; the test still connects to
// 127.0.0.1. With https the link becomes wss on port 443 or the port given. A bare name gets http
// and the server's own port, and an IPv6 address is put into brackets.
TEST_F(ServerProcessTest, LeadsClientsToTheAddressInTheHostOption) {
  const std::string port = std::to_string(server->port);
  const struct {
    const char* host;
    std::string address, game;
  } cases[] = {{"https://play.example/", "https://play.example", "wss://play.example 443"},
               {"https://play.example:8443", "https://play.example:8443", "wss://play.example 8443"},
               {"play.example", "http://play.example:" + port, "play.example " + port},
               {"2001:db8::1", "http://[2001:db8::1]:" + port, "[2001:db8::1] " + port}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.host);
    server->kill();
    server->start(c.host);
    std::optional<Value> version, login;
    HttpRequest request;
    request.url = "http://127.0.0.1:" + port + "/version";
    // Both connections are kept here until both answers have arrived.
    const Connection calls[] = {
        network.request(request, [&](const HttpAnswer& got) { version = parseJson(got.body).value; }),
        logIn("ann", [&](const HttpAnswer& got) { login = parseJson(got.body).value; })};
    pollUntil([&] { return version && login; });
    EXPECT_EQ((*version)["data"]["webApiRoot"].text(), c.address);
    const Value& game = (*login)["sec_list"].at(0);
    EXPECT_EQ(game["ip"].text() + " " + game["port"].text(), c.game);
  }
}

TEST_F(ServerProcessTest, EndsCleanlyWhileAPasswordIsChecked) {
  server->kill();
  ManualClock time(clock.wallMillis());
  // The password takes so long to check that a worker thread does it.
  LocalServer(time, _config, _strings, {.dataFile = file, .passwordCost = 15}).accounts().login("cora", "owl");
  for (int times = 0; times < 2; ++times) {
    server->start();
    // The server's first request.
    const Connection call = logIn("cora", [](const HttpAnswer&) {});
    // About 30 milliseconds, enough to deliver the login but not to finish the check, so the
    // signal arrives in the midst of it.
    for (int i = 0; i < 30; ++i) network.poll(), usleep(1000);
    // A status of 0 means that the program returned normally and wasn't ended by the signal.
    EXPECT_EQ(server->end(SIGTERM), 0);
  }
}

TEST(NewServer, TakesTheTimeZoneOfItsMachine) {
  // In this notation the sign is reversed: -5:45 lies east of Greenwich, which is +05:45. The
  // child inherits the variable, so it has to be set before the start.
  setenv("TZ", "ROOM-5:45", 1);
  const ServerProcess server(":memory:");
  unsetenv("TZ");
  EXPECT_STREQ(server.zone, "+05:45");
}

// A copy of the program beside an empty data folder must fail with a message that tells the user
// what to do.
TEST(CopiedServer, LooksForItsDataInItsOwnFolderAndNamesWhatIsMissing) {
  const std::string folder = testing::TempDir() + "qel-copied-test", program = folder + "/qel-server";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder + "/data/config");
  std::filesystem::copy_file(QEL_SERVER, program);
  const auto said = [&](const std::string& options) {
    // Unsets QEL_DATA, which could lead the program to other data. Its errors are merged into the
    // output that is read, and options pass through a shell, so a host with a space needs quotes.
    std::FILE* words = popen(("env -u QEL_DATA '" + program + "' --data :memory: " + options + " 2>&1").c_str(), "r");
    std::string all(1000, 0);
    all.resize(std::fread(all.data(), 1, all.size(), words));
    // Each of these runs has to end with an error.
    EXPECT_NE(pclose(words), 0);
    return all;
  };
  EXPECT_NE(said("").find("qel-copied-test/data/ that"), std::string::npos) << said("");
  EXPECT_NE(said("--data-folder /nowhere").find("no game data in /nowhere/"), std::string::npos);
  EXPECT_NE(said("--listen ::").find("without --host clients are sent to 127.0.0.1"), std::string::npos);
  // A lone slash at the end of an address is accepted elsewhere, but a path is not, nor a port
  // without https, an address that means any, or a space.
  for (const char* host : {"https://", "https://play.example/game", "play.example:7010", "0.0.0.0", "'my house'"})
    EXPECT_NE(said(std::string("--host ") + host).find("--host can't be"), std::string::npos) << host;
  std::filesystem::remove_all(folder);
}

TEST_F(ServerProcessTest, IdleAndForgedConnectionsKeepNobodyOut) {
  std::vector<int> sockets;
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  address.sin_port = htons(static_cast<std::uint16_t>(server->port));
  // 400 connections stay open in three kinds: a finished upgrade that never sends a word, a login
  // that announces 60000 bytes and sends one, and bytes that are no HTTP. A real player must get
  // in beside them.
  for (int i = 0; i < 400; ++i) {
    sockets.push_back(socket(AF_INET, SOCK_STREAM, 0));
    ASSERT_EQ(connect(sockets.back(), reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    const char* words = i % 3 == 0   ? "GET /game HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                                       "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Version: 13\r\n\r\n"
                        : i % 3 == 1 ? "POST /login HTTP/1.1\r\nContent-Length: 60000\r\n\r\n{"
                                     : "\x16\x03\x01 no HTTP at all \r\n\r\n";
    (void)!write(sockets.back(), words, std::strlen(words));
  }
  Player& ann = join("ann");
  EXPECT_EQ(ann.good, 1);

  GameLink thief(network, clock), nobody(network, clock), late(network, clock);
  // The three links ask for the same role with a ticket issued to ann, with none, and with an
  // invented one. The server has to drop them all.
  thief.open({"127.0.0.1", server->port, "1002_1", ann.ticket});
  nobody.open({"127.0.0.1", server->port, "1002_1", ""});
  late.open({"127.0.0.1", server->port, "1002_1", std::string(48, 'a')});
  // These links don't belong to `players`, so pollUntil() doesn't poll them and the condition does
  // it itself.
  pollUntil([&] {
    for (GameLink* link : {&thief, &nobody, &late}) link->poll();
    return thief.state() == GameLink::State::Lost && nobody.state() == GameLink::State::Lost &&
           late.state() == GameLink::State::Lost;
  });
  for (const int one : sockets) close(one);
}

}  // namespace
}  // namespace qel
