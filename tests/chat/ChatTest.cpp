/*
 * Plays the chat with real clients on one server and checks what each of them then knows, shows or
 * has sent. In the fixture, ask, code and say put requests straight to the server, whereas taps
 * and ChatSystem take the player's way. What the server pushes reaches a client while it runs, so
 * a test runs a client before it asks what that client knows. Time is moved by hand, because
 * limits on speed, red pockets, neighbours and duels depend on it. The tests at the end need no
 * second player: they look at a single client, at the order of nodes and at the Chat model alone.
 */
#include <gtest/gtest.h>

#include "protocol/chat.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "protocol/friends.h"
#include "protocol/practice.h"
#include "protocol/spstage.h"
#include "protocol/stage.h"

#include "qel/base/AlertView.h"
#include "qel/base/GameServerAgent.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/chat/api.h"
#include "qel/gameplay/chat/model/RedPocket.h"
#include "qel/gameplay/chat/view/ChatMessageList.h"
#include "qel/gameplay/condition/model/DeedKind.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/friends/api.h"
#include "qel/gameplay/home/api.h"
#include "qel/gameplay/practice/controller/StagePracticeSystem.h"
#include "qel/gameplay/spstage/controller/SpStageSystem.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/teambattle/api.h"
#include "server/core/Goods.h"
#include "server/features/chat/ChatHall.h"
#include "server/features/chat/RedPockets.h"
#include "server/features/club/Clubs.h"
#include "server/neighbours/Neighbours.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::chat;

/// A player who has unlocked the chat.
NewPlayer playerWithChat() { return newPlayer().with(wonUpTo("M02P04")).with("player.level", 30); }

/// Two people on one server.
class ChatTest : public testing::Test {
 protected:
  // The order of these two members matters: the second client is built with a pointer to the first
  // and shares its server. Members are destroyed in reverse, so the one that depends on the other
  // goes first.
  TestClient ann{playerWithChat(), {.account = "ann"}};
  TestClient bob{playerWithChat(), {.account = "xavier", .sharesServerOf = &ann}};

  static std::string id(TestClient& who) { return who.client().roleId(); }
  // Goes past the screens and models of the client and returns the server's answer directly, so a
  // test can send what the client itself would hold back.
  static Value ask(TestClient& who, int opcode, const Value& params) {
    return who.server().request(id(who), opcode, params);
  }
  // Reduces an answer to its resCode, which is 0 if the server has accepted the request.
  static int code(TestClient& who, int opcode, const Value& params) {
    return ask(who, opcode, params)["resCode"].asInt();
  }
  // Moves the clock by a second first, because a message in the same second as the last one is
  // refused as too fast. For a private message the room id is the role id of the receiver.
  static int say(TestClient& who, const std::string& line, int room = ChatRoomType::kWorld,
                 const std::string& to = {}) {
    who.clock().advance(1);
    return code(who, kSay, Value::map({{"roomType", room}, {"roomId", to}, {"content", line}}));
  }
  /// The messages that a client knows in a channel, without those of neighbours.
  static std::vector<std::string> lines(TestClient& who, const char* channel = ChannelId::kWorld) {
    // Role ids of neighbours begin with an n, as in n1_1. Their chatter is left out, since it
    // would upset the exact comparisons in the tests.
    std::vector<std::string> lines;
    for (const Message* message : who.client().get<ChatSystem>().getShowMessage(channel))
      if (message->getSenderId()[0] != 'n') lines.push_back(message->getContent());
    return lines;
  }
  using Lines = std::vector<std::string>;
};

// The same five messages reach three clients in different ways: as they are said, after a break,
// and at a first visit. All must end up with the same order.
TEST_F(ChatTest, MessagesArriveInOrderAlsoAfterALostConnection) {
  for (const char* line : {"One", "Two"}) ASSERT_EQ(say(ann, line), 0);
  ASSERT_EQ(say(bob, "Three"), 0);
  ann.run(1);
  bob.run(1);
  EXPECT_EQ(lines(ann), (Lines{"One", "Two", "Three"}));
  EXPECT_EQ(lines(bob), lines(ann));

  // Unless the server is out of reach as well, the client could connect again at once, and the
  // next two messages would come as ordinary pushes.
  bob.setReachable(false);
  bob.breakConnection();
  bob.run(2);
  ASSERT_EQ(say(ann, "Four"), 0);
  ASSERT_EQ(say(ann, "Five"), 0);
  bob.setReachable(true);
  bob.run(15);
  EXPECT_EQ(lines(bob), (Lines{"One", "Two", "Three", "Four", "Five"}));

  TestClient late(playerWithChat(), {.account = "late", .sharesServerOf = &ann});
  late.run(3);
  EXPECT_EQ(lines(late), lines(bob));
}

// Breaks the line six times while answers are slow, and counts the requests for history that this
// causes.
TEST_F(ChatTest, AConnectionThatBreaksRepeatedlyAsksOnceForMissedMessages) {
  const std::size_t before = bob.sent(protocol::chat::kHistory.opcode).size();
  const auto isOpen = [this] { return bob.client().gameServer().link().state() == GameLink::State::Open; };
  // With this delay the answer to the first question is still on its way when the line breaks
  // again, which is when a careless client would ask once more.
  bob.setDelay(10);
  for (int i = 0; i < 6; ++i) {
    bob.breakConnection();
    bob.run(0.1).hand().waitFor(isOpen, "the line");
  }
  ASSERT_EQ(say(ann, "Still there?"), 0);
  bob.run(5);
  // Six breaks may add two requests at most to those counted before, so one question for each
  // break would fail here.
  EXPECT_LE(bob.sent(protocol::chat::kHistory.opcode).size() - before, 2u);
  EXPECT_EQ(lines(bob), Lines{"Still there?"});
}

/// Each room has its own pushes, so a message of one room may arrive before an older one of another.
TEST_F(ChatTest, AMessageThatANewerOneHasOvertakenIsNotLost) {
  const Strings& strings = ann.client().world().strings();
  // Posts the news in the server's hall and runs for just 0.2 seconds, so that a message held back
  // by its room is still missing when the next one is posted.
  const auto tell = [&](int room, const char* key) {
    ann.server().get<ChatHall>().postNews(room, "all", key, Value::map());
    ann.run(0.2);
  };
  // The third message goes to the system channel, so the strip has to be told to show that one,
  // too.
  ann.client().world().dispatch(EVT_CHAT_CHOOSE_CHAT_CHANNEL, {{{ChannelId::kSystem, true}}, ChannelId::kHomeFilter});
  ann.open(kHomeView).run(3);
  // Two messages for one room and then one for another. The second waits behind the first, while
  // the third has a room to itself and arrives before it, although it is the newest.
  const auto tellInTurn = [&] {
    tell(ChatRoomType::kWorld, "Chat_GivesPocket");
    tell(ChatRoomType::kWorld, "Chat_ShowsTeam");
    tell(ChatRoomType::kSystem, "Chat_ShowsFight");
  };
  const auto strip = [&] { return ann.text("chatMessage"); };
  tellInTurn();
  ASSERT_NE(strip().find(strings.get("Chat_ShowsFight")), std::string::npos);
  ASSERT_EQ(strip().find(strings.get("Chat_ShowsTeam")), std::string::npos);
  ann.run(2);
  EXPECT_NE(strip().find(strings.get("Chat_ShowsTeam")), std::string::npos) << strip();

  const auto said = [&] { return ann.client().get<ChatSystem>().getShowMessage(ChannelId::kWorld).size(); };
  const std::size_t before = said();
  tellInTurn();
  // One of the two messages for the town has arrived. The connection is cut now, while the other
  // is still waiting.
  ASSERT_EQ(said(), before + 1);
  ann.setReachable(false);
  ann.breakConnection();
  ann.run(3);
  ann.setReachable(true);
  ann.run(15);
  // Exactly two more than before: the late message is neither lost nor entered twice.
  EXPECT_EQ(said(), before + 2) << "also the message that was on its way when the connection broke";
}

// A call for a duel that is already known to both clients is taken back while one of them is
// offline. No new message tells him so, which means that catching up has to bring changes to old
// messages as well.
TEST_F(ChatTest, ChangesDuringALostConnectionArriveAfterwards) {
  ann.clock().advance(1);
  ann.client().get<ChatSystem>().requestSendDate(ChatRoomType::kDateBattle, "", Value::map({{"content", "Who?"}}));
  ann.run(1);
  bob.run(1);
  const std::int64_t call = ann.client().get<ChatSystem>().getChat().getDateBattle().getMessageId();
  // Looks the call up in the client's own model and dereferences it unchecked, so that client must
  // have received the call before.
  const auto status = [&](TestClient& who) {
    return who.client().get<ChatSystem>().getChat().getMessageById(call)->getBattleStatus();
  };
  EXPECT_EQ(status(bob), 1);
  bob.setReachable(false);
  bob.breakConnection();
  bob.run(2);
  ann.client().get<ChatSystem>().requestCancelDate(call);
  ann.run(1);
  bob.setReachable(true);
  bob.run(15);
  EXPECT_EQ(status(bob), 0) << "nobody can take it any more";
  EXPECT_EQ(bob.client().get<ChatSystem>().getChat().getDateBattle().getHomeDateBattleMapCount(), 0);
}

