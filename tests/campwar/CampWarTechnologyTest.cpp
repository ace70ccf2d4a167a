// What techs cost and give. The numbers were computed from the tables by hand.
#include "qel/gameplay/campwar/model/CampWarTechnology.h"

#include <gtest/gtest.h>

#include "support/Tables.h"

namespace qel {
namespace {

// Builds the techs directly from the tables and the given levels, without a client or server, so a
// test states its whole input in one line. The tests then ask such an object for requirements,
// prices and bonuses. The shared levels of the camp are pairs, and in {1, 50} the 50 doesn't lower
// the price of 600.
CampWarTechnology techs(int base, CampWarTechnology::Levels own, CampWarTechnology::SharedLevels camp = {},
                        int week = 1) {
  return {testConfig(), "GBMap6_6", base, std::move(own), std::move(camp), week};
}

TEST(CampWarTechnology, NeedsALevelOfTheBaseOrAnotherTech) {
  EXPECT_EQ(techs(0, {}).getMissing("GBT_P_Elbows"), "GBMap6_6_Base_1");
  EXPECT_TRUE(techs(1, {}).isTechPointCanUnlock("GBT_P_Elbows"));
  EXPECT_EQ(techs(3, {}).getMissing("GBT_P_Glasses"), "GBT_P_Elbows");
  EXPECT_FALSE(techs(7, {{"GBT_P_Elbows", 5}}).isTechPointCanUnlock("GBT_P_Elbows")) << "it has no sixth level";
  EXPECT_EQ(techs(1, {{"GBT_P_Elbows", 2}}).getPrice("GBT_P_Elbows"), 80);
  EXPECT_FALSE(techs(7, {}, {}, 1).isTechPointCanUnlock("GBT_G2_1")) << "of the second week";
  EXPECT_TRUE(techs(0, {}, {}, 2).isTechPointCanUnlock("GBT_G2_1"));
  EXPECT_EQ(techs(0, {}, {{"GBT_G1_1", {1, 50}}}).getPrice("GBT_G1_1"), 600);
}

TEST(CampWarTechnology, GivesArmiesDamageBeforeFightsAndHigherEarnings) {
  EXPECT_EQ(techs(7, {}).getTeamCount(), 3);
  EXPECT_EQ(techs(7, {}).getMatrixId(), "BM_GroupBattle1");
  const CampWarTechnology four = techs(7, {{"GBT_P_Squeeze", 1}});
  EXPECT_EQ(four.getTeamCount(), 3);
  EXPECT_EQ(four.getMatrixId(), "BM_GroupBattle2");
  EXPECT_EQ(techs(7, {{"GBT_P_Squeeze", 1}, {"GBT_P_Usher", 1}}).getTeamCount(), 4);
  // The two bonuses are added, which gives 0.1. Multiplied they would give 1.06 * 1.04 - 1 =
  // 0.1024 and fail. Unlike this share, the seat rate below is a whole factor.
  EXPECT_NEAR(techs(2, {{"GBT_P_Confetti", 2}}).getBoom(), 0.06 + 0.04, 1e-9);
  EXPECT_NEAR(techs(2, {{"GBT_P_Pockets", 3}}).getSeatRate(), 1.3, 1e-9);
}

TEST(CampWarTechnology, RaisesAttributesByPercent) {
  // Several effects can raise the same attribute, so they are summed by type: own and shared techs
  // together give 0.09 attack.
  double attack = 0, critical = 0;
  for (const AttrEffect& effect :
       techs(7, {{"GBT_P_Elbows", 5}, {"GBT_P_Season", 1}, {"GBT_P_Glasses", 2}}, {{"GBT_G1_1", {2, 0}}})
           .createEffectData()) {
    EXPECT_EQ(effect.effectEvn, "CAMP_WAR");
    EXPECT_EQ(effect.target, "ALL");
    EXPECT_EQ(effect.elementType, effect.attrType == "ATK" ? 'd' : 'b');
    if (effect.attrType == "ATK") attack += effect.attrNum;
    if (effect.attrType == "CRITRATE") critical += effect.attrNum;
  }
  EXPECT_NEAR(attack, 0.05 + 0.02 + 0.02, 1e-9);
  EXPECT_NEAR(critical, 0.02, 1e-9);
}

}  // namespace
}  // namespace qel
