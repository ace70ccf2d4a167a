#include <gtest/gtest.h>
#include <sqlite3.h>

#include <filesystem>
#include <map>
#include <regex>

#include "TestServer.h"
#include "common/File.h"
#include "common/Log.h"
#include "protocol/Frame.h"
#include "protocol/develop.h"
#include "support/DatabaseFile.h"
#include "support/HonestRequests.h"
#include "support/Hostile.h"

namespace qel {
namespace {

using namespace protocol::develop;

class Cheater : public TestServer {
 protected:
  static constexpr int kRefuse = kChange + 1;

  Cheater() {
    Log::setSink([](auto, auto, auto) {});
    for (const HonestRequests* feature : HonestRequests::all())
      for (const HonestRequest& request : feature->requests) _honest.emplace(request.opcode, request);
    server->game().handle(kRefuse, [](Request request) {
      request.player.secret("touched");
      return Answer::refuse(kBadRequest);
    });
  }
  ~Cheater() override { Log::setSink({}); }

  /// Makes Ann a player of level 80, for whom everything is open and many rewards wait. With `rich` she has plenty of
  /// every item, without it none.
  void begin(bool rich) {
    winCampaign(kBob);
    winCampaign();
    change(kAnn, [rich, this](PlayerData& data) {
      data.set("player.level", 80);
      for (const HonestRequests* feature : HonestRequests::all())
        if (feature->needs.player) feature->needs.player(data);
      prepareServer();
      if (!rich) return data.set("player.bag", Value::map());
      for (const std::string& id : data.world().config().getKeysOfTable("Item"))
        give(data, Amounts{{id, id.starts_with("IM_") ? 5000 : 500'000'000}});
      spend(data, {{std::string(CurrencyIdKind::kPower), 500}});
    });
  }
  void prepareServer() {
    for (const HonestRequests* feature : HonestRequests::all())
      if (feature->needs.server) feature->needs.server(server->game());
  }
  /// Restores Ann's data, and all that the requests need to find.
  void goBackTo(const Value& before) {
    change(kAnn, [&](PlayerData& data) {
      data.set("player", before["player"]);
      prepareServer();
    });
    // A refused request makes the server build Ann's models anew.
    ask(kRefuse);
  }
  /// Sends every request several times, so that nothing is left that is free.
  void takeWhatIsFree() {
    for (int i = 0; i < 6; ++i)
      for (const auto& [opcode, request] : _honest) ask(opcode, request.params);
    for (const char* pool : {"HeroGoldOnce", "HeroDiamondOnce"})
      for (int i = 0; i < 10; ++i) ask(kFreeRecruit, Value::map({{"poolId", pool}}));
  }
  void attackEverything(const std::function<void(int opcode, const Value& params, const Value& answer)>& check) {
    for (const int opcode : server->game().opcodes()) {
      if (opcode >= kChange) continue;
      ASSERT_TRUE(_honest.contains(opcode)) << opcode << " needs a line in its feature's tests/<feature>/requests.cpp";
      eachChange(json(_honest.at(opcode).params),
                 [&](const Value& params) { check(opcode, params, ask(opcode, params)); });
      check(opcode, Value::map(), ask(opcode, Value::map()));
    }
  }
  static std::string shown(int opcode, const Value& params) {
    return std::to_string(opcode) + " " + writeJson(params).substr(0, 300);
  }

