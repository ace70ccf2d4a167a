/*
 * Plays friendships from the first request to the parting with two test clients on one server,
 * along with the gifts, blocks, duels and info cards around them. A step goes either through a
 * client's screens, by taps and typed text, or straight to the server with code(), which passes
 * the views by. Both ways meet in the same server data, so a test can act on one side and check
 * the other. After an action or a jump of the clock a client needs run() or wait() before its
 * screen is read. Some tests write player data directly to reach a state, such as a full bag,
 * without playing up to it.
 */
#include "qel/gameplay/friends/api.h"

#include <gtest/gtest.h>

#include <utility>

#include "config/ConfigReader.h"
#include "engine/Stage.h"
#include "engine/widgets/TableView.h"
#include "protocol/develop.h"
#include "protocol/friends.h"
#include "protocol/playerinfo.h"
#include "qel/base/Events.h"
#include "qel/gameplay/club/model/ClubArena.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/ladder/controller/FriendPvpSystem.h"
#include "qel/gameplay/playerinfo/PlayerInfoSystem.h"
#include "qel/gameplay/rank/api.h"
#include "server/neighbours/Neighbours.h"
#include "support/Calendar.h"
#include "support/CheckLayout.h"
#include "support/NotEmpty.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::friends;

/// A player who has unlocked friends and the chat.
NewPlayer playerWithFriends() { return newPlayer().with(wonUpTo("M02P04")).with("player.level", 10); }

/// Two people on one server.
class FriendsTest : public testing::Test {
 protected:
  // ann must stay above bob. Members are built in the order of their declaration, and bob's
  // options point at her. They are destroyed in reverse, so she also outlives him.
  TestClient ann{playerWithFriends(), {.account = "ann"}};
  // The account name is what others see: the tests look for "xavier" in lists and find him by
  // typing "Xavi".
  TestClient bob{playerWithFriends(), {.account = "xavier", .sharesServerOf = &ann}};
  static std::string id(TestClient& who) { return who.client().roleId(); }
  // Sends a request as this player and keeps only the result code, where 0 means success. Tests
  // that need the data of an answer call request() themselves.
  static int code(TestClient& who, int opcode, const Value& params) {
    return who.server().request(id(who), opcode, params)["resCode"].asInt();
  }
  // Needs no open view, and can be called again after a friendship has ended. A failed ASSERT
  // leaves only this helper, not the test that called it.
  void befriend() {
    ASSERT_EQ(code(ann, kApplyFriend, Value::map({{"rid", id(bob)}, {"message", "Hello!"}})), 0);
    ASSERT_EQ(code(bob, kAnswerApply, Value::map({{"rid", id(ann)}, {"yes", true}})), 0);
  }
};

TEST_F(FriendsTest, TwoPlayersBecomeFriendsAndPartAgain) {
  ann.open(kFriendView, {.tabType = kFind}).tap("main.search.name").type("Xavi").tap("main.search.btn_search").run(1);
  ann.tap("Be friends").run(1).tap("main.message").type("Encore?").tap("main.btn_apply").run(1);
  ASSERT_EQ(ann.sent(kApplyFriend).size(), 1u) << ::testing::PrintToString(ann.texts());
  EXPECT_EQ(ann.sent(kApplyFriend)[0]["rid"].text(), id(bob)) << ::testing::PrintToString(ann.texts());
  EXPECT_EQ(ann.sent(kApplyFriend)[0]["message"].text(), "Encore?") << "in place of the suggested message";
  ann.open(kFriendView, {.tabType = kApply}).run(1);
  // Her own open request is counted on the same tab on which Bob will find it as one to answer.
  EXPECT_TRUE(ann.shows("Hands you hold out: 1"));
  bob.run(1);
  // The red point stands for the unanswered request: it is there before Bob has opened any view,
  // and must go once he has accepted.
  EXPECT_TRUE(bob.client().get<FriendSystem>().hasRedPoint());
  bob.open(kFriendView, {.tabType = kApply}).run(1).tap("Take hand").run(1);
  EXPECT_FALSE(bob.client().get<FriendSystem>().hasRedPoint());
  ann.open(kFriendView).run(1);
  EXPECT_TRUE(ann.shows("xavier"));
  EXPECT_TRUE(ann.shows("Here now"));
  ann.tap("Nickname").run(1).tap("main.name").type("Xav").run(0.2).tap("main.btn_ok").run(1);
  EXPECT_EQ(ann.text("main.chosen.name"), "Xav");
  // The entry passed in carries only the nickname, so "Xav" in the next check can only come from
  // the name Ann has just saved.
  ann.client().get<FriendSystem>().addRecentFriend(Value::map({{"rid", id(bob)}, {"nickname", "xavier"}}));
  EXPECT_EQ(ann.client().get<FriendSystem>().list(kRecent)[0].shownName(), "Xav") << "everywhere";
  ann.tap("main.chosen.more.btn_part").run(1).tap("Let go").run(1);
  // Both lists are read from the server, since parting must end the friendship for Bob too and not
  // just clear Ann's view.
  for (TestClient* who : {&ann, &bob})
    EXPECT_EQ(who->server().request(id(*who), kFriendList)["data"]["friends"].size(), 0u);
}

