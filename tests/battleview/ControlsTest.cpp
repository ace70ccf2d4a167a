/*
 * Checks what the battle view lets a player do and what it tells him about it. The Controls
 * fixture feeds single events into a BattleModel, and functions such as whyNotCard() and
 * whyNoMore() then answer from that model alone, so the order of events and waits in a test
 * decides the answer. One test runs whole simulated battles beside an interpreter and compares the
 * view's answers with the rules of the battle. TextsAboveTheCards puts a Prompter on top of the
 * same model to see which text results. The tests at the end need no battle: they check the timing
 * of animations, the drawing of the energy bar and the forces that move a fighter.
 */
#include "qel/battle/view/BattleControls.h"

#include <gtest/gtest.h>

#include "battle/Teams.h"
#include "common/Json.h"
#include "engine/GlRenderer.h"
#include "engine/Window.h"
#include "qel/battle/controller/DualPlayerLogic.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/view/BattleEnergyBar.h"
#include "qel/battle/view/BattleInterpreter.h"
#include "qel/battle/view/LessonModel.h"
#include "qel/battle/view/Prompter.h"
#include "qel/battle/view/RoleForces.h"
#include "qel/battle/view/RoleMotion.h"

namespace qel {
namespace {

/// Two players, one enemy, and a fighter with a card for 2000 energy. Each test brings the battle into its state by
/// events.
class Controls : public testing::Test {
 protected:
  // The fighter a1 starts without rage, so its unique skill is refused until a test sends SynRp.
  // Its card c1 costs 2000 of the 5000 energy, so it can be played at once. b9 is the only enemy,
  // so a test that fells it or lets it flee leaves p1 without foes.
  Controls() {
    tell("$MAIN", "GoFighting");
    tell("p1", "NewPlayer", R"({"id": "p1", "side": 1, "baseEnergy": 5000, "energyCapacity": 10000})");
    tell("p2", "NewPlayer", R"({"id": "p2", "side": -1, "baseEnergy": 5000, "energyCapacity": 10000})");
    tell("a1", "SpawnUnit",
         R"({"id": "a1", "owner": "p1", "hp": 9, "hpMax": 9, "rpMax": 1000, "hasUniqueSkill": true})");
    tell("a1", "SCWRefresh", R"({"win": ["c1"], "new": [{"id": "c1", "rawCost": 2000}]})");
    tell("b9", "SpawnUnit", R"({"id": "b9", "owner": "p2", "hp": 9, "hpMax": 9})");
  }
  // The first letter of the id chooses the type of the timeline: "p" makes a player, and anything
  // else is sent as a fighter, even "$MAIN". New fighters in a test therefore need ids that don't
  // begin with "p". The event is stamped with `frame`, whatever wait() has added to the time.
  void tell(const std::string& id, const char* event, const std::string& data = "{}") {
    const Timeline line{id, id[0] == 'p' ? "BattlePlayer" : "BattleFighter", {}};
    battle.apply(line, RecordedEvent(frame, event, parseJson(data).value));
  }
  // Looks everything up again on each call, so the answer follows the latest event. It needs a1 to
  // hold at least one card.
  WhyNot card() { return whyNotCard(battle, *battle.player("p1"), *battle.role("a1"), battle.role("a1")->cards()[0]); }
  WhyNot unique() { return whyNotUnique(battle, *battle.player("p1"), *battle.role("a1")); }
  // Moves only the model's time and leaves `frame` alone. A test whose next event has to come
  // after the wait raises `frame` too, at 30 frames a second: 66 frames for 2200 ms.
  void wait(double milliseconds) { battle.time += milliseconds; }

