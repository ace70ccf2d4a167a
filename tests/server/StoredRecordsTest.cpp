/*
 * Checks that records changed by a request are kept if it succeeds and undone if it is refused or
 * throws, and that they are read from the database only when needed. The fixture runs a local
 * server on a database file. Its feature callback makes the record store and registers the
 * handlers, which the tests reach through ask(). A second start() builds server and store anew on
 * the same file, so whatever is found afterwards comes from the database.
 */
#include <gtest/gtest.h>

#include "server/core/StoredRecords.h"

#include "TestServer.h"
#include "common/Log.h"
#include "support/DatabaseFile.h"

namespace qel {
namespace {

// Requests: kWrite changes a club, kRefuse and kFail do so and then fail, and kLeave erases a club.
constexpr int kWrite = 60001, kRefuse = 60002, kFail = 60003, kLeave = 60004;

struct Club {
  std::string notice;
  std::map<std::string, int> members;
  template <class F>
  void fields(F& f) {
    ++looked;
    f("notice", notice);
    f("members", members);
  }
  // Computed by the feature, not stored.
  int strength = 0;
  // How often a record was read from the database or written to it.
  static inline int looked = 0;
};

class StoredRecordsTest : public testing::Test {
 protected:
  StoredRecordsTest() { start(); }
  ~StoredRecordsTest() override {
    // The store was built with a reference to the game inside the server, so it goes first, here
    // and in start().
    clubs.reset();
    server.reset();
    removeDatabase(file);
  }
  void start() {
    clubs.reset();
    server.reset();
    ServerSettings settings;
    settings.dataFile = file;
    settings.features = [this](Server& game) {
      clubs = std::make_unique<StoredRecords<Club>>(game, "club");
      const auto write = [this](const Request& request) {
        Club& club = clubs->edit(request.params["id"].view());
        club.notice = request.params["notice"].text();
        // Adding, not setting, makes a change that was kept by mistake visible: the count would be
        // 2 instead of 1.
        club.members[request.player.roleId()] += 1;
        club.strength = 7;
      };
      game.handle(kWrite, [=](Request request) { return write(request), Answer(); });
      game.handle(kRefuse, [=](Request request) { return write(request), Answer::refuse(1); });
      game.handle(kFail, [=, this](Request request) -> Answer {
        write(request);
        clubs->erase("12_1");
        throw std::runtime_error("a mistake");
      });
      game.handle(kLeave, [this](Request request) { return clubs->erase(request.params["id"].view()), Answer(); });
    };
    server = std::make_unique<LocalServer>(clock, testConfig(), testStrings(), settings);
  }
  void ask(int opcode, std::string_view id, std::string_view notice = "") {
    server->game().request("1_1", opcode, Value::map({{"id", id}, {"notice", notice}}));
  }
  std::string notice(std::string_view id) const {
    const Club* club = clubs->find(id);
    return club ? club->notice : "none";
  }

  ManualClock clock;
  std::string file = testing::TempDir() + "qel-kept-test.db";
  std::unique_ptr<LocalServer> server;
  std::unique_ptr<StoredRecords<Club>> clubs;
};

TEST_F(StoredRecordsTest, AreStoredOrUndoneWithTheRequest) {
  EXPECT_EQ(notice("12_1"), "none");
  ask(kWrite, "12_1", "eight o'clock");
  ask(kWrite, "13_1", "nine");
  EXPECT_EQ(clubs->find("12_1")->strength, 7) << "what is worked out stays as long as the record does";
  Log::setSink([](auto, auto, auto) {});
  for (const int undone : {kRefuse, kFail}) {
    for (const char* id : {"12_1", "13_1", "14_1"}) ask(undone, id, "nonsense");
    EXPECT_EQ(notice("12_1") + notice("13_1") + notice("14_1"), "eight o'clockninenone") << undone;
    EXPECT_EQ(clubs->find("12_1")->members.at("1_1"), 1);
    // The undone record is read again, and `strength` is not among its fields, so it has its
    // initial 0 and not the handler's 7.
    EXPECT_EQ(clubs->find("12_1")->strength, 0) << "worked out from what never was";
  }
  Log::setSink({});
  ask(kLeave, "13_1");
  EXPECT_EQ(clubs->ids(), std::vector<std::string>{"12_1"});
  start();
  EXPECT_EQ(clubs->ids(), std::vector<std::string>{"12_1"});
  EXPECT_EQ(notice("12_1") + notice("13_1"), "eight o'clocknone");
  EXPECT_EQ(clubs->find("12_1")->members.at("1_1"), 1);
}

TEST_F(StoredRecordsTest, AreReadOnlyWhenTheyAreNeeded) {
  for (int i = 1; i <= 200; ++i) ask(kWrite, std::to_string(i) + "_1", "hello");
  start();
  // Starts counting after the restart. The total of 3 below therefore also proves that ids() lists
  // 200 records without reading one.
  Club::looked = 0;
  EXPECT_EQ(clubs->ids().size(), 200u);
  ask(kWrite, "12_1", "eight o'clock");
  ask(kWrite, "12_1", "nine o'clock");
  EXPECT_EQ(Club::looked, 3) << "read once, written twice";
}

}  // namespace
}  // namespace qel
