// Protection against strangers and greedy clients: other players must notice nothing of them.
#include <arpa/inet.h>
#include <fcntl.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <functional>
#include <optional>
#include <stdexcept>
#include <thread>

#include "TestServer.h"
#include "common/Edition.h"
#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "engine/net/GameLink.h"
#include "engine/net/SocketServer.h"
#include "protocol/Frame.h"
#include "protocol/chat.h"
#include "protocol/friends.h"
#include "protocol/mailbox.h"
#include "server/core/LocalServer.h"
#include "server/neighbours/Neighbours.h"
#include "support/Calendar.h"
#include "support/DatabaseFile.h"
#include "support/Tables.h"

namespace qel {
namespace {

constexpr int kWork = 50001;

/// One end of a connection. The test is the other end.
class TestChannel : public Channel {
 public:
  // The test and the channel share this object, so what was sent can still be read after the
  // server has dropped the channel. `largest` stays 0 until the server sets a limit.
  struct End {
    Signal<> opened, lost;
    Signal<std::string_view> received;
    std::vector<std::string> sent;
    std::size_t largest = 0;
  };
  TestChannel(std::shared_ptr<End> end, std::string from) : _end(std::move(end)), _from(std::move(from)) {}
  bool open() const override { return true; }
  void send(std::string_view message) override { _end->sent.emplace_back(message); }
  Signal<>& opened() override { return _end->opened; }
  Signal<std::string_view>& received() override { return _end->received; }
  Signal<>& lost() override { return _end->lost; }
  std::string from() const override { return _from; }
  void setLargestMessage(std::size_t bytes) override { _end->largest = bytes; }

 private:
  std::shared_ptr<End> _end;
  std::string _from;
};

class StrangersTest : public testing::Test {
 protected:
  StrangersTest() {
    // A low cost keeps the many logins of these tests quick. Settings are handed over when the
    // server is made, so a test changes them before it calls start().
    settings.passwordCost = 4;
    settings.features = nullptr;
  }
  void start() {
    server = std::make_unique<LocalServer>(clock, testConfig(), testStrings(), settings);
    server->game().handle(kWork, [this](Request) {
      // Each such request takes 3 ms on the manual clock, whatever the real machine does. The
      // numbers of answers expected below follow from this.
      clock.work(3);
      return Answer();
    });
  }
  /// Starts with a new database file, which can be copied while the server writes to it.
  void startOnDisk(const std::string& name) {
    file = testing::TempDir() + name;
    copy = file + ".copy";
    // Leftovers of an earlier run must go, or the ids would not begin at 1001. A later start()
    // alone keeps the file, which is how tests restart a server with its data.
    removeDatabase(file);
    removeDatabase(copy);
    settings.dataFile = file;
    start();
  }
  /// Polls the server until `isDone`. Passwords need that, because a worker thread checks them. Throws after a minute.
  void serveUntil(
      const std::function<bool()>& isDone, const std::function<void()>& meanwhile = [] {}) {
    // Real time, because the manual clock moves only when a test moves it and would never reach
    // the limit.
    const auto last = std::chrono::steady_clock::now() + std::chrono::minutes(1);
    while (!isDone()) {
      if (std::chrono::steady_clock::now() > last) throw std::runtime_error("somebody waits for ever");
      server->poll();
      meanwhile();
    }
  }
  /// How many answers the server has stored because their clients have not confirmed them yet.
  int keptAnswers() const {
    // Counts in a copy, because a second Database on the file that the server has open is refused.
    Database::backUp(file, copy);
    return std::stoi(Database(copy).query("SELECT count(*) FROM answer")[0][0]);
  }
  // Logs in, connects, says hello and sends request 1. What came back is then cleared, so `sent`
  // holds only answers to the test's own requests, whose numbers begin at 2. An unknown name gets
  // a new account, and the password is the same for all.
  std::shared_ptr<TestChannel::End> join(const std::string& name, const std::string& from) {
    const auto login = *server->accounts().login(name, "owl");
    const std::string role = std::to_string(login.id) + "_1";
    const auto end = std::make_shared<TestChannel::End>();
    server->accept(std::make_unique<TestChannel>(end, from));
    greet(*end, role, login.ticket);
    ask(*end, role, 1, kRequestPlayerInfo);
    end->sent.clear();
    return end;
  }
  /// The role of an account; `number` says how many accounts were made before it.
  static std::string role(std::size_t number) { return std::to_string(1001 + number) + "_1"; }
  static void greet(TestChannel::End& end, const std::string& role, const std::string& ticket,
                    Value edition = kEdition) {
    // The role also serves as the session, so a second connection of the same role continues under
    // the same session name.
    const Value hello = Value::map({{"role", role}, {"ticket", ticket}, {"session", role}, {"edition", edition}});
    end.received(encodeEnvelope({Envelope::kHello, 0, 0, writeJson(hello)}));
  }
  static void ask(TestChannel::End& end, const std::string& role, std::uint32_t number, int opcode,
                  const Value& params = {}) {
    // The signal calls the server directly. A request for which there is time has its answer in
    // `sent` when this returns; the others wait for a later poll().
    end.received(encodeEnvelope(
        {Envelope::kRequest, number, static_cast<std::uint32_t>(opcode), encodeRequest({role, "dev", params})}));
  }

