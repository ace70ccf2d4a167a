/*
 * Plays hero skills on a small stage and checks the exact damage, buffs, rage and number of random
 * draws that follow. A test hands its cases to check: a case changes the hero's data through its
 * hero hook, the battle through given, and looks at the outcome in then. Damage is what the target
 * loses after given has run, so given can wound fighters or play earlier skills without spoiling
 * the number. Where a case table isn't enough, a test builds a stage itself and plays on it step
 * by step. The last two tests leave the heroes: one runs combo effects on both sides of their
 * thresholds, the other compares the skill table with the known definitions.
 */
#include <gtest/gtest.h>

#include "config/ConfigReader.h"
#include "qel/battle/core/HealthSystem.h"
#include "qel/battle/core/SkillCards.h"
#include "skills/SkillCase.h"
#include "support/NotEmpty.h"

// The special effects of each hero's skills. A plain hit costs its target 1000 health and draws two random numbers (see
// SkillStage).

namespace qel {
namespace {

// clang-format off: tables are easier to read with one or two lines for each case

TEST(HeroSkills, Brenic) {
  // The second and third case differ just in luck. Both expect three draws, two for the hit and
  // one for the chance to numb, but Numb is expected with luck alone. So a chance that fails must
  // still draw its number; skipping the draw would shift the random numbers that come after it.
  check({
      {.what = "without potential breaks", .skill = "SK_H002_A1"},
      {.what = "with potential breaks and luck",
       .skill = "SK_H002_A1",
       .hero = withPotentialBreaks,
       .damage = 1400,
       .onTarget = "Numb",
       .draws = 3},
      {.what = "with potential breaks, without luck",
       .skill = "SK_H002_A1",
       .hero = withPotentialBreaks,
       .given = unlucky,
       .damage = 1400,
       .draws = 3},
      {.what = "gives rage twice; the first buff is from his entrance",
       .skill = "SK_H002_A2",
       .hero = withPotentialBreaks,
       .onActor = "UnHurtRateUp RPUp RPUp",
       .rage = 180},
      {.what = "against a player", .skill = "SK_H002_A3", .onTarget = "Numb"},
      {.what = "against the computer",
       .skill = "SK_H002_A3",
       .damage = 1250,
       .onTarget = "Numb",
       .againstEnvironment = true},
      {.what = "level 0", .skill = "SK_H002_A3_ZERO", .againstEnvironment = true},
      {.what = "passes a fifth of the defence",
       .skill = "SK_H002_A4",
       .given = [](SkillStage&, Unit&, Unit& target) { target.attributes.def.setBase(1000); },
       .damage = 552,
       .onTarget = "Numb"},
      {.what = "awakened, also hits the neighbour and may numb it",
       .skill = "SK_H002_A4_Awaken",
       .given = withNeighbour,
       .onTarget = "Numb",
       .draws = 5,
       .then =
           [](SkillStage& stage, Unit&, Unit&) {
             // The neighbour loses 200, a fifth of a plain hit, while the target takes the full
             // one. The five draws of the case are shared by both of them, so a change in who is
             // hit also shows in that count.
             EXPECT_EQ(SkillStage::lost(neighbour(stage)), 200);
             EXPECT_EQ(stage.shown(neighbour(stage)), "Numb");
           }},
  });
}

TEST(HeroSkills, Cadra) {
  // The OverLord buffs of the awakened skill are checked by their sum: two OverLord and two
  // DoubleOverLord buffs make four steps of 0.06 and four of 0.02, together 0.32. The tolerance of
  // 1e-9 is there because sums of such fractions aren't exact in floating point.
  check({
      {.what = "gives OverLord buffs to everybody of her sect",
       .skill = "SK_H007_A3",
       .hero = [](UnitData& hero) { hero.sect = "SECT2"; },
       .onActor = "OverLord OverLord",
       .draws = 3},
      {.what = "awakened, doubles her own OverLord buffs",
       .skill = "SK_H007_A4_Awaken",
       .hero = [](UnitData& hero) { hero.sect = "SECT2"; },
       .given = unlucky,
       .onActor = "OverLord OverLord DoubleOverLord DoubleOverLord CritRateUp",
       .then = [](SkillStage&, Unit& actor,
                  Unit&) { EXPECT_NEAR(actor.attributes.critrate.value(), 4 * 0.06 + 4 * 0.02, 1e-9); }},
      {.what = "awakened, Wexlo also attacks at half strength",
       .skill = "SK_H007_A4_Awaken",
       .given =
           [](SkillStage& stage, Unit&, Unit&) {
             // Wexlo needs a Card2 skill of his own, as that is what he attacks with here. The
             // first string is the skill's id, the second the definition that runs. His hit adds
             // 500 to the 1000 of Cadra, which makes 1500, and his two draws bring the count to
             // four.
             UnitData wexlo = SkillStage::fighter("H008");
             wexlo.skills.push_back({"SK_H008_A2", "SK_H008_A2_ZERO", SkillKind::Card2, 1, 0, {}});
             stage.enter(kBattleSideA, 1, wexlo);
           },
       .damage = 1500,
       .onActor = "CritRateUp",
       .draws = 4,
       .then =
           // The lower strength lasts only for that skill.
       [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(stage.battle.findUnit("a1")->attributes.hurtrate.value(), 0); }},
      {.what = "Wexlo attacks the next enemy when the target has died",
       .skill = "SK_H007_A4_Awaken",
       .given =
           [](SkillStage& stage, Unit&, Unit& target) {
             UnitData wexlo = SkillStage::fighter("H008");
             wexlo.skills.push_back({"SK_H008_A2", "SK_H008_A2_ZERO", SkillKind::Card2, 1, 0, {}});
             stage.enter(kBattleSideA, 1, wexlo);
             // This enemy gives Wexlo somebody to turn to once the target is down.
             stage.enter(kBattleSideB, 1);
             // With 200 health left the target dies from Cadra's hit, and the case counts a loss
             // of 200, not 1000, because health can't fall further. Wexlo's 500 must then show up
             // in full on the neighbour.
             target.health.hp = 200;
           },
       .damage = 200,
       .onActor = "CritRateUp",
       .draws = 4,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(SkillStage::lost(neighbour(stage)), 500); }},
  });
}

TEST(HeroSkills, Wexlo) {
  // The 3396 come from rounding each small hit down: four times 187 is 748, four times 93 is 372,
  // four times 46 is 184 and four times 23 is 92, which is 1396 on top of the first 2000. Without
  // rounding it would be about 3406. Five rounds with two draws each give the ten draws.
  check({
      {.what = "without a critical hit it ends after one throw and gives three OverLord buffs",
       .skill = "SK_H008_A4",
       .onActor = "CritRateUp OverLord OverLord DoubleOverLord"},
      // 2000, then 1500 at a half, a quarter, an eighth and a sixteenth, each in four hits rounded down.
      {.what = "hits again after each critical hit",
       .skill = "SK_H008_A4",
       .hero = critical,
       .damage = 3396,
       .onActor = "CritRateUp",
       .draws = 10},
      {.what = "at level 0 it hits only once", .skill = "SK_H008_A4_ZERO", .hero = critical, .damage = 2000},
      {.what = "the higher critical strength counts for this hit",
       .skill = "SK_H008_A3",
       .hero = critical,
       .damage = 2300,
       .onActor = "CritStrgUp",
       .onTarget = "DefDown",
       .draws = 3},
  });
}

TEST(HeroSkills, Avela) {
  // A gender of 0 stands for a woman here; the cases with OverLord buffs rely on it.
  const auto woman = [](UnitData& hero) { hero.gender = 0; };
  // Makes a check for the then hook. The outer function takes the points, and the inner one keeps
  // a copy of them, since it runs long after the outer one has returned.
  const auto energy = [](double points) {
    return [points](SkillStage& stage, Unit& actor, Unit&) {
      // The timers take a point in time, not a duration, so the second is added to the present
      // time. The battle has to go on for a moment before the energy is compared.
      stage.battle.timers.run(stage.battle.time() + 1000);
      // One point is 1000 in the units that the player's energy is kept in, so energy(2) expects
      // the start value plus 2000. The comparison is exact: energy from elsewhere would fail it.
      EXPECT_EQ(actor.owner().energy(), rules::kStartEnergy + 1000 * points);
    };
  };
  // Builds the case of a target that dies while Avela is on her way. The two uses differ in how
  // the next target is chosen, which choose sets up. It is a plain function pointer, so the
  // lambdas passed for it can't capture anything.
  const auto goesOn = [](const char* what, void (*choose)(Unit & avela, Unit & other)) {
    return Case{.what = what,
                .skill = "SK_H009_A3",
                .given =
                    [choose](SkillStage& stage, Unit& avela, Unit& target) {
                      // Two other enemies are needed: with the one in cell 3 alone, a hit on it
                      // would not prove that choose made the difference.
                      stage.enter(kBattleSideB, 1);
                      choose(avela, stage.enter(kBattleSideB, 3));
                      // The timer is set before the skill starts and goes off 300 ms after the
                      // run-up time, before the first hit lands. The target then loses its full
                      // 100000 health, which is the damage of the case, and the skill's own 1000
                      // must arrive at b3. Stage and target are captured by reference, so both
                      // have to exist until the timer fires.
                      stage.battle.timers.after(kRunTime + 300, [&stage, &target] {
                        stage.battle.health().applyInstantDeath(nullptr, target);
                      });
                    },
                .damage = 100000,
                .onActor = "RPUp OverLord",
                .rage = 100,
                .draws = 6,
                .then = [](SkillStage& stage, Unit&,
                           Unit&) { EXPECT_EQ(SkillStage::lost(*stage.battle.findUnit("b3")), 1000); }};
  };
  check({
      {.what = "with two potential breaks it brings energy",
       .skill = "SK_H009_A1",
       .hero = withPotentialBreaks,
       .damage = 1450,
       .draws = 3,
       .then = energy(1)},
      goesOn("strikes whoever draws attacks when the target has fallen before the first hit",
             [](Unit&, Unit& other) { other.taunt.setBase(1); }),
      goesOn("strikes whom the player has marked since, when the target has fallen before the first hit",
             [](Unit& avela, Unit& other) { avela.owner().setTarget(&other, true); }),
      {.what = "gives an OverLord buff to each woman of her side",
       .skill = "SK_H009_A4",
       .hero = woman,
       .given = unlucky,
       .onActor = "OverLord CritRateUp",
       .then = energy(1)},
      {.what = "a critical hit doubles the energy",
       .skill = "SK_H009_A4",
       .hero = critical,
       .damage = 2000,
       .onActor = "CritRateUp",
       .then = energy(2)},
      {.what = "awakened, OverLord buffs add damage and rage",
       .skill = "SK_H009_A4_Awaken",
       .hero = woman,
       .given = unlucky,
       .damage = 1020,
       .onActor = "OverLord CritRateUp RPUp",
       .rage = 100,
       .then = energy(1)},
  });
}

TEST(HeroSkills, Durrick) {
  // A block rate of 10 is far above 1, so the target blocks whatever the other modifiers are. A
  // blocked hit shows as 700 in the last case, and the first case expects the full damage in spite
  // of the same block rate.
  const auto blocks = [](SkillStage&, Unit&, Unit& target) { target.attributes.blockrate.setBase(10); };
  check({
      {.what = "can't be blocked", .skill = "SK_H011_A2", .given = blocks, .onActor = "RPUp", .rage = 100},
      {.what = "the higher chance of critical hits counts for this hit",
       .skill = "SK_H011_A3",
       .hero = [](UnitData& hero) { hero.values.critrate = 0.01; },
       .damage = 2000,
       .onActor = "CritRateUp BlockRateUp BlockStrgUp"},
      {.what = "dazes a target that blocks, and gives him an extra life",
       .skill = "SK_H011_A4",
       .given = blocks,
       .damage = 700,
       .onActor = "NeverDie BlockRateUp",
       .onTarget = "Daze",
       .then =
           [](SkillStage&, Unit& actor, Unit&) {
             EXPECT_EQ(actor.health.extraLives(), 1);
             EXPECT_NEAR(actor.attributes.blockrate.value(), 10.3, 1e-9);
           }},
  });
}

TEST(HeroSkills, Hegra) {
  // Moves the battle one millisecond past 100000 and then halves her health. The health is set
  // after the timers have run, so that nothing that happens in that time can change it. The early
  // cases leave out both, so they show the skill without either bonus.
  const auto late = [](SkillStage& stage, Unit& actor, Unit&) {
    stage.battle.timers.run(100001);
    actor.health.hp = actor.health.maximum() / 2;
  };
  check({
      {.what = "early in the battle", .skill = "SK_H012_A3", .onActor = "DefUp"},
      {.what = "late in the battle, with half of her health",
       .skill = "SK_H012_A3",
       .given = late,
       .damage = 1250,
       .onActor = "DefUp"},
      {.what = "early in the battle", .skill = "SK_H012_A4"},
      {.what = "late in the battle", .skill = "SK_H012_A4", .given = late, .damage = 1248, .onActor = "NeverDie"},
      {.what = "late in the battle, awakened",
       .skill = "SK_H012_A4_Awaken",
       .given = late,
       .damage = 1248,
       .onActor = "NeverDie DefUp",
       .then = [](SkillStage&, Unit& actor, Unit&) { EXPECT_EQ(actor.health.extraLives(), 2); }},
  });
}

TEST(HeroSkills, Panko) {
  // Sets the actor's health as a share of his maximum, which is 100000 on this stage. The share is
  // captured by value because the returned function is called later, when the case is played.
  const auto health = [](double share) {
    return [share](SkillStage&, Unit& actor, Unit&) { actor.health.hp = actor.health.maximum() * share; };
  };
  // Compares the health after the skill, with a margin of 3 points. Healing differs by case: from
  // 60000 to 75000 is 15000, from 40000 to 75000 is 35000, and against the computer 40000 rises to
  // 80000.
  const auto has = [](double hp) {
    return [hp](SkillStage&, Unit& actor, Unit&) { EXPECT_NEAR(actor.health.hp, hp, 3); };
  };
  // The cases at 40% write out a damage and a draw count of 0, because a skill that just heals
  // must neither hit nor touch the random numbers. At 60% both parts happen, and at full health
  // the hit remains and the health stays at 100000.
  check({
      {.what = "at full health he only hits",
       .skill = "SK_H014_A4",
       .damage = 1100,
       .onActor = "HurtRateUp",
       .then = has(100000)},
      {.what = "at 60% he hits and heals himself",
       .skill = "SK_H014_A4",
       .given = health(0.6),
       .damage = 1100,
       .onActor = "HurtRateUp",
       .then = has(75000)},
      {.what = "at 40% he only heals himself",
       .skill = "SK_H014_A4",
       .given = health(0.4),
       .damage = 0,
       .draws = 0,
       .then = has(75000)},
      {.what = "against the computer he heals himself by more",
       .skill = "SK_H014_A4",
       .given = health(0.4),
       .damage = 0,
       .draws = 0,
       .then = has(80000),
       .againstEnvironment = true},
      {.what = "at half of his health he gains energy and the rival loses some",
       .skill = "SK_H014_A3",
       .given = health(0.5),
       .draws = 3,
       .then =
           [](SkillStage&, Unit& actor, Unit& target) {
             // Both sides are checked, since the energy has to move: 1000 more for him and 1000
             // less for the rival. A skill that created energy without taking it would pass the
             // first line and fail the second.
             EXPECT_EQ(actor.owner().energy(), rules::kStartEnergy + 1000);
             EXPECT_EQ(target.owner().energy(), rules::kStartEnergy - 1000);
             // He starts this case at 50000, so the skill heals him by 20000, a fifth of his full
             // health.
             EXPECT_EQ(actor.health.hp, 70000);
           }},
  });
}

TEST(HeroSkills, Selza) {
  // Prepares a target on which the burn from the skill is the third. Its rage is set to 500 first,
  // so that a loss is visible and can't be hidden by an empty bar.
  const auto withTwoBurns = [](SkillStage& stage, Unit&, Unit& target) {
    target.rage.setPoints(500);
    for (int i = 0; i < 2; ++i) putBuff(stage, target, "BURNING");
  };
  const auto targetsRage = [](double points) {
    // The cases expect 400 when the third burn costs rage, a loss of 100, and an unchanged 500
    // when it doesn't.
    return [points](SkillStage&, Unit&, Unit& target) { EXPECT_EQ(target.rage.points(), points); };
  };
  // What decides between these cases is the target's row. The enemy entered in cell 4 stands
  // behind the target, which makes the target's row the first and not the last. Without that enemy
  // the same target counts as standing in the last row, and then the debut takes the rage while
  // the plain skill leaves it.
  check({
      // 5 random numbers: kind and size of the buff, the chance of a second one, and two for the hit. Without luck
      // there is no second buff.
      {.what = "gives her a buff first", .skill = "SK_H015_A3", .given = unlucky, .damage = 1100, .draws = 5},
      {.what = "lowers the attribute that her own buffs raise",
       .skill = "SK_H015_A4",
       .given = [](SkillStage& stage, Unit& actor,
                   Unit&) { putBuff(stage, actor, "ATKUP"), putBuff(stage, actor, "ATKUP"); },
       .onTarget = "AtkDown Burn"},
      {.what = "in the first row the third burn costs rage",
       .skill = "SK_H015_A4",
       .given = [=](SkillStage& stage, Unit& actor,
                    Unit& target) { withTwoBurns(stage, actor, target), stage.enter(kBattleSideB, 4); },
       .onTarget = "Burn RPDown",
       .draws = 3,
       .then = targetsRage(400)},
      {.what = "when all enemies stand in front it counts as the last row",
       .skill = "SK_H015_A4",
       .given = withTwoBurns,
       .onTarget = "Burn",
       .then = targetsRage(500)},
      {.what = "as a debut it costs rage in the last row",
       .skill = "SK_H015_A4_Debut",
       .given = withTwoBurns,
       .onTarget = "Burn RPDown",
       .then = targetsRage(400)},
      {.what = "with her last potential break all her hits land before she steps back",
       .skill = "SK_H015_A4_Awaken_Break",
       .given = unlucky,
       .onTarget = "Burn RPDown RPSpeedDown",
       .draws = 5,
       .then = [](SkillStage& stage, Unit&,
                  Unit&) { EXPECT_NEAR(stage.battle.time(), kCutInTime + kRunTime + 4034, 34); }},
  });
}

TEST(HeroSkills, Maviso) {
  // The card he played last is remembered as a buff with the card's tag. Giving him the buff
  // directly saves playing a card first, which would cost draws and damage of its own.
  const auto remembers = [](SkillStage& stage, Unit& actor, Unit&) { putBuff(stage, actor, "CARD2"); };
  // The buff names just the kind of card; the skill to repeat is looked up among his own. A case
  // that expects a repeat therefore needs this hook as well as the buff.
  const auto own = [](UnitData& hero) {
    hero.skills.push_back({"SK_H016_A2", "SK_H016_A2", SkillKind::Card2, 1, 0, {}});
  };
  // A repeated card adds 30% of 1000 to the damage, hence 1300, and the two draws of its hit: four
  // become six for the first skill, and three become five for the other one.
  check({
      {.what = "without an earlier card he repeats nothing", .skill = "SK_H016_A3", .draws = 4},
      {.what = "repeats his last card with 30% of its damage",
       .skill = "SK_H016_A3",
       .hero = own,
       .given = remembers,
       .damage = 1300,
       .onActor = "RPUp",
       .rage = 100,
       .draws = 6},
      {.what = "an echo lasts until his animation ends",
       .skill = "SK_H016_A1",
       .given = [](SkillStage& stage, Unit& actor, Unit&) { putBuff(stage, actor, "EXECSKILL"); },
       .damage = 300,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_NEAR(stage.battle.time(), 166 + 360 + 1633, 34); }},
      {.what = "removes a helpful buff from an enemy, never from a teammate",
       .skill = "SK_H016_A3",
       .given =
           [](SkillStage& stage, Unit&, Unit&) {
             // An enemy and a teammate wear the same tag, so either could lose it. The skill may
             // take it from the enemy alone, and this costs one draw more than the case where
             // nobody wears such a buff.
             putBuff(stage, stage.enter(kBattleSideB, 1), "BUFF");
             putBuff(stage, stage.enter(kBattleSideA, 1), "BUFF");
           },
       .draws = 5,
       .then =
           [](SkillStage& stage, Unit&, Unit&) {
             const auto wears = [&](const char* unit) {
               // Looks for the tag on a unit found by its name, side letter and cell number. The
               // result of findUnit is used without a check, so the name has to belong to a unit
               // that the given hook has entered.
               return std::ranges::any_of(stage.battle.findUnit(unit)->buffs.buffs,
                                          [](const auto& buff) { return buff->hasTag("BUFF"); });
             };
             EXPECT_FALSE(wears("b1"));
             EXPECT_TRUE(wears("a1"));
           }},
      {.what = "silences the target", .skill = "SK_H016_A4", .onTarget = "Silence", .draws = 3},
      {.what = "at rarity 14 he always repeats his last card",
       .skill = "SK_H016_A4",
       .hero = [=](UnitData& hero) { own(hero), hero.rarity = 14; },
       .given = remembers,
       .damage = 1300,
       .onActor = "RPUp",
       .onTarget = "Silence",
       .rage = 100,
       .draws = 5},
  });
}