  BattleModel battle;
  int frame = 300;
};

TEST_F(Controls, ACardSaysWhyItCantBePlayed) {
  EXPECT_EQ(card(), WhyNot::Nothing);
  tell("p1", "SynE", R"({"energy": 1500, "speed": 1000})");
  EXPECT_EQ(card(), WhyNot::Energy);
  // The model lets the energy grow between events: 1500 plus 0.6 seconds at 1000 a second gives
  // 2100, just enough for the card's 2000.
  wait(600);
  EXPECT_EQ(card(), WhyNot::Nothing);
  // Numbness makes the card dearer by one, from 2 to 3. costNow() counts in thousands of energy,
  // so 3000 are needed now, more than the 2100 reached before.
  tell("a1", "AddBuff", R"({"id": "b", "eft": [{"name": "kBENumbed"}]})");
  EXPECT_EQ(costNow(*battle.role("a1"), battle.role("a1")->cards()[0]), 3);
  EXPECT_EQ(card(), WhyNot::Energy);
  // From here on several reasons hold at once, and the test fixes which one wins: a daze comes
  // before missing energy, ice before a daze, and the end of the battle before them all.
  tell("a1", "AddBuff", R"({"id": "d", "eft": [{"name": "kBEDazed"}]})");
  EXPECT_EQ(card(), WhyNot::Dazed);
  tell("a1", "AddBuff", R"({"id": "f", "disp": ["Freeze"], "eft": [{"name": "kBEDazed"}]})");
  EXPECT_EQ(card(), WhyNot::Frozen) << "ice is what one sees";
  tell("$MAIN", "Finish");
  EXPECT_EQ(card(), WhyNot::Over);
}

TEST_F(Controls, FullRageDoesNotHelpAFighterWithoutAUniqueSkill) {
  // The rage is full and the event doesn't mention a unique skill, so the answer must be NoUnique
  // and not Rage.
  tell("a2", "SpawnUnit", R"({"id": "a2", "owner": "p1", "hp": 9, "hpMax": 9, "rp": 1000, "rpMax": 1000})");
  EXPECT_EQ(whyNotUnique(battle, *battle.player("p1"), *battle.role("a2")), WhyNot::NoUnique);
}

TEST_F(Controls, NothingCanBePlayedWhileAWaveEnters) {
  // The wave belongs to p2 but stops p1 as well. Its end is announced on the main timeline, not on
  // that of the player who got the wave.
  tell("p2", "WaveComing");
  EXPECT_EQ(card(), WhyNot::NotYet);
  tell("$MAIN", "ReinforceDone");
  EXPECT_EQ(card(), WhyNot::Nothing);
}

TEST_F(Controls, AHeroCanBeCalledOnlyWhileACellIsFree) {
  const auto hero = [this] { return whyNotHero(battle, *battle.player("p1")); };
  // The answer is checked before each spawn, so the sixth newcomer must still be allowed and only
  // the next one is refused. All six name the same cell, so the limit doesn't depend on their
  // standing on different ones.
  for (const char* id : {"a2", "a3", "a4", "a5", "a6", "a7"}) {
    EXPECT_EQ(hero(), WhyNot::Nothing) << id;
    tell(id, "SpawnUnit",
         R"({"owner": "p1", "pos": {"side": 1, "rank": 1, "lane": 1}, "id": ")" + std::string(id) + "\"}");
  }
  EXPECT_EQ(hero(), WhyNot::NoRoom);
  // The dead fighter isn't removed by any further event; dying alone frees its place.
  tell("a3", "Die");
  EXPECT_EQ(hero(), WhyNot::Nothing);
}

TEST_F(Controls, ABuffThatIsGivenAgainBeginsAnew) {
  const BattleRoleModel& role = *battle.role("a1");
  tell("a1", "AddBuff", R"({"id": "b", "dur": 3000, "eft": [{"name": "kBENumbed"}]})");
  const double first = role.endOf(role.buffs()[0]);
  frame += 60;
  // The repeated event has the same id, so it must renew the buff and not add a second one.
  tell("a1", "AddBuff", R"({"id": "b", "dur": 3000})");
  ASSERT_EQ(role.buffs().size(), 1u);
  // The second event comes 60 frames, or 2000 ms, after the first. With the same duration of 3000
  // ms the buff now ends 5000 ms after it was first given.
  EXPECT_NEAR(role.endOf(role.buffs()[0]), first + 2000, 1);
  tell("a1", "ClrBuff", R"({"id": "b", "eft": [{"name": "kBENumbed"}]})");
  EXPECT_FALSE(role.has(Status::Numbed));
}

TEST_F(Controls, AfterTheOwnComboTheRivalBeginsTheNext) {
  tell("p1", "BeginCombo");
  tell("p1", "Combo", R"({"actor": "a1", "count": 1, "level": 1, "minimalLevel": 1, "bar": 2000})");
  EXPECT_EQ(card(), WhyNot::TooSoon);
  // The same moment is judged twice: after 400 ms a card is allowed, but its timing is still
  // graded Bad. At 1100 ms of the 2000 ms bar it is Perfect.
  wait(400);
  EXPECT_EQ(card(), WhyNot::Nothing);
  EXPECT_EQ(gradeAt(battle, *battle.player("p1"), battle.time), ComboGrade::Bad);
  wait(700);
  EXPECT_EQ(gradeAt(battle, *battle.player("p1"), battle.time), ComboGrade::Perfect);
  // A minimalLevel of 2 means that a unique skill was played, after which ordinary cards can't
  // continue the combo.
  tell("p1", "Combo", R"({"actor": "a1", "count": 2, "level": 2, "minimalLevel": 2, "bar": 2000})");
  EXPECT_EQ(card(), WhyNot::OnlyUniques);
  // Puts the end 100 frames, about 3.3 seconds, after the start of the combo and so beyond its bar
  // of 2 seconds.
  frame = 400;
  tell("p1", "EndCombo", R"({"count": 2})");
  EXPECT_EQ(card(), WhyNot::RivalFirst);
  tell("p2", "BeginCombo");
  EXPECT_EQ(card(), WhyNot::RivalsCombo);
}

TEST_F(Controls, TheMostHelpfulReasonForATurnsEndIsNamed) {
  // a2 has no cards at first, so the answers depend on a1 alone until a2 is dealt c2.
  tell("a2", "SpawnUnit", R"({"id": "a2", "owner": "p1", "hp": 9, "hpMax": 9})");
  const auto why = [this] { return whyNoCardFollowed(battle, *battle.player("p1")); };
  EXPECT_EQ(why(), WhyNot::Nothing) << "it could have gone on";
  tell("p1", "SynE", R"({"energy": 1000, "speed": 0})");
  EXPECT_EQ(why(), WhyNot::Energy);
  tell("a1", "AddBuff", R"({"id": "d", "eft": [{"name": "kBEDazed"}]})");
  EXPECT_EQ(why(), WhyNot::Dazed) << "more energy would not help";
  // Now one fighter is dazed and the other only lacks energy: c2 costs 3000 and 1000 are there.
  // Energy is named because having more of it would have let a2 play.
  tell("a2", "SCWRefresh", R"({"win": ["c2"], "new": [{"id": "c2", "rawCost": 3000}]})");
  EXPECT_EQ(why(), WhyNot::Energy);
  tell("p1", "Combo", R"({"actor": "a2", "count": 1, "level": 2, "minimalLevel": 2, "bar": 2000})");
  EXPECT_EQ(why(), WhyNot::OnlyUniques);
  // With nobody left who could have played, no particular obstacle can be named, and the general
  // reason Played remains.
  tell("a1", "Die");
  tell("a2", "Die");
  EXPECT_EQ(why(), WhyNot::Played);
}

TEST_F(Controls, OnlyCardsForTheLongestRecipeGetAStar) {
  // Replaces the hand of a1 by two cards of the given costs in thousands and returns the recipes
  // to mark. The reset takes the old cards away first, because the same ids x and y are dealt
  // again each time. The results are numbers of recipes, not costs.
  const auto deal = [this](int first, int second) {
    tell("a1", "SCWReset");
    tell("a1", "SCWRefresh",
         R"({"win": ["x", "y"], "new": [{"id": "x", "rawCost": )" + std::to_string(first * 1000) +
             R"(}, {"id": "y", "rawCost": )" + std::to_string(second * 1000) + "}]}");
    return recipesToMark(battle, *battle.player("p1"));
  };
  const std::vector<int> none;
  EXPECT_EQ(deal(1, 2), none) << "nothing was played yet";
  BattlePlayerModel::Combo& combo = battle.player("p1")->combo;
  // The combo is written straight into the model, with 1000 ms left on its bar, so that only the
  // played costs and the hand differ between the cases.
  combo.running = true;
  combo.barEnd = battle.time + 1000;
  combo.costs = {3};
  EXPECT_EQ(deal(1, 2), none) << "both complete one";
  EXPECT_EQ(deal(3, 2), std::vector{4});
  combo.costs = {3, 2};
  EXPECT_EQ(deal(1, 2), std::vector{10}) << "3-2-1 is worth more than 2-2";
}

TEST_F(Controls, AFighterIsBusyDuringItsSkillWhileOthersCanPlay) {
  tell("a2", "SpawnUnit", R"({"id": "a2", "owner": "p1", "hp": 9, "hpMax": 9})");
  tell("a2", "SCWRefresh", R"({"win": ["c2"], "new": [{"id": "c2", "rawCost": 2000}]})");
  // Full rage makes sure that the unique skill is refused because a1 is busy and not for lack of
  // rage.
  tell("a1", "SynRp", R"({"val": 1000})");
  tell("p1", "BeginCombo");
  tell("p1", "Combo", R"({"actor": "a1", "count": 1, "level": 1, "minimalLevel": 1, "bar": 2000})");
  tell("a1", "BeginSkill");
  wait(1100);
  const BattleRoleModel& other = *battle.role("a2");
  EXPECT_EQ(card(), WhyNot::Busy);
  EXPECT_EQ(unique(), WhyNot::Busy);
  EXPECT_EQ(whyNotCard(battle, *battle.player("p1"), other, other.cards()[0]), WhyNot::Nothing);
  tell("a1", "EndSkill");
  wait(1100);
  EXPECT_EQ(card(), WhyNot::Nothing);
}

TEST_F(Controls, ATapAheadCountsIfTheFightersSkillEndsInTime) {
  // Begins a combo with a skill of the given duration and asks for the card 500 ms later, while
  // the skill still runs.
  const auto strike = [this](const char* skill) {
    tell("p1", "BeginCombo");
    tell("p1", "Combo", R"({"actor": "a1", "count": 1, "level": 1, "minimalLevel": 1, "bar": 2000})");
    tell("a1", "BeginSkill", skill);
    wait(500);
    return card();
  };
  const auto end = [this] { return whyNoMore(battle, *battle.player("p1")); };
  // A skill of 1900 ms ends before the bar of 2000 ms, so a card of the same fighter is merely too
  // early and may be tapped ahead. One of 2500 ms outlasts the bar. Then a1 is Busy, and as nobody
  // else has a card, the turn has nothing more to offer.
  EXPECT_EQ(strike(R"({"dur": 1900})"), WhyNot::TooSoon);
  EXPECT_EQ(end(), WhyNot::TooSoon);
  tell("a1", "EndSkill");
  EXPECT_EQ(strike(R"({"dur": 2500})"), WhyNot::Busy);
  EXPECT_EQ(end(), WhyNot::Played);
}

/// Other controls may not use the fighter or the energy that a waiting tap needs.
TEST_F(Controls, AWaitingTapKeepsItsFighterAndItsEnergy) {
  // Finds the card by its id because a2 holds two. The id must be one of them, since the result is
  // dereferenced unchecked.
  const auto other = [this](const char* id) {
    return whyNotCard(battle, *battle.player("p1"), *battle.role("a2"), *battle.role("a2")->card(id));
  };
  tell("a2", "SpawnUnit", R"({"id": "a2", "owner": "p1", "hp": 9, "hpMax": 9, "rpMax": 1000, "hasUniqueSkill": true})");
  tell("a2", "SCWRefresh",
       R"({"win": ["c2", "c3"], "new": [{"id": "c2", "rawCost": 2000}, {"id": "c3", "rawCost": 3000}]})");
  tell("a2", "SynRp", R"({"val": 1000})");
  // A speed of 0 keeps the energy at exactly 4000 during the wait, so the sums below don't depend
  // on time.
  tell("p1", "SynE", R"({"energy": 4000, "speed": 0})");
  tell("p1", "BeginCombo");
  tell("p1", "Combo", R"({"actor": "a1", "count": 1, "level": 1, "minimalLevel": 1, "bar": 2000})");
  // The skill ends 500 ms before the bar does, so a1 can still follow with a card and a tap on it
  // may wait.
  tell("a1", "BeginSkill", R"({"dur": 1500})");
  wait(500);
  const auto otherUnique = [this] { return whyNotUnique(battle, *battle.player("p1"), *battle.role("a2")); };
  EXPECT_EQ(other("c3"), WhyNot::Nothing);
  EXPECT_EQ(otherUnique(), WhyNot::Nothing);
  // The waiting tap reserves the 2000 for c1. Of 4000 energy 2000 are left, enough for c2 but not
  // for c3 at 3000. The tapped card itself still answers TooSoon, so the tap doesn't count against
  // itself.
  battle.taps.push_back({{.op = "ExertSkill", .actor = "a1", .id = "c1"}});
  EXPECT_EQ(card(), WhyNot::TooSoon);
  EXPECT_EQ(unique(), WhyNot::Rage);
  EXPECT_EQ(other("c2"), WhyNot::Nothing);
  EXPECT_EQ(other("c3"), WhyNot::Energy);
  // Now a2 has a waiting tap of its own, so it is Busy even for c2, which could be paid.
  battle.taps.push_back({{.op = "ExertUniqueSkill", .actor = "a2"}});
  EXPECT_EQ(other("c2"), WhyNot::Busy);
}

TEST_F(Controls, NothingCanBePlayedWhenTheLastEnemyFalls) {
  // The value is the health that remains, not the damage, so 0 fells the enemy.
  tell("b9", "Hurt", R"({"val": 0})");
  EXPECT_EQ(card(), WhyNot::NoFoes);
  EXPECT_TRUE(battle.isWonBy(*battle.player("p1")));
  // The enemy's health is still 0 here. The announced revival alone keeps the battle from counting
  // as won.
  tell("b9", "Reviving");
  EXPECT_FALSE(battle.isWonBy(*battle.player("p1"))) << "it gets up again";
}

/// A fighter without health plays nothing, even while the skill that has hit it goes on for seconds.
TEST_F(Controls, AFighterWithoutHealthPlaysNothing) {
  tell("a1", "SynRp", R"({"val": 1000})");
  // b9 gets a card it can pay for, so that the answer for p2 changes from Nothing to Played by the
  // loss of health alone.
  tell("b9", "SCWRefresh", R"({"win": ["c9"], "new": [{"id": "c9", "rawCost": 1000}]})");
  EXPECT_EQ(whyNoCardFollowed(battle, *battle.player("p2")), WhyNot::Nothing);
  for (const char* id : {"a1", "b9"}) tell(id, "Hurt", R"({"val": 0})");
  EXPECT_EQ(card(), WhyNot::Fallen);
  EXPECT_EQ(unique(), WhyNot::Fallen);
  EXPECT_EQ(whyNoCardFollowed(battle, *battle.player("p2")), WhyNot::Played);
}

TEST_F(Controls, ItIsKnownWhetherAnythingCanStillBePlayed) {
  const auto end = [this] { return whyNoMore(battle, *battle.player("p1")); };
  const char* second = R"({"actor": "a1", "count": 2, "level": 1, "minimalLevel": 1, "bar": 2000})";
  tell("p1", "BeginCombo");
  tell("p1", "Combo", second);
  EXPECT_EQ(end(), WhyNot::Nothing);
  // 1000 energy doesn't pay for the card, and without growth or rage nothing else is possible.
  tell("p1", "SynE", R"({"energy": 1000, "speed": 0})");
  EXPECT_EQ(end(), WhyNot::Played);
  tell("a1", "SynRp", R"({"val": 1000})");
  EXPECT_EQ(end(), WhyNot::Nothing) << "a unique skill needs no energy";
  // Runs past the bar of 2000 ms. Even full rage doesn't help then.
  wait(2200);
  EXPECT_EQ(end(), WhyNot::Played);
  EXPECT_EQ(unique(), WhyNot::BarOver);
  // 66 frames are the 2200 ms that have just been waited, so the combo ends at the model's present
  // time.
  frame += 66;
  tell("p1", "EndCombo", R"({"count": 2})");
  EXPECT_EQ(unique(), WhyNot::RivalFirst);
  // The rival may begin first only for a while. After 1300 ms without a move of his the player is
  // allowed again.
  wait(1300);
  EXPECT_EQ(unique(), WhyNot::Nothing);

  // Takes the rage away so that after a unique skill, which rules out the card, no unique skill
  // can follow either.
  tell("a1", "SynRp", R"({"val": 0})");
  tell("p1", "BeginCombo");
  tell("p1", "Combo", R"({"actor": "a1", "count": 1, "level": 2, "minimalLevel": 2, "bar": 2000})");
  EXPECT_EQ(end(), WhyNot::Played);
}

TEST_F(Controls, AReadyUniqueInterruptsTheRival) {
  EXPECT_EQ(unique(), WhyNot::Rage);
  tell("a1", "SynRp", R"({"val": 1000})");
  EXPECT_EQ(unique(), WhyNot::Nothing);
  tell("b1", "SpawnUnit", R"({"id": "b1", "owner": "p2", "hp": 9, "hpMax": 9})");
  tell("p2", "BeginCombo");
  tell("p2", "Combo", R"({"actor": "b1", "count": 1, "level": 1, "minimalLevel": 1})");
  tell("b1", "BeginSkill");
  EXPECT_EQ(unique(), WhyNot::Nothing);
  const record::Exercise interruption{.type = "BreakCombo"};
  EXPECT_EQ(cueFor(interruption, battle, "p1"), (LessonCue{"a1", "unique"}));
  tell("p2", "Combo", R"({"actor": "b1", "count": 2, "level": 2, "minimalLevel": 2})");
  EXPECT_EQ(cueFor(interruption, battle, "p1"), LessonCue()) << "a unique skill can't be interrupted";
  // With a card the combo can be interrupted again, which leaves the energy as the only obstacle.
  tell("p2", "Combo", R"({"actor": "b1", "count": 3, "level": 1, "minimalLevel": 1})");
  // Interrupting costs energy, unlike a unique skill in one's own turn: 5000 were enough above,
  // 2900 are not.
  tell("p1", "SynE", R"({"energy": 2900, "speed": 0})");
  EXPECT_EQ(unique(), WhyNot::Energy);
  battle.hasInterruptions = false;
  EXPECT_EQ(unique(), WhyNot::RivalsCombo);
}

/// When the last enemy has fled, no interruption may be offered, because the battle would wait for it.
TEST_F(Controls, NoInterruptionIsOfferedWithoutEnemies) {
  tell("a1", "SynRp", R"({"val": 1000})");
  tell("p2", "BeginCombo");
  tell("p2", "Combo", R"({"actor": "b9", "count": 1, "level": 1, "minimalLevel": 1})");
  tell("b9", "BeginSkill");
  EXPECT_EQ(unique(), WhyNot::Nothing);
  tell("b9", "Flee");
  EXPECT_EQ(unique(), WhyNot::NoFoes);
}

/// What the controls offer must be what the battle accepts.
TEST(BattleControls, OfferAnInterruptionExactlyWhenTheBattleAcceptsIt) {
  BattleSetup setup = battleOfHeroes();
  // Copies an existing rule and changes it so that player B interrupts with a unique skill as soon
  // as he has the energy and full rage. Without it the battles might contain too few interruptions
  // to check.
  AIRule interruption = setup.playerA.ai.rules[0];
  interruption.energy = rules::kInterruptCost;
  interruption.rageMax = true;
  interruption.actions = {"SKILL_UNIQUE"};
  setup.playerB.ai.rules.push_back(interruption);
  // The first fighter pays twice as much as the others to interrupt a combo.
  setup.playerA.waves[0].formation[0].fighter.breakEnergy *= 2;
  // Counts both outcomes, because the comparisons below would also pass if no fighter ever got
  // ready to interrupt.
  int possible = 0, impossible = 0, cardsAfterInterruptions = 0;
  for (const int seed : {1, 2, 3, 4}) {
    BattleSimulator battle(setup, {seed, seed});
    BattleInterpreter interpreter(battle.records());
    for (; !battle.result(); battle.step()) {
      // Brings the model to the frame of the simulator before the two are compared; otherwise they
      // would describe different moments.
      interpreter.goTo(battle.frame());
      const ComboScheduler* combo = battle.battle().logic().combo();
      // Before the first skill of a combo there is nothing to interrupt. The loop still steps the
      // battle on.
      if (!combo || combo->count() == 0) continue;
      const BattleModel& model = interpreter.model();
      const std::string& acting = combo->player().id();
      ASSERT_EQ(model.player(acting)->combo.minimalLevel, combo->minimalLevel()) << "in frame " << battle.frame();
      for (const BattlePlayer* player : battle.battle().players())
        for (const Unit* unit : player->fighters()) {
          // Only rivals of the acting player with a unique skill ready are compared, so what
          // decides is whether the combo can be interrupted and whether the player can pay this
          // fighter's own price.
          if (player->id() == acting || !unit->canFireUniqueSkill()) continue;
          const WhyNot why = whyNotUnique(model, *model.player(player->id()), *model.role(unit->id()));
          const bool can = combo->canBeInterrupted() && player->energy() >= unit->data().breakEnergy;
          ASSERT_EQ(why == WhyNot::Nothing, can) << unit->id() << " in frame " << battle.frame();
          ++(can ? possible : impossible);
        }
    }
    bool hasInterrupted = false;
    for (const RecordedEvent& event : battle.records().find("player2")->events)
      if (const auto* skill = event.as<record::Combo>()) {
        // The flag still describes the previous skill here, so it has to be read before the next
        // line replaces it. With levels 1, 2, 1 and a minimalLevel of 1 throughout, the third
        // skill is counted as a card after an interruption.
        cardsAfterInterruptions += hasInterrupted && skill->level == 1;
        hasInterrupted = skill->level == 2 && skill->minimalLevel == 1;
      }
  }
  EXPECT_GT(possible, 0);
  EXPECT_GT(impossible, 0);
  EXPECT_GT(cardsAfterInterruptions, 0);
}

TEST_F(Controls, ALessonKnowsWhichOperationsFulfilIt) {
  LessonModel lesson;
  const auto guide = [&](const char* event, const char* data) {
    // The lesson takes its time from battle.time and not from the event's frame 0, so the timeout
    // of an exercise runs from the moment of the call.
    lesson.apply(RecordedEvent(0, event, parseJson(data).value), battle.time);
  };
  guide("ShowExercises", R"({"text": "Lesson", "exercises": [
      {"id": "any", "type": "SkillCard"}, {"id": "two", "type": "SkillCard", "cost": 2000, "timeout": 4000},
      {"id": "aim", "type": "SwitchTarget", "cells": [-4]}]})");
  const BattleInput play{.op = "ExertSkill", .actor = "a1", .id = "c1"};
  guide("ExpectExercise", R"({"id": "two"})");
  wait(1000);
  const record::Exercise &any = lesson.steps()[0].exercise, &two = lesson.steps()[1].exercise;
  EXPECT_TRUE(fulfils(any, play, battle));
  EXPECT_TRUE(fulfils(two, play, battle));
  // 1000 of the 4000 ms have passed, so three quarters are left.
  EXPECT_DOUBLE_EQ(lesson.steps()[1].timeLeft(battle.time), 0.75);
  EXPECT_EQ(cueFor(two, battle, "p1"), (LessonCue{"a1", "c1"}));

  // The exercise lists the cell as -4 while the input says 4. They must match in spite of the
  // sign, but 5 must not.
  BattleInput aim{.op = "SwitchTarget", .cell = 4};
  const record::Exercise& mark = lesson.steps()[2].exercise;
  EXPECT_TRUE(fulfils(mark, aim, battle));
  aim.cell = 5;
  EXPECT_FALSE(fulfils(mark, aim, battle));
}

