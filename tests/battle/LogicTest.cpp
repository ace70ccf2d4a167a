/*
 * Plays whole battles by hand and checks the rules for combos, waves, energy, hero cards, turns
 * and victory. Each test builds a setup, wraps it in Played and steps past the preparation with
 * begin. After that, inputs take turns with pass, which lets battle time run. An input answers at
 * once with success or a reason, while the hits of a skill need further steps. Results are read
 * from the live units and players, or from the events recorded for a player or a fighter. Skills
 * that a test adds to the shared index stay there, so they are registered only once per process.
 */
#include <gtest/gtest.h>

#include "battle/Teams.h"
#include "qel/battle/controller/DualPlayerLogic.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BuffEffects.h"
#include "qel/battle/core/BuffSystem.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/Unit.h"
#include "qel/battle/core/skill/SkillIndex.h"

namespace qel {
namespace {

/// A battle in which both sides are played by hand.
struct Played {
  explicit Played(BattleSetup setup)
      : simulator(std::move(setup), {1, 1}), battle(simulator.battle()), logic(battle.logic()) {}

  static BattleSetup byHand(int count = 6) {
    BattleSetup setup = battleOf(count);
    setup.playerA.ai = setup.playerB.ai = {};
    setup.playerA.energy.base = setup.playerB.energy.base = 10000;
    return setup;
  }

  // Steps whole frames until the battle time is within 1 ms of the goal. Without this margin a
  // rounding error could cost a further frame, for example when three frames add up to 99.999
  // instead of 100. It stops early when the battle has a result, so less time than asked for may
  // have passed.
  void pass(double millis) {
    for (const double end = battle.time() + millis; battle.time() + 1 < end && !simulator.result();) simulator.step();
  }
  void begin() {
    while (logic.phase() == DualPlayerLogic::Phase::Preparing) simulator.step();
  }
  // Plays the card in window 1 and names both the window and the card's id. The fighter must be on
  // the field and hold a card there, because neither pointer is checked.
  Outcome play(const char* id) {
    const Unit& unit = *battle.findUnit(id);
    BattleInput input{unit.owner().id(), "ExertSkill", id, 1};
    input.id = unit.card(1)->id;
    return simulator.input(input);
  }
  Outcome unique(const char* id) {
    battle.findUnit(id)->rage.setPoints(1000);
    return simulator.input({battle.findUnit(id)->owner().id(), "ExertUniqueSkill", id});
  }
  // Passes null as the killer. A test that wants the energy for a kill passes the actor to
  // applyInstantDeath instead.
  void kill(const char* id) { battle.health().applyInstantDeath(nullptr, *battle.findUnit(id)); }
  // Collects the events of one type from one line, in the order of recording. The line must exist
  // already. The pointers lead into the records, so they must not be used after the simulator is
  // gone.
  template <class E>
  std::vector<const E*> events(std::string_view line) const {
    std::vector<const E*> found;
    for (const RecordedEvent& event : simulator.records().find(line)->events)
      if (const E* data = event.as<E>()) found.push_back(data);
    return found;
  }

