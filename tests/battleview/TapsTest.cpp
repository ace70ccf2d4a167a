#include <gtest/gtest.h>

#include <utility>

#include "battleview/BattleOnScreen.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "support/CheckLayout.h"

namespace qel {
namespace {

/// A battle in the rival's first combo, which the player can interrupt.
struct RivalsFirstCombo : BattleOnScreen {
  explicit RivalsFirstCombo(const BattleSetup& battle = setup()) : BattleOnScreen({.session = session(battle)}) {
    client.wait("turn.btn_done").tap("turn.btn_done");
    client.hand().waitFor([this] { return isTold(); }, "how to interrupt", 60);
  }
  static BattleSetup setup() {
    BattleSetup setup = battleOfHeroes();
    setup.playerA.ai.enabled = false;
    setup.playerA.energy.base = setup.playerA.energy.capacity;
    for (auto& place : setup.playerA.waves[0].formation) place.fighter.rp = 1000;
    return setup;
  }
  bool isTold() const { return client.shows("to interrupt them, for"); }
};

/// A single skill is shorter than the text that explains the interruption, so the battle waits.
TEST(Interruptions, TheBattleWaitsForAPlayerWhoCanInterrupt) {
  for (const char* choice : {"panel1.unique", "turn.btn_done", "panel1.card1"}) {
    RivalsFirstCombo show;
    const double since = show.model().time;
    show.client.run(1);
    EXPECT_NEAR(show.model().time, since, 100);
    if (std::string(choice) == "panel1.card1") {
      show.client.tap(choice).run(1.2).tap(choice).run(1.2);
      EXPECT_NEAR(show.model().time, since, 100) << "who taps slowly may have missed the face";
      show.client.tap(choice).run(0.2);
    }
    show.client.tap(choice).run(0.2);
    if (std::string(choice) == "panel1.unique")
      EXPECT_GT(show.client.hand().require("Interrupted!").worldBounds().x, 1136 / 2) << "over the rivals";
    show.client.run(1.8);
    EXPECT_GT(show.model().time, since + 1500) << choice;
    EXPECT_EQ(show.model().player("player2")->combo.isInterrupted, std::string(choice) == "panel1.unique") << choice;
    EXPECT_FALSE(show.isTold()) << "once in a scene";
    EXPECT_EQ(show.client.shows("After an interruption cards can follow"), std::string(choice) == "panel1.unique");
  }
}

TEST(Interruptions, ADoubleTapInterruptsOnce) {
  RivalsFirstCombo show;
  show.client.run(1).tap("panel1.unique").run(0.15).tap("panel1.unique");
  for (int i = 0; i < 40; ++i, show.client.run(0.1))
    ASSERT_FALSE(show.client.shows("Your cards first") || show.client.shows("Needs full Flair"));
  EXPECT_TRUE(show.client.shows("After an interruption cards can follow"));
}

TEST(Interruptions, OnlyTheFirstOfferWaitsForAnAnswer) {
  RivalsFirstCombo show;
  const double first = show.model().time;
  show.client.run(60);
  EXPECT_NEAR(show.model().time, first, 100) << "nobody is hurried who meets it for the first time";
  show.client.tap("turn.btn_done").hand().wait("Your turn", 60);
  show.client.wait("turn.btn_done").tap("turn.btn_done");
  show.client.hand().waitFor([&] { return show.isTold(); }, "how to interrupt", 60);
  const double since = show.model().time;
  show.client.run(8);
  EXPECT_NEAR(show.model().time, since, 100) << "there is time to read and to choose a face";
  EXPECT_TRUE(show.client.shows("Go on 3")) << "or to see that nothing hangs";
  EXPECT_TRUE(show.client.shows("Else they go on.")) << "nobody promises to wait";
  show.client.run(4);
  EXPECT_GT(show.model().time, since + 1000);
  EXPECT_FALSE(show.isTold());
  EXPECT_FALSE(show.model().player("player2")->combo.isInterrupted);
}

TEST(Interruptions, ATextSaysThatTheInterruptionTookTheEnergy) {
  BattleSetup setup = RivalsFirstCombo::setup();
  setup.playerA.energy.base = rules::kInterruptCost;
  setup.playerA.energy.speedRate = 0;
  // Nobody but this hero has enough rage.
  auto& team = setup.playerA.waves[0].formation;
  for (std::size_t i = 1; i < team.size(); ++i) team[i].fighter.rp = 0;
  RivalsFirstCombo show(setup);
  show.client.run(1).tap("panel1.unique").hand().wait("Interrupting them took your light", 30);
}

/// The tap was meant for the player's own turn, which has just ended.
TEST(Interruptions, ATapRightAfterTheOwnTurnInterruptsNobody) {
  RivalsFirstCombo show;
  const BattlePlayerModel& theirs = *show.model().player("player2");
  show.client.tap("panel1.unique").run(0.5);
  EXPECT_FALSE(theirs.combo.isInterrupted);
  EXPECT_TRUE(show.client.shows("again to interrupt them, for 3 lights"));
  const double since = show.model().time;
  show.client.run(2);
  EXPECT_NEAR(show.model().time, since, 100) << "they wait for an answer";
  show.client.tap("turn.btn_done").run(2);
  EXPECT_GT(show.model().time, since + 1500);
  EXPECT_FALSE(theirs.combo.isInterrupted);
}

/// What taps lead to. All heroes have full rage, and two heroes have three cards each. Unless the rival is a real
/// player, it must be the same whether combos can be interrupted or not, which is the parameter.
class Taps : public testing::TestWithParam<bool> {
 protected:
  explicit Taps(std::size_t heroes = 2) {
    setup.breakingEnabled = GetParam();
    setup.playerA.waves[0].formation.resize(heroes);
    for (auto& place : setup.playerA.waves[0].formation) place.fighter.rp = 1000;
  }
  /// Taps one thing after another, each with the seconds that follow. Returns the costs of the cards in the player's
  /// latest turn, and a star for each unique skill.
  std::string play(const std::vector<std::pair<const char*, double>>& taps) {
    if (!show) {
      show.emplace(BattlePlay{.session = byHand(setup, "TANK"), .director = director});
      show->client.wait("panel1.card1").run(5);
    }
    for (const auto& [thing, seconds] : taps) show->client.tap(thing).run(seconds);
    const BattlePlayerModel::Combo& combo = show->model().player("player1")->combo;
    std::string played;
    for (const int cost : combo.costs) played += std::to_string(cost);
    return played + std::string(static_cast<std::size_t>(combo.count) - combo.costs.size(), '*');
  }
  /// Taps `thing` when the last enemy of a wave is already falling, or when the next wave comes. Returns the rival,
  /// whose combo begins then.
  const BattlePlayerModel& tapTooLate(const char* thing, double seconds = 0.1) {
    setup.playerA.ai.enabled = false;
    setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
    show.emplace(BattlePlay{.session = session(setup)});
    show->client.wait("panel1.card1").run(3);
    play({{"panel1.card1", seconds}, {thing, 0.1}});
    const BattlePlayerModel& theirs = *show->model().player("player2");
    show->client.hand().waitFor([&] { return theirs.combo.running; }, "their scene", 30);
    return theirs;
  }
  BattleSetup setup = battleOfHeroes();
  decltype(BattlePlay::director) director;
  std::optional<BattleOnScreen> show;
};

/// The player has six heroes.
struct TapsOfSix : Taps {
  TapsOfSix() : Taps(6) {}
};

INSTANTIATE_TEST_SUITE_P(InEveryChapter, Taps, testing::Bool());

INSTANTIATE_TEST_SUITE_P(InEveryChapter, TapsOfSix, testing::Bool());

constexpr const char *kSoon = "That one comes in a moment", *kNextTurn = "What you tapped comes in your next turn",
                     *kEarlier = "You tapped it earlier: here it comes";

TEST_P(Taps, LetTheBattleWaitForTheNextOne) {
  EXPECT_EQ(play({{"panel1.card3", 1.5}, {"panel1.card1", 10}}), "31") << "until whoever strikes is back";
  EXPECT_EQ(play({{"panel2.card1", 0.2}}), "311") << "time stood still for the other one";
}

TEST_P(Taps, ArePlayedInTheirOrder) {
  EXPECT_EQ(play({{"panel1.card1", 0.2}, {"panel1.card2", 0.2}, {"panel2.card1", 12}}), "121");
}

TEST_P(Taps, NeedNoTextWhenPlayedInTheSameTurn) {
  play({{"panel1.card1", 0.2}, {"panel1.card2", 0.2}, {"panel1.card3", 0.2}});
  for (int i = 0; i < 60; ++i, show->client.run(0.2)) ASSERT_FALSE(show->client.shows(kEarlier));
  EXPECT_EQ(play({}), "123");
}

/// Unique skills wait until all tapped cards are played, because no card can follow them. Players needn't know that.
TEST_P(Taps, OnAPortraitWaitForAllCardsAndDoneShinesMeanwhile) {
  const auto shines = [&] {
    return dynamic_cast<Button&>(show->client.hand().require("turn.btn_done")).style() == Button::Style::Main;
  };
  EXPECT_EQ(play({{"panel1.unique", 1}}), "");
  EXPECT_FALSE(shines()) << "the cards come first";
  EXPECT_EQ(play({{"panel1.card1", 0.4}, {"panel2.card1", 12}}), "11");
  EXPECT_TRUE(shines()) << "or it would look as if the fight hung";
  checkLayout(show->client, "showpiece-waits.png");
  EXPECT_EQ(play({{"turn.btn_done", 4}}), "11*");
  EXPECT_FALSE(shines());
}

TEST_P(Taps, OnAPortraitAreNotPlayedByRepeatedEnter) {
  EXPECT_EQ(play({{"panel1.unique", 0.1}}), "");
  for (int press = 0; press < 12; ++press) show->client.client().stage().key(Key::Enter), show->client.run(0.8);
  EXPECT_EQ(play({{"panel1.card1", 4}}), "1");
}

/// In a new wave another card lies at the same place, while the finger still taps there.
TEST_P(Taps, OnACardMeanNoCardOfTheNextWave) {
  setup.playerA.ai.enabled = false;
  setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
  show.emplace(BattlePlay{.session = session(setup)});
  show->client.wait("panel1.card1").run(3);
  const Vec2 card = show->client.hand().require("panel1.card1").worldBounds().center();
  for (int tap = 0; tap < 10; ++tap) show->client.hand().tap(card), show->client.run(0.2);
  EXPECT_TRUE(show->model().taps.empty());
}

TEST_P(Taps, OnCardsAfterAUniqueSkillAreRefused) {
  EXPECT_EQ(play({{"panel2.card1", 0.2}, {"panel1.unique", 0.2}, {"turn.btn_done", 1.8}, {"panel1.card1", 0.1}}), "1*");
  EXPECT_TRUE(show->client.shows("No card can follow a Showpiece"));
}

TEST_P(Taps, OnAPortraitWaitForTheRageThatACardBrings) {
  setup.playerA.waves[0].formation[0].fighter.rp = 900;
  EXPECT_EQ(play({{"panel1.card1", 0.2}, {"panel1.unique", 2}, {"turn.btn_done", 6}}), "1*");
}

TEST_P(Taps, OnAPortraitLetTheCardsBeginANewTurn) {
  setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
  setup.playerA.energy = {.base = 9000, .speedRate = 0.01};
  for (const double after : {0.1, 0.3}) {
    show.reset();
    EXPECT_EQ(play({{"panel1.card1", after}, {"panel2.unique", 12}, {"panel2.unique", 1}}), "1") << "however often";
    EXPECT_EQ(play({{"turn.btn_done", 3}}), "*");
  }
}

TEST_P(Taps, OnAPortraitBeginANewTurnWhenNoCardCan) {
  setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
  setup.playerA.energy = {.base = 1000, .speedRate = 0.01};
  EXPECT_EQ(play({{"panel1.card1", 0.1}, {"panel2.unique", 12}}), "1*") << "given back, for nobody was left to hit";
  EXPECT_EQ(play({{"panel2.unique", 4}}), "*");
}

/// A card that is on its way when the last enemy falls is given back by the battle.
TEST_P(Taps, ThatComeTooLateForAWaveArePlayedInTheNextTurn) {
  setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
  play({{"panel1.card1", 0.1}, {"panel2.card1", 0}});
  show->client.hand().wait(kNextTurn, 8);
  show->client.hand().wait(kEarlier, 8);
}

TEST_P(TapsOfSix, ThatComeTooLateForAWaveArePlayedInTheNextTurn) {
  setup.playerB.waves = {wave("b", 1, 0.01), wave("c", 6)};
  play({{"panel1.card1", 0}});
  const BattlePlayerModel& player = *show->model().player("player1");
  show->client.hand().waitFor([&] { return whyNotOpen(show->model(), player) == WhyNot::NoFoes; }, "the last blow");
  play({{"panel2.card1", 0}});
  EXPECT_TRUE(show->client.shows(kNextTurn));
  show->client.hand().wait(kEarlier, 20);
}

TEST_P(TapsOfSix, OnAPortraitWithPerfectTimingStillWaitForTheCards) {
  play({{"btn_speed", 1}, {"btn_speed", 1}, {"panel1.card1", 0}});
  const BattlePlayerModel& player = *show->model().player("player1");
  const auto isGold = [&] { return gradeAt(show->model(), player, show->model().tapTime()) == ComboGrade::Perfect; };
  show->client.hand().waitFor(isGold, "gold");
  EXPECT_EQ(play({{"panel3.unique", 0.2}, {"panel2.card1", 6}, {"turn.btn_done", 4}}), "22*");
}

/// Selza's last unique skill runs a skill without texts of its own.
TEST_P(Taps, RestingOnAPortraitExplainItsUniqueSkill) {
  for (SkillData& skill : setup.playerA.waves[0].formation[0].fighter.skills)
    if (skill.kind == SkillKind::Unique) skill.id = "SK_H015_A4_Break", skill.proto = "SK_H015_A4_Awaken_Break";
  play({});
  Stage& stage = show->client.client().stage();
  stage.touch({.phase = Touch::Phase::Began, .at = stage.root().find("panel1.unique")->worldBounds().center()});
  show->client.run(1);
  EXPECT_TRUE(show->client.shows("Whole Crate"));
}

/// A skill may last longer than the bar. A fighter who is alone must lose neither cards nor energy by that.
TEST_P(Taps, OnALoneFighterContinueItsCombo) {
  setup.playerA.waves[0].formation.resize(1);
  EXPECT_EQ(play({{"panel1.card3", 0.3}, {"panel1.card1", 60}}), "31") << "tapped ahead";
  EXPECT_EQ(play({{"panel1.card2", 60}}), "312") << "tapped after a long thought";
}

/// A tap on a portrait that was meant for the player's own turn must not interrupt the rival. That costs energy, and
/// the player has not been asked yet.
TEST_P(Taps, OnAPortraitInterruptOnlyIfMadeDuringTheRivalsCombo) {
  const BattlePlayerModel& theirs = tapTooLate("panel2.unique");
  show->client.run(0.5);
  EXPECT_TRUE(theirs.combo.running);
  EXPECT_TRUE(show->client.shows(GetParam() ? "again to interrupt them, for 3 lights" : kNextTurn));
  play({{"panel2.unique", 0.1}});
  EXPECT_EQ(theirs.combo.isInterrupted, GetParam());
  EXPECT_FALSE(show->client.shows(kNextTurn)) << "taken back";
}

/// A tap on a portrait before the rival's combo must not interrupt it, because there was nothing to interrupt yet.
TEST_P(Taps, OnAPortraitBeforeTheRivalsComboInterruptNobody) {
  const BattlePlayerModel& theirs = tapTooLate("panel2.unique", 1.5);
  show->client.run(0.5);
  EXPECT_TRUE(theirs.combo.running);
}

/// The battle waits for the player's answer, so the text about the next turn comes later.
TEST_P(Taps, ForTheNextTurnHideNoOfferToInterrupt) {
  tapTooLate("panel2.card1");
  show->client.hand().wait(GetParam() ? "Their turn waits for you" : kNextTurn, 10);
}

/// After an interruption, taps that were waiting are not played by themselves. The player may use the remaining energy
/// for something else.
struct TapsBeforeAnInterruption : Taps {};

INSTANTIATE_TEST_SUITE_P(WithInterruptions, TapsBeforeAnInterruption, testing::Values(true));

TEST_P(TapsBeforeAnInterruption, AreForgottenAfterIt) {
  tapTooLate("panel2.card1");
  show->client.hand().wait("to interrupt them, for", 10);
  show->client.run(1);
  EXPECT_TRUE(show->model().isWaiting("a2", show->model().role("a2")->cards().front().id));
  EXPECT_EQ(play({{"panel1.unique", 8}}), "*");
  EXPECT_EQ(play({{"panel2.card1", 2}}), "1*") << "it can still follow";
}

/// "Done" also plays unique skills that wait for the cards. In the rival's combo that would be an interruption.
TEST_P(TapsBeforeAnInterruption, AreNotPlayedByDone) {
  const BattlePlayerModel& theirs = tapTooLate("panel2.unique");
  play({{"turn.btn_done", 0.3}});
  for (int i = 0; i < 5 && show->client.shows("turn.btn_done"); ++i) play({{"turn.btn_done", 0.3}});
  EXPECT_FALSE(theirs.combo.isInterrupted);
}

/// In live battles every tap counts at once.
struct LiveTaps : Taps {
  LiveTaps() {
    director = [](BattleSession& session) { return std::make_unique<BattleDirector>(session.simulator()); };
  }
};

INSTANTIATE_TEST_SUITE_P(Live, LiveTaps, testing::Values(true));

TEST_P(LiveTaps, OnABusyFighterPointToOthers) {
  // Only the long skill keeps the fighter busy until the bar is over.
  EXPECT_EQ(play({{"panel1.card3", 0.8}, {"panel1.card1", 0.1}}), "3");
  EXPECT_TRUE(show->client.shows("Busy until another one plays"));
  EXPECT_EQ(play({{"panel2.card1", 0.1}}), "31");
}

TEST_P(LiveTaps, OnALoneFighterMayComeEarly) {
  setup.playerA.waves[0].formation.resize(1);
  setup.comboTimeout = 4500;
  EXPECT_EQ(play({{"panel1.card1", 0.6}, {"panel1.card2", 0.1}}), "1");
  EXPECT_TRUE(show->client.shows(kSoon));
  EXPECT_FALSE(show->client.shows("combo_bar")) << "nobody can miss it yet";
  show->client.run(2.5);
  EXPECT_EQ(play({}), "12");
}

TEST_P(LiveTaps, OnAPortraitWaitForCardsAndForAnotherUniqueSkill) {
  EXPECT_EQ(play({{"panel1.unique", 0.5}, {"panel2.unique", 0.1}}), "*") << "the bar opens near its end";
  EXPECT_TRUE(show->client.shows(kSoon));
  EXPECT_EQ(play({{"panel2.unique", 4}}), "**");
  show.reset();
  setup.comboTimeout = 4500;
  EXPECT_EQ(play({{"panel1.card1", 0.6}, {"panel1.card2", 0.1}, {"panel2.unique", 6}}), "12*");
}

}  // namespace
}  // namespace qel
