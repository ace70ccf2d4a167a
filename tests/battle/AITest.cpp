/*
 * Lets the computer play for player A and checks which inputs it gives. A test first changes the
 * AI rules, fighters or energy in a BattleSetup, because the simulator is built from it, and then
 * lets frames pass. The outcome is read from the input history, which holds the inputs of persons
 * and of both sides, or from the events recorded for "player1". Tests that need a person's move
 * send it through the simulator between two runs.
 */
#include <gtest/gtest.h>

#include "battle/Teams.h"
#include "qel/battle/controller/DualPlayerLogic.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/Unit.h"

namespace qel {
namespace {

/// A battle in which the computer plays for player A, and player B does nothing.
struct Watched {
  explicit Watched(BattleSetup setup) : simulator(std::move(setup), {3, 3}) {}
  static BattleSetup against(AISetup ai, int count = 6) {
    BattleSetup setup = battleOf(count);
    setup.playerA.ai = std::move(ai);
    setup.playerB.ai = {};
    return setup;
  }
  // Calls add up, at 30 frames a second: run(9.5) followed by run(2) plays 285 and then 60 frames.
  // It stops early once there is a result.
  void run(double seconds) {
    for (int frames = static_cast<int>(seconds * 30); frames > 0 && !simulator.result(); --frames) simulator.step();
  }
  std::vector<std::string> ops() const {
    std::vector<std::string> ops;
    for (const RecordedInput& each : simulator.inputHistory()) ops.push_back(each.input.op);
    return ops;
  }
  BattleSimulator simulator;
};

TEST(AI, PlaysByTheFirstRuleWhoseConditionsAreMet) {
  AISetup ai = computer();
  AIRule uniques = ai.rules[0], everything = ai.rules[0];
  uniques.energy = 0;
  uniques.rageMax = true;
  uniques.actions = {"SKILL_UNIQUE"};
  everything.energy = 9000;
  // The order matters, as the first rule that fits is played. Here the first rule waits for full
  // rage and the second for 9000 energy, which at 750 a second takes six seconds of fighting.
  ai.rules = {uniques, everything};
  Watched battle(Watched::against(ai));
  // The player has 4500 energy, and 3750 more after five seconds of fighting.
  battle.run(9.5);
  EXPECT_TRUE(battle.ops().empty());
  battle.run(2);
  EXPECT_EQ(battle.ops().front(), "ExertSkill");

  Watched ready(Watched::against(ai));
  ready.run(4.2);
  // Energy is still far below 9000, so only the rule for full rage can act, and a5 is the fighter
  // whose rage is full.
  ready.simulator.battle().findUnit("a5")->rage.setPoints(1000);
  ready.run(0.1);
  ASSERT_EQ(ready.ops(), std::vector<std::string>{"ExertUniqueSkill"});
  EXPECT_EQ(ready.simulator.inputHistory()[0].input.actor, "a5");
}

TEST(AI, PlaysThreeCardsUnlessItsRuleSpendsAllEnergy) {
  AISetup modest = computer();
  modest.rules[0].actions = {"SKILL_NORMAL"};
  modest.rules[0].energy = 10000;
  Watched battle(Watched::against(modest));
  battle.run(19);
  // This counts the inputs of all 19 seconds, so a fourth card or a second combo in that time
  // would fail the test as well.
  EXPECT_EQ(battle.ops().size(), 3u);
}

TEST(AI, ContinuesItsComboWhenItsOnlyFighterIsFreeAgain) {
  BattleSetup setup = Watched::against(computer(), 1);
  UnitData& alone = setup.playerA.waves[0].formation[0].fighter;
  // The computer always taps before the running card is over.
  alone.comboChance = {1, 0, 0};
  alone.rp = 1000;
  // The cards that stay cost at most 1000 each, so three of them need no more than 3000 energy.
  std::erase_if(alone.skills, [](const SkillData& skill) { return skill.cost > 1000; });
  Watched battle(std::move(setup));
  battle.run(25);
  std::vector<int> combos;
  for (const RecordedEvent& event : battle.simulator.records().find("player1")->events)
    if (const auto* ended = event.as<record::EndCombo>()) combos.push_back(ended->count);
  ASSERT_FALSE(combos.empty());
  // The combo has the fighter's three cards, and the unique skill at its end.
  EXPECT_EQ(combos.front(), 4);
}

TEST(AI, PlaysHeroCardsFromBothSlotsInTurn) {
  BattleSetup setup = Watched::against(computer(), 2);
  for (const char* id : {"s1", "s2", "s3", "s4"}) setup.playerA.substitutes.push_back(fighter(id));
  setup.playerA.energy.base = 10000;
  setup.playerA.ai.rules[0].actions = {"ALTERNATE_SUMMON"};
  Watched battle(setup);
  battle.run(20);
  std::vector<int> slots;
  // The slot is taken from each input whatever its op, which works because summoning is the only
  // action that the rule has.
  for (const RecordedInput& each : battle.simulator.inputHistory()) slots.push_back(each.input.idx);
  EXPECT_EQ(slots, (std::vector<int>{1, 2, 1, 2}));
  EXPECT_EQ(battle.simulator.battle().findUnit("s1")->cell(), 3);
}

/// The player has 4500 energy, too little for the computer to begin a combo by itself.
TEST(AI, PlaysTheTurnThatAPersonHandsOver) {
  for (const bool isAfterACard : {false, true}) {
    BattleSetup setup = Watched::against(computer());
    setup.playerA.ai.enabled = false;
    Watched battle(std::move(setup));
    battle.run(4.2);
    const auto cards = [&] { return std::ranges::count(battle.ops(), "ExertSkill"); };
    if (isAfterACard) {
      const std::string id = battle.simulator.battle().findUnit("a1")->card(1)->id;
      ASSERT_TRUE(battle.simulator.input(
          {.player = "player1", .op = BattleOp::kExertSkill, .actor = "a1", .idx = 1, .id = id}));
      battle.run(1.5);
      // If the person's combo were over by now, this case would test the same as the first one.
      ASSERT_NE(battle.simulator.battle().logic().combo(), nullptr);
    }
    // In the second case this already includes the person's own card, so the computer has to add
    // another one.
    const auto played = cards();
    battle.simulator.input({.player = "player1", .op = BattleOp::kAuto, .on = true});
    battle.run(0.1);
    EXPECT_GT(cards(), played) << isAfterACard;
  }
}

/// The rule aims at another enemy before each card.
TEST(AI, KeepsTheEnemyThatAPersonHasMarkedUntilItFalls) {
  AISetup ai = computer();
  ai.rules[0].targetMode = "RANDOM_PER_ACTION";
  ai.enabled = false;
  BattleSetup setup = Watched::against(ai);
  // The fifth enemy, b5, must survive 20 seconds of attacks, or the mark would end too early.
  setup.playerB.waves[0].formation[4].fighter.hpMax *= 100;
  Watched battle(std::move(setup));
  const auto count = [&](const char* op) { return std::ranges::count(battle.ops(), op); };
  battle.run(4.2);
  battle.simulator.input({.player = "player1", .op = BattleOp::kSwitchTarget, .cell = 5});
  battle.simulator.input({.player = "player1", .op = BattleOp::kAuto, .on = true});
  battle.run(20);
  EXPECT_GT(count("ExertSkill"), 3);
  // The one switch is the person's own. The computer has added none, although its rule asks for a
  // new target per action.
  EXPECT_EQ(count("SwitchTarget"), 1);
  battle.simulator.battle().health().applyInstantDeath(nullptr, *battle.simulator.battle().findUnit("b5"));
  battle.run(20);
  EXPECT_GT(count("SwitchTarget"), 1);
}

TEST(AI, PlansTheMostExpensiveRecipeThatItCanPay) {
  AISetup ai = computer(AIKind::ComboHuman);
  ai.comboProbability = 1;
  ai.rules[0].energy = 5000;
  BattleSetup setup = Watched::against(ai);
  // The recipes cost 2000, 5000 and 9000 energy. The rule starts at 5000, so {3, 2} is the most
  // expensive one within reach, and {1, 1} would be affordable too.
  setup.playerA.comboSeqs = {{1, 1}, {3, 2}, {3, 3, 3}};
  // Every fighter has only one card, so these are dealt: two of each cost.
  for (int i = 0; i < 6; ++i) {
    auto& skills = setup.playerA.waves[0].formation[i].fighter.skills;
    std::erase_if(skills,
                  [&](const SkillData& skill) { return isCardSkill(skill.kind) && skill.cost != (i % 3 + 1) * 1000; });
  }
  Watched battle(setup);
  battle.run(12);
  const Timeline* line = battle.simulator.records().find("player1");
  double energy = 0;
  std::vector<double> costs;
  for (const RecordedEvent& event : line->events) {
    if (const auto* status = event.as<record::SynE>()) {
      // Energy that falls between two records is read as the price of a card, while a rise is only
      // growth. The recipe {3, 2} therefore shows up as 3000 and then 2000.
      if (status->energy < energy) costs.push_back(energy - status->energy);
      energy = status->energy;
    }
  }
  ASSERT_GE(costs.size(), 2u);
  EXPECT_EQ(costs[0], 3000);
  EXPECT_EQ(costs[1], 2000);
}

TEST(AI, InterruptsAComboFromItsSecondCardOn) {
  AISetup ai = computer();
  ai.rules[0].actions = {"SKILL_UNIQUE"};
  ai.rules[0].rageMax = true;
  BattleSetup setup = Watched::against(ai);
  setup.playerB.energy.base = setup.playerA.energy.base = 10000;
  Watched battle(setup);
  battle.run(4.2);
  const auto play = [&](const char* id) {
    BattleInput input{"player2", "ExertSkill", id, 1};
    input.id = battle.simulator.battle().findUnit(id)->card(1)->id;
    return battle.simulator.input(input);
  };
  ASSERT_TRUE(play("b1"));
  // Rage is filled only after b1's card was accepted, so the rule's condition is first met while a
  // combo of one card is running. The single input counted below is that card.
  battle.simulator.battle().findUnit("a2")->rage.setPoints(1000);
  battle.run(0.5);
  // A single card is not worth an interruption.
  EXPECT_EQ(battle.ops().size(), 1u);
  ASSERT_TRUE(play("b2"));
  battle.run(0.1);
  EXPECT_EQ(battle.ops().back(), "ExertUniqueSkill");
}

}  // namespace
}  // namespace qel
