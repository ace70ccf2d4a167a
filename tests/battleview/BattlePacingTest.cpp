#include "qel/battle/view/BattlePacing.h"

#include <gtest/gtest.h>

#include "battle/Teams.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/LessonRecords.h"
#include "qel/battle/view/BattleInterpreter.h"
#include "qel/battle/view/LessonModel.h"

namespace qel {
namespace {

using Hands = BattlePacing::Hands;

/// A real battle without a screen. It goes on as long as Patience doesn't hold it.
struct Theatre {
  explicit Theatre(double light = rules::kStartEnergy, bool rivalPlays = true, const char* mode = "Preemptive")
      : battle(setup(light, rivalPlays, mode), {3, 3}) {
    while (model.phase != BattleModel::Phase::Fighting) pass();
  }
  static BattleSetup setup(double light, bool rivalPlays, const char* mode) {
    BattleSetup setup = battleOfHeroes();
    setup.mode = mode;
    setup.breakingEnabled = setup.playerA.ai.enabled = false;
    setup.playerB.ai.enabled = rivalPlays;
    setup.playerA.energy.base = light;
    if (light == 0) setup.playerA.energy.speedRate = 0;
    return setup;
  }
  void pass(bool isPaused = false) {
    battle.step();
    interpreter.goTo(battle.frame());
    patience.advance(isPaused);
  }
  /// Returns the seconds until the battle waits for the player, or until the rival begins.
  double run(Hands hands = Hands::Free, double most = 60, bool isPaused = false) {
    const double begins = model.time;
    while (!patience.waits(hands) && !hasRivalBegun() && model.time < begins + 1000 * most) pass(isPaused);
    return (model.time - begins) / 1000;
  }
  bool hasRivalBegun() const { return model.player("player2")->combo.running; }

  BattleSimulator battle;
  BattleInterpreter interpreter{battle.records()};
  const BattleModel& model = interpreter.model();
  LessonModel lesson;
  BattlePacing patience{{.battle = model, .player = "player1", .simulator = battle, .lesson = lesson}};
};

void startLesson(Theatre& theatre, const char* type) {
  const record::ShowExercises lesson{.exercises = {{.id = "1", .type = type}}};
  theatre.lesson.apply(RecordedEvent(0, "ShowExercises", writeFields(lesson)), 0);
  theatre.lesson.apply(RecordedEvent(0, "ExpectExercise", Value::map({{"id", "1"}})), 0);
}

TEST(Patience, KeepsTheRivalFromBeginningWhileThePlayerCouldPlay) {
  const struct {
    const char* whoever;
    bool isWaitedFor;
    void (*does)(Theatre&) = [](Theatre&) {};
    Hands hands = Hands::Free;
    double light = rules::kStartEnergy;
  } cases[] = {
      {"looks at the cards", true},
      {"has tapped something that comes", false, [](Theatre&) {}, Hands::Busy},
      {"can't pay for anything", false, [](Theatre&) {}, Hands::Free, 0},
      {"has left them the turn", false, [](Theatre& theatre) { theatre.patience.pass(); }},
      {"plays after all", true, [](Theatre& theatre) { theatre.patience.pass(), theatre.patience.played(); }},
      {"has Auto on", false,
       [](Theatre& theatre) { theatre.battle.input({.player = "player1", .op = BattleOp::kAuto, .on = true}); }},
      {"learns to play a card", true, [](Theatre& theatre) { startLesson(theatre, "SkillCard"); }},
      {"learns to interrupt them", false, [](Theatre& theatre) { startLesson(theatre, "BreakCombo"); }},
  };
  for (const auto& each : cases) {
    Theatre theatre(each.light);
    each.does(theatre);
    EXPECT_GT(theatre.run(each.hands), 0) << each.whoever;
    EXPECT_EQ(theatre.hasRivalBegun(), !each.isWaitedFor) << each.whoever;
  }
}

TEST(Patience, NobodyMovesWhileAFingerReads) { EXPECT_EQ(Theatre().run(Hands::Read), 0); }

TEST(Patience, ASceneStandsStillBeforeItIsOver) {
  Theatre theatre;
  const std::string card = theatre.model.role("a1")->cards()[0].id;
  ASSERT_TRUE(
      theatre.battle.input({.player = "player1", .op = BattleOp::kExertSkill, .actor = "a1", .idx = 1, .id = card}));
  theatre.pass();
  EXPECT_GT(theatre.run(), 1) << "whoever strikes is seen";
  EXPECT_TRUE(theatre.model.player("player1")->combo.running);
}

/// With nearly full energy, more time helps only the rival, so the battle soon waits.
TEST(Patience, AFullLanternHasSeenEnough) {
  Theatre theatre(0.9 * rules::kEnergyCapacity, false);
  EXPECT_EQ(theatre.run(Hands::Free, 9, true), 9) << "somebody else speaks";
  EXPECT_NEAR(theatre.run(), BattlePacing::kWonders, 0.1);
}

/// The player has finished his turn, so he can't play any more, although his energy is full.
TEST(Patience, ATeamThatStrikesInItsRoundIsNotStopped) {
  Theatre theatre(rules::kEnergyCapacity, false, "TurnBased");
  while (theatre.model.turn != "player1") theatre.pass();
  ASSERT_TRUE(theatre.battle.input({.player = "player1", .op = BattleOp::kFinishTurn}));
  for (; theatre.model.turn == "player1"; theatre.pass()) ASSERT_FALSE(theatre.patience.waits(Hands::Free));
}

/// The rival may have played his turn without a combo.
TEST(Patience, WhoeverHasLeftThemARoundPlaysTheNext) {
  Theatre theatre(rules::kStartEnergy, false, "TurnBased");
  const auto playTo = [&theatre](const char* turn) {
    while (theatre.model.turn != turn) theatre.pass();
  };
  playTo("player1");
  // Full energy would bring the turn back, too.
  theatre.battle.battle().player(kBattleSideA).setEnergy(0);
  theatre.patience.pass();
  playTo("player2");
  playTo("player1");
  EXPECT_FALSE(theatre.patience.hasPassed());
}

/// When the rival can't play, a passed turn comes back to the player as soon as his energy is full. Passing with full
/// energy is final.
TEST(Patience, ATurnThatNobodyTakesComesBack) {
  Theatre theatre(0.5 * rules::kEnergyCapacity, false);
  theatre.patience.pass();
  EXPECT_LT(theatre.run(), 30);
  EXPECT_TRUE(theatre.patience.waits(Hands::Free));
  theatre.patience.pass();
  EXPECT_EQ(theatre.run(Hands::Free, 9), 9);
}

}  // namespace
}  // namespace qel
