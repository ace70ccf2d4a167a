/*
 * Checks which taps a queue passes on to a simulated battle, in which order, and which it drops or
 * refuses. A test sends taps to the fixture, which hands them to the queue as battle inputs. The
 * queue's callbacks feed them to the simulator, and the interpreter turns the battle's records
 * into the model that the queue reads. Time moves only when the fixture steps a frame on its
 * manual clock, so the seconds between taps are repeatable. In the end the tests compare the text
 * of what was played with the expected order.
 */
#include "qel/battle/view/TapQueue.h"

#include <gtest/gtest.h>

#include "battle/Teams.h"
#include "engine/Stage.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/view/BattleInterpreter.h"

namespace qel {
namespace {

/// A real battle played by taps, without a screen. Two heroes have three cards each and full rage, which fills again
/// whenever they defeat an enemy.
class QueuedTaps {
 public:
  /// With `isLive` every tap counts at once, else the combo bar waits for the player. The first `weak` enemies fall at
  /// the first hit. When all have fallen, the next wave comes.
  explicit QueuedTaps(bool isLive, int weak = 0)
      : _battle(setup(isLive, weak), {3, 3}), _interpreter(_battle.records()) {
    while (_interpreter.model().phase != BattleModel::Phase::Fighting) pass();
  }
  /// "a1" taps the hero's portrait, "a1.2" his card for 2000 energy, and "Done" ends the waiting of unique skills.
  void tap(const std::string& thing) {
    // The stage gets the touch before the queue gets the tap, so that burst() already covers this
    // tap when the queue asks for it.
    for (const auto phase : {Touch::Phase::Began, Touch::Phase::Ended}) _stage.touch({.phase = phase});
    if (thing == "Done") return _queue.playDelayedUniques();
    const std::string actor = thing.substr(0, 2);
    BattleInput input{.op = BattleOp::kExertUniqueSkill, .actor = actor};
    const auto& cards = battle().findUnit(actor)->cards;
    // A portrait skips the loop and keeps the unique skill as input. So does a price that no card
    // has: "a1.7" would count as a tap on the portrait, so a test must name a price from the
    // hero's hand.
    for (std::size_t i = 0; thing != actor && i < cards.size(); ++i)
      if (priceOf(*cards[i]) == thing.substr(3))
        input = {.op = BattleOp::kExertSkill, .actor = actor, .idx = static_cast<int>(i) + 1, .id = cards[i]->id};
    _queue.tap(input);
  }
  // The battle moves first, so the queue decides on the model of the current frame. A part of a
  // frame counts as a whole one, and 0 seconds run none.
  void wait(double seconds) {
    for (double frame = 0; frame < seconds * rules::kFramesPerSecond; ++frame) pass(), _queue.advance();
  }
  // Like the helpers below, this changes the battle but not yet the model that the queue reads. A
  // wait must follow before the queue can react.
  void fall(const char* actor) { battle().health().applyInstantDeath(nullptr, *battle().findUnit(actor)); }
  void daze(const char* actor) { buff(actor, "kBEDazed"); }
  /// The fighter's cards cost 1000 energy more.
  void numb(const char* actor) { buff(actor, "kBENumbed"); }
  void takeRage(const char* actor) { battle().record(*battle().findUnit(actor), record::SynRp{}); }
  void giveRage(const char* actor) { battle().record(*battle().findUnit(actor), record::SynRp{.val = 1000}); }
  bool hasDelayedUnique() const { return _queue.hasDelayedUnique(); }
  // Accepted inputs in their order, separated by spaces: "a1.2 a1" is a card for 2000 energy and
  // then the unique skill of the same hero.
  std::string played, lastGrade;
  std::vector<WhyNot> refused;

