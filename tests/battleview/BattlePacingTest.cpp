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

/// A real battle without a screen. It goes on unless BattlePacing lets it wait.
struct PacedBattle {
  explicit PacedBattle(double energy = rules::kStartEnergy, bool rivalPlays = true, const char* mode = "Preemptive")
      : battle(setup(energy, rivalPlays, mode), {3, 3}) {
    while (model.phase != BattleModel::Phase::Fighting) pass();
  }
  static BattleSetup setup(double energy, bool rivalPlays, const char* mode) {
    BattleSetup setup = battleOfHeroes();
    setup.mode = mode;
    setup.breakingEnabled = setup.playerA.ai.enabled = false;
    setup.playerB.ai.enabled = rivalPlays;
    setup.playerA.energy.base = energy;
    if (energy == 0) setup.playerA.energy.speedRate = 0;
    return setup;
  }
  void pass(bool isPaused = false) {
    battle.step();
    interpreter.goTo(battle.frame());
    pacing.advance(isPaused);
  }
  /// Returns the seconds until the battle waits for the player, or until the rival begins.
  double run(Hands hands = Hands::Free, double most = 60, bool isPaused = false) {
    const double begins = model.time;
    while (!pacing.waits(hands) && !hasRivalBegun() && model.time < begins + 1000 * most) pass(isPaused);
    return (model.time - begins) / 1000;
  }
  bool hasRivalBegun() const { return model.player("player2")->combo.running; }

  BattleSimulator battle;
  BattleInterpreter interpreter{battle.records()};
  const BattleModel& model = interpreter.model();
  LessonModel lesson;
  BattlePacing pacing{{.battle = model, .player = "player1", .simulator = battle, .lesson = lesson}};
};

void startLesson(PacedBattle& fight, const char* type) {
  const record::ShowExercises lesson{.exercises = {{.id = "1", .type = type}}};
  fight.lesson.apply(RecordedEvent(0, "ShowExercises", writeFields(lesson)), 0);
  fight.lesson.apply(RecordedEvent(0, "ExpectExercise", Value::map({{"id", "1"}})), 0);
}

TEST(BattlePacing, KeepsTheRivalFromBeginningWhileThePlayerCouldPlay) {
  const struct {
    const char* playerState;
    bool isWaitedFor;
    void (*does)(PacedBattle&) = [](PacedBattle&) {};
    Hands hands = Hands::Free;
    double energy = rules::kStartEnergy;
  } cases[] = {
      {"looks at the cards", true},
      {"has tapped something that comes", false, [](PacedBattle&) {}, Hands::Busy},
      {"has called a hero who can't come yet", true, [](PacedBattle&) {}, Hands::Calls},
      {"can't pay for anything", false, [](PacedBattle&) {}, Hands::Free, 0},
      {"has left them the turn", false, [](PacedBattle& fight) { fight.pacing.pass(); }},
      {"plays after all", true, [](PacedBattle& fight) { fight.pacing.pass(), fight.pacing.played(); }},
      {"has Auto on", false,
       [](PacedBattle& fight) { fight.battle.input({.player = "player1", .op = BattleOp::kAuto, .on = true}); }},
      {"learns to play a card", true, [](PacedBattle& fight) { startLesson(fight, "SkillCard"); }},
      {"learns to interrupt them", false, [](PacedBattle& fight) { startLesson(fight, "BreakCombo"); }},
  };
  for (const auto& each : cases) {
    PacedBattle fight(each.energy);
    each.does(fight);
    EXPECT_GT(fight.run(each.hands), 0) << each.playerState;
    EXPECT_EQ(fight.hasRivalBegun(), !each.isWaitedFor) << each.playerState;
  }
}

TEST(BattlePacing, WaitsWhileAFingerReads) { EXPECT_EQ(PacedBattle().run(Hands::Read), 0); }

TEST(BattlePacing, StopsTheTimeBeforeTheComboEnds) {
  PacedBattle fight;
  const std::string card = fight.model.role("a1")->cards()[0].id;
  ASSERT_TRUE(
      fight.battle.input({.player = "player1", .op = BattleOp::kExertSkill, .actor = "a1", .idx = 1, .id = card}));
  fight.pass();
  EXPECT_GT(fight.run(), 1) << "whoever strikes is seen";
  EXPECT_TRUE(fight.model.player("player1")->combo.running);
}

/// With nearly full energy, more time helps only the rival, so the battle soon waits.
TEST(BattlePacing, WaitsSoonWhenTheEnergyIsFull) {
  PacedBattle fight(0.9 * rules::kEnergyCapacity, false);
  EXPECT_EQ(fight.run(Hands::Free, 9, true), 9) << "somebody else speaks";
  EXPECT_NEAR(fight.run(), BattlePacing::kWondersAfter, 0.1);
}

/// The player has finished his turn, so he can't play any more, although his energy is full.
TEST(BattlePacing, GoesOnWhileTheTeamAttacksByItselfInARound) {
  PacedBattle fight(rules::kEnergyCapacity, false, "TurnBased");
  while (fight.model.turn != "player1") fight.pass();
  ASSERT_TRUE(fight.battle.input({.player = "player1", .op = BattleOp::kFinishTurn}));
  for (; fight.model.turn == "player1"; fight.pass()) ASSERT_FALSE(fight.pacing.waits(Hands::Free));
}

/// The rival may have played his turn without a combo.
TEST(BattlePacing, ForgetsInTheNextRoundThatThePlayerHasPassed) {
  PacedBattle fight(rules::kStartEnergy, false, "TurnBased");
  const auto playTo = [&fight](const char* turn) {
    while (fight.model.turn != turn) fight.pass();
  };
  playTo("player1");
  // Full energy would bring the turn back, too.
  fight.battle.battle().player(kBattleSideA).setEnergy(0);
  fight.pacing.pass();
  playTo("player2");
  playTo("player1");
  EXPECT_FALSE(fight.pacing.hasPassed());
}

/// When the rival can't play, a passed turn comes back to the player as soon as his energy is full. Passing with full
/// energy is final.
TEST(BattlePacing, GivesAPassedTurnBackWhenTheEnergyIsFull) {
  PacedBattle fight(0.5 * rules::kEnergyCapacity, false);
  fight.pacing.pass();
  EXPECT_LT(fight.run(), 30);
  EXPECT_TRUE(fight.pacing.waits(Hands::Free));
  fight.pacing.pass();
  EXPECT_EQ(fight.run(Hands::Free, 9), 9);
}

}  // namespace
}  // namespace qel
