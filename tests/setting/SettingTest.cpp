/*
 * Drives a TestClient, which holds a client together with a server, through settings, looks,
 * mottos, gift codes, renaming and text fields. Most tests open a view, tap controls by label or
 * path, let the client run for a while and then read the stored player or the shown texts. Others
 * send requests straight to the server, past the checks of the views, to show that the server
 * refuses by itself. What a view sends needs a run or a wait before its effect can be checked.
 */
#include <gtest/gtest.h>

#include <set>

#include "common/Utf8.h"
#include "engine/Stage.h"
#include "protocol/develop.h"
#include "protocol/setting.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/playerinfo/PlayerInfoSystem.h"
#include "qel/gameplay/setting/api.h"
#include "qel/gameplay/setting/model/GiftHost.h"
#include "qel/gameplay/setting/model/PlayerLooks.h"
#include "qel/gameplay/setting/model/RandomName.h"
#include "support/DatabaseFile.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

using namespace protocol::setting;

// Keeps the order of the choices, so the expected lists below check the order as well as the ids.
std::vector<std::string> ids(const std::vector<LookChoice>& choices, bool unlocked) {
  std::vector<std::string> found;
  for (const LookChoice& choice : choices)
    if (choice.unlocked == unlocked) found.push_back(choice.id);
  return found;
}

// Two clients use the same storage file, one after the other. The second must find what the first
// one chose, and a different role must find none of it.
TEST(Setting, IsKeptAfterARestart) {
  TestOptions options;
  options.storageFile = testing::TempDir() + "qel-settings.db";
  // A file left behind by an earlier run would bring its own settings into this one.
  removeDatabase(options.storageFile);
  {
    // The inner block ends this client before the second one opens the same file.
    TestClient client({}, options);
    client.open(kSettingView).tap("Music").tap("Sparks").tap("Tune: Foyer").wait("Tune: Calm");
    client.client().get<SettingSystem>().setBattleSetting(SettingBattleTypes::kArena, 2.5, true);
    // The empty speed changes only the automatic mode. The 2.5 from the call before must survive
    // it, as the check after the restart shows.
    client.client().get<SettingSystem>().setBattleSetting(SettingBattleTypes::kArena, {}, false);
  }
  TestClient client({}, options);
  auto& settings = client.client().get<SettingSystem>();
  EXPECT_TRUE(settings.isMusicOff());
  // Sounds were not tapped, so this also shows that the switches are stored separately.
  EXPECT_FALSE(settings.isSoundEffectOff());
  EXPECT_TRUE(settings.isTouchEffectOff());
  EXPECT_EQ(settings.getCurBGMusicId(), "Mus_Story_Common");
  EXPECT_EQ(settings.getBattleSetting(SettingBattleTypes::kArena).speed, 2.5);
  EXPECT_FALSE(settings.getBattleSetting(SettingBattleTypes::kArena).isAuto);
  EXPECT_EQ(settings.getBattleSetting(SettingBattleTypes::kSpStage).speed, 2.5) << "as everywhere, until one chooses";
  // Arena has a choice of its own and keeps 2.5. Myth has none and follows the latest choice made
  // anywhere, so it becomes automatic together with SpStage.
  settings.setBattleSetting(SettingBattleTypes::kSpStage, 1, true);
  EXPECT_EQ(settings.getBattleSetting(SettingBattleTypes::kArena).speed, 2.5);
  EXPECT_TRUE(settings.getBattleSetting(SettingBattleTypes::kMyth).isAuto);
  // Settings belong to a role. The same object must answer with the defaults as soon as the role
  // changes, without a restart.
  client.client().setRoleId("somebody else");
  EXPECT_FALSE(settings.isTouchEffectOff());
  EXPECT_FALSE(settings.getBattleSetting(SettingBattleTypes::kMyth).isAuto);
}