/// The prompter shows keys instead of texts here, because there are no texts.
class TextsAboveTheCards : public Controls {
 protected:
  using Player = Prompter::PlayerState;
  using Stage = Prompter::StageState;
  // Without this, an offer to interrupt could take the place of the texts that these tests expect.
  TextsAboveTheCards() { battle.hasInterruptions = false; }
  /// What the prompter shows after an event.
  std::string after(const char* player, const char* event, Prompter::Moment moment = {}) {
    // All events get the same data. The level of 2 in it is why a finished combo is explained by
    // OnlyUniques.
    tell(player, event, R"({"actor": "a1", "count": 1, "level": 2, "minimalLevel": 2, "bar": 2000})");
    // Passes 0 seconds, so that asking doesn't use up any of the time for which a text is shown.
    return prompter.now(0, moment);
  }
  const Strings strings{"nowhere"};
  LocalStorage storage{""};
  // Has to stay below `strings` and `storage`: members are initialized in the order of their
  // declaration, and the prompter is given both.
  Prompter prompter{{.battle = battle, .player = "p1", .strings = strings}, storage};
};

TEST_F(TextsAboveTheCards, ATextSaysWhyATurnIsOver) {
  for (const Player player : {Player::Plays, Player::HasPassed}) {
    EXPECT_EQ(after("p1", "BeginCombo"), "") << "whoever plays knows whose turn it is";
    EXPECT_EQ(after("p1", "Combo"), "");
    EXPECT_EQ(after("p1", "EndCombo", {player}), "") << "it may come back";
    // A player who has passed knows why his turn is over, so only the other one is told.
    EXPECT_EQ(after("p2", "BeginCombo"), player == Player::HasPassed ? "" : "Battle_Over_OnlyUniques");
    EXPECT_EQ(after("p2", "EndCombo"), "Battle_TheirsOver_Played");
  }
  for (const char* event : {"BeginCombo", "Combo", "EndCombo"}) after("p1", event);
  EXPECT_EQ(after("p2", "BeginCombo", {Player::HasPassed}), "") << "they were left the turn after that";
  after("p2", "EndCombo");
  for (const char* event : {"BeginCombo", "Combo", "EndCombo"}) EXPECT_EQ(after("p1", event), "");
  // No event of the rival comes in between. The text appears merely because his time to begin has
  // run out.
  wait(1300);
  EXPECT_EQ(prompter.now(0, {}), "Battle_TheirsOver_Played") << "they had no turn";
}

