/*
 * Checks for one weapon whether its refine limits can be raised, by how much, at what price, and
 * why not. Each row of a table holds the saved slots as JSON beside the expected answer. The loop
 * writes the slots into a new world, asks RefineLimitOffer::of about that weapon and compares the
 * result field by field.
 */
#include "qel/gameplay/equip/controller/RefineLimitOffer.h"

#include <gtest/gtest.h>

#include "develop/DevelopWorld.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"

namespace qel {
namespace {

using Refusal = RefineLimitOffer::Refusal;

/// The first slot of this weapon has the limit 360. One raise lifts a limit by 4% at most, all raises together by 20%.
TEST(RefineLimitOffer, SaysWhichLimitsCanBeRaisedAndByHowMuch) {
  const struct {
    const char* what;
    // The weapon's slots as the server sends them.
    const char* slots;
    Refusal refusal;
    std::size_t limits;
    // Bounds of the next raise for the first limit. 4% of 360 is 14.4 and 20% is 72, so a slot
    // with 70 already added has only 2 left, and one with 72 has nothing left.
    double leastRaise, mostRaise;
    bool isEarly;
  } cases[] = {
      {"nothing was refined", "{}", Refusal::NothingToRaise, 0, 0, 0, false},
      {"far from the limit", R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 10}}})", Refusal::None, 1, 1, 14.4, true},
      {"close to the limit", R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 350}}})", Refusal::None, 1, 1, 14.4, false},
      {"at the limit", R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 360}}})", Refusal::None, 1, 1, 14.4, false},
      {"nearly raised to the highest", R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 10, "limit": 70}}})",
       Refusal::None, 1, 1, 2, true},
      {"raised to the highest", R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 10, "limit": 72}}})",
       Refusal::NothingToRaise, 1, 0, 0, false},
      {"the last raise isn't saved",
       R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 10}, "tempUpperLimit": {"limit": 5}}})", Refusal::Unsaved, 1, 1,
       14.4, true},
      {"growth was taken back", R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 10}, "rebornLock": 0}})",
       Refusal::RebornLock, 1, 0, 0, false},
      {"the second slot needs three stars",
       R"({"HER_E1_R_1": {"equipRefineAttr": {"num": 10}}, "HER_E1_R_2": {"equipRefineAttr": {"num": 4}}})",
       Refusal::None, 1, 1, 14.4, true},
  };
  for (const auto& c : cases) {
    DevelopWorld player;
    // The row's text closes its own braces; the six at the end close the path from develop down to
    // H002_E1.
    player.change(R"({"develop": {"heroes": {"H002": {"equips": {"H002_E1": {"equipRefineInfo": )" +
                  std::string(c.slots) + "}}}}}}");
    const RefineLimitOffer offer = RefineLimitOffer::of(player.world, *player.hero("H002").getEquipByPos(1));
    EXPECT_EQ(offer.refusal, c.refusal) << c.what;
    EXPECT_EQ(offer.isEarly, c.isEarly) << c.what;
    // The price is filled in also when the raise is refused.
    EXPECT_EQ(offer.costs, (Amounts{{"IR_Gold", 50'000}, {"IM_Refine", 5}})) << c.what;
    // A mismatch ends the whole test here, before limits[0] could reach outside the vector.
    ASSERT_EQ(offer.limits.size(), c.limits) << c.what;
    if (offer.limits.empty()) continue;
    EXPECT_DOUBLE_EQ(offer.limits[0].leastRaise, c.leastRaise) << c.what;
    EXPECT_DOUBLE_EQ(offer.limits[0].mostRaise, c.mostRaise) << c.what;
  }
}

}  // namespace
}  // namespace qel
