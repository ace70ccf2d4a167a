/*
 * Checks when tapped cards and Showpieces are really played, with a real simulator but a clock
 * moved by hand. A tap goes to Promises, which calls play once the moment has come, and play gives
 * the input to the simulator. Each frame steps the battle, moves the clock and brings the
 * interpreter's model up to date before Promises looks at it again. The tests compare the text in
 * played, which lists what the battle accepted in its order.
 */
#include "qel/battle/view/Promises.h"

#include <gtest/gtest.h>

#include "battle/Teams.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/view/BattleInterpreter.h"

namespace qel {
namespace {

/// A real battle and a hand, without a screen. Two heroes hold three cards each, and both have full Flair.
class Taps {
 public:
  // Runs through everything before the fight without telling _promises, so the first tap of a test
  // already falls into the fighting phase.
  explicit Taps(bool breaking) : _battle(setup(breaking), {3, 3}), _interpreter(_battle.records()) {
    while (_interpreter.model().phase != BattleModel::Phase::Fighting) pass();
  }
  /// "a1" taps a face, "a1.2" the card for two points beside it.
  void tap(const std::string& thing) {
    const std::string actor = thing.substr(0, 2);
    BattleInput input{.op = BattleOp::kExertUniqueSkill, .actor = actor};
    const auto& cards = _battle.battle().findUnit(actor)->cards;
    // For "a1.2" the actor is "a1" and the price "2", and a card's index is counted from 1. A
    // plain "a1" skips the loop and stays a Showpiece. Among cards of the same price the last one
    // is taken.
    for (std::size_t i = 0; thing != actor && i < cards.size(); ++i)
      if (priceOf(*cards[i]) == thing.substr(3))
        input = {.op = BattleOp::kExertSkill, .actor = actor, .idx = static_cast<int>(i) + 1, .id = cards[i]->id};
    _promises.tap(input);
  }
  void wait(double seconds) {
    for (double frame = 0; frame < seconds * rules::kFramesPerSecond; ++frame) pass(), _promises.advance();
  }
  std::string played;
  std::vector<WhyNot> refused;

 private:
  // With both computers off, nothing is played but what a test taps.
  static BattleSetup setup(bool breaking) {
    BattleSetup setup = battleOfHeroes();
    setup.breakingEnabled = breaking;
    setup.playerA.ai.enabled = setup.playerB.ai.enabled = false;
    setup.playerA.energy.base = 9000;
    setup.playerA.waves[0].formation.resize(2);
    for (WaveMember& member : setup.playerA.waves[0].formation) member.fighter.rp = 1000;
    return setup;
  }
  // A point is 1000 energy, so a card that costs 2000 has the price "2".
  static std::string priceOf(const SkillCard& card) { return std::to_string(static_cast<int>(card.skill.cost / 1000)); }
  void pass() {
    _battle.step();
    _clock.advance(rules::kFrame / 1000);
    _interpreter.goTo(_battle.frame());
  }
  Outcome play(BattleInput input) {
    input.player = "player1";
    const Unit& actor = *_battle.battle().findUnit(input.actor);
    // Must be read before the input, because a played card leaves its place in the hand. Index 0
    // means a Showpiece, which is noted without a price.
    const std::string price = input.idx ? "." + priceOf(*actor.card(input.idx)) : "";
    const Outcome outcome = _battle.input(input);
    if (outcome) played += (played.empty() ? "" : " ") + input.actor + price;
    // Shows the effect to Promises at once, not only after the next frame.
    _interpreter.goTo(_battle.frame());
    return outcome;
  }

  // The order of the members matters: the interpreter reads the battle's records, and _promises
  // uses the interpreter's model and the clock.
  BattleSimulator _battle;
  BattleInterpreter _interpreter;
  ManualClock _clock;
  Promises _promises{{.battle = _interpreter.model(),
                      .player = "player1",
                      .clock = _clock,
                      .play = [this](const BattleInput& input) { return play(input); },
                      .refuse = [this](const BattleInput&, WhyNot why) { refused.push_back(why); },
                      .say = [](std::string_view) {},
                      .isCardHeld = [] { return false; }}};
};

TEST(Promises, AreKeptInTheOrderThatLosesNothing) {
  const struct {
    const char* rule;
    // Each with the seconds that follow.
    std::vector<std::pair<const char*, double>> taps;
    // Where the bar waits for whoever strikes, and where a tap belongs to its moment.
    const char *withTime, *atOnce;
  } cases[] = {
      {"one after another", {{"a1.1", 0.5}, {"a2.1", 8}}, "a1.1 a2.1", "a1.1 a2.1"},
      {"whoever strikes plays on", {{"a1.3", 0.8}, {"a1.1", 8}}, "a1.3 a1.1", "a1.3"},
      {"a second tap changes nothing", {{"a1.1", 0.1}, {"a1.2", 0.1}, {"a1.2", 8}}, "a1.1 a1.2", "a1.1 a1.2"},
      {"a Showpiece lets a hurrying hand play its cards", {{"a1", 0.5}, {"a2.1", 8}}, "a2.1 a1", "a1"},
      {"and waits for those that were tapped", {{"a1.1", 0.1}, {"a2.1", 0.1}, {"a2", 8}}, "a1.1 a2.1 a2", "a1.1 a2.1"},
  };
  for (const auto& each : cases)
    for (const bool breaking : {false, true}) {
      // A fresh battle for both columns of the table. With breaking, a tap can lapse: "a1.1"
      // tapped 0.8 seconds after "a1.3" is played without breaking and dropped with it.
      Taps hand(breaking);
      for (const auto& [thing, seconds] : each.taps) hand.tap(thing), hand.wait(seconds);
      EXPECT_EQ(hand.played, breaking ? each.atOnce : each.withTime) << each.rule;
    }
}

TEST(Promises, TakeASecondTapOnAFaceForTheFirst) {
  Taps hand(true);
  for (int i = 0; i < 2; ++i) hand.tap("a1"), hand.wait(0.2);
  EXPECT_EQ(hand.played, "a1");
  // The second tap comes 0.2 seconds later, when the Flair is spent. It must neither play again
  // nor be answered with a refusal.
  EXPECT_EQ(hand.refused, std::vector<WhyNot>()) << "its Flair is gone, as it was meant to";
}

}  // namespace
}  // namespace qel
