// Invitations to duels, red pockets and reports in the chat, also while the server can't store anything.
#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <utility>

#include "TestServer.h"
#include "protocol/chat.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/hero/HeroBaseRow.h"
#include "support/DatabaseFile.h"

namespace qel {
namespace {

using namespace protocol::chat;

// Plays chat requests against a test server and then looks at what the players hold, at their
// letters and at the lists that the chat keeps in the server's secrets. The fixture adds two
// things that requests alone can't do. One makes storing throw while a condition holds, so that a
// failure can begin and end within a test. The other moves the clock by some seconds and then
// polls the server once, so that work which waits for a time gets its turn. Refunds and returned
// red pockets are checked after such steps.
class ChatHallTest : public TestServer {
 protected:
  /// While `now` returns true, everything that the server stores fails.
  [[nodiscard]] Connection failStoring(std::function<bool()> now) {
    // The condition is asked anew at each storing. It moves into the handler, but variables that
    // it captures by reference stay with the test and must outlive the connection.
    return server->game().beforeStoring().connect([now = std::move(now)] {
      if (now()) throw std::runtime_error("This can't be stored");
    });
  }
  void pass(double seconds) {
    clock.advance(seconds);
    server->poll();
  }
};

TEST_F(ChatHallTest, AFailureForOnePlayerDoesNotKeepOthersFromGettingTheirGoldBack) {
  for (const char* who : {kBob, kAnn}) {
    winCampaign(who);
    change(who, [](PlayerData& data) { data.set("player.level", 30); });
    grant("IR_Gold", 1000, who);
    grant("IM_RedPocketWorld", 1, who);
    ASSERT_EQ(code(kSendRedPocket, R"({"itemId": "IM_RedPocketWorld"})", who), 0);
    // A second passes before each invitation, so Bob's is the older one. His refund, which will
    // fail, is then due before Ann's and could hold hers up.
    clock.advance(1);
    ASSERT_EQ(code(kSendDate, R"({"message": {"content": "Who dares?"}})", who), 0);
  }
  const auto waits = [&](const char* who) { return player(who).at("player.dateBattle.messageId").integer() != 0; };
  const auto hasLetter = [&](const char* who) {
    const Value& letters = std::as_const(server->game()).secret(std::string("postbag.") + who)["all"];
    return std::ranges::any_of(letters.items(), [](const Value& one) { return one["mail"] == "Mail_RedPocket"; });
  };
  // Storing fails as soon as Bob's data shows the result of a refund: his invitation no longer
  // waits, or the letter from his red pocket is there. Ann's changes get through only if Bob's
  // failed ones are undone, because otherwise the condition would stay true.
  const Connection failing = failStoring([&] { return !waits(kBob) || hasLetter(kBob); });
  const std::int64_t gold = held("IR_Gold");
  pass(100);
  EXPECT_EQ(held("IR_Gold"), gold + 1000) << "nobody has accepted her invitation, so its cost comes back";
  EXPECT_TRUE(waits(kBob));
  pass(86400);
  EXPECT_TRUE(hasLetter(kAnn)) << "with what is left in her red pocket";
  EXPECT_FALSE(hasLetter(kBob));
}

TEST_F(ChatHallTest, TheCostOfAnInterruptedDuelComesBackAfterARestart) {
  const std::string file = testing::TempDir() + "stakes.db";
  removeDatabase(file);
  start(file);
  change(kAnn, [&](PlayerData&) {
    // As if the server had stopped during a duel for which Ann had paid.
    server->game().secret("chat.stakes") =
        json(R"({"7": {"caller": "1_1", "cost": {"id": "IR_Gold", "amount": 1000}}})");
  });
  // Read before the restart, so that a refund during the start itself would also show as a
  // difference.
  const std::int64_t gold = held("IR_Gold");
  start(file);
  bool full = true;
  const Connection failing = failStoring([&] { return full; });
  pass(2);
  EXPECT_EQ(held("IR_Gold"), gold);
  full = false;
  // Several polls leave room for a server that doesn't try again at once. The exact sum afterwards
  // shows that the cost came back once and not with each poll.
  for (int i = 0; i < 3; ++i) pass(2);
  EXPECT_EQ(held("IR_Gold"), gold + 1000);
}

TEST_F(ChatHallTest, ARedPocketSentOnAWrongDateIsReturned) {
  winCampaign();
  change(kAnn, [](PlayerData& ann) { ann.set("player.level", 30); });
  clock.advance(30 * 86400);
  grant("IM_RedPocketWorld", 1);
  ASSERT_EQ(code(kSendRedPocket, R"({"itemId": "IM_RedPocketWorld"})"), 0);
  // Now the red pocket seems to come from the future: 30 seconds later its age is 30 - 2,592,000 =
  // -2,591,970 seconds. A check that only waits for a large enough age would keep the gold for
  // another month.
  clock.advance(-30 * 86400);
  pass(30);
  const Value letters = ask(protocol::mailbox::kAllMails)["data"]["mails"];
  EXPECT_TRUE(std::ranges::any_of(letters.items(), [](const Value& one) { return one["mail"] == "Mail_RedPocket"; }));
}

/// The last player who opens a red pocket gets all that the others have left.
TEST_F(ChatHallTest, TheSharesOfARedPocketAddUpToItsGold) {
  winCampaign();
  change(kAnn, [](PlayerData& ann) { ann.set("player.level", 30); });
  grant("IM_RedPocketWorld", 1);
  ASSERT_EQ(code(kSendRedPocket, R"({"itemId": "IM_RedPocketWorld"})"), 0);
  const Value pockets = std::as_const(server->game()).secret("chat.pockets");
  // The pockets are stored by their ids. The key is text, but the request gets a number.
  const Value id = Value::map({{"id", Value((*pockets.members().begin()).first).integer()}});
  Value message;
  for (int number = 2; number < 12; ++number) {
    const std::string guest = std::to_string(number) + "_1";
    // Asked before the guest wins the campaign, because afterwards the refusal could not be seen.
    // The refused attempt must not use up the guest's share either.
    EXPECT_EQ(code(kOpenRedPocket, id, guest), protocol::develop::kLocked)
        << "new accounts must not collect gold from red pockets";
    winCampaign(guest);
    message = ask(kOpenRedPocket, id, guest)["data"]["message"];
  }
  std::int64_t found = 0;
  // `message` holds the answer to the tenth and last guest, so its list contains all the shares.
  // Rounding may make single shares uneven, but the sum must be exact.
  for (const Value& one : message["params"]["opened"].items()) found += one["rewards"].at(0)["amount"].integer();
  EXPECT_EQ(found, 7500);
}

/// The list of complaints has a limit. Players who complain about many others must not push out the complaints of the
/// rest.
TEST_F(ChatHallTest, AFewPlayersCannotPushOutTheReportsOfOthers) {
  const auto roleOf = [](int number) { return std::to_string(number) + "_1"; };
  const auto complain = [&](int from, int about) {
    return code(kReportPlayer, Value::map({{"rid", roleOf(about)}, {"content", "Boo"}, {"time", 1}, {"reason", 1}}),
                roleOf(from));
  };
  // Enough players to overfill the list: one report by the first and ten by each of the other 21
  // make 211, while 200 are kept.
  constexpr int kMany = 22;
  for (int number = 1; number <= kMany; ++number) ask(kRequestPlayerInfo, "{}", roleOf(number));
  EXPECT_EQ(complain(1, 2), protocol::develop::kLocked);
  for (int number = 1; number <= kMany; ++number) winCampaign(roleOf(number));
  // Role 99 has never sent a request, unlike the 22 above, so the server doesn't know it.
  EXPECT_EQ(complain(1, 99), protocol::develop::kBadRequest) << "nobody of that name";
  ASSERT_EQ(complain(1, 2), 0);
  EXPECT_EQ(complain(1, 2), protocol::develop::kAlreadyDone);
  for (int from = 2; from <= kMany; ++from) {
    int heard = 0;
    // One of the 13 may be the reporter himself. That still leaves at least 12 others, more than
    // the ten that are accepted.
    for (int about = 1; about <= 13; ++about) heard += complain(from, about) == 0;
    EXPECT_EQ(heard, 10) << "in a day";
  }
  const Value& reports = std::as_const(server->game()).secret("chat.reports");
  EXPECT_EQ(reports.size(), 200u);
  // The first player's only report is the oldest. Dropping the oldest ones first would have
  // removed it along with ten others.
  EXPECT_EQ(reports.at(0)["by"].text(), roleOf(1));
}

/// The chat checks whether the player has really said the words. Otherwise anybody could get others banned with
/// invented ones.
TEST_F(ChatHallTest, AReportTellsWhetherTheChatHasTheReportedWords) {
  const std::string cat = "3_1";
  for (const std::string& who : {std::string(kAnn), std::string(kBob), cat}) {
    ask(kRequestPlayerInfo, "{}", who);
    winCampaign(who);
  }
  ASSERT_EQ(code(kSay, Value::map({{"roomType", ChatRoomType::kWorld}, {"content", "Boo"}})), 0);
  ASSERT_EQ(code(kSay, Value::map({{"roomType", ChatRoomType::kPrivate}, {"roomId", kAnn}, {"content", "Psst"}}), kBob),
            0);
  // Ann said "Boo" to the world and Bob said "Psst" to Ann alone. So the third player can't have
  // heard Bob, and words of Ann's don't count against somebody else. The last words differ from
  // what Ann said by a terminal sequence that clears the screen.
  const struct {
    std::string by, about, words;
    bool isInChat;
  } cases[] = {{kBob, kAnn, "Boo", true},
               {kAnn, kBob, "Psst", true},
               {cat, kBob, "Psst", false},
               {kBob, cat, "Boo", false},
               {cat, kAnn, "\x1B[2JBoo", false}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.by + " about " + c.about);
    const Value said = Value::map({{"rid", c.about}, {"content", c.words}, {"time", 1}, {"reason", 1}});
    ASSERT_EQ(code(kReportPlayer, said, c.by), 0);
    const Value& reports = std::as_const(server->game()).secret("chat.reports");
    // Reports are accepted whether or not the words were found, and a new one goes to the end of
    // the list.
    const Value& last = reports.at(reports.size() - 1);
    EXPECT_EQ(last["heard"].boolean(), c.isInChat);
    EXPECT_EQ(last["content"].text().find('\x1B'), std::string::npos) << "it is read in a terminal";
  }
}

TEST_F(ChatHallTest, TheNewsTellOfEachRareHeroOnceAndAtOnce) {
  winCampaign();
  const auto told = [&] {
    const Value& said = std::as_const(server->game()).secret("chat." + std::to_string(ChatRoomType::kSystem) + ".all");
    return std::ranges::count_if(said.items(), [](const Value& one) { return one["params"]["key"] == "News_Cast"; });
  };
  std::int64_t came = 0;
  for (int i = 0; i < 6; ++i) {
    grant("IR_Diamond", 10'000);
    const Value drawn = ask(protocol::develop::kRecruit, R"({"poolId": "HeroDiamondTen"})")["data"]["rewards"];
    // A refused draw would bring no heroes and no news, and the comparison below would hold
    // without testing anything.
    ASSERT_EQ(drawn.size(), 10u);
    // The type is compared first, because only the code of a hero can be looked up among the hero
    // rows.
    for (const Value& one : drawn.items())
      came += one["type"] == Value(static_cast<int>(RewardType::kHero)) &&
              world().config().row<HeroBaseRow>(one["code"].view()).rarity >= 13;
    // Both numbers run over all draws so far, so a missing, late or repeated piece of news shows
    // up in the round in which it happens.
    EXPECT_EQ(told(), came) << "after " << i + 1;
  }
  // Without rare heroes the test would only have compared zeros.
  EXPECT_GT(came, 1);
}

}  // namespace
}  // namespace qel
