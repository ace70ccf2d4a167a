/*
 * Checks the catalogs and postures of a sect: what they give, when they may be raised and how long
 * they rest afterwards. Most tests edit the tables, send levels through PlayerSync and then ask
 * the same catalog and posture again. SectGrowth names the first reason against a raise, so a test
 * for one reason must have cleared the others before.
 */
#include <gtest/gtest.h>

#include "DevelopWorld.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/sect/SectGrowth.h"
#include "support/NotEmpty.h"

namespace qel {
namespace {

using namespace protocol::develop;

/// Uses tables of its own, because some tests change them.
struct Sects : testing::Test {
  // Members are made in this order and each needs those above: the world takes the tables, the
  // list comes from the world, and the catalog and posture come from the list. The last two are
  // references, so the tests rely on new data being written into the same objects.
  ConfigReader tables;
  ManualClock clock;
  GeneralRandom random{7};
  World world{clock, random, tables, testStrings()};
  SectList& sects = world.get<SectList>();
  SectCatalog& catalog = sects.getSectById("Sect_2")->catalog;
  SectPosture& posture = *sects.getPostureById("Sect_2_P1");

  void change(const char* table, const char* id, const char* field, const char* value) {
    tables.setField(table, id, field, DevelopWorld::json(value));
  }
  // Takes the data of Sect_2 alone. What it doesn't name stays, so the level of the catalog and
  // that of the posture can be sent separately.
  void receive(const std::string& sect) {
    world.get<PlayerSync>().apply(
        DevelopWorld::json(R"({"player": {"develop": {"sectInfo": {"sects": {"Sect_2": )" + sect + "}}}}}"));
  }
  void setCatalogLevel(int level) { receive(R"({"catalog": {"level": )" + std::to_string(level) + "}}"); }
  void setPostureLevel(int level) {
    receive(R"({"postures": {"Sect_2_P1": {"level": )" + std::to_string(level) + "}}}");
  }
};

TEST_F(Sects, CatalogsRaiseWhatPosturesGive) {
  change("SkillAttrEffect", "Attr_Sect_2_P1", "AttrType", R"(["ATK"])");
  // A first value and what each further level adds: level 3 gives 100 + 2 * 50 = 200. The catalog
  // at level 10 then raises that by a fifth, to 240.
  change("SkillAttrEffect", "Attr_Sect_2_P1", "Value", "[[100, 50]]");
  // Looks the group up each time, because the effects change with every message. Without a group
  // the posture gives 0.
  const auto given = [this] {
    const auto& groups = world.get<EffectManager>().groups();
    const auto found = groups.find("SectPostureNormal/Sect_2_P1");
    return found == groups.end() ? 0 : found->second.attributes.front().attrNum;
  };
  setPostureLevel(3);
  EXPECT_EQ(given(), 200);
  setCatalogLevel(10);
  EXPECT_DOUBLE_EQ(given(), 240);
  receive(R"({"catalog": {"level": null}, "postures": {"Sect_2_P1": {"level": false}}})");
  EXPECT_DOUBLE_EQ(given(), 240) << "that says nothing about them";
  EXPECT_EQ(posture.getAttrMapByEvn(true)->attrMap["ATK"], 200) << "what the posture gives by itself";
  EXPECT_EQ(posture.getAttrMapByEvn(true, 1)->attrMap["ATK"], 100);
  EXPECT_FALSE(posture.getAttrMapByEvn(false));
  // With a range the same numbers move to the other side: they are no longer found with true, but
  // with false.
  change("SkillAttrEffect", "Attr_Sect_2_P1", "EffectRange", R"(["ARENA"])");
  EXPECT_FALSE(posture.getAttrMapByEvn(true));
  EXPECT_TRUE(posture.getAttrMapByEvn(false));
}

TEST_F(Sects, PosturesGainSpecialLevelsAndQualitiesAtCertainLevels) {
  // A special level counts the numbers in the list that are reached, so level 4 has one and level
  // 12 has all three.
  change("SectPosture", "Sect_2_P1", "SpSkill", R"({"attr": "Attr_Sect_2_P1_Sp", "level": [1, 5, 10]})");
  change("SectPosture", "Sect_2_P1", "QualityData", R"([{"Level": 4}, {"Level": "12"}])");
  struct Case {
    int level, special, quality;
  };
  // A quality is offered only at exactly the level that its entry names: the first at 4, none at
  // 5, the second at 12. A level written as text counts too.
  for (const Case& c : {Case{0, 0, 0}, {1, 1, 0}, {4, 1, 1}, {5, 2, 0}, {12, 3, 2}}) {
    setPostureLevel(c.level);
    EXPECT_EQ(posture.getSpSkillLevel(), c.special) << c.level;
    EXPECT_EQ(posture.getCurQualityUp(), c.quality) << c.level;
  }
  // The posture is still at level 12, but once it has the second quality there is nothing left to
  // offer.
  receive(R"({"postures": {"Sect_2_P1": {"quality": 2}}})");
  EXPECT_EQ(posture.getCurQualityUp(), 0);
}

TEST_F(Sects, CatalogsAndPosturesCoolDownAfterARaise) {
  change("SectCatalog", "Sect_2_C", "CatalogCD", "[60, 120]");
  change("SectCatalog", "Sect_2_C", "CatalogCDCost", "[5]");
  // The step from level 2 to level 3 uses two rows: the time stands in the row of the level that
  // was left, the cost in that of the level that was reached.
  change("SectPostureLevel", "Sect_2_P1_2", "CD", "30");
  change("SectPostureLevel", "Sect_2_P1_3", "CDCost", "7");
  const auto numbersOf = [](const SectCoolDown& coolDown) {
    return std::pair<double, int>(coolDown.cd, coolDown.cost);
  };
  using CoolDown = std::pair<double, int>;
  // At level 0 nothing has been raised yet, so there is nothing to wait for.
  EXPECT_EQ(numbersOf(catalog.getCDData()), CoolDown(0, 0));
  setCatalogLevel(1);
  EXPECT_EQ(numbersOf(catalog.getCDData()), CoolDown(60, 5));
  setCatalogLevel(9);
  EXPECT_EQ(numbersOf(catalog.getCDData()), CoolDown(120, 5)) << "a short list goes on as it ends";
  EXPECT_EQ(numbersOf(posture.getCDData()), CoolDown(0, 0));
  setPostureLevel(3);
  EXPECT_EQ(numbersOf(posture.getCDData()), CoolDown(30, 7)) << "for the step that was taken";
}

TEST_F(Sects, RefuseARaiseWithTheReason) {
  const SectGrowth growth(world);
  const auto catalogRefusal = [&] { return growth.catalogStep(*sects.getSectById("Sect_2")).refusal; };
  const auto postureRefusal = [&](const char* id) { return growth.postureStep(*sects.getPostureById(id)).refusal; };
  const auto setPlayerLevel = [&](int level) {
    world.get<PlayerSync>().apply(Value::map({{"player", Value::map({{"level", level}})}}));
  };
  // No player level has been sent yet, and that alone keeps the sect locked.
  EXPECT_EQ(catalogRefusal(), kLocked);
  setPlayerLevel(60);
  EXPECT_EQ(catalogRefusal(), 0);
  change("SectCatalog", "Sect_2_C", "CatalogCondition", R"([{"conditionType": "PlayerLevelReach", "factor1": [61]}])");
  EXPECT_EQ(catalogRefusal(), kConditionMissing);
  setPlayerLevel(61);
  EXPECT_EQ(catalogRefusal(), 0);
  setCatalogLevel(catalog.getConfig()["CatalogLevel"].asInt());
  EXPECT_EQ(catalogRefusal(), kLevelLimit);

  EXPECT_EQ(postureRefusal("Sect_2_P2"), kLocked);
  // A lock of 1 means that the posture is open. The second one still waits until the first has a
  // level.
  receive(R"({"postures": {"Sect_2_P1": {"lock": 1}, "Sect_2_P2": {"lock": 1}}})");
  EXPECT_TRUE(sects.getNewStatus());
  EXPECT_EQ(postureRefusal("Sect_2_P2"), kConditionMissing) << "one after the other";
  setPostureLevel(1);
  EXPECT_EQ(postureRefusal("Sect_2_P2"), 0);
  // The row of the present level holds the condition for leaving it. P2 is at level 0, and the
  // player's 61 falls short of 62.
  change("SectPostureLevel", "Sect_2_P2_0", "LevelCondition",
         R"([{"conditionType": "PlayerLevelReach", "factor1": [62]}])");
  EXPECT_EQ(postureRefusal("Sect_2_P2"), kConditionMissing);
  // At its highest level a posture can still gain a quality, so only quality and level together
  // end its growth.
  setPostureLevel(posture.getMaxLevel());
  EXPECT_EQ(postureRefusal("Sect_2_P1"), 0) << "its last quality";
  receive(R"({"postures": {"Sect_2_P1": {"quality": 4}}})");
  EXPECT_EQ(postureRefusal("Sect_2_P1"), kLevelLimit);
}

/// A catalog names what its next level opens, and each posture names the level that opens it. Both must agree.
TEST_F(Sects, CatalogsOpenPosturesAtTheLevelsThatBothName) {
  for (const auto& sect : notEmpty(sects.getSects())) {
    std::map<std::string, int> promised;
    for (int level = 0; level < 20; ++level) {
      // Goes past PlayerSync and straight to the catalog, which is enough to ask what the next
      // level opens. Levels 0 to 19 cover what opens at 1 to 20.
      sect->catalog.sync(Value::map({{"level", level}}));
      for (const auto& unlock : sect->catalog.getNextLevelUnlock()) promised[unlock.unlockId] = level + 1;
    }
    for (const auto& posture : notEmpty(sect->postures))
      EXPECT_EQ(promised[posture->getId()], posture->getConfig()["UnlockCondition"].at(0)["CatalogLevel"].integer())
          << posture->getId();
  }
}

}  // namespace
}  // namespace qel