 private:
  BattleContext& battle() { return _battle.battle(); }
  void buff(const char* actor, const char* status) {
    battle().record(*battle().findUnit(actor), record::AddBuff{.id = status, .eft = {{status}}});
  }
  // The computer plays for neither side, so that nothing but the taps decides what is played.
  static BattleSetup setup(bool isLive, int weak) {
    BattleSetup setup = battleOfHeroes();
    setup.breakingEnabled = isLive;
    setup.playerA.ai.enabled = setup.playerB.ai.enabled = false;
    setup.playerA.energy.base = 9000;
    setup.playerA.waves[0].formation.resize(2);
    for (WaveMember& member : setup.playerA.waves[0].formation)
      member.fighter.rp = 1000, member.fighter.rageRules["killing"] = {1000};
    if (weak > 0) setup.playerB.waves = {wave("b", weak, 0.01), wave("c", 6)};
    return setup;
  }
  static std::string priceOf(const SkillCard& card) { return std::to_string(static_cast<int>(card.skill.cost / 1000)); }
  // Battle, clock and stage advance by the same frame, or the times of taps would drift away from
  // the fight.
  void pass() {
    _battle.step();
    _clock.advance(rules::kFrame / 1000);
    _stage.step(rules::kFrame / 1000);
    _interpreter.goTo(_battle.frame());
  }
  // Indices of cards start at 1, so 0 means a unique skill and adds no price. The price is read
  // before the input, which may change the hand. The model is updated at once, so that the queue
  // sees the result without waiting for the next frame.
  Outcome play(BattleInput input) {
    input.player = "player1";
    const Unit& actor = *battle().findUnit(input.actor);
    const std::string price = input.idx ? "." + priceOf(*actor.card(input.idx)) : "";
    const Outcome outcome = _battle.input(input);
    if (outcome) lastGrade = input.grade;
    if (outcome) played += (played.empty() ? "" : " ") + input.actor + price;
    _interpreter.goTo(_battle.frame());
    return outcome;
  }

