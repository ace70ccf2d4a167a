/*
 * Drives the shared popups through a test client as a player would: it opens them on the scene,
 * lets time run, taps or presses Back, and then checks the answer, the view on top or the music.
 * Most tests pass a callback to the popup and read what it recorded, so the time run between the
 * steps matters: a tap that comes too early is ignored, and views need a moment to open and close.
 */
#include <gtest/gtest.h>

#include "engine/Stage.h"
#include "qel/base/AlertView.h"
#include "qel/base/GuideTargets.h"
#include "qel/base/PopupViewGroup.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/base/ViewRegistry.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/common/LostFightView.h"
#include "qel/gameplay/common/RewardBoxView.h"
#include "qel/utils/Audio.h"
#include "support/TestClient.h"
#include "support/WonUpTo.h"

namespace qel {
namespace {

TEST(AlertPopup, IgnoresTapsUntilThePlayerCanHaveSeenIt) {
  TestClient client;
  std::vector<AlertResponse> answers;
  const auto ask = [&](Alert alert) {
    client.client().scene().popup(kAlertView, std::move(alert),
                                  [&](const AlertAnswer& answer) { answers.push_back(answer.response); });
  };
  ask({.content = "Sell <b>all</b>?", .okText = "Sell", .sureBtn = true, .cancelBtn = true});
  // A single frame puts the popup on the screen without giving the player time to read it. The
  // same button counts after the full second below.
  client.step();
  // This tap was meant for the screen below, so the popup must ignore it.
  client.hand().tap(client.hand().require("main.ok_btn").worldBounds().center());
  EXPECT_TRUE(answers.empty());
  client.run(1);
  EXPECT_TRUE(client.shows("Sell <b>all</b>?")) << "plain texts are shown as they are";
  client.tap("Sell").run(1);

  ask({.content = "<font color='#ff0000'>Red</font>", .cancelBtn = true});
  client.run(1).tap("Cancel").run(1);
  ask({.content = "Going", .closeTime = 2});
  // Three seconds outlast the closeTime of two, so the popup goes away without a tap. That gives
  // the third answer, kClose.
  client.run(3);
  ask({.content = "Stay", .sureBtn = true, .notMaskClose = true});
  client.run(1);
  const Node& cross = client.hand().require("btn_close");
  // The number is copied because cross refers to the living node, whose position changes with the
  // tap.
  const float hangs = cross.position().x;
  client.hand().tap(Vec2{10, 10});
  EXPECT_NE(cross.position().x, hangs) << "the close button moves, to show what closes the popup";
  client.run(1);
  EXPECT_TRUE(client.shows("Stay"));
  // Four alerts were asked but three answers are expected: "Stay" is still open, as the tap beside
  // it did not close it.
  EXPECT_EQ(answers, (std::vector{AlertResponse::kOK, AlertResponse::kCancel, AlertResponse::kClose}));
}

TEST(AlertPopup, GrowsWithTheWindowAgain) {
  TestClient client;
  std::string rules;
  for (int line = 0; line < 20; ++line) rules += "Nobody leaves before the last lamp is out.\n";
  client.client().scene().popup(kAlertView, {.content = rules, .sureBtn = true});
  client.run(1);
  const Node& card = client.hand().require("main");
  const float small = card.scale().x;
  // A card that fits has nothing to regain, so the test first makes sure that the twenty lines
  // have shrunk this one.
  ASSERT_LT(small, 1);
  client.client().stage().resize({1136, 852}, {0, 0, 1136, 852});
  client.run(0.1);
  // card still refers to the same node, so this reads the scale after the resize and compares it
  // with the one kept in small.
  EXPECT_GT(card.scale().x, small);
}

TEST(AlertPopup, ALinkInItsTextOpensTheView) {
  TestClient client;
  client.client().scene().popup(kAlertView, {.markup = "<a href='view://bagView&viewType=push'>Look into the bag</a>"});
  client.run(1).tap("main.content_text").run(1);
  EXPECT_EQ(client.viewName(), "bagView");
}

/// Stands for the view that shows a new hero. Its callback runs when the player closes it.
class HeroShow : public QelAreaViewMediator {
 public:
  using QelAreaViewMediator::QelAreaViewMediator;
  // The data is copied because its callback is needed later, in onRemove(), long after this call
  // has returned.
  void enterWithData(const ShowHero& data) { _data = data; }
  void onRemove() override { _data.callback(); }