TEST_F(FriendsTest, TheListShowsWhoGoesOfflineAndTheSearchWhoIsAFriend) {
  befriend();
  // Without this hour, the time Bob came and the time he left would both read "just now", and the
  // check of his state could not tell them apart.
  ann.clock().advance(3600);
  ann.open(kFriendView).run(1);
  ASSERT_TRUE(ann.shows("Here now"));
  bob.setReachable(false);
  bob.breakConnection();
  bob.run(1);
  // Ann's view stays open and is not touched, so the change has to reach it by itself in this
  // time.
  ann.run(35);
  EXPECT_FALSE(ann.shows("Here now"));
  EXPECT_EQ(ann.text("main.chosen.state"), "just now") << "he was last seen now, not when he came an hour ago";
  ann.open(kFriendView, {.tabType = kFind}).tap("main.search.name").type("Xavi").tap("main.search.btn_search").run(1);
  EXPECT_TRUE(ann.shows("You are friends."));
  EXPECT_FALSE(ann.shows("Be friends"));
}

TEST_F(FriendsTest, TheListIsNotCalledEmptyBeforeTheServerHasAnswered) {
  befriend();
  constexpr int kTwoSeconds = 60;
  // The delay outlasts the run(1) below and is over within the run(5). The first check therefore
  // sees the view before the answer, the second one after it.
  ann.setDelay(kTwoSeconds);
  ann.client().open(Route::to(kFriendView));
  ann.run(1);
  EXPECT_FALSE(ann.shows("Find somebody"));
  ann.run(5);
  EXPECT_TRUE(ann.shows("xavier"));
  // Bob is the only friend, so his removal leaves a list that is really empty, and now the offer
  // to find somebody is right.
  ann.client().get<FriendSystem>().requestRemoveFriend(id(bob));
  ann.run(9);
  EXPECT_TRUE(ann.shows("Find somebody"));
}

TEST_F(FriendsTest, TheSuggestedMessageOfARequestIsNotCut) {
  for (const char* type : {"Level", ""}) {
    Friend met;
    met.recommendType = type;
    ann.open(kFriendAddPopView, met).run(1);
    // The expected text is asked from FriendSystem with the same type, so the check holds for any
    // wording and fails if the field shortens it.
    EXPECT_EQ(ann.text("main.message"), ann.client().get<FriendSystem>().getRecommendMessage(type, ""));
  }
}

TEST_F(FriendsTest, ARequestNeedsNoMessage) {
  Friend met;
  met.rid = id(bob);
  // One Backspace after the tap has to delete the whole suggestion, not just its last letter, for
  // the message sent below to be empty.
  ann.open(kFriendAddPopView, met).tap("main.message").client().stage().key(Key::Backspace);
  ann.tap("main.btn_apply").run(1);
  EXPECT_EQ(ann.sent(kApplyFriend).at(0)["message"].text(), "") << "the suggested message was deleted";
}

/// Longer names are cut, so nobody would be found, and the player must know why.
TEST_F(FriendsTest, ASearchForATooLongNameTellsTheLimit) {
  // The name has 13 letters, one more than allowed. The hint must come while typing, as the search
  // button is never tapped.
  ann.open(kFriendView, {.tabType = kFind}).tap("main.search.name").type("Xavierissimus").run(0.2);
  EXPECT_TRUE(ann.shows("At most 12 letters."));
}

TEST_F(FriendsTest, ChatMessagesDoNotRebuildTheHeadOfTheChosenFriend) {
  befriend();
  ann.open(kFriendView).run(1);
  // Gives the address of the head's node. A rebuilt head would look the same, so the test compares
  // identity instead of appearance.
  const auto head = [&] { return ann.hand().find("main.chosen.head")->children().front().get(); };
  const Node* before = head();
  // Sends the refresh event directly, so the test needs no real chat message.
  ann.client().world().dispatch(EVT_REDPOINT_REFRESH);
  ann.run(0.1);
  EXPECT_EQ(head(), before) << "each chat message refreshes the screen";
}

