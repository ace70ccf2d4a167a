// Letters, arenas and clubs work for players who are away. Their data isn't loaded for that, and they lose nothing.
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "TestClubs.h"
#include "engine/net/GameLink.h"
#include "engine/net/LocalNetwork.h"
#include "protocol/Frame.h"
#include "protocol/arena.h"
#include "protocol/crossarena.h"
#include "protocol/mailbox.h"
#include "protocol/playerinfo.h"
#include "server/core/Mail.h"
#include "support/DatabaseFile.h"

namespace qel {
namespace {

constexpr double kDay = 86400;

// Keeps the server's data in a file, so that calling start again works as a restart: nobody is
// loaded any more, but what was stored is still there.
class Away : public TestServer {
 protected:
  // A file left by an interrupted run would bring old players and letters into the test, so it
  // goes first.
  Away() { removeDatabase(file), start(file); }
  // The server is destroyed before its database file is removed, because it works on that file
  // until then.
  ~Away() override {
    server.reset();
    removeDatabase(file);
  }
  // Counts the letters by kind. It asks as a client does, and that request also brings in letters
  // that were waiting, even without a login.
  std::map<std::string, int> letters(const std::string& who = kAnn) {
    std::map<std::string, int> letters;
    const Value mails = ask(protocol::mailbox::kAllMails, "{}", who)["data"]["mails"];
    for (const Value& mail : mails.items()) ++letters[mail["mail"].text()];
    return letters;
  }
  // Addresses the player by role id through the server, so her data needn't be loaded. Tests that
  // call sendMail with player() reach her mailbox directly.
  void sendPrize() {
    sendMail(server->game(), kAnn, "Mail_Arena", Value::map({{"rank", 12}}),
             Value::list({rewardEntry("IR_Gold", 700)}));
  }
  void logIn() { EXPECT_EQ(code(kRequestPlayerInfo, "{}"), 0); }
  void makeStrong(const std::string& who) {
    change(who, [](PlayerData& data) {
      data.set("player.level", 54);
      for (const char* hero : {"H002", "H014", "H009", "H011", "H015", "H026", "H019", "H016", "H008"})
        data.set(std::string("player.develop.heroes.") + hero, json(R"({"level": 54, "star": 4, "quality": 44})"));
    });
  }

