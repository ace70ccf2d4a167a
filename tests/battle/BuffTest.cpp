/*
 * Checks how buffs begin, change their target, and end by time, by counted events, by dispelling
 * or by replacement. The fixture steps a battle without any AI to frame 150, and the tests then
 * apply buffs and damage directly through the battle's systems, so that nothing else interferes
 * with the numbers. Time moves only when a test calls pass(), and effects are read from
 * attributes, health and status, or from the events on a unit's timeline.
 */
#include <gtest/gtest.h>

#include "battle/Teams.h"
#include "qel/battle/core/BattleContext.h"
#include "qel/battle/core/BattlePlayer.h"
#include "qel/battle/core/BuffEffects.h"
#include "qel/battle/core/BuffSystem.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/Unit.h"

namespace qel {
namespace {

/// Two fighters on each side, who do nothing by themselves.
class Buffs : public testing::Test {
 protected:
  static BattleSetup quiet() {
    BattleSetup setup = battleOf(2);
    setup.playerA.ai = setup.playerB.ai = {};
    return setup;
  }
  // Returns a reference into the simulator, which therefore has to outlive it.
  static BattleContext& begun(BattleSimulator& simulator) {
    while (simulator.frame() < 150) simulator.step();
    return simulator.battle();
  }
  Buffs() : simulator(quiet(), {1, 1}), battle(begun(simulator)) {}

  void pass(double millis) {
    // The tolerance of one millisecond absorbs rounding in the clock. At 30 frames a second,
    // pass(1100) is 33 steps, and a clock at 1099.999 would otherwise cost one more.
    for (const double end = battle.time() + millis; battle.time() + 1 < end;) simulator.step();
  }
  // The source is the enemy, which matters for protection. The result is null when the buff is
  // refused.
  std::shared_ptr<Buff> give(Unit& unit, BuffConfig config, std::string_view attribute = "+atkrate",
                             double value = 0.2) {
    return battle.buffs().apply(unit, config, only(effect::numericEffect(attribute, value)), &enemy, 7);
  }
  static BuffEffects only(effect::Effect effect) {
    BuffEffects effects;
    // The effect is moved in, because a braced list would have to copy it.
    effects.push_back(std::move(effect));
    return effects;
  }
  // Counts the events of type E since the battle began, not since the last check.
  template <class E>
  int count(const Unit& unit) const {
    int count = 0;
    for (const RecordedEvent& event : unit.timeline->events) count += event.as<E>() != nullptr;
    return count;
  }