TEST_F(ChatTest, EachCampSeesOnlyItsOwnMessages) {
  // The camp is set in the server's data, and the second that follows carries the change to the
  // client.
  const auto moves = [](TestClient& who, const char* camp) {
    who.player().set("player.groupId", camp);
    who.run(1);
  };
  moves(ann, "Group_1");
  ASSERT_EQ(say(ann, "Teal for ever", ChatRoomType::kCamp), 0);
  moves(ann, "Group_2");
  ASSERT_EQ(say(ann, "Plum for ever", ChatRoomType::kCamp), 0);
  EXPECT_EQ(lines(bob, ChannelId::kCamp), Lines{});
  // Group_1 is visited twice. The second visit shows that its message comes back after a change of
  // camp and that the one of the camp in between is gone.
  for (const auto& [camp, words] :
       {std::pair{"Group_1", "Teal for ever"}, {"Group_2", "Plum for ever"}, {"Group_1", "Teal for ever"}}) {
    moves(bob, camp);
    EXPECT_EQ(lines(bob, ChannelId::kCamp), Lines{words});
  }
}

// System news must not make the partners' tab unread while it is hidden there. It is kept all the
// same, and appears as soon as the player asks for it.
TEST_F(ChatTest, TheTabForPartnersShowsSystemMessagesOnlyOnRequest) {
  auto& system = ann.client().get<ChatSystem>();
  const auto tell = [&](int room, const char* key) {
    ann.server().get<ChatHall>().postNews(room, "all", key, Value::map());
    ann.run(1);
  };
  EXPECT_TRUE(system.isOnlyShowSelf());
  tell(ChatRoomType::kSystem, "Chat_GivesPocket");
  EXPECT_FALSE(system.hasUnread(ChannelId::kTeamBattleFilter));
  tell(ChatRoomType::kTeamBattle, "Chat_GivesPocket");
  EXPECT_TRUE(system.hasUnread(ChannelId::kTeamBattleFilter)) << "nobody has opened the tab yet";
  system.setIsOnlyShowSelf(false);
  // Both messages are counted now, so the one from the time before the switch was only hidden and
  // not thrown away.
  EXPECT_EQ(system.getShowMessage(ChannelId::kTeamBattleFilter).size(), 2u);
  EXPECT_FALSE(system.isOnlyShowSelf());
}

TEST_F(ChatTest, ASecondTapOnTheButtonSendsNoSecondMessage) {
  ann.open(kChatMainView).run(1).tap("panel.main.operator.text").type("Good evening").run(0.1);
  // The first message is still unanswered when the second tap comes, the very moment at which an
  // impatient player taps again.
  ann.setDelay(10);
  // The taps go to a remembered point and not to the node, so the second one doesn't depend on the
  // button still being there.
  const Vec2 button = ann.hand().find("panel.main.operator.btn_send")->worldBounds().center();
  ann.hand().tap(button);
  ann.run(0.2);
  ann.hand().tap(button);
  ann.setDelay(0);
  ann.run(1);
  // Requests are counted here and not just lines: the server might refuse the second message, and
  // the list alone wouldn't show that it was sent.
  EXPECT_EQ(ann.sent(kSay).size(), 1u);
  EXPECT_EQ(lines(ann), Lines{"Good evening"});
}

TEST_F(ChatTest, ARefusedMessageStaysInTheInputLine) {
  ann.open(kChatMainView).run(1);
  Stage& stage = ann.client().stage();
  const auto written = [this] { return ann.text("panel.main.operator.text"); };
  // The text goes to the stage without a tap on the input line first, so the open chat has to take
  // what is typed by itself.
  stage.text("One");
  stage.key(Key::Enter);
  stage.text("Two");
  ann.run(0.1);
  EXPECT_EQ(written(), "Two") << "the player has begun the next message while the first was being sent";
  // The clock hasn't been moved since the first message, so the server refuses this one as too
  // fast. Its words must stay in the line to be sent again.
  stage.key(Key::Enter);
  ann.run(0.1);
  ASSERT_EQ(lines(ann), Lines{"One"}) << "that was too fast";
  stage.text("!");
  EXPECT_EQ(written(), "Two!");
  // The tap on the list closes the emoji but leaves the chosen one in the line. Back must
  // therefore keep the chat open, as it would for letters.
  ann.tap("panel.main.operator.btn_emoji").run(0.5).tap("icon").tap("panel.main.list").run(1);
  stage.key(Key::Back);
  EXPECT_TRUE(ann.run(1).shows("panel.main.operator")) << "an emoji is half-written text, too";
}

TEST_F(ChatTest, TheFirstTapOutsideKeepsAHalfWrittenMessage) {
  // Two ways out, the button and a tap beside the panel. For both, the first try has to leave the
  // chat open, since a line would be lost, and the second has to close it.
  const std::function<void()> waysOut[] = {[&] { ann.tap("panel.main.btn_close"); },
                                           [&] {
                                             ann.hand().tap({1100, 320});
                                           }};
  for (const auto& leave : waysOut) {
    ann.open(kChatMainView).run(2);
    ann.client().stage().text("Half a line");
    leave();
    EXPECT_TRUE(ann.run(2).shows("panel.main.operator"));
    leave();
    EXPECT_FALSE(ann.run(2).shows("panel.main.operator"));
  }
}

TEST_F(ChatTest, MessagesInTheStripAlsoAppearInTheOpenChat) {
  ann.open(kTeamBattleView).run(1);
  ann.open(kChatMainView, {.tabType = static_cast<int>(ChatTabType::kTeamBattle)}).run(1);
  // Two messages in a row, because a list that is merely filled when it opens could show the first
  // and miss the next.
  for (const char* key : {"Chat_GivesPocket", "Chat_ShowsTeam"}) {
    ann.server().get<ChatHall>().postNews(ChatRoomType::kTeamBattle, "all", key, Value::map());
    ann.run(1);
    EXPECT_NE(ann.text("panel.main.list").find(ann.client().world().strings().get(key)), std::string::npos) << key;
  }
}

TEST_F(ChatTest, AnInvitationThatIsSeenAtOnceDoesNotCountAsNew) {
  ann.open(kHomeView).run(1);
  ann.open(kChatMainView, {.tabType = static_cast<int>(ChatTabType::kDateBattle)}).run(1);
  // The counter is 0 at the start, so one round would prove little. The second comes after a call
  // that was seen and taken back.
  for (const char* cry : {"Who dares?", "Who else?"}) {
    ann.clock().advance(1);
    auto& system = bob.client().get<ChatSystem>();
    system.requestSendDate(ChatRoomType::kDateBattle, "", Value::map({{"content", cry}}));
    bob.run(1);
    ann.run(1);
    EXPECT_NE(ann.text("panel.main.list").find(cry), std::string::npos);
    EXPECT_EQ(ann.client().get<ChatSystem>().getChat().getDateBattle().getHomeDateBattleMapCount(), 0) << cry;
    EXPECT_FALSE(ann.shows("chatMessage.datebattle")) << cry;
    // A player can have one open call at a time, so it has to be taken back before the next round.
    system.requestCancelDate(system.getChat().getDateBattle().getMessageId());
    bob.run(1);
  }
}

TEST_F(ChatTest, MessagesSentWhileAnotherScreenIsOpenDoNotPassByLater) {
  ann.open("stageView").run(1);
  ASSERT_EQ(say(bob, "Tea is ready"), 0);
  ann.run(3);
  EXPECT_TRUE(ann.shows("Tea is ready"));
  // Five seconds let the first message pass by. The next one is said while the bag is open, and on
  // the way back to the stages it is old news that must not pass by there.
  ann.run(5).open("bagView").run(1);
  ASSERT_EQ(say(bob, "Tea is cold"), 0);
  ann.run(3).tap("btn_back").run(2);
  ASSERT_EQ(ann.viewName(), "stageView");
  EXPECT_FALSE(ann.shows("Tea is cold"));
}

TEST_F(ChatTest, TypedMarkupIsShownAsPlainText) {
  // Tags, a placeholder and a link, each of which a careless view would interpret. The words must
  // arrive as they were typed, both in the model and on the screen.
  const std::string evil = "<b>x</b> ${name} <a href='view://bagView'>prize</a>";
  ann.open(kChatMainView).run(1).tap("panel.main.operator.text").type(evil).tap("Say").run(1);
  bob.open(kChatMainView).run(1);
  EXPECT_EQ(lines(bob), Lines{evil});
  EXPECT_TRUE(bob.shows(evil)) << testing::PrintToString(bob.texts());
  // The rude word becomes four stars, while the same letters within a longer word stay. So the
  // filter has to look at whole words and not at any run of letters.
  ASSERT_EQ(say(ann, "Oh shit, Matsushita"), 0);
  bob.run(1);
  EXPECT_EQ(lines(bob).back(), "Oh ****, Matsushita");
}

TEST_F(ChatTest, ANewNameAlsoStandsBeforeOldMessages) {
  ASSERT_EQ(say(ann, "One"), 0);
  ann.run(1);
  ann.client().get<DevelopSystem>().requestChangePlayerName("Hazel");
  ann.run(1);
  // The name is looked up by role id and isn't part of each message, so a new one also applies to
  // lines that were said before.
  EXPECT_EQ(ann.client().get<ChatSystem>().getChat().getSender(id(ann))["nickname"].text(), "Hazel");
}