TEST(HeroSkills, Nolda) {
  // Half of her 100000 health is gone, so the target has more than she does and can be dazed. It
  // also sets the size of the shield: 5000 is a tenth of the 50000 she lacks.
  const auto withLessHealth = [](SkillStage&, Unit& actor, Unit&) { actor.health.hp = 50000; };
  check({
      {.what = "a target with as much health isn't dazed, and no random number is drawn for that",
       .skill = "SK_H019_A3",
       .onActor = "DefUp"},
      {.what = "dazes a target with more health",
       .skill = "SK_H019_A3",
       .given = withLessHealth,
       .onActor = "DefUp",
       .onTarget = "Daze",
       .draws = 3},
      {.what = "gives her a shield for her lost health",
       .skill = "SK_H019_A4",
       .given = withLessHealth,
       .damage = 950,
       .onActor = "Taunt Shield",
       .onTarget = "Daze",
       .draws = 3,
       .then = [](SkillStage&, Unit& actor, Unit&) { EXPECT_EQ(actor.health.shield(), 5000); }},
      {.what = "the shield is twice as strong after a critical hit",
       .skill = "SK_H019_A4",
       .hero = [](UnitData& hero) { critical(hero), hero.values.def = 100; },
       .damage = 1900,
       .onActor = "Taunt Shield",
       .then = [](SkillStage&, Unit& actor, Unit&) { EXPECT_EQ(actor.health.shield(), 400); }},
      {.what = "awakened, she takes no damage until a skill has aimed at her",
       .skill = "SK_H019_A4_Awaken",
       .damage = 950,
       .onActor = "Taunt Shield DamageImmunity",
       .then =
           [](SkillStage& stage, Unit& actor, Unit& target) {
             // The first trigger is a card skill that the enemy aims at himself. It must leave her
             // immunity alone, otherwise any card skill would end it. The second aims at her and
             // ends it. The order matters, as the immunity is gone after the second.
             stage.triggerSkills(Trigger::AfterCardSkill, target, target);
             EXPECT_TRUE(actor.hasStatus(Status::DamageImmunity));
             stage.triggerSkills(Trigger::AfterCardSkill, target, actor);
             EXPECT_FALSE(actor.hasStatus(Status::DamageImmunity));
           }},
  });
}