  // The order of these members matters: battle is bound to the simulator's context and logic to
  // that battle, so the simulator has to be constructed first.
  BattleSimulator simulator;
  BattleContext& battle;
  DualPlayerLogic& logic;
};

TEST(Logic, TheFightBeginsFourSecondsAfterTheStart) {
  Played played(Played::byHand());
  played.begin();
  // The tolerance is about one frame of 33.3 ms, since the phase changes only when a frame is
  // computed.
  EXPECT_NEAR(played.battle.time(), 4001, 34);
  BattleSetup dangerous = Played::byHand();
  dangerous.playerB.waves[0].threatening = 2;
  dangerous.playerB.waves[0].preShow = Value::map({{"duration", 800}});
  Played warned(dangerous);
  warned.begin();
  EXPECT_NEAR(warned.battle.time(), 4001 + 1700, 34);
  EXPECT_EQ(warned.events<record::WaveComing>("player2").front()->danger, 2);
}

TEST(Logic, AComboRewardsGoodTiming) {
  Played played(Played::byHand());
  played.begin();
  ASSERT_TRUE(played.play("a1"));
  // The card of a1 has only just started, so the combo doesn't take another one yet. After 1100 ms
  // it does, and that tap is graded as perfect.
  EXPECT_STREQ(played.play("a2").reason, "TooEarly");
  played.pass(1100);
  ASSERT_TRUE(played.play("a2"));
  played.pass(600);
  ASSERT_TRUE(played.play("a3"));
  EXPECT_STREQ(played.play("b1").reason, "OpDisabled");
  played.pass(4000);
  const auto combos = played.events<record::Combo>("player1");
  ASSERT_EQ(combos.size(), 3u);
  EXPECT_EQ(combos[1]->grade, "perfect");
  // The perfect second tap is worth 0.15. The third one comes after only 600 ms and adds 0.05,
  // which makes 0.2.
  EXPECT_DOUBLE_EQ(combos[2]->bonus, 0.2);
  EXPECT_EQ(played.events<record::EndCombo>("player1").front()->count, 3);
}

/// Two skills with the same target: the first one kills the target after the second one has started.
TEST(Logic, SkillsWhoseTargetHasFallenHitTheNextEnemy) {
  for (const bool isUnique : {false, true}) {
    SCOPED_TRACE(isUnique ? "unique skill" : "card");
    Played played(Played::byHand());
    played.begin();
    Unit &first = *played.battle.findUnit("b1"), &next = *played.battle.findUnit("b2");
    // With 1 point of health the hit of a1 is sure to kill b1. After 350 ms a2 starts against the
    // same target, and the check for isAlive proves that a1 hasn't hit before that.
    first.health.hp = 1;
    ASSERT_TRUE(played.play("a1"));
    played.pass(350);
    ASSERT_TRUE(isUnique ? played.unique("a2") : played.play("a2"));
    ASSERT_TRUE(first.isAlive());
    played.pass(3000);
    EXPECT_FALSE(first.isAlive());
    EXPECT_LT(next.health.hp, next.health.maximum());
    const BattlePosition ranTo = played.events<record::Perform>("a2").back()->anim.seq.front().move->dst;
    EXPECT_EQ(ranTo.lane, next.position().lane) << "the actor has run to the next enemy";
    // Turning to another enemy continues the same skill. A second begin in the records would mean
    // that the skill had started anew.
    EXPECT_EQ(played.events<record::BeginSkill>("a2").size(), 1u);
    EXPECT_EQ(played.events<record::EndSkill>("a2").size(), 1u);
    EXPECT_FALSE(played.logic.combo());
  }
}

TEST(Logic, SkillsWithoutAnyEnemyLeftAreGivenBack) {
  for (const bool isUnique : {false, true}) {
    SCOPED_TRACE(isUnique ? "unique skill" : "card");
    BattleSetup setup = Played::byHand(2);
    // One enemy now and more in a later wave: the death of b1 leaves a2 without a target, but the
    // battle goes on. Without killRecover the kill can't change the energy that is compared below.
    setup.playerB.waves = {wave("b", 1), wave("late", 2)};
    setup.playerA.energy.killRecover = 0;
    Played played(setup);
    played.begin();
    played.battle.findUnit("b1")->health.hp = 1;
    ASSERT_TRUE(played.play("a1"));
    played.pass(350);
    const BattlePlayer& player = played.battle.player(kBattleSideA);
    const Unit& second = *played.battle.findUnit("a2");
    const double energy = player.energy();
    const std::string card = second.card(1)->id;
    ASSERT_TRUE(isUnique ? played.unique("a2") : played.play("a2"));
    while (played.logic.combo()) played.simulator.step();
    // All that the skill used comes back: the energy, the card in its old window and, for a unique
    // skill, the full rage. In the run with a card the rage wasn't full before, so isFull equals
    // isUnique both times.
    EXPECT_EQ(player.energy(), energy);
    EXPECT_EQ(second.rage.isFull(), isUnique);
    EXPECT_EQ(second.card(1)->id, card);
    EXPECT_TRUE(second.card(1)->checkAvailability());
    EXPECT_EQ(second.acting, 0);
    played.pass(3000);
    EXPECT_TRUE(played.battle.findUnit("late1"));
  }
}

TEST(Logic, PerfectTapsAddAtMostSixtyPercentDamage) {
  Played played(Played::byHand());
  played.begin();
  // The cards follow each other at the perfect moment, and each perfect tap adds 0.15. The fourth
  // card has 3 * 0.15 = 0.45. The sixth would have 5 * 0.15 = 0.75 but is held at 0.6.
  for (const char* id : {"a1", "a2", "a3", "a4", "a5", "a6"}) {
    ASSERT_TRUE(played.play(id)) << id;
    played.pass(1100);
  }
  const auto combos = played.events<record::Combo>("player1");
  ASSERT_EQ(combos.size(), 6u);
  EXPECT_DOUBLE_EQ(combos[3]->bonus, 0.45);
  EXPECT_DOUBLE_EQ(combos[5]->bonus, 0.6);
}

TEST(Logic, ARecipeCountsOnceInACombo) {
  BattleSetup setup = Played::byHand();
  // Removes the dearer cards, so that each card played continues the same pattern. The third one
  // completes recipe 1. The second to the fourth would complete it again, but this combo has used
  // it already, so the fourth card gets 0.
  for (WaveMember& member : setup.playerA.waves[0].formation)
    std::erase_if(member.fighter.skills, [](const SkillData& skill) { return skill.cost > 1000; });
  Played played(setup);
  played.begin();
  for (const char* id : {"a1", "a2", "a3", "a4"}) {
    ASSERT_TRUE(played.play(id)) << id;
    played.pass(1100);
  }
  std::vector<int> recipes;
  for (const auto* combo : played.events<record::Combo>("player1")) recipes.push_back(combo->recipe);
  EXPECT_EQ(recipes, (std::vector{0, 0, 1, 0}));
}

/// Skills of a side overlap, so a card that was played before may end at any moment of the one with the bonus.
TEST(Logic, ABonusForOneActionLastsUntilThatActionHits) {
  // Returns the damage that the card of a2 does to b1. Fighter a1 keeps only its card for 3000 and
  // a2 only the one for 1000, besides skills without a cost. Without crits and blocks nothing
  // random is left in the damage. The bonus for timing depends on the delay, so it cancels out
  // when two calls with the same delay are divided, and the quotient shows just the recipe or the
  // soul skill.
  const auto damage = [](const char* soul, bool recipes, double delay) {
    BattleSetup setup = Played::byHand(2);
    setup.playerA.combos = recipes;
    std::vector<WaveMember>& team = setup.playerA.waves[0].formation;
    for (const auto& [member, cost] : {std::pair(&team[0], 3000), std::pair(&team[1], 1000)}) {
      std::erase_if(member->fighter.skills, [&](const SkillData& skill) { return skill.cost && skill.cost != cost; });
      member->fighter.values.critrate = 0;
    }
    if (*soul) team[1].fighter.skills.push_back({soul, soul, SkillKind::Passive});
    for (WaveMember& member : setup.playerB.waves[0].formation) member.fighter.values.blockrate = 0;
    Played played(setup);
    played.begin();
    EXPECT_TRUE(played.play("a1"));
    played.pass(delay);
    EXPECT_TRUE(played.play("a2"));
    played.pass(4000);
    EXPECT_TRUE(played.battle.findUnit("a2")->buffs.buffs.empty());
    const RunId act = played.events<record::BeginSkill>("a2").back()->act;
    double sum = 0;
    // The card of a1 can hit b1 too, so hits are told apart by the run that caused them.
    for (const auto* hurt : played.events<record::Hurt>("b1")) sum += hurt->act == act ? hurt->raw : 0;
    return sum;
  };
  for (const double delay : {350, 650, 950, 1250, 1550}) {
    SCOPED_TRACE(delay);
    const double plain = damage("", false, delay);
    EXPECT_NEAR(damage("", true, delay) / plain, 2, 0.01) << "a 3, then a 1";
    EXPECT_NEAR(damage("SoulSkill_H021_Common_Star4", false, delay) / plain, 1.15, 0.01);
  }
}

TEST(Logic, BuffsAndPassiveSkillsReactToTheEndOfACombo) {
  // Static, because the function of the skill stays in the shared index after this test and must
  // not refer to a local variable. It is set back by hand in case the test runs again in the same
  // process.
  static int heard = 0;
  heard = 0;
  static const bool defined = [] {
    // Adds the side instead of 1, so the sum also tells whose combo was heard. The skill belongs
    // to b1, so the combo of a rival must reach it.
    SkillIndex::shared().passive("HEARS_COMBOS", Trigger::ComboEnded, [](Reaction& run) { heard += run.event.side; });
    return true;
  }();
  ASSERT_TRUE(defined);
  BattleSetup setup = Played::byHand();
  setup.playerB.waves[0].formation[0].fighter.skills.push_back({"HEARS_COMBOS", "HEARS_COMBOS", SkillKind::Passive});
  Played played(setup);
  played.begin();
  Unit& unit = *played.battle.findUnit("b2");
  BuffEffects effects;
  effects.push_back(effect::statusEffect());
  BuffConfig config;
  // The buff is used up by one event of the kind EndCombo. It sits on b2 but ends with the combo
  // of a1, so the count isn't bound to the fighter's own side.
  config.times = {1, CountedEvent::EndCombo, {}};
  played.battle.buffs().apply(unit, config, std::move(effects), nullptr);
  ASSERT_TRUE(played.play("a1"));
  EXPECT_EQ(unit.buffs.buffs.size(), 1u);
  played.pass(8000);
  EXPECT_TRUE(unit.buffs.buffs.empty());
  EXPECT_EQ(heard, kBattleSideA);
}

/// Fighters of both sides must be on the field before the first of them reacts. Otherwise only the second side would
/// see its enemies.
TEST(Logic, SkillsThatActOnEnteringFindTheirEnemies) {
  static std::string seen;
  seen.clear();
  static const bool defined = [] {
    // Writes down how many enemies the fighter sees when it enters. If a1 reacted before side B
    // had entered, the text would begin with a1:0.
    SkillIndex::shared().passive("SEES_RIVALS", Trigger::SelfEnter, [](Reaction& run) {
      seen += run.actor.id() + ":" + std::to_string(run.enemyUnits().size()) + " ";
    });
    return true;
  }();
  ASSERT_TRUE(defined);
  BattleSetup setup = Played::byHand();
  for (PlayerSetup* player : {&setup.playerA, &setup.playerB})
    player->waves[0].formation[0].fighter.skills.push_back({"SEES_RIVALS", "SEES_RIVALS", SkillKind::Passive});
  Played played(setup);
  played.begin();
  EXPECT_EQ(seen, "a1:6 b1:6 ");
}

TEST(Logic, AfterAComboOnlyTheRivalMayBeginForAMoment) {
  Played played(Played::byHand());
  played.begin();
  ASSERT_TRUE(played.play("a1"));
  while (played.logic.combo()) played.simulator.step();
  // After a combo there is a span in which its own side has to wait, and 400 ms still lie within
  // it.
  played.pass(400);
  EXPECT_STREQ(played.play("a2").reason, "RivalFirst");
  EXPECT_TRUE(played.play("b1"));
}

TEST(Logic, AfterAUniqueSkillOnlyUniqueSkillsFollow) {
  Played played(Played::byHand());
  played.begin();
  ASSERT_TRUE(played.unique("a1"));
  EXPECT_EQ(played.battle.findUnit("a1")->rage.points(), 0);
  while (played.battle.time() < played.logic.combo()->barStart()) played.simulator.step();
  // Tried only after the combo bar has started, since an earlier card could be refused as
  // TooEarly, which would hide this rule.
  EXPECT_STREQ(played.play("a2").reason, "LevelTooLow");
  EXPECT_TRUE(played.unique("a2"));
}

/// Fighter a1 plays its first unique skill twice.
BattleSetup withRepeatedUniqueSkill() {
  static const bool defined = [] {
    SkillIndex::shared()
        .passive("ENCORE", Trigger::AfterUniqueSkill,
                 [](Reaction& run) {
                   // The repeated skill sets off this reaction again. The check for the first use
                   // stops it there, so that a1 acts twice and not without end.
                   if (run.actor.uniqueUses == 1) run.execActiveSkill(run.actor, SkillKind::Unique);
                 })
        .ownSkillsOnly();
    return true;
  }();
  EXPECT_TRUE(defined);
  BattleSetup setup = Played::byHand();
  setup.playerA.waves[0].formation[0].fighter.skills.push_back({"ENCORE", "ENCORE", SkillKind::Passive});
  return setup;
}

TEST(Logic, AComboLastsUntilSkillsHaveEndedThatItsSkillsStarted) {
  Played played(withRepeatedUniqueSkill());
  played.begin();
  ASSERT_TRUE(played.unique("a1"));
  while (played.logic.combo()) played.simulator.step();
  // If the combo had ended after the first of the two skills, the loop would have stopped with
  // only one begin in the records.
  EXPECT_EQ(played.events<record::BeginSkill>("a1").size(), 2u);
  EXPECT_EQ(played.events<record::EndSkill>("a1").size(), 2u);
}

/// When the combo bar waits for the player, the combo can still go on after all running skills have ended.
TEST(Logic, TheComboBarWaitsForPlayersWhoTakeTheirTime) {
  BattleSetup setup = withRepeatedUniqueSkill();
  setup.playerA.ai.enabled = false;
  // Fighter a2 has full rage from the start, not just when unique fills it, so a skill that can
  // continue the combo exists while the others still run.
  setup.playerA.waves[0].formation[1].fighter.rp = 1000;
  // The table follows one rule: the combo can go on if Auto is off and either interrupting is
  // disabled or the player has asked for time.
  struct {
    // Whether combos can be interrupted, whether the player takes time, whether Auto is on, and whether the combo can
    // still go on
    bool breaking, takesTime, automatic, goesOn;
  } const cases[] = {{false, false, false, true},
                     {false, false, true, false},
                     {true, false, false, false},
                     {true, true, false, true},
                     {true, true, true, false}};
  for (const auto& each : cases) {
    setup.breakingEnabled = each.breaking;
    Played played(setup);
    played.begin();
    ASSERT_TRUE(played.unique("a1"));
    BattleInput automatic{"player1", "Auto"};
    automatic.on = each.automatic;
    played.simulator.input(automatic);
    if (each.takesTime) played.simulator.input({"player1", "TakeTime"});
    played.pass(100);
    while (!played.battle.skills().isIdle()) played.simulator.step();
    EXPECT_EQ(bool(played.unique("a2")), each.goesOn) << each.breaking << each.takesTime << each.automatic;
    played.pass(8000);
    EXPECT_FALSE(played.logic.combo());
  }
}

TEST(Logic, ARivalWithFullRageCanInterruptAComboForEnergy) {
  Played played(Played::byHand());
  played.begin();
  ASSERT_TRUE(played.play("a1"));
  // This is one point below the price of an interruption. The amount is set directly, so that the
  // limit is tested to the point: 2999 fails, and 3000 is accepted and leaves 0.
  played.battle.player(kBattleSideB).setEnergy(2999);
  EXPECT_STREQ(played.unique("b2").reason, "EnergyNotEnough");
  played.battle.player(kBattleSideB).setEnergy(3000);
  const double health = played.battle.findUnit("b1")->health.hp;
  EXPECT_TRUE(played.unique("b2"));
  EXPECT_EQ(played.battle.player(kBattleSideB).energy(), 0);
  played.pass(1000);
  // The interrupted card has not hit.
  EXPECT_EQ(played.battle.findUnit("b1")->health.hp, health);
  EXPECT_TRUE(played.events<record::EndCombo>("player1").front()->broken);
  ASSERT_TRUE(played.logic.combo());
  EXPECT_EQ(played.logic.combo()->player().id(), "player2");
  // A unique skill can't be interrupted.
  EXPECT_STREQ(played.unique("a3").reason, "CanNotBeInterrupted");
  played.pass(900);
  played.battle.player(kBattleSideB).setEnergy(3000);
  // After this unique skill cards may follow, because it has interrupted a combo.
  EXPECT_TRUE(played.play("b3"));

  BattleSetup safe = Played::byHand();
  safe.breakingEnabled = false;
  Played calm(safe);
  calm.begin();
  calm.play("a1");
  EXPECT_STREQ(calm.unique("b2").reason, "CanNotBeInterrupted");
}

/// When the time is up, a running combo still ends, but no skill begins. Interrupting that combo still protects its
/// targets, which can decide a battle in which one side only has to survive.
TEST(Logic, NoSkillBeginsWhenTheTimeIsUp) {
  for (const bool isHeroCard : {false, true}) {
    SCOPED_TRACE(isHeroCard ? "a hero enters by a card" : "a combo is interrupted");
    BattleSetup setup = Played::byHand(4);
    // The input comes at 3300 ms and the time is up at 3500. At 3600 there is no result yet,
    // because the combo or the hero's entrance still goes on. The interruption is accepted even
    // then, but b2 doesn't begin its skill, and b1 keeps its full health because the card of a1
    // was stopped.
    setup.timeLimit = 3500;
    setup.playerB.substitutes = {fighter("s1")};
    setup.playerB.substitutes[0].skills.push_back({"DEBUT", "PLAIN_CARD", SkillKind::Debut});
    Played played(setup);
    played.begin();
    played.pass(3300);
    BattleInput call{"player2", "SpawnUnit", "", 1, "s1"};
    call.cell = 5;
    ASSERT_TRUE(isHeroCard ? played.simulator.input(call) : played.play("a1"));
    played.pass(300);
    ASSERT_FALSE(played.simulator.result());
    if (!isHeroCard) ASSERT_TRUE(played.unique("b2"));
    played.pass(1500);
    ASSERT_TRUE(played.simulator.result());
    EXPECT_EQ(played.simulator.result()->reason, "TIME_OUT");
    EXPECT_TRUE(played.events<record::BeginSkill>(isHeroCard ? "s1" : "b2").empty());
    EXPECT_EQ(played.battle.findUnit("b1")->health.ratio(), 1);
  }
}

TEST(Logic, AFighterWhoIsRevivedDuringItsComboGetsCards) {
  Played played(Played::byHand(1));
  played.begin();
  Unit& alone = *played.battle.findUnit("a1");
  // The side has no other fighter, so without the revival the battle would be lost here. A revived
  // fighter must have a card in its first window again, or the last play would fail.
  alone.health.revivals.push_back({0, 0.5});
  ASSERT_TRUE(played.play("a1"));
  played.kill("a1");
  played.pass(3000);
  EXPECT_TRUE(alone.isAlive());
  EXPECT_TRUE(played.play("a1"));
}

TEST(Logic, ANewWaveComesWhenTheLastFighterFell) {
  BattleSetup setup = Played::byHand(2);
  setup.playerB.waves.push_back(wave("late", 2));
  // The new wave lifts its own side from 0 to 3000 energy and sets the rival to 1500, although
  // that side started with 10000. The tolerance of 150 below leaves room for energy that grows in
  // the meantime.
  setup.playerB.waves[1].energy = Value::map({{"name", "lower_limit"}, {"value", 3000}});
  setup.playerB.waves[1].rivalEnergy = 1500;
  setup.playerB.energy.dieRecover = 0;
  Played played(setup);
  played.begin();
  played.battle.player(kBattleSideB).setEnergy(0);
  played.kill("b1");
  played.pass(200);
  EXPECT_EQ(played.logic.phase(), DualPlayerLogic::Phase::Open);
  EXPECT_EQ(played.battle.player(kBattleSideB).fallen, 1) << "the others hit harder for each fallen teammate";
  EXPECT_EQ(played.simulator.summary().players["player2"].unitsDeath, 1) << "the player gets fewer stars for it";
  played.kill("b2");
  played.pass(100);
  EXPECT_EQ(played.logic.phase(), DualPlayerLogic::Phase::Reinforcing);
  EXPECT_STREQ(played.play("a1").reason, "OpDisabled");
  played.pass(1100);
  EXPECT_EQ(played.battle.player(kBattleSideB).fighters().size(), 2u);
  EXPECT_NEAR(played.battle.player(kBattleSideB).energy(), 3000, 150);
  EXPECT_NEAR(played.battle.player(kBattleSideA).energy(), 1500, 150);
  played.battle.player(kBattleSideA).setEnergy(3000);
  EXPECT_TRUE(played.play("a1"));
  played.kill("late1");
  played.kill("late2");
  played.pass(1500);
  ASSERT_TRUE(played.simulator.result());
  EXPECT_EQ(played.simulator.result()->reason, "WIPE_OUT");
  EXPECT_EQ(played.simulator.result()->result, kBattleSideA);
}

TEST(Logic, AWaveThatIsDueWaitsForFreeCells) {
  BattleSetup setup = Played::byHand(2);
  setup.playerB.waves.push_back(wave("late", 2));
  // This wave is due at a fixed time and doesn't need the first one to fall, so the cells can
  // still be taken when it should come.
  setup.playerB.waves[1].time = 1000;
  Played played(setup);
  played.begin();
  played.pass(1500);
  // The first wave's fighters stand on the cells that the second wave needs.
  EXPECT_EQ(played.battle.player(kBattleSideB).fighters().size(), 2u);
  setup.playerB.waves[1].formation[0].pos = {4};
  // Cells count from 1, so 0 names none of them, and the fighter gets a free one.
  setup.playerB.waves[1].formation[1].pos = {0};
  Played free(setup);
  free.begin();
  free.pass(900);
  EXPECT_EQ(free.logic.phase(), DualPlayerLogic::Phase::Open);
  free.pass(1500);
  EXPECT_EQ(free.battle.player(kBattleSideB).fighters().size(), 4u);
}

TEST(Logic, HeroCardsBringSubstitutes) {
  BattleSetup setup = Played::byHand(4);
  for (const char* id : {"s1", "s2", "s3"}) setup.playerA.substitutes.push_back(fighter(id));
  Played played(setup);
  played.begin();
  const auto spawn = [&](const char* id, int place, int cell) {
    // The place is the window of the hero card, counted from 1, and the id is the hero expected
    // there. Both have to fit: s3 isn't in window 1 yet, so calling it there finds no matching
    // card.
    BattleInput input{"player1", "SpawnUnit", "", place, id};
    input.cell = cell;
    return played.simulator.input(input);
  };
  // A hero can't be called right after the battle has begun, so that the first fighters matter.
  EXPECT_STREQ(spawn("s1", 1, 5).reason, "CoolingDown");
  EXPECT_EQ(played.events<record::HeroCards>("player1").back()->cooldown, 3000);
  played.pass(3000);
  EXPECT_STREQ(spawn("s3", 1, 5).reason, "NoMatchedCard");
  EXPECT_STREQ(spawn("s1", 1, 2).reason, "CellNotAvailable");
  // The sign of the cell is dropped, so -5 means cell 5.
  EXPECT_TRUE(spawn("s1", 1, -5));
  EXPECT_EQ(played.battle.findUnit("s1")->cell(), 5);
  played.pass(1000);
  EXPECT_STREQ(spawn("s2", 2, 6).reason, "CoolingDown");
  EXPECT_TRUE(played.play("s1"));
  // The window that s1 left is filled with the next hero in line. This list counts from 0, unlike
  // the places in the input.
  EXPECT_EQ(played.battle.player(kBattleSideA).heroCards()[0]->id, "s3");
}

TEST(Logic, ExchangedHeroCardsComeAgain) {
  BattleSetup setup = Played::byHand(4);
  setup.playerA.refreshChances = 2;
  for (const char* id : {"s1", "s2", "s3"}) setup.playerA.substitutes.push_back(fighter(id));
  Played played(setup);
  played.begin();
  const auto cards = [&] {
    std::string ids;
    for (const auto& card : played.battle.player(kBattleSideA).heroCards()) ids += card ? card->id : "-";
    return ids;
  };
  const BattleInput others{"player1", "ForceRefresh"};
  EXPECT_EQ(cards(), "s1s2");
  // Exchanged cards go to the end of the line. It is then s3, s1, s2, of which the first two are
  // drawn. After the next exchange it is s2, s3, s1, which gives s2 and s3.
  EXPECT_TRUE(played.simulator.input(others));
  EXPECT_EQ(cards(), "s3s1");
  EXPECT_TRUE(played.simulator.input(others));
  EXPECT_EQ(cards(), "s2s3");
  EXPECT_STREQ(played.simulator.input(others).reason, "NoChances");
}

TEST(Logic, AHeroWhoEntersByACardUsesItsDebutSkill) {
  BattleSetup setup = Played::byHand(4);
  setup.playerA.substitutes = {fighter("s1")};
  setup.playerA.substitutes[0].skills.push_back({"DEBUT", "PLAIN_CARD", SkillKind::Debut});
  Played played(setup);
  played.begin();
  played.pass(3000);
  BattleInput input{"player1", "SpawnUnit", "", 1, "s1"};
  input.cell = 5;
  ASSERT_TRUE(played.simulator.input(input));
  played.pass(3000);
  const auto begun = played.events<record::BeginSkill>("s1");
  ASSERT_FALSE(begun.empty());
  EXPECT_EQ(begun.front()->skill, "DEBUT:main");
}

/// Energy doesn't grow by itself here, so that every change has a reason.
TEST(Logic, CardsAndDeathsChangeEnergy) {
  BattleSetup setup = Played::byHand(2);
  // This replaces the whole energy settings, so the two rewards below have to be set after it.
  for (PlayerSetup* player : {&setup.playerA, &setup.playerB}) player->energy = {.base = 3500, .speedRate = 0};
  setup.playerA.energy.dieRecover = 700;
  setup.playerA.energy.killRecover = 90;
  Played played(setup);
  played.begin();
  const BattlePlayer& player = played.battle.player(kBattleSideA);
  Unit& actor = *played.battle.findUnit("a1");
  const double cost = actor.card(1)->actualCost();
  EXPECT_TRUE(played.play("a1"));
  EXPECT_EQ(player.energy(), 3500 - cost);
  actor.addStatus(Status::Numbed);
  EXPECT_EQ(actor.card(1)->actualCost(), cost + 1000);

  const double before = player.energy();
  // Here a1 is the killer, so its side gets 90 at once. The death of a2 then adds 700, and the
  // last kill brings the total to 2 * 90 + 700 = 880 more than before.
  played.battle.health().applyInstantDeath(&actor, *played.battle.findUnit("b2"));
  EXPECT_EQ(player.energy(), before + 90);
  played.kill("a2");
  played.pass(2000);
  EXPECT_EQ(player.energy(), before + 90 + 700);
  played.battle.health().applyInstantDeath(&actor, *played.battle.findUnit("b1"));
  EXPECT_EQ(player.energy(), before + 2 * 90 + 700);
}

TEST(Logic, TauntingFightersAreTheTarget) {
  Played played(Played::byHand());
  played.begin();
  BattleInput aim{"player1", "SwitchTarget"};
  aim.cell = 5;
  EXPECT_TRUE(played.simulator.input(aim));
  EXPECT_EQ(played.battle.player(kBattleSideA).target()->id(), "b5");
  played.battle.findUnit("b3")->taunt.setBase(1);
  played.battle.findUnit("b6")->taunt.setBase(2);
  // The target changes by itself.
  played.pass(100);
  EXPECT_EQ(played.battle.player(kBattleSideA).target()->id(), "b6");
  EXPECT_EQ(played.events<record::Taunted>("b6").size(), 1u);
  // The input is accepted, yet b6 stays the target because of its higher taunt. A second Taunted
  // event records the attempt.
  EXPECT_TRUE(played.simulator.input(aim));
  EXPECT_EQ(played.battle.player(kBattleSideA).target()->id(), "b6");
  EXPECT_EQ(played.events<record::Taunted>("b6").size(), 2u);
}

TEST(Logic, EndRulesDecideInOrder) {
  // The judges of a rule are asked in turn until one of them sees no tie; if all see one, the
  // battle is a draw. Without a rule side B wins when the time is up. HealthierTeam compares
  // shares, so the loss of b1 doesn't make the rest of its team less healthy. SideDeaths counts
  // only the side it names: a4 and b5 are one death for side B, not two.
  struct {
    const char* name;
    std::vector<VictoryRule> rules;
    std::vector<const char*> die;
    int result;
    const char* reason;
  } const cases[] = {
      {"no rule", {}, {}, kBattleSideB, "TIME_OUT"},
      {"larger team", {{"TimeOut", {"LargerTeam"}}}, {"b1"}, kBattleSideA, "TIME_OUT"},
      {"smaller team", {{"TimeOut", {"!LargerTeam"}}}, {"b1"}, kBattleSideB, "TIME_OUT"},
      {"health is a share", {{"TimeOut", {"HealthierTeam"}}}, {"b1"}, kBattleDraw, "TIME_OUT"},
      {"a tie is a draw", {{"TimeOut", {"LargerTeam"}}}, {}, kBattleDraw, "TIME_OUT"},
      {"the next judge settles it",
       {{"TimeOut", {"LargerTeam", "HealthierTeam", "SideA"}}},
       {},
       kBattleSideA,
       "TIME_OUT"},
      {"key fighters",
       {{"TimeOut", {"SideA"}}, {"KeyUnitsDied", {"SideB"}, {}, "TANK", 2}},
       {"a1", "a2"},
       kBattleSideB,
       "KEY_UNITS_DIED"},
      {"too many lost", {{"SideDeaths", {}, {}, "", 2, kBattleSideB}}, {"b4", "b5"}, kBattleSideA, "DEATHS_OVER_LIMIT"},
      {"one on each side", {{"SideDeaths", {}, {}, "", 2, kBattleSideB}}, {"a4", "b5"}, kBattleSideB, "TIME_OUT"},
  };
  for (const auto& each : cases) {
    BattleSetup setup = Played::byHand();
    setup.victory = each.rules;
    setup.timeLimit = 3000;
    Played played(setup);
    played.begin();
    for (const char* id : each.die) played.kill(id);
    played.pass(4000);
    ASSERT_TRUE(played.simulator.result()) << each.name;
    EXPECT_EQ(played.simulator.result()->result, each.result) << each.name;
    EXPECT_EQ(played.simulator.result()->reason, each.reason) << each.name;
  }
}

TEST(Logic, SealedCardsDontCountForTheOutOfEnergyRule) {
  // The energy that is left after 2000 were spent. Only the card for 3000 could still be played.
  for (const double left : {1500, 3000}) {
    BattleSetup setup = Played::byHand(1);
    // Without growing energy, exactly this rest remains after the card for 2000. With 1500 the
    // card for 1000 would be affordable, but it is sealed, so the battle ends. With 3000 the third
    // card can still be played.
    setup.playerA.energy.base = 2000 + left;
    setup.playerA.energy.speedRate = 0;
    setup.victory = {{.type = "OutOfEnergy"}};
    Played played(setup);
    played.begin();
    const Unit& alone = *played.battle.findUnit("a1");
    BattleInput input{"player1", "ExertSkill", "a1"};
    for (const auto& card : alone.cards) {
      if (card->actualCost() == 1000) ++card->seals;
      if (card->actualCost() == 2000) input.id = card->id;
    }
    // The input has to name the window as well as the card, so this looks for the window that
    // shows the card for 2000.
    for (int window = 1; window <= 3; ++window)
      if (alone.card(window)->id == input.id) input.idx = window;
    ASSERT_TRUE(played.simulator.input(input));
    played.pass(3000);
    EXPECT_EQ(played.simulator.result() ? played.simulator.result()->reason : "goes on",
              left < 3000 ? "OUT_OF_ENERGY" : "goes on");
  }
}

TEST(Logic, InEachTurnFightersWhoDidntActUseTheirRegularAttack) {
  BattleSetup setup = Played::byHand(3);
  setup.mode = "TurnBased";
  setup.roundLimit = 2;
  setup.turnPrepareTime = 3000;
  setup.playerA.energy.base = 1000;
  // Player B has more energy, so he begins.
  setup.playerB.energy.base = 2000;
  // A hundred times the health keeps everybody alive, since a fallen fighter would be missing from
  // the attacks counted below.
  for (PlayerSetup* player : {&setup.playerA, &setup.playerB})
    for (WaveMember& member : player->waves[0].formation) member.fighter.hpMax *= 100;
  Played played(setup);
  played.begin();
  EXPECT_STREQ(played.play("a1").reason, "NotYourTurn");
  EXPECT_EQ(played.battle.player(kBattleSideB).energy(), 6000);
  ASSERT_TRUE(played.play("b1"));
  // The combo of b1, then the regular attacks of the two others.
  played.pass(2500);
  EXPECT_STREQ(played.play("b1").reason, "OpDisabled");
  while (played.events<record::Turn>("player1").empty()) played.simulator.step();
  // The only skill of b1 is the card it played, so it doesn't attack a second time. Fighter b2
  // played none and makes its regular attack.
  EXPECT_EQ(played.events<record::BeginSkill>("b1").size(), 1u);
  EXPECT_EQ(played.events<record::BeginSkill>("b2").size(), 1u);
  EXPECT_EQ(played.battle.player(kBattleSideA).energy(), 7000);
  EXPECT_TRUE(played.simulator.input({"player1", "FinishTurn"}));
  const BattleResult& result = played.simulator.run();
  EXPECT_EQ(result.reason, "ROUNDS_LIMITED");
  EXPECT_EQ(played.events<record::Turn>("player2").size(), 2u);
  // This is one regular attack for each of the two turns, as side B gets no input in its second
  // one.
  EXPECT_EQ(played.events<record::BeginSkill>("b2").size(), 2u);
  EXPECT_EQ(played.events<record::SynE>("player1").back()->speed, 0) << "energy comes with the turn and doesn't grow";
}

TEST(Logic, InterruptingInTheRivalsTurnCostsNothingOfTheOwnOne) {
  BattleSetup setup = Played::byHand(3);
  setup.mode = "TurnBased";
  setup.playerB.substitutes = {fighter("s1")};
  for (PlayerSetup* player : {&setup.playerA, &setup.playerB})
    for (WaveMember& member : player->waves[0].formation) member.fighter.hpMax *= 100;
  Played played(setup);
  played.begin();
  ASSERT_TRUE(played.play("a1"));
  // The interruption happens in the turn of side A. If it counted as the combo of side B's own
  // turn, the card of b1 at the end would be refused.
  ASSERT_TRUE(played.unique("b2"));
  while (played.logic.phase() != DualPlayerLogic::Phase::Open) played.simulator.step();
  ASSERT_TRUE(played.simulator.input({"player1", "FinishTurn"}));
  while (played.events<record::Turn>("player2").empty()) played.simulator.step();
  BattleInput hero{"player2", "SpawnUnit"};
  hero.idx = 1, hero.id = "s1", hero.cell = 4;
  ASSERT_TRUE(played.simulator.input(hero));
  played.pass(1500);
  EXPECT_TRUE(played.play("b1")) << "after a hero has entered, a combo is still possible";
}

}  // namespace
}  // namespace qel