TEST_F(FriendsTest, AFriendWhomThePlayerWritesToIsListedAsMetLately) {
  ASSERT_EQ(code(bob, kApplyFriend, Value::map({{"rid", id(ann)}, {"message", "Hello!"}})), 0);
  ann.run(1);
  // Bob's request is already waiting, so Ann's own one makes them friends at once and nobody has
  // to accept anything.
  ann.client().get<FriendSystem>().requestAddFriend(id(bob), "Hello!");
  ann.run(1);
  EXPECT_TRUE(ann.shows("You are friends")) << "both had sent a request";
  ann.open(kFriendView, {.tabType = kRecent}).run(1).tap("Choose a friend").run(1).tap("Write").run(1);
  // This refers to the list that FriendSystem keeps. The last check reads it again after Bob has
  // gone, and a copy would still call him online.
  const auto& met = ann.client().get<FriendSystem>().list(kRecent);
  ASSERT_EQ(met.size(), 1u);
  EXPECT_EQ(met[0].rid, id(bob));
  EXPECT_TRUE(met[0].online);
  bob.setReachable(false);
  bob.breakConnection();
  bob.run(2);
  ann.run(1);
  ann.open(kFriendView, {.tabType = kRecent}).run(1);
  EXPECT_FALSE(met[0].online);
}

TEST_F(FriendsTest, TheEmptyTabOfConversationsOffersASearchOnlyIfThereAreRealPlayers) {
  // This client shares nobody's server, so no other player is on it. Ann's server has Bob, and
  // that is the difference between the two halves of the test.
  TestClient alone{playerWithFriends()};
  alone.open(kFriendView, {.tabType = kRecent}).run(1);
  checkLayout(alone, "talks-alone.png");
  EXPECT_TRUE(alone.shows("nobody else is here")) << ::testing::PrintToString(alone.texts());
  EXPECT_FALSE(alone.shows("Find somebody")) << "there are only neighbours to find";
  ann.open(kFriendView, {.tabType = kRecent}).run(1);
  checkLayout(ann, "talks-paper.png");
  ann.tap("Find somebody").run(1);
  // No name has been typed: the search that the button opens must already propose Bob.
  EXPECT_TRUE(ann.shows(bob.client().world().get<Player>().getNickName())) << ::testing::PrintToString(ann.texts());
}

TEST_F(FriendsTest, PlayersCompareTheirTeamsAndFightADuel) {
  // Makes Bob stronger than Ann in one known point, which the comparisons below rely on.
  bob.player().set("player.develop.heroes.H002.star", 5);
  const auto compare = [&](const std::string& rid) {
    return ann.server().request(id(ann), protocol::playerinfo::kCompareTeams,
                                Value::map({{"rid", rid}, {"type", CombatCmpType::kCommon}}));
  };
  const Value sides = compare(id(bob))["data"];
  EXPECT_LT(sides["own"]["combat"].number(), sides["other"]["combat"].number());
  const auto& ways = sides["ways"].items();
  const auto stars = std::ranges::find_if(ways, [](const Value& way) { return way["id"].view() == "HeroStar"; });
  ASSERT_NE(stars, ways.end());
  // The players start alike, so the gap is what raising H002 from one star to five has added: 5 -
  // 1 = 4.
  EXPECT_EQ((*stars)["other"].integer() - (*stars)["own"].integer(), 4);
  // A neighbour's id, "n", a number and "_1", works like that of a player. One's own id and an
  // unknown one are refused.
  EXPECT_GT(compare("n5_1")["data"]["other"]["combat"].number(), 0);
  EXPECT_NE(compare(id(ann))["resCode"].integer(), 0);
  EXPECT_NE(compare("9999_1")["resCode"].integer(), 0);
  const auto hero = [&](const char* heroId) {
    return ann.server().request(id(ann), protocol::playerinfo::kPlayerHero,
                                Value::map({{"rid", id(bob)}, {"heroId", heroId}}));
  };
  EXPECT_EQ(hero("H002")["data"]["star"].integer(), 5);
  EXPECT_NE(hero("H049")["resCode"].integer(), 0) << "he doesn't have that one";

  // Now the same through the screens: from Bob's card to the comparison, back to the card, and on
  // to the duel. The request for the fight is sent once, though two views lie before it.
  ann.client().get<PlayerInfoSystem>().tryEnterInfoView(PlayerInfoShowEvn::kCommon, id(bob));
  ann.run(1).tap("main.btn_compare").run(1);
  EXPECT_TRUE(ann.shows("Snippets make stars."));
  ann.tap("btn_close").run(1).tap("Duel").run(1);
  EXPECT_EQ(ann.viewName(), "FriendPkTeamView");
  ann.tap("main.btn_fight").run(1);
  EXPECT_EQ(ann.sent(kFriendPk).size(), 1u);
}

