/*
 * Follows effects from a table row to the numbers that a player sees. AttrEffectFormula turns a
 * row and a level into AttrEffects, and a SkillEffect gives its effects to the World until they
 * are replaced or removed, or until it is destroyed. Hero attributes and ConsumeSystem prices are
 * read from that same World, before and after. The SkillPrototype tests evaluate a skill's
 * arguments and need no effects. Heroes must be sent with change() before a test reads them.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "DevelopWorld.h"
#include "common/File.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/bag/Purchases.h"
#include "qel/gameplay/develop/model/effect/AttrEffectFormula.h"
#include "qel/gameplay/develop/model/effect/ConsumeSystem.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"

namespace qel {
namespace {

// LINEAR adds the second number for each level after the first: 140 + 2 * 140 = 420 at level 3.
// CUSTOM takes the entry at level - 1 and stays at the last one, so level 5 of three entries gives
// 30. Both give 0 at level 0, as do an empty list and an unknown kind of growth.
TEST(AttrEffectFormula, NumbersGrowAsTheirRowSays) {
  struct Case {
    const char* grow;
    const char* value;
    int level;
    double expected;
  };
  for (const Case& c : {Case{"FIXED", "300", 0, 300},
                        {"FIXED", "300", 9, 300},
                        {"LINEAR", "[140, 140]", 1, 140},
                        {"LINEAR", "[140, 140]", 3, 420},
                        {"LINEAR", "[140, 140]", 0, 0},
                        {"CUSTOM", "[10, 20, 30]", 2, 20},
                        {"CUSTOM", "[10, 20, 30]", 5, 30},
                        {"CUSTOM", "[10, 20, 30]", 0, 0},
                        {"CUSTOM", "[]", 1, 0},
                        {"OTHER", "[1, 2]", 3, 0}})
    EXPECT_EQ(numberAtLevel(c.grow, DevelopWorld::json(c.value), c.level), c.expected) << c.grow << c.value << c.level;
}

TEST(AttrEffectFormula, MakesOneEffectForEachEnvironmentAndAttribute) {
  ConfigReader tables;
  tables.setField("SkillAttrEffect", "POT_EFFECT1", "EffectRange", DevelopWorld::json(R"(["ALL", "ARENA"])"));
  tables.setField("SkillAttrEffect", "POT_EFFECT1", "AttrType", DevelopWorld::json(R"(["ATK_RATE", "HURTRATE"])"));
  tables.setField("SkillAttrEffect", "POT_EFFECT1", "Value", DevelopWorld::json("[0.1, 0.2]"));
  std::string made;
  for (const AttrEffect& effect : AttrEffectFormula::createAttEffect(tables, {"POT_EFFECT1", 1}))
    made += effect.effectEvn + " " + effect.attrType + " " + effect.elementType + "; ";
  // The effects are ordered by environment first, then by attribute. ATK_RATE becomes ATK with
  // another elementType, whereas HURTRATE keeps its name. One joined text checks the number and
  // order of the effects too.
  EXPECT_EQ(made, "ALL ATK b; ALL HURTRATE a; ARENA ATK d; ARENA HURTRATE b; ");
  EXPECT_THROW(AttrEffectFormula::createAttEffect(tables, {"nothing", 1}), std::logic_error);
}

// Each SkillEffect gives its own attributes, even when one feature has several.
TEST(SkillEffect, CountsUntilItIsReplacedOrDestroyed) {
  DevelopWorld player;
  player.change(R"({"develop": {"heroes": {"H002": {"level": 50}}}})");
  const auto health = [&] { return player.hero("H002").getAttr("HP"); };
  const double bare = health();

  SkillEffect first(player.world, AttrSystemName::kCollectionFile);
  first.refreshEffect({{"Po_Level_Skill01_R", 1}});
  const double withFirst = health();
  EXPECT_GT(withFirst, bare);
  {
    // It has the same system name as the first effect, yet it must add to that one and not take
    // its place.
    SkillEffect second(player.world, AttrSystemName::kCollectionFile);
    second.refreshEffectBySkillId("Attr_Potential_1", 3);
    EXPECT_GT(health(), withFirst);
  }
  EXPECT_EQ(health(), withFirst);
  first.refreshEffect({{"Po_Level_Skill01_R", 1}});
  EXPECT_EQ(health(), withFirst) << "not twice";
  // The second call finds nothing left to remove. It must not subtract the attributes again, or
  // the health would fall below the bare value.
  first.removeEffect();
  first.removeEffect();
  EXPECT_EQ(health(), bare);
}

TEST(SkillEffect, MayOutliveTheModelsThatItNeeds) {
  struct Owner {
    explicit Owner(World&) {}
    std::unique_ptr<SkillEffect> effect;
  };
  DevelopWorld player;
  // The owner is created before all models that its effect needs, and so it is destroyed after them.
  Owner& owner = player.world.get<Owner>();
  owner.effect = std::make_unique<SkillEffect>(player.world, AttrSystemName::kCollectionFile);
  owner.effect->refreshEffect({{"Po_Level_Skill01_R", 1}});
  // One group shows that the effect is registered, so its destructor has something to take back.
  // The step under test comes after this line, when player is destroyed and the effect goes later
  // than the EffectManager.
  EXPECT_EQ(player.world.get<EffectManager>().groups().size(), 1u);
}

TEST(SkillEffect, RaisesOneAttributeOrAddsAllOfARow) {
  DevelopWorld player;
  player.change(R"({"develop": {"heroes": {"H002": {"level": 50}, "H011": {"level": 50}}}})");
  const auto health = [&](const char* hero) { return player.hero(hero).getAttr("HP"); };
  const double striker = health("H002"), guard = health("H011");
  SkillEffect effect(player.world, AttrSystemName::kArtifactPoint);
  // The first list of createEffect holds attribute effects, the second special effects. Each call
  // replaces what the previous call gave.
  const auto give = [&](std::string_view type, const char* parameter) {
    effect.createEffect({}, {{std::string(type), 500, DevelopWorld::json(parameter), ""}});
  };
  give(SpecialEffectType::kAddBaseAttr, R"({"attrType": "HP", "target": ["H011"]})");
  EXPECT_EQ(health("H002"), striker);
  EXPECT_GE(health("H011"), guard + 500);
  // The numbers belong to the targets by position and take the place of the common 500: H011 gets
  // 0 and H002 gets 300. With 500 for both, H011 would not return to its old health.
  give(SpecialEffectType::kAddBaseAttr, R"({"attrType": "HP", "target": ["H011", "H002"], "numbers": [0, 300]})");
  EXPECT_EQ(health("H011"), guard);
  EXPECT_GE(health("H002"), striker + 300);
  give(SpecialEffectType::kAddAttr, R"({"attrEffect": "Po_Level_Skill01_R"})");
  EXPECT_GT(health("H002"), striker);
}

TEST(ConsumeSystem, ChangesPricesOnlyForHeroesOfTheEffectsGroup) {
  DevelopWorld player;
  player.change(R"({"develop": {"heroes": {"H002": {"level": 5}}}})");
  const auto cheaper = [](const char* group, double rate) {
    return SpecialEffect{
        std::string(SpecialEffectType::kConsume), rate,
        DevelopWorld::json(
            std::string(R"({"consumeType": "HERO_SKILL_COST", "itemType": "IR_Gold", "as": "rate", "subSystem": [")") +
            group + "\"]}"),
        ""};
  };
  SkillEffect monthCard(player.world, "MonthCard");
  monthCard.createEffect({}, {cheaper("GANK", -0.1), cheaper("ALL", -0.1), cheaper("TANK", -0.5)});
  const ConsumeSystem effects(player.world);
  // The rates are added up before they are applied: 1 - 0.1 - 0.1 = 0.8 makes 800 of 1000, where
  // one after the other would make 810. The TANK rate does not count for H002.
  EXPECT_EQ(effects.getHeroGrowUpConsume(ConsumeEffectType::kHeroSkillCost, "H002", "IR_Gold").apply(1000), 800);
  EXPECT_EQ(effects.getHeroGrowUpConsume(ConsumeEffectType::kHeroSkillCost, "H002", "IR_Diamond").apply(1000), 1000);
  EXPECT_THROW(effects.getHeroGrowUpConsume(ConsumeEffectType::kStageProduce, "H002", "IR_Gold"), std::logic_error);
}

TEST(ConsumeSystem, MakesExpItemsCheaperForSomeHeroesAndYieldsHigher) {
  DevelopWorld player;
  player.change(R"({"level": 40, "develop": {"heroes": {"H002": {"level": 5}, "H014": {"level": 5}}}})");
  const auto effect = [](double number, const char* parameter) {
    return SpecialEffect{std::string(SpecialEffectType::kConsume), number, DevelopWorld::json(parameter), ""};
  };
  SkillEffect pass(player.world, "Pass");
  pass.createEffect(
      {},
      {effect(-0.2,
              R"({"consumeType": "HERO_BUYEXP_COST", "itemType": "IR_Gold", "as": "rate", "subSystem": ["GANK"]})"),
       effect(0.1, R"({"consumeType": "ARENA_SCORE_PRODUCE", "itemType": "IR_Arena", "as": "rate"})"),
       effect(20, R"({"consumeType": "ACTIVITY", "itemType": "IR_Gold", "as": "value", "subSystem": ["FreeLunch"]})")});

  const auto price = [&](const char* hero) {
    return Purchases(player.world).expItem("IM_CocoaExp", 3, hero).step.costs.front().amount;
  };
  // Three items cost 750 without an effect, and the rate of -0.2 makes that 600 for H002. H014 is
  // outside the group GANK, and an empty hero id gets no reduction either.
  EXPECT_EQ(price("H002"), 600);
  EXPECT_EQ(price("H014"), 750);
  EXPECT_EQ(price(""), 750);
  const ConsumeSystem prices(player.world);
  EXPECT_EQ(prices.getProduce(ConsumeEffectType::kArenaProduce, "IR_Arena").apply(50), 55);
  EXPECT_EQ(prices.getProduce(ConsumeEffectType::kArenaProduce, "IR_Gold").apply(50), 50);
  EXPECT_EQ(prices.getProduce(ConsumeEffectType::kTowerProduce, "IR_Arena").apply(50), 50);
  // With "as": "value" the number is added as it stands, 60 + 20 = 80. For activities, subSystem
  // holds their names and not groups of heroes.
  EXPECT_EQ(prices.getActivityConsume("FreeLunch").apply(60), 80) << "whatever the item";
  EXPECT_EQ(prices.getActivityConsume("Raffle").apply(60), 60);
}

TEST(SkillPrototype, EvaluatesArgumentsAtALevel) {
  ConfigReader tables;
  ManualClock clock;
  GeneralRandom random{1};
  World world{clock, random, tables, testStrings()};
  const auto argsOf = [&](const char* args, int level) {
    tables.setField("Skill", "SK_H002_A1", "Args", DevelopWorld::json(args));
    return SkillPrototype(world, "SK_H002_A1").getEvalArgs(level);
  };
  struct Case {
    const char* args;
    int level;
    const char* expected;
  };
  // Texts in backquotes are evaluated at any depth of maps and lists: LINEAR(1,0.5) at level 3 is
  // 1 + 2 * 0.5 = 2, and MAPPED picks the entry for the level. Other texts, such as a sum of two
  // calls, stay as they are. The ids dmgFactor1 to dmgFactor3 are also gathered in a list,
  // dmgFactor.
  for (
      const Case& c : {
          // In the form with ids, a is 10 + 2 * 2 = 14 at level 3, while the CUSTOM entry b is
          // left out of the result.
          Case{R"([{"id": "a", "type": "LINEAR", "value": [10, 2]}, {"id": "b", "type": "CUSTOM", "value": [5, 7]}])",
               3, R"({"a": 14})"},
          {R"([{"id": "dmgFactor1", "type": "FIXED", "value": [1]}, {"id": "dmgFactor2", "type": "FIXED", "value": [1.5]}, {"id": "dmgFactor3", "type": "FIXED", "value": [0]}])",
           1, R"({"dmgFactor1": 1, "dmgFactor2": 1.5, "dmgFactor3": 0, "dmgFactor": [1, 1.5, 0]})"},
          {R"({"k": "`LINEAR(1,0.5)`", "deep": {"m": "`MAPPED(5,7,9)`"}, "flag": true})", 3,
           R"({"k": 2, "deep": {"m": 9}, "flag": true})"},
          {R"({"list": ["`LINEAR(2, -0.5)`", {"in": "`MAPPED(5,7)`"}, 0]})", 2, R"({"list": [1.5, {"in": 7}, 0]})"},
          {R"({"texts": ["`OTHER(1)`", "`5`", "`LINEAR(1,2)+LINEAR(3,4)`", "`LINEAR(level,2)`"]})", 3,
           R"({"texts": ["`OTHER(1)`", "`5`", "`LINEAR(1,2)+LINEAR(3,4)`", "`LINEAR(level,2)`"]})"},
      })
    EXPECT_EQ(argsOf(c.args, c.level), DevelopWorld::json(c.expected)) << c.args;

  tables.setField("Skill", "SK_H002_A1", "ZeroArgs", DevelopWorld::json(R"({"k": 9})"));
  // Level 0 takes ZeroArgs in place of Args and adds _ZERO to the prototype's name. The caller's
  // own arguments are merged in.
  const BattleSkillData data =
      SkillPrototype(world, "SK_H002_A1").getBattleSkillData(0, DevelopWorld::json(R"({"more": 1})"));
  EXPECT_EQ(data.args, DevelopWorld::json(R"({"k": 9, "more": 1})"));
  EXPECT_EQ(data.proto, "SK_H002_A1_ZERO");
  EXPECT_THROW(SkillPrototype(world, "nothing"), std::runtime_error);
}

TEST(SkillPrototype, DescribesWhatHigherLevelsAdd) {
  const std::string folder = testing::TempDir() + "skill-texts";
  std::filesystem::create_directories(folder);
  writeFile(folder + "/texts.json", R"({"Up": "${Args.hits} hits, +${Args_Diff.deep.dmg.1:percent}%"})");
  ConfigReader tables;
  tables.setField("Skill", "SK_H002_A1", "Args",
                  DevelopWorld::json(R"({"hits": 3, "deep": {"dmg": ["all", "`LINEAR(1,0.05)`"]}})"));
  ManualClock clock;
  GeneralRandom random{1};
  const Strings texts(folder);
  World world{clock, random, tables, texts};
  // Args_Diff holds the growth between the two levels: LINEAR(1,0.05) is 1.15 at level 4 and 1.3
  // at level 7, so 0.15 is shown as 15. In the path, dmg.1 is the list entry after "all".
  EXPECT_EQ(SkillPrototype(world, "SK_H002_A1").getBattleLevelUpDesc("Up", 4, 7), "3 hits, +15%");
}

}  // namespace
}  // namespace qel