TEST(HeroSkills, Kova) {
  // The figure state selects what the same skill does: in this state the cases expect hits on
  // numbed enemies in place of the buffs for herself.
  const auto asKovalindra = [](UnitData& hero) { hero.figureState = "KOVALINDRA"; };
  // Puts an enemy on each side of the target and numbs just one of them, so that the cases can
  // tell a hit on the numbed from a hit on everybody. The rival's energy is set to 5000 to leave
  // room for the loss of 3000 that the first of these cases expects.
  const auto oneIsNumbed = [](SkillStage& stage, Unit&, Unit& target) {
    target.owner().setEnergy(5000);
    for (const int cell : {1, 3}) stage.enter(kBattleSideB, cell);
    putBuff(stage, neighbour(stage), "NUMB");
  };
  check({
      {.what = "raises her attributes by the best values on the field, and removes ailments",
       .skill = "SK_H023_A4",
       .given =
           [](SkillStage& stage, Unit& actor, Unit& target) {
             // She gains a quarter of the best value: 0.4 on the enemy becomes 0.1 for her. In the
             // debut case the same 0.4 must not count, as it belongs to the other side, and so no
             // CritRateUp is expected there.
             target.attributes.critrate.setBase(0.4);
             putBuff(stage, actor, "SILENCE");
           },
       .onActor = "EffectStrgUp CritRateUp",
       .then =
           [](SkillStage&, Unit& actor, Unit&) {
             EXPECT_NEAR(actor.attributes.critrate.value(), 0.1, 1e-9);
             EXPECT_FALSE(actor.buffs.has("SILENCE"));
           }},
      {.what = "as a debut only the values of her own side count",
       .skill = "SK_H023_A4_Debut",
       .given = [](SkillStage&, Unit&, Unit& target) { target.attributes.critrate.setBase(0.4); },
       .onActor = "EffectStrgUp"},
      {.what = "also hits numbed enemies",
       .skill = "SK_H023_A4",
       .hero = asKovalindra,
       .given = oneIsNumbed,
       .onTarget = "Numb",
       .then =
           [](SkillStage& stage, Unit&, Unit& target) {
             EXPECT_EQ(SkillStage::lost(neighbour(stage)), 1000);
             // The enemy in cell 3 isn't numbed and must stay untouched, although it stands as
             // close to the target as the other one.
             EXPECT_EQ(SkillStage::lost(*stage.battle.findUnit("b3")), 0);
             EXPECT_EQ(target.owner().energy(), 2000);
           }},
      {.what = "with luck also hits a numbed enemy",
       .skill = "SK_H023_A3",
       .hero = asKovalindra,
       .given = oneIsNumbed,
       .onTarget = "Numb",
       .draws = 5,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(SkillStage::lost(neighbour(stage)), 1000); }},
  });
}