  std::map<int, HonestRequest> _honest;
};

TEST_F(Cheater, GetsAnAnswerToEveryRequestAndNoPartialChange) {
  begin(true);
  const Value before = player().tree(), bob = player(kBob).tree();
  const auto restore = [&] { goBackTo(before); };
  for (const auto& [opcode, request] : _honest) {
    // Some requests are refused when they come faster.
    clock.advance(2);
    EXPECT_EQ(code(opcode, request.params) != GS_SUCCESS, request.refused) << opcode << " " << request.params;
    restore();
  }
  attackEverything([&](int opcode, const Value& params, const Value& answer) {
    ASSERT_TRUE(answer["resCode"].isNumber()) << shown(opcode, params);
    ASSERT_NE(answer["resCode"].integer(), GS_SERVER_ERROR) << shown(opcode, params);
    if (answer["resCode"].integer() != GS_SUCCESS) {
      ASSERT_FALSE(answer.contains("d") || answer.contains("del")) << shown(opcode, params);
      ASSERT_EQ(player().tree(), before) << shown(opcode, params);
    } else if (answer.contains("d") || answer.contains("del")) {
      for (const auto& [id, entry] : player().at("player.bag").members())
        ASSERT_TRUE(entry["count"].number(-1) >= 0 && entry["count"].number() <= 1e15) << id << shown(opcode, params);
      restore();
    }
  });
  // Ann may greet and applaud Bob, but nothing else of his may change.
  for (const char* owned : {"bag", "develop", "level", "teams", "nickname"})
    EXPECT_EQ(player(kBob).tree()["player"][owned], bob["player"][owned]) << owned;
}

TEST_F(Cheater, GetsNothingWithoutPaying) {
  begin(false);
  takeWhatIsFree();
  change(kAnn, [](PlayerData& data) { data.set("player.bag", Value::map()); });
  const auto wealth = [this] {
    double sum = 0;
    for (const auto& [id, entry] : player().at("player.bag").members()) sum += entry["count"].number();
    for (const char* owned : {"heroes", "souls"}) sum += player().at(kDevelop + owned).size();
    return sum;
  };
  double owned = wealth();
  attackEverything([&](int opcode, const Value& params, const Value&) {
    ASSERT_LE(wealth(), owned) << shown(opcode, params);
    owned = wealth();
  });
}

/// Counts the steps of all databases that are opened while this exists. Reading a table takes some steps for each row.
class DatabaseSteps {
 public:
  DatabaseSteps() { sqlite3_auto_extension(kWatch); }
  ~DatabaseSteps() { sqlite3_cancel_auto_extension(kWatch); }
  DatabaseSteps(const DatabaseSteps&) = delete;

  static std::int64_t of(const std::function<void()>& work) {
    const std::int64_t before = _all;
    work();
    return _all - before;
  }