TEST_F(TextsAboveTheCards, AnInterruptionIsNamedAsTheReasonOnlyIfNoCardFollowedIt) {
  // c1 costs 2000, so Energy is the reason that is left whenever the interruption isn't named.
  tell("p1", "SynE", R"({"energy": 1000})");
  const auto happens = [this](const char* player, const char* event, int points = 0) {
    // Marks the combos of p2 as broken, those of p1 as not. The std::string makes this a
    // comparison of texts; two plain pointers would be compared by address.
    const std::string isBroken = player == std::string("p2") ? "true" : "false";
    tell(player, event,
         R"({"actor": "a1", "count": 1, "level": 2, "points": )" + std::to_string(points) + R"(, "broken": )" +
             isBroken + "}");
    return prompter.now(0, {});
  };
  for (const int cards : {1, 0}) {
    for (const char* event : {"BeginCombo", "EndCombo"}) happens("p2", event);
    for (const char* event : {"BeginCombo", "Combo"}) happens("p1", event);
    // In the first pass a second skill follows the interruption, so the turn ended for want of
    // energy. In the second pass nothing follows, and the interruption itself is named.
    if (cards) happens("p1", "Combo", 2);
    happens("p1", "EndCombo");
    EXPECT_EQ(happens("p2", "BeginCombo"), cards ? "Battle_Over_Energy" : "Battle_Over_Interrupted");
    happens("p2", "EndCombo");
  }
  // The player has played two more combos since the interruption, so it is no longer the reason.
  for (int scene = 0; scene < 2; ++scene)
    for (const char* event : {"BeginCombo", "Combo", "EndCombo"}) happens("p1", event);
  EXPECT_EQ(happens("p2", "BeginCombo"), "Battle_Over_Energy");
}

