/*
 * Tests the game's network code against real sockets on this machine. Mostly client and server
 * share one thread, and pollUntil() gives them turns until an answer is there or the time is up;
 * only the endless answer comes from a thread of its own. A request lives as long as the
 * Connection that request() returns, so the tests keep it for as long as they want the answer.
 * Searches for addresses go through a replacement of getaddrinfo(), which can stall or name two
 * addresses and shares the flag g_searched with the test of timeouts.
 */
#include <dlfcn.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <unistd.h>

#include <atomic>
#include <map>
#include <string_view>
#include <thread>

#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "engine/net/GameLink.h"
#include "engine/net/SocketNetwork.h"
#include "engine/net/SocketServer.h"
#include "protocol/Frame.h"
#include "server/ListeningSocket.h"
#include "server/core/LocalServer.h"

// Set by the test to let a stalled search go, or by the search itself once it has waited its full
// time. It is atomic because the search goes on while the test does other things.
std::atomic_flag g_searched;

/// Replaces the system's search for addresses. The name "dead.names" gets no answer until the test has waited long
/// enough; "two.doors" has two addresses.
extern "C" int getaddrinfo(const char* name, const char* port, const addrinfo* wanted, addrinfo** found) {
  // A definition in the program comes before the one in the system's library. RTLD_NEXT finds the
  // one that follows, so that other names are still looked up as usual.
  static const auto search = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (name && name == std::string_view("dead.names")) {
    // A test that waits in vain fails after this time and doesn't hang.
    for (double waited = 0; waited < qel::kMostWaitSeconds && !g_searched.test(); waited += 0.001) usleep(1000);
    // From here on the flag also says that the stalled search is over. The test of timeouts relies
    // on this: as long as the flag is unset, nobody can have waited for the end of the search.
    g_searched.test_and_set();
    return EAI_AGAIN;
  }
  if (name && name == std::string_view("two.doors")) {
    addrinfo* second = nullptr;
    if (search("127.0.0.2", port, wanted, found) != 0 || search("127.0.0.1", port, wanted, &second) != 0)
      return EAI_FAIL;
    // One search can give several entries, so the second list is hung onto the last entry of the
    // first. The caller gets both as one list.
    addrinfo* last = *found;
    while (last->ai_next) last = last->ai_next;
    last->ai_next = second;
    return 0;
  }
  return search(name, port, wanted, found);
}

namespace qel {
namespace {

/// Sends the same answer to every client, whatever it asks, and closes the connection. With an empty answer it stays
/// silent and keeps the connection.
class OneAnswerServer {
 public:
  explicit OneAnswerServer(std::string words) : _answer(std::move(words)) {
    // accept() must return at once when nobody is there, because poll() shares its thread with the
    // client it serves.
    fcntl(_listener.socket, F_SETFL, O_NONBLOCK);
  }
  ~OneAnswerServer() {
    for (const int client : _clients) close(client);
  }
  // Serves at most one client per call: it accepts, reads once, answers and closes.
  void poll() {
    const int client = ::accept(_listener.socket, nullptr, nullptr);
    if (client < 0) return;
    if (_answer.empty()) {
      // Stay silent and keep the connection.
      _clients.push_back(client);
      return;
    }
    char received[4096];
    // Stays true once a client has sent something. A client that connects and leaves without a
    // word makes read() return 0 and doesn't count.
    _hasReadRequest |= read(client, received, sizeof received) > 0;
    (void)!write(client, _answer.data(), _answer.size());
    // For an answer without a Content-Length, the closed connection is what marks the end of the
    // body. For one with a longer Content-Length, it is what cuts the answer short.
    close(client);
  }
  int port() const { return _listener.port; }
  bool hasReadRequest() const { return _hasReadRequest; }