  // The order of these members matters: the interpreter reads the simulator's records, and the
  // queue is built last from the model and the clock.
  BattleSimulator _battle;
  BattleInterpreter _interpreter;
  ManualClock _clock;
  Stage _stage;
  TapQueue _queue{{.battle = _interpreter.model(),
                   .player = "player1",
                   .clock = _clock,
                   .burst = [this] { return _stage.burst(); },
                   .play = [this](const BattleInput& input) { return play(input); },
                   .refuse = [this](const BattleInput&, WhyNot why) { refused.push_back(why); },
                   .say = [](std::string_view) {}}};
};

TEST(TapQueue, PlaysTapsInTheOrderThatLosesNothing) {
  const struct {
    const char* rule;
    // Taps, each with the seconds that follow it.
    std::vector<std::pair<const char*, double>> taps;
    // What is played where the bar waits for the player, and where every tap counts at once.
    const char *withTime, *atOnce;
  } cases[] = {
      {"one after another", {{"a1.1", 0.5}, {"a2.1", 8}}, "a1.1 a2.1", "a1.1 a2.1"},
      {"a busy fighter plays the next card later", {{"a1.3", 0.8}, {"a1.1", 8}}, "a1.3 a1.1", "a1.3"},
      {"a second tap changes nothing", {{"a1.1", 0.1}, {"a1.2", 0.1}, {"a1.2", 8}}, "a1.1 a1.2", "a1.1 a1.2"},
      {"a unique skill waits for all cards", {{"a1", 0.5}, {"a2.1", 8}}, "a2.1", "a1"},
      {"or until the player taps Done", {{"a1", 0.5}, {"a2.1", 8}, {"Done", 8}}, "a2.1 a1", "a1"},
      {"which includes tapped cards that still wait",
       {{"a1.1", 0.1}, {"a2.1", 0.1}, {"a2", 0.1}, {"Done", 8}},
       "a1.1 a2.1 a2",
       "a1.1 a2.1"},
  };
  for (const auto& each : cases)
    for (const bool isLive : {false, true}) {
      QueuedTaps hand(isLive);
      for (const auto& [thing, seconds] : each.taps) hand.tap(thing), hand.wait(seconds);
      EXPECT_EQ(hand.played, isLive ? each.atOnce : each.withTime) << each.rule;
    }
}

TEST(TapQueue, UnderstandsPerfectTimingAndSecondTaps) {
  const struct {
    const char* rule;
    // With 1, the first card ends the wave and the next tap has to wait for a new turn. With 6, a
    // unique skill can defeat enemies and so refill the rage it has just used.
    int weak;
    std::vector<std::pair<const char*, double>> taps;
    const char* played;
  } cases[] = {
      {"a tap with perfect timing comes first", 0, {{"a1.3", 0.2}, {"a1.1", 1}, {"a2.1", 8}}, "a1.3 a2.1 a1.1"},
      {"also a second tap with perfect timing",
       0,
       {{"a1.3", 0.2}, {"a1.1", 0.2}, {"a2.1", 0.8}, {"a2.1", 8}},
       "a1.3 a2.1 a1.1"},
      {"a unique skill that fills its own rage was meant once", 6, {{"a1", 0.5}, {"a2.1", 2}, {"Done", 12}}, "a2.1 a1"},
      {"a second tap takes back what comes in the next turn", 1, {{"a1.1", 1.5}, {"a2.1", 1.2}, {"a2.1", 8}}, "a1.1"},
      {"the rest of the burst changes nothing",
       1,
       {{"a1.1", 1.5}, {"a2.1", 1.2}, {"a2.1", 0.3}, {"a2.1", 0.2}, {"a2.1", 8}},
       "a1.1"},
      {"but a later tap plays it again", 1, {{"a1.1", 1.5}, {"a2.1", 1.2}, {"a2.1", 0.6}, {"a2.1", 8}}, "a1.1 a2.1"},
      {"a second tap within a second takes nothing back", 1, {{"a1.1", 1.5}, {"a2.1", 0.7}, {"a2.1", 8}}, "a1.1 a2.1"},
  };
  for (const auto& each : cases) {
    QueuedTaps hand(false, each.weak);
    for (const auto& [thing, seconds] : each.taps) hand.tap(thing), hand.wait(seconds);
    EXPECT_EQ(hand.played, each.played) << each.rule;
  }
}

// Three cards of a2 and one of a1 come first. Dazing a1 then rules out his other cards, so nothing
// is left to wait for. The unique skill is played last, which makes the last grade its own.
TEST(TapQueue, AUniqueSkillThatHasWaitedForTheCardsComesWithPerfectTiming) {
  QueuedTaps hand(false);
  for (const char* thing : {"a2", "a2.1", "a2.2", "a2.3"}) hand.tap(thing);
  hand.wait(7), hand.tap("a1.1"), hand.wait(0.1);
  hand.daze("a1"), hand.wait(3);
  EXPECT_EQ(hand.played, "a2.1 a2.2 a2.3 a1.1 a2");
  EXPECT_EQ(hand.lastGrade, comboGradeName(ComboGrade::Perfect));
}

// Looking at what was played is not enough, since a refused tap would leave it at "a1" too. The
// list of refusals shows that the second tap was dropped silently.
TEST(TapQueue, IgnoresASecondTapOnAPortraitDuringItsUniqueSkill) {
  QueuedTaps hand(true);
  for (int i = 0; i < 2; ++i) hand.tap("a1"), hand.wait(0.2);
  EXPECT_EQ(hand.played, "a1");
  EXPECT_EQ(hand.refused, std::vector<WhyNot>()) << "its rage is used up, as the player wanted";
}

// The delay is checked before the strike as well, or the test would also pass if the skill had
// never been waiting.
TEST(TapQueue, DelaysNoUniqueSkillThatCantBePlayed) {
  for (const auto strike : {&QueuedTaps::fall, &QueuedTaps::daze}) {
    QueuedTaps hand(false);
    hand.tap("a1"), hand.wait(0.2);
    EXPECT_TRUE(hand.hasDelayedUnique()) << "the unique skill waits for the cards";
    (hand.*strike)("a1"), hand.wait(0.2);
    EXPECT_FALSE(hand.hasDelayedUnique());
  }
}

// The four cards cost 3000 + 2000 + 3000 + 1000, just the 9000 energy at the start. Numbing a2
// after the taps adds 1000 to each of his two cards, so 11000 are needed and the rest has to grow
// during the long wait.
TEST(TapQueue, ACardThatGetsTooExpensiveMeanwhileWaitsForTheEnergy) {
  QueuedTaps hand(false);
  for (const char* card : {"a1.3", "a1.2", "a2.3", "a2.1"}) hand.tap(card);
  hand.numb("a2"), hand.wait(60);
  EXPECT_EQ(hand.played, "a1.3 a1.2 a2.3 a2.1");
}

// The wait between taking and giving lets the queue notice the loss. The rage is full again before
// the check, so a skill that was merely held back would show up.
TEST(TapQueue, AUniqueSkillWhoseRageIsTakenAwayIsForgotten) {
  QueuedTaps hand(false);
  hand.tap("a1"), hand.wait(0.2);
  hand.takeRage("a1"), hand.wait(0.2);
  hand.giveRage("a1"), hand.wait(0.2);
  EXPECT_FALSE(hand.hasDelayedUnique());
}

}  // namespace
}  // namespace qel