TEST_F(TextsAboveTheCards, AnOfferToInterruptReplacesTheReasonForTheTurnsEnd) {
  for (const char* event : {"BeginCombo", "Combo", "EndCombo"}) after("p1", event);
  EXPECT_EQ(after("p2", "BeginCombo"), "Battle_Over_OnlyUniques");
  battle.hasInterruptions = true;
  tell("a1", "SynRp", R"({"val": 1000})");
  tell("b9", "BeginSkill", R"({"act": 1, "dur": 900})");
  tell("p2", "Combo", R"({"actor": "b9", "count": 1, "level": 1})");
  EXPECT_EQ(prompter.now(0, {}), "Battle_TapToInterrupt");
  // Ending the offer must not bring back the older reason for the turn's end.
  prompter.endOffer();
  EXPECT_EQ(prompter.now(0, {}), "");
}

TEST_F(TextsAboveTheCards, ATextStaysUntilItIsReadOrNotTrueAnyMore) {
  prompter.say("Battle_SpeedNow");
  EXPECT_EQ(prompter.now(1, {}), "Battle_SpeedNow");
  // The 9 seconds of the pause don't count as reading time. If they did, the text would be gone in
  // the next line.
  EXPECT_EQ(prompter.now(9, {.stage = Stage::IsPaused}), "") << "somebody else speaks";
  EXPECT_EQ(prompter.now(0.1, {}), "Battle_SpeedNow") << "nobody has read it meanwhile";
  EXPECT_EQ(prompter.now(1, {}), "");
  after("p2", "BeginCombo");
  prompter.say(textOf(WhyNot::RivalsCombo));
  EXPECT_EQ(prompter.now(0, {}), "Battle_Why_TheirScene");
  EXPECT_EQ(after("p2", "EndCombo", {Player::IsBlocked}), "") << "a lesson tells the rest";
  // This text is true only as long as a tap waits, so it vanishes when the taps are cleared. It is
  // shown even while a lesson blocks the player.
  battle.taps = {{.input = {.actor = "a1"}}};
  prompter.say("Battle_ComesNextTurn");
  EXPECT_EQ(prompter.now(0, {Player::IsBlocked}), "Battle_ComesNextTurn");
  battle.taps.clear();
  EXPECT_EQ(prompter.now(0, {Player::IsBlocked}), "");
}