  ManualClock clock;
  ServerSettings settings;
  std::unique_ptr<LocalServer> server;
  std::string file, copy;
};

TEST_F(StrangersTest, OneAccountGetsItsShareOfTheServersTimeAndNoMore) {
  settings.share = 5;
  start();
  // The addresses are empty, as behind a proxy that doesn't tell them. Each account must still get its share.
  const auto greedy = join("ann", ""), modest = join("bob", "");
  // A request begins as long as anything is left of the time. After 66 requests 198 of the 200 ms
  // are used, so the 67th still runs and leaves the account 1 ms in debt. The other 23 wait.
  for (std::uint32_t i = 0; i < 90; ++i) ask(*greedy, "1001_1", 2 + i, kWork);
  ask(*modest, "1002_1", 2, kWork);
  EXPECT_EQ(modest->sent.size(), 1u);
  EXPECT_EQ(greedy->sent.size(), 67u) << "a busy moment is nobody's fault: 200 ms at once";
  // Brings 20 ms of the server's time.
  clock.advance(4);
  server->poll();
  // The debt of 1 ms and the new 20 ms make 19 ms. Six requests leave 1 ms, so a seventh begins,
  // and the account then owes 2 ms.
  EXPECT_EQ(greedy->sent.size(), 67u + 7u);

  // A new connection doesn't reset the account's share.
  greedy->lost();
  const auto again = join("ann", "1.2.3.4");
  // The debt belongs to the account and not to the connection, so this request has to wait
  // although the connection is new. The minute below brings 300 ms, more than enough for it.
  ask(*again, "1001_1", 2, kWork);
  EXPECT_TRUE(again->sent.empty());
  for (int i = 0; i < 60; ++i, clock.advance(1)) server->poll();
  EXPECT_FALSE(again->sent.empty());
}

/// A client that sends the same request again has already been told that it was refused, so the server must not carry
/// it out now.
TEST_F(StrangersTest, ARefusedRequestStaysRefusedWhenItIsRepeated) {
  start();
  bool mayBuy = false;
  int bought = 0;
  // The same request would be refused at first and succeed later. Only the server's memory of its
  // first answer can keep the repetition from buying something.
  server->game().handle(
      kWork + 1, [&](Request) -> Answer { return mayBuy ? (++bought, Answer()) : Answer::refuse(GS_BAD_REQUEST); });
  const auto ann = join("ann", "1.2.3.4");
  // Both turns send number 2, which makes the second a repetition and not a new request.
  for (const bool may : {false, true}) {
    mayBuy = may;
    ask(*ann, "1001_1", 2, kWork + 1);
  }
  EXPECT_EQ(bought, 0);
  ASSERT_EQ(ann->sent.size(), 2u);
  EXPECT_EQ(ann->sent[1], ann->sent[0]);
  // Number 3 is new and `mayBuy` is now true, so the first of the two is carried out. The second
  // gets the stored result, and the count stays 1.
  for (int i = 0; i < 2; ++i) ask(*ann, "1001_1", 3, kWork + 1);
  EXPECT_EQ(bought, 1) << "nor is anything done twice that leaves nothing to store";
}

/// Anybody can quickly make many accounts.
TEST_F(StrangersTest, ManyAccountsOfOneAddressLeaveOthersTheirTime) {
  settings.share = 5;
  start();
  std::vector<std::shared_ptr<TestChannel::End>> many;
  for (int i = 0; i < 20; ++i) many.push_back(join("guest" + std::to_string(i), "1.2.3.4"));
  const auto answers = [&] {
    std::size_t all = 0;
    for (const auto& one : many) all += one->sent.size();
    return all;
  };
  // Ten requests from each of 20 accounts make 200, or 600 ms of work. No account comes near the
  // 200 ms that it could use by itself, so what stops them here is the limit of the address.
  for (std::uint32_t number = 2; number < 12; ++number)
    for (std::size_t i = 0; i < many.size(); ++i) ask(*many[i], role(i), number, kWork);
  // 26 requests take 78 of the 80 ms. With 2 ms left one more begins, which makes 27.
  EXPECT_EQ(answers(), 27u) << "80 ms at once";
  const auto neighbour = join("bob", "1.2.3.5");
  // Twenty accounts exist already, so this one is number 20 and its role is 1021_1.
  ask(*neighbour, role(20), 2, kWork);
  EXPECT_EQ(neighbour->sent.size(), 1u);
  // The 173 requests that wait need 519 ms. An address gets four times the share, here 20 ms a
  // second, so 40 seconds bring 800 ms.
  for (int i = 0; i < 40; ++i, clock.advance(1)) server->poll();
  EXPECT_EQ(answers(), 200u) << "nobody is forgotten";
}

/// A class at school shares one address, and one pupil plays with eight accounts.
TEST_F(StrangersTest, AccountsOfOneAddressTakeTurns) {
  settings.share = 5;
  start();
  std::vector<std::shared_ptr<TestChannel::End>> greedy;
  for (int i = 0; i < 8; ++i) greedy.push_back(join("guest" + std::to_string(i), "1.2.3.4"));
  const auto modest = join("bob", "1.2.3.4");
  // Eight accounts with 58 requests each queue 464 of them, almost 1.4 seconds of work. If the
  // address were served in order of arrival, the modest pupil would wait for over a minute.
  for (std::uint32_t number = 2; number < 60; ++number)
    for (std::size_t i = 0; i < greedy.size(); ++i) ask(*greedy[i], role(i), number, kWork);
  for (std::uint32_t number = 2; number < 7; ++number) {
    ask(*modest, role(greedy.size()), number, kWork);
    // All accounts of the address together get 40 ms in this time.
    for (int i = 0; i < 20; ++i, clock.advance(0.1)) server->poll();
    // 40 ms are enough for about 13 requests. With nine accounts taking turns, the modest one is
    // reached in each round, so request 2 gives one answer, request 3 the second, and so on.
    EXPECT_EQ(modest->sent.size(), number - 1);
  }
}

TEST_F(StrangersTest, OnlyAMegabyteOfRequestsCanWait) {
  settings.share = 1;
  start();
  const auto greedy = join("ann", "1.2.3.4");
  // Twenty requests of 3 ms need 60 ms, more than so small a share grants at once. From here on
  // whatever this client sends has to wait.
  for (std::uint32_t i = 0; i < 20; ++i) ask(*greedy, "1001_1", 2 + i, kWork);
  greedy->sent.clear();
  const Value long3 = Value::map({{"text", std::string(300'000, 'x')}});
  // Three requests hold about 900,000 bytes and are queued without a word. The fourth would bring
  // the total to 1.2 million, which is over the limit.
  for (std::uint32_t i = 0; i < 3; ++i) ask(*greedy, "1001_1", 30 + i, kWork, long3);
  EXPECT_TRUE(greedy->sent.empty());
  ask(*greedy, "1001_1", 33, kWork, long3);
  ASSERT_EQ(greedy->sent.size(), 1u) << "a megabyte is enough";
  // The one message is no answer to a request but a welcome, the kind of envelope that also
  // carries the reason when a client is turned away.
  EXPECT_EQ(decodeEnvelope(greedy->sent[0])->kind, Envelope::kWelcome);
}

TEST_F(StrangersTest, AClosedServerLetsNobodyIn) {
  settings.closed = "We paint the walls.";
  start();
  // A client that was connected before comes back without the login page.
  const auto login = *server->accounts().login("ann", "owl");
  const auto end = std::make_shared<TestChannel::End>();
  server->accept(std::make_unique<TestChannel>(end, "1.2.3.4"));
  greet(*end, "1001_1", login.ticket);
  ASSERT_EQ(end->sent.size(), 1u);
  EXPECT_EQ(parseJson(decodeEnvelope(end->sent[0])->content).value["resCode"].integer(), GS_CLOSED);
  // Over HTTP the refusal has status 503, and the text from the settings stands in the body for
  // the player to read.
  server->answer({.url = "/login", .method = "POST", .body = R"({"account": "ann", "password": "owl"})"},
                 [](const HttpAnswer& answer) {
                   EXPECT_EQ(answer.status, 503);
                   EXPECT_NE(answer.body.find("We paint the walls."), std::string::npos);
                 });
}

/// A client that stays open while the server is updated would reconnect and play by old rules.
TEST_F(StrangersTest, AClientOfAnotherEditionIsRefused) {
  start();
  const auto login = *server->accounts().login("ann", "owl");
  // The first client names no edition at all, the second one that is newer than the server. Both
  // must be refused, so the server may not merely look for older numbers.
  for (const Value& edition : {Value(), Value(kEdition + 1)}) {
    const auto end = std::make_shared<TestChannel::End>();
    server->accept(std::make_unique<TestChannel>(end, "1.2.3.4"));
    greet(*end, "1001_1", login.ticket, edition);
    ASSERT_EQ(end->sent.size(), 1u);
    EXPECT_EQ(parseJson(decodeEnvelope(end->sent[0])->content).value["resCode"].integer(), GS_VERSION_NOMATCH);
  }
}

TEST_F(StrangersTest, OneAddressMakesFewAccountsInADay) {
  settings.newAccountsPerDay = 3;
  start();
  const auto login = [&](const std::string& name, const std::string& from) {
    // 0 means that no answer has come yet. The password may be checked by a worker thread, so the
    // answer can arrive during a later poll().
    int status = 0;
    HttpRequest request{.url = "/login", .method = "POST", .from = from};
    request.body = writeJson(Value::map({{"account", name}, {"password", "owl"}}));
    server->answer(request, [&](const HttpAnswer& answer) { status = answer.status; });
    serveUntil([&status] { return status != 0; });
    return status;
  };
  for (const char* name : {"one", "two", "three"}) EXPECT_EQ(login(name, "1.1.1.1"), 200);
  // The fourth new name of the day gets 409, and the next line checks that no account was made on
  // the way to the refusal.
  EXPECT_EQ(login("four", "1.1.1.1"), 409);
  EXPECT_TRUE(server->accounts().isFree("four"));
  EXPECT_EQ(login("two", "1.1.1.1"), 200) << "who has one comes in";
  for (int i = 0; i < 9; ++i) EXPECT_EQ(login("guest" + std::to_string(i), ""), 200) << "this machine makes any number";
  EXPECT_EQ(login("four", "2.2.2.2"), 200);
  // One household has many IPv6 addresses.
  int made = 0;
  for (int i = 0; i < 20; ++i)
    made += login("net" + std::to_string(i), "2001:db8:7:" + std::to_string(1 + i) + "::") == 200;
  // All 20 addresses share the first three groups, 2001:db8:7, and differ only in the fourth. They
  // count as one household with four times the allowance of 3, which is 12; the other eight are
  // refused.
  EXPECT_EQ(made, 12) << "as many as four addresses";
  clock.advance(24 * 3600);
  EXPECT_EQ(login("five", "1.1.1.1"), 200);
}

TEST_F(StrangersTest, ANameInCapitalsIsTheSameAccountInEveryAlphabet) {
  startOnDisk("qel-letters-test.db");
  // value() throws if the login fails, so no test goes on with an id that was never given.
  const auto idOf = [this](const char* name) { return server->accounts().login(name, "owl").value().id; };
  const std::int64_t emile = idOf("Émile"), lev = idOf("лев");
  EXPECT_EQ(idOf("émile"), emile);
  EXPECT_EQ(idOf("ÉMILE"), emile);
  EXPECT_EQ(idOf("Лев"), lev);
  // The server must let go of the file before the test opens it, because a database in use can't
  // be opened a second time.
  server.reset();
  // Earlier versions could make two accounts whose names differ only in capitals.
  Database(file).run("INSERT INTO account SELECT 1003, 'émile', salt, cost, hash FROM account WHERE name = 'Émile'");
  // The machine that stored these names has lower-case letters that this one doesn't know.
  Database(file).run("UPDATE letters SET small = '' WHERE small = 'лев'");
  start();
  EXPECT_EQ(idOf("лев"), lev);
  // Two accounts now differ only in the first letter. A name goes to the account that has the same
  // form of it: éMILE finds 1003, ÉMILE the older one. The copied salt and hash let one password
  // open both.
  EXPECT_EQ(idOf("émile"), 1003);
  EXPECT_EQ(idOf("éMILE"), 1003);
  EXPECT_EQ(idOf("Émile"), emile);
  EXPECT_EQ(idOf("ÉMILE"), emile);
  server.reset();
  // The host deletes an account by hand, only in this table.
  Database(file).run("DELETE FROM account WHERE id = 1003");
  start();
  EXPECT_EQ(idOf("émile"), emile);
  // 1003 is the highest number that was ever given, though its row is gone. The next account gets
  // 1004 and not 1003 again.
  EXPECT_EQ(idOf("ZOÉ"), 1004) << "the tickets of whoever was deleted still run";
  EXPECT_EQ(idOf("zoé"), 1004);
}

/// The damaged page belongs to an index that is read at every start.
TEST_F(StrangersTest, ADamagedDatabasePageKeepsOutOnlyItsOwnAccounts) {
  startOnDisk("qel-names-test.db");
  // 150 names of 53 letters are almost 8000 bytes, more than one page holds. The index is
  // therefore spread over several pages, and damage to one of them leaves other names readable.
  const auto nameOf = [](int number) { return std::string(50, 'A') + std::to_string(number); };
  for (int number = 100; number < 250; ++number) ASSERT_TRUE(server->accounts().login(nameOf(number), "owl"));
  server.reset();
  std::string bytes = *readFile(file);
  const std::string salt = Database(file).query("SELECT salt FROM account WHERE name LIKE '%200'")[0][0];
  constexpr std::size_t kPage = 4096, kHead = 8;
  for (std::size_t page = 0; page < bytes.size(); page += kPage) {
    const std::string_view content(&bytes[page], kPage);
    // The table stores name and salt side by side, the index only the name. A page with the name
    // but without the salt is thus a page of the index, and overwriting its first bytes makes it
    // unreadable while the account itself stays whole.
    if (content.find(nameOf(200)) != content.npos && content.find(salt) == content.npos)
      bytes.replace(page, kHead, kHead, '\xFF');
  }
  ASSERT_TRUE(writeFile(file, bytes));
  Log::setSink([](auto, auto, auto) {});
  start();
  for (const std::string& name : {nameOf(100), nameOf(249), std::string("somebody new")})
    EXPECT_TRUE(server->accounts().login(name, "owl")) << name;
  // The server has to report the error here. If it took the name for a free one, the login would
  // make a second account for it.
  EXPECT_THROW(server->accounts().login(nameOf(200), "owl"), DatabaseError);
  Log::setSink({});
}

TEST_F(StrangersTest, AnAccountHasALimitedNumberOfTickets) {
  start();
  const std::string first = server->accounts().login("ann", "owl")->ticket;
  const std::string second = server->accounts().login("ann", "owl")->ticket;
  const std::string other = server->accounts().login("bob", "owl")->ticket;
  // With these, ann has been given 101 tickets. The first has expired and the second still runs,
  // so the limit is 100 for each account, and the oldest goes first. The ticket of bob is not
  // touched by it.
  for (int i = 0; i < 99; ++i) server->accounts().login("ann", "owl");
  EXPECT_FALSE(server->accounts().owner(first));
  EXPECT_TRUE(server->accounts().owner(second));
  EXPECT_TRUE(server->accounts().owner(other));
}

TEST_F(StrangersTest, PasswordsAreCheckedOneByOneAndEveryAddressHasItsTurn) {
  // So expensive that a worker thread checks the passwords, and they queue.
  settings.passwordCost = 11;
  start();
  std::map<std::string, std::vector<int>> answers;
  // `waits` tells the server whether the client is still there, and `onlyKnown` asks it not to
  // make an account for an unknown name. Answers are gathered by address, in the order in which
  // they come.
  const auto login = [&](const std::string& name, const std::string& from, bool waits = true, bool onlyKnown = false) {
    HttpRequest request;
    request.url = "/login";
    request.method = "POST";
    request.body = writeJson(Value::map({{"account", name}, {"password", "owl"}, {"onlyKnown", onlyKnown}}));
    request.from = from;
    request.waits = [waits] { return waits; };
    server->answer(request, [&answers, from](const HttpAnswer& answer) { answers[from].push_back(answer.status); });
  };
  // These clients have already left. There are more of them than places in the queue, so they
  // would shut out the rest if the server kept places for them.
  for (int i = 0; i < 200; ++i) login("gone" + std::to_string(i), "", false);
  for (int i = 0; i < 20; ++i) login("one" + std::to_string(i), "1.1.1.1");
  // At least 15 of 20 are turned away with 429 before any poll, so one address can have no more
  // than five logins waiting or under way.
  EXPECT_GE(answers["1.1.1.1"].size(), 15u) << "the rest hear at once that they are too many";
  for (const int status : answers["1.1.1.1"]) EXPECT_EQ(status, 429);
  for (int i = 0; i < 20; ++i) login("guess" + std::to_string(i), "3.3.3.3", true, true);
  EXPECT_GE(std::ranges::count(answers["3.3.3.3"], 429), 15) << "and names are not guessed any faster";
  // One household has many IPv6 addresses, which begin alike.
  for (int i = 0; i < 200; ++i) login("net" + std::to_string(i), "2001:db8:7:" + std::to_string(1 + i / 4) + "::");
  login("bob", "2001:db8:8:1::");
  // No answer is the good result here: being turned away would have put a 429 into the list at
  // once.
  EXPECT_TRUE(answers["2001:db8:8:1::"].empty()) << "he has a place in the queue";
  // More addresses than the queue has places. Addresses that come for the first time go before those that come again
  // and again.
  for (int i = 0; i < 120; ++i) login("crowd" + std::to_string(i), "4.4.4." + std::to_string(i / 4));
  login("ann", "2.2.2.2");
  serveUntil([&answers] { return !answers["2.2.2.2"].empty(); });
  EXPECT_EQ(answers["2.2.2.2"], std::vector<int>{200});
  EXPECT_EQ(answers["1.1.1.1"].back(), 200);
  EXPECT_TRUE(answers[""].empty());
  EXPECT_EQ(answers["3.3.3.3"].back(), 200);
  EXPECT_TRUE(server->accounts().isFree("guess0"));
  EXPECT_TRUE(server->accounts().isFree("gone150")) << "nobody works for who has left";
}

/// Those who guess passwords try again as soon as they have an answer. A pupil who knows his password must not have to
/// wait for them.
TEST_F(StrangersTest, KnownAccountsDoNotWaitForThoseWhoGuessPasswords) {
  // So expensive that a worker thread checks the passwords, and they queue.
  settings.passwordCost = 10;
  // A client that tries to log in. An empty `from` means another address each time, an empty `account` another name.
  struct LoginClient {
    std::string from, account, password;
    // Any status but 0 means that no request is under way. Beginning with 429 makes comeAgain send
    // the first login of each client too.
    int status = 429;
    // How many passwords were checked up to this one.
    int tried = 0;
  };
  const std::string school = "7.7.7.7";
  std::vector<LoginClient> elsewhere, everywhere, owners, beside, names;
  // More than the queue has places.
  for (int i = 0; i < 120; ++i) {
    const std::string number = std::to_string(i / 4);
    elsewhere.push_back({"1.1.1." + number, "pupil0", "guess"});
    everywhere.push_back({"", "pupil0", "guess"});
    owners.push_back({"1.1.1." + number, "own" + number, "owl"});
    if (i >= 10) continue;
    beside.push_back({school, "pupil0", "guess"});
    names.push_back({school, "", "guess"});
  }
  const std::pair<const char*, std::vector<LoginClient>> cases[] = {{"from 30 other addresses", elsewhere},
                                                                    {"from addresses without end", everywhere},
                                                                    {"who have accounts of their own", owners},
                                                                    {"at school", beside},
                                                                    {"at school, names too", names}};
  for (const auto& [who, clients] : cases) {
    start();
    int tried = 0, guessed = 0;
    const auto login = [&](LoginClient& client) {
      // This has to stand before answer(), which may call back at once with 429. Set afterwards,
      // it would wipe out that status, and the client would wait for ever.
      client.status = 0;
      const std::string number = std::to_string(++guessed);
      const std::string account = client.account.empty() ? "name" + number : client.account;
      HttpRequest request{.url = "/login", .method = "POST", .from = client.from, .waits = [] { return true; }};
      if (client.from.empty()) request.from = "2.2.2." + number;
      request.body = writeJson(
          Value::map({{"account", account}, {"password", client.password}, {"onlyKnown", client.account.empty()}}));
      server->answer(request, [&](const HttpAnswer& answer) {
        client.status = answer.status;
        // A 429 is given without checking a password, so it doesn't count. The others are numbered
        // in the order in which they were checked.
        if (answer.status != 429) client.tried = ++tried;
      });
    };
    std::vector<LoginClient> others;
    const auto comeAgain = [&] {
      for (LoginClient& client : others)
        if (client.status != 0) login(client);
    };
    const auto letIn = [&](int number) {
      LoginClient pupil{school, "pupil" + std::to_string(number), "owl"};
      tried = 0;
      login(pupil);
      // The guessers try again during each turn, so the queue stays full while the pupil waits.
      // The callback writes to `pupil`, which must therefore live until its answer is there.
      serveUntil([&pupil] { return pupil.status != 0; }, comeAgain);
      EXPECT_EQ(pupil.status, 200) << who;
      // One password may be under way when the pupil comes. He has to be the next, so his number
      // is at most 2.
      EXPECT_LE(pupil.tried, 2) << "after the one that was being tried, " << who;
    };
    // Nobody else is there yet. These logins make the accounts pupil0 to pupil4 and let the server
    // see them come in from the school.
    for (int i = 0; i < 5; ++i) letIn(i);
    // One mistake must not cost a pupil his place before the guessers: pupil1 logs in again below
    // under the same strict limit.
    LoginClient mistyped{school, "pupil1", "oval"};
    login(mistyped);
    serveUntil([&mistyped] { return mistyped.status != 0; }, comeAgain);
    others = clients;
    tried = 0;
    // Waits until 80 passwords of the others have been checked, so the server has had time to
    // learn who guesses before the pupils return.
    serveUntil([&tried] { return tried >= 80; }, comeAgain);
    // Begins at 1, because pupil0 is the account whose password is being guessed.
    for (int i = 1; i < 5; ++i) letIn(i);
    // A player who comes for the first time can't be told from guessers that use a new name or address each time.
    if (!clients[0].account.empty() && !clients[0].from.empty()) letIn(5);
  }
}

TEST_F(StrangersTest, LargeMessagesAreAcceptedOnlyAfterTheLogin) {
  start();
  const auto stranger = std::make_shared<TestChannel::End>();
  server->accept(std::make_unique<TestChannel>(stranger, "1.2.3.4"));
  // 0 shows that the server has not raised the limit for a connection that has only been opened.
  // After the login in join it allows at least a megabyte.
  EXPECT_EQ(stranger->largest, 0u);
  EXPECT_GE(join("ann", "1.2.3.4")->largest, 1u << 20);
}

TEST_F(StrangersTest, AnAccountsNameBecomesThePlayersOnlyOnTheOwnDevice) {
  settings.features = [](Server& server) { registerFeatures(server); };
  for (const bool onDevice : {false, true}) {
    settings.onDevice = onDevice;
    start();
    join("Annabel", "1.2.3.4");
    const std::string nickname = server->game().player("1001_1")->at("player.nickname").text();
    EXPECT_FALSE(nickname.empty());
    // Covers both cases in one comparison: the nickname equals the account's name exactly when the
    // server runs on the player's own device.
    EXPECT_EQ(nickname == "Annabel", onDevice) << nickname;
  }
}

/// Serves all that has arrived. Several short turns are needed, because on a busy machine one may end before it has
/// read anything.
void serveAll(SocketServer& socketServer) {
  for (int i = 0; i < 20; ++i) socketServer.serve(std::chrono::milliseconds(1)), socketServer.poll();
}

/// A raw connection that comes from an address of its own.
class RawClient {
 public:
  RawClient(const char* from, int port) : _socket(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in own{}, there{};
    own.sin_family = there.sin_family = AF_INET;
    inet_pton(AF_INET, from, &own.sin_addr);
    there.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    there.sin_port = htons(static_cast<std::uint16_t>(port));
    EXPECT_EQ(bind(_socket, reinterpret_cast<sockaddr*>(&own), sizeof own), 0);
    EXPECT_EQ(connect(_socket, reinterpret_cast<sockaddr*>(&there), sizeof there), 0);
  }
  // A vector moves its clients when it grows. The old object is left with -1, so its destructor
  // doesn't close the socket that the new one uses.
  RawClient(RawClient&& other) noexcept : _socket(std::exchange(other._socket, -1)) {}
  ~RawClient() {
    if (_socket >= 0) close(_socket);
  }
  // The server may have closed the connection already. Without MSG_NOSIGNAL such a write would
  // raise SIGPIPE and end the whole test program.
  void send(const std::string& words) { (void)!::send(_socket, words.data(), words.size(), MSG_NOSIGNAL); }
  /// What the server has sent; nothing once it has closed the connection.
  std::optional<std::string> received() {
    std::string words(4096, 0);
    const auto size = recv(_socket, words.data(), words.size(), MSG_DONTWAIT);
    // Three results are possible: words that have arrived, an empty string if there is nothing to
    // read yet (EAGAIN), and no value if the connection was closed or broken.
    if (size == 0 || (size < 0 && errno != EAGAIN)) return std::nullopt;
    words.resize(size > 0 ? static_cast<std::size_t>(size) : 0);
    return words;
  }

 private:
  int _socket;
};

TEST_F(StrangersTest, OneAddressHasALimitedNumberOfConnections) {
  start();
  // Port 0 lets the system choose, and port() tells which it was. `localToo` applies the limit to
  // addresses of this machine as well, from which all clients of this test come.
  SocketServer socketServer(*server, "127.0.0.1", 0, {.connections = 5, .localToo = true});
  std::vector<RawClient> greedy;
  for (int i = 0; i < 8; ++i) greedy.emplace_back("127.0.0.2", socketServer.port());
  serveAll(socketServer);
  EXPECT_EQ(std::ranges::count_if(greedy, [](RawClient& one) { return one.received().has_value(); }), 5);
  const auto isServed = [&](const char* from, const std::string& request) {
    RawClient client(from, socketServer.port());
    client.send(request);
    serveAll(socketServer);
    return client.received().value_or("").starts_with("HTTP/1.1 200");
  };
  const std::string version = "GET /version HTTP/1.1\r\nHost: x\r\n\r\n";
  EXPECT_FALSE(isServed("127.0.0.2", version));
  EXPECT_TRUE(isServed("127.0.0.3", version));
  greedy.clear();
  // The server learns of the closed sockets only when it serves them. Without this turn the old
  // connections would still take up the places.
  serveAll(socketServer);
  EXPECT_TRUE(isServed("127.0.0.2", version)) << "and places become free again";
  EXPECT_FALSE(isServed("127.0.0.3", "POST /login HTTP/1.1\r\nContent-Length: 9000\r\n\r\n" + std::string(9000, ' ')));
}

TEST_F(StrangersTest, AProxyOnThisMachineNamesTheClientsAddress) {
  start();
  SocketServer socketServer(*server, "127.0.0.1", 0, {.connections = 2});
  std::vector<RawClient> clients;
  const auto isServed = [&](const std::string& header) {
    // The clients stay in the vector, and so stay connected, because only open connections count
    // towards the limit of 2.
    RawClient& client = clients.emplace_back("127.0.0.1", socketServer.port());
    client.send("GET /version HTTP/1.1\r\nHost: x\r\n" + header + "\r\n");
    serveAll(socketServer);
    return client.received().value_or("").starts_with("HTTP/1.1 200");
  };
  // What the client itself has written stands before what the proxy adds.
  EXPECT_TRUE(isServed("X-Forwarded-For: 1.1.1.1\r\n"));
  EXPECT_TRUE(isServed("X-Forwarded-For: 9.9.9.9, 1.1.1.1\r\n"));
  EXPECT_FALSE(isServed("X-Forwarded-For: 8.8.8.8, 1.1.1.1\r\n"));
  EXPECT_FALSE(isServed("X-Forwarded-For: 7.7.7.7\r\nX-Forwarded-For: 1.1.1.1\r\n"));
  EXPECT_TRUE(isServed("X-Forwarded-For: 2.2.2.2\r\n"));
  // Without the header the client counts as this machine, which has no limit here because
  // `localToo` is not set.
  for (int i = 0; i < 5; ++i) EXPECT_TRUE(isServed("")) << "this machine itself";
  clients.clear();
  serveAll(socketServer);
}

/// A part of a WebSocket message as a browser sends it, with a mask that changes nothing.
std::string partOf(const std::string& content, bool begins, bool ends) {
  // The first byte holds the kind, 2 for binary or 0 for a continuation, and 0x80 if the message
  // ends here. The second holds 0x80 for a mask and the length. Twenty bytes as a whole message
  // thus begin with 0x82 0x94. The content must be shorter than 126 bytes, because greater values
  // announce a longer length field.
  const char head[] = {
      static_cast<char>((begins ? 2 : 0) | (ends ? 0x80 : 0)), static_cast<char>(0x80 | content.size()), 0, 0, 0, 0};
  return std::string(head, sizeof head) + content;
}

/// Closes the connection at the first message.
struct ClosingPeer : NetworkPeer {
  void answer(const HttpRequest&, std::function<void(const HttpAnswer&)>) override {}
  void accept(std::unique_ptr<Channel> client) override {
    channel = std::move(client);
    // Destroys the channel while it is still delivering a message, which is the hard case that the
    // test below is about.
    listening = channel->received().connect([this](std::string_view) { channel.reset(), ++closed; });
  }
  std::unique_ptr<Channel> channel;
  Connection listening;
  int closed = 0;
};

/// Opens a WebSocket as a browser does.
RawClient openWebSocket(SocketServer& socketServer) {
  RawClient client("127.0.0.1", socketServer.port());
  client.send(
      "GET /game HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
      "Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\nSec-WebSocket-Version: 13\r\n\r\n");
  serveAll(socketServer);
  // Reading the answer here also empties the socket, so a later received() shows only what came
  // after the handshake.
  EXPECT_TRUE(client.received().value_or("").starts_with("HTTP/1.1 101"));
  return client;
}

TEST(SocketServer, AConnectionThatIsClosedDuringAMessageHarmsNothing) {
  ClosingPeer peer;
  SocketServer socketServer(peer, "127.0.0.1", 0);
  {
    RawClient client = openWebSocket(socketServer);
    // After the message that closes the connection comes the first half of another one, and then a whole one instead of
    // the second half.
    const std::string word(20, 'x');
    // All three go out in one write, so the server can have the later ones in its buffer already
    // when the first makes the peer close the connection.
    client.send(partOf(word, true, true) + partOf(word, true, false) + partOf(word, true, true));
    serveAll(socketServer);
    EXPECT_FALSE(client.received()) << "no goodbye waits for an answer, which could come late or never";
  }
  serveAll(socketServer);
  // Exactly one message has reached the peer. Neither the half nor the whole one after it was
  // delivered to the closed channel.
  EXPECT_EQ(peer.closed, 1);
}

TEST(SocketServer, PartsOfALongMessageAreConfirmed) {
  ClosingPeer peer;
  SocketServer socketServer(peer, "127.0.0.1", 0);
  RawClient client = openWebSocket(socketServer);
  client.send(partOf("half of it", true, false));
  serveAll(socketServer);
  // A pong that the client has not asked for shows that the message arrives.
  EXPECT_EQ(client.received().value_or(""), std::string("\x8A\0", 2));
}

TEST_F(StrangersTest, TheDataIsPrivateAndCanBeCopiedWhileTheServerWrites) {
  startOnDisk("qel-strangers-test.db");
  server->game().handle(kWork + 1, [](Request request) {
    request.player.add("player.one", 1);
    // This key is stored in a row of its own.
    request.player.add("purse.other", 1);
    // Makes each request write some 20,000 changed bytes besides the two counters, so the copies
    // are made while much is being written.
    request.player.secret("long") =
        std::string(20'000, 'x') + std::to_string(request.player.at("player.one").integer());
    return Answer();
  });
  // Newest changes stand in the write-ahead log, so it must be as private as the database itself.
  for (const char* end : {"", "-wal"}) {
    struct stat status {};
    ASSERT_EQ(stat((file + end).c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u) << end;
  }
  std::atomic<bool> ends = false;
  int copies = 0;
  std::thread keeper([&] {
    while (!ends) {
      Database::backUp(file, copy);
      Database saved(copy);
      const auto rows = saved.query("SELECT content FROM branch WHERE name IN ('one', 'other')");
      // Every request raises both counters by one. A copy therefore has neither of them, from
      // before the first request, or both with the same value; anything else would be a request
      // cut in two.
      EXPECT_TRUE(rows.empty() || (rows.size() == 2 && rows[0] == rows[1])) << "half a request";
      EXPECT_EQ(saved.query("PRAGMA integrity_check")[0][0], "ok");
      ++copies;
    }
  });
  // Goes on after 300 requests until five copies have been made, so a slow copying thread still
  // gets its overlap with the writes.
  for (int i = 0; i < 300 || copies < 5; ++i)
    EXPECT_EQ(server->game().request("1_1", kWork + 1)["resCode"].integer(), 0);
  ends = true;
  keeper.join();
  EXPECT_THROW(Database::backUp(file + ".nowhere", copy), DatabaseError);
  // The path has an extra "./" but leads to the same file, so comparing the names as text would
  // not notice that source and target are one.
  EXPECT_THROW(Database::backUp(file, testing::TempDir() + "./qel-strangers-test.db"), DatabaseError) << "its own copy";
  {
    Database used(copy);
    EXPECT_THROW(Database::backUp(file, copy), DatabaseError) << "a server plays with the copy";
    used.run("CREATE TABLE earlier (id)");
    // The new table stands in the log. The log is set aside while the database is open, because
    // SQLite removes it when the last connection closes properly.
    std::filesystem::copy_file(copy + "-wal", copy + ".log", std::filesystem::copy_options::overwrite_existing);
  }
  // Now the files are as if the server had been killed.
  std::filesystem::rename(copy + ".log", copy + "-wal");
  Database::backUp(file, copy);
  // The new backup must not take in the log that lay beside the old copy, or the table from there
  // would appear in it.
  EXPECT_TRUE(Database(copy).query("SELECT name FROM sqlite_schema WHERE name = 'earlier'").empty());
  EXPECT_GT(std::stoi(Database(copy).query("SELECT content FROM branch WHERE name = 'one'")[0][0]), 0);
}

TEST_F(StrangersTest, OpenClientsLogInAgainOnlyAfterABackupWasRestored) {
  startOnDisk("qel-restored-test.db");
  join("ann", "");
  Database::backUp(file, copy);
  for (const bool isPutBack : {false, true}) {
    server.reset();
    // The server was closed above, because a backup can't replace a file that is in use.
    if (isPutBack) Database::backUp(copy, file);
    // A server opens the database even when it ends at once because of a mistake on its command line.
    Database{file};
    start();
    const auto end = std::make_shared<TestChannel::End>();
    server->accept(std::make_unique<TestChannel>(end, ""));
    const std::string ticket = server->accounts().login("ann", "owl")->ticket;
    // Unlike greet, this says `entered`, as a client does that was already playing. After a plain
    // restart it may go on. After a restore it may know more than the database does, so it is sent
    // back to the login.
    const Value hello = Value::map(
        {{"role", role(0)}, {"ticket", ticket}, {"session", role(0)}, {"entered", true}, {"edition", kEdition}});
    end->received(encodeEnvelope({Envelope::kHello, 0, 0, writeJson(hello)}));
    ASSERT_FALSE(end->sent.empty());
    const Value welcome = parseJson(decodeEnvelope(end->sent.front())->content).value;
    EXPECT_EQ(welcome["resCode"].integer(), isPutBack ? GS_NOT_LOGGED_IN : 0);
  }
}

/// The backup is copied by hand over the file of a server that was killed.
TEST(Backup, IsNotMixedWithTheLogOfTheFileThatItReplaces) {
  const std::string file = testing::TempDir() + "qel-backup-test.db", copy = file + ".copy", log = file + "-wal";
  const std::string link = file + ".link", next = file + ".next";
  for (const std::string& each : {file, copy, link, next}) removeDatabase(each);
  {
    Database data(file);
    data.run("CREATE TABLE play (name)");
    Database::backUp(file, copy);
    data.run("INSERT INTO play VALUES ('later')");
    // The backup was made before the row was added, so only this log knows of 'later'. It has to
    // be copied before the block ends and the database is closed.
    std::filesystem::copy_file(log, copy + ".log", std::filesystem::copy_options::overwrite_existing);
  }
  std::filesystem::create_symlink(file, link);
  const auto copyBack = [&] {
    std::filesystem::copy_file(copy, file, std::filesystem::copy_options::overwrite_existing);
    // Leaves a restored file beside the log of the one that it replaced, as after a kill. Each
    // check needs this anew, because opening the database changes the files.
    std::filesystem::copy_file(copy + ".log", log, std::filesystem::copy_options::overwrite_existing);
  };
  // The table is empty in the backup, so a row here would have come from the foreign log.
  const auto isAsItWas = [](const std::string& data) { return Database(data).query("SELECT name FROM play").empty(); };
  copyBack();
  EXPECT_TRUE(isAsItWas(file));
  copyBack();
  EXPECT_TRUE(isAsItWas(link)) << "the log lies where the link leads";
  {
    const Database used(link);
    EXPECT_THROW(Database{file}, DatabaseError) << "a server plays with it under another name";
    EXPECT_THROW(Database::backUp(copy, file), DatabaseError);
  }
  {
    // Servers of edition 3 put their lock beside the name that they were given, here the link.
    const int earlier = open((link + ".lock").c_str(), O_CREAT | O_RDWR, 0600);
    // flock() belongs to the open file and not to the process, so this lock keeps out the calls
    // below although they run in the same program. Closing it gives the lock back.
    ASSERT_EQ(flock(earlier, LOCK_EX | LOCK_NB), 0);
    EXPECT_THROW(Database{link}, DatabaseError);
    EXPECT_THROW(Database::backUp(copy, link), DatabaseError);
    close(earlier);
  }
  copyBack();
  Database::backUp(file, next);
  EXPECT_TRUE(isAsItWas(next)) << "also for the next backup, before a server starts";

  // Not even root can remove this log, because it is a folder with something in it.
  std::filesystem::copy_file(copy, file, std::filesystem::copy_options::overwrite_existing);
  // A folder that is not empty can't be deleted as a file. The backup must then fail with an
  // explanation and not read a database whose log it could not remove.
  std::filesystem::create_directories(log + "/full");
  try {
    Database::backUp(file, next);
    ADD_FAILURE() << "with another's log in it";
  } catch (const DatabaseError& error) {
    EXPECT_NE(std::string(error.what()).find("belongs to an earlier file"), std::string::npos) << error.what();
  }
  std::filesystem::remove_all(log);
}

TEST(Backup, BelongsToTheServersUserEvenWhenRootRestoresIt) {
  if (geteuid() != 0) GTEST_SKIP() << "for root alone";
  constexpr uid_t kServer = 1234, kOther = 1235;
  const std::string folder = testing::TempDir() + "qel-backup-folder", file = folder + "/data.db",
                    copy = file + ".copy";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  ASSERT_EQ(chown(folder.c_str(), kServer, kServer), 0);
  const auto owner = [](const std::string& name) {
    struct stat status {};
    // A missing file gives 0, which is root and neither of the two users, so the checks below fail
    // for it too.
    return stat(name.c_str(), &status) == 0 ? status.st_uid : 0;
  };
  Database{copy};
  Database::backUp(copy, file);
  for (const char* end : {"", ".lock"}) EXPECT_EQ(owner(file + end), kServer) << end;
  ASSERT_EQ(chown(file.c_str(), kOther, kOther), 0);
  std::filesystem::remove(file + ".lock");
  // The lock is now a link to the copy. If the owner were changed through it, the copy would go to
  // the other user; it has to stay with the server's.
  std::filesystem::create_symlink(copy, file + ".lock");
  Database::backUp(copy, file);
  EXPECT_EQ(owner(file), kOther) << "as it was before";
  EXPECT_EQ(owner(copy), kServer) << "a link there gives nothing away";
  std::filesystem::remove_all(folder);
}

TEST(Backup, ChangesNoFolderThatIsNamedByMistake) {
  const std::string folder = testing::TempDir() + "qel-backup-named", file = folder + "/data.db";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder + "/inner");
  const auto rights = [&] { return std::filesystem::status(folder + "/inner").permissions(); };
  const auto before = rights();
  Database{file};
  EXPECT_THROW(Database{folder + "/inner"}, DatabaseError);
  EXPECT_THROW(Database::backUp(file, folder + "/inner"), DatabaseError);
  EXPECT_EQ(rights(), before) << "or nobody could open what lies there";
  // No half-made file may be left beside the folder when the backup is refused.
  EXPECT_FALSE(std::filesystem::exists(folder + "/inner.new"));
  std::filesystem::remove_all(folder);
}

TEST_F(StrangersTest, SilentConnectionsAreClosedEvenAfterTheClockWasSetBack) {
  start();
  // Only a weak pointer is left after the lambda, so the channel inside the server is the sole
  // owner. The pointer expires as soon as the server drops the connection.
  const std::weak_ptr end = [&] {
    const auto made = std::make_shared<TestChannel::End>();
    server->accept(std::make_unique<TestChannel>(made, "1.2.3.4"));
    return made;
  }();
  server->poll();
  EXPECT_FALSE(end.expired());
  // The date goes back an hour, and then 16 seconds pass. A server that measured silence by the
  // date would see a negative time and keep the connection for an hour more.
  shiftDate(clock, -3600);
  clock.advance(16);
  server->poll();
  EXPECT_TRUE(end.expired());
}

TEST_F(StrangersTest, RequestsThatOnlyReadStoreNothing) {
  settings.features = registerFeatures;
  startOnDisk("qel-reader-test.db");
  const auto ann = join("ann", "1.2.3.4");
  ask(*ann, "1001_1", 2, kRequestSaveCustomData, Value::map({{"data", Value::map({{"key", std::string(4000, 'x')}})}}));
  const int before = keptAnswers();
  // Each answer repeats the 4000 letters saved above. Storing them would cost a write for every
  // read, so the number of stored answers has to stay as it was.
  for (std::uint32_t i = 3; i < 20; ++i) ask(*ann, "1001_1", i, kRequestGetCustomData);
  EXPECT_GT(ann->sent.back().size(), 4000u);
  ask(*ann, "1001_1", 20, protocol::mailbox::kAllMails);
  EXPECT_NE(ann->sent.back().find("Mail001"), std::string::npos);
  EXPECT_EQ(keptAnswers(), before);
}

/// Answers that clients have confirmed are deleted a few at a time, because everybody waits meanwhile.
TEST_F(StrangersTest, ConfirmedAnswersAreDeletedOverSeveralPolls) {
  startOnDisk("qel-crowd-test.db");
  server->game().handle(kWork + 1, [](Request request) {
    request.player.add("player.one", 1);
    return Answer();
  });
  std::vector<std::shared_ptr<TestChannel::End>> crowd;
  for (int i = 0; i < 230; ++i) {
    crowd.push_back(join("guest" + std::to_string(i), ""));
    ask(*crowd.back(), std::to_string(1001 + i) + "_1", 2, kWork + 1);
  }
  ASSERT_EQ(keptAnswers(), 230);
  for (const auto& one : crowd) one->received(encodeEnvelope({Envelope::kSeen, 0, 3, ""}));
  clock.advance(1);
  server->poll();
  // One poll may delete fewer than 80 of the 230, and the twelve that follow have to finish the
  // rest.
  EXPECT_GT(keptAnswers(), 150);
  for (int i = 0; i < 12; ++i) server->poll();
  EXPECT_EQ(keptAnswers(), 0);
}

/// Many accounts are quickly made. These players have the whole campaign behind them.
class ManyAccountsTest : public TestServer {
 protected:
  std::string one(int number) {
    const std::string role = std::to_string(1000 + number) + "_1";
    ask(kRequestPlayerInfo, "{}", role);
    winCampaign(role);
    return role;
  }
};

TEST_F(ManyAccountsTest, ManyStrangersPushOutNeitherFriendsChatNorFriendRequests) {
  using namespace protocol::friends;
  for (const char* who : {kAnn, kBob}) {
    ask(kRequestPlayerInfo, "{}", who);
    winCampaign(who);
  }
  const auto apply = [&](const std::string& who) {
    return code(kApplyFriend, Value::map({{"rid", kBob}, {"message", ""}}), who);
  };
  const auto write = [&](const std::string& who) {
    return code(protocol::chat::kSay, Value::map({{"roomType", 5}, {"roomId", kBob}, {"content", "Good evening"}}),
                who);
  };
  ASSERT_EQ(apply(kAnn), 0);
  ASSERT_EQ(code(kAnswerApply, R"({"rid": "1_1", "yes": true})", kBob), 0);
  ASSERT_EQ(write(kAnn), 0);
  for (int i = 0; i < 50; ++i) {
    const std::string stranger = one(i);
    EXPECT_EQ(apply(stranger), 0);
    if (i < 35) EXPECT_EQ(write(stranger), 0);
  }
  const Value talks = ask(protocol::chat::kHistory, R"({"since": 0})", kBob)["data"]["rooms"]["5"];
  EXPECT_TRUE(talks.contains(kAnn));
  // Ann, who is a friend, and 30 strangers. Of the 35 strangers who wrote, five have been pushed
  // out, but not Ann, although she wrote before all of them.
  EXPECT_EQ(talks.size(), 31u) << "and as many strangers as ever";

  EXPECT_EQ(apply(one(50)), 0) << "the first of them makes room for the last";
  const std::string regular = one(51);
  change(regular, [](PlayerData& data) { data.set("player.level", 12); });
  EXPECT_EQ(apply(regular), 0);
  // These 58 are more than the list of 50 holds, so by age alone the request of the regular player
  // would be gone. His level keeps it there.
  for (int i = 52; i < 110; ++i) apply(one(i));
  const Value applies = ask(kFriendList, "{}", kBob)["data"]["applies"];
  EXPECT_EQ(applies.size(), 50u);
  EXPECT_TRUE(std::ranges::any_of(applies.items(), [&](const Value& one) { return one["rid"].view() == regular; }));
}

TEST_F(ManyAccountsTest, OneRequestLooksUpALimitedNumberOfPlayers) {
  using namespace protocol::friends;
  Value met = Value::list();
  while (met.size() < kMostMet) met.push("nobody");
  const std::string neighbour = server->game().get<Neighbours>().roleId(1);
  const auto shown = [&] { return ask(kFriendList, Value::map({{"met", met}}))["data"]["met"].size(); };
  // Stands just behind the permitted number of names, so it is found only if the server looks
  // further than it should. The second list, with this name alone, shows that it can be found.
  met.push(neighbour);
  EXPECT_EQ(shown(), 0u) << "whoever sends thousands has only the first looked up";
  met = Value::list({neighbour});
  EXPECT_EQ(shown(), 1u);
}

TEST_F(ManyAccountsTest, AFewPlayersDoNotPushOutTheWorldChat) {
  using namespace protocol::chat;
  const auto send = [&](const std::string& who, const std::string& client) {
    return code(kSay, Value::map({{"roomType", ChatRoomType::kWorld}, {"roomId", ""}, {"content", client}}), who);
  };
  for (int i = 0; i < 7; ++i) winCampaign(one(i));
  ASSERT_EQ(send(one(0), "Who lends me an umbrella?"), 0);
  int sent = 0;
  for (int second = 0; second < 200; ++second, clock.advance(1))
    for (int i = 1; i < 7; ++i) sent += send(one(i), "Buy my hats, number " + std::to_string(second)) == 0;
  // Six players try once a second, 1200 times in all. More than 200 messages get through, which
  // makes sure that the test really presses on the history.
  EXPECT_GT(sent, 200);
  const auto isHeard = [&] {
    const Value rooms = ask(kHistory, R"({"since": 0})", one(1))["data"]["rooms"];
    return writeJson(rooms).find("umbrella") != std::string::npos;
  };
  EXPECT_TRUE(isHeard());
  clock.advance(2 * 3600);
  // After two hours the old message has lost its protection, and even ten messages of a single
  // player are enough to replace it.
  for (int second = 0; second < 10; ++second, clock.advance(10)) send(one(1), "Evening " + std::to_string(second));
  EXPECT_FALSE(isHeard()) << "the day before yesterday makes room first";
}

}  // namespace
}  // namespace qel