  // The order of these members matters: battle refers into simulator, and the units are looked up
  // in battle.
  BattleSimulator simulator;
  BattleContext& battle;
  Unit& unit = *battle.findUnit("a1");
  Unit& friendly = *battle.findUnit("a2");
  Unit& enemy = *battle.findUnit("b1");
};

TEST_F(Buffs, EndAfterTheirDurationAndUndoTheirEffects) {
  give(unit, {.duration = 3000});
  give(unit, {.duration = 1000}, "-atkrate", 0.5);
  // Both buffs add to the base: 1 + 0.2 - 0.5. When the shorter one ends, only its own -0.5 is
  // taken back, which leaves 1.2.
  EXPECT_DOUBLE_EQ(unit.attributes.atkrate.value(), 0.7);
  pass(1100);
  EXPECT_EQ(unit.attributes.atkrate.value(), 1.2);
  pass(2000);
  EXPECT_EQ(unit.attributes.atkrate.value(), 1);
  EXPECT_EQ(count<record::AddBuff>(unit), 2);
  EXPECT_EQ(count<record::ClrBuff>(unit), 2);
}

TEST_F(Buffs, EndAfterTheNumberOfEventsThatTheirFilterCounts) {
  const auto ofEnemy = [](const CountedEvent& event) { return event.side == kBattleSideB; };
  give(unit, {.duration = 60000, .times = {2, CountedEvent::EndCombo, ofEnemy}});
  // Only the last of these events counts: the first is from the wrong side, and the second is of
  // the wrong kind. The buff then has one of its two events left, and its long duration can't end
  // it first.
  for (const CountedEvent& event : {CountedEvent{CountedEvent::EndCombo, kBattleSideA},
                                    {CountedEvent::Acted, kBattleSideB},
                                    {CountedEvent::EndCombo, kBattleSideB}})
    battle.buffs().countEvent(event);
  EXPECT_EQ(unit.buffs.buffs.size(), 1u);
  battle.buffs().countEvent({CountedEvent::EndCombo, kBattleSideB});
  EXPECT_TRUE(unit.buffs.buffs.empty());
}

TEST_F(Buffs, OfOneGroupEndTogetherWithTheLongest) {
  give(unit, {.duration = 1000, .group = "G", .tags = {"SHORT"}});
  give(unit, {.duration = 4000, .group = "G", .tags = {"LONG"}});
  pass(2000);
  EXPECT_EQ(unit.buffs.buffs.size(), 2u);
  // Dispelling the long buff doesn't shorten the other one. It is still there after 3000 ms
  // although its own duration was 1000, and it goes when the group's 4000 are over.
  EXPECT_EQ(battle.buffs().dispel(unit, "LONG"), 1);
  pass(1000);
  EXPECT_EQ(unit.buffs.buffs.size(), 1u);
  pass(1200);
  EXPECT_TRUE(unit.buffs.buffs.empty());

  // Once a group has no buffs any more, durations of earlier buffs don't count for new ones.
  give(unit, {.duration = 5000, .group = "G", .tags = {"LONG"}});
  battle.buffs().dispel(unit, "LONG");
  give(unit, {.duration = 500, .group = "G"});
  pass(600);
  EXPECT_TRUE(unit.buffs.buffs.empty());
}

TEST_F(Buffs, CanRestartTheirDuration) {
  for (const char* group : {"", "G"}) {
    SCOPED_TRACE(group);
    give(unit, {.duration = 1000, .group = group, .tags = {"NUMB"}});
    pass(600);
    // The restart at 600 ms moves the end from 1000 to 1600, so the buff is there at 1300 and gone
    // at 1700. This is tried with and without a group, as buffs of a group share their end.
    battle.buffs().restartTiming(unit, "NUMB");
    pass(700);
    EXPECT_EQ(unit.buffs.buffs.size(), 1u);
    pass(400);
    EXPECT_TRUE(unit.buffs.buffs.empty());
  }
}

TEST_F(Buffs, ReplaceTheOldestOfTheirGroupBeyondItsLimit) {
  const auto first = give(unit, {.group = "G", .limit = 2});
  give(unit, {.group = "G", .limit = 2});
  give(unit, {.group = "G", .limit = 2});
  // The pointer held here keeps the replaced buff readable after it has left the unit. Two buffs
  // of 0.2 remain, hence 1.4.
  EXPECT_FALSE(first->active);
  EXPECT_EQ(unit.buffs.buffs.size(), 2u);
  EXPECT_EQ(unit.attributes.atkrate.value(), 1.4);
  // The new buff is recorded before the removal of the one it replaces.
  EXPECT_EQ(unit.timeline->events.back().name(), "ClrBuff");
}

/// A buff effect that gives its target 20 buffs of other groups when it ends.
struct GivesBuffsAtItsEnd : BuffEffect {
  std::unique_ptr<BuffEffect> clone() const override { return std::make_unique<GivesBuffsAtItsEnd>(); }
  record::EffectDetail take(BattleContext&, Buff&) override { return {}; }
  record::EffectDetail cancel(BattleContext& battle, Buff& buff) override {
    // Each buff gets a group of its own, so none pushes out another. The unit's buffs thus grow by
    // 20 while one of them is being removed.
    for (int number = 0; number < 20; ++number) {
      BuffEffects effects;
      effects.push_back(effect::numericEffect("+atkrate", 0.01));
      battle.buffs().apply(buff.target, {.group = "heir" + std::to_string(number)}, std::move(effects), nullptr);
    }
    return {};
  }
};

TEST_F(Buffs, CanGiveNewBuffsWhenTheyEnd) {
  const auto give = [&] {
    battle.buffs().apply(unit, {.group = "G", .limit = 1}, only(std::make_unique<GivesBuffsAtItsEnd>()), nullptr);
  };
  give();
  // The second buff replaces the first one.
  give();
  // These are the second buff and the 20 that the first one left behind, which add 20 * 0.01 to
  // the attack rate.
  EXPECT_EQ(unit.buffs.buffs.size(), 21u);
  EXPECT_NEAR(unit.attributes.atkrate.value(), 1.2, 1e-9);
  // When a fighter leaves the field, ending buffs give nothing any more.
  battle.buffs().cleanup(unit);
  EXPECT_TRUE(unit.buffs.buffs.empty());
  EXPECT_NEAR(unit.attributes.atkrate.value(), 1, 1e-9);
}

TEST_F(Buffs, AreRefusedByImmuneAndByProtectedFighters) {
  battle.buffs().apply(unit, {}, only(effect::immuneEffect("POISON")), &unit);
  EXPECT_FALSE(give(unit, {.tags = {"DEBUFF", "POISON"}}));
  // Immunity against one tag lets other debuffs through. The immunity itself was the first buff,
  // so this one is the second.
  const auto next = give(unit, {.tags = {"DEBUFF"}});
  // The refused buff has used up no id.
  EXPECT_EQ(next->id, "b2");

  unit.addStatus(Status::Protege);
  // Being protected needs both sides of the pair: without a protector on the field the debuff
  // still lands. Once there is one, debuffs are refused but buffs are not, and the single refusal
  // is recorded for both fighters.
  EXPECT_TRUE(give(unit, {.tags = {"DEBUFF"}}));
  friendly.addStatus(Status::Protector);
  EXPECT_FALSE(give(unit, {.tags = {"DEBUFF"}}));
  EXPECT_TRUE(give(unit, {.tags = {"BUFF"}}));
  EXPECT_EQ(count<record::Protege>(unit), 1);
  EXPECT_EQ(count<record::Protector>(friendly), 1);
  enemy.addStatus(Status::IgnoreProtect);
  EXPECT_TRUE(give(unit, {.tags = {"DEBUFF"}}));
}

TEST_F(Buffs, ChangeTheirTargetUntilTheyEnd) {
  const auto apply = [&](effect::Effect effect, double duration) {
    battle.buffs().apply(unit, {.duration = duration, .tags = {"X"}}, only(std::move(effect)), &enemy);
  };
  const double health = unit.health.hp;
  // The damage comes after 1000, 2000 and 3000 ms, so a duration of 3500 gives three times 100.
  // The healing below works the same way and returns 150.
  apply(effect::periodHPDamage("BURNING", 100, 1000), 3500);
  pass(3600);
  EXPECT_EQ(unit.health.hp, health - 300);
  apply(effect::periodHPRecover("HEAL", 50, 1000), 3500);
  pass(3600);
  EXPECT_EQ(unit.health.hp, health - 150);

  // Of the 600 damage exactly 100 reaches health, so the fraction of the shield saves nothing.
  apply(effect::shieldEffect(500.9), 1000);
  battle.health().applyDamage(&enemy, unit, {600});
  EXPECT_EQ(unit.health.hp, health - 250);

  // When the maximum changes, health keeps its share of it.
  apply(effect::numericEffect("+maxHpRate", 1), 1000);
  EXPECT_NEAR(unit.health.hp, 2 * (health - 250), 1);
  pass(1100);
  EXPECT_NEAR(unit.health.hp, health - 250, 1);

  apply(effect::damageImmunity(), 1000);
  EXPECT_EQ(battle.health().applyDamage(&enemy, unit, {600}).eft, 0);
  // The immunity has to go first, or it would stop the hits before an extra life is needed.
  battle.buffs().dispel(unit, "X");
  // Two lives cover the two skills 7 and 8, however their hits alternate, because a skill that has
  // already cost a life costs no second one. Skill 9 finds no life left.
  apply(effect::neverDie(2), 1000);
  // Skills of a side overlap.
  for (const RunId skill : {7, 7, 8, 7, 8})
    EXPECT_FALSE(battle.health().applyDamage(&enemy, unit, {1e9}, skill).deadly) << "one life saves from a whole skill";
  EXPECT_EQ(unit.health.hp, 1);
  EXPECT_TRUE(battle.health().applyDamage(&enemy, unit, {1e9}, 9).deadly);
}

TEST_F(Buffs, OneExtraLifeSavesFromAllThatAnEnemyReflectsOfASkill) {
  battle.buffs().apply(unit, {}, only(effect::neverDie(1)), &unit);
  battle.buffs().apply(enemy, {}, only(effect::numericEffect("+reflection", 0.5)), &enemy);
  // The enemy needs enough health to survive three hits of 1e7. Half of each comes back and would
  // kill the unit, so its one life covers both hits of skill 7 but not skill 8.
  enemy.health.maxHp.setBase(1e9);
  enemy.health.hp = 1e9;
  for (const auto& [skill, survives] : {std::pair(7, true), std::pair(7, true), std::pair(8, false)}) {
    battle.health().applyDamage(&unit, enemy, {1e7}, skill);
    EXPECT_EQ(unit.isAlive(), survives);
  }
}

TEST_F(Buffs, KeepTheirShieldsAndExtraLivesApart) {
  const auto apply = [&](effect::Effect effect, double duration) {
    battle.buffs().apply(unit, {.duration = duration}, only(std::move(effect)), &enemy);
  };
  apply(effect::shieldEffect(1000), 1000);
  // All shields together are limited to 1500, so this one adds only 500.
  apply(effect::shieldEffect(1000, 1500), 5000);
  EXPECT_EQ(unit.health.shield(), 1500);
  pass(1100);
  // Each buff takes back only what it added itself: the first one its 1000, while the 500 of the
  // second stay.
  EXPECT_EQ(unit.health.shield(), 500);

  apply(effect::neverDie(1), 1000);
  apply(effect::neverDie(3), 5000);
  // The first hit uses up the extra life of the first buff, the second hit one of the other buff.
  for (int hit = 0; hit < 2; ++hit) battle.health().applyDamage(&enemy, unit, {1e9});
  pass(1100);
  // Hits without a skill cost one life each, unlike hits of the same skill. The first buff ends
  // with nothing left to take back, and the second has two of its three lives.
  EXPECT_EQ(unit.health.extraLives(), 2);
  battle.health().applyInstantDeath(&enemy, unit);
  EXPECT_TRUE(unit.isAlive()) << "instant death uses up an extra life, too";
  EXPECT_EQ(unit.health.extraLives(), 1);
}

TEST_F(Buffs, ReviveAFighterOnceAndEndWhenItFalls) {
  Unit& other = *battle.findUnit("a2");
  for (Unit* each : {&unit, &other}) battle.buffs().apply(*each, {}, only(effect::revivalEffect(0, 0.5)), each);
  give(unit, {});
  // Rage is set to a value other than zero so that its reset by the revival can be seen.
  unit.rage.setPoints(500);
  // Both fall before the next step, so their revivals are due together.
  for (Unit* each : {&unit, &other}) battle.health().applyDamage(&enemy, *each, {1e9});
  pass(100);
  EXPECT_TRUE(unit.isAlive());
  EXPECT_TRUE(other.isAlive()) << "fighters who fall at the same moment both revive";
  EXPECT_EQ(unit.rage.points(), 0);
  EXPECT_NEAR(unit.health.ratio(), 0.5, 0.001);
  EXPECT_TRUE(unit.buffs.buffs.empty());
  EXPECT_EQ(unit.attributes.atkrate.value(), 1);
  EXPECT_FALSE(unit.hasStatus(Status::Revivable));
  EXPECT_TRUE(give(unit, {})) << "a revived fighter can get new buffs";
  // A fighter is revived only once in a battle, even when several buffs could do it.
  battle.buffs().apply(unit, {}, only(effect::revivalEffect(0, 0.5)), &unit);
  battle.health().applyDamage(&enemy, unit, {1e9});
  pass(100);
  EXPECT_FALSE(unit.onField());
  // The unit fell twice, but the fall that it was revived from is not recorded as a death.
  EXPECT_EQ(count<record::Die>(unit), 1);
}

TEST_F(Buffs, CanSealOneCardAndRecordWhich) {
  SkillCard& card = *unit.cards.front();
  // The second effect chooses no card, so it seals none and records nothing.
  for (SkillCard* chosen : {&card, static_cast<SkillCard*>(nullptr)})
    battle.buffs().apply(unit, {.duration = 1000},
                         only(effect::sealCardEffect([chosen](const Unit&) { return chosen; })), &enemy);
  EXPECT_STREQ(card.checkAvailability().reason, "CardSealed");
  EXPECT_TRUE(unit.hasStatus(Status::CardSealed));
  pass(1100);
  EXPECT_FALSE(card.isSealed());
  EXPECT_FALSE(unit.hasStatus(Status::CardSealed));
  std::vector<std::string> recorded;
  // Each event is tried as both types, and the one that doesn't fit arrives here as null. The buff
  // that seals no card adds no entry at all, so the list has only the card's sealing and its
  // release.
  const auto addCards = [&recorded](const auto* buff) {
    if (!buff) return;
    for (const record::EffectDetail& effect : buff->eft) recorded.push_back(effect.card);
  };
  for (const RecordedEvent& event : unit.timeline->events)
    addCards(event.as<record::AddBuff>()), addCards(event.as<record::ClrBuff>());
  EXPECT_EQ(recorded, (std::vector{card.id, card.id}));
}

TEST_F(Buffs, AnUnDeadRateSavesAFighterOnceWithoutABuff) {
  BattleSetup setup = quiet();
  setup.playerA.waves[0].formation[0].fighter.unDeadRate = 1;
  // A battle of its own is needed, because the rate has to be in the setup before the battle is
  // built.
  BattleSimulator other(setup, {1, 1});
  Unit& saved = *begun(other).findUnit("a1");
  for (const auto& [skill, survives] : {std::pair(7, true), std::pair(7, true), std::pair(8, false)}) {
    other.battle().health().applyDamage(nullptr, saved, {1e9}, skill);
    EXPECT_EQ(saved.isAlive(), survives) << "it works only once in a battle, but for all hits of a skill";
  }
}

TEST_F(Buffs, OnAPlayerChangeHowFastEnergyGrows) {
  BattlePlayer& player = unit.owner();
  const double speed = player.energySpeed();
  BuffEffects effects;
  effects.push_back(effect::offsetEnergySpeedRate(-0.2));
  effects.push_back(effect::offsetEnergyGrowthRate(0.5));
  battle.buffs().apply(player, {.duration = 1000}, std::move(effects), &unit);
  EXPECT_DOUBLE_EQ(player.energySpeed(), speed * 0.8);
  player.setEnergy(1000);
  player.gainEnergy(1000);
  // The gain of 1000 is raised by half, while the 1000 set directly before is not. No time passes
  // in between, so growth can't blur the sum.
  EXPECT_EQ(player.energy(), 2500);
  pass(1100);
  EXPECT_EQ(player.energySpeed(), speed);
}

}  // namespace
}  // namespace qel
