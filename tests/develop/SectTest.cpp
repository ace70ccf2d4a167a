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
  ConfigReader tables;
  ManualClock clock;
  GeneralRandom random{7};
  World world{clock, random, tables, testStrings()};
  SectList& sects = world.get<SectList>();
  SectCatalog& book = sects.getSectById("Sect_2")->catalog;
  SectPosture& pose = *sects.getPostureById("Sect_2_P1");

  void change(const char* table, const char* id, const char* field, const char* value) {
    tables.setField(table, id, field, DevelopWorld::json(value));
  }
  void know(const std::string& sect) {
    world.get<PlayerSync>().apply(
        DevelopWorld::json(R"({"player": {"develop": {"sectInfo": {"sects": {"Sect_2": )" + sect + "}}}}}"));
  }
  void bookAt(int level) { know(R"({"catalog": {"level": )" + std::to_string(level) + "}}"); }
  void poseAt(int level) { know(R"({"postures": {"Sect_2_P1": {"level": )" + std::to_string(level) + "}}}"); }
};

TEST_F(Sects, BooksRaiseWhatPosesGive) {
  change("SkillAttrEffect", "Attr_Sect_2_P1", "AttrType", R"(["ATK"])");
  change("SkillAttrEffect", "Attr_Sect_2_P1", "Value", "[[100, 50]]");
  const auto given = [this] {
    const auto& groups = world.get<EffectManager>().groups();
    const auto found = groups.find("SectPostureNormal/Sect_2_P1");
    return found == groups.end() ? 0 : found->second.attributes.front().attrNum;
  };
  poseAt(3);
  EXPECT_EQ(given(), 200);
  bookAt(10);
  EXPECT_DOUBLE_EQ(given(), 240);
  know(R"({"catalog": {"level": null}, "postures": {"Sect_2_P1": {"level": false}}})");
  EXPECT_DOUBLE_EQ(given(), 240) << "that says nothing about them";
  EXPECT_EQ(pose.getAttrMapByEvn(true)->attrMap["ATK"], 200) << "what the pose gives by itself";
  EXPECT_EQ(pose.getAttrMapByEvn(true, 1)->attrMap["ATK"], 100);
  EXPECT_FALSE(pose.getAttrMapByEvn(false));
  change("SkillAttrEffect", "Attr_Sect_2_P1", "EffectRange", R"(["ARENA"])");
  EXPECT_FALSE(pose.getAttrMapByEvn(true));
  EXPECT_TRUE(pose.getAttrMapByEvn(false));
}

TEST_F(Sects, PosesGrowInSteps) {
  change("SectPosture", "Sect_2_P1", "SpSkill", R"({"attr": "Attr_Sect_2_P1_Sp", "level": [1, 5, 10]})");
  change("SectPosture", "Sect_2_P1", "QualityData", R"([{"Level": 4}, {"Level": "12"}])");
  struct Case {
    int level, special, quality;
  };
  for (const Case& c : {Case{0, 0, 0}, {1, 1, 0}, {4, 1, 1}, {5, 2, 0}, {12, 3, 2}}) {
    poseAt(c.level);
    EXPECT_EQ(pose.getSpSkillLevel(), c.special) << c.level;
    EXPECT_EQ(pose.getCurQualityUp(), c.quality) << c.level;
  }
  know(R"({"postures": {"Sect_2_P1": {"quality": 2}}})");
  EXPECT_EQ(pose.getCurQualityUp(), 0);
}

TEST_F(Sects, BooksAndPosesRestAfterARaise) {
  change("SectCatalog", "Sect_2_C", "CatalogCD", "[60, 120]");
  change("SectCatalog", "Sect_2_C", "CatalogCDCost", "[5]");
  change("SectPostureLevel", "Sect_2_P1_2", "CD", "30");
  change("SectPostureLevel", "Sect_2_P1_3", "CDCost", "7");
  const auto told = [](const SectCoolDown& rest) { return std::pair<double, int>(rest.cd, rest.cost); };
  using Rest = std::pair<double, int>;
  EXPECT_EQ(told(book.getCDData()), Rest(0, 0));
  bookAt(1);
  EXPECT_EQ(told(book.getCDData()), Rest(60, 5));
  bookAt(9);
  EXPECT_EQ(told(book.getCDData()), Rest(120, 5)) << "a short list goes on as it ends";
  EXPECT_EQ(told(pose.getCDData()), Rest(0, 0));
  poseAt(3);
  EXPECT_EQ(told(pose.getCDData()), Rest(30, 7)) << "for the step that was taken";
}

TEST_F(Sects, SayWhatStandsInTheWay) {
  const SectGrowth growth(world);
  const auto bookStep = [&] { return growth.catalogStep(*sects.getSectById("Sect_2")).refusal; };
  const auto poseStep = [&](const char* id) { return growth.postureStep(*sects.getPostureById(id)).refusal; };
  const auto reach = [&](int level) {
    world.get<PlayerSync>().apply(Value::map({{"player", Value::map({{"level", level}})}}));
  };
  EXPECT_EQ(bookStep(), kLocked);
  reach(60);
  EXPECT_EQ(bookStep(), 0);
  change("SectCatalog", "Sect_2_C", "CatalogCondition", R"([{"conditionType": "PlayerLevelReach", "factor1": [61]}])");
  EXPECT_EQ(bookStep(), kConditionMissing);
  reach(61);
  EXPECT_EQ(bookStep(), 0);
  bookAt(book.getConfig()["CatalogLevel"].asInt());
  EXPECT_EQ(bookStep(), kLevelLimit);

  EXPECT_EQ(poseStep("Sect_2_P2"), kLocked);
  know(R"({"postures": {"Sect_2_P1": {"lock": 1}, "Sect_2_P2": {"lock": 1}}})");
  EXPECT_TRUE(sects.getNewStatus());
  EXPECT_EQ(poseStep("Sect_2_P2"), kConditionMissing) << "one after the other";
  poseAt(1);
  EXPECT_EQ(poseStep("Sect_2_P2"), 0);
  change("SectPostureLevel", "Sect_2_P2_0", "LevelCondition",
         R"([{"conditionType": "PlayerLevelReach", "factor1": [62]}])");
  EXPECT_EQ(poseStep("Sect_2_P2"), kConditionMissing);
  poseAt(pose.getMaxLevel());
  EXPECT_EQ(poseStep("Sect_2_P1"), 0) << "its last quality";
  know(R"({"postures": {"Sect_2_P1": {"quality": 4}}})");
  EXPECT_EQ(poseStep("Sect_2_P1"), kLevelLimit);
}

/// A book names what its next level opens, and each pose names the level that opens it. Both must agree.
TEST_F(Sects, BooksOpenWhatTheyPromise) {
  for (const auto& sect : notEmpty(sects.getSects())) {
    std::map<std::string, int> promised;
    for (int level = 0; level < 20; ++level) {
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
