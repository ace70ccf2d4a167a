/*
 * Checks that a hero's attributes and combat value follow the player's data. The tests send a
 * change as a server would, read the hero, then send a further change or a removal and compare
 * with the numbers from before. The sources range from equipment and skills to halls and other
 * heroes, and they all reach the hero through the one World of the test. A baseline must therefore
 * be read before the change that it is compared with. The last tests cover the items for a reborn
 * hero's experience and previews of equipment.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "DevelopWorld.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/effect/SkillEffect.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/heritage/HeritageHallList.h"
#include "qel/gameplay/develop/model/hero/Reborn.h"
#include "qel/gameplay/develop/model/hero/Relation.h"

namespace qel {
namespace {

TEST(HeroAttributes, GrowWithLevelQualityAndStars) {
  struct Case {
    const char* hero;
    double attack, defence, health;
  };
  // The hero's own values by the growth formula, without the attributes from skills and equipment.
  for (const Case& expected : {Case{R"({"level": 1, "quality": 10, "star": 1})", 44, 17, 353},
                               Case{R"({"level": 30, "quality": 30, "star": 3})", 661, 264, 5288},
                               Case{R"({"level": 60, "quality": 50, "star": 5})", 4865, 1946, 38920}}) {
    // A new player for each case keeps the values of the previous hero out.
    DevelopWorld player;
    player.change(std::string(R"({"develop": {"heroes": {"H002": )") + expected.hero + "}}}");
    Hero& hero = player.hero("H002");
    // Take away what the equipment adds.
    const auto own = [&](std::string_view type) {
      const double all = hero.getAttr(type);
      double flat = 0;
      for (const auto& equip : hero.getEquips())
        for (const AttrEffect& effect : equip->createEffectData())
          if (effect.attrType == type) flat += effect.attrNum;
      // What is left still includes rounding, which is why the checks below allow a difference of
      // 1.
      return all - flat;
    };
    EXPECT_NEAR(own("ATK"), expected.attack, 1) << expected.hero;
    EXPECT_NEAR(own("HP"), expected.health, 1) << expected.hero;
  }
}

// Tests every source of attributes alone: it must make the hero stronger, and its removal must restore exactly the old
// attributes.
TEST(HeroAttributes, ComeAndGoWithEverySource) {
  struct Source {
    const char* name;
    const char* change;
    const char* removal;
  };
  // A removal repeats the path of the change down to the key that shall go, and marks that key
  // with 1. It may cut higher up than the change did, as "sectInfo": 1 does for a single posture.
  // For "souls" just the hero's slots are cleared: soul 1001 stays with the player and must then
  // give the hero nothing.
  const Source sources[] = {
      {"equipment level", R"({"develop": {"heroes": {"H002": {"equips": {"H002_E1": {"level": 9}}}}}})",
       R"({"develop": {"heroes": {"H002": {"equips": 1}}}})"},
      {"equipment stars", R"({"develop": {"heroes": {"H002": {"equips": {"H002_E2": {"star": 3}}}}}})",
       R"({"develop": {"heroes": {"H002": {"equips": 1}}}})"},
      {"equipment rates", R"({"develop": {"heroes": {"H002": {"equips": {"H002_E3": {"level": 10}}}}}})",
       R"({"develop": {"heroes": {"H002": {"equips": 1}}}})"},
      {"refining",
       R"({"develop": {"heroes": {"H002": {"equips": {"H002_E1": {"equipRefineInfo": {"HER_E1_R_1": {"equipRefineAttr": {"num": 50}}}}}}}}})",
       R"({"develop": {"heroes": {"H002": {"equips": 1}}}})"},
      {"skills", R"({"develop": {"heroes": {"H002": {"skills": {"Passive2": {"level": 8, "lock": 2}}}}}})",
       R"({"develop": {"heroes": {"H002": {"skills": 1}}}})"},
      {"souls",
       R"({"develop": {"souls": {"1001": {"level": 3}}, "heroes": {"H002": {"souls": {"H002_SS2": {"soulId": "1001"}}}}}})",
       R"({"develop": {"heroes": {"H002": {"souls": 1}}}})"},
      {"awakening", R"({"develop": {"heroes": {"H002": {"equips": {"H002_E2": {"evolve": 1}}}}}})",
       R"({"develop": {"heroes": {"H002": {"equips": 1}}}})"},
      {"inner attributes", R"({"develop": {"heroes": {"H002": {"innerAttr": {"sum": {"ATK": 20}}}}}})",
       R"({"develop": {"heroes": {"H002": {"innerAttr": 1}}}})"},
      {"potentials", R"({"develop": {"heroes": {"H002": {"potentials": {"1": {"open": 1, "lv": 2}}}}}})",
       R"({"develop": {"heroes": {"H002": {"potentials": 1}}}})"},
      {"sect catalogs", R"({"develop": {"sectInfo": {"sects": {"Sect_3": {"catalog": {"level": 2}}}}}})",
       R"({"develop": {"sectInfo": {"sects": {"Sect_3": 1}}}})"},
      {"postures", R"({"develop": {"sectInfo": {"sects": {"Sect_1": {"postures": {"Sect_1_P1": {"level": 5}}}}}}})",
       R"({"develop": {"sectInfo": 1}})"},
      {"postures of the hero's sect",
       R"({"develop": {"sectInfo": {"sects": {"Sect_3": {"postures": {"Sect_3_P1": {"level": 20}}}}}}})",
       R"({"develop": {"sectInfo": {"sects": {"Sect_3": {"postures": {"Sect_3_P1": 1}}}}}})"},
      {"signets", R"({"develop": {"signetInfo": {"signets": {"7": {"id": "Signet1_1", "level": 2, "lock": "0"}}}}})",
       R"({"develop": {"signetInfo": {"signets": {"7": 1}}}})"},
      {"mask halls",
       R"({"develop": {"inheritanceMuseumData": {"Hall001": {"status": 2, "slots": {"Hall001_S1": {"heroId": "Heritage_H002"}}}}}})",
       nullptr},
      {"another hero's star skill", R"({"develop": {"heroes": {"H012": {"level": 1, "star": 5}}}})", nullptr},
  };
  for (const Source& source : sources) {
    DevelopWorld player;
    // The hero already has a level, quality and stars, so each source is measured on top of other
    // attributes. The reference taken below must stay valid through the change and the removal,
    // because the hero is updated in place.
    player.change(R"({"level": 60, "develop": {"heroes": {"H002": {"level": 50, "quality": 40, "star": 4}}}})");
    Hero& hero = player.hero("H002");
    const AttrNumbers before = hero.getAttributes();
    const double combat = hero.getCombat();
    player.change(source.change);
    // The sources raise different attributes, so the combat value serves as the common measure of
    // a gain.
    EXPECT_GT(hero.getCombat(), combat) << source.name;
    if (!source.removal) continue;
    player.remove(source.removal);
    // The comparison is exact on purpose: a source that leaves even a rounding error behind fails
    // here.
    EXPECT_EQ(hero.getAttributes(), before) << source.name;
    EXPECT_EQ(hero.getCombat(), combat) << source.name;
  }
}

TEST(HeroAttributes, MasksGiveMoreWithTheStarsOfTheirHero) {
  DevelopWorld player;
  player.change(R"({"level": 60, "develop": {"heroes": {"H002": {"level": 50, "star": 4}},
      "inheritanceMuseumData": {"Hall001": {"status": 2, "slots": {"Hall001_S1": {"heroId": "Heritage_H002"}}}}}})");
  const HeritageSlotModel& slot =
      *player.world.get<HeritageHallList>().getHallById("Hall001")->getSlotById("Hall001_S1");
  const double alone = slot.getCurHero()->getAttrConfig()->attrList.front().attrNum;
  const auto& groups = player.world.get<EffectManager>().groups();
  // The hall's effects form a group of their own, whose name ends with the id of the hall.
  const auto given = std::ranges::find_if(groups, [](const auto& group) { return group.first.ends_with("/Hall001"); });
  ASSERT_NE(given, groups.end());
  // The two shares are added, 1 + 0.03 + 0.04 = 1.07. Multiplied with each other they would give
  // 1.0712, which this check tells apart.
  EXPECT_DOUBLE_EQ(given->second.attributes.front().attrNum, alone * 1.07) << "3% for one hero, 4% for its four stars";
}

/// The skill has the main flag "1" and the secondary flag "2".
TEST(HallSkills, CountMoreForHeroesWithMoreOfTheirFlags) {
  ConfigReader tables;
  tables.setField("Skill", "Hall001_Skill", "HeritageTag", DevelopWorld::json(R"(["1", "2"])"));
  tables.setField("ConfigValue", "HeritageSkill_SecondTag", "content", DevelopWorld::json(R"(["2"])"));
  ManualClock clock;
  GeneralRandom random{1};
  World world{clock, random, tables, testStrings()};
  const HeritageHallSkill& skill = world.get<HeritageHallList>().getHallById("Hall001")->getSkill();
  // Each character of the text is one flag that the hero has. The main flag counts 1 and the
  // secondary one 0.5, so "12" gives 1.5 and a hero without either flag gives 0.
  for (const auto& [flags, share] : {std::pair{"", 0.0}, {"1", 1.0}, {"2", 0.5}, {"12", 1.5}})
    EXPECT_EQ(skill.factorFor(
                  [flags](const std::string& flag) { return std::string(flags).find(flag) != std::string::npos; }),
              share)
        << flags;
}

// When a player logs in, heroes and skills come in one change, so the first hero is there before the skills are read.
TEST(HeroAttributes, CountMythSkillsOnceInWhateverOrderTheDataComes) {
  const std::string hero = R"("develop": {"heroes": {"H002": {"level": 50}}})";
  const std::string skill = R"("mythData": {"dpSkills": {"SK_MythDPReward_MM01_1": 1}})";
  DevelopWorld heroFirst, together;
  heroFirst.change("{" + hero + "}");
  const double before = heroFirst.hero("H002").getAttr("ATK", GameEnvType::kMyth);
  heroFirst.change("{" + skill + "}");
  // This value, reached with two separate changes, is what the other player must reach with a
  // single one.
  const double attack = heroFirst.hero("H002").getAttr("ATK", GameEnvType::kMyth);
  EXPECT_GT(attack, before);
  // Creates the list before the data comes, so that it is already there to take in the hero when
  // the change is applied.
  together.world.get<HeroList>();
  together.change("{" + hero + ", " + skill + "}");
  EXPECT_EQ(together.hero("H002").getAttr("ATK", GameEnvType::kMyth), attack);
  // The same skill sent once more must replace its earlier effect and not add a second one.
  together.change("{" + skill + "}");
  EXPECT_EQ(together.hero("H002").getAttr("ATK", GameEnvType::kMyth), attack);
}

TEST(HeroAttributes, CountEffectsOnlyInTheirEnvironmentAndForTheirGroup) {
  DevelopWorld player;
  player.change(R"({"develop": {"heroes": {"H002": {"level": 50}, "H011": {"level": 50}}}})");
  const double everywhere = player.hero("H002").getAttr("ATK");
  SkillEffect effect(player.world, AttrSystemName::kArtifactPoint, "test");
  const auto give = [&](AttrEffect given) { effect.createEffect({std::move(given)}); };

  // The amount counts just where the environment is named: getAttr without one stays the same, and
  // with "ARENA" it is higher by exactly 100.
  give(AttrEffectFormula::createEffect("ATK", 100, "ARENA"));
  EXPECT_EQ(player.hero("H002").getAttr("ATK"), everywhere);
  EXPECT_EQ(player.hero("H002").getAttr("ATK", "ARENA"), everywhere + 100);

  // A rate of 1 adds the whole value once more and so doubles it. This call also replaces the
  // ARENA effect from above, since both come from the same SkillEffect.
  give(AttrEffectFormula::createEffect("ATK_RATE", 1, "ALL", "TANK"));
  EXPECT_EQ(player.hero("H002").getAttr("ATK"), everywhere) << "H002 is no TANK";
  const double guard = player.hero("H011").getAttr("ATK");
  effect.removeEffect();
  // H011 is in the group, so its attack was doubled and falls back to half. The tolerance allows
  // for rounding.
  EXPECT_NEAR(player.hero("H011").getAttr("ATK"), guard / 2, 1);
}

TEST(Reborn, SmallGainsOfExperienceAddUpToAnExpItem) {
  DevelopWorld player;
  player.change(R"({"level": 60, "develop": {"heroes": {"H002": {"level": 1, "exp": 5}}}})");
  const std::int64_t itemExp = testConfig().getRecordById("Item", "IM_CocoaExp")["Exp"].integer();
  // One point less than an item is worth gives no item, and the exact amount gives one entry. The
  // 5 points that the hero holds are not added to the gain, or the first call would already reach
  // an item. The worth is read from the table, so the test still holds when the table changes.
  EXPECT_TRUE(Reborn(player.world).expItemsWorth(player.hero("H002"), {1, itemExp - 1, 0}).empty());
  EXPECT_EQ(Reborn(player.world).expItemsWorth(player.hero("H002"), {1, itemExp, 0}).size(), 1u);
}

TEST(HeroEquip, IsAsBeforeAfterAPreview) {
  DevelopWorld player;
  player.change(
      R"({"develop": {"heroes": {"H002": {"level": 50, "equips": {"H002_E1": {"level": 20, "star": 4, "evolve": 1, "quality": 21, "qualityId": "R_1_21",
      "equipRefineInfo": {"HER_E1_R_1": {"equipRefineAttr": {"num": 50}, "tempAttrRefine": {"num": 90}}}}}}}}})");
  Hero& hero = player.hero("H002");
  HeroEquip& equip = *hero.getEquipByPos(1);
  const double before = hero.getAttr("ATK");
  double bare = 0, refined = 0;
  // The preview lasts as long as the callback runs, so the attributes of the bare equipment must
  // be read inside it and kept in a local variable.
  equip.setPreviewEquipBaseAttr([&] {
    bare = hero.getAttr("ATK");
    EXPECT_EQ(hero.getRelationById(equip.getRelationId())->getLevel(), 1) << "the relation stays";
  });
  // Here the refining that is not yet accepted counts in place of the current one: 90 instead of
  // 50, which gives the 40 more attack expected below.
  equip.setPreviewEquipRefineAttr([&] { refined = hero.getAttr("ATK"); });
  EXPECT_LT(bare, before);
  EXPECT_EQ(refined, before + 40);
  EXPECT_EQ(hero.getAttr("ATK"), before);
  EXPECT_EQ(equip.getLevel(), 20);
}

}  // namespace
}  // namespace qel