// Checks the same rule twice: in the lists and taps of the view, and in the server's answers to
// requests that the view would not send.
TEST(Setting, PlayersWearOnlyWhatIsTheirs) {
  TestClient client{newPlayer().with("player.level", 5)};
  const PlayerLooks looks(client.client().world());
  EXPECT_EQ(ids(looks.getShowHeadFrameList("linux"), true), (std::vector<std::string>{"F001", "F002"}));
  // F006 comes from a gift code. It is in neither list, so that the player doesn't learn of it
  // here.
  EXPECT_EQ(ids(looks.getShowHeadFrameList("linux"), false), (std::vector<std::string>{"F003", "F004", "F005"}))
      << "prizes stay a surprise";

  client.open(kSettingView).tap("frames.F002").run(0.5);
  EXPECT_EQ(client.player().at("player.headFrame").text(), "F002");
  // A tap on a locked frame tells the condition and sends nothing. The single request counted
  // below is the one for F002.
  client.tap("frames.F004").wait("Reach level 15");
  EXPECT_EQ(client.sent(kChangeHeadFrame).size(), 1u);
  client.tap("heads.P002").run(0.5);
  EXPECT_EQ(client.client().world().get<Player>().getHeadId(), "P002");

  // A locked picture, an unknown id and an empty id all get the same answer.
  for (const char* head : {"P049", "nobody", ""})
    EXPECT_EQ(client.server()
                  .request(client.client().roleId(), kChangeHeadImg, Value::map({{"headImg", head}}))["resCode"]
                  .integer(),
              protocol::develop::kLocked)
        << head;
  // Being absent from the list is not enough: the server has to refuse the hidden frame too when
  // it is asked directly.
  EXPECT_EQ(client.server()
                .request(client.client().roleId(), kChangeHeadFrame, Value::map({{"headFrame", "F006"}}))["resCode"]
                .integer(),
            protocol::develop::kLocked);
}

TEST(Setting, TheHomeScreenShowsTheChosenBackground) {
  // Level 12 is too low for the school background, which needs 20, but enough for tianqiao.
  TestClient client{newPlayer().with("player.level", 12)};
  client.open("homeView").run(1);
  client.open(kSettingView).tap("backgrounds.school").wait("Reach level 20").tap("backgrounds.tianqiao").run(1);
  EXPECT_EQ(client.player().at("player.playerBackground").text(), "tianqiao");
  // The home view was opened before the settings, so closing them leads back to it for the next
  // tap.
  client.tap("settingView.btn_close").run(1);
  client.tap("hero_btn").run(1);
  EXPECT_TRUE(client.shows("homeView.bubble"));
}

// The motto is written in the settings but read back on the card that the player info system opens
// for the same role, so the whole way between them is covered.
TEST(Setting, AMottoStandsOnThePlayersCard) {
  TestClient client;
  client.open(kSettingView).tap("Your motto").tap("words").type("Ticket first.").tap("Say it");
  client.wait("Your motto is up.").run(1);
  client.client().get<PlayerInfoSystem>().tryEnterInfoView(PlayerInfoShowEvn::kCommon, client.client().roleId());
  client.wait("playerInfoView").wait("Ticket first.");
}

// Goes through both ways to end the writing of a refused motto, the button and a tap beside.
// Neither may store the text or close the dialog. Afterwards a good motto must still be accepted.
TEST(Setting, ARefusedMottoCanBeCorrected) {
  TestClient client;
  client.open(kSettingView).tap("Your motto").tap("words").type("Ticket first.").tap("Say it").run(1);
  client.tap("Your motto").tap("words").client().stage().key(Key::SelectAll);
  // The hand taps the bare point of the button while the field is still being written in.
  client.type("bollocks").hand().tap(client.hand().require("okbtn").worldBounds().center());
  client.wait("Not in this house. Try other words.");
  // The field falls back to the last accepted motto instead of keeping the refused one or becoming
  // empty.
  EXPECT_EQ(client.text("words"), "Ticket first.");
  client.client().stage().key(Key::SelectAll);
  // This point lies beside the dialog. Such a tap normally closes a view, but here the refusal
  // comes first.
  client.type("bollocks").hand().tap({12, 320});
  ASSERT_TRUE(client.run(1).shows("words")) << "a tap beside throws nobody out who is told to try again";
  client.client().stage().key(Key::SelectAll);
  client.type("Shoes off.").tap("Say it").run(1);
  EXPECT_EQ(client.player().at("player.slogan").text(), "Shoes off.");

  // Puts the word into the player's data directly, past the filter. Handing it in unchanged must
  // close the dialog as usual.
  client.player().set("player.slogan", "bollocks");
  client.run(0.5).tap("Your motto").tap("words").tap("Say it").run(1);
  EXPECT_FALSE(client.shows("words")) << "what was welcome before the filter knew it holds nobody";
}

