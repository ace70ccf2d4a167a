#include <gtest/gtest.h>

#include <functional>
#include <set>

#include "qel/battle/core/BuffSystem.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/SkillCards.h"
#include "qel/battle/core/SkillTask.h"
#include "skills/SkillStage.h"

// Rules of the battle, with results that can be checked by hand.

namespace qel {
namespace {

/// Attack 1000 against defence 1000 gives 1000 * 1000 / (1000 + 1000) = 500. A change by half is 250.
TEST(Rules, AttributesChangeDamageByTheFormula) {
  struct {
    const char* what;
    std::function<void(UnitSnapshot& a, UnitSnapshot& d)> given;
    double damage;
    DamageFactor factor = {1, 1, 0};
    double combo = 0;
  } const cases[] = {
      {"plain", [](auto&, auto&) {}, 500},
      {"the skill's own factors", [](auto&, auto&) {}, 2 * 1e6 / 1500 + 10, {0.5, 2, 10}},
      {"in a combo", [](auto&, auto&) {}, 650, {1, 1, 0}, 0.3},
      {"half as strong again", [](auto& a, auto&) { a.atkrate = 1.5; }, 1500 * 1500 / 2500.0},
      {"never weaker than a tenth", [](auto& a, auto&) { a.atkrate = 0; }, 100 * 100 / 1100.0},
      {"the target weakens attacks", [](auto&, auto& d) { d.atkweaken = 0.5; }, 500 * 500 / 1500.0},
      {"or takes something off", [](auto&, auto& d) { d.atkdec = 200; }, 800 * 800 / 1800.0},
      {"half the defence", [](auto&, auto& d) { d.defrate = 0.5; }, 1e6 / 1500},
      {"passed by half", [](auto& a, auto&) { a.defweaken = 0.5; }, 1e6 / 1500},
      {"less 500", [](auto& a, auto&) { a.defdec = 500; }, 1e6 / 1500},
      {"no less than none", [](auto& a, auto&) { a.defdec = 5000; }, 1000},
      {"plus 100 on every blow", [](auto& a, auto&) { a.hurtval = 100; }, 600},
      {"plus 100 on this kind", [](auto& a, auto&) { a.skillhurtval[SkillKind::Card2] = 100; }, 600},
      {"not on another", [](auto& a, auto&) { a.skillhurtval[SkillKind::Card1] = 100; }, 500},
      {"a fifth more", [](auto& a, auto&) { a.hurtrate = 0.2; }, 600},
      {"of this kind", [](auto& a, auto&) { a.skillhurt[SkillKind::Card2] = 0.2; }, 600},
      {"a fifth less", [](auto&, auto& d) { d.unhurtrate = 0.2; }, 400},
      {"against this kind", [](auto&, auto& d) { d.skillunhurt[SkillKind::Card2] = 0.2; }, 400},
      {"both together", [](auto& a, auto& d) { a.hurtrate = 0.5, d.unhurtrate = 0.2; }, 650},
      {"whoever is nearly beaten is slain",
       [](auto& a, auto& d) { a.slaythreshold = 0.3, a.slayfactor = 0.4, d.hpRatio = 0.3; }, 700},
      {"not a healthy one", [](auto& a, auto& d) { a.slaythreshold = 0.3, a.slayfactor = 0.4, d.hpRatio = 0.31; }, 500},
      {"with one's back to the wall",
       [](auto& a, auto&) { a.fatalthreshold = 0.3, a.fatalfactor = 0.4, a.hpRatio = 0.2; }, 700},
      {"for health that is lost", [](auto& a, auto&) { a.unyieldfactor = 0.5, a.hpRatio = 0.6; }, 600},
      {"for two who fell", [](auto& a, auto&) { a.fallenTeammates = 2; }, 700},
      {"behind a guard", [](auto&, auto& d) { d.covered = true; }, 375},
      {"against guards",
       [](auto& a, auto&) {
         a.co_hurtrate = {{"TANK", 0.2}, {"DPS", 3}};
       },
       600},
      {"of guards",
       [](auto&, auto& d) {
         d.co_unhurtrate = {{"TANK", 0.2}, {"DPS", 3}};
       },
       400},
      {"critical", [](auto& a, auto&) { a.critrate = 1; }, 1000},
      {"and harder", [](auto& a, auto&) { a.critrate = 1, a.critstrg = 0.5; }, 1250},
      {"unless the target prevents it", [](auto& a, auto& d) { a.critrate = d.uncritrate = 1; }, 500},
      {"critical against guards only",
       [](auto& a, auto&) {
         a.co_critrate = {{"TANK", 1}};
       },
       1000},
  };
  SkillStage stage;
  UnitData tank = SkillStage::fighter("H999");
  tank.values.def = 1000;
  tank.tags = {"TANK"};
  const UnitSnapshot attacker(stage.enter(kBattleSideA, 1, tank)), target(stage.enter(kBattleSideB, 1, tank));
  for (const auto& one : cases) {
    UnitSnapshot a = attacker, d = target;
    one.given(a, d);
    EXPECT_NEAR(evalDamage(a, d, one.factor, SkillKind::Card2, one.combo, stage.battle.random).value, one.damage, 1e-6)
        << one.what;
  }
}

/// A hit of 1000 on a fighter with 10,000 of 100,000 health left.
TEST(Rules, HitsCostHealthAfterShieldsAndMayHealTheAttacker) {
  struct {
    const char* what;
    std::function<void(Unit& attacker, Unit& target)> given;
    double left, shield = 0, attacker = 50000, hit = 1000.9;
  } const cases[] = {
      {"plain", [](Unit&, Unit&) {}, 9000},
      {"shields go first, the oldest before the others",
       [](Unit&, Unit& target) {
         target.health.shields = {{1, 300}, {2, 900}};
       },
       10000, 200},
      {"a laminated one feels nothing", [](Unit&, Unit& target) { target.addStatus(Status::DamageImmunity); }, 10000},
      {"a tenth comes back as health", [](Unit& a, Unit&) { a.attributes.absorption.setBase(0.1); }, 9000, 0, 50100},
      {"never more than half", [](Unit& a, Unit&) { a.attributes.absorption.setBase(3); }, 9000, 0, 50500},
      {"nor more than there is room for",
       [](Unit& a, Unit&) {
         a.attributes.absorption.setBase(0.1);
         a.health.hp = a.health.maximum() - 30;
       },
       9000, 0, 100000},
      {"a tenth hits back", [](Unit&, Unit& d) { d.attributes.reflection.setBase(0.1); }, 9000, 0, 49900},
      {"the last blow leaves 1 to whoever has a life more",
       [](Unit&, Unit& target) {
         target.health.hp = 500;
         target.health.lives = {{1, 1}};
       },
       1},
      {"even a stroke counts", [](Unit&, Unit&) {}, 9999, 0, 50000, 0.4},
      {"the dead stay dead", [](Unit&, Unit& target) { target.health.hp = 0; }, 0},
  };
  for (const auto& one : cases) {
    SkillStage stage;
    Unit& attacker = stage.enter(kBattleSideA, 1);
    Unit& target = stage.enter(kBattleSideB, 1);
    attacker.health.hp = 50000;
    target.health.hp = 10000;
    one.given(attacker, target);
    stage.battle.health().applyDamage(&attacker, target, {one.hit});
    EXPECT_EQ(target.health.hp, one.left) << one.what;
    EXPECT_EQ(target.health.shield(), one.shield) << one.what;
    EXPECT_EQ(attacker.health.hp, one.attacker) << one.what;
  }
}

/// No card is missing for long: each of the three is dealt once before any comes again.
TEST(Rules, EachCardIsDealtOnceBeforeAnyComesAgain) {
  SkillStage stage;
  UnitData hero = SkillStage::fighter("H999");
  for (const SkillKind kind : {SkillKind::Card1, SkillKind::Card2, SkillKind::Card3})
    hero.skills.push_back({skillKindName(kind), "PLAIN_CARD", kind});
  Unit& unit = stage.enter(kBattleSideA, 1, hero);
  // Four more fighters. On a field with five, each has only one card.
  for (const int cell : {2, 3, 4, 5}) stage.enter(kBattleSideA, cell);
  for (int round = 0; round < 5; ++round) {
    std::set<std::string> seen;
    for (int i = 0; i < 3; ++i) {
      dealSkillCards(stage.battle, unit.owner());
      seen.insert(unit.card(1)->skill.id);
      unit.card(1)->status = CardStatus::Used;
    }
    EXPECT_EQ(seen.size(), 3u);
  }
}

/// Events that fill rage, with rules that give 100 each. Where an event measures something, x is 100 and y is 10.
TEST(Rules, EventsGiveRageByTheFightersRules) {
  const auto rage = [](const char* rule, std::vector<double> factors, const std::function<void(SkillStage&)>& happens) {
    SkillStage stage;
    UnitData hero = SkillStage::fighter("H999");
    hero.rageRules = {{rule, std::move(factors)}};
    Unit& unit = stage.enter(kBattleSideA, 1, hero);
    stage.enter(kBattleSideA, 2);
    stage.enter(kBattleSideB, 1);
    stage.enter(kBattleSideB, 2);
    happens(stage);
    stage.battle.formation().processExcludingFighters();
    return unit.rage.points();
  };
  const auto unit = [](SkillStage& stage, const char* id) -> Unit& { return *stage.battle.findUnit(id); };
  const auto fell = [&](const char* who, Unit* by(SkillStage&)) {
    return [=](SkillStage& stage) { stage.battle.health().applyInstantDeath(by(stage), unit(stage, who)); };
  };
  constexpr auto self = [](SkillStage& stage) { return stage.battle.findUnit("a1"); };
  constexpr auto friendly = [](SkillStage& stage) { return stage.battle.findUnit("a2"); };
  EXPECT_EQ(rage("killing", {100}, fell("b1", self)), 100);
  EXPECT_EQ(rage("killing", {100}, fell("b1", friendly)), 0);
  EXPECT_EQ(rage("killing", {100}, fell("a2", self)), 0) << "nobody is praised for a friend's fall";
  EXPECT_EQ(rage("enemyDead", {100}, fell("b1", friendly)), 100);
  EXPECT_EQ(rage("friendDead", {100}, fell("a2", self)), 100);
  EXPECT_EQ(rage("injured", {0, 1000},
                 [&](SkillStage& stage) { stage.battle.health().applyDamage(nullptr, unit(stage, "a1"), {25000}); }),
            250);
  const auto acts = [&](SkillKind kind) {
    return [&, kind](SkillStage& stage) {
      SkillUse use;
      use.target = &unit(stage, "b1");
      use.actcnt = 3;
      startSkillTask(
          stage.battle,
          kind == SkillKind::Regular ? SkillTask::regular(unit(stage, "a1")) : SkillTask::unique(unit(stage, "a1")),
          use, {});
      stage.pass(5000);
    };
  };
  EXPECT_EQ(rage("afterSkill", {0, 100, 10}, acts(SkillKind::Regular)), 130) << "1 point, third in the combo";
  EXPECT_EQ(rage("afterSkill", {0, 100, 10}, acts(SkillKind::Unique)), 30) << "a showpiece costs no points";
  EXPECT_EQ(rage("hurtInSkill", {0, 100}, acts(SkillKind::Regular)), 100) << "one was struck";
}

/// Passive skills react to every kind of skill, before and after it.
TEST(Rules, PassiveSkillsReactBeforeAndAfterEachKindOfSkill) {
  static std::vector<std::string> heard;
  heard.clear();
  static const bool defined = [] {
    SkillIndex& skills = SkillIndex::shared();
    const auto hears = [&](const char* name, Trigger trigger) {
      skills.passive(name, trigger, [name](Reaction& run) {
        heard.push_back(name + std::string(run.event.actor ? " " + run.event.actor->id() : ""));
      });
    };
    hears("BEFORE_CARD", Trigger::BeforeCardSkill);
    hears("AFTER_CARD", Trigger::AfterCardSkill);
    hears("BEFORE_UNIQUE", Trigger::BeforeUniqueSkill);
    hears("AFTER_UNIQUE", Trigger::AfterUniqueSkill);
    hears("BEFORE_DEBUT", Trigger::BeforeDebutSkill);
    hears("AFTER_DEBUT", Trigger::AfterDebutSkill);
    hears("BEFORE_REGULAR", Trigger::BeforeRegularSkill);
    hears("AFTER_REGULAR", Trigger::AfterRegularSkill);
    return true;
  }();
  ASSERT_TRUE(defined);
  SkillStage stage;
  UnitData listener = SkillStage::fighter("H999");
  for (const char* name : {"BEFORE_CARD", "AFTER_CARD", "BEFORE_UNIQUE", "AFTER_UNIQUE", "BEFORE_DEBUT", "AFTER_DEBUT",
                           "BEFORE_REGULAR", "AFTER_REGULAR"})
    listener.skills.push_back({name, name, SkillKind::Passive});
  stage.enter(kBattleSideB, 1, listener);
  Unit& actor = stage.enter(kBattleSideA, 1);
  for (const SkillKind kind : {SkillKind::Card2, SkillKind::Unique, SkillKind::Debut, SkillKind::Regular}) {
    startSkillTask(stage.battle, SkillTask::startedBySkill(actor, kind), {}, {});
    stage.pass(5000);
  }
  EXPECT_EQ(heard,
            (std::vector<std::string>{"BEFORE_CARD a1", "AFTER_CARD a1", "BEFORE_UNIQUE a1", "AFTER_UNIQUE a1",
                                      "BEFORE_DEBUT a1", "AFTER_DEBUT a1", "BEFORE_REGULAR a1", "AFTER_REGULAR a1"}));
}

}  // namespace
}  // namespace qel