TEST(HeroSkills, Orvel) {
  check({
      {.what = "the target's shield adds to the damage",
       .skill = "SK_H024_A4",
       .given =
           [](SkillStage&, Unit&, Unit& target) {
             // The case expects the usual loss of 1000 health although there is a shield of 500.
             // This fits a hit of 1500, of which the shield takes its 500.
             target.health.shields.push_back({1, 500});
           },
       .onActor = "Weixiao1 RPUp",
       .rage = 300},
      {.what = "is 60% stronger the third time",
       .skill = "SK_H024_A4",
       .given =
           [](SkillStage& stage, Unit& actor, Unit& target) {
             // The skill counts its own uses, so two real plays have to come first. The rage is
             // set back to 0 after each, so that the rage of the case comes from the third play
             // alone. The buffs shown are those of all three plays, and the third does 1600
             // instead of 1000.
             for (int i = 0; i < 2; ++i) stage.play(actor, target, SkillKind::Unique), actor.rage.setPoints(0);
             // The two plays have used random numbers, so the luck is set again before the play
             // that is checked.
             stage.setLuck();
           },
       .damage = 1600,
       .onActor = "Weixiao1 RPUp Weixiao2 RPUp Weixiao3 Bust RPUp",
       .rage = 500},
      {.what = "awakened, gives the rage of a killed enemy: half by the unique skill, half by the debut",
       .skill = "SK_H024_A4_Awaken",
       .hero =
           [](UnitData& hero) {
             // He needs the debut as a second skill, because half of the enemy's rage comes from
             // the unique skill and half from this one. With 600 rage on the enemy each half is
             // 300.
             hero.skills.push_back({"SK_H024_Debut_Awaken", "SK_H024_A4_AwakenDebut", SkillKind::Debut, 1, 0, {}});
           },
       .given =
           [](SkillStage&, Unit& actor, Unit& target) {
             // At 500 health the plain damage of 1000 is enough to kill, and the case counts the
             // 500 that were left. The actor's own rage starts at 0, so what he has at the end was
             // gained here.
             target.health.hp = 500;
             target.rage.setPoints(600);
             actor.rage.setPoints(0);
           },
       .damage = 500,
       .onActor = "Weixiao1 RPUp RPUp RPUp",
       .rage = 1000},
      {.what = "at level 0 he may turn into Levro if he is of the sect SECT6",
       .skill = "SK_H024_A4_ZERO",
       .hero = [](UnitData& hero) { hero.sect = "SECT6"; },
       .draws = 3,
       .then =
           [](SkillStage& stage, Unit& actor, Unit& target) {
             EXPECT_EQ(actor.model, "Model_H224");
             EXPECT_TRUE(actor.tags.has("H224"));
             // This enemy enters after the first play, so whatever it loses comes from the second.
             // That makes the 1000 below a proof that the skill now reaches beyond its target.
             Unit& beside = stage.enter(kBattleSideB, 1);
             stage.play(actor, target, SkillKind::Unique);
             // Now the skill hits the whole row.
             EXPECT_EQ(SkillStage::lost(beside), 1000);
           }},
      {.what = "as Levro he curses enemies by a fixed chance",
       .skill = "SK_H024_A3",
       .args = Value::map({{"chance", 0}}),
       .given = [](SkillStage&, Unit& actor, Unit&) { actor.figureState = "HERO_H224"; },
       .damage = 550,
       .onActor = "AtkUp",
       .onTarget = "Vasmors Fire_Purple",
       .draws = 3},
  });
}