/// In the Arena Bob has another team than in duels.
TEST_F(FriendsTest, ThePopupBeforeADuelShowsTheTeamsThatWillFight) {
  const Value hero = Value::map({{"level", 1}, {"quality", 10}, {"star", 1}});
  for (const char* id : {"H007", "H008"}) bob.player().set(protocol::develop::heroPath(id), hero);
  // The teams differ in size, so counting the heroes on the stage tells them apart: 1 means MAIN,
  // 2 would mean ARENA.
  bob.player().set("player.teams.ARENA.waves", Value::list({Value::map({{"1", "H007"}, {"2", "H008"}})}));
  bob.player().set("player.teams.MAIN.waves", Value::list({Value::map({{"1", "H002"}})}));
  // The popup must show the MAIN team even when the card was opened from the Arena.
  for (const char* from : {PlayerInfoShowEvn::kCommon, PlayerInfoShowEvn::kArena}) {
    ann.client().get<PlayerInfoSystem>().tryEnterInfoView(from, id(bob));
    ann.run(1).tap("Duel").wait(kFriendPkTeamView.name);
    EXPECT_EQ(ann.client().scene().popups().top()->view().child("main.other.stage").children().size(), 1u) << from;
    // The next round reads the popup on top, so none of this round may be left.
    ann.client().scene().popups().closeAllPopups();
  }
}

TEST_F(FriendsTest, AfterADuelTheViewThatBeganItOpensAgain) {
  befriend();
  // Plays a battle that has already been started through to its end: skips it, waits for the
  // result and leaves. What opens afterwards is left to the caller to check.
  const auto fight = [this] {
    ann.wait("battlePlayer").run(8).tap("btn_skip").wait("battleResultView").run(2).tap("main.btn_leave");
  };
  ann.client().switchScene("mainScene");
  ann.run(2).open(kFriendView).run(1).tap("main.chosen.btn_duel");
  fight();
  ann.wait(kFriendView.name).run(1);

  ann.open(kHeroRankView, {"H002"}).run(1).tap("main.best.rank_2").run(1).tap("Duel").run(1).tap("main.btn_fight");
  fight();
  ann.wait(kFriendPkTeamView.name).run(1);
  // The team popup came back first. Closing it must uncover the ranking from which the duel began,
  // still set to H002.
  ann.client().stage().key(Key::Back);
  ann.run(1);
  EXPECT_TRUE(ann.shows("Brenic")) << "the ranking of the same hero: " << testing::PrintToString(ann.texts());

  // The main team of a player who is offline fights without him, so no duel room opens.
  bob.setReachable(false);
  bob.breakConnection();
  bob.run(2);
  // The duel view is entered from the bag, so after the fight it is the bag that has to open
  // again.
  ann.open("bagView").run(1).client().get<FriendPvpSystem>().tryEnter();
  ann.wait(kFriendPvpView.name).run(2).tap("btn_team").run(1).tap("Fight them");
  fight();
  ann.wait("bagView");
}

/// Friends who are online come first in the list.
TEST_F(FriendsTest, AfterADuelTheSameFriendIsChosenThoughHeHasLeft) {
  befriend();
  // Twenty neighbours are written straight into Ann's data. With Bob that makes 21 friends, enough
  // for his place in the list to change when he goes offline.
  for (int number = 1; number <= 20; ++number)
    ann.player().secret("friends").edit("friends").set(ann.server().get<Neighbours>().roleId(number),
                                                       Value::map({{"close", 0}}));
  ann.client().switchScene("mainScene");
  ann.run(2).open(kFriendView).run(1);
  ASSERT_EQ(ann.text("main.chosen.name"), "xavier");
  ann.tap("main.chosen.btn_duel").wait("battlePlayer");
  // Bob leaves while the battle is running, and ten minutes pass on the clock before Ann returns
  // to the list.
  bob.setReachable(false);
  bob.breakConnection();
  bob.run(2);
  ann.run(8).clock().advance(600);
  ann.tap("btn_skip").wait("battleResultView").run(2).tap("main.btn_leave").wait(kFriendView.name).run(1);
  // Gives the last check its meaning: if Bob were still first, a view that simply chose the first
  // friend would pass as well.
  EXPECT_NE(ann.client().get<FriendSystem>().list(kGame).front().rid, id(bob));
  EXPECT_EQ(ann.text("main.chosen.name"), "xavier");
}

TEST_F(FriendsTest, ANewNameForAFriendReplacesTheOldOne) {
  befriend();
  // The field starts out filled with "Xavi". Typing must replace that text, so "Captain" is sent
  // and not "XaviCaptain".
  ann.open(kFriendRemarkView, {.rid = id(bob), .remark = "Xavi"}).run(1);
  ann.tap("main.name").type("Captain").tap("main.btn_ok").run(1);
  ASSERT_EQ(ann.sent(kFriendRemark).size(), 1u);
  EXPECT_EQ(ann.sent(kFriendRemark)[0]["remark"].text(), "Captain");
}

