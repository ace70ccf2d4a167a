/*
 * Checks how a HeroPrototype turns a hero's row in the tables into attributes, restraints, skill
 * slots and soul slots. A test first edits the row of H002 and then calls hero(), which builds a
 * new prototype from it. A prototype made before an edit is no use for checking that edit.
 */
#include <gtest/gtest.h>

#include "DevelopWorld.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/hero/HeroPrototype.h"

namespace qel {
namespace {

struct HeroPrototypeTest : testing::Test {
  void setField(const char* field, const char* value) {
    tables.setField("HeroBase", "H002", field, DevelopWorld::json(value));
  }
  HeroPrototype hero() { return HeroPrototype(world, "H002"); }

  // These tables belong to one test, so edits don't reach another. The world takes the clock, the
  // random numbers and the tables, so it must be declared after them.
  ConfigReader tables;
  ManualClock clock;
  GeneralRandom random{1};
  World world{clock, random, tables, testStrings()};
};

TEST_F(HeroPrototypeTest, ReadsAttributesAndRestraints) {
  setField("CritRate", "0.3");
  // A restraint's key is the target followed by the attribute without its "co_" and in capitals,
  // so TANK under co_hurtrate becomes TANKHURTRATE.
  setField("RestrainAttr", R"({"co_hurtrate": {"SECT4": 0.05, "TANK": 0.1}, "co_unblockrate": {"SECT4": 0.2}})");
  const HeroPrototype read = hero();
  EXPECT_EQ(read.getBasicAttrNumByType(HeroAttributeType::kCritRate), 0.3);
  EXPECT_EQ(read.getBasicAttrNumByType(HeroAttributeType::kReflection), 0);
  EXPECT_EQ(read.getBaseNumByType(HeroAttributeType::kHp), 320);
  EXPECT_FALSE(read.getBaseNumByType(HeroAttributeType::kCritRate));
  EXPECT_EQ(read.getRestrainMap(),
            (std::map<std::string, double>{{"SECT4HURTRATE", 0.05}, {"SECT4UNBLOCKRATE", 0.2}, {"TANKHURTRATE", 0.1}}));
  EXPECT_EQ(read.getStarCostFragByStar(5), tables.getRecordById("HeroStarBase", "H002_ST5")["StarUpFactor"].integer());

  // An attribute that isn't known stops the prototype from being built at all.
  setField("RestrainAttr", R"({"co_luck": {"SECT4": 1}})");
  EXPECT_THROW(hero(), std::runtime_error);
}

TEST_F(HeroPrototypeTest, OfSeveralSlotsAStarOpensTheOneWithTheHaloSkill) {
  // Three slots open at star 3, and the halo skill decides for Passive2. Star 4 is in no entry,
  // which covers a search that finds nothing.
  setField("SkillUnlockStar", R"({"Unique": 3, "Passive1": 3, "Passive2": 3, "Skill3": 5})");
  setField("HaloSkill", R"("SK_H002_P2")");
  EXPECT_EQ(hero().getSlotIdByUnLockSkill(3), "Passive2");
  EXPECT_EQ(hero().getSlotIdByUnLockSkill(5), "Skill3");
  EXPECT_EQ(hero().getSlotIdByUnLockSkill(4), "");
  setField("SkillUnlockStar", R"({"Passive1": 3, "Unique": 3})");
  setField("HaloSkill", R"("")");
  EXPECT_EQ(hero().getSlotIdByUnLockSkill(3), "Passive1");
}

TEST_F(HeroPrototypeTest, SortsItsFlagsAndSoulSlots) {
  setField("Flags", R"(["WOLF", "SECT3", "MALE", "DRAGON"])");
  // Slots come out by their number from high to low, whichever hero they name: 5, 2, 1, 1. Of the
  // two with number 1, H002 stays before H007.
  setField("Soul", R"(["H007_SS2", "H002_SS1", "H007_SS1", "H002_SS5"])");
  const HeroPrototype sorted = hero();
  EXPECT_EQ(sorted.getSectFlagList(), std::vector<std::string>{"SECT3"});
  EXPECT_EQ(sorted.getHeritageFlags(), (std::vector<std::string>{"WOLF", "DRAGON"}));
  EXPECT_FALSE(sorted.hasHeritageFlag("MALE"));

  std::string slots, own;
  for (const auto& soul : sorted.getUnlockSoulList()) slots += soul.slotId + " ";
  for (const auto& soul : sorted.getOwnSoulList()) own += soul.soulId + std::to_string(soul.index) + " ";
  EXPECT_EQ(slots, "H002_SS5 H007_SS2 H002_SS1 H007_SS1 ");
  EXPECT_EQ(own, "H002_Soul1 H007_Soul2 ") << "only slots with a soul of their own count";
  EXPECT_EQ(sorted.getSoulSlotIdByQuality(20), (std::vector<std::string>{"H002_SS1", "H007_SS1"}));
}

}  // namespace
}  // namespace qel