TEST(HeroSkills, Lisk) {
  // The two damage cases lie on both sides of the limit. Defence 500 gives 2.5 times 500, which is
  // 1250. Defence 2000 would give 5000, but twice her attack of 1000 holds it at 2000.
  const auto withDefence = [](double defence) { return [defence](UnitData& hero) { hero.values.def = defence; }; };
  check({
      {.what = "hits by her defence, at most by twice her attack",
       .skill = "SK_H026_A3",
       .hero = withDefence(2000),
       .damage = 2000,
       .onActor = "Taunt",
       .draws = 3},
      {.what = "hits by 2.5 times her defence",
       .skill = "SK_H026_A3",
       .hero = withDefence(500),
       .damage = 1250,
       .onActor = "Taunt",
       .draws = 3},
      {.what = "gives rage, but no defence without luck",
       .skill = "SK_H026_A2",
       .given = unlucky,
       .onActor = "RPUp",
       .rage = 100,
       .draws = 3},
      {.what = "silences the target after the last hit",
       .skill = "SK_H026_A4",
       .hero = withDefence(2000),
       .damage = 2000,
       .onActor = "DefUp",
       .onTarget = "Silence",
       .draws = 3,
       .then =
           [](SkillStage& stage, Unit& actor, Unit&) {
             // With 1000 rage she can use the unique skill, which is checked first. So when the
             // answer turns to false after the silence, the silence is the cause and not a lack of
             // rage.
             actor.rage.setPoints(1000);
             EXPECT_TRUE(actor.canFireUniqueSkill());
             stage.battle.buffs().apply(actor, {}, {effect::silence()}, nullptr);
             EXPECT_FALSE(actor.canFireUniqueSkill()) << "a silenced fighter can't use the unique skill";
           }},
      {.what = "awakened, also raises her block rate",
       .skill = "SK_H026_A4_Awaken",
       .hero = withDefence(2000),
       .damage = 2000,
       .onActor = "DefUp BlockRateUp",
       .onTarget = "Silence",
       .draws = 3},
  });
}