/// Longer texts are cut, and the player must know that.
TEST(Feedback, TellsWhenATextIsTooLong) {
  TestClient client;
  // 501 letters are one more than the field takes, the smallest excess that must bring the
  // message.
  client.open(kFeedbackView).run(1).client().stage().text(std::string(501, 'o'));
  client.run(0.2);
  EXPECT_TRUE(client.shows("At most 500 letters."));
}

// Follows one code from the view to the reward, then asks for each other outcome through the
// system, and at last lets the server push one unasked.
TEST(GiftCode, GivesOnceAndSaysWhyNot) {
  TestClient client;
  const double before = client.player().at("player.bag.IR_Diamond.count").number();
  // A word that the filter refuses counts as no code at all: the answer is the one for an empty
  // field, and no request goes out.
  client.open(kCDKeyView).tap("main.code_input").type("shit").tap("Hand it in").wait("An empty slip?");
  EXPECT_TRUE(client.sent(protocol::setting::kExchangeCode).empty());
  client.open(kCDKeyView).tap("Hand it in").wait("An empty slip?");
  // Spaces and small letters don't matter. This is the code LAMPSIDE, as the answer kCodeUsed
  // below confirms.
  client.tap("main.code_input").type(" lamp side").tap("Hand it in").wait("getRewardView").run(1);
  EXPECT_EQ(client.player().at("player.bag.IR_Diamond.count").number(), before + 100);
  client.hand().tap(Vec2{568, 12});
  client.run(2);

  // Listens only while this one code is handed in. The result stays -1 if no outcome arrives
  // within the second, which no expected status would match.
  const auto status = [&](const char* code) {
    int found = -1;
    const Connection listening = client.client().world().events().on<CodeOutcome>(
        EVT_CDKEY_EXCHANGE_SUCCESS, [&](const CodeOutcome& outcome) { found = outcome.status; });
    client.client().get<SettingSystem>().requestCDKEyExchange(code);
    client.run(1);
    return found;
  };
  EXPECT_EQ(status("LAMPSIDE"), kCodeUsed);
  EXPECT_EQ(status("OpeningSale"), kCodePassed);
  // Quotes and semicolons are ordinary letters of a code that nobody knows.
  EXPECT_EQ(status("'; DROP TABLE player"), kCodeUnknown);
  EXPECT_EQ(status("ＦｉｒｓｔＮｉｇｈｔ"), kCodeGood) << "a Japanese keyboard writes wide letters";
  // The wide letters were read as FIRSTNIGHT, whose gift is this frame. It brings no diamonds, so
  // the count below is still the 100 from LAMPSIDE.
  EXPECT_TRUE(client.player().at("player.headFrames").has("F006"));
  EXPECT_EQ(client.player().at("player.bag.IR_Diamond.count").number(), before + 100);

  // This outcome arrives as a push while the view is open, not as the answer to a code handed in.
  client.open(kCDKeyView)
      .run(1)
      .player()
      .push(protocol::setting::kPushCodeOutcome,
            Value::map({{"status", static_cast<int>(kCodeUsedUp)}, {"rewards", Value::list()}}));
  client.wait("You had that already.");
}