TEST_F(FriendsTest, ACardTellsAtOnceWhatARequestHasMadeOfTwoPlayers) {
  ASSERT_EQ(code(bob, kApplyFriend, Value::map({{"rid", id(ann)}, {"message", "Hello!"}})), 0);
  // Opens the card of a player and sends a request from it. The card is not opened again
  // afterwards, so it has to update itself.
  const auto ask = [this](const std::string& other) {
    ann.client().get<PlayerInfoSystem>().tryEnterInfoView(PlayerInfoShowEvn::kCommon, other);
    ann.run(1).tap("Be friends").run(1).tap("main.btn_apply").run(1);
  };
  // This neighbour has not asked Ann, so one request makes no friendship yet and the card can only
  // say that it is under way.
  ask("n5_1");
  EXPECT_EQ(ann.text("addfriendbtn"), "Hand held out");
  ann.tap("btn_close").run(1);
  ask(id(bob));
  EXPECT_FALSE(ann.shows("addfriendbtn")) << "he had asked as well, so they are friends";
}

TEST_F(FriendsTest, ACardFromTheArenaAlsoShowsTheSubstitutes) {
  const auto team = [this] {
    return ann.server().request(id(ann), protocol::playerinfo::kPlayerInfo,
                                Value::map({{"rid", "n5_1"}, {"showType", "arena"}}))["data"]["team"];
  };
  EXPECT_LE(team().size(), 6u);
  // Moves on by 4 * 8 = 32 days. Before that the team has at most six heroes, afterwards nine, so
  // at least three are substitutes.
  ann.clock().advance(4 * 8 * 86400);
  const Value whole = team();
  EXPECT_EQ(whole.size(), 9u) << "the fifth season has a bench";
  // Each hero on the card, substitutes included, must also open by itself with the same type. The
  // server refuses heroes that it does not find with the player.
  for (const Value& hero : whole.items())
    EXPECT_EQ(ann.server()
                  .request(id(ann), protocol::playerinfo::kPlayerHero,
                           Value::map({{"rid", "n5_1"}, {"heroId", hero["id"]}, {"type", "arena"}}))["resCode"]
                  .integer(),
              0)
        << hero["id"].text() << " can be opened";
}

TEST_F(FriendsTest, ACardFromTheClubArenaShowsTheTeamOfItsTheme) {
  World& world = ann.client().world();
  // Takes the themes from the table itself, so a theme added there is tested without a change
  // here.
  for (const std::string& theme : notEmpty(world.config().getKeysOfTable("ClubArenaTheme"))) {
    const Value card = ann.server().request(
        id(ann), protocol::playerinfo::kPlayerInfo,
        Value::map({{"rid", "n5_1"}, {"showType", CombatCmpType::kClubArena}, {"themeId", theme}}))["data"];
    EXPECT_TRUE(card["game"].contains("rank")) << theme;
    // With an empty team the loop below would check nothing and still pass.
    EXPECT_GT(card["team"].size(), 0u) << theme;
    for (const Value& hero : card["team"].items())
      EXPECT_TRUE(isAllowedIn(world, world.config().row<ClubArenaThemeRow>(theme), hero["id"].view()))
          << theme << hero["id"].text();
  }
}