TEST(HeroSkills, Tolvek) {
  // The first case heals 750, half of 1500. Of the full health of 100000, 8% is 8000, which with
  // the 1100 of the hit makes 9100; the expected 9097 is a little less because of rounding. With
  // the limit it is 1100 and ten times 1000, again 3 below the round sum.
  check({
      {.what = "heals him by half of the damage",
       .skill = "SK_H028_A1",
       .hero = withPotentialBreaks,
       .given = [](SkillStage&, Unit& actor, Unit&) { actor.health.hp = 50000; },
       .damage = 1500,
       .onTarget = "Fire_Purple",
       .draws = 3,
       .then = [](SkillStage&, Unit& actor, Unit&) { EXPECT_EQ(actor.health.hp, 50750); }},
      // He has taken attack from the target before: the damage is 1100, and 8% of the target's full health.
      {.what = "takes attack, then adds a part of the target's full health",
       .skill = "SK_H028_A4",
       .damage = 9097,
       .onActor = "AtkUp",
       .onTarget = "AtkDown Fire_Purple",
       .draws = 4},
      {.what = "adds at most ten times his attack",
       .skill = "SK_H028_A4",
       .given = [](SkillStage& stage, Unit&, Unit& target) { putBuff(stage, target, "BLEEDING"); },
       .damage = 11097,
       .onActor = "AtkUp",
       .onTarget = "AtkDown Fire_Purple",
       .draws = 4},
      {.what = "with his passive skill the surplus damage hits the neighbours",
       .skill = "SK_H028_A4",
       .hero =
           [](UnitData& hero) {
             // The surplus damage is the work of this passive skill, so he must have it before he
             // enters the battle.
             hero.skills.push_back({"SK_H028_P2", "PassiveSkill_H028", SkillKind::Passive});
           },
       .given =
           [](SkillStage& stage, Unit& actor, Unit& target) {
             withNeighbour(stage, actor, target);
             // The target can lose 5100 of the roughly 9100, which leaves about 4000 over. The
             // neighbour is expected to lose 2000 of that.
             target.health.hp = 5100;
           },
       .damage = 5100,
       .onActor = "AtkUp",
       .onTarget = "AtkDown Fire_Purple",
       .draws = 4,
       .then = [](SkillStage& stage, Unit&, Unit&) { EXPECT_EQ(SkillStage::lost(neighbour(stage)), 2000); }},
  });
}