// After Enter on a text that is too short, the field keeps it so that the player sees what was
// wrong. The next writing starts afresh.
TEST(InputFields, ReplaceARefusedTextByTheNextOne) {
  for (const auto& [view, field] : {std::pair{"CDKeyView", "main.code_input"}, {"changeNameView", "main.name_input"}}) {
    TestClient client;
    Stage& stage = client.open(view).run(2).client().stage();
    stage.text("X");
    stage.key(Key::Enter);
    client.run(1);
    EXPECT_EQ(client.text(field), "X") << "it may lack a letter";
    // Nothing is tapped in between. If the field merely went on, it would now read "XNora".
    stage.text("Nora");
    EXPECT_EQ(client.text(field), "Nora");
  }
}

// The first tap beside only ends the writing. The view may close at the second one, when no field
// is being written in any more.
TEST(InputFields, KeepAnUnfinishedTextAfterATapBeside) {
  TestClient client;
  client.open(kCDKeyView).tap("main.code_input").type("FIRST");
  const Vec2 beside{20, 20};
  client.hand().tap(beside);
  client.run(2);
  EXPECT_EQ(client.text("main.code_input"), "FIRST");
  client.hand().tap(beside);
  client.run(1);
  EXPECT_NE(client.viewName(), kCDKeyView.name);
}