TEST_F(FriendsTest, FriendsGiveEachOtherEnergyOnceADay) {
  befriend();
  const Value toBob = Value::map({{"rids", Value::list({id(bob)})}}),
              toAnn = Value::map({{"rids", Value::list({id(ann)})}});
  EXPECT_EQ(code(ann, kGiveGifts, toBob), 0);
  // The second gift to the same friend on one day is refused.
  EXPECT_NE(code(ann, kGiveGifts, toBob), 0);
  const auto energy = [&] { return bob.player().world().get<Bag>().count("IR_Power"); };
  const std::int64_t before = energy();
  EXPECT_EQ(code(bob, kTakeGifts, toAnn), 0);
  // One gift is worth 2 energy, while the counter in the next line counts gifts and so rises by 1.
  EXPECT_EQ(energy(), before + 2);
  EXPECT_EQ(bob.player().at("player.friendInfo.taken").integer(), 1);
  EXPECT_NE(code(bob, kTakeGifts, toAnn), 0);
  ann.run(1);
  ann.clock().advance(86400);
  ann.run(1);
  EXPECT_EQ(code(ann, kGiveGifts, toBob), 0);

  // An unclaimed gift is still there when the next one comes.
  EXPECT_EQ(code(bob, kTakeGifts, toAnn), 0);
  // Bob takes nothing on these two days, so two gifts of 2 energy add up to the 4 expected below.
  for (int day = 0; day < 2; ++day) {
    ann.clock().advance(86400);
    ann.run(1);
    EXPECT_EQ(code(ann, kGiveGifts, toBob), 0);
  }
  const std::int64_t held = energy();
  EXPECT_EQ(code(bob, kTakeGifts, toAnn), 0);
  EXPECT_EQ(energy(), held + 4) << "two gifts";

  // Ending and renewing a friendship brings no further gift on the same day.
  EXPECT_EQ(code(ann, kRemoveFriend, Value::map({{"rid", id(bob)}})), 0);
  EXPECT_EQ(code(bob, kTakeGifts, toAnn), GS_BAD_REQUEST) << "he is no friend any more, and has not taken ten gifts";
  befriend();
  // Ann already gave on the last day of the loop above. That has to be remembered although the
  // friendship was ended in between.
  EXPECT_NE(code(ann, kGiveGifts, toBob), 0);

  // Gifts wait while the player has no room for stamina.
  ann.clock().advance(86400);
  ann.run(1);
  EXPECT_EQ(code(ann, kGiveGifts, toBob), 0);
  const std::int64_t most = bob.player().world().get<Bag>().holdingLimit("IR_Power");
  bob.player().set("player.bag.IR_Power.count", most);
  // The refusal must not use up the gift: as soon as there is room, the same request succeeds.
  EXPECT_EQ(code(bob, kTakeGifts, toAnn), kNoRoomForGifts);
  bob.player().set("player.bag.IR_Power.count", 10);
  EXPECT_EQ(code(bob, kTakeGifts, toAnn), 0);

  // A player can give and take ten gifts a day, from all friends together.
  bob.player().set("player.friendInfo.given", 10);
  // Bob has given Ann nothing so far, so it is the counter of the day that refuses, not the rule
  // of one gift for each friend.
  EXPECT_EQ(code(bob, kGiveGifts, toAnn), kGiftLimit);
  bob.player().set("player.friendInfo.taken", 10);
  const std::int64_t full = energy();
  EXPECT_EQ(code(bob, kTakeGifts, toAnn), kGiftLimit);
  EXPECT_EQ(energy(), full);

  // Only one of the three gifts can still be taken today. The other two wait for tomorrow.
  bob.player().secret("friends").edit("friends").edit(id(ann)).set("got", 3);
  // With 9 taken, the limit of ten lets one gift through, 2 energy. Setting the counter to 0
  // stands for the next day and brings the other two, 4 energy: 2 + 4 = 6 in all.
  for (const int taken : {9, 0}) {
    bob.player().set("player.friendInfo.taken", taken);
    EXPECT_EQ(code(bob, kTakeGifts, toAnn), 0) << taken;
  }
  EXPECT_EQ(energy(), full + 6);
}

TEST_F(FriendsTest, ANewDayAllowsNewGiftsWhileTheListIsOpen) {
  befriend();
  ann.open(kFriendView).run(1);
  // The button beside the gift is measured before and after giving. If the row closed up when
  // "Give Pep" disappears, a second tap could hit something else.
  const auto place = [this] { return ann.hand().require("main.chosen.btn_write").worldBounds(); };
  const Rect before = place();
  ann.tap("Give Pep").run(1);
  EXPECT_FALSE(ann.shows("Give Pep"));
  EXPECT_EQ(place(), before) << "nothing moves under the finger";
  checkLayout(ann, "friends-given.png");
  // Midnight passes with the view open, and the button must return without the view being opened
  // again.
  ann.clock().advance(86400);
  ann.run(3);
  EXPECT_TRUE(ann.shows("Give Pep"));
  EXPECT_EQ(code(bob, kGiveGifts, Value::map({{"rids", Value::list({id(ann)})}})), 0);
  ann.run(2).tap("Claim Pep").run(1);
  EXPECT_EQ(ann.sent(kTakeGifts).size(), 1u);
}

TEST_F(FriendsTest, ANeighbourGivesAGiftBackTheNextDay) {
  // Replaces all of Ann's friend data with this one neighbour, which saves sending a request and
  // waiting for the answer.
  ann.player().secret("friends") = Value::map({{"friends", Value::map({{"n1_1", Value::map({{"close", 0}})}})}});
  const Value toNeighbour = Value::map({{"rids", Value::list({"n1_1"})}});
  // There is no gift to take yet, and that gives the same code as a day's limit that is used up.
  EXPECT_EQ(code(ann, kTakeGifts, toNeighbour), kGiftLimit);
  EXPECT_EQ(code(ann, kGiveGifts, toNeighbour), 0);
  EXPECT_NE(code(ann, kGiveGifts, toNeighbour), 0) << "once a day";
  ann.clock().advance(86400);
  ann.run(1);
  // A low count makes sure there is room. At the holding limit the answer would be kNoRoomForGifts
  // instead.
  ann.player().set("player.bag.IR_Power.count", 10);
  EXPECT_EQ(code(ann, kTakeGifts, toNeighbour), 0);
  EXPECT_NE(code(ann, kTakeGifts, toNeighbour), 0);
}