 private:
  ShowHero _data;
};

constexpr auto kShow = kRecruitShowHeroView;

TEST(RewardPopup, ShowsTenRewardsOnAPageAndNewHeroesByThemselves) {
  TestClient client({}, {.client = [](Client& client) {
                      if (!client.views().find(kShow.name)) client.views().add<HeroShow>(kShow, "", {{}, [] {}});
                    }});
  bool confirmed = false, closed = false;
  const Connection listening = client.client().world().events().on<None>(EVT_ARENA_GETSEASONREWARDSCUESS,
                                                                         [&](const None&) { confirmed = true; });
  Rewards rewards;
  for (const char* code : {"IR_Gold", "IR_Diamond", "", "IR_Power", "IM_Refine", "IM_SoulCrystal", "IR_Equip",
                           "IR_Arena", "IR_Club", "IM_Cocoa2", "IM_Cocoa3", "IM_Cocoa4"})
    rewards.push_back({.code = code, .amount = 10});
  // The places matter. With ten rewards on a page, places 2 and 5 belong to the first page and
  // place 10 begins the second, so each page has a hero to show before its icons.
  rewards[2] = {.type = RewardType::kHero, .code = "H002"};
  rewards[5] = {.type = RewardType::kHeadFrame, .code = "F006"};
  rewards[10] = {.type = RewardType::kHero, .code = "H015"};
  client.open("homeView").run(1);
  client.client().scene().popup(kGetRewardView, {.rewards = rewards}, [&](const None&) { closed = true; });
  client.run(3);
  EXPECT_EQ(client.viewName(), kShow.name);
  // Removing the hero's view hands control back to the reward popup, which goes on with the head
  // frame of place 5. Only when that is confirmed too does the first page appear.
  client.client().scene().topView()->dismiss();
  client.wait(kGetHeroCardFrameRewardView.name).run(1).tap("main.btn_ok").run(2);
  // Counts the icons of the popup on top. Adding up all three containers gives the right number
  // whichever of them holds the icons.
  const auto shown = [&] {
    std::size_t shown = 0;
    for (const char* row : {"icons", "rows.upper", "rows.lower"})
      shown += client.client().scene().popups().top()->child("main.card." + std::string(row)).children().size();
    return shown;
  };
  EXPECT_EQ(shown(), 10u);
  // This tap lands beside the card while a page is still to come. The popup has to stay open,
  // because "Next" is tapped on it right after.
  client.hand().tap(Vec2{10, 10});
  client.tap("Next").run(1);
  EXPECT_EQ(client.viewName(), kShow.name);
  client.client().scene().topView()->dismiss();
  client.run(2);
  ASSERT_EQ(client.viewName(), kGetRewardView.name) << "after the hero the other rewards are shown";
  // Twelve rewards less the ten of the first page leave two. The hero shown a moment ago is one of
  // them, so it gets an icon as well.
  EXPECT_EQ(shown(), 2u);
  // Turning the page is not enough for the event. It is expected only after the button of the last
  // page, together with the popup's callback.
  EXPECT_FALSE(confirmed);
  client.tap("main.btn_ok").run(1);
  EXPECT_TRUE(confirmed && closed);
}

TEST(RewardPopup, ClosesWhenThePlayerLeavesToUseAReward) {
  TestClient client(newPlayer().with(wonUpTo("M01P02")));
  bool closed = false;
  client.open("homeView").run(1);
  client.client().scene().popup(kGetRewardView, {.rewards = {{.code = "IM_DiamondDraw", .amount = 3}}},
                                [&](const None&) { closed = true; });
  client.run(3).tap("reward_entry.icon").run(1).tap("main.ways.btn_use").run(3);
  EXPECT_EQ(client.viewName(), "recruitHeroView");
  // Back must lead straight to the home view. A popup that was merely hidden would turn up again
  // here with its "Bravo!".
  client.client().stage().key(Key::Back);
  client.run(2);
  EXPECT_EQ(client.viewName(), "homeView");
  EXPECT_TRUE(closed);
  EXPECT_FALSE(client.shows("Bravo!"));
}

TEST(RewardPopup, ClosesAtOnceWithoutRewards) {
  TestClient client;
  bool closed = false;
  // The callback has to run even though there is nothing to show, or a caller that continues from
  // it would wait forever.
  client.client().scene().popup(kGetRewardView, {}, [&](const None&) { closed = true; });
  client.run(1);
  EXPECT_TRUE(closed);
}

TEST(RewardPopup, ShowsAHeadFrameWithoutCallingItAHero) {
  TestClient client;
  client.client().scene().popup(kGetRewardView, {.frameId = "F006"});
  client.run(1);
  EXPECT_EQ(client.text("main.card.desc"), "It is all yours.");
  // The second popup opens while the first is still there, and the text read below is that of the
  // newer one. The count of 3 is put in front of the same sentence.
  client.client().scene().popup(kGetRewardView, {.frameId = "F006", .potentialTimes = 3});
  client.run(1);
  EXPECT_EQ(client.text("main.card.desc"), "3 at once. It is all yours.");
}

/// A popup may have music of its own, such as that of a lost fight whose result comes late.
TEST(Popups, TheMusicOfTheScreenGoesOnWhenTheyClose) {
  TestClient client;
  client.open("homeView").run(1);
  auto& audio = client.client().get<Audio>();
  const std::string music = audio.currentMusic();
  ASSERT_FALSE(music.empty());
  QelSceneMediator& scene = client.client().scene();
  // The callback opens an alert at the moment the first popup closes, so there is no gap without
  // popups in which the screen's music could return.
  scene.popup(kNewStageLoseView, {.closed = [&scene] { scene.popup(kAlertView, {.content = "Next time"}); }});
  client.run(3).client().stage().key(Key::Back);
  client.wait("Next time").run(1);
  EXPECT_NE(audio.currentMusic(), music) << "the popup's callback has opened another popup";
  client.client().stage().key(Key::Back);
  client.run(1);
  EXPECT_EQ(audio.currentMusic(), music);

  // The popup now opens and closes while music is off. Switching it on again must bring the music
  // of the screen and not the one last asked for by the popup.
  audio.setOff(AudioType::Music, true);
  scene.popup(kNewStageLoseView, {.closed = [] {}});
  client.run(3).client().stage().key(Key::Back);
  client.run(1);
  audio.setOff(AudioType::Music, false);
  EXPECT_EQ(audio.currentMusic(), music) << "music of a closed popup doesn't come back";
}

/// Guides wait for the signal "battle_finish". It must come only when the result is closed, or they would speak over
/// it.
TEST(Defeat, SignalsTheEndOfTheFightWhenItsResultCloses) {
  TestClient client;
  // Both the signal and the callback write into one string, so the final comparison checks their
  // order as well as their number: the signal comes first.
  std::string told;
  const Connection hears = client.client().guideTargets().onSignal([&told](const std::string& signal) {
    if (signal == "battle_finish") told += "over, ";
  });
  client.client().scene().popup(kNewStageLoseView, {.closed = [&told] { told += "closed"; }});
  client.run(3);
  EXPECT_EQ(told, "");
  client.client().stage().key(Key::Back);
  client.run(1);
  EXPECT_EQ(told, "over, closed");
}

TEST(RewardBox, CanBeTakenOnlyWhenItIsReady) {
  TestClient client;
  for (const auto state : {RewardBox::State::kClosed, RewardBox::State::kReady}) {
    // Reset for each state, so that the answer of one round can't pass for that of the next.
    bool claim = false;
    client.client().scene().popup(kRewardBoxView, {.rewards = {{.code = "IR_Gold"}}, .state = state},
                                  [&](const RewardBoxAnswer& answer) { claim = answer.claim; });
    client.run(1).tap("main.btn_ok").run(1);
    EXPECT_EQ(claim, state == RewardBox::State::kReady);
  }
}

TEST(RewardBox, IsAlsoTakenByATapBesideIt) {
  TestClient client;
  bool claim = false;
  client.client().scene().popup(kRewardBoxView, {.rewards = {{.code = "IR_Gold"}}, .state = RewardBox::State::kReady},
                                [&](const RewardBoxAnswer& answer) { claim = answer.claim; });
  client.run(1).hand().tap(Vec2{20, 20});
  EXPECT_TRUE(claim);
}

}  // namespace
}  // namespace qel
