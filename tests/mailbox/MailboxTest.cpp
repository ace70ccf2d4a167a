/*
 * Sends letters from the server's side and checks what a client shows, counts and collects,
 * through the mailbox view or by direct requests. A new player already has a welcome letter, so
 * the first letter a test sends has id 2, and counts of unread letters include the welcome until
 * it is taken. Collecting must pay once, whichever request asks for it. Expiry is tested by moving
 * the clock, wrong dates by shifting the date.
 */
#include <gtest/gtest.h>

#include "qel/gameplay/mailbox/api.h"

#include "engine/widgets/ScrollView.h"
#include "protocol/develop.h"
#include "protocol/mailbox.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/mailbox/model/MailText.h"
#include "server/core/Goods.h"
#include "server/core/Mail.h"
#include "support/Calendar.h"
#include "support/TestClient.h"

namespace qel {
namespace {

using namespace protocol::mailbox;

// Reads the client's copy of the bag, so after a change on the server the client must have run
// before the new amount shows.
std::int64_t gold(TestClient& client) { return client.client().world().get<Bag>().count("IR_Gold"); }
Value goldOf(int amount) { return Value::list({rewardEntry("IR_Gold", amount)}); }

// One letter is collected by button, and then again by both requests, which must be refused.
TEST(Mailbox, GivesWhatALetterHoldsOnce) {
  TestClient client;
  // Gold comes in two entries of 300 and 400, which the letter has to show as one heap and pay as
  // 700.
  sendMail(client.player(), "Mail_Arena", Value::map({{"rank", 12}}),
           Value::list({rewardEntry("IR_Gold", 300), rewardEntry("IR_Gold", 400)}));
  client.run(1);
  MailboxSystem& mails = client.client().get<MailboxSystem>();
  EXPECT_EQ(mails.getMailboxModel().getUnreadCnt(), 2) << "told without asking; the welcome is the other one";

  const std::int64_t before = gold(client);
  client.open(kMailboxView).tap("Getalin");
  EXPECT_EQ(client.text("letter.title"), "Last night's applause");
  EXPECT_NE(client.text("letter.texts.content").find("Place 12"), std::string::npos);
  EXPECT_EQ(client.hand().require("letter.goods.rewards").children().size(), 1u) << "one heap, not two";
  client.tap("letter.btn_get").run(1);
  EXPECT_EQ(gold(client), before + 700);
  EXPECT_FALSE(client.shows("letter.btn_get"));
  EXPECT_EQ(mails.getMailboxModel().getUnreadCnt(), 1);
  // One set of parameters serves both requests: the single one reads mailId, the other mailIds,
  // where the same letter is even named twice.
  for (const int opcode : {kMailRewards.opcode, kAllMailRewards.opcode})
    EXPECT_NE(client.server()
                  .request(client.client().roleId(), opcode,
                           Value::map({{"mailId", 2}, {"mailIds", Value::list({2, 2})}}))["resCode"]
                  .integer(),
              0);
  // Asks the server's data, not the client's, because a wrong payment after the refusals might not
  // have reached the client yet.
  EXPECT_EQ(client.player().world().get<Bag>().count("IR_Gold"), before + 700);
}

// Neither letter is there when the view opens, so its list has to grow by itself.
TEST(Mailbox, ShowsALetterThatComesWhileItIsOpen) {
  TestClient client;
  client.open(kMailboxView).run(1);
  EXPECT_FALSE(client.shows("Getalin"));
  sendMail(client.player(), "Mail_Arena", Value::map({{"rank", 12}}), goldOf(700));
  client.run(1).tap("Getalin");
  EXPECT_EQ(client.text("letter.title"), "Last night's applause");
  // A letter like this goes to many players at once.
  sendMail(client.server(), client.client().roleId(), "Mail_Paper", Value::map({{"name", "Ann"}}));
  client.run(1);
  EXPECT_TRUE(client.shows("Stage Door"));
}

// The same letter is read by one player without the hero and one with him, and the 20 pieces may
// appear just for the second.
TEST(Mailbox, ShowsPiecesInPlaceOfAHeroWhomTheReaderHas) {
  for (const bool owned : {false, true}) {
    // A level of 1 at the hero's path is enough to make him owned.
    TestClient client{owned ? newPlayer().with(protocol::develop::heroPath("H035", "level"), 1) : newPlayer()};
    sendMail(client.player(), "Mail_Arena", Value::map({{"rank", 12}}),
             Value::list({Value::map({{"type", 3}, {"code", "H035"}, {"amount", 1}})}));
    client.run(1).open(kMailboxView).tap("Getalin").run(0.5);
    EXPECT_EQ(client.shows("20"), owned) << testing::PrintToString(client.texts());
  }
}

TEST(Mailbox, ANewLetterDoesntScrollTheOpenOne) {
  TestClient client;
  std::string words;
  // Sixty sentences make the text taller than its frame. A short one couldn't be scrolled at all.
  for (int act = 1; act <= 60; ++act) words += "In act " + std::to_string(act) + " somebody drops a Giant. ";
  sendMail(client.player(), "Mail_Club_Letter", Value::map({{"name", "Ann"}, {"text", words}}));
  client.run(1).open(kMailboxView).run(1);
  // This widget is kept over the arrival of the second letter and read again at the end, so the
  // open letter's scroll view has to stay the same object.
  const auto& texts = static_cast<const ScrollView&>(*client.hand().find("letter.texts"));
  client.drag("letter.texts", {0, 60}).run(1);
  const float place = texts.offset().y;
  // An offset of 0 would make the last comparison pass even if the new letter did reset the text.
  ASSERT_GT(place, 0);
  sendMail(client.player(), "Mail_Arena", Value::map({{"rank", 12}}), goldOf(700));
  client.run(1);
  ASSERT_TRUE(client.shows("Getalin"));
  EXPECT_EQ(texts.offset().y, place);
}

TEST(Mailbox, ExpiredLettersDisappearWhileTheMailboxIsOpen) {
  TestClient client;
  sendMail(client.player(), "Mail_Paper", Value::map({{"name", "Ann"}}));
  client.run(1).open(kMailboxView).run(1);
  // A letter without rewards stays for twenty hours after it was read.
  client.clock().advance(20 * 3600 - 60);
  // A minute before the limit the letter must still be there, which shows that the check at the
  // end isn't met too early.
  client.run(5);
  ASSERT_TRUE(client.shows("Stage Door"));
  client.clock().advance(60);
  // The mailbox stays open and nobody taps, so it has to find the expired letter by itself, for
  // which it gets 35 seconds.
  client.run(35);
  EXPECT_FALSE(client.shows("Stage Door"));
}

TEST(Mailbox, TakesAllAtOnceAndDeletesExpiredLetters) {
  TestClient client;
  const std::int64_t before = gold(client);
  // With 10 gold each, 250 letters are worth 2,500. The box keeps 200, so the 50 that are pushed
  // out have to pay their 500 by themselves.
  for (int i = 0; i < 250; ++i) sendMail(client.player(), "Mail_Arena", {}, goldOf(10));
  client.open(kMailboxView).tap("rack.btn_all").run(1);
  EXPECT_EQ(gold(client), before + 2500) << "two hundred letters are kept, and those that had to go gave what they had";
  EXPECT_EQ(client.client().get<MailboxSystem>().getMailboxModel().getOneKeyMailUnreadCnt(), 0);

  // Letters without rewards are deleted twenty hours after they were read.
  client.clock().advance(21 * 3600);
  // Asks the server for the list, so an empty result means that the letters are gone and not
  // merely hidden in the view.
  const Value answer = client.server().request(client.client().roleId(), kAllMails);
  EXPECT_EQ(answer["data"]["mails"].size(), 0u);
}

// Having been read must not start the short term of letters without rewards while there are still
// goods in the letter.
TEST(Mailbox, ALetterThatWasReadKeepsItsGoods) {
  TestClient client;
  sendMail(client.player(), "Mail_Arena", Value::map({{"rank", 12}}), goldOf(700));
  const Value box = client.server().request(client.client().roleId(), kAllMails);
  // The newest letter comes first in the list, so entry 0 is the one just sent and not the
  // welcome.
  const auto ask = [&, newest = box["data"]["mails"].at(0)["id"]](int opcode) {
    return client.server()
        .request(client.client().roleId(), opcode, Value::map({{"mailId", newest}}))["resCode"]
        .integer();
  };
  EXPECT_EQ(ask(kReadMail), 0);
  // Three days are far more than the twenty hours that a read letter without rewards has.
  client.clock().advance(3 * 86400);
  client.run(1);
  const auto held = [&] { return client.player().at("player.bag.IR_Gold.count").integer(); };
  const std::int64_t before = held();
  EXPECT_EQ(ask(kMailRewards), 0);
  EXPECT_EQ(held(), before + 700);
}

/// New letters come while the date is wrong, and old ones seem to have run out.
TEST(Mailbox, AWrongDateTakesNoGoods) {
  TestClient client;
  // Lists the ids in the order the server gives them, newest first, and asks again at each call.
  const auto waiting = [&] {
    const Value mails = client.server().request(client.client().roleId(), kAllMails)["data"]["mails"];
    std::vector<std::int64_t> ids;
    for (const Value& mail : mails.items()) ids.push_back(mail["id"].integer());
    return ids;
  };
  sendMail(client.player(), "Mail_Arena", Value::map({{"rank", 12}}), goldOf(700));
  // From a date 31 days ahead, the welcome and the first letter look expired. The next one is sent
  // under this wrong date and gets id 3.
  shiftDate(client.clock(), 31 * 86400);
  sendMail(client.player(), "Mail_Arena", Value::map({{"rank", 11}}), goldOf(800));
  EXPECT_EQ(waiting(), std::vector<std::int64_t>{3});
  shiftDate(client.clock(), -31 * 86400);
  EXPECT_EQ(waiting(), (std::vector<std::int64_t>{3, 2, 1})) << "the first is the welcome";
  const std::int64_t before = gold(client);
  client.run(1).open(kMailboxView).tap("rack.btn_all").run(1);
  // The two letters hold 700 and 800. More is allowed, because the button empties the welcome as
  // well.
  EXPECT_GE(gold(client), before + 1500);
}

TEST(Mailbox, LettersWithoutRewardsAddNothingToTake) {
  TestClient client;
  // Empties the welcome first, so that the counts below are about the paper letter alone.
  client.open(kMailboxView).tap("rack.btn_all").run(1);
  sendMail(client.player(), "Mail_Paper", Value::map({{"name", "Ann"}}));
  client.run(1);
  const MailboxModel& model = client.client().get<MailboxSystem>().getMailboxModel();
  // The two counts differ on purpose: the letter is unread, but the button that takes everything
  // would find nothing in it.
  EXPECT_EQ(model.getUnreadCnt(), 1);
  EXPECT_EQ(model.getOneKeyMailUnreadCnt(), 0);
}

TEST(Mailbox, MarkupWrittenByPlayersIsShownAsPlainText) {
  TestClient client;
  // The name holds both a tag and a placeholder. It has to come out letter by letter, neither
  // turned into a link nor filled in with a rank.
  sendMail(client.player(), "Mail_Paper", Value::map({{"name", "<a href='view://x'>${rank}</a>"}}));
  client.open(kMailboxView).tap("Stage Door");
  EXPECT_NE(client.text("letter.texts.content").find("<a href='view://x'>${rank}</a>"), std::string::npos);
}

TEST(MailText, SpeaksToAReaderWhoBetOnHimself) {
  TestClient client;
  const MailText texts(client.client().world());
  // The same template and name are used for both readers, so it is the rid alone that turns "Ann"
  // into "You".
  const auto read = [&texts](const std::string& rid) {
    return texts.getRealContent("${name} won.", Value::map({{"name", "Ann"}, {"rid", rid}}));
  };
  EXPECT_EQ(read(client.client().roleId()), "You won.");
  EXPECT_EQ(read("somebody else"), "Ann won.");
}

TEST(MailText, TellsHowLongALetterStays) {
  // Wording a time needs no player, so the client stays logged out.
  TestClient client({}, {.loggedIn = false});
  const MailText texts(client.client().world());
  // Odd seconds are dropped, but a rest below a minute counts as one: 7230 is two hours and 30
  // seconds and gives "2 h 1 min", while 90061 leaves 61 seconds after a day and an hour and gives
  // 1 min, not 2. A whole day names no minutes and keeps the blank after its "d".
  const std::pair<double, const char*> cases[] = {{0, "Gone by tonight"}, {-5, "Gone by tonight"},  {45, "1 min"},
                                                  {59, "1 min"},          {90061, "1 d 1 h 1 min"}, {7230, "2 h 1 min"},
                                                  {86400, "1 d "}};
  for (const auto& [seconds, words] : cases) EXPECT_EQ(texts.getExpireTimeStr(seconds), words) << seconds;
}

}  // namespace
}  // namespace qel