TEST_F(TextsAboveTheCards, AHintIsGivenOnce) {
  // Each pass builds a new Prompter on the same storage. The second shows nothing because the
  // storage remembers the hint.
  for (const char* told : {"Battle_NoHurry", ""})
    EXPECT_EQ(Prompter({.battle = battle, .player = "p1", .strings = strings, .isNewcomer = true}, storage).now(0, {}),
              told)
        << "on this device";
  tell("a1", "SynRp", R"({"val": 1000})");
  EXPECT_EQ(prompter.now(0.1, {}), "Battle_CardsFirst");
  battle.taps.push_back({{.actor = "a1"}, Tap::State::Playing});
  EXPECT_EQ(prompter.now(0, {}), "") << "the unique skill is being played";
  battle.taps.clear();
  // The hint was seen for only 0.1 seconds before the tap hid it, so it comes back once and is
  // then used up for this prompter.
  for (const char* told : {"Battle_CardsFirst", ""}) EXPECT_EQ(prompter.now(9, {}), told) << "in this fight";
}

TEST_F(TextsAboveTheCards, ATextSaysWhyTheBattleWaits) {
  EXPECT_EQ(prompter.now(9, {.stage = Stage::Waits}), "Battle_Waits");
  tell("a1", "AddBuff", R"({"id": "b", "eft": [{"name": "kBENumbed"}]})");
  EXPECT_EQ(prompter.now(0, {.stage = Stage::Waits}), "Battle_Stiff");
  // a1 is the only fighter of p1, so its daze is enough for nobody to be able to play.
  tell("a1", "AddBuff", R"({"id": "d", "eft": [{"name": "kBEDazed"}]})");
  EXPECT_EQ(prompter.now(0, {.stage = Stage::Waits}), "Battle_NobodyCan");
}