TEST_F(ChatTest, MessagesOfABlockedPlayerDisappearAtOnce) {
  ASSERT_EQ(say(bob, "Buy my soup"), 0);
  ASSERT_EQ(say(ann, "No, thank you"), 0);
  ann.run(1).open(kChatMainView).run(1);
  ASSERT_TRUE(ann.shows("Buy my soup"));
  ann.client().get<FriendSystem>().requestAddToBlacklist(id(bob), "xavier");
  ann.run(1);
  EXPECT_FALSE(ann.shows("Buy my soup")) << "also what he has said before";
  EXPECT_TRUE(ann.shows("No, thank you"));
  // So far the client may merely have hidden the lines. Asking for the history again would bring
  // them back if the server still sent them.
  ann.client().get<ChatSystem>().requestChatHistory();
  ann.run(1);
  EXPECT_FALSE(ann.shows("Buy my soup")) << "the server knows it, too";
}

/// The host of the server reads complaints, and whether the words were really said.
TEST_F(ChatTest, AReportAboutAPlayerQuotesTheMessage) {
  // With two lines the report has to pick the right one. The second is made of Korean letters, an
  // emoji and signs of markup, and has to come through the views and the request unchanged.
  for (const char* line : {"Hello", "바보야 😀 [1] <b>"}) ASSERT_EQ(say(bob, line), 0);
  ann.run(1).open(kChatMainView).run(1).tap("left.head").run(1).tap("Report").run(1).tap("It is rude").run(1);
  const Value& reports = std::as_const(ann.server()).secret("chat.reports");
  ASSERT_EQ(reports.size(), 1u);
  EXPECT_EQ(reports.at(0)["content"].text(), "바보야 😀 [1] <b>");
  EXPECT_TRUE(reports.at(0)["heard"].boolean());
}

TEST_F(ChatTest, BlockingAPlayerEndsTheConversation) {
  ASSERT_EQ(say(bob, "Buy my soup", ChatRoomType::kPrivate, id(ann)), 0);
  ann.run(1);
  auto& friends = ann.client().get<FriendSystem>();
  // There must be an unread message at first, or its absence after the blocking would prove
  // nothing.
  ASSERT_TRUE(friends.hasUnread());
  friends.requestAddToBlacklist(id(bob), "xavier");
  ann.run(1);
  EXPECT_FALSE(friends.hasUnread()) << "nobody could read it any more";
  EXPECT_TRUE(friends.list(kRecent).empty());

  // The second round starts with the conversation open on the screen, so blocking has to empty a
  // view that is being read and not just a list.
  friends.requestRemoveFromBlacklist(id(bob), "xavier");
  ann.run(1);
  ASSERT_EQ(say(bob, "Just one spoon", ChatRoomType::kPrivate, id(ann)), 0);
  ann.open(kChatTalkView, {.rid = id(bob), .nickname = "xavier", .hint = {}}).run(1);
  ASSERT_TRUE(ann.shows("Just one spoon"));
  friends.requestAddToBlacklist(id(bob), "xavier");
  ann.run(1);
  EXPECT_FALSE(ann.shows("Just one spoon")) << "also where she has just read it";
  // Blocking works in both directions: neither the blocked player nor the one who blocked him can
  // write to the other.
  EXPECT_EQ(say(bob, "Please", ChatRoomType::kPrivate, id(ann)), kIsIgnored);
  EXPECT_EQ(say(ann, "No", ChatRoomType::kPrivate, id(bob)), kIsIgnored);
}

TEST_F(ChatTest, UnblockingAPlayerRestoresTheConversation) {
  ASSERT_EQ(say(bob, "Buy my soup", ChatRoomType::kPrivate, id(ann)), 0);
  ASSERT_EQ(say(ann, "No, thank you", ChatRoomType::kPrivate, id(bob)), 0);
  ann.run(1);
  auto& friends = ann.client().get<FriendSystem>();
  friends.requestAddToBlacklist(id(bob), "xavier");
  ann.run(1);
  // The history also holds her own reply, from which the client could build up the conversation
  // again although his messages are missing.
  ann.client().get<ChatSystem>().requestChatHistory();
  ann.run(1);
  EXPECT_TRUE(friends.list(kRecent).empty()) << "her own messages don't bring him back";

  friends.requestRemoveFromBlacklist(id(bob), "xavier");
  ann.run(1);
  EXPECT_EQ(friends.list(kRecent).size(), 1u);
  // The channel of a conversation is named after the partner's role id. The joined string is a
  // temporary that lives until the end of this expression, long enough for the call.
  EXPECT_EQ(lines(ann, ("private-" + id(bob)).c_str()), (Lines{"Buy my soup", "No, thank you"}));
}