TEST_F(FriendsTest, TheMessageOfARequestIsCleanedOfInvisibleCharacters) {
  const std::string turned = "\xE2\x80\xAE", unseen = "\xE2\x80\x8B";
  ASSERT_EQ(
      code(ann, kApplyFriend, Value::map({{"rid", id(bob)}, {"message", turned + "Hel" + unseen + "lo,\n\n you!"}})),
      0);
  // Both special characters are gone, and the two line breaks with the space after them have
  // become a single space.
  EXPECT_EQ(bob.server().request(id(bob), kFriendList)["data"]["applies"].at(0)["message"].text(), "Hello, you!");
}

TEST_F(FriendsTest, BlockingAPlayerEndsFriendshipsAndRequests) {
  const auto count = [&](TestClient& who, const char* list) {
    return who.server().request(id(who), kFriendList)["data"][list].size();
  };
  befriend();
  EXPECT_EQ(code(bob, kAddToBlackList, Value::map({{"rid", id(ann)}})), 0);
  for (TestClient* who : {&ann, &bob}) EXPECT_EQ(count(*who, "friends"), 0u) << "they were friends";
  // Bob has to unblock Ann first, or her next request would be answered with kIsIgnored.
  EXPECT_EQ(code(bob, kLeaveBlackList, Value::map({{"rid", id(ann)}})), 0);
  ASSERT_EQ(code(ann, kApplyFriend, Value::map({{"rid", id(bob)}})), 0);
  ASSERT_EQ(code(ann, kApplyFriend, Value::map({{"rid", "n1_1"}})), 0);
  ASSERT_EQ(count(bob, "applies"), 1u);
  EXPECT_EQ(code(ann, kAddToBlackList, Value::map({{"rid", id(bob)}})), 0);
  EXPECT_EQ(count(bob, "applies"), 0u) << "blocking somebody takes the own request back";
  EXPECT_EQ(ann.server().request(id(ann), kFriendList)["data"]["asked"].integer(), 1)
      << "only her request to the neighbour";
  EXPECT_EQ(code(ann, kAddToBlackList, Value::map({{"rid", "n1_1"}})), 0);
  // Neighbours accept within 23 hours. If blocking had left the request open, n1_1 would be a
  // friend by now.
  ann.clock().advance(23 * 3600);
  EXPECT_EQ(count(ann, "friends"), 0u) << "the request to a blocked neighbour has ended, too";
  // Ann's own block is lifted, so that the refusals below come from Bob's list alone.
  EXPECT_EQ(code(ann, kLeaveBlackList, Value::map({{"rid", id(bob)}})), 0);
  EXPECT_EQ(code(bob, kAddToBlackList, Value::map({{"rid", id(ann)}})), 0);
  EXPECT_EQ(code(ann, kApplyFriend, Value::map({{"rid", id(bob)}, {"message", ""}})), kIsIgnored);
  EXPECT_EQ(code(ann, kFriendPk, Value::map({{"rid", id(bob)}})), kIsIgnored);
  EXPECT_EQ(code(ann, kApplyFriend, Value::map({{"rid", "n1_1"}, {"message", std::string(500, 'x')}})), GS_BAD_REQUEST);
  EXPECT_EQ(code(ann, kApplyFriend, Value::map({{"rid", id(ann)}, {"message", ""}})), GS_BAD_REQUEST);
  int refused = 0;
  // Only kTooManyApplies is counted, adding 1 for each. With 10 of 40 refused this way, the other
  // 30 got past the limit.
  for (int number = 1; number <= 40; ++number)
    refused += code(ann, kApplyFriend, Value::map({{"rid", "n" + std::to_string(number) + "_1"}})) == kTooManyApplies;
  EXPECT_EQ(refused, 10);
}

TEST_F(FriendsTest, NewcomersCanOnlyAcceptRequests) {
  // Cat is a plain new player without the progress that playerWithFriends() adds, so friends are
  // still locked for her.
  TestClient cat{newPlayer(), {.account = "cat", .sharesServerOf = &ann}};
  const Value toAnn = Value::map({{"rid", id(ann)}});
  EXPECT_EQ(code(cat, kApplyFriend, toAnn), protocol::develop::kLocked);
  EXPECT_EQ(code(ann, kApplyFriend, Value::map({{"rid", id(cat)}})), 0);
  // The request that was refused as locked two lines above now succeeds, because it answers Ann's.
  EXPECT_EQ(code(cat, kApplyFriend, toAnn), 0);
  EXPECT_EQ(ann.server().request(id(ann), kFriendList)["data"]["friends"].size(), 1u);
}