TEST(HeroSkills, Fletta) {
  check({{.what = "lowers the target's effect strength, and a teammate who has played a card gets one back",
          .skill = "SK_H035_A3",
          .given =
              [](SkillStage& stage, Unit& fletta, Unit&) {
                Unit& other = stage.enterWith("SK_H002_A1", SkillStage::fighter("H002"), SkillKind::Card1, 1);
                stage.enterWith("SK_H002_A1", SkillStage::fighter("H002"), SkillKind::Card1, 3);
                // Cards are dealt after both teammates have entered, so that they take part, and
                // before the next line, which needs the cards to exist.
                dealSkillCards(stage.battle, fletta.owner());
                // Two used cards are on the field, that of the teammate in cell 1 and that of
                // Fletta herself. The teammate in cell 3 keeps an unused one, so the skill has to
                // pick the right fighter and not simply the last.
                for (Unit* unit : {&other, &fletta}) unit->card(1)->status = CardStatus::Used;
                // Whoever comes last in cell order would get the card.
                stage.setLuck(false);
              },
          .onTarget = "EffectStrgDown",
          .draws = 3,
          .then =
              [](SkillStage& stage, Unit& fletta, Unit&) {
                // Fletta and the teammate in cell 3 must still hold their dealt card. Just the one
                // in cell 1 gets a card that can be played again.
                EXPECT_EQ(fletta.card(1)->id, "c1");
                EXPECT_EQ(stage.battle.findUnit("a3")->card(1)->id, "c1");
                EXPECT_EQ(stage.battle.findUnit("a1")->card(1)->status, CardStatus::Normal);
              }}});

  SkillStage stage;
  Unit& fletta = stage.enterWith("SK_H035_A4_Awaken", SkillStage::fighter("H035"), SkillKind::Unique);
  Unit& target = stage.enter(kBattleSideB, 2);
  // The bonus grows with the last argument: 5 times 0.04 is 0.2, and the fixed 0.15 makes it 0.35.
  // This needs a stage of its own because the check is about that argument.
  stage.play(fletta, target, SkillKind::Unique, 5);
  EXPECT_NEAR(fletta.attributes.effectstrg.value(), 5 * 0.04 + 0.15, 1e-9);
}

/// The third row of such a scene is often empty.
TEST(HeroSkills, KnowTheSecondRowOfNineCells) {
  SkillStage stage(false, kBFCapacity9);
  Unit& lisk = stage.enterWith("SK_H026_A3", SkillStage::fighter("H026"));
  // In the scene with nine cells, cell 5 lies in the second row. Both references stay valid while
  // more fighters enter, since the battle holds its units through pointers.
  Unit &behind = stage.enter(kBattleSideA, 5), &target = stage.enter(kBattleSideB, 5);
  stage.play(lisk, target);
  // The teammate in the second row gets the buff although the third row is empty. Taking the
  // second row for the last one, as in a smaller scene, would go wrong here.
  EXPECT_EQ(stage.shown(behind), "BlockRateUp");

  Unit& durrick = stage.enterWith("SK_H011_A4_Awaken", SkillStage::fighter("H011"), SkillKind::Unique, 1);
  // The target has already been hit by the first skill, so the earlier loss is subtracted. Without
  // this the 1000 of the second skill couldn't be checked on its own.
  const double before = SkillStage::lost(target);
  stage.play(durrick, target, SkillKind::Unique);
  EXPECT_EQ(SkillStage::lost(target) - before, 1000);
}

TEST(HeroSkills, Zuzek) {
  // The charge is a custom attribute, found by its name. The pointer is used unchecked, so this
  // suits just a fighter who has that attribute. The second case turns the 30 points into 50 rage
  // and expects the buff for the charge to be gone.
  const auto charged = [](SkillStage&, Unit& actor, Unit&) { actor.attribute("$elec_energy")->setBase(30); };
  check({
      {.what = "charges him twice as much on a numbed target",
       .skill = "SK_H046_A2",
       .given = [](SkillStage& stage, Unit&, Unit& target) { putBuff(stage, target, "NUMB"); },
       .onActor = "RPUp",
       .onTarget = "Numb Tovra",
       .rage = 100,
       .draws = 3,
       .then = [](SkillStage&, Unit& actor, Unit&) { EXPECT_EQ(actor.custom("$elec_energy"), 20); }},
      {.what = "turns his charge into rage",
       .skill = "SK_H046_A4",
       .given = charged,
       .onActor = "UnEffectRateUp RPUp",
       .onTarget = "Numb Tovra",
       .rage = 50,
       .draws = 3,
       .then = [](SkillStage&, Unit& actor, Unit&) { EXPECT_FALSE(actor.buffs.has("elec_energy")); }},
  });
}