 private:
  bool _hasReadRequest = false;
  std::string _answer;
  ListeningSocket _listener;
  std::vector<int> _clients;
};

// Calls poll until done() holds, and fails the test after kMostWaitSeconds. The ASSERT leaves only
// this function, not the test that called it, so callers must still check that their answer came.
template <class Done>
void pollUntil(Done done, const std::function<void()>& poll) {
  SystemClock clock;
  for (const double end = clock.seconds() + kMostWaitSeconds; !done();) {
    ASSERT_LT(clock.seconds(), end) << "nothing came";
    poll();
    usleep(200);
  }
}

// Sends each answer of the table to a new client and compares status, error and body. An answer
// that broke off or is too large has the status 0, even if its first line said 200 or 502. What
// came of a 200 before the break is still handed over, but not the body of a 502.
TEST(SocketNetwork, HostileAnswersGiveErrors) {
  const struct {
    const char* name;
    // What the server sends
    std::string words;
    int status;
    const char* error;
    const char* body = "";
  } cases[] = {
      {"good", "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nhi", 200, "", "hi"},
      {"good, to the end of the line", "HTTP/1.1 200 OK\r\n\r\nhi", 200, "", "hi"},
      {"no HTTP", "SSH-2.0-OpenSSH\r\n\r\n", 0, "broke off"},
      {"cut short", "HTTP/1.1 200 OK\r\nContent-Length: 200\r\n\r\nhi", 0, "broke off", "hi"},
      {"a fault, cut short", "HTTP/1.1 502 Bad Gateway\r\nContent-Length: 200\r\n\r\nhi", 0, "broke off"},
      {"too large, and says so", "HTTP/1.1 200 OK\r\nContent-Length: 99999999999\r\n\r\nhi", 0, "too large"},
      {"too large without a word", "HTTP/1.1 200 OK\r\n\r\n" + std::string(5000, 'x'), 0, "too large"},
      {"endless head", "HTTP/1.1 200 OK\r\nX: " + std::string(100000, 'x'), 0, "broke off"},
      {"sends away to a file", "HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\nContent-Length: 0\r\n\r\n", 302,
       ""},
      {"silent", "", 0, "broke off"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    OneAnswerServer server(c.words);
    SocketNetwork network;
    std::optional<HttpAnswer> answer;
    HttpRequest request;
    request.url = "http://127.0.0.1:" + std::to_string(server.port()) + "/x";
    // Lies below the 5000 characters of the case that doesn't state its length, so that one must
    // be noticed while it comes in. The other one that is too large is known by its head.
    request.maxBytes = 4000;
    // The silent server never answers, so this case lasts as long as its timeout. The others get
    // plenty of time and must not end by it.
    request.timeout = c.words.empty() ? 0.1 : kMostWaitSeconds;
    const Connection call = network.request(request, [&](const HttpAnswer& got) { answer = got; });
    // The answer may come only from poll(). If it came from within request(), the caller wouldn't
    // hold its Connection yet.
    EXPECT_FALSE(answer);
    pollUntil([&] { return answer.has_value(); }, [&] { server.poll(), network.poll(); });
    if (!answer) continue;
    EXPECT_EQ(answer->status, c.status);
    EXPECT_NE(answer->error.find(c.error), std::string::npos) << answer->error;
    EXPECT_EQ(answer->body, c.body);
  }
}

TEST(SocketNetwork, AnEndlessAnswerLeavesTimeForTheGame) {
  const ListeningSocket listener;
  std::thread server([&listener] {
    const int client = ::accept(listener.socket, nullptr, nullptr);
    const std::string more(1 << 20, 'x');
    // The head goes out first, and then 1 MiB after the other until the client hangs up and send()
    // fails. Without MSG_NOSIGNAL, writing to the closed connection would end the whole test
    // program with SIGPIPE.
    for (std::string_view words = "HTTP/1.1 200 OK\r\n\r\n";
         send(client, words.data(), words.size(), MSG_NOSIGNAL) > 0;)
      words = more;
    close(client);
  });
  {
    // The network lives in a block of its own. It must be gone before join(), so that the
    // connection is closed and the server's loop comes to its end.
    SocketNetwork network;
    std::optional<HttpAnswer> answer;
    int polls = 0;
    bool comes = false;
    HttpRequest request{.url = "http://127.0.0.1:" + std::to_string(listener.port) + "/"};
    request.maxBytes = 256u << 10;
    // The server sends faster than the game can take it.
    request.progress = [&comes](std::size_t, std::size_t) { comes = true, usleep(1000); };
    const Connection call = network.request(request, [&](const HttpAnswer& got) { answer = got; });
    // Counts the polls only after the first bytes have come. comes is added before network.poll(),
    // so the poll that brings the first bytes doesn't count itself.
    pollUntil([&] { return answer.has_value(); }, [&] { polls += comes, network.poll(); });
    EXPECT_GT(polls, 1) << "all came within one frame";
  }
  server.join();
}

// Addresses that can't work must give an answer with the status 0 and an error, and it comes
// through poll() like any other. After that, a request whose Connection is thrown away at once
// must neither call back nor reach the server.
TEST(SocketNetwork, BadAddressesFailAndDroppedRequestsAreNotSent) {
  SocketNetwork network;
  for (const char* url : {"", "file:///etc/passwd", "http://", "http://127.0.0.1:1/", "http://a/\r\nHost: b",
                          "http://127.0.0.1:xyz/", "http://[::1/"}) {
    SCOPED_TRACE(url);
    std::optional<HttpAnswer> answer;
    HttpRequest request;
    request.url = url;
    const Connection call = network.request(request, [&](const HttpAnswer& got) { answer = got; });
    pollUntil([&] { return answer.has_value(); }, [&] { network.poll(); });
    EXPECT_TRUE(answer && answer->status == 0 && !answer->error.empty());
  }
  OneAnswerServer server("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
  HttpRequest request;
  request.url = "http://127.0.0.1:" + std::to_string(server.port());
  bool called = false;
  (void)network.request(request, [&](const HttpAnswer&) { called = true; });
  // Both sides get 50 turns, at least 10 ms in all, in which a request that was still alive could
  // arrive.
  for (int i = 0; i < 50; ++i, usleep(200)) server.poll(), network.poll();
  EXPECT_FALSE(called);
  EXPECT_FALSE(server.hasReadRequest()) << "a login that was given up could still make an account";
}

TEST(SocketNetwork, TheTimeoutAlsoEndsTheSearchForAnAddress) {
  // The flag must be unset, or the search for "dead.names" would return at once and there would be
  // nothing to time out.
  g_searched.clear();
  OneAnswerServer server("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
  SocketNetwork network;
  std::vector<int> answers;
  const auto ask = [&](const std::string& host, double timeout) {
    HttpRequest request;
    request.url = "http://" + host + ":" + std::to_string(server.port()) + "/";
    request.timeout = timeout;
    return network.request(request, [&](const HttpAnswer& got) { answers.push_back(got.status); });
  };
  // The search goes on far longer than these 0.1 seconds, so the answer with the status 0 must
  // come while it is still stalled.
  const Connection vain = ask("dead.names", 0.1);
  pollUntil([&] { return answers.size() == 1; }, [&] { network.poll(); });
  {
    // This network is destroyed at the end of the block while its search is stalled. If its
    // destructor waited for the search, the flag would be set afterwards.
    SocketNetwork another;
    (void)another.connect("dead.names", server.port());
  }
  EXPECT_FALSE(g_searched.test()) << "whoever closes the game doesn't wait for a name either";
  // Lets the stalled searches go, while the Connection of the first request is still held. Their
  // late end must not call it a second time, so the list stays at 0 and then 200.
  g_searched.test_and_set();
  const Connection next = ask("127.0.0.1", kMostWaitSeconds);
  pollUntil([&] { return answers.size() == 2; }, [&] { server.poll(), network.poll(); });
  EXPECT_EQ(answers, (std::vector{0, 200})) << "it comes once, and others after it";
}

/// Some machines have an address that leads nowhere, such as an IPv6 address that their provider doesn't support.
TEST(SocketNetwork, TriesTheNextAddressWhenTheFirstIsSilent) {
  OneAnswerServer server("HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
  // Nobody accepts connections on this socket, and its queue is full after the first one. Every further client gets no
  // answer.
  sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(server.port()))};
  place.sin_addr.s_addr = htonl(INADDR_LOOPBACK + 1);
  const auto* address = reinterpret_cast<const sockaddr*>(&place);
  const int silent = socket(AF_INET, SOCK_STREAM, 0), first = socket(AF_INET, SOCK_STREAM, 0);
  ASSERT_EQ(bind(silent, address, sizeof place), 0);
  ASSERT_EQ(listen(silent, 0), 0);
  // This connection takes the one place in the queue and must stay open until the end of the test.
  ASSERT_EQ(connect(first, address, sizeof place), 0);

  SocketNetwork network;
  std::optional<HttpAnswer> answer;
  HttpRequest request;
  request.url = "http://two.doors:" + std::to_string(server.port()) + "/";
  // Half the time that pollUntil() allows, so a request that runs into its timeout is seen as a
  // failed answer and not as a missing one.
  request.timeout = kMostWaitSeconds / 2;
  const SystemClock clock;
  const double began = clock.seconds();
  const Connection call = network.request(request, [&](const HttpAnswer& got) { answer = got; });
  pollUntil([&] { return answer.has_value(); }, [&] { server.poll(), network.poll(); });
  EXPECT_TRUE(answer && answer->ok());
  EXPECT_LT(clock.seconds() - began, request.timeout) << "the next one is tried before the first is given up";
  close(first), close(silent);
}

TEST(SocketNetwork, ReconnectsItsWebSocketAfterTheServerWasAway) {
  SystemClock clock;
  ConfigReader config;
  Strings strings;
  LocalServer server(clock, config, strings, {.passwordCost = 4, .features = nullptr});
  // Counts the requests that were carried out, so that a lost one and a repeated one both show in
  // the numbers below.
  server.game().handle(50001, [](Request request) -> Answer {
    return Value::map({{"count", request.player.add("player.count", 1)}, {"echo", request.params["text"]}});
  });
  // Port 0 lets the system choose a free one. The socket server can be destroyed and made anew on
  // that port while the LocalServer behind it keeps its players.
  auto socketServer = std::make_unique<SocketServer>(server, "127.0.0.1", 0);
  const int port = socketServer->port();
  SocketNetwork network;
  GameLink link(network, clock);
  const auto poll = [&] {
    if (socketServer) socketServer->poll();
    server.poll();
    network.poll();
    link.poll();
  };

  std::optional<Value> login;
  HttpRequest request;
  request.url = "http://127.0.0.1:" + std::to_string(port) + "/login";
  request.method = "POST";
  request.body = R"({"account": "ann", "password": "owl"})";
  const Connection call =
      network.request(request, [&](const HttpAnswer& answer) { login = parseJson(answer.body).value; });
  pollUntil([&] { return login.has_value(); }, poll);

  const std::string role = (*login)["uid"].text() + "_1";
  link.open({"127.0.0.1", port, role, (*login)["ticket"].text()});
  std::vector<Value> answers;
  const auto ask = [&](int opcode, const Value& params) {
    link.request(opcode, encodeRequest({role, "dev", params}),
                 [&](GameLink::Error, std::string_view body) { answers.push_back(parseJson(body).value["data"]); });
  };
  ask(kRequestPlayerInfo, {});
  // Longer than the 65,535 bytes that the 16-bit length of a WebSocket frame can state, so long
  // messages are tried in both directions.
  const std::string text(300'000, 'x');
  ask(50001, Value::map({{"text", text}}));
  pollUntil([&] { return answers.size() == 2; }, poll);
  ASSERT_EQ(answers.size(), 2u);
  EXPECT_EQ(answers[1]["echo"].text(), text);

  socketServer.reset();
  pollUntil([&] { return link.state() == GameLink::State::Repairing; }, poll);
  // Asked while no server listens. The link has to keep the request and send it after the repair.
  ask(50001, {});
  socketServer = std::make_unique<SocketServer>(server, "127.0.0.1", port);
  pollUntil([&] { return answers.size() == 3; }, poll);
  ASSERT_EQ(answers.size(), 3u);
  // The long text was the first count and the request from the break the second, so it was carried
  // out exactly once.
  EXPECT_EQ(answers[2]["count"].integer(), 2);

  // A request that is sent just before the game closes must still arrive.
  ask(50001, {});
  network.poll();
  link.close();
  const PlayerData* player = server.game().player(role);
  // Only the server's side is polled now. The request must have left the client before close() was
  // done with it, or the count would stay at 2.
  pollUntil([&] { return player->at("player.count").integer() == 3; }, [&] { socketServer->poll(), server.poll(); });
}

TEST(SocketNetwork, ALongFileIsSentInParts) {
  SystemClock clock;
  ConfigReader config;
  Strings strings;
  std::string content;
  // The numbers from 0 to 299999 in a row make 1,688,890 characters. Unlike one repeated letter,
  // they show when a piece is missing or in the wrong place.
  for (int i = 0; i < 300'000; ++i) content += std::to_string(i);
  const std::string folder = testing::TempDir();
  ASSERT_TRUE(writeFile(folder + "long.bin", content));
  LocalServer server(clock, config, strings, {.passwordCost = 4, .files = folder, .features = nullptr});
  server.answer({.url = "/files/long.bin"}, [](const HttpAnswer& answer) {
    EXPECT_TRUE(answer.body.empty()) << "everybody waits while it is read as a whole";
  });
  SocketServer socketServer(server, "127.0.0.1", 0);
  SocketNetwork network;
  // A client that already has a part doesn't get it again, so a wrong part stays wrong.
  const std::string wrong(1000, '?'), tooLong = content + "?";
  const struct {
    const char* name;
    std::string part;
    int status;
    std::string body;
  } cases[] = {{"long.bin", "", 200, content},
               {"long.bin", "", 200, content},
               {"long.bin", wrong, 200, wrong + content.substr(wrong.size())},
               {"long.bin", tooLong, 200, content},
               {"none.bin", wrong, 404, ""}};
  std::map<int, HttpAnswer> answers;
  // Keeps the requests alive, as one whose Connection is dropped is given up.
  std::vector<Connection> calls;
  for (const auto& c : cases) {
    HttpRequest request;
    request.url = "http://127.0.0.1:" + std::to_string(socketServer.port()) + "/files/" + c.name;
    request.part = c.part;
    // The place in the table comes from the address of c, so c must be a reference into cases. The
    // answers may arrive in any order and are sorted by this number.
    const int which = static_cast<int>(&c - cases);
    calls.push_back(network.request(request, [&answers, which](const HttpAnswer& got) { answers[which] = got; }));
  }
  // Client and server take turns in one thread, so neither may wait until everything is sent.
  pollUntil([&] { return answers.size() == std::size(cases); }, [&] { socketServer.poll(), network.poll(); });
  for (const auto& [which, answer] : answers) {
    EXPECT_EQ(answer.status, cases[which].status) << which;
    // A failure prints only the number of the case. EXPECT_EQ would print two bodies of more than
    // a million characters.
    EXPECT_TRUE(answer.status != 200 || answer.body == cases[which].body) << which;
  }
  std::remove((folder + "long.bin").c_str());
}

}  // namespace
}  // namespace qel