TEST(Performance, PlaysMovementsInSequenceAndInParallel) {
  const auto animation = readFields<record::Animation>(parseJson(R"({"delay": 100, "seq": [
      {"name": "run", "dur": 360, "loop": -1, "move": {"dst": {"side": -1, "rank": 0.3, "lane": 2}, "dur": 360}},
      {"name": "skill1", "par": [{"name": "blow", "delay": 900}, {"name": "skill4", "strt": 1900, "delay": 950}]}]})")
                                                           .value);
  // Lets each named animation last 650 ms. The run begins after the delay of 100 and takes 360, so
  // skill1 starts at 460. The parallel delays count from there and not from its end: 460 + 900 =
  // 1360 and 460 + 950 = 1410. The plan ends with the last of them, at 1410 + 650 = 2060.
  const Performance plan = planPerformance(animation, [](const std::string&) { return 650.0; });
  ASSERT_EQ(plan.steps.size(), 4u);
  EXPECT_EQ(plan.steps[0], (PerformStep{100, "run", true, {}}));
  EXPECT_EQ(plan.steps[1], (PerformStep{460, "skill1", false, {}}));
  EXPECT_EQ(plan.steps[2], (PerformStep{1360, "blow", false, {}}));
  EXPECT_EQ(plan.steps[3], (PerformStep{1410, "run", false, {}})) << "it has struck before, and strikes again";
  EXPECT_EQ(plan.duration, 2060);
}