TEST(HeroSkills, Getalin) {
  // Leaves room for healing: at full health the amount healed couldn't be seen.
  const auto hurt = [](SkillStage&, Unit& actor, Unit&) { actor.health.hp = 50000; };
  // Expects the exact amount on top of the 50000 that hurt leaves, for example 300 for 30% of a
  // plain hit.
  const auto isHealedBy = [](double amount) {
    return [amount](SkillStage&, Unit& actor, Unit&) { EXPECT_EQ(actor.health.hp, 50000 + amount); };
  };
  check({
      {.what = "dazes the target, and heals him by 30% of the damage",
       .skill = "SK_H049_A4",
       .given = hurt,
       .onTarget = "Daze",
       .draws = 3,
       .then = isHealedBy(300)},
      {.what = "hits each enemy again for its neighbour",
       .skill = "SK_H049_A4",
       .given =
           [=](SkillStage& stage, Unit& actor, Unit& target) {
             // The hooks are called one after the other because a case has a single given hook.
             // Luck is switched off last, so that it holds for the skill itself. Both enemies then
             // take 1200, a hit of 1000 and 200 for the neighbour, and 36% of the 2400 heals him
             // by 864.
             hurt(stage, actor, target);
             withNeighbour(stage, actor, target);
             stage.setLuck(false);
           },
       .damage = 1200,
       .onTarget = "Blood AtkDown",
       .draws = 12,
       .then = [](SkillStage&, Unit& actor, Unit&) { EXPECT_EQ(actor.health.hp, 50000 + std::floor(2400 * 0.36)); }},
  });
}

TEST(HeroSkills, Levro) {
  // In the last two cases the same skill is played with the same draws and buffs, and just the
  // target's tag differs. So the step from 1000 to 1200 comes from the tag alone.
  check({
      {.what = "the curse doesn't change the damage of this skill",
       .skill = "SK_H224_A2",
       .onActor = "RPUp",
       .onTarget = "Vasmors Fire_Purple",
       .rage = 100,
       .draws = 3},
      {.what = "a single enemy has nobody to pass its ailments on to",
       .skill = "SK_H224_A4",
       .onTarget = "Burn DefDown Fire_Purple",
       .draws = 6},
      {.what = "hits certain heroes a fifth harder",
       .skill = "SK_H224_A4",
       .given = [](SkillStage&, Unit&, Unit& target) { target.tags.add("H015"); },
       .damage = 1200,
       .onTarget = "Burn DefDown Fire_Purple",
       .draws = 6},
  });
}

// clang-format on

/// Above its threshold a combo effect does something more.
TEST(ComboEffects, DoMoreAboveTheirThreshold) {
  // Runs one combo effect on a fresh stage and returns the stage for the checks. The stage lives
  // on the heap, so it keeps its address when it is handed over, and units found in it stay valid
  // as long as the caller holds the pointer.
  const auto run = [](int number, double factor) {
    auto stage = std::make_unique<SkillStage>();
    Unit& actor = stage->enter(kBattleSideA, 1);
    Unit& friendly = stage->enter(kBattleSideA, 4);
    stage->enter(kBattleSideB, 1);
    // A wounded and bleeding teammate gives the healing effect something to do; the other effects
    // ignore him.
    friendly.health.hp = 10000;
    putBuff(*stage, friendly, "BLEEDING");
    stage->setLuck();
    char name[40];
    // The number is filled up to four digits, so 3 becomes ComboEffect_Trigger_0003. This has 24
    // characters and fits the buffer with its closing zero.
    std::snprintf(name, sizeof name, "ComboEffect_Trigger_%04d", number);
    stage->battle.skills().runEffect(name, Value::map({{"comboFactor1", factor}}), actor);
    // Lets the first second of the battle pass, so that parts of an effect that start a little
    // later are included.
    stage->battle.timers.run(1000);
    return stage;
  };
  // The stage is destroyed when this returns. The result is returned by value, so it outlives the
  // stage.
  const auto shown = [&](int number, double factor, const char* unit) {
    const auto stage = run(number, factor);
    return stage->shown(*stage->battle.findUnit(unit));
  };
  // A factor of exactly 1 does nothing more, while 1.1 does: the threshold itself doesn't count as
  // above it.
  EXPECT_EQ(shown(3, 1, "b1"), "");
  EXPECT_EQ(shown(3, 1.1, "b1"), "DefDown");
  EXPECT_EQ(shown(10, 0.3, "b1"), "Daze AtkDown CritRateDown");
  const auto stolen = run(11, 2);
  // What one side gains the other loses, 1000 for each point of the factor, so a factor of 2 moves
  // 2000.
  EXPECT_EQ(stolen->battle.player(kBattleSideA).energy(), rules::kStartEnergy + 2000);
  EXPECT_EQ(stolen->battle.player(kBattleSideB).energy(), rules::kStartEnergy - 2000);
  const auto healed = run(13, 0.15);
  // The factor is a share of the full health: 0.15 of 100000 is 15000, added to the 10000 he had.
  EXPECT_EQ(healed->battle.findUnit("a4")->health.hp, 25000);
  EXPECT_FALSE(healed->battle.findUnit("a4")->buffs.has("BLEEDING"));
}

TEST(SkillTable, EveryRowNamesADefinition) {
  ConfigReader config;
  // The loop would pass without checking anything if the table came back empty, so notEmpty guards
  // against that.
  for (const std::string& id : notEmpty(config.getKeysOfTable("Skill"))) {
    const Value& record = config.getRecordById("Skill", id);
    for (const char* field : {"Actions", "ZeroActions"}) {
      const std::string name = record[field].text();
      // An empty name is allowed, as a row needn't have actions of both sorts. A name that is
      // present must be found, otherwise a misspelt one would go unnoticed until the skill is
      // used.
      EXPECT_TRUE(name.empty() || SkillIndex::instance().find(name)) << id << " names " << name;
    }
  }
}

}  // namespace
}  // namespace qel