  std::string file = testing::TempDir() + "qel-away-test.db";
};

TEST_F(Away, ALetterWaitsForAPlayerWhoIsAwayAndArrivesOnce) {
  logIn();
  const std::int64_t before = held("IR_Gold");
  // The poll after each prize lets the server finish its work before the mailbox is looked at.
  const auto send = [&] { sendPrize(), server->poll(); };
  for (int i = 0; i < 2; ++i) send();
  // Requests from ask leave nobody online, so Ann counts as away and both prizes wait outside her
  // mailbox.
  EXPECT_EQ(server->game().readSecret(kAnn, "mails").size(), 1u) << "the welcome";
  // The restart shows that waiting letters are stored and not just held in memory.
  start(file);
  logIn();
  // The welcome and the two prizes.
  EXPECT_EQ(server->game().readSecret(kAnn, "mails").size(), 3u);
  // A second restart and login must not deliver the same letters again.
  start(file);
  logIn();
  EXPECT_EQ(letters()["Mail_Arena"], 2);
  EXPECT_EQ(code(protocol::mailbox::kMailRewards, R"({"mailId": 3})"), 0);
  EXPECT_EQ(held("IR_Gold"), before + 700);

  send();
  EXPECT_EQ(letters()["Mail_Arena"], 3) << "whoever had only lost the line does not log in again";
  send();
  // The three prizes in the mailbox pass their month, while the month of the waiting one begins
  // when it arrives.
  clock.advance(31 * kDay);
  EXPECT_EQ(letters()["Mail_Arena"], 1) << "those that she had have run out, and the one that waited is new";
  clock.advance(31 * kDay);
  logIn();
  EXPECT_EQ(letters()["Mail_Arena"], 0) << "now this one has";

  const std::int64_t now = held("IR_Gold");
  // The mailbox keeps 200 of these 250 letters. The goods of the other 50 are paid out at once, at
  // least 50 * 700 = 35,000 gold.
  for (int i = 0; i < 250; ++i) send();
  EXPECT_EQ(letters()["Mail_Arena"], 200);
  EXPECT_GE(held("IR_Gold"), now + 50 * 700) << "those without room gave what they had";
}

TEST_F(Away, LettersWithGoodsWaitAndOthersExpire) {
  logIn();
  EXPECT_EQ(code(protocol::mailbox::kMailRewards, R"({"mailId": 1})"), 0) << "the welcome";
  sendMail(player(), "Mail_Club_Letter", Value::map({{"name", "Bob"}, {"text", "Tonight at eight"}}));
  // The prizes are sent on day 35 and day 70, counted from the first login.
  for (int season = 0; season < 2; ++season) {
    clock.advance(35 * kDay);
    sendMail(player(), "Mail_Arena", Value::map({{"rank", 12}}), Value::list({rewardEntry("IR_Gold", 700)}));
  }
  // The clock is wrong when the player logs in: first it shows a day between the two letters, then one before both.
  for (const double days : {-31, -30, 61}) clock.advance(days * kDay), logIn();
  // The jumps led to days 39, 9 and back to 70, so this is day 99. Both prizes are still there,
  // because their month counts from the login on day 70, and neither the sending nor the login on
  // day 39 lets them run out. Two days later it is over.
  clock.advance(29 * kDay);
  std::map<std::string, int> all = letters();
  EXPECT_EQ(all["Mail_Arena"], 2);
  EXPECT_FALSE(all.contains("Mail_Club_Letter"));
  clock.advance(2 * kDay);
  EXPECT_FALSE(letters().contains("Mail_Arena")) << "a month after she came back";
}

/// The server notices a wrong clock only by letters that the player has read.
TEST_F(Away, GoodsSentOnAPastDateAreThereWhenTheDateIsRightAgain) {
  clock.advance(100 * kDay);
  logIn();
  sendPrize();
  // Claims the welcome and the first prize, so that the server has a read letter from day 100 to
  // compare the clock with.
  for (const char* letter : {R"({"mailId": 1})", R"({"mailId": 2})"})
    EXPECT_EQ(code(protocol::mailbox::kMailRewards, letter), 0);
  // Day 10.5, long before the letter that was just read.
  clock.advance(-89.5 * kDay);
  sendPrize();
  EXPECT_EQ(letters()["Mail_Arena"], 2);
  // Day 101. Of the three prizes, the two that are still unread remain.
  clock.advance(90.5 * kDay);
  sendPrize();
  logIn();
  EXPECT_EQ(letters()["Mail_Arena"], 2) << "the read one has gone";
}

/// In earlier versions letters with rewards ran out while the player was away.
TEST_F(Away, UnseenLettersThatAnEarlierVersionLetExpireComeBackOnce) {
  logIn();
  sendMail(player(), "Mail_Arena", Value::map({{"rank", 12}}), Value::list({rewardEntry("IR_Gold", 700)}));
  change(kAnn, [](PlayerData& ann) {
    // Puts the mailbox into the older form: no list of waiting letters, and an expiry 30 days
    // after the letter was sent.
    ann.secret("mails.waiting") = {};
    Value& letter = ann.secret("mails").editAt(0);
    letter.set("expire", letter["time"].integer() + 30 * 86400);
  });
  // 45 days are more than the 30 noted in the letter, yet the login brings it back with a new
  // month. Another 45 days then end it for good.
  clock.advance(45 * kDay);
  logIn();
  EXPECT_EQ(letters()["Mail_Arena"], 1);
  clock.advance(45 * kDay);
  logIn();
  EXPECT_EQ(letters()["Mail_Arena"], 0);
}

TEST_F(Away, ManyWaitingLettersMoveToTheMailboxAndWaitThere) {
  logIn();
  sendMail(server->game(), kAnn, "Mail_Club_Left", Value::map({{"clubName", "The Spoons"}}));
  sendPrize();
  // Earlier versions stored letters for players who are away in this form.
  Value first = std::as_const(server->game()).secret("postbag.1_1")["all"].at(0);
  first.set("expire", first["time"].integer() + 1);
  server->game().secret("postbag.1_1") = Value::map({{"all", Value::list({first})}});
  // Thirty prizes over 240 days, far longer than the month that a letter lasts once it was seen.
  for (int season = 0; season < 30; ++season) clock.advance(8 * kDay), sendPrize(), server->poll();
  // Most have moved on to the stored mailbox, so the postbag stays short however long a player is
  // away.
  EXPECT_LT(std::as_const(server->game()).secret("postbag.1_1")["all"].size(), 20u);
  logIn();
  // The prize from the start and the thirty from the loop. None ran out while waiting.
  EXPECT_EQ(letters()["Mail_Arena"], 31);
  EXPECT_EQ(letters()["Mail_Club_Left"], 1);
}

TEST_F(Away, SeasonsEndWithoutLoadingPlayersWhoAreAway) {
  makeStrong(kAnn);
  ask(protocol::crossarena::kCrossArenaData);
  // The cross arena isn't ready before this.
  clock.advance(4 * 3600);
  const Value world = ask(protocol::crossarena::kCrossArenaData)["data"]["rivals"].at(4);
  const Value town = ask(protocol::arena::kArenaData)["data"]["rivals"].at(4);
  ASSERT_EQ(
      code(protocol::crossarena::kEnterBattle, Value::map({{"rivalId", world["rid"]}, {"rivalRank", world["rank"]}})),
      0);
  ASSERT_EQ(code(protocol::arena::kChallenge, Value::map({{"rid", town["rid"]}, {"rival", town["rank"]}})), 0);
  // Three days after the last login, players are no longer attacked.
  clock.advance(3 * kDay);
  start(file);
  std::set<std::string> loaded;
  // Notes whoever is synchronized from here on. The set must stay empty while the seasons end.
  server->game().onSync([&](PlayerData& player, const Value&, const Value&) { loaded.insert(player.roleId()); });
  for (int day = 3; day < 18; ++day) clock.advance(kDay), server->poll();
  EXPECT_EQ(loaded, std::set<std::string>());

  logIn();
  const std::map<std::string, int> all = letters();
  EXPECT_EQ(all.at("Mail_CrossArena"), 1) << "she fought in one season";
  EXPECT_EQ(all.at("Mail_CrossArena_Town"), 2) << "the town did well in both";
  EXPECT_GE(all.at("Mail_CrossArena_Day"), 5);
  EXPECT_EQ(all.at("Mail_Arena"), 2) << "the boxes of her day, and the prize of her place";
  std::int64_t prisms = 0;
  const Value mails = ask(protocol::mailbox::kAllMails)["data"]["mails"];
  for (const Value& mail : mails.items())
    for (const Value& reward : mail["rewards"].items())
      if (mail["mail"].view() == "Mail_Arena" && reward["code"].view() == "IR_Diamond")
        prisms += reward["amount"].integer();
  EXPECT_EQ(prisms, 6 + 5 + 10) << "a box, the climb above 1,000, and a place below 700";
  EXPECT_EQ(player().at("player.crossArena.season")["number"].integer(), 3);
  // Another login must bring none of these letters a second time.
  logIn();
  EXPECT_EQ(letters(), all);
}

TEST_F(Away, ANewSeasonReachesAPlayerWhoReconnectsWithoutALogin) {
  makeStrong(kAnn);
  ask(protocol::crossarena::kCrossArenaData);
  const Value rival = ask(protocol::arena::kArenaData)["data"]["rivals"].at(4);
  ASSERT_EQ(code(protocol::arena::kChallenge, Value::map({{"rid", rival["rid"]}, {"rival", rival["rank"]}})), 0);
  // Comes back with an ordinary request instead of a login, as a client does after a lost
  // connection.
  const auto backAfter = [this](int days) {
    clock.advance(days * kDay);
    server->poll();
    EXPECT_EQ(code(protocol::mailbox::kUnreadMails, "{}"), 0);
  };
  // After seven days the prize is noted but the season still runs. The eighth day starts season 2.
  backAfter(7);
  EXPECT_TRUE(player().at("player.arena.prize").present());
  backAfter(1);
  EXPECT_EQ(player().at("player.arena.season").integer(), 2);
  EXPECT_EQ(player().at("player.crossArena.season.number").integer(), 2);
}

TEST_F(Away, APlayersCardShowsTheTeamForThisSeasonsLayout) {
  for (const char* who : {kAnn, kBob}) makeStrong(who), ask(protocol::arena::kArenaData, "{}", who);
  const auto team = [this] {
    return ask(protocol::playerinfo::kPlayerInfo, Value::map({{"rid", kBob}, {"showType", "arena"}}))["data"]["team"];
  };
  const std::size_t before = team().size();
  // A season lasts 8 days, so 32 days put four seasons behind and the fifth one runs.
  clock.advance(4 * 8 * kDay);
  server->poll();
  EXPECT_EQ(team().size(), before + 3) << "the fifth season has a bench";
}

using AwayFromTheClub = TestClubs;

TEST_F(AwayFromTheClub, ALeaderWhoComesBackStillLeads) {
  const auto login = [this] { return *server->accounts().login("ann", "secret"); };
  const std::string ann = std::to_string(login().id) + "_1";
  reachClubLevel(ann);
  const std::string id = foundClub(ann);
  clock.advance(15 * kDay);
  LocalNetwork network(*server);
  GameLink link(network, clock);
  link.open({"local", 0, ann, login().ticket});
  bool entered = false;
  // The callback runs during a later poll, so `entered` must outlive the loop below.
  link.request(kRequestPlayerInfo, encodeRequest({ann, "dev", Value::map()}),
               [&](GameLink::Error error, std::string_view) { entered = !error; });
  // Gives the login at most 60 frames of 1/30 second, two seconds in all. Network, link and server
  // each need their poll, or the request or its answer would get stuck.
  for (int frame = 0; frame < 60 && !entered; ++frame) {
    clock.advance(1.0 / 30);
    network.poll();
    link.poll();
    server->poll();
  }
  ASSERT_TRUE(entered);
  EXPECT_EQ(clubs().read(id)->leader(), ann);
}

}  // namespace
}  // namespace qel