TEST(EnergyBar, IsLitToItsTopOnlyWithFullEnergy) {
  Window window({.offscreen = true});
  // Draws a new bar for each value, so nothing is carried over from the one before, and returns
  // the green of one pixel near the top.
  const auto greenAtTheTop = [&window](double points) {
    BattleEnergyBar bar;
    bar.show(points, 10);
    const Bitmap seen = window.renderer().capture(BattleEnergyBar::kSize, 1,
                                                  [&bar](Renderer& renderer) { bar.drawInParent(renderer, {}, {}); });
    constexpr std::size_t kMiddle = 54, kDown = 24;
    // Returns the green part of the pixel's colour, because the empty part of the bar is purple.
    return seen.pixels[(kDown * static_cast<std::size_t>(seen.width) + kMiddle) * 4 + 1];
  };
  EXPECT_GT(greenAtTheTop(10), 150);
  // Even 9.5 of 10 must leave the top dark, so that a glance tells full energy from nearly full.
  // The gap between 130 and 150 keeps the two cases clearly apart.
  for (const double points : {0.5, 9.0, 9.5}) EXPECT_LT(greenAtTheTop(points), 130) << points;
}

TEST(RoleForces, AThrownFighterLandsWhereItStood) {
  RoleForces forces;
  // Blows add up only to a limit: three times 30 gives 40, not 90.
  for (int blow = 0; blow < 3; ++blow) forces.knock(30, 40);
  EXPECT_EQ(forces.knocked(), 40);
  forces.toss(330);
  forces.push({50, 0});
  // While the fighter is held, the push of 50 stays complete, although the toss goes on lifting
  // it.
  forces.advance(0.1f, true);
  EXPECT_GT(forces.air(), 30);
  EXPECT_EQ(forces.pushed().x, 50) << "somebody holds it there";
  // In these two seconds the fighter comes down from the toss and slides back, yet advance()
  // doesn't return true for it.
  for (int frame = 0; frame < 60; ++frame) EXPECT_FALSE(forces.advance(1 / 30.0f, false));
  EXPECT_EQ(forces.air(), 0);
  EXPECT_NEAR(forces.knocked() + forces.pushed().x, 0, 0.1);

  forces.letDown(420, 0.5f);
  int landed = 0;
  // After letDown() advance() does report the landing, and in exactly one frame, so whatever
  // reacts to it happens once.
  for (int frame = 0; frame < 30; ++frame) landed += forces.advance(1 / 30.0f, false);
  EXPECT_EQ(landed, 1);
}

}  // namespace
}  // namespace qel
