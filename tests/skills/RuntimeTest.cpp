/*
 * Registers small skills and effects while the tests run, gives them to fighters on a stage and
 * lets time pass to see how the battle handles them. Each registration goes into the shared index
 * under a fresh name, and that name links the reaction to its fighter. The tests cover changes
 * made in the middle of something: a buff removed by its own damage, a skill started by a
 * reaction, a fighter leaving, and effects that must wait.
 */
#include <gtest/gtest.h>

#include "qel/battle/core/BuffSystem.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/skill/SkillKit.h"
#include "skills/SkillStage.h"

// Rules that hold for every skill, tested with skills that exist only here.

namespace qel {
namespace {

/// A name that no other skill has.
std::string unused(const char* what) {
  // One count serves every kind of name, so TEST_Passive1 may be followed by TEST_Effect2.
  static int count = 0;
  return std::string("TEST_") + what + std::to_string(++count);
}
// The entry is not removed after the test, so a reaction that captures locals must run only while
// they live.
std::string reacts(Trigger trigger, React react) {
  const std::string name = unused("Passive");
  SkillIndex::shared().passive(name, trigger, react);
  return name;
}
SkillData skill(const std::string& proto, SkillKind kind) {
  SkillData skill;
  skill.id = skill.proto = proto;
  skill.kind = kind;
  return skill;
}

TEST(SkillRuntime, AFighterWhoBurnsToDeathMayRemoveTheBurningBuff) {
  SkillStage stage;
  UnitData hero = SkillStage::fighter("H999");
  // Less than one burn of 100, so the first one kills and the reaction removes the buff while its
  // own effect is at work.
  hero.hp = 50;
  Unit& burning =
      stage.enterWith(reacts(Trigger::SelfWillDie, [](Reaction& run) { run.dispelBuff(run.actor, "BURNING"); }), hero,
                      SkillKind::Passive);
  BuffEffects effects;
  effects.push_back(periodHPDamage("BURNING", 100, 1000));
  // It lasts 9000 but only 5000 pass, so an empty list cannot mean that the buff ran out.
  stage.battle.buffs().apply(burning, {.duration = 9000, .tags = {"BURNING"}}, std::move(effects), nullptr);
  stage.pass(5000);
  EXPECT_TRUE(burning.dying);
  EXPECT_TRUE(burning.buffs.buffs.empty());
}

TEST(SkillRuntime, AReactionMayUseASkillOfItsFighter) {
  SkillStage stage;
  std::vector<std::string> told;
  Unit& target = stage.enter(kBattleSideB, 2);
  // The word is copied because it is gone when tells returns; the reaction runs later.
  const auto tells = [&](Trigger trigger, const char* word) {
    return skill(reacts(trigger,
                        [&, word](Reaction& run) {
                          // The event has the target, although the caller has named none.
                          EXPECT_EQ(run.event.target, &target);
                          const Reaction::HurtSum hurts = run.sumSkillHurts(!teammatesOf(run.actor.side()));
                          told.push_back(word + std::to_string(static_cast<int>(hurts.eft)) + "," +
                                         std::to_string(hurts.deadly));
                        }),
                 SkillKind::Passive);
  };
  UnitData hero = SkillStage::fighter("H999");
  hero.skills = {skill("PLAIN_CARD", SkillKind::Card2), tells(Trigger::BeforeCardSkill, "before "),
                 tells(Trigger::AfterCardSkill, "after ")};
  target.health.hp = 2000;
  Unit& actor = stage.enterWith(
      reacts(Trigger::UnitsDied, [](Reaction& run) { run.execActiveSkill(run.actor, SkillKind::Card2); }), hero,
      SkillKind::Passive);
  const std::vector<Unit*> nobody;
  TriggerData died;
  died.units = &nobody;
  stage.battle.skills().trigger(Trigger::UnitsDied, died);
  // The skill has started inside the trigger but is not over, so its fighter cannot act yet.
  EXPECT_STREQ(actor.canAct().reason, "ActorIsBusy");
  stage.pass(5000);
  EXPECT_TRUE(actor.canAct());
  EXPECT_EQ(told, (std::vector<std::string>{"before 0,0", "after 2000,1"}));
}

TEST(SkillRuntime, AFighterWhoHasLeftReactsNoMore) {
  SkillStage stage;
  int answers = 0;
  Unit& leaving = stage.enterWith(reacts(Trigger::UnitsEnter, [&](Reaction&) { ++answers; }),
                                  SkillStage::fighter("H999"), SkillKind::Passive);
  // The fighter's own entry counts, which proves that the reaction works before it has to stay
  // silent.
  EXPECT_EQ(answers, 1);
  stage.battle.formation().excludeDyingFighter(leaving);
  stage.battle.formation().processExcludingFighters();
  stage.enter(kBattleSideB, 2);
  EXPECT_EQ(answers, 1);
}

TEST(SkillRuntime, AFighterRunsOneSynchronizedEffectAtATime) {
  SkillStage stage;
  std::vector<double> moments;
  const std::string name = unused("Effect");
  SkillIndex::shared()
      .effect(name,
              [&moments](qel::Run& run) -> Steps {
                // Noted before the wait, so these are starting times.
                moments.push_back(run.battleTime());
                co_await run.after(500);
              })
      .synchronized();
  Unit& first = stage.enter(kBattleSideA, 1);
  Unit& other = stage.enter(kBattleSideA, 2);
  // The first fighter's three runs start at 0, 500 and 1000, while the other's starts at 0 without
  // waiting for them.
  for (Unit* unit : {&first, &first, &other, &first}) stage.battle.skills().runEffect(name, {}, *unit);
  stage.pass(2000);
  EXPECT_EQ(moments, (std::vector<double>{0, 0, 500, 1000}));
}

}  // namespace
}  // namespace qel
