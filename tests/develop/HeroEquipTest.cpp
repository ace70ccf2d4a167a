/*
 * Checks what equipment adds to a hero, how it is named, and how far its refined numbers can go.
 * Except for the plain formula, data goes in as changes from a server, and a later change adds to
 * what earlier ones said. EquipGrowth works out new numbers and refusals, but a test has to send a
 * result back through weapon() before the equipment has it.
 */
#include <gtest/gtest.h>

#include "DevelopWorld.h"
#include "protocol/develop.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "support/NotEmpty.h"

namespace qel {
namespace {

struct HeroEquipTest : testing::Test {
  /// H002's weapon, after a change from the server.
  HeroEquip& weapon(const std::string& data) {
    player.change(R"({"develop": {"heroes": {"H002": {"equips": {"H002_E1": )" + data + "}}}}}");
    return *player.hero("H002").getEquipByPos(1);
  }
  DevelopWorld player;
};

// The plain numbers are added up before the factor multiplies them: (8 + 10 + 200) * 1.04 is
// 226.72. getAttNumByIndex gives that exact product, while getAttrList gives what players see,
// here 226. A rate such as 0.01 is shown uncut.
TEST_F(HeroEquipTest, GivesMoreByLevelStarAndQuality) {
  struct Case {
    const char* equip;
    int star, level;
    const char* quality;
    const char* attr;
    double exact, shown;
  };
  const Case cases[] = {
      {"H002_E1", 2, 10, "R_1_10", "ATK", (8 + 10 + 200) * 1.04, 226},
      // In binary the product is slightly less than 805, but players must see 805.
      {"H002_E1", 6, 102, "R_1_10", "ATK", 700 * 1.15, 805},
      // Stars don't multiply rates.
      {"H002_E3", 5, 10, "R_3_10", "HURTRATE", 0.01, 0.01},
      // Weapons give no health.
      {"H002_E1", 2, 10, "R_2_10", "HP", 0, 0},
  };
  for (const Case& c : cases) {
    EXPECT_DOUBLE_EQ(HeroEquipAttribute::getAttNumByIndex(player.world, c.equip, c.star, c.level, c.quality, c.attr),
                     c.exact)
        << c.attr;
    EXPECT_DOUBLE_EQ(HeroEquipAttribute::getAttrList(player.world, c.equip, c.star, c.level, c.quality).front().attrNum,
                     c.shown)
        << c.attr;
  }
}

TEST_F(HeroEquipTest, HasAnotherNameOnceAwakened) {
  const HeroEquip& equip = weapon(R"({"qualityId": "R_1_22", "quality": 22})");
  // A copy, because equip refers to the live equipment, which the next change renames.
  const std::string first = equip.getName();
  weapon(R"({"evolve": 1})");
  EXPECT_TRUE(first.ends_with("+2") && equip.getName().ends_with("+2"));
  EXPECT_NE(equip.getName(), first);
}

TEST_F(HeroEquipTest, RefinedNumbersStayWithinALimitThatCanBeRaisedOnlySoFar) {
  const HeroEquip& equip =
      weapon(R"({"star": 3, "equipRefineInfo": {"HER_E1_R_1": {"equipRefineAttr": {"num": 359}}}})");
  const EquipRefineSlot& slot = *equip.getRefineSlotById("HER_E1_R_1");
  const EquipGrowth growth(player.world);
  // Rolls are random, so many are needed to catch one outside the range. None is sent back, so
  // each starts from 359 under a limit of 360.
  for (int i = 0; i < 50; ++i) {
    const auto rolled = growth.refine(equip, true, {"HER_E1_R_2"});
    ASSERT_EQ(rolled.size(), 1u) << "one is locked, the others wait for more stars";
    ASSERT_GE(rolled.at("HER_E1_R_1"), 359);
    ASSERT_LE(rolled.at("HER_E1_R_1"), 360);
  }

  weapon(R"({"equipRefineInfo": {"HER_E1_R_1": {"equipRefineAttr": {"num": 360}}}})");
  EXPECT_TRUE(growth.refine(equip, false, {"HER_E1_R_2"}).empty()) << "a full number could only get worse";
  EXPECT_NE(growth.refineStep(equip, false, {"HER_E1_R_2"}).refusal, 0) << "and nobody pays for that";

  int raises = 0;
  // Each result goes back through weapon(), or the limit would stay where it is and the refusal
  // would never come. The bound of 100 ends the loop in that case. The limit has to stop at 432,
  // which is 72 above the 360 it began with.
  for (; growth.limitStep(equip).refusal == 0 && raises < 100; ++raises) {
    EXPECT_EQ(growth.limitStep(equip).costs.size(), 2u) << "gold and items";
    const auto raised = growth.raiseLimits(equip);
    ASSERT_EQ(raised.size(), 1u) << "nothing to raise where nothing was refined";
    weapon(R"({"equipRefineInfo": {"HER_E1_R_1": {"equipRefineAttr": {"limit": )" +
           std::to_string(raised.at("HER_E1_R_1")) + "}}}}");
  }
  EXPECT_GE(raises, 5);
  EXPECT_EQ(growth.limitStep(equip).refusal, protocol::develop::kLevelLimit);
  EXPECT_EQ(slot.getModfRefineLimit(), "432");
}

TEST_F(HeroEquipTest, EveryRaiseOfALimitIsLargeEnoughToBeShown) {
  const HeroEquip& equip = weapon(R"({"star": 8, "equipRefineInfo": {"HER_E1_R_1": {"equipRefineAttr": {"num": 1}},
      "HER_E1_R_4": {"equipRefineAttr": {"num": 0.0001}}}})");
  // Nothing is sent back here either, so all passes raise from the same data.
  for (int i = 0; i < 20; ++i)
    for (const auto& [id, limit] : notEmpty(EquipGrowth(player.world).raiseLimits(equip)))
      EXPECT_NE(equip.getRefineSlotById(id)->shown(limit), equip.getRefineSlotById(id)->shown(0)) << id;
}

TEST_F(HeroEquipTest, ALockedRefinedNumberDoesNotCount) {
  weapon(R"({"equipRefineInfo": {"HER_E1_R_1": {"equipRefineAttr": {"num": 50}}}})");
  const double with = player.hero("H002").getAttr("ATK");
  // Only the lock is sent, so the 50 is still known and comes back with the next change.
  weapon(R"({"equipRefineInfo": {"HER_E1_R_1": {"rebornLock": 0}}})");
  EXPECT_EQ(player.hero("H002").getAttr("ATK"), with - 50);
  weapon(R"({"equipRefineInfo": {"HER_E1_R_1": {"rebornLock": 1}}})");
  EXPECT_EQ(player.hero("H002").getAttr("ATK"), with);
}

}  // namespace
}  // namespace qel