// Wrong codes are counted for each day. The limit is reached after 20 of them, and then even a
// good code is refused.
TEST(GiftCode, TooManyWrongCodesBlockThePlayerForTheDay) {
  TestClient client;
  const auto handIn = [&client](const char* code) {
    return client.server()
        .request(client.client().roleId(), protocol::setting::kExchangeCode, Value::map({{"content", code}}))["resCode"]
        .asInt();
  };
  // A wrong code is still a successful request. Its failure is told by the status of the outcome,
  // not by the result code.
  for (int guess = 0; guess < 20; ++guess) EXPECT_EQ(handIn("OPENSESAME"), GS_SUCCESS);
  // A good code is used here, so only the count can be the reason for the refusal. The same code
  // passes a day later.
  EXPECT_EQ(handIn("FIRSTNIGHT"), protocol::develop::kNoTimesLeft);
  client.clock().advance(86'400);
  client.run(0.2);
  EXPECT_EQ(handIn("FIRSTNIGHT"), GS_SUCCESS);
}

// The first button closes the reward, the second one, in the view that presents the new frame,
// puts it on.
TEST(GiftCode, AFrameFromACodeIsPutOnAtOnce) {
  TestClient client;
  client.open(kCDKeyView).tap("main.code_input").type("FIRSTNIGHT").tap("Hand it in").wait("getRewardView").run(1);
  client.tap("main.btn_ok").wait("First Night").run(1).tap("main.btn_ok").run(1);
  EXPECT_EQ(client.player().at("player.headFrame").text(), "F006");
  EXPECT_TRUE(client.shows("You are wearing it already."));

  // This player owns F006 before the code is used. The view that offers to wear it must not come,
  // and the old frame stays on.
  TestClient owner{newPlayer().with("player.headFrames.F006", 1)};
  owner.open(kCDKeyView).tap("main.code_input").type("FIRSTNIGHT").tap("Hand it in").wait("getRewardView").run(1);
  owner.tap("main.btn_ok").run(2);
  EXPECT_FALSE(owner.shows("First Night")) << "it is nothing new";
  EXPECT_EQ(owner.player().at("player.headFrame").text(), "F001");
}

// Only the middle box holds something. The request sent to the server directly names that box
// again and must be refused.
TEST(GiftCode, OneOfTheGiftBoxesHoldsARewardAndGivesItOnce) {
  TestClient client;
  client.open(kCDKeyView).tap("box_left").wait("Empty. I checked.").tap("box_middle").wait("getRewardView").run(1);
  const auto again =
      client.server().request(client.client().roleId(), kOpenGiftBox, Value::map({{"mythGiftId", "mid"}}));
  EXPECT_EQ(again["resCode"].integer(), protocol::develop::kAlreadyDone);
  client.tap("Lovely").wait("Well. You found it.");
  client.open(kCDKeyView).run(1);
  // The words belong to the moment of finding and are not repeated when the view is opened anew.
  EXPECT_FALSE(client.shows("Well. You found it.")) << "that was another day";
}

TEST(GiftCode, NobodyWaitsForeverWhenTheServerIsGone) {
  TestClient client;
  // This comes before the break, because otherwise the client could connect again at once.
  client.setReachable(false);
  client.breakConnection();
  client.client().get<SettingSystem>().requestCDKEyExchange("LAMPSIDE");
  // Long enough for the request to be given up. If it still held the screen afterwards, the tap on
  // Sounds would not get through.
  client.run(90);
  client.setReachable(true);
  client.run(8).open(kSettingView).tap("Sounds");
  EXPECT_TRUE(client.client().get<SettingSystem>().isSoundEffectOff());
}

TEST(Rename, WhatIsWrittenAfterATapReplacesTheOldName) {
  TestClient client;
  // The field begins with the present name. Text that was only added to it would not read "Hazel"
  // alone.
  client.open(kChangeNameView).run(1).tap("main.name_input").client().stage().text("Hazel");
  EXPECT_EQ(client.text("main.name_input"), "Hazel");
}

// The 130 diamonds pay for exactly one change. The first is free and leaves 130, the second costs
// 100 and leaves 30, and the third fails.
TEST(Rename, IsFreeOnceAndThenCosts) {
  TestClient client{newPlayer().withItem("IR_Diamond", 130).with(wonUpTo("M01P07"))};
  const auto rename = [&](const char* name) {
    client.open(kChangeNameView).run(1).client().stage().text(name);
    client.tap("Call me that").run(1);
    // The question appears only when the change costs something, so this helper serves the free
    // one too.
    if (client.shows("Really 100 Prisms?")) client.tap("Yes").run(1);
  };
  rename("Hazel");
  EXPECT_EQ(client.player().at("player.nickname").text(), "Hazel");
  EXPECT_EQ(client.player().at("player.bag.IR_Diamond.count").number(), 130);
  // Asks through the system instead of the view, with the name that the player already has.
  client.client().get<DevelopSystem>().requestChangePlayerName("Hazel");
  client.run(1);
  EXPECT_EQ(client.player().at("player.bag.IR_Diamond.count").number(), 130) << "nobody pays for the name they have";
  rename("Rowan");
  EXPECT_EQ(client.player().at("player.bag.IR_Diamond.count").number(), 30);
  rename("Willow");
  EXPECT_EQ(client.player().at("player.nickname").text(), "Rowan") << "it can't be paid";
}

TEST(Rename, TheDiceLeavesAloneWhatSomebodyIsWriting) {
  TestClient client;
  client.open(kChangeNameView).run(1).client().stage().text("Haz");
  // A bare tap on the dice while the field is being written in. Only the next tap may roll a name.
  client.hand().tap(client.hand().require("btn_dice").worldBounds().center());
  EXPECT_EQ(client.run(0.5).text("name_input"), "Haz") << "that only ended the writing";
  EXPECT_NE(client.tap("btn_dice").run(0.5).text("name_input"), "Haz");
}

TEST(RandomName, IsNeverLongerThanNamesMayBe) {
  TestClient client;
  std::set<std::string> names;
  for (int i = 0; i < 300; ++i) {
    const std::string name = randomName(client.client().world());
    EXPECT_LE(utf8Length(name), 12u) << name;
    names.insert(name);
  }
  // The length alone would also hold for a single name returned again and again. Of 300 draws, at
  // most 99 may be repeats.
  EXPECT_GT(names.size(), 200u);
}

// The ids are compared as texts. That follows their numbers only while these have one digit, since
// "CDKey_Host_10" would come before "CDKey_Host_3".
TEST(GiftHost, AnswersShorterTheMoreSheIsTapped) {
  TestClient client;
  GiftHost host(client.client().world());
  std::string last = host.greet();
  EXPECT_TRUE(last <= "CDKey_Host_3") << last;
  for (int i = 0; i < 9; ++i) last = host.poke();
  EXPECT_TRUE(last >= "CDKey_Host_6") << last;
}

}  // namespace
}  // namespace qel