TEST_F(ChatTest, TheServerRefusesInvalidMessages) {
  // The cases go through say, which moves the clock by a second each time, so none of them fails
  // just for being too fast. The first consists of blanks, a zero-width space and a sign for the
  // direction of writing, which leaves nothing to see.
  const struct {
    const char* why;
    std::string line;
    int room;
    std::string to;
    int expected;
  } cases[] = {
      {"nothing to see", " \u200b\u202e ", ChatRoomType::kWorld, "", GS_BAD_REQUEST},
      {"too long", std::string(81, 'x'), ChatRoomType::kWorld, "", kTooLong},
      {"far too long", std::string(100'000, 'x'), ChatRoomType::kWorld, "", GS_BAD_REQUEST},
      {"no club", "Hello", ChatRoomType::kUnion, "", kNotYourRoom},
      {"only the server posts news", "Hello", ChatRoomType::kSystem, "all", kNotYourRoom},
      {"no such room", "Hello", 4711, "all", kNotYourRoom},
      {"nobody of that name", "Hello", ChatRoomType::kPrivate, "9999_1", GS_BAD_REQUEST},
      {"to oneself", "Hello", ChatRoomType::kPrivate, id(ann), GS_BAD_REQUEST},
  };
  for (const auto& c : cases) EXPECT_EQ(say(ann, c.line, c.room, c.to), c.expected) << c.why;
  EXPECT_EQ(say(ann, "Twice"), 0);
  // Blanks around the words don't count in the comparison, so this is the same line again.
  EXPECT_EQ(say(ann, " Twice "), kSaidBefore);
  // These two don't use say, because it would move the clock. The refused repetition has already
  // done so, and the first of them is accepted; the second follows without a pause and is too
  // fast.
  EXPECT_EQ(code(ann, kSay, Value::map({{"roomType", ChatRoomType::kWorld}, {"content", "At once"}})), 0);
  EXPECT_EQ(code(ann, kSay, Value::map({{"roomType", ChatRoomType::kWorld}, {"content", "And again"}})), kTooFast);
  int heard = 0;
  // Adds 1 for each line that is accepted. A line a second passes the check for speed, so another
  // limit has to stop the flood, and at most 24 of 100 may get through.
  for (int i = 0; i < 100; ++i) heard += say(ann, "Flood " + std::to_string(i)) == 0;
  EXPECT_LE(heard, 24) << "100 lines in 100 seconds";
}

TEST_F(ChatTest, PrivateMessagesReachOnlyTheirReceiver) {
  ASSERT_EQ(say(ann, "Psst", ChatRoomType::kPrivate, id(bob)), 0);
  bob.run(1);
  auto& system = bob.client().get<ChatSystem>();
  EXPECT_EQ(system.unreadFrom(id(ann)), 1);
  bob.open(kChatTalkView, {.rid = id(ann), .nickname = "ann", .hint = {}}).run(1);
  EXPECT_TRUE(bob.shows("Psst"));
  EXPECT_EQ(system.unread(), 0);
  ASSERT_EQ(say(ann, "Hello", ChatRoomType::kPrivate, id(bob)), 0);
  EXPECT_EQ(say(ann, "Hello", ChatRoomType::kWorld), 0) << "the same words may be sent to different places";
  TestClient third(playerWithChat(), {.account = "third", .sharesServerOf = &ann});
  third.run(2);
  // An uninvolved player must not know any private channel, so each one found is a failure that
  // prints its name.
  for (const auto& [channel, known] : third.client().get<ChatSystem>().getChat().getPrivateChannelMap())
    ADD_FAILURE() << channel;
}

// Follows one red pocket through its life: sent, found from far below, opened, and closed after a
// day. In the end the shares taken and the rest sent back have to add up to its whole content.
TEST_F(ChatTest, ARedPocketGivesEachPlayerOneShareAndReturnsTheRest) {
  constexpr const char* kPocket = "IM_RedPocketWorld";
  EXPECT_NE(code(ann, kSendRedPocket, Value::map({{"itemId", kPocket}})), 0) << "she has none";
  give(ann.player(), Amounts{{kPocket, 1}});
  ann.clock().advance(1);
  EXPECT_NE(code(ann, kSendRedPocket, Value::map({{"itemId", "IM_Cocoa2"}})), 0);
  ASSERT_EQ(code(ann, kSendRedPocket, Value::map({{"itemId", kPocket}})), 0);
  ann.run(1);
  bob.run(1);
  auto& system = bob.client().get<ChatSystem>();
  EXPECT_TRUE(system.hasUnReceivedRedPocket());
  // The pocket has just been sent, so it is the last message in the town. Its id is kept, because
  // many others follow.
  const std::int64_t pocket = system.getShowMessage(ChannelId::kWorld).back()->getId();
  // The red point leads to the red pocket, however many messages have come since.
  for (int i = 0; i < 12; ++i) {
    ann.clock().advance(60);
    say(ann, "Hello " + std::to_string(i), ChatRoomType::kWorld);
    bob.run(0.2);
  }
  // The view opens at the id of the pocket. Twelve messages have come since, so opening at the
  // newest line could leave the pocket out of sight.
  bob.open(kChatMainView, {.message = system.findUnReceivedRedPocket()}).run(1);
  const Node *list = bob.hand().find("panel.main.list"), *card = bob.hand().find("pocket");
  ASSERT_TRUE(list && card);
  // A card can exist outside the visible part of the list, so its centre has to lie within the
  // list's bounds.
  EXPECT_TRUE(list->worldBounds().contains(card->worldBounds().center()));
  const auto gold = [](TestClient& who) { return who.player().world().get<Bag>().count("IR_Gold"); };
  const std::int64_t before = gold(bob);
  // Three requests, but the gold may grow by one share only, which is compared with the share
  // noted in the message.
  for (int i = 0; i < 3; ++i) ask(bob, kOpenRedPocket, Value::map({{"id", pocket}}));
  bob.run(1);
  const Message& message = *system.getChat().getMessageById(pocket);
  const std::int64_t found = RedPocket(message).getSelfReward(id(bob)).at(0)["amount"].integer();
  EXPECT_GT(found, 0);
  EXPECT_EQ(gold(bob), before + found);
  EXPECT_FALSE(system.hasUnReceivedRedPocket());

  // After a day, the shares that nobody has taken go back to the sender.
  std::int64_t taken = 0;
  ann.run(1);
  // Twenty-five steps of an hour, one more than the day after which a pocket ends.
  for (int hour = 0; hour < 25; ++hour) ann.clock().advance(3600), ann.run(0.2);
  for (const Value& one : RedPocket(message).getReceivers().items()) taken += one["rewards"].at(0)["amount"].integer();
  bool returned = false;
  for (const Value& mail : std::as_const(ann.player()).secret("mails").items())
    if (mail["mail"].view() == "Mail_RedPocket") {
      returned = true;
      // The history begins after the id it is given. With one less than the pocket's id, the
      // pocket itself comes first in the list.
      const Value history = ask(ann, kHistory, Value::map({{"since", pocket - 1}}));
      const Value& last = history["data"]["rooms"]["8"]["all"]["messages"];
      taken = 0;
      for (const Value& one : last.at(0)["params"]["opened"].items()) taken += one["rewards"].at(0)["amount"].integer();
      // What came back by mail and what was taken make up the whole pocket: 3000 returned would
      // mean that 4500 were taken, for instance.
      EXPECT_EQ(mail["rewards"].at(0)["amount"].integer() + taken, 7500);
    }
  EXPECT_TRUE(returned);
  // This client has seen neither the pocket nor its end, so it has to learn from the history that
  // no share is left.
  TestClient late(playerWithChat(), {.account = "late", .sharesServerOf = &ann});
  late.run(2);
  const Message* ended = late.client().get<ChatSystem>().getChat().getMessageById(pocket);
  ASSERT_NE(ended, nullptr);
  EXPECT_EQ(RedPocket(*ended).getLeftOpenTimes(), 0) << "it is over for all";
}

// Neighbours may open red pockets but have to leave some shares for people. How many they leave in
// a club depends on how many people in it might still come.
TEST_F(ChatTest, NeighboursOpenARedPocketInTheTownAndInTheirClub) {
  auto& clubs = ann.server().get<Clubs>();
  // The club is a local copy. Changes to it reach the server only through keep further down.
  Club club = *clubs.read(clubs.byLevel().front().second);
  ASSERT_EQ(clubs.join(ann.player(), club), 0);
  // Returns the shares that are left for people after an hour.
  const auto leftOf = [&](const std::string& pocket) {
    give(ann.player(), Amounts{{pocket, 1}});
    ann.clock().advance(1);
    EXPECT_EQ(code(ann, kSendRedPocket, Value::map({{"itemId", pocket}})), 0);
    const std::int64_t id = std::as_const(ann.server()).secret("chat.last").integer();
    for (int i = 0; i < 60; ++i) ann.clock().advance(60), ann.run(0.1);
    const Value params = ann.server().get<ChatHall>().find(ann.player(), id)["params"];
    for (const Value& one : params["opened"].items())
      EXPECT_TRUE(pocket == "IM_RedPocketWorld" || club.members.contains(one["rid"].text())) << one["rid"].text();
    return params["total"].asInt() - static_cast<int>(params["opened"].size());
  };
  EXPECT_EQ(leftOf("IM_RedPocketWorld"), 5);
  EXPECT_EQ(leftOf("IM_RedPocketClub"), 5);
  // Adds seven members, 2001_1 to 2007_1. Their ids don't begin with an n, so they count as people
  // for whom shares are left.
  for (int number = 2001; number < 2008; ++number) club.members[std::to_string(number) + "_1"] = {};
  clubs.keep(club);
  EXPECT_EQ(leftOf("IM_RedPocketClub"), 8) << "seven more clubmates may come later in the day";
  // Eight days, one more than the week after which people who stay away are no longer waited for.
  for (int day = 0; day < 8; ++day) ann.clock().advance(86'400), ann.run(0.1);
  EXPECT_EQ(leftOf("IM_RedPocketClub"), 5) << "the seven have stayed away for a week";
}

TEST_F(ChatTest, ANeighbourSaysThanksAlsoWhenTheSenderOpensTheRedPocketFirst) {
  give(ann.player(), Amounts{{"IM_RedPocketWorld", 1}});
  ASSERT_EQ(code(ann, kSendRedPocket, Value::map({{"itemId", "IM_RedPocketWorld"}})), 0);
  // The pocket was the last message to be posted, so the newest id on the server is its own.
  const std::int64_t id = std::as_const(ann.server()).secret("chat.last").integer();
  ask(ann, kOpenRedPocket, Value::map({{"id", id}}));
  for (int minute = 0; minute < 8; ++minute) ann.clock().advance(60), ann.run(1);
  const Value opened = ann.server().get<ChatHall>().find(ann.player(), id)["params"]["opened"];
  ASSERT_GT(opened.size(), 1u);
  std::vector<std::string> thankful;
  // Collects whoever opened the pocket and has also written in the town. The message of the pocket
  // itself is left out, because its sender is among those who opened it and would be taken for
  // thankful.
  for (const Message* message : ann.client().get<ChatSystem>().getShowMessage(ChannelId::kWorld))
    for (const Value& one : opened.items())
      if (message->getSenderId() == one["rid"].text() && message->getId() != id) thankful.push_back(one["rid"].text());
  // She opened her own pocket before the clock moved and is entry 0. Entry 1 is therefore the
  // first neighbour, and nobody else may say thanks.
  EXPECT_EQ(thankful, std::vector{opened.at(1)["rid"].text()}) << "the first one is enough";
}

TEST_F(ChatTest, TheLuckiestHandSeesWhatItFoundAndSaysThanks) {
  give(ann.player(), Amounts{{"IM_RedPocketWorld", 1}});
  ASSERT_EQ(code(ann, kSendRedPocket, Value::map({{"itemId", "IM_RedPocketWorld"}})), 0);
  bob.run(1);
  const std::int64_t pocket = bob.client().get<ChatSystem>().findUnReceivedRedPocket();
  auto& hall = ann.server().get<ChatHall>();
  const ChatHall::Room world{ChatRoomType::kWorld, "all"};
  // The pocket is changed in the hall to hold a single share. Whoever opens it gets everything and
  // is the luckiest hand, which the test couldn't rely on with shares of random size.
  Value message = hall.find(world, pocket), params = message["params"];
  params.set("total", 1);
  message.set("params", params);
  hall.change(world, message);

  bob.open(kChatMainView, {.message = pocket}).run(1).tap("pocket").run(1).tap("main.closed.Button_open").run(1);
  // The amount is 7500, written with a thin space between the thousands and the rest.
  EXPECT_EQ(bob.text("main.opened.mine.amount"), "7\u2009500");
  EXPECT_FALSE(bob.shows("Say thanks"));
  // The offer to say thanks isn't there at once but a second later. The send button is tapped
  // twice, and the single line expected below shows that the thanks are sent once.
  bob.run(1).tap("Say thanks").run(2).tap("main.operator.btn_send").run(1).tap("main.operator.btn_send").run(1);
  ann.run(1);
  EXPECT_EQ(lines(ann, ("private-" + id(bob)).c_str()), Lines{"Thank you for the envelope!"});
}

/// The view was opened at a certain message. Many newer ones arrive now, and it must stay there.
TEST_F(ChatTest, AChatOpenedAtAMessageStaysThere) {
  ASSERT_EQ(say(ann, "Look here"), 0);
  bob.run(2);
  const std::int64_t line = bob.client().get<ChatSystem>().getShowMessage(ChannelId::kWorld).back()->getId();
  // Posts in the hall directly, under the ids of thirty different neighbours, so no limit on speed
  // gets in the way.
  for (int i = 0; i < 30; ++i)
    ann.server().get<ChatHall>().post({ChatRoomType::kWorld, "all"},
                                      Value::map({{"type", static_cast<int>(MessageType::kPlayer)},
                                                  {"sender", "n" + std::to_string(i + 1) + "_1"},
                                                  {"content", "Me, too"}}));
  bob.run(2);
  bob.open(kChatMainView, {.message = line}).run(1);
  // One request for history is all that may have been sent: the line is among the messages that
  // the client knows already, so opening the view there needs no other.
  ASSERT_EQ(bob.sent(kHistory).size(), 1u);
  const Node *list = bob.hand().find("panel.main.list"), *words = bob.hand().find("Look here");
  ASSERT_TRUE(list && words);
  EXPECT_TRUE(list->worldBounds().contains(words->worldBounds().center()));
}

TEST_F(ChatTest, TheChatOffersARedPocketThatCanBeSent) {
  give(ann.player(), Amounts{{"IM_RedPocketClub", 1}, {"IM_RedPocketWorld", 2}});
  ann.run(1);
  ann.open(kChatMainView).run(1);
  // She has three envelopes, but the one for a club isn't counted while she has none.
  EXPECT_EQ(ann.text("panel.main.redpocket.count"), "2") << "she has no club";
  ann.tap("panel.main.redpocket").run(1).tap("main.btn_send").run(1);
  EXPECT_EQ(ann.text("panel.main.redpocket.count"), "1");
  // Sends the last envelope for the town and taps the button again. What remains is for a club, so
  // the tap has to lead to the search for one.
  ann.tap("panel.main.redpocket").run(1).tap("main.btn_send").run(1).tap("panel.main.redpocket").run(1);
  EXPECT_TRUE(ann.shows("Find a Club")) << "the envelope that is left is for one";
}

TEST_F(ChatTest, TheServerRemembersWhichMessagesWereRead) {
  ASSERT_EQ(say(ann, "One"), 0);
  bob.run(1);
  bob.open(kChatMainView).run(1);
  const std::int64_t last = bob.client().get<ChatSystem>().getShowMessage(ChannelId::kWorld).back()->getId();
  // Marks are sorted by room type and then by room id. The town has type 8, and its id is empty
  // here, although its messages are listed under all.
  EXPECT_EQ(ask(bob, kHistory, Value::map({{"since", 0}}))["data"]["read"]["8"][""].integer(), last);
  EXPECT_FALSE(bob.client().get<ChatSystem>().hasUnread(ChannelId::kWorld));
  ASSERT_EQ(say(bob, "Two"), 0);
  ann.run(1);
  bob.run(1);
  EXPECT_TRUE(ann.client().get<ChatSystem>().hasUnread(ChannelId::kWorld));
  EXPECT_FALSE(bob.client().get<ChatSystem>().hasUnread(ChannelId::kWorld)) << "nobody reads his own words";
}

TEST_F(ChatTest, AFriendsConversationIsKeptHoweverManyStrangersWrite) {
  ASSERT_EQ(code(ann, protocol::friends::kApplyFriend, Value::map({{"rid", id(bob)}})), 0);
  ASSERT_EQ(code(bob, protocol::friends::kApplyFriend, Value::map({{"rid", id(ann)}})), 0);
  ASSERT_EQ(say(bob, "Tea?", ChatRoomType::kPrivate, id(ann)), 0);
  // Each of the forty strangers writes one private message after the friend has written his. A
  // list of recent partners that kept just the latest ones would drop him.
  for (int number = 1; number <= 40; ++number) {
    const std::string stranger = "stranger" + std::to_string(number) + "_1";
    // This request has to come before the next line, which dereferences the stranger's player.
    ann.server().request(stranger, kRequestPlayerInfo);
    ann.server().player(stranger)->set("player.stages.M01.points.M01P07.isPass", true);
    const Value soup =
        Value::map({{"roomType", ChatRoomType::kPrivate}, {"roomId", id(ann)}, {"content", "Buy my soup"}});
    ASSERT_EQ(ann.server().request(stranger, kSay, soup)["resCode"].asInt(), 0);
  }
  ann.run(1);
  const auto& met = ann.client().get<FriendSystem>().list(kRecent);
  // The search compares his id with the rid of each entry, so it doesn't matter where in the list
  // he stands.
  EXPECT_NE(std::ranges::find(met, id(bob), &Friend::rid), met.end());
}

TEST_F(ChatTest, AFriendsConversationStaysReadHoweverManyOthersAreRead) {
  ASSERT_EQ(say(bob, "Tea?", ChatRoomType::kPrivate, id(ann)), 0);
  // Marks a conversation as read up to message 1000 without a word having to be said in it, which
  // is all that the partners below need.
  const auto reads = [&](const std::string& partner) {
    EXPECT_EQ(code(ann, kRead, Value::map({{"roomType", ChatRoomType::kPrivate}, {"roomId", partner}, {"id", 1000}})),
              0);
  };
  const auto readOthers = [&](int first, int last) {
    for (int partner = first; partner <= last; ++partner) reads("p" + std::to_string(partner) + "_1");
  };
  // His mark is set first and renewed after 90 others, and 60 more follow. A store that dropped
  // whatever had been entered first would lose him, although he was read more recently than those
  // 90.
  reads(id(bob));
  readOthers(1, 90);
  reads(id(bob));
  readOthers(91, 150);
  EXPECT_EQ(ask(ann, kHistory, Value::map({{"since", 0}}))["data"]["read"]["5"][id(bob)].integer(), 1000);
}

TEST_F(ChatTest, TheStripOnTheHomeScreenShowsOnlyTheChosenChannels) {
  ASSERT_EQ(say(ann, "Is it raining?"), 0);
  bob.open(kHomeView).run(1);
  ASSERT_TRUE(bob.shows("Is it raining?")) << testing::PrintToString(bob.texts());
  // The event says for a channel whether the strip shows it. It is meant for the home filter and
  // switches off the town alone.
  bob.client().world().dispatch(EVT_CHAT_CHOOSE_CHAT_CHANNEL, {{{ChannelId::kWorld, false}}, ChannelId::kHomeFilter});
  bob.run(0.2);
  EXPECT_FALSE(bob.shows("Is it raining?"));
  // Another screen comes in between, so the choice must outlast a visit elsewhere and not only
  // hold for the strip that was open at the time.
  bob.open("bagView").run(1).open(kHomeView).run(1);
  EXPECT_FALSE(bob.shows("Is it raining?"));
  EXPECT_TRUE(bob.tap("pullBtn").shows("choosePanel"));
}

TEST_F(ChatTest, TypingAtTheUnfoldedStripOpensTheChat) {
  ann.open(kHomeView).run(1);
  Stage& stage = ann.client().stage();
  stage.text("Unheard");
  EXPECT_FALSE(ann.run(1).shows("panel.main.operator")) << "the folded strip doesn't react to typing";
  ann.tap("pullBtn").run(0.5);
  // The text comes in three pieces, as from a keyboard. The chat opens at the strip while they
  // arrive, and no piece may be lost on the way to its input line, not even the blank.
  for (const char* part : {"Good", " ", "evening"}) stage.text(part);
  stage.key(Key::Enter);
  ann.run(1);
  EXPECT_EQ(lines(ann), Lines{"Good evening"});
  stage.key(Key::Back);
  ann.run(1);
  ASSERT_FALSE(ann.shows("panel.main.operator"));
  stage.key(Key::Enter);
  ann.run(1);
  EXPECT_TRUE(ann.shows("panel.main.operator")) << "Enter opens the chat and not the next fight";
}

TEST_F(ChatTest, PlayersCanWriteOnTheTabForDuels) {
  // Nobody has called yet, so a hint stands in the tab. The input line has to work there as it
  // does on the other tabs.
  ann.open(kChatMainView, {.tabType = static_cast<int>(ChatTabType::kDateBattle)}).run(1);
  EXPECT_TRUE(ann.shows("Nobody has called for a duel yet."));
  ann.tap("panel.main.operator.text").type("Who won?").tap("panel.main.operator.btn_send").run(1);
  bob.run(1);
  EXPECT_EQ(lines(bob, ChannelId::kDateBattle), Lines{"Who won?"});
}

TEST_F(ChatTest, AnOpenInvitationForbidsOtherFights) {
  Client& client = ann.client();
  const std::int64_t gold = client.world().get<Bag>().count("IR_Gold");
  ann.clock().advance(1);
  client.get<ChatSystem>().requestSendDate(ChatRoomType::kDateBattle, "", Value::map({{"content", "Who dares?"}}));
  ann.run(1);
  const std::int64_t id = client.get<ChatSystem>().getChat().getDateBattle().getMessageId();
  // Tries four kinds of fight and returns how many requests for them the client has sent since it
  // began. A result of 0 means that not one went out, while the later call just has to find at
  // least one.
  const auto fightAll = [&] {
    client.get<StageSystem>().requestEnter("M01P01");
    ann.run(0.3);
    client.get<SpStageSystem>().requestEnterSpStage(client.world().config().getKeysOfTable("StageSpPoint").front());
    client.get<StagePracticeSystem>().requestEnter(
        client.world().config().getKeysOfTable("StagePracticePoint").front());
    client.get<FriendSystem>().requestFriendPk("n1_1");
    ann.run(0.3);
    return ann.sent(protocol::stage::kEnterStage).size() + ann.sent(protocol::spstage::kEnterSpStage).size() +
           ann.sent(protocol::practice::kEnterPractice).size() + ann.sent(protocol::friends::kFriendPk).size();
  };
  EXPECT_EQ(fightAll(), 0u);
  client.get<ChatSystem>().requestCancelDate(id);
  ann.run(0.5);
  EXPECT_EQ(client.world().get<Bag>().count("IR_Gold"), gold) << "a call that is taken back costs nothing";
  EXPECT_GT(fightAll(), 0u);
  // The counter is held by a shared pointer, because the server keeps the callback and may outlive
  // the variables of this test.
  const auto counted = std::make_shared<double>(0);
  ann.server().onDeed([counted](PlayerData&, const Deed& deed) { *counted += deed.kind == DeedKind::kSpend; });
  ann.clock().advance(1);
  client.get<ChatSystem>().requestSendDate(ChatRoomType::kDateBattle, "", Value::map({{"content", "Nobody?"}}));
  ann.run(1);
  EXPECT_LT(client.world().get<Bag>().count("IR_Gold"), gold);
  EXPECT_EQ(*counted, 0) << "the gold that came back was counted by quests when it was first spent";
}

// Three calls in one day: a neighbour accepts the first and she watches the duel, she misses the
// second, and a person accepts the third. Each uses up one of her times.
TEST_F(ChatTest, TheFirstToAcceptAnInvitationFightsTheDuel) {
  const Value call = Value::map({{"message", Value::map({{"content", "Who dares?"}})}});
  const std::int64_t gold = ann.player().world().get<Bag>().count("IR_Gold");
  ann.clock().advance(1);
  ann.client().get<ChatSystem>().requestSendDate(ChatRoomType::kDateBattle, "", call["message"]);
  ann.run(1);
  bob.run(1);
  EXPECT_EQ(code(ann, kSendDate, call), kDateWaits);
  const std::int64_t id = ann.client().get<ChatSystem>().getChat().getDateBattle().getMessageId();
  ASSERT_NE(id, 0);
  EXPECT_TRUE(ann.shows("Your call is out"));
  EXPECT_EQ(ann.player().world().get<Bag>().count("IR_Gold"), gold - 1000) << "a call has its price";
  const Value invitation = Value::map({{"id", id}});
  EXPECT_NE(code(ann, kAcceptDate, invitation), 0) << "nobody fights himself";
  // The seconds pass one by one, so that the server has a chance in each of them to let a
  // neighbour accept.
  for (int i = 0; i < 25; ++i) ann.clock().advance(1), ann.run(0.1);
  // This counts the times that are left and not those used up. At 0 the server refuses a call, as
  // the last step shows.
  EXPECT_EQ(ann.player().at("player.dateBattle.times").integer(), 2) << "a neighbour came when no person did";
  EXPECT_EQ(ann.player().at("player.dateBattle.messageId").integer(), 0);
  EXPECT_NE(ann.client().get<ChatSystem>().getChat().getDateBattle().getRewardRecords(1), 0);
  EXPECT_FALSE(ann.shows("Your call is out"));
  EXPECT_TRUE(ask(ann, kDateReport, invitation)["data"]["records"].present());
  // Watching the report to its end shows the rewards there. The home screen has to know that and
  // stay silent about them.
  ann.client().get<ChatSystem>().requestDateBattleReport(id);
  ann.run(8).tap("btn_skip").run(8);
  EXPECT_TRUE(ann.shows("For the duel: ")) << ::testing::PrintToString(ann.texts());
  ann.open(kHomeView).run(1);
  EXPECT_FALSE(ann.shows("For your duels")) << "the same rewards are not shown twice";

  // The second duel takes place while she looks at her bag and isn't watched, so here the home
  // screen is the place to tell of the rewards.
  ASSERT_EQ(code(ann, kSendDate, call), 0);
  ann.open("bagView");
  for (int i = 0; i < 25; ++i) ann.clock().advance(1), ann.run(0.02);
  ann.open(kHomeView).run(0.3);
  EXPECT_TRUE(ann.shows("For your duels")) << "a player who has not watched the duel learns of the rewards at home";

  ASSERT_EQ(code(ann, kSendDate, call), 0);
  // The id is read from her data at once, before a neighbour has time to accept the call.
  const Value next = Value::map({{"id", ann.player().at("player.dateBattle.messageId")}});
  EXPECT_EQ(code(bob, kAcceptDate, next), 0);
  EXPECT_NE(code(bob, kAcceptDate, next), 0) << "somebody was faster";
  ann.player().set("player.dateBattle.times", 0);
  EXPECT_EQ(code(ann, kSendDate, call), protocol::develop::kNoTimesLeft);
}

// While she is offline no neighbour may take the call, and when its time is up it ends by itself
// and gives back its price.
TEST_F(ChatTest, AnInvitationSurvivesALostConnectionAndIsFreeIfNobodyAccepts) {
  const Value cry = Value::map({{"message", Value::map({{"content", "Who dares?"}})}});
  const auto gold = [&] { return ann.player().world().get<Bag>().count("IR_Gold"); };
  const auto waits = [&] { return ann.player().at("player.dateBattle.messageId").integer(); };
  const std::int64_t before = gold();
  ann.clock().advance(1);
  ASSERT_EQ(code(ann, kSendDate, cry), 0);
  const std::int64_t call = waits();
  ann.setReachable(false);
  ann.breakConnection();
  const auto pass = [&](int seconds) {
    for (int i = 0; i < seconds; ++i) ann.clock().advance(1), ann.run(0.1);
  };
  // With her connection a neighbour accepts within 25 seconds, as the tests around this one rely
  // on. Without it the call has to stand unchanged after the same time.
  pass(25);
  EXPECT_EQ(waits(), call);
  EXPECT_EQ(gold(), before - 1000);
  // After 60 seconds in all the call is over, and the 1000 gold are back.
  pass(35);
  EXPECT_EQ(waits(), 0);
  EXPECT_EQ(gold(), before);
}

TEST_F(ChatTest, ABlockedPlayerCannotAcceptAnInvitation) {
  ann.clock().advance(1);
  ASSERT_EQ(code(ann, protocol::friends::kAddToBlackList, Value::map({{"rid", id(bob)}})), 0);
  ASSERT_EQ(code(ann, kSendDate, Value::map({{"message", Value::map({{"content", "Who dares?"}})}})), 0);
  const std::int64_t call = ann.player().at("player.dateBattle.messageId").integer();
  EXPECT_NE(code(bob, kAcceptDate, Value::map({{"id", call}})), 0);
  // The refused attempt must not use up the call: it stays open under the same id for somebody
  // else.
  EXPECT_EQ(ann.player().at("player.dateBattle.messageId").integer(), call);
}

TEST_F(ChatTest, ABlockedNeighbourComesToNoInvitation) {
  // More neighbours than those of whom one would come.
  const std::vector<std::string> nearest =
      ann.server().get<Neighbours>().findOthers(ann.player(), "DateBattle", 20, Neighbours::Among::Neighbours);
  for (const std::string& rid : nearest)
    ASSERT_EQ(code(ann, protocol::friends::kAddToBlackList, Value::map({{"rid", rid}})), 0);
  ann.clock().advance(1);
  ASSERT_EQ(code(ann, kSendDate, Value::map({{"message", Value::map({{"content", "Who dares?"}})}})), 0);
  const std::int64_t call = ann.player().at("player.dateBattle.messageId").integer();
  for (int i = 0; i < 25; ++i) ann.clock().advance(1), ann.run(0.1);
  // The guest is read from the message on the server. He must not be empty, since without any
  // visitor the count of blocked ones would be 0 as well.
  const std::string guest = ann.server().get<ChatHall>().find(ann.player(), call)["params"]["guest"].text();
  EXPECT_NE(guest, "");
  EXPECT_EQ(std::ranges::count(nearest, guest), 0);
}

TEST_F(ChatTest, AFriendWhoAcceptsAnInvitationCountsForBoth) {
  ASSERT_EQ(code(ann, protocol::friends::kApplyFriend, Value::map({{"rid", id(bob)}, {"message", ""}})), 0);
  ASSERT_EQ(code(bob, protocol::friends::kAnswerApply, Value::map({{"rid", id(ann)}, {"yes", true}})), 0);
  // Collects the first id named by each deed of a duel. The two entries expected at the end, one
  // for each friend, mean that the duel was counted once on either side.
  const auto counted = std::make_shared<std::vector<std::string>>();
  ann.server().onDeed([counted](PlayerData&, const Deed& deed) {
    if (deed.kind == DeedKind::kDuel) counted->emplace_back(deed.with.at(0));
  });
  ann.clock().advance(1);
  ASSERT_EQ(code(ann, kSendDate, Value::map({{"message", Value::map({{"content", "Who dares?"}})}})), 0);
  const Value call = Value::map({{"id", ann.player().at("player.dateBattle.messageId")}});
  // Without her connection the duel can't be a live one.
  ann.setReachable(false);
  ann.breakConnection();
  ann.run(0.1);
  EXPECT_TRUE(ask(bob, kAcceptDate, call)["data"]["records"].present());
  EXPECT_EQ(*counted, (std::vector{id(bob), id(ann)}));
}

// Two duels whose messages are exactly 120 ids apart must both keep their reports. The later one
// may not take the place of the earlier.
TEST_F(ChatTest, DuelsCanBeReplayedHoweverManyMessagesFollow) {
  const auto duel = [&] {
    ann.clock().advance(5);
    EXPECT_EQ(code(ann, kSendDate, Value::map({{"message", Value::map({{"content", "Who dares?"}})}})), 0);
    const std::int64_t call = ann.player().at("player.dateBattle.messageId").integer();
    // Wait until a neighbour accepts.
    for (int i = 0; i < 25; ++i) ann.clock().advance(1), ann.run(0.1);
    return call;
  };
  // The loop below goes on until the id that the hall returns is 119 after this one, so the
  // message of the next duel gets the distance of 120.
  const std::int64_t first = duel();
  // Other messages follow, so that the next fight's message comes exactly 120 after the first.
  for (std::int64_t id = first; id != first + 119;)
    id = ann.server().get<ChatHall>().postNews(ChatRoomType::kSystem, "all", "Chat_GivesPocket", Value::map());
  ASSERT_EQ(duel(), first + 120);
  for (const std::int64_t id : {first, first + 120})
    EXPECT_TRUE(ask(ann, kDateReport, Value::map({{"id", id}}))["data"]["records"].present()) << id;
}

TEST_F(ChatTest, AnEmojiIsNeverCutOffInTheInputLine) {
  ann.open(kChatMainView).run(1);
  ann.tap("panel.main.operator.btn_emoji").run(0.5).tap("icon").run(0.2);
  // The text of a single emoji, which is several characters long in the line. The checks below
  // count in units of this length.
  const std::string one = ann.text("panel.main.operator.text");
  ASSERT_GT(one.size(), 1u);
  // One letter in front shifts every emoji by one character, so a simple cut at the limit could
  // fall into the middle of one.
  ann.type("x");
  for (int i = 0; i < 80; ++i) ann.tap("icon").run(0.1);
  const std::string line = ann.text("panel.main.operator.text");
  // The line is full when another emoji would exceed 80 characters, and what follows the letter
  // must be whole emoji. With emoji of 5 characters, 1 + 15 * 5 = 76 would pass: 76 + 5 is more
  // than 80, and 75 can be divided by 5.
  EXPECT_GT(line.size() + one.size(), 80u);
  EXPECT_EQ((line.size() - 1) % one.size(), 0u) << line;
  ASSERT_TRUE(ann.shows("panel.emoji"));
  ann.tap("panel.main.list").run(0.1);
  EXPECT_FALSE(ann.shows("panel.emoji")) << "a tap on the messages closes the emoji";
}

TEST_F(ChatTest, TheInvitingPlayerWatchesTheDuelUnlessABattleIsRunning) {
  auto& system = ann.client().get<ChatSystem>();
  const auto duel = [&] {
    ann.clock().advance(1);
    system.requestSendDate(ChatRoomType::kDateBattle, "", Value::map({{"content", "Who dares?"}}));
    ann.run(0.5);
    // Wait until a neighbour accepts.
    for (int i = 0; i < 25; ++i) ann.clock().advance(1), ann.run(0.1);
    ann.run(1);
  };
  // The duel takes the player from the main scene into the battle, and the way out at the end has
  // to lead back to the bag that was open there.
  ann.client().switchScene("mainScene");
  ann.run(2).open("bagView").run(1);
  duel();
  EXPECT_EQ(ann.viewName(), "battlePlayer");
  // The first duel is being shown, and its report has been requested. The second one falls into
  // that battle and must not ask for another.
  const std::size_t watched = ann.sent(kDateReport).size();
  // The first battle is still being shown.
  duel();
  EXPECT_EQ(ann.sent(kDateReport).size(), watched);
  ann.run(8).tap("btn_skip").wait("battleResultView").run(2).tap("main.btn_leave").wait("bagView");
}

// Goes through three reasons not to be fetched for a duel: a half-written message, a question that
// waits for an answer, and a screen for drawing heroes. Each time a short notice has to come
// instead of the battle.
TEST_F(ChatTest, ADuelTakesNobodyFromWhatHeWritesOrHasJustCast) {
  ann.client().switchScene("mainScene");
  const auto duel = [&] {
    ann.clock().advance(1);
    ann.client().get<ChatSystem>().requestSendDate(ChatRoomType::kDateBattle, "", Value::map({{"content", "Who?"}}));
    // Wait until a neighbour accepts.
    for (int i = 0; i < 25; ++i) ann.clock().advance(1), ann.run(0.1);
    EXPECT_TRUE(ann.shows("A rival came while you were busy.")) << ann.viewName();
  };
  ann.run(2).open(kChatMainView).run(1).tap("panel.main.operator.text").type("On Saturday at eight we ");
  // He reads what others have said meanwhile.
  ann.drag("panel.main.list", {0, 60});
  duel();
  EXPECT_EQ(ann.text("panel.main.operator.text"), "On Saturday at eight we ");
  // Sends the line, so that no text is left in it. Otherwise the message and not the open question
  // could be what keeps the next duel away.
  ann.tap("Say").run(1);
  // One more than a day has.
  ann.player().set("player.dateBattle.times", 3);
  ann.open(kAlertView, {.content = "Sell all of them?", .sureBtn = true}).run(1);
  duel();
  ann.tap("OK").run(1);
  // The screen is opened once with the chat still there and once after all popups have been
  // closed, as the way to it might make a difference.
  for (const bool fromChat : {true, false}) {
    if (!fromChat) ann.client().scene().popups().closeAllPopups(), ann.run(1);
    ann.open("recruitHeroView").run(1);
    duel();
    EXPECT_EQ(ann.viewName(), "recruitHeroView");
    // The screen is taken away again, so that the second round opens a new one.
    ann.client().scene().topView()->dismiss();
    ann.run(1);
  }
}

TEST_F(ChatTest, ADuelTakesNobodyFromWhatHeBeginsBeforeTheCurtain) {
  ann.client().switchScene("mainScene");
  ann.run(2).open(kChatMainView).run(1).clock().advance(1);
  ann.client().get<ChatSystem>().requestSendDate(ChatRoomType::kDateBattle, "", Value::map({{"content", "Who?"}}));
  // Waits for the announcement, which comes shortly before the battle. He begins to type in just
  // that gap, so the client has to look again at what he is doing before it leaves the chat.
  for (int i = 0; i < 60 && !ann.shows("A rival! Take your places."); ++i) ann.clock().advance(1), ann.run(0.1);
  ann.tap("panel.main.operator.text").type("On Saturday at eight we ").run(2);
  EXPECT_EQ(ann.text("panel.main.operator.text"), "On Saturday at eight we ");
}

// A live duel needs both players in the same view at the same time. So whoever has an open call
// must not go off to watch an old duel meanwhile.
TEST_F(ChatTest, WhoeverHasCalledForADuelIsThereWhenSomebodyAccepts) {
  auto& system = ann.client().get<ChatSystem>();
  const auto call = [&] {
    ann.clock().advance(1);
    system.requestSendDate(ChatRoomType::kDateBattle, "", Value::map({{"content", "Who dares?"}}));
    ann.run(0.5);
    return system.getChat().getDateBattle().getMessageId();
  };
  // This call is accepted by a neighbour and leaves a finished duel behind, whose report can be
  // asked for later.
  const std::int64_t earlier = call();
  // Wait until a neighbour accepts.
  for (int i = 0; i < 25; ++i) ann.clock().advance(1), ann.run(0.1);
  for (TestClient* one : {&ann, &bob}) one->client().switchScene("mainScene"), one->run(2);
  const std::int64_t now = call();
  // Asks for the report of the earlier duel while the new call is open. A hint has to appear in
  // place of the replay.
  system.requestDateBattleReport(earlier);
  ann.run(1);
  EXPECT_TRUE(ann.shows("Your call for a duel is out. Take it back first."));
  bob.client().get<ChatSystem>().requestTakeDate(now);
  // The two clients move in turn, one step each. Running one of them for a while on its own would
  // leave the other behind in a duel that they fight together.
  for (int i = 0; i < 60; ++i) ann.step(), bob.stepAlone();
  EXPECT_EQ(ann.viewName(), "FriendPvpView");
  EXPECT_EQ(bob.viewName(), "FriendPvpView");
}

TEST_F(ChatTest, AReplayFromTheChatLeadsBackToTheChat) {
  ann.clock().advance(1);
  ann.client().get<ChatSystem>().requestSendDate(ChatRoomType::kDateBattle, "", Value::map({{"content", "Who?"}}));
  // Wait until a neighbour accepts.
  for (int i = 0; i < 25; ++i) ann.clock().advance(1), ann.run(0.1);
  bob.client().switchScene("mainScene");
  bob.run(2).open("bagView").run(1);
  bob.open(kChatMainView, {.tabType = static_cast<int>(ChatTabType::kDateBattle)}).run(1).tap("btn_watch").run(1);
  bob.tap("main.btn_replay").wait("battlePlayer").run(8).tap("btn_skip").wait("battleResultView").run(2);
  bob.tap("Back").wait(kChatMainView.name).run(1);
  EXPECT_TRUE(bob.shows("Who?"));
  // The bag still lies beneath the chat, so the replay has restored both the chat and the view
  // over which it was opened.
  EXPECT_EQ(bob.client().scene().getTopViewName(), "bagView");
}

TEST_F(ChatTest, PlayersShareOnlyWhatTheyOwn) {
  // Shares something with the town and returns the result. The clock moves first, so a refusal has
  // to do with the thing shown and not with speed.
  const auto show = [&](MessageType type, const Value& object) {
    ann.clock().advance(1);
    return code(ann, kShare,
                Value::map({{"roomType", ChatRoomType::kWorld}, {"type", static_cast<int>(type)}, {"object", object}}));
  };
  EXPECT_EQ(show(MessageType::kHero, Value::map({{"heroId", "H224"}})), kNothingToShow);
  EXPECT_EQ(show(MessageType::kRedPocket, Value::map()), kNothingToShow);
  // Five shares of a hero are accepted although two attempts were refused before, so refusals
  // don't count. The sixth is one too many, while a team still goes through: the limit holds for
  // each kind separately.
  for (int i = 0; i < 5; ++i) EXPECT_EQ(show(MessageType::kHero, Value::map({{"heroId", "H002"}})), 0);
  EXPECT_EQ(show(MessageType::kHero, Value::map({{"heroId", "H002"}})), kNoSharesLeft);
  EXPECT_EQ(show(MessageType::kMainTeam, Value::map()), 0);
  bob.run(1);
  bob.open(kChatMainView).run(1).tap("Look at Brenic.").run(1);
  EXPECT_EQ(bob.viewName(), "HeroShareShowView") << testing::PrintToString(bob.texts());
}

TEST_F(ChatTest, TheNewsTellOfRareHeroesAndOfTheLeaderOfTheRanking) {
  // Reports a draw of two heroes without really drawing. One of them is worth a message and the
  // other, H002, is not, which the checks of the two names below tell apart.
  ann.player().did({DeedKind::kDraw, 3, {"HeroDiamondOnce", "DIAMOND", "H049", "H002"}});
  ann.clock().advance(86400);
  ann.run(1);
  bob.run(1);
  bob.open(kChatMainView, {.tabType = static_cast<int>(ChatTabType::kSystem)}).run(1);
  EXPECT_TRUE(bob.shows("Getalin has joined the company of ann"));
  EXPECT_FALSE(bob.shows("Brenic has joined"));
  EXPECT_TRUE(bob.shows("leads the ranking now"));
  // News may carry a link, and a tap on the message has to follow it to the view named there.
  ann.server().get<ChatHall>().postNews(ChatRoomType::kSystem, "all", "Chat_GivesPocket",
                                        Value::map({{"link", "view://bagView&viewType=push"}}));
  bob.run(1).tap("There is an envelope").run(1);
  EXPECT_EQ(bob.viewName(), "bagView");
}

TEST(ChatAlone, BackClosesOnlyTheOfferToShareATeam) {
  TestClient client{playerWithChat()};
  client.open("TeamEmbattleMainView").run(1).tap("btn_share").run(1);
  ASSERT_TRUE(client.shows("Show everybody"));
  // The middle of a node on the screen. The distance between two of them shows below that the
  // offer opens near the button it belongs to.
  const auto middle = [&client](const char* node) { return client.hand().require(node).worldBounds().center(); };
  EXPECT_LT((middle("chatShare.backimg") - middle("btn_share")).length(), 220) << "beside the button";
  client.client().stage().key(Key::Back);
  EXPECT_FALSE(client.run(1).shows("Show everybody"));
  EXPECT_EQ(client.viewName(), "TeamEmbattleMainView");
  // A tap beside the buttons closes the offer, too, even on its own panel.
  client.tap("btn_share").run(1);
  client.hand().tap(client.hand().require("chatShare.backimg.times").worldBounds().center());
  EXPECT_FALSE(client.run(1).shows("Show everybody"));
  // Each button shows it where it says.
  client.server().get<Clubs>().create(client.player(), "The Wet Umbrellas", "1");
  client.run(1);
  // The player needs a club for the second button, because without one the server refuses the
  // club's room. The last share sent has to name the room that belongs to the button.
  for (const auto& [button, room] : {std::pair("worldbtn", ChatRoomType::kWorld), {"clubbtn", ChatRoomType::kUnion}}) {
    client.tap("btn_share").run(1).tap(button).run(1);
    EXPECT_EQ(client.sent(kShare).back()["roomType"].integer(), room) << button;
  }
}

TEST(ChatAlone, NeighboursAnswerGreetingsAndQuestions) {
  TestClient client(playerWithChat());
  // Says a line, runs for 14 seconds and returns the last thing that a neighbour has said since
  // then, or an empty string if all were silent. The count of messages is taken before the run, so
  // older remarks aren't mistaken for an answer.
  const auto answerTo = [&](const char* line) {
    client.clock().advance(2);
    client.server().request(client.client().roleId(), kSay,
                            Value::map({{"roomType", ChatRoomType::kWorld}, {"content", line}}));
    const std::size_t before = client.client().get<ChatSystem>().getShowMessage(ChannelId::kWorld).size();
    client.run(14);
    std::string said;
    const auto messages = client.client().get<ChatSystem>().getShowMessage(ChannelId::kWorld);
    for (std::size_t i = before; i < messages.size(); ++i)
      if (messages[i]->getSenderId()[0] == 'n') said = messages[i]->getContent();
    return said;
  };
  EXPECT_NE(answerTo("Hello everybody").find("tester"), std::string::npos);
  EXPECT_NE(answerTo("How does Panko fight?").find("Panko"), std::string::npos);
  EXPECT_EQ(answerTo("this is a chip"), "") << "\"hi\" is only a part of these words";
  EXPECT_NE(answerTo("What is the Gala?"), "");
  client.clock().advance(2);
  // Sent without answerTo, which would wait for the reply. The next message follows two seconds
  // later, while that reply is still to come.
  client.server().request(client.client().roleId(), kSay,
                          Value::map({{"roomType", ChatRoomType::kWorld}, {"content", "What is a Casting?"}}));
  EXPECT_NE(answerTo("I am new here"), "") << "a second message doesn't stop the answer to the first";
  // With the greeting at the start, these two make three that were answered. The next one must be
  // met with silence.
  for (const char* greeting : {"Hello again", "Hello all"}) EXPECT_NE(answerTo(greeting), "");
  EXPECT_EQ(answerTo("Hello there"), "") << "three greetings in a row were answered";
  // Breaks the connection and lets the client return. That counts as a new arrival, so the three
  // greetings from before no longer matter.
  client.setReachable(false);
  client.breakConnection();
  client.run(5);
  client.setReachable(true);
  client.run(15);
  EXPECT_NE(answerTo("Hello friends"), "") << "whoever comes back is greeted";
}

/// One finger may rest on a button of a message while another scrolls to older ones.
TEST(ChatView, OlderMessagesLeaveTheOthersOnTheScreen) {
  // The stage still counts exits while it ends.
  int exits = 0;
  Stage stage;
  Node& first = stage.root().make<Node>();
  Node& second = stage.root().make<Node>();
  first.atExit([&exits] { ++exits; });
  Node* older = nullptr;
  // The function adds its node at the end of the children, and addOnTop has to bring it to the
  // front. The others must not be taken out for this, since leaving the stage would count as an
  // exit and take the button away from the finger on it.
  addOnTop(stage.root(), [&] { older = &stage.root().make<Node>(); });
  EXPECT_EQ(exits, 0);
  const auto& rows = stage.root().children();
  EXPECT_TRUE(rows[0].get() == older && rows[1].get() == &first && rows[2].get() == &second);
}

TEST(ChatModel, KeepsMessagesOfAChannelInOrderAndOnlyOnce) {
  TestClient client;
  Chat chat(client.client().world());
  // Builds a message as the server would send it, with just enough to place it: its id, its
  // channels and its time.
  const auto record = [](int id, const char* channel, std::int64_t time) {
    return Value::map(
        {{"id", id}, {"type", 2}, {"channelIds", Value::list({channel})}, {"time", time}, {"content", "x"}});
  };
  // Wraps messages the way a history arrives: room type, then room id, then the list. It also
  // carries a mark that the conversation with 1_1 has been read up to message 3.
  const auto room = [&](std::initializer_list<Value> messages) {
    return Value::map(
        {{"rooms", Value::map({{"8", Value::map({{"all", Value::map({{"messages", Value::list(messages)}})}})}})},
         {"read", Value::map({{"5", Value::map({{"1_1", 3}})}})}});
  };
  // The filter is created before the history comes, so it has to gather the messages while they
  // are entered.
  chat.createChannel(ChannelId::kHomeFilter);
  // The messages come as 2, 1, 3 on purpose, so the order that is checked below has to come from
  // the model and not from the input.
  chat.syncHistory(
      room({record(2, ChannelId::kWorld, 2), record(1, ChannelId::kWorld, 1), record(3, ChannelId::kFlow, 3)}));
  chat.syncHistory(room({record(2, ChannelId::kWorld, 2)}));
  ASSERT_EQ(chat.getChannel(ChannelId::kWorld)->getMessages().size(), 2u) << "a known message comes once";
  EXPECT_EQ(chat.getChannel(ChannelId::kWorld)->getMessages()[0]->getId(), 1);
  EXPECT_EQ(chat.getChannel(ChannelId::kHomeFilter)->getMessages().size(), 2u);
  EXPECT_TRUE(chat.getChannel(ChannelId::kFlow)->getMessages().empty()) << "only new messages pass by on other screens";
  EXPECT_EQ(chat.getReadMessageId(5, "1_1"), 3);
  EXPECT_EQ(chat.createChannel("nonsense-1"), nullptr);
  // A message of an unknown type gives a null pointer, so whoever uses the result has to be ready
  // for that.
  EXPECT_EQ(chat.syncMessage(Value::map({{"id", 9}, {"type", 77}}), false, 8), nullptr);

  // This one arrives live. The channel then holds three messages but counts one as new, because
  // those from the history don't raise the counter; the filter counts it as well.
  chat.syncMessage(record(4, ChannelId::kWorld, 4), false, 8);
  EXPECT_EQ(chat.getChannel(ChannelId::kWorld)->getNewMessageCnt(), 1);
  EXPECT_EQ(chat.getChannel(ChannelId::kHomeFilter)->getNewMessageCnt(), 1);
  // Switching a channel off also removes the messages that the filter has already gathered from
  // it.
  chat.getChannel(ChannelId::kHomeFilter)->modifyFilterRule(ChannelId::kWorld, false);
  EXPECT_TRUE(chat.getChannel(ChannelId::kHomeFilter)->getMessages().empty());

  // Marks message 4 as an open call. The history then brings the same message without a call in
  // it, and the mark has to go, although the message is already known.
  chat.flagDateBattle(4);
  chat.syncHistory(room({record(4, ChannelId::kWorld, 4)}));
  EXPECT_EQ(chat.getDateBattle().getHomeDateBattleMapCount(), 0) << "the history says that it is over";
  // The lock is given under 99, yet type 8 is reported as locked, too. An entry there also holds
  // for a room type without one of its own.
  chat.syncLockState(Value::map({{"99", 1}}));
  EXPECT_EQ(chat.getLockStateByRoomType(8).integer(), 1);
}

}  // namespace
}  // namespace qel
