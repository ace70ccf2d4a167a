/*
 * Plays the neighbours' chat on a test server whose clock the tests move by hand. The tests add
 * news or meetings through Neighbours and Meetings, let time pass, and look at what comes of it:
 * begin() opens a talk, reply() answers the line it is given, thank() brings thanks, and whoAsks()
 * a request for friendship. A line carries a text key and facts, so its words exist only once
 * Strings has put them together. The tests that use SmallTalk ask for the friend list before they
 * take anything from the game.
 */
#include "server/neighbours/SmallTalk.h"

#include <gtest/gtest.h>

#include <map>
#include <set>
#include <utility>

#include "TestServer.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "protocol/chat.h"
#include "protocol/friends.h"
#include "server/neighbours/Meetings.h"
#include "server/neighbours/Neighbours.h"
#include "support/DatabaseFile.h"

namespace qel {
namespace {

using SmallTalkTest = TestServer;

// Walks through 14 days in steps as long as the pause that SmallTalk names, in minutes, and checks
// each line that is said on the way.
TEST_F(SmallTalkTest, NeighboursChatForTwoWeeksWithoutRepeatingTexts) {
  ask(protocol::friends::kFriendList);
  auto& game = server->game();
  auto& talk = game.get<SmallTalk>();
  auto& town = game.get<Neighbours>();
  ConfigReader& config = game.world().config();
  // On the first evenings few neighbours have the chat, so it is quiet.
  clock.advance(5 * 86'400);
  // The day on which each text was last said, by its key.
  std::map<std::string, std::int64_t> said;
  // How many lines each neighbour has said on each day.
  std::map<std::pair<std::string, std::int64_t>, int> spoken;
  int lines = 0, answers = 0;
  const auto check = [&](const SmallTalk::Line& line) {
    ++lines;
    const auto day = static_cast<std::int64_t>(town.age());
    // The facts are filled into the text here. A "${" that is left over shows a place for which
    // the line brought no fact.
    const std::string words = game.world().strings().get(line.key, line.facts);
    EXPECT_EQ(words.find("${"), std::string::npos) << words;
    EXPECT_NE(words, line.key);
    // The line is counted before the comparison, so a neighbour's third line on one day passes and
    // the fourth fails.
    EXPECT_LE(++spoken[std::pair(line.roleId, day)], 3) << "nobody talks all day";
    const std::int64_t rest = config.getDataByNameIdAndKey("ChatOccasion", line.occasion, "Rest").integer();
    // The day is compared before it is overwritten in the next step. With a Rest of 10, a text
    // said on day 6 may return on day 16, but not on day 15.
    if (const auto before = said.find(line.key); before != said.end()) EXPECT_GE(day - before->second, rest) << words;
    said[line.key] = day;
  };
  for (int minutes = 0; minutes < 14 * 1440;) {
    const double pause = talk.pause();
    const TimeUtil& time = game.world().get<TimeUtil>();
    const int hour = time.remoteDate(time.now()).hour;
    EXPECT_EQ(pause == 0, hour < 6) << hour;
    // A pause of 0 means that nobody talks at this hour. The clock must move on all the same, or
    // the loop would never leave the night, so it goes on by half an hour.
    const int wait = pause > 0 ? static_cast<int>(pause) : 30;
    clock.advance(wait * 60);
    minutes += wait;
    if (pause == 0) continue;
    const auto line = talk.begin();
    if (!line) continue;
    check(*line);
    if (const auto reply = talk.reply(*line)) {
      ++answers;
      EXPECT_NE(reply->roleId, line->roleId);
      check(*reply);
      // A reply can be answered in its turn. This third line counts in lines, but not in answers.
      if (const auto more = talk.reply(*reply)) {
        check(*more);
        EXPECT_EQ(more->facts["name"], reply->facts["name"]) << "what is told is still the first one's";
      }
    }
  }
  EXPECT_GT(lines, 14 * 20);
  EXPECT_GT(answers, 14 * 2);
  EXPECT_GT(said.size(), 150u) << "most of it new";
}

/// The server on a player's own device starts anew for each visit, and must still remember what was said.
TEST_F(SmallTalkTest, AfterEachServerStartNeighboursTalkOfSomethingNew) {
  const std::string file = testing::TempDir() + "smalltalk.db";
  // What an earlier run of the test left in the file would count as already said.
  removeDatabase(file);
  start(file);
  ask(protocol::friends::kFriendList);
  // On the first evenings the chat is quiet.
  clock.advance(5 * 86'400);
  std::set<std::string> told;
  for (int visit = 0; visit < 12; ++visit) {
    start(file);
    ask(protocol::friends::kFriendList);
    const auto line = server->game().get<SmallTalk>().begin();
    // What was said is stored with the next request.
    ask(protocol::friends::kFriendList);
    // Occasions with a Pause of 0 may come again at once, so only the others must differ from
    // visit to visit. The clock stands still between the visits, so no pause can run out
    // meanwhile.
    if (!line || testConfig().getDataByNameIdAndKey("ChatOccasion", line->occasion, "Pause").integer() == 0) continue;
    EXPECT_TRUE(told.insert(line->occasion).second) << line->occasion;
  }
  EXPECT_GT(told.size(), 2u);
}

// Asks for the wording on 30 evenings, one day apart, and compares each text with the one before
// it.
TEST_F(SmallTalkTest, ARedPocketNeverHasTheTextOfTheDayBefore) {
  ask(protocol::friends::kFriendList);
  const std::string giver = server->game().get<Neighbours>().roleId(7);
  std::string before;
  for (int evening = 0; evening < 30; ++evening, clock.advance(86'400)) {
    const std::string words = server->game().get<SmallTalk>().wording("Envelope", giver, {});
    EXPECT_FALSE(words.empty());
    // exchange() returns the text of the evening before and stores the new one. On the first
    // evening it returns an empty string, which differs from the words because those are not
    // empty.
    EXPECT_NE(std::exchange(before, words), words);
  }
}

TEST_F(SmallTalkTest, NewsIsDroppedWhenItIsNoLongerTrue) {
  ask(protocol::friends::kFriendList);
  auto& game = server->game();
  auto& town = game.get<Neighbours>();
  clock.advance(86'400 * 3 + 4 * 3600);
  bool holds = false;
  const auto happens = [&] {
    // The condition reads holds through a reference, so the same news counts as true or untrue
    // depending on what the test has set before begin().
    town.addNews(
        {.roleId = town.roleId(7), .occasion = "BillingWon", .facts = Value::map({{"rank", 1}}), .isStillTrue = [&] {
           return holds;
         }});
  };
  happens();
  const auto other = game.get<SmallTalk>().begin();
  EXPECT_TRUE(!other || other->occasion != "BillingWon");
  holds = true;
  // The news is added again, because the first one was to be dropped while holds was false.
  happens();
  const auto line = game.get<SmallTalk>().begin();
  ASSERT_TRUE(line);
  EXPECT_EQ(line->occasion, "BillingWon");
  EXPECT_TRUE(town.online(line->roleId)) << "whoever speaks is here";
}

/// News about a season, and thanks for a victory of the whole camp or club, name no neighbour. Somebody must tell them,
/// too.
TEST_F(SmallTalkTest, SeasonsSeatsAndThanksAreToldInTheirChatRooms) {
  ask(protocol::friends::kFriendList);
  auto& game = server->game();
  auto& town = game.get<Neighbours>();
  // Go on to a Tuesday.
  clock.advance(86'400 * 8 + 4 * 3600);
  town.addNews({.occasion = "Season_Ladder"});
  const auto season = game.get<SmallTalk>().begin();
  ASSERT_TRUE(season);
  EXPECT_EQ(season->occasion, "Season_Ladder");
  const std::string neighbour = town.roleId(7);
  const Value seat =
      Value::map({{"seat", "The Best Seat"}, {"seatId", "KING"}, {"camp", "Inks"}, {"campId", "Group_1"}});
  bool told = false;
  // Such news is told only sometimes.
  for (int tries = 0; tries < 50 && !told; ++tries) {
    // The news is added anew on each try, as the begin() of the try before may have used it up or
    // passed it over.
    town.addNews({.roleId = neighbour, .occasion = "SeatTaken", .facts = seat});
    const auto line = game.get<SmallTalk>().begin();
    told = line && line->occasion == "SeatTaken" && line->roleId == neighbour;
  }
  EXPECT_TRUE(told);

  using protocol::chat::ChatRoomType;
  for (const auto& [occasion, room] :
       {std::pair("ThanksMarch", +ChatRoomType::kCamp), {"ThanksGiant", +ChatRoomType::kUnion}}) {
    town.addNews(
        {.occasion = occasion,
         .facts = Value::map({{"camp", "Inks"}, {"campId", "Group_1"}, {"giant", "Hadrel"}, {"giantId", "H001"}})});
    clock.advance(600);
    const auto thanks = game.get<SmallTalk>().thank();
    ASSERT_TRUE(thanks) << occasion;
    EXPECT_EQ(thanks->roomType, room) << "the town needn't read it";
  }
}

// whoAsks() takes a filter that says who may ask. The test lets everybody through, then everybody
// but the rival, then nobody, and so sees the rival first, then somebody else, then no request.
TEST_F(SmallTalkTest, ANeighbourAsksForFriendshipAfterAFightButNotTwoDaysLater) {
  winCampaign();
  auto& game = server->game();
  auto& meetings = game.get<Meetings>();
  const std::string rival = game.get<Neighbours>().roleId(12);
  change(kAnn, [&](PlayerData& ann) {
    meetings.met(ann, rival, "AskFight", Value::map({{"won", 1}, {"close", 0}}));
    const auto request = meetings.whoAsks(ann, [](std::string_view) { return true; });
    ASSERT_TRUE(request);
    EXPECT_EQ(request->roleId, rival);
    const auto other = meetings.whoAsks(ann, [&](std::string_view id) { return id != rival; });
    ASSERT_TRUE(other);
    EXPECT_NE(other->roleId, rival);
    EXPECT_FALSE(meetings.whoAsks(ann, [](std::string_view) { return false; }));
  });
  // One hour more than two days, so the meeting is just past its limit.
  clock.advance(49 * 3600);
  change(kAnn, [&](PlayerData& ann) {
    const auto later = meetings.whoAsks(ann, [](std::string_view) { return true; });
    EXPECT_TRUE(!later || later->roleId != rival) << "a fight is forgotten after two days";
  });
}

}  // namespace
}  // namespace qel