TEST_F(FriendsTest, ARefusedPlayerCanAskAgainTheNextDay) {
  const Value toBob = Value::map({{"rid", id(bob)}});
  EXPECT_EQ(code(ann, kApplyFriend, toBob), 0);
  EXPECT_EQ(code(bob, kAnswerApply, Value::map({{"rid", id(ann)}, {"yes", false}})), 0);
  EXPECT_EQ(code(ann, kApplyFriend, toBob), kTooManyApplies);
  // Sends the same request through the client, which must turn the refusal into a sentence for the
  // player.
  ann.client().get<FriendSystem>().requestAddFriend(id(bob), "");
  ann.wait("You held out a hand there today. Try again tomorrow.");
  ann.clock().advance(86400);
  ann.run(1);
  EXPECT_EQ(code(ann, kApplyFriend, toBob), 0);
}

TEST_F(FriendsTest, NeighboursAcceptRequestsWithinADay) {
  ASSERT_EQ(code(ann, kApplyFriend, Value::map({{"rid", "n1_1"}, {"message", "Hello!"}})), 0);
  const auto friends = [&] { return ann.server().request(id(ann), kFriendList)["data"]["friends"].size(); };
  EXPECT_EQ(friends(), 0u);
  ann.clock().advance(23 * 3600);
  EXPECT_EQ(friends(), 1u);
  // A neighbour needs no client to fight: the answer already contains the records of the duel.
  const Value fought = ann.server().request(id(ann), kFriendPk, Value::map({{"rid", "n1_1"}}));
  EXPECT_TRUE(fought["data"]["records"].present());

  // A neighbour answers after some time, even if the player asks again and again. When the list of friends is full, no
  // request stays open.
  const auto ask = [&](int number) {
    EXPECT_EQ(code(ann, kApplyFriend, Value::map({{"rid", "n" + std::to_string(number) + "_1"}})), 0) << number;
  };
  ask(2);
  // n3 is first asked after one hour and then 22 times more, the last time just before the count.
  // That it is among the 3 friends shows that asking again does not restart the wait.
  for (int hour = 0; hour < 23; ++hour) ann.clock().advance(3600), ask(3);
  EXPECT_EQ(friends(), 3u);
  for (int number = 4; number <= 62; ++number) {
    ask(number);
    // A day passes after n25 and after n50. This keeps the requests of one day below the limit of
    // 30, so that each ask() can expect 0.
    if (number % 25 == 0) ann.clock().advance(86400), friends();
  }
  ann.clock().advance(86400);
  // With n1 to n62 there were 62 requests, but the list holds 60. The two left over must be
  // dropped, as the next check shows.
  EXPECT_EQ(friends(), 60u);
  EXPECT_EQ(std::as_const(ann.player()).secret("friends")["asked"].size(), 0u);
}

TEST_F(FriendsTest, ANeighbourWhoWasAskedOnAWrongDateStillAccepts) {
  shiftDate(ann.clock(), 400 * 86400);
  ASSERT_EQ(code(ann, kApplyFriend, Value::map({{"rid", "n1_1"}, {"message", ""}})), 0);
  // The request now carries a date 400 days ahead. Waiting for that date would take more than a
  // year, but the neighbour has to be a friend the next time the list is read.
  shiftDate(ann.clock(), -400 * 86400);
  EXPECT_EQ(ann.server().request(id(ann), kFriendList)["data"]["friends"].size(), 1u);
}

TEST_F(FriendsTest, TheListOfBlockedPlayersLoadsPageByPage) {
  for (int number = 1; number <= 55; ++number)
    ASSERT_EQ(code(ann, kAddToBlackList, Value::map({{"rid", "n" + std::to_string(number) + "_1"}})), 0);
  ann.open(kFriendView, {.tabType = kBlackList}).run(1);
  // The cast is not checked, so "main.list" has to exist and be a TableView. The reference is used
  // again while further pages load.
  auto& list = static_cast<TableView&>(*ann.hand().find("main.list"));
  EXPECT_EQ(list.rows(), 20u);
  // Asking for the row just behind the last one loads more, and run() gives the answer time to
  // arrive. Pages of 20 lead from 20 to 40 to 55 rows, so the remaining rounds must add nothing.
  for (int page = 0; page < 4; ++page) list.showRow(static_cast<int>(list.rows()), false), ann.run(0.5);
  EXPECT_EQ(list.rows(), 55u);
}

}  // namespace
}  // namespace qel
