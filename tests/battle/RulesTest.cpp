/*
 * Checks damage, shields, cards, rage and passive skills one rule at a time, without a whole
 * battle. The damage formula is evaluated on snapshots of two fighters, while the other tests let
 * units on a SkillStage take hits, get cards or use skills and then look at what has changed.
 * Where one case could disturb the next, each gets a stage of its own. Skills need time to run, so
 * a test that starts one lets time pass before it looks at the result.
 */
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

/// Attack 1000 against defence 1000 gives 1000 * 1000 / (1000 + 1000) = 500.
TEST(Rules, AttributesChangeDamageByTheFormula) {
  // Shares of more and less damage are summed before they are applied: 50% more and 20% less give
  // 500 * (1 + 0.5 - 0.2) = 650, not 500 * 1.5 * 0.8 = 600. The attack stands above and below the
  // line of the formula, so halving it costs more than half of the damage: 500 * 500 / (500 +
  // 1000) is about 166.7.
  struct {
    const char* what;
    // Works on snapshots, so a case can set values such as hpRatio or covered directly, without a
    // fight that leads to them.
    std::function<void(UnitSnapshot& a, UnitSnapshot& d)> given;
    double damage;
    // The three numbers scale the defence, multiply the result and are added to it: {0.5, 2, 10}
    // gives 2 * 1000 * 1000 / (1000 + 500) + 10, about 1343.3.
    DamageFactor factor = {1, 1, 0};
    double combo = 0;
  } const cases[] = {
      {"no special attribute", [](auto&, auto&) {}, 500},
      {"the skill's DamageFactor", [](auto&, auto&) {}, 2 * 1e6 / 1500 + 10, {0.5, 2, 10}},
      {"a combo adds 30%", [](auto&, auto&) {}, 650, {1, 1, 0}, 0.3},
      {"attack rate 1.5", [](auto& a, auto&) { a.atkrate = 1.5; }, 1500 * 1500 / 2500.0},
      {"the attack rate is at least 0.1", [](auto& a, auto&) { a.atkrate = 0; }, 100 * 100 / 1100.0},
      {"the target halves the attack", [](auto&, auto& d) { d.atkweaken = 0.5; }, 500 * 500 / 1500.0},
      {"the target takes 200 off the attack", [](auto&, auto& d) { d.atkdec = 200; }, 800 * 800 / 1800.0},
      {"defence rate 0.5", [](auto&, auto& d) { d.defrate = 0.5; }, 1e6 / 1500},
      {"the attacker halves the defence", [](auto& a, auto&) { a.defweaken = 0.5; }, 1e6 / 1500},
      {"the attacker takes 500 off the defence", [](auto& a, auto&) { a.defdec = 500; }, 1e6 / 1500},
      {"the defence is at least 0", [](auto& a, auto&) { a.defdec = 5000; }, 1000},
      {"100 more with every hit", [](auto& a, auto&) { a.hurtval = 100; }, 600},
      {"100 more with this kind of skill", [](auto& a, auto&) { a.skillhurtval[SkillKind::Card2] = 100; }, 600},
      {"nothing more with another kind of skill", [](auto& a, auto&) { a.skillhurtval[SkillKind::Card1] = 100; }, 500},
      {"20% more", [](auto& a, auto&) { a.hurtrate = 0.2; }, 600},
      {"20% more with this kind of skill", [](auto& a, auto&) { a.skillhurt[SkillKind::Card2] = 0.2; }, 600},
      {"the target takes 20% less", [](auto&, auto& d) { d.unhurtrate = 0.2; }, 400},
      {"the target takes 20% less from this kind of skill",
       [](auto&, auto& d) { d.skillunhurt[SkillKind::Card2] = 0.2; }, 400},
      {"50% more and 20% less are added", [](auto& a, auto& d) { a.hurtrate = 0.5, d.unhurtrate = 0.2; }, 650},
      {"slayfactor against a target at the threshold",
       [](auto& a, auto& d) { a.slaythreshold = 0.3, a.slayfactor = 0.4, d.hpRatio = 0.3; }, 700},
      {"no slayfactor against a target above the threshold",
       [](auto& a, auto& d) { a.slaythreshold = 0.3, a.slayfactor = 0.4, d.hpRatio = 0.31; }, 500},
      {"fatalfactor for an attacker below the threshold",
       [](auto& a, auto&) { a.fatalthreshold = 0.3, a.fatalfactor = 0.4, a.hpRatio = 0.2; }, 700},
      {"unyieldfactor for lost health", [](auto& a, auto&) { a.unyieldfactor = 0.5, a.hpRatio = 0.6; }, 600},
      {"two teammates have fallen", [](auto& a, auto&) { a.fallenTeammates = 2; }, 700},
      {"the target stands behind a teammate", [](auto&, auto& d) { d.covered = true; }, 375},
      {"20% more against tanks",
       [](auto& a, auto&) {
         // The target has the tag TANK but not DPS, so only 0.2 may count: 500 * 1.2 = 600.
         a.co_hurtrate = {{"TANK", 0.2}, {"DPS", 3}};
       },
       600},
      {"20% less from tanks",
       [](auto&, auto& d) {
         // Here the attacker's tag decides. Both fighters are made from the same data, so the
         // attacker is a TANK as well: 500 * (1 - 0.2) = 400.
         d.co_unhurtrate = {{"TANK", 0.2}, {"DPS", 3}};
       },
       400},
      {"a critical hit", [](auto& a, auto&) { a.critrate = 1; }, 1000},
      {"a critical hit with more critical strength", [](auto& a, auto&) { a.critrate = 1, a.critstrg = 0.5; }, 1250},
      {"the target prevents critical hits", [](auto& a, auto& d) { a.critrate = d.uncritrate = 1; }, 500},
      {"critical hits against tanks only",
       [](auto& a, auto&) {
         // A rate of 1 leaves nothing to chance, so the doubled damage can be expected exactly.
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
    // Each case changes its own copies, so nothing it sets can reach the next one.
    UnitSnapshot a = attacker, d = target;
    one.given(a, d);
    // The skill is of kind Card2 in all cases. That is why the entries for Card2 count and the one
    // for Card1 does not.
    EXPECT_NEAR(evalDamage(a, d, one.factor, SkillKind::Card2, one.combo, stage.battle.random).value, one.damage, 1e-6)
        << one.what;
  }
}

/// A hit of 1000 on a fighter with 10,000 of 100,000 health left.
TEST(Rules, HitsCostHealthAfterShieldsAndMayHealTheAttacker) {
  // The fraction of a hit is dropped: 1000.9 costs 1000, which turns 10,000 health into 9000. With
  // a share of a tenth the attacker goes from 50,000 to 50,100 by absorption, or to 49,900 by
  // reflection. The defaults describe a target without shields and an attacker whose health has
  // not changed, so every case checks both fighters.
  struct {
    const char* what;
    std::function<void(Unit& attacker, Unit& target)> given;
    // The health and the shields that are left to the target, the attacker's health afterwards, and the hit's damage
    double left, shield = 0, attacker = 50000, hit = 1000.9;
  } const cases[] = {
      {"no special attribute", [](Unit&, Unit&) {}, 9000},
      {"shields take the damage first, the oldest before the others",
       [](Unit&, Unit& target) {
         // The hit of 1000 uses up the 300 and takes 700 of the 900. That leaves a shield of 200
         // and the health untouched.
         target.health.shields = {{1, 300}, {2, 900}};
       },
       10000, 200},
      {"damage immunity", [](Unit&, Unit& target) { target.addStatus(Status::DamageImmunity); }, 10000},
      {"absorption heals the attacker by a tenth", [](Unit& a, Unit&) { a.attributes.absorption.setBase(0.1); }, 9000,
       0, 50100},
      {"absorption heals by half of the hit at most", [](Unit& a, Unit&) { a.attributes.absorption.setBase(3); }, 9000,
       0, 50500},
      {"absorption heals only up to full health",
       [](Unit& a, Unit&) {
         a.attributes.absorption.setBase(0.1);
         // A tenth of the hit would heal 100, but only 30 are missing, so the attacker ends at its
         // maximum of 100,000.
         a.health.hp = a.health.maximum() - 30;
       },
       9000, 0, 100000},
      {"reflection gives back a tenth", [](Unit&, Unit& d) { d.attributes.reflection.setBase(0.1); }, 9000, 0, 49900},
      {"with an extra life 1 hit point is left after a deadly hit",
       [](Unit&, Unit& target) {
         target.health.hp = 500;
         target.health.lives = {{1, 1}};
       },
       1},
      {"a hit costs at least 1", [](Unit&, Unit&) {}, 9999, 0, 50000, 0.4},
      {"a fallen fighter takes no damage", [](Unit&, Unit& target) { target.health.hp = 0; }, 0},
  };
  for (const auto& one : cases) {
    // Hits use up health, shields and lives, so each case needs new units.
    SkillStage stage;
    Unit& attacker = stage.enter(kBattleSideA, 1);
    Unit& target = stage.enter(kBattleSideB, 1);
    attacker.health.hp = 50000;
    target.health.hp = 10000;
    // This must come after the two lines that set the health, because some cases replace it with
    // values of their own.
    one.given(attacker, target);
    stage.battle.health().applyDamage(&attacker, target, {one.hit});
    EXPECT_EQ(target.health.hp, one.left) << one.what;
    EXPECT_EQ(target.health.shield(), one.shield) << one.what;
    EXPECT_EQ(attacker.health.hp, one.attacker) << one.what;
  }
}

/// The fighter has three cards and shows one at a time.
TEST(Rules, EachCardIsDealtOnceBeforeAnyComesAgain) {
  SkillStage stage;
  UnitData hero = SkillStage::fighter("H999");
  for (const SkillKind kind : {SkillKind::Card1, SkillKind::Card2, SkillKind::Card3})
    hero.skills.push_back({skillKindName(kind), "PLAIN_CARD", kind});
  Unit& unit = stage.enter(kBattleSideA, 1, hero);
  // Four more fighters. On a field with five, each has only one card.
  for (const int cell : {2, 3, 4, 5}) stage.enter(kBattleSideA, cell);
  // Three deals make a round, and each round must show all three cards. The last card of one round
  // may come first in the next; the test allows that.
  for (int round = 0; round < 5; ++round) {
    std::set<std::string> seen;
    for (int i = 0; i < 3; ++i) {
      dealSkillCards(stage.battle, unit.owner());
      seen.insert(unit.card(1)->skill.id);
      // The unit has one place for a card here, so the shown card is used up before the next deal
      // has to bring another.
      unit.card(1)->status = CardStatus::Used;
    }
    EXPECT_EQ(seen.size(), 3u);
  }
}

/// Each case has a rule for one event, and the rage that the fighter a1 then gets.
TEST(Rules, EventsGiveRageByTheFightersRules) {
  // Puts a1 and a2 against b1 and b2, lets the event happen and returns the rage of a1. The given
  // rule replaces all others of a1, so no other event can add to the result, and a new stage for
  // each call keeps rage from being carried over.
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
  // The units exist only once rage() has built its stage, so the killer is given as a function and
  // looked up when the event happens. The returned function copies who and by because it is called
  // after fell() has returned.
  const auto fell = [&](const char* who, Unit* by(SkillStage&)) {
    return [=](SkillStage& stage) { stage.battle.health().applyInstantDeath(by(stage), unit(stage, who)); };
  };
  constexpr auto self = [](SkillStage& stage) { return stage.battle.findUnit("a1"); };
  constexpr auto friendly = [](SkillStage& stage) { return stage.battle.findUnit("a2"); };
  EXPECT_EQ(rage("killing", {100}, fell("b1", self)), 100);
  // The same death gives a1 nothing when a2 is the killer, whereas the rule enemyDead pays a1 for
  // it.
  EXPECT_EQ(rage("killing", {100}, fell("b1", friendly)), 0);
  EXPECT_EQ(rage("killing", {100}, fell("a2", self)), 0) << "killing a teammate gives no rage";
  EXPECT_EQ(rage("enemyDead", {100}, fell("b1", friendly)), 100);
  EXPECT_EQ(rage("friendDead", {100}, fell("a2", self)), 100);
  // The second factor is multiplied by the share of health that was lost: 25,000 of 100,000 gives
  // 1000 * 0.25 = 250. The damage has no attacker here, and the rule must work all the same.
  EXPECT_EQ(rage("injured", {0, 1000},
                 [&](SkillStage& stage) { stage.battle.health().applyDamage(nullptr, unit(stage, "a1"), {25000}); }),
            250);
  // The kind is copied, as the returned function runs after acts() has returned. The helper unit
  // can be held by reference, since it lives as long as the test.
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
  // The factors give 0 + 100 * 1 + 10 * 3 = 130. For the unique skill below the middle part is 100
  // * 0, which leaves 30.
  EXPECT_EQ(rage("afterSkill", {0, 100, 10}, acts(SkillKind::Regular)), 130)
      << "a regular attack counts as 1 point, and it is the third skill of the combo";
  EXPECT_EQ(rage("afterSkill", {0, 100, 10}, acts(SkillKind::Unique)), 30) << "a unique skill costs no points";
  EXPECT_EQ(rage("hurtInSkill", {0, 100}, acts(SkillKind::Regular)), 100) << "one enemy was hit";
}

/// Passive skills react to every kind of skill, before and after it.
TEST(Rules, PassiveSkillsReactBeforeAndAfterEachKindOfSkill) {
  // Static, because the reactions stay in the shared index after the test and keep writing to this
  // list. It is cleared so that a repeated test does not find the names of the run before.
  static std::vector<std::string> heard;
  heard.clear();
  // The initializer of a static runs once, so a repeated test does not register the same names
  // again.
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
  // Each name is the id of the skill and also the name under which its reaction was registered
  // above. The second must match, or the listener has nothing to react with.
  for (const char* name : {"BEFORE_CARD", "AFTER_CARD", "BEFORE_UNIQUE", "AFTER_UNIQUE", "BEFORE_DEBUT", "AFTER_DEBUT",
                           "BEFORE_REGULAR", "AFTER_REGULAR"})
    listener.skills.push_back({name, name, SkillKind::Passive});
  stage.enter(kBattleSideB, 1, listener);
  Unit& actor = stage.enter(kBattleSideA, 1);
  for (const SkillKind kind : {SkillKind::Card2, SkillKind::Unique, SkillKind::Debut, SkillKind::Regular}) {
    startSkillTask(stage.battle, SkillTask::startedBySkill(actor, kind), {}, {});
    // Lets one skill end before the next begins, so that the names of two skills cannot mix.
    stage.pass(5000);
  }
  // The whole list is compared, so a trigger that fires twice, in the wrong order or for another
  // kind of skill fails the test too.
  EXPECT_EQ(heard,
            (std::vector<std::string>{"BEFORE_CARD a1", "AFTER_CARD a1", "BEFORE_UNIQUE a1", "AFTER_UNIQUE a1",
                                      "BEFORE_DEBUT a1", "AFTER_DEBUT a1", "BEFORE_REGULAR a1", "AFTER_REGULAR a1"}));
}

}  // namespace
}  // namespace qel