 private:
  static int watch(sqlite3* database, char**, const void*) {
    sqlite3_progress_handler(
        database, 1, [](void*) { return ++_all, 0; }, nullptr);
    return SQLITE_OK;
  }
  inline static const auto kWatch = reinterpret_cast<void (*)()>(&watch);
  inline static std::int64_t _all = 0;
};

/// Accounts are quickly made, and all players wait while one answer reads the data of all accounts.
TEST_F(Cheater, GetsNoAnswerWhoseWorkGrowsWithTheNumberOfAccounts) {
  const DatabaseSteps steps;
  const auto stepsOfAnswersAmong = [this](int accounts) {
    start();
    for (int i = 3; i <= accounts; ++i)
      change(std::to_string(i) + "_1",
             [i](PlayerData& data) { data.set("player.nickname", "guest" + std::to_string(i)); });
    begin(true);
    // After this time most players are no longer in memory.
    clock.advance(120);
    for (int i = 0; i < accounts; ++i) server->poll();
    const Value before = player().tree();
    // Some things are looked up once and then kept for all later requests. They don't count, so every request is sent
    // once before.
    for (const auto& [opcode, request] : _honest) ask(opcode, request.params);
    goBackTo(before);
    std::map<int, std::int64_t> needed;
    for (const auto& [opcode, request] : _honest) {
      clock.advance(2);
      Value answer;
      needed[opcode] = DatabaseSteps::of([&] { answer = ask(opcode, request.params); });
      if (answer.contains("d") || answer.contains("del")) goBackTo(before);
    }
    return needed;
  };
  // Both numbers are larger than any list that players see.
  constexpr int kFew = 150, kMany = 300, kChance = 50;
  const auto few = stepsOfAnswersAmong(kFew), many = stepsOfAnswersAmong(kMany);
  for (const auto& [opcode, needed] : many)
    EXPECT_LT(needed, few.at(opcode) + kChance) << shown(opcode, json(_honest.at(opcode).params));
  EXPECT_GT(DatabaseSteps::of([this] { server->game().readAll("player.level"); }), kMany) << "that would be noticed";
  EXPECT_LT(DatabaseSteps::of([this] { server->game().readAllSecrets("seed"); }), 20 * kMany)
      << "one secret of each, not all that they have";
}

TEST_F(Cheater, PlaysOnWithoutAFriendWhoseDataIsDamaged) {
  const std::string file = testing::TempDir() + "qel-damaged-test.db";
  removeDatabase(file);
  start(file);
  begin(true);
  const Value owned = player(kBob).tree();
  server.reset();
  Database(file).run("UPDATE branch SET content = '{' || content WHERE role = '2_1'");
  std::vector<std::string> errors;
  Log::setSink([&](LogLevel level, auto, std::string_view line) {
    if (level >= LogLevel::Error) errors.emplace_back(line);
  });
  start(file);
  for (int hour = 0; hour < 30; ++hour, clock.advance(3600)) server->poll();
  EXPECT_EQ(code(kRequestPlayerInfo, "{}"), 0);
  for (const auto& [opcode, request] : _honest)
    EXPECT_NE(code(opcode, request.params), GS_SERVER_ERROR) << shown(opcode, json(request.params));
  for (const int opcode : {kRequestPlayerInfo, kRequestGetCustomData})
    EXPECT_EQ(code(opcode, "{}", kBob), GS_DAMAGED) << "he must not begin anew";
  EXPECT_EQ(errors.size(), 1u) << testing::PrintToString(errors);

  server.reset();
  // The server has not overwritten the damaged row, so it can be repaired.
  Database(file).run("UPDATE branch SET content = substr(content, 2) WHERE role = '2_1'");
  start(file);
  EXPECT_EQ(player(kBob).tree(), owned);
  server.reset();
  removeDatabase(file);
}

TEST_F(Cheater, PlaysOnWithoutDamagedChatButNotWithoutTheNeighbours) {
  const std::string file = testing::TempDir() + "qel-talk-test.db";
  removeDatabase(file);
  start(file);
  begin(true);
  for (const auto& [opcode, request] : _honest) ask(opcode, request.params);
  for (int hour = 0; hour < 48; ++hour, clock.advance(3600)) server->poll();
  server.reset();
  for (const char* name : {"chat.8.all", "chat.said", "chat.talkedOf", "arena.great", "battleguess.20000",
                           "contest.arena", "core.every.chat.leader", "spstage.best.GoM01P01"})
    Database(file).run("INSERT OR REPLACE INTO secret VALUES ('', ?, '{')", {name});
  // Damages the armies of some neighbours in the camp war, all that players have there, and a whole evening's rounds.
  for (const char* names : {"seatArmy.n1%", "seatTeam.%", "billingRound.%"}) {
    Database(file).run("UPDATE secret SET content = '{' WHERE role = '' AND name LIKE ?", {names});
    EXPECT_FALSE(Database(file).query("SELECT name FROM secret WHERE name LIKE ?", {names}).empty()) << names;
  }
  const auto damaged = [&] { return Database(file).query("SELECT name FROM secret WHERE content = '{'").size(); };
  const std::size_t rows = damaged();
  EXPECT_GT(rows, 10u);
  Log::setSink([](auto, auto, auto) {});
  Database(file).run("UPDATE secret SET content = '{' || content WHERE role = '' AND name = 'neighbours'");
  EXPECT_THROW(start(file), DatabaseError);
  Database(file).run("UPDATE secret SET content = substr(content, 2) WHERE role = '' AND name = 'neighbours'");
  for (int times = 0; times < 2; ++times) {
    start(file);
    EXPECT_EQ(code(kRequestPlayerInfo, "{}"), 0);
    for (int hour = 0; hour < 30; ++hour, clock.advance(3600)) server->poll();
    for (const auto& [opcode, request] : _honest)
      EXPECT_NE(code(opcode, request.params), GS_SERVER_ERROR) << shown(opcode, json(request.params));
    server.reset();
    EXPECT_EQ(damaged(), rows) << "for somebody who can mend it";
  }
  Log::setSink({});
  removeDatabase(file);
}

/// A bad disk loses whole pages of the database, and with them some of the player's rows.
TEST_F(Cheater, PlaysOnWithoutAFriendWhoseDataLiesOnADamagedPage) {
  const std::string file = testing::TempDir() + "qel-page-test.db";
  removeDatabase(file);
  start(file);
  begin(true);
  // Each of these rows fills a whole page, so that other writes don't touch the pages next to it.
  for (char letter = 'A'; letter <= 'I'; ++letter)
    change(kBob,
           [letter](PlayerData& data) { data.set(std::string("player.long") + letter, std::string(3500, letter)); });
  server.reset();
  std::string bytes = *readFile(file);
  const std::size_t place = bytes.find(std::string(1000, 'E'));
  ASSERT_NE(place, std::string::npos);
  constexpr std::size_t kPage = 4096, kHead = 8;
  bytes.replace(place / kPage * kPage, kHead, kHead, '\xFF');
  ASSERT_TRUE(writeFile(file, bytes));

  start(file);
  for (int hour = 0; hour < 30; ++hour, clock.advance(3600)) server->poll();
  EXPECT_EQ(code(kRequestPlayerInfo, "{}"), 0);
  for (const auto& [opcode, request] : _honest)
    EXPECT_NE(code(opcode, request.params), GS_SERVER_ERROR) << shown(opcode, json(request.params));
  EXPECT_EQ(code(kRequestPlayerInfo, "{}", kBob), GS_DAMAGED);
  EXPECT_EQ(server->game().readAll("player.longE").size(), 2u);
  server.reset();
  removeDatabase(file);
}

/// Nobody can load the damaged player, but others still read the parts of his data that are whole.
TEST_F(Cheater, PlaysOnWhicheverPartOfAFriendIsDamaged) {
  const std::string file = testing::TempDir() + "qel-part-test.db", whole = file + ".whole";
  removeDatabase(file), removeDatabase(whole);
  start(file);
  begin(true);
  server.reset();
  std::filesystem::copy_file(file, whole);
  std::map<int, Value> aboutBob;
  for (const auto& [opcode, request] : _honest) {
    const std::string params = std::regex_replace(request.params, std::regex("\"n[0-9]+_1\""), "\"2_1\"");
    if (params.find("\"2_1\"") != std::string::npos) aboutBob.emplace(opcode, json(params));
  }
  for (const char* part : {"bag", "nickname", "develop", "playerClub", "friends"}) {
    std::filesystem::copy_file(whole, file, std::filesystem::copy_options::overwrite_existing);
    Database(file).run("UPDATE branch SET content = '{' || content WHERE role = '2_1' AND name = ?", {part});
    Database(file).run("UPDATE secret SET content = '{' || content WHERE role = '2_1' AND name = ?", {part});
    start(file);
    for (const auto& [opcode, params] : aboutBob)
      EXPECT_NE(code(opcode, params), GS_SERVER_ERROR) << part << ": " << shown(opcode, params);
    EXPECT_EQ(code(kRequestPlayerInfo, "{}", kBob), GS_DAMAGED) << part;
    server.reset();
  }
  removeDatabase(file), removeDatabase(whole);
}

}  // namespace
}  // namespace qel
